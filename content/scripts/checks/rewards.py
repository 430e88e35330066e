"""Everything that gives something: logins, goals, prizes, tasks and events."""
from collections import Counter
from datetime import datetime
from itertools import pairwise

from economy import CASH, COINS
from source import TooLarge
from special_cars import KING_ONLY_CARS

CAR, PART, STAR_CARD, FUEL, TICKET = "车辆", "配件", "五星保底卡", "体力值", "免广告券"
RACE_UNLOCK, PACK_UNLOCK = "解锁车辆", "车辆解锁"           # the same, under the name that each place knows
CARDS = "快速维修卡", "报废保险卡", STAR_CARD
# Table of the model -> the rewards that the game can give there: it would show any other, and the player got nothing.
# economy/README.md translates the words.
GIVEN = {"login": (CASH, COINS, FUEL, *CARDS, PART, CAR),
         "goals": (CASH, COINS, FUEL, *CARDS, PART, CAR),
         "daily": (CASH, COINS, PART, CAR),
         "tasks": (CASH, COINS),
         "race": (*CARDS, CAR, RACE_UNLOCK),
         "shop.gifts": (CASH, COINS, *CARDS, TICKET, PART, CAR, PACK_UNLOCK)}
# The game knows more words, but nothing counts races entered, rent events or watched videos.
TASK_WORDS = {"收车数量", "卖车数量", "整备车辆数量", "开箱次数", "改车数量", "完成订单数量", "放置收益领取次数"}
ACHIEVEMENT_WORDS = {"领取签到奖励次数", "累积获得现金", "累积获得高级货币", "累积收车数量", "累积抽配件宝箱数量",
                     "赢得比赛次数", "累积处理订单消息数量", "获得王牌车数量"}
# Events that the code names -> the cash that it pays in them (fireworks: in an hour)
EVENT_CASH = {"2022赛车测试": 0, "加油站活动": 0, "20220501车神劳模": 0, "2022烟花路虎": 98640, "20220501为打工人打call": 561000,
              "20220222主题活动": 44444}


def reward_rows(model):
    """Table of the model and the rewards of each of its rows, as written."""
    rows = [("login", row) for week in model["login"].values() for row in week]
    rows += [("goals", row) for goals in model["goals"].values() for _, *row in goals]
    rows += [("daily", row) for row in model["daily"]["days"]]
    rows += [("tasks", [reward]) for *_, reward in model["tasks"]["rows"]]
    rows += [("race", [prize]) for prize in model["race"]["prizes"]]
    rows += [("shop.gifts", [line.partition(" ")[2]]) for lines in model["shop"]["gifts"].values() for line in lines]
    return rows


def flaw_of_reward(economy, table, text):
    try:
        reward = economy.reward(text)
    except (TypeError, ValueError, AttributeError):
        return "is not 'word amount [id [king variant]]'"
    except TooLarge as flaw:
        return str(flaw)
    if reward.word not in GIVEN[table]:
        return f"cannot be given here, only {' '.join(GIVEN[table])}; economy/README.md translates them"
    if reward.amount < 1:
        return "gives nothing"
    if reward.word not in (CAR, PART, STAR_CARD, RACE_UNLOCK, PACK_UNLOCK) or table == "daily":     # the game draws its things
        return ""
    if reward.word == PART:
        return "" if any(part.id == reward.thing and part.is_tuning_part for part in economy.parts) else "names no part that can be fitted"
    if reward.word == STAR_CARD and table == "shop.gifts" and not reward.thing:
        return ""
    car = economy.cars.get(reward.thing)
    if not car:
        return "names no car"
    if (reward.word == STAR_CARD and not car.chapter) or (reward.word in (RACE_UNLOCK, PACK_UNLOCK) and not car.lock):
        return "is of no use: the market never offers that car, or never locks it"
    if reward.word == STAR_CARD and car.lock:
        return "is of no use to players who haven't unlocked that car"
    if (reward.variant or reward.thing in KING_ONLY_CARS) and f"{reward.thing}_{reward.variant}" not in economy.kings:
        return "names no king car"
    return ""


