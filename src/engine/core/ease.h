#pragma once
#include <string>

/// How a tween's share of time becomes its share of the way. Templates name them as they stand here.
enum class Ease {
    linear,
    quadIn,
    quadOut,
    quadInOut,
    cubicIn,
    cubicOut,
    cubicInOut,
    quintIn,
    quintOut,
    quintInOut,
    sineIn,
    sineOut,
    sineInOut,
    expoIn,
    expoOut,
    expoInOut,
    circIn,
    circOut,
    circInOut,
    backIn,
    backOut,
    backInOut,
    elasticIn,
    elasticOut,
    elasticInOut,
    bounceIn,
    bounceOut,
    bounceInOut,
    shake  ///< to the target, as far to the other side, and back: it ends where it began
};
bool fromText(const std::string& text, Ease& value);

/// Exactly 0 at the start and exactly 1 at the end, except for `shake`.
float eased(Ease ease, float share);
