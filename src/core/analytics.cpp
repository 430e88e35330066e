/*
 * Turns the game's reports into `AnalyticsEvent`s and raises `sent`, each addressed to one
 * channel. The game's own events pass through `sendOwn`, which drops them while there are no back
 * ends; the other channels use `sendTo`, which has no such check. Attribution events are also
 * offered to the crash reporter.
 */
#include "core/analytics.h"
#include "config/global_settings.h"
#include "core/game_data.h"
#include "core/tables/task_tables.h"
#include "engine/core/log.h"
#include "engine/data/json.h"
#include "engine/data/saved.h"
#include "engine/data/text.h"

namespace {
using Channel = AnalyticsEvent::Channel;
using Kind = AnalyticsEvent::Kind;

void sendOwn(Kind kind, const std::string& name, const EventValues& values = {}, const std::string& value = {}) {
    if (Analytics::hasBackEnds) Analytics::sent({Channel::analysis, kind, name, values, value});
}

void sendTo(Channel channel, const std::string& name, const EventValues& values) {
    // The kind follows from the values here, whereas `SendEventByDic` reports `withValues` even
    // for an empty list.
    Analytics::sent({channel, values.empty() ? Kind::plain : Kind::withValues, name, values});
}

std::string socialEventName(const std::string& label) {
    static const EventValues names{
        {Analytics::Key_Ftue, "fb_mobile_tutorial_completion"},
        {Analytics::Key_Rate, "fb_mobile_rate"},
        {Analytics::Key_Search, "fb_mobile_search"},
        {Analytics::Key_AchieveLevel, "fb_mobile_level_achieved"},
        {Analytics::Key_CompleteRegis, "fb_mobile_complete_registration"},
        {Analytics::Key_AddToCard, "fb_mobile_add_to_cart"},
    };
    auto name = names.find(label);
    return name ? *name : "";
}
}

void Analytics::SendEvent(const std::string& pKey) {
    // `sendOwn` checks this as well, but a tutorial step also sends an attribution event, which
    // would otherwise still go out.
    if (!hasBackEnds) return;
    auto step = GameData::AllGameGuideEventGldDic.find(pKey);
    if (!step) return sendOwn(Kind::plain, pKey);
    SendEventByDic(step->EventType, {{"Guide_level", step->level}, {"Guide_name", step->Name}});
    // A tutorial step is reported a second time for attribution: a row named "intro" with level
    // "3" gives the content "intro_3", and its id is "2" for "tune_guide" and "1" for other types.
    SendEventDicByAf("af_tutorial_completion", {{"af_tutorial_id", step->EventType == "tune_guide" ? "2" : "1"},
                                                {"af_content", step->Name + "_" + step->level}});
}

void Analytics::SendEventByDic(const std::string& pKey, const EventValues& pDic) {
    sendOwn(Kind::withValues, pKey, pDic);
}

void Analytics::SendEventByValue(const std::string& pKey, const std::string& pValue) {
    sendOwn(Kind::withValue, pKey, {}, pValue);
}

void Analytics::SendPageBegin(const std::string& pKey) { sendOwn(Kind::pageBegin, pKey); }

void Analytics::SendPageEnd(const std::string& pKey) { sendOwn(Kind::pageEnd, pKey); }

void Analytics::SendEventDicByAf(const std::string& pLabel, const EventValues& eventValues, bool pRepeat) {
    // The label itself is the key in the store. Sends with `pRepeat` set it too, so one of them is
    // enough to silence a later call without it.
    if (!pRepeat && keyStore().hasKey(pLabel)) return logs::info("SendEventByAf -> repeat : " + pLabel);
    sendTo(Channel::attribution, pLabel, eventValues);
    keyStore().setInt(pLabel, 1);
    // Reached only when the attribution event went out, so a held-back repeat is kept from the
    // crash reporter as well.
    SendEventDicByCrashSdk(pLabel, eventValues);
}

void Analytics::SendEventDicByCrashSdk(const std::string& pLabel, const EventValues& eventValues) {
    if (crashSdkInited) sendTo(Channel::crashReports, pLabel, eventValues);
}

void Analytics::SendExtraEvent(const std::string& pLabel, const std::string& pValue) {
    EventValues values;
    if (pLabel == Key_AddToCard) values["fb_content_id"] = pValue;
    sendTo(Channel::social, socialEventName(pLabel), values);
    if (GlobalSettingData::Instance().isDebugMode)
        logs::info("GamePelquinEvent SendExtraEvent " + pLabel + " -> " + toJson(values));
}

void Analytics::SendPurchaseEvent(float pValue, const std::string& pId, const std::string& pCurrency) {
    // The social channel takes text values only, so the price is formatted first.
    sendTo(Channel::social, "fb_mobile_purchase",
           {{"value", formatText("{0}", pValue)}, {"fb_content_id", pId}, {"fb_currency", pCurrency}});
}
