// Draws a layer of light around an object, which is brightest at the outline.
#pragma property _BaseColor 1 1 1 1
#pragma property _NoiseTex noise
#pragma property _Distance 0.35
#pragma property _Brightness 2
#pragma queue 3012
#pragma type Transparent
#include "Common.glsl"
#include "Clouds.glsl"
uniform vec4 _BaseColor;
uniform sampler2D _NoiseTex;
uniform float _Distance;  // from the object's surface
uniform float _Brightness;
VARYING vec3 world;
VARYING vec3 normal;
VARYING vec2 place;
VARYING float seen;  // how much is visible through clouds

#pragma pass Forward
#pragma blend SourceAlpha One
#pragma depth lequal off
#pragma cull back
#pragma vertex
void main() {
    normal = normalize(mat3(_ObjectToWorld) * vertexNormal);
    // Move vertices mostly away from the centre. Along the normals alone, gaps would open at hard edges.
    vec3 away = normalize(vertexPosition + vec3(1e-4)) * 0.6 + vertexNormal * 0.4;
    world = (_ObjectToWorld * vec4(vertexPosition + away * _Distance, 1)).xyz;
    place = vertexPosition.xz * 0.07;
    seen = SeenThroughClouds(world);
    gl_Position = ToClip(world);
}
#pragma fragment
out vec4 result;
void main() {
    float facing = abs(dot(normalize(normal), normalize(_CameraPosition.xyz - world)));
    float rim = 1 - facing;
    rim *= rim;
    float cloud = texture(_NoiseTex, place + vec2(0, _Time.x * 0.12)).b;
    float alpha = (0.12 + rim) * (0.5 + cloud) * _BaseColor.a;
    result = vec4(ToLinear(_BaseColor.rgb) * _Brightness, alpha * seen * (1 - FogShare(world)));
}
