"""What the player spends money on: king cars, places, locked cars and parts."""
from economy import CASH, PERFORMANCE, SELL_PLACES, SHOW_PLACES, TOP_STAR
from special_cars import RECIPES

from .game import Lesson


def ingredients_of_missing_kings(game):
    cars = {king.car for king in game.economy.kings.values() if king.way == "blend" and king.key not in game.kings}
    return cars.union(*(RECIPES.get(car, ()) for car in cars))


def cars_wanted_for_kings(game):
    """Gets the king cars that can be had, and names the five-star cars that the next ones need."""
    economy, wanted = game.economy, []
    for king in economy.kings.values():
        if king.key in game.kings or economy.cars[king.car].chapter > game.level:
            continue
        if king.way == "gem" and game.player.spends_coins and game.coins > king.amount + 20:
            game.add_coins(-king.amount, "king cars")
            game.add_king(king.key)
        owned_before = sum(economy.cars[economy.kings[key].car].car_class == king.class_before for key in game.kings)
        if king.way == "blend" and owned_before >= king.kings_before:
            wanted += blend(game, king)
            if len(wanted) > 6:
                break
    return wanted


def blend(game, king):
    """Makes the king car if cars and cash are there. Returns the cars that are lacking."""
    lacking, ingredients = list(RECIPES.get(king.car, [king.car] * king.amount)), []
    for car in game.garage:
        if car.star == 5 and car.model.id in lacking:
            lacking.remove(car.model.id)
            ingredients.append(car)
    price = king.price_share * game.economy.cars[king.car].market_price
    if not lacking and game.cash > 1.2 * price:
        for car in ingredients:
            game.garage.remove(car)
        game.add_cash(-price, "king cars")
        game.pass_time(40)
        game.add_king(king.key)
    return lacking


def invest(game):
    for kind, rows in game.model["slots"].items():
        if game.places[kind] < len(rows) and (kind != SHOW_PLACES or game.lesson == Lesson.DONE):
            open_place(game, kind, *rows[game.places[kind]])
    unlock_cars(game)
    if game.lesson == Lesson.DONE:
        tune(game)


def open_place(game, kind, level, price_share, coins):
    if level > game.level:
        return
    price = price_share * game.economy.level_price(level)
    if game.player.spends_coins and game.coins >= 2 * coins:
        game.add_coins(-coins, "parking")
    elif game.cash > price + 1.3 * game.level_price:
        game.add_cash(-price, "parking")
    else:
        return
    if kind == SELL_PLACES:
        game.sales[game.places[kind]] = None
    game.places[kind] += 1
    game.discover("place", f"{kind} {game.places[kind]}")
    game.pass_time(game.seconds["claim"])


def unlock_cars(game):
    for car in game.economy.ladder:
        if car.chapter > game.level or car.id in game.open_cars:
            continue
        if car.lock == "video" and game.player.taps_videos:
            game.stories.append(f"unlock {car.id}")
            game.unlock(car.id)
        elif car.lock == "gem" and game.player.spends_coins and game.coins >= car.lock_coins + 3:
            game.add_coins(-car.lock_coins, "locked cars")
            game.unlock(car.id)


def tune(game):
    part = min((part for part in game.economy.parts
                if part.star == min(TOP_STAR, game.level) and part.tab == PERFORMANCE and part.currency == CASH),
               key=lambda part: part.cost, default=None)
    if part and game.cash > part.cost + 1.5 * game.level_price and game.discover("part", part.id):
        game.add_cash(-part.cost, "parts")
        game.pass_time(60)


def tune_for_race(game):
    """Buys the best parts for a fifth of the cash each, and keeps the price of two cars. Returns the share of all stars."""
    groups = [int(group) for group in game.model["parts"]["score"]]
    for group in groups:
        better = [part for part in game.economy.parts if part.group == group and part.currency == CASH
                  and part.star > game.race_parts[group] and part.cost <= min(0.2 * game.cash, game.cash - 2 * game.level_price)]
        if better:
            part = max(better, key=lambda part: part.star)
            game.add_cash(-part.cost, "parts")
            game.race_parts[group] = part.star
            game.discover("part", part.id)
            game.pass_time(6)
    return sum(game.race_parts.values()) / (TOP_STAR * len(groups))
