#pragma once
#include "engine/engine.h"

/// Shows the player's picture and lets another be chosen.
class GameEditAvatarTool : public Component {
public:
    BIND(Image, AvatarImage);
    BIND(Node, AvatarPanel);

    void SetAvatarImage();
    void ClickChildName(std::string pName);
    void ChangeAvatar(std::string pAvatar);
    ACTIONS(ClickChildName, ChangeAvatar);

    void onFirstFrame() override;
};

/// Lets the player's name be edited in the field of its object. A blank name is not taken.
class GameInputTextTool : public Component {
public:
    BIND_OPTIONAL(TextField, NameText);

    void onFirstFrame() override;

private:
    void OnEndEditEvent(const std::string& pTxt);
};
