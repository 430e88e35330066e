/*
 * Fills the list of cars for sale, one entry per car in two groups, and starts the sale of the one
 * picked. The port comes from `SellYard::SelectedPortIndex`, which has to be set before an entry
 * is tapped. A tap runs `pick`, which for some cars opens a question and sleeps until it is gone;
 * the answer comes back through `SellCarAc`. King cars are left out of the list.
 */
#include "selling/sell_list.h"
#include "core/cars/car_save_data.h"
#include "core/game_data.h"
#include "core/tables/car_tables.h"
#include "core/zub_keys.h"
#include "framework/popups/dialog_manager.h"
#include "selling/sell_yard.h"
#include <algorithm>

COMPONENT(GameSellCarListItem);
COMPONENT(GameSellCarListPopup);
COMPONENT(GameSellCarListRefitTipsPopup);

namespace {
using Group = GameSellCarListItemParent;

class GameSellCarListNoneItem : public EmptyCarGroup {};
COMPONENT(GameSellCarListNoneItem);
}

Ref<GameSellCarListItem> GameSellCarListItem::Create(CarPtr pCarType, Node* pParent) {
    auto item = create<GameSellCarListItem>("_Popup/GameSellCarListItem", pParent);
    item->Init(std::move(pCarType));
    return item;
}

void GameSellCarListItem::Init(CarPtr car) {
    const CarConfiguration& model = car->configuration();
    showCar(car);
    PriceTxt->text = ZubKeys::GetStringStr(GameData::CarReallyPrice(*car));
    ExpTxt->text = "+" + ZubKeys::GetStringStr(model.ExpNum);
    RefitState->show(car->IsRefit);
    // The group number is the index into both settings, so each needs an entry for every group;
    // `at` throws on a shorter list.
    SelectBtn->look = BgSprites.at(Group::kindOf(*car));
    NameText->colour = TextColors.at(Group::kindOf(*car));
}

void GameSellCarListItem::ClickBtn(std::string pName) {
    if (pName == "SelectBtn") pick();
}

Routine GameSellCarListItem::pick() {
    if (Group::kindOf(*SelfCarType) == Group::fiveStars || SelfCarType->hasPaidParts()) {
        // Shared with the handler below. It stays false if the question closes without an answer,
        // and then the car is kept.
        auto sells = std::make_shared<bool>(false);
        auto question =
            ZubDialogManager::CreatePopup<GameSellCarListRefitTipsPopup>("_Popup/GameSellCarListRefitTipsPopup");
        question->SelfCarType = SelfCarType;
        question->Position = ui::placeOf(&node());
        question->SellCarAc.add(this, [sells](bool answer) { *sells = answer; });
        co_await gone(question);
        if (!*sells) co_return;
    }
    SellYard::AllCarSellPortDic().at(SellYard::SelectedPortIndex).startSale(SelfCarType);
    GameSellCarListPopup::UpDateCarPortAc();
}

void GameSellCarListPopup::ProcessAwake() {
    ZubPopupBase::ProcessAwake();
    Instance = this;
}

void GameSellCarListPopup::ProcessStart() {
    CarChoicePopup::ProcessStart();
    listCars();
}

Routine GameSellCarListPopup::listCars() {
    for (int seat : {Group::plain, Group::fiveStars}) {
        auto group = Group::Create(&ItemParent->node());
        group->SetUIState(seat);
        std::vector<CarPtr> cars;
        for (auto& [number, car] : GameData::SaveData->AllCarDic)
            if (!car->isKingCar() && Group::kindOf(*car) == seat) cars.push_back(car);
        for (const CarPtr& car : cars) {
            // The count runs on through both groups. The cars were gathered before this wait, so a
            // change of `AllCarDic` in the meantime cannot upset the loop.
            if (nextCellWaits(AllListItems.size())) co_await nextFrame();
            AllListItems.push_back(GameSellCarListItem::Create(car, group->tcarListParent));
        }
        if (cars.empty())
            create<EmptyCarGroup>("_Popup/GameSellCarListNoneItem", group->tcarListParent)->SetState(seat);
    }
}

void GameSellCarListPopup::ClosePopup() {
    if (!handleBackEvent) return;
    ZubPopupBase::ClosePopup();
    if (GameCarsSellManager::Instance) GameCarsSellManager::Instance->BuyBtnState();
}

void GameSellCarListRefitTipsPopup::ProcessStart() {
    // The copy takes no input, or a tap on it would run `pick` again and ask a second time.
    GameSellCarListItem::Create(SelfCarType, ItemParent)->node().find<Widget>()->takesInput = false;
    if (SelfCarType->IsShow) Warning->text = "ui_sell_shown_text";
    Warning->node().show(Group::kindOf(*SelfCarType) == Group::fiveStars);
    PartsWarning->node().show(SelfCarType->hasPaidParts());
    lieOverEntry();
    ZubPopupBase::ProcessStart();
}

/// The copy of the entry covers the one in the list, as far as the question then stays on the screen.
void GameSellCarListRefitTipsPopup::lieOverEntry() {
    constexpr float margin = 120;
    Node& panel = scaleParent->node();
    ui::layout();
    // How far the panel may move up or down from the middle. With a screen 1920 high and a panel
    // of 1000 that is 460 - 120 = 340; a panel too tall for the margins gets 0 and stays where it
    // is.
    float room = std::max((ui::screen().size.y - ui::sizeOf(&panel).y) / 2 - margin, 0.0f);
    panel.position.y = std::clamp(Position.y - ui::placeOf(ItemParent).y, -room, room);
}

void GameSellCarListRefitTipsPopup::ClickChildBtn(std::string pName) {
    if (pName == "SellBtn" || pName == "CloseBtn") SellCar(pName == "SellBtn");
}

void GameSellCarListRefitTipsPopup::SellCar(bool isSell) {
    // The answer has to go out before the popup closes, because `pick` wakes once it is gone and
    // reads the answer then.
    SellCarAc(isSell);
    ClosePopup();
}
