// Draws a bright outline around an object: an enlarged copy behind it, which is only visible beside the object.
#pragma property _BaseColor 1 1 1 1
#pragma property _Width 0.005
#pragma property _Brightness 2
#pragma queue 3012
#pragma type Transparent
#include "Common.glsl"
#include "Clouds.glsl"
uniform vec4 _BaseColor;
uniform float _Width;  // relative to the target's height
uniform float _Brightness;
VARYING float seen;  // how much is visible through clouds and haze

#pragma pass Forward
#pragma blend SourceAlpha OneMinusSourceAlpha
#pragma depth lequal off
#pragma cull off
#pragma vertex
void main() {
    vec3 world = (_ObjectToWorld * vec4(vertexPosition, 1)).xyz;
    // Move vertices away from the centre, too. Along the normals alone, gaps would open at hard edges.
    vec3 away = mat3(_ObjectToWorld) * (normalize(vertexPosition + vec3(1e-4)) * 0.25 + vertexNormal);
    vec4 place = ToClip(world), beside = ToClip(world + away * 0.1);
    vec2 way = (beside.xy / beside.w - place.xy / place.w) * _TargetSize.xy;
    // Distant objects get a thinner outline. Otherwise, little else would be visible of them.
    float width = _Width * min(90 / distance(world, _CameraPosition.xyz), 1);
    place.xy += way / max(length(way), 1e-4) * (2 * width * _TargetSize.y * place.w) * _TargetSize.zw;
    seen = SeenThroughClouds(world) * (1 - FogShare(world));
    // Moves only the depth, so that the object hides the part of the copy that it covers.
    const float Behind = 40;  // in metres, more than the length of a jet
    vec4 behind = ToClip(world + normalize(world - _CameraPosition.xyz) * Behind);
    place.z = behind.z / behind.w * place.w;
    gl_Position = place;
}
#pragma fragment
out vec4 result;
void main() { result = vec4(ToLinear(_BaseColor.rgb) * _Brightness, _BaseColor.a * seen); }
