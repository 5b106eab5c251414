#include "art/Terrain.h"

#include <algorithm>
#include <cmath>

#include "engine/generate/Noise.h"
#include "engine/generate/ParallelRows.h"
#include "engine/generate/StableMath.h"

namespace Art {

using Stable::SmoothStep;

void TerrainRecipe::Describe(Fields& fields) {
    fields("seed", seed)("size", size)("resolution", resolution)("bottom", bottom)("ceiling", ceiling);
    fields("coastScale", coastScale)("land", land)("landRadius", landRadius)("plainHeight", plainHeight);
    fields("mountainHeight", mountainHeight)("mountainScale", mountainScale);
    fields("mesaHeight", mesaHeight)("mesaScale", mesaScale)("duneHeight", duneHeight)("duneLength", duneLength);
    fields("towerHeight", towerHeight)("towerSpacing", towerSpacing);
    fields("coneHeight", coneHeight)("coneRadius", coneRadius)("craterRadius", craterRadius);
    fields("craterDepth", craterDepth)("conePlace", conePlace)("gullyDepth", gullyDepth)("stepHeight", stepHeight);
    fields("sand", sand)("grass", grass)("forest", forest)("rock", rock)("top", top);
    fields("sandHeight", sandHeight)("topHeight", topHeight)("banding", banding)("lava", lava);
    fields("props", props);
}

void PropRule::Describe(Fields& fields) {
    fields("kind", kind)("spacing", spacing)("lowest", lowest)("highest", highest)("steepest", steepest);
    fields("grouping", grouping)("size", size);
}

TerrainRecipe TerrainRecipe::Preset(std::string_view name) {
    TerrainRecipe recipe;
    if (name == "desert") {
        recipe.seed = 7;
        recipe.bottom = 0;
        recipe.ceiling = 900;
        recipe.land = 2;
        recipe.landRadius = 1e6f;
        recipe.plainHeight = 60;
        recipe.mesaHeight = 460;
        recipe.duneHeight = 34;
        recipe.towerHeight = 300;
        recipe.towerSpacing = 900;
        recipe.gullyDepth = 26;
        recipe.stepHeight = 95;
        recipe.sand = Color::Rgb(0xD9A066);
        recipe.rock = Color::Rgb(0xB5603A);
        recipe.top = Color::Rgb(0xC98A55);
        recipe.sandHeight = 260;
        recipe.grass = Color::Rgb(0xC27F4B);
        recipe.forest = Color::Rgb(0xA86A3E);
        recipe.banding = 0.16f;
        recipe.props = {{PropKind::Cactus, 150, 50, 130, 0.25f, 0.4f},
                        {PropKind::Rock, 210, 40, 400, 0.5f, 0.3f, {0.5f, 2.2f}},
                        {PropKind::Arch, 1900, 55, 105, 0.16f, 0, {0.7f, 1.2f}}};
    } else if (name == "volcano") {
        recipe.seed = 3;
        recipe.coastScale = 2400;
        recipe.land = -0.2f;
        recipe.plainHeight = 30;
        recipe.mountainHeight = 520;
        recipe.mountainScale = 1800;
        recipe.coneHeight = 1250;
        recipe.coneRadius = 3300;
        recipe.conePlace = {0, -1400};
        recipe.gullyDepth = 60;
        recipe.sand = Color::Rgb(0x3E3A3C);
        recipe.grass = Color::Rgb(0x515E36);
        recipe.forest = Color::Rgb(0x3B4A2C);
        recipe.rock = Color::Rgb(0x4A4345);
        recipe.top = Color::Rgb(0x5B5250);
        recipe.topHeight = 520;
        recipe.lava = true;
        recipe.props = {{PropKind::Tree, 36, 14, 330, 0.6f, 0.75f},
                        {PropKind::DeadTree, 130, 150, 620, 0.7f, 0.5f},
                        {PropKind::Rock, 190, 2, 1100, 0.9f, 0.3f, {0.6f, 2.4f}},
                        {PropKind::Arch, 1700, -60, -6, 0.3f, 0, {0.8f, 1.3f}}};
    } else {
        recipe.seed = 11;
        recipe.ceiling = 1200;
        recipe.coastScale = 2700;
        recipe.land = -0.12f;
        recipe.mountainHeight = 1150;
        recipe.mountainScale = 2400;
        recipe.towerHeight = 210;
        recipe.gullyDepth = 55;
        recipe.props = {{PropKind::Palm, 42, 3, 22, 0.35f, 0.45f},
                        {PropKind::Tree, 30, 16, 460, 0.75f, 0.75f},
                        {PropKind::Pine, 50, 240, 900, 0.8f, 0.6f},
                        {PropKind::Rock, 230, 1, 800, 1, 0.3f, {0.5f, 2}},
                        {PropKind::Arch, 1300, -70, -6, 0.3f, 0, {0.8f, 1.4f}}};
    }
    return recipe;
}

namespace {

/// The recipe's ground at one point, before rain has worked on it.
class Ground {
public:
    explicit Ground(const TerrainRecipe& recipe) : recipe(recipe), seed(HashBits(recipe.seed)) {}

