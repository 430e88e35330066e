/*
 * Fills in the consents shared by all networks from the stored settings, at sign-in and after a
 * cloud save is taken, and follows later changes of the do-not-sell choice.
 */
#include "services/ads/ad_mediation.h"
#include "core/game_data.h"
#include "core/store/cloud_save.h"
#include "framework/popups/dialog_manager.h"
#include "services/init_scene.h"

namespace {
void tellStoredConsents() {
    AdMediation::ageRestrictedUser = false;  // nobody gets this far without having confirmed their age
    // Negated, for the setting permits what this answer forbids.
    AdMediation::doNotSell = !GameData::EnableInfoDataSup;
}
}

void AdMediation::onCreate() {
    Instance = this;
    GameData::doNotSellAc.add(this, [](bool forbidden) { doNotSell = forbidden; });
    GameInitSceneManager::signInAc.add(this, [] { tellStoredConsents(); });
    CloudSave::takenAc.add(this, [](bool) { tellStoredConsents(); });
}

void AdMediation::showMediationDebugger() { openPopup("_Popup/AdMediationPopup"); }
