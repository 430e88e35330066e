#include "core/cars/repair.h"
#include "core/racing/races.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "core/store/save_check.h"
#include "engine/data/save_folder.h"
#include "engine/device/services.h"
#include "framework/game/game_manager.h"
#include "framework/start/save_trouble.h"
#include "framework/widgets/tip_message.h"

namespace {
/// Tells the player of trouble with the save: that it went back at this launch, or that the disk takes nothing.
class SaveWatch : public Component {
public:
    void onCreate() override {
        deviceServices().asksBeforeClosing = [this] { return asksBeforeClosing(); };
        ZubEvents::SceneLoadAc.add(this, [this](SceneId scene) {
            if (scene == SceneId::CarsSell && GameManager::GameEntered) told = false;
        });
    }

    void onFrame() override {
        if (!GameManager::Instance) return;  // the consents come first
        if (std::exchange(*SaveCheck::wentBack, false)) openPopup("_Popup/SaveWentBackPopup");
        if (!savedFiles().isBehind()) {
            // What they say is no longer so. The question has stopped the clock by which a popup closes.
            if (notice) notice->find<ZubPopupBase>()->ForceClosePopup();
            if (question) question->destroy();
            // Whoever has put it right did so at another window, and shall read this when he is back.
            if (deviceServices().inFocus && std::exchange(knows, false)) ZubTipMessage::Show("ui_save_works");
            told = false;
        } else if (!told && playerIsFree()) {
            notice = openPopup("_Popup/SaveFailsPopup");
            told = knows = true;
        }
    }

private:
    /// Neither a race, a repair nor a lesson has his hands. A lesson leaves short gaps between its steps.
    bool playerIsFree() {
        constexpr double longestGap = 0.5;  // seconds
        bool inRace = isRaceScene(SceneId(*GameManager::CurSceneIndex)) || GameManager::inScene(SceneId::RefitRace);
        bool repairs = GameManager::inScene(SceneId::Repair) && Repair::CurSceneType == Repair::repair;
        bool atTitle = !GameManager::GameEntered;
        bool busy = inRace || repairs || SellYard::InNewFtue || GameManager::InLoading || !GameManager::EnableAutoPop ||
                    world().inputLocks > 0 || !ui::fingers().empty();
        bool reads = ZubDialogManager::hasPopup() && !isInLobby();
        if (reads || (busy && !atTitle)) busyUntil = world().clocks.real + longestGap;
        return world().clocks.real >= busyUntil;
    }

    /// It opens by itself after a race, and whoever goes on racing never closes it.
    static bool isInLobby() {
        auto& popups = ZubDialogManager::existPopupList();
        return popups.size() == 1 && popups.front()->handleBackEvent && popups.front()->node().name == Races::lobby;
    }

    /// The second closing finds the question open, and quits.
    bool asksBeforeClosing() {
        if (auto folder = SaveFolder::inUse()) folder->saveNow();
        if (!savedFiles().isBehind() || !GameManager::Instance || question) return false;
        if (notice) notice->destroy();  // the question tells the same
        deviceServices().focusLost();   // a race waits for its driver, whatever becomes of the question
        question = openPopup("_Popup/QuitUnsavedPopup");
        knows = true;
        return true;
    }

    bool told = false;   ///< since the trouble began, or since the last return to the yard
    bool knows = false;  ///< that there is trouble, so its end is news
    double busyUntil = 0;
    Ref<Node> notice, question;
};
COMPONENT(SaveWatch);
}
