layout(location=0) in vec3 aPosition;
layout(location=1) in vec3 aNormal;
layout(location=2) in vec3 aPaint;   // place in the paint picture; how bright dirt is here, and beyond 1 its own light
layout(location=3) in vec4 aColour;  // display colour; how much the surface mirrors
uniform mat4 uToScreen, uPlace;
uniform vec3 uEye, uCube[6], uLift, uSun, uSunLight;
centroid out vec3 vNormal, vView;
out vec3 vLight;
flat out vec3 vWalls;
out vec4 vColour;
#ifdef PAINT
out vec3 vPaint;
#endif
#ifdef WET
uniform float uFlowed;
out vec2 vFlow;                      // across the way that water takes, and up along it
#endif
void main() {
    vec3 n = normalize(mat3(uPlace) * aNormal);
    vec3 light = mat3(n.x > 0.0 ? uCube[0] : uCube[1], n.y > 0.0 ? uCube[2] : uCube[3], n.z > 0.0 ? uCube[4] : uCube[5]) * (n * n);
    light += max(0.0, dot(n, uSun)) * uSunLight;
    // A photographer's help: half of the place's tint is taken out, and a lamp beside the eye lifts the shaded side.
    vec3 view = uEye - (uPlace * vec4(aPosition, 1.0)).xyz;
    float fill = max(0.0, dot(n, normalize(normalize(view) + vec3(0.0, 0.7, 0.0))));
    float brightness = dot(light, vec3(0.3, 0.5, 0.2));
    light = mix(light, vec3(brightness), 0.5) + fill * fill * max(0.55 - 0.45 * brightness, 0.0) * vec3(0.94, 1.0, 1.08);
    vLight = uLift + pow(light, vec3(1.0 / 2.2)) * (1.0 - uLift / 1.6);
    vLight = max(vLight, aPaint.z - 1.0);
    vColour = aColour;
    // Dark paint looks like what it mirrors: it takes less of the walls, and less warmth under a warm ceiling.
    float fair = min(1.0, 3.0 * dot(aColour.rgb * aColour.rgb, vec3(0.5, 0.6, 0.4)));
    float cool = min(1.0, uCube[2].b / max(uCube[2].r, 0.01));
    vWalls = mix(0.5 * vec3(cool * cool, cool, 1.0), vec3(0.8), fair);
    vNormal = n;
    vView = view;
#ifdef PAINT
    vPaint = aPaint;
#endif
#ifdef WET
    vFlow = vec2(aPosition.z + aPosition.x * aNormal.z, aPosition.y - abs(aPosition.x) * aNormal.y) * vec2(0.6, 0.2);
    vFlow.y += uFlowed;
#endif
    gl_Position = uToScreen * vec4(aPosition, 1.0);
}
