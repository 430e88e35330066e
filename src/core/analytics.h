#pragma once
#include "engine/core/event.h"
#include "engine/core/world.h"
#include "engine/data/ordered_map.h"

using EventValues = OrderedMap<std::string, std::string>;

/// One event on its way out.
struct AnalyticsEvent {
    enum class Channel { analysis, attribution, crashReports, social };
    enum class Kind { plain, withValue, withValues, pageBegin, pageEnd };

    Channel channel;
    Kind kind;
    std::string name;
    EventValues values = {};
    std::string value = {};
};

/// Where the game reports what players do. It knows no back end: they listen to `sent`.
///     Analytics::SendEvent("Task_button_tap");
///     Analytics::SendEventByDic("RV_Free", {{"Position", place}});
struct Analytics {
    static inline Event<const AnalyticsEvent&> sent;
    static inline ClassWide<bool> hasBackEnds;     ///< until then the game's own events are dropped
    static inline ClassWide<bool> crashSdkInited;  ///< until then the crash reporter hears nothing

    /// Where the ad of each kind was last asked for.
    static inline ClassWide<std::string> CurBannerAdPlace{"None"}, CurPageAdPlace{"None"}, CurFullScreenAdPlace{"None"},
        CurRvAdPlace{"None"}, CurFeedAdsPlace{"None"};
    static inline ClassWide<std::string> CurPagePlace{"GameStartPage"};

    // The game's own events.
    static void SendEvent(const std::string& pKey);  ///< a tutorial step goes out as its row of the guide sheet says
    static void SendEventByDic(const std::string& pKey, const EventValues& pDic);
    static void SendEventByValue(const std::string& pKey, const std::string& pValue);
    static void SendPageBegin(const std::string& pKey);
    static void SendPageEnd(const std::string& pKey);

    // The publisher's events ("pelquin_game_…") and the video milestones. No publisher takes them: they are dropped.
    static void SendEvent(const std::string& /*pLabel*/, const EventValues& /*pEvDic*/) {}
    static void SendEventByAf(const std::string& /*pLabel*/, bool /*pRepeat*/) {}

    /// An attribution event. Without `pRepeat` it goes out once per install.
    static void SendEventDicByAf(const std::string& pLabel, const EventValues& eventValues = {}, bool pRepeat = true);
    static void SendEventDicByCrashSdk(const std::string& pLabel, const EventValues& eventValues = {});
    /// An event for the social network, by one of the `Key_` labels; only `Key_AddToCard` carries its value.
    static void SendExtraEvent(const std::string& pLabel, const std::string& pValue = "");
    static void SendPurchaseEvent(float pValue, const std::string& pId, const std::string& pCurrency);  ///< real money

    static constexpr const char *Key_Ftue = "Key_Ftue", *Key_Rate = "Key_Rate", *Key_Search = "Key_Search",
                                *Key_AchieveLevel = "Key_AchieveLevel", *Key_CompleteRegis = "Key_CompleteRegis",
                                *Key_AddToCard = "Key_AddToCard";
    static constexpr const char *Key_AdView_5 = "adview5", *Key_AdView_10 = "adview10", *Key_AdView_20 = "adview20",
                                *Key_AdView_30 = "adview30", *Key_AdView_50 = "adview50";
};
