// The sea: it mirrors the sky, glitters in the sun and shows the ground where it is shallow.
#pragma property _WaveMap noise
#pragma property _DeepColor 0.03 0.2 0.31 1
#pragma property _ShallowColor 0.2 0.74 0.72 1
#pragma property _WaveHeight 1
#pragma queue 2900
#pragma type Transparent
#pragma keywords _ENVIRONMENTREFLECTIONS_OFF _SPECULARHIGHLIGHTS_OFF _WATER_QUALITY_LOW _WATER_QUALITY_MEDIUM
#include "Common.glsl"
#include "Surface.glsl"
uniform sampler2D _WaveMap;
uniform vec4 _DeepColor;
uniform vec4 _ShallowColor;
uniform float _WaveHeight;
uniform sampler2D _CameraDepthTexture;
// For grids with vertices to move: direction, height and frequency of each; speed of the first, and from one to the next
uniform int _NumWaves;
uniform vec4 _WaveDirections[16];
uniform vec4 _WaveSpeed;

#pragma pass Forward
#pragma blend SourceAlpha OneMinusSourceAlpha
#pragma depth lequal on
VARYING vec3 world;
#pragma vertex
void main() {
    world = (_ObjectToWorld * vec4(vertexPosition, 1)).xyz;
    float speed = _WaveSpeed.x;
    for (int i = 0; i < _NumWaves; ++i, speed *= _WaveSpeed.y) {
        vec4 wave = _WaveDirections[i];
        world.y += wave.z * sin(dot(wave.xy, world.xz) * wave.w + _Time.x * speed);
    }
    gl_Position = ToClip(world);
}
#pragma fragment
out vec4 result;
void main() {
    vec3 toEye = _CameraPosition.xyz - world;
    float far = length(toEye);
    vec3 eye = toEye / far;

    float t = _Time.x;
    vec2 slope = texture(_WaveMap, world.xz * 0.017 + vec2(0.021, 0.013) * t).rg - 0.5;
    vec3 broad = texture(_WaveMap, world.xz * 0.0041 - vec2(0.004, 0.007) * t).rgb;
#ifdef _WATER_QUALITY_LOW
    slope += (broad.rg - 0.5) * 1.35;
#else
    slope += broad.rg - 0.5;
    slope += (texture(_WaveMap, world.zx * 0.00083 + vec2(0.0011, -0.0008) * t).rg - 0.5) * 0.7;
#endif
    // Far waves are smaller than a pixel: what is left of them is their mean.
    slope /= 1 + far * 0.00035;
    vec3 normal = normalize(vec3(slope.x, 4.5 / max(_WaveHeight, 0.01), slope.y));

    float behind = LinearDepth(texelFetch(_CameraDepthTexture, ivec2(gl_FragCoord.xy), 0).r);
    float water = (behind - LinearDepth(gl_FragCoord.z)) * max(eye.y, 0.05) * far / max(LinearDepth(gl_FragCoord.z), 1e-3);
    float deep = 1 - exp(-max(water, 0) * 0.075);

    float sunlight = max(_SunDirection.y, 0) * SunShadow(world);
    vec3 lit = _SunColor.rgb * sunlight * 0.6 + _AmbientSky.rgb;
    vec3 body = mix(ToLinear(_ShallowColor.rgb), ToLinear(_DeepColor.rgb), deep) * lit;

    float edge = 0.02 + 0.98 * pow(1 - clamp(dot(normal, eye), 0, 1), 5);
    vec3 mirrored = reflect(-eye, normal);
    mirrored.y = abs(mirrored.y);
    vec3 sky = _AmbientSky.rgb;
#ifndef _ENVIRONMENTREFLECTIONS_OFF
    if (_ReflectionParams.x > 0) sky = Reflection(mirrored, 2.5);
#endif
    vec3 light = mix(body, sky, edge * 0.85);

#ifndef _SPECULARHIGHLIGHTS_OFF
    vec3 halfway = normalize(_SunDirection.xyz + eye);
    float glitter = pow(clamp(dot(normal, halfway), 0, 1), 420);
    light += _SunColor.rgb * glitter * 3 * sunlight;
#endif

    // Surf: thin lines that run up the beach and break into flakes.
    float shore = clamp(1 - water / 2.2, 0, 1);
    if (shore > 0) {
#ifdef _WATER_QUALITY_LOW
        float flakes = broad.b;
#else
        float flakes = texture(_WaveMap, world.xz * 0.03 + t * 0.01).b;
#endif
        float line = 0.5 + 0.5 * sin(water * 4.5 + t * 0.9 + flakes * 5);
        light = mix(light, lit * 0.8, smoothstep(0.62, 0.95, shore * 0.55 + flakes * 0.35 + line * 0.25) * 0.9);
    }
    result = vec4(WithFog(light, world), clamp(water * 0.5, 0, 1) * mix(0.72, 1, deep));
}
