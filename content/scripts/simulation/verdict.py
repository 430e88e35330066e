"""What the figures must give to every player."""
import math
from collections import defaultdict
from dataclasses import replace
from typing import NamedTuple

from economy import SHOW_PLACES

from .days import play, serve_customer
from .game import HOUR, PLAYERS, Game, Lesson
from .trade import collect, tend_yard, visit_market

LONGEST_GAP, LONGEST_WAIT = 420, 60                      # seconds, in the first hour
CUSTOMERS_OVER_CARS = 1.5
MEASURED_LEVELS = (2, 4, 7, 10, 13)


class FirstHour(NamedTuple):
    """The worst of fifteen games, played by clumsy, middling and quick hands."""
    gap: float             # seconds without anything new
    wait: float
    choices: int


class Rate(NamedTuple):
    """What a minute brings."""
    cash: float            # in P
    popularity: float


def first_hour_game(economy, player, seed=1):
    return play(economy, player, days=math.ceil(60 / sum(player.visits)), seed=seed)


def first_hour(economy, player):
    gaps, waits, choices = [], [0], []
    for game in (first_hour_game(economy, replace(player, skill=seed % 3 / 2), seed) for seed in range(1, 16)):
        times = sorted({0, *(news.played for news in game.news if news.played < HOUR), min(HOUR, game.played)})
        gaps += [later - earlier for earlier, later in zip(times, times[1:])]
        waits += [seconds for played, seconds in game.waits if played < HOUR]
        choices += game.choice_counts
    return FirstHour(max(gaps), max(waits), min(choices))


def dull_days(game, days):
    """Those with nothing new but the login reward."""
    return sorted(set(range(1, days + 1)) - {news.day for news in game.news if news.kind != "login"})


def pacing_problems(game, hour, days):
    dull, empty = dull_days(game, days), sorted(set(range(1, days + 1)) - {news.day for news in game.news})
    problems = {
        f"nothing new for {hour.gap:.0f} s in the first hour": hour.gap > LONGEST_GAP and not game.player.rushes,
        f"only {hour.choices} thing to do at some moment of the first hour": hour.choices < 2,
        f"waits {hour.wait:.0f} s in the first hour": hour.wait > LONGEST_WAIT,
        f"nothing new on the days {empty}": empty,
        f"nothing but the login reward on the days {dull}": len(dull) > days / 30 or any(day <= 7 for day in dull)}
    return [f"{game.player.name}: {text}" for text, found in problems.items() if found]


def seasoned_game(economy, player, level, seed):
    """A player at a level who has seen every car and has nothing left to collect."""
    game = Game(economy, player, seed)
    game.level, game.lesson = level, Lesson.DONE
    game.popularity, game.cash = economy.level(level).start, 3 * game.level_price
    game.bought, game.open_cars = defaultdict(lambda: 1), {car.id for car in economy.ladder}
    game.kings, game.wanted_cars_bought = set(economy.kings), len(economy.model["coin_cars"]["cars"])
    game.places[SHOW_PLACES], game.loop_orders, game.inbox = 0, seed, 3
    return game


def trade_one_car(game):
    visit_market(game)
    tend_yard(game)
    for car, _ in filter(None, game.sales.values()):
        collect(game, car)


def serve_one_customer(game):
    while not serve_customer(game):
        pass


def rate(economy, player, action, level):
    games = [seasoned_game(economy, player, level, seed) for seed in range(60)]
    cash, popularity = games[0].cash, games[0].popularity
    for game in games:
        action(game)
    minutes = sum(game.played for game in games) / 60
    return Rate(sum(game.cash - cash for game in games) / economy.level_price(level) / minutes,
                sum(game.popularity - popularity for game in games) / minutes)


def endless_rates(economy):
    """What can be repeated without end -> its rate at each measured level."""
    ways = {"cars by hand": (replace(PLAYERS["hour"], skip_share=0), trade_one_car),
            "cars, no videos": (PLAYERS["novideo"], trade_one_car),
            "cars, all skipped": (PLAYERS["rusher"], trade_one_car),
            "customers by hand": (PLAYERS["novideo"], serve_one_customer),
            "customers, skipped": (PLAYERS["rusher"], serve_one_customer)}
    return {name: [rate(economy, *way, level) for level in MEASURED_LEVELS] for name, way in ways.items()}


def rate_problems(rates):
    problems = []
    for name in ("customers by hand", "customers, skipped"):
        for level, *at_level in zip(MEASURED_LEVELS, rates[name], rates["cars by hand"], rates["cars, all skipped"]):
            if any(customers > CUSTOMERS_OVER_CARS * max(cars) for customers, *cars in zip(*at_level)):
                problems.append(f"'{name}' beats the cars at level {level}")
    return problems


def reach_problems(economy):
    level = play(economy, PLAYERS["novideo"], days=120, seed=2).level
    return [f"novideo reaches only level {level} in 120 days"] if level < len(economy.levels) else []
