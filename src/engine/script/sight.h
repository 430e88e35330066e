/// What a script sees of the game: objects by their names, as a player would find them on the screen.
#pragma once
#include "engine/core/node.h"
#include <optional>

/// The active objects of a name, in tree order. "Card/BuyBtn" is a BuyBtn anywhere below a Card, "Card:2" the second
/// Card; the class of a component counts as a name too.
RefList<Node> objectsNamed(const std::string& name);
RefList<Node> objectsSaying(const std::string& words);
bool isShown(const std::string& name);
std::optional<std::string> shownText(const std::string& name);

// Of the first of the objects that has one; in canvas units from the upper left.
std::optional<vec2> pointToTouch(const RefList<Node>& objects);   ///< where a finger would get to it
std::optional<vec2> pointToLookAt(const RefList<Node>& objects);  ///< its middle, even if something lies over it

std::string describeScreen();  ///< scene, texts and what can be touched, for messages
