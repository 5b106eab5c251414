// The flame behind an engine, on an open cone along forward: blue and short at half throttle, long and bright at full.
#pragma property _Speedpercent 1
#pragma property _Brightness 2
#pragma queue 3015
#pragma type Transparent
#include "Common.glsl"
#include "Clouds.glsl"
uniform float _Speedpercent;
uniform float _Brightness;
VARYING vec3 world;
VARYING vec3 normal;
VARYING float along;
VARYING float seen;  // through clouds

#pragma pass Forward
#pragma blend SourceAlpha One
#pragma depth lequal off
#pragma cull off
#pragma vertex
void main() {
    along = vertexUv.y;
    float flicker = 0.94 + 0.06 * sin(_Time.x * 97 + _ObjectToWorld[3].x);
    vec3 place = vertexPosition * vec3(1, 1, mix(0.2, 1, _Speedpercent * _Speedpercent) * flicker);
    world = (_ObjectToWorld * vec4(place, 1)).xyz;
    normal = normalize(mat3(_ObjectToWorld) * vertexNormal);
    seen = SeenThroughClouds(world);
    gl_Position = ToClip(world);
}
#pragma fragment
out vec4 result;
void main() {
    float facing = abs(dot(normalize(normal), normalize(_CameraPosition.xyz - world)));
    float waves = 0.8 + 0.2 * sin(along * 34) * (1 - along);
    float thick = facing * facing * pow(1 - along, 1.8) * waves;
    vec3 color = mix(vec3(0.25, 0.5, 1), vec3(1, 0.32, 0.06), smoothstep(0.05, 0.45, along));
    color = mix(color, vec3(1, 0.97, 0.9), thick * thick * thick * _Speedpercent);
    result = vec4(color * _Brightness, thick * mix(0.25, 1, _Speedpercent) * seen * (1 - FogShare(world)));
}
