#pragma once
#include "engine/engine.h"

/// Sides as flags. In a template: "Top|Bottom".
enum class FitMode { Left = 1, Right = 2, Top = 4, Bottom = 8, All = 15 };
bool fromText(const std::string& text, FitMode& value);

/// Draws chosen sides of a full-screen panel in to the safe area. For all four sides of what lies inside a widget,
/// `safe="true"` is enough.
class ZubIphoneXAdaptor : public Component {
public:
    static constexpr float SAFE_AREA_ASPECT = 1.7977529f;  ///< longer screens get a notch on Android and with --dev
    /// The safe area of such a screen in shares of it, upright and lying.
    static constexpr glm::vec4 NSA_iPhoneX[] = {{0, 0.048029557f, 1, 0.9039409f},
                                                {0.048029557f, 0.061333332f, 0.9039409f, 0.93866664f}};
    SETTING(FitMode, _fitMode, FitMode::All);
    glm::vec4 LastSafeArea{0};

    void Refresh();
    static glm::vec4 GetSafeArea();  ///< x, y, width and height in pixels, from the lower left corner
    void ApplySafeArea(glm::vec4 r);
    bool MatchFitMode(FitMode fitMode) const { return (int(_fitMode) & int(fitMode)) == int(fitMode); }

    void onCreate() override { Refresh(); }
    void onFrame() override { Refresh(); }  // a window may be resized at any time
};

enum class AdjustAxis { None = 0, Width = 1, Height = 2, All = 100 };
bool fromText(const std::string& text, AdjustAxis& value);

/// Whenever its own widget changes size, gives another one the size of a third, or of its own.
class ComRectTransAdjust : public Component {
public:
    BIND_OPTIONAL(Widget, TartgetRect, FromRect);
    SETTING(AdjustAxis, AdjustType);
    SETTING(vec2, SizeOffset);

    void onLateFrame() override;

private:
    vec2 knownSize{-1};
};

/// Lets the list on its node rest on whole pages, once `InitScroll` was called. A drag that ends far from every page
/// goes back to the one that it came from; `snaps` alone would take the nearest.
class ZubScrollRectHelper : public Component, public PointerListener {
public:
    Event<int> curItemChangeAc;
    int maxIndex = 10;

    void InitScroll(int pIndex);
    void MovePos(int pIndex);  ///< by so many pages
    void CalculatePos();
    int getCurIndex() const { return curIndex; }

    void onDragBegin(const Pointer&) override { checkSpeed = false; }
    void onDragEnd(const Pointer&) override;
    void onFrame() override;

private:
    void glide();

    Ref<Slides> scrollRect;
    float curPos = 0, glidingAt = 0;  ///< as `Slides::scrolled`
    int curIndex = 0;
    bool checkSpeed = false;  ///< on its way to `curPos`
};

/// Draws nothing and catches touches.
class ZubUiMarkRaycast : public TouchArea {};
