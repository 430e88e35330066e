/*
 * Turns text into tints, scaling the bytes of a `Colour` so that 255 becomes 1, and into blends by
 * name.
 */
#include "engine/space/tint.h"
#include "engine/space/choices.h"
#include "engine/ui/style.h"

bool fromText(const std::string& text, Tint& value) {
    Colour colour;
    if (!fromText(text, colour)) return false;
    value = glm::vec4(colour.value) / 255.f;
    return true;
}

bool fromText(const std::string& text, Blend& value) { return chooseByName(text, {"solid", "cover", "add"}, value); }
