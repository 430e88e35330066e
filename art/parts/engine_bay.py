"""What lies under an open bonnet, but for the engine's cover and intake. One bay serves all cars.

The origin is the middle of the bay, at the height of the cylinder head.
"""
import numpy as np

from bay_shapes import (ALLOY, CASING, CAST, HOSE, INK, MILK, OIL_CAP, PAPER, bar, bellows, bolt, clamped_hose,
                        cushion, label, post, small_print)
from bay_tools import snowflake
from hull import loft
from paints import BLACK, BLUE, BRASS, HOLE, LAMP, MATT, ORANGE, PINK, PLASTIC, RED, RUBBER, WHITE, YELLOW, Paint
from prop import Part
from shapes import group, hoop, lathe, lettering, pictogram, rectangle, rounded, sheet, tube

FRONT, BACK, SIDE, RIM, FLOOR = -.50, .62, .64, .20, -.30
COOLANT_CAP, WASHER_CAP = (-.50, .17, .22), (-.51, .17, -.24)
BATTERY, AIR_BOX, OIL_FILTER = (.47, .145, .10), (.42, .10, -.27), (.1838, .1429, .359)
TERMINALS = [(BATTERY[0] - .045, .185, BATTERY[2] + along) for along in (.085, -.085)]      # plus, minus
AIR_BOX_SIZE = .30, .24

SHEET_METAL = Paint('#C8C8C8', PLASTIC)      # the game tints it with the car's colour
TUB = Paint('#C8C8C8', MATT)                 # or highlights would break on its long triangles
UNDERTRAY = Paint('#4B5669', MATT)
COOLANT, WASHER_FLUID = Paint('#F48CA8', PLASTIC), Paint('#6DB8F2', PLASTIC)


# ---------------------------------------------------------------- the body around it

def tub():
    """Inner wings and firewall: a ledge, then a wall that swells out and down into the dark."""
    def ring(inset, y):
        outline = rounded(rectangle(2 * (SIDE - inset), BACK - FRONT - 2 * inset), .03 + inset * 1.5, 3)
        finer = [a + (b - a) * share for a, b in zip(outline, np.roll(outline, -1, 0))
                 for share in np.linspace(0, 1, 6 if np.linalg.norm(b - a) > .3 else 1, endpoint=False)]
        lower_in_front = lambda z: .055 * np.clip(-z / .3, 0, 1)
        return [(x, y - lower_in_front(z), z + (BACK + FRONT) / 2) for x, z in finer + finer[:1]]
    steps = ((-.004, RIM - .04), (0, RIM - .012), (.034, RIM - .012), (.046, RIM - .03),
             (.048, .07), (.07, .03), (.08, -.1))
    return loft(np.swapaxes([ring(*step) for step in steps], 0, 1), [TUB] * 6, (0, 1, 0))


def strut_tower(side):
    dome = post([(-.12, .15), (.02, .142), (.10, .128), (.128, .112), (.138, .09), (.139, .05)], SHEET_METAL, 20)
    return dome.moved(side * .49, 0, .47)


def strut_mount(side):
    boot = post([(.138, .056), (.152, .05), (.156, .026, ALLOY), (.17, .016)], RUBBER, 14)
    nuts = group(*(bolt(.08, .136, 0).turned(yaw=angle) for angle in (30, 150, 270)))
    return group(boot, nuts).moved(side * .49, 0, .47)


def slam_panel():
    return cushion(1.20, .11, .09, .135, SHEET_METAL, .02, .012).moved(z=FRONT + .02)


def on_slam_panel():
    y, z = .135, FRONT + .02
    warning = label(.17, .056, YELLOW, pictogram('flash', .04, INK).moved(x=-.058),
                    small_print(.10, 3, .014).moved(x=.02))
    figures = label(.15, .056, PAPER, small_print(.125, 4, .011))
    latch = group(cushion(.11, .06, y, y + .016, CAST, .015, .006), bar(.05, .006, .022, HOLE).moved(y=y + .015))
    return group(warning.moved(-.27, y, z), figures.moved(.26, y, z), latch.moved(z=z),
                 *(bolt(x, y, z) for x in (-.55, -.42, -.11, .11, .42, .55)))


