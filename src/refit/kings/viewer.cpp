/*
 * Shows the current car alone, lets a drag turn the view with some coasting, and hands the car
 * back to the list on leaving. `onCreate` holds the loading back, and `setUp` releases it once the
 * car is built. Touches are connected only after the loading is over; until then `EnablePress` is
 * true and keeps the coasting still. The key on the screen and the system's back key both end in
 * `ClickChildBtn`.
 */
#include "car/car_cell.h"
#include "car/king_skin.h"
#include "car/pictures/car_framing.h"
#include "car/pictures/coasting.h"
#include "core/cars/car_stock.h"
#include "core/cars/special_cars.h"
#include "core/scene_id.h"
#include "core/selling/sell_yard.h"
#include "framework/game/game_manager.h"

namespace {
/// The scene in which `GameData::CurCar` stands alone and the view circles it.
class GameCarsShowManager : public Component, public IBackEventLister {
public:
    BIND(Orbit, CamRotateYaw);
    BIND(CarFraming, MainCam);
    BIND(Text, NameText, DesText);
    BIND(Image, LevelIcon);
    Ref<GameCarHandler> CarHandler;

    void onCreate() override {
        if (!GameManager::restartsWithoutGame(*this)) GameManager::WaitSceneInit = true;
    }

    void onFirstFrame() override {
        GameManager::SetGlobalCameraState(true);
        GameManager::SetOperateEnable(true);
        ZubEvents::MoveCanvasAc("AllCanvas", false, 0);
        ZubBackEventService::AddListener(this);
        setUp();
    }

    void onLateFrame() override {
        if (!EnablePress) turning.step(*CamRotateYaw, {0.1f, 0});
    }

    void ClickChildBtn(std::string pName) {
        // Leaving empties `CurCar`, so a second tap during the loading would enter the scene again
        // and pass on a null car.
        if (pName != "BackBtn" || GameManager::InLoading) return;
        GameManager::EnterScene(SceneId::CarsSell);
        // The stored position tells which list to reopen. `std::exchange` passes the car on and
        // clears `CurCar` in one step.
        SellYard::reopenList(AfterLook(GameData::GotoRepairPos), std::exchange(GameData::CurCar, nullptr));
    }
    ACTIONS(ClickChildBtn);

    bool ProcessBackKeyEvent() override {
        ClickChildBtn("BackBtn");
        // Counts as handled even when the loading made `ClickChildBtn` ignore it.
        return true;
    }

private:
    Routine setUp() {
        // The scene can be entered without a car; it then makes one, as all that follows needs it.
        if (!GameData::CurCar) GameData::CurCar = CarStock::makeReward(SpecialCar::first, -1, true);
        CarPtr car = GameData::CurCar;
        const CarKingGld* king = CarKingGld::find(car->Type, car->TrumpIndex);
        NameText->text = shownName(*car);
        // `king` is null for an ordinary car, which uses the description of its model.
        DesText->text = king ? king->GetDes() : car->configuration().DesKey();
        LevelIcon->sprite = car->configuration().GetLevelSpritePath();
        CarHandler = GameCarHandler::Create(&node());
        CarHandler->InitCar(car, false, 64);
        MainCam->frame(*CarHandler);
        if (king) createKingBackdrop(*car, &node());
        // Awaited before the loading is released, so that no half-built car is seen.
        co_await CarHandler->built();
        GameManager::WaitSceneInit = false;
        co_await GameManager::loadingOver();

        auto touches = GameManager::Instance->OperationControl;
        touches->OnPressEvent.add(this, [this](bool down, const Pointer&) {
            EnablePress = down;
            // A new touch stops the coasting under the finger.
            if (down) turning = {};
        });
        touches->OnDragEvent.add(this, [this](int, const Pointer& pointer) {
            // Distance and speed are halved alike, so the view coasts on at the pace of the drag.
            turning.drag(*CamRotateYaw, pointer.delta * 0.5f, pointer.speed * 0.5f);
        });
        EnablePress = false;
    }

    Coasting turning;
    bool EnablePress = true;  ///< a finger is down, or the scene is still covered
};
COMPONENT(GameCarsShowManager);
}
