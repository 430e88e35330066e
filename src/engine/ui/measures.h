#pragma once
#include "engine/core/fields.h"
#include "engine/ui/canvas/canvas.h"

// The values with which templates lay widgets out. All in canvas units.

/// "240" is fixed, "240+" the least, "*" what the others leave, "fit" no more than the content needs.
struct Length {
    enum Kind { own, fixed, least, rest, fit } kind = own;
    float units = 0;

    Length() = default;
    Length(Kind kind, float units = 0) : kind(kind), units(units) {}
    Length(float units) : kind(fixed), units(units) {}  ///< so that code may say `bar->w = 240`
};

/// "top right", "left", "middle": -1, 0 or 1 along each axis, y down.
struct Pin {
    bool set = false;
    int x = 0, y = 0;

    vec2 share() const { return vec2(x + 1, y + 1) / 2.f; }  ///< of the free room that lies before
};

/// "24", "24 12" (across, down), or all four.
struct Insets {
    float left = 0, top = 0, right = 0, bottom = 0;

    vec2 corner() const { return {left, top}; }
    vec2 both() const { return {left + right, top + bottom}; }
    Insets operator+(const Insets& other) const {
        return {left + other.left, top + other.top, right + other.right, bottom + other.bottom};
    }
};

/// A height among the screens, or none.
struct Order : std::optional<int> {
    using optional::optional;
};

bool fromText(const std::string& text, Length& value);
bool fromText(const std::string& text, Pin& value);
bool fromText(const std::string& text, Insets& value);
bool fromText(const std::string& text, FillFrom& value);
bool fromText(const std::string& text, Order& value);
