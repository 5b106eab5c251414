/*
 * Draws pictures that are described by nothing but their names. DrawPicture tests prefixes and
 * endings in a fixed order and hands the rest of the name to a drawing function; other names are
 * looked up among the icons, and a question mark is the last resort. Vector drawings use units in
 * which the picture is 100 high, with y upwards, and later shapes cover earlier ones. Patterns and
 * flames are computed pixel by pixel instead. Where a name has no look of its own, its hash
 * usually chooses one, so changing the tables behind such a choice changes existing pictures.
 */
#include "art/Pictures.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <string>

#include "art/GamepadButtons.h"
#include "art/Icons.h"
#include "art/Portraits.h"
#include "engine/generate/Noise.h"
#include "engine/generate/StableMath.h"

namespace Art {

using Stable::SmoothStep;

namespace {

// On failure `name` stays untouched, so DrawPicture can try one prefix after another on the same
// view.
bool TakePrefix(std::string_view& name, std::string_view prefix) {
    if (!name.starts_with(prefix)) return false;
    name.remove_prefix(prefix.size());
    return true;
}

// Accepts a number only if it takes up the whole text: "12" gives 12, while "", "2x", "-3" and
// numbers too large for an int give -1. WithoutTier uses -1 to tell words from tiers, and callers
// that need an index clamp it.
int NumberIn(std::string_view text) {
    int number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() && number >= 0 ? number : -1;
}

/// Parses a colour of six hexadecimal digits, such as C48A14. Black for any other text.
uint32_t ColorIn(std::string_view text) {
    uint32_t color = 0;
    std::from_chars(text.data(), text.data() + text.size(), color, 16);
    return color;
}

/// Removes the tier from a name: "missile_fast_2" gives "missile_fast".
std::string_view WithoutTier(std::string_view name) {
    size_t bar = name.rfind('_');
    // The check for npos has to come first, because bar + 1 would wrap to 0 and test the whole
    // name. "heal_small" stays whole, since "small" isn't a number, and so does a name that ends
    // in a bar.
    return bar != name.npos && NumberIn(name.substr(bar + 1)) >= 0 ? name.substr(0, bar) : name;
}

// Returns a pointer into the span, which is valid as long as the icons are, or null if no icon has
// this name.
const Icon* Find(std::span<const Icon> icons, std::string_view name) {
    for (const Icon& icon : icons) {
        if (icon.name == name) return &icon;
    }
    return nullptr;
}

/// Returns the icon's name if `name` is another name for the same thing.
std::string_view Alias(std::string_view name) {
    static constexpr std::pair<std::string_view, std::string_view> Aliases[] = {
        {"soft", "icon-soft"},
        {"hard", "icon-hard"},
        {"rare", "shard_generic_rare"},
        {"epic", "shard_generic_epic"},
        {"legendary", "shard_generic_legendary"},
        {"dart", "shard_dart"},
        {"titan", "shard_titan"},
        {"shadow", "shard_shadow"},
        {"delta", "shard_delta"},
        {"ram", "shard_ram"},
        {"swallow", "shard_swallow"},
        {"sickle", "shard_sickle"},
        {"manta", "shard_manta"},
        {"lance", "shard_lance"},
        {"dragonfly", "shard_dragonfly"},
        {"hammerhead", "shard_hammerhead"},
        {"raven", "shard_raven"},
        {"heal_small", "heal"},
        {"heal_big", "heal"},
    };
    // The result isn't looked up again, so an entry has to name an icon directly and not another
    // alias.
    for (auto [from, to] : Aliases) {
        if (from == name) return to;
    }
    return name;
}

void QuestionTile(Painter& c) {
    c.Paint(Color::White.WithAlpha(0.25f)).Box({50, 50}, {92, 92}, 14);
    // Angles count clockwise from the top, so the hook runs from the left (-90) over the top to
    // the lower right (135).
    c.Paint(Color::White).Arc({50, 62}, 15, 9, -90, 135);
    c.Line({50, 47}, {50, 40}, 9);
    c.Circle({50, 25}, 6);
}

/// Draws the flag of players without a country, and of all others if no installed font has flags.
void DrawGlobe(Painter& c) {
    constexpr float Radius = 34;
    const Vector2 middle{75, 50};
    // One unit larger on each side than the picture of 150 by 100, so that the colour reaches the
    // edges.
    c.Paint(Color::Rgb(0x3A5A86)).Box(middle, {152, 102});
    c.Paint(Color::Rgb(0x5E86BC)).Circle(middle, Radius);
    c.Paint(Color::White).Ring(middle, Radius, 4);
    c.Box(middle, {66, 4});
    c.Box(middle, {4, 66});
    // The meridians meet at the poles: their centres lie 0.75 radii aside, and sqrt(0.75² + 1²) =
    // 1.25 is their radius. The poles are then at about 37 and 143 degrees, because 0.75 / 1.25 =
    // 0.6 is the sine of both.
    c.Arc(middle - Vector2{Radius * 0.75f, 0}, Radius * 1.25f, 4, 37, 143);
    c.Arc(middle + Vector2{Radius * 0.75f, 0}, Radius * 1.25f, 4, 217, 323);
}

// Ranks

/// The insignia of a rank: chevrons with curves below them for lower ranks, bars and stars for officers.
struct Insignia {
    std::string_view rank;
    // `stars` can be 5 at most, because the table of places in DrawRank has five rows.
    int chevrons, curves, bars, stars;
    bool wings;
};
// DrawRank picks a row for an unknown rank by its hash modulo the number of rows, so adding or
// moving rows changes what unknown ranks look like.
constexpr Insignia Ranks[] = {
    {"RKI", 1, 0, 0, 0, true},  {"WGM", 2, 0, 0, 0, true},  {"ACE", 3, 0, 0, 0, true},  {"RCT", 0, 0, 0, 0, true},
    {"PVT", 1, 0, 0, 0, false}, {"PFC", 1, 1, 0, 0, false}, {"CPL", 2, 0, 0, 0, false}, {"SGT", 3, 0, 0, 0, false},
    {"SSG", 3, 1, 0, 0, false}, {"MSG", 3, 2, 0, 0, false}, {"SGM", 3, 2, 0, 1, false}, {"WO", 0, 0, 1, 0, false},
    {"CWO", 0, 0, 1, 1, false}, {"2LT", 0, 0, 1, 0, true},  {"LT", 0, 0, 2, 0, false},  {"1LT", 0, 0, 2, 0, true},
    {"CPT", 0, 0, 3, 0, false}, {"MAJ", 0, 0, 2, 1, true},  {"LTC", 0, 0, 2, 2, true},  {"COL", 0, 0, 3, 1, true},
    {"BG", 0, 0, 0, 1, true},   {"MG", 0, 0, 0, 2, true},   {"LG", 0, 0, 0, 3, true},   {"GEN", 0, 0, 0, 4, true},
    {"MAR", 0, 0, 0, 5, true},
};

const Insignia* FindRank(std::string_view rank) {
    for (const Insignia& known : Ranks) {
        if (known.rank == rank) return &known;
    }
    return nullptr;
}

// Draws from back to front: two plates, the wings, then the marks, all in one metal. A rank with a
// bar or a star is gold, the others are silver.
void DrawRank(Painter& c, std::string_view rank) {
    const Insignia* row = FindRank(rank);
    if (!row) row = &Ranks[HashText(rank) % std::size(Ranks)];
    Color metal = row->stars + row->bars > 0 ? Color::Rgb(0xFFC531) : Color::Rgb(0xD5DEE8);
    c.Paint(Color::Rgb(0x1B2C47)).Symmetric({{50, 97}, {88, 88}, {88, 30}, {50, 3}}, 2);
    c.Paint(Color::Rgb(0x2C4670)).Symmetric({{50, 91}, {83, 83}, {83, 33}, {50, 10}});
    c.Paint(metal);
    // The wings and their circle reach down to y = 69, so the chevrons start below them.
    float top = row->wings ? 66.0f : 78.0f;
    if (row->wings) {
        for (float side : {-1.0f, 1.0f}) {
            auto at = [side](float x, float y) { return Vector2{50 + side * x, y}; };
            c.Polygon({at(3, 79), at(29, 84), at(27, 77), at(20, 72), at(3, 71)});
        }
        c.Circle({50, 76}, 7);
    }
    for (int i = 0; i < row->chevrons; ++i) {
        float y = top - 13 * float(i);
        // A chevron is 8 units thick and the next one starts 13 lower, which leaves gaps of 5.
        c.Symmetric({{50, y}, {74, y - 17}, {74, y - 25}, {50, y - 8}});
    }
    for (int i = 0; i < row->curves; ++i) c.Arc({50, 66 - 9 * float(i)}, 36, 5, 146, 214);
    for (int i = 0; i < row->bars; ++i) {
        // Centres the row on x = 50: three bars lie at 35, 50 and 65. With stars, the bars cover y
        // from 44 to 64 instead of 31 to 65 and leave the space below to the stars.
        c.Box({50 + 15 * (float(i) - float(row->bars - 1) / 2), row->stars ? 54.0f : 48.0f},
              {9, row->stars ? 20.0f : 34.0f}, 1);
    }
    static constexpr Vector2 Places[][5] = {{{50, 46}},
                                            {{38, 46}, {62, 46}},
                                            {{50, 55}, {37, 38}, {63, 38}},
                                            {{37, 56}, {63, 56}, {37, 36}, {63, 36}},
                                            {{50, 60}, {31, 48}, {69, 48}, {40, 29}, {60, 29}}};
    for (int i = 0; i < row->stars; ++i) {
        Vector2 place = Places[row->stars - 1][i];
        // Moves the stars into one row below the bars or chevrons. The ranks in the table that
        // have both use at most two stars; the layouts for more would overlap when flattened like
        // this.
        if (row->bars || row->chevrons) place.y = 29;
        // A star that is the only mark is drawn larger.
        c.Star(place, row->stars == 1 && !row->bars && !row->chevrons ? 17 : 11,
               row->stars == 1 && !row->bars && !row->chevrons ? 7 : 4.6f, 5);
    }
}

constexpr std::string_view GradePrefix = "Grade";
constexpr int Grades = 5;

/// Draws a row of studs at the top of the insignia, where no rank has any marks.
void DrawGrade(Painter& c, int grade) {
    constexpr float Step = 12.5f;
    // Also turns the -1 that NumberIn gives for bad text into grade 1.
    grade = Clamp(grade, 1, Grades);
    for (int i = 0; i < grade; ++i) {
        // The row is centred: five studs lie at x = 25, 37.5, 50, 62.5 and 75, a single one at 50.
        const Vector2 place{50 + Step * (float(i) - float(grade - 1) / 2), 83};
        c.Paint(Color::Rgb(0x12203A)).Circle(place, 6.2f);
        c.Paint(Color::Rgb(0xFFE08A)).Circle(place, 4.6f);
    }
}

// Clans

constexpr int ClanShapes = 12;
// `shape` counts from 0 and must not be negative, because % keeps the sign and would lead to the
// default case. Larger numbers start again, so 12 looks like 0. The default case is shape 11; a
// further shape needs a case of its own and a higher ClanShapes.
void DrawClanShape(Painter& c, int shape) {
    c.Paint(Color::White);
    switch (shape % ClanShapes) {
        case 0:
            return c.Symmetric({{50, 96}, {68, 88}, {90, 84}, {90, 50}, {80, 27}, {50, 4}});
        case 1:
            return c.Circle({50, 50}, 46);
        case 2:
            return c.Symmetric({{50, 97}, {91, 73}, {91, 27}, {50, 3}});
        case 3:
            return c.Symmetric({{50, 94}, {88, 94}, {88, 34}, {50, 4}}, 2);
        case 4:
            return c.Star({50, 50}, 47, 40, 12);
        case 5:
            return c.Symmetric({{50, 97}, {96, 50}, {50, 3}});
        case 6:
            return c.Box({50, 50}, {84, 84}, 16);
        case 7:
            return c.Symmetric({{50, 88}, {72, 96}, {92, 80}, {84, 60}, {88, 32}, {50, 4}});
        case 8:
            return c.Star({50, 47}, 48, 30, 5, 2);
        case 9:
            return c.Symmetric({{50, 96}, {84, 96}, {84, 4}, {50, 22}});
        case 10:
            return c.Symmetric({{50, 92}, {70, 92}, {96, 50}, {70, 8}, {50, 8}});
        default:
            return c.Star({50, 50}, 48, 36, 8, 1);
    }
}

// Decals and paint jobs. If a name has no drawing of its own, its hash determines the look.

constexpr uint32_t Bright[] = {0xF0453A, 0xFFC531, 0x3FA9F5, 0x52C93F, 0xFF7A2E, 0xA259E6, 0x23C9C9, 0xE84A8A};

void DrawBullseye(Painter& c) {
    const Color red = Color::Rgb(0xE23B2E);
    // Goes from the largest circle to the smallest, with radii 47, 37, 27, 17 and 7, since each
    // covers the middle of the one before. Red is both outermost and innermost.
    for (int i = 0; i < 5; ++i) c.Paint(i % 2 ? Color::White : red).Circle({50, 50}, 47 - 10 * float(i));
}

// Draws the same outline twice. The dark one comes first and is rounded more, so that it remains
// visible as a rim around the bright one.
void DrawThunderbolt(Painter& c) {
    const auto bolt = [&](float rounding) {
        c.Polygon({{60, 92}, {24, 44}, {46, 44}, {38, 8}, {77, 57}, {54, 57}, {68, 92}}, rounding);
    };
    c.Paint(Color::Rgb(0x1D2024));
    bolt(6);
    c.Paint(Color::Rgb(0xFF9E1F), Color::Rgb(0xFFE35C));
    bolt(1);
}

/// Draws a mouth that is wide open to the right.
void DrawSharkTeeth(Painter& c) {
    c.Paint(Color::Rgb(0x1D2024)).Polygon({{8, 50}, {92, 84}, {92, 16}}, 6);
    c.Paint(Color::Rgb(0x8E1B1B), Color::Rgb(0xD8362C)).Polygon({{10, 50}, {91, 82}, {91, 18}}, 1);
    c.Paint(Color::White);
    for (int i = 0; i < 6; ++i) {
        // The edge of the mouth rises by about 0.4 per unit from x = 8, so the base corners at x -
        // 6 and x + 6 lie 2.4 below and above `gape`. The first tooth has x = 22, gape 5.6 and
        // length 5, the last one x = 85, gape 30.8 and length 15.5. The tips therefore stop short
        // of the middle line at y = 50.
        const float x = 22 + 12.6f * float(i), gape = 0.4f * (x - 8), length = 5 + 2.1f * float(i);
        for (float jaw : {-1.0f, 1.0f}) {
            c.Polygon({{x - 6, 50 + jaw * (gape - 2.4f)},
                       {x + 6, 50 + jaw * (gape + 2.4f)},
                       {x + 1, 50 + jaw * (gape - length)}});
        }
    }
}

void DrawGoldenWings(Painter& c) {
    // The dark pass draws both wings and the star before the golden pass begins, so that no rim
    // crosses a golden part.
    for (float rim : {4.0f, 0.0f}) {
        rim > 0 ? c.Paint(Color::Rgb(0x1D2024)) : c.Paint(Color::Rgb(0xD98E12), Color::Rgb(0xFFE07A));
        for (float side : {-1.0f, 1.0f}) {
            const auto at = [side](float x, float y) { return Vector2{50 + side * x, y}; };
            for (int i = 0; i < 4; ++i) {
                // Lower feathers are shorter: their outer ends lie 44, 36, 28 and 20 from the
                // middle.
                const float y = 64 - 9 * float(i), out = 44 - 8 * float(i);
                c.Polygon({at(8, y), at(out, y + 12), at(out - 6, y + 3), at(8, y - 7)}, rim * 0.7f);
            }
        }
        c.Star({50, 52}, 20 + rim, 9 + rim, 5, 1);
    }
}

void DrawNorthStar(Painter& c) {
    c.Paint(Color::Rgb(0x14305C)).Circle({50, 50}, 47);
    c.Paint(Color::Rgb(0x6CC1FF)).Ring({50, 50}, 42, 3);
    c.Star({50, 50}, 34, 9, 8, 0);
    // Comes last because it lies over the blue star, which it outreaches by 44 to 34.
    c.Paint(Color::White).Star({50, 50}, 44, 7, 4, 0);
}

void DrawFinishFlag(Painter& c) {
    c.Paint(Color::Rgb(0x1D2024)).Box({50, 50}, {92, 72}, 6);
    c.Paint(Color::White);
    for (int row = 0; row < 4; ++row) {
        // Starting at row % 2 shifts every second row by one square. The grid of 5 by 4 squares
        // takes up 80 by 64 units, so the dark box of 92 by 72 stays visible as a border.
        for (int column = row % 2; column < 5; column += 2) {
            c.Box({18 + 16 * float(column), 26 + 16 * float(row)}, {16, 16});
        }
    }
}

void DrawAceOfSpades(Painter& c) {
    c.Paint(Color::Rgb(0x1D2024)).Box({50, 50}, {72, 96}, 10);
    c.Paint(Color::Rgb(0xF4F1E8)).Box({50, 50}, {66, 90}, 8);
    // The spade consists of a tip, two circles and a stem that overlap. They share one colour, so
    // the joints don't show.
    c.Paint(Color::Rgb(0x1D2024)).Symmetric({{50, 82}, {70, 54}, {50, 40}}, 3);
    for (float x : {36.0f, 64.0f}) c.Circle({x, 47}, 13);
    c.Symmetric({{50, 50}, {60, 22}, {50, 22}});
}

void DrawClover(Painter& c) {
    for (float rim : {3.5f, 0.0f}) {
        rim > 0 ? c.Paint(Color::Rgb(0x12331C)) : c.Paint(Color::Rgb(0x2E9A45), Color::Rgb(0x7FDB6A));
        c.Line({52, 48}, {68, 8}, 6 + rim);
        for (float turn = 0; turn < 4; ++turn) {
            // Goes through the quarters from the upper right to the upper left, lower left and
            // lower right. Comparing the float with == works because small whole numbers are
            // exact.
            const float x = turn == 0 || turn == 3 ? 1.0f : -1.0f, y = turn < 2 ? 1.0f : -1.0f;
            c.Circle({50 + x * 22, 55 + y * 11}, 14 + rim);
            c.Circle({50 + x * 11, 55 + y * 22}, 14 + rim);
            c.Polygon({{50, 55}, {50 + x * 33, 55 + y * 5}, {50 + x * 24, 55 + y * 24}, {50 + x * 5, 55 + y * 33}},
                      rim);
        }
    }
    c.Circle({50, 55}, 8);
    c.Paint(Color::Rgb(0x1D6B30));
    for (Vector2 way : {Vector2{24, 0}, {-24, 0}, {0, 24}, {0, -24}}) c.Line({50, 55}, Vector2{50, 55} + way, 2.5f);
}

void DrawSkull(Painter& c) {
    // In both passes the bones come first, so that the skull covers the place where they cross. A
    // box takes its full size and grows by twice the rim, while a circle's radius grows by the rim
    // once.
    for (float rim : {4.0f, 0.0f}) {
        c.Paint(rim > 0 ? Color::Rgb(0x1D2024) : Color::Rgb(0xF2F0EA));
        for (float side : {-1.0f, 1.0f}) {
            c.Line({50 - side * 40, 12}, {50 + side * 40, 40}, 8 + rim);
            for (Vector2 end :
                 {Vector2{50 - side * 41, 8}, {50 - side * 45, 16}, {50 + side * 41, 44}, {50 + side * 45, 36}})
                c.Circle(end, 5.5f + rim / 2);
        }
        c.Circle({50, 62}, 30 + rim);
        c.Box({50, 36}, {32 + rim * 2, 24 + rim * 2}, 6);
    }
    c.Paint(Color::Rgb(0x1D2024)).Symmetric({{50, 52}, {55, 42}, {50, 42}}, 1);
    for (float x : {38.0f, 62.0f}) c.Circle({x, 60}, 9);
    for (float x : {43.0f, 50.0f, 57.0f}) c.Line({x, 34}, {x, 25}, 2);
}

void DrawAnchor(Painter& c) {
    // Draws everything a little smaller and lower, because the ring at the top gets close to the
    // edge once the rim is added. The painter keeps this placement, so the call at the end has to
    // set it back.
    c.Place({50, 48}, 0.94f);
    for (float rim : {5.0f, 0.0f}) {
        c.Paint(rim > 0 ? Color::Rgb(0xF2F4F6) : Color::Rgb(0x17406E));
        c.Ring({50, 84}, 11 + rim / 2, 7 + rim);
        c.Line({50, 76}, {50, 12}, 9 + rim);
        c.Line({30, 66}, {70, 66}, 8 + rim);
        c.Arc({50, 46}, 36 + rim / 2, 9 + rim, 100, 260);
        for (float side : {-1.0f, 1.0f}) {
            const auto at = [side](float x, float y) { return Vector2{50 + side * x, y}; };
            c.Polygon({at(34, 60), at(45, 40), at(20, 43)}, rim * 0.6f);
        }
    }
    c.Place();
}

void DrawDragonEye(Painter& c) {
    // The layers go from the outside inwards: the lid, the iris, its ring, the pupil and the
    // glint. Each would be hidden if it came before the one around it.
    c.Paint(Color::Rgb(0x16210F)).Polygon({{2, 50}, {30, 80}, {66, 82}, {98, 58}, {70, 22}, {32, 20}}, 5);
    c.Paint(Color::Rgb(0xE8A21C), Color::Rgb(0xFFE36A))
        .Polygon({{11, 50}, {34, 71}, {64, 73}, {88, 56}, {66, 30}, {35, 29}}, 4);
    c.Paint(Color::Rgb(0xC2481E)).Ring({50, 51}, 19, 4);
    c.Paint(Color::Rgb(0x0D0F0A)).Symmetric({{50, 75}, {57, 51}, {50, 27}}, 1);
    c.Paint(Color::White).Circle({58, 62}, 4);
}

void DrawComet(Painter& c) {
    c.Paint(Color::Rgb(0x101A33)).Circle({50, 50}, 48);
    const Color tails[] = {Color::Rgb(0x2D62C9), Color::Rgb(0x5FB4F5), Color::Rgb(0xD6F3FF)};
    for (int i = 0; i < 3; ++i) {
        // Each pass is narrower and brighter: the widths are 17, 12 and 7, and the tails start at
        // 12, 21 and 30. The factor 0.7, about 1 / sqrt(2), makes the tail as broad as the circle
        // at its head, across the diagonal.
        const float width = 17 - 5 * float(i), far = 12 + 9 * float(i);
        c.Paint(tails[i]).Polygon(
            {{far, far + 4}, {66 - width * 0.7f, 66 + width * 0.7f}, {66 + width * 0.7f, 66 - width * 0.7f}});
        c.Circle({66, 66}, width);
    }
    c.Paint(Color::White);
    for (Vector2 star : {Vector2{26, 70}, {40, 84}, {74, 28}, {56, 16}}) c.Star(star, 5, 1.6f, 4);
}

// The names have no "decal-" prefix, because DrawPicture has already removed it.
constexpr std::pair<std::string_view, void (*)(Painter&)> KnownDecals[] = {{"bullseye", DrawBullseye},
                                                                           {"north_star", DrawNorthStar},
                                                                           {"finish_flag", DrawFinishFlag},
                                                                           {"thunderbolt", DrawThunderbolt},
                                                                           {"shark_teeth", DrawSharkTeeth},
                                                                           {"golden_wings", DrawGoldenWings},
                                                                           {"ace_of_spades", DrawAceOfSpades},
                                                                           {"clover", DrawClover},
                                                                           {"skull", DrawSkull},
                                                                           {"anchor", DrawAnchor},
                                                                           {"dragon_eye", DrawDragonEye},
                                                                           {"comet", DrawComet}};

// Draws a known decal or composes one from the hash of its name. Separate parts of the hash choose
// the symbol, the bright colour, black or white, and the plate. The choice also depends on how
// many symbols and bright colours there are and on their order, so extending either list changes
// composed decals.
void DrawDecal(Painter& c, std::string_view name) {
    for (auto& [known, draw] : KnownDecals) {
        if (known == name) return draw(c);
    }
    uint32_t hash = HashText(name);
    auto symbols = Symbols();
    const Icon& symbol = symbols[hash % symbols.size()];
    Color bright = Color::Rgb(Bright[hash / 64 % std::size(Bright)]);
    Color plain = hash >> 12 & 1 ? Color::White : Color::Rgb(0x1D2024);
    int plate = int(hash >> 20 & 3);
    if (plate == 0) {  // only the symbol, with a rim
        c.Paint(plain);
        c.Within({50, 50}, 1, 0, symbol.draw);
        c.Paint(bright);
        // The smaller copy covers the middle of the first one, which leaves the plain colour as a
        // rim.
        c.Within({50, 50}, 0.84f, 0, symbol.draw);
        return;
    }
    c.Within({50, 50}, 1, 0, [&](Painter& in) {
        in.Paint(bright);
        plate == 1   ? in.Circle({50, 50}, 47)
        : plate == 2 ? in.Symmetric({{50, 97}, {91, 73}, {91, 27}, {50, 3}})
                     : in.Symmetric({{50, 96}, {88, 88}, {88, 40}, {50, 4}}, 1);
    });
    Painter over(c.picture.width, c.picture.height);  // drawn separately, because some symbols cut holes
    over.Paint(plain);
    over.Within({50, 51}, 0.62f, 0, symbol.draw);
    // Both pictures have the same size, so one index fits both.
    for (size_t i = 0; i < c.picture.pixels.size(); ++i) {
        Color top = UnpackColor(over.picture.pixels[i]), under = UnpackColor(c.picture.pixels[i]);
        // The colour moves from the plate to the symbol by the symbol's alpha, and the larger
        // alpha is kept. A symbol's soft edge with alpha 0.5 on an opaque plate thus gives an even
        // mix that is still opaque.
        if (top.a > 0)
            c.picture.pixels[i] = PackColor(Lerp(under, top.WithAlpha(1), top.a).WithAlpha(std::max(under.a, top.a)));
    }
}

/// Returns a sum of waves whose lengths fit into the picture, so that it can be tiled without seams.
float Waves(Vector2 p, int fineness, uint32_t seed) {
    float sum = 0;
    for (int i = 0; i < 7; ++i) {
        uint32_t hash = HashCell(i, fineness, seed);
        // Whole numbers of waves along each axis make every sine repeat after exactly 1, so
        // opposite edges match. With a fineness of 3, hash % 7 - 3 gives -3 to 3.
        int x = int(hash % uint32_t(2 * fineness + 1)) - fineness,
            y = int(hash / 64 % uint32_t(2 * fineness + 1)) - fineness;
        // A wave without any direction would add the same value everywhere.
        if (x == 0 && y == 0) x = fineness;
        sum += Stable::Sin((float(x) * p.x + float(y) * p.y + HashFraction(hash, 12)) * 2 * Pi);
    }
    // The sum of seven sines lies between -7/3 and 7/3 after this. DrawPattern has its thresholds
    // on this scale, so another number of waves or another divisor changes how much each colour
    // covers.
    return sum / 3;
}

/// Returns the hash of the splinter at a point. Splinters have various directions, and the pattern can be tiled.
uint32_t SplinterAt(Vector2 p, int cells, uint32_t seed) {
    uint32_t nearest = 0;
    // Larger than any distance within a cell: the point in the cell of `p` is less than 1.9 away
    // by the measure below, so `nearest` gets set.
    float least = 9;
    const int column = int(p.x * float(cells)), row = int(p.y * float(cells));
    for (int y = row - 1; y <= row + 1; ++y) {
        for (int x = column - 1; x <= column + 1; ++x) {
            // The hash uses the wrapped cell, but the distance below uses the unwrapped one. With
            // 7 cells, column -1 has the same splinter as column 6, placed just outside the left
            // edge, and this makes the tiles fit.
            const uint32_t hash = HashCell((x + cells) % cells, (y + cells) % cells, seed);
            const Vector2 way =
                p * float(cells) - Vector2{float(x) + HashFraction(hash), float(y) + HashFraction(hash, 8)};
            // Sums of absolute values along two slanted axes, instead of the usual distance, give
            // the splinters straight edges and a common slant.
            const float distance = std::fabs(way.x + way.y * 0.6f) + std::fabs(way.y - way.x * 0.6f) * 0.7f;
            if (distance < least) least = distance, nearest = hash;
        }
    }
    return nearest;
}

Picture DrawPattern(std::string_view name, int size) {
    static constexpr std::array<uint32_t, 4> Palettes[] = {
        {0x4F5B3A, 0x7C8457, 0x2E3524, 0xA79F73}, {0xC8B28A, 0xA2885C, 0x7D6543, 0xE0D2B0},
        {0x7E8C99, 0x5B6874, 0xA9B5BF, 0x3F4954}, {0x24548C, 0x4C86C2, 0x173556, 0x9CC3E6},
        {0xB3261E, 0x1D1D20, 0xE2574C, 0x3A3A40}, {0x6A2C91, 0x2B1440, 0xA55BD0, 0x44215F},
        {0xF2A51D, 0x222222, 0xFFD36B, 0x3B3B3B}, {0xE9EEF2, 0xBCC8D2, 0xFFFFFF, 0x94A4B2},
        {0x0E7C7B, 0x17BEBB, 0x0A4A4A, 0xD4F4DD}, {0xD6336C, 0xF783AC, 0x862E4A, 0xFFDEEB},
    };
    // The order matters, because the code below compares with the numbers 1, 2 and 3. An unknown
    // name gets a kind from 0 to 4, so Splinters, which is 5, appears only for names in the table.
    enum Kind { Blobs, Squares, AnimalStripes, Honeycomb, Bands, Splinters };
    static constexpr struct {
        std::string_view name;
        int kind;
        std::array<uint32_t, 4> colors;
    } Known[] = {{"desert_digital", Squares, Palettes[1]},
                 {"arctic_waves", AnimalStripes, {0xE6EEF4, 0x8FB2CC, 0xB9CFDE, 0xFFFFFF}},
                 {"chrome_shards", Splinters, {0xA9B4BE, 0xDDE5EB, 0x6B7783, 0xF6FAFC}},
                 {"woodland", Blobs, Palettes[0]},
                 {"ocean_stripes", AnimalStripes, Palettes[3]},
                 {"crimson_hex", Honeycomb, {0x5E1216, 0x8E1E22, 0xD8352A, 0x2A0A0C}},
                 {"night_digital", Squares, {0x1E2A36, 0x2D3F50, 0x121A22, 0x43586B}},
                 {"golden_bands", Bands, {0x1B1B1F, 0xD9A93A, 0x1B1B1F, 0x8A6420}},
                 // Skins. Those with the same name have the same pattern on every aircraft.
                 {"racer", Bands, {0xF2F4F5, 0xD8352A, 0x1D2024, 0xD8352A}},
                 {"arctic", Blobs, Palettes[7]},
                 {"azure", Splinters, {0x1E6FB8, 0x3FA0E0, 0x14456F, 0x9FD8FF}},
                 {"hornet", Bands, {0xF2C21D, 0x1D1D20, 0x1D1D20, 0x1D1D20}},
                 {"sunrise", AnimalStripes, {0xF08A3C, 0xE0503A, 0xF7C15A, 0x8E2F4E}},
                 {"ember", Splinters, {0x24262A, 0x3A2A26, 0xC2481E, 0x17181B}},
                 {"abyss", Honeycomb, {0x0A1C2E, 0x0F2E47, 0x1FA3B0, 0x061019}},
                 {"neon", Honeycomb, {0x0C0F16, 0x161B27, 0x2BF0E6, 0x2BF0E6}},
                 {"hazard", Bands, {0xF2A51D, 0x202124, 0x202124, 0x202124}},
                 {"midnight", Blobs, {0x0F1730, 0x1B2850, 0x080C1A, 0x2E3F78}},
                 {"tiger", AnimalStripes, {0xE07B24, 0xF2B85C, 0x1D1A18, 0xF7D9A0}},
                 {"storm", Squares, {0x4A5560, 0x66737F, 0x2E363E, 0x8F9CA8}},
                 {"ghost", Splinters, {0x929DA7, 0x7A8691, 0xAAB5BE, 0x646F7A}},
                 {"jade", Honeycomb, {0x0F4A3C, 0x17664F, 0x58C99A, 0x08281F}},
                 {"royal", Blobs, {0x3A1E6B, 0x54308F, 0x241246, 0xD9B44A}}};
    uint32_t hash = HashText(name);
    std::array<uint32_t, 4> colors = Palettes[hash % std::size(Palettes)];
    int kind = int(hash >> 8) % 5;
    for (auto& known : Known) {
        // Also accepts a name with something in front, such as "shadow_tiger" for "tiger". The
        // match replaces the colours and the kind but not the hash, which still seeds the waves
        // and cells. The loop doesn't stop at a match, so a later one would win.
        if (name == known.name || name.ends_with("_" + std::string(known.name))) {
            colors = known.colors, kind = known.kind;
        }
    }
    Picture picture(size, size);
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            Vector2 p = Vector2{float(x) + 0.5f, float(y) + 0.5f} / float(size);
            // Moves the point to the corner of one of 48 by 48 squares, so that all pixels of a
            // square get the same colour.
            if (kind == 1) p = Vector2{std::floor(p.x * 48), std::floor(p.y * 48)} / 48;  // in squares
            Color color = Color::Rgb(colors[0]);
            // Half the width of a soft edge, measured in `value`. It shrinks as the picture grows,
            // for example to 36 / 512 = 0.07, so that edges stay about equally wide in pixels.
            float sharp = 3 / float(size) * 12;
            auto lay = [&](uint32_t over, float value) {
                color = Lerp(color, Color::Rgb(over), SmoothStep(-sharp, sharp, value));
            };
            if (kind <= 1) {
                // Each layer covers those before it. The rising thresholds let later colours cover
                // less, and the rising fineness puts them in smaller spots.
                lay(colors[1], Waves(p, 3, hash) - 0.1f);
                lay(colors[2], Waves(p, 4, hash + 1) - 0.55f);
                lay(colors[3], Waves(p, 5, hash + 2) - 0.95f);
            } else if (kind == 2) {  // stripes of an animal
                // Six stripes from bottom to top, bent by the waves. The 6 has to remain a whole
                // number, or a seam appears where tiles meet.
                lay(colors[2], Stable::Sin((p.y * 6 + Waves(p, 3, hash) * 0.32f) * 2 * Pi) - 0.1f);
                lay(colors[1], Waves(p, 2, hash + 1) - 0.9f);
            } else if (kind == 3) {  // honeycomb
                Vector2 q{p.x * 8, p.y * 8};
                // Every second row is shifted by half a cell. The number of rows is even, so the
                // alternation continues across the upper and lower edges of a tile.
                float row = std::floor(q.y), shifted = q.x + (int(row) % 2 ? 0.5f : 0.0f);
                Vector2 in{shifted - std::floor(shifted) - 0.5f, q.y - row - 0.5f};
                float edge = std::max(std::fabs(in.x), std::fabs(in.x) * 0.5f + std::fabs(in.y) * 0.86f);
                // `shifted` can reach 8.5 in the shifted rows. % 8 then gives the half cell at the
                // right edge the same colour as the half cell at the left edge.
                uint32_t cell = HashCell(int(std::floor(shifted)) % 8, int(row), hash);
                color = Lerp(color, Color::Rgb(colors[1]), HashFraction(cell) * 0.8f);
                lay(colors[2], (edge - 0.44f) * 4);
            } else if (kind == Splinters) {
                color = Color::Rgb(colors[SplinterAt(p, 7, hash) / 64 % colors.size()]);
            } else {  // slanted bands
                float t = p.x * 4 + p.y * 4;
                t -= std::floor(t);
                // `t` is the position within a band. The second colour covers 0.5 to 1 and the
                // fourth a thin line from 0.44 to 0.5 beside it; the third isn't used here. The
                // factors of 4 above are whole, so that the bands fit together when tiled.
                lay(colors[1], std::min(t - 0.5f, 1 - t) * 4);
                lay(colors[3], std::min(t - 0.44f, 0.5f - t) * 8);
            }
            picture.At(x, y) = PackColor(color);
        }
    }
    return picture;
}

