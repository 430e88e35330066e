// Puts the kept place back under what moves: its colour and its depth, into every sample.
uniform sampler2D uColour;
uniform highp sampler2D uDepth;
out vec4 oColour;
void main() {
    oColour = texelFetch(uColour, ivec2(gl_FragCoord.xy), 0);
    gl_FragDepth = texelFetch(uDepth, ivec2(gl_FragCoord.xy), 0).r;
}
