"""The road of the circuit and what stands at its edge. Sharp things close to the car are what makes speed visible."""
import math
from dataclasses import dataclass, field
from typing import Callable

import numpy as np

import kit
from kit import tone, turn

ROAD = 6.2                          # half the asphalt
WALL = 9.4                          # from the middle to the face of a barrier: the game stops a car's corners here
GRASS, TAR, WHITE, RED, BLUE, YELLOW, INK = "#86BD5C", "#7B8794", "#F4F5F5", "#E2483A", "#2F6DB5", "#F2B63A", "#1F2A3A"
SEAM, PATCH, RUBBER, PAINT = "#5D6673", "#707B89", "#5E6775", "#F0F4F6"

# across the road, from the middle outwards: distance, height, colour of the strip that ends there
PROFILE = [(0.0, 0, None), (2.0, 0, TAR), (ROAD - 0.45, 0, TAR), (ROAD - 0.2, 0, WHITE), (ROAD, 0, TAR),
           (ROAD + 1.0, 0.02, "kerb"),
           (ROAD + 3.4, 0, "#9CC76B"), (ROAD + 12.0, 0.5, GRASS), (ROAD + 34.0, 3.0, "#7DB457")]
PAVED = 6                           # so many entries of the profile lie in the fine sheet of the lightmap
ROUND = range(2, 6)                 # the entries whose edges are seen to be round in a corner
PIECES = {1: 3, -1: 2, 0: 1}        # of such an edge in a slab: inside of a corner, outside, on a straight
FINISH = 26                         # metres into the first section


@dataclass
class Section:
    kind: str                       # S straight, R or L corner
    dressing: str
    at: Callable                    # metres into the section -> place, heading in degrees
    length: float
    sheets: dict = field(default_factory=dict)      # of the lightmap, for the asphalt left (-1) and right of the middle

    @property
    def outer(self):
        """The side of the outside of a corner: -1 left, 1 right, 0 on a straight."""
        return {"S": 0, "R": -1, "L": 1}[self.kind]

    def point(self, along, across, height=0.0):
        place, heading = self.at(along)
        return place + turn(heading)[:, 0] * across + (0, height, 0)

    def on_road(self, m, along, across=0.0):
        return m.at(*self.point(along, across), yaw=self.at(along)[1])

    def beside(self, m, along, across):
        """On the ground, with -z towards the road."""
        return m.at(*self.point(along, across, ground(across)), yaw=self.at(along)[1] + math.copysign(90, across))

    def evenly(self, step):
        count = round(self.length / step)
        return [self.length * k / count for k in range(count + 1)]


def ground(across):
    return float(np.interp(abs(across), [d for d, _, _ in PROFILE], [y for _, y, _ in PROFILE]))


def worn_tar(section):
    """Rubber on the racing line, mottled tar; nothing beyond the white line and on the finish."""
    corner, clean = section.outer, section.dressing == "start"

    def paint(u, v):
        shade = 0.03 * np.sin(u * .9 + np.sin(v * 1.1)) * np.sin(v * 1.7 + u * .13)
        for lane in (0.9, 2.3) if corner else (1.1, 2.6):
            shade = shade - (0.10 if corner else 0.05) * np.exp(-((v - lane - 0.4 * np.sin(u * .12)) / 0.28) ** 2)
        return (1 + shade * (v < ROAD - 0.5) * ~(clean & (abs(u - FINISH) < 1.5)))[..., None]
    return paint


def surface(m, section, pick):
    """Slabs of asphalt, lines, kerbs and verges; the inner verge of a corner is cut short of its centre."""
    cuts = section.evenly(4)
    slabs = [[pick.uniform(0.955, 1.035) for _ in range(3)] for _ in cuts]     # left, middle and right lane
    for side in (-1, 1):
        strips = PROFILE[:-1] if side == -section.outer else PROFILE
        coarse = m.chart(section.length, strips[-1][0], 0.5)
        fine = m.chart(section.length, strips[PAVED - 1][0], 2.0, worn_tar(section))
        section.sheets[side] = fine
        pieces = PIECES[-side * section.outer]

        def edge(line, start, end):
            """Corners on the outer edge of a strip, and where they lie on the road."""
            across, height, _ = strips[line]
            along = np.linspace(start, end, (pieces if line in ROUND else 1) + 1)
            first = m.points([section.point(s, side * across, height) for s in along])
            return [(first + k, (s, across)) for k, s in enumerate(along)]

        for k, (u0, u1) in enumerate(zip(cuts, cuts[1:])):
            edges = [edge(line, u0, u1) for line in range(len(strips))]
            for j in range(1, len(strips)):
                colour = strips[j][2]
                if colour == "kerb":
                    colour = (BLUE if section.kind == "S" else RED) if k % 2 else WHITE
                elif j <= 2:
                    colour = tone(kit.rgb(TAR), slabs[k][1 if j == 1 else 1 + side])
                elif j >= PAVED:
                    colour = tone(kit.rgb(colour), 1.0 if k % 2 else 0.94)
                for corners in between(edges[j - 1], edges[j]):
                    m.face([index for index, _ in corners], (0, 1, 0), colour, [uv for _, uv in corners],
                           fine if j < PAVED else coarse)


