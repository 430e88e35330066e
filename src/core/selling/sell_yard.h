#pragma once
#include "core/popup_queue.h"
#include "core/room_visit.h"
#include "core/selling/sell_port.h"
#include "engine/core/event.h"
#include "engine/data/afresh.h"

enum class CamMoveType { None = 0, InDrag = 10, InSlide = 20, MoveTo = 30 };

/// What other rooms read, queue and hear of the sell yard, whether it is open or not.
struct SellYard {
    /// The popularity level last announced. It follows the real one a moment later, in `CurGamePopup`.
    static inline const Saved<int> CurLevel{"GamePopCurLevelKey", 1};

    // Ports.
    static inline SlotTable<CarSellPort> AllCarSellPortDic{CarSpaceType::Sell};  ///< `AllCarSellPortDic()[0].State`
    static inline int SelectedPortIndex = afresh(SelectedPortIndex);             ///< the one last tapped
    static inline Event<int> UpdateSellCarPortAc;                                ///< a port has changed: its index
    static void SetSellCarDate(const std::string& key, CarPtr carData);
    static void SendEventForSellCar(int index, int state);  ///< 0 put on the port, 1 collected

    // Popups that wait until the yard is open and quiet.
    static inline std::vector<ZubPopQue> m_PopQue = afresh(m_PopQue);
    static void AddPop(ZubPopQue pPop);
    static void reopenList(AfterLook list,
                           const CarPtr& seen);  ///< at that car; its number or its king's key is the `Info`
    static void CurGamePopup();       ///< after a rise in level; the entry's `Info` holds the level to pay for
    static void OfflineReward();      ///< after five minutes away; the time stands in `Rewards::tSpane`
    static void CheckMixRewardPop();  ///< today's login reward, once a launch
    /// What those popups owe is stored until they pay it, so that it outlasts the end of the game.
    static void queueWhatIsOwed();  ///< once, as the game starts
    static void noteLevelPaid(int level);
    static void noteAbsenceSettled(int64_t secondsAway);

    // Hints.
    static inline Event<> SellCarTipsAc, ShowSellTip, CurHandTipAc, CurHandTipHideAc;
    static inline Event<bool> OnScreenPressAc;  ///< each frame: is a finger down?

    // The lessons on king cars.
    static inline bool InNewFtue = afresh(InNewFtue);                    ///< one is running
    static inline const Saved<int> carKingFtueState{"ShowCarKingFtue"};  ///< of the long one: 1 running, 2 over
    static inline Event<> CheckCarKingFtueByStarterPack;
    static void CheckCarKingFtue() { carKingFtueState = 2; }

    static inline bool m_DailyPopShowed = afresh(m_DailyPopShowed);  ///< the login reward has been queued for this save
};
