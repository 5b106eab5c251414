// Computes the light that surfaces reflect.
#include "Shadows.glsl"
uniform samplerCube _Reflection;
uniform vec4 _ReflectionParams;  // strength, number of the most blurred level

struct Surface {
    vec3 color;
    vec3 normal;
    float smoothness;
    float metallic;
};

uniform mat3 _NormalToWorld;
// Keeps the normal's length if the object is scaled evenly.
vec3 NormalToWorld(vec3 normal) { return _NormalToWorld * normal; }

vec3 Ambient(vec3 normal) {
    return mix(_AmbientEquator.rgb, normal.y > 0 ? _AmbientSky.rgb : _AmbientGround.rgb, abs(normal.y));
}

// Returns the light from a direction. Higher levels are more blurred.
vec3 Reflection(vec3 direction, float level) {
    return ToLinear(textureLod(_Reflection, direction, level).rgb) * _ReflectionParams.x;
}

// Like Shade, but only for rough surfaces such as soil and rock, and much faster.
vec3 ShadeMatte(vec3 color, vec3 normal, vec3 world) {
    float light = max(dot(normal, _SunDirection.xyz), 0);
    return color * (_SunColor.rgb * (light * SunShadow(world)) + Ambient(normal));
}

// Returns the light that a surface reflects towards the camera.
vec3 Shade(Surface s, vec3 world) {
    vec3 eye = normalize(_CameraPosition.xyz - world);
    float facing = dot(s.normal, _SunDirection.xyz);
    float light = max(facing, 0);
    if (light > 0) light *= SunShadow(world);

    vec3 mirrored = mix(vec3(0.04), s.color, s.metallic);
    vec3 diffuse = s.color * (1 - s.metallic);
    float rough = 1 - s.smoothness;
    float spread = max(rough * rough, 0.02);
    vec3 halfway = normalize(_SunDirection.xyz + eye);
    float nh = clamp(dot(s.normal, halfway), 0, 1), lh = clamp(dot(_SunDirection.xyz, halfway), 0, 1);
    float d = nh * nh * (spread * spread - 1) + 1.00001;
    float gloss = spread * spread / (max(0.1, lh * lh) * (spread * 4 + 2) * d * d);
    vec3 sum = (diffuse + mirrored * min(gloss, 30)) * _SunColor.rgb * light;

    sum += diffuse * Ambient(s.normal);
    vec3 reflected = reflect(-eye, s.normal);
    vec3 around = Ambient(reflected);
    if (_ReflectionParams.x > 0)
        around = Reflection(reflected, rough * _ReflectionParams.y);
    float edge = 1 - clamp(dot(s.normal, eye), 0, 1);
    edge *= edge;
    return sum + around * mix(mirrored, vec3(max(s.smoothness, mirrored.r)), edge * edge) / (1 + spread * spread);
}
