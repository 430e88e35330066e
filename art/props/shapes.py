"""Rounded solids from which props are put together. Turned things lie along x, flat things face -z."""
import os
from dataclasses import dataclass, replace

import bpy
import numpy as np
from mathutils.geometry import tessellate_polygon

from geometry import face_normals, rotation, unit

FONTS = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..', 'res', 'fonts')
PICTOGRAMS = {'oil': 0xF3C7, 'car wash': 0xF10E, 'drop': 0xF58C, 'bubbles': 0xF5E3, 'flash': 0xF241,
              'star': 0xF4CE, 'plus': 0xF415, 'minus': 0xF374, 'open lock': 0xF33F, 'fuel': 0xF298, 'gear': 0xF493,
              'fan': 0xF210, 'crown': 0xF1A5}


@dataclass(frozen=True)
class Solid:
    points: np.ndarray
    triangles: np.ndarray
    paints: tuple                # of each triangle
    strength: np.ndarray = None  # of a glow, at each point
    normals: np.ndarray = None   # at each point, of a skin that was smoother than its triangles

    def moved(self, x=0.0, y=0.0, z=0.0):
        return replace(self, points=self.points + (x, y, z))

    def turned(self, pitch=0, yaw=0, roll=0):
        """Roll first, then pitch, then yaw, as in the game."""
        matrix = rotation((0, 1, 0), yaw) @ rotation((1, 0, 0), pitch) @ rotation((0, 0, 1), roll)
        normals = self.normals if self.normals is None else self.normals @ matrix.T
        return replace(self, points=self.points @ matrix.T, normals=normals)

    def scaled(self, x, y=None, z=None):
        factors = np.array((x, x, x) if y is None else (x, y, z))
        normals = self.normals if self.normals is None else unit(self.normals / factors)
        return replace(self, points=self.points * factors, normals=normals,
                       triangles=self.triangles[:, ::1 if factors.prod() > 0 else -1])

    def upright(self):
        """Stands a turned thing up: its x becomes y."""
        return self.turned(roll=90)

    def lying(self):
        """Lays a flat thing on its back: it faces up."""
        return self.turned(pitch=90)

    def on_both_sides(self):
        """With its mirror image in z."""
        return group(self, self.scaled(1, 1, -1))

    def on_both_faces(self):
        """With a copy turned round, so that print reads from behind too."""
        return group(self, self.turned(yaw=180))

    def around_x(self, count):
        return group(*(self.turned(pitch=360 * i / count) for i in range(count)))

    def repainted(self, paint, where):
        """`where` picks triangles by the x, y and z of their middles."""
        chosen = where(*self.points[self.triangles].mean(1).T)
        return replace(self, paints=tuple(paint if pick else old for pick, old in zip(chosen, self.paints)))

    def dimmed(self, share):
        return replace(self, strength=np.full(len(self.points), share))


def group(*solids):
    smooth = any(solid.normals is not None for solid in solids)
    starts = np.cumsum([0] + [len(solid.points) for solid in solids])
    return Solid(np.vstack([solid.points for solid in solids]),
                 np.vstack([solid.triangles + start for solid, start in zip(solids, starts)]),
                 sum((solid.paints for solid in solids), ()),
                 np.concatenate([np.ones(len(solid.points)) if solid.strength is None
                                 else solid.strength for solid in solids]),
                 np.vstack([solid.points * np.nan if solid.normals is None
                            else solid.normals for solid in solids]) if smooth else None)


# ---------------------------------------------------------------- lines

def round_corner(before, corner, after, radius, steps):
    """Points of a bow that replaces the corner; it takes at most half of each side."""
    start, end = (corner + unit(other - corner) * min(radius, np.linalg.norm(other - corner) * .49)
                  for other in (before, after))
    return [(1 - t) ** 2 * start + 2 * t * (1 - t) * corner + t * t * end for t in np.linspace(0, 1, steps + 1)]


