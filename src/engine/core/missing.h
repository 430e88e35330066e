#pragma once
#include <set>
#include <string>

/// Shows what only developers should see: stand-ins for what is missing, debug buttons, templates that reload.
/// `./play --dev` switches it on.
inline bool developmentBuild = false;

/// Says once in each world that a shipped file is not there or cannot be used, and notes it for the content check.
///     reportMissing("model", path);      reportMissing("picture", path, "not a PNG file");
void reportMissing(const std::string& kind, const std::string& path, const std::string& why = "no such file");

/// All that was reported in this world, each as "kind path".
const std::set<std::string>& missingThings();
