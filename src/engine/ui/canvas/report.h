#pragma once
#include <string>

/// Logs an error once a world. What a screen lacks is noticed anew in every frame; one line is enough.
void reportOnce(const std::string& text);
