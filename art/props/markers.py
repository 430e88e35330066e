"""What stands in the market and on the yard's ports."""
import numpy as np

from events import ball
from paints import BLACK, BLUE, GLOW, HOLE, LAMP, MATT, NAVY, ORANGE, PLASTIC, RED, RUBBER, STEEL, WHITE, YELLOW, Paint
from prop import Part, Prop
from shapes import (arc, block, frame, group, hoop, lathe, lettering, pictogram, rectangle, rounded, sheet, skin, slab,
                    tube)

PORT = (5.3, 2.9)        # the yard's, along x and z
SPACE = (2.6, 5.5)       # the market's
ABOVE_GROUND = .03       # flat things any lower flicker in the yard
FROM_ABOVE = (-.37, 1, -.93)
CYAN, CYAN_GLOW = Paint('#7DF3FF', LAMP), Paint('#1FB8F0', GLOW)


def outline_band(width, height, inset, breadth, paint, strengths=(1, 1)):
    """A rounded frame that faces -z, `inset` inside a rectangle."""
    outer, inner = (rounded(rectangle(width - 2 * step, height - 2 * step), max(.5 - step, .1))
                    for step in (inset, inset + breadth))
    return frame(outer, inner, paint, strengths)


def on_ground(solid, layer=1):
    return solid.lying().moved(y=ABOVE_GROUND * layer)


def scanner():
    """A gate of light that passes over a car, and a grid on the ground."""
    width, height = 2.56, 2.2
    way = [(-width / 2, .1), *(arc(.4, 180, 90, 7)[:, :2] + (.4 - width / 2, height - .4)),
           *(arc(.4, 90, 0, 7)[:, :2] + (width / 2 - .4, height - .4)), (width / 2, .1)]
    foot = group(block(.16, .16, .46, NAVY, .04).moved(width / 2, .08),
                 block(.17, .035, .30, CYAN, .01).moved(width / 2, .10))
    arch = tube(way, .04, WHITE, 10, 1).scaled(1, 1, 2.2)
    lamps = tube(np.array(way) * (.972, .985), .022, CYAN, 8, 1).scaled(1, 1, 2.6)
    lines = (sheet(rectangle(width - .1, .012), CYAN_GLOW).moved(y=y).dimmed(.4) for y in np.arange(.2, 1.9, .16))
    veil = group(outline_band(width, height, .03, .45, CYAN_GLOW, (.7, 0)),
                 sheet(rounded(rectangle(width, height), .5), CYAN_GLOW).dimmed(.15)).moved(y=height / 2)
    grid = group(outline_band(*SPACE, 0, .05, CYAN_GLOW), outline_band(*SPACE, .05, .35, CYAN_GLOW, (.5, 0)),
                 *(sheet(rectangle(SPACE[0] - .1, .015), CYAN_GLOW).moved(y=y) for y in np.arange(-2.25, 2.3, .45)),
                 *(sheet(rectangle(.015, SPACE[1] - .1), CYAN_GLOW).moved(x) for x in np.arange(-.9, 1, .45)))
    gate = Part('Gate', group(arch, lamps, foot, foot.moved(-width)),
                children=[Part('Beam', group(veil, *lines).on_both_faces())])
    return Prop([gate, Part('Grid', on_ground(grid))], (.6, .5, -1))


def car_space():
    yellow, navy = Paint('#FFC425', MATT), Paint('#1B3868', MATT)
    mark = group(on_ground(sheet(arc(.75, 0, 360, 33)[:-1, :2], yellow)),
                 on_ground(pictogram('open lock', .9, navy), 1.5))
    return Prop([Part('Outline', on_ground(outline_band(*SPACE, .12, .08, yellow))), Part('UnLock', mark)], (0, .8, -1))


def padlock():
    """One metre wide, around the middle of its body."""
    keyhole = group(sheet(arc(.11, 0, 360, 17)[:-1, :2] + (0, .07), HOLE),
                    sheet([(-.04, .03), (.04, .03), (.075, -.22), (-.075, -.22)], HOLE))
    shackle = tube([(.3, .3, 0), *(arc(.3, 0, 180, 11) + (0, .62, 0)), (-.3, .3, 0)], .085, STEEL, 12, 1)
    return group(slab(rectangle(1, .82), .36, YELLOW, .2, .07), shackle, keyhole.moved(z=-.19).on_both_faces())


def cone():
    body = lathe([(.06, .25), (.30, .185, WHITE), (.48, .135, ORANGE), (.76, .06), (.78, .04)], ORANGE, 14, 0)
    return group(body.upright(), block(.62, .07, .62, RUBBER, .02).moved(y=.035))


def port_lock():
    """A road barrier with a padlock, between cones. It looks the same from both sides."""
    stripes = group(*(sheet([(x, -.16), (x + .24, -.16), (x + .44, .16), (x + .20, .16)], RED)
                      for x in np.arange(-1.45, 1.2, .5)))
    board = group(block(3.2, .38, .10, WHITE, .025), stripes.moved(z=-.06).on_both_faces())
    legs = group(*(block(.12, 1.2, .10, BLACK, .02).moved(y=-.55).turned(pitch=lean).moved(x, 1.1)
                   for x in (-1.3, 1.3) for lean in (-20, 20)))
    lock = Part('Padlock', padlock().scaled(1.1).moved(y=1.05), (0, 1.05, 0))
    cones = group(*(cone().moved(x, 0, z) for x in (-2.0, 2.0) for z in (-.9, .9)))
    return Prop([Part('Barrier', group(board.moved(y=.95), legs)), lock, Part('Cones', cones)], FROM_ABOVE)


