/*
 * Fills the small cells that show a reward as an icon with an amount or a name. Currency cells can
 * count to a new value while their ground follows the width of the text. Preview cells keep their
 * line, and a tap hands it to the preview popup together with the goal set by the creator; a cell
 * that can't show its line ignores taps.
 */
#include "rewards/reward_cells.h"
#include "core/zub_keys.h"
#include "rewards/reward_look.h"
#include "rewards/reward_popups.h"

COMPONENT(ComRewardHandler);
COMPONENT(GameMixRewardHandler);
COMPONENT(StorePreviewRewardHandler);

void ComRewardHandler::InitUi(const std::string& pType, int pValue, bool pUseKMB) {
    RewardType = pType;
    RewardValue = pValue;
    IconImage->sprite = ZubKeys::GetCurrencyIcon(pType, IconSizeType == 0 ? "s" : IconSizeType == 2 ? "XL" : "");
    AmountText->text = "+" + (pUseKMB ? ZubKeys::GetStringStr(float(pValue)) : std::to_string(pValue));
}

void ComRewardHandler::onFirstFrame() {
    if (AutoAdjust) AndjustImage();
}

// The old value is kept until the count ends, so a call in between starts from it again.
void ComRewardHandler::RefreshValue(int pValue) {
    constexpr float countTime = 0.5f;
    tween(this, float(RewardValue), float(pValue), countTime, Ease::linear, [this](float value) {
        AmountText->text = "+" + ZubKeys::GetStringStr(value);
        AndjustImage();
    }).then([this, pValue] { RewardValue = pValue; });
}

void ComRewardHandler::AndjustImage() {
    // A text 80 wide gets a ground of 205 with the default AdjustWidth of 125.
    if (BgRectTrans) BgRectTrans->w = AmountText->contentWidth() + AdjustWidth;
}

void listParcel(Node* row, const std::vector<RewardData>& lines, const std::string& path) {
    row->destroyChildren();
    for (const RewardData& line : lines) {
        auto cell = create<ComRewardHandler>(path, row);
        cell->IconImage->sprite = RewardLook::Icon(line);
        cell->AmountText->text = "x" + ZubKeys::GetStringStr(float(line.AssetAmount));
    }
}

void PreviewedReward::ClickIconImage() {
    if (filled) GameMixShowRewardPopup::Create(SelfGld, SelfData);
}

void GameMixRewardHandler::Init(const RewardData& pReward) {
    SelfData = pReward;
    bool king = RewardLook::isCar(pReward) && pReward.Order >= 0;
    TagUi->show(king);
    // The flag serves as the index, so BgSprites needs two looks: 0 for plain, 1 for a king car.
    BgImage->look = BgSprites.at(king);
    std::string icon = RewardLook::Icon(pReward);
    filled = !icon.empty();
    if (!filled) return;
    IconImage->sprite = icon;
    ContentText->text = RewardLook::Count(pReward, UseKMBStr);
}

void StorePreviewRewardHandler::Init(const RewardData& pReward) {
    SelfData = pReward;
    filled = RewardLook::isCar(pReward);
    // For other lines the picture and text stay untouched, and the unset flag blocks the preview.
    if (!filled) return;
    IconImage->sprite = RewardLook::Icon(pReward);
    ContentText->text = RewardLook::Name(pReward);
    bool king = RewardLook::king(pReward);
    KingBg->show(king);
    PlainBg->show(!king);
}
