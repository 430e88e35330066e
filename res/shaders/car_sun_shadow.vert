layout(location=0) in vec4 aCorner;  // place; darkness
uniform mat4 uToScreen;
out float vDarkness;
void main() {
    vDarkness = aCorner.w;
    gl_Position = uToScreen * vec4(aCorner.xyz, 1.0);
}
