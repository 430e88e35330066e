/*
 * Runs the home screen. The first frame clears what other rooms left in shared state, subscribes
 * to the events, draws the ports and starts `StartFtue`, which waits for the end of loading and
 * then runs either a lesson or the start checks. From then on `onFrame` opens queued popups and
 * refreshes the ports once a second, while presses come in through `OnPressEvent`. `m_InFtue`
 * holds back both taps and queue during a lesson; `EnableAutoPop` holds back the queue during the
 * start checks as well.
 */
#include "selling/sell_yard.h"
#include "car/pictures/car_icon.h"
#include "core/activities/trophy.h"
#include "core/cars/car_save_data.h"
#include "core/cars/car_stock.h"
#include "core/cars/special_cars.h"
#include "core/game_data.h"
#include "core/garage/barn.h"
#include "core/garage/showroom.h"
#include "core/market/market.h"
#include "core/market/market_levels.h"
#include "core/messages/messages.h"
#include "core/rewards/rewards.h"
#include "core/shop/shop.h"
#include "core/tables/task_tables.h"
#include "core/tasks/tasks.h"
#include "core/zub_keys.h"
#include "engine/space/collider.h"
#include "framework/currency/currency_bar.h"
#include "framework/currency/payment.h"
#include "framework/currency/sale_cheer.h"
#include "framework/game/game_manager.h"
#include "framework/game/lesson.h"
#include "framework/guide/guide_turn.h"
#include "framework/popups/dialog_manager.h"
#include "framework/popups/order_chat.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/relays.h"
#include "rewards/reward_popups.h"
#include "selling/statue.h"
#include <algorithm>

COMPONENT(GameCarsSellManager);

namespace {
constexpr float slideTime = 0.2f;
constexpr int giftDue = 1, giftGiven = 2;  // values of `GiveGoldenLandoverState`

/// Which parts of the main screen a group of players has.
void showKeysOfGroup() {
    // Group 0 has the gem bar and the store key, group 1 only the store key, any other group
    // neither.
    int group = GameData::Abtest_GP_ABCTest;
    if (auto coins = ZubCurrencyBarControl::GetCurrencyBar(ZubKeys::GemKey)) coins->node().show(group == 0);
    GameManager::Instance->Btn_MainStore->show(group == 0 || group == 1);
}

bool ownsGift() {
    return std::ranges::any_of(GameData::SaveData->AllCarDic,
                               [](auto& entry) { return entry.second->Type == SpecialCar::gift; });
}
}

void GameCarsSellManager::onCreate() {
    // Set this early because the ports reach `Parent3DUI` through it when they are first drawn.
    if (!GameManager::restartsWithoutGame(*this)) Instance = this;
}

void GameCarsSellManager::onFirstFrame() {
    forgetLastRoom();
    listen();
    InitAllSellCarPort();
    portStateUI->standOver(EarningsBubble);
    SetRefitUI(false);
    CreateModelWorkerStatue();
    ZubSoundManager::PlayOnTarget(&node(), "_Sounds/yard", SoundLayer::Main, true);

    Barn::BarnRedPoint();
    Tasks::UpdateAchievementAc(GameAchievementType::GetCarKing);
    Tasks::UpdateCarKingBtn();
    GameManager::CheckCarsPort();
    ZubEvents::MessageLevelUpgradeAc();
    MarketLevels::RedPointAc();
    StartFtue();
}

void GameCarsSellManager::forgetLastRoom() {
    CarData::StaticColor = 0;
    Market::withoutDeposit = false;
    Messages::CurMessage = nullptr;
    CarStock::removeUnrepaired();
    GameData::CurCar = nullptr;
    if (OrderChat::current) OrderChat::current->ClosePopup();
    GameManager::SetGlobalCameraState(true);
    GameManager::SetOperateEnable(true);
    ui::input().multiTouch = true;
}

void GameCarsSellManager::listen() {
    GameManager::Instance->OperationControl->OnPressEvent.add(this, &GameCarsSellManager::OnPressEvent);
    UpdateSellCarPortAc.add(this, &GameCarsSellManager::UpdateSellCarPort);
    SellCarTipsAc.add(this, &GameCarsSellManager::SellCarTips);
    ShowSellTip.add(this, [this] { pulseSellTip(); });
    CurHandTipAc.add(this, [this] { CurViewTips(); });
    CurHandTipHideAc.add(this, &GameCarsSellManager::HideHandTip);
    ZubEvents::GetNewCarAc.add(this, [](ZubEvents::Car) { GameManager::CheckCarsPort(); });
}