def depths():
    """What is only glimpsed between the parts."""
    floor = sheet(rectangle(2 * SIDE, BACK - FRONT), UNDERTRAY).lying().moved(0, -.14, (BACK + FRONT) / 2)
    beads = (bar(.014, .014, .9, UNDERTRAY).moved(x, -.137, .06) for x in np.arange(-.55, .6, .1))
    return group(floor, *beads, *(bar(.07, .06, 1.0, CASING).moved(side * .40, -.12, .06) for side in (-1, 1)))


def starter():
    """Fills the gap between block and battery, with the hose that passes over it."""
    motor = post([(0, .03), (.008, .046), (.13, .046), (.134, .05), (.15, .05), (.156, .03)], ALLOY, 20).lying()
    solenoid = post([(.02, .02), (.022, .026), (.10, .026), (.102, .012, BRASS), (.112, .012)], CAST, 14)
    solenoid = solenoid.lying().moved(.012, .068)
    hose = clamped_hose([(.20, -.02, -.36), (.31, -.045, -.18), (.30, -.05, .05), (.27, -.03, .30),
                         (.20, -.02, .36)], .021)
    return group(motor.moved(.295, -.085, .20), solenoid.moved(.295, -.085, .20), hose)


# ---------------------------------------------------------------- what stays when the engine is lifted

def engine_block():
    x, y, z = OIL_CAP
    bores = [post([(.018, .056), (.024, .054), (.024, .045, HOLE),
                   (.021, .001)], ALLOY, 14).moved(-.13 + .125 * index, 0, .03)
             for index in range(3)]
    filler = post([(0, .036), (y - .022, .036), (y - .018, .052), (y, .052),
                   (y, .038, Paint('#3A2508', PLASTIC)), (y - .012, .036),
                   (y - .013, .001)], ALLOY)
    return group(cushion(.60, .40, -.14, .02, CAST, .04).moved(-.06, 0, .04), *bores, filler.moved(x, 0, z))


def belt_drive():
    def pulley(y, z, radius):
        whole = lathe([(0, radius * .3), (.008, radius * .8), (0, radius), (.03, radius)], ALLOY, 16, 0)
        return whole.moved(-.405, y, z)
    belt = tube([(0, -.1, -.13), (0, .05, -.115), (0, .092, -.06), (0, .07, .07), (0, .03, .125), (0, -.1, .11)],
                .007, RUBBER, 6, 3)
    return group(pulley(.035, -.065, .052), pulley(.005, .065, .06), belt.scaled(1.7, 1, 1).moved(-.39))


def dipstick():
    ring = hoop(.02, .0065, YELLOW, 14).turned(yaw=70).moved(y=.165)
    whole = group(post([(-.1, .005), (.12, .005, YELLOW), (.122, .009), (.146, .007)], ALLOY, 6), ring)
    return whole.moved(-.375, 0, -.19)


def radiator():
    tank = cushion(.78, .06, -.14, .085, CASING, .02, .014).moved(-.12, 0, -.395)
    ribs = [bar(.008, .008, .05, CASING).moved(x, .086, -.395) for x in np.linspace(-.26, .12, 9)]
    ears = cushion(.078, .022, .10, .11, CAST, .01, .004)
    cap = group(post([(.085, .02), (.10, .02), (.10, .031), (.112, .029), (.115, .02)], CAST, 24), ears)
    return group(tank, *ribs, cap.moved(-.36, 0, -.395))


def oil_filter_seat():
    x, y, z = OIL_FILTER
    return post([(-.1, .05), (y - .07, .05), (y - .062, .062), (y - .046, .062), (y - .045, .03, HOLE),
                 (y - .045, .011, BRASS),
                 (y - .015, .011)], CAST, 32).moved(x, 0, z)


def brake_servo():
    drum = lathe([(0, .035), (.015, .085), (.04, .112), (.07, .115), (.09, .11)], BLACK, 20, 0)
    drum = drum.turned(yaw=-90).moved(-.16, .03, .48)
    tank = group(cushion(.09, .085, .08, .15, MILK, .025, level=(.115, Paint('#E6C878', PLASTIC))),
                 post([(.15, .03), (.17, .03), (.174, .024)], CASING, 16, flutes=.07))
    return group(drum, tank.moved(-.16, 0, .43))


