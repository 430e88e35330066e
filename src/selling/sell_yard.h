#pragma once
#include "core/selling/sell_yard.h"
#include "selling/building.h"
#include "selling/sell_port.h"
#include "selling/yard_camera.h"

/// The home screen: six ports on which cars wait for their buyers, the buildings around them, and the queue of popups
/// that other rooms have left for it.
class GameCarsSellManager : public Component, public SellYard {
public:
    static inline Ref<GameCarsSellManager> Instance;

    BIND(YardCamera, View);
    BIND(Node, Parent3DUI, EarningsBubble, Trophy_001);
    BIND(ComCarRefitPortStateUI, portStateUI);
    RefList<GameCarPortBdTag> gameCarPortBdTags;  ///< by the index of their ports
    bool m_InFtue = false;  ///< a lesson runs or is about to: no finger is answered, no queued popup opens

    bool takesTaps() const;
    void UpdateSellCarPort(int Index);
    void UpdateAllSellCarPory();  ///< once a second

    // Hints for a player who does not know what to do next (sell_yard_tips.cpp)
    void SellCarTips();
    void SellCarNewTips();
    void BuyBtnState();
    Routine CurViewTips();  ///< a hand points at the market key
    void HideHandTip();

    void SetRefitUI(bool state);
    void GetRefitReward();
    void CreateModelWorkerStatue();  ///< once it is won and its event, which keeps one of its own, is over

    void onCreate() override;
    void onFirstFrame() override;
    void onFrame() override;
    void onDestroy() override;

private:
    void forgetLastRoom();
    void listen();
    void InitAllSellCarPort();
    Routine StartFtue();
    Routine takeMissingIcons();
    Routine runStartChecks();
    void giveUpdateGift();

    void OnPressEvent(bool pDown, const Pointer& pData);
    void SelectBdTagProcessTap(vec2 pScreenPos);
    void ProcessTap(vec2 pScreenPos);

    void countTipTimer();
    Routine showPorts();
    Routine pulseSellTip();
    Routine pulse(Ref<Node> target, float scale);
    Ref<GameCarPortBdTag> firstPortIn(int state) const;
    Ref<ComCarSellPortTipUI> shownTip() const;

    Ref<GameBdTag> SelectBdTag;  ///< under the finger
    double RefreshTimer = 0;     ///< game time of the next refresh of the ports
    float m_Timer = 60;          ///< seconds until the next hint
    Ref<Node> HandTip;
};
