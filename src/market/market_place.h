#pragma once
#include "engine/engine.h"

/// The market at one of its hours. They take turns, counted from 0.
Ref<Node> createMarketPlace(int turn, Node* parent);

/// The lens that shows so many degrees across. A narrow screen sees more above and below instead of less to the sides.
float fovForWidth(float degrees);
