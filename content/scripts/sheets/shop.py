"""The packs of the shop and what is in them."""
from economy import whole


def sheets(content):
    economy = content.economy
    return {
        "StoreGLD": [pack_row(pack) for pack in economy.packs],
        "礼包表": [gift_row(economy, gift, line) for gift, lines in content.model["shop"]["gifts"].items() for line in lines],
    }


def pack_row(pack):
    return {"商品id": pack.id, "商品名": pack.id, "商品类型": pack.kind, "消费类型": pack.paid_with, "消费数值": pack.price,
            "折扣类型": pack.label, "折扣数值(百分比)": pack.percent, "奖励类型": pack.reward, "奖励数值": pack.amount, "礼包id": pack.gift,
            "限购类型": pack.quota}


def gift_row(economy, gift, line):
    weight, text = line.split(maxsplit=1)
    reward = economy.reward(text)
    return {"礼包id": gift, "奖励类型": reward.word, "奖励数值": reward.amount, "多随一": "是" if weight.endswith("*") else "",
            "随机权重": whole(int(weight.rstrip("*"))), "配件id": reward.part, "车辆id": reward.car, "王牌id": reward.variant}
