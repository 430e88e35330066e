"""Draws models into a picture, lit as the game lights moving things. For contact sheets; needs numpy and PIL only."""
import os

import numpy as np
from PIL import Image

from geometry import unit

GAMMA, LIGHT_RANGE = 2.2, 1.6
SAMPLES = 2          # along each side of a pixel


class Camera:
    def __init__(self, size, eye, target, fov, probe, ground=(.42, .47, .54)):
        """`fov` is vertical; `probe` is an entry of a place's `asset.extras.probes`."""
        self.size, self.eye, self.probe = size, np.asarray(eye, float), probe
        self.width, self.height = size[0] * SAMPLES, size[1] * SAMPLES
        ahead = unit(np.asarray(target, float) - self.eye)
        right = unit(np.cross((0, 1, 0), ahead))
        self.axes = np.stack([right, np.cross(ahead, right), ahead])
        self.focus = self.height / 2 / np.tan(np.radians(fov) / 2)
        self.pixels = np.tile(np.array(ground), (self.height * self.width, 1))
        self.depths = np.full(self.height * self.width, np.inf)

    def draw(self, model, base=np.eye(4), moves=None, hidden=(), weight=0.0):
        """`weight` is that of all shape keys."""
        shown = [(part, matrix) for node, matrix in model.placed(base, moves) if node['name'] not in hidden
                 for part in model.primitives(node)]
        materials = model.doc['materials']
        for part, matrix in sorted(shown, key=lambda one: 'alphaMode' in materials[one[0].material] or
                                   materials[one[0].material]['name'].startswith('Glow')):
            self.draw_part(model, part, matrix, weight)
        return self

    def picture(self):
        values = (self.pixels.clip(0, 1) * 255).astype(np.uint8).reshape(self.height, self.width, 3)
        return Image.fromarray(values).resize(self.size, Image.LANCZOS)

    def draw_part(self, model, part, matrix, weight):
        points = (part.points + sum(shape.points * weight for shape in part.shapes)) @ matrix[:3, :3].T + matrix[:3, 3]
        triangles = part.triangles if np.linalg.det(matrix) > 0 else part.triangles[:, ::-1]
        pixels, depths, blend = self.cover(points, triangles)
        material = model.doc['materials'][part.material]
        factors = material['pbrMetallicRoughness']
        tint = np.array(factors.get('baseColorFactor', (1, 1, 1, 1)))
        see_through = 'alphaMode' in material or material['name'].startswith('Glow')
        alpha = blend(part.colours[:, 3:]) * tint[3] if see_through else 1
        if part.normals is None:
            colours = blend(part.colours[:, :3]) * baked_light(model, blend(part.uvs))
        else:
            colours = blend((part.colours[:, :3] * tint[:3]) ** (1 / GAMMA))
            if 'baseColorTexture' in factors:
                image = model.doc['textures'][factors['baseColorTexture']['index']]['source']
                colours = colours * texels(model, model.doc['images'][image]['uri'], blend(part.uvs))
            if 'extensions' not in material:
                normals = (part.normals + sum(shape.normals * weight for shape in part.shapes)) @ matrix[:3, :3].T
                colours = self.lit(colours, unit(blend(normals)), blend(points), factors)
        if material['name'].startswith('Glow'):
            self.pixels[pixels] += colours * alpha
        else:
            self.pixels[pixels] += (colours - self.pixels[pixels]) * alpha
            self.depths[pixels] = depths

    def cover(self, points, triangles):
        """The pixels in which these triangles are nearest, their depths, and a function that blends vertex values
        there."""
        seen = (points - self.eye) @ self.axes.T
        screen = seen[:, :2] / seen[:, 2:].clip(1e-3) * (self.focus, -self.focus) + (self.width / 2, self.height / 2)
        a, b, c = (screen[triangles[:, k]] for k in range(3))
        triangles = triangles[(np.cross(b - a, c - a) > 1e-9) & (seen[triangles, 2] > .01).all(1)]
        corners = screen[triangles]
        low = np.ceil(corners.min(1) - .5).clip(0).astype(int)
        high = np.floor(corners.max(1) - .5).clip(None, (self.width - 1, self.height - 1)).astype(int)
        spans = (high - low + 1).clip(0)
        counts = spans.prod(1)
        owner = np.repeat(np.arange(len(triangles)), counts)
        step = np.arange(counts.sum()) - np.repeat(counts.cumsum() - counts, counts)
        spots = low[owner] + np.stack([step % spans[owner, 0], step // spans[owner, 0]], 1)
        offsets = corners[owner] - (spots + .5)[:, None]
        shares = np.cross(np.roll(offsets, -1, 1), np.roll(offsets, -2, 1))
        inside = (shares >= 0).all(1)
        vertices, shares, pixels = triangles[owner[inside]], shares[inside], spots[inside] @ (1, self.width)
        shares = shares / shares.sum(1, keepdims=True) / seen[vertices, 2]
        depths = 1 / shares.sum(1)
        order = np.argsort(depths)
        nearest = order[np.unique(pixels[order], return_index=True)[1]]
        nearest = nearest[depths[nearest] < self.depths[pixels[nearest]]]
        vertices, shares = vertices[nearest], shares[nearest] * depths[nearest, None]
        return pixels[nearest], depths[nearest], lambda values: (values[vertices] * shares[..., None]).sum(1)

    def lit(self, colours, normals, points, factors):
        cube, lift, sun = np.array(self.probe['cube']), np.array(self.probe['lift']), self.probe['sun']
        light = sum(normals[:, [k]] ** 2 * np.where(normals[:, [k]] > 0, cube[2 * k], cube[2 * k + 1])
                    for k in range(3))
        light = light + (normals @ -np.array(sun['towards'])).clip(0)[:, None] * sun['light']
        colours = colours * (lift + light ** (1 / GAMMA) * (1 - lift / LIGHT_RANGE))
        view = unit(self.eye - points)
        facing = (normals * view).sum(1, keepdims=True).clip(.07)
        up = (2 * facing * normals - view)[:, [1]]
        room = .25 + .35 * (up > 0) + 1.2 * np.exp(-((up - .75) / .12) ** 2)       # floor, walls, a ring of skylights
        gloss = .65 * (1 - factors['roughnessFactor']) ** 1.5 + .5 * factors['metallicFactor']
        mirror = (gloss * (.09 + 1.3 * (1 - np.sqrt(facing)))).clip(0, 1)
        return np.sqrt(colours ** 2 * (1 - mirror) + room ** 2 * mirror)


def baked_light(model, uvs):
    return texels(model, model.doc['asset']['extras']['lightmap'], uvs) * LIGHT_RANGE


def texels(model, picture, uvs):
    """Of a picture that lies beside the model."""
    colours = np.asarray(Image.open(os.path.join(os.path.dirname(model.path), picture)).convert('RGB')) / 255
    size = np.array(colours.shape[1::-1])
    across, down = (uvs * size).astype(int).clip(0, size - 1).T
    return colours[down, across]
