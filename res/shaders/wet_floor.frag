in vec2 vUv;
uniform sampler2D uAmounts;  // water, foam, a wide pattern, a fine one
uniform sampler2D uMirror;
uniform vec4 uPixel;  // from a pixel to its place in the mirror
out vec4 oColour;
void main() {
    vec4 here = texture(uAmounts, vUv);
    float depth = here.r - 0.12 - 0.55 * here.b, heap = min(here.g, 0.6) - 0.12 - 0.85 * here.a;
    float water = smoothstep(0.0, 0.04, depth), damp = smoothstep(0.0, 0.3, here.r);
    float foam = smoothstep(0.0, 0.07, heap), brim = water * (1.0 - smoothstep(0.03, 0.11, depth));
    vec3 image = texture(uMirror, gl_FragCoord.xy * uPixel.xy + uPixel.zw + (here.ba - 0.5) * 0.006).rgb;
    vec3 colour = mix(vec3(0.10, 0.15, 0.24), image * (0.35 + 0.4 * image) + vec3(0.04, 0.14, 0.26), water) + brim * 0.14;
    colour = mix(colour, mix(vec3(0.72, 0.82, 0.94), vec3(1.0), smoothstep(0.0, 0.25, heap)), foam);
    oColour = vec4(colour, max(foam, 0.16 * damp + 0.5 * water));
}
