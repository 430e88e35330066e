/*
 * Shows one king car and carries out the way to get it. InitUI chooses a panel by the car's state:
 * owned, gem price, lock with its reason, or blend slots. While blending, KingBlend holds the
 * chosen cars, AllFixSpaceItem the matching cells under the same indices, and SelectIndex the slot
 * in question. TryToFix and buy both pay, crown the car and run ShowFixEffict, which blocks
 * closing through InEffect until FixUpdateUI restores the panels. The cells' events are static, so
 * the slot handlers check blend before they act.
 */
#include "refit/kings/blend_popup.h"
#include "core/analytics.h"
#include "core/selling/sell_yard.h"
#include "core/shop/shop.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "framework/popups/confirm_popup.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/tip_message.h"
#include "refit/kings/king_list.h"

COMPONENT(GameCarKingBlendPopup);

namespace {
constexpr const char* blendReason = "王牌车合成";
constexpr size_t slotsInFirstOfTwoRows = 3;
constexpr float panelOfOneRow = 628, panelOfTwoRows = 900;  // heights on the panel's own, wider field

/// The room above two rows of cars is tight on short screens only.
float sizeAboveTwoRows() {
    constexpr float onShortest = 0.76f, shortest = 1366, fullHeight = 520;
    // The size is 0.76 at a height of 1366 or less and grows by 1 per 520: a height of 1418 gives
    // 0.76 + 52 / 520 = 0.86, and from about 1491 it stays at 1.
    return std::clamp(onShortest + (ui::screen().size.y - shortest) / fullHeight, onShortest, 1.f);
}
}

void GameCarKingBlendPopup::ProcessAwake() {
    ZubPopupBase::ProcessAwake();
    // Kept for this popup, so a later change of toBlend does not touch it; the opener must set
    // toBlend before the popup awakes.
    CarType = toBlend;
}

void GameCarKingBlendPopup::ProcessStart() {
    // Checked before the base class starts and before a listener is added, since lookAgain and
    // InitUI dereference CarType.
    if (!CarType) {
        logs::error("the popup of a king car was opened without one");
        return node().destroy();
    }
    ZubPopupBase::ProcessStart();
    CloseAC.add(this, &GameCarKingBlendPopup::ClosePopup);
    SelectCarItemAc.add(this, &GameCarKingBlendPopup::SetCarBlendCarSpace);
    RemoverCarItemAc.add(this, &GameCarKingBlendPopup::RemoveCarItemUI);
    OpenCarListUIAc.add(this, &GameCarKingBlendPopup::SelectCarItemUI);
    UpdateUIItemAc.add(this, [this](const CarKingGld&) { lookAgain(); });
    SelfCarData = kingCarToShow(*CarType);
    Showcase->InitShowCarItem(SelfCarData);
    CarName->text = CarType->GetName();
    KingDesText->text = CarType->GetDes();
    LevelIcon->sprite = SelfCarData->configuration().GetLevelSpritePath();
    InitUI();
    Analytics::SendEventByDic("PLOMEK_get_popup_show", {{"car_name", CarType->CarName}});
}

