#!/usr/bin/env python3
"""Renders every sound and piece of music of the game as Ogg Vorbis.

    make_sounds.py OUT              everything
    make_sounds.py OUT click drill  only the sounds whose path holds one of these words
"""
import os
import shutil
import subprocess
import sys
import wave
import zlib
from concurrent.futures import ProcessPoolExecutor
from pathlib import Path
from typing import Callable, NamedTuple

import numpy as np

import effects
import music
from kit import RATE, band, limit, loudness, samples


class Sound(NamedTuple):
    path: str        # resource path, as the game asks for it
    make: Callable   # random source -> signal
    level: float     # LUFS of its loudest 0.4 s
    loop: bool = False


SOUNDS = [
    # screens
    Sound("_Sounds/click_001", effects.click, -38),
    Sound("_Sounds/effect_pop", effects.pop, -25),
    Sound("_Sounds/effect_flyout", effects.fly_out, -24),
    Sound("_Sounds/Collectrewards", effects.collect, -18),  # played at 0.3
    Sound("_Sounds/money", effects.cash_register, -27),
    Sound("_Sounds/complete", effects.star, -20),
    Sound("_Sounds/LevleUp_01", effects.level_up, -21),
    Sound("_Sounds/levelupg", effects.big_reward, -20),
    Sound("_Sounds/openbox", effects.open_box, -20.5),
    Sound("_Sounds/message", effects.message, -22.5),
    Sound("_Sounds/message_sending", effects.message_sent, -18),       # played at 0.5
    Sound("_Sounds/message_received", effects.message_received, -18),  # played at 0.5
    Sound("_Sounds/gundong", effects.counter, -24, loop=True),
    Sound("_Sounds/gundongjieshu", effects.counter_end, -22),
    Sound("_Sounds/sahua", effects.confetti, -21.5),
    # market
    Sound("_Sounds/car", effects.car_parks, -22),
    Sound("_Sounds/scan", effects.scan, -22),
    Sound("_Sounds/knife_02", effects.knife, -23.5),
    # yard
    Sound("_Sounds/sale", effects.sale, -25),
    Sound("_Sounds/yard", effects.yard, -31, loop=True),
    # repair room
    Sound("_Sounds/paopao", effects.foam, -28, loop=True),
    Sound("_Sounds/foam_on_steel", effects.foam_on_steel, -27.5, loop=True),
    Sound("_Sounds/penshui", effects.water_jet, -29, loop=True),
    Sound("_Sounds/water_on_steel", effects.water_on_steel, -26, loop=True),
    Sound("_Sounds/chuxiu", effects.grinder, -23, loop=True),          # played at 0.4
    Sound("_Sounds/grinder_on_steel", effects.grinder_on_steel, -28, loop=True),
    Sound("_Sounds/penqi", effects.spray_paint, -27, loop=True),
    Sound("_Sounds/daoyou", effects.pour, -26, loop=True),
    Sound("_Sounds/chongdian", effects.charge, -27, loop=True),
    Sound("_Sounds/twist", effects.twist, -25.5),
    Sound("_Sounds/push", effects.lid, -26.5),
    Sound("_Sounds/Closehood", effects.hood, -20.5),                   # played at 0.5
    Sound("_Sounds/bumper_hit", effects.mallet, -24),
    Sound("_Sounds/joint", effects.clip_in, -25.5),
    Sound("_Sounds/drill", effects.drill, -25),
    Sound("_Sounds/metaller", effects.sheet_pull, -24),
    Sound("_Sounds/banjinjieshu", effects.dent_out, -22),
    Sound("_Sounds/engine_01", effects.engine_start, -22),
    Sound("_Sounds/engine_02", effects.electric_start, -23),
    # race
    Sound("_Sounds/Engine1", effects.engine_loop(4, (0.0,), 0.9, 0.6), -20, loop=True),
    Sound("engine_sound/inline4/high_off", effects.engine_loop(4, (0.0,), 0.62, 0.85), -20, loop=True),
    Sound("engine_sound/flat4/high_off", effects.engine_loop(4, (0, .16, 0, -.1), 1.25, 0.6), -20, loop=True),
    Sound("engine_sound/v6/high_off", effects.engine_loop(6, (0, .05), 0.75, 0.7), -20, loop=True),
    Sound("engine_sound/v8/high_off", effects.engine_loop(8, (0, .22, -.1, .12), 1.45, 0.75), -20, loop=True),
    Sound("engine_sound/v12/high_off", effects.engine_loop(12, (0.0,), 0.5, 0.8), -20, loop=True),
    Sound("engine_sound/electric/high_off", effects.electric_loop, -23, loop=True),
    Sound("_Sounds/NitroBoost", effects.nitro, -19, loop=True),
    Sound("_Sounds/Crash1", effects.crash(0.15, 0.0, 0.6), -18),
    Sound("_Sounds/Crash2", effects.crash(0.4, 0.3, 1.0), -17),
    Sound("_Sounds/Crash3", effects.crash(0.7, 1.0, 0.3), -16),
    Sound("_Sounds/Crash4", effects.crash(1.0, 0.7, 0.8), -15),
    Sound("race/countdown", effects.countdown, -23),
    Sound("race/start", effects.race_go, -21),
    Sound("race/skid", effects.skid, -23, loop=True),
    Sound("race/wind", effects.race_wind, -23, loop=True),
    # events
    Sound("events/fuel_pump", effects.fuel_pump, -26, loop=True),
    Sound("events/firework", effects.firework, -21),
]


