/// The questions that come before the game. They are plain screens, so the back key does not get past them, and each
/// `Create` gives null once its question has been answered.
#pragma once
#include "config/localization.h"
#include "framework/buttons/button.h"
#include "framework/popups/back_key.h"

/// Age and terms: the player ticks every box and accepts, or leaves.
class GameAgePpTosPopup : public Component {
public:
    static inline const Saved<int> accepted{"GameAgeAccept"};

    GameLanguage CurLanguage = GameLanguage::English;
    BIND_LIST(Toggle, AgeAcceptToggles);
    BIND_OPTIONAL(Toggle, AgeTotalToggle);  ///< ticks all at once
    BIND(Node, AcceptBtn_Enable, AcceptBtn_Disable);

    static Ref<GameAgePpTosPopup> Create();
    void ProcessAccept();
    void ProcessReject();
    ACTIONS(ProcessAccept, ProcessReject);

    void onFirstFrame() override;

private:
    void OnToggleChangeEvent();
    void OnTotalTogChange(bool on);
};

/// May partners use the player's data to choose ads?
class GamePersonalAdsPopup : public Component {
public:
    static inline const Saved<int> answered{"GamePersonalAdsPopup"};
    bool EnablePersonalAd = false;

    static Ref<GamePersonalAdsPopup> Create();
    void ProcessAllow();
    void ClosePopup();  ///< by itself it means no
    ACTIONS(ProcessAllow, ClosePopup);
};

/// Consent to the privacy policy alone, for stores that ask for this form.
class GamePolicyPopup : public Component {
public:
    static inline const Saved<int> agreed{"GamePolicyAgreed"};

    static Ref<GamePolicyPopup> Create();
    static void OpenPolicyPage();
    static void OpenServicePage() { OpenPolicyPage(); }  ///< one page holds both

    void ProcessAccept();
    void ProcessReject();
    ACTIONS(ProcessAccept, ProcessReject);
};

/// The notice behind the age rating of the loading screen.
class GameCADPAPopup : public Component, public IBackEventLister {
public:
    void onCreate() override { ZubBackEventService::AddListener(this); }
    void ClosePopup() { node().destroy(); }
    bool ProcessBackKeyEvent() override {
        ClosePopup();
        return true;
    }
    ACTIONS(ClosePopup);
};

enum class SystemBtnType { PrivacyPolicy, Service };
ENUM_NAMES(SystemBtnType, PrivacyPolicy, Service);

/// A key that opens the privacy policy or the terms in the browser.
class GameSystemServiceBtn : public ZubCommButtonView {
public:
    SETTING(SystemBtnType, m_CurBtnType, SystemBtnType::PrivacyPolicy);

    void OnBtnClickEvent() override;
};
