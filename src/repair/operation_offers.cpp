#include "repair/operation_offers.h"
#include "config/localization.h"
#include "core/cars/wear.h"
#include "core/game_data.h"
#include "core/tables/progress_tables.h"
#include "core/zub_keys.h"

COMPONENT(GameOpeRvSkipPopup);
COMPONENT(GameOpeNotEnoughPopup);

int GameOpeRvSkipPopup::worthOf(CarData& car, OpeType operation) {
    if (car.AllOpeList.empty()) return 0;
    CarAttrition wear = wearOf(car);
    int condition = wear.ReallyAttrition;  // percent
    int ownScore = 0, addedScore = 0;
    for (auto& key : ZubKeys::CarScoreKeys) {
        ownScore += car.GetBaseScoreByType(key) * condition / 100;
        addedScore += car.GetAddScoreByType(key);
    }
    double tuning = ownScore > 0 ? double(ownScore + addedScore) / ownScore : 1;

    const CarConfiguration& type = car.configuration();
    auto prices = GameData::AllCarPreparingTypeGLDDic.find(int(operation));
    auto classShare = prices ? prices->CarLevelPirceDic.find(type.Level) : nullptr;
    double share = (classShare ? *classShare : 0) + wear.CarPreparingNum / int(car.AllOpeList.size());
    return truncateToInt(double(type.Price) * condition * tuning * share / 10000);
}

void GameOpeRvSkipPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    if (!SelfCar || !SelfOpe) return;
    PriceText->text = std::to_string(worthOf(*SelfCar, SelfOpe->Type));
    RvBtn->offer("激励视频_整备跳过_" + GameLocalization::Get(SelfOpe->GetNameKey()), "内容_整备跳过", this, [this] {
        RvWatched = true;
        ClosePopup();
    });
}

void GameOpeRvSkipPopup::DestroyPopup() {
    OnRvSkipAc(RvWatched);
    ZubPopupBase::DestroyPopup();
}

void GameOpeNotEnoughPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    if (!TargetOpe) return;
    std::string type = nameOf(TargetOpe->Type);
    ContentText->text = "txt_ope_not_enough_content_" + type;
    BuyOldBtnText->text = "txt_ope_not_enough_btn_nor_" + type;
    BuyNewBtnText->text = "txt_ope_not_enough_btn_rv_" + type;
    PriceDownText->text = formatText("-{0}%", GameData::GetPriceDownByOpeType(TargetOpe->Type) * 100);
    RvBtn->offer("操作道具不足Rv_" + GameLocalization::Get(TargetOpe->GetNameKey()), "内容_整备道具不足", this, [this] {
        BuyNew = true;
        ClosePopup();
    });
}

void GameOpeNotEnoughPopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    handleBackEvent = false;  // it wants an answer
}

void GameOpeNotEnoughPopup::ClosePopup() {
    if (std::exchange(answered, true)) return;
    handleBackEvent = true;
    ZubPopupBase::ClosePopup();
    BuyResultAc(BuyNew);
}
