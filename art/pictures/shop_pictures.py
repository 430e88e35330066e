"""The shop's packs and the medals of the achievements."""
from functools import partial

import tokens
from car_pictures import car
from economy import ENGINE, WHEEL
from king_pictures import royal_photo
from part_icons import DRAWINGS
from sources import ECONOMY
from svg import (NAVY, WHITE, Picture, around, ball, block, box, darker, disc, glyph, lighter, line, mirrored, moved,
                 placed, shape, solid, tube, words)
from tokens import (BLUE, GOLD, GREEN, LEATHER, ORANGE, PINK, RED, STEEL, TEAL, cash, coin, crown, glinting, heap,
                    parts_box, present)

MEDALS = (
    (RED, 'calendar-check'), (GREEN, 'cash-multiple'), (ORANGE, 'steering'), (BLUE, 'car'),
    (TEAL, 'package-variant'), ('#44516B', 'flag-checkered'), (PINK, 'message-text'), ('#2C4C8C', 'crown'))


def coins(rows, x, y, size):
    return placed(heap(coin(), rows, 34), x, y, size)


def sock():
    knitted = solid('M38 34H72V70Q72 82 60 87L34 95Q20 97 18 86Q17 78 28 74L38 69Z', RED)
    stripes = line('M40 52H70M40 62H70', WHITE, 4) + line('M28 77Q35 83 33 92', WHITE, 4)
    return coins((1, 2), 55, 22, 74) + knitted + stripes + block(34, 31, 42, 13, 5, WHITE)


def hat():
    crown_of_felt = solid('M25 48L21 88Q50 98 79 88L75 48Z', '#3C445A') + shape('M25 52H75L76 64Q50 71 24 64Z', RED)
    brim = solid('M7 41Q50 52 93 41Q92 54 50 57Q8 54 7 41Z', '#4C566E')
    return coins((1, 2, 3), 50, 28, 76) + crown_of_felt + brim


def bucket():
    pail = solid('M17 46L25 90Q50 98 75 90L83 46Z', BLUE) + line('M27 58L31 85', WHITE, 3, .45)
    rim_and_handle = block(13, 42, 74, 9, 4, STEEL) + tube('M17 52Q50 92 83 52', STEEL, 2.4, 1)
    dropped = placed(coin(), 85, 85, 24) + placed(coin(), 14, 87, 20)
    return coins((2, 3, 3), 50, 30, 84) + pail + rim_and_handle + dropped


def boot():
    """Of a car, with its lid up."""
    tyres = mirrored(block(24, 80, 16, 15, 4, '#343A4C'))
    lid = solid('M-36 30L-41 8H41L36 30Z', darker(RED, .15)) + box(-37, 28, 74, 30, 3, NAVY)
    lamps = mirrored(block(24, 60, 17, 8, 3, GOLD, 1.2))
    number_plate, bumper = block(-13, 62, 26, 10, 2, WHITE, 1.2), block(-48, 77, 96, 9, 4, STEEL)
    tail = block(-45, 54, 90, 27, 8, RED) + lamps + number_plate + bumper
    return moved(tyres + lid, 50) + coins((2, 3, 4), 50, 41, 72) + moved(tail, 50)


def van():
    bed = block(3, 49, 64, 32, 4, GREEN) + line('M9 56H61', WHITE, 2.5, .5) + placed(coin(), 46, 67, 17)
    window = shape('M72 48H83L90 61H72Z', '#CDEEFF #6CA8DC', NAVY, 1.4)
    cab = solid('M66 42H83Q87 42 89 46L97 62V81H66Z', GREEN) + window
    wheels = ''.join(ball(x, 82, 11, '#343A4C') + ball(x, 82, 5, STEEL, 1) for x in (24, 76))
    return coins((1, 2, 3, 4), 36, 33, 66) + bed + cab + wheels


def wallet():
    notes = ''.join(placed(cash(), x, y, 50, turn) for x, y, turn in ((34, 34, -24), (66, 32, 26), (50, 29, 2)))
    leather = block(10, 40, 80, 50, 9, LEATHER) + box(15, 45, 70, 40, 6, 'none', lighter(LEATHER, .45), 1.2)
    clasp = block(64, 55, 30, 20, 9, darker(LEATHER, .15)) + ball(75, 65, 4.5, GOLD, 1.2)
    return notes + leather + clasp


def suitcase():
    lid = block(12, 12, 76, 50, 7, LEATHER) + box(17, 17, 66, 42, 4, darker(LEATHER, .45))
    notes = placed(heap(cash(), (2, 3, 3), 38), 50, 48, 90)
    locks = mirrored(block(22, 62, 10, 12, 2, GOLD, 1.2))
    handle = tube('M-12 74V81H12V74', darker(LEATHER, .3), 3.4, 1)
    return lid + notes + block(5, 62, 90, 27, 6, LEATHER) + moved(locks + handle, 50)


