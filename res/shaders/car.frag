centroid in vec3 vNormal, vView;  // else the rims of smooth edges glitter
in vec3 vLight;
flat in vec3 vWalls;              // how much of a room it mirrors where that has no lamp
in vec4 vColour;
uniform sampler2D uRoom;          // surroundings as a disc: straight up in the middle, down at the rim
out vec4 oColour;
#ifdef PAINT
in vec3 vPaint;
uniform sampler2D uPaint;         // the layers over the car's own colour, multiplied with their cover
#endif
#ifdef CRUMBLED
uniform sampler2D uCrumbs;        // which way each crumb of an edge has slipped
uniform vec3 uSlip;               // crumb pictures to a paint picture, across and up; the farthest slip
#endif
#ifdef WET
in vec2 vFlow;
uniform sampler2D uWater;         // water, suds, how freshly washed it is
uniform sampler2D uRipples;       // where suds and water stay longest; how the water leans
#endif
#ifdef FADES
uniform float uOpacity;
#endif
void main() {
#ifdef FADES
    if (fract(52.983 * fract(dot(floor(gl_FragCoord.xy), vec2(0.06711, 0.00584)))) >= uOpacity) discard;
#endif
    vec3 n = vNormal, v = normalize(vView);
#ifdef WET
    vec3 film = texture(uWater, vPaint.xy).rgb;
    vec4 ripple = texture(uRipples, vFlow);
    float wet = smoothstep(0.0, 0.22, film.r - 0.62 * (1.0 - ripple.g));
    n += (ripple.baa - 0.5) * vec3(0.42, 0.36, -0.3) * (wet * film.r);
#endif
    n = normalize(n);
    float facing = max(dot(n, v), 0.07);  // never quite from the side: rims would glitter
    vec3 r = 2.0 * facing * n - v;
    // Near straight down it stays at the disc's rim: from the middle, the sky would glitter on a bumper's lower edge.
    vec4 room = texture(uRoom, r.xz * inversesqrt(max(2.0 + 2.0 * r.y, dot(r.xz, r.xz) + 1e-5)) * 0.497 + 0.5);
    float mirror = vColour.a * (0.13 + 1.25 * (1.0 - sqrt(facing)));
    vec3 colour = vColour.rgb;
    vec3 light = vLight;
    float cover = 0.0;
#ifdef WET
    float shine = max(wet, min(2.0 * film.b, 1.0));
    mirror += 0.1 * wet + 0.5 * shine * mirror;
#endif
#ifdef PAINT
#ifdef CRUMBLED
    vec4 layers = texture(uPaint, vPaint.xy + (texture(uCrumbs, vPaint.xy * uSlip.xy).rg - 0.5) * uSlip.z);
#else
    vec4 layers = texture(uPaint, vPaint.xy);
#endif
#ifdef WET
    layers += vec4(0.9, 0.95, 1.0, 1.0) * ((1.0 - layers.a) * 0.9 * smoothstep(0.0, 0.3, 0.92 * film.g + ripple.r - 1.0));
#endif
    cover = layers.a;
    // Gaps and dents show through dirt, but only faintly through what covers wholly, as foam does.
    colour = colour * (1.0 - cover) + layers.rgb * max(min(vPaint.z, 1.0), cover * 19.2 - 18.24);
    light = mix(light, vec3(1.02), layers.b * layers.b * 0.55);  // light wanders through foam
    mirror *= (1.0 - cover) * (1.0 - cover);
#endif
    colour *= light;
    // Light adds up in squares: lamps shine, and dim walls do not veil the paint.
#ifdef GLASS
    float lamps = min(1.4, 10.5 * facing - 0.7);  // bright ones would lie on clear glass as smears
#else
    float lamps = min(4.0, 30.0 * facing - 2.1);
#endif
    vec3 image = room.rgb * room.rgb * (vWalls + room.a * lamps);
#ifdef WET
    image += shine * (colour * colour - vWalls * room.rgb * room.rgb);  // lamps, but no walls: on wet paint they look like dirt
#endif
    colour = sqrt(mix(colour * colour, image, clamp(mirror, 0.0, 1.0)));
#ifdef WET
    colour += wet * (1.0 - cover) * 0.55 * smoothstep(0.72, 0.86, ripple.b * 0.7 + ripple.a * 0.3 + 0.1 * film.r);  // glints
#endif
#ifdef GLASS
    oColour = vec4(colour, 0.72 + 0.28 * max(cover, mirror));
#else
    oColour = vec4(colour, 1.0);
#endif
}
