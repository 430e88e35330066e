"""The banners of the events' popups, and the wallpapers as prizes."""
from functools import partial
from random import Random

from car_pictures import car
from chat_pictures import SKINS
from market_cards import COOL_HOURS, WARM_HOURS, country, scenery, track
from svg import NAVY, WHITE, Picture, ball, block, box, darker, disc, faint, glyph, line, moved, oval, shape, sparkle, words
from tokens import BLUE, GOLD, GREEN, PINK, RED

PIXELS_A_UNIT = 4


def snowy_fir():
    tiers = ((0, 13, 12), (-8, 10, 11), (-15, 7, 11))
    return box(-1.5, -1, 3, 5, 0, '#7A4E2A') + ''.join(
        shape(f'M{-half} {y}L0 {y - height} {half} {y}Z', '#2F9A78 #1B6E5C') +
        shape(f'M{-half * .55} {y - height * .45}L0 {y - height} {half * .55} {y - height * .45}Q0 {y - height * .2} {-half * .55} {y - height * .45}Z', WHITE)
        for y, half, height in tiers)


def snowman():
    face = disc(-2.2, -24, .8, NAVY) + disc(2.2, -24, .8, NAVY) + shape('M0-22.8L6-21.4 0-20.8Z', '#FF7A1E')
    return (oval(1, 0, 12, 2.5, '#8FB8E8', opacity=.6) + line('M-7-12L-15-18M7-12L14-20', '#7A4E2A', 1) + ball(0, -9, 9.5, '#F4F9FF', .5) + ball(0, -23, 6.5, '#F4F9FF', .5) +
            face + line('M-5.5-17.5Q0-15 5.5-17.5M3-16.5L5-10', RED, 2.4) + block(-4.5, -35, 9, 7, 1, NAVY, .4) + block(-7, -29, 14, 1.8, .9, NAVY, .4))


def snow():
    """The sled on a slope below the mountains, 200 by 84."""
    dice = Random('snow')
    peak = shape('M-52 0L0-50 52 0Z', '#9CC4F0') + shape('M0-50L52 0H14L4-24Z', '#7AA6E0') + shape('M0-50L21-30 10-34 3-25-7-34-19-32Z', WHITE)
    peaks = ''.join(moved(peak, x, 56, size) for x, size in ((104, 1), (36, .85), (172, .75)))
    slopes = shape('M0 48Q50 40 100 52T200 46V84H0Z', '#E4F1FF #C4DCF8') + shape('M0 66Q70 52 130 62T200 60V84H0Z', '#FFFFFF #DCEBFC')
    firs = ''.join(moved(snowy_fir(), x, y, size) for x, y, size in ((50, 50, .6), (152, 54, .7), (168, 58, 1), (189, 66, 1.5), (6, 58, 1.2)))
    flags = ''.join(moved(shape('M-3 0H3L0 6Z', (RED, GOLD, BLUE, GREEN)[k % 4]), 4 + 8 * k, 12 - (k - 3) ** 2 * .28) for k in range(10))
    flakes = ''.join(disc(dice.uniform(0, 200), dice.uniform(0, 60), dice.uniform(.3, .8), WHITE, opacity=.8) for _ in range(50))
    return (box(0, 0, 200, 60, 0, '#3C9CF4 #D4F0FF') + peaks + slopes + firs + line('M0 8.6Q28 18 84-1', WHITE, .5) + flags + flakes +
            line('M120 70Q150 68 176 60M124 74Q156 73 186 65', '#B4D0F0', 1.2) + moved(snowman(), 30, 77, 1.15) + moved(car('1034000'), 52, 14, .72))


def twos():
    """Two cars of the kind that can be won, 200 by 76."""
    balloons = ''.join(line(f'M{x} {y + 10}q3 10-1 22', WHITE, .5) + ball(x, y, 10, colour, .6) + words('2', x, y, 15, WHITE, darker(colour, .5), .8)
                       for x, y, colour in ((90, 16, PINK), (110, 14, BLUE)))
    pair = moved(car('1002000'), 103, 16, .62) + moved(moved(car('1002000', paint=PINK), scale='-1 1'), 97, 16, .62)
    return moved(scenery(country, COOL_HOURS[0], 'twos'), y=-40) + balloons + pair


def busy():
    """A race passes the stand, 200 by 54."""
    racers = ''.join(faint(line(f'M{x + 54} 30h14M{x + 56} 36h20', WHITE, 1.2), .7) + moved(car(model), x, 11, .42)
                     for model, x in (('1012000', 2), ('1005000', 68), ('1010000', 132)))
    return moved(scenery(track, WARM_HOURS[2], 'busy'), y=-56) + racers


def wallpaper_prize(top, bottom, icons):
    """A phone that wears it, with a few of its doodles large enough to be told apart."""
    ink = darker(bottom, .38)
    doodles = ''.join(moved(glyph(icon, 0, 0, 22, ink), x, y, turn=lean) for icon, (x, y, lean) in zip(icons, ((37, 27, -14), (63, 42, 12), (37, 58, 8), (62, 75, -10))))
    return block(17, 2, 66, 96, 11, NAVY, 1) + box(21.5, 8, 57, 84, 7, f'{top} {bottom}') + doodles + box(41, 6, 18, 5, 2.5, NAVY) + sparkle(88, 16, 8, '#FFE37A')


def pictures():
    for draw, height in ((snow, 84), (twos, 76), (busy, 54)):
        yield Picture(f'events/{draw.__name__}', (200 * PIXELS_A_UNIT, height * PIXELS_A_UNIT), draw, (0, 0, 200, height))
    yield from (Picture(f'events/wallpaper_{index}', (360, 360), partial(wallpaper_prize, *SKINS[index])) for index in range(1, len(SKINS)))
