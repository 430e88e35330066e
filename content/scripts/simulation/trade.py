"""Buying, repairing and selling."""
from dataclasses import dataclass

from economy import SHOW_PLACES
from special_cars import LESSON_CARS

from .collecting import cars_wanted_for_kings, ingredients_of_missing_kings
from .game import KING_STAR, Lesson, OwnedCar

DEPOSIT, BARGAIN_FACTOR, BARGAIN_CARS, SKIP_COINS = 0.1, 0.7, 3, 3


@dataclass
class Offer:
    star: int
    operations: list
    price: int
    repairs: int           # what an inspection takes off the price
    wreck: bool
    inspected: bool = True


def visit_market(game):
    """From the choice of a card to the repaired car. False when no card is in reach."""
    cards = game.affordable_cards()
    if not cards or game.free_garage_places() <= 0:
        return False
    wanted = wanted_car(game)
    car, for_king = choose_card(game, [card for card in cards if 1.15 * card.market_price <= game.cash] or cards, wanted)
    in_lesson = game.lesson == Lesson.FIVE_STARS and car.id == LESSON_CARS[-1]
    game.pass_time(game.seconds["market"])
    game.add_cash(-DEPOSIT * car.market_price, "cars")
    game.discover("first purchase", car.id)
    on_bargain = car.id == game.bargain and game.now < game.bargain_ends and game.bargains_bought < BARGAIN_CARS
    offer = lesson_offer(game, car) if in_lesson else choose_offer(game, car, for_king)
    if pay(game, car, offer, BARGAIN_FACTOR if on_bargain else 1):
        count_purchase(game, car)
        reward_purchase(game, car, on_bargain, car.id == wanted)
        take_home(game, car, offer)
        if in_lesson:
            finish_lesson(game)
    return True


def wanted_car(game):
    cars = game.model["coin_cars"]["cars"][game.wanted_cars_bought:]
    return cars[0] if cars and game.next_wanted_at <= game.now and game.level > 1 else None


def choose_card(game, cards, wanted):
    """The card, and whether it is meant for a king car."""
    bargain = game.bargain if game.now < game.bargain_ends and game.player.rushes else None
    wishes = ([car for car in cards if car.id == bargain] or [car for car in cards if not game.bought[car.id]]
              or [car for car in cards if game.star_cards[car.id]] or [car for car in cards if car.id == wanted])
    if wishes:
        return wishes[0], False
    if game.random.random() < 0.4:
        for car in (game.economy.cars[car] for car in cars_wanted_for_kings(game)):
            if car in cards:
                return car, True
    return cards[-1], False


def draw_offers(game, car, stars=None):
    """Three offers. Those with given stars are never wrecks."""
    draw, economy = game.random, game.economy
    wreck_count = 2 if draw.random() * 100 < game.level_row.wreck_chance else 1
    wrecks = [] if stars else draw.sample(range(3), 2)[:wreck_count]
    offers = []
    for index in range(3):
        star = stars[index] if stars else draw.choices(range(1, 6), game.model["value"]["star_weight"])[0]
        if game.lesson != Lesson.DONE and not stars:
            star = min(star, 4)
        operations = economy.operations(draw.choice(game.level_row.repair_lists), car)
        price = int(car.market_price * (100 + draw.randint(-20, 20)) / 100)
        repairs = sum(economy.repair_price(operation, car.car_class) for operation in operations)
        offers.append(Offer(star, operations, price, repairs, index in wrecks))
    return offers


def lesson_offer(game, car):
    game.pass_time(60)
    return draw_offers(game, car, [5, 5, 5])[1]


def choose_offer(game, car, for_king):
    offers = draw_offers(game, car)
    if game.star_cards[car.id]:
        game.star_cards[car.id] -= 1
        next(offer for offer in reversed(offers) if not offer.wreck).star = 5
    if game.player.taps_videos:
        return inspect_all(game, car, offers, for_king)
    game.pass_time(game.seconds["inspect"])              # the one free inspection; a wreck means a blind second guess
    offers[0].inspected = False
    return offers[0] if offers[1].wreck else offers[1]


def inspect_all(game, car, offers, for_king):
    def gain(offer):
        return game.economy.worth(car, offer.star) - offer.price + offer.repairs

    game.pass_time(3 * game.seconds["inspect"])
    best = max((offer for offer in offers if not offer.wreck), key=gain)
    if game.level <= 3 or (gain(best) >= 0.25 * car.market_price and not for_king and not game.player.rushes):
        return best
    second = rerolled_star(game, car)
    stars = [3, second, game.random.choice((3, 4)) if second == 5 else rerolled_star(game, car)]
    game.pass_time(game.seconds["reroll"] + 3 * game.seconds["inspect"])
    return max(draw_offers(game, car, stars), key=lambda offer: (for_king and offer.star, gain(offer)))


