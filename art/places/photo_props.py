"""What stands in the customers' photos. Each thing stands on y = 0 at its own origin and looks towards -z."""
import math
import random

import numpy as np

import kit
from kit import colour_of, mix, tone

PANE = ["#4C7297", "#4C7297", "#B4D6EE", "#B4D6EE"]
TRIM = "#F7F4EC"
STOREY = 2.7
BLOOMS = ("#F0566B", "#FFD24A", "#FFFFFF", "#C08BFF")


def front(m, x, y, width, height, colour, proud=0.03, lit=False):
    """A rectangle on a wall, from the middle of its lower edge."""
    m.panel((x - width / 2, y, -proud), (width, 0, 0), (0, height, 0), (0, 0, -1), colour, 0.6, lit=lit)


def window(m, x, y, width=1.1, height=1.3, shutters=None):
    front(m, x, y - 0.09, width + 0.18, height + 0.18, TRIM, lit=True)
    for side in (-1, 1):
        front(m, x + side * (width / 4 + 0.015), y, width / 2 - 0.03, height, PANE, 0.05)
        if shutters:
            front(m, x + side * (width / 2 + 0.3), y - 0.05, 0.38, height + 0.1, shutters, lit=True)
    m.box((width + 0.3, 0.07, 0.16), TRIM, x, y - 0.16, -0.08, hide="f", weight=0.5)


def door(m, x, colour):
    front(m, x, 0, 1.25, 2.25, TRIM, lit=True)
    front(m, x, 0.1, 1.0, 2.03, colour, 0.05, lit=True)
    front(m, x, 1.35, 0.55, 0.55, PANE, 0.07)
    m.box((1.5, 0.14, 0.5), "paving", x, 0, -0.25, hide="bf", weight=0.5)


def gabled(m, width, height, depth, wall, roof, slope=0.38):
    """Walls and roof; the gable is in front."""
    ridge, half, eaves = height + width * slope, width / 2, 0.3
    m.box((width, height, depth), wall, z=depth / 2, hide="btf", weight=0.7)
    m.poly([(-half, height, 0), (half, height, 0), (0, ridge, 0)], (0, 0, -1), wall, 0.7)
    for side in (-1, 1):
        low = np.array([side * (half + eaves), height - eaves * slope * 2 + 0.1, -eaves])
        up = (-low[0], ridge + 0.1 - low[1], 0)
        m.panel(low, up, (0, 0, depth + eaves), (side, 1, 0), roof, 0.35)
        m.panel(low - (0, 0.2, 0), up, (0, 0.2, 0), (0, 0, -1), TRIM, 0.5)
        m.panel(low - (0, 0.2, 0), up, (0, 0, depth), (-side, -1, 0), tone(colour_of(roof), 0.7), 0.2)


def town_house(m, width, floors, wall, roof, accent, shop=False):
    gabled(m, width, floors * STOREY, 7, wall, roof)
    columns = (-width * 0.25, width * 0.25)
    for floor in range(1, floors):
        for x in columns:
            window(m, x, floor * STOREY + 0.7, shutters=None if shop else accent)
    window(m, 0, floors * STOREY + 0.25, 0.7, 0.7)
    door(m, columns[1] + 0.3, accent)
    window(m, columns[0] + 0.3 * shop, 0.75, 2.4 if shop else 1.3, 1.35)
    if shop:
        with m.at(0, 3.0, -0.06):
            kit.awning(m, width - 0.4, 1.1, 0.45, (accent, "white"), 8)


def flowers(m, length, seed):
    """A bed along x."""
    pick = random.Random(seed)
    for x in np.arange(-length / 2, length / 2, 0.55):
        with m.at(x, 0, pick.uniform(-0.1, 0.1)):
            kit.bush(m, pick.uniform(0.32, 0.42), pick.randrange(99))
            bloom = pick.choice(BLOOMS)
            with m.at(unlit=kit.THIN):
                for _ in range(5):
                    where = pick.uniform(-.25, .25), pick.uniform(0.3, 0.4), pick.uniform(-.25, .25)
                    m.lathe([(0, -0.04), (0.06, 0), (0, 0.05)], bloom, 4, *where, lit=False)


def picket_fence(m, length):
    for x in np.arange(-length / 2, length / 2, 0.3):
        outline = [(x - .08, 0, 0), (x + .08, 0, 0), (x + .08, 0.85, 0), (x, 0.98, 0), (x - .08, 0.85, 0)]
        for side in (-1, 1):
            m.poly([(px, y, side * 0.03) for px, y, _ in outline], (0, 0, side), TRIM, 0.5)
    for y in (0.25, 0.65):
        m.box((length, 0.08, 0.04), TRIM, y=y, weight=0.4)


