"""Where customers photograph their cars: everyday places that fit any story. The car stands at the origin, along x,
and the camera may circle it, so nothing higher than a bollard stands within 6.3 m. A still photo looks towards -x +z
by day, or towards -x -z if the car is hurt on its left. The word 'evening' turns car and sun round, so that it shows
the other half of the place.

    blender -b --python photo_sets.py -- quay evening
"""
import os
import random
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from typing import NamedTuple

import numpy as np

import bake
import kit
import photo_props as props
import studio
import track_sights
from kit import colour_of, mix, rgb, tone, turn


class Hour(NamedTuple):
    car_yaw: float
    sun: tuple
    sun_colour: str
    sky_light: str
    horizon: str
    zenith: str
    hills: str


DAY = Hour(0, (-0.40, -1.0, 0.62), "#FFF0D2", "#C4DEF8", "#E4F2F6", "#4FA3EA", "#86B4A6")
EVENING = Hour(180, (0.95, -0.80, -0.55), "#FFC58C", "#B9BFEC", "#FFD6A2", "#7F8FD8", "#9C8CB4")
GRADE = {"exposure": 0.31, "floor": 0.22, "tint": (0.8, 0.92, 1.3)}
SHEETS = ((9, 1.7), (33, 0.45), (96, 0.08))     # the ground in three squares: half a side, weight in the lightmap
SKY_RADIUS = 92
ASPHALT, MARK, GRASS = "#78828E", "#F2F4F5", "#82B957"
WALLS = ("#F3DFB8", "#E8957A", "#BFD9E4", "#F4C96B", "#F1EDE2", "#A9CDB0")
ROOFS = ("#C9533F", "#4A5F80")
ACCENTS = ("#D2493A", "#2F6DB5", "#2F8A6B")


def speckle(x, z):
    """The same share from 0 to 1 for the same spot."""
    return (np.sin(x * 12.99 + z * 78.23) * 43758.5) % 1


def varied(colour, x, z, amount):
    return tone(colour_of(colour), 1 + amount * (speckle(x, z) - 0.5))


def ground(m, colour_at, xs=(), zs=(), tile=None):
    """Level ground, cut along `xs` and `zs`, and near the car into tiles. `colour_at(x, z)` may leave a gap."""
    m.part("Ground")
    inner = 0
    for half, weight in SHEETS:
        def cuts(wanted):
            tiles = np.arange(-half, half, tile) if tile and not inner else ()
            return sorted({round(float(c), 3) for c in (*wanted, *tiles, -half, half, -inner, inner) if abs(c) <= half})

        def cell(i, j):
            x, z = (us[i] + us[i + 1]) / 2, (vs[j] + vs[j + 1]) / 2
            return None if max(abs(x), abs(z)) < inner else colour_at(x, z)

        def wear(u, v):
            x, z = u - half, v - half
            blotches = 0.035 * np.sin(x * 0.9 + 2 * np.sin(z * 0.7)) * np.sin(z * 1.3 + np.sin(x * 0.5))
            return (1 + blotches + 0.045 * (speckle(x, z) - 0.5) * (half == SHEETS[0][0]))[..., None]

        us, vs = cuts(xs), cuts(zs)
        m.grid((0, 0, 0), (1, 0, 0), (0, 0, 1), us, vs, cell, (0, 1, 0), weight, wear)
        inner = half
    m.part("Things")


def put(m, thing, x, z, *more, yaw=0, y=0, scale=1.0, weight=None):
    with m.at(x, y, z, yaw=yaw, scale=scale, weight=weight):
        thing(m, *more)


def trees(m, spots):
    for seed, (x, z, height) in enumerate(spots):
        put(m, kit.round_tree, x, z, height, seed, ("leaf", "#6AAE4C", "#5BA556")[seed % 3], yaw=70 * seed, weight=0.6)


def far_trees(m, count, seed, nearest=36, farthest=60):
    pick = random.Random(seed)
    for number in range(count):
        with m.at(yaw=360 * (number + pick.random()) / count), m.at(z=pick.uniform(nearest, farthest), weight=0.3):
            kit.round_tree(m, pick.uniform(5, 8), number, pick.choice(("#5BA556", "#74B060", "#4F9460")))


