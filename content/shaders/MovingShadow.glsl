// Draws the shadow of an object in the air: first its shape, as seen from the sun, then this shape on land and sea.
#pragma queue 2950
#pragma type Transparent
#include "Common.glsl"
#include "Shadows.glsl"
uniform sampler2D _CameraDepthTexture;
uniform sampler2D _ShadowShapes;
uniform mat4 _ToShadow;      // from the world into a box along the light, with coordinates from -0.5 to 0.5
uniform vec4 _ShadowCell;    // corner and side of the object's shape in the texture of all shapes
uniform vec4 _ShadowParams;  // width of the soft edge relative to the shape, strength

#pragma pass Forward
#pragma blend SourceAlpha OneMinusSourceAlpha
#pragma mask rgb
#pragma depth always off
#pragma cull front
#pragma vertex
void main() { gl_Position = ToClip((_ObjectToWorld * vec4(vertexPosition, 1)).xyz); }
#pragma fragment
out vec4 result;
float ShapeAt(vec2 place) {
    // Keep a distance from the edges, so that neighbouring shapes aren't visible.
    return texture(_ShadowShapes, _ShadowCell.xy + clamp(place, vec2(0.01), vec2(0.99)) * _ShadowCell.z).r;
}
void main() {
    vec3 world = WorldFromDepth(gl_FragCoord.xy * _TargetSize.zw, texelFetch(_CameraDepthTexture, ivec2(gl_FragCoord.xy), 0).r);
    // The sea hides the ground below it, so use the point on its surface instead.
    vec3 eye = _CameraPosition.xyz;
    if (world.y < 0 && eye.y > 0) world = mix(eye, world, eye.y / (eye.y - world.y));
    vec3 place = (_ToShadow * vec4(world, 1)).xyz;
    float dark = 0;
    if (all(lessThan(abs(place), vec3(0.5)))) {
        const vec2 Around[8] = vec2[](vec2(1, 0), vec2(0.7, 0.7), vec2(0, 1), vec2(-0.7, 0.7), vec2(-1, 0),
                                      vec2(-0.7, -0.7), vec2(0, -1), vec2(0.7, -0.7));
        vec2 uv = place.xy + 0.5;
        dark = ShapeAt(uv) * 2;
        for (int i = 0; i < 8; ++i) dark += ShapeAt(uv + Around[i] * _ShadowParams.x);
        dark *= 0.1 * _ShadowParams.y * StillShadow(world) * (1 - FogShare(world));
    }
    result = vec4(0, 0, 0, dark * 0.6);
}

#pragma pass Shape
#pragma depth always off
#pragma cull off
#pragma vertex
void main() { gl_Position = ToClip((_ObjectToWorld * vec4(vertexPosition, 1)).xyz); }
#pragma fragment
out vec4 result;
void main() { result = vec4(1); }
