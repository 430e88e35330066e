// Puts the kept place back under what moves: its colour, and its depth at each sample. One depth for all samples would
// hide half of what lies flat on the ground.
uniform sampler2D uColour;
uniform highp sampler2D uDepth;
uniform vec2 uShift;
out vec4 oColour;

// A surface gets deeper by equal steps. Of two unequal ones the larger leads over its edge, to something else.
float smaller(float a, float b) { return abs(a) < abs(b) ? a : b; }

void main() {
    ivec2 pixel = ivec2(gl_FragCoord.xy + uShift);
    oColour = texelFetch(uColour, pixel, 0);
    float depth = texelFetch(uDepth, pixel, 0).r;
    float left = texelFetch(uDepth, pixel - ivec2(1, 0), 0).r, right = texelFetch(uDepth, pixel + ivec2(1, 0), 0).r;
    float below = texelFetch(uDepth, pixel - ivec2(0, 1), 0).r, above = texelFetch(uDepth, pixel + ivec2(0, 1), 0).r;
    vec2 slope = vec2(smaller(depth - left, right - depth), smaller(depth - below, above - depth));

    const vec2 firstSample = vec2(0.375, 0.125);  // whose depth was kept
#if __VERSION__ >= 320
    depth += dot(slope, gl_SamplePosition - firstSample);
#else
    const float highestSample = 0.875;  // where the ground is deepest: nothing that lies on it gets lost
    depth += max(slope.y, 0.0) * (highestSample - firstSample.y);
#endif
    gl_FragDepth = depth;
}
