layout(location=0) in vec4 aCorner;
void main() { gl_Position = aCorner; }
