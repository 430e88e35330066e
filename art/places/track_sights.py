"""What stands around the circuit: a landmark for each corner, stands, houses, arches. Each looks towards -z."""
import math
import random

import numpy as np

import kit
from kit import mix, tone
from track_road import BLUE, INK, RED, WHITE, YELLOW

FOOTING = 1.5                       # metres that buildings reach into the bank
SHIRTS = (RED, BLUE, YELLOW, WHITE, "#63A64B", "#8A63C8")
PANE = ["#5A87AE", "#5A87AE", "#A9D0EC", "#A9D0EC"]


def far_tree(m, height, seed, colour="#6AAE4C", near=False):
    """One round crown: enough at racing speed. A `near` one stands right behind the barrier."""
    m.lathe([(0.2, -0.3), (0.12, height * 0.4)], "wood dark", 4, weight=0.4)
    crown = ((0, .3), (.21, .37), (.275, .55), (.25, .75), (.14, .93), (0, 1)) if near else (
        (0, .3), (.24, .42), (.27, .66), (.16, .92), (0, 1))
    m.lathe([(height * out, height * up) for out, up in crown], colour, 9 if near else 6,
            jitter=0.04 if near else 0.08, seed=seed, weight=0.7)


def far_conifer(m, height, seed):
    m.lathe([(0.26, -0.3), (0.18, height * 0.2)], "wood dark", 4, weight=0.4)
    for tier, (y, radius, rise) in enumerate(((0.14, 0.25, 0.40), (0.36, 0.20, 0.35), (0.58, 0.14, 0.42))):
        m.lathe([(radius * height, y * height), (0, (y + rise) * height)],
                mix(kit.PALETTE["leaf dark"], kit.PALETTE["leaf"], tier / 2.2), 7,
                jitter=0.06, seed=seed + tier, weight=0.7)


def gabled(m, width, height, depth, wall, roof, x=0):
    """A house whose gable faces the road."""
    ridge, half = height + width * 0.36, width / 2
    m.box((width, height + FOOTING, depth), wall, x, -FOOTING, depth / 2, hide="bt", weight=0.6)
    for z, outward in ((0, -1), (depth, 1)):
        m.poly([(x - half, height, z), (x + half, height, z), (x, ridge, z)], (0, 0, outward), wall, 0.6)
    for side in (-1, 1):
        eaves = np.array([x + side * (half + 0.5), height - 0.3, -0.5])
        for outward, colour in (((side, 1, 0), roof), ((-side, -1, 0), "wood dark")):
            m.panel(eaves + (0, 0.06 * outward[1], 0), (x - eaves[0], ridge + 0.06 - eaves[1], 0),
                    (0, 0, depth + 1), outward, colour, 0.5)


def house(m, pick, shop):
    width, floors = 9.5, pick.randint(2, 3)
    gabled(m, width, 3 * floors + 0.4, 9, pick.choice(("#F1E4CB", "#E9B98B", "#DDE6EC", "#E89A7C")),
           pick.choice(("#C9533F", "#3F6E9E")))
    for floor in range(floors):
        for column in range(3):
            m.panel((-3.55 + 2.7 * column, 1.0 + 3 * floor, -0.04), (1.7, 0, 0), (0, 1.6, 0),
                    (0, 0, -1), PANE, lit=False)
            for side in (-1, 1):
                m.panel((side * (width / 2 + 0.04), 1.0 + 3 * floor, 1 + 2.7 * column), (0, 0, 1.6), (0, 1.6, 0),
                        (side, 0, 0), PANE, lit=False)
    if shop:
        with m.at(0, 3.2, -.03):
            kit.awning(m, 8.4, 1.6, 0.6, (pick.choice((RED, BLUE)), "white"), 6)


def stand(m, seed):
    """Steps full of spectators, drawn as rows of coloured heads. Only those in the last row have backs."""
    pick, away = random.Random(seed), m.rotation[:, 2]
    for row in range(5):
        m.box((30, 1.1 + 0.75 * (row + 1), 1.3), ("#E6EAED", "#CBD5DC")[row % 2], 0, -0.6,
              1.3 * row, hide="b", weight=0.6)
        first = len(m.faces)
        for seat in range(14):
            if pick.random() < .78:
                shirt = pick.choice(SHIRTS)
                m.lathe([(0.36, 0), (0.34, 0.52), (0.1, 0.66), (0.23, 0.9), (0, 1.12)],
                        [shirt, shirt, "#E0AE86", "#54402F"], 5,
                        -14 + 2.1 * seat + pick.uniform(-.3, .3), 0.5 + 0.75 * (row + 1), 1.3 * row + .1, weight=0.4)
        if row < 4:
            m.keep_faces(first, lambda corner, outward: outward @ away < 0.4)
    for x in (-14.5, 0, 14.5):
        m.box((0.3, 8.1, 0.3), BLUE, x, 0, 6.2, weight=0.5)
    m.panel((-15.5, 7.2, -0.6), (31, 0, 0), (0, 0.9, 7.8), (0, 1, 0), "#2F74C4", 0.6)
    m.panel((-15.5, 7.15, -0.6), (31, 0, 0), (0, 0.9, 7.8), (0, -1, 0), "#D8E4EE", 0.4)
    m.panel((-15.5, 6.75, -0.6), (31, 0, 0), (0, 0.5, 0), (0, 0, -1), YELLOW, 0.5)


