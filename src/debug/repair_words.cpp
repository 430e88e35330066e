// The words with which scripts start and play repairs.
#include "core/cars/car_stock.h"
#include "core/market/market.h"
#include "core/tutorial_steps.h"
#include "debug/hands/hand.h"
#include "debug/script_names.h"
#include "engine/script/sight.h"
#include "framework/game/game_manager.h"
#include <regex>

namespace {
constexpr double longestTool = 240;  // seconds in which the slowest hand is done with any tool

Ref<GameRepairRoomManager> room() { return GameRepairRoomManager::Instance; }

/// "Rust", or with its places "SheetMetal:02" (for a wheel: which one).
OpePtr readOperation(ScriptLine& line) {
    // "SheetMetal:02" gives the places 0 and 2, and a bare "Rust" the place 0. "ChangeWheel:3"
    // gives the place 3 and also Index 3.
    const std::string word = line.word();
    const size_t colon = word.find(':');
    auto operation = OpeData::Make(ScriptLine(word.substr(0, colon)).valueOf<OpeType>("an operation"));
    const bool isWheel = operation->Type == OpeType::ChangeWheel;
    const std::string places = colon == word.npos ? "0" : word.substr(colon + 1);
    // The whole text must match, so an empty list as in "Rust:" fails too, and the loop below
    // meets nothing but digits.
    if (!std::regex_match(places, std::regex(isWheel ? "[0-3]" : "[0-2]+")))
        throw ScriptFailure("behind the colon of \"" + word + "\" stands " +
                            (isWheel ? "one wheel, 0 to 3" : "one place or more, each 0 to 2"));
    for (char digit : places) operation->PosList.push_back(digit - '0');
    if (isWheel) operation->Index = operation->PosList.front();
    return operation;
}

/// A car as it comes from the market: paid for, and in repair.
CarPtr readBoughtCar(ScriptLine& line) {
    CarPtr car = CarStock::makeReward(readCarType(line), -1, true);
    car->GetChanel = CarStock::bought;
    // Bought at three fifths of the real price, for instance 600 for a car worth 1000.
    car->BuyPrice = car->GetPrice = GameData::CarReallyPrice(*car) * 3 / 5;
    // Cleared so that the list holds just the operations that the line names; when it names none,
    // Init(true) sets the car up instead.
    car->AllOpeList.clear();
    if (line.atEnd()) car->Init(true);
    while (!line.atEnd()) car->AllOpeList.push_back(readOperation(line));
    car->InRepair = true;
    return car;
}

void startRepair(ScriptLine& line, ScriptPlayer& player) {
    bool launched = GameManager::GameEntered;
    player.run(launched ? "wait playing" : "boot");
    // The variant stands before the car type, as in "repair king 2 1012000 Rust", but can only be
    // looked up once the type is known. So its word waits in a line of its own, which is empty
    // when no king is asked for.
    ScriptLine king(line.accept("king") ? line.word() : "");
    CarPtr car = readBoughtCar(line);
    const int variant = king.atEnd() ? -1 : readKing(king, car->Type).TypeId;

    if (GameData::CurFtueStep == 0) GameData::CurFtueStep = TutorialStep::over;
    CarStock::keep(car);
    car->TrumpIndex = variant;
    RoomVisit::repair(car).prepare();
    player.run(launched ? "enter Repair" : "launch Repair");
}

// The words are tried in this order: "slow choppy" combines both, while "choppy slow" leaves
// "slow" unread for the caller's expectEnd(). "choppy" comes last because the other two replace
// the whole pace.
Hand::Pace readPace(ScriptLine& line) {
    Hand::Pace pace;
    if (line.accept("slow")) pace = {.speed = 0.4f, .wobble = 9};
    if (line.accept("fast")) pace = {.speed = 5};
    if (line.accept("choppy")) pace.framesPerMove = 3;
    return pace;
}

bool toolInHand() { return room() && room()->CurOpeBase && !room()->CurOpeBase->SelfOpe->IsFinished; }

/// Taps the guide's speech away meanwhile. False when no tool is left.
bool awaitTool(ScriptPlayer& player) {
    // Also settled when the room is finishing, or the wait would go on after the last tool.
    auto settled = [] { return toolInHand() || (room() && room()->finishing()); };
    for (int round = 0; !settled(); ++round) {
        // Each round lasts 6 frames, so it gives up after 301 rounds, or 1806 frames. The speech
        // is tapped every fifth round, 30 frames apart.
        if (round > 300) throw ScriptFailure("no repair tool comes");
        if (isShown("GameDialogPopup") && round % 5 == 0) player.tap(ui::screen().size / 2.0f);
        player.frames(6);
    }
    // The room exists here, since both ways of being settled ask for it.
    return !room()->finishing();
}

void liftFinger(ScriptPlayer& player) {
    // useTool() may stop in the middle of a stroke. This new hand has a condition that never tells
    // it to let go, so nothing cuts the release short.
    Hand(player, {}, [] { return false; }).release();
}

/// Until the operation is done or the time is up; the finger may still be down then.
void useTool(ScriptPlayer& player, Hand::Pace pace, double seconds) {
    // The tool may vanish when its operation is done, so it is tested before its operation is
    // looked at.
    auto tool = room()->CurOpeBase;
    double end = world().clocks.game + seconds;
    Hand hand(player, pace, [=] { return !tool || tool->SelfOpe->IsFinished || world().clocks.game >= end; });
    const auto& play = AnyToolHand::of(tool->SelfOpe->Type);
    try {
        // The loop has no end of its own: the hand throws LetsGo once the condition above holds.
        // Until then an operation that one play leaves undone is played again, with the finger
        // lifted first.
        while (true) {
            hand.release();
            hand.wait(0);
            play(*tool, hand);
        }
    } catch (Hand::LetsGo) {
    }
}

void finishTool(ScriptPlayer& player, Hand::Pace pace) {
    auto tool = room()->CurOpeBase;
    // Held apart from the tool, so that the result can still be read when the tool is gone.
    OpePtr operation = tool->SelfOpe;
    useTool(player, pace, longestTool);
    liftFinger(player);
    if (operation->IsFinished) return;
    throw ScriptFailure(formatText("the tool {0} does not finish; it stands at step {1}", nameOf(operation->Type),
                                   tool ? tool->CurStep : 0));
}

void playTool(ScriptLine& line, ScriptPlayer& player) {
    Hand::Pace pace = readPace(line);
    std::optional<float> duration;
    if (line.accept("for")) duration = line.seconds();
    line.expectEnd();
    if (!awaitTool(player)) throw ScriptFailure("no operation is left");
    // With a duration the tool may stay unfinished and the finger down, so a script can look at
    // the middle of a stroke. Without one, an unfinished tool fails the script.
    if (duration) useTool(player, pace, *duration);
    else finishTool(player, pace);
}

void finishRepair(ScriptLine& line, ScriptPlayer& player) {
    Hand::Pace pace = readPace(line);
    line.expectEnd();
    while (awaitTool(player)) finishTool(player, pace);
}

const ScriptWord words[] = {{"repair", startRepair}, {"play tool", playTool}, {"finish repair", finishRepair}};

const ScriptCondition toolCondition("tool", [](ScriptLine& line) {
    const auto type = line.valueOf<OpeType>("an operation");
    std::optional<int> step;
    if (line.accept("step")) step = line.whole();
    // The tool must have started, not just be in hand. Without "step" any step will do.
    return Condition{[=] {
        auto tool = room() ? room()->CurOpeBase : nullptr;
        return tool && tool->SelfOpe->Type == type && tool->started() && (!step || tool->CurStep == step);
    }};
});
}
