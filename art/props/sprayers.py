"""Tools that spray. They are drawn from the side, nozzle at the origin and pointing to +x,
then turned to point to +z."""
from paints import BLACK, BLUE, BRASS, HOLE, IRON, NAVY, PINK, RED, RUBBER, SLATE, STEEL, WHITE, YELLOW
from prop import Part, Prop
from shapes import block, group, lathe, pictogram, rod, screw, slab, tube

FROM_BEHIND = (-1, .55, -.65)


def sprayer(**solids):
    return Prop([Part('Nozzle'), *(Part(name, solid.turned(yaw=-90)) for name, solid in solids.items())], FROM_BEHIND)


def hose(x, y, paint, radius=.009):
    """Hangs far enough to leave the screen."""
    path = [(x, y, 0), (x - .02, y - .08, 0), (x - .05, y - .25, -.02), (x - .12, y - .55, -.10),
            (x - .30, y - 1.0, -.25)]
    return tube(path, radius, paint)


def pistol(shell, sign):
    """The trigger handle of lance and washer; its barrel ends at the origin."""
    outline = [(0, .024), (-.13, .034), (-.182, .020), (-.180, -.035), (-.218, -.150), (-.165, -.168),
               (-.122, -.042), (0, -.030)]
    badge = group(slab([(-.022, .012), (-.125, .019), (-.135, -.016), (-.032, -.017)], .004, NAVY, .008, .001),
                  pictogram(sign, .024, WHITE).moved(-.108, 0, -.0024),
                  *(block(.005, .020, .005, shell, .001).turned(roll=-15).moved(x, -.001)
                    for x in (-.046, -.060, -.074)))
    coupling = lathe([(0, .013), (.016, .013), (.016, .010), (.022, .010), (.022, .014, RUBBER), (.06, .0105)],
                     BRASS, 14)
    return group(
        slab(outline, .048, shell, .024, .013),
        slab([(-.180, -.030), (-.225, -.150), (-.180, -.166), (-.140, -.045)], .052, RUBBER, .02, .012),
        slab([(-.030, .020), (-.036, .032), (-.130, .039), (-.186, .025), (-.186, -.004), (-.12, .015)],
             .022, BLACK, .012, .004),
        *(block(.034, .004, .054, SLATE, .0015).turned(roll=-17).moved(-.170 - .0062 * k, -.068 - .019 * k)
          for k in range(4)),
        tube([(-.040, -.025), (-.052, -.085), (-.100, -.150), (-.170, -.157)], .0075, shell),
        slab([(-.092, -.030), (-.120, -.035), (-.156, -.138), (-.138, -.138), (-.104, -.075)], .020, RED, .01, .004),
        badge.moved(z=-.0235).on_both_sides(),
        screw(.005, STEEL).moved(-.158, .002, -.0238).on_both_sides(),
        lathe([(-.012, .022), (.012, .020), (.014, .014)], BLACK),
        coupling.turned(roll=-107).moved(-.192, -.156))


def foam_lance():
    nozzle = group(lathe([(-.100, .022), (-.085, .029), (-.030, .031)], BLACK, 40, flutes=.09),
                   lathe([(-.032, .031), (-.020, .033), (0, .027), (0, .020, HOLE), (-.012, .018)], PINK, 24, .003))
    valve = group(rod(-.195, -.095, .011, BRASS), rod(-.186, -.168, .017, BRASS, sides=6, bevel=0),
                  block(.044, .040, .036, BRASS, .005).moved(-.130),
                  lathe([(.018, .016), (.040, .015), (.043, .009)], BLACK, 24, flutes=.14).upright().moved(-.130))
    bottle = lathe([(-.185, .036), (-.176, .043), (-.150, .043, WHITE), (-.112, .043, PINK),
                    (-.098, .043, WHITE), (-.078, .041),
                    (-.058, .030), (-.046, .018), (-.030, .018)], PINK, 28, .006)
    cap = rod(-.044, -.019, .022, BLACK, sides=32, flutes=.08)
    soap = group(bottle, cap, pictogram('bubbles', .028, BLUE).turned(roll=-90).moved(-.131, 0, -.0436).on_both_sides())
    return sprayer(Body=group(nozzle, valve, soap.upright().moved(-.130), pistol(BLUE, 'bubbles').moved(-.200)),
                   Hose=hose(-.408, -.208, RUBBER))


def pressure_washer():
    head = group(lathe([(-.105, .011), (-.085, .021), (-.035, .024)], BLACK, 32, flutes=.10),
                 lathe([(-.037, .025), (-.026, .026), (0, .017), (0, .011, HOLE), (-.008, .010)], YELLOW, 24),
                 rod(-.010, -.002, .004, BRASS, sides=8))
    lance = group(rod(-.30, -.10, .0085, STEEL, sides=14),
                  lathe([(-.335, .019), (-.322, .016), (-.215, .015), (-.205, .020), (-.195, .010)], RUBBER),
                  *(rod(x, x + .006, .0178, SLATE) for x in (-.305, -.285, -.265, -.245)),
                  rod(-.345, -.328, .017, BRASS, sides=6, bevel=0))
    return sprayer(Body=group(head, lance, pistol(YELLOW, 'drop').moved(-.355)), Hose=hose(-.563, -.208, BLUE))


def spray_gun():
    """The paint in its cup is white, for the game to tint."""
    outline = [(-.040, .020), (-.135, .020), (-.150, .046), (-.168, .046), (-.172, -.025),
               (-.192, -.140), (-.152, -.148),
               (-.128, -.030), (-.040, -.020)]
    horn = slab([(-.012, .010), (.010, .014), (.010, .021), (-.012, .023)], .012, BRASS, .004, .002)
    air_cap = group(lathe([(-.046, .025), (-.020, .025)], BLUE, 40, flutes=.07),
                    lathe([(-.021, .021), (-.008, .019), (-.002, .004)], STEEL),
                    horn.around_x(2))
    knob = group(rod(-.190, -.165, .005, IRON, sides=10), rod(-.202, -.184, .0105, BLUE, sides=24, flutes=.12))
    body = group(
        slab(outline, .034, STEEL, .016, .009), air_cap, knob.moved(y=.004), knob.moved(.004, .032),
        slab([(-.177, -.036), (-.195, -.128), (-.145, -.134), (-.126, -.042)], .040, BLUE, .016, .009),
        slab([(-.088, .014), (-.106, .014), (-.104, -.05), (-.116, -.112), (-.102, -.114), (-.087, -.055)],
             .038, IRON, .012, .003),
        screw(.006, BRASS).moved(-.097, .005, -.019).on_both_sides(),
        lathe([(0, .011), (.014, .011), (.014, .008), (.034, .008), (.034, .012, RUBBER), (.062, .009)], BRASS, 12)
        .turned(roll=-101).moved(-.172, -.140))

    def on_top(solid):
        return solid.turned(roll=108).moved(-.064, .014)
    holder = group(lathe([(0, .009), (.016, .009), (.016, .014), (.028, .014), (.046, .034), (.050, .034)], STEEL),
                   rod(.132, .146, .049, BLACK, sides=48, flutes=.05),
                   lathe([(.146, .040), (.152, .020), (.152, .007), (.162, .006)], BLACK))
    cup = lathe([(.046, .032), (.062, .040), (.134, .046)], WHITE, 28)
    return sprayer(Body=group(body, on_top(holder)), Paint=on_top(cup), Hose=hose(-.183, -.196, RED, .008))
