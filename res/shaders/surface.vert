layout(location=0) in vec3 aPosition;
layout(location=1) in vec3 aNormal;
layout(location=2) in vec2 aUv;
layout(location=3) in vec4 aColour;
uniform mat4 uToScreen;
uniform vec4 uColour;
centroid out vec4 vColour;
#ifdef LIT
uniform mat4 uPlace;
uniform vec3 uEye, uCube[6], uLift, uSun, uSunLight;
centroid out vec3 vNormal, vView;
#endif
#ifdef PICTURE
uniform vec4 uPictureFrame;  // how often it repeats; offset
out vec2 vUv;
#endif
void main() {
    vColour = aColour * uColour;
#ifdef LIT
    vec3 x = uPlace[0].xyz, y = uPlace[1].xyz, z = uPlace[2].xyz;  // at right angles, but of any length
    vec3 n = normalize(mat3(uPlace) * (aNormal / (vec3(dot(x, x), dot(y, y), dot(z, z)) + 1e-12)));
    vec3 light = mat3(n.x > 0.0 ? uCube[0] : uCube[1], n.y > 0.0 ? uCube[2] : uCube[3], n.z > 0.0 ? uCube[4] : uCube[5]) * (n * n);
    light += max(0.0, dot(n, uSun)) * uSunLight;
    vColour.rgb *= uLift + pow(light, vec3(1.0 / 2.2)) * (1.0 - uLift / 1.6);
    vNormal = n;
    vView = uEye - (uPlace * vec4(aPosition, 1.0)).xyz;
#endif
#ifdef PICTURE
    vUv = aUv * uPictureFrame.xy + uPictureFrame.zw;
#endif
    gl_Position = uToScreen * vec4(aPosition, 1.0);
}
