"""Tyres and rims."""
import numpy as np

from carmesh import join
from geometry import face_normals
from palette import NAMES
from solids import blade, lathe, solid

DARK, TREAD = NAMES.index('dark'), NAMES.index('tread')


class Wheel:
    """Turned round the x axis, outer face towards +x. The distant form has fewer sides and flat spokes."""

    def __init__(self, settings, far):
        self.settings, self.far = settings, far
        self.sides = 14 if far else 44
        self.half = settings['tyre'] / 2                            # of the tyre's width
        self.rim_radius = settings['wheel'] * settings['rim_size']
        self.style, self.count, colour = settings['rim']
        self.metal = NAMES.index(colour)
        self.lip = self.half * .86

    def tyre(self):
        half, inner, outer = self.half, self.rim_radius, self.settings['wheel']
        wall = outer - inner
        widest, bead = (half, inner + wall * .45), (half * .75, inner - .012)
        if self.far:
            profile = [(-half * .86, outer), (half * .7, outer), widest, bead]
        else:
            profile = [(-half * .95, outer * .9), (-half * .72, outer), (-half * .07, outer), (half * .07, outer),
                       (half * .66, outer - .001), (half * .92, outer - .02), widest, bead]
        tyre = lathe(profile, self.sides, NAMES.index('tyre'), 50)
        if not self.far:
            self.cut_tread(tyre)
        if not self.settings['white_wall']:
            return tyre
        band = [(half * 1.005, inner + wall * .50), (half * .955, inner + .012)]
        return join([tyre, lathe(band, self.sides, NAMES.index('ivory'), 50)])

    def cut_tread(self, tyre):
        """Every other facet is a block, the next a groove, and each row is a facet further: that costs no triangle."""
        rows = tyre.tag.reshape(-1, self.sides, 2)
        rows[2] = DARK
        rows[1, ::2], rows[1, 1::2] = TREAD, DARK
        rows[3, 1::2], rows[3, ::2] = TREAD, DARK
        rows[4, 1::2] = TREAD

    def rim(self):
        half, radius = self.half, self.rim_radius
        edge = [(half * .9, radius + .004)] if self.far else [(half * .80, radius + .006), (self.lip, radius)]
        barrel = lathe(edge + [(self.lip - .004, radius - .016), (-.02, radius - .03)], self.sides, self.metal, 45)
        back = lathe([(-.02, radius - .02), (-.019, 0)], min(self.sides // 2, 16), DARK, 60)
        face = {'steel': self.pressed_disc, 'cap': self.smooth_cap}.get(self.style, self.spokes_and_hub)
        return join([barrel, back, *face()])

    # ------------------------------------------------------------ faces
    def pressed_disc(self):
        # Rust is painted at the corners of the triangles: rings within the disc give it patches, not rays.
        middle = [] if self.far else [(.748, .36), (.753, .22), (.757, .10)]
        disc = self.dish([(.62, .80), (.74, .50), *middle, (.76, 0)], self.metal)
        return [disc, *map(self.hole, self.angles())]

    def smooth_cap(self):
        ring = self.dish([(.66, .78), (.70, .62)], NAMES.index(self.settings['cap_colour']))
        return [ring, self.dish([(.70, .62), (.98, .40), (1.04, 0)], NAMES.index('chrome'), from_lip=False)]

    def spokes_and_hub(self):
        half, radius = self.half, self.rim_radius
        brake = lathe([(0, radius * .64), (0, radius * .3)], self.sides // 2, NAMES.index('disc'), 30)
        hub = [(half * .45, .062), (half * .78, .056), (half * .86, .042), (half * .88, 0)]
        return [*self.spokes(), brake, lathe(hub[1::2] if self.far else hub, min(self.sides // 2, 14), self.metal, 40)]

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
        return lathe(profile, min(self.sides * 3 // 4, 28), colour, 50)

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
        return solid(points, [(0, 1, 2), (0, 2, 3)], self.metal) if self.far else blade(points, .035, self.metal)

    def hole(self, angle):
        """A dark patch that lies on the slope of a pressed disc."""
        radius, corners = self.rim_radius, 10
        if self.far:
            patch = self.spoke(angle, (.018, .024), radius * .62, radius * .80, (.735, .665))
            patch.tag[:] = DARK
            return patch
        around = np.linspace(0, 2 * np.pi, corners, endpoint=False)
        y = radius * (.68 * np.cos(angle) + .11 * np.cos(around))
        z = radius * (.68 * np.sin(angle) + .11 * np.sin(around))
        x = self.half * np.interp(np.hypot(y, z) / radius, (.50, .80), (.74, .62)) + .003
        return solid(np.stack([x, y, z], 1), [(0, i, i + 1) for i in range(1, corners - 1)], DARK)
