"""The banners of the events' popups, and the wallpapers as prizes."""
from functools import partial
from random import Random

from car_pictures import car
from chat_pictures import SKINS
from market_cards import COOL_HOURS, WARM_HOURS, country, scenery, track
from svg import (NAVY, WHITE, Picture, ball, block, box, darker, disc, faint, glyph, line, moved, oval, shape, sparkle,
                 words)
from tokens import BLUE, GOLD, GREEN, PINK, RED

PIXELS_A_UNIT = 4


def snowy_tier(foot, half, height):
    """One of a fir's triangles, with snow on its upper half."""
    top, brim, sag, left, right = foot - height, foot - height * .45, foot - height * .2, -half * .55, half * .55
    return (shape(f'M{-half} {foot}L0 {top} {half} {foot}Z', '#2F9A78 #1B6E5C') +
            shape(f'M{left} {brim}L0 {top} {right} {brim}Q0 {sag} {left} {brim}Z', WHITE))


def snowy_fir():
    tiers = (0, 13, 12), (-8, 10, 11), (-15, 7, 11)
    return box(-1.5, -1, 3, 5, 0, '#7A4E2A') + ''.join(snowy_tier(*tier) for tier in tiers)


def snowman():
    shadow, arms = oval(1, 0, 12, 2.5, '#8FB8E8', opacity=.6), line('M-7-12L-15-18M7-12L14-20', '#7A4E2A', 1)
    body = ball(0, -9, 9.5, '#F4F9FF', .5) + ball(0, -23, 6.5, '#F4F9FF', .5)
    face = disc(-2.2, -24, .8, NAVY) + disc(2.2, -24, .8, NAVY) + shape('M0-22.8L6-21.4 0-20.8Z', '#FF7A1E')
    scarf = line('M-5.5-17.5Q0-15 5.5-17.5M3-16.5L5-10', RED, 2.4)
    hat = block(-4.5, -35, 9, 7, 1, NAVY, .4) + block(-7, -29, 14, 1.8, .9, NAVY, .4)
    return shadow + arms + body + face + scarf + hat


def snowy_peaks():
    snow = shape('M0-50L21-30 10-34 3-25-7-34-19-32Z', WHITE)
    peak = shape('M-52 0L0-50 52 0Z', '#9CC4F0') + shape('M0-50L52 0H14L4-24Z', '#7AA6E0') + snow
    return ''.join(moved(peak, x, 56, size) for x, size in ((104, 1), (36, .85), (172, .75)))


def bunting():
    pennants = ''.join(moved(shape('M-3 0H3L0 6Z', (RED, GOLD, BLUE, GREEN)[index % 4]),
                             4 + 8 * index, 12 - (index - 3) ** 2 * .28) for index in range(10))
    return line('M0 8.6Q28 18 84-1', WHITE, .5) + pennants


def snow():
    """The sled on a slope below the mountains, 200 by 84."""
    dice = Random('snow')
    slopes = (shape('M0 48Q50 40 100 52T200 46V84H0Z', '#E4F1FF #C4DCF8') +
              shape('M0 66Q70 52 130 62T200 60V84H0Z', '#FFFFFF #DCEBFC'))
    firs = ''.join(moved(snowy_fir(), x, y, size)
                   for x, y, size in ((50, 50, .6), (152, 54, .7), (168, 58, 1), (189, 66, 1.5), (6, 58, 1.2)))
    flakes = ''.join(disc(dice.uniform(0, 200), dice.uniform(0, 60), dice.uniform(.3, .8), WHITE, opacity=.8)
                     for _ in range(50))
    tracks = line('M120 70Q150 68 176 60M124 74Q156 73 186 65', '#B4D0F0', 1.2)
    return (box(0, 0, 200, 60, 0, '#3C9CF4 #D4F0FF') + snowy_peaks() + slopes + firs + bunting() + flakes + tracks +
            moved(snowman(), 30, 77, 1.15) + moved(car('1034000'), 52, 14, .72))


def balloon(x, y, colour):
    return (line(f'M{x} {y + 10}q3 10-1 22', WHITE, .5) + ball(x, y, 10, colour, .6) +
            words('2', x, y, 15, WHITE, darker(colour, .5), .8))


def twos():
    """Two cars of the kind that can be won, 200 by 76."""
    pair = (moved(car('1002000'), 103, 16, .62) +
            moved(moved(car('1002000', paint=PINK), scale='-1 1'), 97, 16, .62))
    balloons = balloon(90, 16, PINK) + balloon(110, 14, BLUE)
    return moved(scenery(country, COOL_HOURS[0], 'twos'), y=-40) + balloons + pair


def busy():
    """A race passes the stand, 200 by 54."""
    racers = ''.join(faint(line(f'M{x + 54} 30h14M{x + 56} 36h20', WHITE, 1.2), .7) + moved(car(model), x, 11, .42)
                     for model, x in (('1012000', 2), ('1005000', 68), ('1010000', 132)))
    return moved(scenery(track, WARM_HOURS[2], 'busy'), y=-56) + racers


# Of the doodles on a wallpaper that is won: x, y and degrees.
DOODLES = (37, 27, -14), (63, 42, 12), (37, 58, 8), (62, 75, -10)


def wallpaper_prize(top, bottom, icons):
    """A phone that wears it, with a few of its doodles large enough to be told apart."""
    ink = darker(bottom, .38)
    doodles = ''.join(moved(glyph(icon, 0, 0, 22, ink), x, y, turn=lean) for icon, (x, y, lean) in zip(icons, DOODLES))
    screen = box(21.5, 8, 57, 84, 7, f'{top} {bottom}') + doodles + box(41, 6, 18, 5, 2.5, NAVY)
    return block(17, 2, 66, 96, 11, NAVY, 1) + screen + sparkle(88, 16, 8, '#FFE37A')


def pictures():
    for draw, height in ((snow, 84), (twos, 76), (busy, 54)):
        size = 200 * PIXELS_A_UNIT, height * PIXELS_A_UNIT
        yield Picture(f'events/{draw.__name__}', size, draw, (0, 0, 200, height))
    for index, skin in enumerate(SKINS[1:], 1):
        yield Picture(f'events/wallpaper_{index}', (360, 360), partial(wallpaper_prize, *skin))
