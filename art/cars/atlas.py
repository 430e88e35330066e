"""Where each painted triangle lies in the car's paint texture."""
import numpy as np

from carmesh import FRONT, REAR, SIDE, TOP
from geometry import face_normals, smoothstep
from palette import S


class Atlas:
    """One square for all paintable parts. The charts are flat views of the skin, so UV follows from the position."""
    GAP = .03

    def __init__(self, car):
        g, V = car.g, car.whole.V
        self.zmax, self.zmin = V[:, 2].max(), V[:, 2].min()
        self.W = np.abs(V[:, 0]).max()
        self.low = V[:, 1].min()
        mid = np.array([g(7, k)[[2, 1]] for k in range(S)])[::-1]
        run = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(mid, axis=0), axis=1))])
        self.unroll = lambda z: np.interp(z, mid[:, 0], run) + np.minimum(z - mid[0, 0], 0) + np.maximum(z - mid[-1, 0], 0)
        s = car.whole
        self.rise = lambda x, y, z: y + .6 * (self.W - np.abs(x)) * smoothstep((y - car.belt(z) + car.p['shoulder'] + .04) / .05)
        height = lambda chart: (self.rise(*V.T) if chart == SIDE else V[:, 1])[np.unique(s.T[s.chart == chart])].max() - self.low
        hs, he = height(SIDE) + self.GAP, max(height(FRONT), height(REAR)) + self.GAP
        self.rows = [0, hs, 2 * hs, 2 * hs + 2 * self.W + self.GAP]
        self.start = self.unroll(self.zmin)
        length = self.unroll(self.zmax) - self.start
        self.size = max(self.rows[3] + he, length, 4 * self.W + 2 * self.GAP + .6) + self.GAP
        self.pen = [4 * self.W + 2 * self.GAP, self.rows[3], 0]     # free corner for painted extras

    def __call__(self, V, chart):
        x, y, z = V.T
        flank = np.stack([z - self.zmin, self.rise(x, y, z) - self.low + np.where(x > 0, 0, self.rows[1])], 1)
        top = np.stack([self.unroll(z) - self.start, x + self.W + self.rows[2]], 1)
        front = np.stack([x + self.W, y - self.low + self.rows[3]], 1)
        rear = front + [2 * self.W + self.GAP, 0]
        uv = np.select([(chart == k)[:, None] for k in (SIDE, TOP, FRONT, REAR)], [flank, top, front, rear])
        return (uv + self.GAP / 2) / self.size

    def extra(self, q):
        """UV of a painted solid: its six views side by side in the free corner."""
        uv = np.zeros((len(q.T), 3, 2))
        n = face_normals(q.V, q.T)
        axis = np.abs(n).argmax(1)
        view = axis * 2 + (n[np.arange(len(n)), axis] > 0)
        for k in np.unique(view):
            keep = [i for i in range(3) if i != k // 2]
            p = q.V[q.T[view == k]][..., keep] * .45
            p = p - p.min((0, 1))
            w, h = p.max((0, 1))
            if self.pen[0] + w > self.size - self.GAP:
                self.pen = [4 * self.W + 2 * self.GAP, self.pen[1] + self.pen[2] + .012, 0]
            uv[view == k] = p + self.pen[:2]
            self.pen[0] += w + .012
            self.pen[2] = max(self.pen[2], h)
        return (uv + self.GAP / 2) / self.size
