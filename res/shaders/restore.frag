// Puts the kept place back under what moves: its colour, and its depth at each sample. One depth for all samples would
// hide half of what lies flat on the ground.
uniform sampler2D uColour;
uniform highp sampler2D uDepth;
uniform vec2 uShift;
out vec4 oColour;
void main() {
    ivec2 pixel = ivec2(gl_FragCoord.xy + uShift);
    oColour = texelFetch(uColour, pixel, 0);
    float depth = texelFetch(uDepth, pixel, 0).r;

    // Ground gets deeper up the screen, by equal steps. Of two unequal ones the larger leads over its edge, to something
    // else; a thin thing has edges on both sides. This runs for each sample, and each step looked up costs time.
    int other = (int(gl_FragCoord.y) & 1) * 2 - 1;  // the neighbour that `dFdy` leaves out
    float otherRise = (texelFetch(uDepth, pixel + ivec2(0, other), 0).r - depth) * float(other);
    float rise = max(min(dFdy(depth), otherRise), 0.0);

    const vec2 firstSample = vec2(0.375, 0.125);  // whose depth was kept
#if __VERSION__ >= 320
    const float steepest = 0.002;  // a larger step aside is an edge
    float aside = dFdx(depth);
    aside *= step(abs(aside), steepest * (1.0 - depth));
    depth += dot(vec2(aside, rise), gl_SamplePosition - firstSample);
#else
    const float highestSample = 0.875;  // where the ground is deepest: nothing that lies on it gets lost
    depth += rise * (highestSample - firstSample.y);
#endif
    gl_FragDepth = depth;
}
