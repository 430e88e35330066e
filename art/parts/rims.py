"""The rims that are for sale. They have radius 1, their lip lies at x = 0 and looks along +x."""
from typing import NamedTuple

import numpy as np

from drilled import drilled_ring
from finishes import BLUE, BRAKE_DISC, GOLD, GREEN, ORANGE, RED, RIM, VIOLET, VOID
from hull import loft
from paints import Paint
from prop import Part
from shapes import Solid, arc, group

SILVER, GILT, BARREL = Paint('#FFFFFF', RIM), Paint('#FFD04A', RIM), Paint('#4A505C', VOID.finish)
OUTWARDS = (1, 0, 0)


class Spokes(NamedTuple):
    count: int
    half_width: float
    lines: tuple          # of one spoke: each a run of points (aside, out from the hub)


STAR = Spokes(5, .125, [[(0, .1), (0, .5), (0, .93)]])
FAN = Spokes(10, .052, [[(0, .1), (0, .5), (0, .93)]])
FORK = Spokes(5, .055, [[(side * .03, .1), (side * .04, .5), (side * .23, .91)] for side in (-1, 1)])
SWIRL = Spokes(7, .070, [[(0, .1), (.15, .38), (.21, .65), (.13, .93)]])
TWIN = Spokes(6, .042, [[(side * .075, .1), (side * .09, .5), (side * .115, .93)] for side in (-1, 1)])
MESH = Spokes(9, .030, [[(side * -.15, .1), (side * .03, .5), (side * .24, .91)] for side in (-1, 1)])

# Spokes, metal, accent, and whether the dish is deep and riveted.
DESIGNS = {
    '60001': (STAR, SILVER, GREEN, False), '60002': (FAN, SILVER, GREEN, False),
    '60003': (FORK, SILVER, ORANGE, False), '60004': (SWIRL, SILVER, ORANGE, False),
    '60005': (TWIN, SILVER, BLUE, False), '60006': (MESH, SILVER, BLUE, False),
    '60007': (STAR, SILVER, RED, True), '60008': (FAN, SILVER, RED, True),
    '60009': (FORK, SILVER, VIOLET, True), '60010': (SWIRL, SILVER, VIOLET, True),
    '60011': (TWIN, GILT, GOLD, True), '60012': (MESH, GILT, GOLD, True),
}


def turned(profile, paints, sides, first=0, last=360):
    """Only the side that is seen from outside, of an outline (x, radius)."""
    circle = arc(1, first, last, sides + 1)[:, [2, 0, 1]]
    return loft([[way * radius + (x, 0, 0) for x, radius in profile] for way in circle], paints, OUTWARDS)


def spoke(line, half_width, metal, deep, far):
    """A ridge that sinks towards the hub."""
    line = np.array(line)
    rows = []
    for (aside, out), along in zip(line, np.gradient(line, axis=0)):
        across = np.array([along[1], -along[0]]) / np.linalg.norm(along) * half_width * (1.15 - .3 * out)
        face = -.035 - (.19 if deep else .07) * (1 - out) ** 1.5
        section = ((-1, 0), (1, 0)) if far else ((-1.1, -.09), (-.6, 0), (.6, 0), (1.1, -.09))
        rows.append([(face + sunk, out + across[1] * share, aside + across[0] * share) for share, sunk in section])
    return loft(rows, [metal] * (len(rows[0]) - 1), OUTWARDS)


def rivets(metal):
    return turned([(-.03, .024), (0, 0)], [metal], 4).moved(y=.875).around_x(16)


def hub(x, metal, accent):
    """A face with four sunken holes, where the car's lugs are, and a cap."""
    points, triangles, floors = drilled_ring(x, .38, .18, .28, .07, 4, .045)
    paints = (metal,) * (len(triangles) - floors) + (VOID,) * floors
    side = turned([(x - .12, .40), (x - .01, .395), (x, .38)], [metal, metal], 20)
    return group(Solid(points, triangles, paints), side,
                 turned([(x, .18), (x + .05, .17), (x + .06, .14), (x + .05, .12), (x + .055, 0)],
                        [metal, metal, metal, accent], 16))


def rim(name, design, far):
    spokes, metal, accent, deep = design
    sides = 18 if far else 40
    edge = .83 if deep else .90
    bead = [(-.03, 1.03), (.012, .99)] if far else [(-.04, 1.03), (0, 1.015), (.014, .985), (.010, .95)]
    lip = turned([*bead, (0, .93), (-.045, edge), (-.36, .8)], [accent] * len(bead) + [metal, BARREL], sides)
    back = turned([(-.36, .84), (-.33, .68), (-.32, 0)], [VOID, BRAKE_DISC], sides // 2)
    sunk = -.16 if deep else -.07
    centre = turned([(sunk - .1, .27), (sunk + .03, .24), (sunk + .05, .13), (sunk + .075, 0)],
                    [metal, metal, accent], 9) \
        if far else hub(sunk + .06, metal, accent)
    arms = group(*(spoke(line, spokes.half_width, metal, deep, far) for line in spokes.lines)).around_x(spokes.count)
    whole = group(lip, back, centre, arms, *([rivets(accent)] if deep and not far else []))
    caliper = turned([(-.32, .76), (-.22, .73), (-.22, .52), (-.32, .48)], [accent] * 3, 4, -32, 32)
    return Part(name, whole, children=() if far else [Part('caliper', caliper)])


def all_rims():
    return [rim(part + '_far' * far, design, far) for part, design in DESIGNS.items() for far in (False, True)]
