#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Math.h"

namespace Art {
using namespace Engine;

/// What stands on the ground.
enum class PropKind { Palm, Tree, Pine, DeadTree, Cactus, Rock, Arch, SeaStack };

/// Where one kind of thing stands: about every spacing metres, between two heights, on ground no steeper than steepest
/// (metres per metre).
struct PropRule {
    PropKind kind = PropKind::Rock;
    float spacing = 200, lowest = 2, highest = 1e4f, steepest = 0.6f;
    /// 0 is everywhere, 1 only in thick groups.
    float grouping = 0.5f;
    /// Smallest and greatest size, in its own.
    Vector2 size{0.8f, 1.3f};

    void Describe(Fields& fields);
    friend bool operator==(const PropRule&, const PropRule&) = default;
};

/// What a terrain looks like. Lengths are metres and heights count from the sea's surface; a height of 0 leaves its
/// feature out.
struct TerrainRecipe {
    uint32_t seed = 1;
    /// The side of the square around the origin, and the height samples along it.
    float size = 16384;
    int resolution = 1024;
    /// The heights that the smallest and the greatest sample stand for.
    float bottom = -120, ceiling = 1400;

    /// Distance between bays; how much is land (-1 none, 0 half, 1 all); the distance from the origin where land ends.
    float coastScale = 4200, land = 0, landRadius = 7600;
    /// The lowlands.
    float plainHeight = 40;
    float mountainHeight = 0, mountainScale = 3000;
    /// Table mountains, parted by canyons.
    float mesaHeight = 0, mesaScale = 2600;
    float duneHeight = 0, duneLength = 420;
    /// Slender rocks that stand in groups, in the sea too.
    float towerHeight = 0, towerSpacing = 420;
    /// One volcano.
    float coneHeight = 0, coneRadius = 3600, craterRadius = 620, craterDepth = 420;
    Vector2 conePlace;
    /// Depth of the gullies that rain cut into slopes.
    float gullyDepth = 0;
    /// Height of the steps that hard and soft layers of rock leave.
    float stepHeight = 0;

    /// Colours as seen on screen, and the heights up to which there is sand and from which there is the top layer.
    Color sand = Color::Rgb(0xE4D3A0), grass = Color::Rgb(0x6C7F45), forest = Color::Rgb(0x3E5A31);
    Color rock = Color::Rgb(0x857A6C), top = Color::Rgb(0xF2F5F8);
    float sandHeight = 9, topHeight = 1e4f;
    /// How strongly layers of rock show as bands.
    float banding = 0.1f;
    /// Glowing rock in the crater and in the streams that leave it.
    bool lava = false;
    std::vector<PropRule> props;

    void Describe(Fields& fields);
    /// "archipelago", "desert" or "volcano"; the first for any other name.
    static TerrainRecipe Preset(std::string_view name);
    friend bool operator==(const TerrainRecipe&, const TerrainRecipe&) = default;
};

/// A tower in the sea or beside it. Its walls are too steep for samples of heights, which only have its shoal.
struct SeaStack {
    Vector2 place;
    float height = 0;
    uint32_t shape = 0;

    static constexpr float Slimmest = 0.26f, Widest = 0.42f;
    /// Of a shape: its radius as a share of its height.
    static float Width(uint32_t shape);
};
std::vector<SeaStack> FindSeaStacks(const TerrainRecipe& recipe);

/// The ground of a map: heights that the match flies over and collides with and that the renderer draws. Sample (c, r)
/// stands at the middle of its cell, columns along x, rows along z.
class Terrain {
public:
    explicit Terrain(const TerrainRecipe& recipe);
    /// The same again, at once: with what Heights() gave.
    Terrain(const TerrainRecipe& recipe, std::span<const float> heights);

    const TerrainRecipe& Recipe() const { return recipe; }
    int Resolution() const { return recipe.resolution; }
    /// Distance between samples.
    float Spacing() const { return recipe.size / float(recipe.resolution); }
    /// Row by row; 0 is the recipe's bottom, 65535 its ceiling.
    std::span<const uint16_t> Samples() const { return samples; }
    /// The same in metres, and the rectangle from the first sample to the last (its y is z): what a height field for
    /// collisions is made of.
    std::vector<float> Heights() const;
    Rect SampleArea() const;
    /// Height of one sample; beyond the border that of the nearest.
    float SampleHeight(int column, int row) const;

    /// The ground under (or above) a point.
    float HeightAt(float x, float z) const;
    Vector3 NormalAt(float x, float z) const;
    /// The lowest and highest ground of a rectangle given in shares of the side, 0 to 1.
    Bounds BoundsOf(float x, float z, float width, float depth) const;

private:
    void Keep(std::span<const float> heights);

    TerrainRecipe recipe;
    std::vector<uint16_t> samples;
};

}  // namespace Art