// Flames

/// Draws 16 frames of a flame that burns upwards, four in a row. The animation loops seamlessly.
Picture DrawFlames(int size) {
    constexpr int Columns = 4, Frames = Columns * Columns;
    // Rounds down to whole cells, so the picture can be smaller than asked: 130 gives cells of 32
    // and a picture of 128.
    const int cell = std::max(size / Columns, 1);
    Picture picture(cell * Columns, cell * Columns);
    const auto burning = [](Vector2 p, float time) {
        return FractalNoise(Vector3{p.x * 3, p.y * 2.2f - time * 2.2f, time * 0.8f}, 3, 77);
    };
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            // y grows upwards, so the top row holds frames 0 to 3 and the bottom row 12 to 15.
            const int frame = x / cell + (Columns - 1 - y / cell) * Columns;
            const float time = float(frame) / Frames;
            const Vector2 p{(float(x % cell) + 0.5f) / float(cell) * 2 - 1, (float(y % cell) + 0.5f) / float(cell)};
            // Closes the loop: at time 0 this is burning(p, 0), and towards time 1 it approaches
            // burning(p, 1 - 1), which is the same. Without the blend, the flame would jump after
            // frame 15.
            const float noise = Lerp(burning(p, time), burning(p, time - 1), time);
            // The flame widens quickly up to a quarter of the height, where the half width is
            // about 0.41, and then narrows to 0.125 at the top.
            const float width = 0.5f * std::sqrt(p.y * 4 < 1 ? p.y * 4 : 1.0f) * (1 - p.y * 0.75f);
            // The width is 0 at the very bottom, so the divisor is kept at 0.01 or more.
            const float heat = (1 - std::fabs(p.x + noise * 0.35f * p.y) / std::max(width, 0.01f)) * 1.5f +
                               noise * (0.5f + p.y) - p.y * p.y * 0.9f;
            // The last two factors fade the flame to nothing near the top and the sides, so that
            // it isn't cut off there and doesn't spill into neighbouring frames.
            const float strength = Clamp01(heat) * Clamp01((1 - p.y) * 5) * Clamp01((1 - std::fabs(p.x)) * 5);
            // Both ramps have the same orange at a strength of 0.5, so there is no step between
            // them.
            const Color color = strength < 0.5f ? Lerp(Color::Rgb(0xB02808), Color::Rgb(0xFF8A1E), strength * 2)
                                                : Lerp(Color::Rgb(0xFF8A1E), Color::Rgb(0xFFF3C4), strength * 2 - 1);
            picture.At(x, y) = PackColor(color.WithAlpha(Clamp01(strength * 1.6f)));
        }
    }
    return picture;
}