def rerolled_star(game, car):
    early = game.economy.ladder.index(car) < 7
    return game.random.choices((3, 4, 5), (5, 20, 75) if early else (20, 30, 50))[0]


def pay(game, car, offer, factor):
    """False when the player leaves without a car: short of cash, or with a wreck."""
    deposit = DEPOSIT * car.market_price
    missing = factor * (offer.price - deposit - 1000 * len(offer.operations) * offer.inspected) - game.cash
    if missing > 0:
        if not (game.player.taps_videos and game.free_cash_left and missing <= game.level_row.free_cash):
            return False
        game.free_cash_left -= 1
        game.add_cash(missing, "free cash")
    game.add_cash(deposit - (offer.price - offer.repairs * offer.inspected) * factor, "cars")
    if offer.wreck:
        game.add_cash(0.1 * offer.price, "cars")
    return not offer.wreck


def count_purchase(game, car):
    game.bought[car.id] += 1
    game.daily["收车数量"] += 1


def reward_purchase(game, car, on_bargain, was_wanted):
    if on_bargain:
        game.bargains_bought += 1
        if game.bargains_bought == BARGAIN_CARS:
            game.add_cash(game.level_row.discount_cash * game.video_factor, "orders")
            game.add_popularity(game.level_row.discount_experience * game.video_factor)
    if was_wanted:
        game.add_cash(game.model["coin_cars"]["gold"] * car.market_price * game.video_factor, "tasks")
        game.add_popularity(game.model["coin_cars"]["exp"] * car.experience * game.video_factor)
        game.wanted_cars_bought += 1
        game.next_wanted_at = game.now + 900


def take_home(game, car, offer):
    repair(game, offer.operations)
    game.daily["整备车辆数量"] += 1
    if car.id not in game.repaired and game.brings_story("first repair", car.id):
        game.stories.append(f"first {car.id}")
    game.repaired.add(car.id)
    game.garage.append(OwnedCar(car, offer.star))
    game.note(f"bought {car.id} with {offer.star} stars, offered at {offer.price}, "
              f"worth {game.economy.worth(car, offer.star)}, {len(offer.operations)} operations")


def finish_lesson(game):
    game.lesson = Lesson.DONE
    game.discover("feature", "showroom and refit")
    game.pass_time(150)
    game.garage[-1].on_show = True


def repair(game, operations, may_skip=True):
    game.pass_time(game.seconds["room"])
    if may_skip and game.level > 2 and game.random.random() < game.player.skip_share:
        if game.cards["快速维修卡"]:
            game.cards["快速维修卡"] -= 1
        elif game.coins >= SKIP_COINS:                   # with fewer coins the button is free
            game.add_coins(-SKIP_COINS, "skipped repairs")
        game.pass_time(5)
        return
    for operation in map(str, operations):
        game.discover("tool", game.model["repair"]["names"].get(operation, "Ignition"))
        game.pass_time(game.seconds["op"][operation])


def tend_yard(game):
    """Collects sold cars and fills free places."""
    for place, sale in game.sales.items():
        if sale and sale[1] <= game.now:
            collect(game, sale[0])
            game.sales[place] = None
    cars_wanted_for_kings(game)
    ingredients = ingredients_of_missing_kings(game)
    for car in sorted(game.garage, key=lambda owned: -owned.model.market_price):
        free = [place for place, sale in game.sales.items() if not sale]
        if not free or car.star == KING_STAR or car.on_show:
            continue
        if car.star == 5 and game.lesson == Lesson.DONE and sum(other.on_show for other in game.garage) < game.places[SHOW_PLACES]:
            car.on_show = True
        elif not (car.star == 5 and car.model.id in ingredients and has_room_to_keep(game, car)):
            put_on_sale(game, car, free[0])


def has_room_to_keep(game, car):
    return game.free_garage_places() > 1 and sum(other.model is car.model and other.star == 5 for other in game.garage) <= 3


def put_on_sale(game, car, place):
    game.garage.remove(car)
    game.pass_time(game.seconds["yard"])
    game.daily["卖车数量"] += 1
    if game.player.taps_videos:                          # the video ends the wait
        collect(game, car, car.model.rush_bonus)
    else:
        game.sales[place] = (car, game.now + 60 * car.model.sale_minutes)


def collect(game, car, bonus=0):
    game.sold += 1
    game.add_cash(game.economy.worth(car.model, car.star) + bonus, "sales")
    game.note(f"sold {car.model.id}")
    game.add_popularity(car.model.experience)
