/*
 * Plays the game by looking at the screen, picking one move and carrying it out. The choice works
 * down from loading screens through popups to the current scene and comes back as a closure, empty
 * when he can just wait. Nothing is touched until that closure runs, so a choice can be dropped.
 * The helpers at the end build these closures and pass emptiness on, which lets callers try one
 * wish after another. The whims in plan steer the choices until setOut draws new ones, while
 * lastPopup and movesInPopup limit how long he keeps trying in one popup.
 */
#include "debug/trader/trader.h"
#include "core/game_data.h"
#include "core/scene_id.h"
#include "engine/script/sight.h"
#include "framework/game/game_manager.h"
#include "framework/guide/speech_popup.h"
#include "market/buy_scene.h"
#include "market/levels/level_cards.h"
#include "messages/phone.h"
#include "racing/lobby/lobby.h"
#include "refit/kings/blend_popup.h"
#include <ranges>

namespace {
constexpr int framesOfAGlance = 6, offersInMarket = 3;
constexpr int mostMovesInPopup = 12;  // then he gives up and leaves it
constexpr int mostWaitsInPopup = 6;   // for its keys, which may come after a long show

/// What leads from the yard to gifts, goals, events and the shop.
constexpr const char* errands[] = {"TaskBtn",
                                   "DailyBtn",
                                   "MainStoreBtn",
                                   "CarKingBtn",
                                   "CoinTaskBtn",
                                   "SaleBtn",
                                   "GiftBtn",
                                   "Launcher",
                                   "HungryBtn",
                                   "Statue",
                                   "Game20220222Btn/KeyLook",
                                   "Game20220501TaskBtn/KeyLook",
                                   "Game2022WorkerCallBtn/KeyLook",
                                   "GameOlympicWinterGameBtn/KeyLook",
                                   "GameGoldenLandoverBtn/KeyLook"};

/// The keys that answer a popup, the first that he can reach. They may still be to come.
const std::map<std::string, std::vector<std::string>> answers{
    {"GameFtueHandPopup", {"TipBtn"}},
    {"GameGotoRepairPopup", {"GoToBtn", "BtnRv"}},
    {"GameEvaluatePopup", {"EndRepairBtn"}},
    {"GameSellCarListRefitTipsPopup", {"SellBtn"}},
    {"GameRefitCarListPopup", {"SelectBtn"}},
    {"GameCarSellTipsPopup", {"BtnRv"}},
    {"GameUsedFiveStarCardTipPopup", {"AgreeBtn"}},
    {"GameCurrencyNotEnoughPopup", {"RvBtn"}},
    {"GameCurLevelUpgradePopup", {"BtnRv", "GetBtn"}},
    {"GameOfflinePopup", {"BtnRv", "GetBtn"}},
    {"RaceRewardPopup", {"DoubleBtn"}},
    {"ComDialogLeavePopup", {"YesBtn"}},
    {"GameCarKingBlendSurePopup", {"YesBtn"}},
    {"ComDialogLeavePopup_Order", {"NoBtn"}},
    {"ComDialogLeavePopup_Story", {"YesBtn"}},
    {"GameRefitConformPopup", {"BtnYes"}},
    {"GameRefitLeaveMessagePopup", {"YesBtn"}},
    {"GameLotteryRewardPopup", {"OkBtn"}},
    {"GameDissolveTipsPopup", {"DissolveBtn", "RefuseDissolveBtn"}},
    {"GameMixGetRewardPopup", {"CollectBtn"}},
    {"TestStoreDialog", {"PayBtn", "OkBtn"}},
    {"SaveFailsPopup", {"OkBtn"}},
    {"GameModelWorker2022Popup", {"GoBtn"}},
    {"GameCoinCarTaskPopup", {"BtnRv", "GoCurBtn"}},
    {"GameCarSalePopup", {"BtnRv", "GoCurBtn"}},
};

/// Where he takes whatever is due, and leaves when there is nothing more.
const std::map<std::string, std::vector<std::string>> claims{
    {"GameTaskSystemPopup", {"Btnx2Rv", "GetBtn", "BtnRv", "Tab_1/AchiTaskPoint"}},
    {"GameMixRewardPopup", {"GetBtn", "TabRedPoints[0]", "TabRedPoints[1]", "TabRedPoints[2]", "TabRedPoints[3]"}},
    {"Game20220222GamePopup", {"GetBtn"}},
    {"Game20220501TaskPopup", {"GetBtn", "RvBtn"}},
    {"Game2022WorkerCallPopup", {"GetBtn"}},
    {"GameOlympicWinterGamePopup", {"ViewBtn", "GoBtn"}},
    {"GameGiftPopup", {"BtnRv"}},
};

/// What has stepped aside for a job, as the phone does, and the panels of a tool are not in the player's way.
Ref<ZubPopupBase> popupInTheWay() {
    // When several popups qualify, the one listed last wins.
    for (auto& popup : ZubDialogManager::existPopupList() | std::views::reverse)
        if (popup->scaleParent->active() && !popup->node().name.starts_with("MiniGame")) return popup;
    return nullptr;
}
}

