#pragma once
#include "engine/ui/pointer.h"

/// What moves under the finger: runs out when let go, and springs back from beyond its ends.
class Slides : public Widget, public PointerListener {
public:
    SETTING(bool, scrolls, true);  ///< false: fingers do not move it, code still does
    SETTING(bool, inertia, true);
    SETTING(bool, snaps);  ///< comes to rest with one child in the middle
    Event<int> onSnap;     ///< the child in the middle is another one now

    const bool across;
    float scrolled = 0;   ///< units from the start
    float velocity = 0;   ///< units a second
    float seenSpeed = 0;  ///< the same without a sign; it fades where a list stops at its end, as eyes follow late

    float range() const { return most - least; }  ///< 0 when all is in sight
    float share() const;                          ///< 0 at the start (top or left), 1 at the end
    int page() const;                             ///< the child nearest to the middle
    int pages() const { return int(stops.size()); }
    float stopOf(int child) const;  ///< the `scrolled` that has it in the middle
    bool held() const { return underFinger; }

    // These hold from the next layout on, so they may follow at once upon new children. Without `glide` it jumps.
    void scrollTo(float units, bool glide = false);
    void scrollToShare(float share, bool glide = false);
    void scrollToPage(int child, bool glide = false);    ///< into the middle, as far as the ends allow
    void reveal(const Node* inner, bool glide = false);  ///< the same for anything inside
    static constexpr float unitsPerNotch = 90;
    void nudge(float units);  ///< as a mouse wheel does

    void onFrame() override;
    void onPointerDown(const Pointer&) override;
    void onDragBegin(const Pointer&) override;
    void onDrag(const Pointer&) override;
    void onDragEnd(const Pointer&) override;
    bool takesSide() const override { return true; }
    std::optional<Canvas::Bounds> window() const override;

protected:
    explicit Slides(bool across) : across(across) {}
    void shiftChildren(float contentLength, float viewLength);

private:
    int axis() const { return across ? 0 : 1; }
    int pageNear(float units) const;
    int pagesFor(float units);
    void runOut();

    float least = 0, most = 0;
    std::vector<float> stops;         // one for each child
    std::function<float()> askedFor;  // waits for layout
    bool glidesThere = false;
    std::optional<float> goal;
    bool underFinger = false;
    int toldPage = 0, pageAtDrag = 0;
    float pushed = 0;  // pages that the wheel has not turned yet
};

/// A column that takes the height that is left.
class Scroll : public Slides {
public:
    Scroll();
    float arrange(float width, float height, bool put) override;
};

/// A row that may be longer than the screen is wide.
class Strip : public Slides {
public:
    Strip() : Slides(true) { gap = 16; }
    float contentWidth() override { return widthInRow(); }
    float arrange(float width, float height, bool put) override;
};
