// A pass that draws a widget's picture. Shaders that include this file must define main() of its fragment stage.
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
