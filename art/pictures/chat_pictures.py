"""What customers send, the chat's wallpapers, and the emoji."""
from dataclasses import replace
from functools import partial
from random import Random

from car_pictures import car
from market_cards import WARM_HOURS, harbour, scenery
from people import clothes, hair, hats
from people.figure import INK, Person, Worn, figure
from people.cast import CAST, CHESTNUT, GINGER, PALE
from sources import CONTENT
from svg import (NAVY, WHITE, Picture, ball, block, blurred, box, darker, disc, faint, glyph, lighter, line, mirrored,
                 moved, oval, shape, solid, words)
from tokens import BLUE, GOLD, GREEN, PINK, RED, STEEL

PHOTO = (0, 0, 200, 150)
# The wallpapers: their colour above and below, and what is strewn over them.
SKINS = (
    ('#DCE8F5', '#C4D6EA', ('car', 'wrench', 'steering', 'key-variant')),
    ('#C8F0F4', '#90D4EC', ('anchor', 'fish', 'ferry', 'water')),
    ('#DCF4CC', '#A8DCA8', ('flower', 'leaf', 'tree', 'paw')),
    ('#FFE8C0', '#FFC098', ('flag-checkered', 'trophy', 'speedometer', 'fire')),
    ('#FFE0EC', '#F8B8D4', ('heart', 'cake-variant', 'music-note', 'gift')),
    ('#D8D4FC', '#A8ACEC', ('star', 'weather-night', 'rocket', 'earth')))


def groom():
    return replace(CAST['finch'], hair=hair.short(CHESTNUT), brow_colour=CHESTNUT, brows='kind', old=False,
                   mouth='grin', tilt=8, on_face=hair.pencil_moustache(CHESTNUT))


def bride():
    wreath = ''.join(moved(hats.flower(WHITE), x, -40 + x * x / 60) for x in range(-24, 25, 12))
    veil = shape('M0-46C50-50 52 30 64 110H-64C-52 30-50-50 0-46Z', WHITE, opacity=.8)
    bouquet = ''.join(moved(hats.flower(colour), x, y, 1.7)
                      for colour, x, y in ((PINK, -14, 86), (RED, 12, 84), (WHITE, 0, 74), (PINK, 0, 96)))
    return Person(
        PALE, GINGER, hair.bob(GINGER), clothes.top(WHITE, width=40) + clothes.pearls(), hat=Worn(wreath, veil),
        eyes='happy', mouth='laugh', lips='#D8385A', lashes=True, ears=False, held=bouquet, tilt=-9)


def wedding_photo():
    """Alder Finch, fifty years ago, with the very car that his chat asks for."""
    wanted = CONTENT.story.chats['S_Beatles'].car
    car_id = CONTENT.car_ids[wanted.name]
    wedding_car = car(car_id, paint='#' + CONTENT.roster[car_id]['colours'][wanted.colour])
    couple = moved(figure(groom()), 34, 82, .5) + moved(figure(bride()), 71, 90, .47) + glyph('heart', 57, 48, 14, RED)
    yellowed = box(*PHOTO, 0, '#C89050', opacity=.2) + box(*PHOTO, 0, 'none', '#FFF8E8', 10)
    return scenery(harbour, WARM_HOURS[0], 'wedding') + moved(wedding_car, 78, 62, .82) + couple + yellowed


def brush(colour):
    return (solid('M-4-20L-5-56Q0-64 5-56L4-20Z', '#C8803C', 1) + solid('M-11-10L-13 10Q0 15 13 10L11-10Z', colour, 1) +
            block(-11, -22, 22, 13, 2, STEEL, 1))


def brush_stroke(colour):
    dice, sweep = Random(colour), 'M38 94C60 40 84 50 92 76S128 104 156 58'

    def bristle():
        trace = line(sweep, dice.choice((lighter, darker))(colour, .13), dice.uniform(.6, 1.8), .8)
        return moved(trace, dice.uniform(-7, 7), dice.uniform(-11, 11))

    def drop():
        return disc(dice.uniform(20, 180), dice.choice((24, 124)) + dice.uniform(-8, 8), dice.uniform(1, 4), colour)

    paper = box(*PHOTO, 0, '#FFFDF6 #F0E8D8')
    stroke = line(sweep, colour, 32) + ''.join(bristle() for _ in range(14)) + ''.join(drop() for _ in range(9))
    return paper + stroke + moved(brush(colour), 160, 54, .85, 34)


def out_of_focus(draw):
    return box(*PHOTO, 0, '#E8D8C0') + blurred(moved(draw(), -15, -11, 1.15), 6)


def wallpaper(top, bottom, icons):
    doodles, ink = '', darker(bottom, .3)
    for row in range(10):
        for column in range(5):
            doodle = glyph(icons[(row * 3 + column) % len(icons)], 0, 0, 11, ink)
            lean = (row * 5 + column * 3) % 7 * 10 - 30
            doodles += moved(doodle, column * 25 + row % 2 * 12.5, row * 19 + 4, turn=lean)
    return box(0, 0, 100, 178, 0, f'{top} {bottom}') + faint(doodles, .17)


def smiling():
    eyes = moved(mirrored(oval(15, 40, 5, 8, INK)), 50)
    return ball(50, 50, 45, GOLD, 3) + eyes + line('M30 63Q50 80 70 63', INK, 5)


def asleep():
    eyes = moved(mirrored(line('M8 52Q17 61 26 52', INK, 4.5)), 47)
    return ball(47, 54, 42, GOLD, 3) + eyes + oval(47, 75, 7, 8, INK) + words('Zz', 74, 21, 40, BLUE, WHITE, 3)


def robot():
    aerial = line('M50 26V12', NAVY, 4) + ball(50, 10, 7, RED)
    head = block(3, 44, 94, 24, 6, RED, 3) + block(13, 24, 74, 68, 16, STEEL, 3)
    eyes = moved(mirrored(disc(16, 50, 9, '#5CF4FF', NAVY, 4)), 50)
    return aerial + head + eyes + box(32, 69, 36, 12, 5, WHITE, NAVY, 3) + line('M44 69V81M56 69V81', NAVY, 2.5)


def charged():
    return block(39, 4, 22, 12, 3, STEEL, 3) + block(24, 13, 52, 83, 10, GREEN, 3) + glyph('flash', 50, 55, 52, WHITE)


EMOJI = {'🙂': smiling, '😴': asleep, '🤖': robot, '🔋': charged}


def pictures():
    paints = CONTENT.part_looks['paints']
    sent = {'wedding_photo': wedding_photo}
    sent |= {f'paint_{paint}': partial(brush_stroke, '#' + paints[paint][1]) for paint in ('30005', '30007')}
    for name, draw in sent.items():
        yield Picture(f'_dialog/{name}', (720, 540), draw, PHOTO)
        yield Picture(f'_dialog/{name}_blur', (320, 240), partial(out_of_focus, draw), PHOTO)
    for index, skin in enumerate(SKINS):
        yield Picture(f'_dialog/skin_{index}', (576, 1025), partial(wallpaper, *skin), (0, 0, 100, 178))
    yield from (Picture(f'Emoji/{ord(sign):x}', (72, 72), draw) for sign, draw in EMOJI.items())
