"""One car out of one row of settings: the skin is cut into parts, solids are added, dents are placed."""
import numpy as np

from bay import Bay
from carmesh import FRONT, Outline, REAR, SIDE, TOP, every_other, graph
from cockpit import take_roof_off
from fittings import Fittings
from geometry import smoothstep, unit
from palette import BODY, BUMPER, CHROME, GLASS, HOOD, INSIDE, LAMPS, NAMES, SHELF, TAILS, tag
from skin import Skin
from solids import box, lathe, with_seam, without_underside

DENT_RADIUS, DENT_DEPTH = .28, .072
LOWEST_DENT = .26       # its middle over the sill: any lower, and the rust beside it runs on under the car
# The folds of a dent: angle, distance from its middle, and how steeply the metal rises from them (a ridge: falls).
FOLDS = ((8, 0, .22), (68, .02, .13), (128, -.035, -.09))


class Car(Fittings):
    """Cuts the skin into parts and adds what is not skin."""
    bezel = .009            # width of the dark rim of a lamp
    has_round_arches = False
    has_hairlines = False   # lines thinner than a pixel of the yard's camera, which makes rows of dots of them
    wheel_sides = 14        # of the distant form

    def __init__(self, settings, far):
        """`far`: the distant form, without shut lines, wipers, handles and what lies under the lid."""
        self.settings, self.far, self.extra = settings, far, []
        self.has_round_arches = self.has_round_arches or not far
        self.has_hairlines = self.has_hairlines or not far
        self.skin = Skin(settings)
        self.cage_point = cage_point = self.skin.at
        self.surface = self.skin.surface
        self.whole = self.surface.part(np.ones(len(self.surface.triangles), bool))
        self.half_width = settings['width'] / 2
        self.lip, self.deck = settings['top'][0][1], settings['top'][10][1]   # heights of bonnet lip and boot edge
        self.sign = {FRONT: 1, REAR: -1}
        self.belt, self.edge = (lambda z, line=graph(self.skin.rail(rail)[:, [2, 1]]): line(z) for rail in (4, 5))
        low, high = cage_point(5, settings['glass_end'])[2], cage_point(5, 3)[2]
        self.roof = lambda z: self.edge(np.clip(z, low, high))  # roof edge from windscreen foot to rear window foot
        self.surface.tag[:] = tag(BODY, 'paint')
        self.lid_stations = (10, 7) if settings['rear_engine'] else (0, 3)
        if settings['wheels']:
            self.bay = Bay(settings, self.whole, self.lid_outline(*self.lid_stations))
            self.arches()
        self.windows()
        self.lamps()
        self.front()
        self.lids()
        self.doors()
        self.trim()
        self.rocker()
        self.tail()
        if settings['bed']:
            self.load_bed()
        if settings['open_top']:
            take_roof_off(self)
        self.outside()
        self.cabin()
        self.dents()

    # ------------------------------------------------------------ marking
    def at(self, *charts):
        return np.isin(self.surface.chart, charts)

    def marked(self, *tags):
        return np.isin(self.surface.tag, tags)

    def paint(self):
        return self.marked(tag(BODY, 'paint'))

    def fill(self, outline, where, value):
        """Gives the inside of an outline a new tag. where() picks triangles, and is asked again after the cut."""
        self.sharpen(outline, where)
        self.surface.cut(outline, where())
        self.surface.tag[where() & (outline(self.surface.centres()) < 0)] = value

    def sharpen(self, outline, where):
        if isinstance(outline, Outline):
            at_corner = where() & outline.corners(self.surface.centres())
            if at_corner.any():
                self.surface.refine(at_corner)

    def mitre(self, outline, first, second, where):
        """Cuts across the round corner between two sides of an outline, so that a line cannot skip it."""
        def inside_corner(points):
            sides = outline.sides(points)
            return sides[first] + outline.r, sides[second] + outline.r

        def near():
            corners = np.stack(inside_corner(self.surface.points), 1)[self.surface.triangles]
            return where() & (corners.max(1) > -.01).all(1) & (corners.min(1) < outline.r + .01).all(1)
        for angle in np.radians((0, 30, 60, 90)):
            self.surface.cut(lambda points: np.stack(inside_corner(points), 1) @ (np.sin(angle), -np.cos(angle)),
                             near())

    def band(self, outline, half, where, value=None, sharpen=True):
        """Gives a strip along an outline a new tag; without one it turns dark, as a shut line."""
        if self.far and half < .006:
            return
        if sharpen:
            self.sharpen(outline, where)
        self.surface.cut(lambda points: outline(points) - half, where())
        self.surface.cut(lambda points: outline(points) + half, where())
        on_line = where() & (np.abs(outline(self.surface.centres())) < half)
        gap_of_same_part = self.surface.tag[on_line] // 100 * 100 + NAMES.index('gap')
        self.surface.tag[on_line] = gap_of_same_part if value is None else value

    def add(self, *solids):
        self.extra.extend(solids)

    def pair(self, *solids):
        """Each solid and its mirror image."""
        for right in solids:
            self.add(right, right.mirrored())

    def touch(self, x, y, z, towards):
        """Point and normal where a ray meets the uncut skin."""
        hit = self.whole.hit((x, y, z), towards)
        if hit is None:
            raise ValueError('car %s: no skin at x %.2f y %.2f z %.2f' % (self.settings['id'], x, y, z))
        return hit

    # ------------------------------------------------------------ cuts, in order
    def arch(self, z, grow=0.0):
        settings = self.settings
        radius = settings['wheel'] + settings['gap']

        def outline(points):
            up = points[:, 1] - settings['wheel']
            return np.where(up > 0, np.hypot(points[:, 2] - z, up), np.abs(points[:, 2] - z) + up * .12) - radius - grow
        return outline

    def wheel_house(self, z):
        """How far from the middle the wheel houses of an axle end: beside the engine bay, or right behind the tyre,
        where no seat stands out of them."""
        if z * self.bay.outwards > 0:
            return self.bay.half_width + .008
        return self.half_width - self.settings['tyre'] + self.settings['track'] - .03

    def arches(self):
        settings, surface = self.settings, self.surface
        outer = lambda: np.abs(surface.centres()[:, 0]) > self.half_width * .6
        for z in (settings['axle_f'], settings['axle_r']):
            outline = self.arch(z)
            if settings['arch_trim']:
                self.fill(self.arch(z, settings['arch_trim']), lambda: self.at(SIDE) & outer() & self.paint(),
                          tag(SHELF, 'black'))
            if self.has_round_arches:                             # the skin's own triangles would make corners
                surface.refine(self.at(SIDE) & outer() & (np.abs(outline(surface.centres())) < .03))
            surface.remove(surface.cut(outline, self.at(SIDE) & outer()))
            edge = surface.rim(lambda centres: (np.abs(outline(centres)) < .02) &
                               (np.abs(centres[:, 0]) > self.half_width * .6))
            inwards = lambda points, _: np.column_stack([np.sign(points[:, 0]) * self.wheel_house(z), points[:, 1:]])
            surface.skirt(every_other(edge) if self.has_round_arches else edge, inwards, tag(INSIDE, 'dark'))

    def hairline(self, width):
        return width if self.has_hairlines else 0

    def frame_width(self, width):
        """Of a window. The distant form's has to be seen."""
        return width if self.has_hairlines else max(width, .030)

    def windows(self):
        settings, surface, cage_point = self.settings, self.surface, self.cage_point
        front = cage_point(5, 3)[2] - .04
        z_foot, z_top = settings['c_pillar']
        foot, top = np.array([z_foot, self.belt(z_foot)]), np.array([z_top, self.roof(z_top)])
        back = unit(np.array([top[1] - foot[1], foot[0] - top[0]]))
        steep = lambda z: (self.roof(z + .02) - self.roof(z - .02)) / .04

        def sides(points):
            z, y = points[:, 2], points[:, 1]
            return (self.belt(z) + settings['sill_gap'] - y,
                    (y - self.roof(z)) / np.sqrt(1 + steep(z)**2) + settings['pillar'],
                    -((points[:, [2, 1]] - foot) @ back), z - front)
        side = Outline(settings['glass_r'], sides)
        frame = tag(CHROME, 'chrome') if settings['chrome_windows'] else tag(BODY, 'gap')
        above = lambda: self.at(SIDE) & (surface.centres()[:, 1] > self.belt(surface.centres()[:, 2]) - .03)
        self.fill(side, lambda: above() & self.paint(), frame)
        self.fill(lambda points: side(points) + self.frame_width(settings['frame']),
                  lambda: above() & self.marked(frame), tag(GLASS, 'glass'))
        for z, half in settings['posts']:
            self.band(lambda points: points[:, 2] - z + (points[:, 1] - 1) * .08, half,
                      lambda: above() & self.marked(tag(GLASS, 'glass')), tag(BODY, 'gap'))
        self.pane(3, 5, settings['screen'], BODY, tag(GLASS, 'glass'))
        if settings['backlight'] and not settings['rear_engine']:
            self.pane(settings['glass_end'], 7, settings['backlight'], BODY, tag(GLASS, 'glass'))

    def pane_outline(self, low, high, margin):
        """Windscreen or rear window between two stations, measured along the middle line of the glass."""
        cage_point = self.cage_point
        foot = cage_point(7, low)
        up = unit(cage_point(7, high) - foot)
        along = lambda point: (point - foot) @ up
        lower, upper = (graph([(point[0], along(point)) for point in self.skin.station(station)])
                        for station in (low, high))
        z = sorted((cage_point(5, low)[2], cage_point(5, high)[2]))
        edge = graph([(along(point), point[0]) for point in self.skin.rail(5) if z[0] - .01 < point[2] < z[1] + .01])

        def sides(points):
            x, height = np.abs(points[:, 0]), along(points)
            return lower(x) + margin[0] - height, height - upper(x) + margin[1], x - edge(height) + margin[2]
        return Outline(margin[3], sides)

    def pane(self, low, high, margin, part, glass):
        surface, cage_point = self.surface, self.cage_point
        outline = self.pane_outline(low, high, margin)
        zone = lambda: self.at(TOP, REAR) & ((surface.centres()[:, 2] > cage_point(7, 6)[2]) == (low == 3))
        self.fill(outline, lambda: zone() & self.marked(tag(part, 'paint')), tag(part, 'gap'))
        self.fill(lambda points: outline(points) + self.frame_width(.016),
                  lambda: zone() & self.marked(tag(part, 'gap')), glass)

    def lamps(self):
        settings = self.settings
        for spec, inlays, end, part in ((settings['lamp'], settings['lamp_in'], FRONT, LAMPS),
                                        (settings['tail'], settings['tail_in'], REAR, TAILS)):
            outline = zone = None
            if spec:
                outline, zone = self.lens(spec, end, part)
            for kind, colour, *sizes in inlays:
                if kind == 'eye':
                    self.eye(end, part, colour, *sizes)
                elif kind == 'inset':
                    self.fill(lambda points: outline(points) + self.hairline(sizes[0]), zone, tag(part, colour))
                elif kind == 'line':                    # a light strip inside the rim: upper, lower, inner or whole
                    which = {
                        'low': lambda centres: centres[:, 1] < self.mid,
                        'high': lambda centres: centres[:, 1] > self.mid,
                        'all': lambda centres: centres[:, 1] > -9
                    }[sizes[2]]
                    self.surface.cut(lambda points: outline(points) + sizes[0], zone())
                    self.surface.cut(lambda points: outline(points) + sizes[1], zone())
                    centres = self.surface.centres()
                    self.surface.tag[zone() & (outline(centres) < -sizes[0]) & (outline(centres) > -sizes[1])
                                     & which(centres)] = tag(part, colour)
                elif kind == 'stripe':                  # a level stripe: height, half width
                    self.band(lambda points: points[:, 1] - self.level(end) - sizes[0], sizes[1],
                              lambda: zone() & (outline(self.surface.centres()) < -.012), tag(part, colour))

    def level(self, end):
        return self.lip if end == FRONT else self.deck

    def lens(self, spec, end, part):
        """Cuts the pair of lamps into nose or tail; they wrap round the corner as far as reach."""
        surface, sign, base = self.surface, self.sign[end], self.level(end)
        tip = self.cage_point(7, 0 if end == FRONT else 10)[2]
        x_in, reach, y0, y1, rise0, rise1, lean, corner_radius = spec
        self.mid = base + (y0 + y1) / 2
        depth = lambda points: (tip - points[:, 2]) * sign

        outwards = lambda points: np.abs(points[:, 0]) - x_in * self.half_width + .6 * np.maximum(depth(points) - .1, 0)

        def sides(points):
            out, y = outwards(points), points[:, 1] - base
            return y0 + rise0 * out - y, y - y1 - rise1 * out, -out + (y - y0) * lean, depth(points) - reach
        outline = Outline(corner_radius, sides)
        near = lambda: depth(surface.centres()) < reach + .1
        if y1 - y0 < .11:  # a slim lamp would slip between the points of the skin: lay some along its middle
            surface.cut(lambda points: points[:, 1] - self.mid - (rise0 + rise1) / 2 * outwards(points),
                        near() & (outline(surface.centres()) < .12))
        self.fill(outline, lambda: near() & self.paint(), tag(BODY, 'gap'))
        base_tag = tag(part, 'lampbox' if end == FRONT else 'red')
        self.fill(lambda points: outline(points) + self.hairline(self.bezel),
                  lambda: near() & self.marked(tag(BODY, 'gap')), base_tag)
        return outline, lambda: near() & (self.surface.tag // 100 == part)

    def eye(self, end, part, colour, x, y, radius, ring='chrome', forward=1.2, proud=0.0):
        """A round lamp set on the skin."""
        sign = self.sign[end]
        place, normal = self.touch(x * self.half_width, self.level(end) + y, 9 * sign, (0, 0, -sign))
        normal = unit(normal + [0, 0, forward * sign])
        side = unit(np.cross([0, 1, 0], normal))
        frame = np.stack([normal, np.cross(side, normal), side], 1)
        large = radius > .06
        segments = (18 if large else 10) if self.far else (22 if large else 14)
        outer = lathe([(-.05 - radius * .8, radius * .96), (proud + .008, radius), (proud + .003, radius * .84)],
                      segments, tag(part, ring), 40)
        dome = [(proud + .008 + radius * .14, radius * .56), (proud + .012 + radius * .26, 0)]
        has_dome = large or not self.far
        inner = lathe([(proud + .003, radius * .84)] + (dome if has_dome else [(proud + .012, 0)]),
                      segments, tag(part, colour), 60)
        if has_dome and colour in ('lens', 'clear'):
            inner.tag[:2 * segments] = tag(part, 'silver' if large else 'lampbox')       # reflector round the bulb
        self.pair(outer.placed(frame, place), inner.placed(frame, place))

    def opening(self, spec, end):
        """Grille or intake: half widths below and above, edges, radius, chrome frame, bars."""
        x0, x1, y0, y1, corner_radius, frame, bars = spec
        surface, base, sign = self.surface, self.level(end), self.sign[end]
        x0, x1, y0, y1 = x0 * self.half_width, x1 * self.half_width, base + y0, base + y1
        tip = self.cage_point(7, 0 if end == FRONT else 10)[2]

        def sides(points):
            x, y, _ = points.T
            return y0 - y, y - y1, np.abs(x) - x0 - (x1 - x0) * (y - y0) / (y1 - y0)
        outline = Outline(corner_radius, sides)
        near = lambda: (tip - surface.centres()[:, 2]) * sign < .45
        if frame and y1 - y0 < .09 and not self.far:            # a slim frame needs finer triangles to stay whole
            surface.refine(near() & self.paint() & (outline(surface.centres()) < .04))
        for part in (BODY, BUMPER):
            hole = tag(SHELF if part == BODY else BUMPER, 'black')
            rim = tag(CHROME, 'chrome') if part == BODY else tag(BUMPER, 'gap')
            mine = lambda: near() & self.marked(tag(part, 'paint'))
            if not (mine() & (outline(surface.centres()) < 0)).any():
                continue
            self.fill(outline, mine, rim if frame else hole)
            if frame:
                self.fill(lambda points: outline(points) + frame, lambda: near() & self.marked(rim), hole)
            for bar in range(bars):
                y = y0 + (y1 - y0) * (bar + 1) / (bars + 1)
                self.band(lambda points: points[:, 1] - y, .005,
                          lambda: near() & self.marked(hole) & (outline(surface.centres()) < 0),
                          tag(CHROME, 'chrome') if part == BODY else tag(BUMPER, 'gap'))

    def front(self):
        """Front bumper as a part of its own, the openings of nose and tail, the rear bumper's line."""
        settings, surface = self.settings, self.surface
        edge, y = settings['axle_f'] + settings['wheel'] * .5, self.lip + settings['bumper_f']
        outline = lambda points: np.maximum(points[:, 1] - y, edge - points[:, 2])
        ahead = lambda: surface.centres()[:, 2] > edge
        colour = settings['bumper_colour']
        self.fill(outline, lambda: ahead() & (self.paint() | self.marked(tag(SHELF, 'black'))), tag(BUMPER, 'paint'))
        self.band(lambda points: points[:, 1] - y + .004, .004, lambda: ahead() & self.marked(tag(BUMPER, 'paint')))
        for spec in settings['grille']:
            self.opening(spec, FRONT)
        if colour != 'paint':
            surface.tag[self.marked(tag(BUMPER, 'paint'))] = tag(BUMPER, colour)
        behind = lambda: (surface.centres()[:, 2] < settings['axle_r'] - settings['wheel'] * .5) & self.paint()
        rear_line = self.deck + settings['bumper_r']
        self.band(lambda points: points[:, 1] - rear_line, .0045, behind)
        if colour != 'paint':
            self.fill(lambda points: points[:, 1] - rear_line, behind, tag(SHELF, colour))
        for spec in settings['rear_openings']:
            self.opening(spec, REAR)

    def lid_outline(self, first, last):
        """A lid from the car's end (station 0 or 10) to the station of its hinge."""
        settings, outwards = self.settings, 1 if first == 0 else -1
        side = graph(self.skin.rail(5)[:, [2, 0]])
        lead, root = (graph([(point[0], point[2] * outwards) for point in self.skin.station(station)])
                      for station in (first, last))

        def sides(points):
            x, z = np.abs(points[:, 0]), points[:, 2] * outwards
            beside_lamps = settings['lid_taper'] * smoothstep((z - lead(0) + .70) / .35)
            return (x - side(points[:, 2]) + settings['lid_in'] + beside_lamps,
                    z - lead(x) + settings['lid_lead'], root(x) + .035 - z)
        return Outline(.09, sides)

    def lid(self, first, last):
        """The lid over the engine becomes the part 'hood'; any other is only a line."""
        surface, outline, outwards = self.surface, self.lid_outline(first, last), 1 if first == 0 else -1
        start = self.cage_point(5, last)[2] * outwards - .03
        near = lambda: (surface.centres()[:, 2] * outwards > start) & (surface.facings()[:, 1] > .2)
        if (first, last) != self.lid_stations:
            self.band(outline, .0045, lambda: near() & self.paint())
            return
        self.fill(outline, lambda: near() & self.paint(), tag(BODY, 'gap'))
        self.fill(lambda points: outline(points) + self.hairline(.009),
                  lambda: near() & self.marked(tag(BODY, 'gap')) & (outline(surface.centres()) < 0), tag(HOOD, 'paint'))
        # A lid that wraps far round the windscreen turns about its corners, or they would dip into the bay.
        z = self.cage_point(7, last)[2] + (.035 - self.settings['hinge_back']) * outwards
        self.hinge = np.array([0, self.touch(0, 5, z, (0, -1, 0))[0][1] - .01, z])

    def engine_cover(self):
        """A rear engine's lid reaches up to the roof and carries the rear window: dark glass behind louvres."""
        top, foot = self.cage_point(7, 7)[2], self.cage_point(7, self.settings['glass_end'])[2]
        self.pane(self.settings['glass_end'], 7, (-.08, .10, .13, .07), HOOD, tag(HOOD, 'glass'))
        for z in np.linspace(top - .10, foot - .08, 6)[1:-1]:
            self.band(lambda points: points[:, 2] - z, .016, lambda: self.marked(tag(HOOD, 'glass')),
                      tag(HOOD, 'paint'))

    def lids(self):
        """Bonnet, and boot lid or tailgate."""
        settings, surface, cage_point = self.settings, self.surface, self.cage_point
        self.lid(0, 3)
        if settings['rear_engine']:
            self.lid(*self.lid_stations)
            self.engine_cover()
        elif settings['glass_end'] < 9:
            self.lid(10, settings['glass_end'])
        else:                                                   # tailgate: lines down from the rear window
            half = cage_point(5, 9)[0] * .93
            low, high = self.deck + settings['bumper_r'], cage_point(7, 9)[1] + .05

            def tail():
                _, y, z = surface.centres().T
                return (z < cage_point(5, 8)[2]) & (y > low) & (y < high) & self.paint() & self.at(REAR, TOP)
            self.band(lambda points: np.abs(points[:, 0]) - half, .0045, tail)

    def doors(self):
        for front_edge, rear_edge in zip(self.settings['doors'], self.settings['doors'][1:]):
            self.door(front_edge, rear_edge)

    def door(self, front_edge, rear_edge):
        """An edge is its z at a height of 0.8, and its lean."""
        low = self.settings['sill'] + self.settings['door_low']

        def sides(points):
            _, y, z = points.T
            ahead_of = lambda edge: z - edge[0] - (y - .8) * edge[1]
            return low - y, ahead_of(front_edge), -ahead_of(rear_edge), y - self.belt(z) - .3

        def flank():
            _, y, z = self.surface.centres().T
            return self.at(SIDE) & self.paint() & (y < self.belt(z) + .02)
        outline = Outline(.06, sides)
        if not self.far:
            for edge in (1, 2):
                self.mitre(outline, 0, edge, flank)
        self.band(outline, .0045, flank, sharpen=False)

    def trim(self):
        """Cladding, contrast roof, stripes and side intakes."""
        settings, surface, cage_point = self.settings, self.surface, self.cage_point
        if settings['cladding']:
            y = settings['sill'] + settings['cladding']
            self.fill(lambda points: points[:, 1] - y, lambda: self.at(SIDE) & self.paint(), tag(SHELF, 'black'))
        if settings['roof_colour']:
            ahead = cage_point(5, 3)[2] - .01
            outline = lambda points: np.maximum(
                self.belt(points[:, 2]) + settings['roof_from'] - points[:, 1], points[:, 2] - ahead)
            self.fill(outline, lambda: (surface.centres()[:, 2] < ahead + .12) & self.paint(),
                      tag(SHELF, settings['roof_colour']))
        for x, half in settings['stripes']:
            for part in (BODY, HOOD):
                for side in ((1, -1) if x else (1,)):
                    self.band(lambda points: points[:, 0] * side - x, half,
                              lambda: self.at(TOP) & self.marked(tag(part, 'paint')), tag(part, 'stripe'))
        for z0, z1, y0, y1, lean, corner_radius in settings['side_intakes']:
            def sides(points):
                _, y, z = points.T
                return z0 - z - (y - y0) * lean, z + (y - y0) * lean - z1, y0 - y, y - y1
            outline = Outline(corner_radius, sides)
            self.fill(outline, lambda: self.at(SIDE) & self.paint(), tag(SHELF, 'black'))

    def rocker(self):
        """A dull black strip where the skin turns under the car: paint would glitter there."""
        if not self.far and self.settings['wheels']:
            self.fill(lambda points: points[:, 1] - self.settings['sill'] - .012, lambda: self.at(SIDE) & self.paint(),
                      tag(BODY, 'gap'))

    def tail(self):
        """For the form that is seen from behind."""

    def tolerance(self):
        """How far the skin of the distant form may be off, in metres."""
        return .014

    def relief(self):
        """The same, once the skin is thinned."""

    def lamp_light(self, points, colours):
        """How much red falls on points when the car brakes. `colours` are their numbers in the palette."""
        return np.zeros(len(points))

    def load_bed(self):
        settings, surface, cage_point = self.settings, self.surface, self.cage_point
        z0, z1, floor = settings['bed']
        half = cage_point(5, 9)[0] - .02
        outline = Outline(.04, lambda points: (np.abs(points[:, 0]) - half, points[:, 2] - z0, z1 - points[:, 2]))
        self.sharpen(outline, lambda: self.at(TOP))
        surface.cut(outline, self.at(TOP))
        surface.remove(self.at(TOP) & (outline(surface.centres()) < 0))
        edge = surface.rim(lambda centres: (np.abs(outline(centres)) < .02) & (centres[:, 1] > floor + .1))
        surface.skirt(edge, lambda points, _: points * [1, 0, 1] + [0, floor, 0], tag(SHELF, 'grey'))
        walls = self.marked(tag(SHELF, 'grey'))
        self.add(surface.part(walls))
        surface.remove(walls)
        self.add(with_seam(without_underside(
            box((0, floor - .02, (z0 + z1) / 2), (half * 2, .04, z0 - z1), 0, tag(SHELF, 'grey')))))

    # ------------------------------------------------------------ damage
    def dents(self):
        """Where the three dents sit, and a finer mesh there."""
        settings, surface = self.settings, self.surface
        middle = (settings['axle_f'] + settings['axle_r']) / 2
        self.anchors = []
        for side, z in ((1, middle + .12), (-1, middle - .42), (-1, middle + .42)):
            y = max((settings['sill'] + self.belt(z)) / 2 + .04, settings['sill'] + LOWEST_DENT)
            place, normal = self.touch(3 * side, y, z, (-side, 0, 0))
            self.anchors.append((place, normal))
            if not self.far:
                self.crease(len(self.anchors) - 1)

    def crease(self, number):
        """Lays points along both sides of each fold, so that the shading breaks there."""
        surface, place = self.surface, self.anchors[number][0]
        near = lambda reach: (surface.tag // 100 == BODY) & (np.linalg.norm(surface.centres() - place, axis=1) < reach)
        surface.refine(near(.22) & self.paint())
        for fold in range(len(FOLDS)):
            for side in (-.005, .005):
                surface.cut(lambda points: self.from_folds(number, points)[:, fold] - side, near(DENT_RADIUS * .85))

    def from_folds(self, number, points):
        """How far the points lie to the side of each fold of that dent."""
        offset = (points - self.anchors[number][0])[:, [2, 1]]
        angles = np.radians([angle + 25 * number for angle, _, _ in FOLDS])
        return offset @ np.array([-np.sin(angles), np.cos(angles)]) - [aside for _, aside, _ in FOLDS]

    def dent(self, number, points):
        """Movement of body points when that dent is at full weight: a bowl, broken into facets by its folds."""
        place, normal = self.anchors[number]
        offset = points - place
        reach = np.linalg.norm(offset - np.outer(offset @ normal, normal), axis=1) / DENT_RADIUS
        facets = np.maximum(DENT_DEPTH - np.abs(self.from_folds(number, points)) @ [slope for _, _, slope in FOLDS], 0)
        return np.outer(smoothstep((1 - reach) / .55) * facets * (np.abs(offset @ normal) < .3), -normal)

    def crush(self, points):
        """Movement of bumper points when the bumper is crushed: one corner driven in, the middle sagging."""
        x = points[:, 0] / self.half_width
        tip = self.cage_point(7, 0)[2]
        push = .17 * np.exp(-((x - .45) / .38) ** 2) + .02 * np.sin(x * 11 + points[:, 1] * 14)
        front = smoothstep((points[:, 2] - self.settings['axle_f'] - self.settings['wheel']) /
                           (tip - self.settings['axle_f'] - self.settings['wheel'] + .01))
        return np.stack(
            [.03 * np.sin(points[:, 1] * 17) * front, -.045 * np.exp(-((x - .3) / .5)**2) * front, -push * front], 1)
