/*
 * Generates the heights of a terrain from its recipe and answers queries about them. MakeHeights
 * runs three passes over two grids: it samples the ground, wears it down with rain, ledges and
 * beaches, then smooths cliffs that are too steep for the grid. A terrain keeps the result as
 * 16-bit steps between the recipe's bottom and ceiling, and reads heights, normals and bounds from
 * these samples. Of the sea stacks, the heights contain only the shoals. The stacks themselves are
 * found separately from the same hashes and noise, so both paths must keep the same seeds and
 * formulas.
 */
#include "art/Terrain.h"

#include <algorithm>
#include <cmath>

#include "engine/generate/Lanes.h"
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

// Each branch overrides defaults of the recipe. A name other than "desert" and "volcano" gets the
// last branch.
TerrainRecipe TerrainRecipe::Preset(std::string_view name) {
    TerrainRecipe recipe;
    if (name == "desert") {
        recipe.seed = 7;
        // A bottom that isn't negative also rules out sea stacks, both in Towers and in
        // FindSeaStacks.
        recipe.bottom = 0;
        recipe.ceiling = 900;
        recipe.land = 2;
        // Plain lowers the land from 0.72 of this radius outwards, which is 720 km here, so the
        // desert doesn't sink towards a coast.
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
        // A negative value leaves less land. The volcano still gets its island, because Cone
        // raises the shore around it.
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
                        {PropKind::Arch, 1700, -60, -6, 0.3f, 0, {0.8f, 1.3f}},
                        {PropKind::Rock, 58, -3, 2, 1, 0.75f, {0.2f, 0.9f}}};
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
                        {PropKind::Arch, 1300, -70, -6, 0.3f, 0, {0.8f, 1.4f}},
                        {PropKind::Rock, 58, -3, 2, 1, 0.75f, {0.2f, 0.9f}}};
    }
    return recipe;
}

namespace {

/// Generates terrain, for several points at once.
namespace Making {

using Lanes::Absolute, Lanes::All, Lanes::Any, Lanes::Cos, Lanes::Dot, Lanes::Floats, Lanes::Floor, Lanes::Fraction,
    Lanes::HashCell, Lanes::Ints, Lanes::Length, Lanes::Max, Lanes::Noise, Lanes::FractalNoise, Lanes::Points,
    Lanes::RidgeNoise, Lanes::Root, Lanes::Sin, Lanes::SmoothStep, Lanes::Words;
using Stable::SmoothStep;

// The same formula as SeaStack::RadiusPerHeight, for several lanes. The two must agree, or the
// shoals in the heights no longer fit the stacks that stand on them.
LANES Floats StackWidth(Words shape) {
    return SeaStack::Slimmest + (SeaStack::Widest - SeaStack::Slimmest) * Fraction(shape, 8);
}

/// The recipe's ground before erosion.
class Ground {
public:
    // Keeps a reference, so the recipe must outlive this object. Each noise adds its own offset to
    // the seed, so that the patterns don't resemble each other.
    explicit Ground(const TerrainRecipe& recipe) : recipe(recipe), seed(HashBits(recipe.seed)) {}

    // Where no tower stands, Towers returns the recipe's bottom, so the maximum keeps the plain
    // ground.
    LANES Floats At(const Points& p) const {
        const Floats height = Plain(p);
        return Max(height, Towers(p, height));
    }

    struct Stacks {
        Points place;
        Floats height;
        Words shape;
        Ints stand;
    };
    /// Returns the sea stacks in several cells at once. `stand` tells which cells have one.
    LANES Stacks StacksIn(Ints column, Ints row) const {
        // Looks up the cell's own scattered point, which yields the same cell record that Towers
        // gets for positions near it. This holds only while the hash, this lookup and the one in
        // Towers share the offset 90.
        const Words hash = HashCell(column, row, seed + 90);
        const Lanes::NearestCells cell = FindNearestCells(Lanes::StrewnPoint(column, row, hash), seed + 90);
        const Tower tower = TowerOf(cell);
        const Ints stand = tower.stands ? Plain(tower.center) < Shore : All(0) != 0;
        // Towers distorts positions with Bend, so this finds the point that ends up at the tower's centre.
        Points place = tower.center;
        // Solves place + Bend(place) = center by repetition: each round subtracts the shift found
        // at the last estimate. The shift varies slowly, on a scale of 130 m, so a few rounds come
        // close.
        for (int i = 0; i < 4; ++i) place = tower.center - Bend(place);
        return {place, tower.height, cell.hash, stand};
    }

private:
    /// Height of the ground below which towers are sea stacks.
    static constexpr float Shore = 45;

