/*
 * Runs the refuelling of cars in the yard, from a car's arrival to its thanks and departure.
 * `CurRecord.CurState` names the step: `stepCar` acts on it in each frame, and `ChangeState`
 * prepares the next step and stores the record, so that a later session goes on from there.
 * Station, car and tap signs belong to the yard and are made anew when missing, while the paths
 * and the record stay with this controller. `MoveCameState` carries wishes for the camera to
 * `onLateFrame`, the only place here that moves it.
 */
#include "events/refuel/control.h"
#include "core/draws.h"
#include "core/zub_keys.h"
#include "engine/space/surface.h"
#include "events/in_yard.h"
#include "framework/guide/guide_turn.h"
#include "framework/sound/sound_manager.h"
#include "selling/sell_yard.h"
#include <algorithm>

COMPONENT(Game2022WorkerCallControl);

namespace {
using enum RefuelEvent::CarState;
using TapUi = Game2022WorkerCallTapUi;

constexpr float handDelay = 3;     // seconds without a finger on the pump
constexpr float farOutside = -42;  // along the road; until there a car drives on for whoever only glances aside

bool hasCharge() { return ZubKeys::GetPower(RefuelEvent::PowerKey) > 0; }

/// From the rear axle to the front one, which rounds the path's corners.
vec3 directionOn(GamePathData& path) {
    constexpr float halfWheelbase = 0.9f;
    auto pointAt = [&](float ahead) {
        // The clamp keeps both axles on the path. At its start they stand at 0 and 0.9 instead of
        // 1.8 apart, which still gives a direction.
        return path.GetPoint(std::clamp(path.CurLength + ahead, 0.0f, path.PathLength));
    };
    return pointAt(halfWheelbase) - pointAt(-halfWheelbase);
}

template<class Thing> void discard(Ref<Thing>& thing) {
    // The reference is emptied before the object goes, and an empty one is left alone, so
    // discarding twice does no harm.
    if (auto old = std::exchange(thing, nullptr)) {
        if constexpr (std::is_same_v<Thing, Node>) old->destroy();
        else old->node().destroy();
    }
}
}

void Game2022WorkerCallControl::onCreate() {
    Instance = this;
    readPaths();
    CurRecord = readRecord();
    SellYard::OnScreenPressAc.add(this, &Game2022WorkerCallControl::OnScreenPressEvent);
    SellYard::ShowSellTip.add(this, [this] {
        // While the car holds the camera, a sell tip takes precedence. The refusal lasts until the
        // car leaves, the station is rebuilt, or something at the pump asks for the camera again.
        if (holdsCamera()) MoveCameState = Glide::declined;
    });
    progressChanged.add(this, &Game2022WorkerCallControl::CheckRedPoint);
    CheckRedPoint();
}

void Game2022WorkerCallControl::onDestroy() {
    for (Ref<Node>* thing : {&station, &PowerbarBar, &CarHandler, &InStationTipUi}) discard(*thing);
    discard(CarTapUi);
    if (auto yard = GameCarsSellManager::Instance) yard->View->moveTimer = YardCamera::idleSeconds;
}

void Game2022WorkerCallControl::readPaths() {
    // The template only lends its points. `Path` values index the result, so the order of its
    // children has to match them.
    Ref<Node> paths = createTemplate("Game2022WorkerCallPath", nullptr);
    for (Node* path : paths->childList()) {
        std::vector<vec3> points;
        for (Node* point : path->childList()) points.push_back(worldPosition(point));
        CarPaths.emplace_back(std::move(points));
    }
    paths->destroy();
    // Kept apart, because each entry replaces the first point of its path.
    comesFrom = CarPaths[entry].GetPoint(0);
}

void Game2022WorkerCallControl::CheckRedPoint() {
    ProgressText->text = progressText();
    RedPointUi->show(isPrizeDue());
    KeyLook->show(TargetGld.GainState() <= 0);
}

void Game2022WorkerCallControl::onFrame() {
    // A wish for the camera lasts one frame: the step that still wants it asks again below, before
    // `onLateFrame` acts on it. `arrived` and `declined` are not touched and stay.
    if (MoveCameState == Glide::asked) MoveCameState = Glide::idle;
    auto yard = GameCarsSellManager::Instance;
    if (!yard) return;
    furnishYard(*yard);
    if (CarHandler) stepCar();
    animatePump();
}

void Game2022WorkerCallControl::furnishYard(GameCarsSellManager& yard) {
    // The station hangs below the yard, so a new yard comes without one. That makes it the sign to
    // start the camera and the foreseen journey afresh.
    if (!station) {
        station = createTemplate("_Events/FuelStation", &yard.node());
        hungNozzle = station->findNode("HungNozzle");
        cameraFocus = station->findNode("CameraFocus");
        PowerbarBar = createTemplate("Game2022WorkerCallProgress", station);
        MoveCameState = Glide::idle;  // a car at the pump draws the camera there again
        journey.clear();              // one that was on its way drives on
    }
    // Without a charge no car is made. One that exists already stays, hidden in `PrepareCar`,
    // until there is a charge again.
    if (CarHandler || !hasCharge()) return;
    CarHandler = createTemplate("Game2022WorkerCallCar", &yard.node());
    paintCar();
}

