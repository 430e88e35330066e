"""What the events put into the yard. All of it is seen from far above, so it is built like toys: large and bright."""
import numpy as np

from paints import (BLACK, BLUE, GOLD, HOLE, LAMP, MATT, METAL, NAVY, ORANGE, PINK, PLASTIC, RED, RUBBER, STEEL, TEAL,
                    WHITE, YELLOW, Paint)
from prop import Part, Prop
from shapes import arc, block, group, hoop, lathe, lettering, pictogram, rectangle, rod, rounded, sheet, slab, tube

FROM_ABOVE = (-.37, 1, -.93)
GLASS, GREEN, PURPLE = (Paint(colour, PLASTIC) for colour in ('#7CC4F2', '#2FBF5A', '#8A55F0'))
WOOD = Paint('#D9A05B', MATT)
CONCRETE, KERB = Paint('#AEB7C2', MATT), Paint('#E9ECEE', MATT)
PUMP_AT = (.9, 0, 2.3)       # seen from where the car stands
NOZZLE_AT = (1.75, 1.95, 0)


def ball(radius, paint, sides=14):
    return lathe([(x, max(r, .001)) for x, r, _ in arc(radius, 180, 0, sides // 2 + 2)], paint, sides, 0)


def mirrored(solid):
    return group(solid, solid.scaled(-1, 1, 1))


# ---------------------------------------------------------------- the statue

def granny_head(main, light, dark):
    """Around its middle: helmet, goggles and curlers, as on her portrait."""
    helmet = lathe([(.10, .56), *((x, max(r, .001)) for x, r, _ in arc(.57, 78, 0, 7))], main, 20, .02)
    helmet = helmet.upright().turned(pitch=22).moved(y=.05, z=.03)
    goggle = group(hoop(.15, .05, dark, 14), rod(-.03, .03, .14, light, sides=14))
    goggle = goggle.turned(yaw=90).turned(pitch=32, yaw=-14).moved(.19, .44, -.38)
    curlers = group(*(rod(-.11, .11, .085, dark, sides=10, bevel=.03).turned(yaw=65).moved(x, y, -.14)
                      for x, y in ((.50, .06), (.50, -.13), (.44, -.31))))
    eye = ball(.055, dark, 10).scaled(1, 1.4, .6).moved(.17, .04, -.445)
    cheek = ball(.12, light, 10).moved(.25, -.14, -.31)
    smile = tube([(-.17, -.19, -.41), (-.09, -.27, -.40), (0, -.29, -.40), (.09, -.27, -.40), (.17, -.19, -.41)],
                 .028, dark, 8, 2)
    return group(ball(.48, light, 22), helmet, mirrored(group(goggle, curlers, eye, cheek)),
                 ball(.085, light, 10).moved(0, -.07, -.48), smile)


def winners_cup(main, dark):
    bowl = lathe([(0, .17), (.05, .17), (.09, .06), (.24, .05), (.32, .17), (.46, .26), (.66, .29), (.66, .25, dark),
                  (.58, .22)], main, 16, .01)
    bowl = bowl.upright()
    return group(bowl, mirrored(tube([(.27, .60), (.43, .60), (.42, .42), (.20, .35)], .03, main, 8, 3)))


def granny(main, light, dark):
    """She stands on y = 0, faces -z and holds a cup up."""
    leg = group(tube([(.19, .95), (.23, .5), (.25, .12)], (.19, .16, .14), main, 12, 2),
                ball(.17, dark).scaled(1, .8, 1.6).moved(.26, .12, -.09))
    suit = lathe([(.72, .28), (.85, .44), (1.1, .48), (1.45, .44), (1.66, .34), (1.78, .15)], main, 20, 0)
    suit = suit.upright().scaled(1, 1, .8)
    checks = group(*(block(.125, .12, .04, dark, .008).moved(0, 1.24 + .12 * (k % 2), -.46).turned(yaw=16 * k)
                     for k in range(-5, 6)))
    checks = checks.scaled(1, 1, .81)
    scarf = group(hoop(.22, .09, light, 16).upright().moved(y=1.76),
                  tube([(.15, 1.74, -.15), (.48, 1.80, -.12), (.78, 1.70, 0), (1.0, 1.82, .05)],
                       (.07, .09, .10, .03), light, 8, 3))
    akimbo = group(tube([(.36, 1.55), (.72, 1.28), (.70, 1.12), (.48, 1.0, -.1)], .12, main, 10, 3),
                   ball(.13, light).moved(.46, .99, -.13))
    raised = group(tube([(-.34, 1.55), (-.72, 1.78), (-.88, 2.3, -.08)], .12, main, 10, 3),
                   ball(.145, light).moved(-.89, 2.38, -.08),
                   winners_cup(main, dark).turned(roll=8).moved(-.90, 2.40, -.08))
    return group(mirrored(leg), suit, checks, scarf, akimbo, raised,
                 granny_head(main, light, dark).turned(pitch=14, roll=-5).moved(y=2.24))


def pigeon():
    feathers = Paint('#7F8CB0', MATT)
    body = lathe([(-.34, .02), (-.2, .08), (0, .17), (.14, .14), (.2, .04)], feathers, 10, 0).turned(roll=14)
    beak = lathe([(0, .035), (.1, .002)], ORANGE, 6, 0).moved(.25, .21)
    whole = group(body, ball(.10, feathers, 10).moved(.17, .21), beak,
                  ball(.022, HOLE, 6).moved(.21, .24, .08).on_both_sides())
    return whole.turned(yaw=35)


def trophy():
    """Granny Throttle on a plinth whose plate faces -z: once of stone, once gilded."""
    height, stone = 1.0, Paint('#DDE3EA', MATT)
    plate = group(block(.90, .40, .04, GOLD, .012),
                  *(pictogram('star', size, NAVY).moved(x, 0, -.03) for x, size in ((-.27, .17), (0, .26), (.27, .17))))
    plinth = group(block(1.9, .18, 1.9, stone, .04).moved(y=.09), block(1.4, .72, 1.4, NAVY, .04).moved(y=.54),
                   block(1.56, .12, 1.56, stone, .03).moved(y=height - .06), plate.moved(0, .53, -.70))
    grey = granny(*(Paint(colour, MATT) for colour in ('#B4BAC4', '#D2D6DD', '#767D8A')))
    gilded = granny(Paint('#FFC02A', PLASTIC), Paint('#FFDF70', PLASTIC), Paint('#B8700C', METAL))
    return Prop([Part('Plinth', plinth),
                 Part('Stone', group(grey, pigeon().moved(.08, 2.98, .12)).moved(y=height), (0, height, 0)),
                 Part('Gilded', gilded.moved(y=height), (0, height, 0))], (-.37, .4, -.93))


# ---------------------------------------------------------------- the fireworks

def rocket(paint):
    """Its stick stands on y = 0."""
    body = lathe([(.75, .16), (.80, .19, paint), (1.10, .19, WHITE), (1.28, .19, paint), (1.60, .19, YELLOW),
                  (1.60, .27), (2.08, .01)], BLACK, 12, 0)
    return group(body.upright(), rod(0, .8, .035, WOOD, sides=6).upright())


def launcher():
    """A red handcart with five rockets, fanned out."""
    stars = group(*(pictogram('star', size, YELLOW).moved(x, .72, -.56)
                    for x, size in ((-.62, .30), (0, .50), (.62, .30))))
    wheel = group(rod(-.08, .08, .36, RUBBER, sides=16, bevel=.04), rod(-.10, .10, .21, YELLOW, sides=12, bevel=.02))
    wheel = wheel.moved(1.08, .36, 0)
    crate = group(block(1.95, .80, 1.08, RED, .05).moved(y=.70), block(2.08, .14, 1.20, YELLOW, .04).moved(y=1.12),
                  sheet(rectangle(1.8, .92), Paint('#5A1510', MATT)).lying().moved(y=1.2), stars, mirrored(wheel))
    places = ((-.66, .12, 20), (.66, .12, -20), (-.34, -.2, 9), (.34, -.2, -9), (0, .22, 0))
    rockets = [Part(f'Rocket[{k}]', rocket(paint).turned(roll=lean).moved(x, .75 + .2 * (z > .2), z), (x, 1.1, z))
               for k, (paint, (x, z, lean)) in enumerate(zip((BLUE, GREEN, PINK, PURPLE, RED), places))]
    return Prop([Part('Cart', crate, children=rockets)], FROM_ABOVE)


# ---------------------------------------------------------------- the fuel station

def nozzle():
    """Around the end of its hose; the spout points along -x."""
    grip = slab([(.1, -.13), (.1, .13), (-.55, .22), (-.72, .16), (-.72, -.14), (-.5, -.16)], .28, GREEN, .08, .05)
    guard = tube([(-.02, -.1), (-.1, -.42), (-.48, -.42), (-.55, -.12)], .04, BLACK, 8, 3)
    return group(grip, guard, tube([(-.7, .02), (-1.0, .02), (-1.25, -.14)], .07, STEEL, 10, 3))


def pump():
    """Stands on y = 0 and faces -z; the lamp on top shows a drop."""
    cabinet = group(slab(rectangle(1.35, 2.3), .85, RED, .3, .08).moved(y=1.3),
                    block(1.55, .3, 1.0, NAVY, .05).moved(y=.2))
    meter = group(block(1.02, .72, .08, WHITE, .03), block(.84, .40, .04, NAVY, .01).moved(0, .06, -.04),
                  lettering('051', .62, Paint('#FFDE55', LAMP)).moved(0, .06, -.07)).moved(0, 1.85, -.43)
    lamp = group(rod(-.16, .16, .48, WHITE, bevel=.1).turned(yaw=90), pictogram('drop', .6, ORANGE).moved(z=-.17))
    lamp = lamp.moved(y=2.92)
    return group(cabinet, meter, lamp, block(1.37, .2, .87, WHITE, .03).moved(y=1.1),
                 block(1.37, .1, .87, YELLOW, .02).moved(y=.9))


def kiosk():
    """Around the middle of its floor; the window faces -z."""
    stripes = group(*(block(.5, .07, 1.0, (TEAL, WHITE)[k % 2], .02).moved(.5 * k) for k in range(-3, 4)))
    stripes = stripes.turned(pitch=-22).moved(0, 2.2, -1.5)
    front = group(block(1.8, 1.1, .08, GLASS, .03).moved(-.55, 1.35), block(2.0, .1, .3, YELLOW, .02).moved(-.55, .76),
                  block(.75, 1.9, .08, NAVY, .03).moved(1.05, .98))
    return group(block(3.4, 2.6, 2.2, Paint('#F6F1E4', MATT), .06).moved(y=1.3),
                 block(3.7, .3, 2.5, TEAL, .08).moved(y=2.72),
                 block(.9, .4, .7, STEEL, .05).moved(.7, 3.05, .3), front.moved(z=-1.1), stripes)


def station_sign():
    board = group(slab(rectangle(1.9, 1.9), .26, YELLOW, .45, .06), pictogram('fuel', 1.25, NAVY).moved(z=-.14))
    return group(rod(0, 3.2, .11, WHITE, sides=10).upright(), board.moved(y=4.0),
                 block(.7, .25, .7, NAVY, .05).moved(y=.13))


def barrel(paint):
    whole = lathe([(0, .36), (.3, .36), (.33, .39), (.36, .36), (.66, .36), (.69, .39), (.72, .36), (1.0, .36)],
                  paint, 12, .01)
    return whole.upright()


def fuel_station():
    """The origin is where the car stands, with its nose towards -x; the road runs 2 m in front."""
    def painted(width, depth, paint, x, z, layer):
        return sheet(rounded(rectangle(width, depth), min(.9, depth / 2)), paint).lying().moved(x, .03 * layer, z)

    marks = group(*(painted(4.4, .12, YELLOW, 0, z, 3) for z in (-1.15, 1.15)))
    court = group(painted(13.6, 6.3, KERB, -.3, 1.35, 1), painted(13.2, 5.9, CONCRETE, -.3, 1.35, 2), marks)
    island = slab(rectangle(4.2, 1.4), .16, KERB, .65, .03).lying().moved(PUMP_AT[0] - .6, .12, PUMP_AT[2])
    post = lathe([(0, .13), (.5, .13, NAVY), (.7, .13, YELLOW), (.95, .13), (1.03, .06)], YELLOW, 10, 0).upright()
    posts = group(*(post.moved(x, .1, PUMP_AT[2]) for x in (-1.3, -.6)))
    stores = group(barrel(BLUE).moved(4.0, 0, 3.4), barrel(ORANGE).moved(3.3, 0, 3.7))
    hung = group(nozzle().scaled(.8).turned(roll=-90).moved(.9, 1.0),
                 tube([(.9, .95), (1.05, .45), (1.3, .7), (1.15, 1.7), (.65, 2.15)], .06, RUBBER, 8, 3))
    buildings = group(island, posts, stores, pump().moved(*PUMP_AT), kiosk().moved(-4.7, 0, 3.0),
                      station_sign().turned(yaw=14).moved(5.2, 0, 2.3))
    return Prop([Part('Forecourt', court), Part('Buildings', buildings), Part('HungNozzle', hung.moved(*PUMP_AT))],
                FROM_ABOVE)


def fuel_nozzle():
    """In the frame of the station: the nozzle over the car's tail, and its hose to the pump."""
    x, _, z = PUMP_AT
    hose = tube([NOZZLE_AT, (2.3, 1.7, .2), (2.6, .9, 1.0), (2.2, 1.1, 2.0), (x + .65, 2.1, z)], .08, RUBBER, 8, 4)
    return Prop([Part('Nozzle', nozzle().moved(*NOZZLE_AT), NOZZLE_AT), Part('Hose', hose)], FROM_ABOVE)


def hungry_car():
    """A bubble car with a face, 3 m long, its nose along +z. `Body` is white, to be tinted."""
    def ahead(*solids):
        return group(*solids).turned(yaw=-90)

    hull = slab([(-1.5, .25), (1.5, .25), (1.5, 1.0), (.6, 1.12), (-1.5, 1.12)], 1.55, WHITE, .42, .24)
    roof = slab(rectangle(1.35, 1.2), .18, WHITE, .45, .07).lying().moved(-.25, 1.78)
    cabin = slab([(-1.15, .9), (.85, .9), (.42, 1.76), (-.92, 1.76)], 1.3, GLASS, .25, .14)
    pillars = block(.14, .72, 1.34, WHITE, .04).moved(-.3, 1.42)
    wheel = group(rod(-.14, .14, .38, RUBBER, sides=16, bevel=.08), rod(-.16, .16, .21, STEEL, sides=12, bevel=.04))
    wheel = wheel.turned(yaw=90)
    eye = group(ball(.26, WHITE), ball(.13, HOLE, 10).moved(.15, .08, -.01)).moved(1.2, 1.05, .4)
    mouth = tube([(1.47, .68, -.36), (1.51, .54, -.2), (1.52, .5, 0), (1.51, .54, .2), (1.47, .68, .36)],
                 .055, HOLE, 8, 2)
    sides = group(wheel.moved(.9, .38, .68), wheel.moved(-.9, .38, .68), eye, ball(.12, RED, 8).moved(-1.44, .8, .45))
    trim = ahead(cabin, mouth, sides.on_both_sides(), block(.2, .16, 1.3, STEEL, .06).moved(-1.52, .38))
    return Prop([Part('Body', ahead(hull, roof, pillars)), Part('Trim', trim)], (.8, .8, 1))
