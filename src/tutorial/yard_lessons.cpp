/*
 * Plays the yard's part of the main tutorial, from the opening newspaper to the way into the
 * showroom. lessonOfStep maps the stored step to a script, and StartFtue runs scripts one after
 * another for as long as each stores a new step that has a lesson here and no scene is loading.
 * Most scripts share a pattern: a speech is held, a key is lit up until it is tapped, and the code
 * then carries out the action itself. The stored step is what survives between visits, so the
 * moment at which it is written decides what is played again.
 */
#include "core/analytics.h"
#include "core/cars/car_save_data.h"
#include "core/game_data.h"
#include "core/market/market.h"
#include "core/messages/messages.h"
#include "core/messages/single_chats.h"
#include "core/money.h"
#include "core/scene_id.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "framework/popups/dialog_manager.h"
#include "framework/sound/sound_manager.h"
#include "market/levels/level_cards.h"
#include "market/rules/purchase.h"
#include "selling/sell_list.h"
#include "selling/sell_yard.h"
#include "selling/speed_up_popup.h"
#include "tutorial/guided_lesson.h"
#include "tutorial/newspaper.h"
#include <algorithm>

namespace {
/// The yard's share of the main tutorial. Each step is played from its beginning, also after the game was left in it,
/// and passes over what is done already.
class YardLessons : public GuidedLesson {
public:
    SETTING(float, startingCash, 50000);

    // A null script stands for a step that has no lesson in the yard.
    bool hasSomethingToTeach() const override { return lessonOfStep(); }
    Routine StartFtue() override;
    void onFirstFrame() override;

private:
    using Script = Routine (YardLessons::*)();
    static Script lessonOfStep();
    static void showKeysOfStep(float seconds);

    Routine welcome();
    Routine chooseFirstLevel();
    Routine firstSale();
    Routine firstSpeedUp();
    Routine firstMessage();
    Routine secondPurchase();
    Routine secondSale();
    Routine secondMessage();
    Routine queueSecondStory();
    Routine pointAtMarket();
    Routine leadToShowroom();

    Routine putCarOnPort(std::string line, std::string place, int nextStep);
    Routine ringWith(std::string story, std::string line, std::string place, float radius);
    Routine pointAtKey(Speech speech, Ref<Node> key, float handOffset, float radius, std::string shown,
                       std::string tapped);
    Routine bubbleShown();
    static Ref<GameCurViewPopup> openLevelCards(int card);
    static void enterMarket(const CurGLD& level, int nextStep);

    // Set by ringWith and used by the message lessons afterwards. It can be empty by then, so they
    // test it before searching it.
    Ref<Node> phone;
};
COMPONENT(YardLessons);

constexpr float popupTime = 0.3f, keyFadeTime = 0.1f;
constexpr float widestView = 32, welcomeView = 22;  // sizes of the camera
constexpr const char *topBar = "TopCenter_1", *bottomBar = "BottomCenter_1";

// Needs a living GameCarsSellManager; onFirstFrame tests for one before it uses this.
GameCarsSellManager& yard() { return *GameCarsSellManager::Instance; }
GameCarPortBdTag& firstPort() { return *yard().gameCarPortBdTags[0]; }
// The state of the port serves directly as the index of its bubble.
Ref<Node> bubbleOfFirstPort(int state) { return firstPort().SelfUIState->UIState[state]; }

bool ownsPlainCar() {
    return std::ranges::any_of(GameData::SaveData->AllCarDic,
                               [](auto& entry) { return !entry.second->isKingCar() && entry.second->Stars() < 5; });
}

/// The phone holds this story and nothing else. Repairs that were done before the game ended stay done, but the way
/// leads through the workshop all the same: only a new visit to the yard goes on with the lessons.
void ringOnlyWith(const std::string& story) {
    auto& orders = GameData::MessageItemList;
    // The order is looked up before the messages are cleaned, and its pointer is kept, because the
    // iterator cannot be relied on after that.
    auto begun = std::ranges::find(orders, story, [](auto& order) { return order->DialogGroup; });
    MessagePtr earlier = begun == orders.end() ? nullptr : *begun;
    Messages::CleanMessages();
    MessagePtr order = Messages::AddMessage(story);
    // A story that had not begun has no car to hand over. Otherwise the new order takes the
    // earlier one's car, and the messages are saved with it.
    if (!earlier || !order) return;
    order->SelfCar = earlier->SelfCar;
    GameData::SaveMessages();
}

void press(Ref<Node> key) {
    if (key) key->find<ZubCommButtonView>()->OnButtonClick();
}
}