def arch(m, colour=BLUE, chequered=False):
    """Over the road, which runs along z."""
    for x in (-10.5, 10.5):
        m.box((1.0, 6.4, 1.0), colour, x, 0, 0, bevel=0.1)
    m.box((22, 1.9, 1.1), WHITE if chequered else colour, 0, 5.6, 0, bevel=0.1, hide="")
    for z, outward in ((-0.58, -1), (0.58, 1)):
        for column in range(16):
            x = -10 + 1.25 * column
            if chequered:
                m.panel((x, 5.85 + 0.7 * (column % 2), z), (1.25, 0, 0), (0, 0.7, 0), (0, 0, outward), INK, lit=False)
            else:
                m.poly([(x, 5.9, z), (x + .55, 5.9, z), (x + 1.15, 7.2, z), (x + .6, 7.2, z)], (0, 0, outward),
                       WHITE if colour == RED else YELLOW, lit=False)


def start_lamp(m, x, y, z):
    """A dome that glows from its middle: on the second lap it passes right above the camera."""
    corners, rings = 28, ((.56, "#4A4A4A"), (.5, "#8C8C8C"), (.3, "#D8D8D8"))
    middle = m.points([(x, y + .06, z)])
    around = [m.points([(x + radius * math.sin(a), y + .1 * (.56 - radius) + radius * math.cos(a), z)
                        for a in np.linspace(0, 2 * math.pi, corners, endpoint=False)]) for radius, _ in rings]
    for k in range(corners):
        following = (k + 1) % corners
        for outer, inner, (_, dark), (_, light) in zip(around, around[1:], rings, rings[1:]):
            m.face([outer + k, outer + following, inner + following, inner + k], (0, 0, -1), [dark, dark, light, light])
        m.face([around[-1] + k, around[-1] + following, middle], (0, 0, -1), [rings[-1][1], rings[-1][1], "#FFFFFF"])


def hoarding(m, colour):
    m.box((8.2, 2.2, 0.2), colour, 0, -0.2, 0, weight=0.6)
    for slash in range(3):
        x = -2.9 + 2.3 * slash
        m.poly([(x, 1.05, -.13), (x + .7, 1.05, -.13), (x + 1.3, 1.85, -.13), (x + .6, 1.85, -.13)],
               (0, 0, -1), WHITE, lit=False)


def tyre_pile(m, colour):
    m.lathe([(0.7, -0.1), (0.7, 0.9), (0.7, 1.4), (0.3, 1.5)], ["rubber", colour, "dark"], 6, weight=0.4)


def flat(m, corners, z, colour):
    """Seen from both sides."""
    for outward in (-1, 1):
        m.poly([(x, y, z) for x, y in corners], (0, 0, outward), colour, lit=False)


def windmill(m):
    m.lathe([(4.2, -FOOTING), (3.8, 3), (2.6, 14), (3.0, 14), (2.4, 16.2), (0, 17.8)],
            ["brick", "cream", RED, RED, RED], 10, weight=0.5)
    m.box((1.6, 2.8, 0.5), "wood dark", z=-3.9, weight=0.4)
    for sail in range(4):
        with m.at(0, 14.4, -4.2, roll=24 + 90 * sail):
            m.box((0.36, 10.4, 0.3), "wood dark", weight=0.3)
            for slat in range(4):
                y = 2.2 + 2.05 * slat
                flat(m, [(0.2, y), (2.5, y), (2.5, y + 1.8), (0.2, y + 1.8)], 0, "#F6F0E2")


def farm(m):
    gabled(m, 13, 7, 12, "#C8463A", "#55637A", x=-4)
    m.panel((-6.6, 0, -0.05), (5.2, 0, 0), (0, 5, 0), (0, 0, -1), "#96342C", lit=False)
    for way in (-1, 1):
        flat(m, [(-4 - way * 2.6, 0), (-4 - way * 2.15, 0), (-4 + way * 2.6, 5), (-4 + way * 2.15, 5)],
             -0.12 + 0.02 * way, WHITE)
    flat(m, [(-5, 7.2), (-3, 7.2), (-3, 9.2), (-5, 9.2)], -0.06, WHITE)
    m.lathe([(3, -FOOTING), (3, 9), (3, 11), (3, 15), (2.1, 17), (0, 17.8)], ["ice", BLUE, "ice", "steel", "steel"],
            10, 7, 0, 4, weight=0.5)
    for x in (-15, -12.4, 12.6):
        m.cylinder(1.1, 2.2, "#E8C45A", 8, x, -0.6, -3, weight=0.4)


