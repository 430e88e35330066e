"""What people wear on their heads."""
from people.figure import Worn
from people.hair import cloud
from svg import (WHITE, around, ball, block, box, clipped, darker, disc, glyph, lighter, line, mirrored, moved, oval,
                 oval_outline, shape, solid, tube)
from tokens import GOLD, PINK, RED, STEEL

DOME = 'M-33-17C-35-56 35-56 33-17Q0-25-33-17Z'
BLACK = '#303647'


def feather(colour):
    """Grows upwards from the origin."""
    barbs = line('M0 3Q-1-16 4-29M0-12L5-17M0-17L-3-22', darker(colour, .3), 1)
    return solid('M0 0C-12-10-9-28 5-36C12-24 10-8 0 0Z', colour, 1.3) + barbs


def flower(colour):
    return around(ball(0, -4.5, 3.6, colour, 1), 5) + ball(0, 0, 2.8, GOLD, 1)


def peaked(colour, badge):
    crown = solid('M-30-28C-52-44-22-57 0-57C22-57 52-44 30-28Z', colour)
    band = solid('M-32-20V-31Q0-38 32-31V-20Z', darker(BLACK, .1)) + line('M-30-25Q0-31 30-25', GOLD, 1.8)
    peak = solid('M-33-21Q0-29 33-21Q24-13 0-13Q-24-13-33-21Z', BLACK) + line('M-19-19Q-10-22 0-22', WHITE, 1.5, .4)
    return Worn(crown + band + peak + ball(0, -43, 8, GOLD, 1.3) + glyph(badge, 0, -43, 12, darker(GOLD, .6)))


def straw(band, trimming=''):
    colour = '#F2CB6E'
    brim = solid('M-56-15Q-44-34 0-35Q44-34 56-15Q30-23 0-22Q-30-23-56-15Z', colour)
    crown = solid('M-28-29C-28-64 28-64 28-29Q0-33-28-29Z', colour)
    ribbon = solid('M-28-29L-27-37Q0-42 27-37L28-29Q0-33-28-29Z', band, 1.3)
    weave = line('M-18-47Q0-52 18-47M-22-41Q0-46 22-41M-46-21Q-38-25-30-26M46-21Q38-25 30-26', darker(colour, .22), 1)
    back = solid(oval_outline(0, -14, 56, 15), darker(colour, .25))
    return Worn(brim + crown + ribbon + weave + trimming, back)


def cap(colour, badge):
    button, dark = ball(0, -47, 3.4, darker(colour, .2), 1.3), darker(colour, .15)
    front = shape('M-17-23Q-15-42 0-44Q15-42 17-23Z', WHITE) + glyph(badge, 0, -34, 15, dark)
    return Worn(button + solid(DOME, colour) + front + solid('M-34-18Q0-33 38-22Q48-18 45-13Q10-23-34-15Z', dark))


def beanie(colour):
    ribs = ''.join(line(f'M{x} {-29 + x * x / 190}v7', darker(colour, .3), 1.2) for x in range(-28, 29, 7))
    return Worn(cloud([(-3, -54, 5), (3, -54, 5), (0, -57, 5)], '#FFF3DC') + moved(solid(DOME, colour), y=-4) +
                solid('M-34-14V-25Q0-39 34-25V-14Q0-26-34-14Z', lighter(colour, .12)) + ribs)


def beret(colour):
    felt = solid('M-33-19C-58-24-40-52-4-51C28-51 44-36 29-27Q0-34-33-19Z', colour)
    return Worn(tube('M-4-50l3-7', colour, 2.6) + felt + line('M-32-34Q-22-45-6-45', lighter(colour, .45), 2.2))


def bowler(colour):
    """A tiny one, on the side of a big head."""
    hat = solid('M-14 0C-16-25 16-25 14 0Z', colour) + box(-14, -6, 28, 5, 0, RED) + block(-20, -2, 40, 5, 2.5, colour)
    return Worn(moved(hat + moved(flower(WHITE), 10, -8, .75), 7, -36, turn=10))


def plumed(colour):
    feathers = ''.join(moved(feather(tint), 22, -33, size, turn)
                       for tint, size, turn in (('#FFD86B', .9, 70), ('#54D6C8', 1, 38), (WHITE, .85, 6)))
    brim = solid('M-68-14Q-50-36 0-36Q50-38 68-24Q40-20 0-22Q-40-22-68-14Z', colour)
    crown = solid('M-27-31C-30-63 30-63 27-32Q0-36-27-31Z', colour) + line('M-26-35Q0-41 26-36', GOLD, 5)
    back = solid(oval_outline(0, -14, 68, 20), darker(colour, .3))
    return Worn(moved(brim + crown + feathers + moved(flower(PINK), 19, -34, 1.3), turn=-4), moved(back, turn=-8))


