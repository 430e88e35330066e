/*
 * Presents the finished race in a timed sequence and takes the player on from there. Each showing
 * starts `unfold`, which writes the texts, folds everything up unless `UiShowed` is set, and then
 * reveals the parts one after another. The result rows belong to `RaceUI`; here they are only
 * scaled, so `RaceUI` and `RaceManager` must exist by then. Keys arrive by name in
 * `ClickChildBtn`, except the video button, which calls `raceAgain`.
 */
#include "core/analytics.h"
#include "core/cars/car_data.h"
#include "core/game_data.h"
#include "core/racing/races.h"
#include "framework/ads/video_button.h"
#include "framework/game/game_manager.h"
#include "racing/lobby/ladder.h"
#include "racing/scene/race_manager.h"
#include "racing/scene/replay.h"
#include "racing/screens/hud.h"

namespace {
using namespace Rundo;

/// The player's place and time and the whole field, unfolded anew each time it is shown; then replay, again, or on.
class RaceResultPopup : public Component {
public:
    BIND(Widget, SelfCanvas, RankBgUi, RankBgBar, TopBgImage, ContinueBtn);
    BIND(Text, RankText, TotalTimeText, WinText);
    BIND(Node, FreeReplayBtn);
    BIND(ZubAdsBtnRv, RvBtn_Replay);
    SETTING(bool, UiShowed);  ///< true: it stands complete at once

    void ClickChildBtn(std::string pName);
    ACTIONS(ClickChildBtn);

    void onFirstFrame() override;
    void onShow() override { unfold(); }

private:
    void showWins(int rank);
    void foldUp();
    Routine unfold();
    void raceAgain();
};
COMPONENT(RaceResultPopup);

void RaceResultPopup::onFirstFrame() {
    RvBtn_Replay->offer("激励视频_比赛结算重玩", "内容_比赛结算重玩", this, [this] { raceAgain(); });
}

/// Of a level: how many there are by now, or why this was none.
void RaceResultPopup::showWins(int rank) {
    // The lookup gives null when the current id is not that of a level; the text is then hidden.
    const RaceLevel* level = GameData::AllRaceLevelDic.find(GameData::CurLevelId);
    WinText->node().show(level);
    if (!level) return;
    WinText->text = Races::isWin(rank) ? formatText(texts::of("txt_car_race_win_tips"),
                                                    GameData::levelRaceNum(level->LevelId).get(), level->DriverNumber)
                                       : Ladder::winningPlaces(*level);
}

// Sets the state from which `unfold` starts. The keys are hidden, not just transparent, until
// their step in the sequence shows them again.
void RaceResultPopup::foldUp() {
    for (Node* key : {&RvBtn_Replay->node(), FreeReplayBtn.get(), &ContinueBtn->node()}) key->hide();
    ContinueBtn->alpha = RankBgUi->alpha = TopBgImage->fill = 0;
    RankBgBar->fill = 0.14f;
    RankText->node().parent()->scale = TotalTimeText->node().parent()->scale = vec3(0);
    for (auto& row : RaceUI::instance->raceResults) row->node().scale = vec3(0);
}

Routine RaceResultPopup::unfold() {
    const Statistics& player = *RaceManager::instance->PlayerStatis;
    int racers = RaceManager::instance->totalRacers;
    RankText->text = formatText(texts::of("scene_race_rank_x"), player.rank);
    TotalTimeText->text = player.totalRaceTime();
    showWins(player.rank);
    // Tweens left from an earlier showing would go on writing the same scales and fills that are
    // reset here.
    cancelTweensBelow(&node());
    SelfCanvas->alpha = 0;
    if (!UiShowed) foldUp();
    co_await fadeTo(SelfCanvas, 1, 0.2f);
    // When it stands complete at once, only the fade of the whole panel runs; the keys keep the
    // state they have.
    if (UiShowed) co_return;

    // Not awaited, so it runs together with the fill below, which takes the same 0.3 seconds.
    scaleTo(RankText->node().parent(), 1, 0.3f, Ease::backOut);
    co_await fillTo(TopBgImage, 1, 0.3f);
    TotalTimeText->node().parent()->scale = vec3(1);
    co_await seconds(0.3);
    co_await fadeTo(RankBgUi, 1, 0.2f, Ease::quadOut);
    // The bar grows while the rows open: with 8 racers it takes 0.8 seconds, as do eight rows of
    // 0.1 each. There must be at least `totalRacers` rows in `raceResults`.
    fillTo(RankBgBar, 1, 0.1f * float(racers));
    for (int place = 0; place < racers; ++place) {
        Ref<Node> row = &RaceUI::instance->raceResults[place]->node();
        // `foldUp` has set all axes to 0; width comes back at once, so that the row unfolds in
        // height only.
        row->scale = {1, 0, 1};
        co_await scaleTo(row, 1, 0.1f);
    }
    co_await seconds(0.2);

    // Without recorded frames there is nothing to replay, and this key stays hidden.
    FreeReplayBtn->show(ReplayManager::instance->TotalFrames > 0);
    RvBtn_Replay->node().show();
    for (Node* key : {FreeReplayBtn.get(), &RvBtn_Replay->node()}) {
        key->scale = vec3(0);
        scaleTo(key, 1, 0.3f, Ease::backOut);
    }
    co_await seconds(0.5);
    ContinueBtn->node().show();
    fadeTo(ContinueBtn, 1, 0.25f);
}

void RaceResultPopup::ClickChildBtn(std::string pName) {
    if (pName == "ContinueBtn") {
        // The page ad is tried only when the tutorial step has passed `afterFirstRace`; `Exit`
        // follows in either case.
        if (GameData::Ftue_CarRace > Races::afterFirstRace) GameManager::TryShowPageAds(false, "比赛结束点击继续");
        Analytics::SendEvent("Race_Complete");
        RaceUI::instance->Exit();
    } else if (pName == "FreeReplayBtn") {
        Analytics::SendEvent("Race_Playback");
        ReplayManager::instance->ViewReplay();
    }
}

// Runs when the video button calls back. The level id is reported for challenges only, the car's
// type for each race.
void RaceResultPopup::raceAgain() {
    EventValues values;
    if (Races::isChallenge()) values["race_challenge_id"] = std::to_string(GameData::CurLevelId);
    values["car_name"] = GameData::CurCar->Type;
    Analytics::SendEventByDic("Race_Replay", values);
    RaceUI::instance->Restart();
}
}