// Steps played in other rooms, such as firstPurchase, fall through to null, and that ends the loop
// in StartFtue.
YardLessons::Script YardLessons::lessonOfStep() {
    switch (GameData::CurFtueStep) {
    case TutorialStep::welcome: return &YardLessons::welcome;
    case TutorialStep::firstSale: return &YardLessons::firstSale;
    case TutorialStep::firstSpeedUp: return &YardLessons::firstSpeedUp;
    case TutorialStep::firstMessage: return &YardLessons::firstMessage;
    case TutorialStep::secondCard: return &YardLessons::secondPurchase;
    case TutorialStep::secondSale: return &YardLessons::secondSale;
    case TutorialStep::secondMessage: return &YardLessons::secondMessage;
    case TutorialStep::secondStory: return &YardLessons::queueSecondStory;
    case TutorialStep::freePurchase: return &YardLessons::pointAtMarket;
    case TutorialStep::showroomKey: return &YardLessons::leadToShowroom;
    default: return nullptr;
    }
}

/// The stage is set while the loading screen still covers it.
void YardLessons::onFirstFrame() {
    if (!GameCarsSellManager::Instance || !hasSomethingToTeach()) return;
    showKeysOfStep(0);
    if (GameData::CurFtueStep == TutorialStep::welcome) yard().View->m_camera->size = widestView;
}

/// The main screen comes piece by piece: nothing at first, then the bars, and all of it with the first message.
void YardLessons::showKeysOfStep(float seconds) {
    // At welcome nothing is shown. At firstSpeedUp this is still false, so only the top bar
    // returns; any later step shows everything.
    bool all = GameData::CurFtueStep > TutorialStep::firstSpeedUp;
    ZubEvents::SetCanvasAlpha(ZubKeys::AllCanvas, all, all ? 1 : 0, all ? seconds : 0);
    // Has to follow the call above, which hides the top bar together with the rest.
    if (!all && GameData::CurFtueStep > TutorialStep::welcome) ZubEvents::SetCanvasAlpha(topBar, false, 1, 0);
}

Routine YardLessons::StartFtue() {
    Shield shield;
    // A step that stores another is followed by it, unless it has sent the player to another room.
    for (int played = -1; played != GameData::CurFtueStep && lessonOfStep() && !GameManager::InLoading;) {
        // Remembers the step being played, so that a script which stores nothing is not repeated
        // at once. For example, queueSecondStory stores freePurchase, pointAtMarket follows and
        // leaves the step alone, and the loop ends.
        played = GameData::CurFtueStep;
        showKeysOfStep(popupTime);
        co_await (this->*lessonOfStep())();
    }
    // Takes back the false that the lessons have given the top bar, whichever way the loop ended.
    ZubEvents::SetCanvasAlpha(topBar, true, 1, 0);
}

Routine YardLessons::welcome() {
    reportGuide("FTUE_报纸展示");
    Analytics::SendEvent("F_Newspaper_show");
    // Brings the bar down to zero without booking anything, so a game left during this lesson can
    // play it again from the same state.
    ZubCurrencyBarControl::AddCurrency(ZubKeys::GoldKey, -ZubKeys::GetCurrency(ZubKeys::GoldKey));
    co_await ZubDialogManager::CreateNewDialog("_Popup/Ftue_PaperPopup", false, false)->find<Newspaper>()->beRead();
    Ref<Camera> camera = yard().View->m_camera;
    // Starts from the camera's present size, which onFirstFrame has set to the widest view for
    // this step, and closes in to 22.
    co_await tween(this, camera->size, welcomeView, 0.5f, Ease::sineInOut,
                   [camera](float size) { camera->size = size; });

    const std::string place = "FTUE_小雨入场";
    reportGuide(place, 1);
    auto speech = say({"txt_ftue_dialog_10010", "txt_ftue_dialog_10020"}, place);
    // Lines are counted from one: the hand has to wait until the second of the two is reached.
    co_await hold(speech, 2);
    // The bottom bar was hidden with everything else and is shown only now, just before the hand
    // points at the market key.
    ZubEvents::SetCanvasAlpha(bottomBar, true, 1, keyFadeTime);
    co_await pointAtKey(speech, GameManager::Instance->Btn_CarMarket, 100, 200, "F_Marketing_btn_show_01",
                        "F_Marketing_btn_ck_01");
    co_await chooseFirstLevel();
}