    float At(Vector2 p) const {
        float distance = Length(p);
        Vector2 bent = p + Vector2{FractalNoise(p / 2300, 3, seed + 1), FractalNoise(p / 2300, 3, seed + 2)} * 620.0f;
        float shore = FractalNoise(bent / recipe.coastScale, 6, seed + 3) * 1.5f + recipe.land -
                      1.6f * SmoothStep(recipe.landRadius * 0.72f, recipe.landRadius, distance);
        float cone = Cone(p, shore);
        float inland = SmoothStep(0.02f, 0.55f, shore);
        float height =
            shore < 0 ? recipe.bottom * SmoothStep(0, 0.55f, -shore) : recipe.plainHeight * SmoothStep(0, 0.22f, shore);
        height += Mountains(bent, inland) + Mesas(bent, distance) + Dunes(p);
        height = std::max(height, cone);
        return std::max(height, Towers(p, height));
    }

private:
    float Mountains(Vector2 p, float inland) const {
        if (recipe.mountainHeight == 0 || inland == 0) return 0;
        float chain = SmoothStep(-0.35f, 0.5f, FractalNoise(p / (recipe.mountainScale * 1.4f), 2, seed + 10));
        return recipe.mountainHeight * inland * (0.2f + 0.8f * chain) *
               RidgeNoise(p / recipe.mountainScale, 4, seed + 20);
    }

    float Mesas(Vector2 p, float distance) const {
        if (recipe.mesaHeight == 0) return 0;
        float table = FractalNoise(p / recipe.mesaScale, 4, seed + 30) +
                      0.5f * SmoothStep(recipe.size * 0.38f, recipe.size * 0.5f, distance);
        // Canyons follow the lines where a noise changes its sign, so they run on and meet.
        float canyon = std::fabs(FractalNoise(p / (recipe.mesaScale * 1.3f), 4, seed + 40));
        float cut = SmoothStep(0.035f, 0.1f, canyon);
        float rise = SmoothStep(0.02f, 0.2f, table) * 0.62f + SmoothStep(0.3f, 0.42f, table) * 0.38f;
        return recipe.mesaHeight * rise * cut * (1 + 0.12f * FractalNoise(p / 900, 3, seed + 50));
    }

    float Dunes(Vector2 p) const {
        if (recipe.duneHeight == 0) return 0;
        // Long gentle backs, short steep fronts: a sawtooth with rounded corners, bent by noise.
        float along = (p.x * 0.8f + p.y * 0.6f) / recipe.duneLength + 1.1f * FractalNoise(p / 1500, 3, seed + 60);
        float t = along - std::floor(along);
        float crest = t < 0.72f ? SmoothStep(0, 0.72f, t) : 1 - SmoothStep(0.72f, 1, t);
        return recipe.duneHeight * crest * SmoothStep(-0.5f, 0.4f, Noise(p / 2100, seed + 70));
    }

    float Towers(Vector2 p, float ground) const {
        if (recipe.towerHeight == 0) return recipe.bottom;
        Vector2 bent = p + Vector2{Noise(p / 130, seed + 80), Noise(p / 130, seed + 81)} * 34.0f;
        NearestCell cell = FindNearestCell(bent / recipe.towerSpacing, seed + 90);
        Vector2 center = cell.center * recipe.towerSpacing;
        bool grouped = Noise(center / 2600, seed + 91) > 0.28f && HashFraction(cell.hash) < 0.62f;
        if (!grouped || Length(center) > recipe.landRadius) return recipe.bottom;
        float radius = recipe.towerSpacing * (0.13f + 0.15f * HashFraction(cell.hash, 8));
        float height = recipe.towerHeight * (0.55f + 0.75f * HashFraction(cell.hash, 16));
        float t = cell.distance * recipe.towerSpacing / radius;
        if (t >= 1.25f) return recipe.bottom;
        float top = height * (1 - 0.3f * t * t);
        return top <= ground ? ground : ground + (top - ground) * (1 - SmoothStep(0.72f, 1.25f, t));
    }

