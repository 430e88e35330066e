"""Where each painted triangle lies in the car's paint texture."""
import numpy as np

from carmesh import FRONT, REAR, SIDE, TOP
from geometry import face_normals, smoothstep
from palette import STATIONS


class Atlas:
    """One square for all paintable parts. The charts are flat views of the skin, so UV follows from the position."""
    GAP = .03

    def __init__(self, car):
        cage_point, points = car.cage_point, car.whole.points
        self.zmax, self.zmin = points[:, 2].max(), points[:, 2].min()
        self.half_width = np.abs(points[:, 0]).max()
        self.low = points[:, 1].min()
        middle_line = np.array([cage_point(7, station)[[2, 1]] for station in range(STATIONS)])[::-1]
        run = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(middle_line, axis=0), axis=1))])
        self.unroll = lambda z: np.interp(z, middle_line[:, 0], run) + np.minimum(z - middle_line[
            0, 0], 0) + np.maximum(z - middle_line[-1, 0], 0)
        surface = car.whole
        self.rise = lambda x, y, z: y + .6 * (self.half_width - np.abs(x)) * smoothstep(
            (y - car.belt(z) + car.settings['shoulder'] + .04) / .05)
        height = lambda chart: (self.rise(*points.T) if chart == SIDE else points[:, 1])[np.unique(surface.triangles[
            surface.chart == chart])].max() - self.low
        side_height, end_height = height(SIDE) + self.GAP, max(height(FRONT), height(REAR)) + self.GAP
        self.rows = [0, side_height, 2 * side_height, 2 * side_height + 2 * self.half_width + self.GAP]
        self.start = self.unroll(self.zmin)
        length = self.unroll(self.zmax) - self.start
        self.size = max(self.rows[3] + end_height, length, 4 * self.half_width + 2 * self.GAP + .6) + self.GAP
        self.pen = [4 * self.half_width + 2 * self.GAP, self.rows[3], 0]     # free corner for painted extras

    def __call__(self, points, chart):
        x, y, z = points.T
        flank = np.stack([z - self.zmin, self.rise(x, y, z) - self.low + np.where(x > 0, 0, self.rows[1])], 1)
        top = np.stack([self.unroll(z) - self.start, x + self.half_width + self.rows[2]], 1)
        front = np.stack([x + self.half_width, y - self.low + self.rows[3]], 1)
        rear = front + [2 * self.half_width + self.GAP, 0]
        uv = np.select([(chart == k)[:, None] for k in (SIDE, TOP, FRONT, REAR)], [flank, top, front, rear])
        return (uv + self.GAP / 2) / self.size

    def extra(self, solid, all_round):
        """UV of a solid in the free corner: its six views side by side, or only its largest for all of it."""
        facings = face_normals(solid.points, solid.triangles)
        axis = np.abs(facings).argmax(1) if all_round else np.full(len(facings), np.ptp(solid.points, axis=0).argmin())
        view = axis * 2 + (facings[np.arange(len(facings)), axis] > 0) * all_round
        scale = .45 / max(np.sqrt(np.sort(np.ptp(solid.points, axis=0))[1:].prod()), 1)     # a load bed would fill it
        uv = np.zeros((len(solid.triangles), 3, 2))
        for side in np.unique(view):
            flat = solid.points[solid.triangles[view == side]][..., [i for i in range(3) if i != side // 2]] * scale
            flat = flat - flat.min((0, 1))
            uv[view == side] = self.packed(flat[..., ::-1] if flat[..., 1].max() > flat[..., 0].max() else flat)
        return (uv + self.GAP / 2) / self.size

    def packed(self, flat):
        width, height = flat.max((0, 1))
        if self.pen[0] + width > self.size - self.GAP:
            self.pen = [4 * self.half_width + 2 * self.GAP, self.pen[1] + self.pen[2] + .012, 0]
        if self.pen[1] + height > self.size - self.GAP:
            raise ValueError('the free corner of the atlas is full')
        placed = flat + self.pen[:2]
        self.pen[0] += width + .012
        self.pen[2] = max(self.pen[2], height)
        return placed
