"""One car out of one row of settings: the skin is cut into parts, solids are added, dents are placed."""
import numpy as np

from bay import Bay
from carmesh import FRONT, Outline, REAR, SIDE, Surface, TOP, graph
from fittings import Fittings
from geometry import smoothstep, unit
from palette import BODY, BUMPER, CHROME, GLASS, HOOD, INSIDE, LAMPS, NAMES, SHELF, TAILS, tag
from skin import Skin
from solids import box, lathe


class Car(Fittings):
    """Cuts the skin into parts and adds what is not skin."""

    def __init__(self, p, far):
        """`far`: the distant form, without shut lines, wipers, handles and what lies under the lid."""
        self.p, self.far, self.extra = p, far, []
        self.skin = Skin(p)
        self.g = g = self.skin.at
        self.s = self.skin.surface
        self.whole = self.s.part(np.ones(len(self.s.T), bool))
        self.W = p['width'] / 2
        self.lip, self.deck = p['top'][0][1], p['top'][10][1]   # heights of bonnet lip and boot edge
        self.sign = {FRONT: 1, REAR: -1}
        self.belt, self.edge = (lambda z, q=graph(self.skin.rail(r)[:, [2, 1]]): q(z) for r in (4, 5))
        low, high = g(5, p['glass_end'])[2], g(5, 3)[2]
        self.roof = lambda z: self.edge(np.clip(z, low, high))       # roof edge from windscreen foot to rear window foot
        self.s.tag[:] = tag(BODY, 'paint')
        self.lid_stations = (10, 7) if p['rear_engine'] else (0, 3)
        if p['wheels']:
            self.bay = Bay(p, self.whole, self.lid_outline(*self.lid_stations))
            self.arches()
        self.windows()
        self.lamps()
        self.front()
        self.lids()
        self.doors()
        self.trim()
        self.outside()
        self.cabin()
        self.dents()

    # ------------------------------------------------------------ marking
    def at(self, *charts):
        return np.isin(self.s.chart, charts)

    def marked(self, *tags):
        return np.isin(self.s.tag, tags)

    def paint(self):
        return self.marked(tag(BODY, 'paint'))

    def fill(self, f, where, value):
        """Gives the inside of outline f a new tag. where() picks triangles, and is asked again after the cut."""
        self.sharpen(f, where)
        self.s.cut(f, where())
        self.s.tag[where() & (f(self.s.centres()) < 0)] = value

    def sharpen(self, f, where):
        if isinstance(f, Outline):
            m = where() & f.corners(self.s.centres())
            if m.any():
                self.s.refine(m)

    def band(self, f, half, where, value=None):
        """Gives a strip along f = 0 a new tag; without one it turns dark, as a shut line."""
        if self.far and half < .006:
            return
        self.sharpen(f, where)
        self.s.cut(lambda V: f(V) - half, where())
        self.s.cut(lambda V: f(V) + half, where())
        m = where() & (np.abs(f(self.s.centres())) < half)
        self.s.tag[m] = self.s.tag[m] // 100 * 100 + NAMES.index('gap') if value is None else value

    def remove(self, mask):
        s = self.s
        s.T, s.chart, s.tag = s.T[~mask], s.chart[~mask], s.tag[~mask]

    def add(self, *solids):
        self.extra.extend(solids)

    def pair(self, *solids):
        """Each solid and its mirror image."""
        for q in solids:
            self.add(q, Surface(q.V * [-1, 1, 1], q.N * [-1, 1, 1], q.T[:, ::-1].copy(), q.chart.copy(), q.tag.copy()))

    def touch(self, x, y, z, towards):
        """Point and normal where a ray meets the uncut skin."""
        hit = self.whole.hit((x, y, z), towards)
        if hit is None:
            raise ValueError('car %s: no skin at x %.2f y %.2f z %.2f' % (self.p['id'], x, y, z))
        return hit

    # ------------------------------------------------------------ cuts, in order
    def arch(self, z, grow=0.0):
        p = self.p
        R = p['wheel'] + p['gap']

        def f(V):
            up = V[:, 1] - p['wheel']
            return np.where(up > 0, np.hypot(V[:, 2] - z, up), np.abs(V[:, 2] - z) + up * .12) - R - grow
        return f

    def wheel_house(self, z):
        """How far from the middle the wheel houses of an axle end: those beside the engine leave room for the bay."""
        return self.bay.half_width + .008 if z * self.bay.outwards > 0 else self.W * .44

    def arches(self):
        p, s = self.p, self.s
        far = lambda: np.abs(s.centres()[:, 0]) > self.W * .6
        for z in (p['axle_f'], p['axle_r']):
            f = self.arch(z)
            if p['arch_trim']:
                self.fill(self.arch(z, p['arch_trim']), lambda: self.at(SIDE) & far() & self.paint(), tag(SHELF, 'black'))
            self.remove(s.cut(f, self.at(SIDE) & far()))
            edge = s.rim(lambda c: (np.abs(f(c)) < .02) & (np.abs(c[:, 0]) > self.W * .6))
            s.skirt(edge, lambda V, N: np.stack([np.sign(V[:, 0]) * self.wheel_house(z), V[:, 1], V[:, 2]], 1),
                    tag(INSIDE, 'dark'))

    def windows(self):
        p, s, g = self.p, self.s, self.g
        front = g(5, 3)[2] - .04
        zb, zt = p['c_pillar']
        a, b = np.array([zb, self.belt(zb)]), np.array([zt, self.roof(zt)])
        back = unit(np.array([b[1] - a[1], a[0] - b[0]]))
        steep = lambda z: (self.roof(z + .02) - self.roof(z - .02)) / .04

        def sides(V):
            z, y = V[:, 2], V[:, 1]
            return (self.belt(z) + p['sill_gap'] - y, (y - self.roof(z)) / np.sqrt(1 + steep(z) ** 2) + p['pillar'],
                    -((V[:, [2, 1]] - a) @ back), z - front)
        side = Outline(p['glass_r'], sides)
        frame = tag(CHROME, 'chrome') if p['chrome_windows'] else tag(BODY, 'gap')
        above = lambda: self.at(SIDE) & (s.centres()[:, 1] > self.belt(s.centres()[:, 2]) - .03)
        self.fill(side, lambda: above() & self.paint(), frame)
        self.fill(lambda V: side(V) + p['frame'], lambda: above() & self.marked(frame), tag(GLASS, 'glass'))
        for z, half in p['posts']:
            self.band(lambda V: V[:, 2] - z + (V[:, 1] - 1) * .08, half,
                      lambda: above() & self.marked(tag(GLASS, 'glass')), tag(BODY, 'gap'))
        self.pane(3, 5, p['screen'], BODY, tag(GLASS, 'glass'))
        if p['backlight'] and not p['rear_engine']:
            self.pane(p['glass_end'], 7, p['backlight'], BODY, tag(GLASS, 'glass'))

    def pane(self, low, high, margin, part, glass):
        """Windscreen or rear window between two stations, measured along the middle line of the glass."""
        s, g = self.s, self.g
        foot = g(7, low)
        up = unit(g(7, high) - foot)
        along = lambda v: (v - foot) @ up
        lower, upper = (graph([(v[0], along(v)) for v in self.skin.station(k)]) for k in (low, high))
        z = sorted((g(5, low)[2], g(5, high)[2]))
        edge = graph([(along(v), v[0]) for v in self.skin.rail(5) if z[0] - .01 < v[2] < z[1] + .01])

        def sides(V):
            x, v = np.abs(V[:, 0]), along(V)
            return lower(x) + margin[0] - v, v - upper(x) + margin[1], x - edge(v) + margin[2]
        f = Outline(margin[3], sides)
        zone = lambda: self.at(TOP, REAR) & ((s.centres()[:, 2] > g(7, 6)[2]) == (low == 3))
        self.fill(f, lambda: zone() & self.marked(tag(part, 'paint')), tag(part, 'gap'))
        self.fill(lambda V: f(V) + .016, lambda: zone() & self.marked(tag(part, 'gap')), glass)

    def lamps(self):
        p = self.p
        for spec, inlays, end, part in ((p['lamp'], p['lamp_in'], FRONT, LAMPS), (p['tail'], p['tail_in'], REAR, TAILS)):
            f = zone = None
            if spec:
                f, zone = self.lens(spec, end, part)
            for kind, colour, *v in inlays:
                if kind == 'eye':
                    self.eye(end, part, colour, *v)
                elif kind == 'inset':
                    self.fill(lambda V: f(V) + v[0], zone, tag(part, colour))
                elif kind == 'line':                    # a light strip inside the rim: upper, lower, inner or whole
                    which = {'low': lambda c: c[:, 1] < self.mid, 'high': lambda c: c[:, 1] > self.mid,
                             'all': lambda c: c[:, 1] > -9}[v[2]]
                    self.s.cut(lambda V: f(V) + v[0], zone())
                    self.s.cut(lambda V: f(V) + v[1], zone())
                    c = self.s.centres()
                    self.s.tag[zone() & (f(c) < -v[0]) & (f(c) > -v[1]) & which(c)] = tag(part, colour)
                elif kind == 'stripe':                  # a level stripe: height, half width
                    self.band(lambda V: V[:, 1] - self.level(end) - v[0], v[1], lambda: zone() & (f(self.s.centres()) < -.012),
                              tag(part, colour))

    def level(self, end):
        return self.lip if end == FRONT else self.deck

    def lens(self, spec, end, part):
        """Cuts the pair of lamps into nose or tail; they wrap round the corner as far as reach."""
        s, sign, base = self.s, self.sign[end], self.level(end)
        tip = self.g(7, 0 if end == FRONT else 10)[2]
        x_in, reach, y0, y1, rise0, rise1, lean, r = spec
        self.mid = base + (y0 + y1) / 2
        depth = lambda V: (tip - V[:, 2]) * sign

        outwards = lambda V: np.abs(V[:, 0]) - x_in * self.W + .6 * np.maximum(depth(V) - .1, 0)

        def sides(V):
            u, y = outwards(V), V[:, 1] - base
            return y0 + rise0 * u - y, y - y1 - rise1 * u, -u + (y - y0) * lean, depth(V) - reach
        f = Outline(r, sides)
        near = lambda: depth(s.centres()) < reach + .1
        if y1 - y0 < .11:                       # a slim lamp would slip between the points of the skin: lay some along its middle
            s.cut(lambda V: V[:, 1] - self.mid - (rise0 + rise1) / 2 * outwards(V), near() & (f(s.centres()) < .12))
        self.fill(f, lambda: near() & self.paint(), tag(BODY, 'gap'))
        base_tag = tag(part, 'lampbox' if end == FRONT else 'red')
        self.fill(lambda V: f(V) + .009, lambda: near() & self.marked(tag(BODY, 'gap')), base_tag)
        return f, lambda: near() & (self.s.tag // 100 == part)

    def eye(self, end, part, colour, x, y, r, ring='chrome', forward=1.2, proud=0.0):
        """A round lamp set on the skin."""
        sign = self.sign[end]
        q, n = self.touch(x * self.W, self.level(end) + y, 9 * sign, (0, 0, -sign))
        n = unit(n + [0, 0, forward * sign])
        side = unit(np.cross([0, 1, 0], n))
        m = np.stack([n, np.cross(side, n), side], 1)
        seg = 18 if r > .06 else 10
        outer = lathe([(-.05 - r * .8, r * .96), (proud + .006, r), (proud + .003, r * .84)], seg, tag(part, ring), 40)
        inner = lathe([(proud + .003, r * .84), (proud + .010 + r * .12, r * .5), (proud + .012 + r * .16, 0)] if r > .06 else [(proud + .003, r * .84), (proud + .012, 0)], seg, tag(part, colour), 60)
        if r > .06:
            inner.tag[:2 * seg] = tag(part, 'silver')                # reflector round the bulb
        for lens in (outer, inner):
            lens.V, lens.N = lens.V @ m.T + q, lens.N @ m.T
            self.pair(lens)

    def opening(self, spec, end):
        """Grille or intake: half widths below and above, edges, radius, chrome frame, bars."""
        x0, x1, y0, y1, r, frame, bars = spec
        s, base, sign = self.s, self.level(end), self.sign[end]
        x0, x1, y0, y1 = x0 * self.W, x1 * self.W, base + y0, base + y1
        tip = self.g(7, 0 if end == FRONT else 10)[2]

        f = Outline(r, lambda V: (y0 - V[:, 1], V[:, 1] - y1, np.abs(V[:, 0]) - x0 - (x1 - x0) * (V[:, 1] - y0) / (y1 - y0)))
        near = lambda: (tip - s.centres()[:, 2]) * sign < .45
        if frame and y1 - y0 < .09 and not self.far:            # a slim frame needs finer triangles to stay whole
            s.refine(near() & self.paint() & (f(s.centres()) < .04))
        for part in (BODY, BUMPER):
            hole = tag(SHELF if part == BODY else BUMPER, 'black')
            rim = tag(CHROME, 'chrome') if part == BODY else tag(BUMPER, 'gap')
            mine = lambda: near() & self.marked(tag(part, 'paint'))
            if not (mine() & (f(s.centres()) < 0)).any():
                continue
            self.fill(f, mine, rim if frame else hole)
            if frame:
                self.fill(lambda V: f(V) + frame, lambda: near() & self.marked(rim), hole)
            for k in range(bars):
                y = y0 + (y1 - y0) * (k + 1) / (bars + 1)
                self.band(lambda V: V[:, 1] - y, .005, lambda: near() & self.marked(hole) & (f(s.centres()) < 0),
                          tag(CHROME, 'chrome') if part == BODY else tag(BUMPER, 'gap'))

    def front(self):
        """Front bumper as a part of its own, the openings of nose and tail, the rear bumper's line."""
        p, s = self.p, self.s
        edge, y = p['axle_f'] + p['wheel'] * .5, self.lip + p['bumper_f']
        f = lambda V: np.maximum(V[:, 1] - y, edge - V[:, 2])
        ahead = lambda: s.centres()[:, 2] > edge
        colour = p['bumper_colour']
        self.fill(f, lambda: ahead() & (self.paint() | self.marked(tag(SHELF, 'black'))), tag(BUMPER, 'paint'))
        self.band(lambda V: V[:, 1] - y + .004, .004, lambda: ahead() & self.marked(tag(BUMPER, 'paint')))
        for spec in p['grille']:
            self.opening(spec, FRONT)
        if colour != 'paint':
            s.tag[self.marked(tag(BUMPER, 'paint'))] = tag(BUMPER, colour)
        behind = lambda: (s.centres()[:, 2] < p['axle_r'] - p['wheel'] * .5) & self.paint()
        y2 = self.deck + p['bumper_r']
        self.band(lambda V: V[:, 1] - y2, .0045, behind)
        if colour != 'paint':
            s.tag[behind() & (s.centres()[:, 1] < y2)] = tag(SHELF, colour)
        for spec in p['rear_openings']:
            self.opening(spec, REAR)

    def lid_outline(self, first, last):
        """A lid from the car's end (station 0 or 10) to the station of its hinge."""
        p, outwards = self.p, 1 if first == 0 else -1
        side = graph(self.skin.rail(5)[:, [2, 0]])
        lead, root = (graph([(v[0], v[2] * outwards) for v in self.skin.station(k)]) for k in (first, last))

        def sides(V):
            x, z = np.abs(V[:, 0]), V[:, 2] * outwards
            return x - side(V[:, 2]) + p['lid_in'], z - lead(x) + p['lid_lead'], root(x) + .035 - z
        return Outline(.09, sides)

    def lid(self, first, last):
        """The lid over the engine becomes the part 'hood'; any other is only a line."""
        s, f, outwards = self.s, self.lid_outline(first, last), 1 if first == 0 else -1
        near = lambda: (s.centres()[:, 2] * outwards > self.g(5, last)[2] * outwards - .03) & (s.normals()[:, 1] > .2)
        if (first, last) != self.lid_stations:
            self.band(f, .0045, lambda: near() & self.paint())
            return
        self.fill(f, lambda: near() & self.paint(), tag(BODY, 'gap'))
        self.fill(lambda V: f(V) + .009, lambda: near() & self.marked(tag(BODY, 'gap')) & (f(s.centres()) < 0),
                  tag(HOOD, 'paint'))
        z = self.g(7, last)[2] + .035 * outwards
        self.hinge = np.array([0, self.touch(0, 5, z, (0, -1, 0))[0][1] - .01, z])

    def engine_cover(self):
        """A rear engine's lid reaches up to the roof and carries the rear window: dark glass behind louvres."""
        top, foot = self.g(7, 7)[2], self.g(7, self.p['glass_end'])[2]
        self.pane(self.p['glass_end'], 7, (-.08, .10, .13, .07), HOOD, tag(HOOD, 'glass'))
        for z in np.linspace(top - .10, foot - .08, 6)[1:-1]:
            self.band(lambda V: V[:, 2] - z, .016, lambda: self.marked(tag(HOOD, 'glass')), tag(HOOD, 'paint'))

    def lids(self):
        """Bonnet, and boot lid or tailgate."""
        p, s, g = self.p, self.s, self.g
        self.lid(0, 3)
        if p['rear_engine']:
            self.lid(*self.lid_stations)
            self.engine_cover()
        elif p['glass_end'] < 9:
            self.lid(10, p['glass_end'])
        else:                                                   # tailgate: lines down from the rear window
            half = g(5, 9)[0] * .93
            y = self.deck + p['bumper_r']
            self.band(lambda V: np.abs(V[:, 0]) - half, .0045, lambda: (s.centres()[:, 2] < g(5, 8)[2]) & self.paint() &
                      self.at(REAR, TOP) & (s.centres()[:, 1] > y) & (s.centres()[:, 1] < g(7, 9)[1] + .05))

    def doors(self):
        p, s = self.p, self.s
        low = p['sill'] + p['door_low']
        cut = lambda V, line: V[:, 2] - line[0] - (V[:, 1] - .8) * line[1]
        for a, b in zip(p['doors'], p['doors'][1:]):
            f = Outline(.06, lambda V: (low - V[:, 1], cut(V, a), -cut(V, b), V[:, 1] - self.belt(V[:, 2]) - .3))
            self.band(f, .0045, lambda: self.at(SIDE) & self.paint() &
                      (s.centres()[:, 1] < self.belt(s.centres()[:, 2]) + .02))

    def trim(self):
        """Contrast roof, cladding, stripes, side intakes, load bed, open top."""
        p, s, g = self.p, self.s, self.g
        if p['cladding']:
            y = p['sill'] + p['cladding']
            self.fill(lambda V: V[:, 1] - y, lambda: self.at(SIDE) & self.paint(), tag(SHELF, 'black'))
        if p['roof_colour']:
            ahead = g(5, 3)[2] - .01
            f = lambda V: np.maximum(self.belt(V[:, 2]) + p['roof_from'] - V[:, 1], V[:, 2] - ahead)
            self.fill(f, lambda: (s.centres()[:, 2] < ahead + .12) & self.paint(), tag(SHELF, p['roof_colour']))
        for x, half in p['stripes']:
            for part in (BODY, HOOD):
                for side in ((1, -1) if x else (1,)):
                    self.band(lambda V: V[:, 0] * side - x, half, lambda: self.at(TOP) & self.marked(tag(part, 'paint')),
                              tag(part, 'gap'))
        for z0, z1, y0, y1, lean, r in p['side_intakes']:
            f = Outline(r, lambda V: (z0 - V[:, 2] - (V[:, 1] - y0) * lean, V[:, 2] + (V[:, 1] - y0) * lean - z1, y0 - V[:, 1], V[:, 1] - y1))
            self.fill(f, lambda: self.at(SIDE) & self.paint(), tag(SHELF, 'black'))
        if p['bed']:
            z0, z1, floor = p['bed']
            half = g(5, 9)[0] - .02
            f = Outline(.04, lambda V: (np.abs(V[:, 0]) - half, V[:, 2] - z0, z1 - V[:, 2]))
            self.sharpen(f, lambda: self.at(TOP))
            s.cut(f, self.at(TOP))
            self.remove(self.at(TOP) & (f(s.centres()) < 0))
            edge = s.rim(lambda c: (np.abs(f(c)) < .02) & (c[:, 1] > floor + .1))
            s.skirt(edge, lambda V, N: np.stack([V[:, 0], np.full(len(V), floor), V[:, 2]], 1), tag(SHELF, 'grey'))
            walls = self.marked(tag(SHELF, 'grey'))
            self.add(s.part(walls))
            self.remove(walls)
            self.add(box((0, floor - .02, (z0 + z1) / 2), (half * 2, .04, z0 - z1), 0, tag(SHELF, 'grey')))
        if p['open_top']:
            foot, head = g(7, 3), g(7, 5)
            n = unit(np.array([head[1] - foot[1], foot[2] - head[2]]))   # across the screen, to the front
            behind = lambda V: ((V[:, [2, 1]] - foot[[2, 1]]) @ n) + p['open_top']
            f = lambda V: np.maximum(behind(V), self.belt(V[:, 2]) + .012 - V[:, 1])
            zone = lambda: s.centres()[:, 2] > g(7, p['glass_end'])[2] - .02
            s.cut(f, zone())
            self.remove(zone() & (f(s.centres()) < 0))
            edge = s.rim(lambda c: (np.abs(f(c)) < .03) & (c[:, 2] < foot[2] - .05) & (c[:, 1] < self.belt(c[:, 2]) + .05))
            s.skirt(edge, lambda V, N: V * [.90, 1, 1] - [0, .16, 0], tag(INSIDE, 'tan'))

    # ------------------------------------------------------------ damage
    def dents(self):
        """Where the three dents sit, and a finer mesh there."""
        p, s = self.p, self.s
        zm = (p['axle_f'] + p['axle_r']) / 2
        self.anchors = []
        for side, z in ((1, zm + .12), (-1, zm - .42), (-1, zm + .42)):
            y = (p['sill'] + self.belt(z)) / 2 + .04
            q, n = self.touch(3 * side, y, z, (-side, 0, 0))
            self.anchors.append((q, n))
            if not self.far:
                s.refine((s.tag // 100 == BODY) & (np.linalg.norm(s.centres() - q, axis=1) < .22))

    def dent(self, i, V):
        """Movement of body points when dent i is at full weight."""
        q, n = self.anchors[i]
        d = V - q
        flat = d - np.outer(d @ n, n)
        r = np.linalg.norm(flat, axis=1) / .27
        a = np.arctan2(flat[:, 1], flat[:, 2])
        depth = np.clip(1 - r ** 2, 0, 1) ** 2 * (.055 + .016 * np.cos(3 * a + i) * np.minimum(r * 3, 1))
        return np.outer(depth * (np.abs(d @ n) < .3), -n)

    def crush(self, V):
        """Movement of bumper points when the bumper is crushed: one corner driven in, the middle sagging."""
        x = V[:, 0] / self.W
        tip = self.g(7, 0)[2]
        push = .17 * np.exp(-((x - .45) / .38) ** 2) + .02 * np.sin(x * 11 + V[:, 1] * 14)
        front = smoothstep((V[:, 2] - self.p['axle_f'] - self.p['wheel']) / (tip - self.p['axle_f'] - self.p['wheel'] + .01))
        return np.stack([.03 * np.sin(V[:, 1] * 17) * front, -.045 * np.exp(-((x - .3) / .5) ** 2) * front, -push * front], 1)
