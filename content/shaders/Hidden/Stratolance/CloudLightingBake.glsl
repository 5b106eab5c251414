// Computes two values for each voxel of the clouds, in metres: the distance to their surface, and the amount of cloud
// between the voxel and the sun.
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
        // Use four rays around the voxel. With a single one, the grid would be visible as ridges at the edges of
        // shadows.
        const vec3 Around[4] = vec3[](vec3(1, 1, 1), vec3(1, -1, -1), vec3(-1, 1, -1), vec3(-1, -1, 1));
        for (int ray = 0; ray < 4; ++ray) {
            vec3 from = place + Around[ray] * 0.9 / _VolumeSize.xyz;
            for (float way = 0, part = 40; way < 1600; way += part, part *= 1.3) {
                vec3 at = from + toSun * (way + part / 2);
                if (any(greaterThan(abs(at - 0.5), vec3(0.5)))) break;
                // Distant clouds shade less. Otherwise, a low sun draws dark discs with sharp edges.
                float near = 1 - way / 1600;
                shade += clamp(0.5 - textureLod(_CloudSDF, at, 0).r / part, 0, 1) * part / 4 * near * near;
            }
        }
    }
    result = vec4(surface, shade, 0, 0);
}
