"""Fits the engine bay, one model for all cars, under a car's lid, and builds the sheet metal around it."""
import functools
import os

import numpy as np
from mathutils import Vector

from carmesh import join
from geometry import face_normals, rotation, unit
from glb import Model
from occlusion import ray_tree
from palette import DECK, tag
from solids import box, lathe, solid

PARTS_FOLDER = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..', 'res', 'models', 'parts')
FILES = 'engine_bay.glb', 'engine_70101.glb', 'engine_70012.glb'      # the bay, and the two kinds of intake

# The bay in its own frame, whose x points at the mechanic.
BACK, FRONT, HALF_WIDTH, FLOOR, RIM = -.625, .55, .645, -.16, .20
# Washer cap, coolant cap, oil filter, battery and air box reach this far: all of it must lie inside the opening.
IN_REACH = np.array([(.32, .57), (-.30, .57), (-.50, .26), (.41, .56), (.47, 0)])

HEADROOM = .035      # between the bay and the outside of the closed lid
DECK_DEPTH = .034    # of the sheet metal around the bay, below the skin
DEPTH_COST = 1.5     # scale that is given up to bring the bay one metre higher
GRID = .02           # of the height map


@functools.cache
def bay_tops():
    """The highest point of the bay in each cell of a coarse grid."""
    models = [Model(os.path.join(PARTS_FOLDER, name)) for name in FILES]
    points = np.vstack([part.points + matrix[:3, 3]
                        for model in models for node, matrix in model.placed() for part in model.primitives(node)])
    points = points[np.argsort(-points[:, 1])]
    _, highest = np.unique(np.round(points[:, [0, 2]] / .05), axis=0, return_index=True)
    well_corners = [(x, RIM - .06, HALF_WIDTH + .03) for x in (BACK - .03, FRONT + .03)]
    return np.vstack([points[highest], well_corners])