def terrace(m, z, xs, seed, floors=(2, 2, 1)):
    """Houses wall to wall along x, which face the car."""
    for number, x in enumerate(xs, seed):
        look = WALLS[number % 6], ROOFS[number % 2], ACCENTS[number % 3]
        put(m, props.town_house, x, z + 0.25 * (number % 2), abs(xs[1] - xs[0]), floors[number % len(floors)], *look,
            number % 3 == 1, yaw=0 if z > 0 else 180, weight=1 if abs(x) < 20 else 0.5)


def street(m):
    kerbs = (-6.0, 2.2)

    def colour_at(x, z):
        if kerbs[0] < z < kerbs[1]:
            return MARK if -2.3 < z < -2.15 and x % 4 < 2 else ASPHALT
        return varied("#D5CDBE", np.floor(x), np.floor(z), 0.10) if abs(z) < 10 else GRASS

    ground(m, colour_at, np.arange(-32, 33, 2), (*kerbs, -2.3, -2.15, -10, 10), tile=1)
    for z in kerbs:
        for x in range(-40, 41, 20):
            put(m, kit.kerb, x, z, 20, "#ECE8DE", 0.25, 0.1, weight=1 if x == 0 else 0.4)
    terrace(m, 9.5, np.arange(-37, 24, 5.5), 0)
    terrace(m, -10.5, np.arange(-22, 39, 5.5), 2)
    trees(m, ((-11, 4, 4.4), (-23, 4, 4.8), (9, 4, 4.4), (12, -7.6, 4.2), (24, -7.6, 4.6), (-9, -7.6, 4.4)))
    for x, z, yaw in ((-6.4, 3.0, 90), (-17, 3.0, 90), (6.5, -6.8, -90), (15, 3.0, 90)):
        put(m, kit.street_lamp, x, z, 4.0, yaw=yaw)
    put(m, props.bench, -3.4, 7.6)
    put(m, props.flowers, -8.5, 8.7, 3, 1)
    put(m, props.flowers, 3, -9.4, 3, 2)
    far_trees(m, 26, 1, 46)


def drive(m):
    """The garage is behind the car, the road before it."""
    half_width, garage, road = 2.5, -10, (9, 15)

    def colour_at(x, z):
        if road[0] < x < road[1]:
            return ASPHALT
        if garage < x < road[0] and abs(z) < half_width:
            return varied("#CBB6A2" if abs(z) < half_width - 0.5 else "#E4D9C6", x, z, 0.13)
        return tone(rgb(GRASS), 1.03 if z % 3 < 1.5 else 0.97)

    ground(m, colour_at, (garage, *road), (-half_width, half_width), tile=0.5)
    with m.at(garage, 0, 0.6, yaw=-90):
        props.gabled(m, 5.6, 2.8, 7, "#FFE6D2", ROOFS[0], 0.3)
        props.front(m, 0, 0, 4.3, 2.4, props.TRIM, lit=True)
        with m.at(z=-0.04):
            kit.roller_door(m, 4.0, 2.25, "#5C9BD0", 6)
    with m.at(garage - 1.5, 0, 7.6, yaw=-90):
        props.gabled(m, 8.4, 3.1, 9, "#FFE6D2", ROOFS[0], 0.3)
        props.door(m, -2.6, ACCENTS[0])
        for x in (-0.2, 2.5):
            props.window(m, x, 1.0, shutters=ACCENTS[1])
        props.window(m, 0, 3.5, 0.9, 0.9)
        put(m, props.flowers, 1.2, -0.8, 5.4, 3)
    put(m, props.wheelie_bin, garage + 0.6, -3.0, "#3F8F5A")
    for side in (-1, 1):
        put(m, props.picket_fence, 8.2, side * 7.6, 9.6, yaw=90)
        put(m, props.flowers, 7.5, side * 6.4, 6, 5 + side, yaw=90)
        put(m, props.hedge, -2, side * 13, 21, 1.4, side)
    with m.at(yaw=90):
        for number, x in enumerate(range(-27, 37, 9)):
            put(m, props.town_house, x, 21, 6.4, 1 + number % 2, WALLS[number % 6], ROOFS[number % 2],
                ACCENTS[number % 3], weight=0.5)
    trees(m, ((-4.5, 11, 4.6), (3, 10, 4), (3.5, -10.5, 4.4), (-12, -7, 5.5), (17.5, -13.5, 4.6),
              (17.5, -4.5, 4), (18, 13, 5)))
    far_trees(m, 34, 2)


