#pragma once
#include "engine/ui/canvas/canvas.h"

// Every colour, ground, kind of text and icon has its name in res/Styles.xml or a file that it includes, and nowhere
// else.

/// What lies under a widget decides the colours of its texts and icons.
struct Ground {
    Colour ink{0xFFFFFF}, second{0xA9C8E8}, outline{0x0B2748};
    bool outlined = true;
};

/// A rounded rectangle with all that may belong to it.
struct Look {
    Colour top, bottom, edgeColour, lipColour, shadowColour;
    float edge = 0, radius = 0, lip = 0, tail = 0, shadowDown = 0, shadowBlur = 0;
    bool filled = false;
    std::optional<Ground> ground;  ///< none: that of what lies below holds

    void paint(Canvas& canvas, glm::vec2 size, Fill fill) const;
};

struct TextKind {
    std::string colour;
    Font font = Font::Text;
    float size = 30;
    int outline = 0, drop = 0;
    bool second = false;  ///< takes the ground's quieter colour
};

/// "deep", "#0B2748", "#0B274880", or "deep/55" for 55 % of cover.
bool fromText(const std::string& text, Colour& value);

/// A name that the styles lack gives one message and something plain.
namespace styles {
bool load();  ///< reads Styles.xml; false when it is as it was, or unreadable
const Look& look(const std::string& name);
bool hasLook(const std::string& name);
const TextKind& text(const std::string& name);
Colour colour(const std::string& text);
char32_t icon(const std::string& name);  ///< its character in the icon font; 0 when there is none
unsigned generation();                   ///< changes with each load
}
