// Values and functions for all shaders: the camera, the scene's light and the object's transform.

uniform mat4 _ObjectToWorld;
uniform mat4 _View;
uniform mat4 _ViewProjection;
uniform mat4 _InverseViewProjection;
uniform vec4 _CameraPosition;
uniform vec4 _DepthParams;
// Width and height in pixels, then 1 / width and 1 / height.
uniform vec4 _TargetSize;
// Time in seconds, then the duration of this frame.
uniform vec4 _Time;

uniform vec4 _SunDirection;  // towards the sun
uniform vec4 _SunColor;
uniform vec4 _AmbientSky;
uniform vec4 _AmbientEquator;
uniform vec4 _AmbientGround;
uniform vec4 _FogColor;
uniform vec4 _FogParams;  // start, 1 / range, 1 if there is fog

// Colours and textures are sRGB, but light has to be computed with linear values.
vec3 ToLinear(vec3 color) { return color * (color * (color * 0.305306011 + 0.682171111) + 0.012522878); }
vec3 ToScreen(vec3 light) { return max(1.055 * pow(max(light, vec3(0)), vec3(0.416666667)) - 0.055, vec3(0)); }

vec4 ToClip(vec3 world) { return _ViewProjection * vec4(world, 1); }

// These return a corner (0, 1 or 2) of a triangle that covers the whole target.
vec2 FullScreenUv(int corner) { return vec2((corner & 1) * 2, corner & 2); }
vec4 FullScreenPosition(int corner) { return vec4(FullScreenUv(corner) * 2 - 1, 0, 1); }

// Returns the distance from the camera along its forward axis, for a value from a depth texture.
float LinearDepth(float stored) {
    if (_DepthParams.z == 0) return (stored - _DepthParams.y) / _DepthParams.x;
    return _DepthParams.y / (stored - _DepthParams.x);
}
vec3 WorldFromDepth(vec2 uv, float stored) {
    vec4 p = _InverseViewProjection * vec4(uv * 2 - 1, stored, 1);
    return p.xyz / p.w;
}

float Random(vec2 p) { return fract(52.9829189 * fract(dot(p, vec2(0.06711056, 0.00583715)))); }

// Returns how much of a point is hidden by fog, from 0 to 1.
float FogShare(vec3 world) {
    float share = clamp((distance(world, _CameraPosition.xyz) - _FogParams.x) * _FogParams.y, 0, 1);
    return _FogParams.z * share * (2 - share);
}
// Returns the colour of the haze in a direction. It glows around the sun, more so when the sun is low.
vec3 Haze(vec3 direction) {
    float near = max(dot(direction, _SunDirection.xyz), 0);
    near *= near;
    return _FogColor.rgb + _SunColor.rgb * (near * near * 0.3 * (1 - clamp(_SunDirection.y * 1.4, 0, 1)));
}
vec3 WithFog(vec3 color, vec3 world) {
    float share = FogShare(world);
    return share > 0 ? mix(color, Haze(normalize(world - _CameraPosition.xyz)), share) : color;
}
