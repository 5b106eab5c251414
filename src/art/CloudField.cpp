/*
 * Generates a map's clouds as a grid of densities and derives two other forms from it. The
 * constructor scatters puffs with PlacePuffs, sums their influence in each voxel inside the
 * border, roughens the sum with noise and stores it as a byte. InsideBits and SurfaceDistances
 * both read that grid with the same threshold of 128, so they agree on what is inside a cloud. The
 * distances come from SpreadAlong, which is run along x, y and z in turn. Random choices are
 * hashes of grid positions and the seed, so nothing depends on the order of the work.
 */
#include "art/CloudField.h"

#include <algorithm>
#include <cmath>

#include <glm/gtc/packing.hpp>

#include "engine/generate/Noise.h"
#include "engine/generate/ParallelRows.h"
#include "engine/generate/StableMath.h"

namespace Art {

void CloudRecipe::Describe(Fields& fields) {
    fields("seed", seed)("center", center)("size", size)("columns", columns)("layers", layers)("rows", rows);
    fields("spacing", spacing)("cover", cover)("puff", puff)("wind", wind);
}

// Changes only what differs from the defaults; a map without a branch here gets the default
// recipe.
CloudRecipe CloudRecipe::Preset(std::string_view map) {
    CloudRecipe recipe;
    if (map == "desert") {
        recipe.seed = 5;
        recipe.center.y = 1500;
        recipe.cover = 0.3f;
        recipe.spacing = 2300;
    } else if (map == "volcano") {
        recipe.seed = 9;
        recipe.center.y = 1300;
        recipe.cover = 0.62f;
        recipe.puff = 360;
    }
    return recipe;
}

namespace {

struct Puff {
    Vector3 center;
    float radius;
};

/// Returns groups of puffs, with the largest ones low in the middle of each cloud.
std::vector<Puff> PlacePuffs(const CloudRecipe& recipe) {
    std::vector<Puff> puffs;
    // One point more than fits on each side, so that clouds centred just outside the box still
    // reach into it. 15000 / 1900 / 2 gives 3, plus 1 makes columns from -4 to 4.
    int reach = int(recipe.size.x / recipe.spacing / 2) + 1, depth = int(recipe.size.z / recipe.spacing / 2) + 1;
    float floor = recipe.center.y - recipe.size.y / 2;
    for (int row = -depth; row <= depth; ++row) {
        for (int column = -reach; column <= reach; ++column) {
            uint32_t hash = HashCell(column, row, recipe.seed);
            if (HashFraction(hash) >= recipe.cover) continue;
            // The height stays 0 because each puff gets its own below. The shift is at most 0.6 of
            // the spacing, which keeps neighbouring columns or rows at least 0.4 of it apart.
            Vector3 heart{recipe.center.x + (float(column) + 0.6f * HashFraction(hash, 8)) * recipe.spacing, 0,
                          recipe.center.z + (float(row) + 0.6f * HashFraction(hash, 16)) * recipe.spacing};
            float size = 0.7f + 0.6f * HashFraction(HashBits(hash)), turn = HashFraction(hash, 4) * Pi;
            Vector2 along{Stable::Cos(turn), Stable::Sin(turn)};
            int count = 7 + int(hash >> 24) % 7;
            for (int i = 0; i < count; ++i) {
                uint32_t more = HashCell(i, int(hash), recipe.seed + 1);
                float out = (HashFraction(more) * 2 - 1) * 2.1f, side = (HashFraction(more, 8) * 2 - 1) * 0.9f;
                // Puffs shrink towards the ends of the cloud: the middle factor is 1 at the heart
                // and about 0.54 at a distance of 2.1.
                float radius =
                    recipe.puff * size * (1 - 0.22f * std::fabs(out)) * (0.65f + 0.45f * HashFraction(more, 16));
                // Turns the offset by the cloud's angle, so that the long axes of the clouds point
                // in different directions.
                Vector2 way =
                    Vector2{along.x * out - along.y * side, along.y * out + along.x * side} * (recipe.puff * size);
                float rise = radius * (0.75f + 0.8f * HashFraction(HashBits(more)));
                puffs.push_back({{heart.x + way.x, floor + recipe.size.y * 0.08f + rise, heart.z + way.y}, radius});
            }
        }
    }
    return puffs;
}

/// One step of computing squared distances to the nearest matching voxel: extends the results of the previous axes
/// along a line of voxels. `step` is the length of a voxel.
void SpreadAlong(std::vector<float>& line, float step) {
    std::vector<float> from = line;
    int count = int(line.size());
    for (int i = 0; i < count; ++i) {
        float best = from[size_t(i)];
        // The values are never negative, so once the squared way alone reaches the best result,
        // voxels further out can't improve it.
        for (int way = 1; way < count && float(way) * step * float(way) * step < best; ++way) {
            float far = float(way) * step * float(way) * step;
            if (i >= way) best = std::min(best, from[size_t(i - way)] + far);
            if (i + way < count) best = std::min(best, from[size_t(i + way)] + far);
        }
        line[size_t(i)] = best;
    }
}

}  // namespace

CloudField::CloudField(const CloudRecipe& from) : recipe(from) {
    // With fewer than 3 voxels along an axis, there would be nothing between the borders. Recipe()
    // returns these raised counts, and Index relies on them.
    recipe.columns = std::max(recipe.columns, 3);
    recipe.layers = std::max(recipe.layers, 3);
    recipe.rows = std::max(recipe.rows, 3);
    density.resize(size_t(recipe.columns) * size_t(recipe.layers) * size_t(recipe.rows));
    std::vector<Puff> puffs = PlacePuffs(recipe);
    Vector3 corner = recipe.center - recipe.size / 2;
    Vector3 voxel{recipe.size.x / float(recipe.columns), recipe.size.y / float(recipe.layers),
                  recipe.size.z / float(recipe.rows)};
    // Leaves out the first and last row; the loops below do the same for layers and columns, so
    // the border keeps the 0 from resize. Each call writes only its own rows and has its own list
    // of near puffs.
    ParallelRows(recipe.rows - 2, [&](int begin, int end) {
        std::vector<const Puff*> near;
        for (int z = begin + 1; z <= end; ++z) {
            float pz = corner.z + (float(z) + 0.5f) * voxel.z;
            near.clear();
            for (const Puff& puff : puffs) {
                // A puff's share ends at the square root of 2.4, about 1.55 times its radius, so a
                // limit of 1.6 drops no puff that counts.
                if (std::fabs(puff.center.z - pz) < puff.radius * 1.6f) near.push_back(&puff);
            }
            for (int y = 1; y < recipe.layers - 1; ++y) {
                for (int x = 1; x < recipe.columns - 1; ++x) {
                    Vector3 p = corner + Scale(Vector3{float(x) + 0.5f, float(y) + 0.5f, float(z) + 0.5f}, voxel);
                    float sum = 0;
                    for (const Puff* puff : near) {
                        float share = 1 - LengthSquared(p - puff->center) / (puff->radius * puff->radius * 2.4f);
                        if (share > 0) sum += share * share;
                    }
                    if (sum <= 0) continue;
                    // Noise is added only where a puff already contributes, so it frays the edges
                    // of clouds but can't create new ones in clear air.
                    sum += 0.3f * FractalNoise(p / (recipe.puff * 0.8f), 3, recipe.seed + 2);
                    // All clouds have their base at the same height.
                    sum *= Stable::SmoothStep(0.04f, 0.13f, (p.y - corner.y) / recipe.size.y);
                    density[Index(x, y, z)] = uint8_t(Stable::SmoothStep(0.15f, 0.75f, sum) * 255);
                }
            }
        }
    });
}

std::vector<uint8_t> CloudField::InsideBits() const {
    std::vector<uint8_t> bits((density.size() + 7) / 8);
    // Voxel 10, for example, is bit 2 of byte 1. The size is rounded up, and unused bits of the
    // last byte stay 0.
    for (size_t i = 0; i < density.size(); ++i) bits[i / 8] |= uint8_t((density[i] >= 128) << (i % 8));
    return bits;
}

std::vector<uint16_t> CloudField::SurfaceDistances() const {
    Vector3 voxel{recipe.size.x / float(recipe.columns), recipe.size.y / float(recipe.layers),
                  recipe.size.z / float(recipe.rows)};
    auto distancesTo = [&](bool inside) {
        std::vector<float> squares(density.size());
        // Matching voxels start at 0, the others at a value larger than the squares of distances
        // within the default box.
        for (size_t i = 0; i < density.size(); ++i) squares[i] = (density[i] >= 128) == inside ? 0 : 1e9f;
        auto spread = [&](int lines, int layers, int length, float step, auto index) {
            ParallelRows(lines, [&](int begin, int end) {
                std::vector<float> line(static_cast<size_t>(length));
                for (int a = begin; a < end; ++a) {
                    for (int b = 0; b < layers; ++b) {
                        for (int i = 0; i < length; ++i) line[size_t(i)] = squares[index(a, b, i)];
                        SpreadAlong(line, step);
                        for (int i = 0; i < length; ++i) squares[index(a, b, i)] = line[size_t(i)];
                    }
                }
            });
        };
        spread(recipe.rows, recipe.layers, recipe.columns, voxel.x,
               [&](int z, int y, int x) { return Index(x, y, z); });
        spread(recipe.rows, recipe.columns, recipe.layers, voxel.y,
               [&](int z, int x, int y) { return Index(x, y, z); });
        // These lines run along z, so the work is divided by columns instead of rows; otherwise
        // calls would share a line.
        spread(recipe.columns, recipe.layers, recipe.rows, voxel.z,
               [&](int x, int y, int z) { return Index(x, y, z); });
        return squares;
    };
    std::vector<float> outside = distancesTo(true), inside = distancesTo(false);
    std::vector<uint16_t> result(density.size());
    for (size_t i = 0; i < result.size(); ++i) {
        // One of the two is always 0, which gives the sign. Distances run between voxel centres,
        // so voxels on either side of a surface get plus and minus one step, not 0.
        float distance = std::sqrt(outside[i]) - std::sqrt(inside[i]);
        // Without any clouds, the root of 1e9 is about 31623 everywhere. The limit also keeps
        // values within the range of 16-bit floats, which ends at 65504.
        result[i] = glm::packHalf1x16(Clamp(distance, -30000.0f, 30000.0f));
    }
    return result;
}

}  // namespace Art
