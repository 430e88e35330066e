#pragma once
#include "messages/rules/line_rules.h"
#include <optional>

// The sums that stand in a chat's texts, by the id of the line. None where a line has no rule.
std::optional<float> cashInBubble(const std::string& line);
std::optional<float> cashOnButton(const std::string& targetLine);

/// What the line asks the customer to pay later is kept in `Messages::TotalScore`, each kind of sum at its own moment.
enum class BillMoment { button, choice, bubble };
void noteBill(const std::string& line, BillMoment now);
