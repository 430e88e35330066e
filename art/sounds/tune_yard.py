"""The yard's tune, relaxed and bright: four minutes in D.

    bars    1  intro            5  theme            13  answer           21  bridge
           29  theme, guitar   37  break            41  theme at half speed, in B minor, almost no drums
           49  quiet           57  climb            65  theme, everyone  73  answer       81  guitar solo
           89  theme           97  coda, which leads back
"""
from score import REST, Part, Piece, Song

OPEN = "Dmaj7 Bm7 Em7 A7sus4 D6 F#m7 Gmaj7 A7sus4"
CLOSED = "Dmaj7 Bm7 Em7 A7sus4 D6 F#m7 Em7|A7 D6"

THEME = """
    F#5/3 A5/3 B5/2 A5/4 -/4
    F#5/3 E5/3 D5/2 B4/4 -/4
    G5/3 F#5/3 E5/2 B4/4 D5/4
    E5/6 D5/2 E5/6 -/2
    F#5/3 A5/3 B5/2 D6/4 -/4
    C#6/3 B5/3 A5/2 F#5/4 -/4
    B5/3 A5/3 G5/2 F#5/4 D5/4
    E5/10 -/6"""
THEME_HOME = "\n".join(THEME.splitlines()[:7]) + """
    G5/3 A5/3 B5/2 E5/4 C#5/4
    D5/8 -/8"""
ANSWER = """
    F#5/3 A5/3 B5/2 A5/2 F#5/2 A5/4
    B5/3 A5/3 F#5/2 D5/6 -/2
    G5/3 F#5/3 E5/2 G5/2 B5/2 D6/4
    D6/3 B5/3 A5/2 E5/6 -/2
    D6/3 B5/3 A5/2 F#5/6 A5/2
    C#6/3 A5/3 E5/2 F#5/6 -/2
    G5/2 A5/2 B5/2 G5/2 E5/4 C#5/4
    D5/6 -/10"""
BRIDGE = """
    D6/6 B5/2 A5/6 -/2
    C#6/6 A5/2 G5/6 -/2
    A5/6 F#5/2 E5/6 -/2
    D5/4 F#5/4 A5/6 -/2
    B5/6 G5/2 E5/4 G5/4
    A5/6 E5/2 C#5/4 E5/4
    F#5/6 A5/2 B5/8
    A5/6 B5/2 C#6/4 A5/4"""
ECHO = """
    -/12 A5/2 D6/2
    -/12 B5/2 F#5/2
    -/16
    -/12 G5/2 B5/2
    -/12 F#5/2 A5/2
    -/12 E5/2 C#5/2
    -/16
    -/8 F#5/2 A5/2 B5/2 D6/2"""
SLOW_THEME = """
    F#5/6 A5/6 B5/4
    A5/12 -/4
    F#5/6 E5/6 D5/4
    B4/12 -/4
    G5/6 F#5/6 E5/4
    B4/8 D5/8
    E5/10 D5/6
    E5/12 -/4"""
QUIET = """
    -/4 B4/2 D5/2 F#5/4 D5/4
    -/4 Bb4/2 D5/2 E5/4 D5/4
    -/4 A4/2 C#5/2 E5/4 C#5/4
    -/4 A4/2 B4/2 D#5/4 F#5/4
    G5/3 F#5/3 E5/2 D5/4 B4/4
    C#5/3 E5/3 G5/2 A5/6 -/2
    F#5/12 -/4
    E5/6 -/10"""
CLIMB = """
    E5/3 G5/3 B5/2 A5/2 G5/2 -/4
    F#5/3 A5/3 C#6/2 B5/2 A5/2 -/4
    G5/3 B5/3 D6/2 B5/2 D6/2 -/4
    D6/3 B5/3 A5/2 E5/6 -/2
    E5/3 G5/3 B5/2 D6/4 B5/4
    F#5/3 A5/3 C#6/2 E6/4 C#6/4
    G5/3 B5/3 D6/2 F#6/4 D6/4
    E6/3 C#6/3 A5/2 G5/2 E5/2 C#5/4"""
SOLO = """
    -/2 D5/2 F#5/2 A5/2 B5/3 A5/1 F#5/4
    -/2 E5/2 G5/2 A5/2 C#6/3 B5/1 A5/4
    -/2 C#6/2 B5/2 A5/2 F#5/2 E5/2 C#5/4
    D5/2 F#5/2 A5/2 B5/2 D6/4 -/4
    -/2 G5/1 A5/1 B5/2 D6/2 E6/3 D6/1 B5/4
    C#6/2 B5/2 A5/2 G5/2 E5/4 G5/4
    -/4 F#5/2 A5/2 B5/2 A5/2 D6/4
    E6/3 D6/3 B5/2 C#6/4 A5/4"""
