/*
 * Runs the popup for one car sale: it keeps the port that was selected on opening, shows its car,
 * price and time left, and turns a payment or a watched video into a shorter sale. Both ways meet
 * in speedUp, which either brings the port's end time closer or sells through SellCarImmediate.
 * endsSale makes that choice for the labels too, so they promise what speedUp will do. onFrame
 * closes the popup once the sale no longer runs.
 */
#include "selling/speed_up_popup.h"
#include "car/used_car_item.h"
#include "config/localization.h"
#include "core/analytics.h"
#include "core/cars/car_data.h"
#include "core/game_data.h"
#include "core/selling/sell_yard.h"
#include "core/tables/car_tables.h"
#include "core/tasks/tasks.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "engine/space/studio.h"
#include "engine/ui/canvas/unicode.h"
#include "engine/ui/second_tap.h"
#include "framework/currency/payment.h"
#include "selling/sell_port.h"

COMPONENT(GameCarSellTipsPopup);

namespace {
constexpr const char* reportedAs = "立即卖车";

bool isUsualGroup() { return GameData::Abtest_GP_ABCTest == 0; }
}

CarSellPort& GameCarSellTipsPopup::port() const { return SellYard::AllCarSellPortDic().at(Index); }

void GameCarSellTipsPopup::ProcessAwake() {
    ZubPopupBase::ProcessAwake();
    Tasks::UpdateDailyTaskTimeAc();
    Instance = this;
    Index = SellYard::SelectedPortIndex;
    SelfCar = port().Car();
}

void GameCarSellTipsPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    // Without a car nothing is filled in, and onFrame closes the popup because saleRuns is false.
    if (!SelfCar) return;
    CarSellPrice = GameData::CarReallyPrice(*SelfCar);
    // Drawn once, so labels and payment use the same bonus. The cast drops the fraction: 205 times
    // 1.05 is 215.25 and gives 215.
    CarSellRvAddPrice = int(world().random.between(0.9f, 1.1f) * float(SelfCar->configuration().SellRVAddPrice));
    showCar();
    showPriceDigits();
    showTimeLeft();
    GemPricetxt->text = formatText("-{0}", UseGem);
    BtnRv->setPlacement(formatText("SellCar_rv_{0}", Index), "内容_RV立即卖车");
    BtnRv->OnRewardAc.set(this, &GameCarSellTipsPopup::OnRvResult);
    InitAdCount();
}

void GameCarSellTipsPopup::showCar() {
    const CarConfiguration& model = SelfCar->configuration();
    filmCar();
    CarNametxt->text = model.NameKey();
    CarLevelImage->sprite = model.GetLevelSpritePath();
    ExpTxt->text = "+" + ZubKeys::GetStringStr(model.ExpNum);
    RVAddPriceTxt->text = "+" + ZubKeys::GetStringStr(CarSellRvAddPrice);
}

/// The picture stands still, so it is drawn once.
Routine GameCarSellTipsPopup::filmCar() {
    constexpr float usualLength = 4.3f, usualHeight = 1.6f;  // of the car that the template's lens is set for
    constexpr float fadeTime = 0.15f;
    forecourt = create<Studio>("_Yard/Forecourt", &world().scene());
    auto car = GameUsedCarItem::Create(forecourt->node().findNode("CarStand"), SelfCar, true, 256)->CarHandler;
    vec3 size = car->Shape().bounds.size();
    // The largest ratio wins, so the car fits both ways: 5.16 long and 1.6 high give 1.2 and 1,
    // hence 1.2 times the angle. A small car narrows it to 0.85 at the least.
    forecourt->camera()->fov *= std::max({size.z / usualLength, size.y / usualHeight, 0.85f});
    co_await car->built();
    // The popup may close during the wait, and onDestroy then takes the studio away.
    if (!forecourt) co_return;
    CarIconImage->sprite = forecourt->sprite();
    fadeTo(CarIconImage, 1, fadeTime);
}

// The studio hangs in the world's scene, not under the popup, so it has to be destroyed by hand.
void GameCarSellTipsPopup::onDestroy() {
    if (forecourt) forecourt->node().destroy();
    ZubPopupBase::onDestroy();
}

