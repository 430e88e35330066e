"""The wings, bonnets and splitters that are for sale. Each design is made anew for every car, in the car's frame."""
from functools import partial

import numpy as np

from finishes import BLUE, BODY, CARBON, FOG_LAMP, GOLD, GREEN, ORANGE, POLISHED, RED, VIOLET, VOID, WEAVE, WHITE
from hull import loft
from shapes import group, lathe, skin, tube

UP = (0, 1, 0)
LIFT = .007          # of what lies flat on the skin


def both_sides(solid):
    return group(solid, solid.scaled(-1, 1, 1))


def plate(outline, x, thickness, paint):
    """Stands along the car; the outline is given as (z, y)."""
    return skin([[(x + side * thickness / 2, y, z) for z, y in outline] for side in (-1, 1)], [paint])


# ---------------------------------------------------------------- wings

# Along the chord from the leading edge, and up, both in chords: the tail kicks up.
AIRFOIL = np.array([(0, 0), (.06, .07), (.30, .10), (.70, .16), (1, .31), (1, .24), (.68, .02),
                    (.30, -.06), (.06, -.05)])


def blade(half, chord, paint, tips):
    """Its leading edge runs through the origin, bowed a little. The outer ends take the paint `tips`."""
    shares = np.array([-1, -.86, -.45, 0, .45, .86, 1])
    rings = [[(share * half, up * chord - .022 * share ** 2, -along * chord) for along, up in AIRFOIL]
             for share in shares]
    return skin(rings, [tips] + [paint] * 4 + [tips])


def wing_post(hull, x, z, top, chord):
    """Leans back from a foot that follows the skin."""
    front, back = z + .07, z - .06
    outline = [(front, hull.height(x, front) - .01), (z - .01, top), (z - .01 - chord * .38, top + .006),
               (back, hull.height(x, back) - .01)]
    foot = skin([[(x + dx * width, dy, along) for dx, dy in ((-1, -.01), (-.7, .014), (.7, .014), (1, -.01))]
                 for along, width in ((front + .025, .018), (z, .032), (back - .015, .022))], [CARBON] * 2)
    return group(plate(outline, x, .022, CARBON), hull.draped(foot))


def wing(hull, rise, span, chord, accent, plates=None, plate_height=0.0, flap=False):
    """`span` is a share of the car's width; `plates` the paint of the end plates."""
    z, seat_half = hull.wing_seat()
    half, post = hull.half_width * span, seat_half * .56
    if hull.wing_is_on_roof():
        rise, half = .045 + rise * .5, min(half, seat_half * 1.22)
    half = min(half, seat_half * 1.6)
    top, lead = hull.height(0, z) + rise, z + .04
    pieces = [blade(half, chord, BODY, BODY if plates else accent)]
    if flap:
        pieces.append(blade(half, chord * .5, CARBON, accent).turned(pitch=16).moved(0, chord * .30, -chord * .80))
    if plates:
        tail = -chord * (1.36 if flap else 1.1)
        outline = [(.025, -.05), (.01, .02), (tail * .55, plate_height),
                   (tail - .02, plate_height + .012), (tail, -.03),
                   (tail * .6, -.065)]
        stripe = [(tail * .55, plate_height), (tail - .02, plate_height + .012), (tail - .017, plate_height - .014),
                  (tail * .42, plate_height - .026)]
        pieces += [both_sides(plate(outline, half, .014, plates)),
                   both_sides(plate(stripe, half, .022, accent if plates is CARBON else WHITE))]
    return group(group(*pieces).moved(0, top, lead), both_sides(wing_post(hull, post, z, top - .008, chord)))


# ---------------------------------------------------------------- bonnets

