#pragma once
#include "racing/drive/car_controller.h"

/// Keeps races close: caps an opponent's top speed anew by its distance to the player. It reads the race fields of
/// `GameData` and the player's balance of wins.
class CatchUp {
public:
    /// `lead` is above 0 while the opponent ranks before the player, and below 0 behind him.
    void apply(CarController& own, const CarController& player, int lead);

    float adjustSpeed = 0;                                ///< the handicap of this race
    float reviseSpeed = 0, accSpeed = 0, breakSpeed = 0;  ///< near, far behind, far ahead; 0: not drawn yet

private:
    void findHandicap(const CarController& own, const CarController& player);
    float heldBack(float ownTop);
    float lifted(float& lift, float ownTop, glm::ivec2 draw, int spread) const;
};
