// Draws terrain with up to four layers, another one above a certain height, and a colour map of the whole terrain.
#pragma property _ControlMap white
#pragma property _ColorMap white
#pragma property _Layer1_TerrainMap noise
#pragma property _Layer2_TerrainMap noise
#pragma property _Layer3_TerrainMap noise
#pragma property _Layer4_TerrainMap noise
#pragma property _HeightLayer_TerrainMap noise
#pragma keywords _LAYERMODE_PBR _LAYERMODE_COLOR _LAYERMODE_GRADIENT
#pragma keywords _LAYERCOUNT_ONE _LAYERCOUNT_TWO _LAYERCOUNT_THREE _LAYERCOUNT_FOUR
#pragma keywords _COLORMAPMODE_OFF _COLORMAPMODE_TINT _COLORMAPMODE_REPLACE
#pragma keywords _CONTROLMAP _HEIGHT_LAYER _LIGHT_MAP _RECEIVE_SHADOWS_OFF _ENVIRONMENTREFLECTIONS_OFF _SPECULARHIGHLIGHTS_OFF
#pragma keywords _DITHERED_DEPTH_BLEND
#ifdef _RECEIVE_SHADOWS_OFF
#undef _SUN_SHADOW
#undef _SHADOW_PROBE
#endif
#include "Common.glsl"
#include "Surface.glsl"
#include "Terrain.glsl"
uniform sampler2D _ControlMap;
uniform sampler2D _ColorMap;

#define LAYER(name) \
    uniform sampler2D name##_TerrainMap; \
    uniform vec4 name##_TerrainMap_ST, name##_Color0, name##_Color1; \
    uniform float name##_ColorBias, name##_ColorContrast, name##_NormalIntensity, name##_Roughness;
LAYER(_Layer1)
LAYER(_Layer2)
LAYER(_Layer3)
LAYER(_Layer4)
LAYER(_HeightLayer)
uniform float _HeightLayer_Height;
uniform float _HeightLayer_HeightFade;

// The light map stores the square root of light relative to this value, because eyes are more sensitive to differences
// between dark colours.
const float BrightestGround = 4;

// Ambient light as spherical harmonics: the factors of several terms of the normal.
uniform vec4 _ProbeLinear[3];     // x, y, z and 1, each for red, green and blue
uniform vec4 _ProbeQuadratic[3];  // xy, 3 z², yz / 3 and xz
uniform vec4 _ProbeFinal;         // x² - y², for red, blue and green

#ifdef FRAGMENT
vec3 AroundLight(vec3 n) {
    vec4 straight = vec4(n, 1), squares = n.xzzz * n.yzyx * vec4(1, 3, 1.0 / 3, 1);
    vec3 light = vec3(dot(_ProbeLinear[0], straight) + dot(_ProbeQuadratic[0], squares),
                      dot(_ProbeLinear[1], straight) + dot(_ProbeQuadratic[1], squares),
                      dot(_ProbeLinear[2], straight) + dot(_ProbeQuadratic[2], squares));
    return light + _ProbeFinal.xzy * (n.x * n.x - n.y * n.y);
}

// Returns the texture of a layer at a point. Cliffs are textured from the side, flat ground from above. In between,
// each pixel randomly uses one of the two, which is faster than blending them.
vec4 Grain(sampler2D map, vec4 tiling, vec3 place, float up) {
    vec2 side = vec2((place.x - place.z) * 0.7, place.y);
    bool level = up > 0.54 + 0.17 * Random(gl_FragCoord.xy);
    return texture(map, (level ? place.xz : side) * tiling.xy + tiling.zw);
}

struct Ground {
    vec3 color;
    vec2 bumps;
    float roughness;
};
Ground Layer(vec4 grain, vec4 base, vec4 top, float bias, float contrast, float bumps, float roughness, float height) {
#ifdef _LAYERMODE_GRADIENT
    float share = height / _BoxSize.y;
#else
    float share = grain.b;
#endif
    return Ground(mix(base.rgb, top.rgb, clamp((share - 0.5 + bias) * contrast + 0.5, 0, 1)), (grain.rg - 0.5) * bumps,
                  roughness);
}
void Add(inout Ground sum, Ground one, float weight) {
    sum.color += one.color * weight;
    sum.bumps += one.bumps * weight;
    sum.roughness += one.roughness * weight;
}
#define GROUND(name, grain) Layer(grain, name##_Color0, name##_Color1, name##_ColorBias, name##_ColorContrast, \
                                  name##_NormalIntensity, name##_Roughness, height)

