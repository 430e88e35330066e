"""Surface toolkit of the car builder: smooth cages, cuts along drawn lines, skirts, thinning.

Frame everywhere in these files: x right, y up, z to the car's nose, metres (left-handed, as in the game).
"""
import bmesh
import bpy
import numpy as np

from blender import crease_layer
from geometry import smooth_normals, unit

SIDE, TOP, FRONT, REAR = 0, 1, 2, 3          # UV charts; every triangle belongs to one
UNPAINTED = 9                # chart of walls that need no place in the atlas
LEAST_CORNER = .002          # metres that an outline must reach into a triangle to be cut out of it


# ---------------------------------------------------------------- drawn outlines

def graph(points):
    """The line through the points as a function: second coordinate over the first."""
    line = np.asarray(points, float)
    line = line[np.argsort(line[:, 0], kind='stable')]
    return lambda x: np.interp(x, line[:, 0], line[:, 1])


class Outline:
    """A shape on the skin: the inside of several sides (negative = inside), with corners of radius r."""

    def __init__(self, r, sides):
        self.r, self.sides = r, sides

    def __call__(self, points):
        distances = np.stack(np.broadcast_arrays(*self.sides(points)))
        return np.minimum(-self.r, distances.max(0)) + np.sqrt((np.maximum(distances + self.r, 0) ** 2).sum(0))

    def corners(self, points):
        """Points so near a corner that the skin needs smaller triangles there."""
        distances = np.sort(np.stack(np.broadcast_arrays(*self.sides(points))), 0)
        return (distances[-1] < .025) & (distances[-2] > -.03)


# ---------------------------------------------------------------- the surface

