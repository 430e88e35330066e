/*
 * Runs the test race from loading to driving. StartGame is a coroutine that leads through it in
 * order: spawn the cars, wait for their bodies and the loading, count down, release everyone.
 * After that the physics step moves the race, while each frame feeds the player's inputs to the
 * first racer and refreshes the figures. The race's racers and AllCars grow together in spawn, so
 * an index means the same car in both, and index 0 is the player.
 */
#include "racing/run/run_scene.h"
#include "core/cars/car_stock.h"
#include "core/cars/special_cars.h"
#include "core/game_data.h"
#include "core/market/market.h"
#include "core/scene_id.h"
#include "framework/game/game_manager.h"
#include "framework/widgets/tip_message.h"
#include "racing/run/ai_player.h"
#include "racing/run/parameter_popup.h"
#include "racing/screens/controls.h"

COMPONENT(RaceTrackHandler);
COMPONENT(GameRunSceneManager);

namespace {
constexpr float rankEvery = 0.5f;

CarPtr makeComputerCar() {
    CarPtr car = CarStock::Make(SpecialCar::first);
    car->CarStar = Market::GetRandomCarStar(0, -1, -1);
    car->GetPrice = car->BuyPrice = GameData::CarReallyPrice(car->Type);
    return car;
}
}

RaceRules RaceTrackHandler::rules() const {
    return {.raceType = RaceType,
            .timerType = TimerType,
            .totalLaps = totalLaps,
            .continueAfterFinish = continueAfterFinish,
            .forceWrongwayRespawn = forceWrongwayRespawn};
}

void GameRunSceneManager::onCreate() {
    // Leaves before Instance and WaitSceneInit are touched.
    if (GameManager::restartsWithoutGame(*this)) return;
    Instance = this;
    // Stays set until StartGame has seen every car body built.
    GameManager::WaitSceneInit = true;
}

void GameRunSceneManager::onFirstFrame() {
    ZubBackEventService::AddListener(this);
    StartGame();
}

void GameRunSceneManager::onDestroy() {
    if (GameManager::Instance) GameManager::SetGlobalCameraState(true);
}

Routine GameRunSceneManager::StartGame() {
    ZubEvents::MoveCanvasAc("AllCanvas", false, 0);
    co_await nextFrame();
    // Without a current car race stays null, and everything that runs each frame or step has to
    // allow for that.
    if (GameData::CurCar) spawnCars();
    for (size_t car = 0; car < AllCars.size(); ++car) co_await AllCars[car]->CarHandler->built();
    // Cleared with or without cars, before the wait for the loading to end, so that the message
    // about a missing car is reached too.
    GameManager::WaitSceneInit = false;
    co_await GameManager::loadingOver();
    if (!race) {
        ZubTipMessage::Show("ui_race_no_car_named");
        co_return;
    }
    co_await seconds(0.1);
    co_await countDown();
    startRace();
}

void GameRunSceneManager::spawnCars() {
    race = &RundoTrackHandler::Instance->stage(RaceTrackHandler::Instance->rules());
    race->ranks.interval = rankEvery;
    std::vector<flat::Pose> freeSlots = race->course.grid;
    // Keeps the front of the grid only: of eight slots four remain, for the player and three
    // computer cars. A grid of three gives just two computer cars. At least one slot is needed, as
    // the player is spawned without a check.
    freeSlots.resize(std::min<size_t>(freeSlots.size(), AiAmount + 1));

    const std::string& type = GameData::CurCar->Type;
    // The player must be spawned first, since the rest of the class takes racers[0] for the
    // player.
    spawn(GameData::CurCar, formatText("PlayerCar({0})", type), freeSlots);
    Racer& player = *race->racers[0];
    player.IsPlayer = true;
    player.CarCtrl.nitroCapacity = 1;
    ComCarParaments::applyShipped(type, player.CarCtrl);
    CarCamera->follow(player.CarCtrl, race->course.line);
    // Ends because each spawn takes one slot out of freeSlots.
    for (int number = 1; !freeSlots.empty(); ++number) {
        DrivenCar& car = spawn(makeComputerCar(), formatText("AiCar_{0}_({1})", number, type), freeSlots);
        car.node().add<RaceAiPlayer>()->drive(*race->racers.back(), *race);
    }
    inputs = {SteerCurve, MoveDirCurve};
    listenToRace();
}

DrivenCar& GameRunSceneManager::spawn(const CarPtr& record, const std::string& name,
                                      std::vector<flat::Pose>& freeSlots) {
    auto slot = freeSlots.begin() + world().random.whole(0, int(freeSlots.size()));
    auto& racer = race->add<TrackRaceGame::RaceStatistics>(figuresOf(*record), *slot);
    // Erased after add has read the slot, since erasing makes the iterator invalid. Without it two
    // cars could start in one place.
    freeSlots.erase(slot);
    AllCars.push_back(DrivenCar::create("_Car/RunCar", Cars, {.car = record}, racer.CarCtrl));
    AllCars.back()->node().name = name;
    return *AllCars.back();
}

