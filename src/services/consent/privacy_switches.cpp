/*
 * Moves the player's choices between switches and the flags in `GameData`, and asks for Android's
 * permissions. The two sharing switches are a draft: opening the panel loads them from the flags,
 * and saving writes them back, by way of the question if one would go from on to off. The switch
 * for personal ads has no draft and writes its flag on each change. Answers to permission requests
 * leave as events of `ZubEvents`, not as return values.
 */
#include "services/consent/privacy_switches.h"
#include "config/platform_config.h"
#include "core/game_data.h"
#include "engine/device/services.h"

COMPONENT(GamePPInfoPanel);
COMPONENT(GameAdSetToggle);
COMPONENT(GamePermissionSet);

namespace {
bool shownOn(const ComToggle* toggle) { return toggle->SelfToggle()->on; }
bool runsOn(DeviceType device) { return PlatformConfig::Instance().Device == device; }
}

void GamePPInfoPanel::onFirstFrame() {
    Toggle_PersonAd->SetOnOff(GameData::EnablePersonalAd);
    Toggle_PersonAd->SelfToggle()->onChange.add(this, [](bool on) { GameData::EnablePersonalAd = on; });
    InitPanel();
    hidePanels();
}

void GamePPInfoPanel::InitPanel() {
    Toggle_Ad->SetOnOff(GameData::EnableAdDataSup);
    Toggle_Sup->SetOnOff(GameData::EnableInfoDataSup);
}

void GamePPInfoPanel::openPanel() {
    InitPanel();
    PPInfoPanel->show();
}

void GamePPInfoPanel::ProcessSave() {
    // Only a step from on to off counts. With a flag true and its switch off, the question opens
    // and no flag has changed yet; with both flags false, `ForceSave` runs at once.
    bool withdraws =
        (GameData::EnableAdDataSup && !shownOn(Toggle_Ad)) || (GameData::EnableInfoDataSup && !shownOn(Toggle_Sup));
    if (withdraws) AskPanel->show();
    else ForceSave();
}

void GamePPInfoPanel::ForceSave() {
    GameData::EnableAdDataSup = shownOn(Toggle_Ad);
    GameData::EnableInfoDataSup = shownOn(Toggle_Sup);
    hidePanels();
}

// No flag goes from true to false here. If one was true and its switch now shows off, it stays
// true, and `InitPanel` turns the switch on again at the next opening.
void GamePPInfoPanel::ClosePanel() {
    if (shownOn(Toggle_Ad)) GameData::EnableAdDataSup = true;
    if (shownOn(Toggle_Sup)) GameData::EnableInfoDataSup = true;
    hidePanels();
}

void GamePPInfoPanel::hidePanels() {
    PPInfoPanel->hide();
    AskPanel->hide();
}

void GameAdSetToggle::OnBtnClickEvent() {
    personalized = !personalized;
    UpdateUis();
}

void GamePermissionSet::onFirstFrame() {
    // Other platforms leave the parent's visibility as it is.
    if (runsOn(DeviceType::iOS)) node().parent()->show(SelfPermission == PermissionSetType::Location);
}

void GamePermissionSet::OnBtnClickEvent() { OpenAppSetting(PlatformConfig::Instance().bundleId); }

void ZubPermissionHandler::RequestPermission(const std::string& pPermisson) {
    if (!runsOn(DeviceType::Android)) return;
    // The callback keeps its own copy of the name, since the caller's string may be gone by the
    // time the player answers.
    deviceServices().requestPermission(pPermisson, &world().root(), [pPermisson](Permission answer) {
        if (answer == Permission::granted) ZubEvents::PeGrantedAc(pPermisson);
        else if (answer == Permission::denied) ZubEvents::PeDeniedAc(pPermisson);
        else ZubEvents::PeDeniedAndDontAskAgainAc(pPermisson);
    });
}

void ZubPermissionHandler::RequestPermission(const std::vector<std::string>& pPermissons) {
    for (auto& permission : pPermissons) RequestPermission(permission);
}

bool ZubPermissionHandler::IsPermissionGranted(const std::string& pPermission) {
    return runsOn(DeviceType::Android) && deviceServices().hasPermission(pPermission);
}
