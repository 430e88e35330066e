"""Puts a person together. The origin is the middle of the head: brow at y -12, eyes 2, mouth 21, chin 35,
shoulders 46."""
from dataclasses import dataclass
from typing import NamedTuple

from svg import WHITE, blurred, clipped, darker, disc, lighter, line, mirrored, mix, moved, oval, oval_outline, shape

INK, TONGUE, THROAT, BLUSH = '#2B1B24', '#F27680', '#7A1F30', '#FF5A5F'
EYE_X, EYE_Y = 13, 2


class Worn(NamedTuple):
    """Hair or a hat: what lies before the head and what behind it."""
    front: str = ''
    back: str = ''


@dataclass
class Person:
    skin: str
    brow_colour: str
    hair: Worn
    clothes: str
    ground: str = '#5CB8FF'
    hat: Worn = Worn()
    head: tuple = (31, 17, 35)     # half width, half width of the jaw, chin
    eyes: str = 'open'             # open, wide, calm, happy or wink
    iris: str = '#6B3F22'
    brows: str = 'kind'
    nose: str = 'button'
    mouth: str = 'smile'
    lips: str = ''
    lashes: bool = False
    old: bool = False
    ears: bool = True
    marks: str = ''                # on the skin, under the mouth: freckles, a beard
    on_face: str = ''              # over the nose: glasses, a moustache
    held: str = ''                 # before everything
    tilt: float = 0


# By name: the brow on the picture's left and the one on its right, both drawn as the right one.
BROWS = {
    'kind': ('M7-11Q13-15 20-11',) * 2,
    'high': ('M7-14Q13-19 20-14',) * 2,
    'open': ('M6-14Q13-18 21-10',) * 2,
    'keen': ('M6-9Q13-13 21-13',) * 2,
    'worried': ('M6-16Q13-16 21-10',) * 2,
    'sly': ('M6-9Q13-12 21-11', 'M7-13Q14-20 21-14'),
    'flat': ('M6-9L20-10',) * 2}
OPEN_MOUTHS = {
    'grin': 'M-12 19Q0 22 12 18Q10 29 0 29Q-9 29-12 19Z',
    'laugh': 'M-11 18Q0 21 11 18Q10 32 0 32Q-10 32-11 18Z',
    'call': oval_outline(0, 25, 5.5, 6),
    'chat': 'M-8 20Q0 22 8 19Q7 28 0 28Q-6 28-8 20Z'}
CLOSED_MOUTHS = {'smile': 'M-9 21Q0 29 9 21', 'smirk': 'M-7 23Q3 27 11 19', 'prim': 'M-5 24Q0 26 5 24',
                 'shaky': 'M-9 24Q-5 21-2 24T4 24T10 22'}


def head_outline(width, jaw, chin):
    return (f'M{-width}-4C{-width}-26-18-36 0-36C18-36 {width}-26 {width}-4'
            f'C{width + 2} 20 {jaw} {chin} 0 {chin}C{-jaw} {chin} {-width - 2} 20 {-width}-4Z')


def closed_eye(person, side):
    lash = line(f'M{6 * side} 2l{2.5 * side}-1.5', INK, 1.8) if person.lashes else ''
    return line('M-6 2Q0-6 6 2', INK, 2.6) + lash


def eyeball(person, side, across, down, iris):
    """White, iris, pupil and two glints. It looks a little inwards."""
    x, colours = -side * .7, f'{darker(person.iris, .45)} {lighter(person.iris, .15)}'
    return (oval(0, 0, across, down, '#D9E2F2 #FFFFFF #FFFFFF') + oval(x, .5, iris, iris * 1.12, colours) +
            oval(x, .4, iris * .58, iris * .66, INK) + disc(x - 1.8, -1.6, 1.7, WHITE) + disc(x + 2, 3, .8, WHITE))


def eye(person, side):
    """Drawn about its own middle; `side` is -1 on the picture's left."""
    if person.eyes == 'happy' or (person.eyes == 'wink' and side > 0):
        return closed_eye(person, side)
    across, down, iris = (7.4, 8.2, 4.4) if person.eyes == 'wide' else (6.4, 7.2, 5)
    inside = eyeball(person, side, across, down, iris)
    lid = f'M{-across} 0A{across} {down} 0 0 1 {across} 0'
    if person.eyes == 'calm':
        lid = f'M{-across}-.6Q0-3 {across}-.6'
        inside += shape(f'{lid}V-9H{-across}Z', darker(person.skin, .13))
    lashes = ''
    if person.lashes:
        lower, upper = side * (across - .4), side * (across - 1.6)
        lashes = line(f'M{lower}-2l{side * 3}-2M{upper}-4.6l{side * 2.4}-2.4', INK, 1.5)
    socket = oval(0, 0, across + .5, down + .5, darker(person.skin, .3))
    return (socket + clipped(inside, oval_outline(0, 0, across, down)) + line(lid, INK, 2 if person.lashes else 1.6) +
            lashes)


