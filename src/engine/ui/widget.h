#pragma once
#include "engine/core/event.h"
#include "engine/core/template.h"
#include "engine/core/tween.h"
#include "engine/ui/style.h"

struct Length {
    enum { own, fixed, least, rest, fit } kind = own;
    float units = 0;
};  ///< "240", "240+", "*", "fit" or not given
struct Pin {
    bool set = false;
    int x = 0, y = 0;
};  ///< "top right": -1, 0 or 1 along each axis
struct Insets {
    float left = 0, top = 0, right = 0, bottom = 0;
};  ///< "24", "24 12" (across, down) or four
bool fromText(const std::string& text, Length& value);
bool fromText(const std::string& text, Pin& value);
bool fromText(const std::string& text, Insets& value);

/// A rectangle of the interface: plain data that layout, drawing and touches read. By itself it lays its children over
/// one another. Its node's `position` is the way from where layout puts it (x right, y up), so that home is always 0.
class Widget : public Component {
public:
    SETTING(Length, w);
    SETTING(Length, h);
    SETTING(Pin, pin);  ///< leaves the flow and sticks to that side or corner
    SETTING(vec2, in);  ///< ... this far inwards
    SETTING(Insets, pad);
    SETTING(float, gap);
    SETTING(Pin, side);  ///< where the children go when there is room left
    SETTING(std::string, look);
    SETTING(float, fill, 1);          ///< share of the look that is drawn, from the left
    SETTING(float, alpha, 1);         ///< at 0 it still takes touches
    SETTING(bool, takesInput, true);  ///< false: touches fall through, also for everything inside
    SETTING(bool, grey);
    SETTING(bool, safe);          ///< keeps clear of notches and rounded corners
    SETTING(float, art);          ///< the content is drawn on a field this wide, then scaled to the widget
    SETTING(std::string, enter);  ///< pop, rows, pulse; top, bottom, left or right: from outside
    SETTING(int, layer);          ///< among its siblings: higher ones lie on top

    vec2 corner{0}, extent{0};  ///< upper left corner in the parent, y down; from layout

    static Widget* of(const Node& node) { return dynamic_cast<Widget*>(node.firstPart()); }
    void onShow() override;

    // Layout. `arrange` works out the height that the content needs in a width; with `put` it places the content too.
    void gather();
    virtual float contentWidth();
    virtual float arrange(float width, float height, bool put);
    std::vector<Widget*> flow() const;  ///< those that are not pinned
    float wanted() const {
        return w.kind == Length::fixed ? w.units : w.kind == Length::least ? std::max(w.units, natural) : natural;
    }
    float heightIn(float width);
    void place(vec2 corner, vec2 extent);
    vec2 sideNow() const;  ///< share of the room before them
    virtual bool takesSide() const { return false; }
    virtual bool shrinks() const { return true; }  ///< when a row is too narrow
    virtual void paint(Canvas&, const Ground&) {}
    Canvas::Pose poseIn(const Canvas::Pose& outer) const;

protected:
    Insets edges;                 ///< of the safe area
    std::vector<Widget*> inside;  ///< shown children, while layout works

private:
    float natural = 0, knownWidth = -1, knownHeight = 0;
};

class Box : public Widget {};
class Row : public Widget {
public:
    Row() { gap = 16; }
    bool takesSide() const override { return true; }
    float contentWidth() override;
    float arrange(float width, float height, bool put) override;

protected:
    float shift = 0;  ///< of the children, to the left
};
class Column : public Widget {
public:
    bool takesSide() const override { return true; }
    float arrange(float width, float height, bool put) override;

protected:
    float shift = 0;  ///< of the children, upwards
};
/// As many columns as fit with cells at least this wide. Without `cell`, a row that goes on in the next line.
class Grid : public Widget {
public:
    bool takesSide() const override { return true; }
    SETTING(float, cell);
    Grid() { gap = 16; }
    float contentWidth() override;
    float arrange(float width, float height, bool put) override;
};
/// What moves under the finger, up and down or `across`.
class Slides {
public:
    explicit Slides(bool across) : across(across) {}
    virtual ~Slides() = default;
    void hold(bool now) { held = now; }
    void drag(vec2 way) { speed = -(across ? way.x : way.y), scrolled += speed; }
    void scrollTo(float to) { scrolled = to, speed = 0; }
    const bool across;

protected:
    void glide();  ///< each frame: runs out, and springs back from beyond the ends
    float scrolled = 0, speed = 0, most = 0;
    bool held = false;
};
/// A column that takes the height that is left.
class Scroll : public Column, public Slides {
public:
    Scroll() : Slides(false) { h.kind = Length::rest, side = {true, 0, -1}; }
    float arrange(float width, float height, bool put) override;
    void onFrame() override { glide(); }
};
/// A row that may be longer than the screen is wide.
class Strip : public Row, public Slides {
public:
    Strip() : Slides(true) {}
    float arrange(float width, float height, bool put) override;
    void onFrame() override { glide(); }
};

