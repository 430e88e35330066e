#include "engine/script/opening.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/script/sight.h"

static std::vector<TemplateOpener::Open>& openers() {
    static std::vector<TemplateOpener::Open> all;
    return all;
}

static Ref<Node> placed;  ///< what no opener has taken on

TemplateOpener::TemplateOpener(Open open, Turn turn) {
    openers().insert(turn == first ? openers().begin() : openers().end(), std::move(open));
}

void openForLooking(const std::string& path, ScriptPlayer& player) {
    for (auto& open : openers())
        if (open(path, player)) return;
    if (path.starts_with("_Scene/")) world().openScene(path);
    else placed = createTemplate(path);
}

bool clearAfterLooking(const std::string& path) {
    const Ref<Node> shown = placed ? placed : objectsNamed(path.substr(path.rfind('/') + 1))[0];
    if (!shown || path.starts_with("_Scene/")) return false;
    shown->destroy();
    world().frame();  // until its end the object counts as there, and there may be only one
    return true;
}