// Backdrops

/// Draws dark slanted panels with a glow. The name determines the colour.
Picture DrawBackdrop(std::string_view name, int height) {
    static constexpr std::pair<uint32_t, uint32_t> Colors[] = {
        {0x0B1830, 0x2B5C9E}, {0x10222E, 0x2C7A86}, {0x1D1433, 0x5B3A9C}, {0x2A1418, 0x9C3B34}, {0x231C10, 0x9C7A2E}};
    uint32_t hash = HashText(name);
    // An empty name and "hangar" are tied to the first pair; other names depend on the number of
    // pairs.
    auto [dark, bright] = Colors[name == "hangar" || name.empty() ? 0 : hash % std::size(Colors)];
    if (name == "page") dark = 0x0A1222, bright = 0x1B355E;  // darker, because it is behind texts
    // Whole-number division, so a height of 1080 gives a width of 1920. In the painter's units the
    // picture is then about 178 wide and 100 high.
    Painter c(height * 16 / 9, height);
    float width = c.Width();
    c.Paint(Lerp(Color::Rgb(dark), Color::Rgb(bright), 0.55f), Color::Rgb(dark)).Box({width / 2, 50}, {width + 2, 102});
    for (int i = 0; i < 9; ++i) {
        // Panels use row 0 of the hash cells and the thin lines below use row 1, so the two sets
        // don't share their positions. Position, width, opacity and tone each take other bits of
        // the hash.
        uint32_t more = HashCell(i, 0, hash);
        float x = width * HashFraction(more), wide = 8 + 34 * HashFraction(more, 8);
        Color tone =
            (more >> 24 & 1 ? Color::Rgb(bright) : Color::Rgb(dark)).WithAlpha(0.1f + 0.14f * HashFraction(more, 16));
        c.Paint(tone.WithAlpha(tone.a * 1.4f), tone.WithAlpha(0.02f));
        c.Polygon({{x, -2}, {x + wide, -2}, {x + wide + 44, 102}, {x + 44, 102}});
    }
    for (int i = 0; i < 5; ++i) {
        float x = width * HashFraction(HashCell(i, 1, hash));
        c.Paint(Color::White.WithAlpha(0.1f), Color::White.WithAlpha(0)).Line({x, -2}, {x + 44, 102}, 0.35f);
    }
    return c.picture;
}

