// A car's scores and prices. Every step is in single precision: stored prices and the sheets' balance rest on it.
#include "core/cars/car_data.h"
#include "core/cars/special_cars.h"
#include "core/cars/wear.h"
#include "core/game_data.h"
#include "core/zub_keys.h"
#include "engine/data/text.h"

namespace {
float priceOf(const std::string& type) {
    const CarConfiguration* model = GameData::AllCarConfigurationDic.find(type);
    return model ? model->Price : 0;
}

/// The chapter whose profits apply. The cars that no market level sells have theirs here.
int chapterOf(const std::string& type) {
    if (type == SpecialCar::sled || type == SpecialCar::gift) return 6;
    if (type == SpecialCar::conceptCar || type == SpecialCar::enduranceRacer) return 12;
    const CurGLD* level = GameData::CurCarTypeGldDic.find(type);
    return level ? level->CurGroupID : 0;
}
}

int CarData::GetBaseScoreByType(const std::string& pScoreKey) {
    CorrectTrumpPartData();
    const CarConfiguration* model = GameData::AllCarConfigurationDic.find(Type);
    return model ? model->ScoreDic.valueOr(pScoreKey) : 0;
}

// The sheet's scores count, not those of the car's copies. A part that the sheet has lost adds nothing.
int CarData::GetAddScoreByType(const std::string& pScoreKey, const PartMap* pDic) const {
    double sum = 0;
    for (auto& [group, fitted] : pDic ? *pDic : CurPartDic)
        if (PartPtr part = fitted ? GameData::PartDataAllDic.valueOr(fitted->Id) : nullptr)
            sum += part->AllScoreDic.valueOr(pScoreKey);
    return truncateToInt(sum);
}

int CarData::GetScoreByType(const std::string& pKey, const PartMap* pDic) {
    double base = GetBaseScoreByType(pKey);  // first: it may fit a king car's parts
    return truncateToInt(base + GetAddScoreByType(pKey, pDic));
}

int CarData::GetTotalScore(const PartMap* pDic) {
    float total = 0;
    for (auto& key : ZubKeys::CarScoreKeys) total += ZubKeys::ScoreFacDic.at(key) * float(GetScoreByType(key, pDic));
    return truncateToInt(total);
}

int CarData::GetTotalBaseScore() {
    const PartMap noParts;
    return GetTotalScore(&noParts);
}

int CarData::GetRentPrice() const {
    return truncateToInt(std::floor(priceOf(Type) * float(wearOf(*this).attrition) * 0.01f / 360));
}

int GameData::CarReallyPrice(const std::string& pType) { return truncateToInt(priceOf(pType)); }

int GameData::CarReallyPrice(const CarData& carData) {
    constexpr int listPricePercent = 100;  // for stars or a chapter that the sheet lacks
    if (carData.StaticSellPrice > 0) return carData.StaticSellPrice;
    auto* profits = CarStarLevelProfitDic.find(carData.Stars());
    int percent =
        profits ? profits->valueOr(std::to_string(chapterOf(carData.Type)), listPricePercent) : listPricePercent;
    return truncateToInt(priceOf(carData.Type) * (float(percent) / 100));
}

float GameData::GetPriceDownByOpeType(OpeType pType) {
    using enum CommonParamType;
    static const OrderedMap<OpeType, CommonParamType> deductions{
        {OpeType::Bubble, SellCarFrothPrice},     {OpeType::Water, SellCarWashPrice},
        {OpeType::Rust, SellCarRustPrice},        {OpeType::Scratch, SellCarClssingPrice},
        {OpeType::AddOil, SellCarOilPrice},       {OpeType::AddElectricity, SellCarBatteryPrice},
        {OpeType::SheetMetal, SellCarPlatePrice},
    };
    return deductions.has(pType) ? AllCommonParamDic.valueOr(deductions.at(pType)).minValue : 0;
}
