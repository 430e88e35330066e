"""Cars, their prices and colours, king cars and races."""
import re

from economy import CLASSES, ELECTRIC, FUEL, PEDALS
from special_cars import GIFT, LESSON_CARS, RECIPES

NAMED_IN_CODE = {f"{number}000" for number in (*range(1001, 1006), *range(1007, 1014), *range(1017, 1044))}
FIRST_CARDS = LESSON_CARS[:2]                        # the lessons offer them in three colours
KING_CHAPTERS = (13, 14)
KINGS_NAMED_IN_CODE = ["1001000_100", "1017000_100", "1035000_0", "1035000_100", "1036000_100", "1042000_102"]
KING_WAYS = ("blend", "gem", "level", "login", "race", "event")
CHEAPEST_OFFER = 0.8
# Price factor and deposit of a plain visit, the market task and the two discounts of customers
PURCHASE_TERMS = ((1, 0.1), (0.7, 0.1), (0.8, 0), (0.5, 0))
DRIVING_FIGURES = {"显示极速", "加速", "操控", "氮气", "挡位数量", "游戏极速", "最大引擎扭矩", "车重kg", "加速(0-100)s"}
RACE_COLUMNS = ("class", "wins", "place", "gems", "star_time", "extra_speed")


def is_colour(text):
    return isinstance(text, str) and re.fullmatch(r"[0-9A-Fa-f]{6}", text)


def ladder(content):
    economy, fault = content.economy, content.model.fault
    for car in sorted(NAMED_IN_CODE - set(economy.cars)):
        yield fault("ladder", None, f"the game names the car {car}, but it is missing")
    if [car.id for car in economy.ladder if car.chapter == 1][:2] != FIRST_CARDS:
        yield fault("ladder", "cars", f"the lessons need chapter 1 to open with {' and '.join(FIRST_CARDS)}")
    for car_class in set(CLASSES) ^ {car.car_class for car in economy.ladder}:
        yield fault("ladder", car_class, f"the class {car_class} is unknown or has no car on the ladder")
    for cheaper, car in zip(economy.ladder, economy.ladder[1:]):
        if car.market_price <= cheaper.market_price:
            hint = ". Its price is fixed, so make the slope smaller" if car.id in content.model["price"]["fixed"] else ""
            yield fault("price", car.id, f"prices must rise along the ladder, but {car.id} costs no more than {cheaper.id}{hint}")
    for car in economy.ladder:
        if economy.cars[car.id] is not car:
            yield fault("ladder", car.id, f"{car.id} has two cards")
        if car.lock not in ("", "video", "race", "gem") or (car.lock == "gem") != (car.lock_coins > 0):
            yield fault("ladder", car.id, f"the lock of {car.id} must be video, race or gem with a price in whole coins")
        if car.chapter >= min(KING_CHAPTERS):
            yield fault("ladder", car.id, f"the chapters from {min(KING_CHAPTERS)} on belong to king cars")


def chapter_names(content):
    """The name stands above the cards, and would change from one to the next."""
    names = {}
    for car in content.economy.ladder:
        name = content.texts.by_key.get(f"txt_name_curgroup_id_{car.id}")
        if name and name.written != names.setdefault(car.chapter, name).written:
            place = names[car.chapter].place
            yield content.model.fault("ladder", car.id, f"{car.id} needs the name of its chapter, which stands at {place}")


def figures(content):
    model, fault = content.model, content.model.fault
    for car in content.economy.cars.values():
        if car.kind not in (FUEL, ELECTRIC, PEDALS) or (car.kind == PEDALS and car.id in LESSON_CARS):
            yield fault("kinds", car.id, f"{car.id} cannot be of the kind {car.kind}")
    named = [("kinds", car) for cars in model["kinds"].values() for car in cars.ids()]
    for table, car in named + [("price.fixed", car) for car in model["price"]["fixed"]]:
        if car not in content.economy.cars:
            yield fault(table, car, f"there is no car {car}")
    if min(car.sale_minutes for car in content.economy.cars.values()) < 1:
        yield fault("sale_minutes", "first", "a sale takes at least a minute")
    value = model["value"]
    for key in ("lv1", "lv4", "lv15", "star_weight", "years", "km"):
        if len(value[key]) != 5:
            yield fault("value", key, f"{key} needs an entry for each of the five stars")
    if sum(value["star_weight"]) < 1:
        yield fault("value", "star_weight", "no star can be drawn")
    for key in ("years", "km"):
        if any(least > most for least, most in value[key]):
            yield fault("value", key, "a range is [least, most]")


