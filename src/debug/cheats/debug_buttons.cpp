// Keys that only development builds show.
#include "core/draws.h"
#include "core/scene_id.h"
#include "core/store/player_prefs.h"
#include "framework/buttons/button.h"
#include "framework/game/game_manager.h"
#include "framework/popups/dialog_manager.h"
#include "services/reports/crash_sdk.h"

namespace {
class DebugButton : public ZubCommButtonView {
public:
    void ProcessAwake() override {
        EnableByDebugMode = true;
        ZubCommButtonView::ProcessAwake();
    }
};

class ZubDebugBtn : public DebugButton {
public:
    void OnBtnClickEvent() override { openPopup("_Popup/GameStartPopup"); }
};
COMPONENT(ZubDebugBtn);

/// Enters a scene as things stand.
class GameDebugSceneEnter : public DebugButton {
public:
    SETTING(int, TargetScene, int(SceneId::CarsSell));  ///< a `SceneId`

    void OnBtnClickEvent() override { GameManager::EnterScene(TargetScene); }
};
COMPONENT(GameDebugSceneEnter);

/// Deletes the save and ends the game.
class ZubResetButton : public DebugButton {
public:
    void OnBtnClickEvent() override {
        ZubUtility::ClearSavedRecord();
        ZubUtility::ForceQuitGame();
        ZubEvents::enableUiTouch = false;
    }
};
COMPONENT(ZubResetButton);

/// A series of quick taps counts down to a test error. Nothing crashes.
class ZubCrashButton : public DebugButton {
public:
    SETTING(int, TapCount, 6);
    SETTING(float, DurationCount, 0.8f);  ///< seconds within which the next tap counts as quick

    void onFirstFrame() override { label().clear(); }
    void OnBtnClickEvent() override {
        bool quick = m_TimeCount > world().clocks.game;
        m_Count = quick ? m_Count + 1 : 0;
        m_TimeCount = world().clocks.game + DurationCount;
        if (m_Count > TapCount) countDown();
    }

private:
    std::string& label() { return node().findBelow<Text>()->text; }

    Routine countDown() {
        static const char* const categories[] = {"Abort", "AccessViolation", "FatalError", "PureVirtualFunction"};
        InputLock noTouches;
        std::string category = drawOne(categories);
        for (int left = 5; left > 0; --left) {
            label() = formatText("即将强制崩溃！原因：{0} 倒计时：{1}", category, left);
            co_await seconds(1);
        }
        label() = "Test error: " + category;
        logs::error(label());
        if (GameCrashSdkInitControl::Instance) GameCrashSdkInitControl::Instance->reportError(label());
    }

    int m_Count = 0;
    double m_TimeCount = 0;
};
COMPONENT(ZubCrashButton);

/// An entry of a list of levels. It tells of its click, and nobody listens.
class GameStartPopItem : public ZubCommButtonView {
public:
    void OnBtnClickEvent() override { GameEvents::ClickLevelItem(&node()); }
};
COMPONENT(GameStartPopItem);
}
