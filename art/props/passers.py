"""What drives past the yard. It stands on y = 0 and faces +z."""
from paints import BLACK, LAMP, PLASTIC, RED, RUBBER, STEEL, WHITE, Paint
from prop import Part, Prop
from shapes import block, group, rod, slab

FROM_THE_FRONT = (.6, .5, 1)
GLASS, HEADLAMP = Paint('#27405F', PLASTIC), Paint('#FFF6D8', LAMP)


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
