/*
 * Keeps bubbles over spots of the 3D yard and fills them with the state of what they stand on.
 * `standOver` installs a function that gives the screen place and sets the scale; a tap goes
 * through `tapped` to `Hide`, which hands it to the port or collects the showroom's earnings.
 * `Create` leaves `Index` at 0, so the caller sets it before a port is read or tapped.
 */
#include "selling/bubbles.h"
#include "config/localization.h"
#include "core/cars/car_data.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "core/tables/car_tables.h"
#include "core/zub_keys.h"
#include "engine/data/clock_text.h"
#include "engine/space/pose.h"
#include "selling/sell_yard.h"
#include <algorithm>

COMPONENT(ComCarSellPortStateUI);
COMPONENT(ComCarSellPortTipUI);
COMPONENT(ComCarRefitPortStateUI);

namespace {
constexpr float popTime = 0.2f;
constexpr float smallestScale = 0.5f, largestScale = 1.15f;

// A tween still running would go on writing the scale, so it is cancelled before the part starts
// from zero.
void popIn(Node* part) {
    cancelTweens(part);
    part->scale = vec3(0);
    scaleTo(part, 1, popTime, Ease::backOut);
}

GameCarsSellManager& yard() { return *GameCarsSellManager::Instance; }
}

// The remainder drops whole days: 93784 seconds, a day and 7384 seconds, gives "02:03:04", and
// exactly one day gives zeros.
std::string clockText(int64_t seconds) { return hourClock(seconds % days); }

void YardBubble::standOver(Ref<Node> spot) {
    for (auto& key : node().findAll<Touchable>()) key->movesWithView = true;
    node().find<Widget>()->follows = [this, spot, view = yard().View] {
        // Once the spot or the view is gone, the bubble rests at the origin instead of reading a
        // dead node.
        if (!spot || !view) return vec2(0);
        // With a pinch limit of 10, a camera size of 8 gives 1.25, held to 1.15, and a size of 25
        // gives 0.4, held to 0.5.
        node().scale = vec3(std::clamp(view->CamPinchLimit.z / view->m_camera->size, smallestScale, largestScale));
        return ui::placeAt(view->m_camera->toScreen(worldPosition(spot)));
    };
}

void YardBubble::tapped() {
    if (yard().takesTaps()) Hide();
}

Ref<ComCarSellPortStateUI> ComCarSellPortStateUI::Create(Node* tParent) {
    return create<ComCarSellPortStateUI>("ComCarSellPortStateUI", tParent);
}

const CarSellPort& ComCarSellPortStateUI::port() const { return SellYard::AllCarSellPortDic()[Index]; }

// `state` doubles as the index into `UIState`, so that list must keep the order of the port's
// states. Each call replays the pop; `showTimeLeft` alone refreshes the clock without it.
void ComCarSellPortStateUI::InitUI(int state) {
    for (int view = 0; view < int(UIState.size()); ++view) UIState[view]->show(view == state);
    for (auto& view : LockState) view->hide();
    if (state == CarSellPort::locked) showLock();
    if (auto car = port().Car()) {
        SellPriceTxt->text = PriceTxt->text = ZubKeys::GetStringStr(GameData::CarReallyPrice(*car));
        ExpTxt->text = "+" + ZubKeys::GetStringStr(car->configuration().ExpNum);
    }
    if (state == CarSellPort::selling) showTimeLeft();
    popIn(UIParent);
    SelfState = state;
}

void ComCarSellPortStateUI::showLock() {
    const CarSpaceGld& row = port().spaceGld;
    // Reaching the level is enough: for a row that asks for 5, level 4 shows the first view and
    // level 5 the second.
    LockState[Popularity::CarPopularityLevel() < row.Popularity ? 0 : 1]->show();
    LockLevelTxt->text = formatText(GameLocalization::Get("txt_com_unlock_by_lv"), row.Popularity);
    LockPriceTxt->text = ZubKeys::GetStringStr(row.Money);
    LockPriceIcon->sprite = ZubKeys::GetCurrencyIcon(row.MoneyType);
}

void ComCarSellPortStateUI::showTimeLeft() { TimerTxt->text = clockText(port().secondsLeft()); }

void ComCarSellPortStateUI::Hide() { yard().gameCarPortBdTags[Index]->ProcessSelect(); }

Ref<ComCarSellPortTipUI> ComCarSellPortTipUI::Create(Node* tParent) {
    auto tip = create<ComCarSellPortTipUI>("ComCarSellPortTipUI", tParent);
    popIn(tip->UIParent);
    return tip;
}

void ComCarSellPortTipUI::Hide() { yard().gameCarPortBdTags[Index]->ProcessSelect(); }

Ref<ComCarRefitPortStateUI> ComCarRefitPortStateUI::Create(Node* tParent) {
    return create<ComCarRefitPortStateUI>("ComCarRefitPortStateUI", tParent);
}

void ComCarRefitPortStateUI::InitUI(float value) { PriceTxt->text = ZubKeys::GetStringStr(value); }

void ComCarRefitPortStateUI::Hide() { yard().GetRefitReward(); }
