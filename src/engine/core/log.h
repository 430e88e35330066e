#pragma once
#include <string>
#include <vector>

/// Diagnostics. A fault is a mistake of the program itself: tests fail on it.
namespace logs {
enum class Level { info, warning, error, fault };
struct Line {
    Level level;
    std::string text;
};
std::vector<Line>& lines();
void write(Level level, const std::string& text);
inline void warning(const std::string& text) { write(Level::warning, text); }
inline void error(const std::string& text) { write(Level::error, text); }
}

/// Runs one call of game code. What it throws ends that call alone and is logged as a fault.
template<class Call> void guarded(const char* where, Call&& call) {
    try {
        call();
    } catch (const std::exception& error) {
        logs::write(logs::Level::fault, std::string(where) + ": " + error.what());
    }
}
