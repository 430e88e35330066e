// Puts the kept place back under what moves: its colour and its depth, into every sample.
uniform sampler2D uColour;
uniform highp sampler2D uDepth;
uniform vec2 uShift;
out vec4 oColour;
void main() {
    ivec2 pixel = ivec2(gl_FragCoord.xy + uShift);
    oColour = texelFetch(uColour, pixel, 0);
    gl_FragDepth = texelFetch(uDepth, pixel, 0).r;
}
