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

// Light and dark chips in the floor's coat, one to a cell. Light map and mirror are both soft: from near by the eye
// needs something sharp. Far chips fade out before they would glitter.
float chips(vec2 place, float nearness) {
    const float cellsPerMetre = 24.0, strength = 0.3;
    vec2 grid = place * cellsPerMetre, cell = floor(grid);
    vec2 luck = fract(cell.x * vec2(0.7549, 0.3183) + cell.y * vec2(0.5698, 0.866));
    luck = fract(luck * (luck.yx + 3.7) * 17.0);
    vec2 off = grid - cell - 0.2 - 0.6 * luck;
    float inside = clamp((0.036 * fract(luck.x * 7.0) - dot(off, off)) * 220.0 * nearness, 0.0, 1.0);
    return inside * (fract(luck.y * 5.0) - 0.45) * strength * clamp(nearness * 7.0 - 1.0, 0.0, 1.0);
}
#endif
#ifdef HAZE
in float vHaze;
#endif
void main() {
#ifdef SKY
    vec3 c = vTint * (159.0 / 255.0);  // no light falls on it: 1 / 1.6, as the light map would hold it
#else
    vec3 c = texture(uLight, vUv).rgb * vTint;
#endif
#ifdef FLOOR
    vec3 view = uEye - vPos;
    float nearness = inversesqrt(dot(view, view));
    float down = view.y * nearness;  // 1 seen from above, 0 along the floor
    c = mix(c, texture(uMirror, gl_FragCoord.xy * uPixel.xy + uPixel.zw).rgb, 0.12 + 0.66 * (1.0 - down) * (1.0 - down));
    c += chips(vPos.xz, nearness);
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
