in vec2 vUv;
uniform sampler2D uPicture;
out vec4 oColour;
void main() {
    ivec2 pixel = ivec2(vUv * vec2(textureSize(uPicture, 0)));  // half the price of `texture`, if the processor pays
    oColour = vec4(texelFetch(uPicture, pixel, 0).rgb, 1.0);    // places write no cover: desktops would shine through
}
