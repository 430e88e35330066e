"""The scenery of the market's cards, 200 by 150. The screen lays the car's picture over its lower middle."""
import colorsys
from functools import partial
from random import Random
from typing import NamedTuple

from sources import ECONOMY
from studio import own_colour
from svg import WHITE, Picture, around, blurred, box, darker, disc, faint, lighter, line, mix, moved, oval, shape

HORIZON = 88


class Hour(NamedTuple):
    sky: str
    haze: str
    land: str
    road: str
    light: str

    def at(self, nearness):
        """The colour of things, from 0 at the horizon to 1 beside the road."""
        return mix(self.haze, self.land, nearness)


WARM_HOURS = (Hour('#FF9A56', '#FFE6A0', '#D8603C', '#F29448', '#FFF8DC'),
              Hour('#F878A8', '#FFDDB8', '#9C4C98', '#E088A0', '#FFF4DC'),
              Hour('#FFC43C', '#FFF4C4', '#D88828', '#F4B850', WHITE))
COOL_HOURS = (Hour('#38A0F4', '#D4F2FF', '#2878B8', '#74AEDC', WHITE),
              Hour('#30C0C0', '#E4FCD8', '#1C8C78', '#68C0A8', '#FFFCE0'),
              Hour('#283C9C', '#A8A0F4', '#242C78', '#5C64BC', '#FFE890'))


def hills(hour, dice):
    def ridge(top, nearness):
        heights = [top + dice.uniform(-9, 9) for _ in range(4)]
        outline = f'M0 {heights[0]}'
        for x, here, there in zip((67, 134, 201), heights, heights[1:]):
            outline += f'C{x - 40} {here} {x - 30} {there} {x} {there}'
        return shape(f'{outline}V{HORIZON}H0Z', hour.at(nearness))
    return ridge(58, .2) + ridge(72, .38)


def country(hour, dice):
    crown = disc(0, -19, 9, hour.at(.75)) + disc(-6, -13, 6, hour.at(.75)) + disc(6, -13, 6.5, hour.at(.85))
    tree = box(-1, -12, 2, 12, 0, hour.at(.95)) + crown
    sails = around(shape('M-.6 0V-21H5V-5H.6V0Z', hour.light), 4)
    mill = shape('M-7 0L-4-30H4L7 0Z', hour.at(.6)) + moved(sails, 0, -29, turn=24)
    posts = ''.join(f'M{x} {HORIZON}v-7' for x in range(3, 200, 8))
    fence = line(f'M0 {HORIZON - 4}H200{posts}', hour.light, 1.2, .8)
    land = hills(hour, dice) + moved(mill, dice.choice((46, 160)), 72)
    return land + ''.join(moved(tree, x, HORIZON, dice.uniform(1, 1.7)) for x in (8, 27, 186)) + fence


def mountains(hour, dice):
    snow = shape('M0-56L15-40 7-42 2-35-5-42-14-41Z', hour.light)
    peak = shape('M-52 0L0-56 52 0Z', hour.at(.32)) + shape('M0-56L52 0H14L4-26Z', hour.at(.46)) + snow
    fir = shape('M0-30L7-17H4L10-7H6L12 0H-12L-6-7H-10L-4-17H-7Z', hour.at(.85))
    return (''.join(moved(peak, x + dice.uniform(-12, 12), HORIZON, dice.uniform(.85, 1.25)) for x in (100, 30, 165)) +
            ''.join(moved(fir, x, HORIZON, dice.uniform(.7, 1.4)) for x in (5, 18, 32, 170, 183, 196)))


def harbour(hour, dice):
    tower = (shape('M-7 2L-4-40H4L7 2Z', WHITE) +
             shape('M-6.3-8L-5.6-17H5.6L6.3-8ZM-5-26L-4.5-34H4.5L5-26Z', '#E8503C'))
    lantern = box(-3, -47, 6, 7, 0, '#FFE37A') + shape('M-6-47L0-53 6-47ZM-6-41H6V-39H-6Z', hour.at(1))
    lighthouse = shape('M-20 8Q0-8 24 8Z', hour.at(.8)) + tower + lantern
    boat = shape('M0-3V-24L12-3ZM-2-3V-19L-10-3Z', WHITE) + shape('M-11-1H13L9 3H-8Z', hour.at(.9))
    waves = ''.join(line(f'M{dice.uniform(0, 190)} {dice.uniform(71, 86)}h{dice.uniform(5, 14)}', hour.light, .9, .6)
                    for _ in range(16))
    sea = box(0, 68, 200, 20, 0, f'{hour.at(.35)} {hour.at(.6)}') + waves
    return sea + moved(lighthouse, 176, 74) + moved(boat, 22, 73) + moved(boat, dice.uniform(50, 70), 68, .55)


