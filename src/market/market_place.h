#pragma once
#include "engine/engine.h"

/// The market at one of its hours. They take turns, counted from 0.
Ref<Node> createMarketPlace(int turn, Node* parent);
