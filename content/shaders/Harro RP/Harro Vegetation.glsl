// Bushes on grassy land, strewn over its segments without vertex data. They grow with the nearness of the eye, so that
// none appears at once.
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
const float FirstSeen = 1000, WholeFrom = 500;  // metres

#pragma pass Forward
#pragma cull off
VARYING vec3 light;
VARYING vec3 place;  // across and up, and what tells one bush from the others
#pragma vertex
void main() {
    vec4 segment = _SegmentData[gl_InstanceID];
    int along = max(_SegmentResolution >> (_LodBias / 2), 1), bush = gl_VertexID / 6, corner = gl_VertexID % 6;
    vec2 cell = vec2(bush % along, bush / along), grid = segment.xy / segment.zw * float(along) + cell + _RandomSeed;
    vec4 chance = fract(sin(vec4(dot(grid, vec2(12.9898, 78.233)), dot(grid, vec2(39.346, 11.135)),
                                 dot(grid, vec2(73.156, 52.235)), dot(grid, vec2(9.151, 83.721)))) * 43758.5453);
    vec2 uv = segment.xy + (cell + chance.xy) / float(along) * segment.zw;
    vec3 foot = (_ObjectToWorld * vec4((uv.x - 0.5) * _BoxSize.x, DecodeHeight(textureLod(_HeightMap, uv, 0)) * _BoxSize.y - 0.7,
                                       (uv.y - 0.5) * _BoxSize.z, 1)).xyz;

    vec3 toEye = _CameraPosition.xyz - foot, ground = ToLinear(textureLod(_ColorMap, uv, 1).rgb);
    float grassy = clamp((ground.g / max(ground.r, 1e-3) - 1.1) * 6, 0, 1) * step(2, foot.y);
    float size = grassy * (0.5 + chance.z) * smoothstep(FirstSeen, WholeFrom, length(toEye));
    int side = corner < 3 ? corner : corner - 2;  // 0 1 2, 1 2 3
    place = vec3(float(side & 1) * 2 - 1, side >> 1, chance.w);
    vec3 right = normalize(vec3(toEye.z, 0, -toEye.x));
    vec3 up = normalize(vec3(0, 1, 0) + cross(normalize(toEye), right) * 2);
    vec3 world = foot + size * (right * (place.x * 4) + up * (place.y * 5.5));

    light = ground * (_SunColor.rgb * (max(_SunDirection.y, 0) * 0.8 * StillShadow(foot)) + _AmbientSky.rgb) * 1.1;
    light = WithFog(light, foot);
    gl_Position = size > 0.01 ? ToClip(world) : vec4(2, 2, 2, 1);
}
#pragma fragment
out vec4 result;
void main() {
    float leaves = texture(_NoiseTex, place.xy * vec2(0.12, 0.2) + place.z).b;
    vec2 round_ = vec2(place.x, place.y * 1.35 - 0.35);
    if (dot(round_, round_) + (leaves - 0.5) * 1.3 > 0.85) discard;
    result = vec4(light * (0.6 + 0.8 * place.y + (leaves - 0.5) * 1.1), 1);
}
