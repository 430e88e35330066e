"""Builds the cars of cars_table.py, each in its fine and its distant form.

    blender -b --python build_cars.py -- OUT_FOLDER [car type ...]

One car: a cage of 8 rails x 11 stations -> smooth skin -> lines cut into it (windows, lamps, doors, lids) -> parts.
Frame: x right, y up, z to the nose, metres.
"""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, '..', 'common')]

import numpy as np
from mathutils import Vector

from atlas import Atlas
from car import Car
from carmesh import UNPAINTED, join
from cars_table import CARS, settings
from geometry import face_normals, smooth_normals, unit
from glb import Primitive, Shape, Writer, linear
from occlusion import open_sky, ray_tree
from palette import (BAR, BEAM, BODY, BUMPER, CHROME, DECK, GLASS, HOOD, INSIDE, LAMPS, LINING, NAMES, PALETTE, PARTS,
                     PLATE_F, PLATE_R, SCOOP, SHELF, SPLITTER, TAILS, UNDER_LID, WING, tag)
from thinning import thin
from race_car import RaceCar
from far_wheel import FarWheel
from wheel import Wheel

DEEP_SOLID = .2      # metres: a load bed or a spare wheel is washed from more than one side
# metal, roughness, alpha
MATERIALS = {
    'paint': (0, .32, 1),
    'glass': (0, .05, .78),
    'trim': (0, .55, 1),
    'chrome': (1, .18, 1),
    'lamp': (0, .12, 1),
    'inside': (0, .95, 1),
    'rubber': (0, .85, 1),
    'rim': (.6, .35, 1),
    'stripe': (0, .32, 1)       # paint, too: what is stuck on hides it, unlike the gaps of the same colour
}
MATERIAL_OF = {
    BODY: 'paint',
    HOOD: 'paint',
    BUMPER: 'paint',
    GLASS: 'glass',
    SHELF: 'trim',
    CHROME: 'chrome',
    LAMPS: 'lamp',
    TAILS: 'lamp',
    INSIDE: 'inside',
    PLATE_F: 'trim',
    PLATE_R: 'trim',
    BEAM: 'trim',
    BAR: 'chrome',
    LINING: 'paint',
    DECK: 'paint',
    WING: 'paint',
    SCOOP: 'paint',
    SPLITTER: 'trim'
}
ON_SKIN = (BODY, SHELF, CHROME, LAMPS, TAILS, PLATE_F, PLATE_R, BAR, SPLITTER)
UNSHADED = (GLASS, LAMPS, TAILS, CHROME, BAR)
NEVER_WASHED = (INSIDE, BEAM, LINING, DECK, GLASS)      # solid glass is the back of an open car's windscreen


# ---------------------------------------------------------------- from the cut skin to parts

def thin_skin(car):
    if car.far:
        thin(car.surface, car.tolerance())
        car.relief()
        return
    near_dent = np.any([np.linalg.norm(car.surface.points - place, axis=1) < .26 for place, _ in car.anchors], axis=0)
    for _ in range(7):
        car.surface.simplify(.004, 5.0, near_dent)


def close_belly(car):
    """Turns the lower edge of the skin inwards, so that no sun shines through under the car."""
    settings, skin = car.settings, car.surface
    arch = settings['wheel'] + settings['gap'] + .01
    middle = (settings['axle_f'] + settings['axle_r']) / 2

    def inwards(points, normals):
        z = middle + (points[:, 2] - middle) * .80
        z = np.where(points[:, 2] > settings['axle_f'], np.maximum(z, settings['axle_f'] + arch), z)
        z = np.where(points[:, 2] < settings['axle_r'], np.minimum(z, settings['axle_r'] - arch), z)
        return np.stack([points[:, 0] * .45, points[:, 1], z], 1)

    skin.skirt(skin.rim(lambda centres: centres[:, 1] < settings['sill'] + .01), inwards, tag(INSIDE, 'dark'),
               UNPAINTED)


def underside(lid, outline):
    """The lid's inner face: a frame and a cross of ribs in the car's colour around dark mats."""
    under = lid.lining(.019)
    middle, size = under.points.mean(0), np.ptp(under.points, axis=0)
    slant = unit(np.array([size[2], size[0] * .8]))

    def from_rib(points, side):
        return (points[:, [0, 2]] - (0, middle[2])) @ (slant[0] * side, -slant[1])
    under.tag[:] = tag(LINING, 'lid_frame')
    for depth, colour in ((0, 'lid_fold'), (.016, 'lid_mat')):
        under.cut(lambda points: outline(points) + .085 + depth)
        for side in (-1, 1):
            for edge in (-1, 1):
                under.cut(lambda points: from_rib(points, side) - edge * (.035 + depth))
        centres = under.centres()
        off_ribs = np.minimum(np.abs(from_rib(centres, -1)), np.abs(from_rib(centres, 1))) > .035 + depth
        under.tag[off_ribs & (outline(centres) < -.085 - depth)] = tag(LINING, colour)
    thin(under, .003)
    return under


