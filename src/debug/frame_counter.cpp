/*
 * Turns the time between two refreshes of the display into a rate and adds these up until the
 * interval is over. The mean then goes to the text, and sums and interval start again.
 */
#include "debug/frame_counter.h"
#include "engine/device/display.h"
#include <algorithm>
#include <array>

COMPONENT(ComFPSCounter);

namespace {
constexpr int highestRate = 300;
constexpr double roundingError = 1e-3;  // a steady 60 must not be cut to 59

// The texts for 0 to 300 are formatted once, on first use; rates beyond show the nearest end.
const std::string& textOfRate(int rate) {
    static const auto all = [] {
        std::array<std::string, highestRate + 1> made;
        for (int each = 0; each <= highestRate; ++each) made[each] = formatText("{0:D2}", each);
        return made;
    }();
    return all[std::clamp(rate, 0, highestRate)];
}
}

void ComFPSCounter::onFirstFrame() {
    _text = node().find<Text>();
    // Returns before subscribing, so `count` can rely on the text.
    if (!_text) return logs::warning(node().path() + ": the frame counter needs a text on its object");
    _timeLeft = UpdateInterval;
    Display::refreshed.add(this, &ComFPSCounter::count);
}

void ComFPSCounter::count(float seconds) {
    if (seconds <= 0) return;
    ++_framesDrawnInTheInterval;
    // At half speed, a sixtieth of a second counts as a rate of 30.
    _framesAccumulated += world().clocks.scale / seconds;
    _timeLeft -= seconds;
    if (_timeLeft > 0) return;
    // A mean of 59.9995 becomes 60.0005 and shows as 60.
    _text->text = textOfRate(truncateToInt(_framesAccumulated / _framesDrawnInTheInterval + roundingError));
    _framesAccumulated = _framesDrawnInTheInterval = 0;
    _timeLeft = UpdateInterval;
}
