/*
 * Runs two lessons about king cars: the full one, in which the player blends a car, and a short
 * one that only looks at a finished car. Both wait for their turn, open the list, roll to one
 * entry, open it and end in `admire`, handing the popups on in `list` and `blend`. The player may
 * close a popup during any wait, so references are tested again after each one. A lesson that has
 * lost its entry or its blend popup before `admire` ends in `giveUp`.
 */
#include "tutorial/king_lessons.h"
#include "config/localization.h"
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/selling/sell_yard.h"
#include "framework/game/game_manager.h"
#include "framework/guide/guide_turn.h"
#include "framework/sound/sound_manager.h"

COMPONENT(KingCarLessons);

namespace {
const std::string place = "FTUE_王牌车";
constexpr const char *kingOfFullLesson = "1001000_100", *kingOfStarterPack = "1017000_100";
constexpr float radius = 115, handBeside = 60, popupTime = 0.3f;
enum Progress { begun = 1, over = 2 };

const Saved<int> shortLessonState{"ShowCarKingFtueForStarterPack"};

void reportProgress(const char* stage) {
    Analytics::SendEventDicByAf("af_tutorial_completion", {{"af_tutorial_id", "4"}, {"af_content", stage}});
}
}

void KingCarLessons::onCreate() {
    Instance = this;
    SellYard::CheckCarKingFtueByStarterPack.add(this, [this] {
        // The order counts: `shortOneIsDue` is set only if the first two tests let the lesson
        // through. It then bars a second start while the first still waits for its turn and has
        // stored nothing.
        if (shortLessonState.isStored() || SellYard::InNewFtue || std::exchange(shortOneIsDue, true)) return;
        ShowCarKingFtueByStarterPack();
    });
}

Routine KingCarLessons::ShowCarKingFtue() {
    co_await GuideTurn::free();
    // Taken only once the others are done, and held, like the shield, until the routine ends, by
    // `giveUp` too.
    GuideTurn turn;
    Shield shield;
    reportGuide(place);
    reportProgress("王牌车引导开始_1");
    co_await openList("txt_ftue_dialog_70010");
    auto entry = entryOf(kingOfFullLesson);
    if (!entry || !entry->FixBtn->shown()) co_return giveUp();
    entry->node().findAbove<Scroll>()->scrollToShare(0.2f);
    co_await pause(popupTime);
    auto speech = GameDialogPopup::say({"txt_ftue_dialog_70020"}, place, GameDialogPopup::pip, 0);
    standAt(speech, Stand::low);
    co_await gone(speech);
    co_await rollTo(entry, 2);

    speech = say({"txt_ftue_dialog_70030"}, place, Stand::low);
    co_await hold(speech, 1);
    if (entry) co_await spot(speech, entry->FixBtn, handBeside, radius);
    co_await letGo(speech);
    co_await openEntry(entry);
    if (!blend) co_return giveUp();
    speech = say({formatText(GameLocalization::Get("txt_ftue_dialog_70040"), blend->CarType->NeedCarNum)}, place);
    co_await gone(speech);

    // Stored before `fillSlots` hands out cars, so a lesson broken off after that is already
    // marked as begun.
    SellYard::carKingFtueState = begun;
    Analytics::SendEventDicByAf("af_complete_guide", {}, false);
    reportProgress("提示合成_2");
    co_await fillSlots();
    if (blend) co_await handOn(&blend->FixBtn->node(), handBeside, radius);
    // Waiting for the tap may have outlasted the popup, so it is tested once more before the
    // blend.
    if (!blend) co_return giveUp();
    blend->TryToFix(false);
    reportProgress("王牌车合成完成_3");
    co_await admire();
    SellYard::carKingFtueState = over;
    reportProgress("王牌车查看_4");
}

