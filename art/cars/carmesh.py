"""Surface toolkit of the car builder: smooth cages, cuts along drawn lines, skirts, thinning.

Frame everywhere in these files: x right, y up, z to the car's nose, metres (left-handed, as in the game).
"""
import bmesh
import bpy
import numpy as np

from geometry import smooth_normals, unit

SIDE, TOP, FRONT, REAR = 0, 1, 2, 3          # UV charts; every triangle belongs to one


# ---------------------------------------------------------------- drawn outlines

def graph(points):
    """The line through the points as a function: second coordinate over the first."""
    c = np.asarray(points, float)
    c = c[np.argsort(c[:, 0], kind='stable')]
    return lambda x: np.interp(x, c[:, 0], c[:, 1])


class Outline:
    """A shape on the skin: the inside of several sides (negative = inside), with corners of radius r."""

    def __init__(self, r, sides):
        self.r, self.sides = r, sides

    def __call__(self, V):
        f = np.stack(np.broadcast_arrays(*self.sides(V)))
        return np.minimum(-self.r, f.max(0)) + np.sqrt((np.maximum(f + self.r, 0) ** 2).sum(0))

    def corners(self, V):
        """Points so near a corner that the skin needs smaller triangles there."""
        f = np.sort(np.stack(np.broadcast_arrays(*self.sides(V))), 0)
        return (f[-1] < .025) & (f[-2] > -.03)


# ---------------------------------------------------------------- the surface

