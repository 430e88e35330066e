#pragma once
// What a room with a scene uses every day. See docs/space.md.
#include "engine/space/body.h"
#include "engine/space/camera.h"
#include "engine/space/collider.h"
#include "engine/space/orbit.h"
#include "engine/space/particles.h"
#include "engine/space/pose.h"
#include "engine/space/prop.h"
#include "engine/space/studio.h"
#include "engine/space/surface.h"
#include "engine/space/walk.h"
