"""Hair, beards and glasses."""
from math import cos, radians, sin

from people.figure import Worn
from svg import WHITE, ball, darker, disc, lighter, line, mirrored, moved, solid, tube

PARTED = 'M-32 8C-40-24-24-42 0-42C24-42 40-24 32 8C29-8 18-14 8-27C0-17-26-16-32 8Z'
SHORT = 'M-31 2C-38-22-28-41-4-41C20-46 39-28 31 2C28-5 27-12 25-19C10-17-6-20-14-26C-19-20-26-18-28-8Z'


def mop(outline, colour, strands='M-23-27Q-15-36-3-36M8-36Q17-35 22-29'):
    return solid(outline, colour) + line(strands, lighter(colour, .42), 2.2, .75)


def cloud(curls, colour):
    """Curls as x, y, radius, melted into one shape."""
    def glint(x, y, radius):
        return moved(line('M-.55 0A.55 .55 0 0 1 .2-.5', lighter(colour, .3), 1.5 / radius), x, y, radius)
    return (''.join(disc(x, y, radius + 1.7, darker(colour, .52)) for x, y, radius in curls) +
            ''.join(disc(x, y, radius, colour) for x, y, radius in curls) +
            ''.join(glint(*curl) for curl in curls))


def arc_of_curls(across, down, middle, size, angles):
    def place(angle):
        return round(across * sin(radians(angle)), 1), round(middle - down * cos(radians(angle)), 1)
    return [(*place(angle), size) for angle in angles]


def short(colour):
    return Worn(mop(SHORT, colour))


def quiff(colour):
    outline = ('M-31 2C-36-14-35-30-25-35C-24-52 8-56 34-47C31-44 30-41 29-38C36-28 34-12 31 2C28-6 27-14 25-21'
               'C8-27-8-21-23-24C-26-16-28-8-31 2Z')
    return Worn(mop(outline, colour, 'M-18-35Q-8-48 18-46M-8-31Q4-40 21-37'))


def messy(colour):
    return Worn(mop('M-31 3Q-39-12-35-24L-41-27Q-33-30-29-35L-30-43Q-22-40-14-43L-8-52Q-4-45 3-44L15-50'
                    'Q14-43 22-40L33-40Q31-34 34-28Q38-14 31 3'
                    'Q29-10 24-19L20-15 13-24 5-18 0-25-10-19-12-25Q-27-19-31 3Z', colour))


def sides(colour):
    above_ears = mirrored(solid('M30 4Q25-8 25-22Q36-22 37-10Q37-2 30 4Z', colour))
    return Worn(above_ears + line('M-15-28Q-9-32-2-32', WHITE, 2.6, .5))


def bob(colour):
    front = ('M-32 12C-41-24-24-42 0-42C24-42 41-24 32 12C28 2 27-8 26-17Q16-19 11-18L9-24 6-18Q-12-20-26-17'
             'C-27-8-28 2-32 12Z')
    back = 'M-34-14C-46 14-42 34-26 35H26C42 34 46 14 34-14Z'
    return Worn(mop(front, colour), solid(back, darker(colour, .14)))


def flowing(colour):
    back = 'M-33-18C-46 0-36 12-45 28C-52 44-40 58-24 56H24C40 58 52 44 45 28C36 12 46 0 33-18Z'
    return Worn(mop(PARTED, colour), solid(back, darker(colour, .14)))


def bun(colour):
    return Worn(mop(PARTED, colour), ball(0, -47, 14, colour) + line('M-8-51Q0-58 8-51', lighter(colour, .4), 1.8))


def ponytail(colour):
    tail = 'M20-34C44-56 62-28 52-4C48 8 52 16 56 22C36 22 32 2 33-12Z'
    return Worn(mop(PARTED, colour), mop(tail, colour, 'M38-35Q50-28 46-10'))


def plaits(colour):
    plait = ''.join(ball(33 + step * 1.6, 17 + step * 9.5, 7.5 - step * .5, colour) for step in (3, 2, 1, 0))
    return Worn(mop(PARTED, colour) + mirrored(plait))


def curls(colour, volume=1.0):
    front = cloud(arc_of_curls(29, 24, -8, 8, range(-78, 79, 26)), colour)
    if not volume:
        return Worn(front)
    back = arc_of_curls(34 * volume, 33 * volume, -6, 11 * volume, range(-110, 111, 22))
    return Worn(front, cloud(back, darker(colour, .1)))


def moustache(colour):
    return mirrored(solid('M0 15C8 11 15 16 22 18C21 26 7 27 0 20Z', colour, 1.3))


def pencil_moustache(colour):
    return mirrored(line('M1.5 17.5Q8 19 13 15', colour, 2.2))


def beard(colour, length=50):
    """`length` is down to where it ends, from the middle of the head."""
    cheeks = 'M-32 4Q-27 17-15 17Q0 12 15 17Q27 17 32 4'
    outline = f'{cheeks}C38 30 20 {length - 2} 0 {length}C-20 {length - 2}-38 30-32 4Z'
    strands = mirrored(line(f'M22 26Q20 32 16 35M7 {length - 13}l-1 6', darker(colour, .22), 1.3))
    return moved(solid(outline, colour) + strands, -1)


def freckles(colour='#B5623A'):
    places = (15, 13), (19, 15.5), (22, 12.5), (12, 15.5)
    return mirrored(''.join(disc(x, y, .85, colour, opacity=.75) for x, y in places))


def glasses(colour, radius=10.5):
    lens = disc(radius + 2.2, 2, radius, '#DFF4FF', opacity=.16) + disc(radius + 2.2, 2, radius, 'none', colour, 2.3)
    return mirrored(lens + line(f'M0-1L2.4 0M{2 * radius + 2.2} 0L31-2', colour, 2.2))


def earrings(colour):
    return mirrored(tube('M33 13a4.5 5.5 0 1 0 .1 0', colour, 1.6, .7))
