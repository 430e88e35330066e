"""From a kit.Mesh to the game's files: lightmap packing, Cycles bake, light probe, model file.

The game draws a texel as   colour x lightmap x RANGE   with all three in display values (gamma 2.2),
so the shader needs one fetch, two products and no power function.
"""
import json
import math
import os
import struct
import sys

import bpy
import numpy as np
from mathutils import Matrix
from PIL import Image

RANGE = 1.6                     # the lightmap's white is this much brighter than the plain colour
GAMMA = 2.2
PAD = 1                         # free texels around each chart
PROJECT = os.path.dirname(os.path.dirname(os.path.dirname(os.path.abspath(__file__))))

sys.path.insert(0, os.path.join(PROJECT, "art", "common"))
from blender import be_no_lamp, fix_normals, shine_as_ever, show_all_around


def to_blender(p):
    return (p[0], p[2], p[1])   # game (x, y, z) -> Blender (x, z, y): the swap also changes the handedness


# --- packing --------------------------------------------------------------------------------------

def skyline(sizes, side):
    """Bottom-left packing on a skyline; None when the rectangles do not fit."""
    line, placed = [(0, 0, side)], [None] * len(sizes)      # (x, height, width)
    for n in sorted(range(len(sizes)), key=lambda k: (-sizes[k][1], -sizes[k][0])):
        w, h = sizes[n]
        best = None
        for k in range(len(line)):
            x, top, left, j = line[k][0], 0, w, k
            if x + w > side:
                break
            while left > 0:
                top = max(top, line[j][1])
                left -= line[j][2]
                j += 1
            if top + h <= side and (best is None or top < best[0]):
                best = (top, x, k)
        if best is None:
            return None
        top, x, k = best
        placed[n] = (x, top)
        new, end = [(x, top + h, w)], x + w
        for sx, sh, sw in line[k:]:
            if sx + sw > end:
                start = max(sx, end)
                new.append((start, sh, sx + sw - start))
        line = line[:k] + new
        merged = [line[0]]
        for seg in line[1:]:
            if seg[1] == merged[-1][1]:
                merged[-1] = (merged[-1][0], seg[1], merged[-1][2] + seg[2])
            else:
                merged.append(seg)
        line = merged
    return placed


def pack(charts, side):
    """Finds the highest density at which all charts fit; returns it in texels per metre at weight 1."""
    def sizes(density):
        out = []
        for c in charts:
            w, h = (max(2, round(v * c.weight * density)) for v in (c.width, c.height))
            c.turned = h > w
            out.append((max(w, h) + 2 * PAD, min(w, h) + 2 * PAD))
        return out
    low, high, result = 0.5, 400.0, None
    while high / low > 1.01:
        density = math.sqrt(low * high)
        s = sizes(density)
        fits = sum(w * h for w, h in s) < side * side * 0.985 and max(w for w, _ in s) < side - 8
        placed = skyline(s, side - 8) if fits else None
        if placed:
            low, result = density, (placed, s)
        else:
            high = density
    placed, s = result
    for c, (x, y), (w, h) in zip(charts, placed, s):
        c.turned = max(2, round(c.height * c.weight * low)) > max(2, round(c.width * c.weight * low))
        c.pixels = (x + PAD, y + PAD, w - 2 * PAD, h - 2 * PAD)
    return low


def place(chart, uv, side):
    x, y, w, h = chart.pixels
    u, v = uv[0] / chart.width, uv[1] / chart.height
    if chart.turned:
        u, v = v, u
    return ((x + u * w) / side, (y + v * h) / side)


UNLIT = 4                       # the last texels of the map hold 1 / RANGE: unlit faces keep their colour


def lightmap_uvs(mesh, side):
    white = (side - UNLIT / 2) / side
    return [[(white, white)] * len(f) if c < 0 else [place(mesh.charts[c], uv, side) for uv in uvs]
            for f, c, uvs in zip(mesh.faces, mesh.chart_of, mesh.uvs)]


