/*
 * Words a price factor for the shopper, as a tag and as a reduced price; neither function changes
 * the price itself.
 */
#include "market/discount_tag.h"
#include "config/localization.h"
#include "core/zub_keys.h"
#include <cmath>

void showDiscount(Text& text, float factor) {
    GameLanguage language = GameLocalization::gameLanguage;
    bool countsTenths = language == GameLanguage::ChineseSimplified || language == GameLanguage::ChineseTraditional;
    float percent = std::round(factor * 100);
    text.text = "ui_market_discount";
    // A factor of 0.85 gives 85 percent, shown as 15 off or as 8.5 tenths.
    text.with = formatText("{0}", countsTenths ? percent / 10 : 100 - percent);
    text.node().parent()->show(factor < 1);
}

std::string priceLeft(Text& was, float fullPrice, float factor) {
    was.text = ZubKeys::GetStringStr(fullPrice);
    was.node().parent()->show(factor < 1);
    // Drops the fraction: 999 at 0.7 is 699.3 and shows 699.
    return ZubKeys::GetStringStr(std::trunc(fullPrice * factor));
}
