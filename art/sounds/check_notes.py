#!/usr/bin/env python3
"""Reports what would sound wrong in the tunes: a note out of its instrument's range, and two notes a half tone or a
minor ninth apart that sound together for longer than in passing. Exit code 1 when there is one.

    check_notes.py [word ...]
"""
import sys

import music

LONGEST_RUB = 2.2    # steps


def clashes(piece):
    notes = sorted((note, part.instrument) for part in piece.parts if not part.instrument.endswith(" kit")
                   for note in part.notes)
    for index, (note, player) in enumerate(notes):
        for other, fellow in notes[index + 1:]:
            if other.step >= note.step + note.length:
                break
            together = min(note.step + note.length, other.step + other.length) - other.step
            if abs(note.pitch - other.pitch) in (1, 13) and together > LONGEST_RUB:
                yield note.step, f"{player} {note.pitch} against {fellow} {other.pitch} for {together:.0f} steps"


def strays(piece):
    for part in piece.parts:
        lowest, highest = music.INSTRUMENTS[part.instrument][1:]
        for note in part.notes:
            if not lowest <= note.pitch <= highest:
                yield note.step, f"{part.instrument} cannot play {note.pitch}"


def main():
    words, faults = sys.argv[1:], 0
    for piece in music.PIECES:
        if words and not any(word in piece.path for word in words):
            continue
        for step, fault in sorted([*clashes(piece), *strays(piece)]):
            print(f"{piece.path} bar {int(step) // 16 + 1} step {step % 16:.0f}: {fault}")
            faults += 1
    sys.exit(faults > 0)


if __name__ == "__main__":
    main()