    /// Returns the height of the ground without towers.
    LANES Floats Plain(const Points& p) const {
        const Floats distance = Length(p);
        // Shifting the position by noise before sampling gives coasts and mountains winding
        // shapes. `distance` comes from the position before the shift, so the outer limit of the
        // land stays round.
        const Points bent = p + Points{FractalNoise(p / 2300, 3, seed + 1), FractalNoise(p / 2300, 3, seed + 2)} * 620;
        Floats shore = FractalNoise(bent / recipe.coastScale, 6, seed + 3) * 1.5f + recipe.land -
                       1.6f * SmoothStep(recipe.landRadius * 0.72f, recipe.landRadius, distance);
        // Has to come before `inland` and `height`, because Cone raises `shore`. Computed later,
        // the volcano would rise from deep water without land around it.
        const Floats cone = Cone(p, shore);
        // `shore` is positive on land and negative in the sea. The sea reaches the recipe's bottom
        // at -0.55, the plain its full height at 0.22, and both are 0 at the coast, so they join
        // without a step.
        const Floats inland = SmoothStep(0.02f, 0.55f, shore);
        Floats height =
            shore < 0 ? recipe.bottom * SmoothStep(0, 0.55f, -shore) : recipe.plainHeight * SmoothStep(0, 0.22f, shore);
        height += Mountains(bent, inland) + Mesas(bent, distance) + Dunes(p);
        return Max(height, cone);
    }

    LANES Floats Mountains(const Points& p, Floats inland) const {
        // `inland` is 0 up to a `shore` of 0.02, so mountains start behind the coast. If that
        // holds for the whole group, the noise isn't needed.
        if (recipe.mountainHeight == 0 || !Any(inland != 0)) return All(0);
        const Floats chain = SmoothStep(-0.35f, 0.5f, FractalNoise(p / (recipe.mountainScale * 1.4f), 2, seed + 10));
        return recipe.mountainHeight * inland * (0.2f + 0.8f * chain) *
               RidgeNoise(p / recipe.mountainScale, 4, seed + 20);
    }

    LANES Floats Mesas(const Points& p, Floats distance) const {
        if (recipe.mesaHeight == 0) return All(0);
        // The second term grows towards the edge of the terrain, from 0.38 to 0.5 of its size, and
        // makes mesas more likely there.
        const Floats table = FractalNoise(p / recipe.mesaScale, 4, seed + 30) +
                             0.5f * SmoothStep(recipe.size * 0.38f, recipe.size * 0.5f, distance);
        // Canyons follow the lines at which a noise changes its sign. These are continuous and join each other.
        const Floats canyon = Absolute(FractalNoise(p / (recipe.mesaScale * 1.3f), 4, seed + 40));
        const Floats cut = SmoothStep(0.035f, 0.1f, canyon);
        // Rises in two stages with a terrace between them. With a `mesaHeight` of 460, the ground
        // reaches about 285 m at a `table` of 0.2, stays level up to 0.3 and climbs to 460 m at
        // 0.42, before the noise and the canyons change it.
        const Floats rise = SmoothStep(0.02f, 0.2f, table) * 0.62f + SmoothStep(0.3f, 0.42f, table) * 0.38f;
        return recipe.mesaHeight * rise * cut * (1 + 0.12f * FractalNoise(p / 900, 3, seed + 50));
    }

