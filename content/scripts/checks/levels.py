"""Popularity levels, repair lists and parking places."""
from itertools import pairwise

from economy import FREE_CASH_A_DAY, GARAGE_PLACES, IGNITION, SELL_PLACES, SHOW_PLACES
from source import Fault

RANGES_READ_DIRECTLY = ("泡沫卖价扣除 冲洗卖价扣除 除锈卖价扣除 补漆卖价扣除 机油卖价扣除 钣金卖价扣除 电瓶卖价扣除 "
                        "车辆卖车价格系数 刷新出现精品车的次数").split()
OTHER_RANGES = ("收车价格波动范围 卖车价格波动范围 卖车扳手波动范围 卖车知名度波动范围 车辆收车价格系数 性能指数波动 "
                "改装车卖车价格系数 未整备卖车价格系数 整备系数波动 顾客出价系数").split()

# Key in [levels] -> what a level pays by it
PAID_BY_LEVEL = {"reward": "reward", "give_cash": "free_cash", "race_gold": "race_cash", "discount_cash": "discount_cash",
                 "offline": "offline_income"}


def levels(content):
    economy, fault = content.economy, content.model.fault
    first_car = economy.ladder[0]
    if not 14 <= len(economy.levels) <= 15:
        yield fault("levels", "start", "the chapters need 14 levels, and the game knows 15 at most")
    if economy.level(1).start != 0 or any(level.span <= 0 for level in economy.levels):
        yield fault("levels", "start", "the thresholds must begin at 0 and rise")
    for key in ("broken", "lists"):
        if len(content.model["levels"][key]) != len(economy.levels):
            yield fault("levels", key, f"{key} needs one entry for each level")
    if not all(0 <= level.wreck_chance <= 100 for level in economy.levels):
        yield fault("levels", "broken", "a chance lies between 0 and 100")
    if first_car.experience >= economy.level(2).start:
        yield fault("exp", "first", "the first sale would raise the level inside the lesson")
    if FREE_CASH_A_DAY * economy.level(1).free_cash < first_car.market_price:
        yield fault("levels", "give_cash", "the free cash of a day must reach the cheapest car, else a player without money is stuck")


def pay_by_level(content):
    """Players are told that it grows with their level."""
    for key, name in PAID_BY_LEVEL.items():
        for before, level in pairwise(content.economy.levels):
            paid, least = getattr(level, name), getattr(before, name)
            if paid < least:
                yield content.model.fault("levels", key, f"level {level.number} pays {paid}, less than level {before.number}: {least}")


def repair_lists(content):
    model, fault = content.model, content.model.fault
    for level in content.economy.levels:
        if not level.repair_lists:
            yield fault("levels", "lists", f"level {level.number} needs a repair list")
        for name in level.repair_lists:
            if name not in model["lists"]:
                yield Fault(level.repair_lists.place(), f"there is no repair list {name}")
    for name, groups in model["lists"].items():
        if not groups or groups != sorted(set(groups) & set(range(len(model["repair"]["groups"])))):
            yield fault("lists", name, "a repair list holds ascending group numbers, at least one")
    for operations in model["repair"]["groups"]:
        for operation in operations:
            if operation != IGNITION and str(operation) not in model["repair"]["names"]:
                yield fault("repair", "names", f"the operation {operation} needs a name, else it gets no price")


def places(content):
    slots, fault = content.model["slots"], content.model.fault
    if set(slots) != {SELL_PLACES, GARAGE_PLACES, SHOW_PLACES}:
        yield fault("slots", None, f"the kinds of places are {SELL_PLACES}, {GARAGE_PLACES} and {SHOW_PLACES}")
        return
    if len(slots[SELL_PLACES]) != 6:
        yield fault("slots", SELL_PLACES, "the yard has exactly six sell places")
    if len(slots[SHOW_PLACES]) < 2:
        yield fault("slots", SHOW_PLACES, "the showroom needs at least two places")
    for kind, rows in slots.items():
        if not rows or rows[0] != [1, 0, 0]:
            yield fault("slots", kind, "the first place must be open from the start: [1, 0, 0]")
        for row in rows:
            if row != [1, 0, 0] and 0 in row:
                yield Fault(row.place(), f"{row}: a place costs cash and coins, or is open from the start: [1, 0, 0]")


def dormant_ranges(content):
    ranges, fault = content.model["dormant"]["ranges"], content.model.fault
    for main_share, normal, normal_share, special, special_share in content.model["dormant"]["orders"]:
        if main_share + normal * normal_share + special * special_share != 100:
            yield fault("dormant", "orders", "the shares of a buyer's terms must make 100 together")
    for name in ranges:
        if name not in (*RANGES_READ_DIRECTLY, *OTHER_RANGES):
            yield fault("dormant.ranges", name, f"the game knows no range {name} and would take it for {OTHER_RANGES[0]}")
    for name in RANGES_READ_DIRECTLY:
        if name not in ranges:
            yield fault("dormant.ranges", None, f"the range {name} is missing")


RULES = (levels, pay_by_level, repair_lists, places, dormant_ranges)
