#pragma once
#include "framework/guide/guide_popup.h"
#include "framework/widgets/effects.h"

/// A guide who breathes and blinks, and whose mouth moves unless `IsIdle`. Beside the picture of its `Image` lie
/// PATH_talk and PATH_blink.
class GuideFigure : public Component {
public:
    bool IsIdle = true;
    std::string mood;  ///< "_worried": the three pictures of that ending take their place

    void onCreate() override;
    void onFrame() override;

private:
    Ref<Image> image;
    std::string resting;
};

/// A guide slides in and types lines that the player taps through; after the last it closes by itself.
///     auto speech = GameDialogPopup::say({"txt_ftue_dialog_10030"});
///     co_await speech->heldAt(1);                                   // the line is read and tapped
///     co_await speech->ShowHandTip(ui::placeOf(BuyBtn), {0, 0}, 120);
///     speech->WaitDialog = -1;
///     co_await gone(speech);
class GameDialogPopup : public GuidePopup {
public:
    static constexpr const char* pip = "role_1000100";
    static constexpr const char* granny = "role_1000200";
    enum State { typing, waitingForTap, tapped };

    BIND(Node, BottomRoot, RoleRoot, DialogRoot);  ///< callers may move them
    BIND(Image, RoleImage);
    BIND_LIST(GuideFigure, RoleUis);
    BIND(Text, DialogText, RoleName);
    BIND(Widget, TipCanvas, BgBtn, RaceMark);
    SETTING(bool, UseAnim2D, true);
    SETTING(std::vector<std::string>, worriedLines);  ///< numbers of the lines that Pip says with that face
    SETTING(std::vector<std::string>, proudLines);
    SETTING(float, RoleShowPosX);
    SETTING(float, RoleHidePosX, -650);

    std::vector<std::string> DialogContents;  ///< lines still to show; the first is the current one
    int CurState = -1;                        ///< a `State`
    int CurDialog = 0;                        ///< lines begun so far
    int WaitDialog = -1;                      ///< it stays on this line after the tap, until this changes
    int ShouldStay = -1;                      ///< positive: becomes 0 after the last line, and it stays while it is 0
    bool UseMultiLanguage = true;
    std::string CarId;  ///< whose name stands for "XXX"
    std::string DialogPlace;
    float BgCanvasAlpha = 1;
    bool HandClicked = false;

    /// Opens it and calls `SetConfig`; the lines are keys of the texts.
    static Ref<GameDialogPopup> say(std::vector<std::string> lines, const std::string& place = "",
                                    const std::string& role = pip, float veil = 1);
    void SetConfig(const std::string& pRole, const std::string& pPlace, std::vector<std::string> pContents,
                   bool pUseMultiLang, float pBgAlpha);
    Wait heldAt(int line);  ///< sets `WaitDialog`, and waits until that line is tapped
    /// Opens the veil around the target and points at it, until the player taps there.
    Routine ShowHandTip(GuideTarget pTarget, vec2 pHandOffset, float pRadius);
    Routine spotlight(GuideTarget target, float handOffset, float radius);  ///< the same, and the card makes way for it
    void standAt(std::function<float()> centre);  ///< of the card, from the middle of the screen, y up

    void ProcessStart() override;
    void ClickChildBtn(std::string pName) override;

private:
    void makeRoom(const GuideTarget& target, float radius) override;
    float floorFor(const GuideTarget& target) const override;
    Routine playLines();
    Routine typeLine();
    float wayToClear(const GuideTarget& target, float radius) const;
    std::string moodOf(const std::string& line) const;
    std::string wordsOf(const std::string& line) const;

    float aside = 0;  ///< how far the card has made way for a light
    Ref<GuideFigure> RoleAnim;
    Ref<TextWriterTool> WriteTool;
};
