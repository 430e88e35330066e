#pragma once
#include "engine/core/curve.h"
#include "engine/engine.h"

/// One wheel of an odometer: `<Digit/>`. Two columns of ten digits take turns in passing its window.
class ComNumberScroll : public Component {
public:
    BIND(Node, GroupRoot);  ///< its height selects the digit in view
    BIND_LIST(Node, NumberGroups);
    SETTING(float, OffsetSpace, 50);
    SETTING(float, GroupLength, 1000);
    SETTING(float, NumberUiLength, 100);
    SETTING(int, CircleAmount, 3);  ///< whole turns before it settles
    SETTING(Curve, AnimCurve, Curve{{{0, 0}, {1, 1}}});
    SETTING(float, AnimTime, 2);
    int TargetNumber = 0;

    void InitNumber(int pNumber);  ///< shows it at once
    void SetFinalNumber(int pNumber, float pTime);
    void TestNumber(int pNumber) { SetFinalNumber(pNumber, AnimTime); }

    void onCreate() override;

private:
    void stackGroups();
    void rollTo(float height);
};

/// Makes the text on its node count to each new value.
class TextAnim : public Component {
public:
    void PlayTextAnim(float to, float time, const std::string& format = "");
    void SetText(const std::string& text);  ///< the next count starts from 0

private:
    std::optional<Tween> m_Ltd;
    float m_LastTo = 0;
};

/// A bar and its percentage: `<ProgressBar/>`.
class GameProgressBar : public Component {
public:
    BIND_OPTIONAL(Text, InfoText, ProgressText);
    BIND_OPTIONAL(Widget, ProgressFillImage);
    float FillPercent = 0;  ///< 0 to 1

    void SetProgress(float pValue);
    void SetBarVisible(bool pVisible) { node().show(pVisible); }
};

/// Minutes and seconds; whole hours are not shown.
class GameCountDown : public Component {
public:
    BIND(Text, CountDownText);

    void SetCountDown(float pCountDown);
    void SetCountDownVisible(bool pVisible) { node().show(pVisible); }
};

/// A number that floats away and is gone. Its creator fills `PriceTxt` and then places it.
class ComReducingAnim : public Component {
public:
    BIND(Text, PriceTxt);
    SETTING(float, rise, 90);  ///< canvas units; below 0 it falls
    SETTING(float, life, 1);   ///< seconds

    static Ref<ComReducingAnim> Create(Node* parent, const std::string& path = "ComReducingAnim");
    void Init();               ///< its life begins
    void startAt(vec2 place);  ///< or beside it, so that the whole way lies on the screen, below the bars

    void onCreate() override;
};

/// A switch with one part for on and one for off.
class ComToggle : public Component {
public:
    BIND_OPTIONAL(Node, OnUi, OffUi);
    SETTING(bool, IsOn);

    Ref<Toggle> SelfToggle() const { return node().find<Toggle>(); }
    void SetOnOff(bool pValue);  ///< tells no listener of the toggle

    void onFirstFrame() override { SetOnOff(IsOn); }
};
