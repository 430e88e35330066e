#pragma once
// What a screen uses every day. Rules and records include only the few of these that they need.
#include "engine/core/event.h"
#include "engine/core/log.h"
#include "engine/core/node.h"
#include "engine/core/routine.h"
#include "engine/core/template.h"
#include "engine/core/tween.h"
#include "engine/core/world.h"
#include "engine/data/date_time.h"
#include "engine/data/files.h"
#include "engine/data/saved.h"
#include "engine/data/text.h"
#include "engine/ui/widget.h"
