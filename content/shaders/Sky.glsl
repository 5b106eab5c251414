// Draws a cube texture behind everything else.
#pragma property _Tint 1 1 1 1
#pragma property _Exposure 1
#pragma property _Rotation 0
#pragma queue 1000
#include "Common.glsl"
uniform samplerCube _Tex;
uniform vec4 _Tint;
uniform float _Exposure;
uniform float _Rotation;  // degrees
VARYING vec3 direction;
VARYING vec3 ahead_;

#pragma pass
#pragma cull off
#pragma depth lequal off
#pragma vertex
void main() {
    gl_Position = FullScreenPosition(gl_VertexID);
    // Any point in this direction will do.
    vec4 ahead = _InverseViewProjection * vec4(gl_Position.xy, 0.5, 1);
    direction = ahead.xyz / ahead.w - _CameraPosition.xyz;
    ahead_ = direction;
    float turn = radians(_Rotation);
    direction.xz = mat2(cos(turn), sin(turn), -sin(turn), cos(turn)) * direction.xz;
}
#pragma fragment
out vec4 result;
void main() {
    vec3 sky = ToLinear(textureLod(_Tex, direction, 0).rgb * _Tint.rgb) * _Exposure;
    if (_FogParams.z > 0) {
        // The horizon is covered by the same haze as the objects in front of it.
        vec3 seen = normalize(ahead_);
        float low = max(1 - max(seen.y, 0) * 4, 0);
        low *= low;
        sky = mix(sky, Haze(seen), low * low);
        // Add the sun's disc, which is brighter than any colour of a texture. The loop computes `shine` to the power of
        // 1024.
        float shine = max(dot(seen, _SunDirection.xyz), 0);
        for (int i = 0; i < 10; ++i) shine *= shine;
        sky += _SunColor.rgb * (shine * 1.6);
    }
    result = vec4(sky, 1);
}
