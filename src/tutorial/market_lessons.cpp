/*
 * Guides the player through purchases in the buying scene, one script for each lesson step.
 * StartFtue finds the scene's manager, plays the script that fits the stored step under a Shield,
 * and then calls BuyCar itself, so the last tap on the buy key is a prompt and not the purchase.
 * The scripts share small pieces: a speech is held while a spotlight waits for a tap, an offer is
 * pointed at and then selected, and an inspection is started directly. Offers are counted from
 * zero, so index 1 is the second entry of GameUsedCarItems.
 */
#include "core/analytics.h"
#include "framework/guide/hand_popups.h"
#include "market/buy_scene.h"
#include "tutorial/guided_lesson.h"

namespace {
/// The first three purchases. No lesson stores anything: the purchase at its end moves the tutorial on, so one that is
/// left begins again at the next visit.
class MarketLessons : public GuidedLesson {
public:
    Routine StartFtue() override;

private:
    /// What is reported when the hand appears, and when the player has tapped.
    struct Events {
        // An empty string means that this moment is not reported, as with the arrow key of the
        // second lesson, where only the tap is sent.
        std::string shown, tapped;
    };

    Routine StartFtue1();
    Routine StartFtue2();
    Routine StartFtue3();

    void begin(const std::string& lessonPlace);
    Routine sayAndSpot(std::string line, Ref<Node> key, float handOffset, Events events, float radius = keyRadius);
    Routine introduceMiddleCar(std::string line);
    Routine handOnOffer(int index);
    Routine focus(int index, float time);
    Routine inspect();
    GuideTarget offer(int index) const;

    static constexpr float halfCard = 120;  // of Pip's, with a gap
    static constexpr float keyRadius = 220, carRadius = 220, aboveCar = 50, handBesideCar = 60;
    Ref<GameBuySceneManager> market;
    std::string place;  ///< names the lesson in reports
};
COMPONENT(MarketLessons);
}

Routine MarketLessons::StartFtue() {
    market = node().find<GameBuySceneManager>();
    // Copied once, so a step that changes during a script cannot start the next script in the same
    // visit.
    int step = GameData::CurFtueStep;
    if (!Offers::isLessonStep(step)) co_return;
    Shield shield;
    if (step == Offers::CheckFtueStep1) co_await StartFtue1();
    if (step == Offers::CheckFtueStep2) co_await StartFtue2();
    if (step == Offers::CheckFtueStep3) co_await StartFtue3();
    co_await market->BuyCar();
}

/// The cheapest car is a wreck; its neighbour is bought unseen.
Routine MarketLessons::StartFtue1() {
    begin("Ftue_小雨提示收车_第一次");
    co_await introduceMiddleCar("txt_ftue_dialog_20010");
    co_await sayAndSpot("txt_ftue_dialog_20020", market->FreeECDBtn, 120,
                        {"F_Buycar_Freecheck_show", "F_Buycar_Freecheck_ck"});
    co_await inspect();
    co_await sayAndSpot("txt_ftue_dialog_20030", market->ECDUI->OtherCarBtn, 120, {});
    market->showAllCars();
    market->HandTip->hide();
    co_await pause(0.6f);
    co_await handOnOffer(2);
    co_await focus(2, 0.6f);
    co_await sayAndSpot("txt_ftue_dialog_20040", market->BuyBtn, 100, {"F_Buycar_buy_show", "F_Buycar_buy_ck"});
}

