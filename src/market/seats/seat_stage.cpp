/*
 * Stands one hall's seats with their cars, glides the camera from seat to seat and lets cars drive
 * in and out. setUp must run first, since it fills the nodes that a glide hides and shows. From
 * then on spots describes the hall of the chosen seat; a glide to another hall moves the old seats
 * aside, fills spots anew and starts the camera beside the copy. The car routine pauses between
 * its steps and a glide may replace spots meanwhile, so it looks its seat up again after waiting.
 */
#include "market/seats/seat_stage.h"
#include "core/market/seats.h"
#include "engine/space/space.h"
#include "framework/device/lens.h"
#include "market/market_place.h"

COMPONENT(SeatStage);

namespace {
constexpr int paintSize = 512;
constexpr float wheelTurnPerMetre = 72;
}

Routine SeatStage::setUp(int seat) {
    auto place = createMarketPlace(MarketSeats::CurLevel(), &node());
    hallBehind = &Prop::create(place->find<Place>()->model, &node())->node();
    street = place->findNode("Street");
    trees = place->findNode("Trees");
    for (const char* part : {"Sky", "Trees"}) hallBehind->findNode(part)->hide();
    hallBehind->hide();
    seatsBehind = node().addChild("SeatsBehind");

    buildHall(seat);
    MainCam->node().position = bayOf(seat) + CamOffsetPos;
    MainCam->node().angles = CamRotatiomPos;
    for (auto& car : CarTrans->findAll<GameCarHandler>()) co_await car->built();
}

void SeatStage::buildHall(int seat) {
    // Whole division: with three to a hall, seats 3, 4 and 5 give hall 1. Clearing spots lets go
    // of the references but leaves the nodes standing, so leaveHall has to move the old seats away
    // before this runs.
    hall = seat / seatsPerHall;
    spots.clear();
    for (const CarMarketItem& item : MarketSeats::seats()) {
        if (item.index / seatsPerHall != hall) continue;
        Spot& spot = spots[item.index];
        spot.root = CarTrans->addChild(formatText("carSpace_{0}", item.index));
        spot.root->position = bayOf(item.index);
        spot.space = GameCarSpaceItem::Create(spot.root, MarketSeats::SpaceState(item.index));
        spot.space->Glow->show(item.index == seat);
        if (item.carData) spot.car = standCar(spot, item.carData);
    }
}

Ref<GameUsedCarItem> SeatStage::standCar(const Spot& spot, CarPtr car) {
    auto item = GameUsedCarItem::Create(spot.root, std::move(car), true, paintSize);
    item->node().angles = {0, 90, 0};
    return item;
}

/// Moves the camera and the seats one hall against the direction, where they look just as before.
void SeatStage::leaveHall(float direction) {
    constexpr float belowGround = 0.004f;  // where the two overlap, the real one wins
    float shift = -direction * hallDistance;
    // A glide that was overtaken by the next may have left the seats of an earlier hall here.
    seatsBehind->destroyChildren();
    seatsBehind->position.x = shift;
    for (auto& [seat, spot] : spots) spot.root->setParent(seatsBehind);
    hallBehind->position = {shift, -belowGround, 0};
    hallBehind->show();  // with its street below the real hall; the real street would cover this one
    street->hide();
    trees->hide();
    float& cameraX = MainCam->node().position.x;
    // With the default settings, going from seat 2 to 3 takes the camera from x 13.687 to -20.313,
    // and it glides on to -0.313. From seat 5 to 0 it would start at 47.687, which is cut to 42.5.
    cameraX = std::clamp(cameraX + shift, -hallDistance + carSpaceposX, hallDistance + hallDistance / 4);
}

Tween SeatStage::glideTo(int seat) {
    constexpr float stepBack = 1.2f, dipTime = 0.35f;
    if (int next = seat / seatsPerHall; next != hall) {
        leaveHall(next > hall ? 1 : -1);
        buildHall(seat);
    }
    for (auto& [index, spot] : spots) spot.space->Glow->show(index == seat);

    // Ends a dip that is still running, so that two do not pull at the same z. The new one moves
    // CamAnim, not the position that the glide sets, and takes 0.35 + 0.7 = 1.05 seconds of the
    // glide's 2.
    cancelTweensBelow(CamAnim);
    moveZTo(CamAnim, -stepBack, dipTime, Ease::quadOut).then([this] {
        moveZTo(CamAnim, 0, 2 * dipTime, Ease::sineInOut);
    });
    return moveTo(&MainCam->node(), bayOf(seat) + CamOffsetPos, tAnimTime, Ease::expoOut).then([this] {
        hallBehind->hide();
        street->show();
        trees->show();
        seatsBehind->destroyChildren();
    });
}

Tween SeatStage::drive(Ref<GameUsedCarItem> car, float z, float seconds, Ease ease) {
    return tween(car, car->node().position.z, z, seconds, ease, [car](float now) {
        car->node().position.z = now;
        // The angle follows from the place and not from time: 720 at z -10, 0 in the bay. So the
        // wheels keep pace with the car under every ease.
        if (!car->CarHandler->isHumanPowered()) car->CarHandler->spinWheels(-now * wheelTurnPerMetre);
    });
}

Routine SeatStage::CarModelAnim(int seat) {
    // Asked first, because operator[] would add an empty spot for a seat of another hall.
    if (!spots.contains(seat)) co_return;
    // Taken out of its spot at once, so that a second run does not drive the same car off again.
    // The drive is not awaited: the full second covers its 0.7 and leaves a short gap.
    if (auto old = std::exchange(spots[seat].car, nullptr)) {
        drive(old, roadZ, 0.7f, Ease::quintIn);
        co_await seconds(1);
        if (old) old->node().destroy();
    }
    // Read after the wait, so that the latest state of the books counts. By now the hall may have
    // changed, or a rebuilt hall or another run may have put a car here; then nothing is left to
    // do.
    CarPtr record = MarketSeats::seats().at(seat).carData;
    if (!spots.contains(seat) || spots[seat].car) co_return;
    spots[seat].space->InitState(MarketSeats::SpaceState(seat));
    if (!record) co_return;

    auto car = spots[seat].car = standCar(spots[seat], record);
    car->node().position.z = roadZ;
    // The car stays at roadZ until it is built. Its reference is tested again after each wait, as
    // the car may have gone with its hall.
    co_await car->CarHandler->built();
    if (car) co_await drive(car, 0, 1, Ease::circInOut);
    if (car && car->CarHandler->CarBodyRoot) co_await settle(car->CarHandler->CarBodyRoot);
}

Routine SeatStage::settle(Ref<Node> body) {
    constexpr float nod = 0.3f;
    // Kept before the first turn: each step is measured from it, and the last one returns to it.
    const vec3 rest = body->angles;
    for (vec2 step : {vec2(-nod, 0.1f), vec2(nod, 0.2f), vec2(0, 0.1f)})
        if (body) co_await turnTo(body, rest + vec3(step.x, 0, 0), step.y);
}

void SeatStage::blinkLock(int seat) {
    LockParticle->position = bayOf(seat);
    playParticles(LockParticle);
    // The seat must be in the present hall, or at() throws.
    spots.at(seat).space->SetUnlockAnim();
}

void SeatStage::cheer(int seat) {
    BuyParticle->position = bayOf(seat);
    playParticles(BuyParticle);
}

void SeatStage::onLateFrame() { MainCam->fov = fovForWidth(lens); }
