/*
 * Presents what a repaired car is now worth. RepairResult works out value, profit and verdict; the
 * popup then runs one chain of animations, from the odometer over stars, profit and stamp to the
 * buttons. Closing is locked through handleBackEvent until the chain has ended, and an early tap
 * is remembered and honoured then. The list item stands apart: a row with two bars that run from
 * the last shown scores to new ones.
 */
#include "repair/evaluation.h"
#include "car/car_card.h"
#include "config/localization.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/shop/shop.h"
#include "core/tutorial_steps.h"
#include "core/zub_keys.h"
#include "engine/space/particles.h"
#include "framework/game/game_manager.h"
#include "framework/guide/hand_popups.h"
#include "framework/sound/sound_manager.h"

COMPONENT(GameEvaluatePopup);
COMPONENT(GameEvaluateListItem);

namespace {
std::string cashText(float amount) {
    // The fraction is dropped, and the minus appears from -1 downwards, so a running count never
    // shows "-0": -0.4 gives 0 and -1.7 gives -1.
    std::string size = ZubKeys::GetStringStr(std::abs(std::trunc(amount)));
    return (amount <= -1 ? "-" : "") + formatText(GameLocalization::Get("txt_store_buy_gem_text"), size);
}

/// `place` 0 is the units; nothing where the number has no digit.
std::optional<int> digitOf(int number, size_t place) {
    std::string digits = std::to_string(std::max(number, 0));
    if (place >= digits.size()) return std::nullopt;
    // For 4071 and place 1 the index is 4 - 1 - 1 = 2, which is the 7. Negative numbers were
    // turned into 0 above and so have a single digit.
    return digits[digits.size() - 1 - place] - '0';
}

// Keeps playing until the caller stops the layer, so each call needs its StopSoundByLayer.
void startRollingSound() { ZubSoundManager::PlaySound("_Sounds/gundong", SoundLayer::Main, true); }
}

RepairResult::RepairResult(const CarData& car) : value(GameData::CarReallyPrice(car)), profit(value - car.GetPrice) {
    constexpr int smallestDeal = 5;  // percent
    // Rounded down: 49 earned on 1000 gives 4 percent and counts as a small profit, and a loss of
    // 5 on 1000 gives -1. A car that cost nothing has no percentage, which would mean dividing by
    // zero; it falls back to 5 below and so counts as a win.
    if (car.GetPrice > 0) percent = truncateToInt(std::floor(100.0 * profit / car.GetPrice));
    verdict = profit < 0                                      ? "scene_repair_final_lose"
              : percent.value_or(smallestDeal) < smallestDeal ? "ui_repair_small_profit"
                                                              : "scene_repair_final_win";
}

// Puts every part into its state before the show, then starts the chain. The wheels and stars have
// to be looked up first, because MoveUI uses them.
void GameEvaluatePopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    tScrolls = Odometer->findAll<ComNumberScroll>();
    StarImages = StarRow->findAll<Icon>();
    describeCar();
    for (auto& star : StarImages) star->colour = StarColors[0];
    for (auto& button : Btns) button->scale = vec3(0);
    Stamp->node().scale = vec3(0);
    BenifitText->text = "0";
    Shop::AddCarGiftPop(SelfCar->Type);
    MoveUI();
}

void GameEvaluatePopup::describeCar() {
    const CarConfiguration& type = SelfCar->configuration();
    NameText->text = type.NameKey();
    DesText->text = type.DesKey();
    LevelIcon->sprite = type.GetLevelSpritePath();
    PriceText->text = cashText(float(SelfCar->GetPrice));
    // A car without a recorded condition is described with the default values.
    CarStar condition = SelfCar->CarStar ? *SelfCar->CarStar : CarStar{};
    YearText->text = ageText(condition.Years) + "\n" + mileageText(condition.Km);
}

void GameEvaluatePopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    handleBackEvent = false;
}

// Each step waits for the one before. The lock is lifted before the tutorial step, since that may
// itself call ClosePopup, which does nothing while locked.
Routine GameEvaluatePopup::MoveUI() {
    RepairResult result(*SelfCar);
    co_await rollOdometer(SelfCar->BuyPrice, result.value);
    co_await lightStars();
    co_await countProfit(result.profit);
    co_await stampResult(result);
    co_await popButtons();
    handleBackEvent = true;
    Hush->destroy();
    co_await moveTutorialOn();
    if (tappedEarly) ClosePopup();
}

