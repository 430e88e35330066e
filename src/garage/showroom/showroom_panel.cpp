/*
 * Runs the showroom's panel for the stand in view: its car and income, or the offer to fill or
 * unlock it. InitUI rebuilds the whole panel from the stand's state and is called again after a
 * change, while onFrame keeps the income bar and the sum to collect up to date. GetEarning empties
 * what the stands have gathered and pays it out, doubled after a video.
 */
#include "config/localization.h"
#include "core/analytics.h"
#include "core/garage/barn.h"
#include "core/tasks/tasks.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "engine/space/particles.h"
#include "framework/currency/payment.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/tip_message.h"
#include "garage/showroom/showroom_scene.h"
#include "garage/slot_unlock_popup.h"
#include "repair/hand_tip.h"

namespace {
// Decides between two ways of unlocking: paying straight from the panel, or through a popup of its
// own.
bool paysOnTheSpot() { return GameData::Abtest_GP_ABCTest != 0; }
}

// Seats are added in the order of the stands, and showSeats later uses the place in the list as
// the stand's index, so the two must agree.
void GameCarsPortManager::setUpPanel() {
    for (CarRefitPort& each : AllCarRefitPortDic())
        RefitPortSeatItems.push_back(RefitPortSeatItem::Create(each.Index, &IndexScrollRect->node()));
    slotOpenedAc.add(this, &GameCarsPortManager::InitUI);
    PlayEarningAnimAc.add(this, &GameCarsPortManager::playEarning);
    CurHandTipAc.add(this, &GameCarsPortManager::CurViewTips);
    BtnRvDoubleEarning->offer("CarEarning_rv", "内容_RV双倍放置收益", this, [this] { GetEarning(2); });
    BtnRv->offer("CarBarn_rv", "内容_RV扩展车位i", this, [this] {
        BtnRv->node().hide();
        // The stand is asked for when the reward arrives, not when the video is offered.
        stand().boostCar();
        InitUI();
    });
}

void GameCarsPortManager::InitUI() {
    CarPtr car = stand().Car();
    // All keys go first; the panel chosen below brings back only those that fit the stand.
    hideStandKeys();
    showSeats();
    CarSpaceFullMsg->node().show(car != nullptr);
    EarningBG->show(car != nullptr);
    CarEmtySeat->show(!car);
    if (car) showCarPanel(car);
    else showVacantPanel();
    SetEarningState(Earnings() > 0);
    HideHandTip();
}

void GameCarsPortManager::showSeats() {
    int last = int(RefitPortSeatItems.size()) - 1;
    for (int index = 0; index <= last; ++index) RefitPortSeatItems[index]->InitUI(index);
    // Keeps a neighbour visible on both sides: of five seats, the first scrolls to page 1 and the
    // last to page 3. Below three seats the bounds would cross, which std::clamp does not allow.
    IndexScrollRect->scrollToPage(last < 2 ? last : std::clamp(SelectIndex, 1, last - 1), true);
}

void GameCarsPortManager::hideStandKeys() {
    for (auto& key : {SelectYesBtn, RefitBtn, UnLockBtn, SoldOuBtn}) key->hide();
}

void GameCarsPortManager::showCarPanel(const CarPtr& car) {
    CarSpaceFullMsg->Init(car);
    CarSpaceFullMsg->InitBG2();
    const float step = stepOf(*car);
    // Small steps keep one decimal, as 0.4 would otherwise read +0; from 1 on the fraction is cut,
    // so 2.7 reads +2.
    AddMoneyText->text = step < 1 ? formatText("+{0:F1}", step) : formatText("+{0}", int(step));
    showIncome();
    BtnRv->node().hide();
    SoldOuBtn->show();
    if (!Barn::offersRefit(*car)) return;
    RefitBtn->show();
    Analytics::SendEventByDic("CarRefit_show", {{"Position", "展厅"}});
}

// Covers both a free stand and a locked one. The popularity needed is shown only while it is out
// of reach; after that the sign for sale takes its place.
void GameCarsPortManager::showVacantPanel() {
    const CarSpaceGld& row = stand().spaceGld;
    const bool locked = stand().State == CarRefitPort::locked, forSale = stand().withinReach();
    CarPaceSeatTxt->text = formatText("#{0}", SelectIndex + 1);
    CarEmtyState[0]->show(!locked);
    CarEmtyState[1]->show(locked);
    SelectYesBtn->show(!locked);
    UnLockBtn->show(locked);
    UnLockBtn->find<Widget>()->look = forSale ? "key.green" : "key.grey";
    CarLockTitleTxt->with = std::to_string(row.Popularity);
    CarLockTitleTxt->node().show(!forSale);
    ForSale->show(forSale);
    LockIcon->sprite = ZubKeys::GetCurrencyIcon(row.MoneyType, "XL");
    LockIcon->node().show(paysOnTheSpot());
    CarlockPriceTxt->text = paysOnTheSpot() ? ZubKeys::GetStringStr(row.Money) : "txt_com_unlock";
}

