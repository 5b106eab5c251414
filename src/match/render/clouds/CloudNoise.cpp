/*
 * Paints two tileable textures on the CPU. The cloud noise layers inverted distances to random
 * points at several scales; its pixels are computed once and reused. The blue noise starts from
 * hashed values and alternates between a high-pass filter and ranking. Both tile because cells or
 * pixels beyond an edge are taken from the opposite side.
 */
#include "match/render/clouds/CloudNoise.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/generate/Noise.h"
#include "engine/generate/ParallelRows.h"

namespace Stratolance::Match {

using Engine::Vector3;

/// Returns the distance to the nearest of the random points, of which each cell contains one. The pattern repeats after
/// this number of cells.
static float NearestPoint(Vector3 at, int cells) {
    const int x = int(at.x), y = int(at.y), z = int(at.z);
    // Distances stay squared until the end. The point in the same cell is less than the root of 3
    // away, so 3 is a sufficient start value.
    float nearest = 3;
    for (int i = 0; i < 27; ++i) {
        // Reads i as three base-3 digits, which gives the cell itself and its 26 neighbours: 14
        // becomes the offset (1, 0, 0).
        const int cx = x + i % 3 - 1, cy = y + i / 3 % 3 - 1, cz = z + i / 9 - 1;
        // Only the hash uses wrapped cells; the point keeps its unwrapped position. With 4 cells,
        // cell -1 has the point of cell 3 but lies before the edge, so distances continue across
        // it.
        const uint32_t hash = Engine::HashCell((cx + cells) % cells, (cy + cells) % cells, (cz + cells) % cells, 7);
        const Vector3 point{float(cx) + Engine::HashFraction(hash), float(cy) + Engine::HashFraction(hash, 8),
                            float(cz) + Engine::HashFraction(hash, 16)};
        nearest = std::min(nearest, LengthSquared(point - at));
    }
    return std::sqrt(nearest);
}

// Turns small distances into bright centres, with a weaker layer at twice the frequency. If both
// distances are 0.5, the result is 1 - 0.3 - 0.15 = 0.55. The number of cells must be whole, or
// the pattern wouldn't tile.
static float Billows(Vector3 at, int cells) {
    return Engine::Clamp01(1 - 0.6f * NearestPoint(at * float(cells), cells) -
                           0.3f * NearestPoint(at * float(2 * cells), 2 * cells));
}

/// Combines large and small shapes in one texture, because the cloud shader reads it at every step of every ray.
static std::vector<std::byte> PaintCloudNoise(int side) {
    std::vector<std::byte> pixels(size_t(side) * size_t(side) * size_t(side));
    // A row is one line of voxels along x, so there are side * side of them. With a side of 64,
    // index 4161 is the voxel (1, 1, 1).
    Engine::ParallelRows(side * side, [&](int begin, int end) {
        for (int i = begin * side; i < end * side; ++i) {
            const Vector3 at = Vector3{float(i % side), float(i / side % side), float(i / side / side)} / float(side);
            pixels[size_t(i)] = std::byte(Engine::Lerp(Billows(at, 4), Billows(at, 16), 0.3f) * 255);
        }
    });
    return pixels;
}

std::shared_ptr<Engine::Texture> MakeCloudNoise() {
    constexpr int Side = 64;
    static const std::vector<std::byte> pixels = PaintCloudNoise(Side);
    Engine::TextureOptions options;
    options.width = options.height = options.depth = Side;
    options.format = Engine::TextureFormat::R8;
    options.wrap = Engine::TextureWrap::Repeat;
    return Engine::Texture::Create(options, pixels);
}

std::shared_ptr<Engine::Texture> MakeBlueNoise(uint32_t seed) {
    constexpr int Side = 64, Rounds = 8;
    std::vector<float> values(Side * Side);
    std::vector<int> order(values.size());
    std::iota(order.begin(), order.end(), 0);
    for (size_t i = 0; i < values.size(); ++i) {
        values[i] = Engine::HashFraction(Engine::HashCell(int(i) % Side, int(i) / Side, 0, seed));
    }
    // Subtracts the average of the neighbours (a high-pass filter), then distributes the values evenly again.
    for (int round = 0; round < Rounds; ++round) {
        // Filters into a second buffer, so that every pixel sees its neighbours' values from the
        // previous round.
        std::vector<float> sharp(values.size());
        for (int i = 0; i < Side * Side; ++i) {
            float around = 0;
            for (int y = -2; y <= 2; ++y) {
                for (int x = -2; x <= 2; ++x) {
                    // The remainder removes the row from i, and adding Side keeps negative offsets
                    // in range: column 0 with x = -1 gives 63.
                    const int column = (i + x + Side) % Side, row = (i / Side + y + Side) % Side;
                    around += std::exp(-0.5f * float(x * x + y * y)) * values[size_t(row * Side + column)];
                }
            }
            // Sum of the 25 Gaussian weights, so an area of equal values gives about 0. Change it
            // together with the kernel.
            constexpr float AllWeights = 6.17f;
            sharp[size_t(i)] = values[size_t(i)] - around / AllWeights;
        }
        // Ties are decided by index, so a seed always gives the same order.
        std::sort(order.begin(), order.end(), [&](int a, int b) {
            return sharp[size_t(a)] != sharp[size_t(b)] ? sharp[size_t(a)] < sharp[size_t(b)] : a < b;
        });
        // Replaces each value by its rank divided by 4096. All values stay below 1, so the
        // conversion to bytes below can't overflow, and each byte value occurs 16 times.
        for (size_t i = 0; i < order.size(); ++i) values[size_t(order[i])] = float(i) / float(order.size());
    }
    std::vector<std::byte> pixels;
    pixels.reserve(values.size());
    for (float value : values) pixels.push_back(std::byte(value * 256));
    Engine::TextureOptions options;
    options.width = options.height = Side;
    options.format = Engine::TextureFormat::R8;
    // Interpolation would average neighbours and so remove the differences that the filter
    // created.
    options.filter = Engine::TextureFilter::Nearest;
    options.wrap = Engine::TextureWrap::Repeat;
    return Engine::Texture::Create(options, pixels);
}

}  // namespace Stratolance::Match
