"""Pictures of the older ways to trade: the level map's road, the rental's town and markers, the dial, a few signs."""
import math
from functools import partial
from random import Random
from xml.etree import ElementTree

from svg import (NAVY, RES, WHITE, Picture, around, ball, block, blurred, box, darker, disc, faint, glyph, lighter,
                 line, moved, oval, shape, solid, tube, words)

# As the looks map.land and rent.ground, which go on beyond the pictures
GRASS, TOWN_GRASS = '#8FD173', '#A7D98A'
ASPHALT, KERB, WATER = '#66748A', '#E9EDF2', '#5DB8F0'
ROOFS = ('#E8604C', '#F2A33C', '#4F93E0', '#E8604C', '#8C7BD8', '#3FB3A5')
LEAVES = ('#3FA552', '#55B84E', '#2F9460')
MAP_WIDTH, BEND_HEIGHT, BEND_REACH = 1024, 400, 280
TOWN_SIZE, STREET_WIDTH = (1024, 1700), 50


def shadow(body):
    return faint(moved(body, 5, 7), .2)


def tree(x, y, dice, size=1):
    radius, leaves = dice.uniform(17, 25) * size, dice.choice(LEAVES)
    return (shadow(disc(x, y, radius, NAVY)) + ball(x, y, radius, leaves, 1.5) +
            disc(x - radius * .25, y - radius * .3, radius * .45, lighter(leaves, .25)))


def house(x, y, across, down, dice):
    """Seen from above, with its upper left corner at x, y."""
    roof = dice.choice(ROOFS)
    sunny_half = (across, down / 2) if across > down else (across / 2, down)
    chimney_x, chimney_y = x + across * dice.uniform(.2, .65), y + down * dice.uniform(.15, .6)
    return (shadow(box(x, y, across, down, 5, NAVY)) + box(x, y, across, down, 5, roof) +
            box(x, y, *sunny_half, 4, lighter(roof, .2)) + box(x, y, across, down, 5, 'none', darker(roof, .45)) +
            block(chimney_x, chimney_y, 10, 10, 2, '#F4EDE0', 1.2))


def pond(x, y, across, down):
    return (oval(x, y, across + 7, down + 7, '#F2E3B3') + oval(x, y, across, down, f'{WATER} {darker(WATER, .12)}') +
            line(f'M{x - across * .5} {y - down * .2}h{across * .4}M{x} {y + down * .3}h{across * .45}', WHITE, 3, .6))


def tufts(dice, left, top, across, down, count, ground):
    def tuft():
        x, y = left + dice.uniform(0, across), top + dice.uniform(12, down - 12)
        if dice.random() < .3:
            return disc(x, y, 4, dice.choice((WHITE, '#FFE37A', '#FFA6C2')))
        return line(f'M{x - 5} {y - 6}l4 7 1-10 2 10 4-6', darker(ground, .14), 2.2)
    return ''.join(tuft() for _ in range(count))


def dashes(outline, width):
    return (f'<path d="{outline}" fill="none" stroke="{WHITE}" stroke-width="{width / 16}" '
            f'stroke-dasharray="{width / 4} {width / 3}" opacity=".85"/>')


def paved(outline, width):
    kerb = line(outline, darker(KERB, .2), width + 18) + line(outline, KERB, width + 14)
    return kerb + line(outline, ASPHALT, width) + dashes(outline, width)


# The level map. Its pictures are cut from one road, so that they join.


def winding_road(number):
    """Three bends, the middle one between y 0 and BEND_HEIGHT. It bulges to the left when its number is even."""
    outline = ''
    for step in range(3):
        side, foot = (1 if (number + step) % 2 == 0 else -1), (2 - step) * BEND_HEIGHT
        reach, head = side * BEND_REACH, foot - BEND_HEIGHT
        outline += f'M0 {foot}H{reach * .4}C{reach * 1.2} {foot} {reach * 1.2} {head} {reach * .4} {head}H0'
    # Each bend begins its dashes anew, so they are the same in both pictures that show them.
    return paved(outline, 68)


def meadow(dice, height):
    left, tuft_count = -MAP_WIDTH / 2, height // 5
    return box(left, 0, MAP_WIDTH, height, 0, GRASS) + tufts(dice, left, 0, MAP_WIDTH, height, tuft_count, GRASS)