class Surface:
    """Triangles with smooth normals that can be split along the zero line of any function of the position."""

    def __init__(self, V, N, T, chart, tag=None):
        self.V, self.N, self.T, self.chart = V, N, T, chart
        self.tag = np.zeros(len(T), int) if tag is None else tag
        self.locked = np.zeros(len(V), bool)

    def centres(self):
        return self.V[self.T].mean(1)

    def normals(self):
        return unit(self.N[self.T].sum(1))

    def cut(self, f, mask=None):
        """Splits the masked triangles along f = 0 and returns which triangles then lie inside (f < 0)."""
        V, T = self.V, self.T
        mask = np.ones(len(T), bool) if mask is None else mask
        fv = f(V)
        fv = np.where(np.abs(fv) < 1e-4, 0.0, fv)
        near = mask & (fv[T].min(1) < 0) & (fv[T].max(1) > 0)
        e = np.unique(np.sort(np.concatenate([T[near][:, k] for k in ([0, 1], [1, 2], [2, 0])]), 1), axis=0)
        e = e[fv[e[:, 0]] * fv[e[:, 1]] < 0]
        if not len(e):
            return mask & (f(self.centres()) < 0)
        # Exact crossing on every edge, whatever the shape of f.
        a, b = V[e[:, 0]], V[e[:, 1]]
        lo, hi, flo, fhi = np.zeros(len(e)), np.ones(len(e)), fv[e[:, 0]], fv[e[:, 1]]
        for step in range(7):
            s = lo + (hi - lo) * (flo / (flo - fhi) if step % 2 == 0 else .5)
            fs = f(a + (b - a) * s[:, None])
            left = fs * flo > 0
            lo, flo = np.where(left, s, lo), np.where(left, fs, flo)
            hi, fhi = np.where(left, hi, s), np.where(left, fhi, fs)
        s = np.clip(lo + (hi - lo) * flo / np.where(flo == fhi, 1, flo - fhi), 0, 1)
        # Vertices that almost touch the line slide onto it: no slivers, and the line stays exact.
        slide = {}
        for (i, j), u in zip(e, s):
            for k, m, d in ((i, j, u), (j, i, 1 - u)):
                if d < (0.02 if self.locked[k] else 0.22) and d < slide.get(k, (9,))[0]:
                    slide[k] = (d, m)
        old, N = V.copy(), self.N
        for i, (u, j) in slide.items():
            if not self.locked[i]:
                V[i] = old[i] + (old[j] - old[i]) * u
                N[i] = unit(N[i] + (N[j] - N[i]) * u)
                self.locked[i] = True
            fv[i] = 0.0
        newV, newN, mid = [], [], {}
        for (i, j), u in zip(e, s):
            if fv[i] * fv[j] < 0:
                mid[i, j] = len(V) + len(newV)
                newV.append(old[i] + (old[j] - old[i]) * u)
                newN.append(unit(N[i] + (N[j] - N[i]) * u))
        if mid:
            mask = self._apply(mid, newV, newN, mask)
        return mask & (f(self.centres()) < 0)

    @staticmethod
    def _split(t, mid):
        m = [mid.get((min(t[k], t[(k + 1) % 3]), max(t[k], t[(k + 1) % 3]))) for k in range(3)]
        cuts = sum(x is not None for x in m)
        if cuts == 1:
            k = next(i for i in range(3) if m[i] is not None)
            a, b, c = t[k], t[(k + 1) % 3], t[(k + 2) % 3]
            return [(a, m[k], c), (m[k], b, c)]
        if cuts == 2:
            k = next(i for i in range(3) if m[i] is None)       # the whole edge a-b
            a, b, c = t[k], t[(k + 1) % 3], t[(k + 2) % 3]
            p, q = m[(k + 1) % 3], m[(k + 2) % 3]               # on b-c and on c-a
            return [(p, c, q), (a, b, p), (a, p, q)]
        a, b, c = t
        return [(a, m[0], m[2]), (m[0], b, m[1]), (m[2], m[1], c), (m[0], m[1], m[2])]

    def refine(self, mask):
        """Splits the masked triangles into four, keeping the curvature."""
        V, N, mid, newV, newN = self.V, self.N, {}, [], []
        for t in self.T[mask]:
            for a, b in ((t[0], t[1]), (t[1], t[2]), (t[2], t[0])):
                k = (min(a, b), max(a, b))
                if k not in mid:
                    mid[k] = len(V) + len(newV)
                    m = (V[a] + V[b]) / 2
                    pull = ((V[a] - m) @ N[a]) * N[a] + ((V[b] - m) @ N[b]) * N[b]
                    newV.append(m + pull * .5)
                    newN.append(unit(N[a] + N[b]))
        self._apply(mid, newV, newN, mask)

    def _apply(self, mid, newV, newN, mask):
        """Puts new points on edges and splits every triangle that has one."""
        keys = np.array(list(mid))
        code = keys[:, 0] * 10 ** 7 + keys[:, 1]
        e = np.sort(np.stack([self.T, np.roll(self.T, -1, 1)], 2), 2)
        hit = np.isin(e[..., 0] * 10 ** 7 + e[..., 1], code).any(1)
        out, src = [], []
        for ti in np.nonzero(hit)[0]:
            for new in self._split(self.T[ti], mid):
                out.append(new)
                src.append(ti)
        self.V = np.vstack([self.V, newV])
        self.N = np.vstack([self.N, newN])
        self.locked = np.concatenate([self.locked, np.ones(len(newV), bool)])
        self.T = np.vstack([self.T[~hit], out])
        self.chart = np.concatenate([self.chart[~hit], self.chart[src]])
        self.tag = np.concatenate([self.tag[~hit], self.tag[src]])
        return np.concatenate([mask[~hit], mask[src]])

    def simplify(self, sag, turn, keep):
        """Takes out points inside one colour and chart where neither shape (metres) nor shading (degrees) would show it."""
        V, N = self.V, self.N
        tris = {i: tuple(t) for i, t in enumerate(self.T.tolist())}
        mark = (self.tag * 10 + self.chart).tolist()
        fan = [set() for _ in V]
        for i, t in tris.items():
            for v in t:
                fan[v].add(i)
        cos = np.cos(np.radians(turn))
        used = set()
        for v in range(len(V)):
            ring = fan[v]
            if keep[v] or v in used or not 3 <= len(ring) <= 8 or len({mark[i] for i in ring}) > 1:
                continue
            near = {u for i in ring for u in tris[i]} - {v}
            if len(near) != len(ring) or min(N[u] @ N[v] for u in near) < .94:
                continue
            best = None
            for u in near:
                new = [tuple(u if w == v else w for w in tris[i]) for i in ring if u not in tris[i]]
                a = np.array([[V[w] for w in t] for t in new])
                e1, e2, e3 = a[:, 1] - a[:, 0], a[:, 2] - a[:, 0], a[:, 2] - a[:, 1]
                n = np.cross(e1, e2)
                size = np.linalg.norm(n, axis=1)
                longest = np.maximum((e1 ** 2).sum(1), np.maximum((e2 ** 2).sum(1), (e3 ** 2).sum(1)))
                shape = (size / longest).min()
                if shape < .15 or longest.max() > .09 or (best and shape <= best[0]) or ((n @ N[v]) / size).min() < .97:
                    continue
                w = V[v] - a[:, 0]
                p = np.einsum('ij,ij->i', np.cross(w, e2), n) / size ** 2
                q = np.einsum('ij,ij->i', np.cross(e1, w), n) / size ** 2
                k = np.minimum(np.minimum(p, q), 1 - p - q).argmax()
                shade = N[new[k][0]] * (1 - p[k] - q[k]) + N[new[k][1]] * p[k] + N[new[k][2]] * q[k]
                if abs(w[k] @ n[k]) / size[k] < sag and shade @ N[v] / np.linalg.norm(shade) > cos:
                    best = shape, u, new
            if best:
                _, u, new = best
                old = list(ring)
                gone = [i for i in old if u in tris[i]]
                rest = [i for i in old if u not in tris[i]]
                for i in gone:
                    for w in tris.pop(i):
                        fan[w].discard(i)
                for i, t in zip(rest, new):
                    tris[i] = t
                    fan[u].add(i)
                fan[v] = set()
                used |= near
        left = np.array(sorted(tris))
        self.T = np.array([tris[i] for i in left])
        self.chart, self.tag = self.chart[left], self.tag[left]

    def hit(self, origin, direction):
        """First point and normal of the surface on a ray, or none."""
        o, d = np.asarray(origin, float), unit(np.asarray(direction, float))
        a = self.V[self.T[:, 0]]
        e1, e2 = self.V[self.T[:, 1]] - a, self.V[self.T[:, 2]] - a
        h = np.cross(d, e2)
        det = np.einsum('ij,ij->i', e1, h)
        det = np.where(np.abs(det) < 1e-12, 1e-12, det)
        w = o - a
        u = np.einsum('ij,ij->i', w, h) / det
        q = np.cross(w, e1)
        v = (q @ d) / det
        t = np.einsum('ij,ij->i', e2, q) / det
        t = np.where((u >= -1e-6) & (v >= -1e-6) & (u + v <= 1 + 1e-6) & (t > 0), t, np.inf)
        i = int(t.argmin())
        if not np.isfinite(t[i]):
            return None
        k = self.T[i]
        return o + d * t[i], unit(self.N[k[0]] * (1 - u[i] - v[i]) + self.N[k[1]] * u[i] + self.N[k[2]] * v[i])

    def part(self, mask):
        """The masked triangles as a surface of their own."""
        used, inv = np.unique(self.T[mask], return_inverse=True)
        s = Surface(self.V[used].copy(), self.N[used].copy(), inv.reshape(-1, 3), self.chart[mask].copy(),
                    self.tag[mask].copy())
        return s

    def rim(self, where=None):
        """Directed edges that only one triangle uses."""
        e = np.concatenate([self.T[:, [0, 1]], self.T[:, [1, 2]], self.T[:, [2, 0]]])
        n = len(self.V)
        code, back = e[:, 0] * n + e[:, 1], e[:, 1] * n + e[:, 0]
        r = e[~np.isin(code, back)]
        return r if where is None else r[where(self.V[r].mean(1))]

    def skirt(self, edges, move, tag, chart=SIDE):
        """Hangs a wall on the given rim edges; move(V, N) gives the far end of each vertex."""
        if not len(edges):
            return
        used, inv = np.unique(edges, return_inverse=True)
        inv = inv.reshape(-1, 2)
        top, far = self.V[used], move(self.V[used], self.N[used])
        n0, k = len(self.V), len(used)
        quads = np.concatenate([np.stack([inv[:, 1], inv[:, 0], inv[:, 0] + k], 1),
                                np.stack([inv[:, 1], inv[:, 0] + k, inv[:, 1] + k], 1)])
        W = np.vstack([top, far])
        self.V = np.vstack([self.V, W])
        self.N = np.vstack([self.N, smooth_normals(W, quads)])
        self.locked = np.concatenate([self.locked, np.ones(2 * k, bool)])
        self.T = np.vstack([self.T, quads + n0])
        self.chart = np.concatenate([self.chart, np.full(len(quads), chart)])
        self.tag = np.concatenate([self.tag, np.full(len(quads), tag)])


