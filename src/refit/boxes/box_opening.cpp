/*
 * Plays the opening of a box and keeps the window shut against closing until it is over.
 * `ProcessStart` lays out the cards at scale 0 and starts `play`, which rattles the box, swaps its
 * picture and throws out the cards in turn. `handleBackEvent` is the lock: `ProcessShowFinished`
 * clears it, and `play` sets it after the last card.
 */
#include "refit/boxes/box_opening.h"
#include "core/zub_keys.h"
#include "engine/space/pose.h"
#include "framework/sound/sound_manager.h"
#include "refit/boxes/part_cells.h"

COMPONENT(GameLotteryRewardPopup);

namespace {
/// A part that has come out of a box.
class GameLotteryRewardItem : public PartFace {};
COMPONENT(GameLotteryRewardItem);
}

std::string boxPicture(const GameLotteryType& box, bool open) {
    return formatText("_refit_item/box_{0}{1}", box.type == ZubKeys::GemKey ? "big" : "small", open ? "_open" : "");
}

void GameLotteryRewardPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    BoxImage->sprite = boxPicture(box);
    // `play` throws out the children of `tParent` in order, so the cards must all be made before
    // it starts.
    for (const PartPtr& part : RewardDatas) {
        auto card = create<GameLotteryRewardItem>("_Popup/GameLotteryRewardItem", tParent);
        card->show(*part);
        card->node().scale = vec3(0);
    }
    Glow->scale = OkBtn->scale = vec3(0);
    play();
}

void GameLotteryRewardPopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    handleBackEvent = false;  // until its key comes: else the back key would close a box that has not burst
}

Routine GameLotteryRewardPopup::play() {
    // The wait also matters for the lock: `ProcessShowFinished` must have cleared it before the
    // end of this routine sets it, or the window could not be closed.
    co_await seconds(animTime);
    co_await rattle();
    BoxImage->sprite = boxPicture(box, true);
    playSound("_Sounds/openbox");
    Party->play();
    scaleTo(Glow, 1, 0.35f, Ease::backOut);
    co_await scaleTo(&BoxImage->node(), 1, 0.25f, Ease::backOut);
    for (Ref<Node> card : tParent->children()) co_await throwOut(card);
    handleBackEvent = true;
    scaleTo(OkBtn, 1, 0.25f, Ease::backOut);
}

Routine GameLotteryRewardPopup::rattle() {
    constexpr float rattleTime = 0.6f, widest = 9, swings = 4;  // seconds, degrees
    playSound("_Sounds/gundong", 0.6f);
    // Four full swings that widen: at share 0.5625 the angle is about 5 degrees, at 0.9375 about
    // -8.4. At share 1 the sine is 0, so the box ends upright.
    co_await tween(this, 0, 1, rattleTime, Ease::linear, [this](float share) {
        BoxImage->node().angles.z = wrappedAngle(widest * share * std::sin(share * swings * glm::two_pi<float>()));
    });
    // Squashes the box wide and flat; `play` springs it back to 1 with the open picture.
    co_await scaleTo(&BoxImage->node(), vec3(1.18f, 0.8f, 1), 0.1f, Ease::quadOut);
}

Routine GameLotteryRewardPopup::throwOut(Ref<Node> card) {
    constexpr float flightTime = 0.4f, untilNext = 0.28f;
    playSound("_Sounds/effect_pop");
    ui::setPlace(card, ui::placeOf(&BoxImage->node()));
    moveTo(card, vec3(0), flightTime, Ease::backOut);
    scaleTo(card, 1, flightTime, Ease::backOut);
    // Shorter than the flight, so the next card leaves while this one is still in the air for 0.12
    // seconds.
    co_await seconds(untilNext);
}

void GameLotteryRewardPopup::ClosePopup() {
    if (!handleBackEvent) return;
    ZubPopupBase::ClosePopup();
    showShelfAnew();
}