UNDER = """
    A4/12 B4/4
    A4/12 F#4/4
    G4/12 B4/4
    G4/8 E4/8
    F#4/12 A4/4
    E4/12 A4/4"""
UNDER_OPEN = UNDER + """
    D4/12 F#4/4
    G4/8 E4/8"""
UNDER_HOME = UNDER + """
    G4/16
    F#4/12 -/4"""

# what the rhythm section plays
WALK, RUN, LEAN = "r-----r-5---8-5.", "r-----r-5---5-n.", "r-------5-------"
PULSE, SKIP = "r-..r.r-5-..5-8.", "r--r--5-..r-5-8."
STRUM, SPARSE, RING = "..x.x-..x.x-..x.", "..x.....x-....o.", "x-------x-----o."
ROLL = "1-2-3-2-4-3-2-3-"
PAD, PUSH, STAB = "x-------....x---", "x-----x---------", "x-......x-....x-"
WHOLE, HALVES = "x---------------", "x-------x-------"
HATS, BUSY = "x.o.x.o.x.o.x.oo", "x.ooxoo.x.ooxoo."
SHAKE, CLAP = "o.xoo.xoo.xoo.xo", "....x.......x..."
LAZY, DRIVE = "x.....x...x.....", "x.....x...x...x."
FILL, BIG_FILL, GHOSTS = "....x..o.o..x.xx", "....x..ox.xxxoxx", "....x..o.o..x..o"
TOPS, DEEP = "......x.......xx", "...x......x....."
FIRST = ["o..............."] + [REST] * 7


def light(**more):
    return dict(kick=LAZY, stick=[CLAP] * 7 + ["....x.......x.o."], hat=HATS, shaker=SHAKE, **more)


def full(last=FILL, **more):
    return dict(kick=[LAZY] * 3 + [DRIVE], snare=[CLAP, GHOSTS] * 3 + [CLAP, last], hat=BUSY,
                shaker=SHAKE, conga=TOPS, low_conga=DEEP, crash=FIRST, **more)


