// Combines the layers of a badge in one picture: the shape becomes its red channel, the overlay green and the symbol
// blue.
#include "Common.glsl"
uniform sampler2D _MainTex;
uniform sampler2D _OverlayTex;
uniform sampler2D _SymbolTex;

#pragma pass
#pragma depth always off
#pragma cull off
#pragma vertex
VARYING vec2 uv;
void main() {
    uv = FullScreenUv(gl_VertexID);
    gl_Position = FullScreenPosition(gl_VertexID);
}
#pragma fragment
VARYING vec2 uv;
out vec4 result;
void main() {
    // The symbol is much smaller than the shape.
    vec2 inside = (uv - 0.5) / 0.58 + 0.5;
    float symbol = inside == clamp(inside, 0.0, 1.0) ? texture(_SymbolTex, inside).a : 0.0;
    result = vec4(texture(_MainTex, uv).a, texture(_OverlayTex, uv).a, symbol, 1);
}
