/*
 * Reveals a race's stars and rewards and settles the doubling. `InitRewardList` must come before
 * `ProcessStart`, which builds a hidden cell for each line of `RewardList` and shrinks the stars.
 * `ProcessShowFinished` then runs `celebrate`, which lights the stars in turn, spreads the cells
 * and brings in the buttons. `ClosePopup` pays what the factor adds and sends the money icons to
 * the bar.
 */
#include "racing/screens/reward_popup.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/racing/races.h"
#include "core/zub_keys.h"
#include "framework/currency/currency_bar.h"
#include "framework/currency/payment.h"
#include "framework/game/game_manager.h"
#include "framework/sound/sound_manager.h"
#include "racing/lobby/ladder.h"
#include "rewards/reward_look.h"

COMPONENT(RaceRewardPopup);

namespace {
constexpr float cellSpacing = 290;

void popIn(Widget* widget, Ease ease) {
    scaleTo(&widget->node(), 1, 0.3f, ease);
    fadeTo(widget, 1, 0.3f);
}
}

// `slots` may come back empty; the window then shows no star animation, but still the cells.
void RaceRewardPopup::InitRewardList(const RaceLevel& level, int stars, int storedBest) {
    StarNum = stars;
    LastStar = storedBest;
    RewardList = Races::rewardsFor({stars, storedBest});
    slots = StarSlot::fillAll(ShowRewardRoot, &level);
}

void RaceRewardPopup::showResult(int rank, const std::string& time) {
    RankText->text = formatText(texts::of("scene_race_rank_x"), rank);
    TimeText->text = time;
    // After a win the template's title and confetti stay. Otherwise the title gives way to the
    // sentence about winning places.
    if (Races::isWin(rank)) return;
    constexpr float sizeOfSentence = 44;
    TitleText->text = Ladder::winningPlaces(Races::ratedLevel());
    TitleText->size = sizeOfSentence;
    RewardConfetti->hide();
}

void RaceRewardPopup::AddReward(int factor) { Races::payStars(RewardList, factor); }

void RaceRewardPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    GameManager::SetGlobalCameraState(true);
    ZubEvents::MoveCanvasAc("TopCenter_1", true, 0.2f);
    topBar.raise();
    for (StarSlot* slot : slots) slot->Star->node().scale = vec3(0);
    for (const RewardData& line : RewardList) addCell(line);
    for (Widget* later : {TitleTip, BtnCanvas}) {
        later->alpha = 0;
        later->node().scale = vec3(0);
    }
}

void RaceRewardPopup::addCell(const RewardData& line) {
    auto cell = create<ComRewardHandler>("_Popup/GameGiftRewardItem", RewardRoot);
    cell->RewardType = line.AssetType;
    cell->RewardValue = line.AssetAmount;
    cell->IconImage->sprite = line.AssetType == ZubKeys::GoldKey ? "Icons/ico_money_daily_02" : RewardLook::Icon(line);
    cell->AmountText->text = (RewardLook::isMoney(line) ? "+" : "X") + ZubKeys::GetStringStr(float(line.AssetAmount));
    Text& description = *cell->node().findNode("DesText")->find<Text>();
    if (RewardLook::Part(line))
        description.text =
            formatText(texts::of("txt_show_refit_reward_format"), texts::of("txt_com_rare"), RewardLook::Name(line));
    if (line.AssetType == ZubKeys::Card5StarCarKey) description.text = RewardLook::modelName(line.AssetId);
    description.node().show(!description.text.empty());

    // The cell and its parts are hidden separately, since `celebrate` first fades in and spreads
    // the cells, and only later lets the parts grow.
    Widget::of(cell->node())->alpha = 0;
    for (Node* part : cell->node().children()) part->scale = vec3(0);
    RewardHandlers.push_back(cell);
}

// Steps with `co_await` hold up the next one; the others run alongside it.
Routine RaceRewardPopup::celebrate() {
    co_await seconds(0.3);
    fadeTo(Widget::of(*ShowRewardRoot), 1, 0.2f);
    co_await moveXTo(ShowRewardRoot, 0, 0.2f);
    co_await seconds(0.3);
    for (int star = 1; star <= int(slots.size()); ++star) co_await lightStar(star);

    // Centres the cells around 0: two stand at -145 and 145, three at -290, 0 and 290.
    for (float place = -0.5f * float(RewardHandlers.size() - 1); auto& cell : RewardHandlers) {
        fadeTo(Widget::of(cell->node()), 1, 0.2f);
        moveXTo(&cell->node(), cellSpacing * place++, 0.2f);
    }
    co_await seconds(0.5);
    playSound("_Sounds/levelupg");
    popIn(TitleTip, Ease::backOut);
    for (auto& cell : RewardHandlers)
        for (Node* part : cell->node().children()) scaleTo(part, 1, 0.3f);
    RewardEiffct->show();
    co_await seconds(0.8);
    popIn(BtnCanvas, Ease::linear);
    co_await seconds(0.3);
    // The base class gets its call only here, after the whole sequence, as the override in the
    // header starts `celebrate` instead.
    ZubPopupBase::ProcessShowFinished();
}

// `star` counts from 1. With `StarNum` 2 and `LastStar` 1, the first star just grows in colour,
// the second flies in with a sound, and the third grows grey.
Routine RaceRewardPopup::lightStar(int star) {
    Ref<StarSlot> slot = slots[star - 1];
    bool earned = star <= StarNum, isNew = earned && star > LastStar;
    slot->Star->grey = slot->IconImage->grey = !earned;
    if (isNew) {
        playSound("_Sounds/effect_pop");
        // It comes from the middle, above the cards: else they would cover it, or the window's edge cut it.
        Widget::of(slot->node())->layer = star;
        slot->Star->node().scale = vec3(5);
        // Cancels the slot's own offset: in a slot at x = 300 the star starts at -300, thus at 0,
        // and then moves to its place in the slot.
        slot->Star->node().position.x = -ui::placeOf(&slot->node()).x;
        moveXTo(&slot->Star->node(), 0, 0.5f, Ease::quadOut);
    }
    co_await scaleTo(&slot->Star->node(), 1, isNew ? 0.5f : 0.2f, Ease::quadOut);
}

// The factor must be set before `ClosePopup`, which reads it for the payment and for the amounts
// shown.
void RaceRewardPopup::ClickChildBtn(std::string pName) {
    if (pName != "DoubleBtn" || !handleBackEvent) return;
    Analytics::SendEvent("Race_Double_Reward_Collected_Free");
    m_RewardFactor = 2;
    ClosePopup();
}

void RaceRewardPopup::ClosePopup() {
    if (!handleBackEvent) return;
    // One share has been paid already, so factor 2 pays one more, and factor 1 nothing.
    if (m_RewardFactor > 1) AddReward(m_RewardFactor - 1);
    for (auto& cell : RewardHandlers) {
        const std::string& currency = cell->RewardType;
        if (!RewardLook::isMoney({.AssetType = currency})) continue;
        // Shows the whole gain, the share paid earlier included: 500 at factor 2 shows 1000.
        // Rewards other than money are passed over.
        ZubCurrencyBarControl::showStoredGain(currency, cell->RewardValue * m_RewardFactor, GameData::ComFlyTime);
        flyToBar(currency, ui::placeOf(&cell->IconImage->node()));
    }
    ZubPopupBase::ClosePopup();
}
