#pragma once
#include <cstdint>

/// The one source of chance. The same seed gives the same draws on every machine.
class Random {
public:
    explicit Random(uint64_t seed = 1) : state(seed) {}
    int whole(int from, int end);  ///< from <= result < end
    float share();                 ///< 0 <= result < 1
    float between(float from, float to) { return from + (to - from) * share(); }

private:
    uint64_t next();
    uint64_t state;
};
