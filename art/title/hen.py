"""Duchess, the hen that turns up on everybody's car. She stands on y = 0 and looks to +z."""
from clay import clay, egg, peas, root, sausage, stuff


def hen(place, yaw, scale=1.0):
    at = root("hen", place, yaw, scale=scale)
    white, red = stuff("feathers", "#FFF8EE", 0.7, Sheen=0.3), stuff("comb", "#E5382C", 0.4)
    gold, ink = stuff("beak", "#FFB51F", 0.4), stuff("ink", "#2B1B24", 0.15)
    neck = sausage([(0, .30, .08), (0, .40, .13), (0, .47, .135)], (.10, .075, .068))
    body = egg((0, .25, -.01), (.125, .125, .165), pitch=-18) + neck
    for lean, side in ((58, 0), (50, -.035), (50, .035), (36, -.05), (36, .05)):        # the tail
        body += egg((side, .33 + .0009 * lean, -.185), (.026, .095, .04), pitch=-lean + 20, roll=-side * 300)
    clay("body", body, white, at, .008, 6)
    for side in (-1, 1):
        wing = egg((side * .122, .265, -.03), (.022, .07, .115), pitch=-12, yaw=side * 6)
        wing += egg((side * .125, .245, -.12), (.016, .03, .06), pitch=-24)
        wing += egg((side * .128, .285, -.12), (.016, .028, .06), pitch=-30)
        clay("wing", wing, white, at, .007, 4)
        clay("eye", egg((side * .047, .487, .170), (.013, .017, .013)), ink, at, .003, 2)
        clay("glint", egg((side * .051, .495, .180), .0045), stuff("glint", "#FFFFFF", .3), at, .0015, 0)
        leg = sausage([(side * .05, .14, 0), (side * .05, .012, .01)], .011)
        for toe in (-.035, 0, .035):
            leg += sausage([(side * .05, .012, .01), (side * .05 + toe, .009, .065 - abs(toe) * .4)], (.011, .007))
        spur = sausage([(side * .05, .012, .01), (side * .05, .009, -.03)], (.01, .006))
        clay("leg", leg + spur, gold, at, .005, 2)
    comb = egg((0, .53, .12), (.012, .018, .05))
    for y, z, radius in ((.545, .155, .021), (.562, .125, .026), (.55, .09, .022)):
        comb += egg((0, y, z), (radius * .62, radius, radius))
    clay("comb", comb, red, at, .005, 3)
    clay("wattle", peas(((-.014, .425, .196), (.014, .425, .196)), (.012, .024, .014)), red, at, .004, 2)
    clay("beak", sausage([(0, .468, .19), (0, .460, .245)], (.024, .006)), gold, at, .004, 2)
    return at
