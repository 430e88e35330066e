/*
 * Fills the report on an inspected car, either in one go or as an animation. InitECDUIState sets
 * every text and the repair rows, and reveal calls it first, then hides most of the result and
 * brings it back step by step. The prices come from Purchase, so the rows, the cuts and the final
 * price follow the same rules as the bill. The rows kept from the last filling are what reveal
 * animates.
 */
#include "market/report.h"
#include "car/car_card.h"
#include "config/localization.h"
#include "core/zub_keys.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/numbers.h"
#include "market/rules/purchase.h"
#include <cmath>

COMPONENT(InspectionReport);

namespace {
constexpr float popTime = 0.2f, rowTime = 0.5f;
}

RefList<Node> listRepairs(Node& list, const CarData& car, RepairPrices prices) {
    bool takenOff = prices == RepairPrices::takenOff;
    // The list may be filled again for another car, so old rows go first. The title is not among
    // the returned rows, which keeps row n in step with repair n.
    list.destroyChildren();
    createTemplate("_Popup/GameStartRepairListTitleItem", &list,
                   {{"prices", takenOff ? "ui_report_off" : "ui_outcome_worth"}});
    RefList<Node> rows;
    for (const OpePtr& repair : Purchase::repairs(car))
        rows.push_back(createTemplate(
            "_Popup/GameBuyCarRepairListItem", &list,
            {{"text", repair->GetNameKey()},
             {"sprite", repair->GetIcon(false)},
             {"price", (takenOff ? "‒" : "") + ZubKeys::GetStringStr(Purchase::repairPrice(car, repair->Type))},
             {"colour", takenOff ? "minus" : "ink"},
             {"ground", rows.size() % 2 == 0 ? "cell" : ""}}));
    return rows;
}

Tween popIn(Node* node, float delay, Ease ease) {
    // The node vanishes at once, not when the delay is over, so it cannot be seen while it waits.
    node->scale = vec3(0);
    return scaleTo(node, 1, popTime, ease).delay(delay);
}

void InspectionReport::InitECDUIState(const CarData& car) {
    ECDState[0]->show(!car.IsBroken);
    ECDState[1]->show(car.IsBroken);
    // A wreck has only its description. The texts and rows of the other state keep their old
    // content, which is hidden.
    if (car.IsBroken) {
        BrokenCarDes->with = car.BrokenName;
        return;
    }
    carIconImage->sprite = car.configuration().GetLevelSpritePath();
    CarNameTxt->text = car.configuration().NameKey();
    carKmYearTxt->text = ageAndMileage(*car.CarStar);
    lightStars(car.Stars());
    rows = listRepairs(*ECDListItemParent, car);
    PriceTxt->text = ZubKeys::GetStringStr(float(car.BuyPrice));
    FinalPriceTxt->text = ZubKeys::GetStringStr(Purchase::priceInspected(car));
    Knife->hide();

    float profit = Purchase::Profit(car);
    // The amount is shown without its sign: a profit of -350.7 reads 350 in the loss box. Zero
    // also uses that box, but with its "Sign" hidden.
    for (auto& text : ProfitTxt) text->with = ZubKeys::GetStringStr(std::trunc(std::abs(profit)));
    PriceState[0]->show(profit > 0);
    PriceState[1]->show(profit <= 0);
    PriceState[1]->findNode("Sign")->show(profit < 0);
}

void InspectionReport::lightStars(int count) {
    // The comparison picks the colour: with a count of 3, stars 0 to 2 take entry 0 (lit) and the
    // others entry 1.
    for (int star = 0; star < int(StarImage.size()); ++star) StarImage[star]->colour = StarColors.at(star >= count);
}

Routine InspectionReport::reveal(CarPtr car) {
    InitECDUIState(*car);
    lightStars(0);
    // The final price starts at the asking price and is cut down from there.
    FinalPriceTxt->text = PriceTxt->text;
    for (auto& row : rows) row->scale = vec3(0);
    for (auto& state : PriceState) state->scale = vec3(0);
    carKmYearTxt->node().scale = vec3(0);
    popIn(&node(), 0, Ease::quadOut);
    popIn(&PriceTxt->node(), popTime);
    co_await popIn(&FinalPriceTxt->node(), popTime);

    float rest = float(car->BuyPrice);
    std::vector<OpePtr> repairs = Purchase::repairs(*car);
    for (size_t row = 0; row < rows.size(); ++row) {
        co_await scaleTo(rows[row], 1, rowTime, Ease::cubicInOut);
        float cut = Purchase::repairPrice(*car, repairs[row]->Type);
        // Not awaited, so the cut plays while the next row grows. Repairs of 1200 and 800 on a car
        // of 10000 show 8800, then 8000.
        cutPrice(cut, rest -= cut, int(row));
    }
    // A discount is one more cut after the repairs: at a factor of 0.8, those 8000 drop by 1600 to
    // 6400.
    if (float price = Purchase::priceInspected(*car); Purchase::factor(car->Type) < 1) {
        co_await seconds(rowTime);
        cutPrice(rest - price, price, int(repairs.size()));
    }
    popIn(&carKmYearTxt->node());
    co_await seconds(popTime + 0.05 * double(rows.size()));
    co_await countStars(car->Stars());
    for (auto& state : PriceState) popIn(state);
}

Routine InspectionReport::cutPrice(float cut, float rest, int cutsSoFar) {
    constexpr float bladeArrives = 0.09f;
    Knife->show();
    Knife->scale = vec3(1);
    // The two blades take turns: the first cut shows Knifes[1], the second Knifes[0].
    for (int side = 0; side < 2; ++side) Knifes[side]->show(side != cutsSoFar % 2);
    scaleTo(Knife, 0, popTime, Ease::quadIn).delay(bladeArrives);
    playSound("_Sounds/knife_02");
    auto cutOff = ComReducingAnim::Create(CutOffPlace, "_Market/CutOff");
    cutOff->PriceTxt->text = "-" + ZubKeys::GetStringStr(cut);

    // The number changes just as the knife begins to shrink.
    co_await seconds(bladeArrives);
    FinalPriceTxt->text = ZubKeys::GetStringStr(rest);
    popIn(&FinalPriceTxt->node());
}

Routine InspectionReport::countStars(int count) {
    constexpr float swellTime = 0.1f;
    for (int star = 0; star < std::min(count, int(StarImage.size())); ++star) {
        playSound("_Sounds/effect_pop");
        co_await scaleTo(&StarImage[star]->node(), 2, swellTime, Ease::quadOut);
        // Lit at the height of the swelling, together with all stars before it.
        lightStars(star + 1);
        co_await scaleTo(&StarImage[star]->node(), 1, swellTime, Ease::quadOut);
    }
}

Routine InspectionReport::pulseWarning() {
    co_await seconds(0.3);
    co_await scaleTo(Warning, 1.5f, 0.17f).times(4, true);
}
