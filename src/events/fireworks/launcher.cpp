/*
 * Runs the rocket cart in the yard and its key on the main screen. The key puts a cart into a yard
 * that has none; the cart checks once per game second whether it works, and its first working
 * check starts the guide. A tap books the launch first and only then shows a firework, which a
 * later frame removes and pays out in cash. Both guides queue for a `GuideTurn`, and the one for
 * the won car also waits until the sky is free.
 */
#include "events/fireworks/launcher.h"
#include "core/activities/activities.h"
#include "core/analytics.h"
#include "core/draws.h"
#include "core/game_data.h"
#include "events/event_key.h"
#include "events/event_popup.h"
#include "events/in_yard.h"
#include "framework/guide/guide_turn.h"
#include "framework/guide/speech_popup.h"
#include "framework/widgets/tip_message.h"
#include "rewards/reward_look.h"
#include "rewards/reward_popups.h"
#include "selling/sell_yard.h"

COMPONENT(GameGoldenLandover2022TapHandler);

namespace {
const Saved<int> firstGuide{"FireworksFtue2022"};  // stored, as 0, once that guide has run

std::string whatItIsFor() { return formatText(texts::of("ui_fireworks_text"), GameData::FireworksRewardNum); }

/// Pip's lines may name the number of launches and the car.
Ref<GameDialogPopup> pipSays(std::vector<std::string> lines, const std::string& place) {
    for (std::string& line : lines)
        line = formatText(texts::of(line), GameData::FireworksRewardNum, RewardLook::Name(Fireworks::prize()));
    auto speech = GameDialogPopup::say(std::move(lines), place);
    // The lines are finished texts by now, no longer keys to look up.
    speech->UseMultiLanguage = false;
    return speech;
}

/// The key of the fireworks. It counts the launches, previews the car, and keeps a launcher in the yard.
class GameGoldenLandover2022 : public EventKey {
public:
    void onCreate() override {
        Fireworks::FireworksPlayedAc.add(this, &GameGoldenLandover2022::UpdateState);
        UpdateState();
    }

    void onFrame() override {
        auto yard = GameCarsSellManager::Instance;
        // Asked in each frame, because a yard can appear at any time. The cart enters itself in
        // `Instance`, which keeps this from making a second one.
        if (yard && !GameGoldenLandover2022TapHandler::Instance)
            createTemplate("GoldenLandoverFirework", &yard->node());
    }

    void ClickBtn() {
        constexpr int goalOfNoTable = 9999;
        if (Fireworks::isWon()) return;
        GameMixShowRewardPopup::Create(MixRewardGld{.Type = goalOfNoTable}, Fireworks::prize())->CarDesText->text =
            whatItIsFor();
    }
    ACTIONS(ClickBtn);

private:
    void UpdateState() {
        KeyLook->show(!Fireworks::isWon());
        ProgressText->text = formatText("{0}/{1}", GameData::FireworksPlayNum.get(), GameData::FireworksRewardNum);
    }
};
COMPONENT(GameGoldenLandover2022);
}

int GameGoldenLandover2022TapHandler::count() const { return GameData::CurFireworks; }
int GameGoldenLandover2022TapHandler::capacity() const { return GameData::MaxFireworksCount; }

void GameGoldenLandover2022TapHandler::onCreate() {
    Instance = this;
    m_InFtue = firstGuide.isStored();
    Launcher->TappedEvent.add(this, &GameGoldenLandover2022TapHandler::PlayEffect);
    CountChangeAc.add(this, &GameGoldenLandover2022TapHandler::UpdateUiState);
    UpdateUiState();
    beckon();
    // A car that was won but not yet shown is still flagged from an earlier visit, so its
    // presentation starts with the new cart.
    if (Fireworks::prizeIsUntold) StartFtue2();
}

void GameGoldenLandover2022TapHandler::onFrame() {
    if (AvailableTimer < world().clocks.game) checkWhetherItWorks();
    RefillBar::onFrame();
    clearBurntOutFirework();
}

/// Not by the end of the event: a launcher that stands keeps working until the yard is left.
void GameGoldenLandover2022TapHandler::checkWhetherItWorks() {
    AvailableTimer = world().clocks.game + 1;
    const ComActivity* row = Activities::find(Activities::fireworks);
    works = row && row->StartTime < GameData::NowTime() && SellYard::CurLevel > 1;
    PlayAnim->show(works);
    // The exchange runs only once the cart works: until then `m_InFtue` stays false and a later
    // check can still start the guide. Setting it right here keeps the next check, a second later,
    // from starting it again.
    if (works && !std::exchange(m_InFtue, true)) StartFtue();
}

void GameGoldenLandover2022TapHandler::UpdateUiState() {
    UpdateLifeState();
    // With two charges the rockets 0 and 1 stand on the cart; charges beyond the length of the
    // list show no more.
    for (int rocket = 0; rocket < int(Rocket.size()); ++rocket) Rocket[rocket]->show(rocket < count());
}