def stacked_boxes(rows, size):
    """`rows` counts the boxes of each row, from the top down."""
    colours, rise = (RED, TEAL, BLUE), size * .56
    stack = ''
    for row, count in enumerate(rows):
        y = 52 + (row - (len(rows) - 1) / 2) * rise
        for index in range(count):
            x = 50 + (index - (count - 1) / 2) * size * .84
            stack += placed(parts_box(colours[(row + index) % 3]), x, y, size)
    return stack


def six_star_part(group):
    part = next(part for part in ECONOMY.parts if part.group == group and part.star == 6)
    return DRAWINGS[group](part, 5)


def tuning_pack():
    wheel, engine = six_star_part(WHEEL), six_star_part(ENGINE)
    return placed(parts_box(), 50, 38, 72) + placed(wheel, 25, 72, 44) + placed(engine, 72, 72, 52)


def gift_with(colour, thing):
    return placed(present(colour), 50, 45, 86) + placed(thing, 20, 80, 32, -14) + placed(thing, 80, 81, 32, 12)


def gift_with_car(car_id, colour):
    return placed(present(colour), 62, 32, 58) + moved(car(car_id), -2, 30, .69)


def royal_car(king_key, rank):
    return placed(crown(), 50, 24, 40 + 6 * rank) + moved(royal_photo(king_key), -2, 30, .69)


def starter_pack():
    return gift_with_king('1017000_100') + placed(coin(), 16, 24, 24, -14) + placed(tokens.ticket(), 33, 16, 22, 10)


def gift_with_king(king_key):
    return placed(present(RED), 66, 30, 54) + moved(royal_photo(king_key), -2, 30, .69)


def no_ads():
    film = block(22, 27, 56, 46, 8, '#7A3FEA') + glyph('play', 50, 50, 44, WHITE)
    return film + tube('M50 10A40 40 0 1 1 49.9 10Z', RED, 8) + tube('M22 22L78 78', RED, 8)


def vip_card():
    letters = words('VIP', 0, 0, 36, f'{lighter(GOLD, .5)} {GOLD}')
    plate = block(-42, -27, 84, 54, 9, '#2B3550') + box(-37, -22, 74, 44, 6, 'none', GOLD, 1.6) + letters
    return moved(plate, 50, 64, 1, -6) + placed(crown(), 48, 23, 42, -6)


def race_pass():
    flags = mirrored(moved(glyph('flag-checkered', 30, -26, 84, WHITE, NAVY, 2.5), -16, 14, turn=22))
    return moved(flags, 50, 44, .62) + placed(tokens.fuel(), 50, 70, 50)


# A pack shows only cars and parts that it holds: see the gifts in content/economy/model.toml.
PACKS = {
    'coinpack_001': partial(heap, coin(), (1, 2), 44),
    'coinpack_002': sock,
    'coinpack_003': hat,
    'coinpack_004': bucket,
    'coinpack_005': boot,
    'coinpack_006': van,
    'moneypack_001': partial(heap, cash(), (1, 2), 50),
    'moneypack_002': wallet,
    'moneypack_003': suitcase,
    'boxpack_001': partial(placed, parts_box(), 50, 54, 80),
    'boxpack_002': partial(stacked_boxes, (1, 2), 54),
    'boxpack_003': partial(stacked_boxes, (2, 3, 4), 29),
    'giftpack_001': tuning_pack,
    'giftpack_002_01': partial(gift_with_car, '1040000', TEAL),
    'giftpack_002_02': partial(gift_with_car, '1027000', BLUE),
    'giftpack_003_01': partial(royal_car, '1012000_100', 0),
    'giftpack_003_02': partial(royal_car, '1017000_100', 1),
    'giftpack_003_03': partial(royal_car, '1031000_100', 2),
    'giftpack_004': partial(gift_with, RED, coin()),
    'giftpack_005': partial(gift_with, BLUE, cash()),
    'starter_pack': starter_pack,
    'noad_002': partial(heap, tokens.ticket(), (1, 2, 3), 38),
    'noad_interstitial': no_ads,
    'vip_01': vip_card,
    'race_unlimited_01': race_pass}


def pack(draw):
    return glinting(draw())


def medal(colour, icon):
    gilt = f'{lighter(GOLD, .5)} {darker(GOLD, .08)}'
    ribbons = mirrored(solid('M4 20L16 54 23 43 35 45 22 12Z', colour))
    scallops = around(disc(0, -34, 7.5, darker(GOLD, .5)), 16) + around(disc(0, -34, 6, GOLD), 16)
    rosette = scallops + disc(0, 0, 34, gilt) + ball(0, 0, 28, colour)
    emblem = glyph(icon, 0, 2, 37, darker(colour, .4)) + glyph(icon, 0, 0, 37, WHITE)
    return moved(ribbons + rosette + emblem, 50, 43)


def pictures():
    yield from (Picture(entry.id, (256, 256), partial(pack, PACKS[entry.id])) for entry in ECONOMY.packs)
    yield Picture('icon_ads', (320, 320), no_ads)
    for group, look in enumerate(MEDALS, 1):
        yield Picture(f'achievement/ico_achieve_{group}', (144, 144), partial(medal, *look))
