"""Everybody who writes or speaks. content/story/README.md tells who they are."""
from dataclasses import replace
from functools import partial

from people import clothes, hair, hats
from people.clothes import bib, bow_tie, collar, jacket, prop, roll_neck, round_neck, scarf, tie, top
from people.figure import Person, Worn, figure
from svg import NAVY, WHITE, Picture, block, blurred, box, box_outline, clipped, darker, disc, glyph, lighter, line, mirrored, moved, oval, shape, solid
from tokens import BLUE, GOLD, GREEN, ORANGE, PINK, RED, TEAL

PALE, FAIR, TAN, OLIVE, BROWN, DEEP = '#FFDFC8', '#FBCDA8', '#EDB384', '#D99C6B', '#B87848', '#8F5836'
BLACK, CHESTNUT, GINGER, BLOND, GREY, SNOW = '#33293A', '#75452A', '#E06A28', '#F2C25A', '#A9B0BE', '#F1F3F8'
SKY, SUN, MINT, ROSE, LILAC, PEACH, SEA = '#58B4FA', '#FFCB48', '#62D6A6', '#FF8FB4', '#A99BF5', '#FFA070', '#48CCDC'
UNIFORM, DENIM, PLUM, BLUE_EYES, GREEN_EYES = '#2C4C8C', '#3C78C8', '#8E3C9C', '#3C8CD8', '#3C9C64'
NARROW, ROUND, SQUARE = (28, 12, 37), (32, 22, 34), (32, 29, 37)
TILE, GUIDE_VIEW = (-62, -64, 124, 124), (-84, -61, 168, 196)
GUIDE_FRAMES = {'': {'mouth': 'chat'}, '_talk': {'mouth': 'laugh'}, '_blink': {'mouth': 'chat', 'eyes': 'happy'}}
PIP_MOODS = {'_worried': {'': {'mouth': 'shaky'}, '_talk': {'mouth': 'call'}, '_blink': {'mouth': 'shaky', 'eyes': 'calm'}},
             '_proud': {'': {'mouth': 'grin'}, '_talk': {'mouth': 'laugh'}, '_blink': {'mouth': 'grin', 'eyes': 'wink'}}}
MOOD_FACES = {'_worried': {'brows': 'worried', 'eyes': 'wide', 'tilt': 6}, '_proud': {'eyes': 'happy', 'tilt': -10}}

PIP = Person(FAIR, darker(GINGER), hair.messy(GINGER), top(GOLD, box(-50, 100, 100, 44, 0, DENIM), 42) + round_neck(WHITE) + bib(DENIM),
             hat=Worn(back=hats.spanner_behind_ear()), iris=GREEN_EYES, brows='high', mouth='laugh', tilt=-5,
             marks=hair.freckles() + line('M-25 21l6 1.5', '#5A4A50', 2.4, .35), held=clothes.hugged_tin(GOLD, FAIR))
GRANNY = Person(PALE, GREY, hair.curls(SNOW, .82), clothes.racing_jacket(RED) + scarf(WHITE), SUN, hats.racing_helmet(TEAL, curlers=True), ROUND,
                iris=BLUE_EYES, brows='sly', mouth='laugh', lips='#D8385A', lashes=True, old=True, ears=False, tilt=4)


def pepper(ground, style, **changes):
    """The cousins are all alike."""
    return Person(PALE, darker(GINGER), style('#E8502A'), top(GREEN, clothes.stripes(WHITE)) + round_neck(RED), ground, head=ROUND,
                  iris=GREEN_EYES, brows='high', mouth='grin', marks=hair.freckles(), **changes)