# --- Blender side ---------------------------------------------------------------------------------

def reset():
    bpy.ops.wm.read_factory_settings(use_empty=True)
    scene = bpy.context.scene
    scene.render.engine = "CYCLES"
    scene.cycles.use_denoising = False
    scene.render.threads_mode = "AUTO"
    scene.world = bpy.data.worlds.new("World")
    scene.world.use_nodes = True
    return scene


def sky(colour, strength):
    node = bpy.context.scene.world.node_tree.nodes["Background"]
    node.inputs[0].default_value = (*[c ** GAMMA for c in colour], 1)
    node.inputs[1].default_value = strength


def lamp(kind, position, towards, power, colour, **more):
    """`towards` is a point for area lights and a direction for the sun, in game space."""
    data = bpy.data.lights.new(kind, kind)
    data.energy, data.color = power, [c ** GAMMA for c in colour]
    for key, value in more.items():
        setattr(data, key, value)
    shine_as_ever(data)
    thing = bpy.data.objects.new(kind, data)
    bpy.context.collection.objects.link(thing)
    a, b = np.array(to_blender(position), float), np.array(to_blender(towards), float)
    forward = (b if kind == "SUN" else b - a)
    forward /= np.linalg.norm(forward)
    side = np.cross(forward, (0, 0, 1) if abs(forward[2]) < 0.99 else (0, 1, 0))
    side /= np.linalg.norm(side)
    up = np.cross(side, forward)
    m = Matrix([[side[i], up[i], -forward[i], a[i]] for i in range(3)] + [[0, 0, 0, 1]])
    thing.matrix_world = m
    return thing


def at_home(mesh):
    """The vertices with every part in its place (see Mesh.part)."""
    verts = [np.array(v) for v in mesh.verts]
    shift = {mesh.parts.index(name): home - pivot for name, (pivot, home) in mesh.pivots.items()
             if np.any(home != pivot)}
    for f, face in enumerate(mesh.faces):
        if mesh.part_of[f] in shift:
            for v in face:
                verts[v] = mesh.verts[v] + shift[mesh.part_of[f]]
    return verts


def build(mesh, name, side, place=None, verts=None):
    """One Blender object with the lightmap UVs and the face colours. `place`: (rotation, offset) in game space."""
    verts = mesh.verts if verts is None else verts
    if place:
        verts = [place[0] @ v + place[1] for v in verts]
    data = bpy.data.meshes.new(name)
    data.from_pydata([to_blender(v) for v in verts], [], mesh.faces)
    data.polygons.foreach_set("use_smooth", mesh.smooth)
    fix_normals(data)
    uv = data.uv_layers.new(name="Light")
    uv.data.foreach_set("uv", np.array([c for f in lightmap_uvs(mesh, side) for c in f], np.float32).ravel())
    layer = data.color_attributes.new("Colour", "FLOAT_COLOR", "CORNER")
    flat = np.array([(*c, 1.0) for f in mesh.colours for c in f], np.float32)
    layer.data.foreach_set("color", flat.ravel())
    data.polygons.foreach_set("material_index", [max(0, -c) for c in mesh.chart_of])
    data.update()
    thing = bpy.data.objects.new(name, data)
    bpy.context.collection.objects.link(thing)
    return thing


def nodes_of(name):
    material = bpy.data.materials.new(name)
    material.use_nodes = True
    tree = material.node_tree
    tree.nodes.clear()
    be_no_lamp(material)
    return material, tree, tree.nodes.new("ShaderNodeOutputMaterial")


