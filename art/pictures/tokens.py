"""Things that are won and spent, each in a square of 100. Discs and notes take their colours from res/Styles.xml."""
from functools import cache
from xml.etree import ElementTree

from svg import (NAVY, RES, WHITE, block, box, darker, disc, glyph, lighter, line, mirrored, moved,
                 placed, shape, solid, sparkle, words)

GOLD, RED, BLUE, GREEN, ORANGE, TEAL, PINK = '#FFC62E', '#EE4B3A', '#2F92F0', '#2FBC58', '#FF8A2E', '#22B8A4', '#FF7FAE'
STEEL, LEATHER = '#C3D0DF', '#B0672F'


@cache
def look(name):
    """Colours by attribute, without the widths that lead some of them."""
    entry = ElementTree.parse(RES / 'Styles.xml').find(f'.//look[@name="{name}"]')
    return {key: WHITE if value == 'white' else value[value.find('#'):] for key, value in entry.attrib.items()}


def token(kind, icon, size):
    colours = look(f'token.{kind}')
    return (disc(50, 53, 46, colours['lip']) + disc(50, 47, 43.2, colours['fill'], colours['edge'], 5.6) +
            glyph(icon, 50, 47, size * 1.15, colours['ink']))


def coin():
    return token('coin', 'steering', 58)


def fame():
    return token('fame', 'thumb-up', 48)


def fuel():
    return token('fuel', 'gas-station', 48)


def ticket():
    return token('ticket', 'ticket', 50)


def cash():
    back, front = look('note.back')['fill'], look('note.front')
    paper = box(-38, -20, 76, 52, 10, back) + box(-35.5, -23.5, 71, 47, 8, front['fill'], front['edge'], 5)
    note = paper + words('$', 0, 0, 42, front['ink'])
    return moved(moved(box(-35, -26, 70, 52, 10, back), 1, -6, turn=-10) + moved(note, turn=-6), 50, 50, 1.2)


def blank_card(colour):
    thickness = box(-29, -39, 58, 80, 9, darker(colour, .45))
    return thickness + box(-27, -39, 54, 74, 7, f'{lighter(colour)} {darker(colour, .08)}', lighter(colour, .8), 4)


def card(colour, emblem):
    """Lies on another one."""
    under_it = moved(blank_card(darker(colour, .15)), 41, 50, .95, -14)
    return under_it + moved(blank_card(colour) + emblem, 57, 51, 1.04, 8)


def repair_card():
    return card(TEAL, glyph('wrench', 0, -2, 48, WHITE, darker(TEAL, .5)) + sparkle(13, -22, 8, GOLD))


def star_card():
    star = glyph('star', 0, -3, 56, '#FFF6C4 #FFD23E', darker(ORANGE, .4))
    return card(ORANGE, star + words('5', 0, -1, 21, darker(ORANGE, .45)))


def wreck_card():
    return card('#7C8CA8', glyph('car', 0, 2, 44, WHITE) + line('M7-27L-3-12 6-4-4 8 1 18', RED, 4))


def present(colour=RED, ribbon=GOLD):
    loops = mirrored(solid('M0 0C-8-24-32-24-28-9-25 0-10 1 0 0Z', ribbon) +
                     shape('M-5-3C-12-14-22-15-21-9-19-4-10-3-5-3Z', darker(ribbon, .35)))
    shadow_of_lid = box(17, 48, 66, 8, 0, darker(colour), opacity=.7)
    body = block(16, 44, 68, 49, 6, colour) + shadow_of_lid + block(42, 46, 16, 47, 1, ribbon)
    lid = block(10, 30, 80, 20, 5, lighter(colour, .1)) + line('M16 35H34', WHITE, 2.5, .55)
    return body + lid + block(40, 30, 20, 20, 1, ribbon) + moved(loops, 50, 29) + block(44, 21, 12, 11, 4, ribbon)


def parts_box(colour=BLUE):
    rivets = disc(27.5, 78, 1.8, darker(GOLD, .45)) + disc(27.5, 36, 1.8, darker(GOLD, .45))
    bands = mirrored(block(22, 26, 11, 62, 2, GOLD) + rivets)
    handle = line('M36 28V20Q36 14 42 14H58Q64 14 64 20V28', NAVY, 6)
    lid = solid('M7 52V40Q7 27 20 27H80Q93 27 93 40V52Z', colour) + line('M33 33H67', WHITE, 2.5, .5)
    lock = disc(50, 56, 15, f'{WHITE} {STEEL}', darker(STEEL, .6)) + glyph('settings', 50, 56, 24, darker(colour, .35))
    return handle + block(10, 48, 80, 39, 6, darker(colour, .12)) + lid + moved(bands, 50) + lock


def crown():
    jewels = disc(50, 60, 6, RED, darker(RED, .4), 1.5) + disc(29, 62, 4, BLUE) + disc(71, 62, 4, BLUE)
    tips = ''.join(disc(x, y, 6, lighter(GOLD, .3), darker(GOLD, .5), 1.8) for x, y in ((10, 32), (50, 16), (90, 32)))
    hoop = solid('M19 76L10 34 33 50 50 18 67 50 90 34 81 76Z', GOLD) + block(16, 73, 68, 12, 5, darker(GOLD, .06))
    return hoop + jewels + tips


def heap(thing, rows, size):
    """`rows` counts the things of each row, from the back to the front."""
    rise = size * .36
    top = 52 - rise * (len(rows) - 1) / 2
    body = ''
    for row, count in enumerate(rows):
        for index in range(count):
            x, lean = 50 + (index - (count - 1) / 2) * size * .68, (index * 5 + row * 3) % 7 * 6 - 18
            body += placed(thing, x, top + row * rise, size, lean)
    return body


def glinting(body):
    return body + sparkle(86, 16, 8) + sparkle(12, 27, 5.5) + sparkle(94, 33, 3.5)


def golden_car(y, size):
    return glyph('car', 50, y, size, f'{lighter(GOLD, .4)} {GOLD}')


def parking_place():
    slats = ''.join(line(f'M26 {y}H74', darker(STEEL, .3), 1.2) for y in (46, 51))
    shutter = block(25, 40, 50, 16, 2, STEEL) + slats
    garage = solid('M14 90V38L50 16 86 38V90Z', '#F4F7FB') + box(25, 41, 50, 49, 3, '#27436E #10233F') + shutter
    return garage + golden_car(74, 40) + solid('M4 38L50 8 96 38 91 46 50 20 9 46Z', RED)


def sale_place():
    """A board that offers a car, on its post."""
    board = block(8, 12, 84, 54, 9, '#F4F7FB') + box(14, 18, 72, 38, 5, '#D9ECFF #A9D2FA') + golden_car(38, 50)
    return block(45, 56, 10, 38, 3, STEEL) + board + placed(cash(), 72, 72, 50, 6)


def plate(colour, icon):
    face = box(8, 6, 84, 82, 20, f'{lighter(colour)} {darker(colour, .08)}', lighter(colour, .7), 4)
    emblem = glyph(icon, 50, 50, 60, darker(colour, .4)) + glyph(icon, 50, 47, 60, WHITE)
    return box(6, 10, 88, 86, 22, darker(colour, .42)) + face + emblem