class Surface:
    """Triangles with smooth normals that can be split along the zero line of any function of the position."""

    def __init__(self, points, normals, triangles, chart, tag=None):
        self.points, self.normals, self.triangles, self.chart = points, normals, triangles, chart
        self.tag = np.zeros(len(triangles), int) if tag is None else tag
        self.locked = np.zeros(len(points), bool)

    def centres(self):
        return self.points[self.triangles].mean(1)

    def facings(self):
        return unit(self.normals[self.triangles].sum(1))

    def cut(self, outline, mask=None):
        """Splits the masked triangles along outline = 0 and returns which triangles then lie inside (outline < 0)."""
        mask = np.ones(len(self.triangles), bool) if mask is None else mask
        for _ in range(4):
            mask = self._cut_edges(outline, mask)
            count = len(self.triangles)
            mask = self._part_double_crossings(outline, mask)
            if len(self.triangles) == count:
                break
        return mask & (outline(self.centres()) < 0)

    def _cut_edges(self, outline, mask):
        points, triangles = self.points, self.triangles
        distances = outline(points)
        distances = np.where(np.abs(distances) < 1e-4, 0.0, distances)
        near = mask & (distances[triangles].min(1) < 0) & (distances[triangles].max(1) > 0)
        edges = np.unique(np.sort(np.concatenate([triangles[near][:, moved] for moved in ([0, 1], [1, 2], [2, 0])]), 1),
                          axis=0)
        edges = edges[distances[edges[:, 0]] * distances[edges[:, 1]] < 0]
        if not len(edges):
            return mask
        # Exact crossing on every edge, whatever the shape of the outline.
        a, b = points[edges[:, 0]], points[edges[:, 1]]
        low, high = np.zeros(len(edges)), np.ones(len(edges))
        at_low, at_high = distances[edges].T
        for step in range(7):
            share = low + (high - low) * (at_low / (at_low - at_high) if step % 2 == 0 else .5)
            at_share = outline(a + (b - a) * share[:, None])
            left = at_share * at_low > 0
            low, at_low = np.where(left, share, low), np.where(left, at_share, at_low)
            high, at_high = np.where(left, high, share), np.where(left, at_high, at_share)
        share = np.clip(low + (high - low) * at_low / np.where(at_low == at_high, 1, at_low - at_high), 0, 1)
        # Vertices that almost touch the line slide onto it: no slivers, and the line stays exact.
        slide = {}
        for (i, j), along in zip(edges, share):
            for moved, towards, way in ((i, j, along), (j, i, 1 - along)):
                if way < (0.02 if self.locked[moved] else 0.22) and way < slide.get(moved, (9,))[0]:
                    slide[moved] = (way, towards)
        old, normals = points.copy(), self.normals
        for i, (along, j) in slide.items():
            if not self.locked[i]:
                points[i] = old[i] + (old[j] - old[i]) * along
                normals[i] = unit(normals[i] + (normals[j] - normals[i]) * along)
                self.locked[i] = True
            distances[i] = 0.0
        new_points, new_normals, splits = [], [], {}
        for (i, j), along in zip(edges, share):
            if distances[i] * distances[j] < 0:
                splits[i, j] = len(points) + len(new_points)
                new_points.append(old[i] + (old[j] - old[i]) * along)
                new_normals.append(unit(normals[i] + (normals[j] - normals[i]) * along))
        return self._apply(splits, new_points, new_normals, mask) if splits else mask

    def _part_double_crossings(self, outline, mask):
        """Where a corner of the outline reaches into a triangle, an edge runs in and out again between two points on
        one side. It gets a point where it is deepest inside, or the cut would pass that corner by."""
        corners = outline(self.points)[self.triangles]
        corners = np.where(np.abs(corners) < 1e-4, 0, corners)
        uncut = mask & ((corners.min(1) >= 0) | (corners.max(1) <= 0)) & corners.any(1)
        side = np.sign(corners[uncut].sum(1))
        edges = np.concatenate([np.sort(self.triangles[uncut][:, pair], 1) for pair in ([0, 1], [1, 2], [2, 0])])
        a, b = self.points[edges].transpose(1, 0, 2)
        shares = np.linspace(.1, .9, 9)
        depths = np.stack([outline(a + (b - a) * share) * np.tile(-side, 3) for share in shares], 1)
        splits, new_points, new_normals = {}, [], []
        for index in np.flatnonzero(depths.max(1) > LEAST_CORNER):
            i, j = edge = tuple(edges[index])
            if edge not in splits:
                share = shares[depths[index].argmax()]
                splits[edge] = len(self.points) + len(new_points)
                new_points.append(self.points[i] + (self.points[j] - self.points[i]) * share)
                new_normals.append(unit(self.normals[i] + (self.normals[j] - self.normals[i]) * share))
        return self._apply(splits, new_points, new_normals, mask) if splits else mask

    @staticmethod
    def _split(triangle, splits):
        middles = [
            splits.get((min(triangle[k], triangle[(k + 1) % 3]), max(triangle[k], triangle[(k + 1) % 3])))
            for k in range(3)
        ]
        cuts = sum(x is not None for x in middles)
        if cuts == 1:
            k = next(i for i in range(3) if middles[i] is not None)
            a, b, c = triangle[k], triangle[(k + 1) % 3], triangle[(k + 2) % 3]
            return [(a, middles[k], c), (middles[k], b, c)]
        if cuts == 2:
            k = next(i for i in range(3) if middles[i] is None)       # the whole edge a-b
            a, b, c = triangle[k], triangle[(k + 1) % 3], triangle[(k + 2) % 3]
            on_bc, on_ca = middles[(k + 1) % 3], middles[(k + 2) % 3]               # on b-c and on c-a
            return [(on_bc, c, on_ca), (a, b, on_bc), (a, on_bc, on_ca)]
        a, b, c = triangle
        return [(a, middles[0], middles[2]), (middles[0], b, middles[1]), (middles[2], middles[1], c),
                (middles[0], middles[1], middles[2])]

    def refine(self, mask):
        """Splits the masked triangles into four, keeping the curvature."""
        points, normals, splits, new_points, new_normals = self.points, self.normals, {}, [], []
        for triangle in self.triangles[mask]:
            for a, b in ((triangle[0], triangle[1]), (triangle[1], triangle[2]), (triangle[2], triangle[0])):
                edge = (min(a, b), max(a, b))
                if edge not in splits:
                    splits[edge] = len(points) + len(new_points)
                    middle = (points[a] + points[b]) / 2
                    pull = ((points[a] - middle) @ normals[a]) * normals[a] + (
                        (points[b] - middle) @ normals[b]) * normals[b]
                    new_points.append(middle + pull * .5)
                    new_normals.append(unit(normals[a] + normals[b]))
        self._apply(splits, new_points, new_normals, mask)

    def _apply(self, splits, new_points, new_normals, mask):
        """Puts new points on edges and splits every triangle that has one."""
        keys = np.array(list(splits))
        code = keys[:, 0] * 10 ** 7 + keys[:, 1]
        edges = np.sort(np.stack([self.triangles, np.roll(self.triangles, -1, 1)], 2), 2)
        hit = np.isin(edges[..., 0] * 10 ** 7 + edges[..., 1], code).any(1)
        out, parents = [], []
        for index in np.nonzero(hit)[0]:
            for new in self._split(self.triangles[index], splits):
                out.append(new)
                parents.append(index)
        self.points = np.vstack([self.points, new_points])
        self.normals = np.vstack([self.normals, new_normals])
        self.locked = np.concatenate([self.locked, np.ones(len(new_points), bool)])
        self.triangles = np.vstack([self.triangles[~hit], out])
        self.chart = np.concatenate([self.chart[~hit], self.chart[parents]])
        self.tag = np.concatenate([self.tag[~hit], self.tag[parents]])
        return np.concatenate([mask[~hit], mask[parents]])

    def simplify(self, sag, turn, keep):
        """Takes out points within a colour and chart that neither shape (metres) nor shading (degrees) needs."""
        points, normals = self.points, self.normals
        triangles = {i: tuple(triangle) for i, triangle in enumerate(self.triangles.tolist())}
        mark = (self.tag * 10 + self.chart).tolist()
        fan = [set() for _ in points]
        for i, triangle in triangles.items():
            for point in triangle:
                fan[point].add(i)
        cos = np.cos(np.radians(turn))
        used = set()
        for point in range(len(points)):
            ring = fan[point]
            if keep[point] or point in used or not 3 <= len(ring) <= 8 or len({mark[i] for i in ring}) > 1:
                continue
            near = {target for i in ring for target in triangles[i]} - {point}
            if len(near) != len(ring) or min(normals[target] @ normals[point] for target in near) < .94:
                continue
            best = None
            for target in near:
                new = [
                    tuple(target if w == point else w for w in triangles[i]) for i in ring if target not in triangles[i]
                ]
                corners = np.array([[points[w] for w in triangle] for triangle in new])
                e1, e2, e3 = corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0], corners[:, 2] - corners[:, 1]
                facings = np.cross(e1, e2)
                size = np.linalg.norm(facings, axis=1)
                longest = np.maximum((e1 ** 2).sum(1), np.maximum((e2 ** 2).sum(1), (e3 ** 2).sum(1)))
                shape = (size / longest).min()
                if shape < .15 or longest.max() > .09 or (best and shape <= best[0]) or (
                    (facings @ normals[point]) / size).min() < .97:
                    continue
                w = points[point] - corners[:, 0]
                second = np.einsum('ij,ij->i', np.cross(w, e2), facings) / size ** 2
                third = np.einsum('ij,ij->i', np.cross(e1, w), facings) / size ** 2
                under = np.minimum(np.minimum(second, third), 1 - second - third).argmax()
                shade = normals[new[under][0]] * (1 - second[under] - third[under]) + normals[
                    new[under][1]] * second[under] + normals[new[under][2]] * third[under]
                if abs(w[under]
                       @ facings[under]) / size[under] < sag and shade @ normals[point] / np.linalg.norm(shade) > cos:
                    best = shape, target, new
            if best:
                _, target, new = best
                old = list(ring)
                gone = [i for i in old if target in triangles[i]]
                rest = [i for i in old if target not in triangles[i]]
                for i in gone:
                    for w in triangles.pop(i):
                        fan[w].discard(i)
                for i, triangle in zip(rest, new):
                    triangles[i] = triangle
                    fan[target].add(i)
                fan[point] = set()
                used |= near
        left = np.array(sorted(triangles))
        self.triangles = np.array([triangles[i] for i in left])
        self.chart, self.tag = self.chart[left], self.tag[left]

    def hit(self, origin, direction):
        """First point and normal of the surface on a ray, or none."""
        start, ahead = np.asarray(origin, float), unit(np.asarray(direction, float))
        first = self.points[self.triangles[:, 0]]
        e1, e2 = self.points[self.triangles[:, 1]] - first, self.points[self.triangles[:, 2]] - first
        h = np.cross(ahead, e2)
        det = np.einsum('ij,ij->i', e1, h)
        det = np.where(np.abs(det) < 1e-12, 1e-12, det)
        w = start - first
        u = np.einsum('ij,ij->i', w, h) / det
        q = np.cross(w, e1)
        v = (q @ ahead) / det
        distance = np.einsum('ij,ij->i', e2, q) / det
        distance = np.where((u >= -1e-6) & (v >= -1e-6) & (u + v <= 1 + 1e-6) & (distance > 0), distance, np.inf)
        nearest = int(distance.argmin())
        if not np.isfinite(distance[nearest]):
            return None
        corners = self.triangles[nearest]
        first, second, third = self.normals[corners]
        u, v = u[nearest], v[nearest]
        return start + ahead * distance[nearest], unit(first * (1 - u - v) + second * u + third * v)

    def part(self, mask):
        """The masked triangles as a surface of their own."""
        used, renumbered = np.unique(self.triangles[mask], return_inverse=True)
        part = Surface(self.points[used].copy(), self.normals[used].copy(), renumbered.reshape(-1, 3),
                       self.chart[mask].copy(), self.tag[mask].copy())
        return part

    def remove(self, mask):
        self.triangles, self.chart, self.tag = self.triangles[~mask], self.chart[~mask], self.tag[~mask]

    def placed(self, turn, place):
        """Turns it, moves it there, and returns it."""
        self.points, self.normals = self.points @ turn.T + place, self.normals @ turn.T
        return self

    def mirrored(self):
        """A copy on the other side of the car."""
        return Surface(self.points * [-1, 1, 1], self.normals * [-1, 1, 1], self.triangles[:, ::-1].copy(),
                       self.chart.copy(), self.tag.copy())

    def lining(self, depth):
        """A copy that lies so far behind it and faces inwards."""
        inner = self.part(np.ones(len(self.triangles), bool))
        inner.points, inner.normals = inner.points - inner.normals * depth, -inner.normals
        inner.triangles = inner.triangles[:, ::-1].copy()
        return inner

    def rim(self, where=None):
        """Directed edges that only one triangle uses."""
        edges = np.concatenate([self.triangles[:, [0, 1]], self.triangles[:, [1, 2]], self.triangles[:, [2, 0]]])
        count = len(self.points)
        code, back = edges[:, 0] * count + edges[:, 1], edges[:, 1] * count + edges[:, 0]
        lone = edges[~np.isin(code, back)]
        return lone if where is None else lone[where(self.points[lone].mean(1))]

    def lift(self, mask, move, tag):
        """Moves the masked triangles by move(points, normals); walls join them to their neighbours."""
        def sides(triangles, count=len(self.points)):
            edges = np.concatenate([triangles[:, [0, 1]], triangles[:, [1, 2]], triangles[:, [2, 0]]])
            return edges, edges @ (count, 1), edges @ (1, count)
        edges, _, back = sides(self.triangles[~mask])
        border = edges[np.isin(back, sides(self.triangles[mask])[1])]
        used, renumbered = np.unique(self.triangles[mask], return_inverse=True)
        self.triangles[mask] = renumbered.reshape(-1, 3) + len(self.points)
        self.points = np.vstack([self.points, move(self.points[used], self.normals[used])])
        self.normals = np.vstack([self.normals, self.normals[used]])
        self.locked = np.concatenate([self.locked, np.ones(len(used), bool)])
        self.skirt(border, move, tag, REAR)

    def skirt(self, edges, move, tag, chart=SIDE):
        """Hangs a wall on the given rim edges, and returns its far edges; move(points, normals) gives the far end of
        each vertex."""
        if not len(edges):
            return edges
        used, renumbered = np.unique(edges, return_inverse=True)
        renumbered = renumbered.reshape(-1, 2)
        top, far = self.points[used], move(self.points[used], self.normals[used])
        first, count = len(self.points), len(used)
        quads = np.concatenate([np.stack([renumbered[:, 1], renumbered[:, 0], renumbered[:, 0] + count], 1),
                                np.stack([renumbered[:, 1], renumbered[:, 0] + count, renumbered[:, 1] + count], 1)])
        wall = np.vstack([top, far])
        self.points = np.vstack([self.points, wall])
        self.normals = np.vstack([self.normals, smooth_normals(wall, quads)])
        self.locked = np.concatenate([self.locked, np.ones(2 * count, bool)])
        self.triangles = np.vstack([self.triangles, quads + first])
        self.chart = np.concatenate([self.chart, np.full(len(quads), chart)])
        self.tag = np.concatenate([self.tag, np.full(len(quads), tag)])
        return renumbered + first + count


