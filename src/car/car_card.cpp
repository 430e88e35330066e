/*
 * Fills a car's card from its record. Init takes the car, looks up its king and its model, and
 * writes name, pictures, stars and the line of age and mileage, which is joined from texts of a
 * number and a unit. InitBG2 picks the background and copies the line that Init wrote, so it must
 * run after Init.
 */
#include "car/car_card.h"
#include "config/localization.h"

COMPONENT(GameCarMsgItem);

namespace {
std::string withUnit(const std::string& number, const char* unit) {
    return formatText(GameLocalization::Get("ui_units_number"), number, GameLocalization::Get(unit));
}
}

std::string ageText(int years) {
    if (years == 0) return GameLocalization::Get("ui_car_first_year");
    // 3 and 22 count as few, 12 does not, because 12 / 10 is 1.
    bool few = years % 10 >= 2 && years % 10 <= 4 && years / 10 != 1;  // Russian has a form of its own for these
    return withUnit(std::to_string(years), years == 1 ? "txt_units_year"
                                           : few      ? "ui_units_years_few"
                                                      : "txt_units_years");
}

std::string mileageText(int km) { return withUnit(GameLocalization::number(km), "txt_units_km"); }

std::string ageAndMileage(const CarStar& condition) {
    // Five stars and no years are not enough: with 10 km on it the car gets the ordinary line.
    if (condition.Star == 5 && condition.Years == 0 && condition.Km == 0)
        return GameLocalization::Get("ui_car_brand_new");
    return ageText(condition.Years) + " · " + mileageText(condition.Km);
}

void GameCarMsgItem::Init(CarPtr usedCarItem) {
    SelfCarMsg = std::move(usedCarItem);
    const CarConfiguration& type = SelfCarMsg->configuration();
    const CarKingGld* king = CarKingGld::find(SelfCarMsg->Type, SelfCarMsg->TrumpIndex);
    m_Icon->sprite = type.GetLevelSpritePath();
    nametxt->text = king ? king->GetName() : type.NameKey();
    if (destxt) destxt->text = type.DesKey();
    // A record without a condition empties the text, so a reused card keeps nothing of the car
    // before.
    kmtxt->text = SelfCarMsg->CarStar ? ageAndMileage(*SelfCarMsg->CarStar) : "";
    StarState->lit = SelfCarMsg->Stars();
}

void GameCarMsgItem::InitBG2() {
    auto plain = node().findNode("BGs[0]"), royal = node().findNode("BGs[1]");
    if (!plain || !royal) return;
    plain->show(!SelfCarMsg->isKingCar());
    royal->show(SelfCarMsg->isKingCar());
    if (CarKingMsg && SelfCarMsg->isKingCar()) CarKingMsg->text = kmtxt->text;
}
