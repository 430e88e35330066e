"""The pictures that decal parts stick onto a car, and the grime of the engine bay.

A side picture is 600 by 100 with the nose at the right; the doors lie between 170 and 430, and the wheel arches cut
away all but the top quarter before and behind them. A top picture is 100 by 100, with the nose at the bottom; on roof
and boot the game turns motifs about, so that they stand upright for who drives behind.
"""
from functools import partial

from grime import bay_grime
from svg import NAVY, WHITE, Picture, box, disc, glyph, line, mirrored, moved, shape, sparkle, words
from tokens import BLUE, GOLD, RED

EDGE = 1.5              # of the dark outline, without which white would vanish on a white car
CREAM, ICE, NEON, DEEP_GOLD = '#FFF6C4', '#9CF0FF', '#5CF4FF', '#6B4206'


def outlined(outline, colour, edge=NAVY):
    return shape(outline, edge, edge, 2 * EDGE) + shape(outline, colour)


def stroke(outline, colour, width, edge=NAVY):
    return line(outline, edge, width + 2 * EDGE) + line(outline, colour, width)


def side_stripe(y, height):
    """Slanted at the tail, pointed at the nose."""
    return outlined(f'M16 {y}H520L590 {y + height * .5}L520 {y + height}H8Z', WHITE)


def top_stripe(x, width, colour=WHITE):
    return box(x - width / 2 - 1, -5, width + 2, 110, 0, NAVY) + box(x - width / 2, -5, width, 110, 0, colour)


def roundel(x, y, radius):
    return disc(x, y, radius, WHITE, NAVY, 2.5) + words('7', x, y, radius * 1.6, NAVY)


# Where things are strewn: x, y, size and degrees.
STREWN = ((395, 52, 62, 12), (338, 36, 42, -14), (296, 66, 50, 8), (246, 34, 38, -10), (208, 66, 34, 16),
          (172, 30, 28, -8), (128, 15, 22, 12), (88, 13, 18, -12), (50, 18, 22, 6), (446, 20, 26, -10),
          (492, 13, 17, 10))
STREWN_ON_TOP = ((50, 52, 62, 0), (16, 22, 26, -16), (84, 22, 26, 16), (20, 84, 20, 12), (80, 84, 20, -12))


def strewn(icon, colour, places):
    return ''.join(moved(glyph(icon, 0, 0, size * 1.15, colour, NAVY, EDGE), x, y, turn=turn)
                   for x, y, size, turn in places)


def chequers(columns, rows, side):
    squares = ''.join(box(side * column, side * row, side, side, 0, NAVY)
                      for column in range(columns) for row in range(rows) if (row + column) % 2)
    return box(0, 0, columns * side, rows * side, 0, WHITE, NAVY, 2 * EDGE) + squares


def claw(length, width):
    """Hangs from the origin and curves backwards."""
    outline = f'M0 0Q{-width * 1.5} {length * .5} {-width * .4} {length}Q{-width * .3} {length * .5} {width} 0Z'
    return shape(outline, '#12162A', CREAM, .9)


def tiger_side():
    return ''.join(moved(claw(94 - 26 * (index % 2), 15), x, 2) for index, x in enumerate(range(40, 580, 29)))


def tiger_top():
    return moved(mirrored(''.join(moved(claw(44, 9), -49, y, '1 -1', 90) for y in range(14, 90, 17))), 50)


def tricolour_band(shift, colour):
    """Runs back from the nose and climbs over the doors; `shift` tells how far it lies below the uppermost band."""
    bend, top, foot = shift * .5, shift * .8 + 3, 62 + shift
    return outlined(f'M590 {foot}H{330 + bend}L{205 + bend} {top}H10v10'
                    f'H{200 + bend}L{326 + bend} {73 + shift}H590Z', colour)


def tricolour_side():
    return tricolour_band(0, GOLD) + tricolour_band(12, RED) + tricolour_band(24, BLUE)


def wave(y, length, height, start=0, end=600):
    return f'M{start} {y}q{length / 2} {-height} {length} 0' + f't{length} 0' * int((end - start) / length)


def waves_side():
    return stroke(wave(36, 44, 40), WHITE, 12) + stroke(wave(58, 44, 40), ICE, 12) + stroke(wave(80, 44, 30), BLUE, 9)


def waves_top():
    return ''.join(stroke(wave(y, 20, 16, 10, 70), colour, 7) for y, colour in ((30, WHITE), (50, ICE), (70, BLUE)))


BOLT_SIDE = 'M20 8L250 26L240 8L370 40L362 20L470 86L318 62L328 84L196 50L204 68Z'
BOLT_TOP = 'M44 3H74L56 38H76L30 97L42 54H24Z'
FIRE = f'{GOLD} #FF8A1E {RED}'


