"""The game's icon: a car from the front, half mud, half shine, with lather along the edge.

    blender -b --python icon.py [-- draft]
"""
import os
import subprocess
import sys

ART = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
sys.path[:0] = [os.path.join(ART, folder) for folder in ("places", "common", "title", "pictures")]

import numpy as np
from PIL import Image

import bake
import studio
from bake import PROJECT
from kit import rgb, turn
from photo import open_sky, photograph, pixels
from svg import (WHITE, Picture, around, bitmap, blurred, box, box_outline, clipped, disc, document, faint, moved, oval,
                 shape, sparkle)
from washing import half_washed

EYE, PITCH, FOV = np.array((0.0, 1.75, -9.0)), 6.7, 13.2
SHOPS = 512, 1024                               # pixels; shops round the corners themselves
WINDOW = 256


def bubble(x, y, radius):
    return disc(x, y, radius, WHITE, WHITE, .7, .35) + disc(x - radius * .35, y - radius * .35, radius * .25, WHITE)


def drawing(car):
    rays = moved(around(shape("M-2 0L-9-90H9L2 0Z", WHITE), 12), 50, 46, turn=15)
    glow = blurred(disc(50, 42, 30, "#BFEBFF", opacity=.55), 9)
    ground = blurred(oval(50, 92, 45, 5, "#06275E", opacity=.75), 2)
    sky = box(0, 0, 100, 100, 0, "#6CCBFF #1668DC") + faint(rays, .13) + glow
    bubbles = bubble(12, 15, 4.2) + bubble(21, 8, 2.2) + bubble(7, 27, 2)
    return sky + bubbles + ground + bitmap(car, 0, 0, 100) + sparkle(88, 15, 9) + sparkle(94, 28, 4.5)


def save(path, side, body):
    drawn = document(Picture("", (side, side), lambda: body))
    subprocess.run(["rsvg-convert", "-o", path], input=drawn.encode(), check=True)


def main():
    scene = studio.Scene("icon")
    open_sky(.9)
    bake.lamp("SUN", (0, 0, 0), (-.5, -1, .55), 2.9, rgb("#FFF0D2"), angle=0.06)
    bake.lamp("SUN", (0, 0, 0), (.1, -.3, 1), .9, rgb("#FFF6EA"), angle=1.2)
    half_washed(1005000, (0, 0, 0), 180, "#F0301E", (0, .8, -1.6), 0, -10, width=.12)
    side, samples = (384, 24) if scene.draft else (1024, 48)
    car = pixels(photograph(EYE, turn(0, PITCH), FOV, (side, side), samples, clear=True))
    body = drawing(Image.fromarray(car, "RGBA"))
    if scene.draft:
        return save(os.path.join(scene.pictures, "icon.png"), 1024, body)
    for size in SHOPS:
        save(os.path.join(PROJECT, "docs", "pictures", f"icon_{size}.png"), size, body)
    save(os.path.join(PROJECT, "res", "title", "icon.png"), WINDOW, clipped(body, box_outline(0, 0, 100, 100, 22)))


if __name__ == "__main__":
    main()
