"""The yard as the newspaper shows it: run down, without a car, and printed in dots.

    blender -b --python yard_photo.py [-- draft]
"""
import os
import sys

ART = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
sys.path[:0] = [os.path.join(ART, "places"), os.path.join(ART, "common"), os.path.join(ART, "title")]

import bpy
import numpy as np
from PIL import Image, ImageFilter

import bake
import kit
import sell_yard
import studio
from bake import PROJECT
from hen import hen
from kit import rgb, turn
from photo import photograph, pixels
from pip import pip, with_broom

SIZE = (572, 360)                               # as the page shows it
EYE, YAW, PITCH, FOV = np.array((1.0, 1.25, -9.6)), 4, -3.2, 34
DOTS = 3.7                                      # pixels from one to the next
INK = (38, 34, 30)
FILM = (.32, .53, .15)                          # how it sees red, green and blue: a light shirt, dark dungarees
CONTRAST = 1.35

WEEDS = (                                       # x, z and size
    (-1.6, -1.2, .42), (-2.9, 3.4, .5), (.4, 2.6, .42), (2.4, 5.2, .5), (4.9, 1.4, .5), (-.6, 7.6, .55), (4.2, 9.3, .6),
    (7.4, 5.0, .6))
CRACKS = (
    ((-4.4, .1), (-3.0, .7), (-1.8, -.3), (-.6, .5), (.9, -.2), (1.8, 1.2), (1.5, 2.6), (2.8, 3.6), (2.5, 5.2)),
    ((-3.2, 4.0), (-2.0, 5.0), (-2.3, 6.6)))
DAMP = ((-8.9, 1.6, .6, 2.9), (-4.95, .5, .5, 2.4), (-.95, 2.0, .55, 2.6), (3.1, .4, .5, 3.2))    # x, y and size


def weeds(m, x, z, size, pick):
    with m.at(x, 0, z):
        for _ in range(11):
            a, lean = pick.uniform(0, 6.28), pick.uniform(.2, .9) * size
            tip = np.array((np.sin(a) * lean, size * pick.uniform(1.0, 2.1), np.cos(a) * lean))
            m.tube([(0, 0, 0), tip * (.35, .65, .35), tip], .045, "leaf dark", 4)


def plank(m, x, y, length, slope):
    """Nailed over a gate."""
    with m.at(x, y, 0, roll=slope):
        m.box((length, .34, .07), "#C9A272", hide="b")


def neglect(m):
    """What nobody has mended or cleared away for years."""
    m.part("Neglect")
    pick = np.random.default_rng(2)
    for x, z, size in WEEDS:
        weeds(m, x, z, size, pick)
    for x in np.arange(-3, 14, .85):
        weeds(m, x + pick.uniform(-.3, .3), 11.7, pick.uniform(.35, .7), pick)
    for points in CRACKS:
        for (ax, az), (bx, bz) in zip(points, points[1:]):
            m.tube([(ax, .0, az), (bx, .0, bz)], .07, "#20252C", 4)
    with m.at(6.2, 0, 12.0):                    # the garage's front
        for gate, planks in ((-6.9, ((1.2, 12), (2.3, -16))), (1.1, ((1.5, -9), (2.6, 14)))):
            for y, slope in planks:
                plank(m, gate, y, 3.7, slope)
        for x, y, wide, high in DAMP:
            outline = (-.5, 0), (.5, .3), (.4, high), (-.5, high)
            m.poly([(x + side * wide, y + up, 0) for side, up in outline], (0, 0, -1), "#8A8F92")
    with m.at(-1.5, 0, 9.6):
        kit.tyre_stack(m, 4, 5, False)
    with m.at(-2.6, .33, 9.0, roll=90, yaw=25):
        kit.drum(m, "iron")


def model():
    m = kit.Mesh()
    sell_yard.ground(m)
    sell_yard.garage(m, sign_hangs=-24)
    sell_yard.greenery(m)
    neglect(m)
    return m


def halftone(photo):
    """Turns a photograph into black dots on nothing, in a grid that stands on its corner."""
    colours = np.asarray(photo.resize(SIZE, Image.LANCZOS), float)
    grey = Image.fromarray((colours @ FILM).clip(0, 255).astype(np.uint8)).filter(ImageFilter.UnsharpMask(3, 130, 2))
    across, down = np.meshgrid(np.linspace(-1, 1, SIZE[0]), np.linspace(-1, 1, SIZE[1]))
    grey = np.asarray(grey, float) / 255 * (1 - .10 * (across ** 2 + down ** 2))
    low, high = np.percentile(grey, (2, 97))
    grey = np.clip(((grey - low) / (high - low) - .5) * CONTRAST + .5, 0, 1)
    fine = 4                                    # looks so many times within a pixel
    y, x = (np.mgrid[0:SIZE[1] * fine, 0:SIZE[0] * fine] + .5) / fine
    u, v = (x + y) / np.sqrt(2) / DOTS * 2 * np.pi, (x - y) / np.sqrt(2) / DOTS * 2 * np.pi
    screen = .5 + .25 * (np.cos(u) + np.cos(v))
    order = np.sort(screen[::7, ::7].ravel())
    screen = np.searchsorted(order, screen) / len(order)            # so that every grey gets its share of ink
    larger = Image.fromarray((grey * 255).astype(np.uint8)).resize((SIZE[0] * fine, SIZE[1] * fine), Image.BICUBIC)
    light = np.asarray(larger, float) / 255
    ink = (screen > .06 + .94 * light).reshape(SIZE[1], fine, SIZE[0], fine).mean((1, 3))
    cover = Image.fromarray((ink * 255).astype(np.uint8))
    picture = Image.new("RGBA", SIZE, INK)
    picture.putalpha(cover.quantize(16).convert("L"))
    return picture


def main():
    scene = studio.Scene("yard_photo")
    m = model()
    bake.pack(m.charts, 1024)
    thing = bake.build(m, "yard", 1024)
    for material in bake.bake_materials(bpy.data.images.new("none", 1, 1)):
        thing.data.materials.append(material)
    bake.sky(rgb("#DDE6EE"), 1.0)
    bake.lamp("SUN", (0, 0, 0), (.7, -.75, .6), 3.4, rgb("#FFFFFF"), angle=.03)
    with_broom(pip((1.98, 0, -6.85), 196, look=-4))
    hen((.30, 0, -4.4), 130, 1.2)
    size, samples = (SIZE, 24) if scene.draft else ((SIZE[0] * 2, SIZE[1] * 2), 64)
    photo = Image.fromarray(pixels(photograph(EYE, turn(YAW, PITCH), FOV, size, samples)[..., :3]))
    folder = scene.pictures if scene.draft else os.path.join(PROJECT, "res", "title")
    halftone(photo).save(os.path.join(folder, "yard_for_sale.png"), optimize=True)


if __name__ == "__main__":
    main()
