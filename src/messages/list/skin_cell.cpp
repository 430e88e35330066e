/*
 * Fills the wallpaper picker with a cell per skin and lets a tap choose an unlocked one.
 * openPicker sets SkinIndex right after creating a cell, because onFirstFrame derives its texts
 * and image from it. The cells share RefreshStateAc, so a choice also makes the former one drop
 * its mark.
 */
#include "messages/list/skin_cell.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "framework/popups/dialog_manager.h"
#include "framework/widgets/tip_message.h"

COMPONENT(ComDialogSkinItem);

void ComDialogSkinItem::openPicker() {
    auto cells = openPopup("_Popup/ComDialogSkinSelectPopup")->findNode("ItemParent");
    for (int skin = 0; skin < GameData::DialogSkinCount; ++skin)
        create<ComDialogSkinItem>("_Popup/ComDialogSkinItem", cells)->SkinIndex = skin;
}

void ComDialogSkinItem::onFirstFrame() {
    IndexText->text = std::to_string(SkinIndex + 1);
    NameText->text = formatText("dialog_skin_item_{0}", SkinIndex);
    IconImage->sprite = Wallpaper(SkinIndex);
    RefreshStateAc.add(this, &ComDialogSkinItem::UpdateState);
    UpdateState();
}

void ComDialogSkinItem::UpdateState() {
    bool isLocked = !GameData::GetDialogSkinUnlockState(SkinIndex), chosen = GameData::DialogSkin == SkinIndex;
    StateImage->grey = isLocked;
    // The bool is the index, 0 or 1, so StateSprites needs both entries.
    StateImage->look = StateSprites.at(chosen);
    LockUi->show(isLocked);
    ChosenMark->show(chosen);
}

void ComDialogSkinItem::OnBtnClickEvent() {
    if (GameData::DialogSkin == SkinIndex) return;
    if (!GameData::GetDialogSkinUnlockState(SkinIndex)) return ZubTipMessage::Show("dialog_skin_selectpop_des");
    Analytics::SendEvent("Mobile_Theme_Change");
    GameData::DialogSkin = SkinIndex;
    // Comes after DialogSkin is stored, since each cell compares its own index with it.
    RefreshStateAc();
}
