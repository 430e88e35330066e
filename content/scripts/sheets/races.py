"""The race map and the rivals."""
from economy import CLASSES, Reward, between


def sheets(content):
    race = content.model["race"]
    return {
        "比赛关卡表": list(map_rows(content.economy, race)),
        "AI车辆表": [rival_row(race["car"], rank) | rival_looks(race["rivals"][rank]) for rank in range(len(CLASSES))],
    }


def map_rows(economy, race):
    """Even ids are races, the odd ids between them prizes."""
    last = len(race["unlock"]) - 1
    for index in range(last + 1):
        car_class = race["class"][index]
        row = {"关卡ID": 2 * index, "下一关卡ID": 2 * min(index + 1, last), "关卡显示ID": index + 1,
               "解锁等级": race["unlock"][index], "三星时间": race["star_time"][index], "三星金币奖励数量": race["gems"][index],
               "比赛圈数": race["laps"], "关卡类型": "限制关卡" if car_class else "无限制关卡", "关卡限制等级": car_class,
               "完成关卡圈数": race["wins"][index], "比赛胜利条件()": race["place"][index],
               "关卡难度(额外速度)": race["extra_speed"][index], **prize_cells(Reward())}
        yield row
        if index < last:
            # The game rates every race outside the map by the time and coins of row 1, although that is a prize.
            yield row | {"关卡ID": 2 * index + 1, "三星时间": 120, "三星金币奖励数量": 3, "关卡类型": "奖励关卡",
                         "关卡限制等级": "", "完成关卡圈数": 1, "比赛胜利条件()": 1, "关卡难度(额外速度)": 0,
                         **prize_cells(economy.reward(race["prizes"][index]))}


def prize_cells(prize):
    return {"奖励类型_1": prize.word, "车辆id_1": prize.thing, "奖励数值_1": prize.amount or "", "王牌id_1": prize.variant}


def rival_id(rank):
    return f"AI_car_{rank + 1:03}"


def rival_looks(rival):
    return dict(zip(("车型", "车漆"), rival.split()))


def rival_row(figures, rank):
    """About as strong as the cars of its class; it also races in the two classes beside it."""
    usual = {title: between(ends, rank / (len(CLASSES) - 1)) for title, ends in figures.items()}
    nitro, boost, speed, sprint = usual["氮气"], usual["加速"], usual["游戏极速"], usual["加速(0-100)s"]
    return {"AI车辆ID": rival_id(rank), "比赛等级": ",".join(CLASSES[max(0, rank - 1):rank + 2]),
            "氮气最小值": round(nitro * 0.8, 2), "氮气最大值": round(nitro, 2),
            "加速最小值": round(boost * 0.9), "加速最大值": round(boost * 1.1),
            "极速最小值": round(speed * 0.96), "极速最大值": round(speed * 1.03),
            "零百加速最小值": round(sprint * 0.95, 2), "零百加速最大值": round(sprint * 1.06, 2),
            "挡位数量": round(usual["挡位数量"]), "最大引擎扭矩": round(usual["最大引擎扭矩"])}
