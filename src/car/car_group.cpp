/*
 * Sorts owned cars into two groups by stars and dresses the header or the empty place of a group.
 * The group's kind doubles as the index into the colour lists, so these need an entry for both
 * kinds.
 */
#include "car/car_group.h"
#include "core/cars/car_data.h"

COMPONENT(GameSellCarListItemParent);

int GameSellCarListItemParent::kindOf(const CarData& car) { return car.Stars() > 4 ? fiveStars : plain; }

Ref<GameSellCarListItemParent> GameSellCarListItemParent::Create(Node* tParent) {
    return create<GameSellCarListItemParent>("_Popup/GameSellCarListItemParent", tParent);
}

void GameSellCarListItemParent::SetUIState(int seat) {
    TitleTxt->text = seat == fiveStars ? "txt_com_car_type_can_show" : "txt_com_car_type_normal";
    Header->look = BgColors.at(seat);
}

void CarChoicePopup::ProcessStart() {
    // Any caller can now close this popup through the shared event.
    UpDateCarPortAc.add(this, &CarChoicePopup::ClosePopup);
    ZubPopupBase::ProcessStart();
}

void EmptyCarGroup::SetState(int state) {
    TitleText->colour = TitleColors.at(state);
    node().find<Widget>()->look = BgColors.at(state);
}

void EmptyCarGroup::ClickBtn(std::string pName) {
    if (pName != "GotoCurListBtn") return;
    // Closes the open choice popup before the market comes up.
    CarChoicePopup::UpDateCarPortAc();
    openPopup("_Popup/GameCurViewPopup");
}