def split_into_parts(car):
    """Each part's surface and the UVs at its triangles' corners."""
    atlas, skin = Atlas(car), car.surface
    thin_skin(car)
    close_belly(car)
    if not car.settings['wheels']:                                 # the sled is painted as one piece
        skin.tag[np.isin(skin.tag // 100, (HOOD, BUMPER))] %= 100
    parts = {part: skin.part(skin.tag // 100 == part) for part in np.unique(skin.tag // 100)}
    if not car.far and HOOD in parts:
        car.add(underside(parts[HOOD], car.bay.opening))
        for part in {HOOD, BUMPER} & set(parts):            # walls behind the edges give them thickness
            parts[part].skirt(parts[part].rim(), lambda points, normals: points - normals * .02, tag(part, 'gap'),
                              UNPAINTED)
    uvs = {part: atlas(surface.points[surface.triangles].reshape(-1, 3), np.repeat(surface.chart, 3)).reshape(-1, 3, 2)
           for part, surface in parts.items()}
    for extra in car.extra:
        part = extra.tag[0] // 100
        painted = (extra.tag % 100 == 0).any()
        all_round = painted or np.ptp(extra.points, axis=0).min() > DEEP_SOLID
        in_atlas = painted or not (part in NEVER_WASHED or car.far or not car.settings['wheels'])
        uv = atlas.extra(extra, all_round) if in_atlas else np.zeros((len(extra.triangles), 3, 2))
        uvs[part] = np.concatenate([uvs[part], uv]) if part in parts else uv
        parts[part] = join([parts[part], extra]) if part in parts else extra
    return parts, uvs


# ---------------------------------------------------------------- the file

class Shade:
    """Soft shade in corners and under what stands out. Paint that a fitting covers, as a number plate does, is lit as
    if it lay open: nobody sees it, and its shade would creep out over the large triangles around. The walls around the
    engine are only seen, and lit, with the lid open."""
    REACH, LIFT, COVER = 1.1, .012, .05

    def __init__(self, car, parts):
        opaque = join([surface for part, surface in parts.items() if part not in (GLASS, WING, SCOOP)])
        fittings = join([solid for solid in car.extra if solid.tag[0] // 100 in ON_SKIN])
        open_car = join([surface for part, surface in parts.items() if part not in (GLASS, HOOD, LINING, WING, SCOOP)])
        self.all, self.skin, self.fittings, self.open = (
            ray_tree(surface.points, surface.triangles) for surface in (opaque, car.surface, fittings, open_car))

    def light(self, points, normals, colours):
        covered = np.array([self.fittings.ray_cast(Vector(point + normal * self.LIFT), Vector(normal), self.COVER)[0]
                            is not None for point, normal in zip(points, normals)])
        covered &= colours != NAMES.index('cup')                # the hollow behind a door handle is to be seen
        well = colours == NAMES.index('well')
        sky = np.empty(len(points))
        for mask, tree in ((covered & ~well, self.skin), (~covered & ~well, self.all), (well, self.open)):
            sky[mask] = open_sky(points[mask], normals[mask], tree, self.REACH, self.LIFT)
        return .35 + .65 * np.clip(sky * 1.15, 0, 1)


def shape_key(name, surface, move, used):
    shift = move(surface.points)
    turn = smooth_normals(surface.points + shift, surface.triangles) - smooth_normals(surface.points, surface.triangles)
    normals = unit(surface.normals + turn) - surface.normals
    normals[np.linalg.norm(turn, axis=1) < 1e-4] = 0
    return Shape(name, shift[used], normals[used])


def primitive(surface, uvs, material, origin=(0, 0, 0), shade=None, moves=(), lamp_light=None):
    """One vertex for every position, colour and UV."""
    uvs = uvs.reshape(-1, 2)
    corners = np.column_stack([surface.triangles.ravel(),
                               np.repeat(surface.tag % 100, 3),
                               np.round(uvs * 65535)]).astype(int)
    vertices, first, triangles = np.unique(corners, axis=0, return_index=True, return_inverse=True)
    used, colour_names = vertices[:, 0], vertices[:, 1]
    colours = PALETTE[colour_names]
    if shade:
        light = shade.light(surface.points[used], surface.normals[used], colour_names)
        colours = colours * np.where(np.isin(colour_names, UNDER_LID), 1, light)[:, None]
    triangles = triangles.reshape(-1, 3)
    triangles = triangles[(triangles != np.roll(triangles, 1, axis=1)).all(1)]
    normals = np.where(
        np.linalg.norm(surface.normals[used], axis=1, keepdims=True) > .5, surface.normals[used], (0, 1, 0))
    own_light = lamp_light(surface.points[used], colour_names) if lamp_light else np.zeros(len(used))
    return Primitive(surface.points[used] - origin, normals, uvs[first],
                     np.column_stack([colours, 1 - own_light]), triangles, material,
                     tuple(shape_key(name, surface, move, used) for name, move in moves))


def add_parts(file, body, car, materials):
    parts, uvs = split_into_parts(car)
    shade = Shade(car, parts)
    moves = {BODY: [('dent_%d' % i, lambda points, i=i: car.dent(i, points)) for i in range(3)],
             BUMPER: [('crush', car.crush)], PLATE_F: [('crush', car.crush)]}
    on_lid = (LINING, WING) if car.settings['rear_engine'] else (LINING, SCOOP)
    nodes = {}
    for part in sorted(parts):
        origin = car.hinge if part == HOOD or part in on_lid else np.zeros(3)
        plastic = part in (BUMPER, WING) and tag(part, 'paint') not in parts[part].tag
        striped = parts[part].tag == tag(part, 'stripe')
        primitives = [primitive(parts[part].part(mask), uvs[part][mask], materials[material], origin,
                                None if part in UNSHADED else shade, moves.get(part, ()),
                                car.lamp_light if part in (BODY, HOOD, TAILS) else None)
                      for mask, material in ((~striped, 'trim' if plastic else MATERIAL_OF[part]), (striped, 'stripe'))
                      if mask.any()]
        parent, place = (nodes[HOOD], np.zeros(3)) if part in on_lid else (body, origin)
        nodes[part] = file.node(PARTS[part], parent, place, file.mesh(PARTS[part], primitives))


def add_marks(file, body, car):
    """Empty nodes: where the game puts things."""
    lights = file.node('light_root', body)
    for number, x in enumerate((-.68, .68), 1):
        file.node('beam_%d' % number, lights, (x * car.half_width, car.lip - .06, car.cage_point(7, 0)[2]))
    for number, place in enumerate(car.pipes, 1):
        file.node('weiyan_%d' % number, body, place)
    for number, (place, _) in enumerate(car.anchors):
        file.node('dent_%d' % number, body, place)
    if car.settings['engine']:
        file.node('engine_bay', body, car.bay.place, yaw=car.bay.yaw, scale=[car.bay.scale] * 3)


def add_wheels(file, wheels, car, materials):
    settings = car.settings

    def mesh(name, surface, material):
        inner_face = face_normals(surface.points, surface.triangles)[:, :1] <= 0
        corners = surface.points[surface.triangles][..., 1:]
        uvs = corners / settings['wheel'] * .245 + .25 + inner_face[:, None] * [.5, 0]
        return file.mesh(name, [primitive(surface, uvs, materials[material])])
    wheel = FarWheel(settings, car.wheel_sides) if car.far else Wheel(settings)
    tyre, rim = mesh('tyre', wheel.tyre(), 'rubber'), mesh('rim', wheel.rim(), 'rim')
    for number, (z, side) in enumerate(
        ((z, side) for z in (settings['axle_f'], settings['axle_r']) for side in (-1, 1)), 1):
        place = side * (car.half_width - settings['tyre'] / 2 + settings['track']), settings['wheel'], z
        hub = file.node('wheel_%d' % number, wheels, place, scale=(side, 1, 1))
        file.node('tyre_%d' % number, hub, mesh=tyre)
        file.node('rim_%d' % number, hub, mesh=rim)


def export(car, path):
    file = Writer()
    own_colour = linear(car.settings['colour'])
    materials = {name: file.material(name, own_colour if name in ('paint', 'stripe') else (1, 1, 1), *surface)
                 for name, surface in MATERIALS.items() if name != 'stripe' or car.settings['stripes']}
    root = file.node('car')
    body = file.node('CarBodyRoot', root)
    add_parts(file, body, car, materials)
    add_marks(file, body, car)
    wheels = file.node('CarWheelRoot', root)
    if car.settings['wheels']:
        add_wheels(file, wheels, car, materials)
    file.save(path)


def main():
    out, *types = sys.argv[sys.argv.index('--') + 1:]
    os.makedirs(out, exist_ok=True)
    for car_type in types or sorted(CARS):
        design = settings(car_type)
        for name, car in (('', Car(design, far=False)), ('_race', RaceCar(design)), ('_far', Car(design, far=True))):
            export(car, os.path.join(out, 'car_%s%s.glb' % (car_type, name)))


if __name__ == '__main__':
    main()