class Bonnet:
    """Places on the lid are shares: across from -1 to 1, along from 0 at the windscreen to 1 at the nose."""

    def __init__(self, hull):
        self.hull = hull
        self.back, self.front, self.half = hull.bonnet()

    def sheet(self, rows, paints):
        """Rows of (across, height in metres, along)."""
        points = [[(x * self.half, y, self.back + (self.front - self.back) * z) for x, y, z in row] for row in rows]
        return self.hull.draped(loft(points, paints, UP))

    def bulge(self, accent, back=BODY):
        """A power dome with a pinstripe along each foot. It runs out at both ends, or decals would break there."""
        def row(along, height, width):
            lift = LIFT if height else .002
            section = ((1.13, min(lift, .003)), (1.04, lift), (.86, height * .85 + lift), (.45, height + lift))
            right = [(x * width, y, along) for x, y in section]
            return [(-x, y, z) for x, y, z in right] + right[::-1]
        steps = ((0, 0, .46), (.12, .015, .46), (.25, .04, .45), (.4, .055, .43), (.6, .045, .39), (.8, .02, .35),
                 (1, 0, .30))
        return self.sheet([row(*step) for step in steps], [accent, BODY, *[back] * 3, BODY, accent])

    def painted_bulge(self, accent):
        return self.bulge(accent, accent)

    def band(self, left, right, paints, lift):
        across = np.linspace(left, right, len(paints) + 1)
        return self.sheet([[(x * (1 - .14 * along), lift, along) for x in across]
                           for along in np.linspace(-.03, 1.04, 9)],
                          paints)

    def bands(self, accent):
        return both_sides(group(self.band(.065, .255, [WHITE], LIFT + .008),
                                self.band(.04, .28, [accent], LIFT + .004)))

    def panel(self, accent):
        return group(self.band(-.52, .52, [CARBON, WEAVE] * 3 + [CARBON], LIFT),
                     both_sides(self.band(.52, .555, [accent], LIFT)))

    def gills(self, accent):
        """Three louvres on each side, over a dark opening in a coloured frame."""
        inner, outer, first, step = .60, .93, .16, .13

        def patch(margin, lift, paint):
            alongs = np.linspace(first - margin, first + 3 * step + margin, 4)
            return self.sheet([[(inner - margin, lift, along), (outer + margin, lift, along)]
                               for along in alongs], [paint])

        def louvre(start):
            steps = ((start, .010), (start + step * .55, .030), (start + step * .58, .010))
            return self.sheet([[(inner, .010, along), (inner + .03, y, along),
                                (outer - .03, y, along), (outer, .010, along)]
                               for along, y in steps], [BODY] * 3)
        return both_sides(group(patch(.022, LIFT - .002, accent), patch(0, LIFT + .002, VOID),
                                *(louvre(first + step * index) for index in range(3))))

    MOUTH = .62          # of the scoop, along the lid

    def arc(self, along, rise, width):
        """From side to side over the scoop."""
        right = [(x * width, y * rise + .002, along) for x, y in ((1, 0), (.92, .7), (.72, .96), (.3, 1))]
        return [(-x, y, z) for x, y, z in right] + right[::-1]

    def scoop(self, height):
        """Rises towards the nose."""
        return self.sheet([self.arc(.06, .006, .25), self.arc(.2, height * .5, .29), self.arc(.42, height * .9, .33),
                           self.arc(self.MOUTH - .03, height, .34)], [BODY] * 7)

    def mouth(self, accent, height):
        """Of the scoop, with a coloured lip."""
        front, arc = self.MOUTH, self.arc
        lip = [arc(front - .03, height, .34), arc(front, height, .34), arc(front + .004, height * .8, .30)]
        throat = [arc(front - .004, height * .85, .31), arc(front, 0, .31)]
        return group(self.sheet(lip, [accent] * 7), self.sheet(throat, [VOID] * 7))

    def pins(self):
        pin = lathe([(-.004, .026), (.009, .024), (.010, .009), (.022, .008)], POLISHED, 8, 0).upright()
        return both_sides(self.hull.draped(pin.moved(self.half * .66, 0, self.back + (self.front - self.back) * .80)))


def bonnet(hull, accent, bulge=None, pattern=(), gills=False, scoop=0.0):
    """What the car's decals spare; and by name what they run over as they do over the lid itself, and what gives way to
    them."""
    lid = Bonnet(hull)
    spared, covered = [lid.pins()], [bulge(lid, accent)] if bulge else []
    if gills:
        spared.append(lid.gills(accent))
    if scoop:
        spared.append(lid.mouth(accent, scoop))
        covered.append(lid.scoop(scoop))
    layers = {'lid': covered, 'flat_pattern': [piece(lid, accent) for piece in pattern]}
    return group(*spared), {name: group(*solids) for name, solids in layers.items() if solids}


# ---------------------------------------------------------------- splitters

LOWEST = .07         # metres: the body may be let down by six centimetres


def lip_top(hull):
    return max(hull.settings['sill'] - .035, LOWEST + .025)


def lip_reach(reach, share):
    """Less towards the wheels."""
    return reach * (1 - .55 * share ** 4)


def lip(hull, reach, accent):
    """Follows the nose from arch to arch, under a painted chin."""
    shares, chin, top = np.linspace(-1, 1, 19), hull.settings['sill'] + .05, lip_top(hull)
    rings = []
    for share, point, outwards in zip(shares, *hull.nose(chin, shares)):
        out = lip_reach(reach, share)
        section = ((-.03, chin + .01), (.004, top + .012), (out - .016, top + .003),
                   (out, top - .004), (out, top - .025),
                   (-.12, top - .025))
        rings.append([point * (1, 0, 1) + outwards * away + (0, y, 0) for away, y in section])
    return loft(rings, [BODY, CARBON, accent, accent, CARBON], (0, 0, 1))


def fog_lamp(hull, reach):
    (point,), _ = hull.nose(hull.settings['sill'] + .10, [.40])
    pod = lathe([(-.09, .025), (-.01, .052), (.008, .054, POLISHED), (.012, .044, FOG_LAMP), (.024, .02)],
                CARBON, 12, 0)
    return pod.turned(yaw=-90).moved(point[0], lip_top(hull) + .055, point[2] + reach * .5)


