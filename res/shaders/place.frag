in vec2 vUv;
in vec3 vTint;
uniform sampler2D uLight;
uniform float uCover;  // with MARK_LAMPS: 0 for the sky, which is bright but no lamp
out vec4 oColour;
#ifdef FLOOR
in vec3 vPos;
uniform sampler2D uMirror;
uniform vec3 uEye;
uniform vec4 uPixel;  // from a pixel to its place in the mirror
#endif
#ifdef HAZE
in float vHaze;
#endif
void main() {
    vec3 c = texture(uLight, vUv).rgb * vTint;
#ifdef FLOOR
    vec3 view = uEye - vPos;
    float down = view.y * inversesqrt(dot(view, view));              // 1 seen from above, 0 along the floor
    c = mix(c, texture(uMirror, gl_FragCoord.xy * uPixel.xy + uPixel.zw).rgb, 0.16 + 0.74 * (1.0 - down) * (1.0 - down));
#endif
#ifdef HAZE
    c = mix(c, vec3(0.75, 0.87, 0.95), vHaze);
#endif
#ifdef MARK_LAMPS
    oColour = vec4(c, uCover * step(0.997, vUv.x));  // what has no light of its own points at the last texels
#else
    oColour = vec4(c, uCover);
#endif
}
