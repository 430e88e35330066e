// What scripts and `--open` know of popups.
#include "engine/script/opening.h"
#include "engine/script/player.h"
#include "engine/script/sight.h"
#include "framework/popups/popup.h"
#include <algorithm>

namespace {
bool takesTouches(const ZubPopupBase& popup) { return popup.scaleParent && popup.scaleParent->takesInput; }

bool isFullyShown(const std::string& name) {
    return std::ranges::any_of(objectsNamed(name), [](const Node* node) {
        auto popup = node->findBelow<ZubPopupBase>();
        return popup && takesTouches(*popup);
    });
}

std::string listOpenPopups() {
    std::string names;
    for (auto& popup : ZubDialogManager::existPopupList())
        if (popup) names += " " + popup->node().name + (takesTouches(*popup) ? "" : " (not fully shown)");
    return names.empty() ? "no popup" : "the popups" + names;
}

const ScriptCondition popup("popup", [](ScriptLine& line) {
    return Condition{[name = line.word()] { return isFullyShown(name); }, listOpenPopups};
});

bool isAtTitle() { return world().sceneName() == "Init" || (world().sceneName().empty() && world().sceneLoading()); }

/// Loads the books and starts the services, then takes the title away without entering the game.
void clearStage(ScriptPlayer& player) {
    player.run("boot");
    world().openScene("_Scene/Empty");
    player.run("wait scene Empty");
}

const TemplateOpener opener([](const std::string& path, ScriptPlayer& player) {
    bool isPopup = path.starts_with("_Popup/") || path.ends_with("Popup");
    if (isAtTitle() && isPopup) player.run("launch CarsSell step 100000");
    if (isAtTitle()) clearStage(player);
    return isPopup && openPopup(path);
});
}