def nose(person):
    tip, edge = mix(darker(person.skin, .05), BLUSH, .16), darker(person.skin, .36)
    if person.nose == 'long':
        return shape('M-1 2Q3 8 6 13Q6 17-2 16', tip, edge, 1.4)
    across, down = (6.5, 5.4) if person.nose == 'round' else (4.2, 3.2)
    underside = line(f'M{-across} 12.6A{across} {down} 0 0 0 {across} 12.6', edge, 1.3)
    return oval(0, 12, across, down, tip) + underside + oval(-1.2, 10.6, 1.7, 1, WHITE, opacity=.5)


def mouth(person):
    edge = person.lips or darker(mix(person.skin, THROAT, .5), .4)
    if person.mouth in CLOSED_MOUTHS:
        return line(CLOSED_MOUTHS[person.mouth], edge, 3 if person.lips else 2)
    outline = OPEN_MOUTHS[person.mouth]
    bite = 25.5 if person.mouth == 'grin' else 23
    teeth = shape(f'M-14 14H14V{bite - 3}Q0 {bite + 2}-14 {bite - 2}Z', WHITE)
    inside = shape(outline, THROAT) + oval(1, 31, 7, 5, TONGUE) + teeth
    return clipped(inside, outline) + line(outline, edge, 2 if person.lips else 1.4)


def eye_and_brow(person, side, brow):
    hairs = line(brow, person.brow_colour, 2.3 if person.lashes else 3.4)
    return moved(eye(person, side), side * EYE_X, EYE_Y) + moved(hairs, scale=f'{side} 1')


def face(person):
    blush = blurred(mirrored(oval(20, 15, 6.5, 4.5, BLUSH, opacity=.34)), 1.6)
    wrinkles = ''
    if person.old:
        wrinkles = mirrored(line('M22 2l3-1.5M22 5l3 1M9 12Q13 13.5 17 11.5', darker(person.skin, .24), 1))
    left_brow, right_brow = BROWS[person.brows]
    eyes = eye_and_brow(person, -1, left_brow) + eye_and_brow(person, 1, right_brow)
    return blush + wrinkles + person.marks + eyes + mouth(person) + nose(person) + person.on_face


def cast_shadow(person):
    """Of hair and hat, on the skin."""
    return (f'<filter id="cast"><feFlood flood-color="{darker(person.skin, .17)}"/>'
            f'<feComposite in2="SourceAlpha" operator="in"/></filter>'
            f'<g filter="url(#cast)">{moved(person.hair.front + person.hat.front, .5, 3)}</g>')


def head(person):
    outline, shade, edge = head_outline(*person.head), darker(person.skin, .13), darker(person.skin, .48)
    ear = oval(0, 0, 6, 7.5, person.skin, edge, 1.6) + line('M0-3Q4-3 2.5 3', darker(person.skin, .25), 1.5)
    ears = mirrored(moved(ear, person.head[0] + 1, 6)) if person.ears else ''
    lit = moved(shape(outline, f'{lighter(person.skin, .14)} {person.skin}'), -3, -2.5)
    skin = clipped(shape(outline, shade) + lit + cast_shadow(person), outline)
    return ears + skin + line(outline, edge, 1.8) + moved(face(person), 1) + person.hair.front + person.hat.front


def tilted(body, person):
    return f'<g transform="rotate({person.tilt} 0 30)">{body}</g>'


def figure(person):
    half, skin = person.head[1] * .45 + 3, person.skin
    neck = shape(f'M{-half} 25V44Q0 58 {half} 44V25Z', f'{darker(skin, .34)} {darker(skin, .2)} {skin}',
                 darker(skin, .48), 1.6)
    garment, _, collar = person.clothes.partition(NECK)
    behind = tilted(person.hat.back + person.hair.back, person)
    return behind + garment + neck + collar + tilted(head(person), person) + person.held


NECK = '<!--neck-->'      # in a person's clothes: what follows lies over the neck