def rounded(corners, radius, steps=4):
    corners = np.array(corners, float)
    return np.array([point for three in zip(np.roll(corners, 1, 0), corners, np.roll(corners, -1, 0))
                     for point in round_corner(*three, radius, steps)])


def rectangle(width, height):
    return np.array([(-1, -1), (1, -1), (1, 1), (-1, 1)]) * (width / 2, height / 2)


def spline(points, steps):
    """A smooth line through the points."""
    points = np.array(points, float)
    padded = np.vstack([2 * points[0] - points[1], points, 2 * points[-1] - points[-2]])
    t = np.linspace(0, 1, steps, endpoint=False)[:, None]
    spans = [b + .5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)))
             for a, b, c, d in zip(padded, padded[1:], padded[2:], padded[3:])]
    return np.vstack(spans + [points[-1:]])


def arc(radius, first, last, count):
    """Points (x, y, 0) between two angles."""
    angles = np.radians(np.linspace(first, last, count))
    return np.stack([np.cos(angles), np.sin(angles), angles * 0], 1) * radius


# ---------------------------------------------------------------- solids

def skin(rings, paints):
    """A closed solid over rings of equally many points, with one paint for each gap between them."""
    rings = np.array(rings, float)
    count = rings.shape[1]
    faces = [(corners, paint) for row, paint in enumerate(paints) for i in range(count)
             for a, b in [(row * count + i, row * count + (i + 1) % count)]
             for corners in ((a, b, b + count), (a, b + count, a + count))]
    for row, sense in ((0, -1), (len(rings) - 1, 1)):
        facing = sense * np.cross(rings[row], np.roll(rings[row], -1, 0)).sum(0)
        for corners in tessellate_polygon([rings[row].tolist()]):
            forwards = face_normals(rings[row], np.array([corners]))[0] @ facing > 0
            faces.append((np.array(corners[::1 if forwards else -1]) + row * count, paints[min(row, len(paints) - 1)]))
    points, triangles = rings.reshape(-1, 3), np.array([corners for corners, _ in faces])
    normals = face_normals(points, triangles)
    has_area = np.linalg.norm(normals, axis=1) > 1e-12
    inside_out = (normals * points[triangles[:, 0]]).sum() < 0
    return Solid(points, triangles[has_area][:, ::-1 if inside_out else 1],
                 tuple(paint for (_, paint), keep in zip(faces, has_area) if keep))


