#pragma once
#include <string>

class ScriptPlayer;

/// Gets the running game ready for a screen that no key leads to; see docs/dormant.md. True when it has opened it too.
bool openDormant(const std::string& path, ScriptPlayer& player);

/// Its lesson goes by a step of the tutorial at which the yard has another to give.
bool hasOwnLesson(const std::string& path);
