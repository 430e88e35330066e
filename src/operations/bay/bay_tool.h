#pragma once
#include "repair/tool.h"

/// What the tools under the bonnet share: the way in, the close view, and the way out.
///
/// Bays differ in size and in the way they face. So the close view "_Car/_Car_Camera_TYPE" is hung into the bay, at the
/// part that is worked on, and `MoveRoot` is hung into that: what a template places there fits every car.
class BayTool : public ComOpeBase {
public:
    SETTING(float, RestTime, 0.5f);  ///< seconds for which the finished work is shown
    Ref<Camera> CameraExTrans;       ///< the close view

    bool canWorkOn(const GameCarHandler& car) const override { return bool(car.EngineHandler); }
    void InitAssets() override;
    void ShowTool() override { visitBay(); }
    void ProcessDestroy() override;

protected:
    virtual Ref<Node> subject() const = 0;  ///< the part of the bay that the close view is about
    virtual void onBayOpen() {}
    virtual Routine work() = 0;  ///< the whole game, from the camera's arrival to the report

    GameOpeEngineHandler& bay() const { return *CurCarHandler->EngineHandler; }
    void sparkle();  ///< around the subject

    Ref<Node> Bench;  ///< at the subject and of the bay's scale; the close view looks along its +z

private:
    Routine visitBay();
    Routine openBay();
    Routine closeBay();
    Tween viewWholeBay();
    float workLeftInBay() const;
    bool nextToolWorksHere() const;
};
