// Draws bushes on grassy ground, scattered over the terrain's segments without vertex data. They grow as the camera
// approaches, so that none appears suddenly.
#pragma property _ColorMap black
#pragma property _NoiseTex noise
#pragma keywords _RECEIVE_SHADOWS_OFF _ENVIRONMENTREFLECTIONS_OFF _SPECULARHIGHLIGHTS_OFF
#include "Common.glsl"
#include "Surface.glsl"
#include "Terrain.glsl"
uniform sampler2D _ColorMap;
uniform sampler2D _NoiseTex;
uniform float _RandomSeed;
uniform int _LodBias;
// Distances in metres at which bushes begin to grow and reach their full size.
const float FirstSeen = 1000, WholeFrom = 500;

#ifdef VERTEX
struct Bush {
    vec3 foot, ground;
    float size;  // 0 if there is no bush
    vec3 place;  // position of the corner (across and up), and a random number for each bush
};
// Returns the bush to which the current vertex belongs. In both directions, only every `skipped`-th bush exists, so
// that distant terrain has fewer.
Bush FindBush(int skipped) {
    vec4 segment = _SegmentData[gl_InstanceID];
    int finest = max((_SegmentResolution << _CurrentLod) >> (_LodBias / 2), 1), along = max(finest / skipped, 1);
    int number = gl_VertexID / 6, corner = gl_VertexID % 6;
    vec2 cell = vec2(number % along, number / along) * float(skipped);
    vec2 grid = segment.xy / segment.zw * float(finest) + cell + _RandomSeed;
    vec4 chance = fract(sin(vec4(dot(grid, vec2(12.9898, 78.233)), dot(grid, vec2(39.346, 11.135)),
                                 dot(grid, vec2(73.156, 52.235)), dot(grid, vec2(9.151, 83.721)))) * 43758.5453);
    vec2 uv = segment.xy + (cell + chance.xy) / float(finest) * segment.zw;

    Bush bush;
    bush.foot = (_ObjectToWorld * vec4((uv.x - 0.5) * _BoxSize.x, DecodeHeight(textureLod(_HeightMap, uv, 0)) * _BoxSize.y - 0.7,
                                       (uv.y - 0.5) * _BoxSize.z, 1)).xyz;
    bush.ground = ToLinear(textureLod(_ColorMap, uv, 1).rgb);
    bush.size = clamp((bush.ground.g / max(bush.ground.r, 1e-3) - 1.1) * 6, 0, 1) * step(2, bush.foot.y) * (0.5 + chance.z);
    int side = corner < 3 ? corner : corner - 2;  // the triangles are 0 1 2 and 1 2 3
    bush.place = vec3(float(side & 1) * 2 - 1, side >> 1, chance.w);
    return bush;
}
// Returns the position of the corner on the target. The bush turns its broad side towards the viewer.
vec4 Facing(Bush bush, vec3 toViewer) {
    if (bush.size < 0.01) return vec4(2, 2, 2, 1);
    vec3 right = normalize(vec3(toViewer.z, 1e-4, -toViewer.x));
    vec3 up = normalize(vec3(0, 1, 0) + cross(normalize(toViewer), right) * 2);
    return ToClip(bush.foot + bush.size * (right * (bush.place.x * 4) + up * (bush.place.y * 5.5)));
}
#endif
#ifdef FRAGMENT
bool IsGap(vec3 place, float leaves) {
    vec2 round_ = vec2(place.x, place.y * 1.35 - 0.35);
    return dot(round_, round_) + (leaves - 0.5) * 1.3 > 0.85;
}
#endif

#pragma pass Forward
#pragma cull off
VARYING vec3 light;
VARYING vec3 place;
#pragma vertex
void main() {
    Bush bush = FindBush(1 << _CurrentLod);
    vec3 toEye = _CameraPosition.xyz - bush.foot;
    bush.size *= 1 - smoothstep(WholeFrom, FirstSeen, length(toEye));
    place = bush.place;
    light = bush.ground * (_SunColor.rgb * (max(_SunDirection.y, 0) * 0.8 * StillShadow(bush.foot + _SunDirection.xyz * 15)) + _AmbientSky.rgb) * 1.1;
    light = WithFog(light, bush.foot);
    gl_Position = Facing(bush, toEye);
}
#pragma fragment
out vec4 result;
void main() {
    float leaves = texture(_NoiseTex, place.xy * vec2(0.12, 0.2) + place.z).b;
    if (IsGap(place, leaves)) discard;
    result = vec4(light * (0.6 + 0.8 * place.y + (leaves - 0.5) * 1.1), 1);
}

// Draws all bushes, because the shadow map covers the whole terrain. There is no bias, because it would be larger than
// a bush.
#pragma pass ShadowCaster
#pragma mask none
#pragma cull off
uniform vec4 _LightDirection;  // towards the light
VARYING vec3 place;
#pragma vertex
void main() {
    Bush bush = FindBush(1);
    place = bush.place;
    gl_Position = Facing(bush, _LightDirection.xyz);
}
#pragma fragment
void main() {
    if (IsGap(place, 0.5)) discard;
}
