"""What the lobby of the races shows: the start of a race, and the trees on Granny's map.

    blender -b --python race_lobby.py [-- draft] [start | conifer | tree]
"""
import os
import sys
import tempfile

import numpy as np
from PIL import Image

ART = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
sys.path[:0] = [os.path.join(ART, "places"), os.path.join(ART, "common")]

import bake
import kit
import studio
import track
from bake import PROJECT
from kit import rgb, turn

TREES = {"conifer": (kit.conifer, 5.0, 3), "tree": (kit.round_tree, 4.4, 1)}
TREE_PIXELS = 160
BOARD, LAMP_STEP, LAMP_RADIUS, GO = (965, 471), 84, 31, (70, 240, 60)     # pixels of the photograph; a colour


def with_start_lamps(photo):
    """They look at the grid, and would show us the empty back of their board."""
    pixels = np.array(photo)
    down, across = np.indices(pixels.shape[:2])
    for lamp in (-1.5, -.5, .5, 1.5):
        away = np.hypot(across - BOARD[0] - lamp * LAMP_STEP, down - BOARD[1]) / LAMP_RADIUS
        light = np.interp(away, (0, .55, .9, 1), (1.15, .9, .6, .3))[..., None]
        pixels = np.where(away[..., None] < 1, (light * GO).clip(0, 255), pixels)
    return Image.fromarray(pixels.astype(np.uint8))


def poster(folder):
    """The game's own photograph (`gasket --race-start`), at half its size: that smooths what mirrors, too."""
    photo = Image.open(os.path.join(PROJECT, "pictures", "art", "start.png")).convert("RGB")
    photo = with_start_lamps(photo).reduce(2)
    photo.save(os.path.join(folder, "start.jpg"), quality=92, subsampling=0, optimize=True)


def tree(folder, name, draft):
    """Seen from high above, as maps are."""
    build, height, seed = TREES[name]
    scene = studio.Scene("map_tree", side=256, samples=64)
    scene.out = tempfile.gettempdir()
    m = kit.Mesh()
    m.part("Tree")
    build(m, height, seed)
    bake.sky(rgb("#C3DCF6"), 1.5)
    bake.lamp("SUN", (0, 0, 0), track.SUN, 9.0, rgb("#FFEBC8"), angle=0.03)
    scene.finish(m, track.GRADE, {}, bounces=2)
    path, rotation = os.path.join(folder, name + ".png"), turn(0, 32)
    eye = (0, height * .46, 0) - rotation[:, 2] * 40
    studio.picture(path, eye, rotation, ortho=height * .56, size=(TREE_PIXELS, TREE_PIXELS),
                   samples=16 if draft else 64, clear=True)
    studio.shrink(path)


if __name__ == "__main__":
    draft = "draft" in studio.options()
    folder = tempfile.gettempdir() if draft else os.path.join(PROJECT, "res", "_race")
    wanted = [word for word in studio.options() if word != "draft"] or ["start", *TREES]
    for name in wanted:
        poster(folder) if name == "start" else tree(folder, name, draft)
