// The words with which scripts let the trader play, and time him.
#include "core/scene_id.h"
#include "core/tutorial_steps.h"
#include "debug/trader/trader.h"
#include "framework/game/game_manager.h"
#include "market/buy_scene.h"
#include "messages/phone.h"
#include "repair/room.h"
#include "repair/tool.h"
#include <cstdio>

namespace {
// Finds the popup anywhere in the list, not just in front.
bool isOpen(const std::string& popup) {
    return std::ranges::any_of(ZubDialogManager::existPopupList(),
                               [&](auto& each) { return each->node().name == popup; });
}

/// Books every frame to what the player is busy with, by the names of `[time]` in the economy's model; the empty name
/// takes what is not timed.
class Stopwatch : public ScriptStage {
public:
    explicit Stopwatch(ScriptStage& stage) : stage(stage) {}
    DateTime& clockAtLaunch() override { return stage.clockAtLaunch(); }

    // The activity is judged after the frame has been played, so a frame that opens a popup is
    // already booked to it. begins must be asked in each frame, since it also stores the counters,
    // and last may change only after that.
    void playFrame() override {
        stage.playFrame();
        std::string doing = activity();
        seconds[doing] += World::frameLength;
        if (begins(doing)) ++times[doing];
        last = doing;
    }

    void print() const {
        // Prints an average: 90 seconds in the room over 3 times give 30.0 s. An activity that
        // took time but was never counted is left out. The lookup in seconds cannot miss, because
        // playFrame books the time before it counts.
        for (auto& [name, count] : times)
            if (!name.empty()) std::printf("time %s %.1f s, %d times\n", name.c_str(), seconds.at(name) / count, count);
    }

private:
    // The order decides where states overlap. An open chat goes before the scene behind it, and
    // the workshop is asked before the lesson steps, so repairs during a lesson are still timed.
    std::string activity() const {
        if (!GameManager::GameEntered) return "";
        if (GameData::CurFtueStep < TutorialStep::firstRepair) return "tutorial";
        if (auto phone = ComDialogPopup::Instance; phone && !phone->isAwayForJob()) return "chat";
        if (GameManager::inScene(SceneId::Repair)) return inWorkshop();
        if (Offers::isLessonStep(GameData::CurFtueStep)) return "";
        if (GameManager::inScene(SceneId::BuyScene)) return inMarket();
        if (isOpen("GameCurViewPopup")) return "market";
        bool inYard = GameManager::inScene(SceneId::CarsSell);  // and not in a race or the showroom
        if (!inYard || !GameData::FtueFinished()) return "";
        bool sells = isOpen("GameSellCarListPopup") || isOpen("GameCarSellTipsPopup");
        // The popups for selling belong to the yard's time, and so does loading; another popup
        // there makes it a claim.
        return ZubDialogManager::hasPopup() && !sells && !GameManager::InLoading ? "claim" : "yard";
    }

    static std::string inWorkshop() {
        if (Repair::CurSceneType != Repair::repair) return "";  // he tunes a car
        auto room = GameRepairRoomManager::Instance;
        // Time without a tool in use, or while the room is finishing, goes to the room itself;
        // otherwise to the tool by its type, such as op3 for type 3.
        if (!room || !room->CurOpeBase || room->finishing()) return "room";
        return formatText("op{0}", int(room->CurOpeBase->SelfOpe->Type));
    }

    static std::string inMarket() {
        auto market = GameBuySceneManager::Instance;
        if (!market || GameManager::InLoading || market->Buying) return "market";
        if (market->IsChange) return market->CanChangeCar ? "market" : "reroll";
        // One car with a report is enough, so the time after an inspection also counts as
        // inspecting for as long as that car is among the offers.
        bool hasReport = std::ranges::any_of(market->CurCarDatas, [](auto& car) { return car->IsECD; });
        return market->ECDIng || hasReport ? "inspect" : "market";
    }

    /// Does this frame count as one more time of its activity?
    bool begins(const std::string& doing) {
        // The market cannot be null for "inspect", since inMarket answers "market" without one.
        // Five activities count when their number rises; the rest count when he turns to them from
        // something else.
        auto market = GameBuySceneManager::Instance;
        if (doing == "inspect") return rises(doing, market->ECDIng);
        if (doing == "market") return rises(doing, GameBuySceneManager::EnterBuySceneCount);
        if (doing == "chat") return rises(doing, GameData::MixOrderFinishNum);
        if (doing == "room")
            return rises(doing, GameRepairRoomManager::Instance && GameRepairRoomManager::Instance->finishing());
        if (doing == "yard") return rises(doing, Market::AllCarSales());
        return doing != last;
    }

    // The first number seen is just a starting point: with 40 sales at the first look nothing
    // counts, and 41 later counts once. An inspection starts from 0 instead, so the first one
    // counts. The exchange stands before known so that the number is stored in either case.
    bool rises(const std::string& doing, int counter) {
        auto [before, isFirst] = counters.try_emplace(doing, 0);
        bool known = !isFirst || doing == "inspect";
        return std::exchange(before->second, counter) < counter && known;
    }

    ScriptStage& stage;
    std::map<std::string, double> seconds;
    std::map<std::string, int> times, counters;
    std::string last;
};

// Without a pace word he is hasty.
Trader::Pace readPace(ScriptLine& line) {
    if (line.accept("clumsy")) return Trader::clumsy;
    return line.accept("quick") ? Trader::quick : Trader::hasty;
}

void trade(ScriptLine& line, ScriptPlayer& player) {
    // The time is checked between moves, so the last move may run past the end.
    double end = world().clocks.real + line.seconds();
    Trader::Pace pace = readPace(line);
    line.expectEnd();
    Stopwatch stopwatch(player.stage);
    // Plays through the stopwatch, so that the trader's frames get timed, and shares the progress
    // of the script's own player. The trader keeps a reference to it, so it must be declared
    // before him.
    ScriptPlayer timedPlayer(stopwatch, player.progress);
    Trader trader(timedPlayer, pace, world().random.whole(0, 1000));
    while (world().clocks.real < end) trader.move();
    stopwatch.print();
}

const ScriptWord tradeWord("trade", trade);
}
