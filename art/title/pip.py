"""Pip in the round: the face is the one that speaks in the tutorial. He stands on y = 0."""
import os
import subprocess
import sys
import tempfile

import bpy
import numpy as np

from clay import ART, clay, egg, model, peas, ring, root, sausage, stuff

sys.path.insert(0, os.path.join(ART, "pictures"))
from people.cast import DENIM, FAIR, GINGER, PIP
from people.figure import face, nose
from svg import Picture, document
from tokens import GOLD
from kit import turn

UNIT = 0.0066                               # metres for one of the portraits' units
FACE = (-40, -40, 80, 80)                   # of the portrait, that is laid on the head
HEAD = 1.27
LANCE = 1.9                                 # larger than life, as his head is
GRIP, BARREL = np.array((0, -0.165, -0.74)), np.array((-0.02, -0.08, -0.49))        # from its nozzle

TUFTS = (                                   # of hair: how far round and up, how long and how thick
    (-62, 20, .12, .075), (62, 24, .11, .075), (-100, 8, .11, .08), (100, 5, .12, .08), (-140, 14, .10, .085),
    (140, 18, .11, .085), (180, 0, .10, .085), (-35, 52, .12, .08), (28, 56, .13, .08), (90, 52, .12, .08),
    (-95, 55, .13, .08), (180, 50, .12, .085), (0, 86, .12, .085))
FRINGE = ((-.145, .02, -.01), (-.085, .045, -.02), (-.01, .018, -.03), (.06, .05, -.02), (.135, .03, .01))


def profile(y):
    """Half the trunk's width and depth at a height."""
    heights = (.50, .62, .75, .88, .95, 1.00, 1.04)
    widths, depths = (.165, .160, .165, .180, .170, .125, .06), (.125, .125, .130, .128, .112, .085, .055)
    return np.interp(y, heights, widths), np.interp(y, heights, depths)


def on_chest(x, y, side=1):
    width, depth = profile(y)
    return x, y, side * depth * np.sqrt(max(0, 1 - (x / width) ** 2))


def cloth_patch(across, low, high, thick, side=1):
    step = thick * .7
    rows, columns = np.arange(low, high, step), np.arange(-across, across + .001, step)
    return peas([on_chest(x, y, side) for y in rows for x in columns], thick)


def skin_with_face():
    """The portrait's eyes, brows and mouth, thrown on the head from the front."""
    path = os.path.join(tempfile.gettempdir(), "pip_face.png")
    drawing = document(Picture("", (1024, 1024), lambda: face(PIP).replace(nose(PIP), ""), FACE))
    subprocess.run(["rsvg-convert", "-o", path], input=drawing.encode(), check=True)
    material = stuff("face", FAIR, 0.55)
    nodes, links = material.node_tree.nodes, material.node_tree.links
    shader = nodes["Principled BSDF"]
    picture, place, shift, blend, gate, ahead = (nodes.new("ShaderNode" + kind) for kind in (
        "TexImage", "TexCoord", "Mapping", "MixRGB", "Math", "SeparateXYZ"))
    picture.image, picture.extension = bpy.data.images.load(path), "CLIP"
    side = FACE[2] * UNIT
    shift.inputs["Rotation"].default_value = (np.radians(-90), 0, 0)
    shift.inputs["Scale"].default_value = (-1 / side, 1 / side, 1 / side)
    shift.inputs["Location"].default_value = (0.5, 0.5, 0)
    links.new(place.outputs["Object"], shift.inputs[0])
    links.new(shift.outputs[0], picture.inputs[0])
    links.new(place.outputs["Object"], ahead.inputs[0])         # not on the back of the head as well
    gate.operation = "GREATER_THAN"
    gate.inputs[1].default_value = 0
    links.new(ahead.outputs["Y"], gate.inputs[0])
    cover = nodes.new("ShaderNodeMath")
    cover.operation = "MULTIPLY"
    links.new(gate.outputs[0], cover.inputs[0])
    links.new(picture.outputs["Alpha"], cover.inputs[1])
    blend.inputs[1].default_value = shader.inputs["Base Color"].default_value
    links.new(cover.outputs[0], blend.inputs[0])
    links.new(picture.outputs["Color"], blend.inputs[2])
    links.new(blend.outputs[0], shader.inputs["Base Color"])
    return material


def hair():
    """A cap, tufts that stand off it, and a fringe."""
    middle = np.array((0, .095, -.045))
    balls = egg(middle, (.213, .178, .197))
    for azimuth, height, length, thick in TUFTS:
        out = turn(azimuth, -height) @ (0, 0, 1)
        start, sweep = middle + out * (.155, .13, .14), np.array((.045, .05, .01))
        path = start, start + out * length * .62 + sweep * .25, start + out * length + sweep
        balls += sausage(path, (thick, thick * .6, .007))
    for x, drop, lean in FRINGE:
        tip = x * 1.05 + lean, .145 - drop, .192 - abs(x) * .42
        balls += sausage([(x * .75, .225, .08), (x * .98, .178, .155), tip], (.055, .046, .008))
    return balls