    LANES Floats Dunes(const Points& p) const {
        if (recipe.duneHeight == 0) return All(0);
        // Dunes have long gentle backs and short steep fronts: a sawtooth with rounded corners, distorted by noise.
        const Floats along =
            (p.x * 0.8f + p.y * 0.6f) / recipe.duneLength + 1.1f * FractalNoise(p / 1500, 3, seed + 60);
        // `t` runs from 0 to 1 across each dune: the back rises up to 0.72, and the front falls
        // over the remaining 0.28. Both ends are 0, so neighbouring dunes join.
        const Floats t = along - Floor(along);
        const Floats crest = t < 0.72f ? SmoothStep(0, 0.72f, t) : 1 - SmoothStep(0.72f, 1, t);
        return recipe.duneHeight * crest * SmoothStep(-0.5f, 0.4f, Noise(p / 2100, seed + 70));
    }

    // `center` is in the distorted coordinates in which Towers looks up cells, not in those of the
    // ground.
    struct Tower {
        Points center;
        Floats height;
        Ints stands;
    };
    // Uses nothing but the cell, so all points around a tower, and StacksIn as well, come to the
    // same decision. The noise gathers towers in groups, and the hash removes some of each group.
    // With a `towerHeight` of 300, heights range from 165 to 390 m.
    LANES Tower TowerOf(const Lanes::NearestCells& cell) const {
        const Points center = cell.center * recipe.towerSpacing;
        return {center, recipe.towerHeight * (0.55f + 0.75f * Fraction(cell.hash, 16)),
                (Noise(center / 2600, seed + 91) > 0.28f) & (Fraction(cell.hash) < 0.62f) &
                    (Length(center) <= recipe.landRadius)};
    }
    LANES Points Bend(const Points& p) const {
        return Points{Noise(p / 130, seed + 80), Noise(p / 130, seed + 81)} * 34;
    }

    LANES Floats Towers(const Points& p, Floats ground) const {
        const Floats none = All(recipe.bottom);
        if (recipe.towerHeight == 0) return none;
        const Lanes::NearestCells cell = FindNearestCells((p + Bend(p)) / recipe.towerSpacing, seed + 90);
        const Tower tower = TowerOf(cell);
        // Distance from the tower's centre in metres. `t` measures it in radii of a tower on land,
        // `fromStack` in radii of a sea stack.
        const Floats away = cell.distance * recipe.towerSpacing;
        const Floats t = away / (recipe.towerSpacing * (0.13f + 0.15f * Fraction(cell.hash, 8)));
        const Floats fromStack = away / (tower.height * StackWidth(cell.hash));
        // 1.9 and 2 are the distances at which `foot` and `shoal` end. Whoever widens one of them
        // must widen this test too, or their edges are cut off. It comes before the costly call of
        // Plain.
        if (!Any(tower.stands & ((t < 1.9f) | (fromStack < 2)))) return none;
        // Judges the ground at the centre rather than at `p`, so that one tower can't be a stack
        // on one side and rock on the other.
        const Ints isStack = recipe.bottom < 0 ? Plain(tower.center) < Shore : Ints{};

        const Floats top = tower.height * (1 - 0.3f * t * t + 0.3f * Noise(p / 38, seed + 92));
        // Blends from the ground to the rock instead of adding to it, so the top keeps its height
        // on uneven ground. Where the ground is already higher, it stays.
        const Floats rock = top <= ground ? ground : ground + (top - ground) * (1 - SmoothStep(0.72f, 1.25f, t));
        // Fallen rocks lie around the foot of a tower; in the sea, they form a shoal.
        const Floats rough = Noise(p / 24, seed + 93), rubble = -4 + 9 * rough;
        // `rubble` and `shelf` are heights relative to the sea, not to the ground, so they raise
        // only ground that lies lower.
        const Floats foot = rubble <= ground ? ground : ground + (rubble - ground) * (1 - SmoothStep(1.2f, 1.9f, t));
        const Floats shelf = -3 + 6 * rough;
        const Floats fall = SmoothStep(1.1f, 2, fromStack);
        const Floats shoal = shelf <= ground ? ground : ground + (shelf - ground) * (1 - fall * fall);
        // A stack adds only its shoal here. Its rock isn't part of the heights; FindSeaStacks
        // reports where it stands.
        return tower.stands ? (isStack ? shoal : t < 1.9f ? Max(rock, foot) : none) : none;
    }

