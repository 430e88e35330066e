"""The course of a player's days: arriving, choosing what to do next, leaving."""
from economy import FREE_CASH_A_DAY, SHOW_PLACES, between

from .claims import claim_rewards
from .collecting import invest, tune_for_race
from .game import DAY, HOUR, KING_STAR, Game, Lesson, OwnedCar
from .trade import collect, count_purchase, repair, tend_yard, visit_market

WASH, RUST, WASH_AND_DENTS = [10, 15], [20, 30], [10, 15, 50]
# Everyday chats. Most others take about as long as a job of RUST: a car is bought, found or handed over.
TUNING, QUIZZES = "R_Modify_car", ("Q_Car_Ad", "Q_mouheqi")
ORDERS_THAT_COME_ONCE, INBOX_SIZE, ORDER_INTERVAL = 4, 3, 600


def play(economy, player, days, seed=1):
    game = Game(economy, player, seed)
    left_at = game.now
    for day in range(days):
        for hour, minutes in zip((8, 13, 20), player.visits):
            game.now = max(game.now, day * DAY + hour * HOUR)
            arrive(game, game.now - left_at)
            visit(game, game.now + 60 * minutes)
            left_at = game.now
    return game


def arrive(game, seconds_away):
    if game.today != game.day:
        game.today, game.free_cash_left = game.day, FREE_CASH_A_DAY
        game.daily.clear()
        game.logins += 1
        if game.player.rushes and game.lesson == Lesson.DONE:        # takes all the free cash behind the cash bar
            game.free_cash_left = 0
            game.add_cash(FREE_CASH_A_DAY * (game.level_row.free_cash // 2), "free cash")
    if game.lesson == Lesson.DONE and seconds_away >= 300:
        game.add_cash(min(120, seconds_away // 60) * game.level_row.offline_income * game.video_factor, "offline")
        game.pass_time(game.seconds["claim"])


def visit(game, end):
    if game.lesson == Lesson.FIRST_CAR:
        play_first_lesson(game)
    while game.now < end:
        before = game.now
        claim_rewards(game)
        invest(game)
        tend_yard(game)
        if game.played < HOUR:
            note_choices(game)
        if game.level > 3 and game.now > game.next_bargain_at:
            announce_bargain(game)
        if not (serve_customer(game) or race(game) or visit_market(game)):
            take_free_cash(game)
        if game.now == before and not answer_phone(game):
            wait(game, end)
    if game.lesson == Lesson.DONE:
        collect_showroom(game)
        claim_rewards(game)


def play_first_lesson(game):
    """Newspaper, first market, first repair, first sale, the two first customers."""
    car, orders = game.economy.ladder[0], game.model["orders"]
    game.add_cash(50000, "start")
    game.pass_time(game.seconds["tutorial"])
    game.discover("feature", "market")
    game.add_cash(-10200, "cars")
    count_purchase(game, car)
    game.discover("first purchase", car.id)
    repair(game, WASH)
    game.discover("feature", "first sale")
    collect(game, OwnedCar(car, 3), car.rush_bonus)
    for chat, experience in orders["first_exp"]:
        game.pass_time(game.seconds["chat"] + 15)
        repair(game, WASH)
        game.discover("story", chat)
        finish_order(game, game.economy.story_cash(1), experience)
    game.lesson = Lesson.FIVE_STARS


def race_is_open(game):
    levels = game.model["race"]["unlock"]
    return game.race < len(levels) and game.level >= levels[game.race]


def note_choices(game):
    possible = {
        "buy": game.affordable_cards() and game.free_garage_places() > 0,
        "sell": any(car.star < KING_STAR and not car.on_show for car in game.garage) and None in game.sales.values(),
        "customer": game.stories or game.inbox or game.now >= game.next_order_at,
        "race": race_is_open(game),
        "free cash": game.player.taps_videos and game.free_cash_left,
        "refit": game.lesson == Lesson.DONE}
    choices = [name for name, is_possible in possible.items() if is_possible]
    game.note("CAN " + ", ".join(choices))
    game.choice_counts.append(len(choices))


def announce_bargain(game):
    game.next_bargain_at = game.now + game.random.randint(900, 1200)
    cheap = [car.id for car in game.cards_on_market() if car.chapter <= max(1, game.level - 2)]
    game.bargain, game.bargain_ends, game.bargains_bought = game.random.choice(cheap), game.now + 600, 0
    game.discover("feature", "discount order")


def serve_customer(game):
    """Cars and customers take turns, unless stories pile up. Not every order is to the player's liking."""
    game.cars_turn = not game.cars_turn
    if game.cars_turn and len(game.stories) < 4:
        return False
    return (bool(game.stories) or game.random.random() < 0.6) and answer_phone(game)


def answer_phone(game):
    if game.now >= game.next_order_at and game.inbox < INBOX_SIZE:
        game.inbox = min(INBOX_SIZE, game.inbox + 1 + int((game.now - game.next_order_at) // ORDER_INTERVAL))
        game.next_order_at = game.now + ORDER_INTERVAL
    if game.stories:
        play_story(game)
    elif game.inbox:
        play_order(game)
    else:
        return False
    return True


def play_story(game):
    story = game.stories.pop(0)
    game.pass_time(1.5 * game.seconds["chat"])
    repair(game, WASH_AND_DENTS, may_skip=False)
    game.discover("story", story)
    finish_order(game, game.economy.story_cash(game.level) * game.level,
                 game.model["orders"]["story_exp"] * game.level_row.car_experience)


def play_order(game):
    orders, number = game.model["orders"], game.loop_orders
    once, repeated = orders["order"][:ORDERS_THAT_COME_ONCE], orders["order"][ORDERS_THAT_COME_ONCE:]
    chat = once[number] if number < len(once) else repeated[(number - len(once)) % len(repeated)]
    game.inbox -= 1
    game.loop_orders += 1
    game.discover("customer", chat)
    serve_order(game, chat)


def serve_order(game, chat):
    game.pass_time(game.seconds["chat"])
    popularity = game.level_row.order_experience
    if chat == TUNING:
        popularity += tune_for_customer(game)
    elif chat not in QUIZZES and not (chat in game.economy.repairs_by_video and skips_by_video(game)):
        repair(game, draw_repairs(game, chat), may_skip=False)
    finish_order(game, game.model["orders"]["loop"][chat] * game.level, popularity)


def draw_repairs(game, chat):
    repairs = game.economy.repairs_by_video.get(chat)
    if not repairs:
        return RUST
    lists = [game.economy.operations(name, game.economy.ladder[0]) for name in repairs.lists]
    return game.random.choice(lists) if lists else repairs.operations


def skips_by_video(game):
    return game.player.taps_videos and game.random.random() < game.player.skip_share


def tune_for_customer(game, parts=1):
    """Fits the cheap part that was wished for, and maybe others. Returns the popularity that they bring; a video doubles it."""
    game.pass_time(game.seconds["tuning"] + (parts - 1) * game.seconds["part"])
    game.add_cash(-parts * game.economy.cheapest_part, "orders")
    return parts * game.level_row.refit_experience * game.video_factor


def refresh_orders(game, parts_for_tuning=0):
    """One round of everyday orders, each fetched and answered for a free video: repairs are skipped, quizzes answered.
    All else is refused, and tuning too unless there are parts for it."""
    for chat in game.model["orders"]["order"][ORDERS_THAT_COME_ONCE:]:
        if chat in game.economy.repairs_by_video or chat in QUIZZES or (chat == TUNING and parts_for_tuning):
            extra = tune_for_customer(game, parts_for_tuning) if chat == TUNING else 0
            game.pass_time(game.seconds["chat"])
            finish_order(game, game.model["orders"]["loop"][chat] * game.level, game.level_row.order_experience + extra)
        else:
            game.pass_time(game.seconds["refusal"])


def finish_order(game, cash, popularity):
    game.add_cash(cash * game.video_factor, "orders")
    game.add_popularity(popularity)
    game.orders += 1
    game.daily["完成订单数量"] += 1


def race(game):
    """At most one in a quarter of an hour of play."""
    if not race_is_open(game) or game.played < game.next_race_at:
        return False
    game.next_race_at = game.played + 900
    game.pass_time(game.seconds["race"])
    game.discover("race", game.race + 1)
    if game.random.random() < chance_to_win(game, tune_for_race(game)):
        win_race(game)
    return True


def chance_to_win(game, tuning):
    """Of a car with this share of the best parts, as ./play --race-table finds it: they close half of the gap."""
    bare = between(game.model["race"]["chance"], game.race / (len(game.model["race"]["unlock"]) - 1))
    return bare + (1 - bare) / 2 * tuning


def win_race(game):
    races = game.model["race"]
    game.wins += 1
    game.race_wins += 1
    if game.race_wins == 1:
        game.add_cash(game.level_row.race_cash, "races")
        game.add_coins(races["gems"][game.race] if game.random.random() < 0.5 else 0, "races")
    if game.race_wins >= races["wins"][game.race]:
        if game.race < len(races["prizes"]):
            game.grant([races["prizes"][game.race]], "races")
            game.discover("race prize", races["prizes"][game.race])
        game.race, game.race_wins = game.race + 1, 0
        if game.race < len(races["class"]) and races["class"][game.race] != races["class"][game.race - 1]:
            game.race_parts.clear()                      # another car has to run


def take_free_cash(game):
    if game.player.taps_videos and game.free_cash_left and not game.affordable_cards():
        game.free_cash_left -= 1
        game.add_cash(game.level_row.free_cash, "free cash")
        game.pass_time(game.seconds["claim"])


def wait(game, end):
    """For a sale or a customer."""
    until = min(game.next_order_at, end, *(sale[1] for sale in game.sales.values() if sale))
    seconds = max(1, until - game.now)
    game.waits.append((game.played, seconds))
    game.pass_time(seconds)


def collect_showroom(game):
    incomes = sorted(car.model.king_income if car.star == KING_STAR else car.model.show_income
                     for car in game.garage if car.on_show or car.star == KING_STAR)
    game.add_cash(sum(incomes[-game.places[SHOW_PLACES]:]) * game.show_minutes * game.video_factor, "showroom")
    game.show_minutes = 0
    game.daily["放置收益领取次数"] += 1
