#pragma once
#include <string>
#include <vector>

/// One row of `--bench-window`: a new game is brought somewhere by script lines, and then measured while more are
/// played.
struct WindowRow {
    std::string name, wayThere, measured;
    std::string goal;           ///< printed beside the figures
    std::vector<int> cores{8};  ///< measured once with each; a machine that has fewer gives all it has
    bool firstLaunch = false;   ///< no shader has been compiled before
};

const std::vector<WindowRow>& mainWindowRows();
const std::vector<WindowRow>& furtherWindowRows();  ///< played only when they are asked for
