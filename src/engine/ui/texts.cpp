/*
 * Turns keys into words through one registered lookup, and counts each change of lookup or
 * language so that users can tell when their words may be stale.
 */
#include "engine/ui/texts.h"
#include "engine/ui/canvas/fonts.h"
#include <utility>

namespace {
unsigned changes = 0;

texts::Lookup& registered() {
    static texts::Lookup lookup;
    return lookup;
}
}

texts::Lookup texts::useLookup(Lookup lookup) {
    ++changes;
    return std::exchange(registered(), std::move(lookup));
}

void texts::setLanguage(const std::string& language) {
    fonts::setLanguage(language);
    ++changes;
}

std::string texts::of(const std::string& keyOrWords) {
    // Without a lookup, or for empty text, nothing is asked.
    return registered() && !keyOrWords.empty() ? registered()(keyOrWords).value_or(keyOrWords) : keyOrWords;
}

unsigned texts::generation() { return changes; }
