/*
 * Animates the small pieces around an offer: the price bubble, the mark on a parking space and the
 * cheer for five stars.
 */
#include "market/offer_widgets.h"
#include "framework/sound/sound_manager.h"

COMPONENT(ComBuyCarUI);
COMPONENT(GameCarSpaceItem);
COMPONENT(GameFiveStarCarTipPopup);

void ComBuyCarUI::setChosen(bool chosen) {
    node().find<Widget>()->look = chosen ? "bubble.yellow" : "bubble.white";
    // Stops a scaling still under way, so that quick changes of choice do not work against each
    // other.
    cancelTweens(&node());
    scaleTo(&node(), chosen ? 1.25f : 1, 0.2f, Ease::backOut);
}

Ref<GameCarSpaceItem> GameCarSpaceItem::Create(Node* tParent, CarSpaceState spaceState) {
    auto space = create<GameCarSpaceItem>("_Car/Car_Space", tParent);
    space->InitState(spaceState);
    return space;
}

void GameCarSpaceItem::InitState(CarSpaceState spaceState) {
    // The state called UnLock is the one in which the space still counts as locked.
    locked = spaceState == CarSpaceState::UnLock;
    UnLock->show(locked);
}

Routine GameCarSpaceItem::SetUnlockAnim() {
    constexpr int blinks = 6;
    // Twelve phases of 0.2 seconds, hidden first and shown last, so the mark remains visible after
    // 2.4 seconds. InitState can clear the flag meanwhile, which ends the blinking before the mark
    // is shown again.
    for (int phase = 0; locked && phase < 2 * blinks; ++phase) {
        UnLock->show(phase % 2 == 1);
        co_await seconds(0.2);
    }
}

void GameFiveStarCarTipPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    FiveStar->scale = vec3(0);
    CloseBtn->hide();
}

void GameFiveStarCarTipPopup::ProcessShowFinished() {
    constexpr float popTime = 0.3f, stay = 2;
    ZubPopupBase::ProcessShowFinished();
    playSound("_Sounds/LevleUp_01");
    scaleTo(FiveStar, 1, popTime, Ease::backOut).then([this] { CloseBtn->show(); });
    // The delay runs from the same moment as the pop above: the star starts to shrink after 2
    // seconds.
    scaleTo(FiveStar, 0, popTime, Ease::backIn).delay(stay).then([this] { ClosePopup(); });
}
