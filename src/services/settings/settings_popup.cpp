/*
 * Runs the settings popup and the notice about the daily video limit. A tap reaches ClickChildBtn
 * by the name of its button, which is first looked up in the table of analytics events and then
 * acted on; the two steps do not depend on each other. The back key takes away one layer at a
 * time. The notice just fills in its two texts.
 */
#include "services/settings/settings_popup.h"
#include "config/app_info.h"
#include "config/localization.h"
#include "core/analytics.h"
#include "engine/device/services.h"
#include "services/ads/ad_mediation.h"
#include "services/consent/privacy_switches.h"

COMPONENT(GameSettingPopup);
COMPONENT(GameRVFullTipPopup);

namespace {
constexpr int videosADay = 10;

// A name may stand here without a branch in ClickChildBtn: a tap on ServiceBtn is reported and
// then falls through the chain.
constexpr struct {
    const char *key, *event;
} reportedKeys[] = {
    {"PolicyPanelOpenBtn", "Privacy_Policy_Interface_show"},
    {"PolicyPanelCloseBtn", "Privacy_Policy_Interface_Confirm"},
    {"PolicyBtn", "Setting_popup_PP"},
    {"Btn_Policy_Full", "Setting_popup_PP"},
    {"ServiceBtn", "Setting_popup_TOU"},
    {"Btn_Policy_Sample", "Setting_popup_TOU"},
    {"Btn_InfoList", "Setting_popup_grxxsjqd"},
    {"Btn_SDK", "Setting_popup_dsfsdk"},
};
}

void GameSettingPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    // The saved count goes up before it is sent, so the first showing reports 1.
    Analytics::SendEventByDic("Setting_popup_show", {{"Position", std::to_string(PopupShowCount += 1)}});
}

void GameSettingPopup::ClickChildBtn(std::string pName) {
    for (auto& [key, event] : reportedKeys)
        if (pName == key) Analytics::SendEvent(event);

    if (pName == "PolicyPanelOpenBtn") PolicyPanel->show();
    else if (pName == "PolicyPanelCloseBtn") PolicyPanel->hide();
    else if (pName == "Btn_InfoList") deviceServices().openUrl(AppInfo::Instance().dataListPage);
    else if (pName == "Btn_SDK") deviceServices().openUrl(AppInfo::Instance().partnerListPage);
    else if (pName == "MediationBtn") AdMediation::showMediationDebugger();
    else if (pName == "RateUsBtn") {
        // Opened directly and not through GameRateUsPopup::Create, so neither the level, the day
        // nor an earlier rating stands in the way.
        openPopup("_Popup/GameRateUsPopup");
        ClosePopup();
    }
}

bool GameSettingPopup::ProcessBackKeyEvent() {
    // Goes from the innermost panel outwards, because PPInfoPanel belongs to a component found
    // below PolicyPanel. Hiding PolicyPanel first would take both away with one press.
    auto sharing = PolicyPanel->find<GamePPInfoPanel>();
    if (sharing->PPInfoPanel->shown()) sharing->ClosePanel();
    else if (PolicyPanel->shown()) PolicyPanel->hide();
    else if (AvatarPanel->shown()) AvatarPanel->hide();
    else return ZubPopupBase::ProcessBackKeyEvent();
    return true;
}

void GameRVFullTipPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    TitleCountText->text = formatText(GameLocalization::Get("ui_video_limit_title"), videosADay);
    DesCountText->text = formatText(GameLocalization::Get("ui_video_limit_text"), videosADay);
}
