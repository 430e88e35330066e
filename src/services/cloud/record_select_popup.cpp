/*
 * Shows both games side by side, asks once more, and reports the choice as the popup closes.
 * `select` switches between the panel with the choice and the one that confirms it. Only a click
 * on Yes sets `confirmed`, and without it `ClosePopup` reports `later`, whatever was selected.
 * `inCloud` has to be filled before `ProcessStart`, which reads it. A component at the end shows
 * when the game was last uploaded.
 */
#include "services/cloud/record_select_popup.h"
#include "config/localization.h"
#include "core/popularity.h"
#include "core/selling/sell_yard.h"
#include "core/store/key_file.h"
#include "core/store/player_prefs.h"
#include "core/zub_keys.h"
#include "engine/data/clock_text.h"
#include "framework/buttons/button.h"
#include "services/cloud/social_manager.h"

COMPONENT(RecordData);
COMPONENT(SocialRecordSelectPopup);

void RecordData::show(int level, double popularity, double cash, double coins) {
    // Without a row for this popularity the bar stays empty.
    auto row = Popularity::GetCurPopGldByValue(popularity);
    LvText->text = std::to_string(level);
    LvImage->fill = row ? std::clamp(row->shareAt(popularity), 0.0f, 1.0f) : 0;
    CashText->text = ZubKeys::GetStringStr(cash);
    GemText->text = ZubKeys::GetStringStr(coins);
}

void SocialRecordSelectPopup::ProcessStart() {
    LocalData->DesText->text = "txt_social_sync_select_local_des";
    LocalData->show(SellYard::CurLevel, ZubKeys::GetCurrency(ZubKeys::PopKey), ZubKeys::GetCurrency(ZubKeys::GoldKey),
                    ZubKeys::GetCurrency(ZubKeys::GemKey));
    showCloudSide();
    // Follows the texts of both sides, because it lays the popup out and measures it.
    select(later);
    ZubPopupBase::ProcessStart();
}

void SocialRecordSelectPopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    takeBackKey();
}

/// From a lesson that has begun below it meanwhile.
void SocialRecordSelectPopup::takeBackKey() {
    // Out and in again, so that this popup is the listener that was added last.
    ZubBackEventService::RemoveListener(this);
    ZubBackEventService::AddListener(this);
}

void SocialRecordSelectPopup::showCloudSide() {
    std::string date = "?";
    // The key store may read while another file is damaged. Then the date is known, though the
    // numbers below are question marks.
    if (auto& keyStore = inCloud.view.keyStore) date = GameLocalization::day(keyStore->header.modified);
    ServerData->DesText->text = formatText(GameLocalization::Get("txt_social_sync_select_server_des"), date);

    bool whole = inCloud.isWhole;
    UnreadableNote->show(!whole);
    node().findNode("BtnSelectServer")->find<ZubCommButtonView>()->setUsable(whole);
    // Has to return before `files.at` below, which throws if the key store is missing.
    if (!whole) {
        ServerData->LvText->text = ServerData->CashText->text = ServerData->GemText->text = "?";
        return;
    }
    KeyFile keys(ZubPlayerPrefs::FileName);
    fromJson(inCloud.save.files.at(keys.fileName), keys.SaveData);
    auto amount = [&](const std::string& currency) {
        // An amount below zero shows as 0.
        return std::max(keys.getDouble(ZubKeys::GetCurrencyKey(currency), 0), 0.0);
    };
    ServerData->show(keys.getInt("GamePopCurLevelKey", 1), amount(ZubKeys::PopKey), amount(ZubKeys::GoldKey),
                     amount(ZubKeys::GemKey));
}

/// The panel keeps its upper edge. So Yes comes up far above the keys that lead to it, however tall the texts are: who
/// taps on there has not read what it replaces.
void SocialRecordSelectPopup::select(Choice choice) {
    m_SelectState = choice;
    takeBackKey();
    // Measured before the panels change. If the height goes from 600 to 400, a centred panel loses
    // 100 at the top, and moves up by `shrunk / 2` = 100.
    const float before = ui::sizeOf(&scaleParent->node()).y;
    SelectPanel->show(choice == later);
    ConformPanel->show(choice != later);
    ConfirmDesText->text = choice == cloud ? "txt_social_sync_confirm_des_server" : "txt_social_sync_confirm_des_local";
    ui::layout();
    const float shrunk = before - ui::sizeOf(&scaleParent->node()).y;
    scaleParent->node().position.y = choice == later ? 0 : shrunk / 2;
}

void SocialRecordSelectPopup::ClickChildBtn(std::string pName) {
    if (pName == "BtnSelectLocal") select(local);
    else if (pName == "BtnSelectServer") select(cloud);
    else if (pName == "BtnConfirmNo") select(later);
    else if (pName == "BtnSelectClose" || pName == "BtnConfirmYes") {
        // Set before `ClosePopup`, which reads it to tell Yes from any other way out.
        confirmed = pName == "BtnConfirmYes";
        ClosePopup();
    }
}

/// Whatever else closes it replaces no game.
void SocialRecordSelectPopup::ClosePopup() {
    // While `handleBackEvent` is false, a call neither closes the popup nor reports a choice.
    if (!handleBackEvent) return;
    ZubPopupBase::ClosePopup();
    SelectResAc(confirmed ? m_SelectState : later);
}

bool SocialRecordSelectPopup::ProcessBackKeyEvent() {
    // While the popup asks for confirmation, the back key leads to the choice again. From there it
    // does what it does in other popups.
    if (m_SelectState == later || !handleBackEvent) return ZubPopupBase::ProcessBackKeyEvent();
    select(later);
    return true;
}

namespace {
/// The note in the settings' row.
class CloudStatus : public Component {
public:
    void onFrame() override {
        auto& service = SocialManager::Instance;
        DateTime last;
        // The order matters: `service` may be empty, and `last` holds a time only if the text
        // reads as one.
        bool known = service && service->ShouldSyncState > 0 && DateTime::read(SocialManager::LastUploadTime(), last);
        // The remainder is taken first, which leaves the time of day: 45,000 seconds make 750
        // minutes, shown as half past twelve.
        node().find<Text>()->text =
            known ? formatText(GameLocalization::Get("ui_set_cloud_last"),
                               GameLocalization::day(last) + " " + minuteClock(last.seconds % days / minutes))
                  : "ui_set_off";
    }
};
COMPONENT(CloudStatus);
}
