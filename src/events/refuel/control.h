#pragma once
#include "core/activities/refuel.h"
#include "events/event_key.h"
#include "events/refuel/tap_ui.h"
#include "framework/paths/path_data.h"
#include "selling/journey.h"

class GameCarsSellManager;

/// The key of the refuel event. In the yard it builds the station and sends one hungry car after the other there.
/// All of that belongs to the yard and goes with it; the record says where to go on.
class Game2022WorkerCallControl : public EventKey, public RefuelEvent {
public:
    static inline Ref<Game2022WorkerCallControl> Instance;

    SETTING(float, CarMoveSpeed, 1);          ///< metres a second
    SETTING(float, CamMoveSpeed, 15);         ///< the same
    SETTING(float, ProgressFillSpeed, 0.5f);  ///< tanks a second
    SETTING(float, stationZoom, 1);           ///< the camera's size there, as a share of that at home

    bool holdsCamera() const;  ///< from the tap on a car until its tank is full

    void onCreate() override;
    void onFrame() override;
    void onLateFrame() override;
    void onDestroy() override;

private:
    enum Path { entry, toStation, exit };
    enum class Glide { idle, asked, arrived, declined };  ///< the last: the player wants to see the ports instead

    void readPaths();
    void CheckRedPoint();
    void furnishYard(GameCarsSellManager& yard);
    void ChangeState(CarState state);

    void stepCar();
    bool drive(Path path);  ///< false once it has arrived
    void foresee(GamePathData path);
    void putCarOn(GamePathData& path);
    void paintCar();
    void showTarget(Path path, Game2022WorkerCallTapUi::Look look);
    void waitAtPump();
    void OnScreenPressEvent(bool pPress);
    void animatePump();
    void endRefuel();
    void sayThanks();

    WorkerCallRecord CurRecord;
    std::vector<GamePathData> CarPaths;          ///< by `Path`
    vec3 comesFrom{0};                           ///< or from farther out, where the player sees that place
    Journey journey;                             ///< of the car on one of them
    Ref<Node> station, hungNozzle, cameraFocus;  ///< the last two are parts of the first
    Ref<Node> PowerbarBar, CarHandler, InStationTipUi;
    Ref<Game2022WorkerCallTapUi> CarTapUi;
    Glide MoveCameState = Glide::idle;
    bool m_PressGun = false, pumpSounds = false;
    double m_Timer = 0;        ///< game time before which the filling is not saved again
    double m_HandTipTime = 0;  ///< game time from which a hand shows what to do
    double leadsBackAt = 0;  ///< game time at which the camera returns to the pump, if neither it nor the yard is seen
};
