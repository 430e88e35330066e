#pragma once
#include "engine/ui/widget.h"

namespace ui {
/// With all inside, where layout has last put it, also if it is hidden by now. For a widget's `paint`.
void drawOnce(Canvas& canvas, Widget& widget);
}
