// Shadows from the sun. There are two shadow maps: one follows the camera, the other contains all static objects of the
// scene.

#pragma keywords _SUN_SHADOW _SOFT_SHADOW _SHADOW_PROBE

uniform sampler2DShadow _SunShadowTexture;
uniform mat4 _SunShadowProjection;
uniform vec4 _SunShadowParams;  // half a pixel, then scale and offset from the drawn part to the whole shadow map

uniform sampler2DShadow _ShadowProbeTexture;
uniform mat4 _shadowProbeProjection;

// Returns the position of a point in the static shadow map. Vertices can compute it, because the sun's rays are
// parallel.
vec3 StillShadowPlace(vec3 world) { return (_shadowProbeProjection * vec4(world, 1)).xyz * vec3(0.5, 0.5, -0.5) + 0.5; }

// Returns the share of sunlight that static objects let through.
float StillShadowAt(vec3 place) {
#ifdef _SHADOW_PROBE
    return place == clamp(place, vec3(0), vec3(1)) ? texture(_ShadowProbeTexture, place) : 1;
#else
    return 1;
#endif
}
float StillShadow(vec3 world) { return StillShadowAt(StillShadowPlace(world)); }

// Returns the share of sunlight that reaches a point.
float SunShadow(vec3 world) {
    float light = 1;
#ifdef _SUN_SHADOW
    vec4 place = _SunShadowProjection * vec4(world, 1);
    vec3 at = place.xyz * vec3(0.5, 0.5, -0.5) + 0.5;
    vec2 pixel = vec2(_SunShadowParams.x, -_SunShadowParams.x);
#ifdef _SOFT_SHADOW
    vec4 steps = pixel.xyxy * vec4(3, 3, 1, 1);
    float near = (texture(_SunShadowTexture, at + vec3(steps.xz, 0)) + texture(_SunShadowTexture, at + vec3(steps.wx, 0)) +
                  texture(_SunShadowTexture, at + vec3(steps.yw, 0)) + texture(_SunShadowTexture, at + vec3(steps.zy, 0))) * 0.25;
#else
    float near = (texture(_SunShadowTexture, at + vec3(pixel.xx, 0)) + texture(_SunShadowTexture, at + vec3(pixel.yy, 0))) * 0.5;
#endif
    // There are no shadows outside the shadow map.
    if (at != clamp(at, vec3(0), vec3(1))) near = 1;
    vec2 edge = smoothstep(vec2(0.85), vec2(1), abs(place.xy * _SunShadowParams.y + _SunShadowParams.zw));
    light = mix(near, 1, max(edge.x, edge.y));
#endif
    return min(light, StillShadow(world));
}
