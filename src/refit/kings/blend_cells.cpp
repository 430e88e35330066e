/*
 * Builds the cells of the popup that blends cars into a king car, and turns their taps into that
 * popup's static events. A tap on an empty place asks for a list of cars, a tap on a listed car
 * puts it into that place, and a filled place can be emptied again. When no car fits, a cell leads
 * to the market instead.
 */
#include "refit/kings/blend_cells.h"
#include "car/pictures/car_icon.h"
#include "core/market/market_levels.h"
#include "framework/widgets/tip_message.h"
#include "refit/kings/blend_popup.h"
#include "refit/kings/king_list.h"

COMPONENT(CarFixSpaceItem);
COMPONENT(GameBlendCarListItem);
COMPONENT(GameCarKingBlendNoneItem);

Ref<CarFixSpaceItem> CarFixSpaceItem::Create(Node* tParent, const std::string& CarType) {
    auto slot = create<CarFixSpaceItem>("_Popup/CarFixSpaceItem", tParent);
    slot->SelfCarType = CarType;
    slot->NameText->text = GameData::AllCarConfigurationDic.at(CarType).NameKey();
    slot->ModelIcon->sprite = "cars/ico_" + CarType;
    // The slot starts empty; SelfIndex stays 0 until the caller numbers it, as showBlend does.
    slot->SetCarMsg(nullptr);
    return slot;
}

void CarFixSpaceItem::SetCarMsg(const CarPtr& car) {
    AddBtn->show(!car);
    RemoverBtn->show(car != nullptr);
    // The stars are lit in full without asking the car, because GameBlendCarListItem lets through
    // five-star cars alone.
    StarImages->lit = car ? StarImages->of : 0;
    if (car) showCarIcon(CarIcon, *car);
}

void CarFixSpaceItem::ClickBtn(std::string pName) {
    if (pName == "AddBtn") GameCarKingBlendPopup::OpenCarListUIAc(SelfIndex, SelfCarType);
    else if (pName == "RemoverBtn") GameCarKingBlendPopup::RemoverCarItemAc(SelfIndex);
}

Ref<GameBlendCarListItem> GameBlendCarListItem::Create(CarPtr pCarType, Node* pParent) {
    auto item = create<GameBlendCarListItem>("_Popup/GameBlendCarListItem", pParent);
    item->showCar(pCarType);
    item->RefitState->show(pCarType->IsShow);
    return item;
}

void GameBlendCarListItem::ClickBtn(std::string pName) {
    if (pName != "SelectBtn") return;
    if (SelfCarType->Stars() == 5) GameCarKingBlendPopup::SelectCarItemAc(SelfCarType);
    else ZubTipMessage::Show("popup_carking_tip_addcar_5star");
}

Ref<GameCarKingBlendNoneItem> GameCarKingBlendNoneItem::Create(Node* pParent, const std::string& CarType) {
    auto item = create<GameCarKingBlendNoneItem>("_Popup/GameCarKingBlendNoneItem", pParent);
    item->SelfCarType = CarType;
    item->TitleText->with = GameData::AllCarConfigurationDic.at(CarType).NameKey();
    item->ModelIcon->sprite = "cars/ico_" + CarType;
    return item;
}

void GameCarKingBlendNoneItem::ClickBtn(std::string pName) {
    if (pName != "GotoCurListBtn") return;
    KingCars::CloseAC();
    GameCarKingListPopup::CloseAc();
    MarketLevels::ShouCloseAc();
    // The car is named before GameCurViewPopup is opened, and the popups on the way there are told
    // to close before both.
    MarketLevels::showCar(SelfCarType);
    openPopup("_Popup/GameCurViewPopup");
}
