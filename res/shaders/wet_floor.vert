layout(location=0) in vec2 aCorner;  // 0 or 1
uniform mat4 uToScreen;
uniform vec4 uPart;                  // least and most x and z of what is wet
uniform vec2 uSize;
out vec2 vUv;
void main() {
    vec2 place = mix(uPart.xy, uPart.zw, aCorner);
    vUv = place / uSize + 0.5;
    gl_Position = uToScreen * vec4(place.x, 0.0, place.y, 1.0);
}
