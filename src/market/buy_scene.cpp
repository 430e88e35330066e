/*
 * Runs a visit to the market, from the cars' arrival to the way out, and keeps track of which
 * offer is looked at. ProcessStartGame() builds the place, the labels and the cars in that order,
 * as later steps write into what earlier ones made. From then on the scene switches between two
 * views, showAllCars() and ProcessSelect(), told apart by focused. UpdateUIState() derives the
 * card and its keys largely from the chosen car's IsECD and IsBroken. The flags behind busy() keep
 * new actions out while one is running; the way out heeds just some of them.
 */
#include "market/buy_scene.h"
#include "car/king_skin.h"
#include "config/localization.h"
#include "core/analytics.h"
#include "core/market/market_levels.h"
#include "core/market/market_visit.h"
#include "core/messages/messages.h"
#include "core/popularity.h"
#include "core/scene_id.h"
#include "core/zub_keys.h"
#include "framework/game/game_manager.h"
#include "framework/game/lesson.h"
#include "framework/popups/confirm_popup.h"
#include "framework/sound/sound_manager.h"
#include "framework/widgets/relays.h"
#include "market/discount_tag.h"
#include "market/market_place.h"
#include "market/rules/purchase.h"

COMPONENT(GameBuySceneManager);

namespace {
constexpr int paintSize = 512, lastLevelWithoutReroll = 3;
constexpr float slideTime = 0.2f, fadeTime = 0.1f, cardDelay = 0.5f;
constexpr float driveTime = 0.65f, wheelTurn = 1080;
constexpr vec3 labelFromRoof{0, 0.14f, 1};  // over its rear edge: the market is seen from the front and above
}

void GameBuySceneManager::onCreate() {
    if (GameManager::restartsWithoutGame(*this)) return;
    Instance = this;
    GameManager::WaitSceneInit = true;
}

void GameBuySceneManager::onFirstFrame() {
    ZubEvents::uiButtonClickEvent.add(this, &GameBuySceneManager::OnBtnClickEvent);
    ZubBackEventService::AddListener(this);
    SetCarStarAc.add(this, &GameBuySceneManager::SetCarStar);
    ECDBtnRv->offer("BuyCarECD", "内容_RV检测", this, [this] { OnRvResult(true); });
    AllCarChangeBtnRV->offer("BuyCarChangeCar", "内容_RV换一批", this, [this] { ChangeAllCar(); });
    ZubEvents::MoveCanvasAc(ZubKeys::AllCanvas, false, slideTime);
    ZubEvents::MoveCanvasAc("TopCenter_1", true, slideTime);

    // Must come before chosen() is used below and before the cars are built. SelectIndex starts at
    // 1, so the event names the middle offer.
    CurCarDatas = Offers::forVisit();
    showDiscount(*OrderTagText, Purchase::factor(CurLevel));
    // Hiding this key also shuts the platform's back key, since ProcessBackKeyEvent() looks at
    // whether it is shown.
    BackBtn->show(!Offers::isLessonStep(GameData::CurFtueStep));
    Analytics::SendEventByDic("Enter_buy_car_scene",
                              {{"car_name", GameLocalization::Get(chosen()->configuration().NameKey())}});
    setUpCamera();
    ProcessStartGame();
}

void GameBuySceneManager::onDestroy() { TrumpIndex = -1; }

Routine GameBuySceneManager::ProcessStartGame() {
    // Keeps busy() true while the scene is built, so that no tap reaches a car or label that is
    // not ready.
    IsChange = true;
    createEnvironment();
    createSpaces();
    fadeGroup("CarUiParent", false, 0);
    fadeGroup("BuyUiParent", false, 0);
    co_await createCars();
    GameManager::WaitSceneInit = false;
    co_await GameManager::loadingOver();

    MarketLevels::SetNew(GameData::CurCarTypeGldDic.at(CurLevel).LockOrder, false);
    {
        // Lives until the end of this block, so in a lesson touches are locked exactly as long as
        // the cars drive in.
        std::optional<InputLock> noTouches;
        IsChange = Offers::isLessonStep(GameData::CurFtueStep);  // others may tap a car as it comes
        if (IsChange) noTouches.emplace();                       // a shop opened now would lie over the lesson
        co_await driveCars(0);
    }
    IsChange = false;
    // Outside a lesson the player may have chosen a car during the drive; going back to the full
    // view would undo that. IsChange must be false by now, or the hand and the labels would stay
    // hidden.
    if (!focused) showAllCars();
    if (auto lesson = node().find<Lesson>()) lesson->StartFtue();
}

