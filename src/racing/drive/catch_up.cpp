/*
 * Sets an opponent's `topSpeed` from its fitted top speed plus or minus an offset that depends on
 * the gap and on who leads. An offset is drawn once and kept until the opponent is far off on the
 * other side, so the cap does not jitter from call to call. The handicap is found first, as the
 * draws build on it.
 */
#include "racing/drive/catch_up.h"
#include "core/draws.h"
#include "core/game_data.h"

namespace {
constexpr float near = 60, farAhead = 120;  // metres
constexpr float slowest = 60;               // km/h

bool isUnset(float value) { return std::abs(value) < 0.01f; }
}

void CatchUp::apply(CarController& own, const CarController& player, int lead) {
    if (isUnset(adjustSpeed)) findHandicap(own, player);
    float apart = distance(own.position, player.position), top = own.topspeedCache;
    if (apart <= near) {
        own.topSpeed = lifted(reviseSpeed, top, {20, 24}, 5);
    } else if (lead > 0) {
        accSpeed = reviseSpeed = 0;
        own.topSpeed = (apart > farAhead ? top * 0.9f : top) - heldBack(top);
    } else if (lead < 0) {
        breakSpeed = reviseSpeed = 0;
        own.topSpeed = lifted(accSpeed, top, {60, 69}, 10);
    }
}

// A positive handicap makes the opponent slower, since `heldBack` adds it and `lifted` subtracts
// it. A player's car of 100 km/h starts at 12.5; two net wins then take off 40, besides the
// difficulty.
void CatchUp::findHandicap(const CarController& own, const CarController& player) {
    float playerTop = player.topspeedCache;
    if (playerTop < 90) adjustSpeed = -(playerTop / 5 + (playerTop - own.topspeedCache));
    else if (playerTop < 110) adjustSpeed = playerTop * 0.125f;
    else if (player.topSpeed >= 110) adjustSpeed = playerTop / std::max(12 - player.figures.AccTime, 1.0f);
    adjustSpeed -= GameData::Difficulty + playerTop * 0.2f * float(GameData::GetWinNums());
}

float CatchUp::heldBack(float ownTop) {
    if (!isUnset(breakSpeed)) return breakSpeed;
    breakSpeed = float(drawBetween(5, 9)) + adjustSpeed;
    if (breakSpeed <= -GameData::AiTopSpeed) breakSpeed = float(drawBetween(1, 5)) - GameData::AiTopSpeed;
    return breakSpeed = std::min(breakSpeed, ownTop - slowest);
}

// `lift` is the caller's field, so the draw lasts. A draw of 22 with a handicap of 12 adds 10
// km/h; the last bound keeps the cap at 60 or more.
float CatchUp::lifted(float& lift, float ownTop, glm::ivec2 draw, int spread) const {
    if (isUnset(lift)) {
        lift = float(drawBetween(draw.x, draw.y)) - adjustSpeed;
        if (lift >= GameData::AiTopSpeed) lift = GameData::AiTopSpeed - float(drawBetween(1, spread));
        lift = std::max(lift, slowest - ownTop);
    }
    return ownTop + lift;
}
