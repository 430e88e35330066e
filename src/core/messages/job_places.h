#pragma once
#include <string>

/// False for a chat whose job is done on a screen that this build lacks. Such orders wait or are passed over.
bool jobHasItsPlace(const std::string& group);