/// Two cars are inspected, and the better one is bought.
Routine MarketLessons::StartFtue2() {
    begin("Ftue_小雨提示收车_第二次");
    co_await introduceMiddleCar("txt_ftue_dialog_40030");
    Analytics::SendEvent("F_Buycar_Freecheck_show_02");
    co_await handOn(market->FreeECDBtn, 120, keyRadius);
    Analytics::SendEvent("F_Buycar_Freecheck_ck_02");
    co_await inspect();
    // The radius of 100 replaces the default of 220. The tap itself selects nothing here: focus(2,
    // 1) below moves on to the third offer.
    co_await sayAndSpot("txt_ftue_dialog_40040", market->LeftRightBtns[1], 0, {"", "F_Buycar_rightarrow_ck"}, 100);
    co_await focus(2, 1);
    co_await sayAndSpot("txt_ftue_dialog_40050", &market->ECDBtnRv->node(), 120,
                        {"F_Buycar_RVcheck_show", "F_Buycar_RVcheck_ck"});
    co_await inspect();
    co_await sayAndSpot("txt_ftue_dialog_40060", market->BuyBtn, 100, {"F_Buycar_buy_show_02", "F_Buycar_buy_ck_02"});
}

/// A car of five stars.
Routine MarketLessons::StartFtue3() {
    begin("Ftue_小雨提示收车_第三次");
    Analytics::SendEvent("RG_dialogue_01_show");
    co_await gone(say({"txt_ftue_dialog_60010"}, place, Stand::low));
    co_await handOnOffer(1);
    co_await focus(1, 1);
    co_await handOn(market->FreeECDBtn, 120, keyRadius);
    co_await inspect();
    Analytics::SendEvent("RG_BuyFit_show");
    co_await sayAndSpot("txt_ftue_dialog_60020", market->BuyBtn, 100, {"", "RG_BuyFit_ck"});
}

// Has to run before the first speech of a lesson, because say takes its report name from place,
// which would otherwise still hold an earlier value.
void MarketLessons::begin(const std::string& lessonPlace) {
    place = lessonPlace;
    market->HandTip->hide();
    reportGuide(place);
}

Routine MarketLessons::sayAndSpot(std::string line, Ref<Node> key, float handOffset, Events events, float radius) {
    auto speech = say({line}, place);
    Node* report = &market->ECDUI->node();
    // Chosen once, before room is made: if the report is not shown, the speech takes its height
    // from CarSpaceFullMsg instead.
    Ref<Node> page = report->shown() ? report : &market->CarSpaceFullMsg->node();
    market->makeRoomForReport(true);  // it lifts the car above the guide, too
    // With the page at y = 100 and 400 high, the card stands at 100 + 200 + 120 = 420. The page is
    // captured by value, so the function does not depend on the locals of this routine.
    if (speech) speech->standAt([page] { return ui::placeOf(page).y + ui::sizeOf(page).y / 2 + halfCard; });
    co_await hold(speech, 1);
    if (!events.shown.empty()) Analytics::SendEvent(events.shown);
    // The speech stays held during the spotlight and is let go only once the tap has been
    // reported.
    co_await spot(speech, key, handOffset, radius);
    if (!events.tapped.empty()) Analytics::SendEvent(events.tapped);
    co_await letGo(speech);
}

// The index must lie within GameUsedCarItems; the lessons use 1 and 2, so they need at least three
// offers.
GuideTarget MarketLessons::offer(int index) const {
    auto target = GuideTarget::inSpace(&market->GameUsedCarItems[index]->node());
    target.lift = aboveCar;
    return target;
}

Routine MarketLessons::introduceMiddleCar(std::string line) {
    auto speech = say({line}, place, Stand::low);
    co_await hold(speech, 1);
    co_await spot(speech, offer(1), handBesideCar, carRadius);
    co_await letGo(speech);
    // Pointing at the car does not select it; without this call the inspection that follows would
    // not be preceded by a selection.
    co_await focus(1, 1);
}

Routine MarketLessons::handOnOffer(int index) {
    co_await gone(GameFtueHandPopup::pointAt(offer(index), {index == 2 ? 0 : handBesideCar, 0}, carRadius));
}

Routine MarketLessons::focus(int index, float time) {
    market->ProcessSelect(index);
    co_await pause(time);
}

Routine MarketLessons::inspect() {
    // The lock lives until the routine ends, so it also covers the half second after the
    // inspection.
    InputLock noTouches;
    market->FristECD = false;
    co_await market->StartECD(false);
    co_await seconds(0.5);
}