/// The cards roll from a dear car down to the cheapest while Pip talks.
Routine YardLessons::chooseFirstLevel() {
    constexpr int lines = 4;
    auto cards = openLevelCards(lines - 1);
    cards->node().findNode("SwipeHint")->find<Widget>()->alpha = 0;  // it would peek out from under Pip
    co_await pause(1);

    const std::string place = "Ftue_小雨提示收车";
    reportGuide(place, 2);
    auto speech =
        say({"txt_ftue_dialog_10030", "txt_ftue_dialog_10040", "txt_ftue_dialog_10050", "txt_ftue_dialog_10060"}, place,
            Stand::low);
    for (int line = 1; line <= lines; ++line) {
        co_await hold(speech, line);
        co_await until([cards] { return !cards->IsMove; });
        if (line < lines) cards->SelectIndex(-1);
    }
    ZubEvents::SetCanvasAlpha(topBar, false, 1, keyFadeTime);
    flyToBar(ZubKeys::GoldKey, {0, 0});
    playSound("_Sounds/money");
    // Only the bar changes here. The account receives its money after the tap, so a player who
    // leaves before it has gained nothing.
    ZubCurrencyBarControl::AddCurrency(ZubKeys::GoldKey, startingCash, false, GameData::ComFlyTime);
    co_await pause(1.5f);

    Ref<GameCurViewItem> first = cards->gameCurViewItems[0];
    CurGLD level = first->SelfCur;
    co_await pointAtKey(speech, first->BtnState[0], 100, 220, "F_Marketing_Jieda_show", "F_Marketing_Jieda_ck");

    // So far the cash was only shown. It is booked together with the step, less the deposit.
    float kept = startingCash - Purchase::deposit(level);
    // With 50000 to start and a deposit of 2000, 48000 is booked and the bar drops from 50000 to
    // 48000. No wait may come between this line and enterMarket: a game left there would have the
    // cash but still be at welcome, and would book it again.
    Money::add(ZubKeys::GoldKey, kept, "新手引导第一次收车");
    ZubCurrencyBarControl::AddCurrency(ZubKeys::GoldKey, -Purchase::deposit(level), false);
    enterMarket(level, TutorialStep::firstPurchase);
}

Routine YardLessons::firstSale() {
    // The step stored by putCarOnPort belongs to the yard as well, so the loop in StartFtue goes
    // straight on to the speed-up.
    co_await putCarOnPort("txt_ftue_dialog_30010", "FTUE_提示卖车_放置", TutorialStep::firstSpeedUp);
}

Routine YardLessons::firstSpeedUp() {
    const std::string place = "FTUE_提示卖车加速";
    CarSellPort& port = firstPort().port();
    // If the sale has ended in the meantime, or the port has no car, the hurrying is left out and
    // only the closing line is said.
    if (port.State == CarSellPort::selling && port.Car()) {
        co_await bubbleShown();
        reportGuide(place);
        auto speech = say({"txt_ftue_dialog_30020"}, place, Stand::low);
        co_await hold(speech, 1);
        co_await pointAtKey(speech, bubbleOfFirstPort(CarSellPort::selling), -60, 130, "F_Carsell_rush_show",
                            "F_Carsell_rush_ck");
        firstPort().ProcessSelect();
        co_await pause(popupTime);

        // Read after the pause, once the selection has had time to open the popup. It may still be
        // null, so each use is tested.
        Ref<GameCarSellTipsPopup> popup = GameCarSellTipsPopup::Instance;
        Analytics::SendEvent("F_Carsell_rush_btn_show");
        if (popup) co_await handOn(&popup->BtnRv->node(), 60, 200);
        // The popup is handed the result directly; its key is not pressed.
        if (popup) popup->OnRvResult(true);
        Analytics::SendEvent("F_Carsell_rush_btn_ck");
        co_await pause(1.5f);
    }
    co_await gone(say({"txt_ftue_dialog_30030"}, place, Stand::low));
    // Stored after the closing line, so a player who leaves earlier hears the lesson again,
    // without the part on hurrying if the car is sold by then.
    GameData::CurFtueStep = TutorialStep::firstMessage;
}

