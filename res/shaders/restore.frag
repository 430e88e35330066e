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
#if __VERSION__ >= 320
    const vec2 firstSample = vec2(0.375, 0.125);  // whose depth was kept
    const float steepest = 0.02;                  // a larger step is the edge of something
    vec2 slope = vec2(dFdx(depth), dFdy(depth));
    slope *= step(abs(slope), vec2(steepest * (1.0 - depth)));
    depth += dot(slope, gl_SamplePosition - firstSample);
#endif
    gl_FragDepth = depth;
}
