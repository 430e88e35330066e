"""The game's own cars as scenery: their distant forms, lit where they stand and then part of the place for good."""
import os

import numpy as np

from bake import GAMMA, PROJECT
from glb import Model
from kit import colour_of, mix

DARK_GLASS, BRIGHT_GLASS = colour_of("#22324A"), colour_of("#86A6C4")
SEEN = -0.15                                    # a triangle further from the viewer's side than this is left out
SHADE, FROM_ABOVE, FROM_THE_FRONT = 0.50, 0.42, 0.16        # light in display values


def park(m, kind, paint, x=0, z=0, yaw=180, lamp=(1, 1, 1), viewer=(0, 0.45, -0.9)):
    """A car of type `kind`, nose to +z before it is turned. Only sides that `viewer` (a direction) can see are kept.
    It has no texels of its own: `lamp` colours its light."""
    model = Model(os.path.join(PROJECT, "res", "models", "cars", f"car_{kind}_far.glb"))
    with m.at(x, 0, z, yaw=yaw):
        for node, matrix in model.placed():
            for part in model.primitives(node):
                add(m, part, matrix, model.doc["materials"][part.material], colour_of(paint), np.array(lamp), viewer)


def add(m, part, matrix, material, paint, lamp, viewer):
    turned = matrix[:3, :3]
    triangles = part.triangles if np.linalg.det(turned) > 0 else part.triangles[:, ::-1]
    normals = part.normals @ turned.T @ m.rotation.T
    normals /= np.linalg.norm(normals, axis=1, keepdims=True)
    colours = own_colours(part, material, paint, normals) * light(normals) * lamp
    first = m.points(part.points @ turned.T + matrix[:3, 3])
    for triangle in triangles:
        facing = normals[triangle].mean(0)
        if facing @ viewer > SEEN:
            corners = [tuple(colours[i].clip(0, 1)) for i in triangle]
            m.face([first + int(i) for i in triangle], m.rotation.T @ facing, corners)


def own_colours(part, material, paint, normals):
    """Display values without light. Glass is opaque here, and mirrors the sky where it leans back."""
    if material["name"].startswith("glass"):
        return np.array([mix(DARK_GLASS, BRIGHT_GLASS, max(0, up) ** 2) for up in normals[:, 1]])
    own = material["pbrMetallicRoughness"].get("baseColorFactor", (1, 1, 1, 1))[:3]
    tint = np.array(paint) if material["name"].startswith("paint") else np.array(own) ** (1 / GAMMA)
    return part.colours[:, :3] ** (1 / GAMMA) * tint


def light(normals):
    up, ahead = normals[:, 1], -normals[:, 2]
    return (SHADE + FROM_ABOVE * up.clip(0) + FROM_THE_FRONT * ahead.clip(0))[:, None]
