#pragma once
#include "core/game_data.h"
#include "engine/core/event.h"
#include "engine/data/afresh.h"

/// The packs that the shop remembers to offer after certain moments of play, and the tab it opens on.
struct Shop {
    static constexpr int64_t GuideGiftDuration = 3 * days, NoAllAdBagDuration = 3 * days;

    enum Tab { packsTab, coinsTab, cashTab };
    static inline int openTab = afresh(openTab);            ///< the note for the shop's popup
    static inline Event<const std::string&> showPreviewAc;  ///< opens the preview of that pack
    static inline Event<double> revenueAc;  ///< real money was paid, in the store's currency: for the server

    // Ends of the two timed offers. They run from the first look at them.
    static inline const Saved<DateTime> GuideGiftTimer{"Store_Guide_Gift_Time_New",
                                                       [] { return GameData::NowTime() + GuideGiftDuration; }};
    static inline const Saved<DateTime> GuideNoAllADTimer{"Store_NoAllAD_Time",
                                                          [] { return GameData::NowTime() + NoAllAdBagDuration; }};
    static bool CanBuyGuideGift();                      ///< no: the starter pack is never pressed on the player
    static void CheckGuideGiftPopup(int /*pLevel*/) {}  ///< nor queued
    static inline Event<> CheckNoAdBtnState, CheckGiftBtn;
    static void endOffer(const Saved<DateTime>& timer) { timer = GameData::NowTime() - 10 * days; }

    static bool isOneTimePack(const std::string& pack);  ///< by the store's catalogue

    static bool isOwned(const RewardData& line);  ///< a king car or market level that no pack gives a second time

    /// A pack of cars of which the player lacks one at most is no longer worth offering.
    static bool SinglePurchaseFinished(const std::string& StoreGldId);

    static void AddCarGiftPop(const std::string& tCarType);  ///< after a repair
    static bool CanCarGiftPop(int pCurId);                   ///< may this chapter still cause an offer?
    static std::string takeCarGift();                        ///< the pack to show now, once; empty when none waits

    static void AddKingCarAc(const std::string& tCarType);  ///< a king car was made
    static inline Event<> CheckKingCarGiftPopup;            ///< a good moment to show its pack
    static std::string takeKingCarGift();

private:
    static inline std::string ShowCarGiftId = afresh(ShowCarGiftId);
    static inline std::string ShowCarGiftCarType = afresh(ShowCarGiftCarType);
    static inline std::string ShowKingCarGiftId = afresh(ShowKingCarGiftId);
    static inline int ShowCarGiftCurId = afresh(ShowCarGiftCurId);
};
