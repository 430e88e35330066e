in vec2 vUv;
flat in vec4 vColour;
uniform sampler2D uPicture;
out vec4 oColour;
void main() { oColour = texture(uPicture, vUv) * vColour; }
