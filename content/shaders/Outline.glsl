// A rim of light around an object: the far sides of a larger one, which only show beside it.
#pragma property _BaseColor 1 1 1 1
#pragma property _Distance 0.12
#pragma property _Brightness 2
#pragma queue 3012
#pragma type Transparent
#include "Common.glsl"
#include "Clouds.glsl"
uniform vec4 _BaseColor;
uniform float _Distance;  // from the surface
uniform float _Brightness;
VARYING vec3 world;
VARYING vec3 normal;
VARYING float seen;  // through clouds

#pragma pass Forward
#pragma blend SourceAlpha OneMinusSourceAlpha
#pragma depth lequal off
#pragma cull front
#pragma vertex
void main() {
    vec3 middle = _ObjectToWorld[3].xyz;
    // From afar as wide as a few pixels
    float width = max(_Distance, distance(middle, _CameraPosition.xyz) * 0.004);
    // Mostly away from the middle: along the normals alone it would burst open at the edges.
    vec3 away = normalize(vertexPosition + vec3(1e-4)) * 0.6 + vertexNormal * 0.4;
    normal = normalize(mat3(_ObjectToWorld) * vertexNormal);
    world = (_ObjectToWorld * vec4(vertexPosition + away * width, 1)).xyz;
    seen = SeenThroughClouds(world);
    gl_Position = ToClip(world);
}
#pragma fragment
out vec4 result;
void main() {
    // Softer towards its outer edge
    float facing = abs(dot(normalize(normal), normalize(_CameraPosition.xyz - world)));
    float alpha = smoothstep(0, 0.35, facing) * _BaseColor.a;
    result = vec4(ToLinear(_BaseColor.rgb) * _Brightness, alpha * seen * (1 - FogShare(world)));
}
