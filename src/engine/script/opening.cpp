/*
 * Shows a template in the running game and can take it away again. Openers are asked in turn and
 * the first that returns true ends the search; otherwise a scene is opened, or an object is
 * created and held in `placed`.
 */
#include "engine/script/opening.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/data/files.h"
#include "engine/script/script.h"
#include "engine/script/sight.h"
#include <algorithm>
#include <filesystem>

// Built on first use, so that it exists for openers constructed before main starts.
static std::vector<TemplateOpener::Open>& openers() {
    static std::vector<TemplateOpener::Open> all;
    return all;
}

static Ref<Node> placed;  ///< what no opener has taken on

TemplateOpener::TemplateOpener(Open open, Turn turn) {
    // Of several with `first`, the one constructed last is asked first.
    openers().insert(turn == first ? openers().begin() : openers().end(), std::move(open));
}

void openForLooking(const std::string& path, ScriptPlayer& player) {
    for (auto& open : openers())
        if (open(path, player)) return;
    if (path.starts_with("_Scene/")) world().openScene(path);
    else placed = createTemplate(path);
}

void lacksFile(const ScriptLine& line, const std::string& what, const std::string& folder, const std::string& ending) {
    const std::string top = programFolder() + "/../res/";
    std::vector<std::string> names;
    for (auto& entry : std::filesystem::recursive_directory_iterator(top + folder))
        if (std::string path = entry.path(); path.ends_with(ending))
            names.push_back(
                path.substr(top.size() + folder.size(), path.size() - top.size() - folder.size() - ending.size()));
    std::ranges::sort(names);
    line.lacksOneOf(names, what);
}

bool clearAfterLooking(const std::string& path) {
    // Falls back on the last part of the path: "a/b" looks for "b", and a path without a slash for
    // itself.
    const Ref<Node> shown = placed ? placed : objectsNamed(path.substr(path.rfind('/') + 1))[0];
    if (!shown || path.starts_with("_Scene/")) return false;
    shown->destroy();
    world().frame();  // until its end the object counts as there, and there may be only one
    return true;
}
