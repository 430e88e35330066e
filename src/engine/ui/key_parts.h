#pragma once
#include "engine/ui/widget.h"

// All that is drawn on a key is part of it, also what hangs out of it.
namespace ui {
/// Where a widget itself draws something, in its own units: its look, its picture, its words. Empty for a bare frame.
Canvas::Bounds paintedBy(Widget& widget);
inline bool paints(Widget& widget) { return paintedBy(widget).low != paintedBy(widget).high; }
bool holds(const Canvas::Bounds& bounds, vec2 spot);
}

/// Makes its widget part of a key that it does not hang in: a hand that points there.
class PartOfKey : public Component {
public:
    Ref<Node> key;
};
