#pragma once
#include "engine/app/options.h"

/// All that the engine must know of the game that it runs.
struct Application {
    std::string title;
    std::string icon;                    ///< of its window: a shipped PNG file
    std::string saveName;                ///< of its folder among the player's data
    std::string firstScene;              ///< a template
    std::string visit;                   ///< the script that is played where there is no display
    std::vector<std::string> languages;  ///< codes that `--lang` takes, alone or as in "de_AT"; any when empty

    /// Does what the command line asks for, and returns the exit code.
    int run(int count, char** arguments) const;

    /// The game in a window, until the player closes it.
    void playInWindow(const Options& options) const;
    /// The game without a window or real time. False when the script has failed; it has then said why.
    bool playScript(const Options& options) const;
};
