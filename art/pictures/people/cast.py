"""Everybody who writes or speaks, as they look. content/story/README.md tells who they are.

Each has skin, brow colour, hair, clothes and ground first; then what differs from the plain face; then what lies on the
face or is held.
"""
from functools import partial

from people import clothes, hair, hats
from people.clothes import bib, bow_tie, collar, jacket, prop, roll_neck, round_neck, scarf, tie, top
from people.figure import Person, Worn
from svg import NAVY, WHITE, blurred, box, darker, disc, lighter, line, mirrored, moved, oval, shape, solid
from tokens import BLUE, GOLD, GREEN, ORANGE, PINK, RED, TEAL

PALE, FAIR, TAN, OLIVE, BROWN, DEEP = '#FFDFC8', '#FBCDA8', '#EDB384', '#D99C6B', '#B87848', '#8F5836'
BLACK, CHESTNUT, GINGER, BLOND, GREY, SNOW = '#33293A', '#75452A', '#E06A28', '#F2C25A', '#A9B0BE', '#F1F3F8'
SKY, SUN, MINT, ROSE, LILAC, PEACH, SEA = '#58B4FA', '#FFCB48', '#62D6A6', '#FF8FB4', '#A99BF5', '#FFA070', '#48CCDC'
UNIFORM, DENIM, PLUM, BLUE_EYES, GREEN_EYES = '#2C4C8C', '#3C78C8', '#8E3C9C', '#3C8CD8', '#3C9C64'
NARROW, ROUND, SQUARE = (28, 12, 37), (32, 22, 34), (32, 29, 37)

PIP = Person(
    FAIR, darker(GINGER), hair.messy(GINGER),
    top(GOLD, box(-50, 100, 100, 44, 0, DENIM), 42) + round_neck(WHITE) + bib(DENIM),
    hat=Worn(back=hats.spanner_behind_ear()), iris=GREEN_EYES, brows='high', mouth='laugh', tilt=-5,
    marks=hair.freckles() + line('M-25 21l6 1.5', '#5A4A50', 2.4, .35), held=clothes.hugged_tin(GOLD, FAIR))

GRANNY = Person(
    PALE, GREY, hair.curls(SNOW, .82), clothes.racing_jacket(RED) + scarf(WHITE), SUN,
    hat=hats.racing_helmet(TEAL, curlers=True), head=ROUND, iris=BLUE_EYES, brows='sly', mouth='laugh',
    lips='#D8385A', lashes=True, old=True, ears=False, tilt=4)


def pepper(ground, style, **changes):
    """The cousins are all alike."""
    return Person(
        PALE, darker(GINGER), style('#E8502A'), top(GREEN, clothes.stripes(WHITE)) + round_neck(RED), ground,
        head=ROUND, iris=GREEN_EYES, brows='high', mouth='grin', marks=hair.freckles(), **changes)


