#pragma once
#include "engine/core/tween.h"
#include "engine/ui/widgets/layout.h"

class Choice;
class Toggle;

/// The chosen tab's ground with its words, or the knob of a switch. After a tap its `plate` glides home from where the
/// one before was seen. It is only drawn: layout and fingers find everything in its place at once.
class Mark : public Row {
public:
    SETTING(std::string, plate);  ///< the look that moves

    static Ref<Mark> shownBelow(const Node& node);
    void glideFrom(Mark& before);
    void paint(Canvas&, const Ground&) override;
    std::optional<Canvas::Bounds> window() const override;  ///< its words are seen on the plate only

private:
    void passAbove(const Choice& choice, const Toggle& own);

    Canvas::Bounds away{vec2(0), vec2(0)};  ///< of the plate's two corners, from home
    std::optional<Tween> glide;
    Ref<Widget> covered;     ///< the words that have stood in its place
    RefList<Widget> passed;  ///< words and badges of the other tabs, seen on the plate while it is there
};
