/*
 * Guides three visits to the seat market, each tied to its own stored step. StartFtue turns to an
 * affordable car, then a speech introduces it and the hand points at the buy key. The first two
 * visits buy the car and store the next step; the third leads out of the market and stores the
 * step of the second card. If no seat qualifies, nothing is shown and the step stays as it was.
 */
#include "core/money.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "market/map/level_map.h"
#include "market/seats/seat_market.h"
#include "tutorial/guided_lesson.h"

namespace {
/// Three visits to the seat market: two cars are bought, and a third is only looked at.
class SeatLesson : public GuidedLesson {
public:
    Routine StartFtue() override;

private:
    Routine introduceCar(std::string place, std::string line);
    void buy(int nextStep);
    Routine showWayOut();

    Ref<GameSelectCarManager> market;
};
COMPONENT(SeatLesson);

// An empty seat fails the first test, so its price is not read.
bool canBeBought(const CarMarketItem& seat) {
    return seat.carData && Money::covers(ZubKeys::GoldKey, seat.carData->BuyPrice);
}

Routine SeatLesson::StartFtue() {
    int step = GameData::CurFtueStep;
    if (step != TutorialStep::firstSale && step != TutorialStep::secondSeat && step != TutorialStep::thirdSeat)
        co_return;
    market = node().find<GameSelectCarManager>();
    auto& seats = MarketSeats::seats();
    // The search starts at the selected seat and does not wrap round to those before it, so
    // SelectIndex must not exceed the number of seats.
    auto full = std::find_if(seats.begin() + market->SelectIndex, seats.end(), canBeBought);
    if (full == seats.end()) co_return;

    Shield shield;
    // introduceCar reads the car from the selected seat, so the selection has to move before it is
    // called. The pause is 60 percent of the stage's animation: 0.3 seconds for one of 0.5.
    if (full->index != market->SelectIndex) {
        market->SelectCarSpace(full->index);
        co_await pause(market->Stage->tAnimTime * 0.6f);
    }
    if (step == TutorialStep::firstSale) {
        co_await introduceCar("ftue_30010", "ui_seat_lesson_first");
        // The tap may come before the market can switch, so the purchase waits until it can.
        co_await until([this] { return market->tCanSwitch(); });
        buy(TutorialStep::secondSeat);
    } else if (step == TutorialStep::secondSeat) {
        co_await introduceCar("ftue_30030", "ui_seat_lesson_second");
        co_await until([this] { return market->tCanSwitch(); });
        buy(TutorialStep::thirdSeat);
    } else {
        // The hand points at the buy key here too, but no purchase follows its tap.
        co_await introduceCar("ftue_30050", "ui_seat_lesson_third");
        co_await showWayOut();
    }
}

Routine SeatLesson::introduceCar(std::string place, std::string line) {
    auto speech = say({line}, place);
    speech->CarId = MarketSeats::seats().at(market->SelectIndex).carData->Type;
    co_await gone(speech);
    co_await handOn(market->BuyBtn, 100, 180);
}

void SeatLesson::buy(int nextStep) {
    // Set before the click, so that the handler already finds it.
    market->guided = true;
    market->OnBtnClickEvent("SelectYesBtn");
    GameData::CurFtueStep = nextStep;
}

Routine SeatLesson::showWayOut() {
    co_await gone(say({"txt_ftue_dialog_30070", "txt_ftue_dialog_30080"}, "ftue_30050"));
    co_await handOn(market->BackBtn, 10, 115);
    co_await until([this] { return market->tCanSwitch(); });
    market->IsBuyCar = true;
    market->OnBtnClickEvent("BackBtn");
    GameData::CurFtueStep = TutorialStep::secondCard;
    GameCurLevelPopup::OpenMap = false;
}
}