def big_wheel(m):
    radius, hub, cabins = 11, 13.5, 12
    rim = [(radius * math.sin(a), hub + radius * math.cos(a), 0) for a in np.linspace(0, 2 * math.pi, 3 * cabins + 1)]
    with m.at(unlit=kit.THIN):
        m.tube(rim, 0.24, WHITE, 3, lit=False)
        for x, y, _ in rim[:-1:3]:
            m.tube([(0, hub, 0), (x, y, 0)], 0.12, "#DCE6F0", 3, lit=False)
    for x in (-6, 6):
        m.tube([(x, -FOOTING, 0.9), (0, hub, 0.9)], 0.45, RED, 5, weight=0.3)
    for number, (x, y, _) in enumerate(rim[:-1:3]):
        m.lathe([(0, -2.1), (1.15, -1.8), (1.25, -0.9), (1.25, -0.3), (0, 0.3)],
                [SHIRTS[number % 3]] * 2 + ["ice", SHIRTS[number % 3]], 6, x, y, -1.3, weight=0.4)
    for x, colour in ((-13, BLUE), (13, RED)):
        m.lathe([(3.4, -FOOTING), (3.4, 2.6), (3.9, 2.6), (0, 6.4)], [WHITE, colour, colour], 8, x, 0, 0, weight=0.4)


def castle(m):
    stone, roof = "#D9D2C4", "#3F6E9E"
    m.box((20, 8 + FOOTING, 5), stone, 0, -FOOTING, 2.5, weight=0.5)
    for x in range(-8, 9, 2):
        m.box((1.1, 1.0, 0.8), stone, x, 8, 0.4, weight=0.3)
    flat(m, [(-2, 0), (2, 0), (2, 3.6), (1.1, 5), (-1.1, 5), (-2, 3.6)], -0.06, "#5B4230")
    for x, z, height in ((-10.5, 1.5, 12), (10.5, 1.5, 12), (2, 7, 17)):
        m.lathe([(2.7, -FOOTING), (2.5, height), (3.2, height), (0, height + 6)], [stone, roof, roof],
                9, x, 0, z, weight=0.5)
        flat(m, [(x - .45, height - 3.6), (x + .45, height - 3.6), (x + .45, height - 1.8), (x - .45, height - 1.8)],
             z - 2.68, INK)
        flat(m, [(x, height + 5.8), (x + 2.6, height + 6.6), (x, height + 7.4)], z, RED)


def lighthouse(m):
    bands = [(3.4 - 0.25 * k, 2 + 3.4 * k) for k in range(6)]
    m.lathe([(7, -FOOTING), (5.4, 1.2), (3.4, 2)], "#9AA3AE", 7, jitter=0.12, weight=0.4)
    m.lathe(bands + [(3, 19), (3, 19.6), (1.6, 19.6)],
            [RED, WHITE, RED, WHITE, RED, "navy", "navy", "navy"], 10, weight=0.5)
    m.lathe([(1.6, 19.6), (1.6, 22)], "#FFE9A0", 8, lit=False)
    m.lathe([(2.3, 22), (0, 24.4)], RED, 8, weight=0.4)
    gabled(m, 7, 3.6, 7, WHITE, RED, x=10)


def balloon(m, x, height, z, colours, size):
    with m.at(x, height, z, scale=size):
        envelope = [(1.0, 2.6), (2.5, 4.5), (3.8, 6.6), (4.8, 8.6), (5.2, 10.5), (5.0, 12.3), (4.2, 13.8), (2.9, 14.9),
                    (0, 15.7)][::1 if size > 1 else 2]      # the small ones are far away
        for gore in range(10):
            m.lathe(envelope, colours[gore % 2], 1, weight=0.3, arc=(36 * gore, 36 * gore + 36))
        m.box((1.6, 1.2, 1.6), "wood", hide="", weight=0.3)
        for rope in (-0.75, 0.75):
            m.tube([(rope, 1.2, 0), (rope * 1.2, 2.7, 0)], 0.06, "wood dark", 3, lit=False)


def balloons(m):
    balloon(m, 0, 3, 0, (RED, YELLOW), 1.15)
    balloon(m, -17, 15, 16, (BLUE, WHITE), 0.9)
    balloon(m, 19, 21, 22, ("#8A63C8", YELLOW), 0.8)


def lake(m):
    shore = np.linspace(0, 2 * math.pi, 17)[:-1]
    # It lies along the slope of the bank
    for reach, lift, colour in ((1.1, 0.10, "#E3D5A8"), (1.0, 0.16, "#6FB6E4")):
        m.poly([(16 * reach * math.sin(a), lift + 0.114 * 8 * reach * math.cos(a), 8 * reach * math.cos(a))
                for a in shore], (0, 1, 0), colour, lit=False)
    for x, colour in ((-6, WHITE), (5, YELLOW)):
        m.box((3.2, 0.6, 1.1), RED, x, 0.1, 0, weight=0.3)
        flat(m, [(x - 1.3, 1), (x + 1.2, 1), (x + 0.3, 5)], 0, tone(kit.rgb(colour), 1.0))


LANDMARKS = {"windmill": windmill, "farm": farm, "big wheel": big_wheel, "castle": castle,
             "lighthouse": lighthouse, "balloons": balloons}
