// Draws the sea. It reflects the sky, glitters in the sun and shows the ground where it is shallow.
#pragma property _WaveMap noise
#pragma property _DeepColor 0.035 0.25 0.34 1
#pragma property _ShallowColor 0.2 0.74 0.72 1
#pragma property _WaveHeight 1
#pragma property _SrcBlend 5
#pragma property _DstBlend 10
#pragma queue 2900
#pragma type Transparent
#pragma keywords _ENVIRONMENTREFLECTIONS_OFF _SPECULARHIGHLIGHTS_OFF _WATER_QUALITY_LOW _WATER_QUALITY_MEDIUM
#pragma keywords _PROCEDURAL _FOAM_FROM_HEIGHT _RECEIVE_SHADOWS_OFF _REFLECTION
#include "Common.glsl"
#include "Surface.glsl"
uniform sampler2D _WaveMap;
uniform vec4 _DeepColor;
uniform vec4 _ShallowColor;
uniform float _WaveHeight;
uniform sampler2D _CameraDepthTexture;
// Waves that move the vertices: direction, height and frequency of each. _WaveSpeed contains the speed of the first one
// and the factor from each one to the next.
uniform int _NumWaves;
uniform vec4 _WaveDirections[16];
uniform vec4 _WaveSpeed;
// Segments of the water: their corners and sizes relative to its box, and the number of squares along a side.
uniform vec4 _SegmentData[32];
const int MaxSegmentVerts = 254;  // along a side of the grid, which is also used for terrain
uniform int _SegmentResolution;
uniform vec4 _BoxSize;
// The terrain below the water.
uniform sampler2D _HeightMap;
uniform mat4 _terrainInvTransform;
uniform vec4 _terrainBoxSize;

#pragma pass Forward
#pragma blend _SrcBlend _DstBlend
#pragma depth lequal on
VARYING vec3 world;
VARYING vec4 haze;  // a: its share, by which the colour is already multiplied
VARYING vec3 shadowPlace;
#pragma vertex
void main() {
#ifdef _PROCEDURAL
    vec4 segment = _SegmentData[gl_InstanceID];
    vec2 share = segment.xy + segment.zw * vec2(gl_VertexID % MaxSegmentVerts, gl_VertexID / MaxSegmentVerts) /
                 float(_SegmentResolution) - 0.5;
    world = (_ObjectToWorld * vec4(share.x * _BoxSize.x, 0, share.y * _BoxSize.z, 1)).xyz;
#else
    world = (_ObjectToWorld * vec4(vertexPosition, 1)).xyz;
#endif
    float speed = _WaveSpeed.x;
    for (int i = 0; i < _NumWaves; ++i, speed *= _WaveSpeed.y) {
        vec4 wave = _WaveDirections[i];
        world.y += wave.z * sin(dot(wave.xy, world.xz) * wave.w + _Time.x * speed);
    }
    haze.a = FogShare(world);
    haze.rgb = Haze(normalize(world - _CameraPosition.xyz)) * haze.a;
    shadowPlace = StillShadowPlace(world);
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
    // Distant waves are smaller than a pixel, so only their average is visible.
    slope /= 1 + far * 0.00035;
    vec3 normal = normalize(vec3(slope.x, 4.5 / max(_WaveHeight, 0.01), slope.y));

    float behind = LinearDepth(texelFetch(_CameraDepthTexture, ivec2(gl_FragCoord.xy), 0).r);
    float water = (behind - LinearDepth(gl_FragCoord.z)) * max(eye.y, 0.05) * far / max(LinearDepth(gl_FragCoord.z), 1e-3);
    float depth = water;
#if defined(_FOAM_FROM_HEIGHT) && !defined(_WATER_QUALITY_LOW)
    // Use the terrain's heights, so that shoals and surf don't move with the camera.
    vec3 place = (_terrainInvTransform * vec4(world, 1)).xyz;
    vec2 onMap = place.xz / _terrainBoxSize.xz + 0.5;
    if (onMap == clamp(onMap, vec2(0), vec2(1)))
        depth = place.y - textureLod(_HeightMap, onMap, 0).r * _terrainBoxSize.y;
#endif
    // `deep` must reach 1 above the sea floor, because the terrain's edge would be visible otherwise.
    float deep = min(1.04 - 1.04 * exp(-max(depth, 0) * 0.075), 1), clear = clamp(water * 0.5, 0, 1);

    float sunlight = max(_SunDirection.y, 0);
#ifndef _RECEIVE_SHADOWS_OFF
    sunlight *= StillShadowAt(shadowPlace);
#endif
    vec3 lit = _SunColor.rgb * sunlight * 0.6 + _AmbientSky.rgb;
    vec3 body = mix(ToLinear(_ShallowColor.rgb), ToLinear(_DeepColor.rgb), deep) * lit;

    float edge = 1 - clamp(dot(normal, eye), 0, 1), edge2 = edge * edge;
    edge = 0.02 + 0.98 * edge * edge2 * edge2;
#ifdef _REFLECTION
    // Steeper waves break up the reflection.
    vec3 mirrored = reflect(-eye, normalize(normal * vec3(2.5, 1, 2.5)));
#else
    vec3 mirrored = reflect(-eye, normal);
#endif
    mirrored.y = abs(mirrored.y);
    vec3 sky = _AmbientSky.rgb;
#ifndef _ENVIRONMENTREFLECTIONS_OFF
    if (_ReflectionParams.x > 0) sky = Reflection(mirrored, 2);
#endif
    // Seen from above, water hardly reflects anything. There, waves are visible because their sides are lit
    // differently.
    body *= max(1 + dot(slope, _SunDirection.xz) * 0.9, 0.4);
    vec3 light = mix(body, sky, edge * 0.85);

#ifndef _SPECULARHIGHLIGHTS_OFF
    vec3 halfway = normalize(_SunDirection.xyz + eye);
    // Compute `glitter` to the power of 512.
    float glitter = clamp(dot(normal, halfway), 0, 1);
    for (int i = 0; i < 9; ++i) glitter *= glitter;
    light += _SunColor.rgb * glitter * 3 * sunlight;
#endif

    // Surf: waves that break into flakes of foam at the shore, more so at rocks that rise from deeper water.
    float steep = clamp(depth - water, 0, 4);
    water = min(water, depth);
    float shore = 1 - water / 4, foam = 0;
    if (shore > 0) {
#ifdef _WATER_QUALITY_LOW
        float flakes = broad.b;
#else
        float flakes = texture(_WaveMap, world.xz * 0.03 + t * 0.01).b;
#endif
        // Each wave has a sharp front towards the land and leaves foam behind it. The last one runs up the beach and
        // back.
        float wave = 1 - fract(water * 0.5 + t * 0.11 + broad.b * 2);
        float run = 1 - water / (0.45 + 0.3 * sin(t * 0.7 + broad.b * 12) + steep * 0.4);
        foam = smoothstep(0.75, 1.2, max(min(shore * 1.5, 0.9) * wave * wave, run * 0.8) + flakes * 0.7) * 0.95;
        // The edge of the foam has flakes, too. On flat beaches it would be a long straight line otherwise.
        foam *= smoothstep(0, 0.08, water - flakes * 0.14);
        light = mix(light, lit, foam);
    }
    result = vec4(light * (1 - haze.a) + haze.rgb, max(clear * mix(0.72, 1, deep), foam));
}