class Text : public Widget {
public:
    bool takesSide() const override { return true; }
    SETTING(std::string, text);  ///< a key of the texts, or words
    SETTING(std::string, with);  ///< for {0}, {1}, between bars
    SETTING(std::string, kind, "body");
    SETTING(float, size);  ///< 0: that of the kind
    SETTING(std::string, colour);
    SETTING(bool, capitals);
    int letters = -1;  ///< how many are shown, when not all; for typewriters
    float contentWidth() override;
    float arrange(float width, float height, bool put) override;
    void paint(Canvas&, const Ground&) override;
    bool fits() const { return widest <= shapedWidth + 1; }  ///< false: cut nowhere, but it hangs out
    float sizeNow() const { return size > 0 ? size : styles::text(kind).size; }

private:
    struct Piece {
        std::string text, colour;
        float size = 0, x = 0, width = 0;
        bool breaks = false;
    };
    void shape(float width);
    std::vector<std::vector<Piece>> lines;
    std::string shapedText;
    float shapedWidth = -1, shapedSize = 0, shownSize = 0, widest = 0;
};
class Icon : public Widget {
public:
    SETTING(std::string, is);
    SETTING(float, size);          ///< 0: goes with the text beside it
    SETTING(std::string, colour);  ///< one, or two from top to bottom
    SETTING(int, outline);
    SETTING(std::string, under);  ///< colour of a copy 3 lower; the icon then shines at the top
    float contentWidth() override;
    float arrange(float, float, bool) override { return size; }
    bool shrinks() const override { return false; }
    void paint(Canvas&, const Ground&) override;
};
class Stars : public Widget {
public:
    SETTING(int, lit);
    SETTING(int, of, 5);
    SETTING(float, size, 44);
    float contentWidth() override { return size * (1.3f * of - 0.3f); }
    float arrange(float, float, bool) override { return size; }
    void paint(Canvas&, const Ground&) override;
};
class Image : public Widget {
public:
    SETTING(std::string, sprite);
    SETTING(float, round);
    void paint(Canvas&, const Ground&) override;
};
/// `fill` of a circle, clockwise.
class Ring : public Widget {
public:
    SETTING(float, thick, 34);
    SETTING(std::string, colour, "lit");
    SETTING(bool, left);   ///< the other way round
    SETTING(bool, rides);  ///< its children sit on the end, not in the middle
    float arrange(float width, float height, bool put) override;
    void paint(Canvas&, const Ground&) override;
};

/// Little coloured papers that flutter down inside.
class Confetti : public Widget {
public:
    SETTING(int, count, 46);
    void paint(Canvas&, const Ground&) override;
};

/// Takes touches. `press` calls an action of the nearest component above that has it, with `argument` or the node's
/// name.
class Touchable : public Component {
public:
    SETTING(std::string, press);
    SETTING(std::string, argument);
    SETTING(float, grows, 1.1f);  ///< while pressed
    SETTING(bool, locked);        ///< looks disabled; what a tap does is up to the action
    Event<> onTap;
    Event<bool> onHold;  ///< a finger comes or goes
    Event<vec2> onDrag;  ///< way of the finger since the last frame, y up
    virtual void tap();
    void pressed(bool down);
};
/// Shows its part "On" or "Off". A tap changes it; below a `Choice` only one is on.
class Toggle : public Touchable {
public:
    SETTING(bool, on);
    SETTING(std::string, shows);  ///< a part of the screen that is there while this is on
    BIND_OPTIONAL(Node, On, Off);
    Event<bool> onChange;
    void set(bool next);
    void tap() override;
    void onCreate() override { set(on); }
};
class Choice : public Component {
public:
    void onCreate() override;  ///< without any `on`, the first is
    Event<int> onChange;
    void choose(Toggle*);
};

struct ScreenSize {
    vec2 pixels{768, 1366}, size{768, 1366};
    Insets safe;
    float scale = 1;
};
namespace ui {
ScreenSize& screen();
void setScreen(vec2 pixels, Insets safeInPixels = {});  ///< the canvas is at least 768 x 1366 and grows one way
void layout();
bool reload();  ///< styles and templates that changed on disk; true when something did
void draw(Canvas& canvas);
Widget* hit(vec2 point);  ///< topmost thing that takes a touch there, in canvas units from the upper left
Touchable* touched(vec2 point);
vec2 middleOf(const Widget&);                       ///< on the canvas
void finger(vec2 point, bool down, int which = 0);  ///< call for each change; works out taps and drags
extern float (*textWidth)(const std::string&, Font, float size);
extern const Texture* (*sprite)(const std::string&);
}
Tween fadeTo(Widget*, float alpha, float seconds, Ease = Ease::linear);
/// Counts from one number to another; `format` as in formatText.
Tween countTo(Text*, float from, float to, const std::string& format = "{0:F0}", float seconds = 0.6f);