void GameCarsSellManager::InitAllSellCarPort() {
    gameCarPortBdTags = node().findAll<GameCarPortBdTag>();
    // `UpdateSellCarPort` takes a port's index as the position in this list, so the ids in the
    // scene have to run from 0 without gaps.
    std::ranges::sort(gameCarPortBdTags, {}, [](auto& tag) { return tag->IndexId; });
    for (auto& port : AllCarSellPortDic()) {
        port.finishIfDue();  // what was sold meanwhile has long left
        UpdateSellCarPort(port.Index);
    }
}

void GameCarsSellManager::UpdateSellCarPort(int Index) { gameCarPortBdTags.at(Index)->UpdateModel(); }

Routine GameCarsSellManager::StartFtue() {
    showKeysOfGroup();
    auto lesson = node().find<Lesson>();
    m_InFtue = lesson && lesson->hasSomethingToTeach();  // already now, or a queued popup would open just before it
    co_await GameManager::loadingOver();

    // Not awaited: the photos are taken alongside the lesson or the checks.
    takeMissingIcons();
    // Keeps `onFrame` from opening popups while the lesson or the checks are still filling the
    // queue. It is switched on again at the end.
    GameManager::EnableAutoPop = false;
    ZubEvents::SetCanvasAlpha(ZubKeys::AllCanvas, true, 1, 0);
    ZubEvents::MoveCanvasAc(ZubKeys::AllCanvas, true, slideTime);
    if (m_InFtue) co_await lesson->StartFtue();
    else co_await runStartChecks();
    m_InFtue = false;
    Rewards::CheckRedPoint();
    GameManager::EnableAutoPop = true;
}

/// Of cars whose game ended before they were photographed, and once of all that an older build has photographed. Each
/// is tried once a visit.
Routine GameCarsSellManager::takeMissingIcons() {
    if (!GameCarScreenImage::canTake()) co_return;
    for (CarPtr car : CarStock::wantingIcon()) {
        // Lists wait for a missing photo. For one that is only old, no popup should come in by jerks.
        if (savedFiles().has(CarStock::iconFile(*car))) co_await GuideTurn::free();
        co_await until([] { return ui::fingers().empty(); });  // a photo takes half of a frame's time
        // It may have been sold meanwhile, or the cloud has brought its icon.
        if (CarStock::wantsIcon(*car)) co_await GameCarScreenImage::renew(car);
    }
    // The new style is noted only when no car wants an icon any more. If one could not be
    // photographed, the old mark stays and the next visit tries again.
    if (CarStock::iconsTakenIn == CarStock::iconStyle || !CarStock::wantingIcon().empty()) co_return;
    CarStock::iconsTakenIn = CarStock::iconStyle;  // saves the game
}

Routine GameCarsSellManager::runStartChecks() {
    InNewFtue = false;
    // Whoever already owns the car counts as served and does not get a second one.
    if (GameData::GiveGoldenLandoverState == giftDue && ownsGift()) GameData::GiveGoldenLandoverState = giftGiven;
    GameManager::CheckMessageCount();
    CurGamePopup();
    CheckMixRewardPop();
    CheckCarKingFtue();
    Shop::CheckGuideGiftPopup(0);
    if (GameData::GiveGoldenLandoverState != giftDue) co_return;

    GameManager::EnableAutoPop = true;  // or the queue would never empty
    // The gift waits until all queued popups have been opened and closed, so it comes last.
    co_await until([] { return m_PopQue.empty() && !ZubDialogManager::hasPopup(); });
    giveUpdateGift();
}

void GameCarsSellManager::giveUpdateGift() {
    auto car = CarStock::makeReward(SpecialCar::gift, 0);
    car->ColorIndex = 1;
    car->IsRefit = true;
    CarStock::keep(car);
    // Without this the next start checks would find the gift still due.
    GameData::GiveGoldenLandoverState = giftGiven;
    GameMixGetRewardPopup::Create(
        {.AssetType = ZubKeys::CarKey, .Order = 0, .AssetId = SpecialCar::gift, .AssetAmount = 1});
}

