#pragma once
#include "engine/draw/canvas.h"
#include <string>

// Every colour, ground, kind of text and icon has its name in res/Styles.xml, and nowhere else.

/// What lies under a widget decides the colours of its texts and icons.
struct Ground {
    Colour ink{0xFFFFFF}, second{0xA9C8E8}, outline{0x0B2748};
    bool outlined = true;
};
struct Look {
    Colour top, bottom, edgeColour, lipColour, shadowColour;
    float edge = 0, radius = 0, lip = 0, tail = 0, shadowDown = 0, shadowBlur = 0;
    bool filled = false, hasInk = false;
    Ground ground;
};
struct TextKind {
    std::string colour;
    Font font = Font::Text;
    float size = 30;
    int outline = 0, drop = 0;
    bool second = false, shrinks = false;
};

namespace styles {
void load(const std::string& xml);
const Look* look(const std::string& name);  ///< null when there is none
const TextKind& text(const std::string& name);
bool colour(const std::string& text, Colour& value);  ///< "deep", "#0B2748", "deep/55" for 55 % of cover
const std::string* icon(const std::string& name);     ///< null: write the name itself, in display letters
}
/// Texts by key in the language of the player. What is no key stands for itself.
namespace texts {
void load(const std::string& lines);
const std::string& of(const std::string& keyOrText);
}
