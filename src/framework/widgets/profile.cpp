/*
 * Both tools read the player's profile from `GameData` on their first frame and write changes
 * straight back to it.
 */
#include "framework/widgets/profile.h"
#include "core/game_data.h"

COMPONENT(GameEditAvatarTool);
COMPONENT(GameInputTextTool);

void GameEditAvatarTool::onFirstFrame() {
    SetAvatarImage();
    AvatarPanel->hide();
}

void GameEditAvatarTool::SetAvatarImage() {
    std::string path = formatText("role/{0}", GameData::PlayerAvatar.get());
    // An avatar without a picture clears the sprite instead of naming one that can't be found.
    AvatarImage->sprite = sprites::find(path) ? path : "";
}

void GameEditAvatarTool::ClickChildName(std::string pName) {
    if (pName == "AvatarBtn") AvatarPanel->show();
    else if (pName == "AvatarClose") AvatarPanel->hide();
}

void GameEditAvatarTool::ChangeAvatar(std::string pAvatar) {
    GameData::PlayerAvatar = pAvatar;
    AvatarPanel->hide();
    // Must follow the assignment above, because the picture is looked up from the stored avatar.
    SetAvatarImage();
}

void GameInputTextTool::onFirstFrame() {
    if (!NameText) NameText = node().find<TextField>();
    NameText->value = GameData::PlayerName.get();
    NameText->onEndEdit.add(this, &GameInputTextTool::OnEndEditEvent);
}

void GameInputTextTool::OnEndEditEvent(const std::string& pTxt) {
    // Trimming serves the test alone: " Ann " is stored with its spaces.
    if (!trimText(pTxt).empty()) GameData::PlayerName = pTxt;
}
