"""Popularity levels and the parking places that they open."""
from economy import CASH, COINS, GARAGE_PLACES, SELL_PLACES, SHOW_PLACES, TOP_STAR, nice


def sheets(content):
    economy, model = content.economy, content.model
    return {
        "知名度等级": [level_row(economy, level) for level in economy.levels],
        "离线收益": [{"等级": level.number, "离线分钟收益": level.offline_income} for level in economy.levels],
        "车位配置表": [place_row(economy, kind, number, *place)
                  for kind, places in model["slots"].items() for number, place in enumerate(places, 1)],
        "车库升级": [garage_row(economy, *step) for step in model["barn"]["steps"]],
    }


def gift_part(level):
    """An engine and a wheel take turns; the gift has the star of the level."""
    if level.number == 1:
        return ""
    return (70000 if level.number % 2 else 60000) + min(level.number, TOP_STAR)


def level_row(economy, level):
    def new_places(kind):
        return sum(opens_at == level.number > 1 for opens_at, *_ in economy.model["slots"][kind])

    width = max(len(other.repair_lists) for other in economy.levels)
    repair_lists = level.repair_lists + [""] * (width - len(level.repair_lists))
    return {"展示等级文字": level.number, "知名度数": level.start, "升级所需经验": level.span,
            "升级现金奖励": level.reward, "门票均价": 0, "解锁车库车位个数": new_places(GARAGE_PLACES),
            "解锁卖车车位个数": new_places(SELL_PLACES), "解锁展出车位": new_places(SHOW_PLACES),
            "报废率": level.wreck_chance, "单改装件经验": level.refit_experience, "悬挂调整价格": level.suspension_price,
            "循环订单经验": level.order_experience, "大佬送钱": level.free_cash, "行情奖钱": level.discount_cash,
            "行情经验": level.discount_experience, "库存配件报酬上限": level.shelf_parts_cash,
            "解锁改装件": gift_part(level), "R1": 0, "R2": 0, "R3": level.race_cash,
            **{f"整备项组合{number}": name for number, name in enumerate(repair_lists, 1)}}


def place_row(economy, kind, number, level, price_share, coins):
    return {"车库车位": number, "是否解锁": "" if coins else "是", "解锁等级": level,
            "解锁货币": CASH, "货币条件": nice(price_share * economy.level_price(level)),
            "解锁货币2": COINS, "货币条件2": coins, "车位类型": kind}


def garage_row(economy, seats, popularity, price_share):
    level = max(level.number for level in economy.levels if level.start <= popularity)
    return {"车库容量": seats, "知名度要求": popularity, "现金要求": nice(price_share * economy.level_price(level))}