def every_other(edges):
    """Half as many directed edges along the same lines: nobody sees the corners of what lies in the dark."""
    following, left = dict(edges.tolist()), []
    for start in sorted(set(following) - set(following.values())):
        while start in following:
            end = following.pop(start)
            end = following.pop(end, end)
            left.append((start, end))
            start = end
    return np.array(left)


def join(parts):
    """One surface out of several."""
    first, triangles = 0, []
    for part in parts:
        triangles.append(part.triangles + first)
        first += len(part.points)
    return Surface(np.vstack([part.points for part in parts]), np.vstack([part.normals for part in parts]),
                   np.vstack(triangles), np.concatenate([part.chart for part in parts]),
                   np.concatenate([part.tag for part in parts]))


def subdivide(points, faces, creases, levels):
    """Catmull-Clark surface of a cage; the first len(points) vertices of the result are the cage's own."""
    mesh = bpy.data.meshes.new('cage')
    mesh.from_pydata([tuple(vertex) for vertex in points], [], [tuple(face) for face in faces])
    lookup = {tuple(sorted(edge_key)): sharpness for edge_key, sharpness in creases.items()}
    editable = bmesh.new()
    editable.from_mesh(mesh)
    crease = crease_layer(editable.edges)
    for edge in editable.edges:
        edge[crease] = lookup.get(tuple(sorted(vertex.index for vertex in edge.verts)), 0.0)
    editable.to_mesh(mesh)
    editable.free()
    sources = mesh.attributes.new('face', 'INT', 'FACE')
    sources.data.foreach_set('value', list(range(len(faces))))
    holder = bpy.data.objects.new('cage', mesh)
    bpy.context.scene.collection.objects.link(holder)
    modifier = holder.modifiers.new('s', 'SUBSURF')
    modifier.levels = levels
    modifier.boundary_smooth = 'ALL'
    evaluated = holder.evaluated_get(bpy.context.evaluated_depsgraph_get())
    smooth = evaluated.to_mesh()
    out = np.empty(len(smooth.vertices) * 3)
    smooth.vertices.foreach_get('co', out)
    quads = np.empty(len(smooth.polygons) * 4, np.int32)
    smooth.polygons.foreach_get('vertices', quads)
    parents = np.empty(len(smooth.polygons), np.int32)
    smooth.attributes['face'].data.foreach_get('value', parents)
    evaluated.to_mesh_clear()
    bpy.data.objects.remove(holder)
    bpy.data.meshes.remove(mesh)
    return out.reshape(-1, 3).astype(float), quads.reshape(-1, 4).astype(int), parents


def triangulate(points, quads):
    """Splits quads along the diagonal whose ends face the same way: across it, highlights would zigzag."""
    halves = [quads[:, half] for half in ([0, 1, 2], [0, 2, 3], [0, 1, 3], [1, 2, 3])]
    normals = smooth_normals(points, np.vstack(halves))

    def kink(i, j):
        start, end = quads[:, i], quads[:, j]
        length = np.linalg.norm(points[start] - points[end], axis=1)       # decides where both ways are as even
        return 1 - (normals[start] * normals[end]).sum(1) + 1e-3 * length

    even = kink(0, 2) <= kink(1, 3) + 1e-9
    firsts = np.where(even[:, None], quads[:, [0, 1, 2]], quads[:, [0, 1, 3]])
    seconds = np.where(even[:, None], quads[:, [0, 2, 3]], quads[:, [1, 2, 3]])
    return np.vstack([firsts, seconds])
