in float vDarkness;
out vec4 oColour;
void main() { oColour = vec4(0.02, 0.04, 0.11, vDarkness); }
