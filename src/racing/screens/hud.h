#pragma once
#include "core/records.h"
#include "racing/drive/shown_progress.h"
#include "racing/screens/racer_row.h"

namespace Rundo {
/// What a race shows: a panel for each of its states, the figures while driving, messages; and the ways out of it.
class RaceUI : public Component {
public:
    static inline Ref<RaceUI> instance;

    BIND(Node, startingGridPanel, racePanel, pausePanel, failRacePanel, raceCompletePanel, replayPanel);
    BIND(Node, RacerTags, Standings, FinishBanner, FinishConfetti, wrongwayImage, PosDot, needle);
    BIND(Text, rank, rank_Max, lap, lap_Max, totalTime, TypeText, finishedText, raceInfo);
    BIND(Text, currentSpeed, currentGear);
    BIND(Widget, SpeedProgress, raceInfoBg, RespawnProgress, RespawnPanel, ReplayProgress, screenFade);
    BIND(Widget, dusk);  ///< between two dark screens, lest the bright track flashes up
    BIND(Image, countImage);
    BIND(Text, failTitle, failReason, rewardCurrency, rewardVehicle, rewardTrack, ReplaySpeedKey);
    BIND_LIST(Node, AiDot);
    SETTING(float, PosFactor, 3);         ///< units that a dot rises for one percent of the race
    SETTING(float, minNeedleAngle, 130);  ///< degrees anticlockwise from the top, standing still
    SETTING(float, maxNeedleAngle, -130);
    SETTING(float, fadeSpeed, 0.5f);
    SETTING(bool, fadeOnStart);
    SETTING(bool, fadeOnExit);

    RefList<RacerInfoUI> inRaceStandings, startingGrid, raceResults;
    bool m_InExit = false;

    void prepareRace();  ///< once the grid stands
    void UpdateUIPanels();
    void CloseAllUIPanels();
    void ShowRaceInfo(const std::string& text);
    void SetCountDownText(const std::string& text);  ///< empty hides it
    void showFinish(int place);                      ///< and nothing else of the race panel
    void SetFailRace(const std::string& title, const std::string& reason);
    void SetRewardText(const std::string& currency, const std::string& vehicle, const std::string& track);
    Routine ScreenFadeOut(float speed);

    void PauseResume();
    void StartCountDown();
    void Exit();     ///< what this race or one before it has won is handed over; a customer pays for it now
    void Restart();  ///< with the same race fields
    void closeReplay();
    void changeReplaySpeed();
    ACTIONS(PauseResume, StartCountDown, Exit, closeReplay, changeReplaySpeed);

    void onCreate() override;
    void onFrame() override;

private:
    void showProgress();
    std::string figureOfRaceType() const;
    void showVehicle();
    bool beginExit();
    Routine ProcessExit();
    Routine ScreenFadeIn(float speed, SceneId scene);

    ShownProgress dots;
    float nitroShown = 0;
};
}