void GameCarsPortManager::unlockStand() {
    constexpr float countDelay = 0.5f;
    const CarSpaceGld& row = stand().spaceGld;
    if (stand().State != CarRefitPort::locked) return;
    // Popularity is tested before either way of paying, so neither can get round it.
    if (!stand().withinReach()) return ZubTipMessage::Show("txt_tip_notenough_popularity", ZubKeys::PopKey);
    if (!paysOnTheSpot()) {
        GameSellCarPortLockPopup::Show(row.Index, CarSpaceType::Show);
    } else if (GameData::CurFtueStep == TutorialStep::secondStand || canAfford(row.MoneyType, row.Money)) {
        // During the tutorial step secondStand this is reached without asking canAfford.
        spend(row.MoneyType, row.Money, "解锁展厅车位", UnLockBtn, countDelay);
        unlockSlot(CarSpaceType::Show, row.Index);
    }
}

void GameCarsPortManager::onFrame() {
    constexpr float lookEvery = 0.5f;
    if ((Timer -= world().clocks.frame) < 0) {
        Timer = lookEvery;
        // Only ever shows the sum or renews it; hiding is left to GetEarning and InitUI.
        if (Earnings() > 0) SetEarningState(true);
    }
    showIncome();
}

void GameCarsPortManager::showIncome() {
    CarPtr car = stand().Car();
    if (!car) return;
    bool full = stand().isFull();
    // A full stand gets a full bar whatever its step says, and the text gives way to a notice.
    EProgress->fill = full ? 1 : stand().secondsIntoStep / stepSeconds;
    EProgress->look = full ? "bar.yellow" : "bar.green";
    EarningsTxt->text =
        full ? "tip_port_max_time60"
             : formatText("{0}/{1}", int(float(rateOf(*car)) * boostOf(*car)), GameLocalization::Get("txt_com_minute"));
}

void GameCarsPortManager::playEarning() {
    constexpr float rise = 130, time = 1.4f;
    if (!m_InMoveCamAnim || !stand().Car() || stand().isFull()) return;
    // A new coin step can come while the last text still rises, so the old movement is stopped and
    // height and opacity are reset before it starts again.
    cancelTweens(&AddMoneyTextAnim->node());
    AddMoneyTextAnim->node().position.y = 0;
    AddMoneyTextAnim->alpha = 1;
    moveYTo(&AddMoneyTextAnim->node(), rise, time, Ease::quadOut);
    fadeTo(AddMoneyTextAnim, 0, time / 2).delay(time / 2);
    playParticles(moneyParticle);
}

void GameCarsPortManager::GetEarning(int Rato) {
    // The factor applies to the payment alone: a collected 150 pays 300 after a video. With
    // nothing collected there is no pay, no sound and no progress in the daily task.
    if (double sum = collect(); sum > 0) {
        payWithIcons(ZubKeys::GoldKey, sum * Rato, "展厅收益", &AllEarningsTxt->node());
        playSound("_Sounds/money");
        Tasks::UpdateDailyTaskAc(GameTaskType::ClickEarningCount);
    }
    SetEarningState(false);
}

void GameCarsPortManager::SetEarningState(bool State) {
    AllEarningBG->show(State);
    if (State) AllEarningsTxt->text = ZubKeys::GetStringStr(Earnings());
}

void GameCarsPortManager::CurViewTips() {
    constexpr float beat = 0.17f;
    if (!HandTip) HandTip = createTemplate("ComHandTip", BackBtn->parent());
    Ref<ComHandTip> hand = HandTip->find<ComHandTip>();
    hand->Hide();
    cancelTweens(BackBtn);
    // A pulse broken off halfway leaves the key enlarged, so its size is reset before the next.
    BackBtn->scale = vec3(1);
    scaleTo(BackBtn, 1.5f, beat).times(4, true).then([this, hand] {
        // InitUI may have removed the hand during the pulse, hence the check.
        if (hand) hand->restOn(BackBtn, {});
    });
}

void GameCarsPortManager::HideHandTip() {
    // The member is emptied as the hand goes, so the next CurViewTips makes a new one.
    if (HandTip) std::exchange(HandTip, nullptr)->destroy();
}
