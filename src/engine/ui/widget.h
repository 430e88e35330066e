#pragma once
#include "engine/core/event.h"
#include "engine/core/tween.h"
#include "engine/ui/measures.h"
#include "engine/ui/style.h"

/// A rectangle of the interface: plain data that layout, drawing and touches read. By itself it lays its children over
/// one another. Its node's `position` is the way from where layout puts it (x right, y up), so that home is always 0.
/// A widget is the first component of its node. Nodes without one are looked through.
class Widget : public Component {
public:
    // Size and place
    SETTING(Length, w);
    SETTING(Length, h);
    SETTING(Pin, pin);        ///< leaves the flow and sticks to that side or corner
    SETTING(vec2, in);        ///< ... this far inwards
    SETTING(Pin, pivot);      ///< about which it grows and turns; otherwise its middle
    SETTING(Insets, margin);  ///< taken off the room that layout gives it
    /// While set, layout puts the pivot on the place that this answers: for bubbles over things in the scene.
    std::function<vec2()> follows;

    // Its children
    SETTING(Insets, pad);
    SETTING(float, gap);
    SETTING(Pin, side);          ///< where they go when there is room left
    SETTING(bool, safe);         ///< they keep clear of notches and rounded corners
    SETTING(float, art);         ///< they are drawn on a field this wide, then scaled to the widget
    SETTING(bool, clips);        ///< what hangs out is cut off
    SETTING(bool, keepsPlaces);  ///< those that have a place stay there, whatever comes or goes

    // Drawing. `alpha`, `tint` and `grey` hold for everything inside as well.
    SETTING(std::string, look);
    SETTING(float, fill, 1);  ///< share of the look or picture that is drawn
    SETTING(FillFrom, fills);
    SETTING(float, alpha, 1);  ///< at 0 it still takes touches
    SETTING(Colour, tint);
    SETTING(bool, grey);
    SETTING(int, layer);  ///< among its siblings: higher ones lie on top
    /// Lifts it out of what holds it, to this height among all screens. Screens over a scene have 0, popups 10.
    SETTING(Order, order);
    int arrival = 0;  ///< within one `order` a later arrival lies on top, with all inside, wherever it hangs
    SETTING(std::string, enter);  ///< pop, rows, pulse, bob; top, bottom, left or right: from outside

    // Touches
    SETTING(bool, takesInput, true);  ///< false: touches fall through, also for everything inside
    SETTING(bool, blocks);            ///< stops touches though it has no look

    vec2 corner{0}, extent{0};  ///< from layout: upper left corner in the widget above, y down, and size

    Widget();
    ~Widget() override;
    static Widget* of(const Node& node) { return dynamic_cast<Widget*>(node.firstPart()); }
    static const std::vector<Widget*>& all();  ///< that exist, in no order
    Widget* above() const;                     ///< null for a screen
    std::vector<Widget*> inside() const;       ///< those shown now that have no `order` of their own, lowest first
    int drawOrder() const;                     ///< its own `order`, or that of what holds it
    void onShow() override;

    // For widgets that lay out or draw in a new way.
    virtual float contentWidth();  ///< what the content needs when it has all the room
    /// The height that the content needs in a width; with `put` it is placed too. Without, `height` is negative.
    virtual float arrange(float width, float height, bool put);
    virtual void paint(Canvas&, const Ground&) {}
    virtual bool takesSide() const { return false; }  ///< from the widget above
    virtual bool shrinks() const { return true; }     ///< when a row is too narrow
    /// In its own units: outside of this, nothing inside is seen or touched.
    virtual std::optional<Canvas::Bounds> window() const;

    // Layout, called from above: first `gather` for the whole screen, then `place`.
    void gather(const Node* evenIfHidden = nullptr);
    float wanted() const;  ///< width
    float heightIn(float width);
    void place(vec2 corner, vec2 extent);
    bool placed() const;  ///< layout has seen it on a screen of this size

    Canvas::Pose poseIn(const Canvas::Pose& outer) const;  ///< from its own units to those of `outer`
    Canvas::Pose poseInside(Canvas::Pose own) const;       ///< the same for its children

protected:
    vec2 sideShare() const;  ///< of the free room that lies before the children
    Insets padding() const;  ///< with the safe area
    float widthInRow() const;
    float arrangeInRow(float width, float height, bool put);
    float arrangeInColumn(float width, float height, bool put);

    std::vector<Widget*> flow;  ///< the children that are not pinned; valid only while layout works

private:
    void gatherBelow(const Node& parent, const Node* evenIfHidden);
    void placePinned(vec2 room);
    void enterRows();

    std::vector<Widget*> pinned;
    float naturalWidth = 0, knownWidth = -1, knownHeight = 0;
    vec2 placedOn{0};
    bool heldInPlace = false;
    size_t slot;  // in `all`
    std::optional<Tween> endlessMotion;
};

Tween fadeTo(Widget* widget, float alpha, float seconds, Ease ease = Ease::linear);
Tween fillTo(Widget* widget, float fill, float seconds, Ease ease = Ease::linear);
