/*
 * Sends each line to a bounded list and to the hooks, and from the level `printed` on to the
 * terminal, all under one lock. Hooks enter themselves in the book when made and leave it when
 * destroyed.
 */
#include "engine/core/log.h"
#include <cstdio>
#include <mutex>

namespace logs {
namespace {
constexpr size_t mostLines = 4000;

struct Book {
    // Recursive, as a hook may itself write a line while write() holds the lock.
    std::recursive_mutex mutex;
    std::vector<Line> lines;
    std::vector<const Hook*> hooks;
    size_t counts[4] = {};
};

/// Never destroyed: objects may write while the program ends.
Book& book() {
    static auto* only = new Book;
    return *only;
}

/// Lines quote damaged files, whose control characters a terminal would obey.
std::string printable(std::string text) {
    // Without the cast, the bytes of UTF-8 text above 127 would be negative where char is signed,
    // and become blanks.
    for (char& byte : text)
        if (static_cast<unsigned char>(byte) < ' ' && byte != '\n') byte = ' ';
    return text;
}
}

void write(Level level, const std::string& text) {
    static const char* const names[] = {"info", "warning", "error", "fault"};
    std::lock_guard lock(book().mutex);
    if (level >= printed) std::fprintf(stderr, "[%s] %s\n", names[int(level)], printable(text).c_str());
    auto& kept = book().lines;
    // At 4000 lines the oldest 2000 go at once; `counts` still includes them.
    if (kept.size() >= mostLines) kept.erase(kept.begin(), kept.begin() + mostLines / 2);
    // Hooks get this copy, since a write from within a hook may move the elements of `kept`.
    Line line{level, text};
    kept.push_back(line);
    ++book().counts[int(level)];
    for (const Hook* hook : book().hooks) hook->hear(line);
}

std::vector<Line>& lines() { return book().lines; }

size_t count(Level level) {
    std::lock_guard lock(book().mutex);
    return book().counts[int(level)];
}

Hook::Hook(std::function<void(const Line&)> hear) : hear(std::move(hear)) {
    std::lock_guard lock(book().mutex);
    book().hooks.push_back(this);
}

Hook::~Hook() {
    std::lock_guard lock(book().mutex);
    std::erase(book().hooks, this);
}
}
