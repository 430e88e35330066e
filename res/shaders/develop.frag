// Turns a studio's picture into a sprite: the top row first, and colours no longer multiplied by their cover.
in vec2 vUv;
uniform sampler2D uPicture;
out vec4 oColour;
void main() {
    ivec2 size = textureSize(uPicture, 0), at = ivec2(gl_FragCoord.xy);
    vec4 seen = texelFetch(uPicture, ivec2(at.x, size.y - 1 - at.y), 0);
    oColour = vec4(seen.rgb / max(seen.a, 0.004), seen.a);
}
