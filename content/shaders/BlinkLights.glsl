// Draws small blinking lights that face the camera. All vertices of a light are at its centre. Their opacity tells
// where in the blink pattern the light starts.
#pragma property _Size 1
#pragma property _Brightness 4
#pragma queue 3016
#pragma type Transparent
#include "Common.glsl"
#include "Clouds.glsl"
uniform float _Size;  // metres
uniform float _Brightness;
uniform float _BlinkPattern[64];
VARYING vec2 uv;
VARYING vec4 color;

#pragma pass Forward
#pragma blend SourceAlpha One
#pragma depth lequal off
#pragma cull off
#pragma vertex
void main() {
    vec3 middle = (_ObjectToWorld * vec4(vertexPosition, 1)).xyz;
    uv = vertexUv * 2 - 1;
    int beat = int(_Time.x * 6 + vertexColor.a * 64);
    float lit = mix(0.15, 1, _BlinkPattern[beat % 64]);
    // Distant lights stay at least as large as a pixel.
    float size = max(_Size, distance(middle, _CameraPosition.xyz) * 0.001);
    vec3 right = vec3(_View[0].x, _View[1].x, _View[2].x), up = vec3(_View[0].y, _View[1].y, _View[2].y);
    // In sunlight, they are hardly visible.
    float dark = mix(1, 0.2, clamp(_SunColor.r * 0.8, 0, 1));
    color = vec4(vertexColor.rgb, dark * lit * SeenThroughClouds(middle) * (1 - FogShare(middle)));
    gl_Position = ToClip(middle + (right * uv.x + up * uv.y) * size);
}
#pragma fragment
out vec4 result;
void main() {
    float rim = clamp(1 - length(uv), 0, 1);
    result = vec4(ToLinear(color.rgb) * _Brightness, color.a * rim * rim * (3 - 2 * rim));
}
