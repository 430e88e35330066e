"""The people who stroll through yard, market and showroom: neighbours of those in the portraits, with faces and clothes
drawn like theirs, and rolled from clay like the boy on the title's picture. They stand on y = 0 and face +z."""
from dataclasses import replace

import numpy as np

from clay import egg, sausage
from geometry import unit
from kit import turn
from paints import PRINTED, Paint
from people import clothes, hair
from people.cast import BLACK, BLUE_EYES, CHESTNUT, DEEP, DENIM, FAIR, GINGER, GREEN_EYES, SNOW, TAN
from people.figure import Person, Worn, face
from prop import Part, Print, Prop
from sculpture import melted, sculpture
from shapes import group, lathe, rectangle, rounded, skin
from svg import Picture, box, darker, disc, document, line, mirrored, moved, shape, solid
from tokens import GOLD, RED

FROM_THE_FRONT = (.5, .3, 1)
HIP, SHOULDER, NECK = .80, 1.16, 1.265      # heights
CARRIED = .70                               # what is lower hangs from a hand, if it is farther out than legs
STEP, SWING = .385, .40                     # how far a foot and a hand go ahead, for each metre below their joint

# Face and chest are drawn side by side, each from -HALF to HALF, and thrown on from the front. Beside them lies white,
# for all that has a plain colour.
UNIT, HALF, BESIDE = .0058, 40, 10          # metres for a unit; units
MARGIN = 5                                  # at a figure's outline the game looks up colours from beyond it
HEAD, CHEST = np.array((0, 1.47, 0)), np.array((0, 1.02, 0))
ON_FACE = turn(0, -10)                      # the face from a little above, or its brows would look angry from there
EYES = 4.8                                  # units by which that would shift them
WRAPPED = .93                               # of the way around a head, so that the eyes stay as far apart
LIFTED = (0, .6, 0)                         # how much more a face looks up, for the light
DRAWN = Paint('#FFFFFF', PRINTED)

# The elbow and the hand of an arm
HANGING = (.232, .95, -.02), (.245, .755, .05)
HOLDING = (.235, .93, -.01), (.17, .99, .20)
BEHIND = (.245, .97, -.09), (.075, .87, -.185)


def plain(colour):
    return Paint(colour, PRINTED)


def both(balls):
    """With their mirror image."""
    return balls + [(place * (-1, 1, 1), np.diag((-1., 1, 1)) @ form) for place, form in balls]


def stack(heights, widths, depths, low, high):
    """A trunk or a skirt, from its half widths and depths at some heights."""
    return [ball for y in np.arange(low, high, .022)
            for ball in egg((0, y, 0), (np.interp(y, heights, widths), .03, np.interp(y, heights, depths)))]


# ---------------------------------------------------------------- heads, around their middle

SKULL = (egg((0, .03, -.012), (.182, .185, .172)) + both(egg((.055, .015, .005), (.122, .150, .158))) +
         egg((0, -.075, .018), (.152, .132, .148)) + egg((0, -.150, .045), (.085, .055, .080)) +
         egg((0, -.068, .165), (.028, .023, .028)))
EARS = both(egg((.188, -.03, -.012), (.020, .044, .033)))
NAPE = egg((0, -.02, -.066), (.188, .130, .155))
SIDES = egg((0, .02, -.03), (.200, .10, .165)) + NAPE
MOP = egg((0, .082, -.036), (.206, .162, .184)) + NAPE
PARTED = (MOP + both(egg((.178, .025, .01), (.029, .065, .055))) +
          sausage([(-.155, .09, .10), (-.06, .175, .125), (.10, .17, .12)], (.03, .045, .03)))
BUN = (MOP + egg((0, .268, -.06), .080) +
       both(sausage([(.01, .20, .12), (.12, .13, .12), (.180, .03, .06)], (.02, .035, .022))))
CURLS = MOP + [ball for up, count, out in ((.10, 9, .185), (.20, 6, .12), (.25, 1, 0))
               for x, y, z in (turn(360 * k / count) @ (0, up, out) for k in range(count))
               for ball in egg((x, y, z - .03), .062)]


