/*
 * Turns the command line into one way of running and an exit code. Help goes first, then a
 * registered command, then the window if no script is named and there is a display, and otherwise
 * a script. A failed script or a general exception gives 1; an invalid argument gives 2 and prints
 * the usage too.
 */
#include "engine/app/application.h"
#include "engine/core/log.h"
#include "engine/core/missing.h"
#include "engine/device/window.h"
#include <algorithm>
#include <csignal>
#include <cstdio>

static void checkLanguage(const std::string& locale, const std::vector<std::string>& known) {
    // "de_AT" becomes "de"; without a separator the search gives npos, and the whole locale is the
    // code.
    const std::string code = locale.substr(0, locale.find_first_of("_-.@"));
    if (locale.empty() || known.empty() || std::ranges::count(known, code)) return;
    std::string codes;
    for (const std::string& each : known) codes += (codes.empty() ? "" : ", ") + each;
    throw std::invalid_argument("--lang takes one of " + codes + ", not \"" + locale + "\"");
}

int Application::run(int count, char** arguments) const try {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);  // in order with the log, and not lost when the game is killed
    Options options = Options::read({arguments + 1, arguments + count});
    checkLanguage(options.language, languages);
    developmentBuild = options.development;
    if (options.verbose) logs::printed = logs::Level::info;

    if (options.help) {
        std::fputs(Options::usage().c_str(), stdout);
        return 0;
    }
    if (options.command) return options.command(options);
    // std::signal returns the handler it replaces, so an ignored SIGHUP is noticed only after the
    // change and is then ignored again.
    if (options.script.empty() && Window::hasDisplay()) {
        // A closed terminal ends the game in good order, as SIGTERM does; but not under nohup.
        if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
        playInWindow(options);
        return 0;
    }
    if (options.script.empty() && options.open.empty()) {
        std::puts("There is no display, so the game plays a visit by itself.");
        options.script = visit;
    }
    return playScript(options) ? 0 : 1;
} catch (const std::invalid_argument& error) {
    std::fprintf(stderr, "%s\n%s", error.what(), Options::usage().c_str());
    return 2;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
