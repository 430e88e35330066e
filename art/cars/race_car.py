"""The form for the race: coarse as the distant one, but its tail bears being looked at for a whole race."""
import numpy as np
from mathutils import Vector

from car import Car
from carmesh import REAR, SIDE, Outline, join
from geometry import rotation, smoothstep, unit
from occlusion import ray_tree
from palette import BODY, CHROME, INSIDE, NAMES, SHELF, TAILS, tag
from solids import box

WIDER_TRACK, LEAST_FLARE = .025, .08
STEP = .045                  # metres that the bumper stands out from the tail
LAMP_DEPTH, GLOW_RISE = .016, .010
PLATE_HALF, PLATE_DEPTH = (.262, .083), .028
LIGHT_REACH = .17           # of the brake lamps on the paint
VALANCE = .19                # height of the black part below the bumper
PIPE_RISE = .07
BOARD, HOLLOW = tag(SHELF, 'valance'), tag(BODY, 'hollow')


class RaceCar(Car):
    has_round_arches, has_hairlines, wheel_sides = True, True, 22

    def __init__(self, settings):
        self.lamp_outlines = []
        self.has_bar = any(extra[:2] == ('bar', 'rear') for extra in settings['extras'])
        self.line = settings['top'][10][1] + settings['bumper_r']
        plate = settings['plate_r']
        self.plate_in_bumper = plate is not None and plate < settings['bumper_r'] and not self.has_bar
        wider = dict(track=settings['track'] + WIDER_TRACK,
                     flare=max(settings['flare'], LEAST_FLARE - settings['hips']))
        super().__init__({**settings, **wider} if settings['wheels'] else settings, far=True)

    def band(self, outline, half, where, value=None, sharpen=True):
        """From the race's camera a true shut line would be thinner than a pixel."""
        super().band(outline, max(half, .007), where, value, sharpen)

    # ------------------------------------------------------------ cuts
    def lens(self, spec, end, part):
        self.bezel = .016 if end == REAR and spec[3] - spec[2] > .08 else Car.bezel
        outline, zone = super().lens(spec, end, part)
        if end == REAR:
            self.lamp_outlines.append(outline)
        return outline, zone

    def eye(self, end, part, colour, x, y, radius, *more, **named):
        super().eye(end, part, colour, x, y, radius, *more, **named)
        if end == REAR and radius > .03:
            middle = np.array([x * self.half_width, self.deck + y])
            self.lamp_outlines.append(
                lambda points: np.hypot(np.abs(points[:, 0]) - middle[0], points[:, 1] - middle[1]) - radius)

    def behind(self):
        return self.surface.centres()[:, 2] < self.settings['axle_r'] - self.settings['wheel'] * .5

    def tail(self):
        settings = self.settings
        if not settings['wheels']:
            return
        for outline in self.lamp_outlines:                # corners for the light to fade between
            for reach, name in ((LIGHT_REACH * .4, 'halo'), (LIGHT_REACH, 'glimmer')):
                self.surface.cut(lambda points: outline(points) - reach, self.behind() & self.paint())
                near = self.behind() & self.paint() & (outline(self.surface.centres()) < reach)
                self.surface.tag[near] = tag(BODY, name)
        half = self.half_width * .78
        valance = Outline(.05, lambda points: (points[:, 1] - settings['sill'] - VALANCE, np.abs(points[:, 0]) - half))
        on_skin = lambda: self.behind() & self.at(REAR, SIDE) & (self.surface.tag // 100 != INSIDE)
        self.fill(valance, on_skin, BOARD)
        if settings['plate_r'] is not None and not self.has_bar:
            middle = self.deck + settings['plate_r']
            hollow = Outline(.03, lambda points: (np.abs(points[:, 0]) - PLATE_HALF[0],
                                                  np.abs(points[:, 1] - middle) - PLATE_HALF[1]))
            sheet_metal = lambda: on_skin() & np.isin(self.surface.tag // 100, (BODY, SHELF))
            self.fill(hollow, sheet_metal, HOLLOW)
            # Or the shade in it would creep over the tail
            for reach, name in ((.05, 'halo'), (.09, 'glimmer')):
                self.surface.cut(lambda points: hollow(points) - reach, on_skin() & self.paint())
                self.surface.tag[on_skin() & self.paint() & (hollow(self.surface.centres()) < reach)] = tag(BODY, name)

    def lamp_light(self, points, colours):
        lamps = join([self.surface, *self.extra])
        red = lamps.part(np.isin(lamps.tag, (tag(TAILS, 'red'), tag(TAILS, 'glow'))))
        tree = ray_tree(red.points, red.triangles)
        away = np.array([tree.find_nearest(Vector(point))[3] for point in points])
        around = np.clip(1 - away / LIGHT_REACH, 0, 1) ** 1.5 * .7
        return np.select([colours == NAMES.index('glow'), colours == NAMES.index('red')], [1, .8], around)

    def tolerance(self):
        return np.where(self.surface.points[:, 2] < self.settings['axle_r'] + .2, .005, super().tolerance())

    # ------------------------------------------------------------ relief, on the thinned skin
    def relief(self):
        """Moves whole regions of the tail out or in; walls join them to the rest."""
        if not self.settings['wheels']:
            return
        surface, arch = self.surface, self.arch(self.settings['axle_r'])
        out = lambda depth: lambda points, normals: points + normals * (1, 0, 1) * depth
        fading = lambda points, normals: points + normals * (1, 0, 1) * STEP * smoothstep(arch(points) / .16)[:, None]
        centres = surface.centres()
        behind_and_below = (centres[:, 2] < self.settings['axle_r']) & (centres[:, 1] < self.line - .006)
        bumper = behind_and_below & self.at(REAR, SIDE) & \
            np.isin(surface.tag // 100, (BODY, SHELF)) & ~self.marked(BOARD, HOLLOW)
        if not self.has_bar:
            colour = self.settings['bumper_colour']
            surface.lift(bumper, fading, tag(BODY if colour == 'paint' else SHELF, colour))
        if not self.plate_in_bumper:
            surface.lift(self.marked(HOLLOW), lambda points, _: points + (0, 0, PLATE_DEPTH), HOLLOW)
        surface.lift(surface.tag // 100 == TAILS, out(-LAMP_DEPTH), tag(BODY, 'gap'))
        surface.lift(self.marked(tag(TAILS, 'glow')), out(GLOW_RISE), tag(TAILS, 'red'))

    # ------------------------------------------------------------ what stands on it
    def plates(self):
        before = len(self.extra)
        super().plates()
        for solid in self.extra[before:]:
            if solid.points[0, 2] < 0 and not self.plate_in_bumper:
                solid.points[:, 2] += -.02 if self.has_bar else PLATE_DEPTH     # old cars carry it on a bracket

    def exhausts(self):
        before = len(self.extra)
        super().exhausts()
        moves = [np.array((0, PIPE_RISE if y < PIPE_RISE else 0, -STEP)) for _, y, _ in self.settings['exhaust']]
        for pipe, move in zip(self.extra[before:], moves):
            pipe.points += move
        self.pipes = [place + move for place, move in zip(self.pipes, moves)]

    def outside(self):
        super().outside()
        settings = self.settings
        if not settings['wheels'] or self.has_bar:
            return
        self.garnish()
        if settings['backlight'] and not settings['rear_engine'] and not settings['open_top']:
            self.high_lamp()
            if settings['glass_end'] == 9:
                self.rear_wiper()

    def garnish(self):
        """A grip over the plate, with its lamps."""
        if self.settings['plate_r'] is None or self.plate_in_bumper:
            return
        place, normal = self.touch(0, self.deck + self.settings['plate_r'] + PLATE_HALF[1] + .016, -9, (0, 0, 1))
        turn = rotation((1, 0, 0), np.degrees(np.arcsin(np.clip(normal[1], -.6, .6))))
        self.add(box(place - (0, 0, .012), (PLATE_HALF[0] * 2.15, .034, .04), .01, tag(CHROME, 'chrome'), turn))

    def on_rear_window(self, x, share):
        """Point and normal, from the foot of the glass (0) to its head (1)."""
        foot, head = self.cage_point(7, self.settings['glass_end']), self.cage_point(7, 7)
        return self.touch(x, 5, foot[2] + (head[2] - foot[2]) * share, (0, -1, 0))

    def high_lamp(self):
        place, normal = self.on_rear_window(0, .93)
        turn = rotation((1, 0, 0), np.degrees(np.arctan2(normal[2], normal[1])))
        self.add(box(place + normal * .006, (.30, .022, .032), 0, tag(TAILS, 'red'), turn))

    def rear_wiper(self):
        ends = [self.on_rear_window(x, share)[0] for x, share in ((0, .10), (.34, .24))]
        arm = ends[1] - ends[0]
        along = unit(arm)
        aside = unit(np.cross(along, self.on_rear_window(.17, .17)[1]))
        frame = np.stack([along, np.cross(aside, along), aside], 1)
        self.add(box(sum(ends) / 2 + frame[:, 1] * .015, (np.linalg.norm(arm), .016, .022), 0,
                     tag(SHELF, 'black'), frame),
                 box(ends[0] + frame[:, 1] * .012, (.07, .03, .06), 0, tag(SHELF, 'black'), frame))
