#pragma once
#include "engine/data/enum_names.h"
#include "framework/buttons/small_buttons.h"
#include "framework/widgets/numbers.h"

/// The switches for the player's data. That for personal ads holds at once; the two for sharing hold when saved, and
/// turning one of those off is confirmed first.
class GamePPInfoPanel : public Component {
public:
    BIND(ComToggle, Toggle_PersonAd, Toggle_Ad, Toggle_Sup);
    BIND(Node, PPInfoPanel, AskPanel);  ///< the two switches for sharing; the question

    void openPanel();
    void ProcessSave();
    void ForceSave();
    void ClosePanel();  ///< keeps what was turned on, and forgets what was turned off
    ACTIONS(openPanel, ProcessSave, ForceSave, ClosePanel);

    void onFirstFrame() override;

private:
    void InitPanel();
    void hidePanels();
};

/// A key that switches personalised ads on and off.
class GameAdSetToggle : public SwitchButton {
public:
    static inline const Saved<bool> personalized{"ComEnablePersonalizedAds", true};

    bool isOn() const override { return personalized; }
    void OnBtnClickEvent() override;
};

enum class PermissionSetType { Location = 10, Album = 20, PhoneState = 30, Storage = 40 };
ENUM_NAMES(PermissionSetType, Location, Album, PhoneState, Storage);

/// A key to the game's page in the settings of the system.
class GamePermissionSet : public ZubCommButtonView {
public:
    static inline Event<std::string> OpenAppSetting;  ///< the app's id; a platform that has such a page listens
    SETTING(PermissionSetType, SelfPermission, PermissionSetType::Location);

    void onFirstFrame() override;
    void OnBtnClickEvent() override;
};

/// Android's permissions. The answers are events of the hub; on other platforms nothing is asked or granted.
struct ZubPermissionHandler {
    static void RequestPermission(const std::string& pPermisson);
    static void RequestPermission(const std::vector<std::string>& pPermissons);
    static bool IsPermissionGranted(const std::string& pPermission);
};
