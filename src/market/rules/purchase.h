#pragma once
#include "core/cars/car_data.h"
#include "core/game_data.h"

/// What an offer of the market costs, and how it becomes the player's.
struct Purchase {
    static std::vector<OpePtr> repairs(const CarData& car);  ///< those that a report lists
    static float repairPrice(const CarData& car, OpeType type);
    static float repairCost(const CarData& car);      ///< what an inspection takes off the asking price
    static float priceInspected(const CarData& car);  ///< what an inspection and a discount leave of it, whole
    static float Profit(const CarData& car);          ///< its value, less that price

    static float deposit(const CurGLD& level);
    static float taskFactor(const std::string& carType);  ///< of a running discount order; 1 without
    static float factor(const std::string& carType);      ///< a customer's bargain goes before that

    struct Bill {
        float needed;  ///< Gold that the player must hold: an estimate, never above `pay`
        float pay;     ///< taken now, the deposit having been paid
        int price;     ///< of the car, with the deposit
    };
    static Bill billFor(const CarData& car);

    /// Stores the car among the player's, counts it for orders and moves the tutorial on. The caller takes the money in
    /// the same frame, so that a game that is killed has both or neither.
    static void keep(const CarPtr& car);

    static constexpr float scrapShare = 0.1f;  ///< of a wreck's price
};
