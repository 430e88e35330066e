"""The street that drifts by on the loading screen: two pictures that join without a seam, again and again.

    blender -b --python title_street.py [-- draft]
"""
import os
import sys
import tempfile

ART = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
sys.path[:0] = [os.path.join(ART, "places"), os.path.join(ART, "common")]

import numpy as np
from PIL import Image

import bake
import kit
import photo_props as props
import studio
from bake import PROJECT
from kit import rgb, turn
from photo_sets import ACCENTS, DAY, GRADE, ROOFS, WALLS, put

LENGTH = 50.0                               # metres until it begins again
PIXELS_A_METRE = 40
START = -0.3                                # of the first picture: both joints lie between two houses
SHARED = 1                                  # columns at each end of a picture that its neighbour shows, too
HEIGHT, PITCH = 10.5, 9                     # of the view: metres, degrees
PAVING, LAWN = "#D9D2C4", "#8CC25E"
# From the left: where, how wide, how many floors, and whether there is a shop
HOUSES = ((3.6, 6.4, 2, True), (10.6, 6.0, 1, False), (21.0, 6.2, 2, False), (27.8, 5.8, 2, True),
          (38.4, 6.2, 1, False), (45.4, 6.2, 2, True))
# Where, and how high
TREES = ((14.9, 4.6), (17.0, 3.7), (32.1, 4.3), (34.4, 4.9), (49.6, 3.9))
# Where, how wide and how high
FAR_BLOCKS = ((7.2, 2.2, 6.4), (9.4, 2.2, 7.4), (13.6, 3, 6.6), (16.4, 2.2, 7.8), (31.6, 3, 6.5), (34.2, 2, 7.7),
              (36.8, 2.6, 7), (41.4, 2.4, 7.5), (48.6, 2.6, 7.2))


def street(m):
    m.panel((0, 0, -3.2), (LENGTH, 0, 0), (0, 0, 5), (0, 1, 0), PAVING)
    m.panel((3, 0, 1.8), (LENGTH, 0, 0), (0, 0, 12), (0, 1, 0), LAWN, 0.4)     # its ends lie behind the first house
    for number, (x, width, floors, shop) in enumerate(HOUSES):
        put(m, props.town_house, x, 1.8, width, floors, WALLS[number], ROOFS[number % 2], ACCENTS[number % 3], shop)
    for seed, (x, height) in enumerate(TREES):
        put(m, kit.round_tree, x, 3.4, height, seed, ("leaf", "#6AAE4C", "#5BA556")[seed % 3], yaw=70 * seed)
    for x, length in ((15.75, 4.0), (33.0, 4.4), (49.45, 1.7)):
        put(m, props.picket_fence, x, 1.9, length)
        put(m, props.flowers, x, 2.5, length - 0.4, int(x))
    for x in (7.2, 24.5, 41.9):
        put(m, kit.street_lamp, x, -2.4, 4.6)
    put(m, props.bench, 15.7, 0.9)
    put(m, props.bench, 33, 0.9)
    put(m, props.wheelie_bin, 36.0, 1.0, "#3F8F5A")
    for seed in range(12):
        put(m, kit.round_tree, LENGTH / 12 * (seed + 0.5), 11, 4.6 + seed * 5 % 3 * 0.7, seed, "#7DB87A")
    for x, width, height in FAR_BLOCKS:
        m.box((width, height, 1), "#72B3EC", x, -1, 14, lit=False)


def main():
    scene = studio.Scene("title_street", samples=96)
    scene.out = tempfile.gettempdir()       # only its pictures are wanted
    m = kit.Mesh()
    m.part("Street")
    for turn_of_it in (-1, 0, 1):
        with m.at(LENGTH * turn_of_it, weight=1 if turn_of_it == 0 else 0.05):
            street(m)
    one = len(m.faces) // 3
    for face, chart in enumerate(m.chart_of[one:2 * one]):
        if chart >= 0:                      # the street to the left and right lies in the same light once it is baked
            m.overlays[face] = m.overlays[face + 2 * one] = chart
    bake.sky(rgb(DAY.sky_light), 1.6)
    bake.lamp("SUN", (0, 0, 0), DAY.sun, 8.5, rgb(DAY.sun_colour), angle=0.04)
    scene.finish(m, GRADE, {}, calm=0.09, bounces=2)
    folder = tempfile.gettempdir() if scene.draft else os.path.join(PROJECT, "res", "title")
    rotation = turn(0, PITCH)
    eye = (START + LENGTH / 2, HEIGHT / 2 - 0.7, 0) - rotation[:, 2] * 60
    size = int(LENGTH * PIXELS_A_METRE), int(HEIGHT * PIXELS_A_METRE)
    whole = os.path.join(scene.out, "street.png")
    studio.picture(whole, eye, rotation, ortho=HEIGHT / 2, size=size, samples=16 if scene.draft else 64, clear=True)
    pixels, half = np.array(Image.open(whole)), size[0] // 2
    for number, first in ((1, 0), (2, half)):
        path = os.path.join(folder, f"street_{number}.png")
        columns = range(first - SHARED, first + half + SHARED)
        Image.fromarray(np.take(pixels, columns, axis=1, mode="wrap")).save(path)
        studio.shrink(path)


if __name__ == "__main__":
    main()
