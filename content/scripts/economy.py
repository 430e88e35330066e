"""The figures that follow from economy/model.toml. Sheets, checks and the simulation all take them from here."""
import math
import re
from dataclasses import dataclass
from functools import cache, cached_property
from typing import NamedTuple

from source import TooLarge, Unreadable, cells_in
from special_cars import VALUE_COLUMNS

CLASSES = ["D", "C", "B", "A", "A+", "S", "S+", "SS", "SS+", "SSS"]

# Words of the sheets
CASH, COINS = "钱", "金币"
FUEL, ELECTRIC, PEDALS = "燃油车", "新能源", "人力车"
SELL_PLACES, GARAGE_PLACES, SHOW_PLACES = "出售", "车库", "展厅"
LOOKS, PERFORMANCE = "外观件", "性能件"

# Groups of tuning parts
BONNET, WING, PAINT, DECAL, SUSPENSION, WHEEL, ENGINE, EXHAUST, BUMPER = 1, 2, 3, 4, 5, 6, 7, 9, 11
TOP_STAR = 12

FREE_CASH_A_DAY = 15       # gifts

# Numbers of the model that may be negative, and those that a zero would break. ":4" is the fourth column of a key's rows
BELOW_ZERO = re.compile(r"price\.bend:0|race\.extra_speed:\d+|dormant\.(wear:5|ranges\.性能指数波动:\d)")
NEVER_ZERO = ("price.first", "price.fixed", "value.sell_over_buy", "value.lv", "exp.first", "exp.last", "parts.first",
              "parts.growth", "parts.prices", "boxes.", "goals.", "achievements.", "race.wins", "race.place", "race.laps",
              "race.star_time", "race.car.", "levels.top_span", "shop.rows:4", "tasks.rows:2")
# Those that are levels of the player
LEVELS = re.compile(r"(slots\..+|activities\..+|goals\.level):1|race\.unlock:\d+")
# Those that may have a fraction. In any other place the game would read it as 0.
FRACTIONS = re.compile(r"""(price\.(first|slope|bend) | value\.(sell_over_buy|lv\d+|rush_bonus) | (exp|sale_minutes|time)\..+
    | showroom\.(car|king) | repair\.(labour|share\..+) | levels\.(reward|race_gold|discount_cash|shelf_parts|suspension|offline)
    | levels\.give_cash:2 | slots\..+:2 | barn\.steps:3 | parts\.(first|growth|dissolve|score\..+) | kings\..+:3
    | coin_cars\.(gold|exp) | orders\.story_(gold|exp) | shop\.rows:4 | race\.(chance|extra_speed|car\.(氮气|加速\(0-100\)s))
    | dormant\.(market_price|ranges\..+))(:\d+)?""", re.VERBOSE)
# The keys whose cells are ids. All other numbers stand without quotes.
IDS = re.compile(r"ladder\..+|kinds\..+|levels\.lists|parts\.stock_\w+|coin_cars\.cars")
LARGEST_NUMBER = 2 ** 31 - 1                # that the game reads
LARGEST_FACTOR = 10 ** 6                    # of those that may have a fraction: what follows from them is worked out
STEEPEST_LADDER = 12                        # the last car at e^12 times the price of the first
MOST_PARTS = 99                             # in a group: its stock parts have the ids from 101 on

# Repair operations
IGNITION = 120
ENGINE_BAY_OPERATIONS = {35, 38, 60, 80, 90, 100}


def whole(number):
    """Every amount that is worked out passes here. Read the key that could be at fault just before: the message names it."""
    if not number <= LARGEST_NUMBER:
        raise TooLarge(f"leads to {number:,.0f}, but the game reads numbers up to {LARGEST_NUMBER:,}")
    return round(number)


@cache
def nice(number, digits=2):
    """Rounds to so many leading digits, and to halves of the last one."""
    if number <= 0:
        return 0
    unit = 10 ** (math.floor(math.log10(number)) - digits + 1) / 2
    return whole(int(max(round(number / unit) * unit, 1)))


def between(ends, share):
    return ends[0] + (ends[1] - ends[0]) * share


@dataclass
class Car:
    id: str
    car_class: str
    kind: str
    chapter: int           # 0: no card on the market
    card: int              # place in the chapter, -1 without a card
    lock: str              # "", "video", "race" or "gem"
    lock_coins: int
    height: float          # on the ladder: 0 the first car, 1 the last
    market_price: int
    sell_price: int
    experience: int
    sale_minutes: int
    rush_bonus: int
    show_income: int       # cash a minute in the showroom
    king_income: int