Routine GameEvaluatePopup::rollOdometer(int from, int to) {
    // Reversed, so that the index of a wheel equals its decimal place, with the units at 0.
    RefList<ComNumberScroll> wheels(tScrolls.rbegin(), tScrolls.rend());
    for (size_t place = 0; place < wheels.size(); ++place) wheels[place]->InitNumber(digitOf(from, place).value_or(0));
    for (size_t place = 0; place < wheels.size(); ++place)
        if (!digitOf(to, place) && !digitOf(from, place))
            wheels[place]->GroupRoot->find<Widget>()->tint = UnusedDigitTint;
    startRollingSound();
    for (size_t place = 0; place < wheels.size(); ++place) {
        if (auto digit = digitOf(to, place)) {
            wheels[place]->SetFinalNumber(*digit, 1);
            // Each wheel starts 0.2 s after its right neighbour; unused ones take no time.
            co_await seconds(0.2);
        } else {
            wheels[place]->InitNumber(0);
            wheels[place]->GroupRoot->find<Widget>()->tint = UnusedDigitTint;
        }
    }
    for (size_t dot = 0; dot < Dots.size(); ++dot)
        if (!digitOf(to, 3 * (dot + 1))) Dots[dot]->tint = UnusedDigitTint;
    ZubSoundManager::StopSoundByLayer(SoundLayer::Main);
    playSound("_Sounds/gundongjieshu");
    // The 0.2 s after the last wheel's start and this delay add up to 1 s. The row grows once and
    // shrinks back.
    scaleTo(Odometer, 1.06f, 0.1f, Ease::quadOut).delay(0.8f).times(2, true);  // as the last wheel settles
    co_await seconds(1);
}

Routine GameEvaluatePopup::lightStars() {
    // Stars beyond the number of icons are not shown.
    for (int index = 0; index < std::min<int>(StarImages.size(), SelfCar->Stars()); ++index) {
        Ref<Icon> star = StarImages[index];
        playSound("_Sounds/effect_pop");
        co_await scaleTo(&star->node(), 1.3f, 0.1f, Ease::quadOut);
        // The colour changes at the star's largest size, between growing and shrinking.
        star->colour = StarColors[1];
        co_await scaleTo(&star->node(), 1, 0.1f, Ease::quadIn);
    }
    co_await seconds(0.1);
}

Routine GameEvaluatePopup::countProfit(int profit) {
    startRollingSound();
    // Set before the count, so that a loss has its colour from the first number on.
    if (profit < 0) BenifitText->colour = LossColour;
    co_await tween(this, 0, float(profit), 1, Ease::linear, [this](float sum) { BenifitText->text = cashText(sum); });
    ZubSoundManager::StopSoundByLayer(SoundLayer::Main);
}

// Takes the result by value, since the routine pauses and must not lean on its caller's copy.
Routine GameEvaluatePopup::stampResult(RepairResult result) {
    // Breaking even counts as won: 0 percent gets the wording for a small profit, but the normal
    // stamp and the coins.
    bool won = result.profit >= 0;
    std::string line = GameLocalization::Get(result.verdict);
    // The verdict comes first and the percentage below it in smaller type; without a percentage
    // the verdict stands alone.
    PercentText->text = result.percent ? formatText("{1}\n<size=56>{0}%</size>", *result.percent, line) : line;
    if (!won) Stamp->look = LossLook;
    playSound("_Sounds/effect_flyout");
    Stamp->node().scale = vec3(3);
    co_await scaleTo(&Stamp->node(), 1, 0.2f, Ease::quadIn);
    if (won) playParticles(CoinShower);
    co_await seconds(0.2);
}

Routine GameEvaluatePopup::popButtons() {
    for (size_t index = 0; index < Btns.size(); ++index) {
        playSound("_Sounds/effect_pop");
        scaleTo(Btns[index], 1, 0.3f, Ease::backOut);
        // The pauses grow: the first two buttons start together, the third 0.15 s later, and a
        // fourth another 0.3 s after that.
        if (index > 0) co_await seconds(0.15 * double(index));
    }
    co_await seconds(0.3);
}

