#pragma once
#include "engine/ui/pointer.h"

/// Makes its widget a key. `press` calls an action of the nearest component above that has it, with `argument` or the
/// node's name.
class Touchable : public Component, public PointerListener {
public:
    SETTING(std::string, press);
    SETTING(std::string, argument);
    SETTING(float, grows, 1.1f);  ///< while pressed
    SETTING(bool, locked);        ///< looks disabled; what a tap does is up to the action
    bool movesWithView = false;   ///< as the finger drags the scene; it still lies under it then, but was not tapped
    Event<> onTap;
    Event<bool> onHold;  ///< a finger comes or goes
    Event<vec2> onMove;  ///< way of the finger since the last frame, y up

    virtual void tap();  ///< a finger has lifted where it came down
    virtual void pressed(bool down);
    bool held() const { return fingers > 0; }

    void onPointerDown(const Pointer&) override;
    void onDrag(const Pointer& pointer) override { onMove(pointer.delta); }
    void onPointerUp(const Pointer&) override;

private:
    int fingers = 0;
};

/// Shows its part "On" or "Off". A tap changes it; below a `Choice` only one is on.
class Toggle : public Touchable {
public:
    static inline Event<> tapped;  ///< some toggle, by a finger: the game makes it heard
    SETTING(bool, on);
    SETTING(std::string, shows);  ///< a part of the screen that is there while this is on
    BIND_OPTIONAL(Node, On, Off);
    BIND_OPTIONAL(Node, OnMark);  ///< comes and goes with "On", but may lie above other things
    Event<bool> onChange;

    void set(bool next);     ///< tells nobody
    void change(bool next);  ///< as the player would: tells `onChange` when it is a change
    void tap() override;
    void onCreate() override { set(on); }
};

/// Keeps exactly one of the toggles below it on. The old one hears its "off" before the new one its "on".
class Choice : public Component {
public:
    Event<int> onChange;

    int chosen() const;  ///< -1 when none is on
    void choose(int index);
    void choose(Toggle* toggle);
    void onCreate() override;  ///< without any `on`, the first is
};

/// Draws nothing and stops touches. As large as what holds it, unless told otherwise.
class TouchArea : public Widget {
public:
    TouchArea();
};