def rewards(content):
    model = content.model
    for table, row in reward_rows(model):
        for text in row:
            if flaw := flaw_of_reward(content.economy, table, text):
                yield model.fault(table, text, f"the reward '{text}' {flaw}")
        if not 1 <= len(row) <= 3:
            yield model.fault(table, row[0] if row else None, "a row holds one to three rewards")
        for text in row[:-1]:
            if text.startswith(f"{CAR} "):
                yield model.fault(table, text, "a car comes last in its row: it takes frames, and a kill would lose the rest")
    for week, days in model["login"].items():
        if len(days) != 7:
            yield model.fault("login", week, "a week has seven days")


def promises(content):
    """What a list shows as a reward must be given by some row."""
    model = content.model
    given = {(table, text) for table, row in reward_rows(model) for text in row}
    level_of_goal = {text: level for level, *row in model["goals"]["level"] for text in row}
    for king in content.economy.kings.values():
        table = {"level": "goals", "login": "login", "race": "race"}.get(king.way)
        if table and (table, f"{CAR} 1 {king.car} {king.variant}") not in given:
            yield model.fault("kings", king.key, f"{king.key} is promised as a {king.way} reward, but no row gives it")
        elif king.way == "level" and level_of_goal[f"{CAR} 1 {king.car} {king.variant}"] != king.amount:
            yield model.fault("kings", king.key, f"{king.key} is promised at level {king.amount}, but [goals] gives it at another")
    for car in content.economy.ladder:
        if car.lock == "race" and ("race", f"{RACE_UNLOCK} 1 {car.id}") not in given:
            yield model.fault("ladder", car.id, f"{car.id} waits for a race prize that does not exist")


def tasks(content):
    model = content.model
    words = [word for word, *_ in model["tasks"]["rows"]]
    if words[1:2] != ["卖车数量"]:
        yield model.fault("tasks", "rows", "the task lesson needs 卖车数量 as the second task")
    for table, used, counted in (("tasks", words, TASK_WORDS), ("achievements", model["achievements"], ACHIEVEMENT_WORDS)):
        for word in used:
            if word not in counted:
                yield model.fault(table, word, f"nothing counts {word}")


def wanted_cars(content):
    model, cars = content.model, content.economy.cars
    wanted = model["coin_cars"]["cars"].ids()
    for car, count in Counter(wanted).items():
        if car not in cars or cars[car].lock or not cars[car].chapter or count > 1:
            yield model.fault("coin_cars", car, f"{car} must have an open card on the market and stand here once")
    if not wanted or (wanted[0] in cars and cars[wanted[0]].chapter > 2):
        yield model.fault("coin_cars", "cars", "the first wanted car must be on sale at level 2")
    for before, car in pairwise(car for car in wanted if car in cars and cars[car].chapter > 1):
        if cars[car].chapter < cars[before].chapter:
            yield model.fault("coin_cars", car, f"{car} is on sale before {before}, but would have to wait for it")


def events(content):
    model, economy = content.model, content.economy
    try:
        start, end = (datetime.strptime(text, "%Y/%m/%d %H:%M:%S") for text in model["activities"]["window"])
        if not start < datetime.now() < end:
            yield model.fault("activities", "window", "the window must hold today, else the races have no button")
    except ValueError:
        yield model.fault("activities", "window", "expected two dates like 2022/05/01 00:00:00")
    for name, cash in EVENT_CASH.items():
        if name not in economy.activities:
            yield model.fault("activities", None, f"the game names the event {name}, but it is missing")
        elif cash > 1.5 * economy.level_price(economy.activities[name][0]):
            yield model.fault("activities", name, f"{name} pays {cash} cash, too much for the level that opens it")


def tutorial_steps(content):
    file = content.tutorial_steps
    for key, count in Counter(key for keys in file.values() for key in keys).items():
        if count > 1:
            yield file.fault("", key, f"{key} is there twice")


RULES = (rewards, promises, tasks, wanted_cars, events, tutorial_steps)
