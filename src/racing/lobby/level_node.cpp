/*
 * Draws one level on the map as a race or a prize and answers taps on it. Init ties the node to
 * its level and must come before Refresh, which picks the state from the reached level and either
 * shows it or starts the unlocking. While that runs the node keeps looking locked, and playUnlock
 * sets the true state at its end. A tap on a race reports it through OnClickCallback; for a prize
 * it opens a popup, whose closing claims it and then makes the same report.
 */
#include "racing/lobby/level_node.h"
#include "car/pictures/car_icon.h"
#include "core/analytics.h"
#include "core/cars/car_data.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "core/zub_keys.h"
#include "engine/ui/key_parts.h"
#include "framework/widgets/tip_message.h"
#include "racing/lobby/prize_popup.h"
#include "rewards/reward_look.h"

COMPONENT(GameDriveCarLevelItem);

void GameDriveCarLevelItem::Init(int pLevelId) {
    m_RaceLevel = &GameData::AllRaceLevelDic.at(pLevelId);
    AnimImage->findOrAdd<PartOfKey>()->key = &RaceCarIcon->node();  // "Your turn!" invites a tap
    RaceCarGo->show(Ladder::isRace(*m_RaceLevel));
    UnlockCarGo->show(Ladder::isReward(*m_RaceLevel));
    // Odd levels stand in the other column of the map, so their road is mirrored: the pieces
    // change sides and the second one fills from the left. UnlockLine must have at least two
    // children.
    if (pLevelId % 2 == 0) return;
    for (Node* piece : Line->descendants()) piece->position.x *= -1;
    Widget::of(*UnlockLine->child(1))->fills = FillFrom::left;
}

bool GameDriveCarLevelItem::Refresh(int pCurLevelId, bool pPlayAnim) {
    m_LevelId = pCurLevelId;
    // An unlocking under way is left alone; it reads the new m_LevelId when it ends.
    if (unlocking.running()) return true;
    bool plays = pPlayAnim && Ladder::wasJustOpened(*m_RaceLevel, m_LevelId);
    m_State = plays ? Ladder::locked : Ladder::stateOf(*m_RaceLevel, m_LevelId);
    UnlockLine->show(m_State != Ladder::locked);
    LockLine->show(m_State == Ladder::locked);
    showState();
    if (Ladder::isRace(*m_RaceLevel)) showWins();
    if (plays) unlocking = playUnlock();
    return plays;
}

/// Whoever looks at the other page meanwhile stops an unlocking: it begins anew when the map is back.
void GameDriveCarLevelItem::onShow() {
    if (!m_RaceLevel) return;  // it is just being made
    cancelTweens(&node());
    // A stopped unlocking may have left the node at up to 1.1 times its size.
    node().scale = vec3(1);
    // playUnlock clears NewUnlockLevel at its end, so one that was stopped is still due here.
    Refresh(GameData::GetLevelId(), GameData::NewUnlockLevel == 1);
}

Routine GameDriveCarLevelItem::playUnlock() {
    constexpr float pieceTime = 0.3f;
    cancelTweensBelow(UnlockLine);
    if (m_RaceLevel->LevelId > 0 && m_RaceLevel->LevelId % 2 == 0) co_await seconds(0.45);
    UnlockLine->show();
    // The pieces fill one after another, each starting 0.3 s after the one before: two of them are
    // full at 0.45 and 0.75 s, just before the lock goes at 0.8 s.
    for (float delay = 0.15f; auto& piece : UnlockLine->children()) {
        auto showLines = [piece](bool shown) {
            for (Node* line : piece->children()) line->show(shown);
        };
        showLines(false);  // they are painted when the asphalt lies
        Widget::of(*piece)->fill = 0;
        fillTo(Widget::of(*piece), 1, pieceTime, Ease::quadOut).delay(delay).then([=] { showLines(true); });
        delay += pieceTime;
    }
    co_await seconds(2 * pieceTime);
    co_await scaleTo(&node(), 1.1f, 0.2f, Ease::quadOut);
    LockLine->hide();
    co_await scaleTo(&node(), 1, 0.2f, Ease::quadOut);

    m_State = Ladder::stateOf(*m_RaceLevel, m_LevelId);
    GameData::NewUnlockLevel = 0;
    Analytics::SendEventByDic(Ladder::isRace(*m_RaceLevel) ? "Race_Challenge_Level_show" : "Race_Challenge_Reward_Show",
                              {{"race_challenge_id", std::to_string(m_LevelId)}});
    showState();
}

