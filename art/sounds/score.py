"""From text to notes.

A bar is 16 steps. Patterns hold one character a step, `.` is silence and `-` holds what sounds:
  drums and chords  X loud, x normal, o soft; 1 to 4 is a single note of the chord, from below
  bass              r root, 3, 5, 7 and 8 steps of the chord, n a half tone below the next root
Melodies are words `NAME/steps`, a rest is `-/steps`. Chords stand one a bar, or two: `Em7|A7`.
"""
from collections import defaultdict
from typing import NamedTuple

DRUMS = 9            # the channel that General MIDI keeps for drums
REST = "................"

KIT = {"kick": 36, "stick": 37, "snare": 38, "hat": 42, "low_tom": 45, "open": 46, "crash": 49,
       "high_tom": 50, "ride": 51, "tambourine": 54, "cowbell": 56, "conga": 63, "low_conga": 64,
       "shaker": 70}
# General MIDI programs, counted from 0, and the lowest and highest note that sounds good.
INSTRUMENTS = {"electric piano": (4, 36, 96), "clavinet": (7, 36, 84), "vibraphone": (11, 53, 89),
               "marimba": (12, 45, 96), "nylon guitar": (24, 40, 83), "steel guitar": (25, 40, 84),
               "jazz guitar": (26, 40, 84), "muted guitar": (28, 40, 84), "overdriven guitar": (29, 40, 84),
               "finger bass": (33, 28, 55), "fretless bass": (35, 28, 55), "synth bass": (38, 24, 55),
               "strings": (48, 43, 91), "slow strings": (49, 43, 91), "brass": (61, 46, 82),
               "clarinet": (71, 50, 89), "flute": (73, 60, 93), "square lead": (80, 36, 96),
               "saw lead": (81, 36, 96), "standard kit": (0, 0, 127), "power kit": (16, 0, 127),
               "brush kit": (40, 0, 127)}
NAMES = {"C": 0, "C#": 1, "Db": 1, "D": 2, "D#": 3, "Eb": 3, "E": 4, "F": 5, "F#": 6, "G": 7,
         "G#": 8, "Ab": 8, "A": 9, "A#": 10, "Bb": 10, "B": 11}
CHORDS = {"": (0, 4, 7), "m": (0, 3, 7), "5": (0, 7, 12), "6": (0, 4, 7, 9), "m6": (0, 3, 7, 9),
          "7": (0, 4, 7, 10), "m7": (0, 3, 7, 10), "maj7": (0, 4, 7, 11), "7sus4": (0, 5, 7, 10),
          "9": (0, 4, 7, 10, 14)}
LOUDNESS = {"X": 112, "x": 88, "o": 52, "1": 80, "2": 74, "3": 76, "4": 80}


class Note(NamedTuple):
    step: float      # from the start of the piece
    pitch: int
    length: float    # in steps
    force: int       # 1..127


class Part(NamedTuple):
    instrument: str
    notes: list
    volume: int      # 0..127; 40 log10 of it in dB
    pan: int = 64    # 0 left, 127 right
    reverb: int = 30
    late: float = 0  # steps behind the beat: a relaxed player


class Piece(NamedTuple):
    path: str
    tempo: float     # quarter notes a minute
    swing: float     # how late every second step comes, in steps
    level: float     # LUFS of its loudest 10 s
    bars: int
    parts: list
    sway: float = 0  # steps by which each player slowly runs ahead of the beat and falls behind it


def split_chord(name):
    """'F#m7' -> (6, (0, 3, 7, 10))"""
    root = name[:2] if name[:2] in NAMES else name[:1]
    return NAMES[root], CHORDS[name[len(root):]]