def flames_side():
    tongues = ('M595 10Q470-2 400 14Q330 0 250 12Q330 14 352 28Q250 14 110 20Q240 28 296 44Q230 40 170 54Q270 52 322 64'
               'Q270 66 214 84Q300 76 360 82Q330 88 310 97L595 96Z')
    heart = 'M595 26Q470 16 392 34Q420 36 428 42Q370 36 318 50Q384 50 408 60Q380 62 356 74Q420 68 440 80L595 84Z'
    return outlined(tongues, FIRE) + shape(heart, '#FFF3A0 #FFC62E')


def flames_top():
    half = 'M-.3 4Q3 30 9 48Q18 34 17 16Q30 40 27 60Q37 50 38 32Q50 62 46 101H-.3Z'
    heart = 'M-.3 42Q3 62 8 72Q15 64 16 54Q24 70 22 82Q29 78 32 68Q37 84 35 101H-.3Z'
    layers = line(half, NAVY, 2 * EDGE), shape(half, f'{RED} #FF8A1E {GOLD}'), shape(heart, '#FFF3A0')
    return moved(''.join(map(mirrored, layers)), 50)


def circuit(tracks, ends):
    return (line(tracks, NEON, 13, .28) + stroke(tracks, NEON, 4.5) +
            ''.join(disc(x, y, 6, NEON, NAVY, EDGE) + disc(x, y, 2.6, NAVY) for x, y in ends))


def circuit_side():
    return circuit('M590 14H440L392 78H196M10 12H176L214 50H330M236 24H384M424 66L410 90H290',
                   ((196, 78), (330, 50), (236, 24), (384, 24), (290, 90)))


def circuit_top():
    return moved(mirrored(circuit('M10 104V58L22 40V-4M38 104V64', ((38, 64),))), 50)


def jewel(x, y, size):
    stone = glyph('diamond', x, y, size, f'#FFF0A0 {GOLD}', DEEP_GOLD, EDGE)
    return stone + sparkle(x + size * .42, y - size * .36, size * .16)


def scroll():
    """A flourish that runs to the right from the origin."""
    return stroke('M0 0Q22-20 44-6T84 2Q102-4 96-14Q88-20 84-10M8 8Q30 24 52 12Q62 4 54 0', GOLD, 3.2, DEEP_GOLD)


def jewel_side():
    lines = stroke('M8 7H592M8 93H592', GOLD, 5, DEEP_GOLD) + stroke('M8 16H592M8 84H592', GOLD, 1.6, DEEP_GOLD)
    return lines + moved(mirrored(moved(scroll(), 32)), 300, 50) + jewel(300, 50, 58)


def jewel_top():
    frame = 'M50 3L97 50L50 97L3 50Z'
    return line(frame, DEEP_GOLD, 5) + line(frame, GOLD, 2.6) + jewel(50, 52, 50)


def both(*pictures):
    return lambda: ''.join(pictures)


# By part id: the side picture and the top picture.
DESIGNS = {
    '40001': (both(side_stripe(16, 20)), both(top_stripe(50, 26))),
    '40002': (both(side_stripe(10, 13), side_stripe(31, 13)), both(top_stripe(37, 18), top_stripe(63, 18))),
    '40003': (both(stroke('M180 52H420', WHITE, 7), roundel(300, 52, 42)), both(roundel(50, 50, 42))),
    '40004': (partial(strewn, 'heart', WHITE, STREWN), partial(strewn, 'heart', WHITE, STREWN_ON_TOP)),
    '40005': (partial(strewn, 'flower', CREAM, STREWN), partial(strewn, 'flower', CREAM, STREWN_ON_TOP)),
    '40006': (both(moved(chequers(38, 3, 15), 14, 6, turn=4)), both(moved(chequers(4, 10, 11), 28, -5))),
    '40007': (partial(strewn, 'star', GOLD, STREWN), partial(strewn, 'star', GOLD, STREWN_ON_TOP)),
    '40008': (tiger_side, tiger_top),
    '40009': (tricolour_side, both(top_stripe(36, 12, BLUE), top_stripe(50, 12, RED), top_stripe(64, 12, GOLD))),
    '40010': (waves_side, waves_top),
    '40011': (both(outlined(BOLT_SIDE, f'#FFF0A0 {GOLD}')), both(outlined(BOLT_TOP, f'#FFF0A0 {GOLD}'))),
    '40012': (flames_side, flames_top),
    '40013': (circuit_side, circuit_top),
    '40014': (jewel_side, jewel_top),
}


def pictures():
    for part, (side, top) in DESIGNS.items():
        yield Picture(f'_Refit/decals/{part}_side', (1200, 200), side, (0, 0, 600, 100))
        yield Picture(f'_Refit/decals/{part}_top', (320, 320), top)
    yield Picture('_Car/bay_grime', (640, 640), bay_grime)
