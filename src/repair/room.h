#pragma once
#include "car/car_handler.h"
#include "car/pictures/coasting.h"
#include "core/cars/repair.h"
#include "engine/space/space.h"
#include "framework/popups/back_key.h"

class ComOpeBase;
class GameRepairListPanel;
class RefitScreen;

/// The workshop: puts `GameData::CurCar` on its stand and runs the mode that `CurSceneType` names. See docs/repair.md.
class GameRepairRoomManager : public Component, public Repair, public IBackEventLister {
public:
    static inline Ref<GameRepairRoomManager> Instance;

    // The stage (room.cpp). Its frame is the world's: the car stands at the origin with its nose along +x.

    BIND(Node, Environment_Repair, Environment_Refit, CarRoot_Repair, CarRoot_Refit, BackBtn);
    BIND(Node, FinishedParticle);
    Ref<GameCarHandler> CarHandler_Repair, CarHandler_Refit;
    const CarConfiguration* CurConfig = nullptr;

    void BackToCarBarn();
    ACTIONS(BackToCarBarn);
    bool ProcessBackKeyEvent() override;  ///< goes to the refit screen; it leaves no repair

    // The camera (room_camera.cpp)

    enum StartView { wideView, rearBayView, frontBayView, bumperView };  ///< indices of `StartCamList`
    static float lensRatio();  ///< for a field of view: `ScreenRatio`, but no lens may see behind itself
    static inline ClassWide<float> CameraView{80};  ///< field of view of the last view, before `lensRatio`
    BIND(Camera, MainCam);
    BIND(Node, CamRotateY, CamRotateX);  ///< pivots at the car's middle; the second hangs below the first
    RefList<Camera> StartCamList, EndCamList;
    Ref<Orbit> CamRotateYaw;     ///< only while a finger may turn the view
    bool m_DisableDrag = false;  ///< someone else turns it just now

    /// Glides to the pose in the world and the lens that a stored view has now: half a second for each metre, at least
    /// 0.5 s for a near view and at most `pAnimTime` for a far one. A later move cancels this one and its `pEndAc`.
    ///     co_await room->ChangeCamPos(room->StartCamList[room->wideView]);
    Tween ChangeCamPos(const Camera* pCamTrans, std::function<void()> pEndAc = {}, float pAnimTime = 1.5f);
    void jumpToView(const Camera* view);
    void releaseCamera();  ///< takes it off the pivots without moving it, and puts those at rest
    void SetCamDragEnable(bool pEnable, bool pAutoRotate);
    static void SetCamViewByCurve(const Orbit& pYaw, Camera& pCam, bool pUseLerp);

    // The operations, one after the other (room_operations.cpp)

    std::vector<OpePtr> CurOpeList;
    int CurOpeIndex = 0;
    Ref<ComOpeBase> CurOpeBase;
    BIND(GameRepairListPanel, RepairList);
    BIND(Node, SkipRvBtn);
    SETTING(vec2, SkipPosVecX, vec2(320, 0));  ///< the skip bar's way from its home: hidden, shown

    enum class SkipPayment { card, gems, video };
    OpePtr GetOpeData(int pOffset) const;         ///< from the current one; null beyond the list
    bool canSkip() const { return skipOffered; }  ///< ask before taking the pay
    void OnSkipRvResEvent(SkipPayment pCostType);
    bool finishing() const { return pastLastTool; }  ///< no tool will come any more

    void onCreate() override;
    void onFirstFrame() override;
    void onLateFrame() override;
    void onDestroy() override;

private:
    void SetSceneType();
    Routine StartNormalGame();
    Routine ProcessStartRepair(CarPtr car);
    Routine ProcessShow(CarPtr car);
    Routine ProcessStartRefit(CarPtr car);  // room_refit.cpp
    void holdLoadingScreen();
    Routine leaveEmptyRoom();
    void showKingStage(const CarData& car);
    Ref<GameCarHandler> buildCar(const CarPtr& car, Node* stand);
    Routine rollIn(Ref<GameCarHandler> car);

    void findViews();
    void ProcessUiDrag(int pState, const Pointer& pData);

    void startOperations();
    bool ShowOpeTools();
    void TryShowTools(bool pIsStart);
    Routine startTool(bool fromWideView);
    void OnOpeFinishedEvent(CarPtr pCar, OpePtr pOpe);
    static void storeWork();
    void OnSwitchNextOpeEvent();
    void offerSkip(bool offered);
    Routine ProcessSkipRepair(SkipPayment pCostType);

    // The end of a repair (room_finish.cpp)
    Routine ProgressFinished();
    Routine takeSnapshot(CarPtr car);
    Routine celebrate();
    Routine playShots();
    Routine playShot(int firstView, float duration);
    Routine evaluate(CarPtr car);
    Routine endOrder(CarPtr car, MessagePtr order);
    Routine hearCustomer();
    void leaveForYard();

    // What the tutorial adds (room_lessons.cpp)
    static void chooseLessonCar();
    Routine speakBeforeRepair(CarPtr car);
    Routine speakAfterRepair();
    Routine speak(std::string place, std::string text);

    Ref<RefitScreen> refitScreen;
    Routine toolStart;
    bool skipOffered = false, pastLastTool = false;
    bool EnableAutoRotateCar = false, EnablePress = false;
    Coasting turning;
};
