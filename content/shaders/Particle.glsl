// Draws particles and ribbons. Particles without a texture are soft discs.
#pragma property _MainTex white
#pragma property _TintColor 1 1 1 1
#pragma property _SrcBlend 5
#pragma property _DstBlend 10
#pragma property _Brightness 1
#pragma property _Softness 2
#pragma property _FadeAtSea 0
#pragma property _FadeNear 0
#pragma property _Ragged 0
#pragma property _NoiseTex noise
#pragma keywords _DISC _RIBBON
#pragma queue 3000
#pragma type Transparent
#include "Common.glsl"
#include "Clouds.glsl"
uniform sampler2D _MainTex;
uniform vec4 _MainTex_ST;
uniform vec4 _TintColor;
uniform float _Brightness;
uniform float _Softness;   // distance from a surface at which they start to fade, in metres
uniform float _FadeAtSea;  // height above the sea at which they start to fade, because water cuts them off sharply
uniform float _FadeNear;   // distance from the camera at which they start to fade, so that none flashes over the screen
uniform float _Ragged;     // how frayed the edges of a ribbon are, for smoke
uniform sampler2D _NoiseTex;
uniform sampler2D _CameraDepthTexture;
VARYING vec3 world;
VARYING vec2 uv;
VARYING vec4 color;

#pragma pass Forward
#pragma blend _SrcBlend _DstBlend
#pragma depth lequal off
#pragma cull off
#pragma vertex
void main() {
    world = (_ObjectToWorld * vec4(vertexPosition, 1)).xyz;
    uv = vertexUv;
    color = vertexColor;
    color.a *= SeenThroughClouds(world);
    gl_Position = ToClip(world);
}
#pragma fragment
out vec4 result;
void main() {
    vec4 seen = texture(_MainTex, uv * _MainTex_ST.xy + _MainTex_ST.zw) * color * _TintColor;
#ifdef _DISC
    float rim = clamp(1 - length(uv * 2 - 1), 0, 1);
    seen.a *= rim * rim * (3 - 2 * rim);
#endif
#ifdef _RIBBON
    float side = 1 - abs(uv.y * 2 - 1);
    if (_Ragged > 0) {
        // Smoke stays where it is, so its shape depends on its position in the world. The two edges differ.
        vec2 place = vec2(world.x + world.y * 0.6, world.z - world.y * 0.8);
        float billows = texture(_NoiseTex, place * 0.021 + uv.y * 0.23).b * 0.6 +
                        texture(_NoiseTex, place * 0.083 + uv.y * 0.61).b * 0.4;
        side = clamp((side - (0.95 - billows) * _Ragged) * 1.6, 0, 1);
    }
    seen.a *= side * (2 - side);
#endif
    float behind = LinearDepth(texelFetch(_CameraDepthTexture, ivec2(gl_FragCoord.xy), 0).r);
    float here = LinearDepth(gl_FragCoord.z);
    seen.a *= clamp((behind - here) / _Softness, 0, 1) * (1 - FogShare(world));
    if (_FadeAtSea > 0) seen.a *= clamp(world.y / _FadeAtSea, 0, 1);
    if (_FadeNear > 0) seen.a *= smoothstep(0.13, 1, here / _FadeNear);
    result = vec4(ToLinear(seen.rgb) * _Brightness, seen.a);
}