    /// Returns the height of the volcano. Raises `shore` around it, so that it has an island of its own.
    LANES Floats Cone(const Points& p, Floats& shore) const {
        const Floats none = All(recipe.bottom);
        if (recipe.coneHeight == 0) return none;
        const Points way = p - Points{All(recipe.conePlace.x), All(recipe.conePlace.y)};
        const Floats radius = Length(way) * (1 + 0.16f * FractalNoise(way / 1700, 4, seed + 100));
        const Floats t = radius / recipe.coneRadius;
        // With a noise of 0, this is positive up to 1.05 of the cone's radius, so the island
        // reaches slightly beyond the foot of the volcano.
        shore = Max(shore, 1.5f * (1.05f + 0.2f * FractalNoise(p / 1300, 5, seed + 101) - t));
        const float rim = recipe.craterRadius / recipe.coneRadius;
        // 1 at the rim and 0 at the foot. `craterRadius` must be smaller than `coneRadius`, since
        // the difference is the divisor.
        const Floats slope = (1 - t) / (1 - rim);
        // Steeper towards the rim: with a height of 1250 m, the middle of the slope lies at 444 m
        // (0.5 * 0.71 * 1250) instead of 625 m.
        const Floats outside = recipe.coneHeight * slope * (0.42f + 0.58f * slope);
        const Floats bowl = 1 - radius / recipe.craterRadius;
        // At the rim, `bowl` is 0 and the crater is as high as the outside, so the two meet. The
        // floor is flat in the inner 30% of the crater's radius.
        const Floats crater = recipe.coneHeight - recipe.craterDepth * SmoothStep(0, 0.7f, bowl);
        return t >= 1 ? none : radius >= recipe.craterRadius ? outside : crater;
    }

