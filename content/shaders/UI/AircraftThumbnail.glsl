// The picture of somebody's aircraft. A band of light glides over it, at another time for each.
#pragma property _LightOffset 0
#include "InterfacePicture.glsl"
uniform float _LightOffset;
void main() {
    vec4 picture = texture(_MainTex, uv) * color;
    // Across the screen, a little slanted; heights make it as wide in every window.
    float place = (gl_FragCoord.x - gl_FragCoord.y * 0.5) / _TargetSize.y;
    float band = fract(place * 0.8 - _Time.x * 0.12 + _LightOffset);
    float light = smoothstep(0.0, 0.06, band) * smoothstep(0.12, 0.06, band);
    result = vec4(picture.rgb + light * 0.28, picture.a);
}
