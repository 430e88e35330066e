"""What stands on the skin or behind it: mirrors, wings, wipers, seats."""
import numpy as np

from carmesh import FRONT, REAR, TOP
from geometry import face_normals, rotation, unit
from palette import BEAM, BODY, BUMPER, CHROME, HOOD, INSIDE, PLATE_F, PLATE_R, SHELF, tag
from solids import box, lathe, solid
from thinning import thin


class Fittings:
    """The half of Car that adds solids."""

    def outside(self):
        p, W = self.p, self.W
        g = self.g
        if p['mirror']:
            dz, dy, size = p['mirror']
            z = g(5, 3)[2] - dz
            y = self.belt(z) + dy
            x = self.touch(3, y - .03, z, (-1, 0, 0))[0][0]
            turn = rotation((0, 1, 0), 12)
            case = tag(*((BODY, 'paint') if p['mirror_paint'] else (SHELF, 'black')))
            self.pair(box((x + .10, y + .035, z), np.array([.17, .115, .09]) * size, .03, case, turn),
                      box((x + .10, y + .035, z - .042 * size), np.array([.135, .085, .012]) * size, 0, tag(SHELF, 'silver'), turn),
                      box((x + .045, y - .02, z), (.09, .03, .05), 0, tag(SHELF, 'black')))
        handle = tag(*((CHROME, 'chrome') if p['chrome_handles'] else (SHELF, 'black')))
        for a, b in zip(p['doors'], p['doors'][1:]) if not self.far else ():
            z = b[0] + .13
            q, n = self.touch(3, self.belt(z) - .085, z, (-1, 0, 0))
            self.pair(box(q + [.008, 0, 0], (.028, .024, .15), 0, handle))
        for part, y, end in ((PLATE_F, p['plate_f'], FRONT), (PLATE_R, p['plate_r'], REAR)):
            if y is None:
                continue
            d = self.sign[end]
            q, n = self.touch(0, self.level(end) + y, 9 * d, (0, 0, -d))
            turn = rotation((1, 0, 0), np.degrees(np.arcsin(np.clip(n[1], -.6, .6))) * -d)
            self.add(box(q + [0, 0, .006 * d], (.44, .115, .02), 0, tag(part, 'plate'), turn),
                     box(q + [0, 0, .010 * d], (.34, .055, .02), 0, tag(part, 'ink'), turn))
        self.pipes = []
        for x, y, r in p['exhaust']:
            y = p['sill'] + y
            z = self.touch(x * W, max(y, p['sill'] + .04), -9, (0, 0, 1))[0][2]
            pipe = lathe([(-.14, r), (.02, r), (.02, r * .78), (-.05, 0)], 10, tag(CHROME, 'chrome'))
            pipe.tag[-10:] = tag(CHROME, 'dark')
            turn = rotation((0, 1, 0), 90)
            pipe.V, pipe.N = pipe.V @ turn.T + [x * W, y, z], pipe.N @ turn.T
            self.pipes.append((x * W, y, z - .04))
            self.add(pipe)
        if not self.far:
            self.wipers()
        for kind, *v in p['extras']:
            getattr(self, 'extra_' + kind)(*v)
        z = g(7, 0)[2]
        self.add(box((0, self.lip - .24, z - .20), (W * 1.35, .11, .07), 0, tag(BEAM, 'silver')),
                 box((0, self.lip - .24, z - .27), (W * 1.0, .34, .05), 0, tag(BEAM, 'trim')))

    def wipers(self):
        """Two arms resting on the foot of the windscreen."""
        foot, head = self.g(7, 3), self.g(7, 5)
        up = unit(head - foot)
        for x0, x1 in ((.06, .62), (-.56, 0)):
            ends = []
            for x, rise in ((x0, .085), (x1, .105)):
                line = self.skin.station(3)
                z = np.interp(abs(x * self.W), *line[np.argsort(line[:, 0])][:, [0, 2]].T) + up[2] * rise
                ends.append(self.touch(x * self.W, 5, z, (0, -1, 0))[0] + [0, .012, 0])
            a, b = ends
            d = b - a
            m = np.stack([unit(d), np.cross(unit(np.cross(d, [0, 1, 0])), unit(d)), unit(np.cross(d, [0, 1, 0]))], 1)
            self.add(box((a + b) / 2, (np.linalg.norm(d), .012, .018), 0, tag(SHELF, 'black'), m))

    def extra_wing(self, z, y, half, chord, colour='paint', tilt=8):
        """Rear wing on two posts; over a rear engine it opens with the lid."""
        base = self.touch(half * .55, 5, z, (0, -1, 0))[0][1]
        painted, plain = (HOOD, HOOD) if self.p['rear_engine'] else (BODY, SHELF)
        part = painted if colour == 'paint' else plain
        self.add(box((0, y, z), (half * 2, .028, chord), .01, tag(part, colour), rotation((1, 0, 0), tilt)))
        self.pair(box((half, y + .01, z), (.022, .13, chord * 1.1), 0, tag(part, colour)),
                  box((half * .55, (y + base) / 2, z), (.025, y - base + .02, chord * .5), 0, tag(plain, 'black')))

    def extra_lip(self, z, half, height, chord, colour='paint', rise=9):
        """Low spoiler sitting on boot or roof edge, steeper than the skin by rise degrees."""
        q, n = self.touch(0, 5, z, (0, -1, 0))
        part = BODY if colour == 'paint' else SHELF
        self.add(box((0, q[1] + height * .35, z), (half * 2, height, chord), min(height, chord) * .3, tag(part, colour),
                     rotation((1, 0, 0), np.degrees(np.arctan2(n[2], n[1])) + rise)))

    def extra_rails(self, z0, z1, x, colour='black'):
        """Roof rails."""
        for a, b in ((z0, (z0 + z1) / 2), ((z0 + z1) / 2, z1)):
            ya, yb = (self.touch(x * self.W, 5, z, (0, -1, 0))[0][1] for z in (a, b))
            tilt = np.degrees(np.arctan2(yb - ya, a - b))
            self.pair(box((x * self.W, (ya + yb) / 2 + .035, (a + b) / 2), (.035, .03, a - b + .01), 0, tag(SHELF, colour), rotation((1, 0, 0), tilt)))
        for z in (z0, z1):
            self.pair(box((x * self.W, self.touch(x * self.W, 5, z, (0, -1, 0))[0][1] + .015, z), (.035, .05, .09), 0, tag(SHELF, colour)))

    def extra_spare(self, y, r):
        """Spare wheel on the tail."""
        z = self.touch(0, y, -9, (0, 0, 1))[0][2]
        disc = lathe([(-.02, r * .9), (.02, r), (.14, r), (.18, r * .9), (.185, r * .6), (.17, 0)], 22, tag(SHELF, 'black'), 40)
        turn = rotation((0, 1, 0), 90)
        disc.V, disc.N = disc.V @ turn.T + [0, y, z], disc.N @ turn.T
        self.add(disc)

    def extra_board(self, y, z0, z1, out, colour='black'):
        """Running boards between the wheels."""
        self.pair(box((self.W * .96 + out / 2, y, (z0 + z1) / 2), (out + .12, .05, z0 - z1), .012, tag(SHELF, colour)))

    def extra_bar(self, end, y, half, height, depth, colour='chrome'):
        """Bumper bar in front of the skin, as old cars have."""
        d = 1 if end == 'front' else -1
        z = self.touch(0, y, 9 * d, (0, 0, -d))[0][2]
        part = CHROME if colour == 'chrome' else SHELF
        self.pair(box((half * .45, y, z + (depth - .14) * d), (.05, height * .7, .26), 0, tag(SHELF, 'black')))
        self.add(box((0, y, z + depth * d), (half * 1.4, height, .05), .015, tag(part, colour)))
        self.pair(box((half * .83, y, z + (depth - .045) * d), (half * .36, height, .05), .015, tag(part, colour), rotation((0, 1, 0), 18 * d)))

    def extra_scoop(self, z, half, length, height, colour='gap'):
        """Air scoop on the bonnet or roof."""
        y = self.touch(0, 5, z, (0, -1, 0))[0][1]
        slope = self.touch(0, 5, z, (0, -1, 0))[1]
        part = HOOD if self.hinge[2] < z < self.g(7, 0)[2] and not self.p['rear_engine'] else BODY
        tilt = np.degrees(np.arctan2(slope[2], slope[1]))
        self.add(box((0, y + height * .3, z), (half * 2, height, length), height * .35, tag(part, 'paint'), rotation((1, 0, 0), tilt)),
                 box((0, y + height * .38, z + length / 2), (half * 1.6, height * .5, .02), 0, tag(part, 'gap'), rotation((1, 0, 0), tilt)))

    def extra_splitter(self, z, half):
        """Flat lip under the nose."""
        self.add(box((0, self.p['sill'] - .02, z - .16), (half * 2, .03, .50), 0, tag(SHELF, 'black')))

    def extra_skis(self, z, x):
        """Two steered runners in place of front wheels."""
        for z0, y0, z1, y1 in ((-.62, .03, .30, .03), (.30, .03, .52, .13)):
            tilt = np.degrees(np.arctan2(y1 - y0, z1 - z0))
            self.pair(box((x, (y0 + y1) / 2, z + (z0 + z1) / 2), (.15, .03, np.hypot(z1 - z0, y1 - y0) + .01), 0, tag(SHELF, 'black'), rotation((1, 0, 0), -tilt)))
        self.pair(box((x, .20, z - .08), (.05, .34, .07), 0, tag(CHROME, 'chrome')), box((x - .08, .38, z - .08), (.24, .05, .06), 0, tag(CHROME, 'chrome')))

    def extra_track(self, z, length):
        """Driven belt under the seat, with ribs."""
        r = .17
        self.add(box((0, r, z), (.46, r * 2 - .02, length), .10, tag(SHELF, 'black')))
        for k in range(7):
            self.add(box((0, .015, z + length * (k / 6 - .5) * .78), (.48, .03, .04), 0, tag(SHELF, 'grey')))

    def extra_fin(self, z):
        y = self.touch(0, 5, z, (0, -1, 0))[0][1]
        self.add(box((0, y + .02, z), (.03, .06, .12), .01, tag(SHELF, 'black')))

    def cabin(self):
        """Headlining, door cards, dashboard, seats, floor and wheel houses."""
        p, g, W = self.p, self.g, self.W
        mark = lambda c: tag(INSIDE, c)
        zf, zr, zm = g(7, 3)[2], g(7, 7)[2], (p['axle_f'] + p['axle_r']) / 2
        floor = p['sill'] + .05
        between = p['axle_f'] - p['axle_r'] - 2 * (p['wheel'] + p['gap'])
        self.add(box((0, floor - .02, zm), (W * 1.64, .06, between), 0, mark('dark')),
                 box((0, floor + .04, (g(7, 0)[2] + g(7, 10)[2]) / 2), (W * .88, .08, g(7, 0)[2] - g(7, 10)[2] - .4), 0, mark('dark')))
        for z in (p['axle_f'], p['axle_r']) if p['wheels'] else ():
            R, a = p['wheel'] + p['gap'], np.linspace(-.5, np.pi + .5, 11)
            house = self.wheel_house(z)
            V = np.vstack([[house, p['wheel'], z],
                           np.stack([np.full(11, house), p['wheel'] + (R + .02) * np.sin(a), z + (R + .02) * np.cos(a)], 1)])
            V[1:, 1] = np.clip(V[1:, 1], p['sill'] - .03, [self.bay.skin_height(house, along) - .04 for along in V[1:, 2]])
            T = np.array([(0, i, i + 1) for i in range(1, 11)])
            self.pair(solid(V, T if face_normals(V, T)[0, 0] > 0 else T[:, ::-1], mark('dark')))
            inner_face = self.W - p['tyre'] + p['track']        # the wheels have no back of their own
            back = lathe([(0, 0), (0, p['wheel'] * .92)], 12, mark('dark'))
            back.V = back.V + [inner_face, p['wheel'], z]
            self.pair(back)
        if not p['open_top']:
            w = self.whole
            c = w.centres()
            lining = w.part((w.chart == TOP) & (c[:, 2] < g(7, 5)[2]) & (c[:, 2] > zr))
            lining.V, lining.N, lining.T = lining.V - lining.N * .035, -lining.N, lining.T[:, ::-1].copy()
            lining.tag[:] = mark('seat')
            thin(lining, .02)
            self.add(lining)
        front, back = zf - .36, p['rows'][-1] - .45
        y = self.belt((front + back) / 2) - .28
        x = min(self.touch(3, y + .2, z, (-1, 0, 0))[0][0] for z in (front, (front + back) / 2, back)) - .13
        self.pair(box((x, y, (front + back) / 2), (.05, .44, front - back), 0, mark('trim')))
        if p['wheels'] and not self.far:
            self.add(self.bay.surround())
            self.bulkhead()
        belt = self.belt(zf - .3)
        self.add(box((0, belt - .13, zf - .36), (W * 1.50, .20, .30), .05, mark('trim')))
        seat = floor + p['seat']
        colour = mark(p['seat_colour'])
        for z in p['rows']:
            for x in (-.40, .40):
                self.add(box((x * W, seat, z + .05), (.50 * W, .14, .48), 0, colour),
                         box((x * W, seat + .30, z - .23), (.48 * W, .54, .12), 0, colour, rotation((1, 0, 0), -12)))
                if self.roof(z - .4) > seat + .80 or p['open_top']:
                    self.add(box((x * W, seat + .64, z - .31), (.24, .14, .08), 0, colour, rotation((1, 0, 0), -12)))
        ring = lathe([(-.012, .165), (0, .185), (.012, .165), (-.012, .165)], 12, mark('dark'))
        turn = rotation((0, 1, 0), 90) @ rotation((0, 0, 1), 25)
        ring.V, ring.N = ring.V @ turn.T + [-.40 * W, belt - .04, zf - .60], ring.N @ turn.T
        self.add(ring)

    def bulkhead(self):
        """Dark wall behind the bumper's beam: with the bumper off, nobody may see into the car."""
        p = self.p
        z, top = p['axle_f'] + p['wheel'] + p['gap'], self.lip + p['bumper_f']
        half = self.touch(3, top, z, (-1, 0, 0))[0][0] - .06
        self.add(box((0, (p['sill'] + top) / 2, z), (half * 2, top - p['sill'], .01), 0, tag(BEAM, 'dark')))