    const TerrainRecipe& recipe;
    uint32_t seed;
};

/// One octave of gullies that run down a slope. They consist of stripes from overlapping cells, so that they start,
/// join and end. `height` ranges from -1 to 1; `slope` is its change.
struct Gully {
    Floats height;
    Points slope;
};
// `across` is a direction of length 1 at right angles to the slope. The stripes change along it
// and therefore run downhill. Each cell adds a wave around its own point, and the sums of cosine
// and sine give the phase of the mixture.
LANES Gully GullyAt(const Points& p, const Points& across, uint32_t seed) {
    constexpr float Stripes = 2 * Pi * 0.9f;
    const Ints column = __builtin_convertvector(Floor(p.x), Ints), row = __builtin_convertvector(Floor(p.y), Ints);
    Floats cosine{}, sine{}, total{};
    // Adjacent cells are enough. Each point lies at least 0.25 inside its cell, so one that is two
    // cells away is more than 1.25 off, while the weight ends at a distance of 1.
    for (int y = -1; y <= 1; ++y) {
        for (int x = -1; x <= 1; ++x) {
            const Words hash = HashCell(column + x, row + y, seed);
            const Points way = p - Points{__builtin_convertvector(column + x, Floats) + 0.25f + Fraction(hash) / 2,
                                          __builtin_convertvector(row + y, Floats) + 0.25f + Fraction(hash, 16) / 2};
            const Floats rest = Max(All(0), 1 - Dot(way, way));
            if (!Any(rest > 0)) continue;
            const Floats weight = rest * rest * rest, phase = Dot(way, across) * Stripes;
            cosine += weight * Cos(phase);
            sine += weight * Sin(phase);
            total += weight;
        }
    }
    // Where cells cancel each other out, the stripes would fade. This keeps them visible.
    const Floats length = Max(Root(cosine * cosine + sine * sine), total * 0.35f), change = -sine / length * Stripes;
    // The slope is the derivative of the cosine along `across`. It leaves out how the weights
    // change.
    return {cosine / length, {across.x * change, across.y * change}};
}

/// Returns the change of height that rain causes at a point with the given slope, in metres per metre.
LANES Floats Rain(const Points& p, const Points& first, float depth, uint32_t seed) {
    // Starts with the ground's slope and adds that of each octave, so that smaller gullies turn
    // towards the larger ones and branch off from them. The scales are about 760, 365, 175, 84 and
    // 40 m. The depths add up to about twice `depth`, so 55 gives at most 110 m up or down.
    Points slope = first;
    Floats sum{};
    Ints steep = All(0) == 0;
    float scale = 760;
    for (int octave = 0; octave < 5; ++octave) {
        const Floats steepness = Length(slope);
        // A lane that is too flat drops out for good. With a steepness of 0, the division below
        // gives no usable direction, and this mask keeps such values out of `sum`.
        steep &= steepness >= 0.01f;
        if (!Any(steep)) break;
        const Points across{-slope.y / steepness, slope.x / steepness};
        const Floats strength = depth * SmoothStep(0.04f, 0.5f, steepness);
        const Gully gully = GullyAt(p / scale, across, seed + uint32_t(octave));
        sum = steep ? sum + strength * gully.height : sum;
        const Floats change = strength / scale * 0.8f;
        slope = slope + Points{gully.slope.x * change, gully.slope.y * change};
        depth *= 0.52f;
        scale *= 0.48f;
    }
    return sum;
}

/// Turns slopes into steps: hard layers of rock remain as ledges, soft ones erode. The plain below the first step keeps
/// its shape.
LANES Floats Layered(Floats height, float step) {
    const Floats layer = height / step, whole = Floor(layer), t = layer - whole;
    // The lower part of a layer is almost level, and most of the rise lies between 0.55 and 0.95
    // of it. With a step of 95, a height of 237.5 m is layer 2.5 and becomes 2.125 * 95, about 202
    // m.
    const Floats stepped = (whole + 0.25f * t + 0.75f * SmoothStep(0.55f, 0.95f, t)) * step;
    // Has no effect up to the first step and its full effect from 1.5 steps.
    return height + (stepped - height) * SmoothStep(1, 1.5f, layer);
}

/// Flattens the ground near the sea's surface, which gives beaches.
LANES Floats Beach(Floats height) {
    constexpr float Reach = 14;
    const Floats t = Absolute(height) / Reach;
    // Keeps the sign, so the coastline doesn't move, and joins the untouched ground at 14 m. A
    // height of 7 m becomes 4.4 m, and -7 m becomes -4.4 m.
    return t >= 1 ? height : height * (0.25f + 0.75f * t);
}

/// Heights of all samples while the terrain is being generated.
struct Grid {
    int side;
    std::vector<float> heights;

