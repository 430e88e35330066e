#!/usr/bin/env python3
"""Lets a clumsy and a quick scripted player play the built game, and enters their times into the economy's model."""
import argparse
import re
import subprocess
import sys
import tempfile
from collections import defaultdict
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
MODEL = ROOT / "content/economy/model.toml"
PACES = ("clumsy", "quick")
ACTIVITIES = ("tutorial", "market", "inspect", "reroll", "room", "yard", "chat", "claim")
OPERATIONS = (10, 15, 20, 30, 35, 38, 50, 60, 70, 80, 90, 100, 110, 120)

# A new player, and one of level 8 who begins with a car that needs every tool.
SITTINGS = ("""boot
               trade {seconds} {pace}""",
            """launch CarsSell step 100000
               give currency Gold 3000000
               give currency Popularity 25000
               repair 1001000 Bubble Water ChangeBumper SheetMetal:01 Rust Scratch ChangeWheel AddOil AddElectricity \
                   ChangeAirChip ChangeOilChip GlassWater AntiFreeze Ignition
               trade {seconds} {pace}""")


def play(script, seed):
    with tempfile.NamedTemporaryFile("w", suffix=".play") as file:
        file.write(script)
        file.flush()
        run = subprocess.run([ROOT / "build/gasket", "--script", file.name, "--seed", str(seed)], capture_output=True, text=True)
    if run.returncode:
        sys.exit(run.stdout + run.stderr)
    return re.findall(r"^time (\w+) ([\d.]+) s, (\d+) times$", run.stdout, re.MULTILINE)


def measure(pace, minutes, seed):
    """Activity -> its mean seconds."""
    seconds, times = defaultdict(float), defaultdict(int)
    for sitting in SITTINGS:
        for name, mean, count in play(sitting.format(seconds=60 * minutes, pace=pace), seed):
            seconds[name] += float(mean) * int(count)
            times[name] += int(count)
    if missing := [name for name in (*ACTIVITIES, *(f"op{number}" for number in OPERATIONS)) if name not in times]:
        sys.exit(f"The {pace} player never got to {', '.join(missing)}: give him more minutes.")
    return {name: round(seconds[name] / times[name]) for name in times}


def table(pace, means):
    operations = ", ".join(f"{number} = {means[f'op{number}']}" for number in OPERATIONS)
    return "\n".join([f"[time.{pace}]", f"op = {{ {operations} }}", *(f"{name} = {means[name]}" for name in ACTIVITIES)]) + "\n"


def main():
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("--minutes", type=int, default=45, help="of the game, for each of a player's two sittings")
    parser.add_argument("--seed", type=int, default=1)
    arguments = parser.parse_args()
    model = MODEL.read_text()
    for pace in PACES:
        measured = table(pace, measure(pace, arguments.minutes, arguments.seed))
        print(measured, flush=True)
        model = re.sub(rf"\[time\.{pace}\]\n(.+\n)*", measured, model)
    MODEL.write_text(model)


if __name__ == "__main__":
    main()