/// Draws flying saucers over the islands.
Picture DrawUfos(int height) {
    Picture vista = PaintVista(TerrainRecipe::Preset("archipelago"), SkyRecipe::Preset("day"), height);
    // The painter is made for the size of the vista, which then replaces its empty picture. The
    // size has to be read before the move.
    Painter c(vista.width, vista.height);
    const float middle = c.Width() / 2;
    c.picture = std::move(vista);
    const auto saucer = [&](Vector2 place, float scale) {
        c.Place(place, scale);
        c.Paint(Color::Rgb(0x8CFFC8).WithAlpha(0), Color::Rgb(0x8CFFC8).WithAlpha(0.55f));
        // The beam and the dome come before the hull, which hides the top of the one and the lower
        // part of the other.
        c.Polygon({{38, 40}, {62, 40}, {88, -40}, {12, -40}});
        c.Paint(Color::Rgb(0x49C98F), Color::Rgb(0xD6FFEC)).Circle({50, 58}, 15);
        c.Paint(Color::Rgb(0x39434F), Color::Rgb(0xC9D3DE))
            .Polygon({{6, 46}, {28, 58}, {72, 58}, {94, 46}, {74, 37}, {26, 37}}, 3);
        c.Paint(Color::Rgb(0xB9FFDD));
        for (float x : {24.0f, 37.0f, 50.0f, 63.0f, 76.0f}) c.Circle({x, 45}, 2.6f);
    };
    saucer({middle + 26, 74}, 0.3f);
    saucer({middle - 6, 62}, 0.62f);
    // The picture is a member of a local object, so it would be copied without std::move.
    return std::move(c.picture);
}

}  // namespace

