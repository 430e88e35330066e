#include "framework/start/save_trouble.h"
#include "engine/data/save_folder.h"
#include "engine/device/services.h"
#include <filesystem>

COMPONENT(SaveTroublePopup);
COMPONENT(QuitUnsavedPopup);

namespace {
const char* reasonOf(const SaveFolder& folder) {
    switch (folder.refusal()) {
    case SaveFolder::Refusal::full: return "ui_save_fails_full";
    case SaveFolder::Refusal::forbidden: return "ui_save_fails_forbidden";
    case SaveFolder::Refusal::gone: return "ui_save_fails_gone";
    case SaveFolder::Refusal::other: break;
    }
    return "ui_save_fails_other";
}

/// Its lines may end after each slash.
std::string nameOf(const SaveFolder& folder) {
    std::string name = std::filesystem::absolute(folder.path()).lexically_normal();
    for (size_t slash = name.find('/', 1); slash != name.npos; slash = name.find('/', slash + 1))
        name.insert(slash + 1, "\u200B");
    return name;
}
}

void SaveTroublePopup::ProcessStart() {
    if (auto folder = SaveFolder::inUse()) {
        ReasonText->text = reasonOf(*folder);
        FolderText->text = nameOf(*folder);
    }
    ZubPopupBase::ProcessStart();
}

void QuitUnsavedPopup::leave() { deviceServices().quit(); }

/// Whoever has locked the touches, such as a chat that pays, gives them back by the game's clock: it runs until then.
void QuitUnsavedPopup::onFrame() {
    if (!paceBefore && world().inputLocks == 0) paceBefore = std::exchange(world().clocks.scale, 0.0f);
}

void QuitUnsavedPopup::onDestroy() {
    if (paceBefore) world().clocks.scale = *paceBefore;
    SaveTroublePopup::onDestroy();
}
