/*
 * Describes the game to the application, from its title and save name to its first scene and
 * languages, then runs it and returns its result as exit code.
 */
#include "config/game_name.h"
#include "config/localization.h"
#include "engine/app/application.h"
#include "engine/data/files.h"

int main(int count, char** arguments) {
    Application game{.title = gameName,
                     .icon = "title/icon.png",
                     .saveName = "lower-gasket-motors",
                     .firstScene = "_Scene/Init",
                     .visit = programFolder() + "/../tests/scripts/tour.play",
                     .languages = GameLocalization::codes()};
    return game.run(count, arguments);
}