CAST = {
    'main': Person(TAN, CHESTNUT, hair.short(CHESTNUT), top(DENIM) + collar(lighter(DENIM)) + clothes.badge('wrench', ORANGE), SKY, hats.cap(RED, 'wrench'), mouth='grin'),
    'granny': GRANNY,
    'finch': Person(FAIR, SNOW, hair.sides(SNOW), jacket(UNIFORM) + tie(RED), MINT, hats.peaked(UNIFORM, 'bus'), iris=BLUE_EYES, nose='round', old=True,
                    brows='flat', on_face=hair.moustache(SNOW), mouth='laugh', tilt=-3),
    'hattie': Person(FAIR, CHESTNUT, hair.plaits('#A8602E'), top(RED, clothes.checks(WHITE)) + bib('#3E8C4E'), SKY,
                     hats.straw(RED, moved(hats.feather(WHITE), -22, -33, .75, -35)), ROUND, eyes='calm', iris=GREEN_EYES, brows='sly', mouth='smirk',
                     lashes=True, marks=hair.freckles(), held=clothes.hen(), tilt=-4),
    'milo': Person(PALE, CHESTNUT, hair.messy(CHESTNUT), top(GREEN, width=38) + collar() + clothes.learner_badge(), SUN, head=NARROW, eyes='wide',
                   brows='worried', mouth='shaky', on_face=hair.glasses(NAVY, 13), held=solid('M43-22Q50-11 43-9Q36-11 43-22Z', '#BFE9FF', 1.2), tilt=5),
    'greta': Person(PALE, darker(BLOND), hair.bob(BLOND), top(UNIFORM, mirrored(line('M20 42Q40 46 44 66', WHITE, 3))) + collar(RED) + clothes.whistle(), PEACH,
                    eyes='wide', iris=BLUE_EYES, brows='keen', mouth='call', lips='#D8505A', lashes=True, ears=False),
    'juno': Person(OLIVE, BLACK, hair.ponytail(BLACK), top(ORANGE) + roll_neck(WHITE), SEA, hats.headset(GOLD), brows='keen', mouth='grin', lashes=True,
                   marks=line('M17 16l7-2M18 19l5-1.4', '#7A5230', 2, .45), held=prop('map', '#FFF0C0'), tilt=-4),
    'crispin': Person(PALE, darker(GREY), hair.sides(GREY), jacket('#303647') + bow_tie(WHITE), LILAC, head=NARROW, eyes='calm', iris='#64799A', brows='worried',
                      nose='long', mouth='prim', old=True, on_face=hair.pencil_moustache(darker(GREY)), held=clothes.raised_glove()),
    'madame': Person(PALE, darker(GREY), hair.curls('#D9CDF0', .85), top(PLUM) + clothes.pearls(), SUN, hats.plumed(PLUM), NARROW, eyes='calm', iris=GREEN_EYES,
                     brows='high', nose='long', mouth='prim', lips='#D01E4A', lashes=True, old=True, marks=disc(13, 21, 1.1, BLACK), on_face=hair.earrings(GOLD), tilt=-4),
    'dexter': Person(TAN, BLACK, hair.quiff(BLACK), jacket('#B03CB4', clothes.checks(GOLD)) + tie(GREEN), MINT, eyes='wink', brows='sly', mouth='grin',
                     on_face=hair.pencil_moustache(BLACK), held=prop('briefcase', '#B0672F'), tilt=5),
    'bruno': Person(TAN, BLACK, Worn(), top(ORANGE, line('M-70 56H70M-34 40V70M34 40V70', '#F4F7C8', 5), 66), SKY, hats.bowler('#44516B'), (35, 36, 41),
                    eyes='calm', brows='flat', nose='round', mouth='prim', marks=shape('M-33 14Q-18 22-10 18H10Q18 22 31 14Q30 40 0 40Q-30 40-33 14Z', BLACK, opacity=.2)),
    'fenna': Person(FAIR, '#1E8C8C', hair.bob('#2CC0B8'), top(WHITE, clothes.splashes()) + round_neck(GOLD), ROSE, hats.beret(GOLD), iris=GREEN_EYES, mouth='chat',
                    lashes=True, ears=False, marks=line('M15 16l8-3', BLUE, 3) + disc(-20, 15, 2.2, RED) + disc(-16, 19, 1.2, GOLD), held=prop('brush', RED), tilt=6),
    'brine': Person(TAN, SNOW, hair.sides(SNOW), top(UNIFORM, width=52) + clothes.badge('anchor', UNIFORM), SEA, hats.peaked(WHITE, 'anchor'), SQUARE, eyes='wink',
                    iris=BLUE_EYES, brows='flat', nose='round', mouth='laugh', old=True, marks=hair.beard(SNOW, 55), on_face=hair.moustache(SNOW), tilt=-4),
    'clement': Person(PALE, darker(GREY, .4), hair.short('#8C94A6'), jacket('#E4EEF9') + bow_tie(SEA), '#5C9CE8', head=NARROW, eyes='calm', iris=BLUE_EYES, brows='high',
                      nose='long', mouth='prim', on_face=hair.glasses('#8C9BAD', 9), held=prop('spray', MINT)),
    'zora': Person(OLIVE, BLACK, hair.curls(BLACK, .9), top(GOLD, width=52) + bib(GREEN), SEA, hats.kerchief(RED), ROUND, eyes='happy', brows='high', mouth='laugh',
                   lips='#C02C44', lashes=True, on_face=hair.earrings(GOLD), held=clothes.melon(), tilt=-6),
    'lola': Person(DEEP, BLACK, hair.curls('#5A2C5C', 1.14), top(PINK) + round_neck(GOLD), SUN, hats.headset(TEAL), eyes='wink', mouth='grin', lips='#C02C5C',
                   lashes=True, held=clothes.microphone(), tilt=4),
    '008': Person(FAIR, CHESTNUT, hair.sides('#8C6A4E'), top('#4E9C64', clothes.checks(NAVY), 52) + collar('#4E9C64'), PEACH, head=ROUND, nose='round', mouth='laugh',
                  on_face=hair.moustache('#8C6A4E'), held=prop('coffee', WHITE), tilt=3),
    '101': Person(TAN, CHESTNUT, hair.bob(CHESTNUT), top(WHITE) + scarf(RED), ROSE, hats.chef(), ROUND, eyes='happy', mouth='laugh', lashes=True, ears=False,
                  marks=blurred(oval(-20, 17, 5, 2.6, WHITE, opacity=.8), 1), tilt=-4),
    '102': Person(FAIR, darker(BLOND), hair.short(BLOND), top(BLUE, line('M-30 42L20 80', '#8A4E26', 7)) + collar(), SUN, hats.cap(BLUE, 'email'), NARROW, iris=BLUE_EYES,
                  mouth='chat', held=prop('email', WHITE), tilt=4),
    '103': Person(BROWN, BLACK, hair.flowing(BLACK), top(TEAL) + clothes.stethoscope() + clothes.badge('paw', TEAL), PEACH, lips='#A02C44', lashes=True, ears=False, tilt=-4),
    '104': Person(FAIR, GINGER, hair.short(GINGER), top(GOLD, width=50) + collar(GOLD), '#4C8CE0', hats.beanie(RED), SQUARE, iris=BLUE_EYES, nose='round', mouth='chat',
                  marks=hair.beard(GINGER)),
    '105': Person(FAIR, BLACK, hair.bob(BLACK), top('#FFF6DC') + scarf(GOLD), MINT, hats.straw(BLACK, moved(hats.flower(WHITE), 20, -36)), mouth='chat', lashes=True,
                  ears=False, held=clothes.bee(), tilt=5),
    '106': Person(DEEP, BLACK, hair.curls(BLACK, 0), jacket('#B0304C') + bow_tie(TEAL) + clothes.tape_measure(), SKY, brows='high', mouth='grin', on_face=hair.glasses(GOLD, 9.5), tilt=-3),
    '107': Person(TAN, BLACK, hair.flowing('#8C2C28'), top(RED) + clothes.pearls(), LILAC, Worn(moved(hats.flower(WHITE), -26, -26, 1.6)), eyes='happy', brows='high',
                  mouth='call', lips='#D01E4A', lashes=True, ears=False, held=prop('music-note', GOLD), tilt=-7),
    '108': Person(PALE, CHESTNUT, hair.short('#9A6234'), jacket('#B8823C') + tie(UNIFORM), MINT, head=NARROW, on_face=hair.glasses('#6A3A1E'), held=prop('library', RED), tilt=4),
    '109': Person(BROWN, BLACK, Worn(), top(TEAL), ROSE, hats.headscarf('#3C48B0'), brows='high', lips='#A02C44', lashes=True, ears=False, tilt=-5),
    '110': Person(BROWN, BLACK, hair.short(BLACK), top('#34405C', line('M-70 56H70', '#F4F060', 6), 52) + collar('#44516B'), SEA, hats.fire_helmet(), SQUARE, mouth='grin',
                  on_face=moved(hair.moustache(BLACK), y=2, scale=.8)),
    '111': Person(PALE, darker(GREY), hair.bun('#D8DCE6'), top('#3E8C8C') + collar() + bib('#8A5A36'), PEACH, hats.loupe(), iris=BLUE_EYES, mouth='smirk', lips='#D8606A',
                  lashes=True, old=True, held=prop('clock', GOLD), tilt=3),
    '112': Person(OLIVE, CHESTNUT, hair.quiff('#C88C3C'), top(RED, width=52) + clothes.whistle(), SKY, hats.sunglasses(), (31, 24, 36), mouth='grin',
                  on_face=line('M-3.5 9.5H3.5', WHITE, 2.6), tilt=-4),
    '201': pepper(SUN, hair.plaits, lashes=True, tilt=-5),
    '202': pepper(SKY, hair.short, tilt=5),
    '203': pepper(LILAC, hair.bun, lashes=True, tilt=5),
    '204': pepper(SEA, partial(hair.curls, volume=.85), tilt=-5)}


