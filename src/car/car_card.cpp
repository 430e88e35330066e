#include "car/car_card.h"
#include "config/localization.h"

COMPONENT(GameCarMsgItem);

std::string ageText(int years) {
    return formatText("{0} {1}", years, GameLocalization::Get(years == 1 ? "txt_units_year" : "txt_units_years"));
}

std::string mileageText(int km) { return formatText("{0:N0} {1}", km, GameLocalization::Get("txt_units_km")); }

std::string ageAndMileage(const CarStar& condition) {
    return ageText(condition.Years) + " " + mileageText(condition.Km);
}

void GameCarMsgItem::Init(CarPtr usedCarItem) {
    SelfCarMsg = std::move(usedCarItem);
    const CarConfiguration& type = SelfCarMsg->configuration();
    const CarKingGld* king = CarKingGld::find(SelfCarMsg->Type, SelfCarMsg->TrumpIndex);
    m_Icon->sprite = type.GetLevelSpritePath();
    nametxt->text = king ? king->GetName() : type.NameKey();
    if (destxt) destxt->text = type.DesKey();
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
