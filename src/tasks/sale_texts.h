#pragma once
#include "core/tasks/car_sale.h"
#include "engine/data/clock_text.h"
#include <algorithm>

// What the key and the popup of a discount both say.

inline std::string countText(const CarSale& sale) {
    return formatText("{0}/{1}", std::min<int>(sale.NowBuyCount, sale.BuyCarCount), sale.BuyCarCount.get());
}

inline std::string clockText(const CarSale& sale) {
    if (sale.isComplete()) return "txt_com_already_finish";
    return minuteClock(std::max<int64_t>(sale.Timer.get() - GameData::NowTime(), 0));
}