def hedge(m, length, height=1.3, seed=1):
    pick = random.Random(seed)
    for x in np.arange(-length / 2, length / 2, height * 1.15):
        with m.at(x, 0, pick.uniform(-0.2, 0.2), weight=0.6):
            kit.bush(m, height * pick.uniform(0.85, 1.15), pick.randrange(99))


def wheelie_bin(m, colour):
    m.box((0.55, 0.95, 0.6), colour, bevel=0.04)
    m.box((0.62, 0.08, 0.68), tone(colour_of(colour), 0.75), y=0.95, bevel=0.03)


def bench(m):
    m.box((1.7, 0.07, 0.5), "wood", y=0.42, hide="")
    m.box((1.7, 0.38, 0.06), "wood", y=0.58, z=0.25, hide="")
    for x in (-0.7, 0.7):
        m.box((0.08, 0.42, 0.45), "dark", x, weight=0.4)


# --- the country ---------------------------------------------------------------------------------

def field_gate(m, width=3.6):
    """Five bars and a brace between two stone posts."""
    for side in (-1, 1):
        m.box((0.42, 1.65, 0.42), "#B9B2A2", side * (width / 2 + 0.22), bevel=0.06)
        m.box((0.11, 1.35, 0.09), "#C99A62", side * (width / 2 - 0.08), 0.12)
        m.tube([(side * (width / 2 - 0.1), 0.25, -0.06), (0, 1.35, -0.06)], 0.05, "#C99A62", 4)
    for bar in range(5):
        m.box((width, 0.11, 0.05), "#D8AC74", y=0.22 + 0.27 * bar, hide="")


def sheep(m):
    with m.at(0, 0.62, 0, roll=90):
        m.lathe([(0, -0.55), (0.3, -0.42), (0.37, 0), (0.3, 0.42), (0, 0.55)], "#F6F2E6", 8, jitter=0.08)
    m.box((0.3, 0.24, 0.2), "dark", 0.62, 0.66, bevel=0.06, hide="")
    for x in (-0.3, 0.3):
        for z in (-0.15, 0.15):
            m.box((0.08, 0.36, 0.08), "dark", x, 0, z, hide="bt", weight=0.4)


def hay_bale(m):
    with m.at(0, 0.72, 0.55, pitch=-90):
        m.cylinder(0.75, 1.1, "#DDB44E", 12, top="#F0D27C", bevel=0.08, bottom=True)


def barn(m):
    gabled(m, 9, 3.8, 12, "#C8463A", "#55637A")
    front(m, 0, 0, 4.1, 3.4, TRIM, lit=True)
    for side in (-1, 1):
        front(m, side * 0.97, 0.1, 1.76, 3.1, "#96342C", 0.06, lit=True)
    window(m, 0, 4.6, 1.0, 1.0)
    m.lathe([(1.8, 0), (1.8, 7), (1.3, 8.2), (0, 8.7)], ["ice", "steel", "steel"], 10, 6.8, 0, 3, weight=0.4)


def tuft(m, pick):
    with m.at(unlit=kit.THIN):
        for _ in range(4):
            with m.at(yaw=pick.uniform(0, 360), roll=pick.uniform(-28, 28)):
                blade = [(-0.025, 0, 0), (0.025, 0, 0), (0, pick.uniform(0.14, 0.28), 0)]
                for side in (-1, 1):
                    m.poly(blade, (0, 0, side), ["#4F8A3C", "#4F8A3C", "#8DBB58"], lit=False)


# --- the car park --------------------------------------------------------------------------------

def supermarket(m, width, colour):
    m.box((width, 4.6, 10), "#F1EDE2", z=5, hide="btf", weight=0.5)
    m.box((width + 0.6, 1.1, 1.6), colour, y=3.3, z=-0.5, hide="f", weight=0.5)
    m.box((width + 0.7, 0.16, 1.7), "yellow", y=3.16, z=-0.5, hide="f", weight=0.4)
    with m.at(0, 0.3, -0.05):
        kit.glass_front(m, width - 3, 2.7, round(width / 2.4))
    with m.at(0, 4.5, -1.45):
        with m.at(pitch=-90):
            m.lathe([(1.25, 0), (1.25, 0.1), (1.05, 0.12), (0, 0.12)], ["yellow", "yellow", "white"], 20)
        basket = [(-0.42, -0.25, -0.16), (0.42, -0.25, -0.16), (0.6, 0.4, -0.16), (-0.6, 0.4, -0.16)]
        m.poly(basket, (0, 0, -1), colour, lit=False)
        for x in (-0.3, 0.3):
            front(m, x, -0.58, 0.2, 0.2, "night", 0.16)