@dataclass
class Level:
    number: int
    start: int             # popularity at which it begins
    span: int
    wreck_chance: int      # percent
    reward: int
    free_cash: int
    race_cash: int
    discount_cash: int
    suspension_price: int
    shelf_parts_cash: int  # the most that a customer pays for parts that have cost the player none
    offline_income: int    # cash a minute
    car_experience: int
    order_experience: int
    refit_experience: int
    discount_experience: int
    repair_lists: list


@dataclass
class Part:
    id: str
    group: int
    title: str
    tab: str
    star: int = 0
    order: int = 0
    currency: str = CASH
    cost: int = 0
    melts_into: int = 0    # coins

    @property
    def is_tuning_part(self):
        """To buy, win or wish for. One without a star only comes with a car, or stands for work on its suspension."""
        return self.star > 0


@dataclass
class King:
    key: str               # car and variant: 1001000_100
    way: str               # how it is won: blend, gem, level, login, race or event
    amount: int            # cars to blend, coins to pay, or the level or day that gives it
    price_share: float = 0
    class_before: str = ""
    kings_before: int = 0
    price: int = 0         # in cash

    @cached_property
    def car(self):
        return self.key.partition("_")[0]

    @property
    def variant(self):
        return self.key.partition("_")[2]


class Pack(NamedTuple):
    id: str
    kind: str
    paid_with: str
    price: float
    reward: str
    amount: int
    gift: int              # 0: none
    quota: str
    label: str = ""        # 折扣: percent off; 倍数: percent of value
    percent: int = 0

    @classmethod
    def read(cls, *cells):
        pack = cls(*cells)
        if any(isinstance(number, str) for number in (pack.price, pack.amount, pack.gift, pack.percent)):
            raise TypeError("words in place of a number")
        return pack


class Reward(NamedTuple):
    word: str = ""
    amount: int = 0
    thing: str = ""        # id of a car or a tuning part
    variant: str = ""      # of a king car

    @property
    def part(self):
        return self.thing if self.word == "配件" else ""

    @property
    def car(self):
        return "" if self.part else self.thing


class StoryCue(NamedTuple):
    cue: str               # see Arrival in orders.py
    of: str                # the level, car or chat that brings it
    chat: str
    level: int             # about when
    seconds: int


