layout(location=0) in vec2 aCorner;  // 0 or 1
uniform mat4 uToScreen;
uniform vec3 uMiddle;
uniform vec2 uHalf;
out vec2 vUv;
void main() {
    vUv = aCorner;
    vec2 off = (aCorner * 2.0 - 1.0) * uHalf;
    gl_Position = uToScreen * vec4(uMiddle + vec3(off.x, 0.0, off.y), 1.0);
}
