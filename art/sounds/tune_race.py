"""The race's tune: driving, in E minor."""
from score import REST, Part, Piece, bass, beat, comp, tune


def race():
    drive = "E5 C5 G5 D5 E5 C5 A5 B5".split()
    full = "Em C G D Em C Am B7".split()
    lift = "Am C Em D Am C D B7".split()
    chords, colours = drive * 4, full + full + lift + full
    chords[16:24] = "A5 C5 E5 D5 A5 C5 D5 B5".split()
    hook = """
        E5/3 G5/3 B5/2 A5/4 G5/4
        G5/3 E5/3 C5/2 E5/8
        D5/3 G5/3 B5/2 A5/4 B5/4
        A5/3 F#5/3 D5/2 F#5/8
        E5/3 G5/3 B5/2 D6/4 B5/4
        C6/3 B5/3 G5/2 E5/8
        A5/4 C6/4 E6/4 C6/4
        B5/6 A5/2 F#5/4 D#5/4"""
    climb = """
        A5/8 C6/8
        G5/6 E5/2 G5/8
        B5/8 G5/8
        A5/6 F#5/2 D5/8
        E5/4 A5/4 C6/4 E6/4
        E6/6 C6/2 G5/8
        F#5/4 A5/4 D6/8
        D#6/6 B5/2 F#5/4 A5/4"""
    fill = "....x...x.xxxxxx"
    drums = beat(
        kick=["x.....x.x......."] * 7 + ["x.....x.x.x.x..."] + ["x...x...x...x..."] * 8
        + ["x.....x.x......."] * 7 + ["x...x...x...x..."] + ["x...x...x...x.x."] * 8,
        snare=(["....X.......X..."] * 7 + [fill]) * 4,
        hat=["x.x.x.x.x.x.x.x."] * 8 + ["xoxoxoxoxoxoxoxo"] * 8 + [REST] * 8 + ["xoxoxoxoxoxoxoxo"] * 8,
        open=[REST] * 8 + ["..x...x...x...x."] * 8 + [REST] * 8 + ["..x...x...x...x."] * 8,
        ride=[REST] * 16 + ["x.x.x.x.x.x.x.x."] * 8 + [REST] * 8,
        high_tom=([REST] * 7 + ["........x.x....."]) * 4,
        low_tom=([REST] * 7 + ["............x.x."]) * 4,
        crash=(["X..............."] + [REST] * 7) * 4)
    eighths, gallop = "r.r.r.r.r.r.8.r.", "r.rrr.rrr.rrr.8r"
    chugs = (["x.x.x.x.x.x.x.x."] * 8 + [REST] * 8) * 2
    walls = [REST] * 8 + ["X-----x-X---x-x-"] * 8 + ["X---------------"] * 8 + ["X-----x-X---x-x-"] * 8
    sparks = (["x.o.x.o.x.o.x.o."] * 8 + [REST] * 8) * 2
    return Piece("race/music", tempo=150, swing=0.0, level=-15, bars=32, parts=[
        Part("power kit", drums, 74, reverb=15),
        Part("synth bass", bass(chords, ([eighths] * 8 + [gallop] * 8) * 2), 108, reverb=3),
        Part("muted guitar", comp(chords, chugs, 50, 0, 6), 84, pan=40, reverb=12),
        Part("overdriven guitar", comp(chords, walls, 52, 0, 16), 80, pan=84, reverb=18),
        Part("saw lead", tune(hook, 8, 88) + tune(hook, 24, 92), 88, reverb=40),
        Part("square lead", comp(colours, sparks, 76, 0.5, 34) + tune(hook, 24, 60, -12),
             80, pan=96, reverb=45),
        Part("strings", comp(colours, ["x---------------"] * 32, 64, 0, 22) + tune(climb, 16, 96),
             80, pan=54, reverb=50)])
