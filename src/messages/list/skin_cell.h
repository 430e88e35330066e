#pragma once
#include "framework/buttons/button.h"

/// One wallpaper of the phone in their picker.
class ComDialogSkinItem : public ZubCommButtonView {
public:
    static inline Event<> RefreshStateAc;  ///< another one has been chosen

    BIND(Widget, StateImage);
    BIND(Image, IconImage);
    BIND(Text, IndexText, NameText);
    BIND(Node, LockUi, ChosenMark);
    SETTING(std::vector<std::string>, StateSprites);  ///< looks: not chosen, chosen
    int SkinIndex = 0;

    static std::string Wallpaper(int skin) { return "_dialog/skin_" + std::to_string(skin); }
    static void openPicker();

    void onFirstFrame() override;
    void OnBtnClickEvent() override;

private:
    void UpdateState();
};
