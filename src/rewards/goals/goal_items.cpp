/*
 * Fills the cards for login days and for goals, which share one look with three states. Each kind
 * of card works out its state in UpdateState and hands it to ClaimCard::showState, which sets the
 * background, the dimming and the nodes for that state. SelfGld points to the gift or goal on the
 * card and must be set before iconPlaces reads it: UpdateState sets it for a day, Init for a goal.
 */
#include "rewards/goals/goal_items.h"
#include "core/rewards/goals.h"
#include "core/zub_keys.h"
#include "framework/buttons/button.h"
#include "rewards/reward_look.h"
#include "rewards/reward_popups.h"

COMPONENT(GameLoginRewardItem);
COMPONENT(GameMixRewardItem);

namespace {
constexpr const char* dayLine = "_Popup/GameMixRewardHandler_Login";
}

std::vector<vec2> ClaimCard::iconPlaces() const {
    // Starts with the card's own place for each line; a line with no child under RewardRoot keeps
    // it, so the result has one place per line in either case.
    std::vector<vec2> places(SelfGld->RewardList.size(), ui::placeOf(&node()));
    for (size_t line = 0; line < places.size(); ++line)
        if (auto cell = RewardRoot->node().child(line)) places[line] = ui::placeOf(cell);
    return places;
}

void ClaimCard::showState(State state) {
    BgImage->look = state == due ? "card.due" : state == done ? "card.done" : "card";
    RewardRoot->alpha = state == done ? 0.5f : 1;
    RemainUi->show(state == waiting);
    GetUi->show(state == due);
    FinishUi->show(state == done);
}

void GameLoginRewardItem::UpdateState() {
    const MixRewardGld* gift = Goals::table(Goals::login).find(SelfDay);
    node().show(gift);
    if (!gift) return;
    // The content is rebuilt only when the gift changes, as the popup calls this about once a
    // second while the days are shown.
    if (std::exchange(SelfGld, gift) != gift) {
        DayText->with = std::to_string(SelfDay + 1);
        if (CarImage) showGrandPrize();
        else showLines();
    }
    // Negative is past, 0 today, positive ahead: -2 gives done, 0 due, 1 waiting with the text for
    // tomorrow, 3 waiting with the days left.
    int wait = Goals::daysUntil(SelfDay);
    showState(wait < 0 ? done : wait == 0 ? due : waiting);
    RemainText->text = wait == 1 ? "txt_com_get_tomorrow" : "txt_com_day_remain_x";
    RemainText->with = std::to_string(wait);
    for (auto& line : RewardRoot->node().findAll<ComRewardHandler>()) line->LightUi->show(wait == 0);
}

void GameLoginRewardItem::showLines() {
    RewardRoot->node().destroyChildren();
    for (const RewardData& line : SelfGld->RewardList) {
        auto cell = create<ComRewardHandler>(dayLine, &RewardRoot->node());
        cell->IconImage->sprite = RewardLook::Icon(line);
        cell->AmountText->text = RewardLook::Count(line);
        cell->node().find<ZubCommButtonView>()->OnClickAc.add(
            this, [this, line] { GameMixShowRewardPopup::Create(*SelfGld, line); });
    }
}

void GameLoginRewardItem::showGrandPrize() {
    auto car = std::ranges::find_if(SelfGld->RewardList, RewardLook::isCar);
    // car may be the end iterator; parcel is true then, and the uses of *car below stand behind
    // !parcel.
    bool parcel = Goals::inLaterWeek() || car == SelfGld->RewardList.end();
    CarImage->node().show(!parcel);
    CarTag->show(!parcel && car->Order >= 0);
    RewardRoot->node().show(parcel);
    CarNameText->text = parcel ? "popup_day7_tab_login_title_4" : RewardLook::Name(*car);
    if (parcel) listParcel(&RewardRoot->node(), SelfGld->RewardList, "_Reward/DayLine");
    else CarImage->sprite = RewardLook::Icon(*car);
}

void GameLoginRewardItem::ClickCarIcon() {
    if (SelfGld->RewardList.empty()) return;
    RewardData parcel{.AssetType = ZubKeys::LoginPackKey_1, .AssetAmount = 1};
    GameMixShowRewardPopup::Create(*SelfGld, CarImage->node().shown() ? SelfGld->RewardList.front() : parcel);
}

void GameMixRewardItem::Init(const MixRewardGld& goal) {
    // Keeps a pointer, so the goal must outlive the row; the popup passes entries of the goal
    // table.
    SelfGld = &goal;
    TitleText->with = std::to_string(goal.TargetNum);
    NotAchieveText->text = goal.Type == Goals::level ? "txt_com_level_not_reach" : "txt_com_not_finish";
    for (const RewardData& line : goal.RewardList) {
        auto cell = create<GameMixRewardHandler>("_Popup/GameMixRewardHandler", &RewardRoot->node());
        cell->SelfGld = goal;
        cell->Init(line);
        cell->PlusUi->show(cell->node().index() > 0);
    }
    UpdateState();
}

void GameMixRewardItem::UpdateState() {
    int progress = Goals::Progress(*SelfGld), target = SelfGld->TargetNum;
    showState(progress < target ? waiting : Goals::isClaimed(*SelfGld) ? done : due);
    ProgressText->text = formatText("{0}/{1}", progress, target);
    // 3 of 5 fills 0.6, 7 of 5 is capped at 1, and a target of 0 counts as full instead of
    // dividing by zero.
    ProgressImage->fill = target > 0 ? std::min(1.0f, float(progress) / float(target)) : 1;
}
