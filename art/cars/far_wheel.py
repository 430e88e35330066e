"""Tyres and rims for the distance, with flat spokes."""
import numpy as np

from geometry import face_normals
from carmesh import join
from palette import NAMES
from solids import lathe, solid

DARK = NAMES.index('dark')


class FarWheel:
    """Turned round the x axis, outer face towards +x."""

    def __init__(self, settings, sides=14):
        self.settings, self.sides = settings, sides
        self.half = settings['tyre'] / 2                            # of the tyre's width
        self.rim_radius = settings['wheel'] * settings['rim_size']
        self.style, self.count, colour = settings['rim']
        self.metal = NAMES.index(colour)
        self.lip = self.half * .86

    def tyre(self):
        half, inner, outer = self.half, self.rim_radius, self.settings['wheel']
        wall = outer - inner
        shoulder = [(half * .93, outer - .03)] if self.sides > 14 else []
        profile = [(-half * .86, 0), (-half * .86, outer), (half * .7, outer), *shoulder, (half, inner + wall * .45),
                   (half * .75, inner - .012)]
        pieces = [lathe(profile, self.sides, NAMES.index('tyre'), 50)]
        if self.sides > 14:                             # races also show a steered wheel from behind
            pieces += [lathe([(-half * .88, inner * .62), (-half * .90, inner * .98)], 12, NAMES.index('grey')),
                       lathe([(-half * .90, 0), (-half * .88, inner * .34)], 6, NAMES.index('grey'))]
        if self.settings['white_wall']:
            band = [(half * 1.005, inner + wall * .50), (half * .955, inner + .012)]
            pieces.append(lathe(band, self.sides, NAMES.index('ivory'), 50))
        return join(pieces)

    def rim(self):
        radius = self.rim_radius
        barrel = lathe([(self.half * .9, radius + .004), (self.lip - .004, radius - .016), (-.02, radius - .03)],
                       self.sides,
                       self.metal, 45)
        back = lathe([(-.02, radius - .02), (-.019, 0)], self.sides // 2, DARK, 60)
        face = {'steel': self.pressed_disc, 'cap': self.smooth_cap}.get(self.style, self.spokes_and_hub)
        return join([barrel, back, *face()])

    # ------------------------------------------------------------ faces
    def pressed_disc(self):
        holes = [self.spoke(angle, (.018, .024), self.rim_radius * .62, self.rim_radius * .80, (.735, .665))
                 for angle in self.angles()]
        for hole in holes:
            hole.tag[:] = DARK
        return [self.dish([(.62, .80), (.74, .50), (.76, 0)], self.metal), *holes]

    def smooth_cap(self):
        ring = self.dish([(.66, .78), (.70, .62)], NAMES.index(self.settings['cap_colour']))
        return [ring, self.dish([(.70, .62), (.98, .40), (1.04, 0)], NAMES.index('chrome'), from_lip=False)]

    def spokes_and_hub(self):
        brake = lathe([(0, self.rim_radius * .64), (0, self.rim_radius * .3)], self.sides // 2, NAMES.index('disc'), 30)
        hub = lathe([(self.half * .78, .056), (self.half * .88, 0)], self.sides // 2, self.metal, 40)
        return [*self.spokes(), brake, hub]

    def spokes(self):
        if self.style == 'spoke':
            return [self.spoke(angle, (.038, .026)) for angle in self.angles()]
        if self.style == 'twin':
            return [self.spoke(angle, (.020, .014), inner=.05) for angle in self.angles(-.13, .13)]
        if self.style == 'blade':
            return [self.spoke(angle, (.030, .075), inner=.05) for angle in self.angles()]
        radius = self.rim_radius                                    # 'split' and 'mesh': each stem forks
        stems = [self.spoke(angle, (.030, .012), outer=radius * .6, faces=(.62, .72)) for angle in self.angles()]
        forks = [self.spoke(angle, (.012, .012), radius * .5, faces=(.70, .80)) for angle in self.angles(-.12, .12)]
        return stems + forks

    # ------------------------------------------------------------ their pieces
    def angles(self, *shifts):
        """Evenly round the wheel; with shifts, in shares of one step, several at each place."""
        return [2 * np.pi * (step + shift) / self.count for step in range(self.count) for shift in shifts or (0,)]

    def dish(self, shares, colour, from_lip=True):
        """A turned sheet through points in shares of half the tyre's width and of the rim's radius."""
        start = [(self.lip - .02, self.rim_radius - .02)] if from_lip else []
        profile = start + [(self.half * along, self.rim_radius * out) for along, out in shares]
        return lathe(profile, self.sides * 3 // 4, colour, 50)

    def spoke(self, angle, half_widths, inner=.04, outer=None, faces=(.62, .80)):
        """Half widths and faces (shares of half the tyre's width) are given for its inner and its outer end."""
        outer = outer or self.rim_radius - .014
        cosine, sine = np.cos(angle), np.sin(angle)
        corners = ((inner, -half_widths[0], faces[0]), (inner, half_widths[0], faces[0]),
                   (outer, half_widths[1], faces[1]), (outer, -half_widths[1], faces[1]))
        points = np.array([(self.half * face, out * cosine - aside * sine, out * sine + aside * cosine)
                           for out, aside, face in corners])
        if face_normals(points, np.array([[0, 1, 2]]))[0, 0] < 0:
            points = points[::-1]
        return solid(points, [(0, 1, 2), (0, 2, 3)], self.metal)
