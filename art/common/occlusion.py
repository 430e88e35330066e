"""Soft shade in corners, for vertex colours. Needs Blender."""
import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree

from geometry import unit


def ray_tree(points, triangles):
    return BVHTree.FromPolygons(points.tolist(), triangles.tolist())


def open_sky(points, normals, tree, reach, lift, rays=20):
    """Share of rays that meet nothing within `reach`; they start `lift` above each point."""
    steps = np.arange(rays) + .5
    spread, angle = np.sqrt(steps / rays), np.pi * (1 + 5 ** .5) * steps
    fan = np.stack([spread * np.cos(angle), spread * np.sin(angle), np.sqrt(1 - spread * spread)], 1)
    shares = np.ones(len(points))
    for index, (point, normal) in enumerate(zip(points, normals)):
        tangent = unit(np.cross(normal, [0, 0, 1] if abs(normal[2]) < .9 else [1, 0, 0]))
        directions = fan @ np.stack([tangent, np.cross(normal, tangent), normal])
        origin = Vector(point + normal * lift)
        shares[index] -= sum(tree.ray_cast(origin, Vector(one), reach)[0] is not None for one in directions) / rays
    return shares
