// How much of something in the air is seen from the camera through the clouds between them. For vertices.
uniform sampler3D _CloudField;    // metres to the surface, negative inside
uniform vec4 _CloudCenter;        // with the density; 0 without clouds
uniform vec4 _CloudInverseSize;   // with the thickening per metre

// The picture of the clouds is drawn in squares, and only where there are any.
uniform vec4 _TextureParams;  // width, height, then the noise's repetitions per pixel
const float CloudTile = 16;
// Metres up to which objects are cut out of the picture at the full size of the screen, for it shows their edges.
const float CloudNear = 120;

// Metres to where a cloud may begin, from anywhere.
float ClearAir(vec3 world) {
    const float Bulge = 50;  // billows stand out of the surface
    vec3 place = (world - _CloudCenter.xyz) * _CloudInverseSize.xyz, inside = clamp(place, -0.5, 0.5);
    float surface = textureLod(_CloudField, inside + 0.5, 0).r;
    // Outside of their box: at least as far as its nearest point, and from there on.
    float outside = length((place - inside) / _CloudInverseSize.xyz);
    return (outside > 0 ? length(vec2(max(surface, 0), outside)) : surface) - Bulge;
}

// Where the corner (0 to 5) of a square's two triangles lies in the picture, 0 to 1. Without clouds in the square all
// are one point.
vec2 CloudTileUv(int tile, int corner) {
    int across = int(ceil(_TextureParams.x / CloudTile));
    vec2 first = vec2(tile % across, tile / across) * CloudTile / _TextureParams.xy;
    vec2 size = CloudTile / _TextureParams.xy;

    vec3 eye = _CameraPosition.xyz;
    vec4 ahead = _InverseViewProjection * vec4((first + size * 0.5) * 2 - 1, 0.5, 1);
    vec4 beside = _InverseViewProjection * vec4(first * 2 - 1, 0.5, 1);
    vec3 ray = normalize(ahead.xyz / ahead.w - eye);
    float spread = 1.05 * distance(ray, normalize(beside.xyz / beside.w - eye));
    float t = 0, end = distance(eye, _CloudCenter.xyz) + length(0.5 / _CloudInverseSize.xyz);
    const int MaxSteps = 128;
    int i = 0;
    for (; i < MaxSteps && t < end; ++i) {
        float clear = ClearAir(eye + ray * t) - t * spread;
        if (clear <= 0) break;
        t += max(clear / (1 + spread), 20);
    }
    if (t >= end) return vec2(-1);
    int side = corner < 3 ? corner : corner - 2;  // 0 1 2, 1 2 3
    return min(first + size * vec2(side & 1, side >> 1), vec2(1));
}

float SeenThroughClouds(vec3 world) {
    if (_CloudCenter.w == 0) return 1;
    const int Steps = 12;
    vec3 start = (_CameraPosition.xyz - _CloudCenter.xyz) * _CloudInverseSize.xyz + 0.5;
    vec3 way = (world - _CameraPosition.xyz) * _CloudInverseSize.xyz;
    float thick = 0;
    for (int i = 0; i < Steps; ++i) {
        float surface = textureLod(_CloudField, start + way * ((float(i) + 0.5) / Steps), 0).r;
        thick += clamp(-surface * _CloudInverseSize.w, 0, 1);
    }
    return exp(-thick / Steps * distance(world, _CameraPosition.xyz) * _CloudCenter.w);
}