void GameCarsSellManager::onFrame() {
    bool covered = ZubDialogManager::hasPopup() || GameManager::InLoading;
    View->MoveTouchStop = covered;
    View->scripted = m_InFtue;
    if (!covered && !m_InFtue && !isCheering() && GameManager::EnableAutoPop) ZubDialogManager::serveQueue(m_PopQue);
    // Counted from the moment of the refresh, not from when it was due: one due at 10 that runs at
    // 10.3 sets the next to 11.3. A long frame is thus followed by one refresh, not by several to
    // catch up. The starting value 0 makes the first one run at once.
    if (RefreshTimer < world().clocks.game) {
        RefreshTimer = world().clocks.game + 1;
        UpdateAllSellCarPory();
        Rewards::CheckRedPoint();
    }
    OnScreenPressAc(!ui::fingers().empty());
}

void GameCarsSellManager::UpdateAllSellCarPory() {
    for (auto& tag : gameCarPortBdTags) {
        // A sale that has just run out needs a full redraw, as the car drives off and the money
        // appears. Otherwise a selling port only has its remaining time brought up to date.
        if (tag->port().finishIfDue()) {
            tag->UpdateModel();
            BuyBtnState();
        } else if (tag->port().State == CarSellPort::selling) {
            tag->SelfUIState->showTimeLeft();
        }
    }
    // Called once per refresh, which is what makes `m_Timer` count in seconds.
    countTipTimer();
}

void GameCarsSellManager::onDestroy() {
    // The hand hangs below the market key of `GameManager`, not below this node, so it would not
    // go away with the yard by itself.
    if (HandTip) HandTip->destroy();
    MarketLevels::AnimStateAc(false);
}

bool GameCarsSellManager::takesTaps() const {
    return !ZubDialogManager::hasPopup() && !GameManager::InLoading && !m_InFtue;
}

void GameCarsSellManager::OnPressEvent(bool pDown, const Pointer& pData) {
    // Runs on press and on release alike, so a building never stays lit after the finger has gone
    // or moved to another.
    if (SelectBdTag) std::exchange(SelectBdTag, nullptr)->InitMaterial();
    if (pDown) return SelectBdTagProcessTap(pData.start);
    // Whole buildings are no keys: whoever drags or pinches there, if only a little, means the view.
    if (pData.isTap && pData.strayed() < Pointer::shortestDrag) ProcessTap(pData.start);
    // Reached only on release, since a press returns above; the idle time of the view starts over
    // when the finger lifts.
    View->moveTimer = YardCamera::idleSeconds;
}

void GameCarsSellManager::SelectBdTagProcessTap(vec2 pScreenPos) {
    if (!takesTaps()) return;
    auto hit = castRay(View->m_camera->rayThrough(pScreenPos));
    // Null when the ray meets nothing or something that is no building; then nothing lights up.
    SelectBdTag = hit ? hit->collider->node().find<GameBdTag>() : nullptr;
    if (SelectBdTag) SelectBdTag->ChangeMaterial();
}

void GameCarsSellManager::ProcessTap(vec2 pScreenPos) {
    // Asked again on release, because a popup may have opened since the finger came down.
    if (!takesTaps()) return;
    playSound(ZubKeys::comClickAudio);
    if (auto target = GameTappedHandler::at(pScreenPos)) target->ProcessTappedEvent();
}

void GameCarsSellManager::SetRefitUI(bool state) {
    portStateUI->node().show(state);
    // The earnings are read only when the bubble appears; hiding it needs no amount.
    if (state) portStateUI->InitUI(Showroom::Earnings());
}

void GameCarsSellManager::GetRefitReward() {
    double sum = Showroom::takeEarnings();
    payWithIcons(ZubKeys::GoldKey, sum, "展厅收益", &portStateUI->node());
    Tasks::UpdateDailyTaskAc(GameTaskType::ClickEarningCount);
    // The bubble goes last, since the icons start from its place.
    SetRefitUI(false);
}

void GameCarsSellManager::CreateModelWorkerStatue() {
    if (GameData::IsModelWorkerStatueFinish() && !TrophyEvent::CanActivityEnabled())
        ModelWorkerStatue::placeOn(Trophy_001);
}