def between(a, b):
    """The faces of a strip whose edges have equally many corners, or one of them only two."""
    if len(a) == len(b):
        return [[a[k], b[k], b[k + 1], a[k + 1]] for k in range(len(a) - 1)]
    if len(a) > len(b):
        a, b = b, a
    return [[a[0], b[k], b[k + 1]] for k in range(len(b) - 1)] + [[a[0], b[-1], a[1]]]


def beside_middle(corners, side):
    """What of a polygon of points (along, across) lies on that side of the road."""
    part = []
    for a, b in zip(corners, corners[1:] + corners[:1]):
        if a[1] * side >= 0:
            part.append(a)
        if a[1] * b[1] < 0:
            part.append(a + (b - a) * a[1] / (a[1] - b[1]))
    return part


def stripe(m, section, points, width, colour, height):
    """Flat on the asphalt, through points (along, across), in the light of the road."""
    for k, (a, b) in enumerate(zip(points, points[1:])):
        way = np.subtract(b, a)
        way = way * width / 2 / np.linalg.norm(way)
        aside = np.array([-way[1], way[0]])
        if k:
            a = a - way                                         # fills the outside of the corner
        for side, sheet in section.sheets.items():
            corners = beside_middle([a - aside, a + aside, b + aside, b - aside], side)
            if len(corners) > 2:
                first = m.points([section.point(*corner, height) for corner in corners])
                m.overlay(list(range(first, first + len(corners))), (0, 1, 0), colour,
                          [(along, abs(across)) for along, across in corners], sheet)


def marks(m, section, pick):
    """Lane dashes, tar seams, patches and the rubber of hard braking, each kind at a height of its own, all below
    the shadows of the cars."""
    for s in section.evenly(6.6)[:-1]:
        for lane in (-2.0, 2.0):
            stripe(m, section, [(s + 1, lane), (s + 3.8, lane)], 0.2, PAINT, 0.016)
    for s in section.evenly(8)[:-1]:
        stripe(m, section, [(s + pick.uniform(-.12, .12), x) for x in (-5.7, -2, 2, 5.7)], 0.13, SEAM, 0.008)
    for _ in range(round(section.length / 13)):
        s, x = pick.uniform(1, section.length - 5), pick.uniform(-4.6, 4.6)
        stripe(m, section, [(s, x), (s + pick.uniform(1.6, 3.6), x)], pick.uniform(0.8, 1.6), PATCH, 0.004)
        s, x = pick.uniform(0, section.length - 7), pick.uniform(-4.6, 4.6)
        stripe(m, section, [(s + 1.6 * k, x + pick.uniform(-.3, .3)) for k in range(5)], 0.05, SEAM, 0.008)
    for _ in range(3 if section.outer else 0):
        s, x = pick.uniform(0, section.length - 20), pick.uniform(-3, 1.5) * section.outer
        for tyre in (-0.75, 0.75):
            stripe(m, section, [(s + 3 * k, x + tyre + section.outer * 0.06 * k * k)
                                for k in range(7)], 0.17, RUBBER, 0.012)


def grid_box(m, section, along, across):
    nose = along + 2.7
    stripe(m, section, [(nose - 1.6, across - 1.3), (nose, across - 1.3), (nose, across + 1.3),
                        (nose - 1.6, across + 1.3)], 0.16, PAINT, 0.02)


def finish_line(m, section):
    for column in range(10):
        for row in range(3):
            x, s = -5.175 + 1.15 * column, FINISH - 1.35 + 0.9 * row
            stripe(m, section, [(s, x), (s + 0.9, x)], 1.15, (PAINT, INK)[(column + row) % 2], 0.02)