def wiring():
    loom = tube([(-.30, -.05, .45), (-.31, .12, .54), (-.16, .165, .56), (.26, .155, .555), (.31, .08, .45),
                 (.32, -.05, .33)], .013, HOSE, 8, 5)
    brake_pipes = [tube([(-.13, .09, .43), (-.05, y, .50), (.05, y, .565), (.30, y, .566), (.36, y, .60)], .004,
                        BRASS, 5, 3) for y in (.105, .12)]
    (x, y, plus), (_, _, minus) = TERMINALS
    return group(loom, *brake_pipes,
                 tube([(x, y - .022, plus), (x - .05, y - .02, plus + .02), (x - .10, .09, plus + .05),
                       (x - .11, -.14, plus + .06)], .009, RED, 8, 5),
                 tube([(x, y - .022, minus), (x - .05, y - .02, minus + .01), (x - .10, .08, minus + .03),
                       (x - .11, -.14, minus + .03)], .009, BLACK, 8, 5))


# ---------------------------------------------------------------- what the tools work on

def tank(cap, fluid, accent, sign):
    """Milky, so that the fluid shows through. Its label lies before the neck."""
    x, y, z = cap
    top = y - .035
    body = cushion(.165, .25, -.1, top, MILK, .05, .034, level=(top - .05, fluid)).moved(z=-.035)
    neck = post([(top - .004, .05), (top + .008, .041), (y - .012, .041), (y - .011, .044), (y - .006, .041),
                 (y, .04), (y, .033, fluid),
                 (y - .028, .031), (y - .029, .001)], MILK)
    return group(body, neck, label(.088, .058, accent, sign).moved(0, top, -.092)).moved(x, 0, z)


def tanks():
    x, _, z = COOLANT_CAP
    overflow = clamped_hose([(x + .06, .10, z + .03), (x + .13, .12, z + .08), (x + .19, .07, z + .09),
                             (x + .21, -.03, z + .05)], .012)
    return group(tank(COOLANT_CAP, COOLANT, PINK, snowflake(.05)), overflow,
                 tank(WASHER_CAP, WASHER_FLUID, BLUE, pictogram('bubbles', .046, WHITE)))


def cap(place, radius, paint, sign):
    body = post([(0, radius * .9), (.002, radius), (.022, radius), (.03, radius * .9)], paint, 40, flutes=.07)
    face = post([(.028, radius * .86), (.034, radius * .8), (.035, radius * .7)], paint, 20)
    return group(body, face, sign.lying().moved(y=.0365)).moved(*place)


def battery():
    x, top, z = BATTERY
    case = group(cushion(.185, .255, -.1, top - .03, CASING, .014, .004),
                 cushion(.195, .265, top - .035, top, BLUE, .018, .009))
    terminals = [group(post([(top, .032), (top + .006, .031), (top + .007, .02)], paint, 16),
                       post([(top, .021), (top + .022, .021), (top + .023, .016), (top + .04, .015), (top + .042, .01)],
                            ALLOY, 14),
                       pictogram(sign, .03, WHITE).lying().moved(.056, top + .002, along * .12)).moved(-.045, 0, along)
                 for along, paint, sign in ((.085, RED, 'plus'), (-.085, BLACK, 'minus'))]
    sticker = label(.15, .052, YELLOW, lettering('12V', .072, INK).moved(x=.026),
                    pictogram('flash', .04, INK).moved(x=-.046))
    gauge = label(.032, .14, INK)
    return group(case, *terminals, sticker.turned(yaw=90).moved(.06, top, 0), gauge.moved(.005, top, 0)).moved(x, 0, z)


def charge_bar():
    x, top, z = BATTERY
    return sheet(rectangle(.022, .13), Paint('#FFFFFF', LAMP)).lying().moved(x + .005, top + .0045, z)


def air_box():
    """Open at the top, with a ledge for the filter."""
    (x, top, z), (width, depth) = AIR_BOX, AIR_BOX_SIZE

    def ring(inset, y):
        outline = rounded(rectangle(width - 2 * inset, depth - 2 * inset), .03 - inset * .5, 3)
        return np.insert(np.vstack([outline, outline[:1]]), 1, y, axis=1)
    steps = ((.012, -.1), (.006, top - .016), (0, top - .012), (0, top), (.012, top), (.014, top - .046),
             (.04, top - .046), (.045, -.03))
    walls = loft(np.swapaxes([ring(*step) for step in steps], 0, 1), [CASING] * 7, (0, 1, 0))
    clips = [bar(.022, .05, .008, ALLOY).moved(side * .08, top - .012, -depth / 2 - .005) for side in (-1, 1)]
    duct = bellows([(-.06, .02, .10), (-.085, .045, .17), (-.14, .05, .22), (-.2, .02, .24)], .036, 6)
    whole = group(walls, sheet(rectangle(width - .07, depth - .07), HOLE).lying().moved(y=-.03), *clips, duct)
    return whole.moved(x, 0, z)


