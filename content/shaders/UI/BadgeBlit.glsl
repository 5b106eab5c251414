// Puts the layers of a badge into one picture: shape, overlay and symbol are its red, green and blue.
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
    result = vec4(texture(_MainTex, uv).a, texture(_OverlayTex, uv).a, texture(_SymbolTex, uv).a, 1);
}