/// A hop now and then; one that never rested would have the yard drawn in every frame.
Routine GameGoldenLandover2022TapHandler::beckon() {
    constexpr float rest = 7, hopTime = 0.14f;
    for (;;) {
        co_await seconds(rest);
        if (count() > 0 && !isBurning() && !isWon())
            co_await scaleTo(Cart, vec3(0.94f, 1.14f, 0.94f), hopTime, Ease::sineInOut).times(4, true);
    }
}

void GameGoldenLandover2022TapHandler::PlayEffect() {
    if (!works || isBurning()) return;
    // Pays out and removes the last firework before its reference is overwritten below. A tap may
    // come before `onFrame` has done so.
    clearBurntOutFirework();
    if (count() < 1) return ZubTipMessage::Show(formatText("ui_fireworks_wait_{0}", drawBetween(1, 2)));

    bool wins = launch();
    // The template holds several fireworks; one is drawn and shown. The launch itself is booked
    // already, so nothing depends on the show being watched to its end.
    auto kinds = createTemplate("GameFireworkPrefab", node().parent())->findAll<Firework>();
    FireworkPrefab = kinds.at(drawFirework(int(kinds.size())));
    FireworkPrefab->node().show();
    FireworkPrefab->launch(placeInYard(worldPosition(Muzzle)));
    if (wins) StartFtue2();
}

void GameGoldenLandover2022TapHandler::clearBurntOutFirework() {
    if (!FireworkPrefab || isBurning()) return;
    // The firework is a child of the template that `PlayEffect` made, so its parent goes, and the
    // kinds that were not drawn go with it. Emptying the reference first makes the payout below
    // happen once per firework.
    std::exchange(FireworkPrefab, nullptr)->node().parent()->destroy();
    if (refill().phase == RefillState::held) return;  // the device's clock has been set back
    constexpr vec2 lift{40, 50};
    if (int cash = dropCash()) showCashDrop(cash, placeInYard(worldPosition(Muzzle)) + lift);
}

Routine GameGoldenLandover2022TapHandler::StartFtue() {
    constexpr float speechLift = 350, spotRadius = 120;  // above the cart that he talks about
    co_await seconds(0.3);
    co_await GuideTurn::free();
    GuideTurn turn;
    co_await bringCameraHome();

    auto speech = pipSays({"txt_fireworks_guide_1", "txt_fireworks_guide_2"}, "FTUE_烟花引导");
    speech->BottomRoot->position.y += speechLift;
    co_await speech->heldAt(2);
    // The speech may be closed during either wait, so it is tested again after each of them.
    if (speech) co_await speech->spotlight(GuideTarget::inSpace(Muzzle), 0, spotRadius);
    if (speech) speech->WaitDialog = -1;
    Analytics::SendEvent("RG_Firework2022_ck");
    PlayEffect();
    // Until this is stored, a new cart starts the guide from the beginning; it comes after the
    // launch that the guide leads up to.
    firstGuide = 0;
    co_await gone(speech);
}

Routine GameGoldenLandover2022TapHandler::bringCameraHome() {
    constexpr float time = 0.2f;
    InputLock noTouches;
    Ref<YardCamera> view = GameCarsSellManager::Instance->View;
    view->CurCamMoveType = CamMoveType::None;
    // Not awaited: the zoom takes as long as the move below, and waiting for that one covers both.
    tween(view, view->m_camera->size, view->CamPinchLimit.z, time, Ease::quadOut,
          [view](float size) { view->m_camera->size = size; });
    co_await moveTo(&view->node(), view->CarmrePos, time, Ease::quadOut);
}

/// Only shows the car: the launch has stored it. Who left the yard meanwhile sees it at his return.
Routine GameGoldenLandover2022TapHandler::StartFtue2() {
    constexpr float timeToAdmire = 1.5f;
    co_await until([this] { return !isBurning(); });
    co_await GuideTurn::free();
    GuideTurn turn;
    auto card = GameMixGetRewardPopup::Create(prize());
    {
        InputLock noTouches;
        co_await nextFrame();  // it has filled itself
        // Written a frame late, or the card's own filling would replace it.
        card->CarDesText->text = whatItIsFor();
        co_await until([card] { return card->handleBackEvent; });
        // Cleared only when the card is open and ready to be closed. Whoever leaves earlier keeps
        // the flag, and `onCreate` of the next cart starts this again.
        Fireworks::prizeIsUntold = false;
        // Touches are locked already; this also holds back the back key, so that the car stays in
        // view for the 1.5 seconds.
        BusyPopup admired(card);
        co_await seconds(timeToAdmire);
    }
    co_await gone(pipSays({"txt_fireworks_guide_3"}, "FTUE_烟花路虎获得"));
}