def air_box_lid():
    (x, top, z), (width, depth) = AIR_BOX, AIR_BOX_SIZE
    ribs = [tube([(across, top + .044, -.075), (across, top + .044, .075)], .008, CASING, 6, 1)
            for across in (-.11, -.08, .08, .11)]
    sticker = label(.10, .10, ORANGE, pictogram('fan', .078, WHITE))
    whole = group(cushion(width + .008, depth + .008, top, top + .045, CASING, .034, .022), *ribs,
                  sticker.moved(y=top + .045))
    return whole.moved(x, 0, z)


def air_filter(frame, paper, crease):
    x, top, z = AIR_BOX
    seat = top - .045
    across = np.linspace(-.112, .112, 29)
    pleats = loft([[(at, seat + .028 + .012 * (index % 2), along) for index, at in enumerate(across)]
                   for along in (-.082, .082)],
                  [paper, crease] * 14, (0, 1, 0))
    return group(cushion(.262, .202, seat, seat + .03, frame, .022, .008), pleats).moved(x, 0, z)


def oil_filter(can, band, mark):
    """Bars round its side and arrows on its top show that it turns."""
    body = post([(-.045, .04), (-.043, .05, can), (-.034, .05), (-.032, .047), (-.022, .047, band), (.012, .047, can),
                 (.02, .047)], ALLOY, 36)
    grip = post([(.02, .047), (.04, .047), (.048, .04), (.05, .03)], can, 48, flutes=.07)
    stroke = sheet([(-.009, -.02), (.001, -.02), (.009, .01), (-.001, .01)], mark).moved(z=-.0482)
    bars = group(*(stroke.turned(yaw=angle) for angle in range(0, 360, 60)))
    arrows = group(*(sheet([(-.012, .021), (.014, .029), (-.008, .038)], band).lying().moved(y=.0515).turned(yaw=angle)
                     for angle in range(0, 360, 120)))
    return group(body, grip, bars, arrows).moved(*OIL_FILTER)


def parts():
    """The nodes of the model."""
    (box_x, box_top, box_z), (_, box_depth) = AIR_BOX, AIR_BOX_SIZE
    filter_seat = box_x, box_top - .045, box_z
    soot, dust = Paint('#4A3C2C', MATT), Paint('#8A7758', MATT)
    return [
        Part('SheetMetal', group(tub(), slam_panel(), strut_tower(-1), strut_tower(1))),
        Part('Fittings', group(depths(), on_slam_panel(), strut_mount(-1), strut_mount(1), engine_block(), starter(),
                               belt_drive(), dipstick(),
                               radiator(), oil_filter_seat(), brake_servo(), wiring(), tanks(), battery(), air_box())),
        Part('AirChipCover', air_box_lid(), (box_x, box_top, box_z + box_depth / 2)),
        Part('AirChip_Old', air_filter(Paint('#7A5A38', MATT), dust, soot), filter_seat),
        Part('AirChip_New', air_filter(ORANGE, PAPER, Paint('#EFD9A4', MATT)), filter_seat),
        Part('OilChip_Old', oil_filter(Paint('#F0E2BE', PLASTIC), Paint('#D0542E', PLASTIC), Paint('#7A2E1C', MATT)),
             OIL_FILTER),
        Part('OilChip_New', oil_filter(WHITE, BLUE, WHITE), OIL_FILTER),
        Part('Engine_Cover_Oil', cap(OIL_CAP, .058, YELLOW, pictogram('oil', .072, INK)), OIL_CAP),
        Part('AntiFreezeCover', cap(COOLANT_CAP, .052, PINK, snowflake(.066)), COOLANT_CAP),
        Part('GlassWaterCover', cap(WASHER_CAP, .052, BLUE, pictogram('drop', .052, WHITE)), WASHER_CAP),
        Part('ElectricProgress', charge_bar(), (BATTERY[0], BATTERY[1], BATTERY[2])),
        Part('Clip_001', pivot=TERMINALS[0]), Part('Clip_002', pivot=TERMINALS[1]),
        Part('spark_03', pivot=(BATTERY[0], .2, BATTERY[2])),
        Part('GlassWaterPos', pivot=np.add(WASHER_CAP, (0, .05, -.02))),
        Part('AntiFreezePos', pivot=np.add(COOLANT_CAP, (0, .05, -.02))),
    ]
