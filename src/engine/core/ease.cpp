/*
 * Bends a share of time by a chosen easing, and finds easings by name. Each family supplies only
 * its "in" curve; the number of an `Ease` gives family and form, and `eased` mirrors the curve for
 * the other forms. Linear and shake stand outside the table, so they must be dealt with before
 * `familyOf` is asked.
 */
#include "engine/core/ease.h"
#include <cmath>
#include <numbers>

namespace {
constexpr float pi = std::numbers::pi_v<float>;

float bounceIn(float share) {
    // Counts back from the landing, so the tallest arc comes last. The arcs meet at height zero,
    // at falls of 1, 2 and 2.5. A share of 0.6 gives a fall of 1.1 and a height of 0.25 - 0.16 =
    // 0.09.
    float fall = 2.75f * (1 - share);
    auto arc = [fall](float middle, float height) { return height - (fall - middle) * (fall - middle); };
    if (fall < 1) return arc(0, 1);
    if (fall < 2) return arc(1.5f, 1 / 4.0f);
    return fall < 2.5f ? arc(2.25f, 1 / 16.0f) : arc(2.625f, 1 / 64.0f);
}

/// In the order of `Ease`, where each family stands three times. The "out" and "in-out" forms mirror the "in" form.
struct Family {
    const char* name;
    float (*in)(float);
};
constexpr Family families[] = {
    {"quad", [](float t) { return t * t; }},
    {"cubic", [](float t) { return t * t * t; }},
    {"quint", [](float t) { return t * t * t * t * t; }},
    {"sine", [](float t) { return 1 - std::cos(t * pi / 2); }},
    {"expo", [](float t) { return std::exp2(10 * (t - 1)); }},
    {"circ", [](float t) { return 1 - std::sqrt(1 - t * t); }},
    {"back", [](float t) { return t * t * (2.70158f * t - 1.70158f); }},
    {"elastic", [](float t) { return std::exp2(10 * (t - 1)) * std::cos((t - 1) * 2 * pi / 0.3f); }},
    {"bounce", bounceIn},
};
constexpr const char* forms[] = {"In", "Out", "InOut"};
static_assert(int(Ease::shake) == 1 + std::size(families) * std::size(forms));

// Number 5 gives family 1 and form 1, which is cubicOut.
const Family& familyOf(Ease ease) { return families[(int(ease) - 1) / 3]; }
int formOf(Ease ease) { return (int(ease) - 1) % 3; }

std::string nameOf(Ease ease) {
    if (ease == Ease::linear) return "linear";
    if (ease == Ease::shake) return "shake";
    return std::string(familyOf(ease).name) + forms[formOf(ease)];
}
}

bool fromText(const std::string& text, Ease& value) {
    for (int number = 0; number <= int(Ease::shake); ++number) {
        if (text != nameOf(Ease(number))) continue;
        value = Ease(number);
        return true;
    }
    return false;
}

float eased(Ease ease, float share) {
    if (share <= 0) return 0;
    // Shake ends at 0, not 1, so it must be settled before the test for a finished share.
    if (ease == Ease::shake) return share < 1 ? std::sin(2 * pi * share) : 0;
    if (share >= 1) return 1;
    if (ease == Ease::linear) return share;
    auto in = familyOf(ease).in;
    switch (formOf(ease)) {
    case 0: return in(share);
    case 1: return 1 - in(1 - share);
    default: return share < 0.5f ? in(2 * share) / 2 : 1 - in(2 - 2 * share) / 2;
    }
}
