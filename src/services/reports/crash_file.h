#pragma once
#include <string>

/// From now on a fatal signal or an exception that nobody catches writes version, reason and stack to that file, in
/// place of an older report. The process then dies as it would have.
void writeCrashesTo(const std::string& path, const std::string& version);
