"""Tools for rust, dents, bumper and wheels."""
import numpy as np

from paints import (BLACK, BRASS, HOLE, IRON, LAMP, MATT, ORANGE, PLASTIC, RED, RUBBER, SLATE, STEEL, TEAL, WHITE,
                    YELLOW, Paint)
from prop import Part, Prop
from shapes import block, group, lathe, pictogram, rod, screw, slab, tube

GRIT, WOOD, WOOD_END = Paint('#8A4B38', MATT), Paint('#DDA662', PLASTIC), Paint('#A9743E', MATT)
GREEN_LAMP = Paint('#6CFF8A', LAMP)


def grinder():
    """Drawn with its spindle along x, then turned so that the disc faces +z."""
    disc = lathe([(-.016, .022), (-.012, .040, ORANGE), (-.010, .068, BLACK), (-.009, .074, GRIT),
                  (-.007, .088), (0, .088)], STEEL, 36)
    disc = disc.repainted(WHITE, lambda x, y, z: (np.abs(np.hypot(y, z) - .054) < .012) & (x < -.005) &
                          (np.degrees(np.arctan2(y, z)) % 120 < 30))
    flaps = block(.004, .016, .004, Paint('#5E3026', MATT), .001).turned(pitch=25).moved(-.008, .080).around_x(18)
    head = group(lathe([(-.088, .016), (-.084, .028), (-.070, .035), (-.034, .035), (-.030, .024), (-.014, .020)],
                       STEEL, 24, .004),
                 lathe([(-.096, .009), (-.086, .011)], RED, 14),
                 screw(.004, IRON).turned(yaw=90).moved(-.079, .030).turned(pitch=45).around_x(4))
    motor = group(
        lathe([(-.062, .036), (-.045, .033), (-.010, .028)], STEEL, 24),
        lathe([(-.275, .020), (-.268, .029), (-.245, .030, RUBBER), (-.225, .027), (-.185, .028),
               (-.165, .034, TEAL), (-.150, .037),
               (-.070, .038, BLACK), (-.060, .038)], TEAL, 24, .004),
        block(.040, .012, .020, BLACK, .003).moved(-.118, .035), block(.018, .012, .014, RED, .003).moved(-.110, .040),
        *(block(.004, .026, .006, HOLE, .001).moved(x, 0, -.0352).on_both_sides() for x in (-.082, -.092, -.102)),
        lathe([(-.325, .007), (-.272, .013)], RUBBER, 12))
    side_grip = lathe([(.030, .010), (.046, .011), (.048, .024), (.054, .024), (.058, .014), (.095, .018), (.130, .016),
                       (.134, .020, TEAL), (.142, .020)], RUBBER, 18)
    body = group(head, motor.turned(roll=90).moved(-.054), side_grip.turned(yaw=-90).turned(pitch=12).moved(-.054))
    cable = tube([(-.054, -.32, 0), (-.056, -.40, -.005), (-.08, -.58, -.05), (-.16, -1.1, -.2), (-.30, -2.0, -.4)],
                 .0055, RUBBER, 8)
    return Prop([Part(name, solid.turned(yaw=-90))
                 for name, solid in (('Body', body), ('Disc', group(disc, flaps)), ('Cable', cable))],
                (.45, .3, -1))


def mallet():
    """Drawn with its handle along x, then turned so that it points to +z."""
    handle = lathe([(-.060, .016), (-.054, .022), (-.040, .018, RUBBER), (.030, .020),
                    (.095, .017, YELLOW), (.104, .021),
                    (.110, .015, WOOD), (.200, .013), (.270, .016), (.342, .016, WOOD_END),
                    (.343, .012)], YELLOW, 18).scaled(1, 1.1, .85)
    ribs = group(*(rod(x, x + .004, .0208, SLATE, sides=18, bevel=.001) for x in np.arange(-.02, .07, .018)))
    ribs = ribs.scaled(1, 1.1, .85)
    head = lathe([(-.082, .034), (-.078, .042), (-.044, .044, STEEL), (-.042, .046), (-.032, .046),
                  (-.030, .040, RED), (0, .041),
                  (.030, .040, STEEL), (.032, .046), (.042, .046), (.044, .044, YELLOW), (.078, .042),
                  (.082, .034)], RUBBER, 28, .003)
    body = group(handle, ribs, head.upright().moved(.30), lathe([(.238, .017), (.265, .023)], RED),
                 screw(.008, STEEL).moved(.30, 0, -.0405).on_both_sides())
    return Prop([Part('Body', body.turned(yaw=-90)), Part('Head', pivot=(0, 0, .30))], (-1, .5, -.3))


