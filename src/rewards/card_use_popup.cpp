/*
 * Shows the icon and text of a played card and closes by itself. Create stores the key and the
 * sum, ProcessStart fills the popup from them, and ProcessShowFinished starts the countdown, so
 * the entry does not eat into the reading time.
 */
#include "rewards/card_use_popup.h"
#include "core/zub_keys.h"
#include "framework/sound/sound_manager.h"
#include "rewards/celebration.h"

COMPONENT(GameMixCardUsePopup);

Ref<GameMixCardUsePopup> GameMixCardUsePopup::Create(const std::string& pKey, float pValue) {
    auto popup = ZubDialogManager::CreatePopup<GameMixCardUsePopup>("_Popup/GameMixCardUsePopup");
    popup->CardKey = pKey;
    popup->ReplaceValue = pValue;
    return popup;
}

void GameMixCardUsePopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    // Without a key, icon and text stay as they were laid out.
    if (CardKey.empty()) return;
    IconImage->sprite = ZubKeys::GetCurrencyIcon(CardKey, "XL");
    // Fractions are cut, not rounded: 149.9 is formatted as 149.
    std::string sum = formatText("<color=#BAFF01>{0}</color>", ZubKeys::GetStringStr(std::trunc(ReplaceValue)));
    ContentText->text = replaceText(ZubKeys::GetCurrencyUseTxt(CardKey), ZubKeys::CashTag, sum);
    if (CardKey != ZubKeys::CardRepairKey) ParticleEffect->find<Celebration>()->play();
}

void GameMixCardUsePopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    after(DelayCloseTime, [this] { ClosePopup(); });
    playSound("_Sounds/LevleUp_01");
}