void GameBuySceneManager::createEnvironment() {
    // A saved count below 1 is taken as 1. The count starts at 1 and places at 0, so the first
    // visit gets place 0 and saves 2. The sum is made in double, as an int at its maximum would
    // overflow.
    int visit = std::max(EnterBuySceneCount.get(), 1);
    EnterBuySceneCount = truncateToInt(visit + 1.0);
    auto place = createMarketPlace(visit - 1, &node());

    kingStage = createKingStage(CurLevel, TrumpIndex, &node());
    if (!kingStage) return;
    kingStage->scale = kingStageScale;
    for (auto& reflection : place->descendants("Reflection")) reflection->hide();
}

void GameBuySceneManager::createSpaces() {
    // The finger stays at the middle offer, wherever the camera moves it on the screen.
    Finger->find<Widget>()->follows = [this] { return placeOfOffer(1); };
    for (int index = 0; index < Offers::CarCount; ++index) {
        auto space = GameCarSpaceItemList.emplace_back(GameCarSpaceItem::Create(CarTrans, CarSpaceState::Full));
        // With the default settings the three spaces stand at x = -2, 0.9 and 3.8.
        space->node().position.x = spaceX(index);
        auto label = ComBuyCarUIs.emplace_back(ComBuyCarUI::Create(UIParent));
        auto key = label->node().find<ZubCommButtonView>();
        key->onHold.add(this, &GameBuySceneManager::notePress);
        key->OnClickAc.add(this, [this, index] {
            if (!isSecondTap) ProcessSelect(index);
        });
    }
}

/// On the road, from where they back into their spaces.
Routine GameBuySceneManager::createCars() {
    // Emptied first, so that an item's index stays equal to that of its offer, its label and its
    // space.
    GameUsedCarItems.clear();
    for (int index = 0; index < Offers::CarCount; ++index) {
        auto item =
            GameUsedCarItems.emplace_back(GameUsedCarItem::Create(CarTrans, CurCarDatas[index], true, paintSize));
        Node& car = item->node();
        car.position = {spaceX(index), 0, roadZ};
        car.angles = {0, 90, 0};
        if (kingStage && CurCarDatas[index]->isKingCar()) kingStage->position.x = spaceX(index);
        auto box = car.add<BoxCollider>();
        // Around the centre below, this reaches from -1.5 to 2.5 along the car's own x and from
        // the ground up to 2.
        box->size = {4, 2, 2};
        box->centre = {0.5f, 1, 0};
        car.add<GameTappedHandler>()->TappedEvent.add(this, [this, index] { ProcessSelect(index); });
        writePrice(index);
    }
    // A second loop, so that all cars are created before the first wait.
    for (int index = 0; index < Offers::CarCount; ++index) {
        Ref<GameCarHandler> car = GameUsedCarItems[index]->CarHandler;
        co_await car->built();
        // The height of the roof is known only once the car is built. The spot belongs to the
        // space, not to the car, so the label does not travel along the road.
        vec3 place = vec3(spaceX(index), car->Shape().bounds.high.y, 0) + labelFromRoof;
        ComBuyCarUIs[index]->node().find<Widget>()->follows = [this, place] {
            return ui::placeAt(MainCam->toScreen(toWorld(CarTrans, place)));
        };
    }
}