def join(parts):
    """One surface out of several."""
    off, T = 0, []
    for s in parts:
        T.append(s.T + off)
        off += len(s.V)
    return Surface(np.vstack([s.V for s in parts]), np.vstack([s.N for s in parts]), np.vstack(T),
                   np.concatenate([s.chart for s in parts]), np.concatenate([s.tag for s in parts]))


def subdivide(V, faces, creases, levels):
    """Catmull-Clark surface of a cage; the first len(V) vertices of the result are the cage's own."""
    me = bpy.data.meshes.new('cage')
    me.from_pydata([tuple(v) for v in V], [], [tuple(f) for f in faces])
    lookup = {tuple(sorted(k)): c for k, c in creases.items()}
    bm = bmesh.new()
    bm.from_mesh(me)
    crease = bm.edges.layers.crease.verify()
    for e in bm.edges:
        e[crease] = lookup.get(tuple(sorted(v.index for v in e.verts)), 0.0)
    bm.to_mesh(me)
    bm.free()
    lay = me.attributes.new('face', 'INT', 'FACE')
    lay.data.foreach_set('value', list(range(len(faces))))
    ob = bpy.data.objects.new('cage', me)
    bpy.context.scene.collection.objects.link(ob)
    mod = ob.modifiers.new('s', 'SUBSURF')
    mod.levels = levels
    mod.boundary_smooth = 'ALL'
    ev = ob.evaluated_get(bpy.context.evaluated_depsgraph_get())
    m = ev.to_mesh()
    out = np.empty(len(m.vertices) * 3)
    m.vertices.foreach_get('co', out)
    quads = np.empty(len(m.polygons) * 4, np.int32)
    m.polygons.foreach_get('vertices', quads)
    src = np.empty(len(m.polygons), np.int32)
    m.attributes['face'].data.foreach_get('value', src)
    ev.to_mesh_clear()
    bpy.data.objects.remove(ob)
    bpy.data.meshes.remove(me)
    return out.reshape(-1, 3).astype(float), quads.reshape(-1, 4).astype(int), src


def triangulate(V, Q):
    """Splits quads along their shorter diagonal."""
    d = np.linalg.norm(V[Q[:, 0]] - V[Q[:, 2]], axis=1) <= np.linalg.norm(V[Q[:, 1]] - V[Q[:, 3]], axis=1) + 1e-6
    a = np.where(d[:, None], Q[:, [0, 1, 2]], Q[:, [0, 1, 3]])
    b = np.where(d[:, None], Q[:, [0, 2, 3]], Q[:, [1, 2, 3]])
    return np.vstack([a, b])
