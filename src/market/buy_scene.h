#pragma once
#include "car/car_card.h"
#include "car/used_car_item.h"
#include "framework/ads/video_button.h"
#include "framework/popups/back_key.h"
#include "framework/widgets/operation_control.h"
#include "market/offer_widgets.h"
#include "market/report.h"
#include "market/rules/offers.h"

/// The market: three cars of one level. The player looks at one at a time, has it inspected, asks for three others,
/// or buys. Only one of these runs at a time; meanwhile the scene's keys do nothing.
class GameBuySceneManager : public Component, public IBackEventLister, public Market {
public:
    static inline Ref<GameBuySceneManager> Instance;
    static inline const Saved<int> EnterBuySceneCount{"EnterBuySceneCount", 1};  ///< the number of the next visit

    // The offers and their keys (buy_scene.cpp)

    BIND(Node, CarTrans, UIParent, HandTip, Finger, Arrow, BackBtn);
    BIND(Node, BtnParent, BuyBtn, BuyNote, FreeECDBtn, LookNextBtn);
    BIND(ZubAdsBtnRv, ECDBtnRv, AllCarChangeBtnRV);
    BIND(GameCarMsgItem, CarSpaceFullMsg);
    BIND(InspectionReport, ECDUI);
    BIND(Text, CarPriceTxt, FullPriceTxt, OrderTagText, NewCarsNote);
    BIND_LIST(Node, LeftRightBtns);
    BIND_LIST(Node, CarMsgState);  ///< of the card, before and after an inspection
    SETTING(float, carSpaceposX, -2);
    SETTING(float, carSpaceDistance, 2.9f);
    SETTING(float, roadZ, -10);  ///< where cars come from and go to

    Offers::Cars CurCarDatas;
    RefList<GameUsedCarItem> GameUsedCarItems;
    int SelectIndex = 1;

    void ProcessSelect(int Index);
    void showAllCars();
    vec2 placeOfOffer(int index, float height = 0) const;  ///< on the screen; so many metres above the ground
    void OnBtnClickEvent(const std::string& obj);
    bool ProcessBackKeyEvent() override;

    // The camera (buy_scene_camera.cpp). Offsets count from a car; angles are degrees.

    BIND(Camera, MainCam);
    BIND(Node, CamParent, CamTilt, Arrows);
    BIND(GameOperationControl, OpePanel);
    SETTING(vec3, CamOffsetPos, vec3(1.687f, 1.8f, -6.4f));  ///< all three in sight
    SETTING(vec3, CamRotatiomPos, vec3(15.2f, -18, 0));
    SETTING(vec3, MidCarCamPos, vec3(1.94f, 2, -9.2f));  ///< the middle one chosen; not an offset
    SETTING(vec3, MidCarCamRotation, vec3(5.8f, -15, 0));
    SETTING(vec3, CamECDPos, vec3(1.687f, 1.8f, -6.4f));  ///< under the scanner
    SETTING(vec3, CamRotatiomECDPos, vec3(15.2f, -18, 0));
    SETTING(float, LocalY, -15);                 ///< the yaw to which a drag springs back
    SETTING(float, MoveSpeed, 50);               ///< of that, a second
    SETTING(vec2, MoveLimitVec, vec2(-10, 10));  ///< how far a drag may turn from there
    SETTING(float, lens, 58);                    ///< its `fov` on the designed screen
    SETTING(float, reportTilt);                  ///< lifts the car above its report
    SETTING(float, reportLift);                  ///< the same for the arrow keys, in units of the screen
    void makeRoomForReport(bool shown);

    // Inspection, other cars, purchase (buy_scene_deals.cpp)

    bool FristECD = true;  ///< the free inspection is still to be had
    bool IsRVECD = false;  ///< one was paid for
    bool CanChangeCar = true;
    bool ECDIng = false, IsChange = false, Buying = false;

    Routine StartECD(bool pIsRv);  ///< of the chosen car
    void OnRvResult(bool obj);     ///< this and the next are what `GameECDRvPopup` tells; the first also the video key
    void OnGemResult(bool obj);
    Routine ChangeAllCar();
    Routine BuyCar();

    void onCreate() override;
    void onFirstFrame() override;
    void onPhysicsStep() override;
    void onLateFrame() override;
    void onDestroy() override;

private:
    const CarPtr& chosen() const { return CurCarDatas.at(SelectIndex); }
    bool busy() const { return ECDIng || IsChange || Buying || leaving; }
    float spaceX(int index) const { return carSpaceposX + carSpaceDistance * float(index); }

    Routine ProcessStartGame();
    void createEnvironment();
    void createSpaces();
    Routine createCars();
    Routine driveCars(float z);
    void markChosen(int index);
    void writePrice(int index);
    void UpdateUIState();
    void showReport(bool shown);
    void fadeGroup(const std::string& group, bool shown, float seconds);
    Routine askToLeave();
    void SetCarStar(int Idex, int level);

    void setUpCamera();
    void InitCam();
    void MoveCam();
    void moveRig(vec3 position, vec3 angles);
    bool followsDrags() const;
    void notePress(bool down);
    void OnPressEvent(bool down, const Pointer& pointer);
    void OnDragEvent(int step, const Pointer& pointer);

    void startPaidECD(const char* event);
    Routine scan();
    Routine showOutcome(CarPtr car, int price, bool guided);
    void reportPurchase(const CarData& car) const;

    SETTING(vec3, kingStageScale, vec3(0.52f, 1, 1));  ///< an oval, as wide as a space
    Ref<Node> kingStage;                               ///< in the space of the king car, if one is on offer
    RefList<ComBuyCarUI> ComBuyCarUIs;
    RefList<GameCarSpaceItem> GameCarSpaceItemList;
    bool focused = false;  ///< on one car, not on all three
    bool leaving = false;
    bool isSecondTap = false;
    Tween cardTimer, rigTurn;
};