def yard():
    song = Song()
    song.section("Dmaj7 Gmaj7 Dmaj7 A7sus4", 6, guitar=STRUM, shaker=SHAKE, bass=[LEAN, LEAN, LEAN, WALK], piano=PAD,
                 stick=[REST] * 3 + ["............x.x."], kick=[REST, REST, LAZY, LAZY], marimba="""
                     F#5/3 A5/3 B5/2 -/8
                     -/16
                     F#5/3 A5/3 D6/2 -/8
                     -/8 A4/2 B4/2 D5/2 E5/2""")
    song.section(OPEN, -4, marimba=THEME, bass=[WALK] * 3 + [RUN], guitar=STRUM, piano=PAD, **light())
    song.section(CLOSED, marimba=ANSWER, flute=ANSWER, bass=[WALK] * 3 + [RUN], guitar=STRUM, piano=PAD,
                 **full())
    song.section("Gmaj7 A7 F#m7 Bm7 Em7 A7 Gmaj7 A7sus4|A7", flute=BRIDGE, vibraphone=(BRIDGE, -12),
                 bass=[SKIP] * 7 + [WALK], guitar=STRUM, piano=PUSH, strings=WHOLE, **full(BIG_FILL))
    song.section(CLOSED, -2, lead=(THEME_HOME, -12), marimba=ECHO, bass=[WALK] * 3 + [RUN], piano=STAB,
                 muted="..x...x...x..x..", **light(conga=TOPS, low_conga=DEEP))
    song.section("D6 G6 D6 A7sus4", -4, bass="r-.r..8-..5-r.n.", muted="o.xoo.x.o.xoo.xo", shaker=SHAKE,
                 conga="x..x..x...x.x.xx", low_conga=DEEP, kick="x.......x.......", marimba="""
                     D5/3 F#5/3 A5/2 -/8
                     -/16
                     D5/3 F#5/3 B5/2 -/8
                     -/16""", flute="""
                     -/16
                     B5/3 D6/3 B5/2 G5/4 -/4
                     -/16
                     B5/3 A5/3 G5/2 E5/8""")
    song.section("Bm7 F#m7 Gmaj7 Dmaj7 Em7 Bm7 Gmaj7 A7sus4", -2, clarinet=SLOW_THEME, vibraphone=SLOW_THEME,
                 nylon=ROLL, bass="r---------------", piano=WHOLE, shaker=[REST] * 4 + ["o...o...o...o.o."] * 4)
    song.section("Gmaj7 Gm6 F#m7 B7 Em7 A7 Dmaj7 A7sus4", -2, marimba=QUIET, nylon=ROLL, bass=LEAN, strings=WHOLE,
                 shaker="o.o.o.o.o.o.o.oo", stick=[REST] * 4 + [CLAP] * 4, kick=[REST] * 4 + ["x.......x......."] * 4)
    song.section("Em7 F#m7 G6 A7sus4 Em7 F#m7 G6 A7", -4, marimba=CLIMB, flute="""
                     -/16
                     -/16
                     -/16
                     -/16
                     B5/16
                     C#6/16
                     D6/16
                     E6/8 -/8""",
                 bass=PULSE, guitar=[SPARSE] * 4 + [STRUM] * 4, strings=WHOLE, kick="x...x...x...x...",
                 hat=["..o...o...o...o."] * 4 + ["..x...x...x...xo"] * 4, shaker=SHAKE,
                 snare=[REST] * 4 + [CLAP] * 3 + ["x.o.x.o.xoxoxxxx"])
    song.section(OPEN, 4, marimba=THEME, flute=THEME, strings=UNDER_OPEN, bass=[WALK] * 3 + [RUN], guitar=STRUM,
                 piano=PAD, brass=["..........x.X-..", REST, REST, "............x.X-"], tambourine=CLAP, **full())
    song.section(CLOSED, 2, marimba=ANSWER, vibraphone=ANSWER, strings=UNDER_HOME, bass=[WALK] * 3 + [RUN],
                 guitar=STRUM, piano=PAD, brass=[REST, "..........x.X-..", REST, "..........x.X-.."], tambourine=CLAP,
                 **full(BIG_FILL))
    song.section("Gmaj7 A7 F#m7 Bm7 Em7 A7 Gmaj7 A7sus4|A7", lead=(SOLO, -12), bass=[SKIP] * 7 + [WALK],
                 guitar=SPARSE, piano=PUSH, ride="o.x.o.xoo.x.o.xo", kick=LAZY, snare=[GHOSTS] * 7 + [FILL],
                 conga=TOPS, low_conga=DEEP)
    song.section(CLOSED, flute=THEME_HOME, vibraphone=THEME_HOME, marimba=ECHO, bass=[WALK] * 3 + [RUN],
                 guitar=STRUM, piano=PAD, strings=HALVES, **full("....x.......x..."))
    song.section("Gmaj7 Gm6 Dmaj7 A7sus4", 0, marimba="""
                     B5/6 A5/2 F#5/8
                     Bb5/6 G5/2 E5/8
                     F#5/12 -/4
                     -/16""", guitar=[RING, RING, RING, STRUM], bass=[LEAN, LEAN, LEAN, "r-------5---5-n."],
                 piano=WHOLE, shaker=SHAKE, stick=[CLAP, CLAP, REST, REST], kick=[LAZY, LAZY, "x...............", REST])
    return Piece("_Sounds/bgm_001", tempo=100, swing=0.22, level=-15, bars=len(song.chords), sway=0.06, parts=[
        Part("standard kit", song.drums(), 102, reverb=18),
        Part("finger bass", song.bass(), 78, reverb=5, late=0.04),
        Part("steel guitar", song.comp("guitar", 62, 0.09, 14), 88, pan=34, reverb=25),
        Part("nylon guitar", song.comp("nylon", 62, 0.05, 0), 102, pan=36, reverb=35),
        Part("muted guitar", song.comp("muted", 62, 0.05, 14), 84, pan=34, reverb=20),
        Part("electric piano", song.comp("piano", 66, 0.03, 20), 68, pan=88, reverb=35),
        Part("strings", song.comp("strings", 66, 0, 26) + song.melody("strings", 66), 72, pan=76, reverb=55),
        Part("brass", song.comp("brass", 69, 0, 12), 64, pan=50, reverb=40),
        Part("marimba", song.melody("marimba", 92), 108, pan=70, reverb=40, late=0.03),
        Part("flute", song.melody("flute", 80), 82, pan=56, reverb=55, late=0.05),
        Part("clarinet", song.melody("clarinet", 76), 82, pan=62, reverb=55, late=0.06),
        Part("vibraphone", song.melody("vibraphone", 76), 92, pan=84, reverb=50, late=0.04),
        Part("jazz guitar", song.melody("lead", 92), 90, pan=60, reverb=40, late=0.07)])
