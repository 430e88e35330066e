"""What people wear below the chin, and what they carry."""
from people.figure import INK, NECK
from svg import (WHITE, ball, block, box, clipped, darker, disc, glyph, lighter, line, mirrored, moved, oval,
                 oval_outline, placed, shape, solid, tube, words)
import tokens
from tokens import GOLD, GREEN, RED

SHIRT = '#F6F9FD'


def top(colour, pattern='', width=46):
    """`width` is half of it, at the shoulders."""
    upper, hem = width - 14, width - 4
    outline = (f'M-11 39C{-upper} 43 {-width} 46 {-width - 2} 72L{-hem} 140H{hem}'
               f'L{width + 2} 72C{width} 46 {upper} 43 11 39Z')
    shade = shape(f'M{width - 16} 40Q{hem} 70 {upper} 140H90V40Z', '#10233F', opacity=.16)
    return shape(outline, colour) + clipped(pattern + shade, outline) + line(outline, darker(colour, .52), 1.8) + NECK


def stripes(colour):
    return ''.join(line(f'M-70 {y}Q0 {y + 6} 70 {y}', colour, 3.6) for y in range(47, 140, 9))


def checks(colour):
    return ''.join(line(f'M{at} 30V140M-70 {at + 100}H70', colour, 3.6, .55) for at in range(-60, 61, 11))


def splashes():
    def spot(x, y, radius, colour):
        return disc(x, y, radius, colour) + disc(x + radius + 1.5, y - 3, 1.2, colour)
    return (spot(-30, 54, 4.5, RED) + spot(26, 52, 4, '#3CC8E6') + spot(-17, 61, 3, GOLD) +
            spot(36, 61, 3.6, '#F48FB8') + spot(14, 62, 3, GREEN))


def round_neck(colour):
    return tube('M-13 41Q0 57 13 41', colour, 3.4, 1.2)


def roll_neck(colour):
    return solid('M-16 36Q0 44 16 36L18 46Q0 56-18 46Z', colour)


def collar(colour=SHIRT):
    return mirrored(solid('M0 49L12 37 19 43 11 57Z', colour, 1.4))


def jacket(colour, pattern=''):
    lapels = mirrored(solid('M14 40L24 46 19 55 22 59 0 86Z', darker(colour, .16), 1.4))
    return top(colour, pattern) + shape('M-13 43L0 49 13 43 0 84Z', SHIRT) + lapels + collar()


def tie(colour):
    return solid('M-3 53L-6 72 0 78 6 72 3 53Z', colour, 1.2) + solid('M-4 48H4L3 55H-3Z', colour, 1.2)


def bow_tie(colour):
    return mirrored(solid('M0 50L12 44Q14 50 12 57Z', colour, 1.3)) + ball(0, 50, 3, colour, 1.2)


def bib(colour):
    straps = mirrored(solid('M17 42L25 44 23 65H15Z', colour, 1.4) + ball(19, 63, 3, GOLD, 1.1))
    return block(-24, 59, 48, 84, 4, colour) + straps


def scarf(colour):
    end, knot = solid('M6 49Q22 50 25 64L15 66Z', darker(colour, .12), 1.4), ball(8, 50, 4.4, colour, 1.3)
    return end + roll_neck(colour) + knot


def pearls():
    return ''.join(ball(x, 54 - x * x / 26, 2.9, '#FFF8EE', .8) for x in (-17, 17, -13, 13, -8, 8, -2.7, 2.7))


def whistle():
    return line('M-13 42L0 57 13 42', RED, 1.8) + block(-2, 53, 14, 5, 1, GOLD, 1.2) + ball(-1, 58, 5, GOLD, 1.2)


def badge(icon, colour):
    return ball(-29, 56, 7, WHITE, 1.2) + glyph(icon, -29, 56, 11, colour)


def learner_badge():
    return moved(block(-7, -7, 14, 14, 2, WHITE, 1.2) + words('L', 0, 0, 14, RED), 29, 54, turn=8)


def stethoscope():
    return tube('M-15 41Q-24 50-20 66M15 41Q24 46 24 53', '#44516B', 2.2, .8) + ball(24, 57, 4.6, tokens.STEEL, 1.3)


def tape_measure():
    marks = line('M18 47l2.5-1M20 52l2.5-.5M21 57h2.5M21 62h2.5', INK, .8)
    return mirrored(tube('M16 41Q24 52 22 72', GOLD, 5.5, 1) + marks)


def hand(skin):
    """A fist about the origin."""
    return block(-8, -8, 16, 17, 7, skin, 1.5) + line('M-7-2.5H0M-7 2.5H0', darker(skin, .35), 1.1)