def racer(skin, style, hair_colour, suit, ground, **looks):
    return Person(skin, darker(hair_colour), style(hair_colour), clothes.racing_jacket(suit), ground, **looks)


# The faces of the races, by the number of their picture. The third is the player's own.
RACERS = {
    1: racer(FAIR, hair.ponytail, BLOND, BLUE, SUN, hat=hats.sunglasses(), iris=BLUE_EYES, brows='keen', mouth='grin', lashes=True, tilt=-4),
    2: racer(DEEP, hair.short, BLACK, GOLD, SEA, hat=hats.racing_helmet(RED), head=SQUARE, mouth='grin', ears=False, tilt=3),
    3: CAST['main'],
    4: racer(OLIVE, hair.quiff, BLACK, GREEN, PEACH, eyes='wink', brows='sly', mouth='smirk', on_face=hair.pencil_moustache(BLACK), tilt=5),
    5: racer(PALE, hair.bob, '#E8508C', PLUM, MINT, hat=hats.headset(WHITE), iris=GREEN_EYES, brows='keen', mouth='laugh', lashes=True, ears=False),
    6: racer(TAN, hair.sides, GREY, ORANGE, LILAC, hat=hats.racing_helmet(WHITE), head=ROUND, nose='round', old=True, ears=False,
             on_face=hair.moustache(GREY), mouth='laugh', tilt=-3),
    7: racer(BROWN, hair.curls, BLACK, TEAL, ROSE, brows='high', mouth='grin', lips='#A02C44', lashes=True, on_face=hair.earrings(GOLD), tilt=4),
    8: racer(PALE, hair.messy, GINGER, UNIFORM, SKY, hat=hats.cap(GOLD, 'flash'), head=NARROW, iris=GREEN_EYES, brows='keen', mouth='chat',
             marks=hair.freckles(), tilt=-5)}