def write_wave(path, sound):
    rows = np.atleast_2d(sound)
    with wave.open(str(path), "wb") as file:
        file.setnchannels(len(rows))
        file.setsampwidth(2)
        file.setframerate(RATE)
        file.writeframes((rows.T * 32767).round().astype("<i2").tobytes())


def read_wave(path):
    with wave.open(str(path), "rb") as file:
        data = np.frombuffer(file.readframes(file.getnframes()), "<i2").astype(float) / 32768
        return data.reshape(-1, file.getnchannels()).T


def encode(path, sound, quality):
    """Writes `path`.ogg by way of a wave file beside it."""
    path.parent.mkdir(parents=True, exist_ok=True)
    draft = path.with_suffix(".wav")
    write_wave(draft, sound)
    # A fixed serial number gives the same bytes every time.
    subprocess.run(["oggenc", "--quiet", "--serial", "1", "-q", str(quality), "-o", f"{path}.ogg",
                    str(draft)], check=True)
    draft.unlink()


def trim(signal):
    """Ends a one-shot where it has sunk by 55 dB; both ends reach zero."""
    loud = np.flatnonzero(np.abs(signal) > np.max(np.abs(signal)) * 10 ** (-55 / 20))
    signal = signal[:loud[-1] + 1].copy()
    fade = min(samples(0.02), len(signal) // 4)
    signal[-fade:] *= np.linspace(1, 0, fade) ** 2
    signal[:20] *= np.linspace(0, 1, 20)
    return signal


def bring_to_level(sound, level, seconds=0.4):
    """Limiting costs loudness, so the gain is found in a few rounds."""
    gain = 1.0
    for _ in range(6):
        missing = level - loudness(limit(sound * gain), seconds)
        gain *= 10 ** (missing / 20)
        if abs(missing) < 0.2:
            break
    return limit(sound * gain)


def render_effect(index, out):
    sound = SOUNDS[index]
    signal = sound.make(np.random.default_rng(zlib.crc32(sound.path.encode())))
    signal = band(signal, 40, 18000, 1, wrap=sound.loop)
    if not sound.loop:
        signal = trim(signal)
    encode(out / sound.path, bring_to_level(signal, sound.level), 6 if sound.loop else 4)


def render_music(index, out):
    piece = music.PIECES[index]
    encode(out / piece.path, bring_to_level(music.render(piece), piece.level, 10), 0.4)


def require_tools():
    """Stops before the first sound when a package is missing."""
    missing = [package for package, there in (("vorbis-tools", shutil.which("oggenc")),
                                              ("fluidsynth", shutil.which("fluidsynth")),
                                              (music.SOUNDFONT, music.soundfont())) if not there]
    if missing:
        sys.exit(f"make_sounds: install {' '.join(missing)} first")


def main():
    if len(sys.argv) < 2:
        sys.exit(__doc__)
    require_tools()
    out, words = Path(sys.argv[1]), sys.argv[2:]

    def wanted(path):
        return not words or any(word in path for word in words)
    paths = [sound.path for sound in (*SOUNDS, *music.PIECES)]
    for word in words:
        if not any(word in path for path in paths):
            sys.exit(f"No sound's path holds '{word}'. There are: {' '.join(paths)}")
    with ProcessPoolExecutor(min(4, os.cpu_count())) as pool:
        jobs = [pool.submit(render_music, index, out)
                for index, piece in enumerate(music.PIECES) if wanted(piece.path)]
        jobs += [pool.submit(render_effect, index, out)
                 for index, sound in enumerate(SOUNDS) if wanted(sound.path)]
        for job in jobs:
            job.result()
    print(f"{len(jobs)} sounds in {out}")


if __name__ == "__main__":
    main()
