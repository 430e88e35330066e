"""Photographs of scenes in true light, and the darkroom that takes the grain out of them."""
import os
import tempfile

import bpy
import numpy as np
from scipy.ndimage import uniform_filter

import studio
from bake import GAMMA, read_picture
from blender import keep_colours_aslant
from washing import Nodes, linear

REACH = 5                                   # pixels: how far a pixel looks for others like it
PATCH = 5                                   # how wide a piece around each it compares
TOLERANCE = .35                             # the lower, the more alike they must be


def open_sky(strength):
    """What paint mirrors: bright along the horizon, deep blue above, the yard below."""
    n = Nodes(bpy.context.scene.world)
    height = n("SeparateXYZ", n("TexCoord"), out=2)
    ramp = n.tree.nodes.new("ShaderNodeValToRGB")
    n.tree.links.new(height, ramp.inputs[0])
    stops = ramp.color_ramp.elements
    stops[0].position, stops[0].color = 0, linear("#8794A2")
    stops[1].position, stops[1].color = .75, linear("#4FA2EA")
    for position, colour in ((.015, "#FFF8EA"), (.16, "#D4EBFA"), (.32, "#8CC6F2")):
        stops.new(position).color = linear(colour)
    scaled = n("MixRGB", 1.0, ramp.outputs[0], (strength, strength, strength, 1), blend_type="MULTIPLY")
    n.tree.links.new(scaled, n.tree.nodes["Background"].inputs[0])


def photograph(position, rotation, fov, size, samples, sharp_at=None, clear=False):
    """The view in display values, rows from the top, four channels. Sharp at so many metres, else soft."""
    scene, camera = bpy.context.scene, studio.aim(position, rotation, fov)
    keep_colours_aslant()
    if sharp_at:
        camera.data.dof.use_dof, camera.data.dof.focus_distance, camera.data.dof.aperture_fstop = True, sharp_at, 0.45
    scene.render.resolution_x, scene.render.resolution_y = size
    scene.render.film_transparent = clear
    scene.cycles.samples, scene.cycles.use_adaptive_sampling = samples // 2, False
    scene.cycles.max_bounces, scene.cycles.transparent_max_bounces = 4, 8
    scene.cycles.sample_clamp_indirect, scene.cycles.sample_clamp_direct = 3, 12
    scene.render.image_settings.file_format, scene.render.image_settings.color_mode = "OPEN_EXR", "RGBA"
    scene.render.filepath = path = os.path.join(tempfile.gettempdir(), f"photo_{os.getpid()}.exr")
    halves = []
    for seed in (1, 2):
        scene.cycles.seed = seed
        bpy.ops.render.render(write_still=True)
        halves.append(np.clip(read_picture(path)[::-1], 0, 4) ** (1 / GAMMA))
    os.remove(path)
    return calm(*halves)


def pixels(view):
    """For an image file. What is half clear comes multiplied with its cover."""
    if view.shape[2] == 4:
        cover = view[..., 3:].clip(0, 1) ** GAMMA
        view = np.concatenate([view[..., :3] / np.maximum(cover, 1e-3) ** (1 / GAMMA), cover], 2)
    return (view.clip(0, 1) * 255 + .5).astype(np.uint8)


def calm(one, other):
    """Two takes of one view differ by their grain alone. So each pixel knows how far it may differ from another that
    shows the same, and becomes the mean of all those around it."""
    both = (one + other) / 2
    grain = uniform_filter(((one - other) ** 2 / 4).mean(2), 7) + 1e-7
    total, weights = np.zeros_like(both), np.zeros_like(grain)
    for down in range(-REACH, REACH + 1):
        for right in range(-REACH, REACH + 1):
            moved, their_grain = (np.roll(values, (down, right), (0, 1)) for values in (both, grain))
            apart = ((both - moved) ** 2).mean(2) - grain - np.minimum(grain, their_grain)
            likeness = np.exp(-np.maximum(uniform_filter(apart / (grain + their_grain), PATCH), 0) / TOLERANCE)
            total += moved * likeness[..., None]
            weights += likeness
    return total / weights[..., None]