def windows(hour, dice, x, top, width, step):
    return ''.join(box(left, y, step * .45, step * .55, .4, hour.light, opacity=dice.choice((.25, .5, .9)))
                   for left in range(x + 3, x + width - 4, step) for y in range(top + 4, HORIZON - 6, step))


def town(hour, dice):
    body = hills(hour, dice)
    for x in range(-6, 200, 26):
        top, plaster = dice.randint(48, 64), dice.choice(('#FF8C6C', '#FFD86C', '#6CC8E8', '#FFFFFF'))
        wall = box(x, top, 25, HORIZON - top, 0, mix(hour.at(.5), plaster, .4))
        roof = shape(f'M{x - 1.5} {top}l14-12 14 12Z', hour.at(.9))
        body += wall + roof + windows(hour, dice, x + 1, top, 25, 7)
    return body


def city(hour, dice):
    body = ''.join(box(x, dice.randint(26, 58), 16, 70, 0, hour.at(.25)) for x in range(0, 200, 15))
    for x in range(-4, 200, 23):
        top = dice.randint(50, 66) - abs(x - 90) // 4
        wall = box(x, top, 21, HORIZON - top, 1, hour.at(dice.uniform(.55, .85)))
        body += wall + windows(hour, dice, x, top, 21, 5)
    return body


def track(hour, dice):
    shirts = hour.light, '#FF7B66', '#FFDE55', '#7CCBFF'
    crowd = ''.join(disc(x + y % 3, y, 1.5, dice.choice(shirts)) for x in range(2, 200, 5) for y in (60, 65, 70, 75))
    flags = ''.join(line(f'M{x} 48V32', hour.at(.9), .8) +
                    shape(f'M{x} 32l11 3.5-11 3.5Z', dice.choice((WHITE, '#E23A2C', '#FFDE55')))
                    for x in range(12, 200, 34))
    stand, roof = box(0, 52, 200, 30, 0, hour.at(.7)), box(0, 47, 200, 6, 0, hour.at(.95))
    chequers = ''.join(box(x, 80 + (x // 4 % 2) * 4, 4, 4, 0, hour.at(1)) for x in range(0, 200, 4))
    return stand + crowd + flags + roof + box(0, 80, 200, 8, 0, WHITE) + chequers


def sky(hour, dice):
    sun_x = dice.choice((62, 100, 138))
    sun = ''.join(disc(sun_x, 38, radius, hour.light, opacity=share)
                  for radius, share in ((38, .12), (26, .18), (15, .9)))
    cloud = box(-17, -3, 36, 7, 3.5, WHITE) + disc(-4, -4, 6.5, WHITE) + disc(6, -2.5, 5, WHITE)
    clouds = ''.join(faint(moved(cloud, x + dice.uniform(-12, 12), dice.uniform(14, 34), dice.uniform(.6, 1)), .6)
                     for x in (32, 168))
    return box(0, 0, 200, HORIZON, 0, f'{hour.sky} {hour.haze}') + sun + clouds


def road(hour):
    ground = box(0, HORIZON, 200, 62, 0, f'{lighter(hour.road, .3)} {darker(hour.road, .1)}')
    verge = box(0, HORIZON, 200, 2.5, 0, hour.at(.9), opacity=.5)
    return ground + verge + blurred(oval(100, 120, 80, 17, hour.haze, opacity=.4), 6)


def scenery(scene, hour, seed):
    dice = Random(seed)
    return sky(hour, dice) + scene(hour, dice) + road(hour)


def flattering_hours(car_id):
    """Warm skies for blue, green and dark cars, cool ones for the rest."""
    hue, saturation, value = colorsys.rgb_to_hsv(*own_colour(car_id))
    return WARM_HOURS if value < .4 or (.22 < hue < .8 and saturation > .12) else COOL_HOURS


def pictures():
    for index, car in enumerate(car for car in ECONOMY.cars.values() if car.chapter):
        scenes = (harbour, country, town, mountains) if car.height < .45 else (city, mountains, track, harbour)
        hour = flattering_hours(car.id)[index % 3]
        draw = partial(scenery, scenes[index % 4], hour, car.id)
        yield Picture(f'_leveIBg/bg_{car.id}_paper', (600, 450), draw, (0, 0, 200, 150))
