"""Runs a scene script and takes its pictures. The pictures show the baked result through the same formulas as the
game's shaders, never the full light of the bake."""
import math
import os
import shutil
import subprocess
import sys
import tempfile
import time

import bpy
import numpy as np
from mathutils import Matrix
from PIL import Image

import kit
from bake import (GAMMA, PROJECT, RANGE, at_home, bake, build, light_at, nodes_of, pack, probe, read_extras, reset,
                  to_blender, write_glb, write_png)
from blender import corner_normals, import_model
from kit import colour_of, rgb, turn


def options():
    """Words after '--': 'draft' is quick, noisy and goes to the temporary folder; 'keep' exports and takes pictures
    with the stored light."""
    return sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else []


# --- materials and moving things ---------------------------------------------------------------------

def view_materials(image, shine, rough=0.17, haze=None, base=0.45):
    """What the game's shader does, as Cycles nodes. `shine` > 0 adds the small mirror picture of the floor,
    `haze` (colour, metres) the far mist."""
    material, tree, out = nodes_of("View")
    add = tree.nodes.new
    colour, glow = add("ShaderNodeAttribute"), add("ShaderNodeEmission")
    colour.attribute_name = "Colour"
    tree.links.new(colour.outputs["Color"], glow.inputs[0])
    if image:
        light, product = add("ShaderNodeTexImage"), add("ShaderNodeMixRGB")
        light.image, product.blend_type, product.inputs[0].default_value = image, "MULTIPLY", 1
        glow.inputs[1].default_value = RANGE
        tree.links.new(colour.outputs["Color"], product.inputs[1])
        tree.links.new(light.outputs["Color"], product.inputs[2])
        tree.links.new(product.outputs[0], glow.inputs[0])
    if haze:
        far, fade = add("ShaderNodeCameraData"), add("ShaderNodeMapRange")
        mist, blend = add("ShaderNodeEmission"), add("ShaderNodeMixShader")
        for name, value in (("From Min", 0.08 * haze[1]), ("From Max", haze[1]), ("To Max", 0.85)):
            fade.inputs[name].default_value = value
        mist.inputs[0].default_value = (*rgb(haze[0]), 1)
        tree.links.new(far.outputs["View Distance"], fade.inputs[0])
        tree.links.new(fade.outputs[0], blend.inputs[0])
        tree.links.new(glow.outputs[0], blend.inputs[1])
        tree.links.new(mist.outputs[0], blend.inputs[2])
        tree.links.new(blend.outputs[0], out.inputs[0])
        return material
    if not shine:
        tree.links.new(glow.outputs[0], out.inputs[0])
        return material
    mirror, edge = add("ShaderNodeBsdfGlossy"), add("ShaderNodeLayerWeight")
    scale, blend = add("ShaderNodeMath"), add("ShaderNodeMixShader")
    mirror.inputs["Roughness"].default_value = rough
    edge.inputs[0].default_value = 0.25
    scale.operation = "MULTIPLY_ADD"
    scale.inputs[1].default_value, scale.inputs[2].default_value = shine * 1.55, shine * base
    tree.links.new(edge.outputs["Facing"], scale.inputs[0])
    tree.links.new(scale.outputs[0], blend.inputs[0])
    tree.links.new(glow.outputs[0], blend.inputs[1])
    tree.links.new(mirror.outputs[0], blend.inputs[2])
    tree.links.new(blend.outputs[0], out.inputs[0])
    return material


