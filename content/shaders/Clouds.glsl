// How much of something in the air is seen from the camera through the clouds between them. For vertices.
uniform sampler3D _CloudField;    // metres to the surface, negative inside
uniform vec4 _CloudCenter;        // with the density; 0 without clouds
uniform vec4 _CloudInverseSize;   // with the thickening per metre

// The picture of the clouds is drawn in squares, and only where there are any.
uniform vec4 _TextureParams;  // width, height, then the noise's repetitions per pixel
const float CloudTile = 16;
// Metres up to which objects are cut out of the picture at the full size of the screen, for it shows their edges.
const float CloudNear = 120;

// A pixel for each square: 0 without clouds in it. Eight rows lie beside each other, each with whole blocks of 64 pixels to
// itself, for the software driver gives such a block to one thread.
uniform sampler2D _CloudSquares;
int CloudSquaresAcross() { return int(ceil(_TextureParams.x / CloudTile)); }
int CloudRowLength() { return (CloudSquaresAcross() + 63) / 64 * 64; }

// Where the corner (0 to 5) of a square's two triangles lies in the picture, 0 to 1. Without clouds in the square all
// are one point.
vec2 CloudTileUv(int tile, int corner) {
    int across = CloudSquaresAcross();
    ivec2 square = ivec2(tile % across, tile / across);
    if (texelFetch(_CloudSquares, ivec2(square.y % 8 * CloudRowLength() + square.x, square.y / 8), 0).r == 0) return vec2(-1);
    int side = corner < 3 ? corner : corner - 2;  // 0 1 2, 1 2 3
    return min((vec2(square) + vec2(side & 1, side >> 1)) * CloudTile / _TextureParams.xy, vec2(1));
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
