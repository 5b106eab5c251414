// Combines an aircraft's colours with its paint job and its decals. The opacity of the aircraft's own texture tells how
// much of the paint job is visible at a point.
#pragma property _Albedo white
#pragma property _DecalUvMap black
#pragma property _Paintjob black
#pragma property _PaintjobStr 0
#pragma property _PaintjobOnly 0
#include "Common.glsl"
uniform sampler2D _Albedo;
uniform sampler2D _DecalUvMap;
uniform sampler2D _Paintjob;
uniform vec4 _Paintjob_ST;
uniform float _PaintjobStr;
uniform float _PaintjobOnly;  // 1 makes everything else black
uniform sampler2D _Decal;
VARYING vec2 uv;

#pragma pass
#pragma depth always off
#pragma cull off
#pragma vertex
void main() {
    uv = FullScreenUv(gl_VertexID);
    gl_Position = FullScreenPosition(gl_VertexID);
}
#pragma fragment
out vec4 result;
const vec3 Brightness = vec3(0.3, 0.59, 0.11);
// Returns the mean colour of the part of a decal that a texel covers, which gives the decal a smooth outline. The
// neighbours' coordinates tell the size of this part. They have few bits, so they must be several texels apart.
vec4 SmoothDecal(vec2 place) {
    const float Reach = 4;
    vec2 texel = Reach / vec2(textureSize(_DecalUvMap, 0));
    vec3 left = textureLod(_DecalUvMap, uv - vec2(texel.x, 0), 0.0).rgb;
    vec3 right = textureLod(_DecalUvMap, uv + vec2(texel.x, 0), 0.0).rgb;
    vec3 below = textureLod(_DecalUvMap, uv - vec2(0, texel.y), 0.0).rgb;
    vec3 above = textureLod(_DecalUvMap, uv + vec2(0, texel.y), 0.0).rgb;
    if (min(min(left.b, right.b), min(below.b, above.b)) < 0.99) return textureLod(_Decal, place, 0.0);
    place = (left.rg + right.rg + below.rg + above.rg) / 4;
    vec2 across = (right.rg - left.rg) / (2 * Reach), up = (above.rg - below.rg) / (2 * Reach);
    vec4 sum = vec4(0);
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) {
            vec2 share = (vec2(column, row) - 1.5) / 4;
            vec4 one = textureLod(_Decal, place + share.x * across + share.y * up, 0.0);
            sum += vec4(one.rgb * one.a, one.a);
        }
    }
    return vec4(sum.rgb / max(sum.a, 0.001), sum.a / 16);
}
void main() {
    vec4 own = texture(_Albedo, uv);
    // Whatever is darker than its surroundings stays visible: gaps between panels, rivets and dirt.
    float around = dot(textureLod(_Albedo, uv, 3.0).rgb, Brightness);
    float relief = clamp(dot(own.rgb, Brightness) / max(around, 0.02), 0.6, 1.04);
    vec3 paint = texture(_Paintjob, uv * _Paintjob_ST.xy + _Paintjob_ST.zw).rgb * relief;
    vec3 color = mix(own.rgb * (1 - _PaintjobOnly), paint, own.a * _PaintjobStr);

    vec3 place = texture(_DecalUvMap, uv).rgb;
    vec4 decal = place.b < 0.99 ? vec4(0) : SmoothDecal(place.rg);
    float marked = decal.a;
    result = vec4(mix(color, decal.rgb * relief, marked), own.a * (1 - marked));
}