def bake_materials(image):
    """Lit faces: diffuse of the face colour. Unlit ones glow, so that they do not darken the room; thin ones also let
    the light of the lamps pass; beams are not there at all."""
    made = []
    for name in ("Lit", "Unlit", "Thin", "Glow"):
        material, tree, out = nodes_of(name)
        colour = tree.nodes.new("ShaderNodeAttribute")
        colour.attribute_name = "Colour"
        gamma = tree.nodes.new("ShaderNodeGamma")
        gamma.inputs[1].default_value = GAMMA
        shader = tree.nodes.new("ShaderNodeBsdfDiffuse" if name == "Lit" else "ShaderNodeEmission")
        tree.links.new(colour.outputs["Color"], gamma.inputs[0])
        tree.links.new(gamma.outputs[0], shader.inputs[0])
        if name == "Thin":
            ray, clear, choice = (tree.nodes.new("ShaderNode" + k)
                                  for k in ("LightPath", "BsdfTransparent", "MixShader"))
            tree.links.new(ray.outputs["Is Shadow Ray"], choice.inputs[0])
            tree.links.new(shader.outputs[0], choice.inputs[1])
            tree.links.new(clear.outputs[0], choice.inputs[2])
            shader = choice
        if name == "Glow":
            shader = tree.nodes.new("ShaderNodeBsdfTransparent")
        tree.links.new(shader.outputs[0], out.inputs[0])
        target = tree.nodes.new("ShaderNodeTexImage")
        target.image = image
        tree.nodes.active = target
        made.append(material)
    return made


def mean_around(block):
    """Of each texel and its eight neighbours."""
    wide = np.pad(block, [(1, 1), (1, 1), (0, 0)], mode="edge")
    wide = wide[:-2] + wide[1:-1] + wide[2:]
    return (wide[:, :-2] + wide[:, 1:-1] + wide[:, 2:]) / 9


def smooth_chart(block, strength, grainy=False):
    """Takes the grain out of one chart and never looks beyond it: three widening passes in which a texel
    listens only to neighbours of nearly its own brightness, so the edges of shadows stay. `grainy` light, as of
    coloured lamps, first has three more: they compare the surroundings of both, in which strong grain cancels out."""
    if strength <= 0:
        return block
    kernel = np.array([1, 4, 6, 4, 1]) / 16
    passes = [(1, 1.0), (2, 0.5), (4, 0.25)]
    for number, (step, keep) in enumerate(passes * (2 if grainy else 1)):
        pad = 2 * step
        wide = np.pad(block, [(pad, pad), (pad, pad), (0, 0)], mode="edge")
        total, weights = np.zeros_like(block), np.zeros(block.shape[:2] + (1,), block.dtype)
        h, w = block.shape[:2]
        for i in range(5):
            for j in range(5):
                other = wide[i * step:i * step + h, j * step:j * step + w]
                apart = mean_around(other - block) if grainy and number < len(passes) else other - block
                apart = np.abs(apart).mean(-1, keepdims=True)
                weight = kernel[i] * kernel[j] * np.exp(-(apart / (strength * keep)) ** 2)
                total += other * weight
                weights += weight
        block = total / weights
    soft = np.pad(block, [(1, 1), (1, 1), (0, 0)], mode="edge")         # and the steps of slanting edges
    soft = soft[:-2] + 2 * soft[1:-1] + soft[2:]
    return 0.4 * block + 0.6 / 16 * (soft[:, :-2] + 2 * soft[:, 1:-1] + soft[:, 2:])


def fill_gaps(block, lit):
    """Texels of a chart that its faces don't reach take the light beside them. Where a face runs into a point they
    show, and the tops of trees were black."""
    wide = np.pad(lit, 1, mode="edge")
    wide = wide[:-2] & wide[1:-1] & wide[2:]
    sound = wide[:, :-2] & wide[:, 1:-1] & wide[:, 2:]      # those beside a gap have been smoothed with it
    if not sound.any():
        return
    rows, columns = (np.s_[1:], np.s_[:-1]), (np.s_[:, 1:], np.s_[:, :-1])
    while not sound.all():
        for there, here in (rows, rows[::-1], columns, columns[::-1]):
            new = sound[here] & ~sound[there]
            block[there][new] = block[here][new]
            sound[there][new] = True


