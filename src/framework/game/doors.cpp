/*
 * Shows a short translated notice; development builds add the path on a second line.
 */
#include "framework/game/doors.h"
#include "engine/core/missing.h"
#include "engine/engine.h"
#include "framework/widgets/tip_message.h"

void tellNotBuilt(const std::string& path) {
    ZubTipMessage::Show(texts::of("ui_not_built") + (developmentBuild ? "\n" + path : ""));
}
