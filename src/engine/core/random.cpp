#include "engine/core/random.h"

// SplitMix64: small, fast, and any seed is a good one.
uint64_t Random::next() {
    uint64_t mixed = state += 0x9E3779B97F4A7C15;
    mixed = (mixed ^ (mixed >> 30)) * 0xBF58476D1CE4E5B9;
    mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EB;
    return mixed ^ (mixed >> 31);
}
int Random::whole(int from, int end) {
    return end <= from ? from : from + int((next() >> 32) * uint64_t(end - from) >> 32);
}
float Random::share() { return float(next() >> 40) / float(1 << 24); }
