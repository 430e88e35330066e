"""What the figures must give to every player."""
import math
from collections import defaultdict
from dataclasses import replace
from statistics import mean
from typing import NamedTuple

from economy import SHOW_PLACES

from .days import play, play_story, refresh_orders, serve_customer
from .game import HOUR, KING_STAR, PLAYERS, Game, Lesson
from .trade import collect, tend_yard, visit_market

SEEDS = range(1, 7)                                      # of the games over which everything is judged
LONGEST_GAP, LONGEST_WAIT = 420, 60                      # seconds, in the first hour
CARS_OVER_FREE_ORDERS = 1.5                              # popularity and cash a minute
STORY_OVER_CAR = 1 / 2                                   # cash, with the video
ORDERS_OVER_CARS, LAST_LEVEL_OF_PAYING_ORDERS = 1 / 3, 4          # cash a minute
LEAST_EARNED_SHARE = 0.5                                 # of the first hour's cash, by trade and orders
KINDS_OF_PARTS = 9                                       # that count for a customer's wish, with the suspension
RICHEST, LEVELS_OF_THE_RICH = 10, (14, 15)               # in prices of the level's first car
EARNED, GIVEN = ("sales", "cars", "orders"), ("tasks", "level", "goals", "login", "offline", "races", "free cash", "shop", "showroom")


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


def earned_share(economy, player):
    """Of the first hour's cash, that from trade and orders. Unsold cars count at their market price."""
    earned = given = 0
    for game in (first_hour_game(economy, player, seed) for seed in SEEDS):
        unsold = [*game.garage, *(sale[0] for sale in game.sales.values() if sale)]
        earned += sum(car.model.market_price for car in unsold if car.star < KING_STAR)
        earned += sum(amount for (_, source), amount in game.cash_flow.items() if source in EARNED)
        given += sum(amount for (_, source), amount in game.cash_flow.items() if source in GIVEN)
    return earned / (earned + given)


def dull_days(game, days):
    """Those with nothing new but the login reward."""
    return sorted(set(range(1, days + 1)) - {news.day for news in game.news if news.kind != "login"})


def found(problems):
    return [text for text, is_true in problems.items() if is_true]


def first_hour_problems(economy, player, hour):
    share = earned_share(economy, player) if player.taps_videos and sum(player.visits) >= 60 else 1
    return found({
        f"nothing new for {hour.gap:.0f} s in the first hour": hour.gap > LONGEST_GAP and not player.rushes,
        f"only {hour.choices} thing to do at some moment of the first hour": hour.choices < 2,
        f"waits {hour.wait:.0f} s in the first hour": hour.wait > LONGEST_WAIT,
        f"trade and orders bring only {100 * share:.0f} % of the first hour's cash": share < LEAST_EARNED_SHARE})


def month_problems(game, days):
    dull, empty = dull_days(game, days), sorted(set(range(1, days + 1)) - {news.day for news in game.news})
    return found({
        f"gets five-star cards of cars that are not on sale yet: {', '.join(game.early_cards)}": game.early_cards,
        f"nothing new on the days {empty}": empty,
        f"nothing but the login reward on the days {dull}": len(dull) > days / 30 or any(day <= 7 for day in dull)})


def mean_purse(games, level):
    """What these players hold when they reach it, in prices of its first car."""
    return mean([game.levels_reached[level].purse for game in games if level in game.levels_reached] or [0])


def purse_problems(games):
    purses = {level: mean_purse(games, level) for level in LEVELS_OF_THE_RICH}
    return found({f"the price of {purse:.0f} cars lies idle at level {level}": purse > RICHEST
                  for level, purse in purses.items()})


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


def hear_story(game):
    game.stories.append("any")
    play_story(game)


def gain(economy, player, action, level):
    """What the action brings on average: cash in P, popularity, and the minutes that it takes."""
    games = [seasoned_game(economy, player, level, seed) for seed in range(60)]
    cash, popularity = games[0].cash, games[0].popularity
    for game in games:
        action(game)
    return (mean(game.cash - cash for game in games) / economy.level_price(level),
            mean(game.popularity - popularity for game in games), mean(game.played for game in games) / 60)


def rate(economy, player, action, level):
    cash, popularity, minutes = gain(economy, player, action, level)
    return Rate(cash / minutes, popularity / minutes)


def endless_rates(economy):
    """What can be repeated without end -> its rate at each level from the second on."""
    by_hand, no_videos, rusher = replace(PLAYERS["hour"], skip_share=0), PLAYERS["novideo"], PLAYERS["rusher"]
    ways = {"cars by hand": (by_hand, trade_one_car),
            "cars, no videos": (no_videos, trade_one_car),
            "cars, all skipped": (rusher, trade_one_car),
            "orders by hand": (by_hand, serve_one_customer),
            "orders, no videos": (no_videos, serve_one_customer),
            "orders without work": (rusher, refresh_orders),
            "tuning without end": (rusher, lambda game: refresh_orders(game, KINDS_OF_PARTS))}
    levels = range(2, len(economy.levels) + 1)
    return {name: {level: rate(economy, *way, level) for level in levels} for name, way in ways.items()}


def rate_problems(rates):
    problems = {}
    for level, cars in rates["cars by hand"].items():
        free, tuning, orders = (rates[name][level] for name in ("orders without work", "tuning without end", "orders by hand"))
        problems |= {
            f"level {level}: trade brings only {cars.popularity / free.popularity:.2f} times the popularity and "
            f"{cars.cash / free.cash:.2f} times the cash of orders without work":
                any(trade < CARS_OVER_FREE_ORDERS * loop for trade, loop in zip(cars, free)),
            f"level {level}: who fits every part to each customer's car gains more popularity than by trade":
                tuning.popularity > cars.popularity,
            f"level {level}: an order brings only {100 * orders.cash / cars.cash:.0f} % of the cash of trade":
                orders.cash < ORDERS_OVER_CARS * cars.cash and level <= LAST_LEVEL_OF_PAYING_ORDERS}
    return found(problems)


def story_problems(economy):
    problems = {}
    by_hand = replace(PLAYERS["hour"], skip_share=0)
    for level in range(2, len(economy.levels) + 1):
        (car, _, car_minutes), (story, _, minutes) = (gain(economy, by_hand, action, level) for action in (trade_one_car, hear_story))
        problems |= {
            f"level {level}: a story brings only {100 * story / car:.0f} % of the cash of a car": story < STORY_OVER_CAR * car,
            f"level {level}: a minute of a story brings more cash than one of trade": story / minutes > car / car_minutes}
    return found(problems)


def part_problems(economy):
    price, pay = economy.level_price, economy.pay_for_free_parts
    return [f"level {level.number}: {' and '.join(economy.payers_of_parts)} pay {pay(level.number):,} for parts that cost no cash, "
            f"and a car costs {price(level.number):,}"
            for level in economy.levels if economy.payers_of_parts and pay(level.number) > price(level.number)]


def reach_problems(economy):
    level = play(economy, PLAYERS["novideo"], days=120, seed=2).level
    return [f"novideo reaches only level {level} in 120 days"] if level < len(economy.levels) else []
