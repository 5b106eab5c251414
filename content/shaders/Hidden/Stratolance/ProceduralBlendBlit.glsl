// Draws one part of the clouds' texture over the picture. Its opacity is the share of the picture that stays visible.
#include "Common.glsl"
#include "Clouds.glsl"
uniform sampler2D _BlitTex;
uniform vec4 _SourceSize;

#pragma pass
#pragma blend One SourceAlpha
#pragma mask rgb
#pragma depth always off
#pragma cull off
uniform sampler2D _CameraDepthTexture;
VARYING vec2 uv;
VARYING float thick;  // density of the clouds directly in front of the camera
#pragma vertex
float ThickAt(vec3 world) {
    vec3 place = (world - _CloudCenter.xyz) * _CloudInverseSize.xyz;
    if (any(greaterThan(abs(place), vec3(0.5)))) return 0;
    return clamp(-textureLod(_CloudField, place + 0.5, 0).r * _CloudInverseSize.w, 0, 1) * _CloudCenter.w;
}
void main() {
    vec2 place = CloudTileUv(gl_InstanceID, gl_VertexID);
    uv = place * _SourceSize.xy;
    gl_Position = vec4(place * 2 - 1, 0, 1);
    vec4 ahead = _InverseViewProjection * vec4(gl_Position.xy, 0.5, 1);
    vec3 eye = _CameraPosition.xyz;
    thick = 0.5 * (ThickAt(eye) + ThickAt(eye + normalize(ahead.xyz / ahead.w - eye) * (CloudNear / 2)));
}
#pragma fragment
out vec4 result;
void main() {
    vec4 cloud = texture(_BlitTex, min(uv, _SourceSize.xy - 0.5 / vec2(textureSize(_BlitTex, 0))));
    float far = LinearDepth(texelFetch(_CameraDepthTexture, ivec2(gl_FragCoord.xy), 0).r);
    // If there is a near object, use only the share of the clouds that is in front of it.
    float share = far < CloudNear ? min(thick * far / ((1 + thick * far) * max(1 - cloud.a, 1e-3)), 1) : 1;
    result = vec4(cloud.rgb * share, 1 - (1 - cloud.a) * share);
}
