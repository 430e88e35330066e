/*
 * Shows the consent popups and stores their answers. Each `Create` here gives no popup once its
 * question is answered; accepting stores the answer and destroys the popup, while rejecting the
 * terms or the policy quits the game without marking them accepted. The popup for personal ads has
 * no rejection: closing it is an answer too.
 */
#include "services/consent/consent_popups.h"
#include "config/app_info.h"
#include "core/game_data.h"
#include "core/store/player_prefs.h"
#include "engine/device/services.h"
#include "services/ads/ad_mediation.h"
#include <algorithm>

COMPONENT(GameAgePpTosPopup);
COMPONENT(GamePersonalAdsPopup);
COMPONENT(GamePolicyPopup);
COMPONENT(GameCADPAPopup);
COMPONENT(GameSystemServiceBtn);

namespace {
GameLanguage languageOfTerms(const std::string& system) {
    // Both of these codes get the simplified Chinese text, and a language not listed here gets
    // English.
    if (system == "zh" || system == "tw") return GameLanguage::ChineseSimplified;
    if (system == "fr") return GameLanguage::French;
    if (system == "de") return GameLanguage::German;
    if (system == "pt") return GameLanguage::Portuguese;
    if (system == "es") return GameLanguage::Spanish;
    return system == "ko" ? GameLanguage::Korean : GameLanguage::English;
}
}

Ref<GameAgePpTosPopup> GameAgePpTosPopup::Create() {
    if (accepted == 1) return nullptr;
    GameLanguage language = languageOfTerms(deviceServices().language);
    // Korean has a layout of its own; the other languages share one, and `CurLanguage` tells them
    // apart.
    auto popup =
        create<GameAgePpTosPopup>(language == GameLanguage::Korean ? "GameAgePpTosPopup_Ko" : "GameAgePpTosPopup");
    popup->CurLanguage = language;
    return popup;
}

void GameAgePpTosPopup::onFirstFrame() {
    for (auto& box : AgeAcceptToggles) box->onChange.add(this, [this](bool) { OnToggleChangeEvent(); });
    if (AgeTotalToggle) AgeTotalToggle->onChange.add(this, &GameAgePpTosPopup::OnTotalTogChange);
    // Run once by hand, so that the right accept button shows before any box is touched.
    OnToggleChangeEvent();
}

void GameAgePpTosPopup::OnToggleChangeEvent() {
    // With no boxes at all this is true, and accepting is possible at once.
    bool all = std::ranges::all_of(AgeAcceptToggles, [](auto& box) { return box->on; });
    if (AgeTotalToggle) AgeTotalToggle->set(all);
    AcceptBtn_Enable->show(all);
    AcceptBtn_Disable->show(!all);
}

void GameAgePpTosPopup::OnTotalTogChange(bool on) {
    for (auto& box : AgeAcceptToggles) box->set(on);
    OnToggleChangeEvent();
}

void GameAgePpTosPopup::ProcessAccept() {
    AdMediation::ageRestrictedUser = false;
    AdMediation::doNotSell = false;
    accepted = 1;
    node().destroy();
}

void GameAgePpTosPopup::ProcessReject() { ZubUtility::ForceQuitGame(); }

Ref<GamePersonalAdsPopup> GamePersonalAdsPopup::Create() {
    return answered == 1 ? nullptr : create<GamePersonalAdsPopup>("GamePersonalAdsPopup");
}

void GamePersonalAdsPopup::ProcessAllow() {
    // Must come before closing, which stores whatever the flag holds; closing without this call
    // keeps its earlier value.
    EnablePersonalAd = true;
    ClosePopup();
}

void GamePersonalAdsPopup::ClosePopup() {
    // The answer first: were the game killed between the two, a "no" would stand as the default "yes".
    GameData::EnableAdDataSup = EnablePersonalAd;
    GameData::EnablePersonalAd = EnablePersonalAd;
    // Last of the three, so a kill before it brings the question back.
    answered = 1;
    node().destroy();
}

Ref<GamePolicyPopup> GamePolicyPopup::Create() {
    return agreed == 1 ? nullptr : create<GamePolicyPopup>("GamePolicyPopup");
}

void GamePolicyPopup::OpenPolicyPage() { deviceServices().openUrl(AppInfo::Instance().privacyPage); }

void GamePolicyPopup::ProcessAccept() {
    agreed = 1;
    node().destroy();
}

void GamePolicyPopup::ProcessReject() { ZubUtility::ForceQuitGame(); }

void GameSystemServiceBtn::OnBtnClickEvent() {
    if (m_CurBtnType == SystemBtnType::PrivacyPolicy) GamePolicyPopup::OpenPolicyPage();
    else GamePolicyPopup::OpenServicePage();
}