def wheel_drill():
    socket = group(lathe([(-.074, .008), (-.052, .008), (-.052, .015), (-.040, .015), (-.036, .019),
                          (0, .019), (0, .014, HOLE),
                          (-.020, .014)], STEEL, 18),
                   block(.024, .003, .008, RED, .001).moved(-.019, .0182).around_x(3))
    barrel = lathe([(-.246, .020), (-.242, .034), (-.222, .039, RED), (-.150, .040, BLACK),
                    (-.148, .042), (-.136, .042),
                    (-.134, .038, STEEL), (-.104, .035), (-.082, .022, BLACK), (-.080, .019),
                    (-.070, .017)], BLACK, 28, .003)
    cheek = group(slab([(-.160, .015), (-.214, .015), (-.214, -.015), (-.168, -.015)], .010, BLACK, .008, .002),
                  pictogram('flash', .022, YELLOW).moved(-.176, 0, -.0054),
                  *(block(.003, .018, .011, SLATE, .001).moved(x) for x in (-.193, -.200, -.207)))
    grip = group(
        slab([(-.140, -.020), (-.215, -.020), (-.205, -.065), (-.226, -.165), (-.172, -.165), (-.160, -.070),
              (-.142, -.056)], .040, RED, .02, .011),
        slab([(-.210, -.050), (-.208, -.075), (-.230, -.156), (-.188, -.156), (-.174, -.070)],
             .044, RUBBER, .018, .010),
        slab([(-.128, -.040), (-.156, -.040), (-.160, -.074), (-.132, -.072), (-.138, -.056)], .018, BLACK, .006, .003))
    battery = group(slab([(-.128, -.166), (-.170, -.152), (-.238, -.152), (-.238, -.180), (-.128, -.180)],
                         .060, RED, .008, .005),
                    block(.120, .044, .070, BLACK, .007).moved(-.180, -.198),
                    block(.024, .014, .073, YELLOW, .003).moved(-.142, -.194),
                    *(block(.008, .005, .071, GREEN_LAMP, .001).moved(x, -.200) for x in (-.196, -.208, -.220)))
    return Prop([Part('Body', group(barrel, cheek.moved(z=-.037).on_both_sides(), grip, battery)),
                 Part('Socket', socket)], (-.45, .3, -1))


DENT_DEPTH = .055    # of a car's dent, in its middle
ANCHOR_DEPTH = .07   # the game's anchor of a dent lies so far below the sound skin
PULL_TRAVEL = .15    # how far the game draws the whole tool back


def dent_puller():
    """A screw with a pad, a spring, and a sliding weight before a T handle. While the tool is drawn back, the shape key
    stretches the spring so that the pad stays on the rising metal, and runs the weight to its stop."""
    pad = lathe([(-.040, .001), (-.030, .006), (0, .007, RUBBER), (0, .062), (.006, .060, YELLOW),
                 (.016, .036), (.030, .022, BRASS),
                 (.032, .018), (.050, .018), (.050, .009)], STEEL, 28).moved(-DENT_DEPTH)
    turns = np.linspace(0, 1, 73)
    spring = tube(np.stack([turns * .10, np.cos(turns * 12 * np.pi) * .022, np.sin(turns * 12 * np.pi) * .022], 1),
                  .0042, WHITE, 6, 1)
    shaft = group(lathe([(-.01, .009), (.10, .009), (.49, .009)], STEEL, 14), rod(.10, .116, .028, IRON),
                  rod(.44, .456, .028, IRON))
    weight = lathe([(.130, .030), (.134, .044), (.150, .044), (.160, .029, RUBBER), (.200, .034),
                    (.240, .029, YELLOW), (.250, .044),
                    (.266, .044), (.270, .030)], YELLOW, 24, .004)
    bar = lathe([(-.100, .018), (-.096, .022), (-.084, .022, RUBBER), (-.080, .018), (-.050, .021),
                 (-.026, .017, YELLOW), (-.022, .024),
                 (.022, .024), (.026, .017, RUBBER), (.050, .021), (.080, .018, YELLOW), (.084, .022),
                 (.096, .022), (.100, .018)], YELLOW)

    def pull(points):
        x = points[:, 0] - ANCHOR_DEPTH
        stretch = np.clip(1 - x / .10, 0, 1) * (DENT_DEPTH - PULL_TRAVEL)
        return np.outer(stretch + ((x > .125) & (x < .28)) * .168, (1, 0, 0))
    whole = group(group(pad, spring, shaft, weight).scaled(1, 1.4, 1.4), bar.upright().scaled(1.3).moved(.50))
    return Prop([Part('Puller', whole.moved(ANCHOR_DEPTH), shape_key=('pull', pull))], (.6, .35, -1))
