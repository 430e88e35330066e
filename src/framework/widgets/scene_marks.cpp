/*
 * Registers the scene markers; the sort order is copied once, on creation, so later changes to
 * `sortOrder` have no effect.
 */
#include "framework/widgets/scene_marks.h"
#include "engine/space/visible.h"

COMPONENT(ZubTag);
COMPONENT(GameMapSceneManager);
COMPONENT(ZubRenderSortOrder);

void ZubRenderSortOrder::onCreate() {
    if (auto visible = node().find<Visible>()) visible->drawOrder = sortOrder;
    if (auto widget = node().find<Widget>()) widget->layer = sortOrder;
}
