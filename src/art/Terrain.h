#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Math.h"

namespace Art {
using namespace Engine;

/// The kinds of objects on a terrain.
enum class PropKind { Palm, Tree, Pine, DeadTree, Cactus, Rock, Arch, SeaStack };

/// Places objects of one kind: one about every `spacing` metres, at heights between `lowest` and `highest`, on ground
/// no steeper than `steepest` (metres of height per metre).
struct PropRule {
    PropKind kind = PropKind::Rock;
    float spacing = 200, lowest = 2, highest = 1e4f, steepest = 0.6f;
    /// 0 places them everywhere, 1 only in dense groups.
    float grouping = 0.5f;
    /// Smallest and largest size, relative to the object's model.
    Vector2 size{0.8f, 1.3f};

    void Describe(Fields& fields);
    friend bool operator==(const PropRule&, const PropRule&) = default;
};

/// The parameters from which a terrain is generated. Lengths are in metres, heights are relative to the sea's surface.
/// A feature whose height is 0 is left out.
struct TerrainRecipe {
    uint32_t seed = 1;
    /// Side of the terrain, a square around the origin, and the number of height samples along it.
    float size = 16384;
    int resolution = 1024;
    /// Lowest and highest possible height.
    float bottom = -120, ceiling = 1400;

    /// Distance between bays. Amount of land: -1 is only sea, 0 is half land, 1 is only land. Distance from the origin
    /// beyond which there is only sea.
    float coastScale = 4200, land = 0, landRadius = 7600;
    /// Height of the lowlands.
    float plainHeight = 40;
    float mountainHeight = 0, mountainScale = 3000;
    /// Flat-topped mountains, separated by canyons.
    float mesaHeight = 0, mesaScale = 2600;
    float duneHeight = 0, duneLength = 420;
    /// Slender rocks in groups. In the sea, they are sea stacks.
    float towerHeight = 0, towerSpacing = 420;
    /// A single volcano.
    float coneHeight = 0, coneRadius = 3600, craterRadius = 620, craterDepth = 420;
    Vector2 conePlace;
    /// Depth of the gullies that rain has cut into slopes.
    float gullyDepth = 0;
    /// Height of the steps between hard and soft layers of rock.
    float stepHeight = 0;

    /// Colours of the ground, in sRGB. Sand reaches up to sandHeight; the colour `top` starts at topHeight.
    Color sand = Color::Rgb(0xE4D3A0), grass = Color::Rgb(0x6C7F45), forest = Color::Rgb(0x3E5A31);
    Color rock = Color::Rgb(0x857A6C), top = Color::Rgb(0xF2F5F8);
    float sandHeight = 9, topHeight = 1e4f;
    /// Contrast of the bands that show the layers of rock.
    float banding = 0.1f;
    /// Adds glowing lava in the crater and in streams that flow from it.
    bool lava = false;
    std::vector<PropRule> props;

    void Describe(Fields& fields);
    /// Returns the recipe for "archipelago", "desert" or "volcano". Any other name gives "archipelago".
    static TerrainRecipe Preset(std::string_view name);
    friend bool operator==(const TerrainRecipe&, const TerrainRecipe&) = default;
};

/// A steep rock in the sea or at its shore. Its walls are too steep for a height field, so it has a mesh of its own.
/// The terrain contains only the shallow ground around it.
struct SeaStack {
    Vector2 place;
    float height = 0;
    uint32_t shape = 0;

    static constexpr float Slimmest = 0.26f, Widest = 0.42f;
    static float RadiusPerHeight(uint32_t shape);
};
std::vector<SeaStack> FindSeaStacks(const TerrainRecipe& recipe);

/// The ground of a map, as a grid of heights. The match uses it for collisions, and the renderer draws it. Samples are
/// at the centres of their cells, with columns along x and rows along z.
class Terrain {
public:
    explicit Terrain(const TerrainRecipe& recipe);
    /// Recreates a terrain from its Heights(), which is much faster than generating it.
    Terrain(const TerrainRecipe& recipe, std::span<const float> heights);

    const TerrainRecipe& Recipe() const { return recipe; }
    int Resolution() const { return recipe.resolution; }
    /// Distance between samples.
    float Spacing() const { return recipe.size / float(recipe.resolution); }
    /// Returns the samples row by row. 0 is the recipe's `bottom`, 65535 its `ceiling`.
    std::span<const uint16_t> Samples() const { return samples; }
    /// These two functions return what a height field for collisions needs: the heights in metres, and the rectangle
    /// from the first to the last sample, whose y is the world's z.
    std::vector<float> Heights() const;
    Rect SampleArea() const;
    /// Returns the height of a sample. Outside the terrain, returns the height of the nearest sample.
    float SampleHeight(int column, int row) const;

    /// Returns the height of the ground at a point.
    float HeightAt(float x, float z) const;
    Vector3 NormalAt(float x, float z) const;
    /// Returns a box around the ground of a rectangle, which is given in fractions of the terrain's side, from 0 to 1.
    Bounds BoundsOf(float x, float z, float width, float depth) const;

private:
    void Keep(std::span<const float> heights);

    TerrainRecipe recipe;
    std::vector<uint16_t> samples;
};

}  // namespace Art
