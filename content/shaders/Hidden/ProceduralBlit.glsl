// Copies a texture into the viewport.
#include "Common.glsl"
uniform sampler2D _BlitTex;
VARYING vec2 uv;

#pragma pass
#pragma depth always off
#pragma cull off
#pragma vertex
void main() {
    uv = FullScreenUv(gl_VertexID);
    gl_Position = FullScreenPosition(gl_VertexID);
}
#pragma fragment
out vec4 result;
void main() { result = texture(_BlitTex, uv); }
