// The flame behind an engine, on an open cone along forward: blue and short at half throttle, long and bright at full.
#pragma property _Speedpercent 1
#pragma property _Brightness 2
#pragma queue 3015
#pragma type Transparent
#include "Common.glsl"
uniform float _Speedpercent;
uniform float _Brightness;
VARYING vec3 world;
VARYING vec3 normal;
VARYING float along;

#pragma pass Forward
#pragma blend SourceAlpha OneMinusSourceAlpha
#pragma depth lequal off
#pragma cull off
#pragma vertex
void main() {
    along = vertexUv.y;
    float flicker = 0.94 + 0.06 * sin(_Time.x * 97 + _ObjectToWorld[3].x);
    vec3 place = vertexPosition * vec3(1, 1, mix(0.2, 1, _Speedpercent * _Speedpercent) * flicker);
    world = (_ObjectToWorld * vec4(place, 1)).xyz;
    normal = normalize(mat3(_ObjectToWorld) * vertexNormal);
    gl_Position = ToClip(world);
}
#pragma fragment
out vec4 result;
void main() {
    float facing = abs(dot(normalize(normal), normalize(_CameraPosition.xyz - world)));
    float thick = facing * facing * pow(1 - along, 1.4);
    // Shock diamonds: bright knots along the middle, fewer towards the end
    float knots = pow(0.5 + 0.5 * cos(along * 42), 4) * pow(facing, 6) * (1 - along) * _Speedpercent;
    vec3 color = mix(vec3(0.2, 0.42, 1), vec3(1, 0.3, 0.05), smoothstep(0.02, 0.3, along * (0.4 + _Speedpercent)));
    color = mix(color, vec3(1, 0.85, 0.62), clamp(thick * thick * _Speedpercent + knots, 0, 1));
    result = vec4(color * _Brightness * (1 + knots), thick * mix(0.35, 1, _Speedpercent) * (1 - FogShare(world)));
}
