#pragma once
#include "car/car_handler.h"
#include "refit/rules/visit.h"
#include "refit/screen/cells.h"
#include "refit/screen/panels.h"
#include "refit/screen/refit_camera.h"
#include "repair/refit_screen.h"

/// The refit screen: parts are tried on the 3D car, listed on a bill and bought. See docs/refit.md.
class GameRefitUiControl : public RefitScreen, public RefitVisit {
public:
    static inline Ref<GameRefitUiControl> Instance;  ///< null from `CleanUi` on

    // Opening, the two strips and the keys (refit_screen.cpp)

    RefList<GameRefitUiCategory> AllCateUis;
    RefList<GameRefitUiItem> AllItemUis;  ///< the clean cell is the first
    BIND(Strip, CategoryParent, ItemParent);
    BIND(Node, BtnOkUi, ImageBtnBuy);
    SETTING(float, PanelMoveY, 324);

    void ShowRefitUis() override;
    void ClickChildBtn(std::string pName) override;
    void CleanUi() override;
    void onCreate() override;
    void onFirstFrame() override;
    void onDestroy() override;

private:
    enum Tab { noTab = -1, looksTab, powerTab };  ///< both show the same strip
    static constexpr float slideTime = 0.2f;

    void Init(CarPtr pCar);
    void ChangeTab(int pIndex);
    void InitCategory();
    void InitItems(int pGroup);
    void createPartCells(PartType group);
    void SetEngineSoundEnable(bool pEnable);
    void showWish();

    BIND(Widget, RootCanvas);
    BIND(Node, BtnBack, BtnStore, ScrollRectRoot, SuspensionRoot, SuspResetBtn);
    BIND(RefitScores, ScoreRoot);
    BIND(RefitPartScore, SelectItemRoot);
    BIND(RefitWish, MessageTipRoot);
    Ref<GameCarHandler> CurCarHandler;
    Ref<RefitCamera> CamPosRoot;
    PartType shownGroup = PartType::None;
    int CurTab = noTab, StartIndex = 0;
    bool UiShowed = false;
    bool m_InBack = false;  ///< the screen is being left, or an engine is being swapped

    // Trying on (refit_preview.cpp)

    void OnSelectItemEvent(PartPtr pData);
    void showOnCar(PartType group, const Swap& swap);
    void ChangeModel(const Swap& swap, Node* pParent);
    void showFitted(PartType group);
    Routine ChangeEngineEffect(Swap swap, Ref<Node> pTrans);
    void letRest(bool rests);
    void connectSliders();
    void showStance();
    void showPartScore(const PartData* part);

    BIND_LIST(Slider, Sliders);  ///< in the order of a `Stance`

    // The bill and the purchase (refit_bill.cpp)

    void InitReviewList();
    void CalcuteTotalCost();
    void slideBill(bool shown);
    void buyPreviews();
    void SaveRefitData(Checkout way);

    BIND(Widget, PreviewRoot_Outlook);
    BIND(Scroll, PreviewParent_Outlook);
    BIND(Text, PreviewGold_Outlook, PreviewGem_Outlook, PreviewBuyText, BillCount);
    OrderedMap<PartType, Ref<GameRefitPreviewItem>> PreviewUiDic_Outlook;

    // Leaving (refit_leave.cpp)

    void askToLeave();
    void askToFinish(const std::string& adPlace);
    void leaveUnpaid(void (GameRefitUiControl::*leave)());  ///< asks first if parts on the car are not paid
    void leaveUnfinished();
    void leaveFinished();
    Routine ProcessDialogs();
    Routine deliverOrder();
    Routine askToGiveUpOrder();
    Routine returnCar();
    void closeAfterVisit();

    std::string m_PageAdPlace;
};