def stage(mesh, lightmap, side, mirror=(), hidden=(), place=None, haze=None):
    """Puts a baked scene before the camera. The packing is repeatable, so a stored lightmap still fits."""
    if mesh.charts[0].pixels is None:
        pack(mesh.charts, side)
    thing = build(mesh, "Baked", side, place, at_home(mesh))
    image = bpy.data.images.load(lightmap)
    image.colorspace_settings.name = "Non-Color"
    nothing, tree, out = nodes_of("Hidden")
    tree.links.new(tree.nodes.new("ShaderNodeBsdfTransparent").outputs[0], out.inputs[0])
    added, tree, out = nodes_of("Glow")
    colour, light, clear, both = (tree.nodes.new("ShaderNode" + k)
                                  for k in ("Attribute", "Emission", "BsdfTransparent", "AddShader"))
    colour.attribute_name = "Colour"
    tree.links.new(colour.outputs["Color"], light.inputs[0])
    tree.links.new(light.outputs[0], both.inputs[0])
    tree.links.new(clear.outputs[0], both.inputs[1])
    # Back faces are culled
    side, front = tree.nodes.new("ShaderNodeNewGeometry"), tree.nodes.new("ShaderNodeMixShader")
    tree.links.new(side.outputs["Backfacing"], front.inputs[0])
    tree.links.new(both.outputs[0], front.inputs[1])
    tree.links.new(clear.outputs[0], front.inputs[2])
    tree.links.new(front.outputs[0], out.inputs[0])
    for material in (view_materials(image, 0, haze=haze), view_materials(image, 0.55), nothing,
                     view_materials(image, 0), added):
        thing.data.materials.append(material)
    look = [2 if name in hidden else 1 if name in mirror else {"Sky": 3, "Glow": 4}.get(name, 0) for name in mesh.parts]
    thing.data.polygons.foreach_set("material_index", [look[p] for p in mesh.part_of])
    thing.data.update()
    return thing


def show_dynamic(mesh, found, gloss=0.35):
    """Adds cars and other moving things to the picture, lit by a probe."""
    pack(mesh.charts, 512)
    thing = build(mesh, "Moving", 512)
    normals = []
    for face in mesh.faces:
        a, b, c = (mesh.verts[face[i]] for i in (0, 1, 2))
        n = np.cross(c - a, b - a)
        normals.append(n / (np.linalg.norm(n) or 1))
    light = np.where(np.array(mesh.chart_of)[:, None] >= 0, light_at(np.array(normals), found), 1.0)
    flat = np.array([(*np.clip(np.array(c) * light[f], 0, 1), 1.0) for f, face in enumerate(mesh.colours)
                     for c in face], np.float32)
    thing.data.color_attributes["Colour"].data.foreach_set("color", flat.ravel())
    for shine in (gloss, 0):
        thing.data.materials.append(view_materials(None, shine, 0.06))
    return thing


GLOSS = {"paint": (0.42, 0.05), "glass": (0.55, 0.02), "chrome": (1.2, 0.08), "rim": (0.5, 0.2),
         "lamp": (0.4, 0.05), "trim": (0.12, 0.3)}


