#pragma once
#include "messages/rules/line_rules.h"
#include <optional>

// The sums that stand in a chat's texts, by the id of the line. None where a line has no rule.
std::optional<float> cashInBubble(const std::string& line);
std::optional<float> cashOnButton(const std::string& targetLine);
float orderCarPrice();  ///< of the order's own car, or of its model while it has none