def raised_glove():
    return moved(block(-7, 6, 14, 24, 2, '#303647') + tube('M4-4V-17', WHITE, 4.4, 1.2) + hand(WHITE), -44, 44, turn=-8)


def melon():
    seeds = ''.join(oval(x, y, 1, 1.7, INK) for x, y in ((-8, 5), (0, 9), (8, 5), (0, 3)))
    flesh = shape('M-16 0A16 16 0 0 0 16 0Z', '#FF5A6A', '#F4FFE0', 1.6) + seeds
    return moved(solid('M-20 0A20 20 0 0 0 20 0Z', GREEN) + flesh, 40, 42, turn=-24)


def hen():
    body = solid('M-12 26Q-14 2-8-6Q0-14 8-6Q12 4 18 26Z', '#FFF8EE')
    comb_and_wattle = ''.join(ball(x, y, 3.2, RED, 1) for x, y in ((-5, -11), (4, -11), (-.5, -13.5), (-8, 6)))
    beak = solid('M-8-3L-16 1-8 3Z', GOLD, 1)
    eye = disc(-2.5, -2, 1.8, INK) + disc(-3, -2.6, .6, WHITE)
    return moved(body + comb_and_wattle + beak + eye, 45, 40)


def bee():
    wings = mirrored(oval(3, -7, 3.2, 5, '#E5FAFF', '#5F8FC8', .8))
    body = solid(oval_outline(0, 0, 8, 5.5), GOLD, 1.2) + line('M0-4V4M4-3V3', INK, 2) + disc(-4.6, -1, 1, INK)
    return moved(wings + body, 47, 20, turn=14)


def microphone():
    mesh = line('M-6-3H6M-7 1H7M-3-6V6M2-7V7', darker(tokens.STEEL, .3), .8)
    return moved(block(-3, 4, 6, 30, 2, '#303647') + ball(0, 0, 8, tokens.STEEL) + mesh, 36, 36, turn=-22)


def prop(icon, colour):
    return moved(glyph(icon, 0, 0, 30, f'{lighter(colour)} {colour}', darker(colour, .55), 1.5), 41, 47, turn=12)


def biscuit():
    crumbs = (-6, 104), (-8, 111), (-1, 108), (-2, 115), (5, 112)
    return ball(0, 110, 11.5, '#EDB96A', 1.4) + ''.join(box(x, y, 3, 2.6, 1, '#6A3A1E') for x, y in crumbs)


def hugged_tin(sleeve, skin):
    """The biscuit tin that holds the yard's money."""
    money = placed(tokens.cash(), -8, 79, 30, -18) + placed(tokens.coin(), 13, 80, 19)
    tin = money + block(-31, 88, 62, 42, 7, RED) + block(-34, 83, 68, 11, 4, GOLD) + biscuit()
    sleeve_edge = line('M26 44Q50 48 54 83L35 87 33 66', darker(sleeve, .52), 1.8)
    arm = tube('M41 78Q50 116 28 112', skin, 13, 1.7) + shape('M26 45Q50 48 54 83L35 87 33 66Z', sleeve) + sleeve_edge
    return tin + mirrored(arm + moved(hand(skin), 25, 111, 1.05, 8))


def three_fingers(skin):
    creases = line('M-8 1Q-1-2 2 3', darker(skin, .35), 1.2)
    return tube('M-5-5L-9-19M0-6V-22M5-5L9-19', skin, 4.6, 1.3) + block(-9, -9, 18, 19, 7, skin, 1.5) + creases


def stopwatch():
    face = disc(0, 0, 11, WHITE) + line('M0 0L5-7', RED, 2) + disc(0, 0, 1.8, INK)
    return block(-3, -20, 6, 7, 1.5, GOLD, 1.2) + ball(0, 0, 15, GOLD) + face


def counting_down(sleeve, skin):
    """Three fingers up, a stopwatch in the other hand."""
    cuff = block(-10, 8, 20, 7, 3, WHITE, 1.3)
    raised = tube('M-35 56Q-72 104-67 52', sleeve, 16, 1.8) + moved(three_fingers(skin) + cuff, -67, 35, 1.1, -4)
    shoulders = mirrored(oval(31, 57, 11.5, 9, sleeve))
    holding = moved(stopwatch(), 10, 97, turn=-10) + moved(hand(skin), 24, 108, 1.1, 16)
    return raised + tube('M36 56Q64 118 28 110', sleeve, 16, 1.8) + shoulders + holding


def racing_jacket(colour):
    band = ''.join(box(-54 + 6 * column, 70 + 6 * (column % 2), 6, 6, 0, INK) for column in range(18))
    return top(colour, box(-60, 70, 120, 12, 0, WHITE) + band) + line('M0 50V140', darker(colour, .5), 1.6)
