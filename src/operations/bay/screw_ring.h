#pragma once
#include "engine/device/sound.h"
#include "repair/operation_widgets.h"

/// Turns a cap or a filter on its thread while a finger circles the ring around it: "_OpeTool/ScrewRing".
class ScrewRing : public Component {
public:
    enum class Way { off, on };  ///< anticlockwise, clockwise

    BIND(GameOpeUiHandler, OpeUiHandler);
    BIND(AudioSource, Ratchet);
    SETTING(float, CoverMaxAngle, 1080);  ///< degrees from seated to loose
    SETTING(float, CoverY, 0.03f);        ///< by which the part rises on that way
    float DragRotateAngle = 0;
    Event<float> onTurned;  ///< after each movement that counts, with the share that is done

    /// Shows the ring, and ends when the part has gone all the way. The part stands at the start of that way.
    Routine turn(Ref<Node> part, Way way);
    bool turning() const { return bool(turned); }
    Way turningWay() const { return way; }
    vec2 middle() const;  ///< a screen position

    void ProcessPress(bool pPress, const Pointer& pData);
    void ProcessDrag(int pState, const Pointer& pData);

    void onCreate() override;

private:
    void appear();
    void turnBy(float degrees);
    void click(float share);

    Ref<Node> turned;
    Way way = Way::off;
    float startY = 0;
    vec2 m_StartPos{0};  ///< of the finger, before its next movement
    Tween handReturn;
};
