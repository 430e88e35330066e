/*
 * Reads the command line from one table that also yields the usage text, so an entry added there
 * is both accepted and listed. Each entry's function stores its value and returns an empty string,
 * or else says what would fit, which the reading loop turns into an exception. Commands append
 * themselves to the same table, and naming one stores its function for the caller to run.
 */
#include "engine/app/options.h"
#include "engine/core/fields.h"
#include "engine/data/text.h"
#include <algorithm>
#include <climits>
#include <stdexcept>

namespace {
struct Option {
    std::string name, valueName, help;
    /// Tells what would fit if the value does not; else nothing.
    std::function<std::string(Options&, const std::string& value)> take;
};

// The value is stored before it is tested, so an empty one is refused only through the returned
// text.
auto into(std::string Options::* field) {
    return [field](Options& options, const std::string& value) {
        return (options.*field = value).empty() ? "a name" : "";
    };
}

auto switchOn(bool Options::* field) {
    return [field](Options& options, const std::string&) {
        options.*field = true;
        return "";
    };
}

// An empty result means success. With limits 1 and 60, "0" returns "a whole number from 1 to 60".
// The value may have been written even then, so callers must go by the result.
std::string readWithin(const std::string& text, int& value, int least, int most) {
    if (fromText(text, value) && value >= least && value <= most) return "";
    return formatText("a whole number from {0} to {1}", least, most);
}

std::string readSize(Options& options, const std::string& text) {
    constexpr int least = 64, most = 8192;
    // "768x1366" splits into "768" and "1366". Without an "x" neither half is read and the message
    // is returned.
    size_t cross = text.find('x');
    if (cross != text.npos && readWithin(text.substr(0, cross), options.size.x, least, most).empty() &&
        readWithin(text.substr(cross + 1), options.size.y, least, most).empty())
        return "";
    return formatText("width x height as in 768x1366, each from {0} to {1}", least, most);
}

// emplace() puts a number into the optional first and hands out a reference to it, so the seed
// counts as given from here on.
std::string readSeed(Options& options, const std::string& text) {
    return readWithin(text, options.seed.emplace(), INT_MIN, INT_MAX);
}

// The table is built on the first call, so a static Command in another source file can append to
// it whatever the order in which the files are initialised.
std::vector<Option>& allOptions() {
    static std::vector<Option> all = {
        {"--size", "WxH", "of the window or the pictures; 768x1366 otherwise", readSize},
        {"--lang", "CODE", "the device's language, such as de or zh", into(&Options::language)},
        {"--fps", "N", "at most so many pictures a second, for slow machines",
         [](Options& options, const std::string& text) { return readWithin(text, options.picturesPerSecond, 1, 60); }},
        {"--save", "DIR", "keeps the saved game in this folder", into(&Options::saveFolder)},
        {"--cloud", "DIR", "keeps a copy in this shared folder, from now on; \"off\" ends that",
         into(&Options::cloudFolder)},
        {"--seed", "N", "the same number gives the same luck", readSeed},
        {"--script", "FILE", "plays a script without a window (docs/scripts.md)", into(&Options::script)},
        {"--pictures", "DIR", "where a script's pictures go", into(&Options::picturesFolder)},
        {"--no-pictures", "", "plays a script without any graphics", switchOn(&Options::noPictures)},
        {"--survey", "", "plays a script past lines that fail, and names the cut-off texts in each picture",
         switchOn(&Options::survey)},
        {"--open", "TEMPLATE", "shows one screen; without a display, takes its picture", into(&Options::open)},
        {"--dev", "", "debug buttons, stand-ins for missing files, templates that reload",
         switchOn(&Options::development)},
        {"--verbose", "", "prints the whole log", switchOn(&Options::verbose)},
        {"--help", "", "prints this list", switchOn(&Options::help)},
    };
    return all;
}
}

// The empty value name makes a command a switch that takes no value. If several are named, the
// last one stays.
Command::Command(std::string name, std::string help, std::function<int(const Options&)> run) {
    allOptions().push_back({std::move(name), "", std::move(help), [run](Options& options, const std::string&) {
                                options.command = run;
                                return "";
                            }});
}

Options Options::read(const std::vector<std::string>& words) {
    Options options;
    for (auto word = words.begin(); word != words.end(); ++word) {
        auto option = std::ranges::find(allOptions(), *word, &Option::name);
        if (option == allOptions().end()) {
            // Plain words are accepted only once a command has been named: "--bench 5" keeps "5"
            // as an argument, while "5 --bench" throws.
            if (!options.command || word->starts_with("--")) throw std::invalid_argument("there is no option " + *word);
            options.arguments.push_back(*word);
            continue;
        }
        bool takesValue = !option->valueName.empty();
        // This steps on to the value, and the loop's own step then passes it. A following option
        // counts as a missing value, but a single dash does not, so "--seed -5" gets through.
        if (takesValue && (++word == words.end() || word->starts_with("--")))
            throw std::invalid_argument(option->name + " needs " + option->valueName);
        const std::string wanted = option->take(options, *word);
        if (!wanted.empty()) throw std::invalid_argument(option->name + " takes " + wanted + ", not \"" + *word + "\"");
    }
    return options;
}

// Places count from 0. The usual number is returned as it is, without a check against the least.
int Options::numberAt(size_t place, int usual, int least) const {
    if (place >= arguments.size()) return usual;
    int number = 0;
    const std::string wanted = readWithin(arguments[place], number, least, INT_MAX);
    if (!wanted.empty()) throw std::invalid_argument("\"" + arguments[place] + "\" is not " + wanted);
    return number;
}

std::string Options::usage() {
    constexpr size_t column = 22;
    std::string text = "./play [OPTION]...\n";
    for (auto& option : allOptions()) {
        std::string left = "  " + option.name + " " + option.valueName;
        // "  --lang CODE" has 13 characters and is padded to 22. A longer left side grows by one
        // space instead, as resizing to 22 would cut it off.
        left.resize(std::max(column, left.size() + 1), ' ');
        text += left + option.help + "\n";
    }
    return text;
}