void Game2022WorkerCallControl::ChangeState(CarState state) {
    CurRecord.CurState = state;
    // The foreseen points belong to the path of the state before.
    journey.clear();
    if (state == Enter) {
        paintCar();
        auto way = CarPaths[entry].RecordlVecs;
        // Measured from the stored first point and not from the current one, or the start would
        // wander further with each car.
        way.front() = GameCarsSellManager::Instance->View->outOfSight(comesFrom);
        CarPaths[entry].Init(std::move(way));
    } else if (state == ToStation) {
        CurRecord.FtueStep = 1;
        discard(CarTapUi);
        CarPaths[toStation].ResetAtStart();
    } else if (state == OutStation) {
        endRefuel();
    }
    // Written last, so that what the branches changed in the record is stored together with the
    // new state.
    writeRecord(CurRecord);
}

void Game2022WorkerCallControl::stepCar() {
    // An entering car stays hidden until it has moved, since its node may still stand somewhere
    // else.
    const bool isYetToCome = CurRecord.CurState == Enter && CarPaths[entry].CurLength == 0;
    CarHandler->show(CurRecord.CurState != PrepareCar && !isYetToCome);
    switch (CurRecord.CurState) {
    case PrepareCar:
        if (hasCharge()) ChangeState(Enter);
        break;
    case Enter:
        if (!drive(entry)) ChangeState(WaitTap);
        break;
    case WaitTap:
        // A missing sign means that the car has just come, or that the yard or the session is new.
        // `showTarget` covers these alike.
        if (CarTapUi) break;
        showTarget(entry, TapUi::callsForFuel);
        CarTapUi->TapHander->TappedEvent.add(this, [this] { ChangeState(ToStation); });
        break;
    case ToStation:
        if (MoveCameState != Glide::declined) MoveCameState = Glide::asked;
        if (!drive(toStation)) ChangeState(InStation);
        break;
    case InStation: waitAtPump(); break;
    case OutStation:
        MoveCameState = Glide::idle;
        // Ends the trip early once the car is past -42 and out of the camera's view; otherwise it
        // drives to the end of the path.
        if (!drive(exit) || (CarHandler->position.x < farOutside &&
                             !GameCarsSellManager::Instance->View->seesCar(CarHandler->position)))
            ChangeState(PrepareCar);
        break;
    }
}

bool Game2022WorkerCallControl::drive(Path which) {
    GamePathData& path = CarPaths[which];
    // The frame of the arrival still returns true and puts the car on the last point; the next
    // call returns false, and `stepCar` changes the state.
    if (path.IsArriveEnd()) return false;
    if (journey.isEmpty()) foresee(path);
    if (journey.advance()) path.MoveBySpeed(CarMoveSpeed * world().clocks.frame);
    if (path.IsArriveEnd()) journey.clear();
    putCarOn(path);
    return true;
}

void Game2022WorkerCallControl::foresee(GamePathData path) {
    // The path is a copy, so running it ahead to its end in steps of one fixed frame leaves the
    // real car where it is.
    for (; !path.IsArriveEnd(); path.CurLength += CarMoveSpeed * float(World::frameLength))
        journey.add(path.GetPoint(path.CurLength), directionOn(path));
}

void Game2022WorkerCallControl::putCarOn(GamePathData& path) {
    CarHandler->position = path.GetPoint(path.CurLength);
    setWorldTurn(CarHandler, turnTowards(directionOn(path)));
}

void Game2022WorkerCallControl::paintCar() {
    fromText(CarColors.at(CurRecord.CarColor), CarHandler->findNode("Body")->find<Surface>()->colour);
}

void Game2022WorkerCallControl::showTarget(Path arrivedBy, TapUi::Look look) {
    GamePathData& path = CarPaths[arrivedBy];
    // Set by hand, because after a restart the car has not driven here and its path still stands
    // at the start.
    path.CurLength = path.PathLength;
    putCarOn(path);
    CarTapUi = create<TapUi>("Game2022WorkerCallTapUi", CarHandler->parent());
    CarTapUi->node().position = CarHandler->position;
    CarTapUi->InitUi(look);
}