void GameDriveCarLevelItem::showState() {
    // at() throws when a look is missing: the icon needs two of them, the labels one for every
    // state that the node can reach.
    RaceCarIcon->look = RaceBtnSprites.at(m_State != Ladder::locked);
    for (Widget* label : {RaceStateImage, RaceNumImage, ItemStateImage}) label->look = LableImageSprites.at(m_State);
    // The last race stays the current one when it is won.
    AnimImage->show(m_State == Ladder::current && Ladder::waitsForWins(*m_RaceLevel));
    if (Ladder::isRace(*m_RaceLevel)) showRace();
    else if (m_RaceLevel->m_RewardData) showPrize();
}

void GameDriveCarLevelItem::showRace() {
    const RaceLevel& level = *m_RaceLevel;
    bool oneClass = level.m_RaceLevelType == RaceLevelType::SpecifyCarLevel, isLocked = m_State == Ladder::locked;
    LevelImage->node().show(oneClass);
    if (oneClass) LevelImage->sprite = formatText(texts::of("image_carlevel_icon"), level.SpecifyLevel);
    LevelText->text = oneClass ? "txt_car_race_specify_car_level_tips" : "txt_car_race_all_car_level_tips";
    RaceLevelText->text = formatText("{0:D2}", level.ShowLevelId);
    RaceLevelText->grey = isLocked;
    StarParent->node().show(!isLocked);
    StarParent->lit = GameData::GetLevelStar(level.LevelId);
    RaceStateImage->node().show(isLocked);
    RaceStateText->text = Popularity::CarPopularityLevel() < level.UnlockLevel
                              ? formatText(texts::of("txt_car_race_unlock_level_tips"), level.UnlockLevel)
                              : "txt_car_race_level_close";
}

void GameDriveCarLevelItem::showWins() {
    auto show = [this](float wins) {
        int asked = m_RaceLevel->DriverNumber;
        // The tween passes fractions, which are cut to whole wins and capped: 5 wins where 3 are
        // asked show as 3.
        RaceNumText->text = formatText(texts::of("txt_car_race_win_tips"), std::min(int(wins), asked), asked);
    };
    int before = GameData::lastLevelRaceNum(m_RaceLevel->LevelId), now = GameData::levelRaceNum(m_RaceLevel->LevelId);
    show(float(before));
    if (before != now) tween(this, float(before), float(now), 0.25f, Ease::quadOut, show);
}

void GameDriveCarLevelItem::showPrize() {
    const RewardData& prize = *m_RaceLevel->m_RewardData;
    RewardData car = GameDriveCarRewardPopup::carOf(prize);
    bool isCard = RewardLook::isCard(prize), opensMarket = prize.AssetType == Ladder::marketPrize;
    IconImage->node().show(isCard);
    MarketTag->show(opensMarket);
    if (isCard) IconImage->sprite = ZubKeys::GetCurrencyIcon(prize.AssetType, "L");
    CarImage->sprite = RewardLook::Icon(car);
    CarImage->node().scale = vec3(isCard ? 0.7f : 1);
    CarImage->node().position.y = isCard ? -44 : 0;
    // Greyed only when the prize is gone: passed here means behind the reached level with nothing
    // left to collect.
    IconImage->grey = CarImage->grey = m_State == Ladder::passed;
    ItemNameText->text = RewardLook::Name(isCard ? prize : car);
    ItemStateText->text = m_State == Ladder::locked   ? "txt_car_race_level_close"
                          : m_State == Ladder::passed ? "txt_car_race_level_finish"
                          : opensMarket               ? "ui_race_open_market"
                                                      : "txt_car_race_level_get";
}

void GameDriveCarLevelItem::OnClick() {
    const RaceLevel& level = *m_RaceLevel;
    if (!Ladder::isOpen(level, m_LevelId)) {
        // isOpen asks for both reach and popularity; if the level is within reach, popularity is
        // what lacks.
        bool onlyFameLacks = level.LevelId <= m_LevelId;
        ZubTipMessage::Show(onlyFameLacks ? formatText(texts::of("txt_car_race_unlock_level_tips"), level.UnlockLevel)
                                          : "txt_car_race_unlock_title");
    } else if (Ladder::isRace(level)) {
        OnClickCallback(this);
    } else if (!Ladder::isReward(level)) {
        logs::error(formatText("{0}关卡类型错误", level.LevelId));
    } else if (Ladder::offersPrize(level)) {
        // A prize that is no longer offered doesn't get here, so a tap on it does nothing.
        auto popup = ZubDialogManager::CreatePopup<GameDriveCarRewardPopup>("GameDriveCarRewardPopup");
        popup->SetCarId(*level.m_RewardData);
        popup->CloseCallBack.set(this, &GameDriveCarLevelItem::claim);
    }
}

void GameDriveCarLevelItem::claim() {
    // claimPrize tests the offer again and gives null for prizes that are no car; the callback
    // runs either way, so that the lobby can redraw the map.
    if (CarPtr car = Ladder::claimPrize(*m_RaceLevel)) GameCarScreenImage::renew(car);
    OnClickCallback(this);
}