def barrier(m, section, side):
    """One unbroken wall in blocks of two colours: its face, its top and its back."""
    colours = (WHITE, "#4F9BE0") if section.kind == "S" else (WHITE, RED)
    outline = [(WALL, 0), (WALL + 0.1, 0.85), (WALL + 0.4, 0.85), (WALL + 0.5, 0)]
    cuts = section.evenly(3.3 if side != -section.outer else 4.4)
    if section.kind == "S":
        cuts = [cut for k, cut in enumerate(cuts) if k % 3 != 1]       # white blocks are twice as long
    chart = m.chart(section.length, 2.0, 0.8)
    rows = [m.points([section.point(s, side * d, y) for d, y in outline]) for s in cuts]
    for k, (u0, u1) in enumerate(zip(cuts, cuts[1:])):
        away = turn(section.at(u0)[1])[:, 0] * side
        colour = kit.rgb(colours[k % len(colours)])
        for j, (v0, v1, outward, light) in enumerate(((0, .85, -away, 1.1), (.85, 1.15, (0, 1, 0), 1.05),
                                                      (1.15, 2.0, away, 1))):
            m.face([rows[k] + j, rows[k] + j + 1, rows[k + 1] + j + 1, rows[k + 1] + j], outward, tone(colour, light),
                   [(u0, v0), (u0, v1), (u1, v1), (u1, v0)], chart)


def catch_fence(m, section, side):
    """Posts and wires on the barrier."""
    cuts, across = section.evenly(5), side * (WALL + 0.3)
    with m.at(unlit=kit.THIN):
        for s in cuts[:-1]:
            m.tube([section.point(s, across, 0.85), section.point(s, across, 2.9),
                    section.point(s, across - side * 0.5, 3.5)], 0.055, "#55637A", 3, lit=False)
        for height in (1.6, 2.3, 2.9):
            m.tube([section.point(s, across, height) for s in (0, section.length)], 0.018, "#8A98AB", 3, lit=False)


def slalom_poles(m, section, side):
    """Close and upright: nothing else rushes past like them. Each is a wedge towards the road, without a back."""
    band = BLUE if section.kind == "S" else RED
    for s in section.evenly(5)[:-1]:
        with section.on_road(m, s, side * (WALL + 0.75)), m.at(unlit=kit.THIN):
            for low, high, radius, colour in ((0.3, 1.5, 0.07, WHITE), (1.5, 2.0, 0.085, band),
                                              (2.0, 2.5, 0.07, WHITE)):
                edge, back = -side * radius, side * radius / 2
                for way in (-radius, radius):
                    m.poly([(edge, low, 0), (edge, high, 0), (back, high, way), (back, low, way)], (-side, 0, way),
                           colour, lit=False)


def chevrons(m, section):
    """Arrow boards on the outside of a corner. Seen from the road, a board's +x is on the right."""
    way = -section.outer
    for k in range(8):
        with section.beside(m, section.length * (k + 0.7) / 8.6, section.outer * (WALL + 1.1)):
            m.panel((-1.4, 1.05, 0), (2.8, 0, 0), (0, 1.6, 0), (0, 0, -1), RED, lit=False)
            m.box((2.9, 1.7, 0.1), "#5C6675", y=1.0, z=0.08, hide="", weight=0.3)
            for leg in (-1, 1):
                m.box((0.12, 1.0, 0.1), "#5C6675", leg, z=0.08, hide="btlr", weight=0.3)
            for tail in (-0.95, 0.15):
                for edge in (1.2, 2.5):
                    corners = [(tail, edge), (tail + .42, edge), (tail + .87, 1.85), (tail + .45, 1.85)]
                    m.poly([(way * x, y, -0.03) for x, y in corners], (0, 0, -1), WHITE, lit=False)


def distance_boards(m, section, side):
    """Three, two, one bars before a corner."""
    for bars in (3, 2, 1):
        with section.on_road(m, section.length - 11 * bars + 4, side * (WALL + 1.3)):
            m.box((1.3, 2.9, 0.12), WHITE, weight=0.4)
            for bar in range(bars):
                y = 1.15 + 0.52 * bar
                m.poly([(-.55, y, -.09), (.55, y + .3, -.09), (.55, y + .58, -.09), (-.55, y + .28, -.09)],
                       (0, 0, -1), RED, lit=False)
