// The two popups of the trophy event: what the grey statue wants, and the moment in which it is won.
#include "core/activities/trophy.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/racing/races.h"
#include "engine/space/pose.h"
#include "engine/space/studio.h"
#include "engine/space/surface.h"
#include "events/event_popup.h"
#include "framework/sound/sound_manager.h"
#include "rewards/celebration.h"

namespace {
/// The statue from close by, grey until `gild`: `<Events.StatueFilm/>`.
class StatueFilm : public Component {
public:
    BIND(Studio, Film);
    BIND(Node, Figure, Stone);
    BIND(Surface, Gilded);

    void onCreate() override { node().find<Image>()->sprite = Film->sprite(); }

    /// The gold comes in a flash, and she turns once to show it.
    void gild() {
        constexpr float flashTime = 0.6f, turnTime = 1.4f;
        Stone->hide();
        Gilded->node().show();
        tween(this, 1, 0, flashTime, Ease::quadIn, [this](float cover) { Gilded->highlight = Tint(0xFFFFFF, cover); });
        tween(this, 360, 0, turnTime, Ease::cubicOut, [this](float yaw) { Figure->angles.y = yaw; });
    }
};
COMPONENT(StatueFilm);

class GameModelWorker2022Popup : public ZubPopupBase {
public:
    BIND(Text, DateText, RuleText);

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        Analytics::SendEvent("Event_51_Trophy_Popup_Show");
        showDates(*DateText, Activities::trophy);
        RuleText->with = texts::of("ui_race_kind_free");
    }

    void OnGoClick() {
        ClosePopup();
        Analytics::SendEvent("Event_51_Trophy_Go_Race");
        Races::lobbyOpensOnFun = openRaceLobby();  // only those races count for her
    }
    ACTIONS(OnGoClick);
};
COMPONENT(GameModelWorker2022Popup);

/// Hands the statue over. The race opens it in place of leaving, and leaves when it is gone.
class GameModelWorker2022RewardPopup : public ZubPopupBase {
public:
    BIND(Node, Title, RaceLevel, TipGo);
    BIND(Celebration, Particle);
    BIND(StatueFilm, Statue);

    void ProcessStart() override {
        ZubPopupBase::ProcessStart();
        Analytics::SendEventByDic("Event_51_Trophy_Collect",
                                  {{"race_count", std::to_string(GameData::GetModelWorkerRaceNum())}});
        TrophyEvent::ShowSelfContent = true;
        InitUi();
    }

    void ProcessShowFinished() override {
        ZubPopupBase::ProcessShowFinished();
        playSound("_Sounds/levelupg");
    }

    /// Not before she is the player's, or the race would hand her over again.
    void ClosePopup() override {
        if (TipGo->shown()) ZubPopupBase::ClosePopup();
    }

private:
    Routine InitUi() {
        constexpr float offScreen = 1000, slideTime = 0.6f;
        Title->position.x = offScreen;
        RaceLevel->position.x = -offScreen;
        for (Node* part : {Title, RaceLevel}) moveXTo(part, 0, slideTime, Ease::backOut);
        co_await seconds(0.4);
        Particle->play();
        Statue->gild();
        co_await seconds(0.5);
        GameData::SetModelWorkerStatueFinish();  // only now has the player seen it
        setClosedByBackground(true);
        TipGo->show();
    }
};
COMPONENT(GameModelWorker2022RewardPopup);
}
