"""Tuning parts and the boxes that hold them."""
from economy import COINS, ENGINE, whole


def sheets(content):
    free, paid = content.model["boxes"]["free"], content.model["boxes"]["gem"]
    return {
        "改装配件配置": [part_row(content, part) for part in content.economy.parts],
        "配件包": [{"id": box["id"], "配件包花费类型": currency, "配件包花费": box.get("cost", 0), "奖励数量": box["count"]}
                for box, currency in ((free, "现金"), (paid, COINS))],
        "配件包道具组": [{"道具组id": box["id"], "配件类型": group, "权重": weight}
                   for box in (free, paid) for group, weight in box["draws"]],
    }


def engine_icon(part):
    return f"ico_Engine_{part.id}"


def part_row(content, part):
    paint_name, colour, *finish = content.part_looks["paints"].get(part.id, ["", ""])
    improves, points = content.model["parts"]["score"].get(str(part.group), ["", 0])
    return {"配件id": part.id, "配件组id": part.group, "拆解获得": part.melts_into, "配件分类": part.title,
            "配件星级": part.star, "排序": part.order, "配件类型": part.tab,
            "使用icon": engine_icon(part) if part.group == ENGINE else colour,
            "颜色名": paint_name, "是否磨砂": "是" if "matte" in finish else "",
            "配件货币类型": part.currency, "配件消耗数量": part.cost,
            **{title: whole(points * part.star) if title == improves else 0 for title in ("加速", "极速", "操控")},
            "声音": content.engine_sound(part)}
