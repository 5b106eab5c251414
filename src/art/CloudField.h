#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"

namespace Art {
using namespace Engine;

/// The clouds of a map. Lengths are metres.
struct CloudRecipe {
    uint32_t seed = 1;
    /// The box that holds them all, and its voxels along x, y and z.
    Vector3 center{0, 1150, 0}, size{15000, 900, 15000};
    int columns = 128, layers = 32, rows = 128;
    /// Distance between the places where a cloud may stand, and the share of them that have one.
    float spacing = 1900, cover = 0.5f;
    /// Radius of the puffs that clouds are made of.
    float puff = 330;
    /// How fast their edges drift.
    float wind = 0.01f;

    void Describe(Fields& fields);
    /// For the map of that name.
    static CloudRecipe Preset(std::string_view map);
};

/// How dense the air of a map is, voxel by voxel. The match hides jets in it and the renderer draws it. Voxels at the
/// border are always clear.
class CloudField {
public:
    explicit CloudField(const CloudRecipe& recipe);

    const CloudRecipe& Recipe() const { return recipe; }
    Bounds Box() const { return {recipe.center, recipe.size / 2}; }
    /// 0 is clear, from 128 on a voxel is inside a cloud. Along x first, then y, then z.
    const std::vector<uint8_t>& Density() const { return density; }
    /// One bit a voxel, set inside clouds; the lowest bit of a byte first.
    std::vector<uint8_t> InsideBits() const;
    /// Metres to the nearest cloud's surface, negative inside, as 16-bit floats.
    std::vector<uint16_t> SurfaceDistances() const;

private:
    size_t Index(int x, int y, int z) const {
        return size_t(x) + size_t(recipe.columns) * (size_t(y) + size_t(recipe.layers) * size_t(z));
    }

    CloudRecipe recipe;
    std::vector<uint8_t> density;
};

}  // namespace Art
