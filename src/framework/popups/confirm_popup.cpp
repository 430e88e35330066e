/*
 * Notes which key was pressed in two fields and sends them to the events when the popup ends. Both
 * the regular close and the destruction lead to the same report, and the first to come wins.
 */
#include "framework/popups/confirm_popup.h"
#include <utility>

COMPONENT(ZubConfirmPopup);

Ref<ZubConfirmPopup> ZubConfirmPopup::ShowPop(const std::string& pPrefab, bool pNoParent) {
    return ZubDialogManager::CreatePopup<ZubConfirmPopup>(pPrefab, pNoParent);
}

void ZubConfirmPopup::ClickChildBtn(std::string pName) {
    if (pName == "YesBtn") {
        confirmed = true;
        ClickResult = 1;
    } else if (pName == "NoBtn") {
        ClickResult = -1;
    }
}

void ZubConfirmPopup::answerAndClose(std::string name) {
    ClickChildBtn(name);
    ClosePopup();
}

void ZubConfirmPopup::DestroyPopup() {
    // Listeners hear the answer before the base class destroys the node.
    report();
    ZubPopupBase::DestroyPopup();
}

void ZubConfirmPopup::onDestroy() {
    report();
    ZubPopupBase::onDestroy();
}

void ZubConfirmPopup::report() {
    // The flag is set before the events fire, so a handler that destroys the popup can't cause a
    // second report.
    if (std::exchange(reported, true)) return;
    resAc(confirmed);
    ClickBtnAc(ClickResult);
}

Question::Question(const std::string& text, const std::string& yes, const std::string& no, const std::string& path)
    : popup(ZubConfirmPopup::ShowPop(path, true)) {
    if (!popup) return;
    popup->TipsTxt->text = text;
    popup->OKBtnTxt->text = yes;
    popup->BackBtnTxt->text = no;
    // The handler holds its own share of the result, not `this`, so a report that comes after the
    // question is gone still writes to living memory.
    popup->resAc.add(popup.get(), [result = result](bool confirmed) { *result = confirmed; });
}

Question::~Question() {
    if (popup) popup->node().destroy();
}
