// For passes named ShadowCaster: moves surfaces a little away from the light, so that they don't cast shadows on
// themselves.

uniform vec4 _ShadowBias;      // distances along the light and along the normal
uniform vec4 _LightDirection;  // towards the light

vec4 CasterPosition(vec3 world, vec3 normal) {
    float slope = 1 - clamp(dot(_LightDirection.xyz, normal), 0, 1);
    vec3 moved = world + _LightDirection.xyz * _ShadowBias.x + normal * (slope * _ShadowBias.y);
    vec4 clip = ToClip(moved);
    // Objects in front of the near plane cast shadows, too.
    clip.z = min(clip.z, clip.w);
    return clip;
}