def encode(light, exposure=1.0, floor=0.0, tint=(1, 1, 1)):
    """Linear light to stored values: soft shoulder towards RANGE, shadows lifted to a tinted floor."""
    g = np.maximum(light * exposure, 0) ** (1 / GAMMA)
    knee = 0.95
    g = np.where(g < knee, g, knee + (RANGE - knee) * (1 - np.exp(-(g - knee) / (RANGE - knee))))
    lift = floor * np.asarray(tint)
    return (lift + g * (1 - lift / RANGE)) / RANGE


def bake(thing, mesh, side, samples, grade, calm=0.06, bounces=4, grainy=False):
    scene = bpy.context.scene
    image = bpy.data.images.new("Light", side, side, alpha=True, float_buffer=True)
    image.colorspace_settings.name = "Non-Color"
    for material in bake_materials(image):
        thing.data.materials.append(material)
    scene.cycles.samples = samples
    scene.cycles.max_bounces = scene.cycles.diffuse_bounces = bounces
    scene.cycles.sample_clamp_indirect = 4.0
    scene.render.bake.margin = 2
    bpy.context.view_layer.objects.active = thing
    thing.select_set(True)
    bpy.ops.object.bake(type="DIFFUSE", pass_filter={"DIRECT", "INDIRECT"}, margin=2, use_clear=True)
    light = np.empty(side * side * 4, np.float32)
    image.pixels.foreach_get(light)
    light = light.reshape(side, side, 4)
    stored, lit = encode(light[..., :3], **grade), light[..., 3] > 0
    for chart in mesh.charts:
        x, y, w, h = chart.pixels
        block = smooth_chart(stored[y:y + h, x:x + w], calm, grainy)
        if chart.paint:
            u, v = np.meshgrid((np.arange(w) + 0.5) / w, (np.arange(h) + 0.5) / h)
            if chart.turned:
                u, v = v, u
            block = block * chart.paint(u * chart.width, v * chart.height)
        fill_gaps(block, lit[y:y + h, x:x + w])
        stored[y - PAD:y + h + PAD, x - PAD:x + w + PAD] = np.pad(block, [(PAD, PAD), (PAD, PAD), (0, 0)], mode="edge")
    stored[-UNLIT:, -UNLIT:] = 1 / RANGE
    return np.clip(stored, 0, 1)


def write_png(path, values):
    """`values`: rows from the bottom, display values 0..1; 3 or 4 channels."""
    h, w, n = values.shape
    image = bpy.data.images.new("Out", w, h, alpha=n == 4)
    image.colorspace_settings.name = "Non-Color"
    image.alpha_mode = "CHANNEL_PACKED"
    image.pixels.foreach_set(np.dstack([values, np.ones((h, w, 4 - n))]).astype(np.float32).ravel())
    image.filepath_raw, image.file_format = path, "PNG"
    image.save()
    bpy.data.images.remove(image)
    Image.open(path).save(path, optimize=True)      # the same pixels in a quarter less


def read_picture(path):
    image = bpy.data.images.load(path)
    image.colorspace_settings.name = "Non-Color"
    w, h = image.size
    values = np.empty(w * h * 4, np.float32)
    image.pixels.foreach_get(values)
    bpy.data.images.remove(image)
    return values.reshape(h, w, 4)


# --- what cars and people need --------------------------------------------------------------------

