// Computes the vertices and normals of terrain from a height map, without vertex data. The terrain is drawn in square
// segments.
#pragma property _HeightMap black
#pragma property _NormalMap normal
#pragma property _NormalScale 1
#pragma keywords _PROCEDURAL _RECONSTRUCT_NORMALS _PIXEL_NORMALS
uniform sampler2D _HeightMap;
uniform sampler2D _NormalMap;
uniform float _NormalScale;
uniform int _Settings;  // 1 if heights are stored in two channels
uniform vec4 _BoxSize;
uniform vec4 _TexelSize;

// Number of vertices along a side of the grid that all segments use.
const int MaxSegmentVerts = 254;
uniform vec4 _SegmentData[32];  // corner and size of each, relative to the terrain
uniform int _SegmentResolution;
uniform int _CurrentLod;
uniform vec4 _LodData;  // number of levels, unused, distance at which the first level ends, 1 / range of distances
uniform float _LodRange;
uniform vec4 _CameraPos;

float DecodeHeight(vec4 texel) { return (_Settings & 1) != 0 ? (texel.r * 256 + texel.g) / 257 : texel.r; }
float Height(ivec2 texel) {
    return DecodeHeight(texelFetch(_HeightMap, min(texel, textureSize(_HeightMap, 0) - 1), 0)) * _BoxSize.y;
}

vec2 TerrainUv(vec3 world) { return (world.xz - _ObjectToWorld[3].xz) / _BoxSize.xz + 0.5; }

vec3 TerrainNormal(vec2 uv) {
#ifdef _RECONSTRUCT_NORMALS
    vec2 texel = _TexelSize.xy;
    vec4 near = vec4(DecodeHeight(texture(_HeightMap, uv - vec2(texel.x, 0))),
                     DecodeHeight(texture(_HeightMap, uv + vec2(texel.x, 0))),
                     DecodeHeight(texture(_HeightMap, uv - vec2(0, texel.y))),
                     DecodeHeight(texture(_HeightMap, uv + vec2(0, texel.y)))) * _BoxSize.y;
    return normalize(vec3(near.x - near.y, 2 * texel.x * _BoxSize.x, near.z - near.w));
#else
    vec2 slope = (texture(_NormalMap, uv).rg * 2 - 1) * _NormalScale;
    return vec3(slope.x, sqrt(max(1 - dot(slope, slope), 0.01)), slope.y);
#endif
}

// Returns the level of detail of a segment, which depends on its distance. Values between whole numbers are transitions
// to the next level.
float SegmentLod(vec4 segment) {
    vec2 low = (segment.xy - 0.5) * _BoxSize.xz + _ObjectToWorld[3].xz, high = low + segment.zw * _BoxSize.xz;
    vec3 away = vec3(max(low - _CameraPos.xz, _CameraPos.xz - high), _CameraPos.y - _ObjectToWorld[3].y);
    return clamp((length(away) - _LodData.z) * _LodData.w, 0, 1) * 0.999 * _LodData.x;
}
// Returns the level of a segment's neighbour. Beyond the terrain's edge it is 0.
float BesideLod(vec4 segment, ivec2 side) {
    segment.xy += vec2(side) * segment.zw;
    vec2 middle = segment.xy + segment.zw * 0.5;
    return middle == clamp(middle, vec2(0), vec2(1)) ? SegmentLod(segment) : 0;
}

// Returns the position of one of the grid's vertices in the world.
vec3 TerrainPosition(int vertex, int instance) {
    vec4 segment = _SegmentData[instance];
    ivec2 grid = ivec2(vertex % MaxSegmentVerts, vertex / MaxSegmentVerts);
    int finest = _SegmentResolution << _CurrentLod;
    ivec2 map = textureSize(_HeightMap, 0);
    int texels = int(float(map.x) * segment.z + 0.5) / max(finest, 1);

    // The edge between two segments has the shape of the coarser one, so that there is no gap.
    float lod = min(SegmentLod(segment), float(_CurrentLod) + 0.9999);
    ivec2 side = ivec2(equal(grid, ivec2(_SegmentResolution))) - ivec2(equal(grid, ivec2(0)));
    if (side.x != 0) lod = max(lod, BesideLod(segment, ivec2(side.x, 0)));
    if (side.y != 0) lod = max(lod, BesideLod(segment, ivec2(0, side.y)));
    if (side.x != 0 && side.y != 0) lod = max(lod, BesideLod(segment, side));
    lod = max(lod, float(_CurrentLod));

    int level = int(lod), stride = 1 << level;
    ivec2 at = (grid << _CurrentLod) & ~(stride - 1);
    ivec2 origin = ivec2(segment.xy / max(segment.z, 1e-6) + 0.5) * finest;
    ivec2 texel = (origin + at) * texels;
    float height = Height(texel);
    // In the transition to the next level, vertices that don't exist there move onto its edges.
    float turning = level + 1 < int(_LodData.x) ? (lod - float(level) - 1) / max(_LodRange, 1e-3) + 1 : 0;
    ivec2 odd = (at >> level) & 1;
    if (turning > 0 && odd != ivec2(0)) {
        ivec2 along = ivec2(odd.x, -odd.y) * stride * texels;
        height = mix(height, (Height(max(texel + along, 0)) + Height(max(texel - along, 0))) * 0.5, min(turning, 1));
    }
    vec2 uv = (vec2(texel) + 0.5) / vec2(map);
    return (_ObjectToWorld * vec4((uv.x - 0.5) * _BoxSize.x, height, (uv.y - 0.5) * _BoxSize.z, 1)).xyz;
}
