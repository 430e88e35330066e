"""The three boxes that turn and open in the shop and for the timed gift."""
import numpy as np

from paints import BLUE, GOLD, LAMP, MATT, NAVY, PLASTIC, RED, STEEL, TEAL, WHITE, Paint
from prop import Part, Prop
from shapes import arc, block, group, pictogram, rod, slab, tube

WIDTH, DEPTH, HEIGHT, WALL = 1.2, .84, .56, .07
LID_HEIGHT = .34
HINGE = (0, HEIGHT, DEPTH / 2)
BAND_X, BAND_WIDTH = .38, .14
SEEN_FROM = (-.5, .5, -1)
RIBBON = Paint('#FFC425', PLASTIC)


def coins_inside():
    coin = rod(0, .035, .095, Paint('#FFD23C', MATT), sides=14, bevel=.008).upright()
    random = np.random.default_rng(3)
    heap = (coin.turned(random.uniform(-25, 25), 0, random.uniform(-25, 25))
            .moved(x, HEIGHT - .08 + random.uniform(0, .06), z)
            for x in np.linspace(-.42, .42, 6) for z in np.linspace(-.24, .24, 4))
    return group(block(WIDTH - 2 * WALL, .02, DEPTH - 2 * WALL, Paint('#FFF0A8', LAMP)).moved(y=HEIGHT - .1), *heap)


def tub(paint):
    """Four walls and a floor, open at the top."""
    long_wall = block(WIDTH, HEIGHT, WALL, paint, .025).moved(0, HEIGHT / 2, (WALL - DEPTH) / 2)
    short_wall = block(WALL, HEIGHT, DEPTH, paint, .025).moved((WIDTH - WALL) / 2, HEIGHT / 2)
    return group(long_wall.on_both_faces(), short_wall.on_both_faces(),
                 block(WIDTH - WALL, WALL, DEPTH - WALL, paint).moved(y=WALL / 2))


def vault(width, paint, proud=0.0):
    """A piece of a chest's round lid, standing so far proud of it."""
    bow = arc(1, 0, 180, 15)[:, :2] * (DEPTH / 2 + .02 + proud, LID_HEIGHT - .08 + proud) + (0, .08)
    outline = [(bow[0][0], -proud / 2), *bow, (bow[-1][0], -proud / 2)]
    return slab(outline, width, paint, .01, .012, 1).turned(yaw=90).moved(y=HEIGHT)


def badge(sign, paint):
    disc = rod(0, .06, .19, STEEL, sides=28, bevel=.012).turned(yaw=90)
    face = rod(0, .07, .155, WHITE, sides=28).turned(yaw=90)
    whole = group(disc, face, pictogram(sign, .22, paint).moved(z=-.078))
    return whole.moved(0, HEIGHT - .22, -DEPTH / 2).on_both_faces()


def chest(paint, sign):
    rivet = rod(0, .025, .025, STEEL, sides=10, bevel=.008).turned(yaw=90)
    band = group(block(BAND_WIDTH, HEIGHT, .04, RIBBON, .012).moved(y=HEIGHT / 2),
                 *(rivet.moved(0, y, -.015) for y in (.18, HEIGHT - .1)))
    bands = group(*(band.moved(x, 0, -DEPTH / 2) for x in (-BAND_X, BAND_X))).on_both_faces()
    foot = block(WIDTH + .07, .1, DEPTH + .07, NAVY, .025).moved(y=.04)
    grip = tube([(0, .38, -.17), (.08, .3, -.15), (.09, .27, 0), (.08, .3, .15), (0, .38, .17)], .028, STEEL)
    grip = grip.moved(WIDTH / 2).on_both_faces()
    top = HEIGHT + LID_HEIGHT
    handle = tube([(-.2, top - .03), (-.19, top + .1), (0, top + .13), (.19, top + .1), (.2, top - .03)], .04, NAVY)
    lid = group(vault(WIDTH + .04, paint), handle,
                *(vault(BAND_WIDTH, RIBBON, .02).moved(x) for x in (-BAND_X, BAND_X)))
    return box(group(tub(paint), bands, foot, grip, badge(sign, paint)), lid)


def bow():
    loop = tube([(0, 0), (.12, .17), (.3, .26), (.4, .15), (.27, .03), (0, 0)], .04, RIBBON).scaled(1, 1, 2.4)
    return group(loop.turned(yaw=20).on_both_faces(), loop.scaled(.72).turned(yaw=110).on_both_faces(),
                 block(.17, .14, .2, GOLD, .05).moved(y=.04))


def box(body, lid):
    return Prop([Part('Body', body), Part('Treasure', coins_inside()), Part('Lid', lid, HINGE)], SEEN_FROM)


def gift_box():
    """A present with a bow."""
    ribbon_width, lid_height = .2, .2
    front = block(ribbon_width, HEIGHT, .03, RIBBON, .008).moved(0, HEIGHT / 2, -DEPTH / 2)
    side = block(.03, HEIGHT, ribbon_width, RIBBON, .008).moved(WIDTH / 2, HEIGHT / 2)
    stars = group(*(pictogram('star', size, WHITE).moved(x, y, -DEPTH / 2 - .004)
                    for x, y, size in ((-.4, .34, .17), (-.25, .14, .11), (.27, .36, .11), (.41, .18, .17))))
    lid = group(block(WIDTH + .1, lid_height, DEPTH + .1, RED, .03),
                block(ribbon_width, lid_height + .025, DEPTH + .125, RIBBON, .03),
                block(WIDTH + .125, lid_height + .025, ribbon_width, RIBBON, .03), bow().moved(y=lid_height / 2 + .02))
    return box(group(tub(RED), group(front, side, stars).on_both_faces()), lid.moved(y=HEIGHT + lid_height / 2))


def gift_box_001():
    return chest(BLUE, 'gear')


def gift_box_002():
    return chest(TEAL, 'star')
