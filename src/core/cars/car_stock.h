#pragma once
#include "core/cars/car_save_data.h"
#include "core/game_data.h"
#include "core/tables/market_tables.h"

/// How cars are made, come into the player's hands and leave them. Every room goes through here, so that each car has
/// its own number and stands in one place.
struct CarStock {
    enum Channel { bought, forOrder, reward };  ///< values of `CarData::GetChanel`

    static CarPtr Make(const std::string& type, bool needsRepairs = false);  ///< with colour and parts, without stars
    /// Five stars, as good as new. `kingIndex` -1 gives a plain car; `used` draws kilometres and years.
    static CarPtr makeReward(const std::string& type, int kingIndex = -1, bool used = false);
    static CarPtr makeKing(const CarKingGld& king);  ///< as it is blended, bought or previewed
    /// A copy of a customer's car, with all its repairs open and on the parts that it came with.
    static CarPtr asItCame(const CarData& car);

    /// Numbers and stamps the car, counts it for the tasks, stores it among the owned cars and saves them.
    /// A king car is marked as obtained.
    static void keep(const CarPtr& car);
    static CarPtr find(const std::string& number);  ///< among the owned cars; null when it is not there
    static bool owns(const CarData& car);

    static bool remove(CarPtr car);  ///< for good, with its icon; false when it was not owned
    static bool Sell(CarPtr car);    ///< removes it and counts the sale; the caller pays
    static void removeUnrepaired();  ///< cars whose repair was given up

    static void countSale(const CarData& car);  ///< for goals, tasks and achievements
    static std::string iconFile(const CarData& car);
    static void deleteIcon(const CarData& car);  ///< here and in the cloud
    /// Whoever changes a car's looks says so in the same frame, and its old icon goes. The room takes the new one when
    /// it is done with the car, or else the yard, even after the end of the game.
    static void noteNewLook(const CarData& car);
    /// Without an icon, or with one that an older build has taken. King cars need none, nor do cars for sale.
    static bool wantsIcon(const CarData& car);
    static std::vector<CarPtr> wantingIcon();  ///< first those without any
    static constexpr int iconStyle = 1;        ///< one more when photos get so much better that all are taken anew
    static std::string iconMark();  ///< at the end of an icon's file, behind the picture: the style that it is of
    static inline Saved<int> iconsTakenIn{"CarIconStyle", 0};  ///< the style of all; until then, each mark is read
    static inline Event<const std::string&> iconStoredAc;      ///< its file; it has been taken, or came from the cloud
};
