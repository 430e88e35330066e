#pragma once
#include "car/car_handler.h"
#include "engine/space/orbit.h"
#include "engine/space/studio.h"

/// The photo of a car in a chat: the car in a place of its own, filmed by its own camera. It outlives changes of
/// scenes; the bubble that shows it destroys it. It is ready when `CarHandler` is built.
class ComCarCreateRT : public Component {
public:
    static inline Event<bool> ShowHideAc;        ///< hides all rigs while the chat is away, and shows them again
    static inline ClassWide<int> CurRtIndex{0};  ///< rigs made so far

    /// `pIndex` chooses the place; a static photo keeps its camera still, another circles the car.
    static Ref<ComCarCreateRT> Create(CarPtr pCar, int pIndex, bool pStatic);

    std::string RenderTexture() const { return Film->sprite(); }  ///< the sprite of an image that shows it
    void ResetEulr();                                             ///< the orbit goes back to where it began

    CarPtr SelfCar;
    Ref<GameCarHandler> CarHandler;
    bool IsStaticImage = true;
    bool AutoRotate = true;  ///< the viewer clears it while a finger is down
    int RtIndex = 0;         ///< which of `PosX_Array` it stands at

    BIND(Studio, Film);
    BIND(Node, Stand);
    BIND(Orbit, CamYaw);
    BIND(Camera, ChildCamera);
    SETTING(float, RotateSpeed, 20);  ///< as a drag of so many units in a second

    void onFrame() override;

private:
    static constexpr std::array<float, 4> PosX_Array{-400, -150, 150, 400};

    void InitRt(CarPtr pCar, int pIndex);
    void OnShowHideEvent(bool pEnable);

    vec2 RecordEulr{0};  ///< pitch and yaw
    bool wanted = true;
};
