#pragma once
#include "engine/ui/widget.h"

// The canvas measures at least 768 x 1366 units and grows one way with the window. A spot on it is one of three:
//   place            from the middle, y up. The interface's world; what game code computes with.
//   screen position  from the lower left corner, y up. What pointers report and cameras take.
//   point            from the upper left corner, y down. What devices, scripts and pictures count in.

struct ScreenSize {
    vec2 pixels{768, 1366}, size{768, 1366};
    Insets safe;      ///< what notches and rounded corners take
    float scale = 1;  ///< pixels a unit
};

namespace ui {
void start();  ///< once for each world, before its first widget
const ScreenSize& screen();
void setScreen(vec2 pixels, Insets safeInPixels = {});
bool reload();  ///< styles and templates that were saved since; true when a template was

/// What is drawn as a whole, lowest first: widgets with none above them, which fill the canvas wherever in the tree
/// they hang, and widgets with an `order` of their own.
std::vector<Widget*> canvases();
void layout();  ///< the frame loop calls it; call it yourself to read sizes in the frame that changed them
void draw(Canvas& canvas);

vec2 placeAt(vec2 screenPosition);
vec2 screenPositionAt(vec2 place);
vec2 pointAt(vec2 place);
vec2 placeAtPoint(vec2 point);

// These take the node of a widget; any other node counts as the widget above it, or else as the canvas. They work for
// hidden widgets too, and for new ones that layout has not seen yet.
vec2 placeOf(const Node* node);                  ///< of its middle
vec2 placeOf(const Node* node, vec2 local);      ///< `local`: from its middle, in its own units, y up
vec2 localIn(const Node* node, vec2 place);      ///< the way back
vec2 sizeOf(const Node* node);                   ///< in its own units
vec3 positionFor(const Node* node, vec2 place);  ///< the `position` with which its pivot lies there
void setPlace(Node* node, vec2 place);
Tween flyTo(Node* node, vec2 place, float seconds, Ease ease = Ease::linear);

Canvas::Pose poseOf(const Widget& widget);  ///< from its own units to points, with all tints above it
}