/// The end of the chat stores the next step.
Routine YardLessons::firstMessage() {
    const std::string place = "FTUE_信息提示";
    co_await ringWith(SingleChat::firstCustomer, "txt_ftue_dialog_30040", place, 130);
    // Without a phone the step stays as it is. The loop therefore stops, and the lesson is
    // repeated at the next visit.
    if (!phone) co_return;
    auto speech = say({"txt_ftue_dialog_30050", "txt_ftue_dialog_30060"}, place, Stand::low);
    co_await hold(speech, 2);
    // Tested again, because the phone may have been closed while the two lines were read.
    Ref<Node> view = phone ? phone->findNode("ViewBtn") : nullptr;
    co_await pointAtKey(speech, view, 60, 130, "F_Message_01_show", "F_Message_01_ck");
    press(view);
}

Routine YardLessons::secondPurchase() {
    const std::string place = "FTUE_二次收车";
    GameManager::CheckMessageCount();
    reportGuide(place);
    auto speech = say({"txt_ftue_dialog_40010"}, place);
    co_await hold(speech, 1);
    co_await pointAtKey(speech, GameManager::Instance->Btn_CarMarket, 100, 200, "F_Marketing_btn_show_02",
                        "F_Marketing_btn_ck");
    auto cards = openLevelCards(0);
    co_await pause(0.5f);

    // The second number belongs to the second card, which is read from gameCurViewItems[1] below.
    // The popup opens on the first card, so the player has something to change.
    Ref<GameCurIndexItem> number = cards->curIndexParentItems[0]->node().findAll<GameCurIndexItem>().at(1);
    co_await handOn(&number->node(), 30, 50);
    number->SelectCurItem();
    co_await pause(1);

    Ref<GameCurViewItem> second = cards->gameCurViewItems[1];
    CurGLD level = second->SelfCur;
    // The earlier speech was let go by pointAtKey, so the variable is free for a new one.
    speech = say({"txt_ftue_dialog_40020"}, place, Stand::low);
    co_await hold(speech, 1);
    co_await pointAtKey(speech, second->BtnState[0], 100, 220, "F_Marketing_HGMini_show", "F_Marketing_HGMini_ck");
    // A real payment this time: in the first purchase the deposit was simply left out of the sum
    // that was booked.
    spend(ZubKeys::GoldKey, Purchase::deposit(level), "收车定金");
    enterMarket(level, TutorialStep::secondPurchase);
}

Routine YardLessons::secondSale() {
    co_await putCarOnPort("txt_ftue_dialog_40080", "FTUE_二次卖车", TutorialStep::secondMessage);
}

Routine YardLessons::secondMessage() {
    co_await ringWith(SingleChat::secondCustomer, "txt_ftue_dialog_50010", "FTUE_信息提示_第二次", 115);
    // With no phone the view stays null, and press then does nothing.
    Ref<Node> view = phone ? phone->findNode("ViewBtn") : nullptr;
    co_await handOn(view, 60, 115);
    Analytics::SendEvent("F_Message_02_ck");
    press(view);
}

Routine YardLessons::queueSecondStory() {
    // The second story is rung once more on its own; if it had begun, its car is carried over.
    ringOnlyWith(SingleChat::secondCustomer);
    GameData::CurFtueStep = TutorialStep::freePurchase;
    // Moves the time a full interval past the present clock: at 600 with a duration of 180 it
    // becomes 780.
    GameManager::PageAdsTime_Interstitial = float(world().clocks.game) + float(GameManager::PageAdsDuration());
    co_return;
}

Routine YardLessons::pointAtMarket() {
    // Stores no step, so the loop ends after it and the hint returns at each visit until something
    // else moves the tutorial on.
    yard().CurViewTips();
    co_return;
}

