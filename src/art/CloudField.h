#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"

namespace Art {
using namespace Engine;

/// The parameters from which a map's clouds are generated. Lengths are in metres.
struct CloudRecipe {
    uint32_t seed = 1;
    /// The box that contains all clouds, and its number of voxels along x, y and z.
    Vector3 center{0, 1150, 0}, size{15000, 900, 15000};
    int columns = 128, layers = 32, rows = 128;
    /// Distance between the points at which a cloud can be, and the fraction of these points that have one.
    float spacing = 1900, cover = 0.5f;
    /// Radius of the puffs that clouds are made of.
    float puff = 330;
    /// Speed at which the clouds' edges drift, in widths of their noise texture per second.
    float wind = 0.01f;

    void Describe(Fields& fields);
    /// Returns the recipe for a map by its name.
    static CloudRecipe Preset(std::string_view map);
};

/// The density of a map's clouds, for each voxel. The match hides jets in clouds, and the renderer draws them. Voxels
/// at the border are always clear.
class CloudField {
public:
    explicit CloudField(const CloudRecipe& recipe);

    const CloudRecipe& Recipe() const { return recipe; }
    Bounds Box() const { return {recipe.center, recipe.size / 2}; }
    /// 0 is clear; from 128 on, the voxel is inside a cloud. x changes fastest, then y, then z.
    const std::vector<uint8_t>& Density() const { return density; }
    /// Returns one bit for each voxel, which is set inside clouds. Starts with the lowest bit of each byte.
    std::vector<uint8_t> InsideBits() const;
    /// Returns the distance from each voxel to the nearest cloud surface, in metres and as 16-bit floats. Negative
    /// inside clouds.
    std::vector<uint16_t> SurfaceDistances() const;

private:
    size_t Index(int x, int y, int z) const {
        return size_t(x) + size_t(recipe.columns) * (size_t(y) + size_t(recipe.layers) * size_t(z));
    }

    CloudRecipe recipe;
    std::vector<uint8_t> density;
};

}  // namespace Art