// Reports the lesson's progress and moves it on where this popup ends a step. In other steps it
// does nothing.
Routine GameEvaluatePopup::moveTutorialOn() {
    switch (GameData::CurFtueStep) {
    case TutorialStep::firstRepair:
        Analytics::SendEvent("F_Repair_01_price_show");
        // The first repair waits until the pointing hand is gone, and then closes the popup
        // without a tap on the button.
        co_await gone(GameFtueHandPopup::pointBelowNews(Btns[0], {100, 0}, 200));
        Analytics::SendEvent("F_Repair_01_price_ck");
        GameData::CurFtueStep = TutorialStep::firstSale;
        ClosePopup();
        break;
    case TutorialStep::firstMessage: Analytics::SendEvent("F_Message_01_submit"); break;
    case TutorialStep::secondRepair:
        Analytics::SendEvent("F_Repair_02_price_show");
        GameData::CurFtueStep = TutorialStep::secondSale;
        break;
    case TutorialStep::secondMessage: Analytics::SendEvent("F_Message_Repair_02_finish"); break;
    case TutorialStep::thirdRepair:
        Analytics::SendEvent("RG_FitRepair_done");
        GameData::CurFtueStep = TutorialStep::showroomKey;
        break;
    }
}

void GameEvaluatePopup::ClickChildBtn(std::string pName) {

    if (pName != "EndRepairBtn") return;
    // While the show still runs, ClosePopup below refuses; the flag makes MoveUI close the popup
    // at its end.
    tappedEarly = !handleBackEvent;
    ClosePopup();
}

void GameEvaluatePopup::ClosePopup() {
    // Both the early tap and calls from elsewhere are stopped here, before the event and the ad.
    if (!handleBackEvent) return;
    int step = GameData::CurFtueStep;
    // Both steps are tested because moveTutorialOn has usually moved the second repair on to the
    // second sale before the popup closes.
    if (step == TutorialStep::secondRepair || step == TutorialStep::secondSale)
        Analytics::SendEvent("F_Repair_02_price_ck");
    GameManager::TryShowPageAds(1, "整备结束确认");
    ZubPopupBase::ClosePopup();
}

Ref<GameEvaluateListItem> GameEvaluateListItem::Create(const std::string& pType, int pBaseScore, int pAddScore,
                                                       CarPtr carData, Node* tParent) {
    auto row = create<GameEvaluateListItem>("_Popup/GameEvaluateListItem", tParent);
    row->SelfCar = carData;
    row->InitUI(pType, pBaseScore, pAddScore);
    return row;
}

void GameEvaluateListItem::InitUI(const std::string& pType, int pScoreValue, int pAddValue) {
    ScoreType = pType;
    ScoreValue = pScoreValue;
    AddValue = pAddValue;
    NameTxt->text = "txt_property_" + pType;
    ScoreTxt->text = "0";
    // The bars start empty and are filled by UpdateUI.
    FillAmountScore->fill = FillAmountaddition->fill = 0;
}

void GameEvaluateListItem::UpdateUI(float pAnimTime) {
    // A new run replaces one still going and continues from the scores last shown, which
    // showScores keeps, so the bars do not jump.
    cancelTweens(&FillAmountaddition->node());
    tween(FillAmountaddition, vec2(PreScore, PreAdd), vec2(ScoreValue, AddValue), pAnimTime, Ease::linear,
          [this](vec2 scores) { showScores(scores); });
}

void GameEvaluateListItem::showScores(vec2 scores) {
    PreScore = scores.x;
    PreAdd = scores.y;
    // The score is scaled by the car's condition; without a record of it the score counts in full.
    float condition = SelfCar->carAttrition ? float(SelfCar->carAttrition->ReallyAttrition) : PercentFactor;
    float own = PreScore * condition / PercentFactor;
    FillAmountScore->fill = own / MaxFactor;
    // This bar spans both shares. With the condition at half of PercentFactor, a score of 80 and
    // an addition of 10, the first bar stands for 40, this one for 50, and the text reads 40
    // (+10).
    FillAmountaddition->fill = (own + PreAdd) / MaxFactor;
    ScoreTxt->text = std::to_string(int(own));
    if (AddValue > 0) ScoreTxt->text += formatText("<color=#C0FF00>(+{0})</color>", int(PreAdd));
}
