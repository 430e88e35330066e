"""The two boxes of tuning parts, shut and burst open."""
from functools import partial

from svg import (NAVY, WHITE, Picture, block, box, darker, disc, glyph, lighter, mirrored, moved, placed, shape, solid,
                 sparkle)
from tokens import BLUE, GOLD, RED, STEEL, parts_box

COLOURS = {'small': BLUE, 'big': RED}
SIDE = 400


def opened(colour):
    inside = shape('M17 48L14 22H86L83 48Z', darker(colour, .45))
    lid = solid('M11 50L7 22Q6 14 16 14H84Q94 14 93 22L89 50Z', colour) + inside
    light = shape('M14 50L2 4H98L86 50Z', '#FFF8D800 #FFF8D8CC') + box(13, 43, 74, 10, 4, f'{WHITE} {GOLD}')
    bands = mirrored(block(22, 50, 11, 38, 2, GOLD) + disc(27.5, 78, 1.8, darker(GOLD, .45)))
    rim = block(8, 48, 84, 6, 2, lighter(colour, .2))
    front = block(10, 50, 80, 37, 6, darker(colour, .12)) + moved(bands, 50) + rim
    badge = disc(50, 68, 13, f'{WHITE} {STEEL}', NAVY) + glyph('settings', 50, 68, 21, darker(colour, .35))
    return lid + light + front + badge + sparkle(30, 32, 7) + sparkle(66, 26, 10) + sparkle(52, 40, 5)


def sized(draw, name):
    """The small box leaves room around itself, so that the two differ side by side."""
    return placed(draw(COLOURS[name]), 50, 54, 84 if name == 'small' else 100)


def pictures():
    for name in COLOURS:
        for ending, draw in (('', parts_box), ('_open', opened)):
            yield Picture(f'_refit_item/box_{name}{ending}', (SIDE, SIDE), partial(sized, draw, name))