def port_free():
    green, white = Paint('#35D45C', LAMP), Paint('#FFFFFF', LAMP)
    shine = group(outline_band(*PORT, .10, .10, Paint('#35D45C', GLOW)),
                  outline_band(*PORT, .20, .55, Paint('#35D45C', GLOW), (.55, 0)))
    disc = group(on_ground(sheet(arc(.80, 0, 360, 33)[:-1, :2], white)),
                 on_ground(sheet(arc(.71, 0, 360, 33)[:-1, :2], green), 2),
                 on_ground(pictogram('plus', .8, white), 3))
    return Prop([Part('Outline', on_ground(shine)), Part('Plus', disc)], FROM_ABOVE)


def port_money():
    """Bundles of notes, and coins."""
    note, pale, deep = Paint('#4CC764', MATT), Paint('#CFF3CF', MATT), Paint('#238A45', MATT)
    face = group(frame(rounded(rectangle(1.14, .56), .06), rounded(rectangle(1.05, .47), .05), pale),
                 *(sheet(arc(.09, 0, 360, 11)[:-1, :2] + (x, 0), deep) for x in (-.36, .36)))
    bundle = group(block(1.24, .07, .66, deep, .012).moved(y=.035), block(1.20, .10, .62, pale, .012).moved(y=.12),
                   block(1.24, .07, .66, note, .012).moved(y=.205), face.lying().moved(y=.25),
                   block(.34, .27, .69, Paint('#FFE9A8', MATT), .012).moved(y=.13),
                   lettering('$', .42, deep).lying().moved(y=.275))
    pile = [(-.68, 0, -.37, 3), (.66, 0, -.38, -4), (-.66, 0, .37, -2), (.68, 0, .38, 5), (-.1, .26, -.33, -9),
            (.08, .26, .38, 6), (0, .52, 0, 22)]
    coin = lathe([(0, .27), (.09, .27), (.09, .21, Paint('#E89B10', MATT)), (.07, .20)], Paint('#FFC425', MATT), 14, 0)
    coin = coin.upright()
    stacks = [(-1.75, -.55, 4), (-1.45, -1.0, 2), (1.75, .5, 5), (1.7, -.2, 2), (1.2, -1.05, 1)]
    coins = group(*(coin.moved(x + .02 * np.sin(5 * k), .095 * k, z + .02 * np.cos(3 * k)) for x, z, count in stacks
                    for k in range(count)))
    notes = group(*(bundle.turned(yaw=yaw).moved(x, y, z) for x, y, z, yaw in pile))
    return Prop([Part('Notes', notes), Part('Coins', coins)], FROM_ABOVE)


def king_stage():
    """A round floor of red and gold with a wreath of crowns. It lies below the cars' shadows; its rim goes on
    downwards."""
    radius, top = 2.75, .004
    velvet, dark_velvet, gold = Paint('#A3122C', MATT), Paint('#7C0C22', MATT), Paint('#FFC83C', PLASTIC)
    plinth = lathe([(-.16, radius + .06), (-.13, radius + .06, NAVY), (-.13, radius + .02),
                    (-.03, radius + .02, gold), (top, radius),
                    (top, radius - .07, NAVY), (top, radius - .50, gold), (top, radius - .54, velvet),
                    (top, 0)], gold, 72, 0)
    floor = plinth.upright().repainted(dark_velvet, lambda x, y, z: (np.hypot(x, z) < radius - .6) & (y > 0) &
                                       (np.degrees(np.arctan2(x, z)) % 20 < 10))
    signs = [pictogram(*size, gold).lying().moved(0, top + .004, .285 - radius)
             for size in (('star', .15), ('crown', .34))]
    wreath = [signs[index % 2].turned(yaw=index * 15) for index in range(24)]
    return Prop([Part('Dais', group(floor, *wreath))], FROM_ABOVE)


def crown():
    """The kings' badge in the round: it stands on y = 0, with one of its six tips in front."""
    tips, rim, low, high, wide, flare = 6, .10, .27, .52, .40, .09
    gold, light, velvet = Paint('#FFC626', PLASTIC), Paint('#FFDF70', PLASTIC), Paint('#B3122C', MATT)
    angles = np.radians(np.arange(0, 360, 5))
    peak = np.abs((np.degrees(angles) * tips / 360) % 1 - .5) * 2        # 1 at a tip, 0 between two

    def ring(height, inset=0.0):
        radius = wide + flare * height / high - inset
        return np.stack([radius * np.sin(angles), height + angles * 0, -radius * np.cos(angles)], 1)

    top = low + (high - low) * peak
    wall = skin([ring(.02), ring(top), ring(top, .035), ring(.12, .035)], [gold, light, gold])
    cushion = ball(wide - .03, velvet, 18).scaled(1, .42, 1).moved(y=.16)
    hem = hoop(wide + .015, .05, light, 36).upright().moved(y=.05)
    jewels = [ball(size, paint, 10).moved(0, .17, -wide - .03).turned(yaw=yaw)
              for yaws, size, paint in ((range(0, 360, 60), .062, RED), (range(30, 360, 60), .042, BLUE))
              for yaw in yaws]
    balls = [ball(.062, light, 10).moved(0, high + .03, -wide - flare).turned(yaw=yaw) for yaw in range(0, 360, 60)]
    return Prop([Part('Gold', group(wall, cushion, hem, *jewels, *balls))], (0, .25, -1))