def probe(position, path, grade, height=32):
    """Renders the lit scene all around a point and returns what lights a moving thing there (see `light_at`):
    six linear colours for the directions +x -x +y -y +z -z, the sun apart, and the lift of the shadows. The
    panorama itself is stored for reflections in paint and glass."""
    scene = bpy.context.scene
    data = bpy.data.cameras.new("Probe")
    show_all_around(data)
    camera = bpy.data.objects.new("Probe", data)
    bpy.context.collection.objects.link(camera)
    camera.matrix_world = Matrix([[1, 0, 0, position[0]], [0, 0, -1, position[2]],
                                  [0, 1, 0, position[1]], [0, 0, 0, 1]])
    scene.camera = camera
    scene.render.resolution_x, scene.render.resolution_y = 2 * height, height
    scene.cycles.samples = 256
    scene.render.image_settings.file_format = "OPEN_EXR"
    scene.render.filepath = path + ".exr"
    bpy.ops.render.render(write_still=True)
    light = read_picture(path + ".exr")[..., :3]
    os.remove(path + ".exr")
    bpy.data.objects.remove(camera)
    yaw, up = np.meshgrid((np.arange(2 * height) + 0.5) / height * np.pi - np.pi,
                          (np.arange(height) + 0.5) / height * np.pi - np.pi / 2)
    # +z in the middle, +x to its right
    ray = np.stack([np.sin(yaw) * np.cos(up), np.sin(up), np.cos(yaw) * np.cos(up)], -1)
    solid = np.cos(up)[..., None] * (np.pi / height) ** 2
    cube = []
    for axis in range(3):
        for sign in (1, -1):
            facing = np.maximum(ray[..., axis:axis + 1] * sign, 0)
            cube.append(((light * facing * solid).sum((0, 1)) / np.pi))
    exposure = grade.get("exposure", 1.0)
    write_png(path, np.clip(encode(light, exposure), 0, 1))
    found = {"cube": np.round(np.array(cube) * exposure, 3).tolist(),
             "lift": (grade.get("floor", 0) * np.array(grade.get("tint", (1, 1, 1)))).tolist()}
    for sun in (o for o in bpy.data.objects if o.type == "LIGHT" and o.data.type == "SUN" and o.get("on cars", True)):
        towards = -np.array(sun.matrix_world.col[2][:3])
        found["sun"] = {"towards": np.round(to_blender(towards), 3).tolist(),
                        "light": np.round(np.array(sun.data.color) * sun.data.energy / np.pi * exposure, 3).tolist()}
    return found


def light_at(normals, found):
    """Display light on surfaces with these normals (n x 3): the formula of the game's vertex shader."""
    cube = np.array(found["cube"])
    total = sum(normals[:, k:k + 1] ** 2 * np.where(normals[:, k:k + 1] > 0, cube[2 * k], cube[2 * k + 1])
                for k in range(3))
    if "sun" in found:
        facing = np.maximum(normals @ -np.array(found["sun"]["towards"]), 0)
        total = total + facing[:, None] * np.array(found["sun"]["light"])
    lift = np.array(found["lift"])
    return np.minimum(lift + total ** (1 / GAMMA) * (1 - lift / RANGE), RANGE)


# --- model file -----------------------------------------------------------------------------------