def no_purchase_pays(content):
    """An inspection takes the price of every repair off the car."""
    economy = content.economy
    for car in economy.cars.values():
        for name in content.model["lists"]:
            work = sum(economy.repair_price(operation, car.car_class) for operation in economy.operations(name, car))
            price = CHEAPEST_OFFER * car.market_price - work
            if any(price * factor <= deposit * car.market_price for factor, deposit in PURCHASE_TERMS):
                yield content.model.fault("repair", "share", f"an inspected {car.id} with the list {name} would pay the player")
                return


def colours(content):
    roster = content.roster
    for car in sorted(set(roster) - set(content.economy.cars)):
        yield roster.fault(car, None, f"{car} is not in economy/model.toml")
    for car in content.economy.cars:
        if car not in roster:
            yield content.model.fault("ladder", car, f"{car} is not in cars/roster.toml")
            continue
        offered, needed = roster[car].get("colours", {}), 3 if car in FIRST_CARDS else 1
        if len(offered) < needed:
            yield roster.fault(car, None, f"{car} needs more colours: at least {needed}")
        for name, colour in offered.items():
            if not is_colour(colour):
                yield roster.fault(car, name, f'{name} must be six hexadecimal digits in quotes, "RRGGBB"')


def kings(content):
    economy, fault = content.economy, content.model.fault
    for key in KINGS_NAMED_IN_CODE:
        if key not in economy.kings:
            yield fault("kings", None, f"the game names the king car {key}, but it is missing")
    for king in economy.kings.values():
        if king.car not in economy.cars or not king.variant.isdigit() or king.way not in KING_WAYS:
            yield fault("kings", king.key, f"a king car is car_variant of an existing car, won by {', '.join(KING_WAYS)}")
        if king.way == "blend" and not (1 <= king.amount <= 5 and king.class_before in CLASSES):
            yield fault("kings", king.key, "a blend takes one to five cars and names a class")
        if king.way == "blend" and king.amount != len(RECIPES.get(king.car, range(king.amount))):
            yield fault("kings", king.key, f"{king.key} takes {len(RECIPES[king.car])} cars, each of another type")
        if king.way == "gem" and king.amount < 1:
            yield fault("kings", king.key, f"{king.key} costs nothing")
        if king.way == "event" and king.car != GIFT:
            yield fault("kings", king.key, f"events may only give {GIFT}: the list would show others without a way to win them")
    for car in economy.cars.values():
        if car.id in content.model["special"] and car.chapter and (
                car.chapter not in KING_CHAPTERS or [other.chapter for other in economy.cars.values()].count(car.chapter) > 1):
            yield fault("special", car.id, f"its card needs the chapter {' or '.join(map(str, KING_CHAPTERS))} for itself, or 0 for none")
        if car.chapter in KING_CHAPTERS and not any(king.car == car.id for king in economy.kings.values()):
            yield fault("special", car.id, f"the card of {car.id} needs a king car")


def races(content):
    race, fault = content.model["race"], content.model.fault
    for column in RACE_COLUMNS:
        if len(race[column]) != len(race["unlock"]):
            yield fault("race", column, f"{column} needs one entry for each race")
    if len(race["prizes"]) != len(race["unlock"]) - 1:
        yield fault("race", "prizes", "one prize stands between any two races")
    if len(race["unlock"]) > 18:
        yield fault("race", "unlock", "the map scrolls over 18 races at most")
    if race["unlock"][0] > 3 or race["class"][0]:
        yield fault("race", "unlock", "the race lesson needs the first race open to any car at level 3")
    if set(race["class"]) - {"", *CLASSES}:
        yield fault("race", "class", "a race asks for an unknown class")
    for rival in race["rivals"]:
        if not re.fullmatch(r"\w+ #[0-9A-Fa-f]{6}", rival) or rival.split()[0] not in content.economy.cars:
            yield fault("race", rival, "a rival is a car and its paint, as in '1005000 #E23A2C'")
    for title in DRIVING_FIGURES ^ set(race["car"]):
        yield fault("race.car", title, f"the driving figure {title} is unknown or missing")
    for title, limit in (("游戏极速", 250), ("加速(0-100)s", 12), ("氮气", 60)):
        if not all(0 < figure < limit for figure in race["car"][title]):
            yield fault("race.car", title, f"{title} must lie between 0 and {limit}")


RULES = (ladder, chapter_names, figures, no_purchase_pays, colours, kings, races)
