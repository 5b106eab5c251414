// Draws solid surfaces in the light of the sun and the sky.
#pragma property _BaseMap white
#pragma property _BaseColor 1 1 1 1
#pragma property _Smoothness 0.5
#pragma property _Metallic 0
#pragma property _EmissionMap white
#pragma property _EmissionColor 0 0 0 1
#pragma property _Paintjob white
#pragma property _PaintjobStr 0
#pragma keywords _EMISSION _PAINTJOB
#include "Common.glsl"
#include "Surface.glsl"
uniform sampler2D _BaseMap;
uniform vec4 _BaseMap_ST;
uniform vec4 _BaseColor;
uniform float _Smoothness;
uniform float _Metallic;
uniform sampler2D _EmissionMap;
uniform vec4 _EmissionColor;
uniform sampler2D _Paintjob;  // a pattern that is shown over the colours, depending on their opacity
uniform float _PaintjobStr;

#pragma pass Forward
VARYING vec3 world;
VARYING vec3 normal;
VARYING vec2 uv;
VARYING vec4 color;
#pragma vertex
void main() {
    world = (_ObjectToWorld * vec4(vertexPosition, 1)).xyz;
    normal = NormalToWorld(vertexNormal);
    uv = vertexUv * _BaseMap_ST.xy + _BaseMap_ST.zw;
    color = vertexColor;
    gl_Position = ToClip(world);
}
#pragma fragment
out vec4 result;
void main() {
    Surface surface;
    vec4 own = texture(_BaseMap, uv);
#ifdef _PAINTJOB
    own.rgb = mix(own.rgb, texture(_Paintjob, uv * 2).rgb, own.a * _PaintjobStr);
#endif
    surface.color = ToLinear(own.rgb * _BaseColor.rgb * color.rgb);
    surface.normal = normalize(normal);
    // Faces with a low opacity are made of glass or polished metal.
    surface.smoothness = mix(0.94, _Smoothness, color.a);
    surface.metallic = mix(0.55, _Metallic, color.a);
    vec3 light = Shade(surface, world);
#ifdef _EMISSION
    light += ToLinear(texture(_EmissionMap, uv).rgb) * _EmissionColor.rgb;
#endif
    result = vec4(WithFog(light, world), 1);
}

#pragma pass ShadowCaster
#pragma mask none
#pragma vertex
#include "ShadowCaster.glsl"
void main() { gl_Position = CasterPosition((_ObjectToWorld * vec4(vertexPosition, 1)).xyz, NormalToWorld(vertexNormal)); }
#pragma fragment
void main() {}
