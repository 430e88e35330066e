#pragma once
#include "framework/popups/popup.h"

/// Asks yes or no, and answers exactly once: when it has closed, or at the latest when it is destroyed.
class ZubConfirmPopup : public ZubPopupBase {
public:
    BIND(Text, TipsTxt, BackBtnTxt, OKBtnTxt);  ///< the question, the key for no, the key for yes
    Event<bool> resAc;
    Event<int> ClickBtnAc;
    bool confirmed = false;
    int ClickResult = 0;  ///< 1 yes, -1 no, 0 closed in another way

    static Ref<ZubConfirmPopup> ShowPop(const std::string& pPrefab = "ZubConfirmPopup", bool pNoParent = false);

    void ClickChildBtn(std::string pName) override;
    void DestroyPopup() override;
    void onDestroy() override;

    void answerAndClose(std::string name);  ///< what the templates bind to both keys
    ACTIONS(answerAndClose);

private:
    void report();
    bool reported = false;
};

/// A question for a routine. The texts are keys or words; the popup goes with whoever asks. Its heading is "Leave
/// now?", so any other question brings a template with its own.
///     Question leave("scene_buycar_tip_back_title", "scene_buycar_tip_back_yes", "scene_buycar_tip_back_no");
///     co_await leave.answered();
///     if (leave.confirmed()) ...
class Question {
public:
    explicit Question(const std::string& text, const std::string& yes = "ui_key_yes",
                      const std::string& no = "ui_key_no", const std::string& path = "_Popup/ComDialogLeavePopup");
    Question(const Question&) = delete;
    ~Question();
    Wait answered() const { return gone(popup); }
    bool confirmed() const { return *result; }

private:
    Ref<ZubConfirmPopup> popup;
    std::shared_ptr<bool> result = std::make_shared<bool>(false);
};