def show_model(path, found, paint, x, z, yaw, y=0.0, hood=0):
    """Puts a finished car (../cars) into the picture, lit by a probe, its hood open by so many degrees. Its nose
    is +z in the file. Returns its length and width."""
    new = import_model(path)
    for thing in new:
        if thing.name.split(".")[0] == "hood":
            thing.rotation_mode, thing.rotation_euler = "XYZ", (math.radians(-hood), 0, 0)
    bpy.context.view_layer.update()
    rotation = turn(yaw + 90)
    swap = np.array([[1, 0, 0], [0, 0, 1], [0, 1, 0]])
    place = swap @ rotation @ swap @ np.diag([-1, -1, 1])       # importer's axes -> Blender frame of the scene
    made, size = {}, np.zeros(2)
    for thing in [o for o in new if o.type == "MESH"]:
        data, world = thing.data.copy(), np.array(thing.matrix_world)
        copy = bpy.data.objects.new("Car", data)
        bpy.context.collection.objects.link(copy)
        if data.shape_keys:
            copy.shape_key_clear()
        normal, co = corner_normals(data), np.empty(len(data.vertices) * 3)
        corners = len(normal)
        data.vertices.foreach_get("co", co)
        co = co.reshape(-1, 3) @ world[:3, :3].T + world[:3, 3]
        size = np.maximum(size, 2 * np.abs(co[:, 1::-1]).max(0))
        co = co @ place.T + (x, z, y)
        normal = normal @ np.linalg.inv(world[:3, :3]) @ place.T
        normal /= np.maximum(np.linalg.norm(normal, axis=1, keepdims=True), 1e-6)
        data.vertices.foreach_set("co", co.ravel())
        colour = np.ones((corners, 4))
        if data.color_attributes:
            layer, flat = data.color_attributes[0], np.empty(len(data.color_attributes[0].data) * 4, np.float32)
            layer.data.foreach_get("color", flat)
            colour = flat.reshape(-1, 4)
            if layer.domain == "POINT":
                index = np.empty(corners, np.int32)
                data.loops.foreach_get("vertex_index", index)
                colour = colour[index]
        name = data.materials[0].name.split(".")[0] if data.materials else "trim"
        base = np.maximum(colour[:, :3], 0) ** (1 / GAMMA) * (np.array(paint) if name == "paint" else 1)
        lit = np.clip(base * light_at(normal @ swap, found), 0, 1)
        opaque = np.column_stack([lit, np.ones(corners)]).astype(np.float32)
        data.color_attributes.new("Colour", "FLOAT_COLOR", "CORNER").data.foreach_set("color", opaque.ravel())
        if name not in made:
            shine, rough = GLOSS.get(name, (0, 0.5))
            made[name] = view_materials(None, shine, rough, base=0.2 if name == "paint" else 0.45)
        data.materials.clear()
        data.materials.append(made[name])
    for o in new:
        bpy.data.objects.remove(o)
    return size


def cast(x, z, length, width, sun, yaw=0, strength=0.45, y=0.03):
    """The shadow of a car in the sun: the outline of two boxes laid along the light, with a soft rim. In the game
    a fan of some twenty triangles whose corners carry the darkness."""
    a, points = math.radians(yaw), []
    for l, w, h, back in ((length, width, 0.8, 0), (length * .5, width * .84, 1.35, -0.1 * length)):
        for sx in (-.5, .5):
            for sz in (-.5, .5):
                for top in (0.15, h):
                    u, v = back + sx * l, sz * w
                    points.append((x + u * math.cos(a) + v * math.sin(a) - sun[0] / sun[1] * top,
                                   z - u * math.sin(a) + v * math.cos(a) - sun[2] / sun[1] * top))
    points, hull = sorted(points), []
    for run in (points, points[::-1]):
        part = []
        for p in run:
            while len(part) > 1 and np.cross(np.subtract(part[-1], part[-2]), np.subtract(p, part[-2])) <= 0:
                part.pop()
            part.append(p)
        hull += part[:-1]
    hull = np.array(hull)
    middle = hull.mean(0)
    reach = np.linalg.norm(hull - middle, axis=1, keepdims=True)
    rings = [hull + (hull - middle) / reach * d for d in (-0.12, 0.12)]
    n = len(hull)
    data = bpy.data.meshes.new("Cast")
    data.from_pydata([(*p, y) for ring in rings for p in ring], [], [tuple(range(n))]
                     + [(k, (k + 1) % n, n + (k + 1) % n, n + k) for k in range(n)])
    layer = data.color_attributes.new("Colour", "FLOAT_COLOR", "POINT")
    shade = [1 - strength] * n + [1.0] * n
    layer.data.foreach_set("color", [c for s in shade for c in (s, s + 0.03 * (s < 1), s + 0.08 * (s < 1), 1)])
    material, tree, out = nodes_of("Cast")
    colour, clear = tree.nodes.new("ShaderNodeAttribute"), tree.nodes.new("ShaderNodeBsdfTransparent")
    colour.attribute_name = "Colour"
    tree.links.new(colour.outputs["Color"], clear.inputs[0])
    tree.links.new(clear.outputs[0], out.inputs[0])
    data.materials.append(material)
    bpy.context.collection.objects.link(bpy.data.objects.new("Cast", data))