void Game2022WorkerCallControl::waitAtPump() {
    constexpr float beyondTheEdge = -50;
    if (MoveCameState == Glide::idle) MoveCameState = Glide::asked;
    if (!CarTapUi) {
        showTarget(toStation, TapUi::atThePump);
        // Filling goes on where the record left it: a stored 37 becomes 0.37.
        CarTapUi->ProgressBar->SetProgress(float(CurRecord.OilPercent) / 100);
        m_HandTipTime = world().clocks.game + handDelay;
    }
    CarTapUi->HandTip->show(m_HandTipTime < world().clocks.game);

    if (!InStationTipUi) {
        InStationTipUi = createTemplate("Game2022WorkerCallTapTip", CarHandler->parent());
        InStationTipUi->position = CarPaths[toStation].GetPoint(0);
        InStationTipUi->findBelow<GameTappedHandler>()->TappedEvent.add(this, [this] { MoveCameState = Glide::asked; });
    }
    vec2 car = GameCarsSellManager::Instance->View->m_camera->toScreen(CarHandler->position);
    InStationTipUi->show(car.x < beyondTheEdge);

    // On the other side lies only lawn.
    bool strayed = car.x >= beyondTheEdge && glm::clamp(car, vec2(0), ui::screen().size) != car;
    // A finger on the screen, or a car in view, starts the waiting time again.
    if (!strayed || !ui::fingers().empty()) leadsBackAt = world().clocks.game + YardCamera::idleSeconds;
    else if (leadsBackAt < world().clocks.game) MoveCameState = Glide::asked;
}

void Game2022WorkerCallControl::OnScreenPressEvent(bool pPress) {
    constexpr float betweenSaves = 0.05f;
    // Cleared first, so that each early return below leaves the pump off; only a call that really
    // fills sets it again.
    m_PressGun = false;
    if (!pPress || !CarTapUi || CurRecord.CurState != InStation) return;
    if (!GameCarsSellManager::Instance->takesTaps() || !CarTapUi->isUnderFinger()) return;
    GameProgressBar& tank = *CarTapUi->ProgressBar;
    // Leaves on the call after the one that filled the tank. It has to return at once, because the
    // change destroys the sign that `tank` belongs to.
    if (tank.FillPercent >= 1) return ChangeState(OutStation);

    tank.SetProgress(tank.FillPercent + ProgressFillSpeed * world().clocks.frame);
    // Cut to whole percents, 0.379 to 37, so a resumed tank may start slightly lower than it was.
    CurRecord.OilPercent = int(tank.FillPercent * 100);
    // The tank grows with each call, but the record is written at most once per 0.05 seconds of
    // game time.
    if (m_Timer < world().clocks.game) {
        m_Timer = world().clocks.game + betweenSaves;
        writeRecord(CurRecord);
    }
    m_PressGun = true;
    m_HandTipTime = world().clocks.game + handDelay;
}

void Game2022WorkerCallControl::animatePump() {
    bool serves = CarTapUi && CarTapUi->CurType == TapUi::atThePump;
    hungNozzle->show(!serves);
    if (serves) CarTapUi->tiltNozzle(m_PressGun);
    // The exchange gives the state of the last frame, so the looped sound is started or stopped
    // only when it changes.
    if (std::exchange(pumpSounds, m_PressGun) == m_PressGun) return;
    if (m_PressGun) ZubSoundManager::PlayOnTarget(station, "events/fuel_pump", SoundLayer::Main, true);
    else ZubSoundManager::StopOnTarget(station);
}

void Game2022WorkerCallControl::endRefuel() {
    constexpr vec2 beforeTheCar{0, -130};
    // `finishRefuel` settles the cash before it is shown, and the place is taken while the car
    // still stands at the pump.
    showCashDrop(finishRefuel(CurRecord), placeInYard(CarHandler->position) + beforeTheCar);
    sayThanks();
    discard(CarTapUi);
    discard(InStationTipUi);
    CarPaths[exit].ResetAtStart();
}

void Game2022WorkerCallControl::sayThanks() {
    constexpr float from = -107, to = 66, delay = 0.2f, time = 1;
    Ref<Node> words = PowerbarBar->findNode("EndText");
    auto text = words->find<Text>();
    // The last thanks may still be rising, and its tween would pull the words away from the place
    // set below.
    cancelTweens(words);
    text->text = formatText("ui_fuel_thanks_{0}", drawBetween(1, 5));
    text->alpha = 1;
    words->position.y = from;
    fadeTo(text, 0, time, Ease::cubicIn).delay(delay);
    moveYTo(words, to, time).delay(delay);
}

bool Game2022WorkerCallControl::holdsCamera() const {
    return CarHandler && (CurRecord.CurState == ToStation || CurRecord.CurState == InStation);
}

void Game2022WorkerCallControl::onLateFrame() {
    auto yard = GameCarsSellManager::Instance;
    // A running guide has the camera to itself; the wish is renewed in later frames and served
    // after it.
    if (!yard || !holdsCamera() || !GuideTurn::isFree()) return;
    YardCamera& view = *yard->View;
    view.stay();
    if (MoveCameState != Glide::asked) return;
    vec3 goal = view.placeToSee(worldPosition(cameraFocus));
    float size = std::max(view.CamPinchLimit.z * stationZoom, view.CamPinchLimit.x);
    // On arrival the asking ends: `waitAtPump` asks by itself only from `idle`, so the player may
    // look around until the tip or the idle time calls the camera back.
    if (view.stepTowards(goal, size, CamMoveSpeed * world().clocks.frame)) MoveCameState = Glide::arrived;
}