    explicit Grid(int side) : side(side), heights(size_t(side) * size_t(side)) {}
    // Positions outside the grid give the nearest sample at its edge, so callers can read
    // neighbours without checks.
    float At(int column, int row) const {
        return heights[size_t(Clamp(row, 0, side - 1)) * size_t(side) + size_t(Clamp(column, 0, side - 1))];
    }
    // Rows are computed in parallel, so `height` must not read the grid that is being filled.
    // Passes that need neighbours read them from a second grid.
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
    /// Like Fill, but computes as many columns at once as there are lanes.
    template <class Heights>
    void FillLanes(Heights fill) {
        ParallelRows(side, [&](int begin, int end) {
            Lanes::Run([&]() __attribute__((always_inline)) {
                for (int row = begin; row < end; ++row) {
                    for (int column = 0; column < side; column += Lanes::Count) {
                        const Lanes::Floats made = fill(column, row);
                        // The last group of a row may have more lanes than columns are left.
                        // Copying only `count` values keeps it out of the next row.
                        const int count = std::min(Lanes::Count, side - column);
                        std::memcpy(&heights[size_t(row) * size_t(side) + size_t(column)], &made,
                                    size_t(count) * sizeof(float));
                    }
                }
            });
        });
    }
    // Reads through At, so lanes beyond the last column repeat it.
    LANES Lanes::Floats LanesAt(int column, int row) const {
        Lanes::Floats values;
        for (int i = 0; i < Lanes::Count; ++i) values[i] = At(column + i, row);
        return values;
    }
};

/// Returns a sample's height after smoothing steep places. Otherwise, cliffs between two samples would look like a saw.
float WithoutTeeth(const Grid& grid, int column, int row, float spacing) {
    float here = grid.At(column, row), steepest = 0, around = 0;
    for (int y = -1; y <= 1; ++y) {
        for (int x = -1; x <= 1; ++x) {
            float there = grid.At(column + x, row + y);
            steepest = std::max(steepest, std::fabs(there - here));
            // Weights of 4 for the centre, 2 for the sides and 1 for the corners, which add up to
            // 16.
            around += there * float((2 - std::abs(x)) * (2 - std::abs(y))) / 16;
        }
    }
    // With a spacing of 8 m, smoothing starts at a difference of 5.6 m to a neighbour and is
    // complete at 16 m. Gentler ground keeps its detail.
    return here + (around - here) * SmoothStep(0.7f, 2, steepest / spacing);
}

std::vector<float> MakeHeights(const TerrainRecipe& recipe, float spacing) {
    // Slopes for the rain are measured about 40 m to each side, so that the gullies follow the
    // hillside rather than single bumps. At least one sample is needed, or the distance would be
    // 0.
    int side = recipe.resolution, reach = std::max(1, int(40 / spacing));
    // Samples lie in the middle of their squares, so the first is half a spacing inside the
    // corner. HeightAt relies on the same layout.
    float corner = (spacing - recipe.size) / 2;
    const auto place = [&](int column, int row) __attribute__((always_inline)) {
        const Floats columns = float(column) + Floats{0, 1, 2, 3, 4, 5, 6, 7};
        return Points{corner + columns * spacing, All(corner + float(row) * spacing)};
    };

    // `worn` is made from `raw`, and then `raw` is overwritten with the smoothed `worn`, so two
    // grids suffice for three passes.
    Grid raw(side), worn(side);
    const Ground ground(recipe);
    raw.FillLanes([&](int column, int row) __attribute__((always_inline)) { return ground.At(place(column, row)); });

    uint32_t rainSeed = HashBits(recipe.seed + 77);
    worn.FillLanes([&](int column, int row) __attribute__((always_inline)) {
        Floats height = raw.LanesAt(column, row);
        if (recipe.gullyDepth > 0 && Any(height > 0)) {
            const Points slope{raw.LanesAt(column + reach, row) - raw.LanesAt(column - reach, row),
                               raw.LanesAt(column, row + reach) - raw.LanesAt(column, row - reach)};
            const Floats rain =
                Rain(place(column, row), slope / (2 * float(reach) * spacing), recipe.gullyDepth, rainSeed);
            // The rain fades in up to a height of 90 m, and at least 40% of the height remains, so
            // gullies can't turn land into sea.
            height = height > 0 ? Max(height + rain * SmoothStep(0, 90, height), height * 0.4f) : height;
        }
        // Ledges come after the rain so that they cut across the gullies too. The beach comes
        // last, because the steps would otherwise alter its shape.
        return Beach(recipe.stepHeight > 0 ? Layered(height, recipe.stepHeight) : height);
    });

    raw.Fill([&](int column, int row) { return WithoutTeeth(worn, column, row, spacing); });
    // A member isn't moved on return by itself; without the move, all heights would be copied.
    return std::move(raw.heights);
}

std::vector<SeaStack> FindStacks(const TerrainRecipe& recipe) {
    std::vector<SeaStack> found;
    const Ground ground(recipe);
    // Enough cells to each side of the centre to cover half of the terrain. The last group of
    // columns may go past this range, so stacks can also lie outside the terrain.
    const int reach = int(recipe.size / 2 / recipe.towerSpacing) + 1;
    Lanes::Run([&]() __attribute__((always_inline)) {
        for (int row = -reach; row < reach; ++row) {
            for (int column = -reach; column < reach; column += Lanes::Count) {
                const Ground::Stacks stacks = ground.StacksIn(column + Ints{0, 1, 2, 3, 4, 5, 6, 7}, Ints{} + row);
                for (int i = 0; i < Lanes::Count; ++i) {
                    if (!stacks.stand[i]) continue;
                    found.push_back({{stacks.place.x[i], stacks.place.y[i]}, stacks.height[i], stacks.shape[i]});
                }
            }
        }
    });
    return found;
}

}  // namespace Making
}  // namespace

