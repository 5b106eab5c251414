// For each voxel of the clouds: the distance to their surface, and the metres of cloud between it and the sun.
#include "Common.glsl"
uniform sampler3D _CloudSDF;
uniform vec4 _VolumeSize;
uniform vec4 _InvBoundSize;
uniform vec4 _LightDirection;  // towards the sun, in voxels
uniform int _SliceIndex;

#pragma pass
#pragma depth always off
#pragma cull off
#pragma vertex
void main() { gl_Position = FullScreenPosition(gl_VertexID); }
#pragma fragment
out vec4 result;
void main() {
    vec3 place = vec3(gl_FragCoord.xy, float(_SliceIndex) + 0.5) / _VolumeSize.xyz;
    float surface = textureLod(_CloudSDF, place, 0).r;
    float shade = 0;
    if (dot(_LightDirection, _LightDirection) > 0) {
        vec3 toSun = normalize(_LightDirection.xyz * _VolumeSize.xyz) * _InvBoundSize.xyz;
        const float Step = 40;
        for (float way = Step / 2; way < 1600; way += Step) {
            vec3 at = place + toSun * way;
            if (any(greaterThan(abs(at - 0.5), vec3(0.5)))) break;
            shade += clamp(0.5 - textureLod(_CloudSDF, at, 0).r / Step, 0, 1) * Step;
        }
    }
    result = vec4(surface, shade, 0, 0);
}
