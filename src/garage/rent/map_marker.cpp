/*
 * Drives the marker of one rented car over the town map. RentStreets picks a way between
 * junctions, startLeg stores it as a path, and placeAt turns a distance along it into position,
 * heading and picture angle. onFrame moves the marker on while the car earns, and begins the next
 * leg where the last one ended.
 */
#include "garage/rent/map_marker.h"
#include "core/cars/colours.h"
#include "core/zub_keys.h"
#include <cmath>
#include <glm/trigonometric.hpp>

COMPONENT(GameCarRentMapItem);

namespace {
constexpr float speed = 20;     // units of the map a second
constexpr float turnSpeed = 3;  // share of a turn a second
constexpr float toLane = 9;     // from the middle of the street to the right

vec2 onMap(vec3 point) { return {point.x, point.z}; }
}

void GameCarRentMapItem::show(const RentSlotData& rented, CarPtr car) {
    // Asked before SelfCar is overwritten: only a marker that had no car is set down anew, so a
    // refresh leaves a driving one where it is.
    bool startsOver = car && !SelfCar;
    slot = &rented;
    SelfCar = std::move(car);
    node().show(SelfCar != nullptr);
    if (!SelfCar) return;
    ImageIcon->tint = Colour::of(paintOf(*SelfCar));
    ImageStateBg->show(SelfCar->RentState == Rent::eventWaits);
    ProgressBar->node().parent()->show(Rent::earns(*SelfCar));
    if (!startsOver) return;
    startLeg(node().findAbove<RentStreets>()->anyJunction());
    placeAt(CurPathData.PathLength * world().random.between(0.2f, 0.6f), 1);
}

void GameCarRentMapItem::startLeg(vec2 from) {
    std::vector<vec3> points;
    for (vec2 junction : node().findAbove<RentStreets>()->anyWayFrom(from))
        points.push_back({junction.x, 0, junction.y});
    CurPathData.Init(std::move(points));
}

void GameCarRentMapItem::placeAt(float distance, float turnShare) {
    CurPathData.CurLength = std::min(distance, CurPathData.PathLength);
    vec2 place = onMap(CurPathData.GetPoint(CurPathData.CurLength));
    auto& points = CurPathData.CurPathVecs;
    vec2 ahead = onMap(points.at(CurPathData.CurIndex + 1) - points.at(CurPathData.CurIndex));
    float now = std::atan2(heading.x, heading.y), wanted = std::atan2(ahead.x, ahead.y);
    // The remainder keeps the difference within half a turn, so the car turns the short way: from
    // 170 to -170 degrees it is +20, not -340.
    now += std::remainder(wanted - now, glm::radians(360.f)) * turnShare;
    heading = {std::sin(now), std::cos(now)};
    node().position = vec3(place + toLane * vec2(heading.y, -heading.x), 0);
    Car->angles.z = std::fmod(360 - glm::degrees(now), 360.f);
}

void GameCarRentMapItem::onFrame() {
    if (!SelfCar || !Rent::earns(*SelfCar)) return;
    float frame = world().clocks.frame, left = slot->RewardTime - float(world().clocks.game);
    ProgressBar->fill = 1 - std::clamp(left / slot->RewardDuration, 0.f, 1.f);
    // The path's last point is used, not the marker's position, which is shifted into the lane and
    // would match no junction.
    if (CurPathData.IsArriveEnd()) startLeg(onMap(CurPathData.CurPathVecs.back()));
    // The cap at 1 keeps a frame longer than a third of a second from turning past the goal.
    placeAt(CurPathData.CurLength + speed * frame, std::min(turnSpeed * frame, 1.f));
}

void GameCarRentMapItem::floatGain(const std::string& currency, int amount) {
    constexpr float above = 70, rise = 80, fadeTime = 0.4f;
    // Made once and used again. It shares the marker's parent, so the marker's position holds for
    // it too.
    if (!CanvasAddReward) CanvasAddReward = createTemplate("_Popup/ComAddCurrency", node().parent());
    cancelTweens(CanvasAddReward);
    auto label = CanvasAddReward->find<Widget>();
    label->alpha = 1;
    CanvasAddReward->findBelow<Image>()->sprite = ZubKeys::GetCurrencyIcon(currency);
    CanvasAddReward->findBelow<Text>()->text = formatText("+{0}", amount);
    CanvasAddReward->position = node().position + vec3(0, above, 0);
    moveYTo(CanvasAddReward, CanvasAddReward->position.y + rise, 1);
    fadeTo(label, 0, fadeTime, Ease::quadIn).delay(1 - fadeTime);
}