void GameCarKingBlendPopup::InitUI() {
    const CarKingGld& king = *CarType;
    KingCountText->text = std::to_string(obtainedCount());
    // showBlend may have made the panel taller and the turntable smaller; the InitUI after the
    // crowning has to start from the plain layout.
    Bg->h = panelOfOneRow;
    Turntable->scale = vec3(1);
    if (isObtained(king)) showPanel(UnlockShowUI);
    else if (king.UnlockType == byGems) {
        CarBuyText->text = ZubKeys::GetStringStr(king.UnlockMoney);
        showPanel(CarBuyUI);
    } else if (king.UnlockType == byRace) showLock("txt_car_race_lock_tips");
    else if (king.UnlockType == byLevel || king.UnlockType == byLogin) {
        bool level = king.UnlockType == byLevel;
        // goalThatGives may find nothing; the text used then takes no number.
        if (auto goal = goalThatGives(king))
            showLock(level ? "txt_com_gain_by_reach_lv" : "txt_com_unclok_by_login_x", std::to_string(*goal));
        else showLock(level ? "txt_reward_lvup" : "txt_reward_login");
    } else if (!isBlended(king)) showLock("txt_com_not_unlock");
    else if (blendState(king) == Blend::needsKingCars)
        showLock("popup_buycar_unlock_3000", formatText("{0}|{1}", king.UnlockTypeNum, king.UnlockTypeLevel));
    else if (blendState(king) == Blend::needsPopularity)
        showLock("txt_com_unclok_by_reach_lv", std::to_string(GameData::CurCarTypeGldDic.at(king.CarId).CurGroupID));
    else showBlend();
    Showcase->OpePanel->node().show(isObtained(king) || blend);  // what is out of reach only turns by itself
}

void GameCarKingBlendPopup::showPanel(Node* panel) {
    // Shows one of the five and hides the rest, so the argument must be one of them.
    for (auto& each : {UnlockShowUI, LockTipUI, CarFixUI, CarItemUI, CarBuyUI}) each->show(each.get() == panel);
    KingDesText->node().show(panel != CarFixUI.get() && panel != CarItemUI.get());
    // Below the cars to choose from: who has added the last one and taps on there must not press the key that crowns.
    Banner->setIndex(panel == CarItemUI.get());
}

void GameCarKingBlendPopup::showLock(const std::string& text, const std::string& with) {
    UnLockDes->text = text;
    UnLockDes->with = with;
    showPanel(LockTipUI);
}

void GameCarKingBlendPopup::showBlend() {
    bool twoRows = CarType->NeedCarList().size() > 1;
    // Must run once per popup: the loop below appends to AllFixSpaceItem, and a second run would
    // add duplicate slots and forget the chosen cars.
    blend.emplace(*CarType);
    Bg->h = twoRows ? panelOfTwoRows : panelOfOneRow;
    if (twoRows) Turntable->scale = vec3(sizeAboveTwoRows());
    CarFixParent2->show(twoRows);
    for (const std::string& type : blend->slotTypes) {
        size_t index = AllFixSpaceItem.size();
        // With five slots in two rows, indices 0 to 2 go to the first row, 3 and 4 to the second.
        Node* row = twoRows && index >= slotsInFirstOfTwoRows ? CarFixParent2 : CarFixParent;
        auto slot = CarFixSpaceItem::Create(row, type);
        slot->SelfIndex = int(index);
        if (!twoRows && blend->slotTypes.size() > 4) slot->StarImages->size *= 0.8f;  // narrow places
        AllFixSpaceItem.push_back(slot);
    }
    BlendUsedMoney->text = ZubKeys::GetStringStr(CarType->UnlockMoney);
    UpdateBlendNumText();
    showPanel(CarFixUI);
}

// This changes the look alone; a press on the grey key still reaches TryToFix, which answers with
// a tip.
void GameCarKingBlendPopup::UpdateBlendNumText() { FixBtn->look = blend->complete() ? "key.yellow" : "key.grey"; }

void GameCarKingBlendPopup::SelectCarItemUI(int index, const std::string& carType) {
    if (!blend) return;  // the slot belongs to another of these popups
    // Remembered for SetCarBlendCarSpace, whose event carries the car but no slot.
    SelectIndex = index;
    CarItemParent->destroyChildren();
    for (const CarPtr& car : blend->candidates(index)) GameBlendCarListItem::Create(car, CarItemParent);
    if (!CarItemParent->child(0)) GameCarKingBlendNoneItem::Create(CarItemParent, carType);
    showPanel(CarItemUI);
}

void GameCarKingBlendPopup::SetCarBlendCarSpace(CarPtr carData) {
    if (!blend) return;
    blend->cars.at(SelectIndex) = carData;
    AllFixSpaceItem.at(SelectIndex)->SetCarMsg(carData);
    UpdateBlendNumText();
    showPanel(CarFixUI);
}

