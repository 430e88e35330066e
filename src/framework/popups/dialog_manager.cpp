/*
 * Creates popups from templates, lists them class-wide in the order they were entered, and opens
 * queued ones when that list allows. Destroyed popups are swept out whenever the list is read
 * through existPopupList, so hasPopup needs no message from them.
 */
#include "framework/popups/dialog_manager.h"
#include "framework/popups/popup.h"
#include "framework/single_instance.h"
#include <algorithm>

COMPONENT(ZubDialogManager);

namespace {
Ref<Node> passingObject(const std::string& name) {
    auto empty = world().scene().addChild(name);
    empty->destroy();
    return empty;
}
}

void ZubDialogManager::onCreate() { becomeInstance(this); }

Node* ZubDialogManager::uiParent() { return Instance ? Instance->PopupRoot.get() : &world().scene(); }

Ref<Node> ZubDialogManager::CreateNewDialog(const std::string& pPath, bool pNoParent, bool pAddToList) {
    if (pPath.empty()) return passingObject("path is null");
    auto popup = createTemplate(pPath, pNoParent ? nullptr : uiParent());
    if (!popup) return passingObject("prefab is null");
    if (pAddToList) AddToDialogList(popup);
    return popup;
}

// Enters just the first active popup found in the tree; an object without one never counts as
// open.
void ZubDialogManager::AddToDialogList(Node* pPopup) {
    for (auto& popup : pPopup->findAll<ZubPopupBase>())
        if (popup->active()) return openPopups->push_back(popup);
}

const RefList<ZubPopupBase>& ZubDialogManager::existPopupList() {
    std::erase_if(*openPopups, [](auto& popup) { return !popup; });
    return *openPopups;
}

Wait ZubDialogManager::uncovered(Ref<ZubPopupBase> popup) {
    // The test for an empty list comes first, as back() needs an element. Without a popup given,
    // only an empty list ends the wait.
    return until([popup] { return !hasPopup() || existPopupList().back() == popup; });
}

void ZubDialogManager::serveQueue(std::vector<ZubPopQue>& queue) {
    // Stable, so entries of equal order open in the sequence they had in the queue.
    std::ranges::stable_sort(queue, std::greater{}, &ZubPopQue::Order);
    auto mayOpen = [](const ZubPopQue& entry) { return entry.IgnorePop || !hasPopup(); };
    for (auto next = std::ranges::find_if(queue, mayOpen); next != queue.end();
         next = std::ranges::find_if(queue, mayOpen)) {
        // Copied first, because erasing invalidates the iterator and the entry is still needed.
        ZubPopQue entry = *next;
        queue.erase(next);
        // An entry without a template is dropped for good, and the search goes on with the rest.
        if (!templateExists(entry.Prefab)) continue;
        if (auto popup = CreatePopup<ZubPopupBase>(entry.Prefab)) {
            popup->PopQue = entry;
            return;
        }
    }
}
