"""Forms and paints that the engine bay and the engines share.

Both are drawn as the mechanic sees them: x to the right, y up, z away from them, towards the firewall.
"""
import numpy as np

from paints import MATT, METAL, PLASTIC, Finish, Paint
from shapes import group, lathe, rectangle, rounded, sheet, skin, spline, tube

SATIN = Finish('satin', 0, .6)       # a flat top that mirrored the lamps would lose its colour
ALLOY, CAST = Paint('#AEB9C6', METAL), Paint('#8E9AAA', SATIN)
CASING, HOSE, MILK = Paint('#465062', SATIN), Paint('#353B47', SATIN), Paint('#FAFAF4', PLASTIC)
INK, PAPER = Paint('#16202E', MATT), Paint('#F8F8F4', MATT)

OIL_CAP = (-.245, .185, -.02)
PRINT = .0012        # how far each layer of a label lies above the last


def cushion(width, depth, low, high, paint, corner=.03, edge=.015, level=None):
    """A box with round corners and shoulders. `level` is (height, paint): what it has below that height."""
    def ring(y, inset):
        outline = rounded(rectangle(width - 2 * inset, depth - 2 * inset), max(corner - inset * .6, .004), 3)
        return np.insert(outline, 1, y, axis=1)
    waist, lower = level or ((low + high - edge) / 2, paint)
    shoulder = [ring(high - edge * (1 - np.sin(angle)), edge * (1 - np.cos(angle)))
                for angle in np.radians((0, 35, 65, 90))]
    flat = ring(high, min(edge * 1.6, min(width, depth) * .45))
    return skin([ring(low, 0), ring(waist, 0), *shoulder, flat], [lower] + [paint] * 5)


def bar(width, height, depth, paint):
    """A box with sharp edges, for what is too small to show round ones."""
    return skin([np.insert(rectangle(width, depth), 1, side * height / 2, axis=1) for side in (-1, 1)], [paint])


def post(profile, paint, sides=20, **more):
    """Stands upright; the profile is (height, radius)."""
    return lathe(profile, paint, sides, **{'bevel': 0, **more}).upright()


def bolt(x, y, z, radius=.011):
    return post([(0, radius * 1.4), (.003, radius), (.011, radius * .95)], ALLOY, 6).moved(x, y, z)


def label(width, height, ground, *prints):
    """Lies on its back at y = 0, and reads from the mechanic's side."""
    plate = sheet(rounded(rectangle(width, height), min(width, height) * .14, 2), ground).moved(z=-PRINT * 2)
    return group(plate, *(one.moved(z=-PRINT * 3) for one in prints)).lying()


def small_print(width, lines, step, paint=INK):
    """Bars that stand for lines of text."""
    return group(*(sheet(rectangle(width * (1 - .22 * (line % 3 == 2)), step * .4), paint)
                   .moved(y=step * ((lines - 1) / 2 - line))
                   for line in range(lines)))


def clamped_hose(path, radius, paint=HOSE):
    """With a steel band near each end."""
    line = spline(path, 6)
    bands = [tube([line[at], line[at] + (line[at + 1] - line[at]) * .012 / np.linalg.norm(line[at + 1] - line[at])],
                  radius * 1.14, ALLOY, 8, 1) for at in (1, len(line) - 3)]
    return group(tube(path, radius, paint, 8, 4), *bands)


def bellows(path, radius, folds=7):
    line = spline(path, folds * 2 // (len(path) - 1))
    return tube(line, radius * (1 + .11 * (np.arange(len(line)) % 2)), HOSE, 10, 1)
