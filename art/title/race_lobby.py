"""What the lobby of the races shows: the start of a race, and the trees on Granny's map.

    blender -b --python race_lobby.py [-- draft] [start | conifer | tree]
"""
import os
import sys
import tempfile

ART = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
sys.path[:0] = [os.path.join(ART, "places"), os.path.join(ART, "common")]

import bake
import kit
import studio
import track
from bake import PROJECT, read_extras
from kit import rgb, turn

POSTER = (1024, 1000)                           # as wide as a tablet's screen
# Short screens show the upper 600 rows; the title is on the sky.
EYE, YAW, PITCH, FOV = (0.6, 1.35, 57), 183, 11.2, 62
# Where on the track, degrees, paint and kind
CARS = ((-0.4, 50.4, -97, "#FF3626", 1022000),
        (3.0, 47.2, -84, "#FFD22C", 1008000),
        (-3.2, 46.4, -94, "#2B7CF0", 1011000))
TREES = {"conifer": (kit.conifer, 5.0, 3), "tree": (kit.round_tree, 4.4, 1)}
TREE_PIXELS = 160


def poster(folder, draft):
    scene = studio.Scene("track")
    stored = os.path.join(PROJECT, "res", "models", "places", "track")
    place, _ = track.model()
    studio.stage(place, stored + "_light.png", 1024, haze=(track.HAZE, 260))
    scene.cars(read_extras(stored + ".glb")["probes"]["car"], CARS, track.SUN)
    size = tuple(side // 2 for side in POSTER) if draft else POSTER
    path = os.path.join(folder, "start.png")
    studio.picture(path, EYE, turn(YAW, PITCH), fov=FOV, size=size, samples=8 if draft else 64)
    studio.shrink(path)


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
        poster(folder, draft) if name == "start" else tree(folder, name, draft)
