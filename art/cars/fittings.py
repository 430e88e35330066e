"""What stands on the skin or behind it: mirrors, wings, wipers, seats."""
import numpy as np

from carmesh import FRONT, REAR, TOP
from geometry import face_normals, rotation, unit
from palette import BAR, BEAM, BODY, CHROME, GLASS, HOOD, INSIDE, PLATE_F, PLATE_R, SCOOP, SHELF, SPLITTER, WING, tag
from solids import box, lathe, oval, over_rings, solid, with_seam, without_underside
from thinning import thin

IN_THE_DARK = .6             # as thinning.MOST_BENT, where no blotch shows
LOWEST_PLATE = .08           # its middle over the sill: any lower, and the skin turns away under the car


class Fittings:
    """The half of Car that adds solids."""

    def outside(self):
        self.mirrors()
        self.handles()
        self.plates()
        self.exhausts()
        if not self.far:
            self.wipers()
        for kind, *sizes in self.settings['extras']:
            getattr(self, 'extra_' + kind)(*sizes)
        self.beam()

    def mirrors(self):
        settings, cage_point = self.settings, self.cage_point
        if settings['mirror']:
            dz, dy, size = settings['mirror']
            z = cage_point(5, 3)[2] - dz
            y = self.belt(z) + dy
            x = self.touch(3, y - .03, z, (-1, 0, 0))[0][0]
            part, colour = (BODY, 'paint') if settings['mirror_paint'] else (SHELF, 'black')
            housing = self.mirror_housing(tag(part, colour), tag(part, 'gap'), tag(part, 'silver'))
            housing.points = housing.points * size
            arm = [[(x + out, y + up + v, z + u) for u, v in oval(wide, .021, 4 if self.far else 6)]
                   for out, up, wide in ((-.03, -.025, .05), (.03, -.008, .028), (.08, .018, .024))]
            self.pair(housing.placed(rotation((0, 1, 0), 12), (x + .035 + .08 * size, y + .035, z)),
                      over_rings(arm, [tag(SHELF, 'black')] * 4))

    def mirror_housing(self, case, edge, glass):
        """A drop that narrows towards its tip, with the glass sunk into its back."""
        outline = oval(.092, .056, 6 if self.far else 12, 3)
        outline[:, 1] *= 1 - outline[:, 0] * 1.6
        steps = ((.056, .4), (-.03, 1), (-.03, .85)) if self.far else (
            (.062, .3), (.045, .72), (.005, 1), (-.034, 1), (-.028, .87))
        rings = [np.insert(outline * share, 2, z, axis=1) for z, share in steps]
        return over_rings(rings, [case] * (len(steps) - 1) + [edge, glass])

    def handles(self):
        """A bow over a hollow for the fingers."""
        settings = self.settings
        for _, rear_edge in zip(settings['doors'], settings['doors'][1:]) if not self.far else ():
            z = rear_edge[0] + .17
            y = self.belt(z) - .09
            on_skin = lambda along, up, out: self.touch(3, y + up, z + along, (-1, 0, 0))[0] + (out, 0, 0)
            lower = -.012                               # players look down at it, past the bow
            hollow = np.array([on_skin(0, lower, .003)]
                              + [on_skin(along, up + lower, .003) for along, up in oval(.062, .036, 12, 2.6)])
            fan = np.array([(0, 1 + (i + 1) % 12, 1 + i) for i in range(12)])
            bow = [[on_skin(along, 0, out) + (u, v, 0) for u, v in oval(.009, height, 6)] for along, out, height in
                   ((-.105, -.004, .014), (-.085, .018, .017), (-.03, .028, .015),
                    (.04, .026, .014), (.095, -.004, .012))]
            self.pair(solid(hollow, fan, tag(BODY, 'cup')), over_rings(bow, [tag(CHROME, 'chrome')] * 6, 75))

    def plates(self):
        settings = self.settings
        for part, y, end in ((PLATE_F, settings['plate_f'], FRONT), (PLATE_R, settings['plate_r'], REAR)):
            if y is None:
                continue
            outwards = self.sign[end]
            y = max(self.level(end) + y, settings['sill'] + LOWEST_PLATE)
            place, normal = self.touch(0, y, 9 * outwards, (0, 0, -outwards))
            turn = rotation((1, 0, 0), np.degrees(np.arcsin(np.clip(normal[1], -.6, .6))) * -outwards)
            self.add(box(place + [0, 0, .006 * outwards], (.44, .115, .02), 0, tag(part, 'plate'), turn),
                     box(place + [0, 0, .010 * outwards], (.34, .055, .02), 0, tag(part, 'ink'), turn))

    def exhausts(self):
        settings, half_width = self.settings, self.half_width
        self.pipes = []
        for x, y, radius in settings['exhaust']:
            y = settings['sill'] + y
            z = self.touch(x * half_width, max(y, settings['sill'] + .04), -9, (0, 0, 1))[0][2]
            sides = 8 if self.far else 16
            rolled_tip = [(-.16, .72), (-.05, .9), (.045, 1.05), (.056, .97), (.047, .86), (-.03, .7), (-.03, 0)]
            profile = [(-.14, 1), (.05, 1), (.05, .8), (-.03, 0)] if self.far else rolled_tip
            pipe = lathe([(along, radius * share) for along, share in profile], sides, tag(CHROME, 'chrome'), 60)
            pipe.tag[-sides * (1 if self.far else 3):] = tag(CHROME, 'dark')
            pipe.points[:, 2] *= 1.18
            turn = rotation((0, 1, 0), 90)
            pipe.placed(turn, (x * half_width, y, z))
            self.pipes.append((x * half_width, y, z - .055))
            self.add(pipe)

    def beam(self):
        """What shows when the bumper is off."""
        half_width, y = self.half_width, self.lip - .24
        reach, top, bottom = half_width * .675, y + .17, max(y - .17, self.settings['sill'] + .01)
        self.beam_z = z = min(self.cage_point(7, 0)[2] - .20, self.crushed_nose(reach, y - .055, y + .055) - .055)
        self.add(box((0, y, z), (reach * 2, .11, .07), 0, tag(BEAM, 'silver')),
                 box((0, (top + bottom) / 2, z - .07), (half_width, top - bottom, .05), 0, tag(BEAM, 'trim')))

    def crushed_nose(self, reach, low, high):
        """How far back the crushed bumper gets, in front of a thing of that size: it must not come through."""
        nose = self.whole.part(self.whole.centres()[:, 2] > self.settings['axle_f'])
        nose.points += self.crush(nose.points)
        hits = [nose.hit((x, y, 9), (0, 0, -1))
                for x in np.linspace(-reach, reach, 15) for y in np.linspace(low, high, 3)]
        return min(hit[0][2] for hit in hits if hit)

    def wipers(self):
        """Two arms resting on the foot of the windscreen."""
        foot, head = self.cage_point(7, 3), self.cage_point(7, 5)
        up = unit(head - foot)
        for x0, x1 in ((.06, .62), (-.56, 0)):
            ends = []
            for x, rise in ((x0, .085), (x1, .105)):
                line = self.skin.station(3)
                z = np.interp(abs(x * self.half_width), *line[np.argsort(line[:, 0])][:, [0, 2]].T) + up[2] * rise
                ends.append(self.touch(x * self.half_width, 5, z, (0, -1, 0))[0] + [0, .012, 0])
            root, tip = ends
            arm = tip - root
            aside = unit(np.cross(arm, [0, 1, 0]))
            frame = np.stack([unit(arm), np.cross(aside, unit(arm)), aside], 1)
            self.add(box((root + tip) / 2, (np.linalg.norm(arm), .012, .018), 0, tag(SHELF, 'black'), frame))

    def extra_wing(self, z, y, half, chord, colour='paint', tilt=8):
        """Rear wing on two posts; over a rear engine it opens with the lid."""
        base = self.touch(half * .55, 5, z, (0, -1, 0))[0][1]
        self.add(with_seam(box((0, y, z), (half * 2, .028, chord), .01, tag(WING, colour), rotation((1, 0, 0), tilt))))
        self.pair(box((half, y + .01, z), (.022, .13, chord * 1.1), 0, tag(WING, colour)),
                  box((half * .55, (y + base - .01) / 2, z), (.025, y - base + .01, chord * .5), 0, tag(WING, 'black')))

    def extra_lip(self, z, half, height, chord, colour='paint', rise=9):
        """Low spoiler sitting on boot or roof edge, steeper than the skin by rise degrees."""
        place, normal = self.touch(0, 5, z, (0, -1, 0))
        turn = rotation((1, 0, 0), np.degrees(np.arctan2(normal[2], normal[1])) + rise)
        bevel = min(height, chord) * .3
        self.add(box((0, place[1] + height * .35, z), (half * 2, height, chord), bevel, tag(WING, colour), turn))

    def extra_rails(self, z0, z1, x, colour='black'):
        """Roof rails."""
        for front, back in ((z0, (z0 + z1) / 2), ((z0 + z1) / 2, z1)):
            front_y, back_y = (self.touch(x * self.half_width, 5, z, (0, -1, 0))[0][1] for z in (front, back))
            tilt = np.degrees(np.arctan2(back_y - front_y, front - back))
            self.pair(
                box((x * self.half_width, (front_y + back_y) / 2 + .035, (front + back) / 2),
                    (.035, .03, front - back + .01), 0, tag(SHELF, colour), rotation((1, 0, 0), tilt)))
        for z in (z0, z1):
            self.pair(
                box((x * self.half_width, self.touch(x * self.half_width, 5, z, (0, -1, 0))[0][1] + .015, z),
                    (.035, .05, .09), 0, tag(SHELF, colour)))

    def extra_spare(self, y, radius):
        """Spare wheel on the tail."""
        z = self.touch(0, y, -9, (0, 0, 1))[0][2]
        disc = lathe([(-.02, radius * .9), (.02, radius), (.14, radius), (.18, radius * .9), (.185, radius * .6),
                      (.17, 0)], 22, tag(SHELF, 'black'), 40)
        turn = rotation((0, 1, 0), 90)
        disc.placed(turn, (0, y, z))
        self.add(disc)

    def extra_board(self, y, z0, z1, out, colour='black'):
        """Running boards between the wheels."""
        self.pair(without_underside(
            box((self.half_width * .96 + out / 2, y, (z0 + z1) / 2), (out + .12, .05, z0 - z1), .012,
                tag(SHELF, colour))))

    def extra_bar(self, end, y, half, height, depth, colour='chrome'):
        """Bumper bar in front of the skin, as old cars have."""
        outwards = 1 if end == 'front' else -1
        z = self.touch(0, y, 9 * outwards, (0, 0, -outwards))[0][2]
        part = CHROME if colour == 'chrome' else SHELF
        brackets = SHELF
        if end == 'front':                                      # it comes off with the bumper
            part = brackets = BAR
        bracket = half * .45, y, z + (depth - .14) * outwards
        self.pair(box(bracket, (.05, height * .7, .26), 0, tag(brackets, 'black')))
        self.add(box((0, y, z + depth * outwards), (half * 1.4, height, .05), .015, tag(part, colour)))
        self.pair(
            box((half * .83, y, z + (depth - .045) * outwards), (half * .36, height, .05), .015, tag(part, colour),
                rotation((0, 1, 0), 18 * outwards)))

    def extra_scoop(self, z, half, length, height, colour='gap'):
        """Air scoop on the bonnet or roof."""
        y = self.touch(0, 5, z, (0, -1, 0))[0][1]
        slope = self.touch(0, 5, z, (0, -1, 0))[1]
        part = SCOOP if z > self.cage_point(7, 3)[2] else BODY
        tilt = np.degrees(np.arctan2(slope[2], slope[1]))
        if self.has_hairlines or height > .06:
            self.add(
                box((0, y + height * .3, z), (half * 2, height, length), height * .35, tag(part, 'paint'),
                    rotation((1, 0, 0), tilt)))
        self.add(
            box((0, y + height * .38, z + length / 2), (half * 1.6, height * .5, .02), 0, tag(part, 'gap'),
                rotation((1, 0, 0), tilt)))

    def extra_splitter(self, z, half):
        """Flat lip under the nose."""
        self.add(box((0, self.settings['sill'] - .02, z - .16), (half * 2, .03, .50), 0, tag(SPLITTER, 'black')))

    def extra_skis(self, z, x):
        """Two steered runners in place of front wheels."""
        for z0, y0, z1, y1 in ((-.62, .03, .30, .03), (.30, .03, .52, .13)):
            tilt = np.degrees(np.arctan2(y1 - y0, z1 - z0))
            self.pair(
                box((x, (y0 + y1) / 2, z + (z0 + z1) / 2), (.15, .03, np.hypot(z1 - z0, y1 - y0) + .01), 0,
                    tag(SHELF, 'black'), rotation((1, 0, 0), -tilt)))
        self.pair(box((x, .20, z - .08), (.05, .34, .07), 0, tag(CHROME, 'chrome')),
                  box((x - .08, .38, z - .08), (.24, .05, .06), 0, tag(CHROME, 'chrome')))

    def extra_track(self, z, length):
        """Driven belt under the seat, with ribs."""
        radius = .17
        self.add(box((0, radius, z), (.46, radius * 2 - .02, length), .10, tag(SHELF, 'black')))
        for rib in range(7):
            self.add(box((0, .015, z + length * (rib / 6 - .5) * .78), (.48, .03, .04), 0, tag(SHELF, 'grey')))

    def extra_fin(self, z):
        y = self.touch(0, 5, z, (0, -1, 0))[0][1]
        self.add(box((0, y + .02, z), (.03, .06, .12), .01, tag(SHELF, 'black')))

    def cabin(self):
        self.floor()
        self.wheel_houses()
        self.headlining()
        if not self.settings['open_top']:
            self.door_cards()
        if self.settings['wheels'] and not self.far:
            self.add(self.bay.surround())
            self.bulkhead()
        self.dashboard_and_seats()

    def floor(self):
        settings, cage_point, half_width = self.settings, self.cage_point, self.half_width
        middle, floor = (settings['axle_f'] + settings['axle_r']) / 2, settings['sill'] + .05
        tail = cage_point(7, 10)[2] + .20
        between = settings['axle_f'] - settings['axle_r'] - 2 * (settings['wheel'] + settings['gap'])
        self.add(
            box((0, floor - .02, middle), (half_width * 1.64, .06, between), 0, tag(INSIDE, 'dark')),
            box((0, floor + .04, (self.beam_z + tail) / 2), (half_width * .88, .08, self.beam_z - tail), 0,
                tag(INSIDE, 'dark')))

    def wheel_houses(self):
        settings = self.settings
        for z in (settings['axle_f'], settings['axle_r']) if settings['wheels'] else ():
            radius, angles = settings['wheel'] + settings['gap'], np.linspace(-.5, np.pi + .5, 11)
            house = self.wheel_house(z)
            ys, zs = settings['wheel'] + (radius + .02) * np.sin(angles), z + (radius + .02) * np.cos(angles)
            points = np.vstack([[house, settings['wheel'], z], np.stack([np.full(11, house), ys, zs], 1)])
            points[1:, 1] = np.clip(points[1:, 1], settings['sill'] - .03,
                                    [self.bay.skin_height(house, along) - .04 for along in points[1:, 2]])
            triangles = np.array([(0, i, i + 1) for i in range(1, 11)])
            self.pair(
                solid(points, triangles if face_normals(points, triangles)[0, 0] > 0 else triangles[:, ::-1],
                      tag(INSIDE, 'dark')))

    def headlining(self):
        """Roof, pillars and the walls down to the door cards, as they show through the glass of the other side."""
        settings, surface = self.settings, self.surface
        if settings['open_top']:
            return
        front, rear = self.cage_point(7, 3)[2], self.cage_point(7, settings['glass_end'])[2]
        sheet_metal = ~np.isin(surface.tag // 100, (GLASS, HOOD))
        shell = surface.part(sheet_metal & self.at(TOP) if self.far else sheet_metal)
        in_cabin = shell.cut(lambda points: np.maximum.reduce(
            [self.belt(points[:, 2]) - .12 - points[:, 1], points[:, 2] - front, rear - points[:, 2]]))
        lining = shell.part(in_cabin).lining(.03)
        lining.chart[:], lining.tag[:] = TOP, tag(INSIDE, 'silver')      # pale, so that seats stand out against it
        thin(lining, .05 if self.far else .03, IN_THE_DARK)
        self.add(lining)

    def door_cards(self):
        settings = self.settings
        front, back = self.cage_point(7, 3)[2] - .36, settings['rows'][-1] - .45
        if settings['wheels']:                                     # or it would show above the rear tyre
            back = max(back, settings['axle_r'] + settings['wheel'] + settings['gap'] + .02)
        y = self.belt((front + back) / 2) - .28
        x = min(self.touch(3, y + .2, z, (-1, 0, 0))[0][0] for z in (front, (front + back) / 2, back)) - .13
        self.pair(box((x, y, (front + back) / 2), (.05, .44, front - back), 0, tag(INSIDE, 'trim')))

    def dashboard_and_seats(self):
        settings, half_width = self.settings, self.half_width
        screen_foot, floor = self.cage_point(7, 3)[2], settings['sill'] + .05
        belt = self.belt(screen_foot - .3)
        width = half_width * (1.66 if settings['open_top'] else 1.50)
        self.add(box((0, belt - .13, screen_foot - .36), (width, .20, .30), .05, tag(INSIDE, 'trim')))
        seat = floor + settings['seat']
        for row, z in enumerate(settings['rows']):
            headrest = self.roof(z - .4) > seat + .80 or settings['open_top']
            self.pair(*(piece.placed(np.eye(3), (.40 * half_width, seat, z))
                        for piece in self.seat(headrest, row == 0)))
        ring = lathe([(-.012, .165), (0, .185), (.012, .165), (-.012, .165)], 12, tag(INSIDE, 'dark'))
        turn = rotation((0, 1, 0), 90) @ rotation((0, 0, 1), 25)
        self.add(ring.placed(turn, (-.40 * half_width, belt - .04, screen_foot - .60)))

    def seat(self, headrest, in_front):
        """Around the middle of its cushion. The back has bolsters, and narrows at the shoulders."""
        half, lean = .25 * self.half_width, rotation((1, 0, 0), -12)
        cover = tag(INSIDE, self.settings['seat_colour'])
        if self.far:
            head = [box((0, .64, -.31), (.24, .14, .08), 0, cover, lean)] if headrest else []
            return [box((0, 0, .05), (half * 2, .14, .48), 0, cover),
                    box((0, .30, -.23), (half * 1.9, .54, .12), 0, cover, lean), *head]
        section = np.array([(-1, .02), (-.8, .09), (-.5, .035), (.5, .035), (.8, .09), (1, .02),
                            (.8, -.06), (-.8, -.06)])
        back = over_rings([np.insert(section * (half * wide, thick), 1, y, axis=1) for y, wide, thick in
                           ((-.26, .95, 1), (.05, 1, 1.15), (.22, .88, .8), (.28, .6, .45))], [cover] * 5, 70)
        middle = (np.abs(back.centres()[:, 0]) < half * .45) & (back.facings()[:, 2] > .5)
        back.tag[middle] = tag(INSIDE, 'cloth' if self.settings['seat_colour'] == 'seat' else 'ivory')
        cushion = over_rings([np.insert(section * (half * wide, thick), 2, z, axis=1) for z, wide, thick in
                              ((-.19, 1, .9), (.22, 1, 1.1), (.29, .85, .6))], [cover] * 4, 70)
        pieces = [back.placed(lean, (0, .30, -.23)),
                  cushion if in_front else box((0, 0, .05), (half * 2, .14, .48), 0, cover)]
        if headrest:
            in_the_open = bool(self.settings['open_top'])
            shares = ((-.075, .7), (-.055, .93), (-.03, 1), (.035, .97), (.065, .85), (.08, .6)) if in_the_open else \
                ((-.075, .7), (-.035, 1), (.045, .95), (.08, .55))
            pad = [np.insert(oval(.115 * share, .05 * share, 16 if in_the_open else 8, 3), 1, y, axis=1)
                   for y, share in shares]
            pieces.append(over_rings(pad, [cover] * (len(pad) + 1), 70).placed(lean, (0, .65, -.30)))
        return pieces

    def bulkhead(self):
        """Dark wall behind the bumper's beam: with the bumper off, nobody may see into the car."""
        settings = self.settings
        z, top = settings['axle_f'] + settings['wheel'] + settings['gap'], self.lip + settings['bumper_f']
        half = self.touch(3, top, z, (-1, 0, 0))[0][0] - .06
        z = min(z, self.crushed_nose(half, settings['sill'] + .04, top) - .01)
        self.add(
            box((0, (settings['sill'] + top) / 2, z), (half * 2, top - settings['sill'], .01), 0, tag(BEAM, 'dark')))
