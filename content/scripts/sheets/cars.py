"""Cars: figures, market cards, stars, colours, repairs and king cars."""
from economy import BONNET, BUMPER, CLASSES, FUEL, PEDALS, WHEEL, WING, between

LOCK_WORDS = {"": "", "video": "RV解锁", "race": "挑战解锁", "gem": "金币解锁"}
KING_WORDS = {"blend": "获得前一级王牌车", "gem": "金币购买", "level": "升级奖励", "login": "累计登录奖励",
              "race": "挑战奖励", "event": "活动奖励"}
FIXED_PART_TITLES = {WING: "尾翼ID", BUMPER: "前唇ID", BONNET: "进风口ID", WHEEL: "车轮ID"}
DRIVING_SECONDS = ("氮气", "加速(0-100)s")             # the other driving figures are whole numbers
VALUE_COLUMNS = range(1, 16)
OPERATION_GROUPS = range(12)


def sheets(content):
    economy, model = content.economy, content.model
    cars = economy.cars.values()
    return {
        "车辆基础配置": [car_row(content, car) for car in cars],
        "关卡配置表": [card_row(content, car, number) for number, car in enumerate(cars, 1)],
        "车况星级": [star_row(economy, star) for star in range(6)],
        "车辆颜色配置表": [{"车类型id": car.id, "颜色值": colour, "颜色名": name}
                    for car in cars for name, colour in content.roster[car.id]["colours"].items()],
        "整备内容配置表": [repair_row(economy, int(operation), name) for operation, name in model["repair"]["names"].items()],
        # The game skips the first row below the titles.
        "整备项搭配": [repair_list_row(name, groups) for name, groups in {"": [], **model["lists"]}.items()],
        "王牌车配置表": [king_row(content, king) for king in economy.kings.values()],
    }


def car_name(content, car):
    return content.texts.english(f"txt_name_CarConfiguration_id_{car.id}")


def car_row(content, car):
    parts = content.model["parts"]
    band = min(3, CLASSES.index(car.car_class) // 2)       # two classes share their factory wheels and engine
    driving = {title: round(between(ends, car.height), 1 if title in DRIVING_SECONDS else None)
               for title, ends in content.model["race"]["car"].items()}
    return {"车辆基础id": car.id, "车名": car_name(content, car), "车辆级别": car.car_class,
            "基础卖出价格": car.sell_price, "单车经验": car.experience,
            "基础扳手获得": content.model["dormant"]["coins"] + CLASSES.index(car.car_class),
            "放置收益": car.show_income, "王牌车放置收益": car.king_income, "等待时间": car.sale_minutes,
            "卖车RV额外奖励": car.rush_bonus, "磨砂贴图名": "Car_Metal", "车辆类型": car.kind, **driving,
            "轮胎编号": "" if car.kind == PEDALS else parts["stock_wheels"][band],
            "发动机": parts["stock_engines"][band] if car.kind == FUEL else ""}


def card_row(content, car, number):
    return {"小关卡": car.card, "大关卡": car.chapter, "关卡价格": car.market_price, "解锁排序": number,
            "大关名称": content.texts.english(f"txt_name_curgroup_id_{car.id}"), "小关名称": car_name(content, car),
            "车型id": car.id, "解锁方式": LOCK_WORDS[car.lock], "解锁消耗": car.lock_coins}


def star_row(economy, star):
    """Star 0 is a safety net that no draw reaches; it has the figures of star 1."""
    value, like = economy.model["value"], max(star, 1)
    weight = value["star_weight"][star - 1] if star else 0
    return {"车况星级": star, "利润浮动值": f"{economy.value_percent(star, 1) if star else 0}%", "概率权重": weight,
            **{car: weight for car in economy.cars},
            **{f"Lv{column}": f"{economy.value_percent(like, column)}%" for column in VALUE_COLUMNS},
            "年限": "[{},{}]".format(*value["years"][like - 1]), "公里数": "[{},{}]".format(*value["km"][like - 1])}


def repair_row(economy, operation, name):
    return {"ID": operation, "整备内容": name,
            **{f"{car_class}级车整备价格": economy.repair_price(operation, car_class) for car_class in CLASSES}}


def repair_list_row(name, groups):
    return {"Type": name, **{f"G{group}": 1 if group in groups else "" for group in OPERATION_GROUPS}}


def fixed_parts(content, king):
    own = content.part_looks["kings"].get(king.key, [])
    by_group = {part.group: part.id for part in content.economy.parts if part.id in own}
    return {title: by_group.get(group, "") for group, title in FIXED_PART_TITLES.items()}


def king_row(content, king):
    texts = content.texts
    return {"车辆id": king.car, "王牌车id": king.variant,
            "王牌车名": texts.english(f"txt_name_Plomek_id_{king.key}"),
            "车辆说明": texts.english(f"txt_des_Plomek_id_{king.key}"),
            "美术文件名": "Royal", "图标id": king.key, **fixed_parts(content, king),
            "环境球": "Stage", "材质球": king.key,
            "解锁条件": KING_WORDS[king.way], "解锁条件的所需的等级": king.class_before, "解锁需要数量": king.kings_before,
            "王牌得分": 0, "兑换价格": king.amount if king.way == "gem" else king.price,
            "合成条件(车型数量)": king.amount if king.way == "blend" else 1}