def trolley_shelter(m):
    for x in (-1.6, 1.6):
        for z in (-0.8, 0.8):
            m.box((0.08, 2.1, 0.08), "steel", x, 0, z, weight=0.4)
    m.box((3.6, 0.14, 2.0), "teal", y=2.1, bevel=0.05, hide="")
    for x in np.arange(-1.1, 1.2, 0.45):
        m.box((0.38, 0.42, 0.55), "steel", x, 0.45, top="iron", hide="", weight=0.5)
        m.box((0.05, 0.05, 0.6), "red", x + 0.2, 0.95, hide="", weight=0.4)
        m.box((0.05, 0.9, 0.5), "iron", x + 0.17, 0.05, weight=0.4)


def parking_sign(m):
    m.cylinder(0.04, 2.0, "steel", 6, weight=0.4)
    m.box((0.75, 0.75, 0.06), "#2A6FD0", y=2.0, bevel=0.02, hide="")
    strokes = ((-0.12, 2.12, 0.1, 0.52), (0, 2.55, 0.3, 0.09), (0, 2.32, 0.3, 0.09), (0.14, 2.35, 0.1, 0.26))
    for layer, stroke in enumerate(strokes):
        front(m, *stroke, "white", 0.04 + 0.004 * layer)


# --- the quay ------------------------------------------------------------------------------------

def bollard(m):
    m.lathe([(0.2, 0), (0.14, 0.08), (0.13, 0.36), (0.22, 0.44), (0.2, 0.52), (0, 0.57)], "night", 10)


def hull(m, length, colour):
    """The bow points along +x; y = 0 is the water."""
    plan = np.array([(-0.5, -0.13), (0.2, -0.16), (0.5, 0), (0.2, 0.16), (-0.5, 0.13)]) * length
    deck = [np.array([x, 1.1 + 0.06 * max(x, 0) ** 1.6, z]) for x, z in plan]
    for a, b in zip(deck, deck[1:] + deck[:1]):
        outward = (a + b) * (1, 0, 1)
        keel = [p * (0.86, 0, 0.8) for p in (a, b)]
        rail = [low + (high - low) * 0.78 for low, high in zip(keel, (a, b))]
        m.poly([keel[0], keel[1], rail[1], rail[0]], outward, colour, 0.6)
        m.poly([rail[0], rail[1], b, a], outward, TRIM, 0.6)
    m.poly([(x * 0.96, 1.0, z * 0.94) for x, z in plan], (0, 1, 0), "wood", 0.4)


def fishing_boat(m, colour):
    hull(m, 8, colour)
    m.box((2.2, 1.7, 1.6), TRIM, -1.2, 1.0, bevel=0.05, weight=0.6)
    m.box((2.24, 0.5, 1.3), "glass", -1.2, 1.9, lit=False)
    m.box((1.8, 0.5, 1.64), "glass", -1.2, 1.9, lit=False)
    m.box((2.6, 0.14, 1.9), colour, -1.2, 2.7, hide="", weight=0.5)
    m.cylinder(0.07, 4.2, "wood", 5, 1.2, 1.0, weight=0.4)
    kit.bunting(m, (1.2, 5.1, 0), (3.9, 1.7, 0), 7, 0.15, 0.32)
    kit.bunting(m, (1.2, 5.1, 0), (-2.4, 2.9, 0), 7, 0.2, 0.32)


def sailing_boat(m, colour):
    hull(m, 6, TRIM)
    m.cylinder(0.06, 7, "white", 5, 0.4, 1.0, weight=0.3)
    for cloth, corners in ((TRIM, [(0.3, 1.8), (-2.7, 1.9), (0.3, 7.8)]),
                           (colour, [(0.55, 1.6), (2.8, 1.6), (0.55, 7)])):
        for side in (-1, 1):
            m.poly([(x, y, side * 0.03) for x, y in corners], (0, 0, side), cloth, 0.3)


def crates(m):
    for x, y, colour in ((0, 0, "blue"), (0.85, 0, "orange"), (0.4, 0.45, "teal")):
        m.box((0.8, 0.44, 0.55), colour, x, y, bevel=0.03, top="dark")


# --- far away ------------------------------------------------------------------------------------

def hill(m, width, height, colour, haze):
    """A flat outline without light of its own, paler at its foot."""
    xs = np.linspace(-width / 2, width / 2, 13)
    tops = height * np.abs(np.cos(xs / width * math.pi)) ** 1.5
    foot = mix(colour, haze, 0.45)
    for x0, x1, y0, y1 in zip(xs, xs[1:], tops, tops[1:]):
        m.poly([(x0, -2, 0), (x1, -2, 0), (x1, y1, 0), (x0, y0, 0)], (0, 0, -1),
               [foot, foot, colour, colour], lit=False)
