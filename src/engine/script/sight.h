/// What a script sees of the game: objects by their names, as a player would find them on the screen.
#pragma once
#include "engine/core/node.h"
#include <optional>

/// The active objects of a name, in tree order. "Card/BuyBtn" is a BuyBtn anywhere below a Card, "Card:2" the second
/// Card; the class of a component counts as a name too.
RefList<Node> objectsNamed(const std::string& name);
bool isShown(const std::string& name);
std::optional<std::string> shownText(const std::string& name);

/// Where to put a finger, in canvas units from the upper left. With `reachable`, none while a touch would not get there.
std::optional<vec2> pointOf(const std::string& name, bool reachable = true);
std::optional<vec2> pointOfText(const std::string& words);

std::string describeScreen();  ///< scene, texts and what can be touched, for messages