void GameCarKingBlendPopup::RemoveCarItemUI(int index) {
    SelectIndex = index;
    SetCarBlendCarSpace(nullptr);
}

Routine GameCarKingBlendPopup::TryToFix(bool pCheckMoney) {
    constexpr float countDelay = 0.5f;
    float price = float(CarType->UnlockMoney);
    // An owned car must not be paid for again, and without a blend there are no slots to read.
    if (isObtained(*CarType) || !blend) co_return;
    if (!blend->complete()) {
        ZubTipMessage::Show("popup_carking_tip_addcar");
        co_return;
    }
    if (pCheckMoney && !canAfford(ZubKeys::GoldKey, price)) co_return;
    if (std::ranges::any_of(blend->cars, [](const CarPtr& car) { return car && car->hasPaidParts(); })) {
        Question crown("ui_paid_parts_go", "ui_blend_key", "ui_key_back", "_Popup/GameCarKingBlendSurePopup");
        co_await crown.answered();
        // Nothing has been spent while the question was open, so a refusal leaves the slots as
        // they are.
        if (!crown.confirmed()) co_return;
    }
    // The money, the cars and the king change hands in this one frame: no kill can part them.
    spend(ZubKeys::GoldKey, price, blendReason, &BlendUsedMoney->node(), countDelay);
    blend->consumeCars();
    crownKingCar(SelfCarData);
    ShowFixEffict();
}

void GameCarKingBlendPopup::buy() {
    // The ownership test comes first, since trySpend would already take the gems.
    if (isObtained(*CarType) || !trySpend(ZubKeys::GemKey, CarType->UnlockMoney, "王牌车购买", BuyBtn)) return;
    Analytics::SendEventByDic("Coin_consume",
                              {{"position", blendReason}, {"number", std::to_string(CarType->UnlockMoney)}});
    crownKingCar(SelfCarData);
    ShowFixEffict();
}

Routine GameCarKingBlendPopup::ShowFixEffict() {
    constexpr float stepDown = 130, toFloor = 120, belowStage = 350, crownAppears = 0.35f, crownFlies = 0.65f;
    InputLock noTouches;  // the bars above would open the shop over it
    // Read after crownKingCar, so the new car is counted: a third king car shows 2 first and then
    // 3.
    int count = obtainedCount();
    // From here ClosePopup and lookAgain return at once, until FixUpdateUI clears the flag.
    InEffect = true;
    CloseBtn->hide();
    Lower->takesInput = false;
    RefList<Image> blended;
    // A shown RemoverBtn marks a filled slot; a car bought for gems has no slots, so the list
    // stays empty.
    for (auto& slot : AllFixSpaceItem)
        if (slot->RemoverBtn->shown()) blended.push_back(slot->CarIcon);
    Crowning->showcase = Showcase;
    // The showcase goes down by 130 and the floor lies 120 below that, so the stage is set 250
    // beneath the turntable's place.
    Crowning->stage = ui::placeOf(Turntable) - vec2(0, stepDown + toFloor);
    fadeTo(Lower, 0, 0.2f);
    fadeTo(Halo, 0, 0.2f);
    moveYTo(&Showcase->node(), -stepDown, 0.4f, Ease::quadOut);
    scaleTo(Turntable, 1, 0.4f, Ease::quadOut);
    Showcase->ShowCarmre->Panle->hide();
    FixEffict->show();
    FiveStar->scale = BlendText->node().scale = vec3(0);
    co_await Crowning->blend(blended);
    Glory->show();
    co_await Crowning->appear();
    co_await Crowning->crown();

    scaleTo(FiveStar, 1, 0.3f, Ease::backOut);
    CompletionEffect->node().show();
    CompletionEffect->play();
    playSound("_Sounds/LevleUp_01");
    Analytics::SendEventByDic("PLOMEK_get", {{"car_name", CarType->CarName}});
    Analytics::SendEventByDic("PLOMEK_levelup", {{"level", std::to_string(count)}});
    co_await seconds(0.5);
    ui::setPlace(&BlendText->node(), Crowning->stage - vec2(0, belowStage));
    BlendText->with = std::to_string(count - 1);
    scaleTo(&BlendText->node(), 1, 0.4f, Ease::backOut);
    co_await seconds(0.8);

    BlendText->with = std::to_string(count);
    scaleTo(&BlendText->node(), 1.25f, 0.12f, Ease::quadOut).times(2, true);
    playSound("_Sounds/effect_pop");
    co_await seconds(0.7);
    scaleTo(&BlendText->node(), 0, 0.3f);
    auto crown = ComFlyStarTool::FlyIcon(Crowning->placeOfCrown(), ui::placeOf(FlyToPos), crownAppears, crownFlies);
    crown->SetIcon("Icons/ico_car_king");
    crown->ToScale = vec3(0.3f);
    crown->UseScaleAppear = true;
    // Waits 0.35 + 0.65 = 1 second, the crown's whole flight, so that the counter rises as it
    // lands.
    co_await seconds(crownAppears + crownFlies);
    KingCountText->text = std::to_string(count);
    scaleTo(&KingCountText->node(), 1.4f, 0.12f, Ease::quadOut).times(2, true);
    co_await seconds(0.35);
    FixUpdateUI();
    // Tried after FixUpdateUI, when the celebration is over and the popup can be closed again.
    if (SellYard::carKingFtueState > 1) GameManager::TryShowPageAds(3, blendReason);
}

