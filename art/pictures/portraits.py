"""The portraits of everybody in people/cast.py, the dashboard that smiles, and the two guides down to their hips."""
from dataclasses import replace
from functools import partial

from people import clothes
from people.cast import CAST, GRANNY, MINT, PALE, PIP, RACERS
from people.figure import figure
from svg import (NAVY, WHITE, Picture, block, blurred, box, box_outline, clipped, darker, disc, glyph, lighter, line,
                 mirrored, moved, oval, shape, solid)
from tokens import BLUE, GOLD, PINK, RED

TILE, GUIDE_VIEW = (-62, -64, 124, 124), (-84, -61, 168, 196)

# What changes in a guide's face, by the ending of the picture's name
GUIDE_FRAMES = {'': {'mouth': 'chat'}, '_talk': {'mouth': 'laugh'}, '_blink': {'mouth': 'chat', 'eyes': 'happy'}}
WORRIED = {'brows': 'worried', 'eyes': 'wide', 'tilt': 6}
PROUD = {'eyes': 'happy', 'tilt': -10}
PIP_MOODS = {
    '_worried': WORRIED | {'mouth': 'shaky'},
    '_worried_talk': WORRIED | {'mouth': 'call'},
    '_worried_blink': WORRIED | {'mouth': 'shaky', 'eyes': 'calm'},
    '_proud': PROUD | {'mouth': 'grin'},
    '_proud_talk': PROUD | {'mouth': 'laugh'},
    '_proud_blink': PROUD | {'mouth': 'grin', 'eyes': 'wink'}}


def halo():
    """A dashboard that smiles."""
    light = '#5CF4FF'
    eyes = mirrored(box(10, -20, 12, 19, 6, light) + oval(29, 5, 5, 3, PINK))
    smile = eyes + line('M-12 7Q0 20 12 7', light, 4.4)
    dashboard = solid('M-70 30Q0 8 70 30V70H-70Z', '#E4EEF9') + block(-9, 24, 18, 16, 3, '#8C9BAD')
    screen = block(-51, -42, 102, 72, 22, WHITE) + box(-45, -36, 90, 60, 17, '#1C3C74 #0B1C3C')
    reflection = shape('M-38-30H-12L-38-8Z', WHITE, opacity=.09)
    ring = oval(0, -53, 22, 5, 'none', GOLD, 3.4)
    charge = block(-24, 43, 48, 13, 6, NAVY) + ''.join(box(x, 46.5, 8, 6, 1.5, '#6AE886') for x in (-19, -9, 1, 11))
    bolts = mirrored(glyph('flash', 42, 47, 17, BLUE))
    return dashboard + screen + blurred(smile, 2.5) + smile + reflection + ring + charge + bolts


def tile(body, ground):
    backdrop = box(*TILE, 0, f'{lighter(ground, .3)} {darker(ground, .06)}') + disc(0, -4, 54, WHITE, opacity=.24)
    return clipped(backdrop + moved(body, y=-2), box_outline(*TILE, 26))


def portrait(name, body, ground):
    return Picture(f'role/{name}', (224, 224), partial(tile, body, ground), TILE)


def portraits(pattern, people):
    yield from (portrait(pattern.format(key), figure(person), person.ground) for key, person in people.items())


def guide(name, pixels, person, frames):
    for ending, changes in frames.items():
        yield Picture(f'role/role_{name}{ending}', pixels, partial(figure, replace(person, **changes)), GUIDE_VIEW)


def pictures():
    yield from portraits('character_{}', CAST)
    yield from portraits('playeravatar_{:03}', RACERS)
    yield portrait('character_halo', halo(), MINT)
    yield from guide('1000100', (540, 630), PIP, GUIDE_FRAMES)
    yield from guide('1000200', (540, 630), replace(GRANNY, held=clothes.counting_down(RED, PALE)), GUIDE_FRAMES)
    yield from guide('1000100', (360, 420), PIP, PIP_MOODS)
