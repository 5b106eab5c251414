// Lays a part of the clouds' picture over everything: its light is added to the share of what lies behind that its opacity says.
#include "Common.glsl"
#include "Clouds.glsl"
uniform sampler2D _BlitTex;
uniform vec4 _SourceSize;

#pragma pass
#pragma blend One SourceAlpha
#pragma mask rgb
#pragma depth always off
#pragma cull off
#pragma vertex
VARYING vec2 uv;
void main() {
    vec2 place = CloudTileUv(gl_InstanceID, gl_VertexID);
    uv = place * _SourceSize.xy;
    gl_Position = vec4(place * 2 - 1, 0, 1);
}
#pragma fragment
VARYING vec2 uv;
out vec4 result;
void main() { result = texture(_BlitTex, min(uv, _SourceSize.xy - 0.5 / vec2(textureSize(_BlitTex, 0)))); }