// Aligns the price to the right: with six cells and "4800", cells 0 and 1 turn grey and cells 2 to
// 5 take one sign each. Decoding first keeps a sign of several bytes whole.
void GameCarSellTipsPopup::showPriceDigits() {
    auto signs = unicode::decode(ZubKeys::GetStringStr(CarSellPrice));
    int emptyCells = int(NumberTexts.size()) - int(signs.size());
    for (int cell = 0; cell < int(NumberTexts.size()); ++cell) {
        if (cell < emptyCells) NumberTexts[cell]->colour = GrayColor;
        else NumberTexts[cell]->text = unicode::encode(signs.substr(cell - emptyCells, 1));
    }
}

// Only group 0 can pay with coins, and only there does NowSellRVCount limit the video.
void GameCarSellTipsPopup::InitAdCount() {
    GemSellBtn->show(isUsualGroup());
    BtnRv->setUsable(!isUsualGroup() || GameData::NowSellRVCount > 0);
}

void GameCarSellTipsPopup::onFrame() {
    if (saleRuns()) showTimeLeft();
    else ClosePopup();
}

/// Each key says what it would do now.
void GameCarSellTipsPopup::showTimeLeft() {
    Timer->text = clockText(port().secondsLeft());
    std::string sellNow = formatText("{0}  {1}", GameLocalization::Get("popup_carselltip_btn_rv"),
                                     ZubKeys::GetStringStr(CarSellPrice + CarSellRvAddPrice));
    CarSelltxt->text = endsSale(false) ? sellNow : "ui_speed_minutes";
    NoteTxt->text = endsSale(false) ? "ui_speed_tip_text" : "ui_speed_text";
    NoteTxt->with = ZubKeys::GetStringStr(CarSellRvAddPrice);
    RVPricetxt->text = endsSale(true) ? sellNow : "ui_speed_minutes";
}

bool GameCarSellTipsPopup::saleRuns() const {
    return SelfCar && port().State == CarSellPort::selling && port().Timer.get() >= GameData::NowTime();
}

bool GameCarSellTipsPopup::endsSale(bool byVideo) const {
    if (GameData::CurFtueStep == TutorialStep::firstSpeedUp || (byVideo && !isUsualGroup())) return true;
    // Strictly less: with exactly RvSubdMinutes left the sale is shortened to end now, so speedUp
    // never moves the end into the past.
    return port().secondsLeft() < int64_t(RvSubdMinutes * minutes);
}

void GameCarSellTipsPopup::OnSellClick() {
    // saleRuns is asked first, so no coins are taken for a sale that is already over.
    if (!saleRuns() || !trySpend(ZubKeys::GemKey, UseGem, reportedAs, GemSellBtn)) return;
    GemSellBtn->findAbove<LosesSecondTap>()->startAnew(GemSellBtn);  // many pay for another half an hour at once
    Analytics::SendEventByDic("Coin_consume", {{"position", reportedAs}, {"number", formatText("{0}", UseGem)}});
    speedUp(false);
}

void GameCarSellTipsPopup::OnRvResult(bool obj) {
    // The sale may have run out while the video played, so it is checked again.
    if (obj && saleRuns()) speedUp(true);
}

void GameCarSellTipsPopup::speedUp(bool byVideo) {
    if (endsSale(byVideo)) return SellCarImmediate();
    // With the default 30 minutes, 75 left become 45, then 15, and the third time endsSale is
    // true.
    port().Timer = port().Timer.get() - int64_t(RvSubdMinutes * minutes);
    Timer->node().scale = vec3(1.3f);
    scaleTo(&Timer->node(), 1, 0.3f, Ease::backOut);
}

void GameCarSellTipsPopup::SellCarImmediate() {
    // Paid only if the port really hands over a car; the port's update and the closing follow
    // either way.
    if (auto car = port().handOver()) payForSoldCar(*car, CarSellRvAddPrice, ui::placeOf(&RVPricetxt->node()));
    SellYard::UpdateSellCarPortAc(Index);
    ClosePopup();
}