    /// Raises the shore around it, so that the volcano stands on its own island.
    float Cone(Vector2 p, float& shore) const {
        if (recipe.coneHeight == 0) return recipe.bottom;
        Vector2 way = p - recipe.conePlace;
        float radius = Length(way) * (1 + 0.16f * FractalNoise(way / 1700, 4, seed + 100));
        float t = radius / recipe.coneRadius;
        shore = std::max(shore, 1.5f * (1.05f + 0.2f * FractalNoise(p / 1300, 5, seed + 101) - t));
        if (t >= 1) return recipe.bottom;
        float rim = recipe.craterRadius / recipe.coneRadius;
        float slope = (1 - t) / (1 - rim);
        float outside = recipe.coneHeight * slope * (0.42f + 0.58f * slope);
        if (radius >= recipe.craterRadius) return outside;
        float bowl = 1 - radius / recipe.craterRadius;
        return recipe.coneHeight - recipe.craterDepth * SmoothStep(0, 0.7f, bowl);
    }

    const TerrainRecipe& recipe;
    uint32_t seed;
};

/// One octave of gullies that run down a slope: stripes along it, put together from overlapping cells so that they
/// start, join and end. Gives the height from -1 to 1 and how it changes.
struct Gully {
    float height;
    Vector2 slope;
};
Gully GullyAt(Vector2 p, Vector2 across, uint32_t seed) {
    constexpr float Stripes = 2 * Pi * 0.9f;
    int ix = int(std::floor(p.x)), iy = int(std::floor(p.y));
    float cosine = 0, sine = 0, total = 0;
    for (int y = iy - 1; y <= iy + 1; ++y) {
        for (int x = ix - 1; x <= ix + 1; ++x) {
            uint32_t hash = HashCell(x, y, seed);
            Vector2 way =
                p - Vector2{float(x) + 0.25f + HashFraction(hash) / 2, float(y) + 0.25f + HashFraction(hash, 16) / 2};
            float rest = 1 - Dot(way, way);
            if (rest <= 0) continue;
            float weight = rest * rest * rest, phase = Dot(way, across) * Stripes;
            cosine += weight * Stable::Cos(phase);
            sine += weight * Stable::Sin(phase);
            total += weight;
        }
    }
    // Where cells cancel each other out the stripes would fade; bring them back to half their height or more.
    float length = std::max(std::sqrt(cosine * cosine + sine * sine), total * 0.35f);
    return {cosine / length, across * (-sine / length * Stripes)};
}

/// Height that rain takes away or leaves at a point of this slope (metres per metre).
float Rain(Vector2 p, Vector2 slope, float depth, uint32_t seed) {
    float sum = 0, scale = 760;
    for (int octave = 0; octave < 5; ++octave) {
        float steepness = Length(slope);
        if (steepness < 0.01f) break;
        Vector2 across{-slope.y / steepness, slope.x / steepness};
        float strength = depth * SmoothStep(0.04f, 0.5f, steepness);
        Gully gully = GullyAt(p / scale, across, seed + uint32_t(octave));
        sum += strength * gully.height;
        slope += gully.slope * (strength / scale * 0.8f);
        depth *= 0.52f;
        scale *= 0.48f;
    }
    return sum;
}

/// Flattens heights towards steps: hard layers stay as ledges, soft ones wear back. The plain below the first step
/// keeps its shape.
float Layered(float height, float step) {
    float layer = height / step, whole = std::floor(layer), t = layer - whole;
    float stepped = (whole + 0.25f * t + 0.75f * SmoothStep(0.55f, 0.95f, t)) * step;
    return height + (stepped - height) * SmoothStep(1, 1.5f, layer);
}

/// Lets the land meet the sea in beaches instead of a plain slope.
float Beach(float height) {
    constexpr float Reach = 14;
    float t = std::fabs(height) / Reach;
    return t >= 1 ? height : height * (0.25f + 0.75f * t);
}

/// Heights at the terrain's samples while it is made.
struct Grid {
    int side;
    std::vector<float> heights;