// Returns the light that the ground reflects, and the sun's share of it.
vec4 GroundLight(vec3 world, vec3 normal, vec2 uv) {
    float height = world.y - _ObjectToWorld[3].y;
#if defined(_LAYERCOUNT_FOUR)
    const int count = 4;
#elif defined(_LAYERCOUNT_THREE)
    const int count = 3;
#elif defined(_LAYERCOUNT_TWO)
    const int count = 2;
#else
    const int count = 1;
#endif
#ifdef _CONTROLMAP
    vec4 weights = texture(_ControlMap, uv);
#else
    vec4 weights = vec4(1.0 / count);
#endif
#ifdef _LIGHT_MAP
    // Finer details are added when the terrain is drawn.
    vec4 grain = mix(vec4(0.5), texture(_Layer1_TerrainMap, world.xz * _Layer1_TerrainMap_ST.xy * 0.173), 0.5);
#else
    vec4 grain = Grain(_Layer1_TerrainMap, _Layer1_TerrainMap_ST, world, normal.y);
#endif
    Ground ground = Ground(vec3(0), vec2(0), 0);
    Add(ground, GROUND(_Layer1, grain), weights.x);
    float rough = grain.b;
    if (count > 1) {
        vec4 coarse = texture(_Layer2_TerrainMap, world.xz * _Layer2_TerrainMap_ST.xy + _Layer2_TerrainMap_ST.zw);
        Add(ground, GROUND(_Layer2, coarse), weights.y);
        rough = coarse.b;
    }
    if (count > 2) Add(ground, GROUND(_Layer3, Grain(_Layer3_TerrainMap, _Layer3_TerrainMap_ST, world, normal.y)), weights.z);
    if (count > 3) Add(ground, GROUND(_Layer4, Grain(_Layer4_TerrainMap, _Layer4_TerrainMap_ST, world, normal.y)), weights.w);

#ifndef _LIGHT_MAP
    // Stones and tufts of grass, which are visible only from nearby.
    float near = 1 - distance(world, _CameraPosition.xyz) / 900;
    if (near > 0) {
        vec2 place = normal.y > 0.62 ? world.xz : vec2(world.x - world.z, world.y * 1.4);
        vec4 fine = texture(_Layer1_TerrainMap, place * _Layer1_TerrainMap_ST.xy * 7.3);
        ground.bumps += (fine.rg - 0.5) * (0.8 * near);
        ground.color *= 1 + (fine.b - 0.5) * 0.7 * near;
    }
#endif

    // The colour map's opacity tells how much the ground glows.
    float glow = 0;
#if defined(_COLORMAPMODE_TINT)
    vec4 picture = texture(_ColorMap, uv);
    vec3 color = ToLinear(picture.rgb) * ground.color;
    glow = picture.a;
#elif defined(_COLORMAPMODE_REPLACE)
    vec4 picture = texture(_ColorMap, uv);
    vec3 color = ToLinear(picture.rgb);
    glow = picture.a;
#else
    vec3 color = ToLinear(ground.color);
#endif
#ifdef _HEIGHT_LAYER
    float covered = clamp((height - _HeightLayer_Height) / max(_HeightLayer_HeightFade, 1e-3), 0, 1);
    if (covered > 0) {
        Ground top = GROUND(_HeightLayer, Grain(_HeightLayer_TerrainMap, _HeightLayer_TerrainMap_ST, world, normal.y));
        color = mix(color, ToLinear(top.color), covered);
        ground.bumps = mix(ground.bumps, top.bumps, covered);
        ground.roughness = mix(ground.roughness, top.roughness, covered);
    }
#endif
    // Sand is wet where waves reach it.
    color *= mix(0.55, 1, smoothstep(0.2, 1.6, world.y + rough));
    vec3 bumpy = normalize(normal + vec3(ground.bumps.x, 0, ground.bumps.y));

#if defined(_LAYERMODE_PBR) && !(defined(_SPECULARHIGHLIGHTS_OFF) && defined(_ENVIRONMENTREFLECTIONS_OFF))
    vec3 light = Shade(Surface(color, bumpy, 1 - ground.roughness, 0), world);
    float sunny = 0;
#else
    float facing = max(dot(bumpy, _SunDirection.xyz), 0);
#ifdef _LIGHT_MAP
    facing *= StillShadow(world);
#else
    facing *= SunShadow(world);
#endif
    vec3 direct = _SunColor.rgb * facing, around = AroundLight(bumpy), light = color * (direct + around);
    float sunny = direct.g / max(direct.g + around.g, 1e-4);
#endif
    // Molten rock glows, brighter between its dark crusts.
    if (glow > 0) light += color * ground.color * (glow * glow * 5);
    return vec4(light, sunny);
}
#endif


