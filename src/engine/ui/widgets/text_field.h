#pragma once
#include "engine/ui/pointer.h"
#include "engine/ui/widgets/text.h"

/// One line that the player types. A tap begins; the enter key or a touch elsewhere ends. `<Field>` gives it its look.
class TextField : public Component, public PointerListener {
public:
    SETTING(std::string, value);
    SETTING(int, longest, 24);  ///< in characters
    SETTING(bool, numbers);     ///< takes only digits, a minus and a point
    BIND(Text, Typed);
    BIND_OPTIONAL(Node, Empty);  ///< shown while there is nothing
    BIND_OPTIONAL(Widget, Caret);
    Event<std::string> onChange, onEndEdit;
    std::string draft;  ///< what an input method still holds: seen, but no part of the value

    void edit();
    bool editing() const;
    void take(const std::string& typed);
    void keepDraft();  ///< as if it had been typed
    static void leaveUnless(const Node* touched);

    void onCreate() override { showValue(); }
    void onFrame() override { showValue(); }
    void onHide() override;
    void onPointerUp(const Pointer&) override;

private:
    std::string with(const std::string& typed) const;
    void showValue();
};

namespace ui {
/// The way in for a keyboard, heard at the start of the next frame: "\b" erases, "\n" ends.
void type(const std::string& typed);
/// What an input method holds of a Chinese, Japanese or Korean word until it types it; each call replaces the last.
void draft(const std::string& words);
TextField* typing();  ///< the field that wants the keys
}