CAST = {
    'main': Person(
        TAN, CHESTNUT, hair.short(CHESTNUT),
        top(DENIM) + collar(lighter(DENIM)) + clothes.badge('wrench', ORANGE), SKY,
        hat=hats.cap(RED, 'wrench'), mouth='grin'),
    'granny': GRANNY,
    'finch': Person(
        FAIR, SNOW, hair.sides(SNOW), jacket(UNIFORM) + tie(RED), MINT,
        hat=hats.peaked(UNIFORM, 'bus'), iris=BLUE_EYES, brows='flat', nose='round', mouth='laugh', old=True,
        tilt=-3, on_face=hair.moustache(SNOW)),
    'hattie': Person(
        FAIR, CHESTNUT, hair.plaits('#A8602E'), top(RED, clothes.checks(WHITE)) + bib('#3E8C4E'), SKY,
        hat=hats.straw(RED, moved(hats.feather(WHITE), -22, -33, .75, -35)), head=ROUND, eyes='calm',
        iris=GREEN_EYES, brows='sly', mouth='smirk', lashes=True, tilt=-4,
        marks=hair.freckles(), held=clothes.hen()),
    'milo': Person(
        PALE, CHESTNUT, hair.messy(CHESTNUT), top(GREEN, width=38) + collar() + clothes.learner_badge(), SUN,
        head=NARROW, eyes='wide', brows='worried', mouth='shaky', tilt=5,
        on_face=hair.glasses(NAVY, 13), held=solid('M43-22Q50-11 43-9Q36-11 43-22Z', '#BFE9FF', 1.2)),
    'greta': Person(
        PALE, darker(BLOND), hair.bob(BLOND),
        top(UNIFORM, mirrored(line('M20 42Q40 46 44 66', WHITE, 3))) + collar(RED) + clothes.whistle(), PEACH,
        eyes='wide', iris=BLUE_EYES, brows='keen', mouth='call', lips='#D8505A', lashes=True, ears=False),
    'juno': Person(
        OLIVE, BLACK, hair.ponytail(BLACK), top(ORANGE) + roll_neck(WHITE), SEA,
        hat=hats.headset(GOLD), brows='keen', mouth='grin', lashes=True, tilt=-4,
        marks=line('M17 16l7-2M18 19l5-1.4', '#7A5230', 2, .45), held=prop('map', '#FFF0C0')),
    'crispin': Person(
        PALE, darker(GREY), hair.sides(GREY), jacket('#303647') + bow_tie(WHITE), LILAC,
        head=NARROW, eyes='calm', iris='#64799A', brows='worried', nose='long', mouth='prim', old=True,
        on_face=hair.pencil_moustache(darker(GREY)), held=clothes.raised_glove()),
    'madame': Person(
        PALE, darker(GREY), hair.curls('#D9CDF0', .85), top(PLUM) + clothes.pearls(), SUN,
        hat=hats.plumed(PLUM), head=NARROW, eyes='calm', iris=GREEN_EYES, brows='high', nose='long', mouth='prim',
        lips='#D01E4A', lashes=True, old=True, tilt=-4,
        marks=disc(13, 21, 1.1, BLACK), on_face=hair.earrings(GOLD)),
    'dexter': Person(
        TAN, BLACK, hair.quiff(BLACK), jacket('#B03CB4', clothes.checks(GOLD)) + tie(GREEN), MINT,
        eyes='wink', brows='sly', mouth='grin', tilt=5,
        on_face=hair.pencil_moustache(BLACK), held=prop('briefcase', '#B0672F')),
    'bruno': Person(
        TAN, BLACK, Worn(), top(ORANGE, line('M-70 56H70M-34 40V70M34 40V70', '#F4F7C8', 5), 66), SKY,
        hat=hats.bowler('#44516B'), head=(35, 36, 41), eyes='calm', brows='flat', nose='round', mouth='prim',
        marks=shape('M-33 14Q-18 22-10 18H10Q18 22 31 14Q30 40 0 40Q-30 40-33 14Z', BLACK, opacity=.2)),
    'fenna': Person(
        FAIR, '#1E8C8C', hair.bob('#2CC0B8'), top(WHITE, clothes.splashes()) + round_neck(GOLD), ROSE,
        hat=hats.beret(GOLD), iris=GREEN_EYES, mouth='chat', lashes=True, ears=False, tilt=6,
        marks=line('M15 16l8-3', BLUE, 3) + disc(-20, 15, 2.2, RED) + disc(-16, 19, 1.2, GOLD),
        held=prop('brush', RED)),
    'brine': Person(
        TAN, SNOW, hair.sides(SNOW), top(UNIFORM, width=52) + clothes.badge('anchor', UNIFORM), SEA,
        hat=hats.peaked(WHITE, 'anchor'), head=SQUARE, eyes='wink', iris=BLUE_EYES, brows='flat', nose='round',
        mouth='laugh', old=True, tilt=-4,
        marks=hair.beard(SNOW, 55), on_face=hair.moustache(SNOW)),
    'clement': Person(
        PALE, darker(GREY, .4), hair.short('#8C94A6'), jacket('#E4EEF9') + bow_tie(SEA), '#5C9CE8',
        head=NARROW, eyes='calm', iris=BLUE_EYES, brows='high', nose='long', mouth='prim',
        on_face=hair.glasses('#8C9BAD', 9), held=prop('spray', MINT)),
    'zora': Person(
        OLIVE, BLACK, hair.curls(BLACK, .9), top(GOLD, width=52) + bib(GREEN), SEA,
        hat=hats.kerchief(RED), head=ROUND, eyes='happy', brows='high', mouth='laugh', lips='#C02C44', lashes=True,
        tilt=-6,
        on_face=hair.earrings(GOLD), held=clothes.melon()),
    'lola': Person(
        DEEP, BLACK, hair.curls('#5A2C5C', 1.14), top(PINK) + round_neck(GOLD), SUN,
        hat=hats.headset(TEAL), eyes='wink', mouth='grin', lips='#C02C5C', lashes=True, tilt=4,
        held=clothes.microphone()),
    '008': Person(
        FAIR, CHESTNUT, hair.sides('#8C6A4E'), top('#4E9C64', clothes.checks(NAVY), 52) + collar('#4E9C64'), PEACH,
        head=ROUND, nose='round', mouth='laugh', tilt=3,
        on_face=hair.moustache('#8C6A4E'), held=prop('coffee', WHITE)),
    '101': Person(
        TAN, CHESTNUT, hair.bob(CHESTNUT), top(WHITE) + scarf(RED), ROSE,
        hat=hats.chef(), head=ROUND, eyes='happy', mouth='laugh', lashes=True, ears=False, tilt=-4,
        marks=blurred(oval(-20, 17, 5, 2.6, WHITE, opacity=.8), 1)),
    '102': Person(
        FAIR, darker(BLOND), hair.short(BLOND), top(BLUE, line('M-30 42L20 80', '#8A4E26', 7)) + collar(), SUN,
        hat=hats.cap(BLUE, 'email'), head=NARROW, iris=BLUE_EYES, mouth='chat', tilt=4, held=prop('email', WHITE)),
    '103': Person(
        BROWN, BLACK, hair.flowing(BLACK), top(TEAL) + clothes.stethoscope() + clothes.badge('paw', TEAL), PEACH,
        lips='#A02C44', lashes=True, ears=False, tilt=-4),
    '104': Person(
        FAIR, GINGER, hair.short(GINGER), top(GOLD, width=50) + collar(GOLD), '#4C8CE0',
        hat=hats.beanie(RED), head=SQUARE, iris=BLUE_EYES, nose='round', mouth='chat', marks=hair.beard(GINGER)),
    '105': Person(
        FAIR, BLACK, hair.bob(BLACK), top('#FFF6DC') + scarf(GOLD), MINT,
        hat=hats.straw(BLACK, moved(hats.flower(WHITE), 20, -36)), mouth='chat', lashes=True, ears=False, tilt=5,
        held=clothes.bee()),
    '106': Person(
        DEEP, BLACK, hair.curls(BLACK, 0), jacket('#B0304C') + bow_tie(TEAL) + clothes.tape_measure(), SKY,
        brows='high', mouth='grin', tilt=-3, on_face=hair.glasses(GOLD, 9.5)),
    '107': Person(
        TAN, BLACK, hair.flowing('#8C2C28'), top(RED) + clothes.pearls(), LILAC,
        hat=Worn(moved(hats.flower(WHITE), -26, -26, 1.6)), eyes='happy', brows='high', mouth='call', lips='#D01E4A',
        lashes=True, ears=False, tilt=-7,
        held=prop('music-note', GOLD)),
    '108': Person(
        PALE, CHESTNUT, hair.short('#9A6234'), jacket('#B8823C') + tie(UNIFORM), MINT,
        head=NARROW, tilt=4, on_face=hair.glasses('#6A3A1E'), held=prop('library', RED)),
    '109': Person(
        BROWN, BLACK, Worn(), top(TEAL), ROSE,
        hat=hats.headscarf('#3C48B0'), brows='high', lips='#A02C44', lashes=True, ears=False, tilt=-5),
    '110': Person(
        BROWN, BLACK, hair.short(BLACK),
        top('#34405C', line('M-70 56H70', '#F4F060', 6), 52) + collar('#44516B'), SEA,
        hat=hats.fire_helmet(), head=SQUARE, mouth='grin', on_face=moved(hair.moustache(BLACK), y=2, scale=.8)),
    '111': Person(
        PALE, darker(GREY), hair.bun('#D8DCE6'), top('#3E8C8C') + collar() + bib('#8A5A36'), PEACH,
        hat=hats.loupe(), iris=BLUE_EYES, mouth='smirk', lips='#D8606A', lashes=True, old=True, tilt=3,
        held=prop('clock', GOLD)),
    '112': Person(
        OLIVE, CHESTNUT, hair.quiff('#C88C3C'), top(RED, width=52) + clothes.whistle(), SKY,
        hat=hats.sunglasses(), head=(31, 24, 36), mouth='grin', tilt=-4, on_face=line('M-3.5 9.5H3.5', WHITE, 2.6)),
    '201': pepper(SUN, hair.plaits, lashes=True, tilt=-5),
    '202': pepper(SKY, hair.short, tilt=5),
    '203': pepper(LILAC, hair.bun, lashes=True, tilt=5),
    '204': pepper(SEA, partial(hair.curls, volume=.85), tilt=-5),
}