Routine YardLessons::leadToShowroom() {
    const std::string place = "FTUE_改装引导_展厅按钮";
    co_await pause(0.2f);
    reportGuide(place);
    auto speech = say({"txt_ftue_dialog_60030"}, place);
    co_await hold(speech, 1);
    GameManager::Instance->Btn_CarRefit->show();
    // Gives the key one frame after it is shown, so that the spotlight does not look for its place
    // in the very frame in which it appeared.
    co_await nextFrame();
    co_await pointAtKey(speech, GameManager::Instance->Btn_CarRefit, 60, 115, "RG_MapGallery_show", "RG_MapGallery_ck");
    // Has to be stored before the scene changes, because the showroom's lesson turns away any
    // earlier step.
    GameData::CurFtueStep = TutorialStep::showroom;
    GameManager::EnterScene(SceneId::CarsPort);
}

Routine YardLessons::putCarOnPort(std::string line, std::string place, int nextStep) {
    // With the port in use or no plain car to sell there is nothing to teach. The step is stored
    // all the same, and StartFtue can go on with the next lesson.
    if (firstPort().port().State != CarSellPort::open || !ownsPlainCar()) {
        GameData::CurFtueStep = nextStep;
        co_return;
    }
    reportGuide(place);
    auto speech = say({line}, place, Stand::low);
    co_await hold(speech, 1);
    co_await pointAtKey(speech, bubbleOfFirstPort(CarSellPort::open), -30, 130, "F_Main_Carsell_btn_show",
                        "F_Main_Carsell_btn_ck");
    firstPort().ProcessSelect();
    co_await pause(popupTime);

    Ref<GameSellCarListItem> entry = GameSellCarListPopup::Instance->AllListItems[0];
    Analytics::SendEvent("F_Carsell_select_show");
    co_await handOn(&entry->PriceTxt->node(), 60, 130);
    Analytics::SendEvent("F_Carsell_select_ck");
    // Stored right before the click and not after the car has parked, so a game left during the
    // parking goes on with the next lesson. It moves on even if the entry has gone.
    GameData::CurFtueStep = nextStep;
    if (entry) entry->ClickBtn("SelectBtn");
    co_await bubbleShown();
}

/// It comes when the car has parked.
Routine YardLessons::bubbleShown() {
    // The routine stays here for as long as the bubble is inactive; the short pause afterwards
    // lets it settle before a hand points at it.
    co_await until([] { return firstPort().SelfUIState->active(); });
    co_await pause(popupTime);
}

/// A story arrives, Pip points at its key, and the phone opens.
Routine YardLessons::ringWith(std::string story, std::string line, std::string place, float radius) {
    // The message has to be there before the player is sent to its key, since the phone shows what
    // is queued at that moment.
    ringOnlyWith(story);
    co_await pause(1.5f);
    reportGuide(place);
    auto speech = say({line}, place);
    co_await hold(speech, 1);
    co_await spot(speech, GameManager::Instance->Btn_MessageBtn, 60, radius);
    co_await letGo(speech);
    // The tap on the key only ends the spotlight. The phone is opened here, and kept for the
    // lesson that called.
    phone = openPopup("_Popup/ComDialogPopup");
    co_await pause(popupTime);
}

/// Ends a held speech with a spotlight on a key, and reports that it was shown and tapped.
Routine YardLessons::pointAtKey(Speech speech, Ref<Node> key, float handOffset, float radius, std::string shown,
                                std::string tapped) {
    // The caller must have held the speech already. A null key leaves out only the spotlight: both
    // events are still sent and the speech is let go, so the script does not hang on a key that
    // has gone.
    Analytics::SendEvent(shown);
    if (key) co_await spot(speech, key, handOffset, radius);
    Analytics::SendEvent(tapped);
    co_await letGo(speech);
}

Ref<GameCurViewPopup> YardLessons::openLevelCards(int card) {
    // Both values are set before the popup is created, so that it finds them when it opens.
    MarketLevels::lastSelectLevel = card;
    MarketLevels::ScrollAtStart = false;
    return ZubDialogManager::CreatePopup<GameCurViewPopup>("_Popup/GameCurViewPopup");
}

void YardLessons::enterMarket(const CurGLD& level, int nextStep) {
    // The caller must have settled the deposit first, as the visit is entered as paid. The step is
    // stored before the scene changes, so that the next room already finds it.
    GameData::CurFtueStep = nextStep;
    GameManager::EnterScene(RoomVisit::market(level.CarTypeID, Deposit::paid));
    MarketLevels::ShouCloseAc();
}
