/*
 * Draws the cars for a visit to the market or for a reroll. A visit takes its cars from the
 * lessons table if the tutorial stands at one of its steps; otherwise they are random, and wrecks
 * and a played five-star card are worked in afterwards. Cars are made for Market::CurLevel, which
 * must therefore be set before the first is drawn. Apart from the cars, a visit may change the
 * tutorial step, the level and the card's flag.
 */
#include "market/rules/offers.h"
#include "core/analytics.h"
#include "core/cars/car_stock.h"
#include "core/cars/special_cars.h"
#include "core/draws.h"
#include "core/market/market_visit.h"
#include "core/messages/messages.h"
#include "core/popularity.h"
#include "engine/core/log.h"
#include <algorithm>

namespace {
constexpr int priceSpread = 20;  // percent either way
constexpr int drawn = 0;         // in place of a fixed star, colour or price
constexpr int firstLevelWithPoorerRerolls = 8;

struct FixedOffer {
    int star, colour, price;
    std::vector<OpeType> repairs;
    bool broken = false;
};
struct LessonOffers {
    int step;
    std::string level;
    FixedOffer cars[Offers::CarCount];
};

const std::vector<OpeType> dirty{OpeType::Bubble, OpeType::Water}, rusty{OpeType::Rust, OpeType::Scratch},
    dented{OpeType::SheetMetal, OpeType::Rust, OpeType::Scratch};
const LessonOffers lessons[] = {
    {Offers::CheckFtueStep1,
     SpecialCar::first,
     {{2, 1, 10800, dirty}, {drawn, 3, 9250, rusty, true}, {3, 2, 10200, dirty}}},
    {Offers::CheckFtueStep2, SpecialCar::second, {{3, 1, 14200, rusty}, {1, 2, 10500, dirty}, {4, 3, 12600, rusty}}},
    {Offers::CheckFtueStep3,
     SpecialCar::third,
     {{5, drawn, drawn, dirty}, {5, 1, drawn, dented}, {5, drawn, drawn, dirty}}},
};

const CurGLD& level() { return GameData::CurCarTypeGldDic.at(Market::CurLevel); }

// Both ends of the spread can be drawn, so the price lies between 80 and 120 percent. For a
// CurPrice of 10000, a draw of -15 gives 85 * 10000 / 100 = 8500.
int drawPrice() { return int(int64_t(100 + drawBetween(-priceSpread, priceSpread)) * level().CurPrice / 100); }

CarPtr makeOffer(int star, bool drawsRepairs = true) {
    CarPtr car = CarStock::Make(Market::CurLevel, drawsRepairs);
    car->CarStar = Market::GetRandomCarStar(star, -1, -1);
    car->BuyPrice = drawPrice();
    return car;
}

// Equal colour alone is enough, and so are equal repairs. These are compared by type and in order,
// so the same types in another order count as different.
bool looksLike(const CarData& one, const CarData& other) {
    return one.ColorIndex == other.ColorIndex ||
           std::ranges::equal(one.AllOpeList, other.AllOpeList, {}, &OpeData::Type, &OpeData::Type);
}

/// Drawn again until neither colour nor repairs repeat those of a car beside it, as far as the model has others.
CarPtr makeOfferBeside(const Offers::Cars& cars, int star) {
    constexpr int patience = 100;
    CarPtr car = makeOffer(star);
    // At most 100 cars are made. The last one is kept unchecked, so a model with few colours
    // cannot hang the game.
    for (int draw = 1; draw < patience; ++draw) {
        if (std::ranges::none_of(cars, [&](const CarPtr& other) { return looksLike(*car, *other); })) break;
        car = makeOffer(star);
    }
    return car;
}

void wreck(CarData& car) {
    car.IsBroken = true;
    car.BrokenName = Market::BrokenCarName();
}

Offers::Cars lessonOffers(const LessonOffers& lesson) {
    // Comes first because makeOffer and drawPrice read the level.
    Market::CurLevel = lesson.level;
    Offers::Cars cars;
    for (const FixedOffer& fixed : lesson.cars) {
        // Made without random repairs, so that the table's are the only ones added. Star, colour
        // and price are random wherever the table says drawn.
        CarPtr car = cars.emplace_back(makeOffer(fixed.star, false));
        if (fixed.colour != drawn) car->ColorIndex = fixed.colour;
        if (fixed.price != drawn) car->BuyPrice = fixed.price;
        for (OpeType repair : fixed.repairs) car->AllOpeList.push_back(OpeData::Make(repair));
        car->RandomOpePos();
        if (fixed.broken) wreck(*car);
    }
    return cars;
}

/// One wreck and perhaps a second, unless a customer has sent the player. Returns a car that is left for the card.
CarPtr placeWrecks(Offers::Cars cars) {
    if (Messages::CurMessage) return cars.front();
    // The list is a copy, but its pointers lead to the same cars. Erasing here leaves the offers
    // complete, while wreck changes the real car.
    auto certain = cars.begin() + drawBetween(0, Offers::CarCount - 1);
    wreck(**certain);
    cars.erase(certain);
    int brokenRate = GameData::AllPopularityLvDic.at(Popularity::CarPopularityLevel()).BrokenRate;
    if (drawBetween(0, 99) < brokenRate) wreck(*cars.front());
    // Two cars remain after the erasing, and only the front one can become the second wreck. The
    // back one is therefore sound.
    return cars.back();
}

Offers::Cars normalOffers() {
    int kingSlot = Market::TrumpIndex >= 0 ? drawBetween(0, Offers::CarCount - 1) : -1;
    Offers::Cars cars;
    for (int slot = 0; slot < Offers::CarCount; ++slot) {
        // The sled's range goes before the king slot's five stars.
        int star = Market::CurLevel == SpecialCar::sled ? drawBetween(2, 4) : slot == kingSlot ? 5 : drawn;
        cars.push_back(makeOfferBeside(cars, star));
        if (slot == kingSlot) cars.back()->TrumpIndex = Market::TrumpIndex;
    }
    // These visits get no wrecks, and a five-star card that was played stays in force for a later
    // one.
    if (kingSlot >= 0 || cars[0]->configuration().CarType == CarConfiguration::HumanPowered) return cars;

    CarPtr lucky = placeWrecks(cars);
    // Reading the flag also clears it, so one card improves one car. The car keeps the price it
    // was drawn with.
    if (std::exchange(Market::UsedFiveStarCard, false)) {
        logs::info("A five-star card has improved one offer.");
        lucky->CarStar = Market::GetRandomCarStar(5, -1, -1);
    }
    return cars;
}

bool beginsThirdLesson(const std::string& level) {
    return GameData::CurFtueStep < Offers::CheckFtueStep3 && level == lessons[2].level && !Messages::CurMessage;
}

void reportThirdLesson() {
    Analytics::SendEventByDic("RG_ready_status_01", {{"SoldCar_Quantity", std::to_string(GameData::CarSellCount)}});
    Analytics::SendEventByDic("RG_ready_status_02",
                              {{"Player_Level", std::to_string(Popularity::CarPopularityLevel())}});
}
}

