// An aircraft's colours under its paint job and its decals. Opacity of the aircraft's own colours says how far a paint
// job may cover a place.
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
uniform float _PaintjobOnly;  // 1: all else is black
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
void main() {
    vec4 own = texture(_Albedo, uv);
    // Gaps between panels, rivets and dirt stay visible: what is darker than its surroundings.
    float around = dot(textureLod(_Albedo, uv, 3.0).rgb, Brightness);
    float relief = clamp(dot(own.rgb, Brightness) / max(around, 0.02), 0.6, 1.04);
    vec3 paint = texture(_Paintjob, uv * _Paintjob_ST.xy + _Paintjob_ST.zw).rgb * relief;
    vec3 color = mix(own.rgb * (1 - _PaintjobOnly), paint, own.a * _PaintjobStr);

    vec3 place = texture(_DecalUvMap, uv).rgb;
    vec4 decal = texture(_Decal, place.rg);
    float marked = decal.a * step(0.99, place.b);
    result = vec4(mix(color, decal.rgb * relief, marked), own.a * (1 - marked));
}
