/*
 * Offers a single operation for a video and reports the outcome through an event. Each popup keeps
 * the answer in a flag that starts as false, and only the video's callback sets it before closing,
 * so leaving any other way reports false. The skip offer reports when it is destroyed, the other
 * as it closes.
 */
#include "repair/operation_offers.h"
#include "config/localization.h"
#include "core/game_data.h"
#include "core/tables/progress_tables.h"

COMPONENT(GameOpeRvSkipPopup);
COMPONENT(GameOpeNotEnoughPopup);

void GameOpeRvSkipPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    if (!SelfCar || !SelfOpe) return;
    auto prices = GameData::AllCarPreparingTypeGLDDic.find(int(SelfOpe->Type));
    // A type without prices shows 0.
    PriceText->text = formatText("{0}", prices ? prices->CarLevelPirceDic.valueOr(SelfCar->configuration().Level) : 0);
    RvBtn->offer("激励视频_整备跳过_" + GameLocalization::Get(SelfOpe->GetNameKey()), "内容_整备跳过", this, [this] {
        RvWatched = true;
        ClosePopup();
    });
}

void GameOpeRvSkipPopup::DestroyPopup() {
    // Listeners hear the answer before the base tears the popup down.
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
    // The table holds a share: 0.2 is shown as 20 percent off.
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
    // `exchange` returns the old value, so a second call stops here and the buyer gets just one
    // answer.
    if (std::exchange(answered, true)) return;
    handleBackEvent = true;
    ZubPopupBase::ClosePopup();
    BuyResultAc(BuyNew);
}
