#pragma once
#include "engine/engine.h"
#include <deque>

/// The latest lines of diagnostics over the game, in a build with `EnableGUIDebug`. Elsewhere they go to the log.
class ZubScreenLog : public Component {
public:
    static inline Ref<ZubScreenLog> Instance;
    static constexpr size_t mostLines = 21;
    std::deque<std::string> MessageList;  ///< the oldest first
    BIND(Text, Lines);

    static void Log(const std::string& text);
    static void HideLog();
    void AddMessage(const std::string& text);
};
