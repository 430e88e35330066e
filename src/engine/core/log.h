#pragma once
#include <functional>
#include <string>
#include <vector>

/// Diagnostics. A fault is a mistake of the program itself: tests and scripts fail on it. Any thread may write.
namespace logs {
enum class Level { info, warning, error, fault };
struct Line {
    Level level;
    std::string text;
};

void write(Level level, const std::string& text);
inline void info(const std::string& text) { write(Level::info, text); }
inline void warning(const std::string& text) { write(Level::warning, text); }
inline void error(const std::string& text) { write(Level::error, text); }
inline void fault(const std::string& text) { write(Level::fault, text); }

std::vector<Line>& lines();             ///< the latest few thousand
size_t count(Level level);              ///< of all lines of that level since the program started
inline Level printed = Level::warning;  ///< lines from this level on also go to the terminal

/// Hears every line for as long as it lives, on the thread that writes it.
class Hook {
public:
    explicit Hook(std::function<void(const Line&)> hear);
    ~Hook();
    Hook(const Hook&) = delete;
    const std::function<void(const Line&)> hear;
};

/// Keeps what is written while it lives, for tests: `logs::Capture log; …; EXPECT_TRUE(log.has("no such car"));`
class Capture {
public:
    bool has(const std::string& words) const { return text.find(words) != std::string::npos; }
    std::string text;  ///< all lines, each with a line feed

private:
    Hook hook{[this](const Line& line) { text += line.text + "\n"; }};
};
}

/// Runs one call of game code. What it throws ends that call alone and is logged as a fault; the result is then false.
template<class Call> bool guarded(const char* where, Call&& call) {
    try {
        call();
        return true;
    } catch (const std::exception& error) {
        logs::fault(std::string(where) + ": " + error.what());
        return false;
    }
}
