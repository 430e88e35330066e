"""Tuning parts. `rank` counts a group's parts from 0, the plainest first."""
from functools import partial

from economy import BONNET, BUMPER, DECAL, ENGINE, EXHAUST, PAINT, SUSPENSION, WHEEL, WING
from list_pictures import part_paths
from sources import CONTENT, ECONOMY
from svg import (NAVY, WHITE, Picture, around, ball, block, box, box_outline, clipped, darker, disc, glyph, lighter,
                 line, mirrored, moved, oval, shape, solid, sparkle, tube, words)
from tokens import BLUE, GOLD, GREEN, ORANGE, PINK, RED, STEEL, TEAL

CARBON = '#3C445A'


def grade_colour(part):
    """Factory parts are bare metal; the rest changes its colour every two stars."""
    return (STEEL, GREEN, ORANGE, BLUE, RED, '#9A62F4', GOLD)[(part.star + 1) // 2]


def paint(part, _rank):
    _, code, *matte = CONTENT.part_looks['paints'][part.id]
    colour = '#' + code
    tin = (solid('M18 28V80C18 96 82 96 82 80V28Z', STEEL) + shape('M19 46V76C19 90 81 90 81 76V46Z', WHITE) +
           oval(50, 26, 33, 12, lighter(STEEL, .5), darker(STEEL, .5)))
    spill = solid('M21 26C21 12 79 12 79 26L82 30V54Q77 62 72 54V52Q68 47 65 53V70Q58 80 52 70V60Q47 53 43 60V62'
                  'Q37 69 32 62V52Q28 46 25 51Q20 55 18 49V30Z', colour)
    lip = line('M22 29C30 39 70 39 78 29', darker(colour, .3), 1.4)
    gloss = line('M58 46V68M37 44V58', WHITE, 2.6, .55) + oval(41, 22, 11, 2.8, WHITE, opacity=.55) + sparkle(86, 13, 8)
    return tin + spill + lip + ('' if matte else gloss)


def flames(colour):
    outline = 'M0 50Q24 36 52 44Q38 47 34 53Q58 46 82 54Q58 56 50 63Q70 62 94 72Q56 70 44 78L0 90Z'
    return shape(outline, f'{GOLD} {colour}')


def chequers():
    squares = ''.join(box(9 * column, 9 * row, 9, 9, 0, (WHITE, NAVY)[(row + column) % 2])
                      for column in range(13) for row in range(3))
    return moved(squares, -4, 62, turn=-10)


def scattered(icon, colour):
    places = (30, 66, 30), (56, 59, 20), (74, 72, 24), (52, 79, 13)
    return ''.join(glyph(icon, x, y, size, colour) for x, y, size in places)


def waves(y, colour):
    return line(f'M0 {y}q10-18 20 0t20 0 20 0 20 0 20 0', colour, 5)


# The door's colour and what is stuck onto it, by rank.
DECALS = (
    (BLUE, line('M0 64H100', WHITE, 8)),
    (RED, line('M0 58H100M0 71H100', WHITE, 7)),
    (GREEN, disc(52, 67, 16, WHITE) + words('7', 52, 67, 26, NAVY)),
    (PINK, scattered('heart', WHITE)),
    (TEAL, scattered('flower', '#FFF6C4')),
    (GOLD, chequers()),
    ('#2C4C8C', scattered('star', GOLD)),
    (ORANGE, ''.join(shape(f'M{x} 48q-9 14 2 40q-1-24 8-40Z', NAVY) for x in range(14, 90, 15))),
    (WHITE, line('M0 84L100 48', RED, 7) + line('M0 76L100 40', BLUE, 7) + line('M0 92L100 56', GOLD, 7)),
    (BLUE, waves(72, WHITE) + waves(82, '#9CF0FF')),
    ('#6A2C91', shape('M6 78L48 50 46 62 96 54 50 84 52 71Z', GOLD)),
    (CARBON, flames(RED)),
    ('#141838', line('M0 78H30L42 58H100M0 66H22M52 70H100', '#5CF4FF', 3.5)),
    ('#7A1028', line('M0 52H100M0 83H100', GOLD, 2.5) + glyph('diamond', 52, 68, 28, GOLD)))


def decal(_part, rank):
    """Shown on a door."""
    colour, design = DECALS[rank]
    door = 'M8 46L36 14Q39 11 44 11H82Q90 11 91 20L93 48V80Q93 88 85 88H16Q8 88 8 80Z'
    window = shape('M19 43L41 18H83L86 43Z', '#CDEEFF #6CA8DC', NAVY, 1.6) + line('M52 37L64 23', WHITE, 3, .6)
    handle = block(72, 47, 14, 4, 2, STEEL, 1)
    return solid(door, colour) + clipped(design, door) + line(door, darker(colour, .55), 2) + window + handle


def bonnet(part, rank):
    colour = grade_colour(part)
    outline = 'M22 18Q50 24 78 18Q90 44 92 72Q50 92 8 72Q10 44 22 18Z'
    scoop = solid('M40 36H60L64 58H36Z', lighter(colour, .15), 1.4) + box(37, 54, 26, 7, 3, NAVY)
    gills = moved(mirrored(line('M19 40l9-1M20 47l10-1M21 54l11-1', NAVY, 3)), 50)
    bands = clipped(line('M44 10L41 90M56 10L59 90', WHITE, 8), outline)
    panel = shape('M34 22Q50 24 66 22L72 79Q50 84 28 79Z', f'{lighter(CARBON, .15)} {CARBON}')
    extras = ('', gills, bands, scoop + gills, panel + scoop, panel + bands + scoop + gills)[rank]
    thickness = moved(shape(outline, darker(colour, .5)), y=5)
    creases = line('M36 25L30 76M64 25L70 76', darker(colour, .22), 1.4)
    return thickness + solid(outline, colour) + creases + extras + line('M24 26Q17 44 15 62', WHITE, 2.4, .5)


def wing(part, rank):
    colour, top = grade_colour(part), 50 - rank * 3
    foot = solid(f'M15 {top + 8}H22L25 72H14Z', CARBON, 1.4) + block(10, 70, 19, 5, 2, CARBON, 1.4)
    blade = (solid(f'M-38 {top - 3}Q0 {top - 8} 38 {top - 3}L43 {top + 11}Q0 {top + 6}-43 {top + 11}Z', colour) +
             line(f'M-32 {top}Q-16 {top - 2.5} 2 {top - 2.5}', WHITE, 2, .6))
    second = block(-40, top - 14, 80, 7, 3, CARBON, 1.4) if rank >= 4 else ''
    plate = ''
    if rank:
        outline = f'M38 {top - 4 - rank * 2}L46 {top - rank * 2}V{top + 18}L40 {top + 12}Z'
        plate = solid(outline, CARBON if rank % 2 else lighter(colour), 1.4)
    return moved(moved(mirrored(foot) + second + blade + mirrored(plate), y=-50), 50, 52, turn=-10)


def bumper(part, rank):
    colour, mouth = grade_colour(part), 15 + rank * 1.6
    lip = solid(f'M-46 64Q0 74 46 64L48 {68 + rank}Q0 {79 + rank}-48 {68 + rank}Z', CARBON, 1.4)
    shell = (solid('M-44 30L-28 38Q0 43 28 38L44 30Q48 48 44 65Q0 75-44 65Z', colour) +
             line('M-38 39L-28 43Q-16 46-4 46', WHITE, 2, .55))
    intake = (shape(f'M{-mouth} 52H{mouth}L{mouth + 3} 66Q0 69 {-mouth - 3} 66Z', NAVY) +
              line(f'M{-mouth} 57H{mouth}M{-mouth - 1} 62H{mouth + 1}', '#56688C', 1.2))
    corner = ball(34, 56, 4.5, '#FFF6C4', 1.4) if rank < 2 else shape('M29 51L41 46V61L31 64Z', NAVY)
    fins = ''.join(solid(f'M38 {y}L49 {y - 6}L47 {y + 2}Z', CARBON, 1) for y in (58, 48)[:max(0, rank - 3)])
    return moved(lip + shell + intake + mirrored(corner + fins), 50, -2)


# Of tuned wheels: the outline of a spoke, its width, and how many there are.
SPOKES = (('M0-6V-31', 8, 5), ('M0-6V-33', 3.4, 10), ('M0-6V-17L-7-32M0-17L7-32', 3.4, 5),
          ('M0-6Q11-18 5-33', 4.6, 7), ('M-3-6L-4-33M3-6L4-33', 2.8, 6), ('M-5-6L8-32M5-6L-8-32', 1.9, 9))


def wheel_face(part, rank, metal):
    if part.star:
        outline, width, count = SPOKES[rank % len(SPOKES)]
        return around(line(outline, metal, width), count)
    return disc(0, 0, 32, f'{WHITE} {STEEL}') + around(oval(0, -22, 11 - 2 * rank, 4.5, NAVY), 4 + 2 * rank)


def wheel(part, rank):
    metal, colour = GOLD if part.star > 10 else '#E4ECF6', grade_colour(part)
    tyre = ball(0, 0, 46, '#343A4C') + line('M-35-21A41 41 0 0 1-12-39', WHITE, 2, .25)
    brake = disc(0, 0, 33, '#141C30') + disc(0, 0, 24, '#5C6880') + line('M14-17A22 22 0 0 1 22 2', colour, 8)
    rim = disc(0, 0, 34, 'none', colour, 4)
    hub = ball(0, 0, 8.5, metal, 1) + disc(0, 0, 4, colour)
    return moved(tyre + brake + wheel_face(part, rank, metal) + rim + hub, 50, 50)


def trumpet(x, colour):
    return solid(f'M{x - 2.5} 30V21L{x - 4} 15H{x + 4}L{x + 2.5} 21V30Z', colour, 1.2)


def engine(part, rank):
    colour, count = grade_colour(part), 3 + (rank // 3 if part.star else rank)
    cylinders = [32 + 44 * index / (count - 1) for index in range(count)]
    if part.star > 4:
        intake = ''.join(trumpet(x, GOLD if rank % 2 else STEEL) for x in cylinders)
    else:
        intake = block(34, 17, 40, 10, 5, CARBON if rank % 2 else STEEL) + box(48, 27, 12, 4, 0, CARBON)
    crankcase = block(32, 76, 44, 13, 4, CARBON) + block(22, 44, 64, 36, 5, '#8C9BB4')
    belt = (line('M16 47L13 70', NAVY, 15) + ball(16, 47, 6, STEEL, 1.2) + ball(13, 70, 7.5, STEEL, 1.2) +
            disc(13, 70, 2.5, colour))
    cover = (block(23, 28, 62, 21, 7, colour) + line('M31 34H77', WHITE, 2, .55) +
             line('M31 39H77M31 43H77', darker(colour, .3), 1.3))
    pipes = (''.join(tube(f'M{x} 53Q{x} 68 {x + 6} 73', '#EEF3F9', 3.6, 1.2) for x in cylinders) +
             tube('M38 74H90', '#EEF3F9', 5, 1.2))
    turbo = ball(86, 52, 11, STEEL) + disc(86, 52, 6.5, NAVY) + glyph('fan', 86, 52, 12, WHITE) if part.star > 7 else ''
    return intake + crankcase + belt + cover + pipes + turbo


def exhaust(part, rank):
    offsets = (0,) if part.star < 4 else (-8, 8) if part.star < 10 else (-12, 0, 12)
    radius = 6 if len(offsets) > 1 else 6 + rank
    metal = '#7C8CF0' if rank % 2 and rank > 3 else '#EEF3F9'
    tips = ''.join(block(12, y - radius, 28, 2 * radius, 2, metal, 1.4) + oval(40, y, 3.5, radius, NAVY, STEEL, 1.6)
                   for y in offsets)
    band = clipped(box(-15, -20, 18, 40, 0, grade_colour(part)), box_outline(-29, -18, 46, 36, 10))
    silencer = block(-30, -19, 48, 38, 11, STEEL) + band + line('M-22-11H10', WHITE, 3, .7)
    return moved(tube('M-46 9Q-42 0-28 0', '#8C9BB4', 8) + tips + silencer, 52, 50, turn=22)


def suspension(_part, _rank):
    eyes = tube('M0-52a6 6 0 1 0 .1 0M0 40a6 6 0 1 0 .1 0', STEEL, 4, 1.3)
    damper = block(-3, -40, 6, 50, 1, WHITE) + block(-8, -2, 16, 42, 3, CARBON)
    coils = ''.join(tube(f'M-14 {y + 5}L14 {y}', RED, 5, 1.3) for y in range(-24, 19, 10))
    seats = block(-17, -33, 34, 7, 3, GOLD) + block(-17, 23, 34, 7, 3, GOLD)
    return moved(eyes + damper + coils + seats, 50, 50, turn=35)


DRAWINGS = {PAINT: paint, DECAL: decal, BONNET: bonnet, WING: wing, BUMPER: bumper, WHEEL: wheel, ENGINE: engine,
            EXHAUST: exhaust, SUSPENSION: suspension}


def pictures():
    for part in ECONOMY.parts:
        peers = [other for other in ECONOMY.parts if other.group == part.group and bool(other.star) == bool(part.star)]
        if part.group != SUSPENSION or part is peers[0]:
            draw = partial(DRAWINGS[part.group], part, peers.index(part))
            yield from (Picture(path, (160, 160), draw) for path in part_paths(part))
