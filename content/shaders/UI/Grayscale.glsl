// A picture without its colours, for what isn't chosen.
#include "Common.glsl"
uniform sampler2D _MainTex;
VARYING vec2 uv;
VARYING vec4 color;

#pragma pass Picture
#pragma blend SourceAlpha OneMinusSourceAlpha
#pragma depth always off
#pragma cull off
#pragma vertex
void main() {
    gl_Position = _ObjectToWorld * vec4(vertexPosition.xy, 0, 1);
    gl_Position.z = 0;
    uv = vertexUv;
    color = vertexColor;
}
#pragma fragment
out vec4 result;
void main() {
    vec4 picture = texture(_MainTex, uv) * color;
    result = vec4(vec3(dot(picture.rgb, vec3(0.299, 0.587, 0.114))), picture.a);
}