def head(parent):
    at = root("head", (0, HEAD, 0), parent=parent, yaw=parent["look"], pitch=parent["nod"], roll=-4)
    skin = stuff("skin", FAIR, 0.55)
    skull, cheeks = egg((0, .035, -.015), (.203, .205, .190)), egg((0, -.085, .012), (.168, .145, .160))
    chin = egg((0, -.175, .035), (.085, .055, .08))
    clay("skull", skull + cheeks + chin, skin_with_face(), at, .011, 12)
    clay("nose", egg((0, -.078, .183), (.030, .024, .024)), stuff("nose", "#F7B797", .45), at, .004, 3)
    for side in (-1, 1):
        clay("ear", egg((side * .205, -.035, -.01), (.022, .048, .036), yaw=side * 20), skin, at, .005, 3)
    clay("hair", hair(), stuff("hair", GINGER, 0.5), at, .008, 3)
    steel = stuff("steel", "#C4D0DE", 0.25, Metallic=0.7)
    jaw = np.radians(np.arange(-140, 141, 20))
    spanner = sausage([(0, -.1, 0), (0, .10, 0)], .013)
    spanner += peas([(.034 * np.sin(a), .135 - .034 * np.cos(a), 0) for a in jaw], (.013, .013, .012))
    hold = root("spanner", (-.232, .06, -.01), parent=at, roll=24, pitch=-10)
    clay("spanner", spanner, steel, hold, .004, 1)


def trunk(parent):
    denim, gold = stuff("denim", DENIM, 0.8), stuff("shirt", GOLD, 0.75)
    shirt = [ball for y in np.arange(.56, 1.03, .02) for ball in egg((0, y, 0), (profile(y)[0], .03, profile(y)[1]))]
    clay("shirt", shirt, gold, parent, .01, 5)
    clay("collar", ring(.078, .017, 1.025, .07), stuff("collar", "#FFFFFF", .7), parent, .006, 2)
    clay("neck", sausage([(0, .98, 0), (0, 1.1, .005)], .062), stuff("neck", FAIR, .55), parent, .008, 2)
    legs = egg((0, .545, 0), (.180, .10, .142))
    legs += cloth_patch(.095, .60, .885, .017) + cloth_patch(.06, .60, .80, .017, -1)
    for side in (-1, 1):
        legs += sausage([(side * .085, .50, 0), (side * .11, .31, .0), (side * .115, .25, -.005)], (.098, .082, .072))
        over = (side * .092, .995, .035), (side * .09, 1.0, -.02)
        behind = on_chest(side * .075, .92, -1), on_chest(side * .05, .80, -1)
        legs += sausage([on_chest(side * .085, .87), on_chest(side * .088, .93), *over, *behind], .019)
        x, y, z = on_chest(side * .078, .865)
        brass = stuff("button", "#F2B32E", .25, Metallic=.6)
        clay("button", egg((x, y, z + .018), (.017, .017, .008)), brass, parent, .003, 1)
    places = [on_chest(x, y) for x in np.arange(-.05, .051, .01) for y in np.arange(.70, .79, .01)]
    clay("pocket", peas(np.array(places) + (0, 0, .008), .012), stuff("pocket", "#2F62AC", .8), parent, .005, 2)
    clay("dungarees", legs, denim, parent, .009, 3)


def boots(parent):
    rubber, sole = stuff("rubber", "#E5382C", 0.22), stuff("sole", "#F4F1E8", .6)
    for side in (-1, 1):
        at = root("boot", (side * .115, 0, 0), parent=parent, yaw=side * 14)
        foot = egg((0, .065, .055), (.078, .062, .135)) + egg((0, .05, -.01), (.074, .05, .09))
        clay("boot", sausage([(0, .255, 0), (0, .10, 0)], (.088, .076)) + foot, rubber, at, .009, 3)
        clay("rim", ring(.092, .016, .262), sole, at, .006, 1)
        clay("sole", egg((0, .016, .035), (.084, .02, .155)), sole, at, .006, 1)


def arm(parent, side, elbow, hand):
    shoulder = np.array((side * .155, .955, 0))
    elbow, hand = np.array(elbow), np.array(hand)
    half = shoulder + (elbow - shoulder) * .78
    clay("sleeve", sausage([shoulder, half], (.075, .078)), stuff("sleeve", GOLD, .75), parent, .009, 4)
    fingers = [hand + (-side * .035, .03 - .021 * k, .032) for k in range(4)]
    fist = egg(hand, (.056, .052, .056)) + peas(fingers, (.024, .013, .024))
    clay("arm", sausage([half, elbow, hand], (.058, .054, .047)) + fist, stuff("arm", FAIR, .55), parent, .007, 3)


def pip(place, yaw, look=0, nod=0, scale=1.0):
    """Without arms: they belong to what he does. `look` and `nod` turn his head."""
    at = root("pip", place, yaw, scale=scale)
    at["look"], at["nod"] = look, nod
    for part in (head, trunk, boots):
        part(at)
    return at


def with_lance(figure, yaw, pitch):
    """Returns the lance's nozzle, an empty."""
    rotation, grip = turn(yaw, pitch), np.array((.10, .70, .17))
    nozzle = grip - rotation @ GRIP
    tool = root("nozzle", nozzle, yaw, pitch, parent=figure, scale=LANCE)
    model("props/foam_lance", tool, keep=lambda name: name != "Hose")
    arm(figure, 1, (.29, .72, .02), grip)
    arm(figure, -1, (-.31, .70, .13), nozzle + rotation @ BARREL)
    return tool


def with_broom(figure):
    """He leans on it, and waves."""
    arm(figure, -1, (-.36, .98, .06), (-.40, 1.24, .12))
    hand = np.array((.34, .82, .16))
    arm(figure, 1, (.30, .74, .0), hand)
    wood, straw = stuff("stick", "#A8713F", .7), stuff("straw", "#E2B65A", .9)
    clay("stick", sausage([hand + (.02, -.66, .06), hand + (-.01, .36, -.03)], .017), wood, figure, .006, 0)
    bristles = []
    for x in np.linspace(-.13, .13, 12):
        bristles += sausage([hand + (.02 + x * .55, -.60, .05), hand + (.02 + x, -.80, .06)], (.022, .018))
    clay("bristles", bristles, straw, figure, .006, 1)
