#include "core/activities/activities.h"
#include "core/analytics.h"
#include "core/events.h"
#include "core/game_data.h"
#include "core/popularity.h"
#include "core/racing/races.h"
#include "core/selling/sell_yard.h"
#include "core/zub_keys.h"
#include "framework/buttons/button.h"
#include "framework/popups/dialog_manager.h"
#include "rewards/refill_bars.h"

namespace {
const Saved<int> wasSeenUnlocked{"Race_Guide_Show"};

/// The key of the race activity on the main screen. It also decides whether the fuel is in sight.
class GameDriveCarControl : public Component {
public:
    SETTING(int, UnlockLevel, Races::popularityLevel);
    BIND(Node, TipEffectUi);
    BIND(Widget, BgImage);
    BIND(Image, BtnImage);

    /// Not at its creation: whoever makes it sets a tap of its own right afterwards.
    void onFirstFrame() override {
        node().find<ZubCommButtonView>()->OnClickWithBtnAc.set(this, &GameDriveCarControl::OnBtnClickEvent);
        ZubEvents::MessageLevelUpgradeAc.add(this, &GameDriveCarControl::RefreshBtnState);
        ZubEvents::SceneLoadAc.add(this, [this](SceneId) { RefreshBtnState(); });  // the main screen outlives a race
        RefreshBtnState();
    }
    void onDestroy() override { showFuel(false); }  // the cloud's game may not have the races yet

private:
    bool unlocked() const {
        return Popularity::CarPopularityLevel() >= UnlockLevel && GameData::Abtest_GP_ABCTest == 0;
    }

    void showFuel(bool shown) {
        if (auto fuel = ZubPowerBarControl::GetBar(ZubKeys::DriveOilKey)) fuel->node().show(shown);
    }

    void RefreshBtnState() {
        if (unlocked() && wasSeenUnlocked == 0) {
            Analytics::SendEvent("Race_Guide_Show");
            wasSeenUnlocked = 1;
        }
        BgImage->grey = !unlocked();
        BtnImage->sprite = texts::of(unlocked() ? "image_car_race_btn" : "image_car_race_btn_grey");
        showFuel(unlocked() && GameData::Ftue_CarRace > Races::beforeFirstRace);
        TipEffectUi->show(GameData::Ftue_CarRace == Races::beforeFirstRace && SellYard::CurLevel >= UnlockLevel);
    }

    void OnBtnClickEvent(ZubCommButtonView* button) {
        if (!unlocked()) {
            Analytics::SendEvent("Race_Notice");
            openPopup("GameDriveCarTipPopup");
        } else if (Activities::find(button->name())) {
            openPopup(Races::lobby);
        }
        RefreshBtnState();
    }
};
COMPONENT(GameDriveCarControl);
}