Routine GameBuySceneManager::driveCars(float z) {
    constexpr float headStart = 0.1f;
    playSound("_Sounds/car");
    Tween last;
    float delay = 0;
    for (auto& item : GameUsedCarItems) {
        Ref<GameCarHandler> car = item->CarHandler;
        // The wheels turn according to the direction: from the road at -10 to the space at 0 the
        // angle runs to -1080, and on the way back to 1080.
        float turn = z < item->node().position.z ? wheelTurn : -wheelTurn;
        if (!car->isHumanPowered())
            tween(car, 0, turn, driveTime, Ease::quadOut, [car](float angle) { car->spinWheels(angle); }).delay(delay);
        last = moveZTo(&item->node(), z, driveTime, Ease::quadOut).delay(delay);
        delay += headStart;
    }
    // The cars start 0.1 s apart and all take equally long, so the last to start is the last to
    // arrive: with three cars, after 0.2 + 0.65 = 0.85 s.
    co_await last;
}

vec2 GameBuySceneManager::placeOfOffer(int index, float height) const {
    return ui::placeAt(MainCam->toScreen(toWorld(CarTrans, {spaceX(index), height, 0})));
}

void GameBuySceneManager::ProcessSelect(int Index) {
    // The arrow keys pass SelectIndex - 1 or + 1 unchecked and rely on this range test. A second
    // tap on the chosen car does nothing, but from the full view the same index is accepted, as
    // SelectIndex outlives that view.
    if (busy() || Index < 0 || Index >= Offers::CarCount || (focused && Index == SelectIndex)) return;
    focused = true;
    SelectIndex = Index;
    LeftRightBtns[0]->show(Index > 0);
    LeftRightBtns[1]->show(Index < Offers::CarCount - 1);
    HandTip->hide();
    ECDUI->node().hide();
    AllCarChangeBtnRV->node().parent()->hide();
    markChosen(Index);
    fadeGroup("CarUiParent", true, fadeTime);
    fadeGroup("BuyUiParent", false, 0);
    MoveCam();
    makeRoomForReport(chosen()->IsECD);
    // Choosing another car within the half second starts the wait anew, so the card opens once,
    // for the car chosen last.
    cardTimer.cancel();
    cardTimer = tweenDelay(this, cardDelay).then([this] {
        UpdateUIState();
        fadeGroup("BuyUiParent", true, fadeTime);
    });
}

void GameBuySceneManager::showAllCars() {
    focused = false;
    // Otherwise a card still waiting to open would fade in over the view of all cars.
    cardTimer.cancel();
    fadeGroup("CarUiParent", false, fadeTime);
    fadeGroup("BuyUiParent", false, 0);  // at once, as the report on which its keys lie
    showReport(false);
    // No offer has this index, so every label and glow is switched off.
    markChosen(-1);
    HandTip->show(!IsChange);
    Finger->show(!CurCarDatas[1]->IsECD);  // never at a wreck that was found out
    UIParent->show(!IsChange);
    InitCam();
}

void GameBuySceneManager::markChosen(int index) {
    for (int each = 0; each < Offers::CarCount; ++each) {
        ComBuyCarUIs[each]->setChosen(each == index);
        GameCarSpaceItemList[each]->Glow->show(each == index);
    }
}

/// Over its car. An inspection lowers it; a wreck keeps what was asked.
void GameBuySceneManager::writePrice(int index) {
    const CarData& car = *CurCarDatas[index];
    ComBuyCarUI& label = *ComBuyCarUIs[index];
    label.PriceText->text = priceLeft(*label.FullPriceText, float(car.BuyPrice), Purchase::factor(CurLevel));
    if (car.IsECD && !car.IsBroken) label.PriceText->text = ZubKeys::GetStringStr(Purchase::priceInspected(car));
}

