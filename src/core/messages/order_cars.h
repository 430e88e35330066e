#pragma once
#include "core/game_data.h"

/// Gives a new order the car it is about, by its kind and group: fixed for stories, drawn for the rest.
/// False when the player has no car that a customer would buy.
bool chooseOrderCar(MessageItem& order);