// The first choice is never run. It tells whether there is anything to do and, through reads, how
// long he takes over it; the second, made after that time, is carried out. Since once and setOut
// change the plan inside the closure they return, dropping the first choice leaves those whims as
// they were.
void Trader::move() {
    if (choose()) {
        // Must use reads before the second choose clears it. Before a speech a clumsy player takes
        // 1.8 + 3 = 4.8 seconds, a quick one 0.5 + 1 = 1.5 and a hasty one none.
        player.pass(pace.thinking + (reads ? pace.reading : 0));
        if (Move chosen = choose()) {  // the screen may have changed meanwhile
            ++movesInPopup;
            chosen();
        }
    }
    // Passes even when there was no move, so that a caller's loop gives the game frames in which
    // to change.
    player.frames(framesOfAGlance);
}

// The constructor draws the first plan while skipShare is still 0, so a share set afterwards
// counts from the next plan on.
void Trader::makePlan() {
    // Relies on whole leaving out its upper end, as the index into errands below does too. So
    // oneIn(3) is true for 0 and false for 1 and 2.
    auto oneIn = [this](int count) { return chance.whole(0, count) == 0; };
    // The initialisers run from top to bottom, so a draw added in the middle changes what the
    // later fields get from the same seed. Fields set to plain true are not left to chance: they
    // allow a thing once per plan.
    plan = {.chats = oneIn(3),
            .hurriesSale = oneIn(2),
            .skipsRepair = chance.share() < skipShare,
            .rerolls = oneIn(2),
            .buysPlace = oneIn(4),
            .visitsShowroom = oneIn(6),
            .collects = oneIn(2),
            .firstOffer = chance.whole(0, offersInMarket),
            .inspections = thinks() ? offersInMarket : chance.whole(0, offersInMarket + 1),
            .order = chance.whole(0, 100),
            .errand = errands[chance.whole(0, std::size(errands))],
            .runsErrand = oneIn(2),
            .visitsBarn = oneIn(8),
            .widensBarn = true,
            .opensPlace = true,
            .paysPlace = true,
            .tunes = oneIn(2),
            .spends = oneIn(4),
            .opensBox = oneIn(2),
            .melts = oneIn(2),
            .looksAtKing = oneIn(4),
            .races = oneIn(20),
            .racesIfReady = oneIn(3),
            .racesForFun = oneIn(4)};
}

Trader::Move Trader::choose() {
    // Cleared first, so that the reading time for an earlier speech is not added to a later tap.
    reads = false;
    if (!ui::takesTouches() || !ZubEvents::enableUiTouch) return {};
    if (GameManager::InLoading || !GameManager::GameEntered) return tapFirst({"StartBtn", "GameCADPAPopup/CloseBtn"});
    // A popup goes before the scene behind it. While it takes no input the move is empty, so he
    // waits and does not touch what lies behind.
    if (auto popup = popupInTheWay()) return popup->scaleParent->takesInput ? inPopup(*popup) : Move();
    if (GameManager::inScene(SceneId::CarsSell)) return inYard();
    if (GameManager::inScene(SceneId::BuyScene)) return inMarket();
    if (GameManager::inScene(SceneId::Repair)) return inWorkshop();
    if (GameManager::inScene(SceneId::CarRace)) return inRace();
    if (GameManager::inScene(SceneId::CarsPort)) return inShowroom();
    return say("back");
}