float SeaStack::RadiusPerHeight(uint32_t shape) {
    return Slimmest + (Widest - Slimmest) * HashFraction(shape, 8);
}

// Without towers or without a sea there is nothing to find, and the cells aren't searched. This
// works from the recipe alone, without a terrain.
std::vector<SeaStack> FindSeaStacks(const TerrainRecipe& recipe) {
    return recipe.towerHeight == 0 || recipe.bottom >= 0 ? std::vector<SeaStack>() : Making::FindStacks(recipe);
}

Terrain::Terrain(const TerrainRecipe& from) : recipe(from) {
    // Has to come first, because MakeHeights takes the side of its grid from the recipe. HeightAt
    // and the others then use the same value.
    recipe.resolution = Clamp(recipe.resolution, 2, 8192);
    Keep(Making::MakeHeights(recipe, Spacing()));
}

// Takes finished heights, row by row. There must be resolution * resolution of them, because
// SampleHeight computes its index from the recipe.
Terrain::Terrain(const TerrainRecipe& recipe, std::span<const float> heights) : recipe(recipe) {
    Keep(heights);
}

void Terrain::Keep(std::span<const float> heights) {
    samples.reserve(heights.size());
    for (float height : heights) {
        // The ceiling must be above the bottom. Heights outside this range are cut off, so peaks
        // above the ceiling become flat. With a range of 900 m, one step is about 1.4 cm.
        float share = (height - recipe.bottom) / (recipe.ceiling - recipe.bottom);
        samples.push_back(uint16_t(Clamp01(share) * 65535 + 0.5f));
    }
}

// Returns the rounded and clipped heights that are stored, not the exact ones from which they were
// made.
std::vector<float> Terrain::Heights() const {
    std::vector<float> heights;
    heights.reserve(samples.size());
    for (uint16_t sample : samples) {
        heights.push_back(recipe.bottom + (recipe.ceiling - recipe.bottom) * (float(sample) / 65535));
    }
    return heights;
}

// Spans the centres of the outermost samples, so it is half a spacing smaller than the terrain on
// each side.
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
    // Subtracting 0.5 accounts for samples in the middle of their squares. With a resolution of
    // 1000, an x of 0 gives 499.5, halfway between columns 499 and 500. Positions outside the
    // terrain get the height at its edge.
    float u = Clamp((x / recipe.size + 0.5f) * float(recipe.resolution) - 0.5f, 0.0f, last);
    float v = Clamp((z / recipe.size + 0.5f) * float(recipe.resolution) - 0.5f, 0.0f, last);
    int column = int(u), row = int(v);
    float tu = u - float(column), tv = v - float(row);
    float low = LerpUnclamped(SampleHeight(column, row), SampleHeight(column + 1, row), tu);
    float high = LerpUnclamped(SampleHeight(column, row + 1), SampleHeight(column + 1, row + 1), tu);
    return LerpUnclamped(low, high, tv);
}

// Compares heights one spacing to each side; the y of 2 * `step` is the distance between them,
// which makes the vector perpendicular to the slope. At the edge, the outer height repeats the
// edge's, so the normal there looks flatter.
Vector3 Terrain::NormalAt(float x, float z) const {
    float step = Spacing();
    return Normalized(Vector3{HeightAt(x - step, z) - HeightAt(x + step, z), 2 * step,
                              HeightAt(x, z - step) - HeightAt(x, z + step)});
}

// The position and size are shares of the terrain from 0 to 1, unlike the metres of HeightAt. The
// result holds the centre and half of the size, in metres.
Bounds Terrain::BoundsOf(float x, float z, float width, float depth) const {
    auto first = [&](float share) { return int(std::floor(share * float(recipe.resolution) - 0.5f)); };
    // Starts with the limits swapped, so that the first sample sets both.
    float low = recipe.ceiling, high = recipe.bottom;
    // Includes the samples just outside the area, because HeightAt blends them in at its border.
    // With a resolution of 1000, a `z` and `depth` of 0.25 cover rows 249 to 500.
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