def chef():
    return Worn(cloud([(-24, -44, 12), (-9, -51, 12), (9, -51, 12), (24, -44, 12), (0, -40, 14)], WHITE) +
                solid('M-29-21V-35Q0-42 29-35V-21Q0-29-29-21Z', '#F4F7FB'))


def kerchief(colour):
    outline = 'M-34-8C-40-54 40-54 34-8Q24-27 0-27Q-24-27-34-8Z'
    places = (-27, -26), (-17, -34), (-4, -32), (8, -37), (18, -31), (29, -22), (-8, -41)
    dots = ''.join(disc(x, y, 2.2, WHITE) for x, y in places)
    knot = mirrored(solid('M0 0Q6-18 20-13Q17 1 0 0Z', colour)) + ball(0, -1, 4.5, colour)
    return Worn(solid(outline, colour) + clipped(dots, outline) + moved(knot, 10, -42, turn=14))


def headscarf(colour):
    outside = 'M0-44C30-44 41-20 39 8C38 24 34 34 30 40Q34 58 0 60Q-34 58-30 40C-34 34-38 24-39 8C-41-20-30-44 0-44Z'
    opening = 'M0-26C-20-24-30-10-29 6C-28 22-14 34 0 34C14 34 28 22 29 6C30-10 20-24 0-26Z'
    folds = line('M31 24Q16 46-20 39M27 42Q12 56-12 53', darker(colour, .3), 1.4)
    stars = ''.join(glyph('star', x, y, 7, GOLD) for x, y in ((-23, -29), (3, -36), (26, -25), (-16, 46), (15, 46)))
    return Worn(solid(outside + opening, colour) + folds + stars)


def fire_helmet():
    brim = solid('M-44-12Q-38-28 0-29Q38-28 44-12Q0-26-44-12Z', darker(RED, .1))
    dome = moved(solid(DOME, RED), y=-6) + line('M-24-35Q-21-43-14-46', WHITE, 2.4, .5)
    shield = solid('M-11-50L0-56 11-50V-36Q8-29 0-27Q-8-29-11-36Z', GOLD) + glyph('fire', 0, -41, 17, darker(RED, .1))
    return Worn(brim + dome + shield)


def curlers_under_helmet():
    curler = block(-7, -4.5, 14, 9, 4, PINK, 1.3) + line('M-2.5-4V4M2.5-4V4', WHITE, 1, .7)
    return mirrored(moved(curler, 36, 6, turn=70) + moved(curler, 34, 20, turn=110) + moved(curler, 17, -23, turn=18))


def racing_helmet(colour, curlers=False):
    outline = 'M-38 0C-46-68 46-68 38 0L31-2Q32-25 0-26Q-32-25-31-2Z'
    stripe_and_strap = box(-7, -60, 14, 40, 0, WHITE) + line('M-42-28Q0-46 42-28', BLACK, 7)
    goggle = disc(12, -38, 9.5, '#E5FAFF #58B8F0', darker(GOLD, .25), 3.4) + line('M7-39Q8-43 12-43', WHITE, 1.6)
    helmet = solid(outline, colour) + clipped(stripe_and_strap, outline) + mirrored(goggle)
    return Worn(helmet + (curlers_under_helmet() if curlers else ''))


def headset(colour):
    band, boom = tube('M-35 0C-42-58 42-58 35 0', BLACK, 4), tube('M-35 12Q-32 28-17 27', BLACK, 1.6, .8)
    cups = mirrored(block(29, -7, 13, 24, 6, colour) + line('M37-1V10', WHITE, 1.6, .5))
    return Worn(band + boom + oval(-15, 27, 4.5, 3.4, BLACK) + cups)


def loupe():
    lens = ball(14, -26, 9, GOLD) + disc(14, -26, 5.5, '#E5FAFF #58B8F0', darker(GOLD, .5), 1.2)
    return Worn(line('M-32-17Q0-32 32-17', '#6A4326', 4.5) + lens)


def sunglasses():
    """Pushed up into the hair."""
    lenses = mirrored(solid('M2-35H25Q25-21 14-21Q3-21 2-35Z', '#27436E') + line('M9-26L14-32', WHITE, 1.6, .6))
    return Worn(lenses + line('M-30-33L-25-35H25L30-33', GOLD, 2.2))


def spanner_behind_ear():
    outline = 'M-2.6 18V-12C-10-15-9-25-3.4-27V-19H3.4V-27C9-25 10-15 2.6-12V18Q0 21-2.6 18Z'
    return moved(solid(outline, lighter(STEEL, .2), 1.4), 39, -7, turn=24)
