"""The top of each engine: cover, intake and manifold, which a swap lifts off the bay's block. The oil filler belongs to
the block and comes up through the cover."""
from typing import NamedTuple

import numpy as np

from bay_shapes import ALLOY, CASING, CAST, HOSE, INK, OIL_CAP, SATIN, bolt, cushion, label, post
from paints import GOLD, HOLE, RED, STEEL, WHITE, Paint
from shapes import arc, group, lettering, pictogram, tube

MIDDLE, WIDTH, TOP = -.06, .58, .15          # of the cover
INTAKE_Z = .205

STOCK = CITY, FAMILY, TOURING, SPORTS = [Paint(colour, SATIN)
                                         for colour in ('#8FC0F2', '#DCCFB0', '#66788F', '#3B4250')]
GREEN, ORANGE, BLUE, CRIMSON, VIOLET, GILT = (
    Paint(colour, SATIN) for colour in ('#2FB456', '#FF842A', '#2A84E8', '#E0352A', '#8F4CEC', '#F5B416'))


class Engine(NamedTuple):
    badge: str
    cover: Paint
    pipes: int
    intake: Paint
    trumpets: bool = False
    turbo: bool = False


DESIGNS = {
    '70101': Engine('1.4', CITY, 3, ALLOY), '70102': Engine('2.0', FAMILY, 4, CASING),
    '70103': Engine('V6', TOURING, 5, ALLOY), '70104': Engine('V8', SPORTS, 6, CASING),
    '70001': Engine('1.6', GREEN, 3, STEEL), '70002': Engine('16V', GREEN, 3, CASING),
    '70003': Engine('2.2', ORANGE, 3, STEEL), '70004': Engine('2.5', ORANGE, 4, CASING),
    '70005': Engine('V6', BLUE, 4, STEEL, True), '70006': Engine('V6 S', BLUE, 4, GOLD, True),
    '70007': Engine('V6 R', CRIMSON, 5, STEEL, True), '70008': Engine('V8', CRIMSON, 5, GOLD, True, True),
    '70009': Engine('V8 S', VIOLET, 5, STEEL, True, True), '70010': Engine('V8 R', VIOLET, 6, GOLD, True, True),
    '70011': Engine('V12', GILT, 6, STEEL, True, True), '70012': Engine('V12 R', GILT, 6, GOLD, True, True),
}


def cover(engine):
    head = cushion(WIDTH + .02, .40, .022, .075, CAST, .04, .012).moved(MIDDLE, 0, .04)
    lid = cushion(WIDTH - .03, .26, .07, TOP, engine.cover, .06, .04).moved(MIDDLE, 0, -.01)
    ribs = [tube([(x, TOP - .002, -.06), (x, TOP - .002, .045)], .007, engine.cover, 8, 1)
            for x in (-.15, -.128, .128, .15)]
    badge = label(.21, .084, INK, lettering(engine.badge, .038 * len(engine.badge) + .01, WHITE)).moved(0, TOP, -.016)
    collar = post([(TOP - .02, .07), (TOP + .004, .066), (TOP + .008, .056, HOLE), (TOP + .008, .03)], engine.cover, 20)
    bolts = [bolt(MIDDLE + across, .075, z) for across in (-.275, .275) for z in (-.135, .15)]
    return group(head, lid, *ribs, badge, collar.moved(OIL_CAP[0], 0, OIL_CAP[2]), *bolts)


def manifold(engine):
    """Pipes that curl down over the front into one."""
    right = .05 if engine.turbo else .15
    radius = min(.03, (right + .28) / engine.pipes * .42)
    pipes = [tube([(x, .05, -.14), (x, .075, -.205), (x + .012, .05, -.27), (x + .035, -.03, -.30)],
                  radius, STEEL, 14, 5)
             for x in np.linspace(-.28, right, engine.pipes)]
    return group(*pipes, tube([(-.29, -.04, -.30), (.24, -.04, -.30)], .036, CAST, 10, 1))


def air_cleaner(engine):
    """A flat oval can with a wing nut; its filter is red on a bought engine."""
    element = CASING if engine.cover in STOCK else RED
    can = post([(.07, .04), (.15, .04), (.152, .092, element), (.16, .086), (.19, .086, engine.intake),
                (.192, .094), (.202, .09),
                (.207, .08), (.210, .06), (.212, .03)], engine.intake, 48).scaled(1.9, 1, 1)
    return group(can, bolt(-.07, .21, 0), bolt(.07, .21, 0)).moved(MIDDLE - .02, 0, INTAKE_Z)


def trumpets(engine):
    horn = post([(.07, .026), (.165, .023), (.20, .03), (.218, .041), (.221, .037), (.20, .024, HOLE), (.185, .001)],
                engine.intake, 14)
    rail = tube([(-.31, .13, INTAKE_Z - .045), (.17, .13, INTAKE_Z - .045)], .008, RED, 6, 1)
    return group(rail, *(horn.moved(x, 0, INTAKE_Z - .01) for x in np.linspace(-.28, .14, engine.pipes)))


def turbo():
    """Lies on its back, so that the wheel shows."""
    spiral = arc(1, 200, -130, 9) * np.linspace(.04, .056, 9)[:, None]
    snail = tube(spiral, np.linspace(.016, .03, 9), STEEL, 10, 2)
    eye = post([(-.02, .042), (.034, .04), (.036, .034, HOLE), (.026, .001)], STEEL, 16)
    return group(snail.lying(), eye, pictogram('fan', .06, WHITE).lying().moved(y=.0365),
                 post([(-.13, .03), (-.01, .03)], HOSE, 10)).moved(.165, .095, -.245)


def engine(design):
    intake = trumpets(design) if design.trumpets else air_cleaner(design)
    return group(cover(design), manifold(design), intake, *([turbo()] if design.turbo else []))