#pragma pass Forward
VARYING vec3 world;
#ifdef _LIGHT_MAP
VARYING vec4 haze;
VARYING vec2 uv;
VARYING float near;
#elif !defined(_PIXEL_NORMALS)
VARYING vec3 normal;
#endif
#pragma vertex
// Ground below this height is invisible, so it isn't drawn.
uniform float _ClipHeight;
out float gl_CullDistance[1];
void main() {
    world = TerrainPosition(gl_VertexID, gl_InstanceID);
#ifdef _LIGHT_MAP
    uv = TerrainUv(world);
    near = 1 - distance(world, _CameraPosition.xyz) / 900;
    haze = vec4(Haze(normalize(world - _CameraPosition.xyz)), FogShare(world));
#elif !defined(_PIXEL_NORMALS)
    normal = TerrainNormal(TerrainUv(world));
#endif
    gl_CullDistance[0] = world.y - _ClipHeight;
    gl_Position = ToClip(world);
}
#pragma fragment
out vec4 result;
#ifdef _DITHERED_DEPTH_BLEND
// Blends the terrain with objects close behind it, by leaving out random pixels.
uniform sampler2D _CameraDepthTexture;
uniform float _DitheredDepthBlendRange;
void Dissolve() {
    float behind = LinearDepth(texelFetch(_CameraDepthTexture, ivec2(gl_FragCoord.xy), 0).r) - LinearDepth(gl_FragCoord.z);
    if (behind > 0 && behind < _DitheredDepthBlendRange * Random(gl_FragCoord.xy)) discard;
}
#else
void Dissolve() {}
#endif
#ifdef _LIGHT_MAP
uniform sampler2D _LightMap;
void main() {
    Dissolve();
    vec4 baked = texture(_LightMap, uv);
    vec3 light = baked.rgb * baked.rgb * BrightestGround;
    // Add details that are too fine for the light map, with slopes that the sun lights. Cliffs are textured from the
    // side that they face.
    vec3 facing = abs(cross(dFdx(world), dFdy(world)));
    vec4 place = facing.y * 1.3 > max(facing.x, facing.z) ? vec4(world.xz, _SunDirection.xz)
                 : facing.x > facing.z                    ? vec4(world.zy, _SunDirection.zy)
                                                          : vec4(world.xy, _SunDirection.xy);
    place.xy *= _Layer1_TerrainMap_ST.xy;
    // The texture's opacity contains stones and tufts of grass, which are visible only from nearby. Far away, there are
    // no fine details, because their repetition would be visible.
    vec4 grain = vec4(0);
    if (near > -1) grain = (texture(_Layer1_TerrainMap, place.xy) - 0.5) * vec2(min(1 + near, 1), max(near, 0)).xxxy;
    // Add larger rocks and ridges, which are still too fine for the light map. The texture is rotated, so that the two
    // don't repeat at the same places.
    vec2 turned = vec2(place.x * 0.8 - place.y * 0.6, place.x * 0.6 + place.y * 0.8);
    vec3 broad = texture(_Layer1_TerrainMap, turned * 0.19).rgb - 0.5;
    light *= max(1 + grain.b + grain.a * 1.6 + broad.b * 1.1 + dot(grain.rg + broad.rg * 1.2, place.zw) * (baked.a * 2.2), 0.2);
    result = vec4(mix(light, haze.rgb, haze.a), 1);
}
#else
void main() {
    Dissolve();
    vec2 uv = TerrainUv(world);
#ifdef _PIXEL_NORMALS
    vec3 normal = TerrainNormal(uv);
#endif
    result = vec4(WithFog(GroundLight(world, normal, uv).rgb, world), 1);
}
#endif

// Renders the light of the whole terrain, seen from above, into the light map. It doesn't change, so there is no need
// to compute it in each frame.
#pragma pass LightMap
#pragma depth always off
#pragma cull off
VARYING vec2 uv;
#pragma vertex
void main() {
    uv = FullScreenUv(gl_VertexID);
    gl_Position = FullScreenPosition(gl_VertexID);
}
#pragma fragment
out vec4 result;
void main() {
    vec3 world = (_ObjectToWorld * vec4((uv.x - 0.5) * _BoxSize.x, DecodeHeight(texture(_HeightMap, uv)) * _BoxSize.y,
                                        (uv.y - 0.5) * _BoxSize.z, 1)).xyz;
    vec4 light = GroundLight(world, TerrainNormal(uv), uv);
    result = vec4(sqrt(light.rgb / BrightestGround), light.a);
}

#pragma pass ShadowCaster
#pragma mask none
#pragma vertex
#include "ShadowCaster.glsl"
void main() {
    vec3 place = TerrainPosition(gl_VertexID, gl_InstanceID);
    gl_Position = CasterPosition(place, TerrainNormal(TerrainUv(place)));
}
#pragma fragment
void main() {}
