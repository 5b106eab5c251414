// The flame behind an engine, on an open cone along forward: blue and short at half throttle, long and bright at full.
// With _DISC the light in its nozzle, on a square.
#pragma property _Speedpercent 1
#pragma property _Brightness 2
#pragma keywords _DISC
#pragma queue 3015
#pragma type Transparent
#include "Common.glsl"
#include "Clouds.glsl"
uniform float _Speedpercent;
uniform float _Brightness;
VARYING vec3 world;
VARYING vec3 normal;
VARYING vec2 place;
VARYING float seen;  // through clouds

#pragma pass Forward
#pragma blend SourceAlpha OneMinusSourceAlpha
#pragma depth lequal off
#pragma cull off
#pragma vertex
void main() {
    float flicker = 0.94 + 0.06 * sin(_Time.x * 97 + _ObjectToWorld[3].x);
    place = vertexUv;
#ifdef _DISC
    vec3 middle = _ObjectToWorld[3].xyz;
    vec3 right = vec3(_View[0].x, _View[1].x, _View[2].x), up = vec3(_View[0].y, _View[1].y, _View[2].y);
    float size = length(_ObjectToWorld[0].xyz) * mix(0.6, 1, _Speedpercent) * flicker;
    world = middle + (right * vertexPosition.x + up * vertexPosition.y) * size;
    normal = up;
#else
    vec3 shape = vertexPosition * vec3(1, 1, mix(0.2, 1, _Speedpercent * _Speedpercent) * flicker);
    world = (_ObjectToWorld * vec4(shape, 1)).xyz;
    normal = normalize(mat3(_ObjectToWorld) * vertexNormal);
#endif
    seen = SeenThroughClouds(world);
    gl_Position = ToClip(world);
}
#pragma fragment
out vec4 result;
void main() {
    vec3 toEye = normalize(_CameraPosition.xyz - world), axis = normalize(_ObjectToWorld[2].xyz);
    float behind = dot(toEye, axis);
#ifdef _DISC
    float rim = clamp(1 - length(place * 2 - 1), 0, 1);
    vec3 color = mix(vec3(1, 0.25, 0.04), vec3(1, 0.78, 0.5), rim * rim);
    float thick = rim * rim * mix(0.35, 1, _Speedpercent) * clamp(behind * 2, 0, 1);
#else
    // 1 along the middle and 0 at the outline, wherever it is seen from
    float along = place.y;
    float facing = clamp(abs(dot(normalize(normal), toEye)) / max(sqrt(1 - behind * behind), 0.12), 0, 1);
    float thick = facing * facing * pow(1 - along, 1.4);
    // Shock diamonds: bright knots along the middle, fewer towards the end
    float knots = pow(0.5 + 0.5 * cos(along * 42), 4) * pow(facing, 6) * (1 - along) * _Speedpercent;
    vec3 color = mix(vec3(0.4, 0.58, 1), vec3(1, 0.3, 0.05), smoothstep(0.02, 0.3, along * (0.4 + _Speedpercent)));
    color = mix(color, vec3(1, 0.85, 0.62), clamp(thick * thick * thick * _Speedpercent * 0.8 + knots, 0, 1)) * (1 + knots);
    thick = clamp(thick * 1.25, 0, 1) * mix(0.35, 1, _Speedpercent);
#endif
    result = vec4(color * _Brightness, thick * seen * (1 - FogShare(world)));
}
