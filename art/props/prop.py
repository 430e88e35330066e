"""A prop as a tree of named parts, and how it becomes a model file."""
import os
import subprocess
from typing import Callable, NamedTuple

import numpy as np

from geometry import face_normals, unit
from glb import Primitive, Shape, Writer, linear
from occlusion import open_sky, ray_tree
from paints import PRINTED
from shapes import Solid, group

SMOOTH_UP_TO = np.cos(np.radians(50))
DARKEST = .35        # share of its colour that a wholly covered point keeps


class Part(NamedTuple):
    """A node. Its solid and its pivot are both given in the frame of the whole prop."""
    name: str
    solid: Solid = None
    pivot: tuple = (0, 0, 0)
    children: tuple = ()
    shape_key: tuple[str, Callable] = None      # name, and what it adds to the points


class Print(NamedTuple):
    """A picture on all that has the finish PRINTED. It is stored beside the model, under the same name."""
    drawing: str                                # SVG
    places: Callable                            # from points, normals and colours to where they lie in it, from 0 to 1


class Prop(NamedTuple):
    parts: list
    seen_from: tuple                            # direction of the camera on contact sheets
    print: Print = None


def with_descendants(parts):
    for part in parts:
        yield part
        yield from with_descendants(part.children)


def corner_normals(solid):
    """For each corner of each triangle the mean of the faces around it that do not meet it at an edge."""
    faces = face_normals(solid.points, solid.triangles)
    corners = solid.triangles.ravel()
    normals = np.full((len(corners), 3), np.nan) if solid.normals is None else solid.normals[corners]
    for point in np.unique(corners[np.isnan(normals[:, 0])]):
        here = np.flatnonzero(corners == point)
        around = faces[here // 3]
        normals[here] = (unit(around) @ unit(around).T > SMOOTH_UP_TO) @ around
    return unit(normals)


def sheen(normals):
    """The bright and dark bands of polished metal, painted in: the game's reflections alone are too weak for small
    things."""
    height = normals @ unit(np.array((-.25, 1, -.3)))
    return np.interp(height, (-1, -.6, -.15, .1, .45, .75, 1), (.5, .75, .30, .6, 1.35, 1.35, .9))[:, None]


class Exporter:
    def __init__(self, prop):
        self.prop, self.file, self.materials = prop, Writer(), {}
        whole = group(*(part.solid for part in with_descendants(prop.parts) if part.solid
                        and part.name not in ('Hose', 'Cable')))
        casts_shade = [not paint.finish.unlit and paint.finish.alpha == 1 for paint in whole.paints]
        self.shade = ray_tree(whole.points, whole.triangles[casts_shade])
        self.size = np.linalg.norm(np.ptp(whole.points, axis=0))

    def save(self, name, path):
        self.file.doc['asset']['extras'] = {'seenFrom': self.prop.seen_from}
        if self.prop.print:
            self.picture = f'{name}.png'
            self.draw(os.path.join(os.path.dirname(path), self.picture))
        self.add(Part(name, children=self.prop.parts), None, np.zeros(3))
        self.file.save(path)

    def draw(self, path):
        full = subprocess.run('rsvg-convert', input=self.prop.print.drawing.encode(), capture_output=True, check=True)
        subprocess.run(['pngquant', '--strip', '--speed', '1', '--force', '--output', path, '-'], input=full.stdout,
                       check=True)

    def add(self, part, parent, parent_pivot):
        mesh = self.file.mesh(part.name, list(self.primitives(part))) if part.solid else None
        node = self.file.node(part.name, parent, np.subtract(part.pivot, parent_pivot), mesh)
        for child in part.children:
            self.add(child, node, part.pivot)

    def primitives(self, part):
        """One for each finish; the colours are in the vertices."""
        solid = group(part.solid)
        corners = np.column_stack([solid.triangles.ravel(), corner_normals(solid).round(3),
                                   np.repeat([linear(paint.colour) for paint in solid.paints], 3, axis=0)])
        for finish in sorted({paint.finish for paint in solid.paints}):
            own = np.repeat([paint.finish == finish for paint in solid.paints], 3)
            vertices, triangles = np.unique(corners[own], axis=0, return_inverse=True)
            used, normals, colours = vertices[:, 0].astype(int), vertices[:, 1:4], vertices[:, 4:]
            points = solid.points[used]
            printed = finish is PRINTED
            uvs = self.prop.print.places(points, normals, colours) if printed else np.zeros((len(used), 2))
            colours = colours * (solid.strength[used] ** 2.2 if finish.unlit else self.light(points, normals))[:, None]
            if finish.metal:
                colours = colours * sheen(normals)
            shapes = (Shape(part.shape_key[0], part.shape_key[1](points), normals * 0),) if part.shape_key else ()
            yield Primitive(points - part.pivot, normals, uvs, np.insert(colours, 3, 1, axis=1),
                            triangles.reshape(-1, 3), self.material(finish), shapes)

    def light(self, points, normals):
        """Points buried in another solid stay bright: they would darken the whole visible face that ends in them."""
        share = open_sky(points, normals, self.shade, self.size * .10, self.size * .004, 32)
        return np.where(share < .12, .8, DARKEST + (1 - DARKEST) * np.clip(share * 1.1, 0, 1))

    def material(self, finish):
        if finish not in self.materials:
            self.materials[finish] = self.file.material(finish.name, (1, 1, 1), *finish[1:],
                                                             picture=self.picture if finish is PRINTED else None)
        return self.materials[finish]