Routine KingCarLessons::ShowCarKingFtueByStarterPack() {
    co_await GuideTurn::free();
    GuideTurn turn;
    Shield shield;
    SellYard::InNewFtue = true;  // until the yard is entered anew
    co_await openList("txt_ftue_dialog_100010");
    auto entry = entryOf(kingOfStarterPack);
    if (!entry || !entry->WatchBtn->shown()) co_return giveUp();
    co_await pause(popupTime);
    co_await rollTo(entry, 3);
    if (entry) co_await handOn(entry->WatchBtn, handBeside, radius);
    co_await openEntry(entry);
    if (!blend) co_return giveUp();
    // Stored only now that the entry is open. Giving up earlier leaves the key unstored, so it
    // does not bar a later try; from here on it does, even if `over` is never reached.
    shortLessonState = begun;
    co_await admire();
    shortLessonState = over;
}

Routine KingCarLessons::openList(std::string line) {
    auto speech = say({line}, place);
    co_await hold(speech, 1);
    co_await spot(speech, GameManager::Instance->RedPoint_CarKing->parent(), 1, radius);
    co_await letGo(speech);
    list = ZubDialogManager::CreatePopup<GameCarKingListPopup>("_Popup/GameCarKingListPopup");
    co_await pause(2 * World::frameLength);
}

Ref<GameCarKingItem> KingCarLessons::entryOf(const std::string& key) const {
    // Null stands for both a closed list and a missing row, so callers need only one test.
    return list && list->AllCarKingItem.contains(key) ? list->AllCarKingItem.at(key) : nullptr;
}

/// Its row is missing, or the back key has slipped in between two steps. What is open stays so.
void KingCarLessons::giveUp() { SellYard::InNewFtue = false; }

Routine KingCarLessons::rollTo(Ref<GameCarKingItem> entry, float time) {
    if (!entry) co_return;
    Ref<Scroll> scroll = entry->node().findAbove<Scroll>();
    // Heights grow upwards, so an entry 300 below the scroll's own place gives +300. From 100 that
    // would lead to 400; with a range of 350 the list stops at 350.
    float way = ui::placeOf(&scroll->node()).y - ui::placeOf(&entry->node()).y;
    // Keeps the player from dragging the list against the tween.
    scroll->scrolls = false;
    tween(scroll, scroll->scrolled, std::clamp(scroll->scrolled + way, 0.f, scroll->range()), time, Ease::quadOut,
          [scroll](float units) { scroll->scrollTo(units); });
    co_await pause(time);
    if (scroll) scroll->scrolls = true;  // from here on, Pip and his hand lie above it
}

Routine KingCarLessons::openEntry(Ref<GameCarKingItem> entry) {
    // Also clears the popup of an earlier entry, so that `blend` tells the caller whether this one
    // opened.
    blend = entry ? entry->OpenCarKingFixPopup() : nullptr;
    co_await pause(popupTime);
}

/// With cars from Pip's own room.
Routine KingCarLessons::fillSlots() {
    // The same locks as in `pause`, but held over all slots; a pause for each would let touches in
    // between two cars.
    InputLock noTouches;
    Shield noBackKey;
    co_await seconds(popupTime);
    if (!blend) co_return;
    for (auto slot : blend->AllFixSpaceItem) {
        CarPtr car = CarStock::makeReward(slot->SelfCarType);
        // The price is set before `keep`, so the car enters the stock with it.
        car->BuyPrice = GameData::CarReallyPrice(car->Type);
        CarStock::keep(car);
        // Has to be set first, as the call below is given the car but not the slot.
        GameCarKingBlendPopup::SelectIndex = slot->SelfIndex;
        blend->SetCarBlendCarSpace(car);
        playSound("_Sounds/effect_pop");
        co_await seconds(popupTime);
    }
}

Routine KingCarLessons::admire() {
    // A popup closed in the middle of the effect ends the wait too; otherwise it would never end.
    co_await until([this] { return !blend || !blend->InEffect; });
    co_await gone(say({"txt_ftue_dialog_70050"}, place, Stand::low));
    if (blend) co_await handOn(blend->WatchBtn, handBeside, radius);
    // The hand only waits for the tap, so the key is pressed here. If the popup is gone, the
    // callers still store `over`.
    if (blend) blend->ClickChildBtn("WatchBtn");
}
