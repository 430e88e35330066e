"""Builds what can be fitted to a car, and the engine bay.

    blender -b --python build_parts.py -- OUT_FOLDER [rims | engines | bay | CAR_TYPE ...]
"""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE] + [os.path.join(HERE, '..', folder) for folder in ('common', 'props', 'cars')]

import numpy as np

import body_kit
import engine_bay
import engines
import rims
from cars_table import CARS, settings
from decal_zones import zones
from geometry import face_normals, rotation, smoothstep, unit
from glb import Primitive, Writer
from hull import Hull
from occlusion import ray_tree
from paints import Finish
from prop import Exporter, Part, with_descendants
from shapes import Solid, group


class Catalogue(Exporter):
    """A file of several things that are never seen together: each lies only in its own shade and that of its host."""

    def __init__(self, name):
        self.file, self.materials = Writer(), {}
        self.root = self.file.node(name)

    def offer(self, part, shade_reach, *hosts):
        solids = [one.solid for one in with_descendants([part]) if one.solid]
        whole = group(*solids, *hosts)
        self.shade, self.size = ray_tree(whole.points, whole.triangles), shade_reach * 10
        self.add(part, self.root, np.zeros(3))


class BodyKit(Catalogue):
    """The child "lid" of a bonnet lies in a picture of its own, which holds the car's decals as seen from above."""
    LID, PICTURE_SIDE = 'lid', 1.6       # metres, as in src/car/car_handler_colour.cpp

    def primitives(self, part):
        for one in super().primitives(part):
            if part.name == self.LID:
                flat, whole = one.points[:, [0, 2]], part.solid.points[:, [0, 2]]
                one = one._replace(uvs=(flat - (whole.min(0) + whole.max(0)) / 2) / self.PICTURE_SIDE + .5)
            yield one


class UnderBonnet(Catalogue):
    """Each node gets a child "Grime": what of it faces up, once more and a hair higher,
    for the game's picture of dirt."""
    GRIME, GRIME_LIFT, PICTURE_SIDE = Finish('grime', 0, 1, .99, unlit=True), .0011, 1.4
    DUSTY = ('SheetMetal', 'Fittings', 'AirChipCover', 'Engine')

    def add(self, part, parent, parent_pivot):
        primitives = list(self.primitives(part)) if part.solid else None
        mesh = self.file.mesh(part.name, primitives) if primitives else None
        node = self.file.node(part.name, parent, np.subtract(part.pivot, parent_pivot), mesh)
        if part.name in self.DUSTY:
            self.file.node('Grime', node, mesh=self.file.mesh('Grime', [self.grime(part.name, primitives, part.pivot)]))

    def light(self, points, normals):
        """Little light gets down between the parts."""
        depth = np.interp(points[:, 1], (-.14, -.02, .07, .13), (.45, .72, .94, 1))
        return super().light(points, normals) ** .9 * depth

    def grime(self, name, primitives, pivot):
        starts = np.cumsum([0] + [len(one.points) for one in primitives])
        points, normals = np.vstack([one.points for one in primitives]), np.vstack([one.normals for one in primitives])
        triangles = np.vstack([one.triangles + start for one, start in zip(primitives, starts)])
        light = self.light(points + pivot, normals)
        # It fades out where the metal turns steep, which would draw the picture out, and in the dark. On the walls
        # around the engine it runs down a little.
        places, cover = (points + pivot)[:, [0, 2]], smoothstep((normals[:, 1] - .525) / .2)
        if name == 'SheetMetal':
            height = (points + pivot)[:, 1]
            places -= normals[:, [0, 2]] * (height - engine_bay.RIM)[:, None]
            cover = np.maximum(cover, smoothstep((height + .02) / .16))
        cover *= smoothstep((light - .3) / .15)
        lies_open = cover[triangles].max(1) > .02
        used, triangles = np.unique(triangles[lies_open], return_inverse=True)
        points, normals = points[used] + normals[used] * self.GRIME_LIFT, normals[used]
        colours = np.column_stack([light[used] ** 2] * 3 + [cover[used]])
        return Primitive(points, normals, places[used] / self.PICTURE_SIDE + .5, colours, triangles.reshape(-1, 3),
                         self.material(self.GRIME))


def in_bay_frame(part):
    """In the game +x of the bay points at the mechanic."""
    return part._replace(solid=part.solid and part.solid.turned(yaw=-90), pivot=rotation((0, 1, 0), -90) @ part.pivot)


def without_undersides(part):
    """Of what is never turned over."""
    if part.name not in ('SheetMetal', 'Fittings', 'Engine'):
        return part
    seen = unit(face_normals(part.solid.points, part.solid.triangles))[:, 1] > -.7
    paints = tuple(paint for paint, keep in zip(part.solid.paints, seen) if keep)
    return part._replace(solid=Solid(part.solid.points, part.solid.triangles[seen], paints))


def engine_part(design):
    return in_bay_frame(Part('Engine', engines.engine(design)))


BAY_SHADE_REACH = .22


def build_bay(out):
    """Lids and filters shade nothing: they come and go."""
    file, parts = UnderBonnet('engine_bay'), [in_bay_frame(part) for part in engine_bay.parts()]
    fixed = [parts[0].solid, parts[1].solid, engine_part(engines.DESIGNS['70101']).solid]
    for part in parts:
        file.offer(without_undersides(part), BAY_SHADE_REACH, *(solid for solid in fixed if solid is not part.solid))
    file.file.save(os.path.join(out, 'engine_bay.glb'))


def build_engines(out):
    bay = [in_bay_frame(part).solid for part in engine_bay.parts()[:2]]
    for name, design in engines.DESIGNS.items():
        file = UnderBonnet('engine_' + name)
        file.offer(without_undersides(engine_part(design)), BAY_SHADE_REACH * .5, *bay)
        file.file.save(os.path.join(out, 'engine_%s.glb' % name))


def build_car(car_type, out):
    hull, catalogue = Hull(settings(car_type)), BodyKit('parts')
    skin = Solid(hull.points, hull.triangles, ())
    for part, design in body_kit.BONNETS.items():
        spared, layers = design(hull)
        catalogue.offer(Part(part, spared, children=tuple(Part(*layer) for layer in layers.items())), .08, skin)
    for part, design in body_kit.OTHERS.items():
        catalogue.offer(Part(part, design(hull)), .08, skin)
    for name, (middle, half_size) in zones(hull).items():
        catalogue.file.node('decal_' + name, catalogue.root, middle, scale=half_size)
    catalogue.file.save(os.path.join(out, 'car_%s.glb' % car_type))


def build_rims(out):
    catalogue = Catalogue('rims')
    for rim in rims.all_rims():
        catalogue.offer(rim, .25)
    catalogue.file.save(os.path.join(out, 'rims.glb'))


def main():
    out, *names = sys.argv[sys.argv.index('--') + 1:]
    os.makedirs(out, exist_ok=True)
    shared = {'rims': build_rims, 'bay': build_bay, 'engines': build_engines}
    known = [*shared, *(car for car in CARS if settings(car)['wheels'])]
    for name in names:
        if name not in known:
            sys.exit("No parts are called '%s', only: %s" % (name, ' '.join(known)))
    for name in names or known:
        shared[name](out) if name in shared else build_car(name, out)


if __name__ == '__main__':
    main()
