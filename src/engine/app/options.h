#pragma once
#include <functional>
#include <glm/vec2.hpp>
#include <optional>
#include <string>
#include <vector>

/// What the command line asks for. `usage()` tells the meaning of each.
struct Options {
    std::string script, picturesFolder, saveFolder, cloudFolder, open, language;
    std::optional<int> seed;
    glm::ivec2 size{768, 1366};
    int picturesPerSecond = 60;
    bool noPictures = false, survey = false, development = false, verbose = false, help = false;
    std::function<int(const Options&)> command;  ///< a `Command` that runs in place of the game
    std::vector<std::string> arguments;          ///< what is left for that command

    /// Of those, or the usual one where it is left out. Throws std::invalid_argument.
    int numberAt(size_t place, int usual, int least = 1) const;
    static Options read(const std::vector<std::string>& words);  ///< throws std::invalid_argument
    static std::string usage();
};

/// Adds something that the program can do in place of playing, from any floor. The result is the exit code.
///     static const Command bench("--bench", "prints what frames cost", [](const Options& options) { … });
/// For graphics it makes a `Window` (off-screen), then a `Session`, then calls `Session::startDrawing`.
struct Command {
    Command(std::string name, std::string help, std::function<int(const Options&)> run);
};