class Economy:
    def __init__(self, model, story_cues, repairs_by_video, payers_of_parts):
        self.model, self.story_cues = model, story_cues
        self.repairs_by_video = repairs_by_video     # chat -> its `repairs:`, which a video in the chat does at once
        self.payers_of_parts = payers_of_parts       # chats whose customer pays twice the price of new parts
        self._expect_usable_numbers()
        self.ladder = list(self._ladder_cars())
        self.cars = {car.id: car for car in [*self.ladder, *self._special_cars()]}
        self.levels = [self._level(number) for number in range(1, len(model["levels"]["start"]) + 1)]
        self.parts = [*self._listed_parts(), *self._factory_parts()]
        self.kings = {king.key: king for king in self._kings()}
        self.packs = [Pack.read(*row) for row in model["shop"]["rows"]]
        self.activities = {name: row for name, row in model["activities"].items() if name != "window"}
        self.cheapest_part = min(part.cost for part in self.parts if part.is_tuning_part and part.currency == CASH)
        self._cheapest = {car.car_class: car.market_price for car in reversed(self.ladder)}

    def level(self, number):
        return self.levels[number - 1]

    def level_price(self, number):
        """P: what the first open car of the level's chapter costs; above the last chapter, the dearest car."""
        open_cars = (car for car in self.ladder if car.chapter == number and not car.lock)
        return next(open_cars, self.ladder[-1]).market_price

    def tuning_pay(self, number):
        """What an everyday order to tune a car pays at that level."""
        return self.model["orders"]["loop"]["R_Modify_car"] * number

    def pay_for_free_parts(self, number):
        """What such a customer pays at most for parts that cost no cash: by videos, boxes and races come all but paints."""
        dearest = {part.group: part.cost for part in sorted(self.parts, key=lambda part: part.cost)
                   if part.currency == CASH and part.group != PAINT}
        return min(2 * sum(dearest.values()), self.level(number).shelf_parts_cash)

    def value_percent(self, star, column):
        """What a repaired car is worth, in percent of its sell price. The columns run from 1 to 15."""
        value = self.model["value"]
        low, high, share = ("lv1", "lv4", (column - 1) / 3) if column <= 4 else ("lv4", "lv15", (column - 4) / 11)
        return whole(100 / value["sell_over_buy"] * between([value[low][star - 1], value[high][star - 1]], share))

    def worth(self, car, star):
        return int(car.sell_price * self.value_percent(star, VALUE_COLUMNS.get(car.id, car.chapter)) / 100)

    def repair_price(self, operation, car_class):
        if operation == IGNITION:
            return 0
        repair = self.model["repair"]
        labour = between(repair["labour"], CLASSES.index(car_class) / (len(CLASSES) - 1))
        return nice(repair["share"][str(operation)] * self._cheapest[car_class] * labour)

    def operations(self, repair_list, car):
        groups = self.model["repair"]["groups"]
        return [operation for group in self.model["lists"][repair_list] for operation in groups[group]
                if car.kind != ELECTRIC or operation not in ENGINE_BAY_OPERATIONS]

    def reward(self, text, level=1):
        """Reads "word amount [id [king variant]]"; an amount like 0.4P is a share of the level's P."""
        word, amount, *things = text.split()
        number = nice(float(amount[:-1]) * self.level_price(level)) if amount.endswith("P") else whole(int(amount))
        return Reward(word, number, *things)

    def story_cash(self, number):
        """What a story of that level pays, for each level that the player has reached when it comes."""
        share = between(self.model["orders"]["story_gold"], (number - 1) / (len(self.levels) - 1))
        return nice(share * self.level_price(number) / number)

    def order_rewards(self):
        """Chat -> cash and popularity. Where the game takes an amount from the level's row, a 1 stands here."""
        orders = self.model["orders"]
        rewards = {chat: (cash, 1) for chat, cash in orders["loop"].items()} | {"R_Car_Discount": (1, 1)}
        rewards |= {chat: (orders["extra_gold"], 1) for chat in orders["extra"]}
        rewards |= {chat: (self.story_cash(1), experience) for chat, experience in orders["first_exp"]}
        return rewards | {story.chat: (self.story_cash(story.level), round(orders["story_exp"] * self.level(story.level).car_experience))
                          for story in self.story_cues}

    def achievements(self):
        """Id, group, step in the group, the word for what is counted, count, coins."""
        return [(group * 100 + step, group, step, word, count, coins)
                for group, (word, steps) in enumerate(self.model["achievements"].items(), 1)
                for step, (count, coins) in enumerate(steps, 1)]

    def _kings(self):
        for key, row in self.model["kings"].items():
            king = King(key, *row)
            if king.way == "blend" and king.car in self.cars:
                king.price = nice(king.price_share * self.cars[king.car].market_price)
            yield king

    def _expect_usable_numbers(self):
        top_level = len(self.model["levels"]["start"])
        for cell, column, (table, key, cells) in cells_in(self.model):
            name, flaw = f"{table}.{key}", ""
            numbered = f"{name}:{column}"
            may_be_split = FRACTIONS.fullmatch(numbered)
            if isinstance(cell, str):
                if re.fullmatch(r"-?\d+(\.\d+)?", cell) and not IDS.fullmatch(name):
                    flaw = f"needs a number without quotes, not '{cell}'"
            elif type(cell) not in (int, float) or not abs(cell) <= (LARGEST_FACTOR if may_be_split else LARGEST_NUMBER) \
                    or (cell < 0 and not BELOW_ZERO.fullmatch(numbered)) or (cell == 0 and numbered.startswith(NEVER_ZERO)):
                flaw = f"cannot be {str(cell).lower()}"
            elif LEVELS.fullmatch(numbered) and not 1 <= cell <= top_level:
                flaw = f"cannot be {cell}: the levels are 1 to {top_level}"
            elif isinstance(cell, float) and not may_be_split:
                flaw = f"needs a whole number, without a point, not {cell}"
            if flaw:
                raise Unreadable(self.model.place(table, key, cells), f"{name} {flaw}")

    def _expect_usable_chapters(self):
        for chapter, step in enumerate(self.model["ladder"], 1):
            if step["class"] not in CLASSES:
                raise Unreadable(self.model.place(step.name, "class"), f"the classes of cars are {', '.join(CLASSES)}")
            if all(":" in car for car in step["cars"].ids()):
                raise Unreadable(self.model.place(step.name, "cars"),
                                 f"chapter {chapter} needs a car without a lock: its price sets those of level {chapter}")

    def _ladder_cars(self):
        self._expect_usable_chapters()
        price = self.model["price"]
        cards = [(chapter, card, step["class"], text)
                 for chapter, step in enumerate(self.model["ladder"], 1) for card, text in enumerate(step["cars"].ids(), 1)]
        for rank, (chapter, card, car_class, text) in enumerate(cards):
            car, lock, coins = (text.split(":") + ["", ""])[:3]
            coins = int(coins) if coins.isdecimal() else 0
            yield self._car(car, price["fixed"].get(car) or self._price_on_curve(rank), rank / (len(cards) - 1), car_class=car_class,
                            chapter=chapter, card=card, lock=lock, lock_coins=coins if coins <= LARGEST_NUMBER else 0)

    def _price_on_curve(self, rank):
        price = self.model["price"]
        rise = {"slope": price["slope"] * rank, "bend": price["bend"] * rank ** 2}
        if sum(rise.values()) > STEEPEST_LADDER:
            steepest = max(rise, key=rise.get)
            raise Unreadable(self.model.place("price", steepest), f"price.{steepest} makes car {rank + 1} of the ladder far too dear")
        return nice(math.exp(sum(rise.values())) * price["first"])

    def _special_cars(self):
        for car, (car_class, price, chapter) in self.model["special"].items():
            heights = [other.height for other in self.ladder if other.car_class == car_class]
            if not heights:
                raise Unreadable(self.model.place("special", car), f"no car on the ladder has the class {car_class}")
            height = max(heights)
            yield self._car(car, price, height, car_class=car_class, chapter=chapter, card=1 if chapter else -1,
                            lock="gem" if chapter else "", lock_coins=0)

    def _car(self, car, price, height, **card):
        model = self.model
        experience, minutes = model["exp"], model["sale_minutes"]
        return Car(
            id=car, market_price=price, height=height, **card,
            kind=next((kind for kind, cars in model["kinds"].items() if car in cars.ids()), FUEL),
            sell_price=nice(price * model["value"]["sell_over_buy"], 3),
            experience=max(5, 5 * round(experience["first"] * (experience["last"] / experience["first"]) ** height / 5)),
            sale_minutes=round(between([minutes["first"], minutes["last"]], height ** minutes["bend"])),
            rush_bonus=nice(price * model["value"]["rush_bonus"]),
            show_income=max(model["showroom"]["least_car"], nice(price * model["showroom"]["car"])),
            king_income=max(model["showroom"]["least_king"], nice(price * model["showroom"]["king"])))

    def _level(self, number):
        levels, shares, price = self.model["levels"], self.model["exp"], self.level_price(number)
        starts = [*levels["start"], levels["start"][-1] + levels["top_span"]]
        experience = next((car.experience for car in self.ladder if car.chapter == number), shares["last"])
        height = min((number - 1) / len(self.model["ladder"]), 1)
        least_cash, cash_share = levels["give_cash"]
        free_cash = max(least_cash, nice(cash_share * price))
        return Level(
            number=number, start=starts[number - 1], span=starts[number] - starts[number - 1],
            wreck_chance=levels["broken"][number - 1], repair_lists=levels["lists"][number - 1].ids(),
            reward=nice(levels["reward"] * price),
            free_cash=free_cash,
            race_cash=nice(levels["race_gold"] * price),
            discount_cash=nice(levels["discount_cash"] * price),
            suspension_price=nice(self.tuning_pay(number) * levels["suspension"]),
            shelf_parts_cash=nice(levels["shelf_parts"] * price),
            offline_income=max(8, nice(between(levels["offline"], height) * price)),
            car_experience=experience,
            order_experience=whole(experience * shares["order"]),
            refit_experience=whole(experience * shares["refit"]),
            discount_experience=whole(experience * shares["discount"]))

    def _listed_parts(self):
        parts = self.model["parts"]
        for group, (title, tab, first_id, count, coins_every) in parts["groups"].items():
            if count > MOST_PARTS:
                raise Unreadable(self.model.place("parts.groups", group), f"group {group} has room for {MOST_PARTS} parts, not {count}")
            for number in range(1, count + 1):
                star = 1 + round((number - 1) * (TOP_STAR - 1) / max(count - 1, 1))
                part = Part(str(first_id + number), int(group), title, tab, star, order=number + 1)
                if coins_every and number % coins_every == 0:
                    part.currency, part.cost = COINS, whole(parts["gem_first"] + parts["gem_step"] * star)
                else:
                    part.cost = parts["prices"].get(part.id) or nice(parts["first"] * parts["growth"] ** (star - 1))
                if part.group not in (PAINT, DECAL):
                    part.melts_into = whole(int(parts["dissolve"][0] + parts["dissolve"][1] * star))
                yield part

    def _factory_parts(self):
        parts = self.model["parts"]
        # Among the performance parts, the suspension would be an empty group for the forced draw of the coin box.
        yield Part("50000", SUSPENSION, "悬挂", LOOKS)
        for group, ids in ((PAINT, ["30000"]), (EXHAUST, ["90000"]),
                           (WHEEL, parts["stock_wheels"].ids()), (ENGINE, parts["stock_engines"].ids())):
            title, tab = parts["groups"][str(group)][:2]
            yield from (Part(part, group, title, tab) for part in ids)
