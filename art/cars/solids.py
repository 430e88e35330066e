"""Simple solids: box, blade, lathe, and forms over rings."""
import bmesh
import numpy as np

from carmesh import Surface
from geometry import face_normals, unit


def solid(points, triangles, tag=0, sharp=40):
    """Surface from loose triangles; edges sharper than the angle get hard normals."""
    points, triangles = np.asarray(points, float), np.asarray(triangles, int)
    facings = unit(face_normals(points, triangles))
    near = [[] for _ in points]
    for i, triangle in enumerate(triangles):
        for corner in triangle:
            near[corner].append(i)
    area = np.linalg.norm(face_normals(points, triangles), axis=1)
    cos = np.cos(np.radians(sharp))
    known, own_points, own_normals, own_triangles = {}, [], [], []
    for i, triangle in enumerate(triangles):
        corners = []
        for corner in triangle:
            smooth_with = [j for j in near[corner] if facings[j] @ facings[i] > cos]
            n = unit((facings[smooth_with] * area[smooth_with][:, None]).sum(0))
            vertex = (corner, *np.round(n, 3))
            if vertex not in known:
                known[vertex] = len(own_points)
                own_points.append(points[corner])
                own_normals.append(n)
            corners.append(known[vertex])
        own_triangles.append(corners)
    n = len(own_triangles)
    return Surface(np.array(own_points), np.array(own_normals), np.array(own_triangles), np.zeros(n, int),
                   np.full(n, tag))


def box(centre, size, bevel=0.0, tag=0, rot=None):
    """Block with bevelled edges."""
    mesh = bmesh.new()
    bmesh.ops.create_cube(mesh, size=1.0)
    for vertex in mesh.verts:
        vertex.co = [a * b for a, b in zip(vertex.co, size)]
    if bevel:
        bmesh.ops.bevel(mesh, geom=mesh.edges[:], offset=bevel, segments=1, affect='EDGES', profile=0.5)
    bmesh.ops.triangulate(mesh, faces=mesh.faces[:])
    points = np.array([vertex.co[:] for vertex in mesh.verts])
    triangles = np.array([[vertex.index for vertex in face.verts] for face in mesh.faces])
    mesh.free()
    if rot is not None:
        points = points @ np.asarray(rot).T
    return solid(points + np.asarray(centre, float), outward(points, triangles), tag, 50 if bevel else 30)


def without_underside(made):
    """For what lies so low that nobody sees it from below: both sides would share their place in the atlas."""
    return made.part(made.facings()[:, 1] > -.9)


def with_seam(made):
    """With points along the middle of the car, from where water runs to both sides."""
    made.cut(lambda points: points[:, 0])
    return made


def outward(points, triangles):
    """Turns the triangles of a solid round its middle so that they face outwards."""
    facings = face_normals(points, triangles)
    centres = points[triangles].mean(1) - points.mean(0)
    flip = np.einsum('ij,ij->i', facings, centres) < 0
    triangles = triangles.copy()
    triangles[flip] = triangles[flip][:, ::-1]
    return triangles


def oval(half_width, half_height, corners, squareness=2.0):
    """Points (u, v) of an ellipse, which a greater `squareness` swells towards a rectangle."""
    angles = (np.arange(corners) + .5) * 2 * np.pi / corners
    circle = np.stack([np.cos(angles), np.sin(angles)], 1)
    return np.sign(circle) * np.abs(circle) ** (2 / squareness) * (half_width, half_height)


def over_rings(rings, tags, sharp=60):
    """A closed solid over rings of equally many points. `tags`: the first end, each gap between rings, the last end."""
    rings = np.array(rings, float)
    count, last = rings.shape[1], (len(rings) - 1) * rings.shape[1]
    faces = [((0, i + 1, i), tags[0]) for i in range(1, count - 1)]
    faces += [((last, last + i, last + i + 1), tags[-1]) for i in range(1, count - 1)]
    faces += [(corners, value) for row, value in enumerate(tags[1:-1]) for i in range(count)
              for a, b in [(row * count + i, row * count + (i + 1) % count)]
              for corners in ((a, b, b + count), (a, b + count, a + count))]
    points, triangles = rings.reshape(-1, 3), np.array([corners for corners, _ in faces])
    inside_out = (face_normals(points, triangles) * (points[triangles[:, 0]] - points.mean(0))).sum() < 0
    made = solid(points, triangles[:, ::-1] if inside_out else triangles, 0, sharp)
    made.tag[:] = [value for _, value in faces]
    return made


def blade(front, depth, tag=0):
    """Plate with the given front corners (counter-clockwise seen from +x) and walls running back along x."""
    corners = np.asarray(front, float)
    count = len(corners)
    points = np.vstack([corners, corners - [depth, 0, 0]])
    triangles = [(0, i, i + 1) for i in range(1, count - 1)]
    for i in range(count):
        j = (i + 1) % count
        triangles += [(i, i + count, j + count), (i, j + count, j)]
    return solid(points, triangles, tag, 30)


def lathe(profile, segments, tag=0, sharp=35, phase=0.0):
    """Turns a profile of (axle position, radius) points round the x axis; the outside is left of the line's run."""
    line = np.asarray(profile, float)
    angles = (np.arange(segments) + phase) * 2 * np.pi / segments
    points = np.stack([np.repeat(line[:, 0], segments), np.outer(line[:, 1], np.cos(angles)).ravel(),
                  np.outer(line[:, 1], np.sin(angles)).ravel()], 1)
    triangles = []
    for i in range(len(line) - 1):
        for j in range(segments):
            k = (j + 1) % segments
            quad = (i * segments + j, i * segments + k, (i + 1) * segments + k, (i + 1) * segments + j)
            if line[i, 1] > 1e-6:
                triangles.append((quad[0], quad[1], quad[2] if line[i + 1, 1] > 1e-6 else quad[3]))
            if line[i + 1, 1] > 1e-6:
                triangles.append((quad[0], quad[2], quad[3]))
    return solid(points, triangles, tag, sharp)