def chord_at(chords, step):
    """The chord that sounds at a step; past the end the piece begins again."""
    names = chords[int(step) // 16 % len(chords)].split("|")
    return split_chord(names[int(step) % 16 * len(names) // 16])


def hits(bars):
    """(step, character, length) of everything that starts in a list of bar patterns."""
    line = "".join(bars)
    assert all(len(bar) == 16 for bar in bars), [bar for bar in bars if len(bar) != 16]
    for step, mark in enumerate(line):
        if mark not in ".-":
            length = 1
            while step + length < len(line) and line[step + length] == "-":
                length += 1
            yield step, mark, length


def beat(**patterns):
    """Drum notes: a list of bars for each instrument of the KIT."""
    return [Note(step, KIT[name], 1, LOUDNESS[mark])
            for name, bars in patterns.items() for step, mark, _ in hits(bars)]


def bass(chords, bars, lowest=28):
    notes = []
    for step, mark, length in hits(bars):
        root, steps = chord_at(chords, step)
        base = lowest + (root - lowest) % 12
        following = chord_at(chords, (step // 16 + 1) * 16)[0]
        pitch = {"r": base, "3": base + steps[1], "5": base + 7, "8": base + 12,
                 "7": base + (steps[3] if len(steps) == 4 else 10),
                 "n": lowest + (following - 1 - lowest) % 12}[mark]
        notes.append(Note(step, pitch, length * 0.92, 100 if step % 8 == 0 else 88))
    return notes


def comp(chords, bars, centre, strum=0.0, softer=0):
    """Chords in close position around `centre`, so that each voice moves as little as it can. A
    chord of four or more leaves its root to the bass, which keeps half tones apart.
    `strum` is the delay from string to string, in steps."""
    notes = []
    for step, mark, length in hits(bars):
        root, steps = chord_at(chords, step)
        pitches = sorted({centre - 6 + (root + each - centre + 6) % 12 for each in steps[len(steps) > 3:]})
        if mark.isdigit():
            pitches = [(pitches + [pitches[0] + 12])[int(mark) - 1]]
        elif step % 4 == 2:
            pitches = pitches[::-1]  # the hand comes back up
        notes += [Note(step + index * strum, pitch, length * 0.95, LOUDNESS[mark] - softer)
                  for index, pitch in enumerate(pitches)]
    return notes


def tune(text, start_bar=0, force=92, shift=0):
    notes, step = [], start_bar * 16
    for bar in text.strip().splitlines():
        begin = step
        for word in bar.split():
            name, length = word.split("/")
            if name != "-":
                pitch = 12 * (int(name[-1]) + 1) + NAMES[name[:-1]] + shift
                accent = 8 if step % 8 == 0 else 0
                notes.append(Note(step, pitch, int(length) * 0.93, force + accent))
            step += int(length)
        assert step - begin == 16, bar
    return notes


class Song:
    """A piece written section by section: its chords, and the line of everyone who plays. A line is
    one bar, which repeats, a list of bars, or a melody; (melody, shift) moves it by half tones.

        song = Song()
        song.section("Em7 A7sus4", bass="r-----r-5-------", flute="B4/16 \\n D5/16")
        song.comp("guitar", 62), song.melody("flute")
    """

    def __init__(self):
        self.chords = []
        self.forces = []                      # what a bar adds to the force of each note
        self.patterns = defaultdict(dict)     # of each player: bar -> pattern
        self.melodies = defaultdict(list)     # of each player: (first bar, text, shift)

    def section(self, chords, force=0, **lines):
        start, chords = len(self.chords), chords.split()
        self.chords += chords
        self.forces += [force] * len(chords)
        for player, line in lines.items():
            text, shift = line if isinstance(line, tuple) else (line, 0)
            if "/" in text:
                self.melodies[player].append((start, text, shift))
                continue
            bars = [line] if isinstance(line, str) else line
            for index in range(len(chords)):
                self.patterns[player][start + index] = bars[index % len(bars)]

    def _bars(self, player):
        return [self.patterns[player].get(bar, REST) for bar in range(len(self.chords))]

    def _shaped(self, notes):
        """With the force of their section, and a little more for high notes, as a player breathes."""
        middle = sum(note.pitch for note in notes) / max(len(notes), 1)
        return [note._replace(force=note.force + self.forces[int(note.step) // 16]
                              + round(0.6 * min(max(note.pitch - middle, -12), 12))) for note in notes]

    def drums(self):
        notes = beat(**{name: self._bars(name) for name in KIT if name in self.patterns})
        return [note._replace(force=note.force + self.forces[int(note.step) // 16]) for note in notes]

    def bass(self, player="bass", lowest=28):
        return self._shaped(bass(self.chords, self._bars(player), lowest))

    def comp(self, player, centre, strum=0.0, softer=0):
        return self._shaped(comp(self.chords, self._bars(player), centre, strum, softer))

    def melody(self, player, force=92):
        return self._shaped([note for start, text, shift in self.melodies[player]
                             for note in tune(text, start, force, shift)])