void GameBuySceneManager::UpdateUIState() {
    writePrice(SelectIndex);
    const CarData& car = *chosen();
    CarSpaceFullMsg->Init(chosen());
    CarPriceTxt->text = formatText(GameLocalization::Get("scene_buycar_edc_carprice"),
                                   priceLeft(*FullPriceTxt, float(car.BuyPrice), Purchase::factor(CurLevel)));
    CarSpaceFullMsg->node().show(!car.IsECD);
    CarMsgState[0]->show(!car.IsECD);
    CarMsgState[1]->show(car.IsECD);
    Arrow->position.x = SelectIndex == 0 ? 100 : 80;
    UIParent->show(!car.IsECD);
    showReport(car.IsECD);
    if (car.IsECD) ECDUI->InitECDUIState(car);

    // An inspected wreck cannot be bought, so its keys go. An inspected car that runs keeps them.
    BtnParent->show(!(car.IsECD && car.IsBroken));
    // Before the inspection exactly one of these two keys shows: the free one until it has been
    // used, then the video. Afterwards neither does.
    FreeECDBtn->show(!car.IsECD && FristECD);
    ECDBtnRv->node().show(!car.IsECD && !FristECD);
    LookNextBtn->show(car.IsECD);
    BuyNote->show(!car.IsECD);
    NewCarsNote->text = MarketVisit::hasCard() ? "ui_offer_new_card" : "ui_offer_new_note";
    // Other cars are offered from popularity level 4 on, and not before an inspection has been
    // paid for.
    AllCarChangeBtnRV->node().parent()->show(CanChangeCar && IsRVECD &&
                                             Popularity::CarPopularityLevel() > lastLevelWithoutReroll);
}

void GameBuySceneManager::showReport(bool shown) {
    ECDUI->node().show(shown);
    makeRoomForReport(shown);
}

void GameBuySceneManager::fadeGroup(const std::string& group, bool shown, float seconds) {
    ZubEvents::SetCanvasAlphaAc(group, shown, shown ? 1.f : 0.f, seconds);
}

void GameBuySceneManager::OnBtnClickEvent(const std::string& obj) {
    // The way out is open at all times, also while a car is inspected.
    if (obj == "BackBtn" && !Buying && !leaving && !GameManager::InLoading) askToLeave();
    // The way out was dealt with above because this test would also stop it during an inspection
    // or a change of cars.
    if (busy()) return;
    if (obj == "OtherCarBtn") showAllCars();
    if (obj == "LeftBtn") ProcessSelect(SelectIndex - 1);
    if (obj == "RightBtn") ProcessSelect(SelectIndex + 1);
    if (obj == "MiddleCarBtn") ProcessSelect(1);  // the hand over it
    if (obj == "SelectYesBtn") BuyCar();
    // The order of the tests matters: the exchange uses up the free inspection, so it must not be
    // reached for a car already inspected.
    if (obj == "FreeBtn" && !chosen()->IsECD && std::exchange(FristECD, false)) {
        StartECD(false);
        Analytics::SendEvent("Check_the_car");
    }
}

bool GameBuySceneManager::ProcessBackKeyEvent() {
    // While the key on the screen is hidden, the press is swallowed rather than passed on.
    if (BackBtn->shown()) OnBtnClickEvent("BackBtn");
    return true;
}

Routine GameBuySceneManager::askToLeave() {
    leaving = true;
    bool customerWaits = Messages::CurMessage && !Messages::CurMessage->leavesCar();
    // Names the weightiest loss when several apply: a card comes before a deposit, and a deposit
    // before a waiting customer.
    const char* whatIsLost = MarketVisit::hasCard()     ? "ui_market_leave_card"
                             : MarketVisit::deposit > 0 ? "scene_buycar_tip_back_title"
                             : customerWaits            ? "ui_market_leave_errand"
                                                        : "ui_market_leave_free";
    Question leave(whatIsLost, "scene_buycar_tip_back_yes", "scene_buycar_tip_back_no");
    co_await leave.answered();
    // Once confirmed, this stays true, so busy() holds off other actions until the next scene
    // takes over. A refusal makes the keys work again.
    leaving = leave.confirmed();
    if (!leaving) co_return;
    MarketVisit::end();
    SendEventForBuyCar(MarketResult::left);
    GameManager::EnterScene(SceneId::CarsSell);
}

void GameBuySceneManager::SetCarStar(int Idex, int level) {
    // An index outside the offers is ignored. Stars are held between 0 and 5, so a level of 7
    // gives 5, and even a level of 0 clears the mark of a wreck.
    if (Idex < 0 || Idex >= int(CurCarDatas.size())) return;
    CurCarDatas[Idex]->IsBroken = false;
    CurCarDatas[Idex]->CarStar->Star = std::clamp(level, 0, 5);
    logs::info(formatText("Offer {0} now has {1} stars.", Idex, CurCarDatas[Idex]->Stars()));
}
