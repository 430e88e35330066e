"""Where decals go on a car: rectangles, each as its middle and its half length, half height and half width."""
import numpy as np

SIDE_SHAPE = 6       # length over height of a side picture


def side(hull):
    settings = hull.settings
    front, back = settings['axle_f'] + .62, settings['axle_r'] - .62
    low, high = settings['sill'] + .06, min(hull.cage_point(4, station)[1] for station in (3, 6)) - .035
    height = min(high - low, (front - back) / SIDE_SHAPE * 1.1)
    return (0, high - height / 2, (front + back) / 2), (hull.half_width, height / 2, (front - back) / 2)


def top(hull, back, front, half):
    middle = (back + front) / 2
    return (0, hull.height(0, middle), middle), (half, 1, (front - back) / 2)


def zones(hull):
    settings = hull.settings
    half = hull.half_width * .62
    found = {'side': side(hull), 'bonnet': top(hull, hull.station(3), hull.station(0) + .02, half)}
    if not settings['open_top'] and not (settings['roof_colour'] and settings['roof_from'] < .2):
        found['roof'] = top(hull, hull.station(7) - .06, hull.station(5) + .06, half)
    if not hull.wing_is_on_roof():
        found['boot'] = top(hull, hull.station(10) - .02, hull.station(8) + .04, half)
    return {name: tuple(map(np.array, zone)) for name, zone in found.items()}
