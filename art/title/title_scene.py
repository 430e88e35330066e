"""The picture behind the game's name: Pip washes a car before the market's hall, at noon, and the hen supervises.

    blender -b --python title_scene.py [-- draft]
"""
import os
import sys

ART = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
sys.path[:0] = [os.path.join(ART, "places"), os.path.join(ART, "common"), os.path.join(ART, "title")]

import bpy
import numpy as np
from PIL import Image, ImageEnhance

import bake
import market
import studio
from bake import GAMMA, PROJECT
from clay import stuff, thing, to_blender
from hen import hen
from kit import rgb, turn
from photo import open_sky, photograph, pixels
from pip import pip, with_lance
from washing import half_washed
from water import bucket, jet, suds, wet_ground

SIZE = (1024, 1800)                             # as wide as a tablet's screen and as tall as the tallest phone's
EYE, YAW, PITCH, FOV = np.array((5.0, 2.1, -12.4)), -14, 5.0, 45
FOCUS = SIZE[1] / 2 / np.tan(np.radians(FOV / 2))


def seen_at(right, down, height=0.0):
    """What lies at that height behind a point of the picture, counted in pixels from its middle. The game's name
    ends at -150, what is said below begins at 380; a phone shows 384 to either side."""
    ray = turn(YAW, PITCH) @ (right, -down, FOCUS)
    return EYE + ray * (height - EYE[1]) / ray[1]


def in_true_light(material):
    """The places' materials glow in a screen's values; here light adds up."""
    tree = material.node_tree
    for glow in [node for node in tree.nodes if node.type == "EMISSION"]:
        for link in list(glow.inputs[0].links):
            curve = tree.nodes.new("ShaderNodeGamma")
            curve.inputs[1].default_value = GAMMA
            tree.links.new(link.from_socket, curve.inputs[0])
            tree.links.new(curve.outputs[0], glow.inputs[0])
        glow.inputs[1].default_value **= GAMMA


TOWARDS_US = 180 + YAW
TURNED = TOWARDS_US + 20                        # the car: its nose looks past us
BAY = (-2.55, 2.35, 5.6)                        # its lines, from the middle of the car, and their length


def market_hall():
    scene = studio.Scene("market_noon")
    stored = os.path.join(PROJECT, "res", "models", "places", scene.name)
    baked = studio.stage(market.model("noon"), stored + "_light.png", 1024)
    for slot in baked.material_slots:
        in_true_light(slot.material)
    return scene


def light():
    open_sky(.9)
    bake.lamp("SUN", (0, 0, 0), market.HOURS["noon"].sun, 3.1, rgb("#FFF0D2"), angle=0.04)
    bright_yard = turn(YAW + 12) @ (0, -.35, 1)
    bake.lamp("SUN", (0, 0, 0), bright_yard, 1.0, rgb("#FFF6EA"), angle=1.2)


def ground(car):
    """A wet yard over the baked one, which takes no shadows any more."""
    def flat(name, corners, height, material):
        thing(name, [to_blender((x, height, z)) for x, z in corners], [(0, 1, 2, 3)], material, smooth=False)
    wet = wet_ground("#99A1A9", "#6A7581", car, (2.6, 2.2))
    flat("yard", ((-40, -30), (40, -30), (40, 3.84), (-40, 3.84)), .03, wet)
    paint, half = stuff("line", "#F2F3F2", .7), BAY[2] / 2
    for x in BAY[:2]:
        outline = (-.07, -half), (.07, -half), (.07, half), (-.07, half)
        places = (car + turn(TURNED) @ (x + across, 0, along) for across, along in outline)
        flat("line", [place[[0, 2]] for place in places], .034, paint)


def wash(car):
    edge = car + turn(TURNED) @ (-.08, .8, 1.3)
    half_washed(1005000, car + (0, .03, 0), TURNED, "#EE2A1C", edge, YAW, -9)
    nozzle = with_lance(pip(seen_at(276, 362), TOWARDS_US + 58, look=-38, scale=1.06), 0, -3)
    bpy.context.view_layer.update()
    jet(np.array(nozzle.matrix_world.translation)[[0, 2, 1]], edge + (0, .12, -.35), turn(TOWARDS_US) @ (.3, .6, 1))
    puddles = ((.02, -.32, .34), (.30, -.5, .22), (.75, -.42, .16), (-.3, -.6, .2))         # right, ahead, width
    suds([(*(edge + turn(YAW) @ (x, 0, z))[[0, 2]], width) for x, z, width in puddles])


def main():
    scene = market_hall()
    light()
    car = seen_at(-60, 280)
    ground(car)
    wash(car)
    hen(car + turn(TURNED) @ (-.42, 1.485, -.30), 208, .84)
    bucket(seen_at(-305, 366), 200, 1.05)

    size, samples = ((512, 900), 24) if scene.draft else (SIZE, 64)
    view = photograph(EYE, turn(YAW, PITCH), FOV, size, samples, sharp_at=9.3)[..., :3]
    folder = scene.pictures if scene.draft else os.path.join(PROJECT, "res", "title")
    picture = ImageEnhance.Color(Image.fromarray(pixels(view))).enhance(1.08)
    picture.save(os.path.join(folder, "scene.jpg"), quality=90, subsampling=0, optimize=True)


if __name__ == "__main__":
    main()
