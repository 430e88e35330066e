"""Who strolls through the yard, and what drives past it. All stand on y = 0 and face +z."""
from dataclasses import replace

import numpy as np

from events import ball, mirrored
from paints import BLACK, HOLE, LAMP, MATT, PLASTIC, RED, RUBBER, STEEL, WHITE, Paint
from prop import Part, Prop
from shapes import arc, block, group, lathe, rod, slab, tube

FROM_THE_FRONT = (.6, .5, 1)
HIP, SHOULDER, HEAD = .86, 1.36, 1.62       # heights
SHOULDER_WIDTH = .205                       # from the middle; all that lies further out is arm
STEP, SWING = .42, .50                      # how far a foot and a hand go ahead, for each metre below their joint
GLASS, HEADLAMP = Paint('#27405F', PLASTIC), Paint('#FFF6D8', LAMP)


def cloth(colour):
    return Paint(colour, MATT)


def swing(points):
    """How a walker's points move from standing to the end of a step: the left leg goes with the right arm."""
    x, y, _ = points.T
    arm = (np.abs(x) > SHOULDER_WIDTH) & (y < SHOULDER)
    ahead = np.where(arm, SWING * (SHOULDER - y), -STEP * np.maximum(HIP - y, 0)) * np.sign(x)
    return np.outer(ahead, (0, 0, 1))


def head(skin, hair):
    cap = lathe([(x, max(r, .001)) for x, r, _ in arc(.185, 100, 0, 5)], hair, 12, 0).upright().turned(pitch=-32)
    eye = ball(.02, HOLE, 6).scaled(1, 1.4, 1).moved(.06, .01, .155)
    smile = tube([(-.05, -.06, .15), (0, -.08, .152), (.05, -.06, .15)], .008, cloth('#8A3B2E'), 4, 2)
    return group(ball(.17, skin, 12), cap, mirrored(eye), smile, ball(.026, skin, 6).moved(0, -.025, .17)).moved(y=HEAD)


def person(shirt, trousers, hair, skin, *extras):
    """The shape key `stride` goes from one step (0) over standing (0.5) to the other (1)."""
    shirt, trousers, hair, skin = (cloth(colour) for colour in (shirt, trousers, hair, skin))
    leg = tube([(.095, HIP + .03), (.1, .45), (.1, .08)], (.092, .08, .066), trousers, 8, 1)
    shoe = ball(.075, BLACK, 8).scaled(1, .75, 1.8).moved(.1, .055, .04)
    arm = tube([(.16, SHOULDER + .03), (.265, SHOULDER - .05), (.29, 1.12), (.29, .93)], .056, shirt, 6, 1)
    trunk = lathe([(HIP, .195), (1.1, .19), (SHOULDER, .2), (1.44, .13), (1.47, .05)], shirt, 12, 0)
    trunk = trunk.upright().scaled(1, 1, .72)
    body = group(mirrored(group(leg, shoe, arm, ball(.06, skin, 6).moved(.29, .88))), trunk, head(skin, hair), *extras)
    in_step = replace(body, points=body.points - swing(body.points))
    return Prop([Part('Figure', in_step, shape_key=('stride', lambda points: 2 * swing(points)))], FROM_THE_FRONT)


def hat(colour, brim, ahead=0.0):
    crown = lathe([(0, .185), (.1, .17), (.15, .1)], cloth(colour), 12, 0).upright()
    whole = group(crown, rod(0, .02, brim, cloth(colour), sides=12, bevel=0).upright().moved(z=ahead))
    return whole.moved(y=HEAD + .08)


def stroller_dealer():
    tie = block(.06, .3, .02, RED, .008).moved(0, 1.26, .145)
    return person('#F4F7FA', '#1B2C4A', '#6B4528', '#E3AC84', tie)


def stroller_mechanic():
    return person('#2F7FE0', '#2F7FE0', '#2B2B30', '#B97C55', hat('#E5382C', .15, .13))


def stroller_lady():
    bun = ball(.09, cloth('#D98A3A'), 8).moved(0, HEAD + .13, -.16)
    bag = block(.08, .22, .28, cloth('#FFC425'), .02).moved(.3, .72)
    return person('#F0568B', '#3D4C63', '#D98A3A', '#F0C09C', bun, bag)


def stroller_gentleman():
    return person('#12A3A0', '#6B5238', '#D9DDE2', '#E3AC84', hat('#EBD29A', .27))


def stroller_student():
    rucksack = block(.3, .38, .16, cloth('#7E55D8'), .05).moved(0, 1.2, -.2)
    return person('#FFB51F', '#34507E', '#1E1E24', '#8E5A3A', rucksack)


def vehicle(hull, cabin, roof, pillars):
    """From outlines seen from the side, nose to +x. `Body` is white, to be tinted; `roof` is from, to and height."""
    width, wheel_radius = 1.74, .34
    tail, nose = min(x for x, _ in hull), max(x for x, _ in hull)
    start, end, height = roof
    lid = block(end - start, .09, width - .26, WHITE, .04).moved((start + end) / 2, height)
    posts = (block(.11, height - .9, width - .15, WHITE, .04).moved(x, (height + .9) / 2) for x in pillars)
    mirror = block(.12, .11, .2, WHITE, .04).moved(max(x for x, _ in cabin) - .3, 1.02, width / 2 + .06)
    body = group(slab(hull, width, WHITE, .22, .12, 3), lid, *posts, mirror.on_both_sides())

    tyre = rod(-.11, .11, wheel_radius, RUBBER, sides=14, bevel=0)
    wheel = group(tyre, rod(-.12, .12, .21, STEEL, sides=10, bevel=0))
    wheel = wheel.turned(yaw=90).moved(0, wheel_radius, width / 2 - .08)
    lamps = group(block(.14, .13, .36, HEADLAMP, .03).moved(nose - .07, .64, .54),
                  block(.12, .16, .3, RED, .03).moved(tail + .05, .74, .57))
    sides = group(wheel.moved(nose - .8), wheel.moved(tail + .75), lamps).on_both_sides()
    bumpers = (block(.14, .16, width - .3, BLACK, .04).moved(x, .36) for x in (tail + .04, nose - .04))
    trim = group(slab(cabin, width - .2, GLASS, .16, .09, 3), sides, *bumpers)
    return Prop([Part('Body', body.turned(yaw=-90)), Part('Trim', trim.turned(yaw=-90))], FROM_THE_FRONT)


def passing_car():
    hull = [(-1.95, .22), (2.0, .22), (2.0, .76), (.9, .94), (-1.95, .98)]
    cabin = [(-1.88, .85), (1.15, .85), (.3, 1.44), (-1.45, 1.44)]
    return vehicle(hull, cabin, roof=(-1.45, .28, 1.44), pillars=(-.3, -1.2))


def passing_van():
    hull = [(-2.2, .22), (2.2, .22), (2.2, .86), (1.5, 1.06), (.3, 1.06), (.3, 1.9), (-2.2, 1.9)]
    cabin = [(0, .95), (1.65, .95), (1.05, 1.8), (0, 1.8)]
    return vehicle(hull, cabin, roof=(0, 1.05, 1.81), pillars=())
