"""Bottles and charger clips, for work in the engine bay."""
import numpy as np

from geometry import rotation
from paints import BLACK, BLUE, COPPER, LIQUID, NAVY, PINK, PLASTIC, RED, RUBBER, SLATE, STEEL, WHITE, YELLOW, Paint
from prop import Part, Prop
from shapes import block, group, lathe, lettering, pictogram, rectangle, rod, rounded, sheet, slab, tube

POURING_ROLL = 85
POURING_MOUTH = np.array([.030, .125, 0])       # above the filler
FROM_THE_FRONT = (-.35, .45, -1)


def neck(paint, liquid):
    """Open at the top, which is the origin."""
    glass = lathe([(-.050, .026), (-.034, .018), (-.030, .022), (-.026, .022), (-.025, .017), (0, .017), (0, .0135),
                   (-.008, .0135, Paint(liquid, PLASTIC)), (-.0081, .001)], paint, bevel=.001)
    return group(glass, *(rod(x, x + .003, .019, paint, bevel=.001) for x in (-.020, -.013))).upright()


def snowflake(size):
    twig = sheet(rectangle(size * .07, size * .2) + (0, size * .1), WHITE)
    arm = group(sheet(rectangle(size * .07, size / 2) + (0, size / 4), WHITE),
                *(twig.turned(roll=side).moved(y=size * .27) for side in (-50, 50)))
    return group(*(arm.turned(roll=angle) for angle in range(0, 360, 60)))


def label(width, height, ground, accent, sign, words):
    """Faces -z. Each layer of print lies a hair before the last."""
    left, right, low = -width / 2, width / 2, -height / 2
    swoosh = [(left, low + .006), (left + .006, low), (right - .006, low), (right, low + .006),
              (right, low + height * .40), (left, low + height * .30)]
    layers = [sheet(rounded(rectangle(width + .006, height + .006), .012), WHITE),
              sheet(rounded(rectangle(width, height), .009), ground),
              sheet(swoosh, accent),
              group(sign.moved(y=height * .18), lettering(words, width * .62, WHITE).moved(y=low + height * .165))]
    return group(*(layer.moved(z=-.0005 * (index + 1)) for index, layer in enumerate(layers)))


def bottle(body, mouth, neck_paint, liquid):
    """`body` is drawn upright around its pivot. The prop's origin is the filler: tilted, the mouth stands above it."""
    pivot = POURING_MOUTH - rotation((0, 0, 1), POURING_ROLL) @ mouth
    solid = group(body, neck(neck_paint, liquid).moved(*mouth)).moved(*pivot)
    x, y, _ = POURING_MOUTH
    path = [(x + .012, y - .003), (x - .006, y - .008), (x - .021, y - .034), (x - .028, y - .075), (0, -.03)]
    stream = tube(path, [.010, .0105, .0085, .007, .006], Paint(liquid, LIQUID), 12)
    return Prop([Part('Bottle', solid, pivot, [Part('Mouth', pivot=pivot + mouth)]),
                 Part('Stream', stream, POURING_MOUTH)], FROM_THE_FRONT)


def oil_bottle():
    outline = [(-.072, -.112), (.072, -.112), (.072, .020), (.010, .040), (-.008, .108), (-.072, .108)]
    body = group(slab(outline, .066, YELLOW, .026, .014),
                 tube([(-.022, .090), (.020, .084), (.052, .058), (.058, .005)], .013, YELLOW, 12).scaled(1, 1, 1.4),
                 label(.100, .104, NAVY, RED, pictogram('oil', .074, WHITE), '5W-30')
                 .moved(0, -.042, -.033).on_both_faces(),
                 *(block(.034, .004, .068, Paint('#E0A20F', PLASTIC), .0015).moved(-.038, y)
                   for y in (.040, .053, .066)))
    return bottle(body, (-.040, .146, 0), YELLOW, '#E89A12')


def coolant_bottle():
    outline = [(-.074, -.112), (.074, -.112), (.074, .060), (-.010, .072), (-.014, .104), (-.074, .104)]
    body = group(slab(outline, .072, WHITE, .024, .012),
                 slab([(-.0755, -.1135), (.0755, -.1135), (.0755, -.080), (-.0755, -.080)], .074, PINK, .024, .010),
                 tube([(-.024, .088), (.005, .106), (.046, .104), (.060, .085),
                       (.060, .045)], .011, WHITE, 12).scaled(1, 1, 1.4),
                 label(.104, .104, PINK, NAVY, snowflake(.054), '-40°').moved(0, -.014, -.036).on_both_faces())
    return bottle(body, (-.043, .143, 0), PINK, '#FF5C8E')


def washer_bottle():
    outline = [(-.058, -.112), (.058, -.112), (.062, .030), (.022, .108), (-.022, .108), (-.062, .030)]
    clear = Paint('#39B4FF', PLASTIC)
    body = group(slab(outline, .070, clear, .036, .017),
                 label(.078, .100, NAVY, BLUE, pictogram('car wash', .050, WHITE), '1.5 L')
                 .moved(0, -.038, -.035).on_both_faces(),
                 *(block(width, .005, .072, Paint('#8FD8FF', PLASTIC), .002).moved(y=y)
                   for width, y in ((.066, .034), (.052, .049), (.038, .064))))
    return bottle(body, (0, .146, 0), WHITE, '#4CC2FF')


HINGE = (0, 0, -.052)


def clip(sleeve, sign):
    """Drawn from above, biting towards +y, then laid down. Each jaw is one piece with the handle on its own side."""
    jaw = slab([(.004, .026), (.020, .016), (.027, -.004), (.021, -.040), (.012, -.064), (-.003, -.060),
                (.006, -.026), (.017, -.008),
                (.015, .008), (.002, .018)], .020, COPPER, .006, .002, 2)
    teeth = group(*(block(.006, .006, .017, COPPER, .0006).turned(roll=45).moved(x, y)
                    for x, y in ((.010, .015), (.016, .006), (.017, -.004), (.013, -.015))))
    handle = slab([(.002, -.036), (.024, -.030), (.024, -.070), (.043, -.150), (.024, -.156), (.002, -.072)],
                  .026, sleeve, .010, .005)
    ribs = group(*(block(.015, .003, .028, RUBBER if sleeve == RED else SLATE,
                         .001).turned(roll=14).moved(.0205 + .003 * k, -.098 - .012 * k)
                   for k in range(4)))
    half = group(jaw, teeth, handle, ribs)
    pin = group(rod(-.0150, .0150, .0135, STEEL).turned(yaw=90),
                rod(-.0158, .0158, .0110, sleeve, bevel=.0005).turned(yaw=90),
                pictogram(sign, .014, WHITE).moved(z=-.0163)).moved(y=HINGE[2])
    cable = tube([(.033, -.150, 0), (.045, -.20, 0), (.05, -.30, -.02), (.02, -.50, -.02), (.04, -.75, .12),
                  (.08, -1.0, .7)], .0065, sleeve, 8)
    right = Part('Jaw_1', half.lying(), HINGE, [Part('Cable', cable.lying(), HINGE)])
    return Prop([Part('Hinge', pin.lying(), HINGE, [right, Part('Jaw_2', half.scaled(-1, 1, 1).lying(), HINGE)])],
                (.35, 1, -.6))


def clip_red():
    return clip(RED, 'plus')


def clip_black():
    return clip(BLACK, 'minus')