def bend(number):
    dice, outside = Random(number), (-1 if number % 2 == 0 else 1)
    corners = tree(outside * 345, 40, dice) + tree(outside * 352, 355, dice, 1.2) + tree(outside * 305, 378, dice, .7)
    beyond = ''.join(tree(side * dice.uniform(405, 490), y + dice.uniform(-12, 12), dice, 1.2)
                     for side in (-1, 1) for y in (50, 130, 350))
    across_the_road = (house(-outside * 300 - 40, 14, 80, 48, dice) + tree(-outside * 225, 372, dice, .9) +
                       tree(-outside * 330, 366, dice))
    land = meadow(dice, BEND_HEIGHT) + pond(outside * 450, 240, 46, 56)
    return land + winding_road(number) + corners + beyond + across_the_road


def road_start():
    return meadow(Random(8), 100) + winding_road(-1)


def road_end(height=300):
    """The road goes on into the clouds."""
    dice = Random(9)
    wood = ''.join(tree(x, dice.uniform(170, 215), dice, 1.3) for x in range(-120, 500, 70))
    return meadow(dice, height) + moved(winding_road(10), y=height - BEND_HEIGHT) + wood


def clouds():
    dice = Random(3)
    def bank(y, colour):
        puffs = (disc(x, y + dice.uniform(-14, 10), dice.uniform(40, 62), colour) for x in range(0, MAP_WIDTH + 60, 78))
        return box(0, 0, MAP_WIDTH, y, 0, colour) + ''.join(puffs)
    return faint(blurred(bank(150, NAVY), 6), .15) + bank(140, '#DCEEFC') + bank(96, WHITE)


# The rental's town


def streets():
    """As the template has them, but with y downwards."""
    text = ElementTree.parse(RES / '_Rent/Town.xml').getroot().get('streets')
    return [(x1, -y1, x2, -y2) for x1, y1, x2, y2 in (map(float, street.split()) for street in text.split('|'))]


def is_free(x, y, across, down, taken):
    return all(x > right or x + across < left or y > bottom or y + down < top for left, top, right, bottom in taken)


# Where the town's river and its pond lie: left, top, right, bottom.
RIVER_BED, POND_BED = (-540, 335, 540, 530), (-60, -100, 70, 0)


def town_land(dice):
    (width, height), river = TOWN_SIZE, 'M-540 420C-300 330-200 520 60 470S380 380 540 450'
    meadows = (box(-width / 2, -height / 2, width, height, 0, TOWN_GRASS) +
               tufts(dice, -width / 2, -height / 2, width, height, 260, TOWN_GRASS))
    return meadows + line(river, '#F2E3B3', 96) + line(river, WATER, 80) + pond(5, -50, 52, 38)


def is_in_town(x, y):
    return abs(x) <= 370 and -480 < y < 210


def houses_and_trees(dice):
    """Tries many places, first for houses, then for trees, and takes those that are free; outside the town, a few."""
    (width, height), margin, gap = TOWN_SIZE, STREET_WIDTH / 2 + 13, 7
    taken = [(min(x1, x2) - margin, min(y1, y2) - margin, max(x1, x2) + margin, max(y1, y2) + margin)
             for x1, y1, x2, y2 in streets()] + [RIVER_BED, POND_BED]
    things = ''
    for attempt in range(9000):
        is_house = attempt < 5000
        across, down = dice.choice(((66, 46), (46, 62), (52, 44))) if is_house else (34, 34)
        x, y = dice.uniform(-width / 2, width / 2 - across), dice.uniform(-height / 2, height / 2 - down)
        if not is_free(x, y, across, down, taken):
            continue
        if not is_in_town(x + across / 2, y) and dice.random() > (.012 if is_house else .07):
            continue
        taken.append((x - gap, y - gap, x + across + gap, y + down + gap))
        things += house(x, y, across, down, dice) if is_house else tree(x + 17, y + 17, dice, .85)
    return things


def town():
    dice = Random(5)
    land, things = town_land(dice), houses_and_trees(dice)
    outline = ''.join(f'M{x1} {y1}L{x2} {y2}' for x1, y1, x2, y2 in streets())
    junctions = ''.join(disc(x, y, STREET_WIDTH / 2 - 1, ASPHALT)
                        for x1, y1, x2, y2 in streets() for x, y in ((x1, y1), (x2, y2)))
    return land + paved(outline, STREET_WIDTH) + junctions + things


