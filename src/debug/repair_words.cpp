// The words with which scripts start and play repairs.
#include "core/cars/car_stock.h"
#include "core/market/market.h"
#include "core/tutorial_steps.h"
#include "debug/hands/hand.h"
#include "engine/script/sight.h"
#include "framework/game/game_manager.h"

namespace {
constexpr double longestTool = 240;  // seconds in which the slowest hand is done with any tool

Ref<GameRepairRoomManager> room() { return GameRepairRoomManager::Instance; }

/// "Rust", or with its places "SheetMetal:02" (for a wheel: which one).
OpePtr readOperation(ScriptLine& line) {
    std::string word = line.word();
    size_t colon = word.find(':');
    auto operation = OpeData::Make(OpeType::None);
    if (!fromText(word.substr(0, colon), operation->Type)) throw ScriptFailure("there is no operation " + word);
    for (char digit : colon == word.npos ? "0" : word.substr(colon + 1)) operation->PosList.push_back(digit - '0');
    if (operation->Type == OpeType::ChangeWheel) operation->Index = operation->PosList.front();
    return operation;
}

/// A car as it comes from the market: owned, paid for, and in repair.
CarPtr boughtCar(ScriptLine& line) {
    std::string type = line.word();
    if (!GameData::AllCarConfigurationDic.find(type)) throw ScriptFailure("there is no car of type " + type);
    CarPtr car = CarStock::makeReward(type, -1, true);
    car->GetChanel = CarStock::bought;
    car->BuyPrice = car->GetPrice = GameData::CarReallyPrice(*car) * 3 / 5;
    car->AllOpeList.clear();
    if (line.atEnd()) car->Init(true);
    while (!line.atEnd()) car->AllOpeList.push_back(readOperation(line));
    car->InRepair = true;
    CarStock::keep(car);
    return car;
}

void startRepair(ScriptLine& line, ScriptPlayer& player) {
    bool launched = GameManager::GameEntered;
    player.run(launched ? "wait playing" : "boot");
    if (GameData::CurFtueStep == 0) GameData::CurFtueStep = TutorialStep::over;
    int variant = line.accept("king") ? line.whole() : -1;
    CarPtr car = boughtCar(line);
    car->TrumpIndex = variant;
    RoomVisit::repair(car).prepare();
    player.run(launched ? "enter Repair" : "launch Repair");
}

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
    auto settled = [] { return toolInHand() || (room() && room()->finishing()); };
    for (int round = 0; !settled(); ++round) {
        if (round > 300) throw ScriptFailure("no repair tool comes");
        if (isShown("GameDialogPopup") && round % 5 == 0) player.tap(ui::screen().size / 2.0f);
        player.frames(6);
    }
    return !room()->finishing();
}

void liftFinger(ScriptPlayer& player) {
    Hand(player, {}, [] { return false; }).release();
}

/// Until the operation is done or the time is up; the finger may still be down then.
void useTool(ScriptPlayer& player, Hand::Pace pace, double seconds) {
    auto tool = room()->CurOpeBase;
    double end = world().clocks.game + seconds;
    Hand hand(player, pace, [=] { return !tool || tool->SelfOpe->IsFinished || world().clocks.game >= end; });
    const auto& play = AnyToolHand::of(tool->SelfOpe->Type);
    try {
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
    OpePtr operation = tool->SelfOpe;
    useTool(player, pace, longestTool);
    liftFinger(player);
    if (operation->IsFinished) return;
    throw ScriptFailure(formatText("the tool {0} does not finish; it stands at step {1}", nameOf(operation->Type),
                                   tool ? tool->CurStep : 0));
}

void playTool(ScriptLine& line, ScriptPlayer& player) {
    Hand::Pace pace = readPace(line);
    if (!awaitTool(player)) throw ScriptFailure("no operation is left");
    if (line.accept("for")) return useTool(player, pace, line.number());
    finishTool(player, pace);
}

void finishRepair(ScriptLine& line, ScriptPlayer& player) {
    Hand::Pace pace = readPace(line);
    while (awaitTool(player)) finishTool(player, pace);
}

const ScriptWord words[] = {{"repair", startRepair}, {"play tool", playTool}, {"finish repair", finishRepair}};

const ScriptCondition toolCondition("tool", [](ScriptLine& line) {
    OpeType type = readOperation(line)->Type;
    std::optional<int> step;
    if (line.accept("step")) step = line.whole();
    return Condition{[=] {
        auto tool = room() ? room()->CurOpeBase : nullptr;
        return tool && tool->SelfOpe->Type == type && tool->started() && (!step || tool->CurStep == step);
    }};
});
}
