centroid in vec4 vColour;
uniform vec4 uHighlight;
out vec4 oColour;
#ifdef LIT
centroid in vec3 vNormal, vView;  // else the rims of smooth edges glitter
uniform sampler2D uRoom;          // surroundings as a disc: straight up in the middle, down at the rim
uniform float uGloss;
#endif
#ifdef PICTURE
in vec2 vUv;
uniform sampler2D uPicture;
#endif
void main() {
    vec4 colour = vColour;
#ifdef PICTURE
    colour *= texture(uPicture, vUv);
#endif
#ifdef LIT
    vec3 n = normalize(vNormal), v = normalize(vView);
    float facing = max(abs(dot(n, v)), 0.07);
    vec3 r = 2.0 * facing * n - v;
    vec4 room = texture(uRoom, r.xz * sqrt(max(0.5 - 0.5 * r.y, 0.0) / (dot(r.xz, r.xz) + 1e-6)) * 0.49 + 0.5);
    float metal = smoothstep(0.6, 1.0, uGloss);  // mirrors head-on too, and in its own colour
    float mirror = min(1.0, uGloss * (0.14 + 1.1 * (1.0 - sqrt(facing))) + 0.45 * metal);
    vec3 image = room.rgb * mix(vec3(1.0), min(colour.rgb * 1.3, 1.0), metal);
    colour.rgb = sqrt(mix(colour.rgb * colour.rgb, image * image * (0.8 + room.a * min(3.0, 30.0 * facing - 2.1)), mirror));
#endif
    oColour = vec4(mix(colour.rgb, uHighlight.rgb, uHighlight.a), colour.a);
}
