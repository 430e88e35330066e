#!/usr/bin/env python3
"""Plays the economy with several kinds of players, prints pacing and money, and fails when it is no fun.

The tables are of one game each; the verdict is over six."""
import argparse
import sys

from content import Content
from simulation import careers, verdict
from simulation.days import play
from simulation.game import HOUR, PLAYERS
from source import Unreadable

COMPARED = ("hour", "ten", "novideo")
PRINTED_LEVELS = (2, 3, 4, 7, 10, 13)
CASH_SOURCES = ("start", "sales", "level", "orders", "tasks", "goals", "login", "offline", "showroom", "races",
                "free cash", "cars", "parking", "parts", "king cars")


def print_table(title, head, rows):
    rows = [[str(cell) for cell in row] for row in (head, *rows)]
    widths = [max(map(len, column)) + 2 for column in zip(*rows)]
    print(f"\n{title}")
    for row in rows:
        print("".join(cell.rjust(width) for cell, width in zip(row, widths)))


def print_levels(economy, games):
    def cell(reached):
        return f"{reached.day} / {reached.played / HOUR:.1f} / {reached.purse:.1f}" if reached else "-"

    print_table("Level reached: day / hours played / cash held in P", ["level", "P", *games], [
        [level, economy.level_price(level), *(cell(game.levels_reached.get(level)) for game in games.values())]
        for level in range(2, len(economy.levels) + 1)])


def print_first_times(games):
    days = [{(news.kind, news.what): news.day for news in games[name].news} for name in COMPARED]
    print(f"\nFirst time, as day of {' / '.join(COMPARED)}")
    for kind in ("first purchase", "place", "race", "king car"):
        things = dict.fromkeys(what for seen in days for other_kind, what in seen if other_kind == kind)
        print(f"{kind}:", ", ".join(f"{what} " + "/".join(str(seen.get((kind, what), "-")) for seen in days) for what in things))


def print_totals(games, first_hours, days):
    head = ["", "sold", "types", "places", "kings", "orders", "races", "cash in P", "coins", "gap", "wait", "choices", "dull days"]
    print_table("At the end; gap, wait (seconds) and choices are the worst of the first hour", head, [
        [name, game.sold, sum(map(bool, game.bought.values())), sum(game.places.values()), len(game.kings), game.orders, game.race,
         f"{game.cash / game.level_price:.1f}", round(game.coins), *map(round, first_hours[name]), len(verdict.dull_days(game, days))]
        for name, game in games.items()])


def print_money(game):
    print_table(f"Cash of '{game.player.name}' by level, in P of that level", ["level", *CASH_SOURCES], [
        [level, *(f"{game.cash_flow[level, source] / game.economy.level_price(level):.1f}" for source in CASH_SOURCES)]
        for level in range(1, game.level + 1)])
    print("Coins:", ", ".join(f"{source} {amount:+.0f}" for source, amount in game.coin_flow.items()))


def print_rates(rates):
    print_table("What a minute pays, by level: cash in P / popularity", ["", *PRINTED_LEVELS], [
        [name, *(f"{row[level].cash:.3f} / {row[level].popularity:.0f}" for level in PRINTED_LEVELS)] for name, row in rates.items()])


def print_purses(games):
    levels = range(2, len(games["hour"][0].economy.levels) + 1)
    print_table("Cash held on reaching a level, in prices of its first car: mean of all games", ["", *levels], [
        [name, *(f"{verdict.mean_purse(played, level):.1f}" for level in levels)] for name, played in games.items()])


def print_first_hour(economy, player):
    for played, level, cash, coins, text in verdict.first_hour_game(economy, player).diary:
        if played < HOUR:
            print(f"{played / 60:5.1f} min  level {level}  {cash:8.0f} cash {coins:4.0f} coins  {text}")


def compare_career(economy, hands):
    """Prints a played career beside the expected one, and returns the problems."""
    career, end = careers.read_career(sys.stdin)
    expected = careers.expected_career(economy, hands)

    def cells(level):
        for played, wanted, form in zip(career[level], expected[level], ("{:.1f}", "{:,.0f}")):
            yield from (form.format(played), form.format(wanted), f"{100 * played / wanted:.0f}")

    print_table(f"Level reached with {hands} hands: hours played / cash from sales until then",
                ["level", "hours", "expected", "%", "sales", "expected", "%"],
                [[level, *cells(level)] for level in sorted(career.keys() & expected.keys())])
    return careers.career_problems(career, end, expected)


def report(economy, days):
    """Prints all tables and returns the problems."""
    played = {name: [play(economy, player, days, seed) for seed in verdict.SEEDS] for name, player in PLAYERS.items()}
    games = {name: first for name, (first, *_) in played.items()}
    first_hours = {name: verdict.first_hour(economy, player) for name, player in PLAYERS.items()}
    rates = verdict.endless_rates(economy)
    print_levels(economy, games)
    print_purses(played)
    print_first_times(games)
    print_totals(games, first_hours, days)
    for name in COMPARED:
        print_money(games[name])
    print_rates(rates)
    problems = verdict.rate_problems(rates) + verdict.story_problems(economy) + verdict.part_problems(economy)
    problems += verdict.reach_problems(economy)
    for name, player in PLAYERS.items():
        of_player = verdict.first_hour_problems(economy, player, first_hours[name]) + verdict.purse_problems(played[name])
        for game in played[name]:
            of_player += verdict.month_problems(game, days)
        problems += [f"{name}: {problem}" for problem in of_player]
    return problems


def main():
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("--days", type=int, default=30)
    parser.add_argument("--first-hour", choices=PLAYERS, help="list the first hour of this player step by step")
    parser.add_argument("--career", choices=careers.SKILLS, help="compare a career, played with these hands, from the input")
    arguments = parser.parse_args()
    try:
        economy = Content().economy
        if arguments.first_hour:
            print_first_hour(economy, PLAYERS[arguments.first_hour])
        elif problems := compare_career(economy, arguments.career) if arguments.career else report(economy, arguments.days):
            sys.exit("\n".join(["\nProblems:", *problems]))
        else:
            print("\nNo problems.")
    except Unreadable as unreadable:
        sys.exit(str(unreadable.fault))


if __name__ == "__main__":
    main()