bool Offers::isLessonStep(int step) {
    return step == CheckFtueStep1 || step == CheckFtueStep2 || step == CheckFtueStep3;
}

bool Offers::areFixed(const std::string& level) {
    return isLessonStep(GameData::CurFtueStep) || beginsThirdLesson(level);
}

Offers::Cars Offers::forVisit() {
    if (beginsThirdLesson(Market::CurLevel)) {
        // Set before the table is searched below, so this same visit already gets the lesson's
        // cars.
        GameData::CurFtueStep = CheckFtueStep3;
        MarketVisit::end();  // a launch leads back into the lesson, where the deposit still counts
    }
    if (GameData::CurFtueStep == CheckFtueStep3) reportThirdLesson();
    for (const LessonOffers& lesson : lessons)
        if (GameData::CurFtueStep == lesson.step) return lessonOffers(lesson);
    return normalOffers();
}

Offers::Cars Offers::rerolled() {
    Cars cars;
    for (int star : ChangeCarStar()) cars.push_back(makeOfferBeside(cars, star));
    return cars;
}

std::vector<int> Offers::ChangeCarStar() {
    int second = ChangeStarWeight();
    // A five in second place limits the third to 3 or 4. Otherwise the third is drawn freely and
    // may be the five.
    int third = second == 5 ? drawBetween(3, 4) : ChangeStarWeight();
    std::vector<int> stars;
    // Each star goes in at a random place, so the slot does not give away the car that is sure to
    // have only three.
    for (int star : {3, second, third}) stars.insert(stars.begin() + drawBetween(0, int(stars.size())), star);
    return stars;
}

int Offers::ChangeStarWeight() {
    bool poorer = level().index >= firstLevelWithPoorerRerolls;
    // The draw gives an index from 0 to 2, hence 3 to 5 stars. Five stars have 75 chances in 100,
    // or 50 from the level where rerolls get poorer.
    return 3 + drawByWeight(poorer ? std::vector{20, 30, 50} : std::vector{5, 20, 75});
}
