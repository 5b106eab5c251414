// Draws the flame behind an engine: short and blue at half throttle, long and bright at full throttle. The object is a
// box around the flame. Each pixel sums up the light along its ray through this box.
#pragma property _Speedpercent 1
#pragma property _Brightness 2.2
#pragma queue 3015
#pragma type Transparent
#include "Common.glsl"
#include "Clouds.glsl"
uniform float _Speedpercent;
uniform float _Brightness;
uniform sampler2D _CameraDepthTexture;
// A point in the box: x and y relative to the nozzle's radius, z from the nozzle (0) to the flame's tip (1).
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
const float Half = 1.8;  // half the width of the box
const int Steps = 9;
void main() {
    // The ray begins where it enters the box, and ends at the box's far side or at an object in front of that.
    vec3 ray = inside - eye;
    vec3 enters = min((vec3(-Half, -Half, 0) - eye) / ray, (vec3(Half, Half, 1) - eye) / ray);
    float from = max(max(enters.x, enters.y), max(enters.z, 0));
    float behind = LinearDepth(texelFetch(_CameraDepthTexture, ivec2(gl_FragCoord.xy), 0).r);
    float pace = (min(behind / LinearDepth(gl_FragCoord.z), 1) - from) / float(Steps);
    if (pace <= 0) discard;

    float power = _Speedpercent, reach = length(_ObjectToWorld[2].xyz) / length(_ObjectToWorld[0].xyz);
    float burning = smoothstep(0.45, 1.0, power);  // the afterburner, which adds an orange flame at high throttle
    float radii = length(ray * vec3(1, 1, reach * mix(0.25, 1, power * power))) * pace;
    vec3 light = vec3(0);
    float thick = 0;
    for (int i = 0; i < Steps; ++i) {
        vec3 p = eye + ray * (from + pace * (float(i) + 0.5));
        float width = mix(0.7, 0.22, p.z), across = dot(p.xy, p.xy) / (width * width), left = 1 - p.z;
        float core = exp(-across * (0.6 + across)), flame = core * left * mix(left, 1, 0.5 * burning);
        // Shock diamonds: bright spots along the middle, which get weaker towards the tip.
        // Some drivers return a cosine below -1.
        float knot = max(0.5 + 0.5 * cos(p.z * 44), 0);
        float knots = knot * knot * knot * exp(-across * 3) * left * power;
        // Faint light around the flame.
        float halo = 0.07 * exp(-dot(p.xy, p.xy) * 1.3 - p.z * reach * 0.8);
        vec3 color = mix(vec3(0.16, 0.36, 1), vec3(1, 0.3, 0.04), burning * smoothstep(0.02, 0.4, p.z + 0.1 * across));
        color = mix(color, vec3(1, 0.9, 0.78), clamp(exp(-across * 5) * left * left * (0.35 + 0.5 * burning) + knots, 0, 1));
        color *= 1 + 1.6 * knots;
        light += color * flame + mix(vec3(0.2, 0.4, 1), vec3(1, 0.34, 0.1), burning) * halo;
        thick += flame + halo;
    }
    float opacity = 1 - exp(-thick * radii * mix(0.5, 1.5, power));
    result = vec4(light / max(thick, 1e-4) * _Brightness, opacity * seen);
}
