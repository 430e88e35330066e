#pragma once
#include "engine/engine.h"
#include <set>

using NamedPressEvent = Event<const std::string&, bool, const Pointer&>;
using NamedDragEvent = Event<const std::string&, int, const Pointer&>;

/// A touch surface that passes on what fingers do: press, [drag begin, moves, drag end], release.
///     <TouchArea name="OpePanel" code="GameOperationControl"/>
///     OpePanel->OnDragEvent.add(this, [this](int state, const Pointer& pointer) { turn(pointer.delta.x); });
/// Listeners are called before its own state changes.
class GameOperationControl : public Component, public PointerListener {
public:
    enum DragStep { dragBegins, dragMoves, dragEnds };

    SETTING(std::string, SelfName);
    Event<bool, const Pointer&> OnPressEvent;
    Event<int, const Pointer&> OnDragEvent;  ///< with a `DragStep`
    NamedPressEvent EventPress;              ///< the same with `SelfName`, for one listener of several surfaces
    NamedDragEvent EventDrag;
    RefList<Image> StateImage;  ///< "StateImage[0]", ... inside; each takes the sprite of its number
    SETTING(std::vector<std::string>, StateNormal);
    SETTING(std::vector<std::string>, StatePress);

    int DragState() const { return m_DragState; }         ///< the last `DragStep`; -1 before the first
    bool PressState() const { return !resting.empty(); }  ///< by one finger at least

    void onCreate() override;
    void onPointerDown(const Pointer& pointer) override { relayPress(true, pointer); }
    void onDragBegin(const Pointer& pointer) override { relayDrag(dragBegins, pointer); }
    void onDrag(const Pointer& pointer) override { relayDrag(dragMoves, pointer); }
    void onDragEnd(const Pointer& pointer) override { relayDrag(dragEnds, pointer); }
    void onPointerUp(const Pointer& pointer) override { relayPress(false, pointer); }
    bool keepsDrags() const override { return true; }

private:
    void relayPress(bool pressed, const Pointer& pointer);
    void relayDrag(int step, const Pointer& pointer);

    int m_DragState = -1;
    std::set<int> resting;  ///< fingers
};
