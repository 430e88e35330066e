"""Figures for the pictures that sell the game: rolled from balls of clay that melt into one another.

Everything is given in the game's frame (x right, y up, z ahead, metres)."""
import os
import sys

import bpy
import numpy as np
from mathutils import Matrix

ART = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
sys.path[:0] = [os.path.join(ART, "places"), os.path.join(ART, "common")]

from bake import GAMMA, to_blender
from blender import fix_skin_normals, import_model, set_inputs
from kit import colour_of, turn

SWAP = np.array([[1, 0, 0], [0, 0, 1], [0, 1, 0]])      # from the game's frame to Blender's, and back


def matrix(rotation=np.eye(3), place=(0, 0, 0)):
    """For Blender, from the game's frame."""
    whole = np.eye(4)
    whole[:3, :3], whole[:3, 3] = SWAP @ rotation @ SWAP, to_blender(place)
    return Matrix(whole.tolist())


def stuff(name, colour, rough=0.5, **inputs):
    """What a thing is made of. `inputs` are those of Blender's shader."""
    material = bpy.data.materials.new(name)
    material.use_nodes = True
    shader = material.node_tree.nodes["Principled BSDF"]
    shader.inputs["Base Color"].default_value = (*[c ** GAMMA for c in colour_of(colour)], 1)
    shader.inputs["Roughness"].default_value = rough
    set_inputs(shader, **inputs)
    return material


def thing(name, points, faces, material, parent=None, smooth=True):
    data = bpy.data.meshes.new(name)
    data.from_pydata([tuple(p) for p in points], [], [tuple(f) for f in faces])
    data.polygons.foreach_set("use_smooth", [smooth] * len(data.polygons))
    fix_skin_normals(data)
    data.materials.append(material)
    made = bpy.data.objects.new(name, data)
    made.parent = parent
    bpy.context.collection.objects.link(made)
    return made


def unit_ball(detail=3):
    import bmesh
    work = bmesh.new()
    bmesh.ops.create_icosphere(work, subdivisions=detail, radius=1)
    points, faces = np.array([v.co for v in work.verts]), np.array([[v.index for v in f.verts] for f in work.faces])
    work.free()
    return points, faces


def egg(place, radii, pitch=0, yaw=0, roll=0):
    """One ball, squashed along its own axes. A row of these is a piece of clay."""
    return [(np.array(place, float), turn(yaw, pitch, roll) @ np.diag(np.broadcast_to(radii, 3).astype(float)))]


def peas(places, radii):
    """The same ball in many places."""
    return [ball for place in places for ball in egg(place, radii)]


def ring(radius, thick, height=0.0, depth=None):
    """Lies flat; an oval if its `depth` is another."""
    angles = np.radians(np.arange(0, 360, 8))
    return peas([(radius * np.sin(a), height, (depth or radius) * np.cos(a)) for a in angles], thick)


def sausage(path, radii):
    """Balls along a curve through the points of `path`."""
    path = np.array(path, float)
    radii = np.broadcast_to(radii, len(path)).astype(float)
    ends = np.vstack([2 * path[0] - path[1], path, 2 * path[-1] - path[-2]])
    balls = []
    for k in range(len(path) - 1):
        a, b, c, d = ends[k:k + 4]
        steps = max(2, int(np.linalg.norm(c - b) / (0.25 * max(min(radii[k], radii[k + 1]), 0.004))))
        for t in np.arange(steps + (k == len(path) - 2)) / steps:
            bend = (2 * a - 5 * b + 4 * c - d) * t ** 2 + (3 * b - a - 3 * c + d) * t ** 3
            balls += egg(0.5 * (2 * b + (c - a) * t + bend), radii[k] + (radii[k + 1] - radii[k]) * t)
    return balls


def clay(name, balls, material, parent=None, grain=0.01, soft=4):
    """Melts balls into one skin. `grain` is the size of its meshes, `soft` how far edges between balls are rounded."""
    points, faces = unit_ball(4 if len(balls) < 20 else 2)
    size = len(points)
    cloud = np.vstack([(points @ shape.T + place) @ SWAP for place, shape in balls])
    made = thing(name, cloud, np.vstack([faces + k * size for k in range(len(balls))]), material, parent)
    melt = made.modifiers.new("melt", "REMESH")
    melt.mode, melt.voxel_size, melt.use_smooth_shade = "VOXEL", grain, True
    if soft:
        rub = made.modifiers.new("rub", "SMOOTH")
        rub.factor, rub.iterations = 0.5, soft
    return made


def root(name, place=(0, 0, 0), yaw=0, pitch=0, roll=0, scale=1.0, parent=None):
    """Where a figure or a limb stands; its parts hang on this."""
    empty = bpy.data.objects.new(name, None)
    bpy.context.collection.objects.link(empty)
    empty.parent = parent
    empty.matrix_basis = matrix(turn(yaw, pitch, roll) * scale, place)
    return empty


def model(path, parent, keep=lambda name: True):
    """One of the game's model files, hung on `parent` in the game's frame. Returns its meshes by their names."""
    new = import_model(os.path.join(os.path.dirname(ART), "res", "models", path + ".glb"))
    half_turn = Matrix.Rotation(np.pi, 4, "Z")      # files are right-handed: x comes negated
    for top in [o for o in new if o.parent is None]:
        top.parent, top.matrix_parent_inverse = parent, Matrix()
        top.matrix_basis = half_turn @ top.matrix_basis
    for gone in [o for o in new if not keep(o.name.partition(".")[0])]:
        bpy.data.objects.remove(gone)
        new.remove(gone)
    return {o.name.partition(".")[0]: o for o in new if o.type == "MESH"}