    explicit Grid(int side) : side(side), heights(size_t(side) * size_t(side)) {}
    float At(int column, int row) const {
        return heights[size_t(Clamp(row, 0, side - 1)) * size_t(side) + size_t(Clamp(column, 0, side - 1))];
    }
    template <class Height>
    void Fill(Height height) {
        ParallelRows(side, [&](int begin, int end) {
            for (int row = begin; row < end; ++row) {
                for (int column = 0; column < side; ++column) {
                    heights[size_t(row) * size_t(side) + size_t(column)] = height(column, row);
                }
            }
        });
    }
};

/// Cliffs between two samples would look like the teeth of a saw; this leans them a little.
float WithoutTeeth(const Grid& grid, int column, int row, float spacing) {
    float here = grid.At(column, row), steepest = 0, around = 0;
    for (int y = -1; y <= 1; ++y) {
        for (int x = -1; x <= 1; ++x) {
            float there = grid.At(column + x, row + y);
            steepest = std::max(steepest, std::fabs(there - here));
            around += there * float((2 - std::abs(x)) * (2 - std::abs(y))) / 16;
        }
    }
    return here + (around - here) * SmoothStep(0.7f, 2, steepest / spacing);
}

}  // namespace

Terrain::Terrain(const TerrainRecipe& from) : recipe(from) {
    recipe.resolution = Clamp(recipe.resolution, 2, 8192);
    int side = recipe.resolution, reach = std::max(1, int(40 / Spacing()));
    float spacing = Spacing(), corner = (spacing - recipe.size) / 2;
    auto place = [&](int column, int row) {
        return Vector2{corner + float(column) * spacing, corner + float(row) * spacing};
    };

    Grid raw(side), worn(side);
    Ground ground(recipe);
    raw.Fill([&](int column, int row) { return ground.At(place(column, row)); });

    uint32_t rainSeed = HashBits(recipe.seed + 77);
    worn.Fill([&](int column, int row) {
        float height = raw.At(column, row);
        if (recipe.gullyDepth > 0 && height > 0) {
            Vector2 slope{raw.At(column + reach, row) - raw.At(column - reach, row),
                          raw.At(column, row + reach) - raw.At(column, row - reach)};
            slope = slope / (2 * float(reach) * spacing);
            float rain = Rain(place(column, row), slope, recipe.gullyDepth, rainSeed);
            height = std::max(height + rain * SmoothStep(0, 90, height), height * 0.4f);
        }
        return Beach(recipe.stepHeight > 0 ? Layered(height, recipe.stepHeight) : height);
    });

    raw.Fill([&](int column, int row) { return WithoutTeeth(worn, column, row, spacing); });
    Keep(raw.heights);
}

Terrain::Terrain(const TerrainRecipe& recipe, std::span<const float> heights) : recipe(recipe) {
    Keep(heights);
}

void Terrain::Keep(std::span<const float> heights) {
    samples.reserve(heights.size());
    for (float height : heights) {
        float share = (height - recipe.bottom) / (recipe.ceiling - recipe.bottom);
        samples.push_back(uint16_t(Clamp01(share) * 65535 + 0.5f));
    }
}

std::vector<float> Terrain::Heights() const {
    std::vector<float> heights;
    heights.reserve(samples.size());
    for (uint16_t sample : samples) {
        heights.push_back(recipe.bottom + (recipe.ceiling - recipe.bottom) * (float(sample) / 65535));
    }
    return heights;
}

Rect Terrain::SampleArea() const {
    float side = recipe.size - Spacing();
    return {-side / 2, -side / 2, side, side};
}

float Terrain::SampleHeight(int column, int row) const {
    int last = recipe.resolution - 1;
    uint16_t sample = samples[size_t(Clamp(row, 0, last)) * recipe.resolution + Clamp(column, 0, last)];
    return recipe.bottom + (recipe.ceiling - recipe.bottom) * (float(sample) / 65535);
}

float Terrain::HeightAt(float x, float z) const {
    float last = float(recipe.resolution - 1);
    float u = Clamp((x / recipe.size + 0.5f) * float(recipe.resolution) - 0.5f, 0.0f, last);
    float v = Clamp((z / recipe.size + 0.5f) * float(recipe.resolution) - 0.5f, 0.0f, last);
    int column = int(u), row = int(v);
    float tu = u - float(column), tv = v - float(row);
    float low = LerpUnclamped(SampleHeight(column, row), SampleHeight(column + 1, row), tu);
    float high = LerpUnclamped(SampleHeight(column, row + 1), SampleHeight(column + 1, row + 1), tu);
    return LerpUnclamped(low, high, tv);
}

Vector3 Terrain::NormalAt(float x, float z) const {
    float step = Spacing();
    return Normalized(Vector3{HeightAt(x - step, z) - HeightAt(x + step, z), 2 * step,
                              HeightAt(x, z - step) - HeightAt(x, z + step)});
}

Bounds Terrain::BoundsOf(float x, float z, float width, float depth) const {
    auto first = [&](float share) { return int(std::floor(share * float(recipe.resolution) - 0.5f)); };
    float low = recipe.ceiling, high = recipe.bottom;
    for (int row = first(z); row <= first(z + depth) + 1; ++row) {
        for (int column = first(x); column <= first(x + width) + 1; ++column) {
            float height = SampleHeight(column, row);
            low = std::min(low, height);
            high = std::max(high, height);
        }
    }
    return {{(x + width / 2 - 0.5f) * recipe.size, (low + high) / 2, (z + depth / 2 - 0.5f) * recipe.size},
            {width / 2 * recipe.size, (high - low) / 2, depth / 2 * recipe.size}};
}

}  // namespace Art
