/*
 * Draws the condition of a car and supplies the counters and reports around buying.
 * `GetRandomCarStar` settles the star first, by the weights of `CurLevel` unless the caller gives
 * one, copies weight and profit from its row, and then draws kilometres and years from the ranges
 * that belong to it. Missing rows or ranges give defaults instead of stopping the draw.
 */
#include "core/market/market.h"
#include "config/localization.h"
#include "core/analytics.h"
#include "core/cars/car_save_data.h"
#include "core/draws.h"
#include "core/tasks/tasks.h"
#include "core/tutorial_steps.h"
#include "engine/core/log.h"
#include "engine/data/text.h"
#include <ctime>

namespace {
constexpr int causesOfDamage = 4;

int drawFromRange(const std::vector<int>& range) { return range.size() < 2 ? 0 : drawBetween(range[0], range[1]); }
}

std::shared_ptr<CarStar> Market::GetRandomCarStar(int pStar, int pKm, int pYear) {
    auto drawn = std::make_shared<CarStar>();
    drawn->Star = pStar > 0 ? pStar : CarStarKey();
    if (const CarStar* row = GameData::AllCarStarGldDic.find(drawn->Star)) {
        drawn->Weight = row->Weight;
        drawn->Profit = row->Profit;
    } else {
        logs::warning(formatText("The sheet of conditions has no row for {0} stars.", drawn->Star));
    }
    drawn->Km = pKm >= 0 ? pKm : CarKm(*drawn);
    drawn->Years = pYear >= 0 ? pYear : CarYears(*drawn);
    return drawn;
}

int Market::CarStarKey() {
    std::vector<int> stars, weights;
    for (auto& [star, row] : GameData::AllCarStarGldDic) {
        stars.push_back(star);
        weights.push_back(row.levelWeightDic().valueOr(CurLevel));
    }
    int place = drawByWeight(weights);
    // A negative draw gives star 0; up to the refit step of the tutorial, a 5 becomes 4.
    int star = place < 0 ? 0 : stars[place];
    return GameData::CurFtueStep <= TutorialStep::refit ? std::min(star, 4) : star;
}

int Market::CarKm(const CarStar& carStar) {
    int km = drawFromRange(carStar.KmRange());
    // Rounds down to a figure that suits the size: 87 becomes 80, 567 becomes 500 and 4,567
    // becomes 4,000.
    int step = km < 100 ? 10 : km < 1000 ? 100 : 1000;
    return km / step * step;
}

int Market::CarYears(const CarStar& carStar) { return drawFromRange(carStar.YearsRange()); }

std::string Market::BrokenCarName() {
    return GameLocalization::Get(formatText("scene_buycar_edc_broken_{0}", drawBetween(1, causesOfDamage)));
}

int Market::CarAttritionindex() {
    std::vector<int> weights;
    for (const CarAttrition& row : GameData::AllCarAttritionList) weights.push_back(row.weight);
    // A negative draw becomes 0, so the index alone does not tell that a row exists.
    return std::max(drawByWeight(weights), 0);
}

float Market::CommonParamRange(CommonParamType type) {
    const CommonConfigGld* range = GameData::AllCommonParamDic.find(type);
    return range ? world().random.between(range->minValue, range->maxValue) : 1;
}

int Market::AllCarSales() { return GameData::SaveData->CarNum; }

void Market::setAllCarSales(int value) {
    // The tasks are told before the number changes, and once per call whatever `value` is.
    Tasks::UpdateAchievementAc(GameAchievementType::BuyCarCount);
    Tasks::UpdateDailyTaskAc(GameTaskType::BuyCarCount);
    GameData::SaveData->CarNum = value;
}

int64_t Market::DateTimeToTimeStamp(DateTime dateTime) {
    // The wall time is split into fields as if it were UTC, and `mktime` then reads those fields
    // as local time: 08:00 on 1 January 1970 in a zone 8 hours ahead of UTC gives 0.
    std::time_t onTheWall = dateTime - DateTime::of(1970, 1, 1);
    std::tm fields{};
    gmtime_r(&onTheWall, &fields);
    fields.tm_isdst = -1;  // the zone's rules tell whether it was summer
    return std::mktime(&fields);
}

void Market::SendEventForBuyCar(MarketResult state) {
    const CurGLD* level = GameData::CurCarTypeGldDic.find(CurLevel);
    if (!level) return;
    Analytics::SendEvent("pelquin_game_gamemap", {{"gametype", "常规收车"},
                                                  {"mapchapter", std::to_string(level->CurGroupID)},
                                                  {"mapid", std::to_string(level->CurID)},
                                                  {"gameresult", std::to_string(int(state))}});
}