def lathe(profile, paint, sides=20, bevel=.002, flutes=0.0):
    """Turns points (x, radius) round the x axis. A third entry changes the paint from there on. `flutes` sinks every
    other pair of sides by that share, as on a grip."""
    corners = np.array([(profile[0][0], 0), *(point[:2] for point in profile), (profile[-1][0], 0)], float)
    line, paints = [], []
    for index, point in enumerate(profile, 1):
        before, corner, after = corners[index - 1:index + 2]
        sharp = bevel and unit(corner - before) @ unit(after - corner) < .8 and corner[1] > 0
        bow = round_corner(before, corner, after, bevel, 2) if sharp else [corner]
        line += bow
        paints += [paint] * (len(bow) - 1)
        paint = point[2] if len(point) > 2 else paint
        paints.append(paint)
    circle = arc(1, 0, 360, sides + 1)[:-1, [2, 0, 1]] * (1 - flutes * (np.arange(sides) // 2 % 2))[:, None]
    return skin([circle * radius + (x, 0, 0) for x, radius in line], paints[:-1])


def rod(start, end, radius, paint, **more):
    return lathe([(start, radius), (end, radius)], paint, **more)


def slab(corners, thickness, paint, radius=.01, bevel=.004, steps=4):
    """An outline (x, y) with round corners, as thick in z, its edges rounded by `bevel`."""
    outline = rounded(corners, max(radius, bevel * 1.7), steps)
    along = unit(unit(np.roll(outline, -1, 0) - outline) + unit(outline - np.roll(outline, 1, 0)))
    inwards = along[:, ::-1] * (-1, 1) * np.sign(np.cross(outline, np.roll(outline, -1, 0)).sum())
    quarter = np.linspace(0, np.pi / 2, 4 if bevel > thickness / 6 and steps > 2 else 3)
    half = [(bevel * (1 - np.sin(angle)), thickness / 2 - bevel * (1 - np.cos(angle))) for angle in quarter]
    levels = [(inset, -z) for inset, z in half] + half[::-1]
    return skin([np.insert(outline + inwards * inset, 2, z, axis=1) for inset, z in levels],
                [paint] * (len(levels) - 1))


def block(width, height, depth, paint, bevel=.002):
    return slab(rectangle(width, height), depth, paint, bevel, bevel, 2)


def tube(path, radius, paint, sides=10, steps=5):
    """Follows a spline through points (x, y) or (x, y, z). `radius` is one number or one for each point."""
    path = np.array([(*point, 0)[:3] for point in path], float)
    line = spline(np.column_stack([path, np.broadcast_to(radius, len(path))]), steps)
    across, rings = np.array((.01, .02, 1)), []
    for point, direction in zip(line, unit(np.gradient(line[:, :3], axis=0))):
        across = unit(across - direction * (across @ direction))
        rings.append(point[:3] + arc(point[3], 0, 360, sides + 1)[:-1, :2] @ [across, np.cross(direction, across)])
    return skin(rings, [paint] * (len(rings) - 1))


def hoop(radius, thickness, paint, sides=32):
    """A ring round the x axis."""
    circle = arc(1, 0, 360, sides + 1)[:-1, [2, 0, 1]]
    rings = [circle * (radius + r) + (x, 0, 0) for x, r, _ in arc(thickness, 0, 360, 9)]
    closed = skin(rings, [paint] * 8)
    return Solid(closed.points, closed.triangles[:sides * 16], closed.paints[:sides * 16])


def screw(radius, paint):
    """A round head that faces -z."""
    return lathe([(0, radius), (radius * .35, radius * .8), (radius * .45, radius * .4)], paint, 8, 0).turned(yaw=90)


# ---------------------------------------------------------------- flat things

def facing_front(points, triangles, paint):
    triangles = np.where(face_normals(points, triangles)[:, 2:] < 0, triangles, triangles[:, ::-1])
    return Solid(points, triangles, (paint,) * len(triangles))


def sheet(outline, paint):
    points = np.insert(np.array(outline, float), 2, 0, axis=1)
    return facing_front(points, np.array(tessellate_polygon([points.tolist()])), paint)


def frame(outer, inner, paint, strengths=(1, 1)):
    """The band between two outlines of equally many points; a glow may be stronger on one."""
    count = len(outer)
    points = np.insert(np.vstack([outer, inner]), 2, 0, axis=1)
    triangles = [corners for i in range(count) for j in [(i + 1) % count]
                 for corners in ((i, j, j + count), (i, j + count, i + count))]
    return replace(facing_front(points, np.array(triangles), paint),
                   strength=np.repeat(np.array(strengths, float), count))


def lettering(text, size, paint, font='NotoSans-CondensedBlackItalic.ttf'):
    """Around its middle; `size` is the longer side."""
    curve = bpy.data.curves.new('lettering', 'FONT')
    curve.body, curve.resolution_u = text, 3
    curve.font = bpy.data.fonts.load(os.path.join(FONTS, font), check_existing=True)
    thing = bpy.data.objects.new('lettering', curve)
    mesh = thing.to_mesh()
    mesh.calc_loop_triangles()
    points = np.array([vertex.co for vertex in mesh.vertices])
    triangles = np.array([triangle.vertices for triangle in mesh.loop_triangles])
    bpy.data.objects.remove(thing)
    return facing_front((points - (points.min(0) + points.max(0)) / 2) * size / np.ptp(points, axis=0).max(),
                        triangles, paint)


def pictogram(name, size, paint):
    return lettering(chr(PICTOGRAMS[name]), size, paint, 'materialdesignicons-webfont.ttf')
