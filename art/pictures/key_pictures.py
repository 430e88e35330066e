"""The painted things on the yard's keys, each in a square of 100."""
import tokens
from svg import (NAVY, WHITE, Picture, ball, block, box, darker, disc, glyph, line, moved, shape, solid, sparkle, tube,
                 words)
from tokens import BLUE, GOLD, GREEN, LEATHER, RED, STEEL

PURPLE, PAPER = '#9A5CF5', '#FFFBEF'


def clipboard():
    rows = ''.join(line(f'M28 {y}l5 5 9-11', GREEN, 5) + line(f'M50 {y}H71', darker(STEEL, .2), 4.5)
                   for y in (40, 57, 74))
    return block(14, 12, 72, 82, 9, LEATHER) + box(21, 21, 58, 66, 4, PAPER) + rows + block(34, 5, 32, 17, 6, STEEL)


def calendar():
    rings = tube('M30 8V22', STEEL, 5) + tube('M70 8V22', STEEL, 5)
    return (block(10, 16, 80, 76, 11, PAPER) + solid('M10 40V27Q10 16 21 16H79Q90 16 90 27V40Z', RED) + rings +
            words('7', 50, 65, 52, RED))


def awning_stripe(index):
    outline = f'M{14 + 14.4 * index} 12h14.4L{22.4 + 18.4 * index} 38a9.2 9.2 0 0 1-18.4 0Z'
    return solid(outline, WHITE if index % 2 else RED, 1.4)


def stall():
    back = block(13, 36, 74, 56, 4, BLUE) + box(21, 50, 58, 24, 3, '#123A6E') + moved(tokens.coin(), 34, 46, .32)
    return back + block(8, 74, 84, 18, 4, GOLD) + ''.join(map(awning_stripe, range(5)))


def chat():
    dots = ''.join(disc(x, 41, 5, WHITE) for x in (27, 43, 59))
    return (solid('M52 42H84Q96 42 96 54V70Q96 82 86 82L89 95 73 82H52Q40 82 40 70V54Q40 42 52 42Z', BLUE) +
            solid('M22 14H64Q81 14 81 31V51Q81 68 64 68H36L15 85 19 68Q5 66 5 51V31Q5 14 22 14Z', GREEN) + dots)


def showroom():
    beam = shape('M42 4H58L92 78H8Z', '#FFF3B0 #FFE066', opacity=.75)
    stage = solid('M6 78V86Q50 104 94 86V78Z', darker(PURPLE, .2)) + solid('M6 78Q50 60 94 78Q50 96 6 78Z', PURPLE)
    exhibit = glyph('car', 50, 55, 72, f'#FF8A78 {RED}', darker(RED, .55), 2)
    return beam + stage + exhibit + sparkle(84, 26, 11, GOLD) + sparkle(15, 36, 7, GOLD)


def race_flag():
    drop, squares = (3, 0, 3, 6), ''       # the cloth waves: how far each column hangs down
    for x in range(4):
        for y in range(3):
            squares += box(26 + 16 * x, 12 + 16 * y + drop[x], 16, 16, 0, NAVY if (x + y) % 2 else WHITE, NAVY, 1.2)
    return moved(moved(squares + tube('M23 12V94', GOLD, 5) + ball(23, 9, 6, RED), -50, -50), 47, 52, .9, -10)


KEYS = {
    'tasks': clipboard, 'days': calendar, 'shop': stall, 'crown': tokens.crown, 'gift': tokens.present,
    'chat': chat, 'garage': tokens.parking_place, 'showroom': showroom, 'race': race_flag}


def pictures():
    return (Picture(f'_Hud/key_{name}', (160, 160), draw) for name, draw in KEYS.items())