// The order of the tests matters. Endings such as "_Portrait" and "_Thumbnail" are tested before
// "paintjob-" and the square pictures, so a name that fits both goes to the earlier branch.
// Branches above the square painter return a picture of their own; the others draw on that painter
// and share the return at the end.
Picture DrawPicture(std::string_view name, int height) {
    // A height of 0 or less would leave no pixels to draw on, and the upper bound limits memory
    // and time.
    height = Clamp(height, 1, 4096);
    std::string_view rest = name;
    if (TakePrefix(rest, "background-")) {
        if (rest == "ufo") return DrawUfos(height);
        // "desert-dusk" splits into the land "desert" and the sky "dusk". Without a hyphen, find
        // gives npos, substr returns the whole text, and the sky is "day".
        const std::string_view land = rest.substr(0, rest.find('-'));
        const bool map = land == "archipelago" || land == "desert" || land == "volcano";
        if (!map) return DrawBackdrop(rest, height);
        const std::string_view sky = land == rest ? "day" : rest.substr(land.size() + 1);
        return PaintVista(TerrainRecipe::Preset(land), SkyRecipe::Preset(sky), height);
    }
    if (TakePrefix(rest, "MapTexture_")) return PaintMap(TerrainRecipe::Preset(rest.substr(0, rest.find('_'))), height);
    if (rest.ends_with("_Portrait")) {
        // The length of "_Portrait"; the 10 further down is that of "_Thumbnail".
        rest.remove_suffix(9);
        return PaintMissilePortrait(rest, height);
    }
    if (TakePrefix(rest, "crate-")) {
        // Limits npos to the size, so that a name with one colour is valid: the second text is
        // then empty, and ColorIn gives black.
        const size_t bar = std::min(rest.find('-'), rest.size());
        return PaintCratePortrait(Color::Rgb(ColorIn(rest.substr(0, bar))),
                                  Color::Rgb(ColorIn(rest.substr(std::min(bar + 1, rest.size())))), height);
    }
    if (rest.ends_with("_Thumbnail")) {
        rest.remove_suffix(10);
        // "shadow+paintjob-tiger" splits into the aircraft "shadow" and the pattern "tiger", which
        // starts 10 characters after the plus sign.
        const size_t end = std::min(rest.find("+paintjob-"), rest.size());
        const JetRecipe jet = JetRecipe::For(rest.substr(0, end));
        if (end == rest.size()) return PaintJetPortrait(jet, height);
        // The pattern has a fixed size, whatever the height of the portrait. It has to outlive the
        // call below, which takes its address.
        const Picture pattern = DrawPattern(rest.substr(end + 10), 512);
        return PaintJetPortrait(jet, height, &pattern);
    }
    if (TakePrefix(rest, "paintjob-")) return DrawPattern(rest, height);
    if (rest == "sheet-flame") return DrawFlames(height);
    if (rest == "game-icon") return PaintGameIcon(height);
    if (rest.starts_with("Flags/")) {
        Painter painter(height * 3 / 2, height);
        DrawGlobe(painter);
        return painter.picture;
    }
    Painter painter(height, height);
    // A rank is also accepted without its prefix, such as "CPL", and takes precedence over an icon
    // of that name. "Ranks/Grade3" draws the studs alone, without a plate.
    if (TakePrefix(rest, "Ranks/") || FindRank(rest)) {
        rest.starts_with(GradePrefix) ? DrawGrade(painter, NumberIn(rest.substr(GradePrefix.size())))
                                      : DrawRank(painter, rest);
    } else if (TakePrefix(rest, "gamepad-")) {
        DrawGamepadButton(painter, rest);
    } else if (TakePrefix(rest, "decal-")) {
        DrawDecal(painter, rest);
    } else if (TakePrefix(rest, "shape-")) {
        // Names count from 1. "shape-0" gives -1 and bad text -1 - 1 = -2; both become the first
        // shape.
        DrawClanShape(painter, std::max(NumberIn(rest) - 1, 0));
    } else if (TakePrefix(rest, "symbol-")) {
        auto symbols = Symbols();
        painter.Paint(Color::White);
        // Clamping before the cast matters, because a negative number would turn into a huge
        // index. Numbers beyond the last symbol start again at the first.
        symbols[size_t(std::max(NumberIn(rest) - 1, 0)) % symbols.size()].draw(painter);
    } else if (const Icon* icon = Find(Icons(), Alias(name))) {
        // The full name is tried first, so that a single tier can have an icon of its own.
        icon->draw(painter);
    } else if (const Icon* tiered = Find(Icons(), Alias(WithoutTier(name)))) {
        // For example, "heal_small_2" loses its tier and becomes "heal_small", whose alias is
        // "heal".
        tiered->draw(painter);
    } else {
        QuestionTile(painter);
    }
    return painter.picture;
}

// Lists names with a fixed set of drawings, in forms that DrawPicture accepts. Names that are open
// to free text or colours, such as backdrops, patterns, decals and crates, are left out. The
// prefixes are repeated here as text, so a change to one in DrawPicture has to be made here too.
std::vector<std::string> PictureNames() {
    std::vector<std::string> names;
    for (const Icon& icon : Icons()) names.emplace_back(icon.name);
    names.push_back("Flags/default");
    for (const Insignia& row : Ranks) names.push_back("Ranks/" + std::string(row.rank));
    for (const char* family : {"Xbox", "Playstation", "Switch", "Generic"}) {
        for (const char* button : {"South", "East", "West", "North"}) {
            names.push_back(std::string("gamepad-") + family + "-" + button);
        }
    }
    // Starts at 1, as DrawPicture subtracts 1 from the number in the name.
    for (int i = 1; i <= ClanShapes; ++i) names.push_back("shape-" + std::to_string(i));
    for (size_t i = 1; i <= Symbols().size(); ++i) names.push_back("symbol-" + std::to_string(i));
    return names;
}

}  // namespace Art
