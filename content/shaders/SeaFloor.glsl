// Draws a plane at the depth at which water becomes opaque. It hides the sky below the horizon, which is slower to
// draw. Single pixels of it show between the segments of the sea, so it has the same haze.
#pragma property _BaseColor 0.035 0.25 0.34 1
#pragma queue 2400
#include "Common.glsl"
uniform vec4 _BaseColor;

#pragma pass Forward
#pragma cull off
VARYING vec3 light;
VARYING vec3 world;
#pragma vertex
void main() {
    light = ToLinear(_BaseColor.rgb) * (_SunColor.rgb * max(_SunDirection.y, 0) * 0.6 + _AmbientSky.rgb);
    world = (_ObjectToWorld * vec4(vertexPosition, 1)).xyz;
    gl_Position = ToClip(world);
}
#pragma fragment
out vec4 result;
void main() { result = vec4(WithFog(light, world), 1); }
