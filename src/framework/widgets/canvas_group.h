#pragma once
#include "engine/engine.h"

/// A named part of the screen that any code can fade or slide through the hub, without knowing it:
///     <Row code="ZubCanvasGroup" SelfName="TopCenter_1" HidePos="0 240">
///     ZubEvents::MoveCanvasAc("TopCenter_1", false, 0.2f);          "AllCanvas" means every group
/// Input stops at once when it leaves, and comes back when it has arrived. What was switched off with its alpha stays
/// off, however it slides.
class ZubCanvasGroup : public Component {
public:
    SETTING(std::string, SelfName);
    BIND_OPTIONAL(Widget, SelfCanvas);  ///< what fades and takes input; its own widget unless it holds one of this name
    BIND_OPTIONAL(Node, MoveRoot);      ///< what slides; likewise
    SETTING(vec3, ShowPos);
    SETTING(vec3, HidePos);
    SETTING(Ease, ShowEase, Ease::quadOut);
    SETTING(Ease, HideEase, Ease::quadOut);

    void OnSetCanvasAlphaEvent(const std::string& pName, bool pRaycast, float pValue, float pAnimTime);
    void OnSetListCanvasAlphaEvent(const std::vector<std::string>& pName, bool pRaycast, float pValue, float pAnimTime);
    void OnMoveCanvasEvent(const std::string& pName, bool pShow, float pAnimTime);
    void OnMoveListCanvasEvent(const std::vector<std::string>& pName, bool pShow, float pAnimTime);

    void onCreate() override;

private:
    bool isMeant(const std::string& name) const { return name == SelfName || name == "AllCanvas"; }
    void switchInput(Tween motion, bool on);

    Tween fading, sliding;     ///< neither ends the other
    bool inputWanted = true;   ///< by the latest of them
    bool switchedOff = false;  ///< with its alpha
};
