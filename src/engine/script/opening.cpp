#include "engine/script/opening.h"
#include "engine/core/template.h"
#include "engine/core/world.h"

static std::vector<TemplateOpener::Open>& openers() {
    static std::vector<TemplateOpener::Open> all;
    return all;
}

TemplateOpener::TemplateOpener(Open open, Turn turn) {
    openers().insert(turn == first ? openers().begin() : openers().end(), std::move(open));
}

void openForLooking(const std::string& path, ScriptPlayer& player) {
    for (auto& open : openers())
        if (open(path, player)) return;
    if (path.starts_with("_Scene/")) world().openScene(path);
    else createTemplate(path);
}
