"""Compares a career of the scripted player, who plays the built game, with what the economy expects of one like him."""
from dataclasses import replace
from statistics import mean
from typing import NamedTuple

from .days import play
from .game import HOUR, PLAYERS
from .verdict import SEEDS, found

SKILLS = {"clumsy": 0, "quick": 1}                       # of the scripted player's hands
MOST_OFF_HOURS, MOST_OFF_SALES = 1 / 5, 1 / 3
FIRST_LEVEL_TO_JUDGE = 6                                 # the ones before last under an hour: one race more is a fifth


class Reached(NamedTuple):
    """What a level took."""
    hours: float
    sales: float           # cash from sold cars until then


def read_career(lines):
    """Level -> what it took. Lines hold the level and both numbers; the last one tells where the career ended, on the
    way to its level."""
    *reached, end = ((int(level), Reached(float(hours), float(sales))) for level, hours, sales in map(str.split, lines))
    return dict(reached), end


def expected_career(economy, hands):
    """That of the player "hour" who has these hands and skips no repair."""
    player = replace(PLAYERS["hour"], skill=SKILLS[hands], skip_share=0)
    games = [play(economy, player, days=30, seed=seed) for seed in SEEDS]

    def reached(level):
        return Reached(mean(game.levels_reached[level].played for game in games) / HOUR,
                       mean(sum(game.cash_flow[earlier, "sales"] for earlier in range(level)) for game in games))

    return {level: reached(level) for level in range(2, min(game.level for game in games) + 1)}


def career_problems(career, end, expected):
    problems = {}
    for level in sorted(career.keys() & expected.keys()):
        hours, sales = (mine / models for mine, models in zip(career[level], expected[level]))
        problems |= {
            f"level {level} is reached in {100 * hours:.0f} % of the expected hours":
                level >= FIRST_LEVEL_TO_JUDGE and abs(hours - 1) > MOST_OFF_HOURS,
            f"sales bring {100 * sales:.0f} % of the expected cash until level {level}":
                level >= FIRST_LEVEL_TO_JUDGE and abs(sales - 1) > MOST_OFF_SALES}
    level, (hours, _) = end
    late = level in expected and hours > (1 + MOST_OFF_HOURS) * expected[level].hours
    return found(problems | {f"level {level} is not reached in {hours:.1f} hours": late})