def shadow(x, z, length, width, yaw=0, strength=0.62, y=0.012):
    """The soft shadow under a car: one multiplied quad in the game."""
    data = bpy.data.meshes.new("Shadow")
    a = math.radians(yaw)
    corner = [(sx * (length / 2 + 0.45), sz * (width / 2 + 0.45)) for sx, sz in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
    data.from_pydata([(x + u * math.cos(a) + v * math.sin(a), z - u * math.sin(a) + v * math.cos(a), y)
                      for u, v in corner], [], [(0, 1, 2, 3)])
    data.uv_layers.new().data.foreach_set("uv", [0, 0, 1, 0, 1, 1, 0, 1])
    image = bpy.data.images.new("Shade", 96, 48, float_buffer=True)
    image.colorspace_settings.name = "Non-Color"
    u, v = np.meshgrid((np.arange(96) + .5) / 96, (np.arange(48) + .5) / 48)
    du = np.maximum(np.abs(u - 0.5) * (length + 0.9) - (length / 2 - 0.35), 0) / 0.8
    dv = np.maximum(np.abs(v - 0.5) * (width + 0.9) - (width / 2 - 0.35), 0) / 0.8
    dark = strength * np.clip(1 - np.hypot(du, dv), 0, 1) ** 1.3
    image.pixels.foreach_set(np.dstack([1 - dark] * 3 + [np.ones_like(dark)]).astype(np.float32).ravel())
    material, tree, out = nodes_of("Shade")
    picture, clear = tree.nodes.new("ShaderNodeTexImage"), tree.nodes.new("ShaderNodeBsdfTransparent")
    picture.image = image
    tree.links.new(picture.outputs["Color"], clear.inputs[0])
    tree.links.new(clear.outputs[0], out.inputs[0])
    data.materials.append(material)
    thing = bpy.data.objects.new("Shade", data)
    bpy.context.collection.objects.link(thing)


def aim(position, rotation, fov=None, ortho=None):
    """The scene's camera. `rotation` is a 3x3 matrix (kit.turn), `fov` the vertical angle."""
    data = bpy.data.cameras.new("View")
    data.sensor_fit, data.clip_end = "VERTICAL", 1500
    if ortho:
        data.type, data.ortho_scale = "ORTHO", 2 * ortho
    else:
        data.angle_y = math.radians(fov)
    camera = bpy.data.objects.new("View", data)
    bpy.context.collection.objects.link(camera)
    right, up, forward = (to_blender(rotation[:, k]) for k in range(3))
    p = to_blender(position)
    camera.matrix_world = Matrix([[right[i], up[i], -forward[i], p[i]] for i in range(3)] + [[0, 0, 0, 1]])
    bpy.context.scene.camera = camera
    return camera


def picture(path, position, rotation, fov=None, ortho=None, samples=40, size=(768, 1366),
            backdrop=(0.5, 0.6, 0.7), clear=False):
    """A view as the player has it. `clear` leaves out the sky."""
    scene, camera = bpy.context.scene, aim(position, rotation, fov, ortho)
    background = scene.world.node_tree.nodes["Background"]
    background.inputs[0].default_value, background.inputs[1].default_value = (*backdrop, 1), 1
    scene.view_settings.view_transform = "Raw"
    scene.render.resolution_x, scene.render.resolution_y = size
    scene.cycles.samples, scene.cycles.max_bounces, scene.cycles.transparent_max_bounces = samples, 2, 8
    scene.render.film_transparent = clear
    scene.render.image_settings.file_format, scene.render.image_settings.color_mode = "PNG", "RGBA" if clear else "RGB"
    scene.render.image_settings.color_depth = "8"
    scene.render.filepath = path
    bpy.ops.render.render(write_still=True)
    Image.open(path).save(path)                 # without Blender's note of date and times
    bpy.data.objects.remove(camera)


def shrink(path):
    """To 256 colours, where the tool for that is installed."""
    if shutil.which("pngquant"):
        subprocess.run(["pngquant", "--force", "--speed", "1", "--output", path, "256", path], check=False)


# --- the whole run --------------------------------------------------------------------------------

class Scene:
    """Runs a scene script: model in, files out, pictures last."""

    def __init__(self, name, side=1024, samples=192):
        self.name, self.words = name, options()
        draft = self.draft = "draft" in self.words
        self.side, self.samples = (side, 40) if draft else (side, samples)
        self.out = os.path.join(PROJECT, "res", "models", "places")
        self.pictures = os.path.join(PROJECT, "pictures", "places") if not draft else tempfile.gettempdir()
        for folder in (self.out, self.pictures):
            os.makedirs(folder, exist_ok=True)
        if draft:
            self.out = tempfile.gettempdir()
        reset()

    def finish(self, mesh, grade, probes, mirror=(), hidden=(), place=None, key=None, calm=0.06, bounces=4, grainy=False,
               haze=None):
        """Packs, bakes, exports, then replaces the lights by the baked look. Returns the probes by name. `key`
        (direction, linear colour) is a lamp for moving things alone: indoors it gives a car its form. `calm` and
        `grainy`: see `smooth_chart`."""
        start, side, base = time.time(), self.side, os.path.join(self.out, self.name)
        density = pack(mesh.charts, side)
        if "keep" in self.words:
            found = read_extras(base + ".glb")["probes"]
        else:
            thing = build(mesh, self.name, side)
            write_png(base + "_light.png", bake(thing, mesh, side, self.samples, grade,
                                                calm * (2 if self.draft else 1), bounces, grainy))
            found = {name: probe(where, f"{base}_{name}.png", grade) for name, where in probes.items()}
        if key:
            for one in found.values():
                one["sun"] = {"towards": key[0], "light": key[1]}
        mesh.light_overlays()
        write_glb(base + ".glb", mesh, side, {"lightmap": self.name + "_light.png", "range": RANGE, "probes": found})
        for old in [o for o in bpy.data.objects if o.type in ("LIGHT", "MESH")]:
            bpy.data.objects.remove(old)
        stage(mesh, base + "_light.png", side, mirror, hidden, place, haze)
        model, lightmap = (os.path.getsize(base + ending) // 1024 for ending in (".glb", "_light.png"))
        print(f"{self.name}: {mesh.triangles()} triangles, {len(mesh.charts)} charts, {density:.1f} texels/m, "
              f"{time.time() - start:.0f} s, model {model} KB, lightmap {lightmap} KB")
        return found

    def cars(self, found, spots, sun=None, gloss=0.3, hood=0):
        """Cars for the pictures, with their shadows: real models when there are any, else stand-ins.
        `spots`: (x, z, yaw, colour, car type)."""
        folder = os.path.join(PROJECT, "res", "models", "cars")
        blank = kit.Mesh()
        for x, z, yaw, colour, kind in spots:
            length, width = 4.3, 1.76
            path = os.path.join(folder, f"car_{kind}.glb")
            if os.path.exists(path):
                length, width = show_model(path, found, colour_of(colour), x, z, yaw, hood=hood)
                width -= 0.3                            # the mirrors
            else:
                with blank.at(x, 0, z, yaw=yaw):
                    kit.car_blank(blank, colour=colour)
            if sun:
                cast(x, z, length, width, sun, yaw)
            shadow(x, z, length - 0.1, width, yaw, y=0.035 if sun else 0.012)
        if blank.faces:
            show_dynamic(blank, found, gloss)

    def view(self, name, position, rotation, **more):
        if self.draft:
            more = {"size": (460, 818), "samples": 10, **more}
        path = os.path.join(self.pictures, name + ".png")
        picture(path, position, rotation, **more)
        if not self.draft:
            shrink(path)