// Speeches, the phone and the cards settle the matter at once, even with an empty move. For the
// others an empty move means that nothing is left to do here, and leads on to the closing keys.
Trader::Move Trader::inPopup(ZubPopupBase& popup) {
    // The count, raised in move, starts again when a different popup comes up.
    if (lastPopup.get() != &popup) movesInPopup = 0;
    lastPopup = &popup;
    const std::string& name = popup.node().name;
    if (auto speech = popup.node().find<GameDialogPopup>()) {
        reads = speech->CurState == GameDialogPopup::waitingForTap;
        return tapFirst({reads ? "BgBtn" : "HandBtn"}, name);
    }
    if (auto phone = popup.node().find<ComDialogPopup>()) return onPhone(*phone);
    if (auto cards = popup.node().find<GameCurViewPopup>()) return onCards(*cards);
    auto market = GameBuySceneManager::Instance;
    // Has to come before the table of answers, which would say YesBtn to this same popup and leave
    // the offer he means to pay for.
    if (name == "ComDialogLeavePopup" && market && !market->Buying && paysForOffer())
        return tapFirst({"NoBtn"}, name);  // a stray back key

    if (movesInPopup < mostMovesInPopup) {
        // Waiting counts as a move too. If no listed key can be reached, he waits until six moves
        // are used up, then falls through to the closing keys.
        if (auto keys = answers.find(name); keys != answers.end()) {
            if (Move answer = tapFirst(keys->second, name)) return answer;
            if (movesInPopup < mostWaitsInPopup) return say("wait 1");
        }
        auto dues = claims.find(name);
        // A whim given to once here ends with its tap. If the popup is still there at the next
        // look, the move is empty and he closes it.
        Move move = dues != claims.end()                 ? tapFirst(dues->second, name)
                    : name == "GameSellCarListPopup"     ? inSellList()
                    : name == "GameCarBarnListAllPopup"  ? inBarn()
                    : name == "GameSellCarPortLockPopup" ? once(plan.paysPlace, tapFirst({"MoneyUnLockBtn"}, name))
                    : name == "GameCarBarnShowCarPopup"
                        ? once(plan.tunes, tapFirst({"GotoRefitBtn", "GotoShowBtn"}, name))
                    : name == "GameCarKingListPopup" ? amongKings()
                    : name == "GameLotteryPopup"     ? atPartsBoxes()
                    : name == "GameStorePopup"       ? inShop()
                                                     : Move();
        // These two are known by a component instead of a name, and their move replaces whatever
        // the name gave, even by an empty one.
        if (auto blend = popup.node().find<GameCarKingBlendPopup>()) move = atBlend(*blend);
        if (auto lobby = popup.node().find<GameDriveCarSelectPopup>()) move = inLobby(*lobby);
        if (move) return move;
    }
    // A bill, for one, that he cannot pay while there are no more videos: the chat below would ask for it for ever.
    if (movesInPopup >= mostMovesInPopup) hopelessPhone = ComDialogPopup::Instance;
    // Tried in the popup first; the back command serves when none of these keys can be reached.
    Move close = tapFirst({"CloseBtn", "ThanksBtn", "TipBtn"}, name);
    return close ? close : say("back");
}

// No point gives an empty move, which callers take as a sign to try something else.
Trader::Move Trader::tap(std::optional<vec2> point) {
    if (!point) return {};
    return [this, point] { player.tap(*point); };
}

Trader::Move Trader::hold(vec2 point) {
    return [this, point] {
        player.press(point);
        player.pass(1);
        player.release();
    };
}

// The order of the keys is their priority. With the holder GameOfflinePopup,
// "GameOfflinePopup/BtnRv" is tried first, and "GameOfflinePopup/GetBtn" when that has no point to
// touch. Without a holder the key is looked up by itself.
Trader::Move Trader::tapFirst(const Names& keys, const std::string& holder) {
    for (const std::string& key : keys)
        if (auto point = pointToTouch(objectsNamed(holder.empty() ? key : holder + "/" + key))) return tap(point);
    return {};
}

// Revealing is a move of its own, without a tap. The tap follows at a later choice, when the thing
// can be touched.
Trader::Move Trader::reach(const RefList<Node>& things) {
    if (things.empty()) return {};
    if (Move touch = tap(pointToTouch(things))) return touch;
    return [thing = things.front()] { ui::reveal(*thing); };
}

// The closure keeps a reference to the whim, so it must be given a field that outlives it, such as
// one of plan. The whim is cleared before the move runs; the other way round, it would overwrite a
// plan drawn by that move.
Trader::Move Trader::once(bool& whim, Move move) {
    if (!whim || !move) return {};
    return [&whim, move] {
        whim = false;
        move();
    };
}

// The whim ends with a real tap. While nothing can be touched yet, reach brings the first thing
// into view and leaves the whim standing for the next choice.
Trader::Move Trader::reachOnce(bool& whim, const RefList<Node>& things) {
    Move touch = once(whim, tap(pointToTouch(things)));
    return touch || !whim ? touch : reach(things);
}

// The new plan is drawn after the first step, and not at all if that step is empty. So a key out
// of reach does not cost him his present whims.
Trader::Move Trader::setOut(Move first) {
    if (!first) return {};
    return [this, first] {
        first();
        makePlan();
    };
}

Trader::Move Trader::say(const std::string& line) {
    return [this, line] { player.run(line); };
}
