"""The smooth body before anything is cut out of it."""
import numpy as np

from carmesh import FRONT, REAR, SIDE, TOP, Surface, subdivide, triangulate
from geometry import smooth_normals, smoothstep
from palette import RAILS, STATIONS


class Skin:
    """The smooth body before anything is cut out of it."""

    def __init__(self, settings):
        self.settings = settings
        cage, faces, charts, creases = self.cage()
        target = cage.copy()
        for _ in range(2):                                   # the skin runs through the cage points, not just near them
            points, _, _ = subdivide(cage, faces, creases, 1)
            cage = cage + .75 * (target - points[:len(cage)])
        points, quads, source = subdivide(cage, faces, creases, 2)
        triangles = triangulate(points, quads)
        points = self.fenders(points)
        source = np.concatenate([source, source])
        self.points, self.triangles, self.place = points, triangles, np.array(charts)[
            source]  # place: chart, row, span between stations
        self.surface = Surface(points, smooth_normals(points, triangles), triangles, self.place[:, 0])
        self.at = lambda rail, station: points[self.index[rail, station]]

    def border(self, first, second):
        """Skin points on the border between two groups of triangles, right half."""
        shared = np.intersect1d(self.triangles[first], self.triangles[second])
        return self.points[shared[self.points[shared, 0] > -1e-6]]

    def rail(self, rail):
        chart, row, _ = self.place.T
        if rail == 5:
            return self.border(chart == SIDE, chart == TOP)
        return self.border((chart == SIDE) & (row == rail - 1), (chart == SIDE) & (row == rail))

    def station(self, station):
        """Border line over the top, from side to side."""
        chart, _, span = self.place.T
        top = chart == TOP
        before = {0: chart == FRONT, STATIONS - 1: chart == REAR}.get(station, top & (span == station - 1))
        return self.border(top & (span == min(station, STATIONS - 2)), before)

    def rail_points(self):
        """The right half of the cage without nose and tail: a point for each rail and station."""
        settings = self.settings
        half_width, top = settings['width'] / 2, np.array(settings['top'], float)
        z, y = top.T
        x5, crown, taper = (np.array(settings[k], float) for k in ('x5', 'crown', 'taper'))
        nose, tail = z[0] - settings['bow_f'], z[10] + settings['bow_r']    # where the flanks begin and end
        side = np.empty(STATIONS)
        side[:4] = nose + (z[3] - .08 - nose) * np.array([0, .24, .62, 1])
        side[4:7] = z[4:7] + np.array([-.07, -.05, 0])
        side[6:] = z[6] + (tail - z[6]) * np.array([0, .36, .63, .84, 1])
        self.flank = side
        belt = self.belt_line(y - crown)
        sill, low = settings['sill'], settings['sill'] + settings['low']
        points = np.zeros((RAILS, STATIONS, 3))
        for station in range(STATIONS):
            heights = sill - .035, sill, low, belt[station] - settings['shoulder'], belt[station]
            for rail in range(5):
                x = half_width * taper[station] * settings['flank'][rail]
                points[rail, station] = x, heights[rail], side[station]
            lean = np.interp(station, [0, 3, 5, 6, 7, 10],
                             [settings['bow_f'] * .42, settings['wrap'], .05, 0, -.05, -settings['bow_r'] * .45])
            edge = half_width * x5[station]
            points[5, station] = edge, y[station] - crown[station], z[station] - lean
            points[6, station] = edge * .55, y[station] - crown[station] * .22, z[station] - lean * .25
            points[7, station] = 0, y[station], z[station]
        return points

    def cage(self):
        """Points, quads, the chart of each quad, and the sharpness of edges."""
        settings, rails = self.settings, self.rail_points()
        half_width, sill, taper = settings['width'] / 2, settings['sill'], settings['taper']
        z, y = np.array(settings['top'], float).T
        self.index, points, faces, charts, crease = {}, [], [], [], {}

        def add(key, point):
            self.index[key] = len(points)
            points.append(np.array(point, float))
        for rail in range(RAILS):
            for station in range(STATIONS):
                add((rail, station), rails[rail, station])
        # Nose and tail: rows go on from the rails 0 to 3, columns from the rails 5 to 7.
        ends = ('f', 0, settings['bow_f'], settings['nose']), ('r', 10, -settings['bow_r'], settings['rear'])
        for end, station, bow, rows in ends:
            sign = 1 if end == 'f' else -1
            for row, (out, share) in enumerate(rows):
                height = sill - .04 + (y[station] - sill + .04) * share
                for column, (across, bent) in enumerate(((.81, .42), (.45, .10), (0, 0))):
                    add((end, row, 5 + column),
                        (half_width * across * taper[station], height, z[station] + sign * out - bow * bent))
                i = self.index[row, station]
                points[i] += [0, 0, sign * out * .75]
                points[i][1] = points[i][1] * .4 + height * .6
        points = np.array(points)
        left = points[:, 0] > 1e-6
        mirror = np.arange(len(points))
        mirror[left] = len(points) + np.arange(left.sum())
        points = np.vstack([points, points[left] * [-1, 1, 1]])

        def quad(keys, chart, row=-1, span=-1):
            corners = [self.index[k] for k in keys]
            faces.extend([corners, [mirror[i] for i in corners[::-1]]])
            charts.extend([(chart, row, span)] * 2)
        for station in range(STATIONS - 1):
            for rail in range(RAILS - 1):
                keys = (rail, station), (rail, station + 1), (rail + 1, station + 1), (rail + 1, station)
                quad(keys, SIDE if rail < 5 else TOP, rail, station)
        for end, station, chart in (('f', 0, FRONT), ('r', 10, REAR)):
            key = lambda row, col: (row, station) if col == 4 else (end, row, col) if row < 4 else (col, station)
            for row in range(4):
                for col in range(4, 7):
                    k = key(row, col), key(row + 1, col), key(row + 1, col + 1), key(row, col + 1)
                    quad(k if end == 'f' else k[::-1], chart)

        def sharpen(keys, value):
            for a, b in zip(keys, keys[1:]):
                i, j = self.index[a], self.index[b]
                crease[i, j] = crease[mirror[i], mirror[j]] = value
        for rail, first, last, value in settings['creases']:
            sharpen([(rail, station) for station in range(first, last + 1)], value)
        for station, first, last, value in settings['folds']:
            sharpen([(rail, station) for rail in range(first, last + 1)], value)
        return points, faces, charts, crease

    def belt_line(self, edge):
        """Height of the belt: just under the bonnet edge, then along the windows, then just under the boot edge."""
        settings = self.settings
        mid, rear = settings['belt']
        end = settings['glass_end']
        line = np.empty(STATIONS)
        line[:4] = edge[:4] - np.array([-.02, .01, .02, .03])
        line[3:end + 1] = np.interp(np.arange(3, end + 1), [3, 6, end], [line[3], mid, rear])
        line[end:] = np.minimum(edge[end:] - .015, rear)
        line[10] = edge[10] + .005
        return line

    def fenders(self, points):
        """Pushes the flanks out round the wheels."""
        settings, points = self.settings, points.copy()
        z, half = np.array([self.flank[::-1], np.array(settings['taper'])[::-1] * settings['width'] / 2])
        side = smoothstep((np.abs(points[:, 0]) / np.interp(points[:, 2], z, half) - .68) / .22)
        axles = (settings['axle_f'], settings['flare']), (settings['axle_r'], settings['flare'] + settings['hips'])
        for z, width in axles:
            away = np.hypot(points[:, 2] - z, points[:, 1] - settings['wheel']) - settings['wheel'] - settings['gap']
            points[:, 0] += np.sign(
                points[:, 0]) * side * width * np.exp(-(np.maximum(away, 0) / settings['flare_reach'])**2)
        return points
