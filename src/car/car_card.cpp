#include "car/car_card.h"
#include "config/localization.h"

COMPONENT(GameCarMsgItem);

std::string ageAndMileage(const CarStar& condition) {
    return formatText("{0} {1} {2:N0} {3}", condition.Years,
                      GameLocalization::Get(condition.Years > 1 ? "txt_units_years" : "txt_units_year"), condition.Km,
                      GameLocalization::Get("txt_units_km"));
}

void GameCarMsgItem::Init(CarPtr usedCarItem) {
    SelfCarMsg = std::move(usedCarItem);
    const CarConfiguration& type = SelfCarMsg->configuration();
    const CarKingGld* king = CarKingGld::find(SelfCarMsg->Type, SelfCarMsg->TrumpIndex);
    m_Icon->sprite = type.GetLevelSpritePath();
    nametxt->text = king ? king->GetName() : type.NameKey();
    destxt->text = type.DesKey();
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
