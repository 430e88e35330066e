#include "engine/script/opening.h"
#include "engine/core/template.h"
#include "engine/core/world.h"

static std::vector<std::function<bool(const std::string&)>>& openers() {
    static std::vector<std::function<bool(const std::string&)>> all;
    return all;
}

TemplateOpener::TemplateOpener(std::function<bool(const std::string&)> open) { openers().push_back(std::move(open)); }

void openForLooking(const std::string& path) {
    for (auto& open : openers())
        if (open(path)) return;
    if (path.starts_with("_Scene/")) world().openScene(path);
    else createTemplate(path);
}
