"""The workshop's tune: calm, for hands that are busy. Three minutes in D, over chords that fall from G.

    bars    1  intro            5  theme             13  theme, answered   21  bridge
           29  only a guitar   37  theme, guitar    45  theme, with strings     53  coda, which leads back
"""
from score import REST, Part, Piece, Song

FALL = "Gmaj7 F#m7 Em7 A7sus4 Gmaj7 F#m7 Em7|A7 Dmaj7"

THEME = """
    -/4 D5/4 F#5/6 -/2
    E5/4 C#5/8 -/4
    -/4 B4/4 D5/6 E5/2
    D5/4 B4/8 -/4
    -/4 D5/4 F#5/4 A5/4
    A5/4 E5/8 -/4
    G5/4 E5/4 C#5/4 E5/4
    F#5/12 -/4"""
HIGHER = """
    -/4 D5/2 E5/2 F#5/6 A5/2
    A5/4 E5/4 C#5/4 -/4
    -/4 B4/2 D5/2 G5/6 D5/2
    E5/6 D5/2 B4/4 -/4
    -/4 D5/2 F#5/2 B5/6 A5/2
    A5/4 F#5/4 E5/4 C#5/4
    G5/4 B4/4 C#5/4 B4/4
    A4/12 -/4"""
BELOW = """
    -/8 B4/6 -/2
    -/8 A4/4 E4/4
    -/8 B4/6 -/2
    -/8 G4/4 E4/4
    -/8 D5/6 -/2
    -/8 A4/4 -/4
    D5/4 -/4 E4/4 G4/4
    F#4/12 -/4"""
BRIDGE = """
    F#5/10 D5/6
    E5/6 C#5/6 -/4
    D5/6 B4/4 D5/6
    F#5/12 -/4
    G5/10 E5/6
    A5/6 E5/6 -/4
    B5/6 A5/4 F#5/6
    E5/12 -/4"""
DROPS = """
    -/8 F#5/2 B5/6
    -/8 E5/8
    -/8 E5/2 A5/6
    D5/12 -/4
    -/8 D5/2 G5/6
    -/8 C#5/4 E5/4
    F#5/12 -/4
    -/16"""

EIGHTHS, ROLL = "1-2-3-2-1-2-3-2-", "1-2-3-4-..3-2---"
LOW, STEP_DOWN, LONG = "r-----..r-5-....", "r-----..5-..r-n-", "r-------------.."
SIGH, WHOLE, SOFT, HALVES = "..x-----....x---", "x---------------", "o---------------", "o-------o-------"
SWEEP, TAP = "x..ox..ox..ox.oo", "....o.......o..."
HEART = "x.........x....."


def workshop():
    song = Song()
    brushes = dict(hat="o.o.o.o.o.o.o.o.", snare=TAP, kick=HEART, shaker="..o...o...o...o.")
    song.section("Gmaj7 F#m7 Em7 A7sus4", 4, piano=WHOLE, nylon=EIGHTHS, bass=LONG)
    song.section(FALL, -4, vibraphone=THEME, piano=SIGH, nylon=EIGHTHS, bass=[LOW, LOW, LOW, STEP_DOWN], **brushes)
    song.section(FALL, vibraphone=HIGHER, lead=BELOW, piano=SIGH, nylon=EIGHTHS,
                 bass=[LOW, LOW, LOW, STEP_DOWN], **brushes)
    song.section("Bm7 F#m7 Gmaj7 Dmaj7 Em7 F#m7 Gmaj7 A7sus4", clarinet=BRIDGE, piano=WHOLE, nylon=ROLL,
                 strings=[REST] * 4 + [SOFT] * 4, bass=[LOW, STEP_DOWN], **brushes)
    song.section("Gmaj7 Gm6 F#m7 Bm7 Em7 A7 Dmaj7 A7sus4", 4, nylon=EIGHTHS, vibraphone=DROPS, piano=WHOLE,
                 bass=LONG)
    song.section(FALL, -4, lead=THEME, piano=SIGH, nylon=ROLL, bass=[LOW, LOW, LOW, STEP_DOWN],
                 vibraphone="\n".join(["-/16"] * 3 + ["-/12 E5/2 A5/2"] + ["-/16"] * 3 + ["-/8 A5/2 F#5/2 E5/4"]),
                 hat="o.o.o.o.o.o.o.o.", snare=TAP, kick=HEART)
    song.section(FALL, 2, clarinet=(HIGHER, 0), vibraphone=BELOW, piano=SIGH, nylon=EIGHTHS, strings=HALVES,
                 bass=[LOW, LOW, LOW, STEP_DOWN], **brushes)
    song.section("Gmaj7 Gm6 Dmaj7 A7sus4", 2, piano=WHOLE, nylon=[EIGHTHS, EIGHTHS, ROLL, SOFT], bass=LONG,
                 strings=SOFT, vibraphone="""
                     -/8 F#5/8
                     -/8 E5/8
                     F#5/16
                     -/16""")
    return Piece("_Sounds/BgMusic_001", tempo=76, swing=0.12, level=-15.5, bars=len(song.chords), sway=0.08, parts=[
        Part("brush kit", song.drums(), 84, reverb=25),
        Part("fretless bass", song.bass(), 84, reverb=8, late=0.05),
        Part("nylon guitar", song.comp("nylon", 62, 0.05, 2), 96, pan=38, reverb=40),
        Part("electric piano", song.comp("piano", 64, 0.06, 16), 78, pan=86, reverb=45),
        Part("slow strings", song.comp("strings", 66, 0, 0), 66, pan=70, reverb=60),
        Part("vibraphone", song.melody("vibraphone", 88), 116, pan=72, reverb=55, late=0.06),
        Part("jazz guitar", song.melody("lead", 84), 92, pan=54, reverb=45, late=0.08),
        Part("clarinet", song.melody("clarinet", 74), 84, pan=60, reverb=55, late=0.08)])
