"""Simple solids: box, blade, lathe."""
import bmesh
import numpy as np

from carmesh import Surface
from geometry import face_normals, unit


def solid(V, T, tag=0, sharp=40):
    """Surface from loose triangles; edges sharper than the angle get hard normals."""
    V, T = np.asarray(V, float), np.asarray(T, int)
    fn = unit(face_normals(V, T))
    near = [[] for _ in V]
    for i, t in enumerate(T):
        for v in t:
            near[v].append(i)
    area = np.linalg.norm(face_normals(V, T), axis=1)
    cos = np.cos(np.radians(sharp))
    key, nv, nn, nt = {}, [], [], []
    for i, t in enumerate(T):
        tri = []
        for v in t:
            k = [j for j in near[v] if fn[j] @ fn[i] > cos]
            n = unit((fn[k] * area[k][:, None]).sum(0))
            h = (v, *np.round(n, 3))
            if h not in key:
                key[h] = len(nv)
                nv.append(V[v])
                nn.append(n)
            tri.append(key[h])
        nt.append(tri)
    n = len(nt)
    return Surface(np.array(nv), np.array(nn), np.array(nt), np.zeros(n, int), np.full(n, tag))


def box(centre, size, bevel=0.0, tag=0, rot=None):
    """Block with bevelled edges."""
    bm = bmesh.new()
    bmesh.ops.create_cube(bm, size=1.0)
    for v in bm.verts:
        v.co = [a * b for a, b in zip(v.co, size)]
    if bevel:
        bmesh.ops.bevel(bm, geom=bm.edges[:], offset=bevel, segments=1, affect='EDGES', profile=0.5)
    bmesh.ops.triangulate(bm, faces=bm.faces[:])
    V = np.array([v.co[:] for v in bm.verts])
    T = np.array([[v.index for v in f.verts] for f in bm.faces])
    bm.free()
    if rot is not None:
        V = V @ np.asarray(rot).T
    return solid(V + np.asarray(centre, float), outward(V, T), tag, 50 if bevel else 30)


def outward(V, T):
    """Turns the triangles of a solid round its middle so that they face outwards."""
    n = face_normals(V, T)
    c = V[T].mean(1) - V.mean(0)
    flip = np.einsum('ij,ij->i', n, c) < 0
    T = T.copy()
    T[flip] = T[flip][:, ::-1]
    return T


def blade(front, depth, tag=0):
    """Plate with the given front corners (counter-clockwise seen from +x) and walls running back along x."""
    f = np.asarray(front, float)
    n = len(f)
    V = np.vstack([f, f - [depth, 0, 0]])
    T = [(0, i, i + 1) for i in range(1, n - 1)]
    for i in range(n):
        j = (i + 1) % n
        T += [(i, i + n, j + n), (i, j + n, j)]
    return solid(V, T, tag, 30)


def lathe(profile, segments, tag=0, sharp=35, phase=0.0):
    """Turns a profile of (axle position, radius) points round the x axis; the outside is left of the line's run."""
    p = np.asarray(profile, float)
    a = (np.arange(segments) + phase) * 2 * np.pi / segments
    V = np.stack([np.repeat(p[:, 0], segments), np.outer(p[:, 1], np.cos(a)).ravel(),
                  np.outer(p[:, 1], np.sin(a)).ravel()], 1)
    T = []
    for i in range(len(p) - 1):
        for j in range(segments):
            k = (j + 1) % segments
            q = (i * segments + j, i * segments + k, (i + 1) * segments + k, (i + 1) * segments + j)
            if p[i, 1] > 1e-6:
                T.append((q[0], q[1], q[2] if p[i + 1, 1] > 1e-6 else q[3]))
            if p[i + 1, 1] > 1e-6:
                T.append((q[0], q[2], q[3]))
    return solid(V, T, tag, sharp)