def racer(skin, style, hair_colour, suit, ground, **looks):
    return Person(skin, darker(hair_colour), style(hair_colour), clothes.racing_jacket(suit), ground, **looks)


# The faces of the races, by the number of their picture. The third is the player's own.
RACERS = {
    1: racer(FAIR, hair.ponytail, BLOND, BLUE, SUN,
             hat=hats.sunglasses(), iris=BLUE_EYES, brows='keen', mouth='grin', lashes=True, tilt=-4),
    2: racer(DEEP, hair.short, BLACK, GOLD, SEA,
             hat=hats.racing_helmet(RED), head=SQUARE, mouth='grin', ears=False, tilt=3),
    3: CAST['main'],
    4: racer(OLIVE, hair.quiff, BLACK, GREEN, PEACH,
             eyes='wink', brows='sly', mouth='grin', marks=hair.beard(BLACK), tilt=5),
    5: racer(PALE, hair.bob, '#E8508C', PLUM, MINT,
             hat=hats.headset(WHITE), iris=GREEN_EYES, brows='keen', mouth='laugh', lashes=True, ears=False),
    6: racer(TAN, hair.sides, GREY, ORANGE, LILAC,
             hat=hats.racing_helmet(WHITE), head=ROUND, nose='round', old=True, ears=False,
             on_face=hair.moustache(GREY), mouth='laugh', tilt=-3),
    7: racer(BROWN, hair.curls, BLACK, TEAL, ROSE,
             brows='high', mouth='grin', lips='#A02C44', lashes=True, on_face=hair.earrings(GOLD), tilt=4),
    8: racer(PALE, hair.messy, GINGER, UNIFORM, SKY,
             hat=hats.cap(GOLD, 'flash'), head=NARROW, iris=GREEN_EYES, brows='keen', mouth='chat',
             marks=hair.freckles(), tilt=-5),
}
