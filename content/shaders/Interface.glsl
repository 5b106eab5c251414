// Widgets and text. Other shaders for widgets include it for its vertex stage, as InterfacePosition.
#include "Common.glsl"
uniform sampler2D _MainTex;
VARYING vec2 uv;
VARYING vec4 color;
#ifdef VERTEX
vec4 InterfacePosition() {
    vec4 position = _ObjectToWorld * vec4(vertexPosition.xy, 0, 1);
    position.z = 0;
    return position;
}
#endif

#pragma pass Picture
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
