/*
 * Opens a screen in a fresh game for each language, resizes it to each device and gathers the
 * flaws found there into a report.
 */
#include "support/screen_check.h"
#include <set>

namespace {
const struct {
    const char* name;
    vec2 pixels;
    Insets notch;
} devices[] = {{"phone", {768, 1366}, {}}, {"tall phone", {768, 1664}, {0, 80, 0, 40}}, {"tablet", {1024, 1366}, {}}};
}

std::string flawsOf(const OpenScreen& open, const Languages& languages) {
    std::set<std::string> seen;
    std::string report;
    for (const std::string& language : languages) {
        LoadedGame game(language);
        Ref<Node> screen = open(game);
        game.play(1);
        // Tested after a second of play, so a screen that closes itself is caught as well. Earlier
        // findings are dropped for this message.
        if (!screen) return "the screen did not open, or did not stay";
        for (auto& device : devices) {
            ui::setScreen(device.pixels, device.notch);
            game.frames(2);
            for (const std::string& flaw : ui::flaws(*screen))
                if (seen.insert(flaw).second) report += language + ", " + device.name + ": " + flaw + "\n";
        }
        if (game.faults()) report += language + ": the log has faults\n";
    }
    return report;
}

std::string flawsOf(const std::string& path, const Languages& languages) {
    return flawsOf([&](LoadedGame&) { return createTemplate(path); }, languages);
}
