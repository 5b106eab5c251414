// Draws a badge in its colours. The red, green and blue channels of its picture are the shape, the overlay and the
// symbol.
#pragma property _ShapeColor 1 1 1 1
#pragma property _OverlayColor 1 1 1 1
#pragma property _SymbolColor 1 1 1 1
#pragma property _OutlineColor 0 0 0 1
#pragma property _OutlineWidth 0.127
#include "InterfacePicture.glsl"
uniform vec4 _ShapeColor;
uniform vec4 _OverlayColor;
uniform vec4 _SymbolColor;
uniform vec4 _OutlineColor;
uniform float _OutlineWidth;
void main() {
    vec3 layers = texture(_MainTex, uv).rgb;
    // The outline covers every point close to the shape.
    float near = layers.r;
    for (int i = 0; i < 16; ++i) {
        float angle = float(i) * 0.3926991;
        near = max(near, texture(_MainTex, uv + vec2(cos(angle), sin(angle)) * _OutlineWidth * 0.12).r);
    }
    vec3 face = mix(mix(_ShapeColor.rgb, _OverlayColor.rgb, layers.g), _SymbolColor.rgb, layers.b);
    result = vec4(mix(_OutlineColor.rgb, face, layers.r), near) * color;
}
