// The flame behind an engine: blue and short at half throttle, long and bright at full. It fills a box along forward; a
// pixel adds up what glows along its ray.
#pragma property _Speedpercent 1
#pragma property _Brightness 2.2
#pragma queue 3015
#pragma type Transparent
#include "Common.glsl"
#include "Clouds.glsl"
uniform float _Speedpercent;
uniform float _Brightness;
uniform sampler2D _CameraDepthTexture;
// Across in radii of the nozzle, along from 0 to 1.
VARYING vec3 inside;
VARYING vec3 eye;
VARYING float seen;

#pragma pass Forward
#pragma blend SourceAlpha OneMinusSourceAlpha
#pragma depth always off
#pragma cull front
#pragma vertex
void main() {
    float flicker = 0.94 + 0.06 * sin(_Time.x * 97 + _ObjectToWorld[3].x);
    vec3 start = _ObjectToWorld[3].xyz, away = _CameraPosition.xyz - start;
    vec3 right = _ObjectToWorld[0].xyz, up = _ObjectToWorld[1].xyz;
    vec3 along = _ObjectToWorld[2].xyz * (mix(0.25, 1, _Speedpercent * _Speedpercent) * flicker);
    inside = vertexPosition;
    eye = vec3(dot(away, right) / dot(right, right), dot(away, up) / dot(up, up), dot(away, along) / dot(along, along));
    vec3 world = start + right * inside.x + up * inside.y + along * inside.z;
    seen = SeenThroughClouds(start) * (1 - FogShare(start));
    gl_Position = ToClip(world);
}
#pragma fragment
out vec4 result;
const float Half = 1.8;  // of the box, across
const int Steps = 9;
void main() {
    // From where the ray enters the box to its far side, or to what stands in between.
    vec3 ray = inside - eye;
    vec3 enters = min((vec3(-Half, -Half, 0) - eye) / ray, (vec3(Half, Half, 1) - eye) / ray);
    float from = max(max(enters.x, enters.y), max(enters.z, 0));
    float behind = LinearDepth(texelFetch(_CameraDepthTexture, ivec2(gl_FragCoord.xy), 0).r);
    float pace = (min(behind / LinearDepth(gl_FragCoord.z), 1) - from) / float(Steps);
    if (pace <= 0) discard;

    float power = _Speedpercent, reach = length(_ObjectToWorld[2].xyz) / length(_ObjectToWorld[0].xyz);
    float radii = length(ray * vec3(1, 1, reach * mix(0.25, 1, power * power))) * pace;
    vec3 light = vec3(0);
    float thick = 0;
    for (int i = 0; i < Steps; ++i) {
        vec3 p = eye + ray * (from + pace * (float(i) + 0.5));
        float width = mix(0.62, 0.3, p.z), across = dot(p.xy, p.xy) / (width * width), left = 1 - p.z;
        float core = exp(-across), flame = core * pow(left, 1.5);
        // Shock diamonds: bright knots along the middle, fewer towards the end.
        float knots = pow(0.5 + 0.5 * cos(p.z * 40), 4) * core * core * left * power;
        // What the nozzle's heat lights up around it.
        float halo = 0.12 * exp(-dot(p.xy, p.xy) * 1.1 - p.z * reach * 0.8);
        vec3 color = mix(vec3(0.3, 0.5, 1), vec3(1, 0.36, 0.07), smoothstep(0.0, 0.3, p.z * 0.5 + power * 0.5 - 0.2));
        color = mix(color, vec3(1, 0.86, 0.66), clamp(flame * flame * power + knots, 0, 1)) * (1 + 1.5 * knots);
        light += color * flame + vec3(1, 0.34, 0.1) * halo;
        thick += flame + halo;
    }
    float opacity = 1 - exp(-thick * radii * mix(0.5, 1.5, power));
    result = vec4(light / max(thick, 1e-4) * _Brightness, opacity * seen);
}
