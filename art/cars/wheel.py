"""Tyres and rims."""
import numpy as np

from carmesh import join
from geometry import face_normals
from palette import NAMES
from solids import blade, lathe, solid


def wheel(p, far):
    """Tyre and rim round the x axis, outer face towards +x. The distant form has fewer sides and flat spokes."""
    sides = 14 if far else 32
    R, w = p['wheel'], p['tyre'] / 2
    r = R * p['rim_size']
    kind, count, colour = p['rim']
    col, dark = NAMES.index(colour), NAMES.index('dark')
    wall = [(-w * .85, r), (-w, r + (R - r) * .4), (-w * .86, R - .012), (-w * .5, R), (w * .5, R), (w * .86, R - .012), (w, r + (R - r) * .45)]
    bead = [(w * .9, r + .004), (w * .75, r - .012)]
    tyre = lathe([(-w * .86, R), (w * .7, R), wall[-1], bead[-1]] if far else wall[1:] + bead, sides, NAMES.index('tyre'), 50)
    if p['white_wall']:
        band = lathe([(w * 1.005, r + (R - r) * .50), (w * .955, r + .012)], sides, NAMES.index('ivory'), 50)
        tyre = join([tyre, band])
    L = w * .86
    barrel = [(w * .80, r + .006), (L, r), (L - .004, r - .016), (-.02, r - .03)]
    parts = [lathe([(w * .9, r + .004), *barrel[2:]] if far else barrel, sides, col, 45),
             lathe([(-.02, r - .02), (-.019, 0)], sides // 2, dark, 60)]

    def spoke(a, w0, w1, r0=.04, r1=None, x0=.62, x1=.80, depth=.035, tag_=col):
        r1 = r1 or r - .014
        c, s = np.cos(a), np.sin(a)
        pts = np.array([(w * x, q * c - h * s, q * s + h * c) for q, h, x in ((r0, -w0, x0), (r0, w0, x0), (r1, w1, x1), (r1, -w1, x1))])
        if face_normals(pts, np.array([[0, 1, 2]]))[0, 0] < 0:
            pts = pts[::-1]
        return solid(pts, [(0, 1, 2), (0, 2, 3)], tag_) if far else blade(pts, depth, tag_)
    turn = lambda i, n=count: 2 * np.pi * i / n
    if kind == 'spoke':
        parts += [spoke(turn(i), .038, .026) for i in range(count)]
    elif kind == 'twin':
        parts += [spoke(turn(i + d), .020, .014, r0=.05) for i in range(count) for d in (-.13, .13)]
    elif kind in ('split', 'mesh'):
        parts += [spoke(turn(i), .030, .012, r1=r * .6, x1=.72) for i in range(count)]
        parts += [spoke(turn(i + d), .012, .012, r0=r * .5, x0=.70) for i in range(count) for d in (-.12, .12)]
    elif kind == 'blade':
        parts += [spoke(turn(i), .030, .075, r0=.05) for i in range(count)]
    elif kind == 'steel':                                           # pressed disc with holes
        parts.append(lathe([(L - .02, r - .02), (w * .62, r * .80), (w * .74, r * .50), (w * .76, 0)], sides * 3 // 4, col, 50))
        parts += [spoke(turn(i), .018, .024, r * .62, r * .80, .735, .665, .001, dark) for i in range(count)]
    elif kind == 'cap':                                             # smooth cap, as old cars have
        parts.append(lathe([(L - .02, r - .02), (w * .66, r * .78), (w * .70, r * .62)], sides * 3 // 4, NAMES.index(p['cap_colour']), 50))
        parts.append(lathe([(w * .70, r * .62), (w * .98, r * .40), (w * 1.04, 0)], sides * 3 // 4, NAMES.index('chrome'), 50))
    if kind not in ('steel', 'cap'):
        parts.append(lathe([(0, r * .64), (0, r * .3)], sides // 2, NAMES.index('disc'), 30))
        hub = [(w * .45, .062), (w * .78, .056), (w * .86, .042), (w * .88, 0)]
        parts.append(lathe(hub[1::2] if far else hub, sides // 2, col, 40))
    return tyre, join(parts)
