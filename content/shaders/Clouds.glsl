// The clouds of the map, for shaders that draw them or draw something inside them.
uniform sampler3D _CloudField;   // distance to the clouds' surface in metres, negative inside clouds
uniform vec4 _CloudCenter;       // w: density, or 0 if there are no clouds
uniform vec4 _CloudInverseSize;  // w: increase of density per metre below the surface

// Clouds are drawn to a texture of their own, in squares of CloudTile pixels. Squares without clouds are skipped.
uniform vec4 _TextureParams;  // size of that texture, then the noise's repetitions per pixel
const float CloudTile = 16;
// Objects nearer than this are cut out of the clouds at the screen's full resolution, because their edges would look
// coarse otherwise. In metres.
const float CloudNear = 120;

// Contains one pixel for each square, which is 0 if there are no clouds in the square. Eight rows of squares lie side
// by side in one row of pixels. Each of them starts at a multiple of 64 pixels, because the software driver assigns
// blocks of that size to its threads.
uniform sampler2D _CloudSquares;
int CloudSquaresAcross() { return int(ceil(_TextureParams.x / CloudTile)); }
int CloudRowLength() { return (CloudSquaresAcross() + 63) / 64 * 64; }

// Returns the position of a square's corner in the clouds' texture, from 0 to 1. The corners 0 to 5 form two triangles.
// If there are no clouds in the square, all corners are at the same point, so that nothing is drawn.
vec2 CloudTileUv(int tile, int corner) {
    int across = CloudSquaresAcross();
    ivec2 square = ivec2(tile % across, tile / across);
    if (texelFetch(_CloudSquares, ivec2(square.y % 8 * CloudRowLength() + square.x, square.y / 8), 0).r == 0) return vec2(-1);
    int side = corner < 3 ? corner : corner - 2;  // the triangles are 0 1 2 and 1 2 3
    return min((vec2(square) + vec2(side & 1, side >> 1)) * CloudTile / _TextureParams.xy, vec2(1));
}

// Returns how much of an object is visible through the clouds between it and the camera, from 0 to 1. Use it for
// vertices, because it is slow.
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
