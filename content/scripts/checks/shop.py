"""The packs of the shop."""
import re
from collections import Counter

from economy import CASH, COINS

MONEY, VIDEO = "USD", "广告"
CAR_PACK, KING_PACK = "车辆特惠包", "王牌车特惠包"
KINDS_WITH_GIFT = {CAR_PACK, KING_PACK, "改装件特惠包", "新手组合包", "免费礼包", "宝箱", "VIP权限"}
KINDS = KINDS_WITH_GIFT | {CASH, COINS, "免广告券", "永久免广告", "去广告包", "比赛畅享包"}
REWARDS = {CASH, COINS, "宝箱", "礼包", "免广告券", "永久免广告", "去广告", "VIP"}
PERCENT_OFF, PERCENT_OF_VALUE = "折扣", "倍数"
NO_QUOTA, RENEWED_QUOTAS = "不限购", ("本日限购", "每小时一次")
FREE_CASH_PACK = "giftpack_005"
OFFERED_PACKS = ("giftpack_002_01", "giftpack_002_02", "giftpack_003_01", "giftpack_003_02", "giftpack_003_03")
TOP_UP_MINUTES = 18                                   # of offline income, which a coin buys when cash is short


def gift_lines(content, pack):
    return content.model["shop"]["gifts"].get(str(pack.gift), [])


def packs(content):
    model, all_packs = content.model, content.economy.packs
    ids = Counter(pack.id for pack in all_packs)
    for pack in (FREE_CASH_PACK, *OFFERED_PACKS):
        if pack not in ids:
            yield model.fault("shop", "rows", f"the game names the pack {pack}, but it is missing")
    for pack in all_packs:
        flaws = {
            "is there twice": ids[pack.id] > 1,
            "has a word that the game does not know": pack.kind not in KINDS or pack.reward not in REWARDS
            or pack.paid_with not in (MONEY, COINS, VIDEO) or pack.quota not in (NO_QUOTA, "永久限购", *RENEWED_QUOTAS)
            or pack.label not in ("", PERCENT_OFF, PERCENT_OF_VALUE),
            "costs or holds nothing": pack.price <= 0 or pack.amount < 1,
            "can cost no part of a coin or video": pack.paid_with != MONEY and pack.price % 1 != 0,
            "must be less than 100 percent off": pack.label == PERCENT_OFF and pack.percent >= 100,
            "names a gift that does not exist": pack.kind in KINDS_WITH_GIFT and not gift_lines(content, pack),
            "is free and has no quota, so it prints money": pack.paid_with == VIDEO and pack.quota == NO_QUOTA,
            "must cost money: bought for coins, its offer never closes": pack.id in OFFERED_PACKS and pack.paid_with != MONEY,
            "needs two cars, else it counts as finished at once":
                pack.kind in (CAR_PACK, KING_PACK) and len(gift_lines(content, pack)) < 2,
            "needs a cash line and a quota that renews": pack.id == FREE_CASH_PACK and not (
                pack.quota in RENEWED_QUOTAS and any(CASH in line.split() for line in gift_lines(content, pack))),
        }
        yield from (model.fault("shop", pack.id, f"{pack.id} {flaw}") for flaw, found in flaws.items() if found)


def cash_packs(content):
    """Their amounts are minutes of offline income."""
    best_rate = TOP_UP_MINUTES
    for pack in (pack for pack in content.economy.packs if pack.kind == CASH):
        if pack.amount / pack.price <= best_rate:
            yield content.model.fault("shop", pack.id, f"{pack.id} must give more for a coin than the top-up and the smaller packs")
        if pack.amount % 60:
            yield content.model.fault("shop", pack.id, f"{pack.id} must give whole hours: its preview shows no minutes")
        best_rate = max(best_rate, pack.amount / pack.price)


def gifts(content):
    model = content.model
    for lines in model["shop"]["gifts"].values():
        for line in lines:
            if not re.match(r"[1-9]\d*\*? ", line):
                yield model.fault("shop.gifts", line, "a gift line begins with its weight, a whole number")
    coin_locked = {car.id: car.lock_coins for car in content.economy.ladder if car.lock == "gem"}
    for pack in (pack for pack in content.economy.packs if pack.kind == CAR_PACK):
        for line in gift_lines(content, pack):
            if not coin_locked.keys() & set(line.split()):
                yield model.fault("shop.gifts", line, "a car pack must open coin-locked cars, else it never counts as finished")
        coins = sum(coin_locked.get(word, 0) for line in gift_lines(content, pack) for word in line.split())
        bought = max((other.amount for other in content.economy.packs if other.kind == COINS and other.price <= pack.price), default=0)
        if coins <= bought:
            yield model.fault("shop", pack.id, f"{pack.id} opens cars for {coins} coins, but its price buys {bought} coins")


def worth_in_coins(economy, reward):
    """Of coins and blended king cars; all else counts as nothing. A blend's cars and fee are cash, which the best cash
    pack sells for coins at the level of the car."""
    king = economy.kings.get(f"{reward.car}_{reward.variant}")
    if not king or king.way != "blend":
        return reward.amount if reward.word == COINS else 0
    car = economy.cars[king.car]
    minutes_a_coin = max(pack.amount / pack.price for pack in economy.packs if pack.kind == CASH)
    return (king.amount + king.price_share) * car.market_price / (economy.level(car.chapter).offline_income * minutes_a_coin)


def value_labels(content):
    """A label must be true: by the price of a coin in the smallest pack of coins."""
    economy = content.economy
    coins_a_dollar = min(pack.amount / pack.price for pack in economy.packs if pack.kind == COINS)
    for pack in (pack for pack in economy.packs if pack.label == PERCENT_OF_VALUE):
        coins = sum(worth_in_coins(economy, economy.reward(line.split(maxsplit=1)[1])) for line in gift_lines(content, pack))
        percent = int(100 * coins / coins_a_dollar / pack.price)
        if pack.percent > percent:
            yield content.model.fault("shop", pack.id, f"{pack.id} claims {pack.percent}% value, but is worth {percent}%")


RULES = (packs, cash_packs, gifts, value_labels)
