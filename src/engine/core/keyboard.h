#pragma once
#include "engine/core/event.h"
#include <bitset>

/// `back` is the phone's back key, Escape on a keyboard. Letters and digits are their own lower-case character:
/// `KeyCode('1')`.
enum class KeyCode : unsigned char { back = 128, left, right, up, down, enter, backspace, tab, space = ' ' };
bool fromText(const std::string& text, KeyCode& value);  ///< "left", "back", "1"

/// The keys, as of the start of this frame. Locks on touches do not reach them.
class Keyboard {
public:
    bool held(KeyCode key) const { return down[size_t(key)]; }
    bool pressed(KeyCode key) const { return fresh[size_t(key)]; }  ///< went down in this frame
    Event<KeyCode> onPress;

    // For windows, scripts and tests. They take effect at the start of the next frame.
    void press(KeyCode key);
    void release(KeyCode key);
    void tap(KeyCode key);

private:
    friend class World;
    std::bitset<256> down, fresh;
};
