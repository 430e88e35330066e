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
    note = box(-38, -20, 76, 52, 10, back) + box(-35.5, -23.5, 71, 47, 8, front['fill'], front['edge'], 5) + words('$', 0, 0, 42, front['ink'])
    return moved(moved(box(-35, -26, 70, 52, 10, back), 1, -6, turn=-10) + moved(note, turn=-6), 50, 50, 1.2)


def card(colour, emblem):
    def blank(fill):
        return box(-29, -39, 58, 80, 9, darker(fill, .45)) + box(-27, -39, 54, 74, 7, f'{lighter(fill)} {darker(fill, .08)}', lighter(fill, .8), 4)
    return moved(blank(darker(colour, .15)), 41, 50, .95, -14) + moved(blank(colour) + emblem, 57, 51, 1.04, 8)


def repair_card():
    return card(TEAL, glyph('wrench', 0, -2, 48, WHITE, darker(TEAL, .5)) + sparkle(13, -22, 8, GOLD))


def star_card():
    return card(ORANGE, glyph('star', 0, -3, 56, '#FFF6C4 #FFD23E', darker(ORANGE, .4)) + words('5', 0, -1, 21, darker(ORANGE, .45)))


def wreck_card():
    return card('#7C8CA8', glyph('car', 0, 2, 44, WHITE) + line('M7-27L-3-12 6-4-4 8 1 18', RED, 4))


def present(colour=RED, ribbon=GOLD):
    bow = mirrored(solid('M0 0C-8-24-32-24-28-9-25 0-10 1 0 0Z', ribbon) + shape('M-5-3C-12-14-22-15-21-9-19-4-10-3-5-3Z', darker(ribbon, .35)))
    return (block(16, 44, 68, 49, 6, colour) + box(17, 48, 66, 8, 0, darker(colour), opacity=.7) + block(42, 46, 16, 47, 1, ribbon) +
            block(10, 30, 80, 20, 5, lighter(colour, .1)) + line('M16 35H34', WHITE, 2.5, .55) + block(40, 30, 20, 20, 1, ribbon) +
            moved(bow, 50, 29) + block(44, 21, 12, 11, 4, ribbon))


def parts_box(colour=BLUE):
    bands = mirrored(block(22, 26, 11, 62, 2, GOLD) + disc(27.5, 78, 1.8, darker(GOLD, .45)) + disc(27.5, 36, 1.8, darker(GOLD, .45)))
    return (line('M36 28V20Q36 14 42 14H58Q64 14 64 20V28', NAVY, 6) + block(10, 48, 80, 39, 6, darker(colour, .12)) +
            solid('M7 52V40Q7 27 20 27H80Q93 27 93 40V52Z', colour) + line('M33 33H67', WHITE, 2.5, .5) + moved(bands, 50) +
            disc(50, 56, 15, f'{WHITE} {STEEL}', darker(STEEL, .6)) + glyph('settings', 50, 56, 24, darker(colour, .35)))


def crown():
    jewels = disc(50, 60, 6, RED, darker(RED, .4), 1.5) + disc(29, 62, 4, BLUE) + disc(71, 62, 4, BLUE)
    tips = ''.join(disc(x, y, 6, lighter(GOLD, .3), darker(GOLD, .5), 1.8) for x, y in ((10, 32), (50, 16), (90, 32)))
    return solid('M19 76L10 34 33 50 50 18 67 50 90 34 81 76Z', GOLD) + block(16, 73, 68, 12, 5, darker(GOLD, .06)) + jewels + tips


def heap(thing, rows, size):
    """`rows` counts the things of each row, from the back to the front."""
    rise = size * .36
    top = 52 - rise * (len(rows) - 1) / 2
    return ''.join(placed(thing, 50 + (index - (count - 1) / 2) * size * .68, top + row * rise, size, (index * 5 + row * 3) % 7 * 6 - 18)
                   for row, count in enumerate(rows) for index in range(count))


def glinting(body):
    return body + sparkle(86, 16, 8) + sparkle(12, 27, 5.5) + sparkle(94, 33, 3.5)


def parking_place():
    slats = ''.join(line(f'M26 {y}H74', darker(STEEL, .3), 1.2) for y in (46, 51))
    return (solid('M14 90V38L50 16 86 38V90Z', '#F4F7FB') + box(25, 41, 50, 49, 3, '#27436E #10233F') + block(25, 40, 50, 16, 2, STEEL) + slats +
            glyph('car', 50, 74, 40, f'{lighter(GOLD, .4)} {GOLD}') + solid('M4 38L50 8 96 38 91 46 50 20 9 46Z', RED))


def sale_place():
    """A board that offers a car, on its post."""
    board = block(8, 12, 84, 54, 9, '#F4F7FB') + box(14, 18, 72, 38, 5, '#D9ECFF #A9D2FA') + glyph('car', 50, 38, 50, f'{lighter(GOLD, .4)} {GOLD}')
    return block(45, 56, 10, 38, 3, STEEL) + board + placed(cash(), 72, 72, 50, 6)


def plate(colour, icon):
    return (box(6, 10, 88, 86, 22, darker(colour, .42)) + box(8, 6, 84, 82, 20, f'{lighter(colour)} {darker(colour, .08)}', lighter(colour, .7), 4) +
            glyph(icon, 50, 50, 60, darker(colour, .4)) + glyph(icon, 50, 47, 60, WHITE))