def boater(colour, band):
    straw = plain(colour)
    profile = [(-.010, .272), (.010, .272), (.012, .172, plain(band)), (.055, .168, straw), (.112, .158)]
    return lathe(profile, straw, 14, 0).upright().turned(pitch=-2).moved(0, .112, -.015)


def cap(colour, peak):
    crown = lathe([(0, .208), (.07, .203), (.13, .150), (.16, .06)], plain(colour), 14, 0).upright()
    peak = lathe([(-.008, .14), (.008, .14)], plain(peak), 10, 0).upright().scaled(1, 1, 1.1).turned(pitch=12)
    return group(crown, peak.moved(0, .002, .15)).turned(pitch=-8).moved(0, .085, -.015)


# ---------------------------------------------------------------- bodies

def trunk(hem=.79, slim=1.0):
    return stack((.72, .80, .90, .98, 1.08, 1.15, 1.19, 1.22),
                 np.array((.174, .166, .150, .146, .160, .158, .122, .085)) * slim,
                 (.140, .132, .116, .112, .118, .108, .095, .078), hem, 1.225)


def legs(thick=1.0):
    """The left one bears the weight, the right one rests."""
    radii = np.array((.074, .066, .060)) * thick
    return (sausage([(-.068, .77, 0), (-.078, .43, .004), (-.084, .09, -.012)], radii) +
            sausage([(.070, .77, 0), (.098, .43, .034), (.118, .09, .012)], radii))


BELLY = egg((0, .90, .045), (.182, .160, .145))
TROUSERS = egg((0, .79, 0), (.138, .07, .102)) + legs()
DUNGAREES = stack((.74, .80, .92), (.140, .152, .166), (.095, .108, .134), .74, .92) + legs()
SKIRT = stack((.47, .76, .84), (.195, .148, .130), (.175, .116, .098), .47, .84)
SHOES = [ball for x, z, toes in ((-.086, 0, -8), (.120, .024, 24))
         for ball in egg((x + toes * .0008, .050, z + .045), (.056, .050, .112), yaw=toes) +
         egg((x, .050, z - .02), (.055, .050, .062))]


def arm(side, pose, bare):
    """Its sleeve and its skin."""
    shoulder, elbow, hand = np.array(((.13, 1.15, 0), *pose))
    reach = unit(hand - elbow)
    sleeve = sausage([shoulder, elbow, hand], (.066, .053, .048))
    flesh = sausage([hand, hand + reach * .045, hand + reach * .085], (.036, .041, .030))
    flesh += sausage([hand + reach * .02 + (-.01, 0, .02), hand + reach * .055 + (-.026, 0, .040)], (.016, .014))
    if bare:
        sleeve = sausage([shoulder, shoulder + (elbow - shoulder) * .8], (.068, .064))
        flesh += sausage([shoulder + (elbow - shoulder) * .7, elbow, hand], (.036, .045, .036))
    return [[(place * (side, 1, 1), np.diag((side, 1., 1)) @ form) for place, form in balls]
            for balls in (sleeve, flesh)]


def plate(size, colour):
    return skin([np.insert(rectangle(*size[:2]), 2, z * size[2], axis=1) for z in (-.5, .5)], [plain(colour)])


def case(size, colour):
    """With soft edges."""
    outline = rounded(rectangle(*size[:2]), min(size[:2]) * .16, 1)
    levels = (.9, -.5), (1, -.42), (1, .42), (.9, .5)
    return skin([np.insert(outline * share, 2, z * size[2], axis=1) for share, z in levels], [plain(colour)] * 3)


# ---------------------------------------------------------------- people

def picture(looks, shirt, front):
    """`front` is drawn on the shirt as in the portraits, whose shoulders are broader."""
    grounds = (-HALF, looks.skin), (HALF, shirt), (3 * HALF, DRAWN.colour)
    drawing = (''.join(box(x, -HALF, 2 * HALF, 2 * HALF, 0, colour) for x, colour in grounds) + face(looks) +
               moved(front, 2 * HALF, -60, .6))
    return document(Picture('', (136, 64), lambda: drawing, (-HALF, -HALF, 4 * HALF + BESIDE, 2 * HALF)))


