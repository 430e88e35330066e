/*
 * Shows a car's operations in two ways: as a strip of rows that follows the repair, and as a job
 * sheet that comes and goes by itself. The panel makes one row per operation and finds it again by
 * that operation, so a caller can put it in focus or finish it. The sheet fills its own rows from
 * a template and then runs as a single routine from pop-up to closing.
 */
#include "repair/operation_list.h"
#include "core/events.h"
#include "framework/sound/sound_manager.h"

COMPONENT(GameRepairListItem);
COMPONENT(GameRepairListPanel);
COMPONENT(GameStartRepairPopup);

void GameRepairListItem::Init(OpePtr pData) {
    SelfData = pData;
    NameText->text = pData->GetNameKey();
    IconImage->sprite = pData->GetIcon(false);
    IconImage->tint = ChangeColors[0];
    showFinished(pData->IsFinished);
}

void GameRepairListItem::SetAsFocus() {
    IconImage->tint = ChangeColors[1];
    CurrentUi->show();
    CurrentUi->scale = vec3(0.65f);
    scaleTo(CurrentUi, 1, 0.3f, Ease::backOut);
    scaleTo(ScaleRoot, ScaleFactor, 0.3f, Ease::backOut);
    NamePlate->show();
    NamePlate->scale = {0, 1, 1};
    scaleTo(NamePlate, 1, 0.3f, Ease::backOut);

    // Far down a long list the name would hide what the tool works on.
    constexpr float topOfWork = 200, readingTime = 2;  // above the screen's middle; seconds
    // A row at height 150 loses its name after two seconds, one at 250 keeps it.
    if (ui::placeOf(&node()).y < topOfWork) fadeTo(NamePlate->find<Widget>(), 0, 0.3f).delay(readingTime);
}

void GameRepairListItem::ProcessFinished() {
    // Lets `finishAll` run over rows that are already done without replaying their pop.
    if (Finished) return;
    showFinished(true);
    FinishedUi->scale = vec3(1.5f);
    scaleTo(FinishedUi, 1, 0.35f, Ease::backOut);
}

void GameRepairListItem::showFinished(bool finished) {
    Finished = finished;
    FinishedUi->show(finished);
    ScaleRoot->show(!finished);
    // Finishing a row also ends its focus, as the marker and the name go with it.
    CurrentUi->hide();
    NamePlate->hide();
    LinkUi->look = LinkLooks[finished];
}

void GameRepairListPanel::InitRepairList(const CarData& pCar) {
    RepairListRoot->destroyChildren();
    // Goes together with the destroyed nodes, or `rowOf` would still find rows of the previous
    // car.
    rows.clear();
    for (auto& operation : pCar.AllOpeList) {
        auto row = create<GameRepairListItem>("_Popup/GameRepairListItem", RepairListRoot);
        row->Init(operation);
        row->LinkUi->node().show(operation != pCar.AllOpeList.back());
        rows.push_back(row);
    }
}

void GameRepairListPanel::ShowOrHideUi(bool pShow) { ZubEvents::MoveCanvasAc("RepairList", pShow, 0.3f); }

Ref<GameRepairListItem> GameRepairListPanel::rowOf(const OpePtr& operation) const {
    for (auto& row : rows)
        if (row->SelfData == operation) return row;
    // An operation that is not on the strip gives null, so callers have to check.
    return nullptr;
}

void GameRepairListPanel::finishAll() {
    for (auto& row : rows) row->ProcessFinished();
}

void GameStartRepairPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    for (auto& operation : SelfCar->AllOpeList)
        createTemplate("_Popup/GameStartRepairListItem", Rows,
                       {{"text", operation->GetNameKey()},
                        {"sprite", operation->GetIcon(false)},
                        {"kind", operation->IsFinished ? "done" : "blue"}});
    // Keeps the sheet unseen until `ProcessShowEffect` lets it grow.
    RepairListParent->node().scale = vec3(0);
}

void GameStartRepairPopup::ProcessShowFinished() {
    ZubPopupBase::ProcessShowFinished();
    ProcessShowEffect();
}

Routine GameStartRepairPopup::ProcessShowEffect() {
    handleBackEvent = false;
    co_await endOfFrame();
    Node* sheet = &RepairListParent->node();
    playSound("_Sounds/effect_pop");
    scaleTo(sheet, 1, 0.3f, Ease::backOut);
    // Counts from the start of the pop, which is not awaited: 0.3 s of growing leaves one second
    // to read.
    co_await seconds(1.3);
    // Half of both heights puts the sheet's lower edge on the screen's upper one, and 100 more
    // clears it. With a screen of 1920 and a sheet of 800 the middle goes to 960 + 400 + 100 =
    // 1460.
    vec2 aboveScreen{0, (ui::screen().size.y + RepairListParent->extent.y) / 2 + 100};
    co_await ui::flyTo(sheet, aboveScreen, 0.4f, Ease::backIn);
    handleBackEvent = true;
    ClosePopup();
}
