#include "engine/core/log.h"
#include <cstdio>

namespace logs {
std::vector<Line>& lines() {
    static std::vector<Line> all;
    return all;
}
void write(Level level, const std::string& text) {
    static const char* const names[] = {"info", "warning", "error", "fault"};
    std::fprintf(stderr, "[%s] %s\n", names[int(level)], text.c_str());
    lines().push_back({level, text});
}
}
