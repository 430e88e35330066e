"""Tyres and rims, as close views show them."""
import numpy as np

from carmesh import join
from drilled import drilled_ring
from palette import NAMES
from solids import lathe, solid

DARK, METAL_SHADE = NAMES.index('dark'), NAMES.index('rimdark')
LUG_CIRCLE, LUG_HOLE, LUGS = .070, .0185, 4      # metres; the game seats its nails in these holes
PLATE, CAP = .098, .046                          # radii of the hub's face, and of the cap in its middle


class Wheel:
    """Turned round the x axis, outer face towards +x. Along the axis it is measured in halves of the tyre's width."""

    def __init__(self, settings):
        self.settings = settings
        self.half, self.outer = settings['tyre'] / 2, settings['wheel']
        self.radius = settings['wheel'] * settings['rim_size']
        self.style, self.count, colour = settings['rim']
        self.rim_metal = NAMES.index(colour)
        self.metal = NAMES.index('chrome') if self.style == 'cap' else self.rim_metal
        self.plate = {'steel': .70, 'cap': .90}.get(self.style, .64)     # where the hub's face lies

    # ------------------------------------------------------------ rubber
    def tyre(self):
        """A tread of lugs with cuts between them, round shoulders, and a wall that bulges out to a rib at the rim. Its
        back is closed: a steered wheel shows it under the car's nose."""
        wall, lugs = self.outer - self.radius, 30
        at = lambda along, down: (self.half * along, self.outer - wall * down)
        tread = lathe([at(-.96, .30), at(-.74, 0), at(-.07, 0), at(.07, 0), at(.70, 0), at(.90, .065)],
                      2 * lugs, NAMES.index('tyre'), 50)
        rows = tread.tag.reshape(-1, 2 * lugs, 2)
        rows[1, ::2] = rows[3, 1::2] = rows[4, 1::2] = NAMES.index('tread')
        rows[2] = rows[1, 1::2] = rows[3, ::2] = rows[4, ::2] = DARK
        narrow_cuts(tread, lugs)
        side = lathe([at(.88, .05), at(.97, .19), at(1, .45), at(.94, .82), at(.84, 1.04)], 40,
                     NAMES.index('tyre'), 50)
        back = lathe([(self.half * -.92, 0), at(-.92, .2)], 20, DARK)
        white_wall = [lathe([at(1.008, .46), at(.995, .68), at(.938, .86)], 40, NAMES.index('ivory'), 50)]
        return join([tread, side, back, *(white_wall if self.settings['white_wall'] else ())])

    # ------------------------------------------------------------ metal
    def rim(self):
        face = {'steel': self.pressed_disc, 'cap': self.smooth_cap}.get(self.style, self.spokes)
        return join([self.barrel(), *face(), *self.hub()])

    def barrel(self):
        """A rolled lip, and the dark behind it."""
        at = lambda along, down: (self.half * along, self.radius - down)
        lip = lathe([at(.83, -.008), at(.93, -.004), at(.945, .005), at(.90, .014), at(.76, .020)],
                    40, self.rim_metal, 50)
        well = lathe([at(.79, .012), (-.02, self.radius - .034), (-.02, 0)], 20, self.rim_metal, 45)
        well.tag[40:] = DARK
        return join([lip, well])

    def hub(self):
        """A face with sunken holes for the lugs round a cap."""
        x = self.half * self.plate
        points, triangles, floors = drilled_ring(x, PLATE - .003, CAP, LUG_CIRCLE, LUG_HOLE, LUGS, .022)
        face = solid(points, triangles, self.metal, 50)
        face.tag[-floors:] = DARK
        return [face, lathe([(x - .03, PLATE + .006), (x - .004, PLATE + .002), (x, PLATE - .003)],
                            5 * LUGS, self.metal, 60),
                lathe([(x, CAP), (x + .010, CAP - .002), (x + .013, CAP - .010)], 16, self.metal, 50),
                lathe([(x + .013, CAP - .010), (x + .012, 0)], 16, METAL_SHADE, 50)]

    def pressed_disc(self):
        # Rust is painted at the corners of the triangles: rings within the disc give it patches, not rays.
        disc = self.dish([(.60, .84), (.69, .72), (.72, .58), (self.plate - .02, .40), (self.plate - .02, .25)],
                         self.metal)
        return [disc, *map(self.hole, self.angles())]

    def smooth_cap(self):
        ring = self.dish([(.66, .78), (.70, .62)], NAMES.index(self.settings['cap_colour']))
        return [ring, self.dish([(.70, .62), (.80, .57), (.88, .48), (.88, .40)], self.metal, from_lip=False)]

    def spokes(self):
        radius = self.radius
        brake = lathe([(0, radius * .70), (0, radius * .34)], 20, NAMES.index('disc'), 30)
        return [brake, *self.arms()]

    def arms(self):
        if self.style == 'spoke':
            return [self.arm(angle, (.036, .026, .024)) for angle in self.angles()]
        if self.style == 'twin':
            return [self.arm(angle, (.020, .016, .015)) for angle in self.angles(-.13, .13)]
        if self.style == 'blade':
            return [self.arm(angle, (.026, .044, .066)) for angle in self.angles()]
        spread = self.radius * np.sin(np.pi / self.count * .42)
        if self.count > 12:                                     # wires, which cross one another
            return [self.arm(angle, (.0045, .004, .004), leans=(side * -.02, side * spread * 1.6))
                    for angle in self.angles() for side in (-1, 1)]
        stem = self.radius * .62                                # 'split' and 'mesh': each stem forks
        stems = [self.arm(angle, (.026, .021, .018), outer=stem) for angle in self.angles()]
        return stems + [self.arm(angle, (.010, .010, .012), stem - .03, leans=(side * .009, side * spread))
                        for angle in self.angles() for side in (-1, 1)]

    # ------------------------------------------------------------ their pieces
    def angles(self, *shifts):
        """Evenly round the wheel; with shifts, in shares of one step, several at each place."""
        return [2 * np.pi * (step + shift) / self.count for step in range(self.count) for shift in shifts or (0,)]

    def dish(self, shares, colour, from_lip=True):
        """A turned sheet through points in shares of half the tyre's width and of the rim's radius."""
        start = [(self.half * .80, self.radius - .018)] if from_lip else []
        profile = start + [(self.half * along, self.radius * out) for along, out in shares]
        return lathe(profile, 30, colour, 50)

    def arm(self, angle, half_widths, inner=PLATE - .012, outer=None, leans=(0, 0)):
        """A spoke with sloping flanks, from the hub up to the rim's lip. `leans`: how far aside its two ends lie."""
        outer = outer or self.radius - .014
        rows = []
        for half_width, out, lean in zip(half_widths, np.linspace(inner, outer, 3), np.linspace(*leans, 3)):
            share = max(out - PLATE, 0) / (self.radius - PLATE)
            face = self.half * (self.plate - .03 + (.80 - self.plate) * share ** 1.6)
            for aside, sunk in ((-1.25, .034), (-.72, 0), (.72, 0), (1.25, .034)):
                rows.append((face - sunk, out, lean + half_width * aside))
        x, out, aside = np.array(rows).T
        points = np.stack([x, out * np.cos(angle) - aside * np.sin(angle),
                           out * np.sin(angle) + aside * np.cos(angle)], 1)
        quads = [(row * 4 + i, row * 4 + i + 4, row * 4 + i + 5, row * 4 + i + 1) for row in range(2) for i in range(3)]
        return solid(points, [corner for a, b, c, d in quads for corner in ((a, b, c), (a, c, d))], self.metal, 28)

    def hole(self, angle):
        """A dark patch that lies on the slope of a pressed disc."""
        corners = 12
        around = np.linspace(0, 2 * np.pi, corners, endpoint=False)
        y = self.radius * (.70 * np.cos(angle) + .095 * np.cos(around))
        z = self.radius * (.70 * np.sin(angle) + .095 * np.sin(around))
        x = self.half * np.interp(np.hypot(y, z) / self.radius, (.58, .72, .84), (.72, .69, .60)) + .003
        return solid(np.stack([x, y, z], 1), [(0, i, i + 1) for i in range(1, corners - 1)], DARK)


def narrow_cuts(tread, lugs):
    """Turns the corners of every other facet towards each other."""
    angles = np.arctan2(tread.points[:, 2], tread.points[:, 1])
    place = np.round(angles * lugs / np.pi)
    turn = np.where(place % 2 == 0, 1, -1) * np.pi / lugs * .32
    for rows in (tread.points, tread.normals):
        y, z = rows[:, 1].copy(), rows[:, 2].copy()
        rows[:, 1], rows[:, 2] = y * np.cos(turn) - z * np.sin(turn), y * np.sin(turn) + z * np.cos(turn)
