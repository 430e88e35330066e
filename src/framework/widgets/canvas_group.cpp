/*
 * Listens to the hub's fade and slide events and answers those that carry its name. A fade and a
 * slide run side by side, each replacing only its own predecessor, and both pass through
 * `switchInput`, which decides whether the widget takes input.
 */
#include "framework/widgets/canvas_group.h"
#include "core/events.h"
#include <algorithm>

COMPONENT(ZubCanvasGroup);

void ZubCanvasGroup::onCreate() {
    if (!SelfCanvas) SelfCanvas = node().find<Widget>();
    if (!MoveRoot) MoveRoot = &node();
    ZubEvents::SetCanvasAlphaAc.add(this, &ZubCanvasGroup::OnSetCanvasAlphaEvent);
    ZubEvents::SetListCanvasAlphaAc.add(this, &ZubCanvasGroup::OnSetListCanvasAlphaEvent);
    ZubEvents::MoveCanvasAc.add(this, &ZubCanvasGroup::OnMoveCanvasEvent);
    ZubEvents::MoveListCanvasAc.add(this, &ZubCanvasGroup::OnMoveListCanvasEvent);
}

void ZubCanvasGroup::OnSetCanvasAlphaEvent(const std::string& pName, bool pRaycast, float pValue, float pAnimTime) {
    if (!isMeant(pName)) return;
    fading.cancel();
    switchedOff = !pRaycast;
    switchInput(fading = fadeTo(SelfCanvas, pValue, pAnimTime), pRaycast);
}

void ZubCanvasGroup::OnSetListCanvasAlphaEvent(const std::vector<std::string>& pName, bool pRaycast, float pValue,
                                               float pAnimTime) {
    // In a list only the group's own name counts, and a name listed twice still acts once.
    if (std::ranges::count(pName, SelfName)) OnSetCanvasAlphaEvent(SelfName, pRaycast, pValue, pAnimTime);
}

void ZubCanvasGroup::OnMoveCanvasEvent(const std::string& pName, bool pShow, float pAnimTime) {
    if (!isMeant(pName)) return;
    sliding.cancel();
    // A group that faded out with its input off may slide in, but stays deaf until a fade turns
    // input on.
    switchInput(sliding = moveTo(MoveRoot, pShow ? ShowPos : HidePos, pAnimTime, pShow ? ShowEase : HideEase),
                pShow && !switchedOff);
}

void ZubCanvasGroup::OnMoveListCanvasEvent(const std::vector<std::string>& pName, bool pShow, float pAnimTime) {
    if (std::ranges::count(pName, SelfName)) OnMoveCanvasEvent(SelfName, pShow, pAnimTime);
}

void ZubCanvasGroup::switchInput(Tween motion, bool on) {
    inputWanted = on;
    // The wish is read when the motion ends, not when it begins. If a fade-in of 0.5 s is
    // overtaken by a slide out, its end finds false and leaves the input off.
    if (on) motion.then([this] { SelfCanvas->takesInput = inputWanted; });
    else SelfCanvas->takesInput = false;
}
