"""Photographs a car's model on a clear ground, under the soft boxes of a studio."""
import sys

import numpy as np
from PIL import Image, ImageDraw, ImageFilter

from camera import GAMMA, Camera
from geometry import unit
from glb import Model
from svg import RES, channels

SHAPE = 2 / 3                              # height over width
EYE = np.array((-6.3, 2.5, 8.2))           # ahead of the car and to its left
KEY_LIGHT = unit(np.array((-.35, .8, .5)))
MARGIN = 1.12


class StudioCamera(Camera):
    def lit(self, colours, normals, points, factors):
        view = unit(self.eye - points)
        facing = (normals * view).sum(1, keepdims=True).clip(.05, 1)
        mirrored = 2 * facing * normals - view
        up = mirrored[:, [1]]
        light = .42 + .14 * normals[:, [1]] + .62 * (normals @ KEY_LIGHT).clip(0)[:, None]
        colours = colours * light ** (1 / GAMMA) * 1.1
        sky = (np.tanh((up + .06) * 22) + 1) / 2 * (.45 + .55 * np.exp(-up.clip(0) * 3))
        soft_box = 2.4 * np.exp(-((up - .55) / .09) ** 4)
        gloss = (1 - factors['roughnessFactor']) ** 1.5 + .6 * factors['metallicFactor']
        mirror = (gloss * (.11 + .7 * (1 - facing) ** 3)).clip(0, .8)
        glint = gloss * .8 * (mirrored @ KEY_LIGHT).clip(0)[:, None] ** 70
        return np.sqrt(colours ** 2 * (1 - mirror) + (sky + soft_box) * (.66, .88, 1.15) * mirror + glint)

    def on_screen(self, points):
        seen = (points - self.eye) @ self.axes.T
        return seen[:, :2] / seen[:, 2:] * (self.focus, -self.focus) + (self.width / 2, self.height / 2)

    def cut_out(self, points):
        """What was drawn, over the shadow of a thing that is made of these points."""
        values = np.column_stack([self.pixels.clip(0, 1), np.isfinite(self.depths)])
        thing = Image.fromarray((values * 255).astype(np.uint8).reshape(self.height, self.width, 4))
        (left, _, tail), (right, _, nose) = points.min(0) * .86, points.max(0) * .86
        corners = self.on_screen(np.array([(left, 0, tail), (right, 0, tail), (right, 0, nose), (left, 0, nose)]))
        shadow = Image.new('L', thing.size)
        ImageDraw.Draw(shadow).polygon([tuple(corner) for corner in corners], 170)
        ground = Image.new('RGBA', thing.size, '#041228')
        ground.putalpha(shadow.filter(ImageFilter.GaussianBlur(self.width / 85)))
        return Image.alpha_composite(ground, thing).resize(self.size, Image.LANCZOS)


def car_model(car):
    path = RES / 'models' / 'cars' / f'car_{car}.glb'
    if not path.exists():
        sys.exit(f'{path} is missing: `art/make cars {car}` makes it')
    return Model(path)


def material(model, name):
    return next((entry['pbrMetallicRoughness'] for entry in model.doc['materials'] if entry['name'] == name), {})


def own_colour(car):
    """From 0 to 1, as on a screen."""
    return [value ** (1 / GAMMA) for value in material(car_model(car), 'paint')['baseColorFactor'][:3]]


def points_of(model, left_out=()):
    """Where the corners of a model stand, but for nodes of these names."""
    return np.vstack([part.points @ matrix[:3, :3].T + matrix[:3, 3]
                      for node, matrix in model.placed() if node.get('name') not in left_out
                      for part in model.primitives(node)])


def framed(points, size):
    target = (points.min(0) + points.max(0)) / 2
    for _ in range(2):
        camera = StudioCamera(size, EYE, target, 20, None, ground=(.1, .16, .24))
        spots = camera.on_screen(points)
        low, high = spots.min(0), spots.max(0)
        off_middle = (low + high - (camera.width, camera.height * .93)) / 2
        off_middle = off_middle / camera.focus * np.linalg.norm(EYE - target)      # from pixels to metres
        target = target + camera.axes[0] * off_middle[0] - camera.axes[1] * off_middle[1]
    camera.focus *= min((camera.width, camera.height * .88) / (high - low)) / MARGIN
    return camera


def photograph(car, width, **colours):
    """`colours` repaints materials by name: paint='#FF0000'."""
    model = car_model(car)
    for name, colour in colours.items():
        material(model, name)['baseColorFactor'] = [value ** GAMMA for value in channels(colour)] + [1]
    points = points_of(model)
    return framed(points, (width, round(width * SHAPE))).draw(model).cut_out(points)