void GameCarKingBlendPopup::FixUpdateUI() {
    // InEffect is still set, so this popup's own lookAgain ignores the event; InitUI below does
    // the update.
    UpdateUIItemAc(*CarType);
    FixEffict->hide();
    Glory->hide();
    CompletionEffect->node().hide();
    Showcase->ShowCarmre->Panle->show();
    CloseBtn->show();
    Lower->takesInput = true;
    fadeTo(Lower, 1, 0.2f);
    fadeTo(Halo, 1, 0.2f);
    moveYTo(&Showcase->node(), 0, 0.3f, Ease::quadOut);
    InitUI();
    InEffect = false;
}

/// The shop, opened above, has given a king car: this one, or one that opens the way to it.
void GameCarKingBlendPopup::lookAgain() {
    if (InEffect) return;
    if (isObtained(*CarType)) fixing.stop();  // and with it its question
    SelfCarData = kingCarToShow(*CarType);
    KingCountText->text = std::to_string(obtainedCount());
    // With an unfinished blend InitUI is skipped, since it would build the slots again; the count
    // above is therefore set separately.
    if (isObtained(*CarType) || !blend) InitUI();
}

void GameCarKingBlendPopup::ClickChildBtn(std::string pName) {
    if (pName == "FixBtn") fixing = TryToFix(true);
    else if (pName == "BuyBtn") buy();
    else if (pName == "WatchBtn") watchKingCar(SelfCarData);
    else if (pName == "BackToSlotsBtn") showPanel(CarFixUI);
    else if (pName == "BuyAllBtn") {
        openShop(Shop::packsTab);
        ClosePopup();
    }
}

bool GameCarKingBlendPopup::ProcessBackKeyEvent() {
    // From the list of cars the back key returns to the slots, leaving their contents unchanged.
    if (!CarItemUI->shown()) return ZubPopupBase::ProcessBackKeyEvent();
    showPanel(CarFixUI);
    return true;
}

void GameCarKingBlendPopup::ClosePopup() {
    // CloseAC also ends here, so a request from a cell is dropped too while the celebration runs.
    if (!handleBackEvent || InEffect) return;
    ZubPopupBase::ClosePopup();
    Shop::CheckKingCarGiftPopup();
}
