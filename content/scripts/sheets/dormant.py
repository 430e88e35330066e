"""Sheets that only screens read which nothing opens. They must exist and hold usable rows."""
from chats import WALK_INS
from economy import CLASSES, nice

BUYERS = 12


def sheets(content):
    economy, dormant = content.economy, content.model["dormant"]
    return {
        "杂项配置表": [{"功能名称": name, "配置项1": least, "配置项2": most} for name, (least, most) in dormant["ranges"].items()],
        "性能损耗": [dict(zip(("性能损耗", "权重", "年限", "公里数", "成交率调整"), row, strict=True)) for row in dormant["wear"]],
        "知名度解锁车辆配置": list(unlock_rows(economy)),
        "车市解锁": [market_row(economy, number, car_class, dormant["market_price"]) for number, car_class in enumerate(CLASSES, 1)],
        "订单条件": [{"车辆维度": "普通维度", "维度类型": "颜色,性能损耗"}, {"车辆维度": "特殊维度", "维度类型": "评分,改装位"}],
        "订单星级配置表": [order_star_row(star, *row) for star, row in enumerate(dormant["orders"], 1)],
        "买车人物对话": [{"id": number, "立绘资源": person.id, "对话": content.texts.english(f"txt_des_CarDealer_{number}")}
                   for number, person in enumerate(content.story.pool(WALK_INS)[:BUYERS], 1)],
    }


def unlock_rows(economy):
    for level in economy.levels:
        if cars := [car.id for car in economy.ladder if car.chapter == level.number]:
            yield {"知名度": level.start, "车辆解锁内容": ",".join(cars)}


def market_row(economy, number, car_class, price_factor):
    """Its name is a key of the texts. The first market is open from the start."""
    first = min((car for car in economy.ladder if car.car_class == car_class), key=lambda car: car.market_price)
    return {"车市id": number, "车市名称": f"txt_market_name_{number}", "车辆级别": car_class, "解锁知名度": first.chapter,
            "消耗现金": nice(first.market_price * price_factor) if number > 1 else 0}


def order_star_row(star, main_share, normal, normal_share, special, special_share):
    return {"订单星级": star, "车辆类别": "等级" if star % 2 else "车型", "车辆类别比重": main_share, "知名度经验": 40 * star,
            "金币": star - 1, "车辆宝箱": 0, "零件宝箱": 0, "普通维度需求数量": normal, "普通维度比中": normal_share,
            "特殊维度需求数量": special, "特殊维度比重": special_share}