def fence(hull, reach, accent):
    """An upright fin at the lip's end."""
    shares, top = np.linspace(.74, 1, 4), lip_top(hull)
    rings = []
    for share, height, point, outwards in zip(shares, (.012, .06, .10, .12),
                                              *hull.nose(hull.settings['sill'] + .05, shares)):
        foot = point * (1, 0, 1) + outwards * lip_reach(reach, share)
        rings.append([foot + outwards * away + (0, y, 0) for away, y in
                      ((.004, top - .025), (.008, top + height), (-.006, top + height), (-.016, top - .025))])
    return skin(rings, [accent] * 3)


def stay(hull, reach):
    """A rod from the bumper down to the lip."""
    top = hull.settings['sill'] + .15
    share = hull.beside_mouth(top, .30)
    (high,), _ = hull.nose(top, [share])
    (low,), (outwards,) = hull.nose(hull.settings['sill'] + .05, [share])
    foot = low * (1, 0, 1) + outwards * (lip_reach(reach, share) - .025) + (0, lip_top(hull), 0)
    return tube([high - (0, 0, .02), foot], .007, POLISHED, 5, 1)


def canard(hull, height, accent):
    """A dive plane on the bumper's corner, climbing towards the wheel."""
    rings, low = [], hull.settings['sill'] + height
    root, tip = hull.beside_mouth(low, .60), .95
    for along, climb, out in ((0, 0, .008), (.34, .008, .06), (.69, .028, .085), (1, .06, .075)):
        (point,), (outwards,) = hull.nose(low + climb, [root + (tip - root) * along])
        rings.append([point + outwards * away + (0, y, 0)
                      for away, y in ((-.02, .008), (out, .010), (out, -.002), (-.02, -.012))])
    blade = skin(rings, [CARBON] * 3)
    return blade.repainted(accent, lambda x, y, z: y > np.median(y))


def splitter(hull, reach, accent, lamps=False, fences=False, stays=False, canards=0):
    extras = [fog_lamp(hull, reach)] if lamps else []
    extras += [fence(hull, reach, accent)] if fences else []
    extras += [stay(hull, reach)] if stays else []
    extras += [canard(hull, .12 + .08 * index, accent) for index in range(canards)]
    return group(lip(hull, reach, accent), *map(both_sides, extras))


# ---------------------------------------------------------------- what is for sale, by part id

BONNETS = {
    '10001': partial(bonnet, accent=GREEN, bulge=Bonnet.painted_bulge),
    '10002': partial(bonnet, accent=ORANGE, bulge=Bonnet.bulge, gills=True),
    '10003': partial(bonnet, accent=BLUE, pattern=[Bonnet.bands], gills=True),
    '10004': partial(bonnet, accent=RED, gills=True, scoop=.085),
    '10005': partial(bonnet, accent=VIOLET, pattern=[Bonnet.panel], scoop=.10),
    '10006': partial(bonnet, accent=GOLD, pattern=[Bonnet.panel, Bonnet.bands], gills=True, scoop=.115),
}

OTHERS = {
    '20001': partial(wing, rise=.09, span=.74, chord=.23, accent=GREEN),
    '20002': partial(wing, rise=.12, span=.77, chord=.24, accent=ORANGE, plates=CARBON, plate_height=.085),
    '20003': partial(wing, rise=.15, span=.80, chord=.25, accent=ORANGE, plates=ORANGE, plate_height=.10),
    '20004': partial(wing, rise=.19, span=.84, chord=.27, accent=BLUE, plates=CARBON, plate_height=.12),
    '20005': partial(wing, rise=.22, span=.87, chord=.24, accent=RED, plates=RED, plate_height=.15, flap=True),
    '20006': partial(wing, rise=.26, span=.90, chord=.26, accent=VIOLET, plates=CARBON, plate_height=.17, flap=True),
    '20007': partial(wing, rise=.30, span=.93, chord=.28, accent=VIOLET, plates=VIOLET, plate_height=.19, flap=True),
    '20008': partial(wing, rise=.34, span=.97, chord=.31, accent=GOLD, plates=GOLD, plate_height=.22, flap=True),

    '110001': partial(splitter, reach=.055, accent=GREEN, lamps=True),
    '110002': partial(splitter, reach=.08, accent=ORANGE, lamps=True, fences=True),
    '110003': partial(splitter, reach=.10, accent=BLUE, fences=True),
    '110004': partial(splitter, reach=.125, accent=RED, fences=True, stays=True),
    '110005': partial(splitter, reach=.145, accent=VIOLET, fences=True, stays=True, canards=1),
    '110006': partial(splitter, reach=.17, accent=GOLD, fences=True, stays=True, canards=2),
}
