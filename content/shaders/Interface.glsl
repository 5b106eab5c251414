// Draws widgets and text.
#include "InterfacePicture.glsl"
void main() { result = texture(_MainTex, uv) * color; }

#pragma pass Glyph
#pragma blend SourceAlpha OneMinusSourceAlpha
#pragma depth always off
#pragma cull off
#pragma vertex
void main() {
    gl_Position = InterfacePosition();
    uv = vertexUv;
    color = vertexColor;
}
#pragma fragment
out vec4 result;
void main() { result = vec4(color.rgb, color.a * texture(_MainTex, uv).r); }