class Bay:
    """The bay as large and as high as it fits: `place`, `yaw` and `scale` in the car's frame."""

    def __init__(self, settings, skin, opening):
        """`opening` is the lid's outline: negative inside, seen from above."""
        self.settings, self.opening = settings, opening
        self.outwards = -1 if settings['rear_engine'] else 1
        self.yaw = -90 * self.outwards
        self.tree = ray_tree(skin.points, skin.triangles)
        self.zs = np.arange(0, 3, GRID) * self.outwards
        self.heights = np.array([[self.skin_height(x, z) for z in self.zs] for x in np.arange(0, 1.2, GRID)])
        self.scale, self.place = self.best_fit()
        self.half_width = HALF_WIDTH * self.scale

    def skin_height(self, x, z):
        hit = self.tree.ray_cast(Vector((max(abs(x), 1e-3), 5, z)), Vector((0, -1, 0)))[0]
        return hit.y if hit else -1.0

    def best_fit(self):
        between_tyres = self.settings['width'] / 2 - self.settings['tyre'] - .03
        fits = []
        for scale in np.arange(min(1, between_tyres / HALF_WIDTH), .5, -.02):
            places = [place for z in self.zs[30:-40] if (place := self.try_place(scale, z)) is not None]
            if places:
                fits.append((scale, places[len(places) * 2 // 5]))
        if not fits:
            raise ValueError('car %s: the opening is too small for the engine bay' % self.settings['id'])
        return max(fits, key=lambda fit: fit[0] - DEPTH_COST * self.sunk(*fit))

    def sunk(self, scale, place):
        """How far the bay's front lies below the skin: the deeper, the more of it the car's nose hides."""
        return self.skin_height(0, place[2] + self.outwards * FRONT * scale) - place[1] - RIM * scale

    def try_place(self, scale, z):
        """The highest place for the bay at this z, or none if it does not fit there."""
        along, across = IN_REACH.T * scale
        if (self.opening(np.stack([across, along * 0, z + along * self.outwards], 1)) > 0).any():
            return None
        tops = bay_tops() * scale
        column = np.ceil(np.abs(tops[:, 2]) / GRID).astype(int)
        row = np.ceil((abs(z) + tops[:, 0]) / GRID).astype(int)
        y = (self.heights[column, row] - tops[:, 1]).min() - HEADROOM
        return np.array([0, y, z]) if y + FLOOR * scale > self.settings['sill'] - .03 else None

    # ------------------------------------------------------------ sheet metal
    def surround(self):
        """A deck that closes the opening around the bay, and the well in which the bay hangs."""
        well = self.well_edge()
        away = unit(well - self.place[[0, 2]])
        gap = np.array([self.distance_to_edge(point, direction) for point, direction in zip(well, away)])[:, None]

        def below_skin(distance, depth):
            ring = well + away * distance
            return np.array([(x, self.skin_height(x, z) - depth, z) for x, z in ring])
        bottom = FLOOR if self.settings['engine'] else 0        # without an engine the well is a boot
        floor = np.insert(well, 1, self.place[1] + bottom * self.scale - .005, axis=1)
        top = below_skin(0, DECK_DEPTH + .012)
        ledge = np.column_stack([top[:, 0], np.minimum(top[:, 1] - .005, self.place[1] + RIM * self.scale), top[:, 2]])
        lip = np.minimum(gap * .3, .03)
        rings = [(below_skin(gap + .02, .010), 'dark'), (below_skin(gap + .005, DECK_DEPTH), 'seal'),
                 (below_skin(gap - lip, DECK_DEPTH), 'deck'), (below_skin(gap * .5, DECK_DEPTH), 'deck'),
                 (below_skin(lip, DECK_DEPTH), 'deck_edge'), (top, 'well'), (ledge, 'well'),
                 (floor, 'well'), (np.tile(floor.mean(0), (len(floor), 1)), None)]
        bands = [band(outer, inner, colour) for (outer, colour), (inner, _) in zip(rings, rings[1:])]
        return join(bands + self.bolts(well + away * gap * .5, gap.ravel()) + self.vents() + self.firewall())

    def well_edge(self, steps=8):
        """Points (x, z) round the bay, in the sense that makes the deck face up."""
        near, far = sorted(self.place[2] + self.outwards * self.scale * x for x in (BACK, FRONT))
        corners = np.array([(-self.half_width, near), (-self.half_width, far), (self.half_width, far),
                            (self.half_width, near)])
        return np.vstack([np.linspace(a, b, steps, endpoint=False) for a, b in zip(corners, np.roll(corners, -1, 0))])

    def distance_to_edge(self, point, direction):
        steps = np.arange(.004, 1, .004)
        path = np.insert(point + np.outer(steps, direction), 1, 0, axis=1)
        return steps[np.argmax(self.opening(path) > 0)]

    def on_deck(self, x, z):
        """Point and turn of a thing that lies on the deck."""
        slope = (self.skin_height(x, z - .03) - self.skin_height(x, z + .03)) / .06
        return np.array([x, self.skin_height(x, z) - DECK_DEPTH, z]), rotation((1, 0, 0), np.degrees(np.arctan(slope)))

    def bolts(self, spots, room):
        found = []
        for x, z in spots[::2][room[::2] > .07]:
            point, turn = self.on_deck(x, z)
            turn = turn @ rotation((0, 0, 1), 90)
            head = lathe([(-.008, .014), (.005, .012), (.006, 0)], 6, tag(DECK, 'bolt'))
            head.points, head.normals = head.points @ turn.T + point, head.normals @ turn.T
            found.append(head)
        return found

    def firewall(self):
        """Quilted mats under a row of air slots, where a sloping lid leaves a high wall behind the bay."""
        z = self.place[2] + self.outwards * self.scale * BACK
        foot = self.place[1] + RIM * self.scale
        top = self.skin_height(self.half_width * .8, z) - DECK_DEPTH - .02
        if top - foot < .05:
            return []
        slots = .045 if top - foot > .12 else 0
        step = self.half_width * 2 / 5
        mats = [box((step * index, (foot + top - slots) / 2, z), (step * .92, top - slots - foot - .012, .036),
                    .014, tag(DECK, 'lid_mat'))
                for index in range(-2, 3)]
        return mats + [box((step * index / 3, top - .018, z), (step * .24, .016, .008), 0, tag(DECK, 'seal'))
                       for index in range(-6, 7) if slots]

    def vents(self):
        """Rows of slots where a long lid leaves much deck before or behind the bay."""
        found = []
        for end, direction in ((BACK, -self.outwards), (FRONT, self.outwards)):
            start = self.place[2] + self.outwards * self.scale * end
            room = self.distance_to_edge(np.array([.3, start]), np.array([0, direction]))
            if room < .16:
                continue
            for x in np.outer((-1, 1), (.06, .11, .16, .21, .26)).ravel():
                point, turn = self.on_deck(x, start + direction * room / 2)
                found.append(box(point, (.022, .012, min(room - .10, .16)), 0, tag(DECK, 'dark'), turn))
        return found


def band(outer, inner, colour):
    count = len(outer)
    points = np.vstack([outer, inner])
    triangles = np.array([corners for i in range(count) for j in [(i + 1) % count]
                          for corners in ((i, j, j + count), (i, j + count, i + count))])
    triangles = triangles[np.linalg.norm(face_normals(points, triangles), axis=1) > 1e-7]
    return solid(points, triangles, tag(DECK, colour), 35)