def field(m):
    """A farm track; the gate is in the fence beside it."""
    fence, ruts = 6.8, (-1.3, -0.35, 0.35, 1.3)

    def colour_at(x, z):
        if ruts[0] < z < ruts[1] or ruts[2] < z < ruts[3]:
            return "#C4A578"
        if z < -9:
            return "#E6C45E" if z % 6 < 3 else "#DDB850"
        return "#9CBA62" if abs(z) < ruts[2] else GRASS if z < 21 else "#9CC862"

    ground(m, colour_at, zs=(*ruts, 21, *range(-33, -8, 3)))
    with m.at(-2.7, 0, fence, yaw=-14):
        props.field_gate(m)
        for side in (-1, 1):
            put(m, kit.fence, side * 9.3, 0, 14, "wood dark", "wood", 1.25)
    put(m, props.hedge, -2, -8.4, 12, 0.9, 3)
    for x, z, yaw in ((-9, 12, 20), (-13.5, 10, 160), (-16, 17, -30), (-7.5, 17, 200), (-21, 11, 10), (6, 15, 60)):
        put(m, props.sheep, x, z, yaw=yaw)
    for x, z, yaw in ((9.5, -11, 20), (15, -10.5, -40), (13, -18, 70), (24, -14, 0), (-12, -16, 30), (-3, -20, 80)):
        put(m, props.hay_bale, x, z, yaw=yaw)
    put(m, props.barn, -38, 24, yaw=-48, weight=0.5)
    put(m, track_sights.windmill, 44, -30, yaw=125, scale=0.5)
    trees(m, ((-15, 24, 7), (-26, 4.5, 6), (12, 14, 6), (17, -3.6, 5.2)))
    far_trees(m, 30, 3, 52, 70)
    pick = random.Random(5)
    for _ in range(170):
        z = pick.choice((-1, 1)) * (ruts[3] + abs(pick.gauss(0, 2.2)))
        put(m, props.tuft, pick.uniform(-10, 10), z, pick)


def car_park(m):
    bay, line, half_length = 2.8, 0.12, 2.7
    edges = [bay * (k + 0.5) + side * line / 2 for k in range(-5, 5) for side in (-1, 1)]
    rows = (-11.5, 0, 11.5)

    def colour_at(x, z):
        on_line = abs(z % bay - bay / 2) < line / 2 and any(abs(x - row) < half_length for row in rows)
        return GRASS if max(abs(x), abs(z)) > 30 else MARK if on_line else ASPHALT

    ends = [row + side * half_length for row in rows for side in (-1, 1)]
    ground(m, colour_at, (*ends, -30, 30), (*edges, -30, 30))
    put(m, props.supermarket, -24, 19, 30, "#D8483A", yaw=-62)
    put(m, props.trolley_shelter, -13, 5.6, yaw=-90)
    put(m, props.parking_sign, -3.6, 7.4, yaw=-50)
    put(m, props.parking_sign, 8.2, -2.2, yaw=110)
    for x, z in ((-7, 11.5), (7, -11.5), (7, 11.5), (-7, -11.5)):
        m.box((1.6, 0.16, 4.4), "#ECE8DE", x, 0, z, bevel=0.04, top=GRASS)
        put(m, props.flowers, x, z, 3.6, 7, yaw=90, y=0.1)
        put(m, kit.street_lamp, x, z + 1.8, 5.0)
    put(m, props.hedge, 17, 0, 44, 1.1, 4, yaw=90)
    put(m, props.hedge, 0, -18, 34, 1.1, 5)
    trees(m, [(19.5, z, 4.8) for z in range(-18, 19, 9)] + [(x, -20, 5) for x in range(-14, 15, 9)])
    with m.at(yaw=125):
        terrace(m, 38, np.arange(-21, 22, 6), 1, (2, 3, 2))
    far_trees(m, 24, 4, 50)


def water(m, level):
    """Without light of its own: deep near the quay, pale far out, with glints."""
    deep, pale = rgb("#2F86BC"), rgb("#9AD2EA")
    steps = ((0, 0), (22, 0.3), (45, 0.65), (96, 1))
    for (z0, t0), (z1, t1) in zip(steps, steps[1:]):
        near, far = mix(deep, pale, t0), mix(deep, pale, t1)
        m.panel((-96, level, z0), (192, 0, 0), (0, 0, z1 - z0), (0, 1, 0), [near, near, far, far], lit=False)
    pick = random.Random(6)
    for _ in range(220):
        x, z, length = pick.uniform(-60, 50), pick.uniform(7, 50), pick.uniform(0.5, 1.6)
        glint = [(x - length, z), (x, z - 0.12), (x + length, z), (x, z + 0.12)]
        m.poly([(gx, level + 0.03, gz) for gx, gz in glint], (0, 1, 0), "#BFE6F6", lit=False)


