"""A car's bare skin, as the maker of parts sees it: where things can stand, and how they are laid onto it."""
from dataclasses import replace

import numpy as np
from mathutils import Vector

from geometry import face_normals, unit
from occlusion import ray_tree
from shapes import Solid
from skin import Skin

DOWN = (0, -1, 0)


class Hull:
    def __init__(self, settings):
        self.settings = settings
        skin = Skin(settings)
        self.points, self.triangles, self.cage_point = skin.points, skin.triangles, skin.at
        self.tree = ray_tree(self.points, self.triangles)
        self.half_width = settings['width'] / 2

    def touch(self, start, towards):
        hit = self.tree.ray_cast(Vector(start), Vector(towards))[0]
        if hit is None:
            raise ValueError('car %s: no skin from %s towards %s' % (self.settings['id'], start, towards))
        return np.array(hit)

    def height(self, x, z):
        return self.touch((max(abs(x), 1e-3), 5, z), DOWN)[1]

    def station(self, number):
        """Where the middle line crosses that station, along the car."""
        return self.cage_point(7, number)[2]

    def draped(self, solid):
        """A thing that was made on level ground, laid onto the skin point by point."""
        return replace(solid, points=solid.points + [(0, self.height(x, z), 0) for x, _, z in solid.points])

    def bonnet(self):
        """Rear end, front end and half the width of the room on the front lid."""
        settings = self.settings
        half = min(self.cage_point(5, 1)[0] - settings['lid_taper'] * .5, self.cage_point(5, 2)[0]) - .07
        return self.station(3) + .09, self.station(0) - .13, half

    def wing_is_on_roof(self):
        """Behind the roof of a hatchback there is only glass, and behind that of the pick-up its open bed."""
        return self.settings['glass_end'] == 9 or bool(self.settings['bed'])

    def wing_seat(self):
        """Place along the car and half the width of the sheet metal that carries a wing."""
        if self.wing_is_on_roof():
            return self.station(7) + .10, self.cage_point(5, 7)[0]
        steep_tail = self.height(0, self.station(9)) - self.height(0, self.station(10) + .02) > .14
        z = (self.station(8) + self.station(9)) / 2 - .04 if steep_tail else self.station(10) + .19
        return z, self.cage_point(5, 9)[0]

    def nose(self, y, shares):
        """Points of the nose's outline at a height, and their level normals. Shares run from -1 at the left wheel
        arch over 0 to 1 at the right one."""
        settings = self.settings
        arch = settings['axle_f'] + settings['wheel'] + settings['gap'] + .03
        centre = np.array([0, y, arch - .35])
        last = np.arctan2(self.touch((3, y, arch), (-1, 0, 0))[0], .35)

        def at(share):
            return self.touch(centre, (np.sin(share * last), 0, np.cos(share * last) + 1e-4))
        along = unit(np.array([at(share + .03) - at(share - .03) for share in shares]))
        return np.array([at(share) for share in shares]), np.cross(along, (0, 1, 0))

    def beside_mouth(self, y, share):
        """That share, or the next one outwards where something can be screwed to the nose at that height."""
        room = .03                                              # around the foot

        def is_open(x):
            for x0, x1, y0, y1, *_ in self.settings['grille']:
                up = (y - self.settings['top'][0][1] - y0) / (y1 - y0)
                if abs(up - .5) < .5 + room / (y1 - y0) and x < (x0 + (x1 - x0) * up) * self.half_width + room:
                    return True
        while is_open(self.nose(y, [share])[0][0][0]):
            share += .02
        return share


def loft(rows, paints, facing):
    """An open sheet over rows of equally many points, with one paint for each strip between two columns. Its front is
    the side that mostly looks the way of `facing`."""
    rows = np.array(rows, float)
    count = rows.shape[1]
    faces = [(corners, paint) for row in range(len(rows) - 1) for column, paint in enumerate(paints)
             for a in [row * count + column] for corners in ((a, a + 1, a + count + 1), (a, a + count + 1, a + count))]
    points, triangles = rows.reshape(-1, 3), np.array([corners for corners, _ in faces])
    normals = face_normals(points, triangles)
    has_area = np.linalg.norm(normals, axis=1) > 1e-10
    sense = 1 if normals.sum(0) @ facing > 0 else -1
    return Solid(points, triangles[has_area][:, ::sense],
                 tuple(paint for (_, paint), keep in zip(faces, has_area) if keep))
