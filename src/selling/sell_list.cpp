#include "selling/sell_list.h"
#include "car/pictures/car_icon.h"
#include "core/cars/car_save_data.h"
#include "core/game_data.h"
#include "core/scene_id.h"
#include "core/tables/car_tables.h"
#include "core/zub_keys.h"
#include "framework/popups/dialog_manager.h"
#include "selling/sell_yard.h"
#include <algorithm>

COMPONENT(GameSellCarListItem);
COMPONENT(GameSellCarListItemParent);
COMPONENT(GameSellCarListNoneItem);
COMPONENT(GameSellCarListPopup);
COMPONENT(GameSellCarListRefitTipsPopup);

namespace {
constexpr int plainGroup = 0, fiveStarGroup = 1;

int groupOf(const CarData& car) { return car.Stars() > 4 ? fiveStarGroup : plainGroup; }
}

Ref<GameSellCarListItem> GameSellCarListItem::Create(CarPtr pCarType, Node* pParent) {
    auto item = create<GameSellCarListItem>("_Popup/GameSellCarListItem", pParent);
    item->Init(std::move(pCarType));
    return item;
}

void GameSellCarListItem::Init(CarPtr car) {
    const CarConfiguration& model = car->configuration();
    SelfCarType = car;
    showCarIcon(IconImage, *car);
    LevelIcon->sprite = model.GetLevelSpritePath();
    NameText->text = model.NameKey();
    PriceTxt->text = ZubKeys::GetStringStr(GameData::CarReallyPrice(*car));
    ExpTxt->text = "+" + ZubKeys::GetStringStr(model.ExpNum);
    StarImages->lit = car->Stars();
    StarImages->node().show(!car->isKingCar());
    CarKingIcon->show(car->isKingCar());
    RefitState->show(car->IsRefit);
    SelectBtn->look = BgSprites.at(groupOf(*car));
    NameText->colour = TextColors.at(groupOf(*car));
}

void GameSellCarListItem::ClickBtn(std::string pName) {
    if (pName == "SelectBtn") pick();
}

Routine GameSellCarListItem::pick() {
    // The question recommends the showroom.
    if (groupOf(*SelfCarType) == fiveStarGroup && templateExists(scenePath(SceneId::CarsPort))) {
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

Ref<GameSellCarListItemParent> GameSellCarListItemParent::Create(Node* tParent) {
    return create<GameSellCarListItemParent>("_Popup/GameSellCarListItemParent", tParent);
}

void GameSellCarListItemParent::SetUIState(int seat) {
    TitleTxt->text = seat == fiveStarGroup ? "txt_com_car_type_can_show" : "txt_com_car_type_normal";
    Header->look = BgColors.at(seat);
}

Ref<GameSellCarListNoneItem> GameSellCarListNoneItem::Create(Node* pParent) {
    return create<GameSellCarListNoneItem>("_Popup/GameSellCarListNoneItem", pParent);
}

void GameSellCarListNoneItem::SetState(int state) {
    TitleText->colour = TitleColors.at(state);
    node().find<Widget>()->look = BgColors.at(state);
}

void GameSellCarListNoneItem::ClickBtn(std::string pName) {
    if (pName != "GotoCurListBtn") return;
    GameSellCarListPopup::UpDateCarPortAc();
    openPopup("_Popup/GameCurViewPopup");
}

void GameSellCarListPopup::ProcessAwake() {
    ZubPopupBase::ProcessAwake();
    Instance = this;
}

void GameSellCarListPopup::ProcessStart() {
    UpDateCarPortAc.add(this, &GameSellCarListPopup::ClosePopup);
    ZubPopupBase::ProcessStart();
    addGroup(plainGroup);
    addGroup(fiveStarGroup);
}

void GameSellCarListPopup::addGroup(int seat) {
    auto group = GameSellCarListItemParent::Create(&ItemParent->node());
    group->SetUIState(seat);
    size_t listedBefore = AllListItems.size();
    for (auto& [number, car] : GameData::SaveData->AllCarDic)
        if (!car->isKingCar() && groupOf(*car) == seat)
            AllListItems.push_back(GameSellCarListItem::Create(car, group->tcarListParent));
    if (AllListItems.size() == listedBefore) GameSellCarListNoneItem::Create(group->tcarListParent)->SetState(seat);
}

void GameSellCarListPopup::ClosePopup() {
    if (!handleBackEvent) return;
    ZubPopupBase::ClosePopup();
    if (GameCarsSellManager::Instance) GameCarsSellManager::Instance->BuyBtnState();
}

void GameSellCarListRefitTipsPopup::ProcessStart() {
    GameSellCarListItem::Create(SelfCarType, ItemParent)->node().find<Widget>()->takesInput = false;
    lieOverEntry();
    ZubPopupBase::ProcessStart();
}

/// The copy of the entry covers the one in the list, as far as the question then stays on the screen.
void GameSellCarListRefitTipsPopup::lieOverEntry() {
    constexpr float margin = 120;
    Node& panel = scaleParent->node();
    ui::layout();
    float room = std::max((ui::screen().size.y - ui::sizeOf(&panel).y) / 2 - margin, 0.0f);
    panel.position.y = std::clamp(Position.y - ui::placeOf(ItemParent).y, -room, room);
}

void GameSellCarListRefitTipsPopup::ClickChildBtn(std::string pName) {
    if (pName == "SellBtn" || pName == "CloseBtn") SellCar(pName == "SellBtn");
}

void GameSellCarListRefitTipsPopup::SellCar(bool isSell) {
    SellCarAc(isSell);
    ClosePopup();
}