def quay(m):
    edge, level = 4.2, -0.9

    def colour_at(x, z):
        return None if z > edge else varied("#B5AFA6", x, z, 0.15 if max(abs(x), abs(z)) < SHEETS[0][0] else 0)

    ground(m, colour_at, zs=(edge,), tile=0.6)
    water(m, level)
    for x in range(-50, 51, 20):
        m.box((20, 0.1 - level, 0.6), "#E2DCCD", x, level, edge, bevel=0.03, weight=0.8 if abs(x) < 20 else 0.3)
    for x in np.arange(-25.5, 26, 4.5):
        put(m, props.bollard, x, edge - 0.7)
    for x, z, colour, yaw in ((-12.5, 8, "#D2493A", 0), (9, 8, "#2F8A6B", 180), (-30, 9, "#2F6DB5", 10)):
        put(m, props.fishing_boat, x, z, colour, y=level, yaw=yaw)
    for x, z, colour in ((-17, 30, "yellow"), (12, 36, "red"), (38, 24, "blue")):
        put(m, props.sailing_boat, x, z, colour, y=level, yaw=-25)
    put(m, track_sights.lighthouse, -46, 42, y=level, yaw=-50, scale=0.48)
    terrace(m, -12, np.arange(-27, 45, 5.5), 3, (2, 2, 3))
    put(m, props.crates, -9, 2.2, yaw=-30)
    put(m, props.crates, 7.5, -7.5, yaw=150)
    put(m, kit.drum, 9.2, -7.2, "red")
    put(m, props.bench, 2.5, -9.5, yaw=180)
    for x in (-16, 12, 26):
        put(m, kit.street_lamp, x, -5.5, 4.2, yaw=-90)


def sky(m, hour, hills):
    """It lets the sun through."""
    m.part("Sky")
    low, high = rgb(hour.horizon), rgb(hour.zenith)
    steps, sides = ((-3, 0), (2, 0.05), (10, 0.5), (24, 0.9), (60, 1)), 20
    half_side = SKY_RADIUS * np.tan(np.pi / sides)
    pick = random.Random(8)
    for side in range(sides):
        with m.at(yaw=360 * side / sides, unlit=kit.THIN):
            for (y0, t0), (y1, t1) in zip(steps, steps[1:]):
                a, b = mix(low, high, t0), mix(low, high, t1)
                m.panel((-half_side, y0, SKY_RADIUS), (2 * half_side, 0, 0), (0, y1 - y0, 0), (0, 0, -1),
                        [a, a, b, b], lit=False)
            kit.cloud(m, pick.uniform(-5, 5), pick.uniform(11, 23), SKY_RADIUS - 4, pick.uniform(6, 11), low)
            with m.at(z=SKY_RADIUS - 9 - 3 * (side % 2)):
                colour = mix(rgb(hour.hills), low, 0.3 - 0.25 * (side % 2))
                props.hill(m, 52, pick.uniform(0.5, 1) * hills, colour, low)


SETS = {build.__name__: build for build in (street, drive, field, car_park, quay)}


def model(name, hour):
    m = kit.Mesh()
    SETS[name](m)
    sky(m, hour, hills=4 if name == "quay" else 10)
    m.node("CarStand", yaw=hour.car_yaw)
    return m


if __name__ == "__main__":
    words = studio.options()
    name = next(word for word in words if word in SETS)
    hour = EVENING if "evening" in words else DAY
    scene = studio.Scene(f"photo_{name}" + "_evening" * (hour is EVENING), side=512, samples=64)
    bake.sky(rgb(hour.sky_light), 1.6)
    bake.lamp("SUN", (0, 0, 0), hour.sun, 8.5, rgb(hour.sun_colour), angle=0.04)
    probe = scene.finish(model(name, hour), GRADE, {"car": (0, 0.9, 0)}, calm=0.09, bounces=2)["car"]
    if scene.draft:
        scene.cars(probe, [(0, 0, hour.car_yaw, "#D8432F", 1012000)], hour.sun)
        rotation = turn(hour.car_yaw - 52, 11)
        scene.view(scene.name, (0, 0.6, 0) - rotation[:, 2] * 5.6, rotation, fov=48, size=(512, 512))