// Finds the car by the index its racer has in the race; null if the racer is not among them.
Ref<Node> GameRunSceneManager::nodeOf(const Racer& racer) const {
    for (size_t index = 0; index < AllCars.size(); ++index)
        if (race->racers[index].get() == &racer) return &AllCars[index]->node();
    return nullptr;
}

void GameRunSceneManager::listenToRace() {
    race->onNewLap = [this](Racer& racer) {
        // The last lap is announced as it begins: with three laps, when the lap number becomes 3.
        bool isLast = racer.lap == race->rules.totalLaps && !race->rules.infiniteLaps();
        if (racer.IsPlayer && isLast && RaceTrackHandler::Instance->showRaceInfoMessages)
            ZubTipMessage::Show("ui_race_last_round");
    };
    race->onFinish = [this](Racer& racer) {
        if (racer.IsPlayer) RaceTrackHandler::Instance->raceCompleted = true;
        if (!race->rules.continueAfterFinish) racer.CarCtrl.controllable = false;
    };
    race->onTouch = [this](Racer& one, Racer& other) {
        // The player's car has no RaceAiPlayer, so only computer drivers hear of a touch, each
        // with the node of the other car.
        if (auto driver = nodeOf(one)->find<RaceAiPlayer>()) driver->onCollision(nodeOf(other));
        if (auto driver = nodeOf(other)->find<RaceAiPlayer>()) driver->onCollision(nodeOf(one));
    };
}

// Each word shows for 0.8 s with 0.2 s of blank between words, so the four take 3.8 s. StartGame
// awaits it, and the cars are released only afterwards.
Routine GameRunSceneManager::countDown() {
    static constexpr const char* words[] = {"3", "2", "1", "ui_race_go"};
    for (const char* word : words) {
        if (word != words[0]) co_await seconds(0.2);
        CountDownText->text = word;
        CountDownText->node().scale = vec3(5);
        // Shrinks from five times the size while the 0.8 s below already run.
        scaleTo(&CountDownText->node(), 1, 0.2f, Ease::quadIn);
        co_await seconds(0.8);
        CountDownText->text = "";
    }
}

void GameRunSceneManager::startRace() {
    // From here on onFrame passes the player's inputs to the car.
    MoveEnable = race->raceStarted = true;
    for (auto& racer : race->racers) racer->CarCtrl.controllable = true;
    for (auto& driver : Cars->findAll<RaceAiPlayer>()) driver->EnableRace = true;
    RaceUiControl::Instance->RegisterOpe();
    RundoTrackHandler::Instance->setStartLight({0, 1, 0});
}

void GameRunSceneManager::onPhysicsStep() {
    if (race) race->step(world().clocks.frame);
}

void GameRunSceneManager::onFrame() {
    // The pointer serves as a yes or no: the figures are hidden while there is no race.
    PlayerFigures->show(race);
    if (!race) return;
    // The parameter popup sets the clock's scale to 0; with no time passing, the inputs keep their
    // values until it closes.
    if (MoveEnable && world().clocks.frame > 0)
        inputs.step(RaceUiControl::Instance->heldKeys(), world().keys.held(RaceUiControl::brakeKey),
                    race->racers[0]->CarCtrl, world().clocks.frame);
    showFigures();
}

void GameRunSceneManager::showFigures() {
    const Racer& player = *race->racers[0];
    RankText->text = formatText("{0}/{1}", player.rank, race->ranks.totalRacers());
    LapText->text = player.finishedRace
                        ? "ui_race_result_title"
                        : formatText("{0} {1}/{2}", texts::of("ui_race_lap"), player.lap, race->rules.totalLaps);
    totalTimeText->text = player.totalRaceTime();
    CurSpeedText->text = formatText("{0:F0}km/h", std::abs(player.CarCtrl.currentSpeed()));
    RaceUiControl::Instance->showNitro(player.CarCtrl.nitroCapacity);
}

void GameRunSceneManager::ClickChildBtn(std::string pName) {
    if (pName == "BackBtn" && race) {
        // The car is let go and the controls are unregistered before the scene changes. Without a
        // race there is neither to undo.
        race->racers[0]->CarCtrl.controllable = false;
        RaceUiControl::Instance->UnRegisterOpe();
    }
    if (pName == "BackBtn" || pName == "SkipBtn") GameManager::EnterScene(SceneId::CarsSell);
    if (pName != "ParaBtn" || !race || GameManager::InLoading) return;
    auto editor = ZubDialogManager::CreatePopup<DebugCarParamentPopup>("_Popup/DebugCarParamentPopup", true);
    // Has to be set before the popup's ProcessStart, which takes a car of its own when this is
    // null. The pointer leads into the race, so applied numbers act on the running car.
    editor->CarCtrlV3 = &race->racers[0]->CarCtrl;
    editor->CarId = GameData::CurCar->Type;
}

bool GameRunSceneManager::ProcessBackKeyEvent() {
    ClickChildBtn("BackBtn");
    return true;
}