CAR_OUTLINE = 'M50 6C66 6 72 12 72 26V80C72 91 66 94 50 94S28 91 28 80V26C28 12 34 6 50 6Z'


def marker_body():
    """White, for the game to tint. The nose points up."""
    return shape(CAR_OUTLINE, '#FFFFFF #E2E2E2') + box(21, 35, 9, 6, 3, WHITE) + box(70, 35, 9, 6, 3, WHITE)


def marker_glass():
    glass = '#27436B'
    panes = (shape('M33 33Q50 26 67 33L64 46Q50 42 36 46Z', glass) +
             shape('M36 70Q50 73 64 70L66 80Q50 85 34 80Z', glass))
    lamps = ''.join(oval(x, 12, 5, 3, '#FFF3B0') + box(x - 5, 89, 10, 4, 2, '#E23A2C') for x in (39, 61))
    return line(CAR_OUTLINE, NAVY, 3.5) + panes + line('M33 48V68M67 48V68', glass, 3) + lamps


def badge_event():
    pin = solid('M50 95L36 76A36 36 0 1 1 64 76Z', '#F0503C', 3)
    return pin + disc(50, 43, 29, 'none', WHITE, 3.5) + words('!', 51, 43, 52, WHITE)


def dial():
    """The face inside the ring. Its numbers are percents of the car's price: two degrees for each."""
    def label(rate):
        angle = math.radians(2 * (200 - rate))
        return words(f'{rate}%', 50 + 38.5 * math.sin(angle), 50 - 39.5 * math.cos(angle), 4.6, '#7FA6D4')
    ticks = around(line('M0-48.2V-46.4', '#4C74A8', .45), 72) + around(line('M0-48.2V-45', '#A9C8E8', .8), 18)
    labels = ''.join(map(label, (200, 170, 140, 110, 80, 50)))
    return disc(50, 50, 49.5, '#061A3A #10356A') + moved(ticks, 50, 50) + labels


def biscuit():
    bitten = 'M50 8A42 42 0 1 0 91 41A11 11 0 0 1 78 30A12 12 0 0 1 66 17A9 9 0 0 1 58 9Z'
    chips = ''.join(moved(block(-5, -4, 10, 8, 3.5, '#6B3A1E', 1), x, y, turn=x * 7)
                    for x, y in ((42, 24), (22, 46), (30, 71), (58, 79), (77, 60)))
    return solid(bitten, '#E9A953', 3) + chips + glyph('flash', 51, 51, 44, '#FFF6C0 #FFD23C', '#8A4A12', 2)


def magnifier():
    handle = tube('M64 64L88 88', '#E8503C', 11, 2.2)
    ring = tube('M11 40a29 29 0 1 0 58 0a29 29 0 1 0-58 0', '#FFC62E', 7, 2.2)
    return handle + disc(40, 40, 29, '#DFF4FF', opacity=.55) + ring + line('M23 38A18 18 0 0 1 38 22', WHITE, 4.5)


# By name: pixels, and what draws it in a square of 100.
SIGNS = {'marker_body': (112, marker_body), 'marker_glass': (112, marker_glass), 'badge_event': (128, badge_event),
         'dial': (500, dial), 'stamina': (224, biscuit), 'magnifier': (224, magnifier)}


def pictures():
    def stretch(name, height, draw):
        return Picture(f'_dormant/{name}', (MAP_WIDTH, height), draw, (-MAP_WIDTH / 2, 0, MAP_WIDTH, height))
    yield from (stretch(f'road_{number}', BEND_HEIGHT, partial(bend, number)) for number in range(4))
    yield stretch('road_start', 100, road_start)
    yield stretch('road_end', 300, road_end)
    yield Picture('_dormant/clouds', (MAP_WIDTH, 230), clouds, (0, 0, MAP_WIDTH, 230))
    yield Picture('_dormant/town', TOWN_SIZE, town, (-TOWN_SIZE[0] / 2, -TOWN_SIZE[1] / 2, *TOWN_SIZE))
    yield from (Picture(f'_dormant/{name}', (side, side), draw) for name, (side, draw) in SIGNS.items())
