"""The smooth body before anything is cut out of it."""
import numpy as np

from carmesh import FRONT, REAR, SIDE, TOP, Surface, subdivide, triangulate
from geometry import smooth_normals, smoothstep
from palette import RAILS, S


class Skin:
    """The smooth body before anything is cut out of it."""

    def __init__(self, p):
        self.p = p
        cage, faces, charts, creases = self.cage()
        target = cage.copy()
        for _ in range(2):                                   # the skin runs through the cage points, not just near them
            V, _, _ = subdivide(cage, faces, creases, 1)
            cage = cage + .75 * (target - V[:len(cage)])
        V, quads, source = subdivide(cage, faces, creases, 2)
        T = triangulate(V, quads)
        V = self.fenders(V)
        source = np.concatenate([source, source])
        self.V, self.T, self.place = V, T, np.array(charts)[source]     # place: chart, row, span between stations
        self.surface = Surface(V, smooth_normals(V, T), T, self.place[:, 0])
        self.at = lambda rail, station: V[self.index[rail, station]]

    def points(self, a, b):
        """Skin points on the border between two groups of triangles, right half."""
        i = np.intersect1d(self.T[a], self.T[b])
        return self.V[i[self.V[i, 0] > -1e-6]]

    def rail(self, r):
        chart, row, _ = self.place.T
        if r == 5:
            return self.points(chart == SIDE, chart == TOP)
        return self.points((chart == SIDE) & (row == r - 1), (chart == SIDE) & (row == r))

    def station(self, s):
        """Border line over the top, from side to side."""
        chart, _, span = self.place.T
        top = chart == TOP
        return self.points(top & (span == min(s, S - 2)), {0: chart == FRONT, S - 1: chart == REAR}.get(s, top & (span == s - 1)))

    def cage(self):
        p = self.p
        W, top = p['width'] / 2, np.array(p['top'], float)
        z, y = top.T
        x5, crown, taper = (np.array(p[k], float) for k in ('x5', 'crown', 'taper'))
        nose, tail = z[0] - p['bow_f'], z[10] + p['bow_r']    # where the flanks begin and end
        side = np.empty(S)
        side[:4] = nose + (z[3] - .08 - nose) * np.array([0, .24, .62, 1])
        side[4:7] = z[4:7] + np.array([-.07, -.05, 0])
        side[6:] = z[6] + (tail - z[6]) * np.array([0, .36, .63, .84, 1])
        self.flank = side
        belt = self.belt_line(y - crown)
        sill, low = p['sill'], p['sill'] + p['low']
        pts = np.zeros((RAILS, S, 3))
        for s in range(S):
            heights = sill - .035, sill, low, belt[s] - p['shoulder'], belt[s]
            for r in range(5):
                pts[r, s] = W * taper[s] * p['flank'][r], heights[r], side[s]
            lean = np.interp(s, [0, 3, 5, 6, 7, 10],
                             [p['bow_f'] * .42, p['wrap'], .05, 0, -.05, -p['bow_r'] * .45])
            pts[5, s] = W * x5[s], y[s] - crown[s], z[s] - lean
            pts[6, s] = W * x5[s] * .55, y[s] - crown[s] * .22, z[s] - lean * .25
            pts[7, s] = 0, y[s], z[s]
        self.index, V, faces, charts, crease = {}, [], [], [], {}

        def add(key, v):
            self.index[key] = len(V)
            V.append(np.array(v, float))
        for r in range(RAILS):
            for s in range(S):
                add((r, s), pts[r, s])
        # Nose and tail: rows go on from the rails 0 to 3, columns from the rails 5 to 7.
        for end, s, bow, rows in (('f', 0, p['bow_f'], p['nose']), ('r', 10, -p['bow_r'], p['rear'])):
            sign = 1 if end == 'f' else -1
            for row, (out, t) in enumerate(rows):
                h = sill - .04 + (y[s] - sill + .04) * t
                for column, (fx, fb) in enumerate(((.81, .42), (.45, .10), (0, 0))):
                    add((end, row, 5 + column), (W * fx * taper[s], h, z[s] + sign * out - bow * fb))
                i = self.index[row, s]
                V[i] += [0, 0, sign * out * .75]
                V[i][1] = V[i][1] * .4 + h * .6
        V = np.array(V)
        left = V[:, 0] > 1e-6
        mirror = np.arange(len(V))
        mirror[left] = len(V) + np.arange(left.sum())
        V = np.vstack([V, V[left] * [-1, 1, 1]])

        def quad(keys, chart, row=-1, span=-1):
            f = [self.index[k] for k in keys]
            faces.extend([f, [mirror[i] for i in f[::-1]]])
            charts.extend([(chart, row, span)] * 2)
        for s in range(S - 1):
            for r in range(RAILS - 1):
                quad(((r, s), (r, s + 1), (r + 1, s + 1), (r + 1, s)), SIDE if r < 5 else TOP, r, s)
        for end, s, chart in (('f', 0, FRONT), ('r', 10, REAR)):
            key = lambda row, col: (row, s) if col == 4 else (end, row, col) if row < 4 else (col, s)
            for row in range(4):
                for col in range(4, 7):
                    k = key(row, col), key(row + 1, col), key(row + 1, col + 1), key(row, col + 1)
                    quad(k if end == 'f' else k[::-1], chart)

        def sharpen(keys, value):
            for a, b in zip(keys, keys[1:]):
                i, j = self.index[a], self.index[b]
                crease[i, j] = crease[mirror[i], mirror[j]] = value
        for rail, first, last, value in p['creases']:
            sharpen([(rail, s) for s in range(first, last + 1)], value)
        for station, first, last, value in p['folds']:
            sharpen([(r, station) for r in range(first, last + 1)], value)
        return V, faces, charts, crease

    def belt_line(self, edge):
        """Height of the belt: just under the bonnet edge, then along the windows, then just under the boot edge."""
        p = self.p
        mid, rear = p['belt']
        end = p['glass_end']
        line = np.empty(S)
        line[:4] = edge[:4] - np.array([-.02, .01, .02, .03])
        line[3:end + 1] = np.interp(np.arange(3, end + 1), [3, 6, end], [line[3], mid, rear])
        line[end:] = np.minimum(edge[end:] - .015, rear)
        line[10] = edge[10] + .005
        return line

    def fenders(self, V):
        """Pushes the flanks out round the wheels."""
        p, V = self.p, V.copy()
        z, half = np.array([self.flank[::-1], np.array(p['taper'])[::-1] * p['width'] / 2])
        side = smoothstep((np.abs(V[:, 0]) / np.interp(V[:, 2], z, half) - .68) / .22)
        for z, width in ((p['axle_f'], p['flare']), (p['axle_r'], p['flare'] + p['hips'])):
            away = np.hypot(V[:, 2] - z, V[:, 1] - p['wheel']) - p['wheel'] - p['gap']
            V[:, 0] += np.sign(V[:, 0]) * side * width * np.exp(-(np.maximum(away, 0) / p['flare_reach']) ** 2)
        return V