def places(points, normals, colours, head):
    """In the picture, which is wrapped around the face. What looks backwards or down takes its plain edges."""
    above, thrown = points[:, 1] > NECK, head @ ON_FACE
    x, y, z = ((points - HEAD) @ thrown).T
    wrapped = np.stack([WRAPPED * np.arctan2(x, z) * np.hypot(x, z), y], 1)
    x, y = np.where(above[:, None], wrapped, (points - CHEST)[:, :2]).T / -UNIT
    ahead = np.where(above, normals @ thrown[:, 2], normals[:, 2]) > 0
    x = np.where(ahead, x, np.sign(x) * HALF).clip(MARGIN - HALF, HALF - MARGIN)
    y = np.where(above & ~ahead & (normals[:, 1] < 0), HALF - MARGIN, y - EYES * above)
    x = np.where(colours.min(1) < 1, 3 * HALF + BESIDE / 2, np.where(above, x, x + 2 * HALF))
    return np.stack([(x + HALF) / (4 * HALF + BESIDE), (y + HALF) / (2 * HALF)], 1)


def without_print_behind(figure, flesh, shirt):
    """Else the drawing would lie squeezed in the triangles that lead from its one edge to the other."""
    heights = figure.points[figure.triangles][:, :, 1].mean(1)
    behind = figure.normals[figure.triangles][:, :, 2].max(1) <= 0
    return replace(figure, paints=tuple((flesh if y > NECK else shirt) if back and paint is DRAWN else paint
                                        for y, back, paint in zip(heights, behind, figure.paints)))


def lifted(figure):
    """Lights the face from higher up: in the grey light that comes from the ground, chins would look unshaven."""
    drawn = np.unique(figure.triangles[[paint is DRAWN for paint in figure.paints]])
    above = drawn[figure.points[drawn, 1] > NECK]
    normals = figure.normals.copy()
    normals[above] = unit(normals[above] + LIFTED)
    return replace(figure, normals=normals)


def swing(points, skirt):
    """How a walker's points move from standing to the end of a step: the left leg goes with the right arm."""
    x, y, _ = points.T
    arm = SWING * np.clip(SHOULDER - y, 0, SHOULDER - CARRIED) * np.clip((np.abs(x) - .16) / .04, 0, 1) * np.sign(x)
    leg = STEP * np.maximum(HIP - y, 0) * np.clip(x / np.where(y > skirt, .2, .03), -1, 1)
    return np.outer(np.where(np.abs(x) > np.where(y > HIP, .16, .20), arm, -leg), (0, 0, 1))


def person(looks, shirt, front, clay, worn, hat=None, things=(), body=trunk(), arms=(HANGING, HANGING), bare=False,
           look=(0, 0, 0), size=1.0, skirt=HIP):
    """`clay` and `worn` are colours and their balls. What is worn, and the hat, goes with the head, which `look` turns:
    yaw, pitch and roll. A skirt ends at the height `skirt`."""
    head, flesh = turn(*look), plain(looks.skin)

    def on_head(balls):
        return [(HEAD + head @ place, head @ form) for place, form in balls]

    def stride(points):
        return swing(points / size, skirt) * size

    (sleeve, hand), (other_sleeve, other_hand) = (arm(side, pose, bare) for side, pose in zip((1, -1), arms))
    lumps = [(DRAWN, on_head(SKULL)), (DRAWN, body + sleeve + other_sleeve), (flesh, hand), (flesh, other_hand),
             (flesh, on_head(EARS) + sausage([(0, 1.15, 0), (0, 1.33, 0)], .056))]
    lumps += [(plain(colour), balls) for colour, balls in clay]
    lumps += [(plain(colour), on_head(balls)) for colour, balls in worn]
    solids = [melted(balls, paint) for paint, balls in lumps] + list(things)
    if hat:
        yaw, pitch, roll = look
        solids.append(hat.turned(pitch, yaw, roll).moved(*HEAD))
    figure = lifted(without_print_behind(sculpture(solids, NECK), flesh, plain(shirt))).scaled(size)
    in_step = replace(figure, points=figure.points - stride(figure.points))
    return Prop([Part('Figure', in_step, shape_key=('stride', lambda points: 2 * stride(points)))], FROM_THE_FRONT,
                Print(picture(looks, shirt, front), lambda points, *more: places(points / size, *more, head)))


