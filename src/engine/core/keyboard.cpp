/*
 * Queues key changes in the world's input, so that they act when that queue is run and not at the
 * moment of the call.
 */
#include "engine/core/keyboard.h"
#include "engine/core/world.h"
#include <cctype>
#include <map>

bool fromText(const std::string& text, KeyCode& value) {
    using enum KeyCode;
    static const std::map<std::string, KeyCode> named = {{"back", back}, {"left", left},           {"right", right},
                                                         {"up", up},     {"down", down},           {"enter", enter},
                                                         {"tab", tab},   {"backspace", backspace}, {"space", space}};
    // Names come first; otherwise a single lower-case letter or digit stands for itself, so "a"
    // fits and "A" does not.
    if (auto found = named.find(text); found != named.end()) value = found->second;
    else if (text.size() == 1 && (std::islower(text[0]) || std::isdigit(text[0]))) value = KeyCode(text[0]);
    else return false;
    return true;
}

void Keyboard::press(KeyCode key) {
    world().input.push_back([this, key] {
        down[size_t(key)] = fresh[size_t(key)] = true;
        onPress(key);
    });
}

void Keyboard::release(KeyCode key) {
    world().input.push_back([this, key] { down[size_t(key)] = false; });
}

void Keyboard::tap(KeyCode key) {
    press(key);
    // A release clears only `down`, so after a tap the key can read as pressed() though no longer
    // held().
    release(key);
}
