#pragma once
#include "engine/core/fields.h"

/// A number that depends on another, drawn through keys. In a template: "0 0|0.3 1|1 0.2", each key a place and its
/// value. It runs smoothly through the keys without overshooting them, and stays level beyond the ends.
struct Curve {
    std::vector<vec2> keys;  ///< by rising x

    float at(float place) const;  ///< 0 without keys
};
bool fromText(const std::string& text, Curve& value);

/// A colour that depends on a number: "0 #FF4030|0.5 #FFD040|1 #40E06080". Red, green, blue and cover are 0 to 1.
struct Gradient {
    struct Stop {
        float place = 0;
        vec4 colour{1};
    };
    std::vector<Stop> stops;  ///< by rising place

    vec4 at(float place) const;  ///< white without stops
};
bool fromText(const std::string& text, Gradient::Stop& value);
bool fromText(const std::string& text, Gradient& value);

/// A smooth way through points, from the first to the last, walked at an even pace.
class Spline {
public:
    explicit Spline(const std::vector<vec3>& points);
    vec3 at(float share) const;  ///< of the length
    float length() const { return distances.back(); }

private:
    std::vector<vec3> samples;
    std::vector<float> distances;  ///< of each sample from the start
};
