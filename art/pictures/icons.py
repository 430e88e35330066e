"""Currencies, rewards, check lamps, car classes, tuning groups and the race's digits."""
from functools import partial

import tokens
from key_pictures import race_flag
from svg import (NAVY, WHITE, Picture, box, darker, disc, glyph, greyed, lighter, line, mirrored, moved, placed, shape,
                 words)
from tokens import BLUE, GOLD, GREEN, ORANGE, RED, glinting, heap, look

CURRENCIES = {
    'icon_dollar': tokens.cash, 'icon_gold': tokens.coin, 'ico_fame': tokens.fame, 'ico_drive_oil': tokens.fuel,
    'iocn_ticket': tokens.ticket, 'ico_box_daily': tokens.parts_box, 'ico_card_repair': tokens.repair_card,
    'ico_card_5star': tokens.star_card, 'ico_card_broken': tokens.wreck_card}
CURRENCY_SIZES = {'_s': 64, '': 128, '_L': 192, '_XL': 320}
CHECKS = {'AddOil': 'oil', 'GlassWater': 'water', 'ChangeAirChip': 'fan', 'ChangeOilChip': 'filter',
          'AddElectricity': 'car-battery', 'AntiFreeze': 'oil-temperature'}
# The colour of a check's lamp, and the mark in its corner.
LAMPS = {
    'normal': ('#64799A', ''),
    'good': (GREEN, glyph('check', 81, 80, 23, GREEN, GREEN, 1)),
    'warning': (RED, words('!', 81, 80, 29, RED))}
CLASSES = ('D', 'D+', 'C', 'C+', 'B', 'B+', 'A', 'A+', 'S', 'S+', 'SS', 'SS+', 'SSS', 'SSS+')
GROUP_GLYPHS = {'Color': 'palette', 'Decal': 'sticker', 'WheelTyre': 'album', 'Engine': 'engine', 'Turbine': 'fan'}


def bonnet():
    return line('M27 24Q50 18 73 24L88 72Q50 86 12 72ZM41 38L38 62M59 38L62 62', WHITE, 8)


def rear_wing():
    return moved(mirrored(shape('M0 34H38V26H46V56H38V48H22L26 76H14L12 48H0Z', WHITE, WHITE)), 50)


def front_bumper():
    shell = shape('M0 40H24L42 30V60L34 66H22L16 52H0Z', WHITE, WHITE)
    return moved(mirrored(shell + line('M0 75H36L45 70', WHITE, 6)), 50)


def spring():
    return line('M50 8V22M50 78V92M30 22H70M30 78H70M68 31L32 40M68 45L32 54M68 59L32 68', WHITE, 8)


def rim():
    spokes = ''.join(moved(line('M0 0V-36', WHITE, 9), 50, 50, turn=72 * spoke) for spoke in range(5))
    return disc(50, 50, 37, 'none', WHITE, 8) + spokes


def exhaust_pipe():
    silencer = box(16, 36, 44, 30, 12, WHITE) + line('M6 51H70', WHITE, 11)
    return silencer + line('M82 38L92 32M85 51H95M82 64L92 70', WHITE, 5)


GROUP_SHAPES = {'Cover': bonnet(), 'Empennage': rear_wing(), 'FrontBumper': front_bumper(), 'Suspension': spring(),
                'WheelHub': rim(), 'ExhaustPipe': exhaust_pipe()}


def lamp(operation, state):
    colour, mark = LAMPS[state]
    glass = disc(48, 48, 41, f'{lighter(colour)} {darker(colour, .1)}', lighter(colour, .75), 4)
    body = disc(48, 53, 43, darker(colour, .5)) + glass + glyph(CHECKS[operation], 48, 47, 54, WHITE)
    return body + (disc(81, 80, 16, WHITE, darker(colour, .3), 2.5) + mark if mark else '')


def class_plate(name):
    colours = look(f'class.{name[0]}')
    size = {1: 62, 2: 54, 3: 44, 4: 35}[len(name)]
    plate = box(2, 10, 96, 88, 24, colours['lip']) + box(2, 2, 96, 88, 24, colours['fill'])
    return plate + words(name, 50, 45, size, WHITE, colours['lip'], 3)


def class_bar(name):
    gloss = shape('M236 0H266L246 64H216ZM278 0H290L270 64H258Z', WHITE, opacity=.22)
    return box(0, 0, 320, 64, 16, look(f'class.{name}')['fill']) + gloss


def race_key():
    return placed(race_flag(), 54, 48, 100)


def countdown(digit):
    text, colour = ('GO!', GREEN) if digit == 0 else (str(digit), (GOLD, ORANGE, RED)[digit - 1])
    return words(text, 50, 48, 58 if digit == 0 else 104, f'{lighter(colour, .55)} {colour}', NAVY, 3.5)


def rewards():
    for name, draw in CURRENCIES.items():
        yield from (Picture(f'Icons/{name}{ending}', (side, side), draw) for ending, side in CURRENCY_SIZES.items())
    for day, (rows, size) in enumerate((((2,), 56), ((1, 2), 54), ((2, 3), 40), ((1, 2, 3, 3), 40)), 1):
        yield Picture(f'Icons/ico_money_daily_{day:02}', (160, 160), partial(heap, tokens.cash(), rows, size))
    yield Picture('Icons/ico_money_daily_03_XL', (400, 400), lambda: glinting(heap(tokens.cash(), (2, 3), 40)))
    yield Picture('iocn_gold_big', (320, 320), lambda: glinting(heap(tokens.coin(), (1, 2, 3), 41)))
    yield Picture('icon_gift_money', (144, 144), lambda: glinting(heap(tokens.cash(), (1, 2), 54)))
    yield Picture('Icons/ico_stall_reward', (160, 160), tokens.parking_place)
    yield Picture('Icons/ico_stall_sale', (160, 160), tokens.sale_place)
    yield Picture('Icons/ico_car_king', (160, 160), tokens.crown)
    yield Picture('Icons/ico_reward_car', (72, 72), partial(tokens.plate, GREEN, 'gift'))
    yield Picture('Icons/ico_order_car', (72, 72), partial(tokens.plate, BLUE, 'message-text'))


def workshop():
    for operation in CHECKS:
        for state in LAMPS:
            yield Picture(f'_ope_check/ico_{operation}_{state}', (96, 96), partial(lamp, operation, state))
    groups = GROUP_SHAPES | {group: glyph(icon, 50, 50, 96, WHITE) for group, icon in GROUP_GLYPHS.items()}
    for group, body in groups.items():
        for ending, side in (('_s', 64), ('', 128)):
            yield Picture(f'_refit_cate/ico_refit_cate_{group}{ending}', (side, side), partial(str, body))


def pictures():
    yield from rewards()
    yield from workshop()
    yield from (Picture(f'_carlevel/ico_carLevel_{name}_s', (72, 72), partial(class_plate, name)) for name in CLASSES)
    for name in 'DCBAS':
        yield Picture(f'_carlevel/bg_item_titBar_{name}', (320, 64), partial(class_bar, name), (0, 0, 320, 64))
    yield from (Picture(f'_race/nu_{digit}', (320, 320), partial(countdown, digit)) for digit in range(4))
    yield Picture('_race/btn_race', (104, 96), race_key, (0, 0, 104, 96))
    yield Picture('_race/btn_race_grey', (104, 96), lambda: greyed(race_key()), (0, 0, 104, 96))
