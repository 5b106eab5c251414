// Draws puffs of smoke and fire as ragged balls in sunlight. Each particle is rotated by a different angle, so that the
// same noise looks different on each of them.
#pragma property _NoiseTex noise
#pragma property _TintColor 1 1 1 1
#pragma property _SrcBlend 5
#pragma property _DstBlend 10
#pragma property _Brightness 1
#pragma property _Softness 6
#pragma property _FadeAtSea 0
#pragma property _FadeNear 0
#pragma property _Ragged 1.6
#pragma keywords _GLOW
#pragma queue 3000
#pragma type Transparent
#include "Common.glsl"
#include "Clouds.glsl"
uniform sampler2D _NoiseTex;
uniform vec4 _TintColor;
uniform float _Brightness;
uniform float _Softness;   // distance from a surface at which they start to fade, in metres
uniform float _FadeAtSea;  // height above the sea at which they start to fade, because water cuts them off sharply
uniform float _FadeNear;   // distance from the camera at which they start to fade, so that none flashes over the screen
uniform float _Ragged;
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

// Returns the normal that the particle's square would have if it were a ball.
vec3 BallNormal(vec2 place) {
    vec3 worldX = dFdx(world), worldY = dFdy(world);
    vec2 uvX = dFdx(uv), uvY = dFdy(uv);
    float area = uvX.x * uvY.y - uvX.y * uvY.x;
    vec3 right = (worldX * uvY.y - worldY * uvX.y) / area, up = (worldY * uvX.x - worldX * uvY.x) / area;
    vec3 toEye = normalize(_CameraPosition.xyz - world);
    return normalize(right) * place.x + normalize(up) * place.y + toEye * sqrt(max(1 - dot(place, place), 0));
}

void main() {
    vec2 place = uv * 2 - 1;
    // All particles use this part of the noise, which was chosen for its round outline. Others look like squares.
    float bumps = texture(_NoiseTex, uv * 0.6 + vec2(0.4, 0.7)).b * 0.6 +
                  texture(_NoiseTex, uv * 1.7 + vec2(0.47, 0.22)).b * 0.4;
    float thick = clamp((1 - length(place)) * 1.5 + (bumps - 0.75) * _Ragged, 0, 1);
    vec4 seen = color * _TintColor;
    seen.a *= smoothstep(0, 0.6, thick);
    vec3 light = ToLinear(seen.rgb) * _Brightness;
#ifdef _GLOW
    light *= 0.35 + 1.3 * bumps;
#else
    vec3 normal = BallNormal(place);
    float sun = clamp(dot(normal, _SunDirection.xyz) * 0.6 + 0.4, 0, 1) * (0.7 + 0.3 * bumps);
    light *= _SunColor.rgb * sun * 0.5 + mix(_AmbientGround.rgb, _AmbientSky.rgb, normal.y * 0.5 + 0.5) * 0.8;
#endif
    float behind = LinearDepth(texelFetch(_CameraDepthTexture, ivec2(gl_FragCoord.xy), 0).r);
    float here = LinearDepth(gl_FragCoord.z);
    seen.a *= clamp((behind - here) / _Softness, 0, 1) * (1 - FogShare(world));
    if (_FadeAtSea > 0) seen.a *= clamp(world.y / _FadeAtSea, 0, 1);
    if (_FadeNear > 0) seen.a *= smoothstep(0.13, 1, here / _FadeNear);
    result = vec4(light, seen.a);
}
