#pragma once
#include "engine/ui/widgets/text.h"

// What a player could see and touch now: for tests and played scripts. A name is that of a node; where several have
// it, the topmost that qualifies counts.
namespace ui {
std::optional<vec2> reach(const std::string& name);  ///< a point at which a finger would get to it
std::optional<vec2> reach(const Node& node);
std::vector<std::string> reachableNames();
void reveal(const Node& node);  ///< moves the lists around it until it is in sight

/// Shown, not faded out, and at least partly on the screen. It may lie under something else.
bool isVisible(const Widget& widget);
Ref<Node> findVisible(const std::string& name);
inline bool isVisible(const std::string& name) { return findVisible(name); }
/// The words of the first shown text in that node, translated and without tags; also when it is scrolled away.
std::optional<std::string> textOf(const std::string& name);
std::vector<std::string> visibleTexts();

/// What a player sees now and should not, one line each: texts without room, and drawings on a key that do not answer
/// as that key.
std::vector<std::string> flawsInSight();
/// The same in a whole screen, and keys out of reach. Moves its lists while it looks.
std::vector<std::string> flaws(Node& screen);
}
