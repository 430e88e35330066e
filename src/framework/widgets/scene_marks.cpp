#include "framework/widgets/scene_marks.h"

COMPONENT(ZubTag);
COMPONENT(GameMapSceneManager);