def write_glb(path, mesh, side, extras):
    """Positions as floats, lightmap coordinates and colours as normalised integers, no normals: the light is baked.
    The file is right-handed like every glTF: x is negated here, and the game negates it back."""
    uvs, blob, views, accessors, meshes, nodes = lightmap_uvs(mesh, side), bytearray(), [], [], [], []

    def store(array, kind, component, target, normalised=False, bounds=False):
        views.append({"buffer": 0, "byteOffset": len(blob), "byteLength": array.nbytes, "target": target})
        if target == 34962:
            views[-1]["byteStride"] = array.strides[0]
        blob.extend(array.tobytes())
        blob.extend(b"\0" * (-len(blob) % 4))
        entry = {"bufferView": len(views) - 1, "componentType": component, "count": len(array), "type": kind}
        if normalised:
            entry["normalized"] = True
        if bounds:
            entry["min"], entry["max"] = array.min(0).tolist(), array.max(0).tolist()
        accessors.append(entry)
        return len(accessors) - 1

    for number, part in enumerate(mesh.parts):
        if part == "Tray":                      # only there to catch light beside the scene
            continue
        corners, index = {}, []
        pivot, home = mesh.pivots.get(part, (np.zeros(3), np.zeros(3)))
        for f, face in enumerate(mesh.faces):
            if mesh.part_of[f] != number:
                continue
            ids = []
            for v, uv, colour in zip(face, uvs[f], mesh.colours[f]):
                p = mesh.verts[v] - pivot
                key = (round(-p[0], 4), round(p[1], 4), round(p[2], 4),
                       *(int(min(1, max(0, c)) * 65535 + 0.5) for c in (uv[0], 1 - uv[1])),
                       *(int(min(1, c) * 255 + 0.5) for c in colour))
                ids.append(corners.setdefault(key, len(corners)))
            index += [i for k in range(1, len(ids) - 1) for i in (ids[0], ids[k], ids[k + 1])]
        if not index:
            continue
        table = list(corners)
        position = np.array([k[:3] for k in table], "<f4")
        light = np.array([k[3:5] for k in table], "<u2")
        colour = np.array([(*k[5:8], 255) for k in table], "u1")
        wide = len(table) > 65535
        primitive = {"attributes": {"POSITION": store(position, "VEC3", 5126, 34962, bounds=True),
                                    "TEXCOORD_0": store(light, "VEC2", 5123, 34962, True),
                                    "COLOR_0": store(colour, "VEC4", 5121, 34962, True)},
                     "indices": store(np.array(index, "<u4" if wide else "<u2"),
                                      "SCALAR", 5125 if wide else 5123, 34963),
                     "material": 0}
        meshes.append({"name": part, "primitives": [primitive]})
        nodes.append({"name": part, "mesh": len(meshes) - 1,
                      "translation": [round(float(c), 4) for c in (-home[0], home[1], home[2])]})
    for name, p, r, more in mesh.nodes:
        r = np.diag([-1, 1, 1]) @ r @ np.diag([-1, 1, 1])
        w = math.sqrt(max(0, 1 + np.trace(r))) / 2
        if w > 1e-4:
            q = [(r[2][1] - r[1][2]) / 4 / w, (r[0][2] - r[2][0]) / 4 / w, (r[1][0] - r[0][1]) / 4 / w, w]
        else:
            axis = int(np.argmax(np.diag(r)))
            q = [0.0, 0.0, 0.0, 0.0]
            q[axis] = 1.0
        entry = {"name": name, "translation": [round(float(c), 4) for c in (-p[0], p[1], p[2])],
                 "rotation": [round(float(c), 6) for c in q]}
        if more:
            entry["extras"] = more
        nodes.append(entry)
    head = {"asset": {"version": "2.0", "extras": extras}, "scene": 0,
            "scenes": [{"nodes": list(range(len(nodes)))}], "nodes": nodes,
            "meshes": meshes, "accessors": accessors, "bufferViews": views, "buffers": [{"byteLength": len(blob)}],
            "images": [{"uri": extras["lightmap"]}], "textures": [{"source": 0}],
            "extensionsUsed": ["KHR_materials_unlit"],
            "materials": [{"name": "Baked", "pbrMetallicRoughness": {"baseColorTexture": {"index": 0}},
                           "extensions": {"KHR_materials_unlit": {}}}]}
    text = json.dumps(head, separators=(",", ":")).encode()
    text += b" " * (-len(text) % 4)
    with open(path, "wb") as out:
        out.write(struct.pack("<4sII", b"glTF", 2, 28 + len(text) + len(blob)))
        out.write(struct.pack("<I4s", len(text), b"JSON") + text + struct.pack("<I4s", len(blob), b"BIN\0") + blob)


def read_extras(path):
    with open(path, "rb") as file:
        head = file.read(20)
        return json.loads(file.read(struct.unpack("<I", head[12:16])[0]))["asset"]["extras"]
