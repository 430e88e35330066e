#pragma once
#include "core/game_data.h"

/// Gives a new order the car it is about, by its kind and group: fixed for stories, drawn for the rest.
/// False when the player has no car that a customer would buy.
bool chooseOrderCar(MessageItem& order);

/// The player has not paid for the tuning part with which a car comes to be tuned. Orders that older builds saved say
/// he has: they would pay him for it, and could not be refused.
void countOwnPartAsFactorys(const MessageItem& order);
