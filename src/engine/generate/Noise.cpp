/*
 * Computes smooth noise and scattered points for one position at a time. Noise blends the slopes
 * at the corners of a grid cell, and SumOctaves adds up several scales of it. Nothing is stored:
 * the hash of a cell and the seed replace any table. Lanes.h repeats these steps for eight points,
 * so the order of operations matters to the last bit.
 */
#include "engine/generate/Noise.h"

#include <cmath>

namespace Engine {

namespace {
/// Interpolates so smoothly that neither slope nor curvature jump at the borders of the cells.
float Fade(float t) {
    return t * t * t * (t * (t * 6 - 15) + 10);
}

/// Returns the height of a random slope at an offset from the cell's corner.
float GradientAt(uint32_t hash, float x, float y) {
    // Each half of the hash gives one component of the slope, from -1 to just below 1.
    return (HashFraction(hash) * 2 - 1) * x + (HashFraction(hash, 16) * 2 - 1) * y;
}
float GradientAt(uint32_t hash, float x, float y, float z) {
    // Three components need ten bits each, because three times sixteen wouldn't fit into the hash.
    return (float(hash & 1023) / 511.5f - 1) * x + (float(hash >> 10 & 1023) / 511.5f - 1) * y +
           (float(hash >> 20 & 1023) / 511.5f - 1) * z;
}
}  // namespace

float Noise(Vector2 p, uint32_t seed) {
    // Rounds down rather than towards zero, so that cells left of the origin work too: -0.3 lies
    // in cell -1 at offset 0.7.
    float cellX = std::floor(p.x), cellY = std::floor(p.y);
    int ix = int(cellX), iy = int(cellY);
    float x = p.x - cellX, y = p.y - cellY, u = Fade(x), v = Fade(y);
    float a = GradientAt(HashCell(ix, iy, seed), x, y), b = GradientAt(HashCell(ix + 1, iy, seed), x - 1, y);
    float c = GradientAt(HashCell(ix, iy + 1, seed), x, y - 1),
          d = GradientAt(HashCell(ix + 1, iy + 1, seed), x - 1, y - 1);
    float low = a + (b - a) * u, high = c + (d - c) * u;
    // Each slope is 0 at its own corner, so the noise is 0 at every grid point before and after
    // this stretching.
    return (low + (high - low) * v) * 1.6f;
}

float Noise(Vector3 p, uint32_t seed) {
    float cellX = std::floor(p.x), cellY = std::floor(p.y), cellZ = std::floor(p.z);
    int ix = int(cellX), iy = int(cellY), iz = int(cellZ);
    float x = p.x - cellX, y = p.y - cellY, z = p.z - cellZ;
    float u = Fade(x), v = Fade(y), layers[2];
    // Computes the noise on the cell's two z faces, which are then blended along z.
    for (int k = 0; k < 2; ++k) {
        float dz = z - float(k);
        float a = GradientAt(HashCell(ix, iy, iz + k, seed), x, y, dz);
        float b = GradientAt(HashCell(ix + 1, iy, iz + k, seed), x - 1, y, dz);
        float c = GradientAt(HashCell(ix, iy + 1, iz + k, seed), x, y - 1, dz);
        float d = GradientAt(HashCell(ix + 1, iy + 1, iz + k, seed), x - 1, y - 1, dz);
        float low = a + (b - a) * u, high = c + (d - c) * u;
        layers[k] = low + (high - low) * v;
    }
    return (layers[0] + (layers[1] - layers[0]) * Fade(z)) * 1.5f;
}

namespace {
template <class Point>
float SumOctaves(Point point, int octaves, uint32_t seed) {
    float sum = 0, weight = 0.5f;
    for (int i = 0; i < octaves; ++i, weight /= 2) {
        // Another seed for each octave keeps their patterns unrelated. Zero octaves give 0.
        sum += Noise(point, seed + uint32_t(i)) * weight;
        point = point * 2.03f;  // not exactly 2, so that the octaves' cells don't line up
    }
    return sum * 1.3f;
}
}  // namespace

float FractalNoise(Vector2 point, int octaves, uint32_t seed) {
    return SumOctaves(point, octaves, seed);
}
float FractalNoise(Vector3 point, int octaves, uint32_t seed) {
    return SumOctaves(point, octaves, seed);
}

NearestCell FindNearestCell(Vector2 point, uint32_t seed) {
    int ix = int(std::floor(point.x)), iy = int(std::floor(point.y));
    NearestCell nearest{1e9f, 1e9f};
    for (int y = iy - 1; y <= iy + 1; ++y) {
        for (int x = ix - 1; x <= ix + 1; ++x) {
            uint32_t hash = HashCell(x, y, seed);
            Vector2 center{float(x) + 0.1f + HashFraction(hash) * 0.8f,
                           float(y) + 0.1f + HashFraction(hash, 16) * 0.8f};
            float distance = Distance(point, center);
            if (distance < nearest.distance) {
                // The previous closest point becomes the second closest. Distances 0.8, 0.5 and
                // 0.6 in turn leave 0.5 and 0.6.
                nearest = {distance, nearest.distance, center, HashBits(hash)};
            } else if (distance < nearest.secondDistance) {
                nearest.secondDistance = distance;
            }
        }
    }
    return nearest;
}

}  // namespace Engine