def neighbour(colour, brows, **more):
    return Person(colour, brows, Worn(), '', brows='open', **more)


def stroller_dealer():
    suit = '#2F62B0'
    lapels = mirrored(solid('M14 40L24 46 19 55 22 59 0 86Z', darker(suit, .16), 1.4))
    buttons = line('M0 86V150', darker(suit, .3), 1.6) + disc(0, 96, 2.4, GOLD) + disc(0, 108, 2.4, GOLD)
    front = shape('M-13 43L0 49 13 43 0 84Z', clothes.SHIRT) + lapels + clothes.tie(RED) + clothes.collar() + buttons
    board = group(plate((.17, .24, .014), '#B0672F'), plate((.14, .19, .018), SNOW).moved(0, -.012))
    looks = neighbour(FAIR, CHESTNUT, mouth='grin')
    return person(looks, suit, front, [('#27508F', TROUSERS), ('#4A3226', SHOES)], [(CHESTNUT, PARTED)],
                  things=[board.turned(pitch=-40, yaw=180).moved(-.13, 1.05, .235)],
                  body=trunk(hem=.73), arms=(HANGING, HOLDING), look=(6, -11, 3), size=1.07)


def stroller_mechanic():
    toolbox = group(case((.13, .12, .30), RED), plate((.02, .03, .16), SNOW).moved(0, .08)).moved(-.278, .59, .05)
    looks = neighbour(TAN, BLACK, mouth='grin', on_face=hair.pencil_moustache(BLACK))
    return person(looks, '#F4F7FA', clothes.bib(DENIM), [(DENIM, DUNGAREES), ('#3A4250', SHOES)], [(BLACK, SIDES)],
                  cap('#FF7A1E', '#D9590F'), [toolbox], body=trunk(hem=.91, slim=.95), bare=True,
                  look=(-5, -11, -3), size=1.05)


def stroller_lady():
    bag = group(case((.075, .16, .22), GOLD), plate((.02, .05, .10), darker(GOLD)).moved(0, .095)).moved(.254, .58, .06)
    looks = neighbour(FAIR, darker(GINGER), iris=GREEN_EYES, lashes=True, lips='#D8385A', marks=hair.freckles())
    return person(looks, '#F0568B', clothes.pearls(), [('#3D4C8C', SKIRT), (FAIR, legs(.75)), (RED, SHOES)],
                  [(GINGER, BUN)], things=[bag], look=(-6, -11, -4), size=1.0, skirt=.45)


def stroller_gentleman():
    teal = '#12A3A0'
    front = (shape('M-13 43L0 49 13 43 0 100Z', clothes.SHIRT) + clothes.collar() + clothes.bow_tie(RED) +
             line('M0 100V150M-14 43L0 100 14 43', darker(teal, .35), 2.4))
    looks = neighbour(FAIR, SNOW, iris=BLUE_EYES, old=True, mouth='chat', nose='round', on_face=hair.moustache(SNOW))
    return person(looks, teal, front, [('#7A5F42', TROUSERS), ('#4A3626', SHOES)], [(SNOW, SIDES)],
                  boater('#EDC97C', RED), body=trunk(slim=1.06) + BELLY, arms=(BEHIND, BEHIND), look=(5, -11, 3),
                  size=1.03)


def stroller_student():
    purple = '#7E55D8'
    rucksack = case((.27, .34, .15), purple).moved(0, 1.02, -.18)
    phone = plate((.07, .13, .016), '#2B313B').turned(pitch=-30).moved(-.165, 1.03, .225)
    straps = mirrored(line('M26 38V90', purple, 8))
    glasses = hair.glasses(GOLD, 9.5) + mirrored(line('M30-2H40', GOLD, 2.2))       # on to the ears
    looks = neighbour(DEEP, BLACK, on_face=glasses)
    return person(looks, '#FFB51F', straps, [('#3F62A0', TROUSERS), ('#F4F7FA', SHOES)], [(BLACK, CURLS)],
                  things=[rucksack, phone], arms=(HANGING, HOLDING), bare=True, look=(4, -4, 0), size=.98)
