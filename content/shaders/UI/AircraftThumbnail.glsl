// Draws the picture of an aircraft. From time to time, a band of light glides over it, at a different time for each
// aircraft.
#pragma property _LightOffset 0
#include "InterfacePicture.glsl"
uniform float _LightOffset;
void main() {
    vec4 picture = texture(_MainTex, uv) * color;
    // The band is slightly slanted. Its width depends on the target's height, so that it looks the same in wide
    // windows.
    float place = (gl_FragCoord.x - gl_FragCoord.y * 0.5) / _TargetSize.y;
    float band = fract(place * 0.8 - _Time.x * 0.12 + _LightOffset);
    float light = smoothstep(0.0, 0.06, band) * (1 - smoothstep(0.06, 0.12, band));
    result = vec4(picture.rgb + light * 0.28, picture.a);
}
