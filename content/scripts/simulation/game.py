"""One simulated save: what the player has, and a diary of what happened."""
import random
from collections import ChainMap, defaultdict
from dataclasses import dataclass
from enum import IntEnum
from typing import NamedTuple

from economy import CASH, COINS, FREE_CASH_A_DAY, GARAGE_PLACES, SELL_PLACES, SHOW_PLACES, Car

HOUR, DAY = 3600, 86400
KING_STAR = 6


@dataclass
class Player:
    name: str
    visits: tuple          # minutes played at 8, 13 and 20 o'clock
    taps_videos: bool
    spends_coins: bool
    skip_share: float      # of the repairs, from level 3 on
    skill: float = 0.5     # 0 takes the measured times of the clumsy player, 1 those of the quick one

    @property
    def rushes(self):
        return self.skip_share == 1


PLAYERS = {player.name: player for player in (
    Player("ten", (10,), True, True, 0.4),
    Player("hour", (20, 20, 20), True, True, 0.3),
    Player("novideo", (20, 20, 20), False, True, 0),
    Player("saver", (20, 20, 20), True, False, 0),
    Player("rusher", (20, 20, 20), True, True, 1))}      # the fastest way, a probe for exploits


class Lesson(IntEnum):
    FIRST_CAR = 0
    FIVE_STARS = 1
    DONE = 2


@dataclass
class OwnedCar:
    model: Car
    star: int
    on_show: bool = False


class News(NamedTuple):
    day: int
    played: float
    kind: str
    what: str


class LevelReached(NamedTuple):
    day: int
    played: float
    purse: float           # cash in P of that level


def blend(first, second, share):
    """Of two numbers, or of two tables of them."""
    if isinstance(first, dict):
        return {key: blend(value, second[key], share) for key, value in first.items()}
    return first + (second - first) * share


class Game:
    def __init__(self, economy, player, seed=1):
        self.economy, self.model, self.player, self.random = economy, economy.model, player, random.Random(seed)
        time = self.model["time"]
        self.seconds = ChainMap(blend(time["clumsy"], time["quick"], player.skill), time)
        self.now, self.played = 8 * HOUR, 0               # seconds since midnight of day 1; seconds of play
        self.cash = self.coins = self.popularity = 0.0
        self.level, self.lesson = 1, Lesson.FIRST_CAR

        self.garage = []
        self.places = {SELL_PLACES: 1, GARAGE_PLACES: 3, SHOW_PLACES: 1}
        self.sales = {0: None}                            # sell place -> None, or the car and when it is sold
        self.open_cars = {car.id for car in economy.ladder if not car.lock}
        self.bought, self.repaired, self.kings = defaultdict(int), set(), set()
        self.cards, self.star_cards, self.early_cards = defaultdict(int), defaultdict(int), []
        self.show_minutes = 0.0

        self.sold = self.orders = self.boxes = self.wins = self.logins = self.login_rewards = 0
        self.today = self.login_reward_day = 0
        self.daily, self.free_cash_left = defaultdict(int), FREE_CASH_A_DAY
        self.stories, self.inbox, self.next_order_at, self.loop_orders, self.cars_turn = [], 0, 0, 0, False
        self.pack_returns_at = defaultdict(int)
        self.race = self.race_wins = self.next_race_at = 0
        self.race_parts = defaultdict(int)                # stars of the car that runs, by group
        self.wanted_cars_bought = self.next_wanted_at = 0
        self.bargain, self.bargain_ends, self.bargains_bought, self.next_bargain_at = None, 0, 0, 0

        self.cash_flow = defaultdict(float)               # (level, source) -> cash
        self.coin_flow = defaultdict(float)               # source -> coins
        self.news, self.seen, self.diary, self.waits, self.choice_counts = [], set(), [], [], []
        self.levels_reached = {}

    @property
    def day(self):
        return int(self.now // DAY) + 1

    @property
    def level_row(self):
        return self.economy.level(self.level)

    @property
    def level_price(self):
        return self.economy.level_price(self.level)

    @property
    def video_factor(self):
        return 2 if self.player.taps_videos else 1

    def cards_on_market(self):
        return [car for car in self.economy.ladder if car.chapter <= self.level and car.id in self.open_cars]

    def affordable_cards(self):
        return [car for car in self.cards_on_market() if car.market_price <= self.cash]

    def free_garage_places(self):
        return self.places[GARAGE_PLACES] - sum(car.star < KING_STAR for car in self.garage)

    def pass_time(self, seconds):
        self.now += seconds
        self.played += seconds
        self.show_minutes = min(60, self.show_minutes + seconds / 60)

    def note(self, text):
        self.diary.append((self.played, self.level, self.cash, self.coins, text))

    def discover(self, kind, what):
        """True the first time."""
        if (kind, what) in self.seen:
            return False
        self.seen.add((kind, what))
        self.news.append(News(self.day, self.played, kind, str(what)))
        self.note(f"NEW {kind} {what}")
        return True

    def add_cash(self, amount, source):
        amount = max(amount, -self.cash)
        self.cash += amount
        self.cash_flow[self.level, source] += amount

    def add_coins(self, amount, source):
        self.coins += amount
        self.coin_flow[source] += amount

    def add_popularity(self, amount):
        self.popularity += amount
        while self.level < len(self.economy.levels) and self.popularity >= self.economy.level(self.level + 1).start:
            self._level_up()

    def add_king(self, key):
        self.kings.add(key)
        self.discover("king car", key)
        self.garage.append(OwnedCar(self.economy.cars[self.economy.kings[key].car], KING_STAR))

    def unlock(self, car):
        self.open_cars.add(car)
        self.discover("car unlocked", car)

    def grant(self, texts, source, level=1):
        for reward in (self.economy.reward(text, level) for text in texts):
            if reward.word == CASH:
                self.add_cash(reward.amount, source)
            elif reward.word == COINS:
                self.add_coins(reward.amount, source)
            elif reward.word == "五星保底卡":
                self.star_cards[reward.car] += reward.amount
                if self.economy.cars[reward.car].chapter > self.level:
                    self.early_cards.append(f"{reward.car} at level {self.level}")
            elif reward.word == "车辆" and reward.variant:
                self.add_king(f"{reward.car}_{reward.variant}")
            elif reward.word == "车辆":
                self.garage.append(OwnedCar(self.economy.cars[reward.car], 5))
            elif reward.word == "解锁车辆":
                self.unlock(reward.car)
            else:
                self.cards[reward.word] += reward.amount

    def brings_story(self, cue, of):
        return any((story.cue, story.of) == (cue, of) for story in self.economy.story_cues)

    def _level_up(self):
        self.level += 1
        self.levels_reached[self.level] = LevelReached(self.day, self.played, self.cash / self.level_price)
        self.discover("level", self.level)
        self.add_cash(self.level_row.reward * self.video_factor, "level")
        self.pass_time(8)
        for car in self.economy.ladder:
            if car.chapter == self.level:
                self.discover("car on offer", car.id)
        if self.brings_story("level", str(self.level)):
            self.stories.append(f"level {self.level}")
        for name, (level, *_) in self.economy.activities.items():
            if level == self.level:
                self.discover("event", name)
