"""Figures of clay, as on the title's picture, in the few triangles that the game can draw at any time."""
from dataclasses import replace
from itertools import compress
from types import SimpleNamespace

import bpy
import numpy as np
from mathutils import Vector

from clay import SWAP, clay
from geometry import smooth_normals
from occlusion import ray_tree
from shapes import Solid, group
from thinning import thin

WAYS = [Vector(way) for way in ((.1, 1, .2), (.9, -.3, .1), (-.2, -.4, -.9))]
BURIED = .020               # metres below another lump's skin: nobody sees it
SOLE = .012                 # metres: what is lower faces the ground
HEAD = .6                   # of the tolerance elsewhere
COARSE, TOLERANCES = .28, (.011, .036)       # share of the thickness; least and most metres
MOST_BENT = .3              # as in thinning; the light comes from the fine skins


def melted(balls, paint, grain=.015, soft=3):
    """One smooth skin over all balls; see `clay`."""
    lump = clay('lump', balls, None, grain=grain, soft=soft)
    mesh = lump.evaluated_get(bpy.context.evaluated_depsgraph_get()).to_mesh()
    mesh.calc_loop_triangles()
    points = np.array([vertex.co for vertex in mesh.vertices]) @ SWAP
    triangles = np.array([triangle.vertices for triangle in mesh.loop_triangles])[:, ::-1]
    bpy.data.objects.remove(lump)
    return Solid(points, triangles, (paint,) * len(triangles), normals=smooth_normals(points, triangles))


def is_buried(tree, point):
    """Whichever way it looks, it sees the skin from within."""
    point = Vector(point)
    hits = (tree.ray_cast(point, way) + (way,) for way in WAYS)
    return all(place and normal.dot(way) > 0 for place, normal, _, _, way in hits) and (
        tree.find_nearest(point)[3] > BURIED)


def thickness(tree, point, normal):
    return tree.ray_cast(Vector(point - normal * .001), Vector(-normal))[3] or 0


def sculpture(lumps, neck):
    """Without what lies inside another lump, and coarse where it is thick, but for the head, which one looks at. The
    light stays that of the fine skins. Solids with edges of their own keep all that is seen."""
    trees = [ray_tree(lump.points, lump.triangles) for lump in lumps]
    seen = []
    for lump, own in zip(lumps, trees):
        others = [tree for tree in trees if tree is not own]
        buried = np.array([point[1] < SOLE or any(is_buried(tree, point) for tree in others) for point in lump.points])
        shown = ~buried[lump.triangles].all(1)
        kept = lump.triangles[shown]
        if lump.normals is None:
            seen.append(replace(lump, triangles=kept, paints=tuple(compress(lump.paints, shown))))
            continue
        plain = np.zeros(len(kept), int)
        coarse = SimpleNamespace(points=lump.points, normals=lump.normals, triangles=kept, tag=plain, chart=plain)
        thick = [thickness(own, point, normal) for point, normal in zip(lump.points, lump.normals)]
        tolerance = np.clip(np.multiply(thick, COARSE), *TOLERANCES)
        thin(coarse, np.where(lump.points[:, 1] > neck, HEAD, 1) * tolerance, MOST_BENT)
        seen.append(replace(lump, triangles=coarse.triangles, paints=lump.paints[:1] * len(coarse.triangles)))
    return group(*seen)
