// The picture of somebody's aircraft. A band of light glides over it, at another time for each.
#pragma property _LightOffset 0
#include "Common.glsl"
uniform sampler2D _MainTex;
uniform float _LightOffset;
VARYING vec2 uv;
VARYING vec4 color;

#pragma pass Picture
#pragma blend SourceAlpha OneMinusSourceAlpha
#pragma depth always off
#pragma cull off
#pragma vertex
void main() {
    gl_Position = _ObjectToWorld * vec4(vertexPosition.xy, 0, 1);
    gl_Position.z = 0;
    uv = vertexUv;
    color = vertexColor;
}
#pragma fragment
out vec4 result;
void main() {
    vec4 picture = texture(_MainTex, uv) * color;
    // Across the screen, a little slanted; heights make it as wide in every window.
    float place = (gl_FragCoord.x - gl_FragCoord.y * 0.5) / _TargetSize.y;
    float band = fract(place * 0.8 - _Time.x * 0.12 + _LightOffset);
    float light = smoothstep(0.0, 0.06, band) * smoothstep(0.12, 0.06, band);
    result = vec4(picture.rgb + light * 0.28, picture.a);
}