def halo():
    """A dashboard that smiles."""
    light = '#5CF4FF'
    smile = mirrored(box(10, -20, 12, 19, 6, light) + oval(29, 5, 5, 3, PINK)) + line('M-12 7Q0 20 12 7', light, 4.4)
    return (solid('M-70 30Q0 8 70 30V70H-70Z', '#E4EEF9') + block(-9, 24, 18, 16, 3, '#8C9BAD') + block(-51, -42, 102, 72, 22, WHITE) +
            box(-45, -36, 90, 60, 17, '#1C3C74 #0B1C3C') + blurred(smile, 2.5) + smile + shape('M-38-30H-12L-38-8Z', WHITE, opacity=.09) +
            oval(0, -53, 22, 5, 'none', GOLD, 3.4) + block(-24, 43, 48, 13, 6, NAVY) + ''.join(box(-19 + 10 * cell, 46.5, 8, 6, 1.5, '#6AE886') for cell in range(4)) +
            mirrored(glyph('flash', 42, 47, 17, BLUE)))


def tile(body, ground):
    backdrop = box(*TILE, 0, f'{lighter(ground, .3)} {darker(ground, .06)}') + disc(0, -4, 54, WHITE, opacity=.24)
    return clipped(backdrop + moved(body, y=-2), box_outline(*TILE, 26))


def pictures():
    for name, person in CAST.items():
        yield Picture(f'role/character_{name}', (224, 224), partial(tile, figure(person), person.ground), TILE)
    for number, person in RACERS.items():
        yield Picture(f'role/playeravatar_{number:03}', (224, 224), partial(tile, figure(person), person.ground), TILE)
    yield Picture('role/character_halo', (224, 224), partial(tile, halo(), MINT), TILE)
    for number, guide in (('1000100', PIP), ('1000200', replace(GRANNY, held=clothes.counting_down(RED, PALE)))):
        for ending, changes in GUIDE_FRAMES.items():
            yield Picture(f'role/role_{number}{ending}', (540, 630), partial(figure, replace(guide, **changes)), GUIDE_VIEW)
    for mood, frames in PIP_MOODS.items():
        for ending, changes in frames.items():
            pip = replace(PIP, **MOOD_FACES[mood] | changes)
            yield Picture(f'role/role_1000100{mood}{ending}', (360, 420), partial(figure, pip), GUIDE_VIEW)
