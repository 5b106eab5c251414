/*
 * Draws the game's pictures from plain shapes on a 100 by 100 canvas with the origin at the lower
 * left. Two constant tables pair a name with a drawing function, and Icons and Symbols hand them
 * out as spans; shared helpers sit above the tables. The painter keeps its state between calls:
 * Paint sets a colour, Cut erases until the next Paint, and Place moves, scales and turns later
 * shapes until Place() resets it. So order matters, and a helper either picks its own colours or
 * draws with whatever the caller has set.
 */
#include "art/Icons.h"

#include <algorithm>

#include "art/JetSkin.h"
#include "engine/generate/StableMath.h"

namespace Art {

namespace {

// Both are pure white and differ in alpha alone, so Shade painted over Light does not show.
// Pictures that need Shade within a Light shape cut the spot out first, as "icon-phone" and
// "icon-armor" do.
constexpr Color Light{1, 1, 1, 1}, Shade{1, 1, 1, 0.55f};
constexpr Color Orange = Color::Rgb(0xF0753F), DarkOrange = Color::Rgb(0xA14210), PaleOrange = Color::Rgb(0xFFCBB0);
constexpr Color Teal = Color::Rgb(0x35CFC2), DarkTeal = Color::Rgb(0x1B867D), PaleTeal = Color::Rgb(0xC2FFF9);
constexpr Color Gold = Color::Rgb(0xFFC531), DarkGold = Color::Rgb(0xD98A12), PaleGold = Color::Rgb(0xFFE69A);
constexpr Color Silver = Color::Rgb(0xC9D6E2), DarkSilver = Color::Rgb(0x8298AE);
constexpr Color Bronze = Color::Rgb(0xE09A5E), DarkBronze = Color::Rgb(0xA86232);
constexpr Color Blue = Color::Rgb(0x3FA9F5), DarkBlue = Color::Rgb(0x1C6FC4), PaleBlue = Color::Rgb(0xB5E3FF);
constexpr Color Red = Color::Rgb(0xF0453A), Green = Color::Rgb(0x52C93F), Purple = Color::Rgb(0xA259E6);
constexpr Color DarkPurple = Color::Rgb(0x6B2FB0), PalePurple = Color::Rgb(0xDDB8FF);

/// Adds a dark rim, so that marks on the HUD stand out from any landscape. Tinting leaves it dark.
void AddRim(Painter& c, float width) {
    // The callers do this last, so that one rim follows the finished mark instead of its separate
    // parts. They leave room for it: the dot of "pin-dot" has radius 34 and a rim of 8, which ends
    // at 42 of the 50 available.
    c.Outline(Color::Rgb(0x0A1422), width);
}

void Jet(Painter& c) {
    // Gives the right half from nose to tail; Symmetric mirrors it at x = 50. No paint is chosen
    // here, so a caller sets the colour first, which lets "deathmatch" draw one jet in Light and
    // one in Shade.
    c.Symmetric(
        {{50, 95}, {54, 82}, {56, 62}, {91, 38}, {91, 30}, {57, 40}, {56, 25}, {70, 13}, {70, 7}, {53, 12}, {50, 7}});
}

/// Draws a missile that points up. Use Painter::Place to rotate it.
void Missile(Painter& c) {
    // Unlike Jet this picks its own colours, so it cannot be used to cut a hole: the first Paint
    // would end the cut. It sets no placement, which leaves that to the caller, and it ends with
    // Light selected.
    c.Paint(Shade).Symmetric({{50, 62}, {72, 46}, {72, 40}, {56, 44}, {56, 24}, {73, 12}, {73, 5}, {50, 10}});
    c.Paint(Light).Symmetric({{50, 97}, {56, 86}, {58, 76}, {58, 10}, {50, 10}});
}
void DrawMissile(Painter& c) {
    // Turned by 45 degrees, the nose points to the upper right. It lies 47 above the centre, so it
    // lands about 47 * 0.98 * 0.707 = 32.6 to the right of the centre and as far above it. The
    // closing reset keeps the turn from leaking into whatever is drawn next.
    c.Place({50, 50}, 0.98f, 45);
    Missile(c);
    c.Place();
}

void Gear(Painter& c, float radius, int teeth) {
    // Draws one tooth at the top and turns it: 8 teeth are 45 degrees apart. With radius 41 a
    // tooth reaches 44 from the centre and the disc 35. The flanks begin at {60, 83}, 34.5 from
    // the centre, so they start inside the disc and no gap opens. A hole in the middle is left to
    // the caller.
    for (int i = 0; i < teeth; ++i) {
        c.Place({50, 50}, 1, 360 * float(i) / float(teeth));
        c.Symmetric({{50, 53 + radius}, {56, 52 + radius}, {60, 42 + radius}, {60, 50}, {50, 50}}, 1);
    }
    c.Place();
    c.Circle({50, 50}, radius - 6);
}

void ShieldShape(Painter& c, float grown = 0) {
    c.Symmetric({{50, 92}, {66, 84}, {86, 80}, {86, 52}, {79, 32}, {66, 17}, {50, 8}}, grown);
}

void Chest(Painter& c, Color wood, Color lid, Color metal) {
    // Body and lid are parted by a cut 4 high at y 53. The metal follows the cut, since the lock
    // plate from y 38 to 62 has to bridge the gap between them. The keyhole is erased last, so the
    // painter is left cutting and needs a Paint before more is added.
    c.Paint(wood).Box({50, 32}, {80, 40}, 5);
    c.Paint(lid).Polygon({{10, 55}, {16, 76}, {26, 84}, {74, 84}, {84, 76}, {90, 55}}, 2);
    c.Cut().Box({50, 53}, {90, 4});
    c.Paint(metal).Box({24, 33}, {8, 40});
    c.Box({76, 33}, {8, 40});
    c.Box({50, 50}, {20, 24}, 4);
    c.Cut().Circle({50, 52}, 4);
    c.Line({50, 52}, {50, 44}, 4);
}

void Coin(Painter& c, Vector2 center, float radius, Color face, Color edge, Color shine) {
    // The face is 0.9 of the radius and shifted up by 0.1, so it touches the edge at the top and
    // leaves 0.2 of the radius free at the bottom. With radius 46 that is 9.2, which looks like
    // the thickness of the coin. Ring and star share the shift to stay centred on the face.
    c.Paint(edge).Circle(center, radius);
    c.Paint(face).Circle(center + Vector2{0, radius * 0.1f}, radius * 0.9f);
    c.Paint(edge).Ring(center + Vector2{0, radius * 0.1f}, radius * 0.66f, radius * 0.1f);
    c.Paint(shine).Star(center + Vector2{0, radius * 0.1f}, radius * 0.48f, radius * 0.2f, 5, 1);
}

void Gem(Painter& c, Color face, Color dark, Color shine) {
    // Fills the whole outline, then covers facets on the right with the dark colour and those at
    // the top and upper left with the shine, as if lit from there. The facets meet at {34, 62} and
    // {66, 62}; moving one of these points means moving it in each triangle that uses it.
    c.Paint(face).Symmetric({{50, 86}, {74, 86}, {94, 62}, {50, 10}}, 1);
    c.Paint(dark).Polygon({{50, 10}, {94, 62}, {66, 62}});
    c.Paint(dark).Polygon({{74, 86}, {94, 62}, {66, 62}});
    c.Paint(shine).Polygon({{26, 86}, {6, 62}, {34, 62}});
    c.Paint(shine).Polygon({{50, 86}, {34, 62}, {66, 62}});
}

/// Draws a glass case with up to ten diamonds. Its rim is golden if the case is full.
void DiamondCase(Painter& c, int diamonds) {
    // Rows of three and two from the bottom up. There are ten places, so diamonds must not exceed
    // ten; zero leaves the case empty.
    static constexpr Vector2 Places[] = {{26, 24}, {50, 24}, {74, 24}, {38, 36}, {62, 36},
                                         {26, 48}, {50, 48}, {74, 48}, {38, 60}, {62, 60}};
    const Color rim = diamonds >= 10 ? Gold : Color::Rgb(0x9FB2C4),
                dark = diamonds >= 10 ? DarkGold : Color::Rgb(0x5E7183);
    c.Paint(dark).Arc({50, 82}, 14, 7, -90, 90);
    c.Paint(Color::Rgb(0x14386B), Color::Rgb(0x2B74C9)).Box({50, 44}, {88, 72}, 10);
    for (int i = 0; i < diamonds; ++i) {
        // At a scale of 0.3 a gem is 26.4 wide while neighbours in a row are 24 apart, so they
        // overlap slightly and look packed.
        c.Within(Places[i], 0.3f, 0, [](Painter& inner) { Gem(inner, Blue, DarkBlue, PaleBlue); });
    }
    // The faint sheen comes after the diamonds, so it lies on the glass in front of them.
    c.Paint(Color::White.WithAlpha(0.22f)).Polygon({{20, 76}, {36, 76}, {20, 34}, {10, 34}});
    c.Paint(rim).Box({50, 80}, {96, 11}, 4);
    c.Box({50, 8}, {96, 11}, 4);
    c.Paint(dark).Box({50, 78}, {18, 15}, 3);
}

/// Draws a triangular heap. Its lowest row has as many things as the heap has rows.
void Heap(Painter& c, int rows, Vector2 foot, float size, void (*draw)(Painter&)) {
    // Draws from the top row down, so that lower things overlap the ones above. Two rows of size
    // 50 on a foot at {50, 14} put one thing at {50, 73} and two at {27.5, 39} and {72.5, 39}.
    // Steps of 0.9 sideways and 0.68 upwards are less than a full size, which closes the heap.
    for (int row = rows - 1; row >= 0; --row) {
        const int count = rows - row;
        for (int i = 0; i < count; ++i) {
            const Vector2 place{foot.x + (float(i) - float(count - 1) / 2) * size * 0.9f,
                                foot.y + (float(row) * 0.68f + 0.5f) * size};
            c.Within(place, size / 100, 0, draw);
        }
    }
}

/// Draws one of the six packs of currency in the shop, from the cheapest (1) to the most expensive (6). The last two
/// come in a chest.
void CurrencyPack(Painter& c, int number, void (*draw)(Painter&)) {
    // Packs 1 to 4 have as many rows as their number, that is 1, 3, 6 and 10 things, with the size
    // falling so that the heap still fits. The number indexes Sizes, so it must be at least 1.
    static constexpr float Sizes[] = {84, 50, 35, 27};
    if (number <= 4) return Heap(c, number, {50, number == 1 ? 8.0f : 14.0f}, Sizes[number - 1], draw);
    const float size = number == 5 ? 21 : 18.5f;
    // Packs 5 and 6 have four and five rows, 10 and 15 things. Pack 6 reaches 30 + (4 * 0.68 +
    // 0.5) * 18.5 + 9.25 = 98.8, so a larger size would run off the top.
    Heap(c, number - 1, {50, 30}, size, draw);
    // The chest is drawn over the heap and its rim ends near y 34.7 for pack 5, a little above the
    // heap's foot at 30. So the lowest row seems to stand in the chest.
    c.Within({50, 30}, number == 5 ? 0.72f : 0.86f, 0, [](Painter& inner) {
        inner.Paint(Color::Rgb(0x2F6FB8)).Box({50, 32}, {88, 44}, 5);
        inner.Paint(Gold).Box({22, 33}, {9, 44});
        inner.Box({78, 33}, {9, 44});
        inner.Box({50, 52}, {96, 9}, 3);
        inner.Box({50, 42}, {20, 22}, 4);
        inner.Paint(DarkGold).Circle({50, 42}, 4);
    });
}
// Heap takes a plain function pointer, which cannot carry colours along, so this function and
// OneCoin fix them.
void OneDiamond(Painter& c) {
    Gem(c, Blue, DarkBlue, PaleBlue);
}
void OneCoin(Painter& c) {
    Coin(c, {50, 50}, 46, Gold, DarkGold, PaleGold);
}

void Shard(Painter& c, Color face, Color dark, Color shine) {
    c.Paint(face).Polygon({{44, 95}, {72, 66}, {66, 24}, {48, 5}, {28, 34}, {30, 74}}, 1);
    c.Paint(dark).Polygon({{72, 66}, {66, 24}, {48, 5}, {52, 58}});
    c.Paint(shine).Polygon({{44, 95}, {30, 74}, {52, 58}});
    c.Paint(shine).Polygon({{82, 88}, {90, 76}, {82, 64}, {75, 76}});
}

/// Draws an aircraft from above, with its nose up.
void JetOutline(Painter& c, const JetRecipe& jet) {
    // The longer of length and span fills 94 of the 100 units. A jet 20 long with a span of 14
    // gets a scale of 4.7, so its nose lands at y 50 + 10 * 4.7 = 97. At least one of the two must
    // be above zero.
    const float scale = 94 / std::max(jet.length, jet.wingSpan);
    const auto at = [scale](float side, float forward) { return Vector2{50 + side * scale, 50 + forward * scale}; };
    // The rear of the body is as wide as the engines need. Two engines of size 1 placed 1.2 apart
    // take 2.2, which wins over a body width of 1.8, so half of it, 1.1, is used.
    const float half = jet.length / 2,
                body = std::max(jet.bodyWidth, float(jet.engines - 1) * jet.engineSpacing + jet.engineSize) / 2;
    c.Symmetric({at(0, half), at(jet.bodyWidth * 0.3f, half * 0.72f), at(jet.bodyWidth / 2, half * 0.3f),
                 at(body, half * 0.1f), at(body, -half * 0.92f), at(0, -half * 0.92f)},
                1);
    const auto draw = [&](const Blade& blade) {
        // A blade is a quadrilateral seen from above: x leads outwards and z forwards. The given
        // points are the leading edge, and subtracting the chord gives the trailing edge. The sign
        // of side makes the mirrored blade.
        for (const float side : {-1.0f, 1.0f}) {
            c.Polygon({at(side * blade.root.x, blade.root.z), at(side * blade.tip.x, blade.tip.z),
                       at(side * blade.tip.x, blade.tip.z - blade.tipChord),
                       at(side * blade.root.x, blade.root.z - blade.rootChord)},
                      1);
        }
    };
    draw(JetWing(jet));
    // A span of zero means that the aircraft has no such surface, so its blade is not asked for.
    if (jet.tailSpan > 0) draw(JetTail(jet));
    if (jet.canardSpan > 0) draw(JetCanard(jet));
}

/// Draws the shard of a single aircraft.
void JetShard(Painter& c, Color face, Color dark, Color shine, std::string_view aircraftId) {
    // The table passes the colours of the generic shards: orange for rare, purple for epic and
    // teal for legendary. The outline is built from the aircraft's recipe, so a changed recipe
    // changes the shard as well. Within accepts a lambda with a capture, unlike the function
    // pointer of Heap, which is how the id gets in.
    Shard(c, face, dark, shine);
    c.Within({57, 46}, 0.64f, 35,
             [aircraftId](Painter& inner) { JetOutline(inner.Paint(Light), JetRecipe::For(aircraftId)); });
}

void Wings(Painter& c, Color outer, Color inner) {
    for (float side : {-1.0f, 1.0f}) {
        auto at = [side](float x, float y) { return Vector2{50 + side * x, y}; };
        c.Paint(outer).Polygon({at(8, 62), at(46, 74), at(47, 66), at(36, 56), at(8, 48)}, 1);
        c.Paint(inner).Polygon({at(8, 50), at(36, 56), at(33, 48), at(24, 42), at(8, 38)}, 1);
    }
}

void ClubBadge(Painter& c, Color face, Color dark) {
    // The wings go first because their roots begin 8 from the middle, inside the disc of radius 23
    // that then covers them. The second disc, 4 smaller, leaves a rim in the dark colour.
    Wings(c, face, dark);
    c.Paint(dark).Circle({50, 52}, 23);
    c.Paint(face).Circle({50, 52}, 19);
    c.Paint(Light).Star({50, 52}, 15, 6.5f, 5);
}

void ClockFace(Painter& c) {
    // Hands of length 20 and about 16 show four o'clock. No placement is set, so "icon-time-boost"
    // can shrink and shift the clock from outside.
    c.Paint(Light).Ring({50, 50}, 36, 10);
    c.Line({50, 50}, {50, 70}, 8);
    c.Line({50, 50}, {64, 42}, 8);
}

void Cup(Painter& c, Color face, Color dark) {
    // The handles are full rings behind the bowl, which hides most of their inner halves.
    c.Paint(dark).Ring({25, 68}, 13, 6);
    c.Ring({75, 68}, 13, 6);
    c.Paint(face).Symmetric({{50, 92}, {76, 92}, {74, 66}, {66, 50}, {55, 43}, {54, 28}, {50, 28}}, 1);
    c.Paint(dark).Box({50, 22}, {26, 8}, 2);
    c.Paint(face).Box({50, 13}, {44, 12}, 3);
}

void Figure(Painter& c, Vector2 place, float size) {
    // The head is scaled and shifted by hand, before the Place that does the same for the body. So
    // the painter must have no placement on entry, and it has none on return. With place {50, 46}
    // and size 1.45 the head has radius 20.3 and its centre at y 77.9. The caller's paint is used,
    // even a cut.
    c.Circle(place + Vector2{0, 22} * size, 14 * size);
    c.Place(place + Vector2{0, 0}, size);
    c.Symmetric({{50, 54}, {64, 52}, {74, 42}, {76, 22}, {50, 22}}, 2);
    c.Place();
}

void Arrow(Painter& c, float degrees) {
    // Positive degrees turn clockwise, so 90 points right and -90 left.
    c.Paint(Light).Place({50, 50}, 1, degrees);
    c.Polygon({{16, 40}, {50, 74}, {84, 40}, {74, 30}, {50, 54}, {26, 30}}, 3);
    c.Place();
}

void Flame(Painter& c, Color outer, Color inner) {
    c.Paint(outer).Polygon({{52, 96},
                            {66, 74},
                            {70, 60},
                            {78, 68},
                            {84, 46},
                            {78, 22},
                            {62, 7},
                            {40, 7},
                            {22, 20},
                            {16, 42},
                            {24, 60},
                            {34, 52},
                            {40, 70}},
                           1);
    c.Paint(inner).Polygon({{50, 56}, {62, 38}, {62, 22}, {50, 11}, {38, 20}, {36, 36}}, 2);
}

void Hourglass(Painter& c) {
    c.Paint(Light).Box({50, 90}, {64, 10}, 3);
    c.Box({50, 10}, {64, 10}, 3);
    // The glass is Shade, so the opaque sand shows on it. The upper sand reaches y 66 while the
    // glass goes up to 82, and a small pile lies below, so it seems to be running.
    c.Paint(Shade).Symmetric({{50, 82}, {72, 82}, {70, 66}, {55, 50}, {70, 34}, {72, 18}, {50, 18}});
    c.Paint(Light).Symmetric({{50, 66}, {66, 66}, {52, 50}, {50, 50}});
    c.Symmetric({{50, 32}, {68, 20}, {50, 20}}, 1);
}

void Airship(Painter& c) {
    c.Paint(Light).Polygon({{6, 58}, {20, 76}, {50, 82}, {80, 76}, {96, 58}, {80, 42}, {50, 36}, {20, 42}}, 3);
    c.Paint(Shade).Box({50, 26}, {34, 12}, 3);
    c.Polygon({{4, 76}, {16, 66}, {16, 50}, {4, 40}}, 1);
}

void CargoPlane(Painter& c) {
    c.Paint(Light).Box({50, 50}, {18, 84}, 9);
    c.Polygon({{2, 50}, {44, 66}, {56, 66}, {98, 50}, {98, 42}, {56, 48}, {44, 48}, {2, 42}}, 1);
    c.Polygon({{28, 10}, {46, 22}, {54, 22}, {72, 10}, {72, 5}, {28, 5}}, 1);
    // The engines follow the slanted front edge of the wings, which lies at about y 56 for the
    // outer and y 61 for the inner pair. Therefore the outer ones sit 5 lower.
    for (float x : {18.0f, 32.0f, 68.0f, 82.0f}) c.Box({x, x < 25 || x > 75 ? 57 : 62.0f}, {6, 14}, 3);
}

void Saucer(Painter& c) {
    c.Paint(Shade).Circle({50, 60}, 20);
    c.Paint(Light).Polygon({{4, 46}, {26, 60}, {74, 60}, {96, 46}, {74, 34}, {26, 34}}, 3);
    c.Paint(Green);
    for (float x : {28.0f, 50.0f, 72.0f}) c.Circle({x, 46}, 5);
}

/// Draws a ship as it is marked on radar and HUD.
void Marked(Painter& c, void (*ship)(Painter&)) {
    constexpr float Width = 6;
    // Shrinks the ship to 0.88, so that a drawing that reaches the edges ends 6 before them and
    // the rim has room. The rim is added outside Within and keeps its full width of 6.
    c.Within({50, 50}, 1 - Width / 50, 0, ship);
    AddRim(c, Width);
}

void Crosshair(Painter& c, float radius) {
    c.Paint(Light).Ring({50, 50}, radius, 7);
    // The marks start inside the ring and run to y 92, crossing it: for radius 28 they begin at
    // 66.4. The function uses Place itself, which replaces a placement set by the caller, so it
    // cannot be shifted with Place from outside.
    for (int i = 0; i < 4; ++i) {
        c.Place({50, 50}, 1, 90 * float(i));
        c.Line({50, 58 + radius * 0.3f}, {50, 92}, 7);
    }
    c.Place();
}

void Lightning(Painter& c) {
    c.Polygon({{58, 95}, {20, 46}, {44, 46}, {38, 5}, {80, 58}, {54, 58}}, 1);
}

void FuelPump(Painter& c, Color color) {
    c.Paint(color).Box({40, 50}, {46, 84}, 6);
    // The window is erased through the body, so the colour has to be set again for the hose.
    c.Cut().Box({40, 70}, {30, 24}, 3);
    c.Paint(color).Line({66, 82}, {84, 68}, 7);
    c.Line({84, 68}, {84, 28}, 7);
    c.Line({84, 28}, {72, 24}, 7);
    c.Line({72, 24}, {64, 46}, 7);
    c.Box({40, 9}, {60, 8}, 2);
}

void Skull(Painter& c) {
    c.Circle({50, 58}, 34);
    c.Box({50, 24}, {36, 30}, 6);
    // Eyes, nose and teeth are holes that show what lies behind. The painter is left cutting, so a
    // caller that goes on must call Paint first.
    c.Cut().Circle({36, 54}, 10);
    c.Circle({64, 54}, 10);
    c.Polygon({{50, 44}, {44, 32}, {56, 32}});
    for (float x : {42.0f, 50.0f, 58.0f}) c.Line({x, 8}, {x, 20}, 3.5f);
}

void Bullet(Painter& c) {
    c.Paint(Light).Symmetric({{50, 92}, {56, 82}, {59, 66}, {50, 66}});
    c.Paint(Shade).Box({50, 40}, {18, 46}, 1);
    c.Paint(Light).Box({50, 14}, {22, 7}, 1);
}

void Ship(Painter& c) {
    c.Paint(Light).Polygon({{5, 40}, {95, 44}, {84, 18}, {16, 18}}, 1);
    c.Paint(Shade).Polygon({{28, 46}, {70, 48}, {66, 62}, {32, 62}});
    c.Paint(Light).Box({50, 70}, {18, 18}, 1);
    c.Line({50, 76}, {50, 92}, 5);
    c.Line({66, 56}, {84, 58}, 5);
}

/// Draws the card behind goods of a rarity.
void RarityFrame(Painter& c, uint32_t dark, uint32_t bright, uint32_t rim) {
    // The card fills the whole canvas. The inner box is 7 smaller, so a rim of 3.5 remains around
    // it. The sheen and the ribbon across the upper left corner lie on top.
    c.Paint(Color::Rgb(rim)).Box({50, 50}, {100, 100}, 9);
    c.Paint(Color::Rgb(bright), Color::Rgb(dark)).Box({50, 50}, {93, 93}, 6);
    c.Paint(Light.WithAlpha(0.12f)).Polygon({{4, 62}, {62, 4}, {88, 4}, {4, 88}});
    c.Paint(Color::Rgb(rim)).Polygon({{0, 78}, {0, 91}, {9, 100}, {22, 100}});
}

void QuestionMark(Painter& c) {
    // Angles of an arc start at the top and grow clockwise: this one runs from the left over the
    // top to the lower right. The caller's paint is kept, so "icon-help" can cut the mark out.
    c.Arc({50, 66}, 16, 10, -90, 130);
    c.Line({50, 48}, {50, 38}, 10);
    c.Circle({50, 22}, 6.5f);
}

Color Darker(Color color, float share) {
    // Restores the alpha, so that a darker shade is as opaque as the original whatever the product
    // does to it.
    return (color * share).WithAlpha(color.a);
}

/// Draws a chest and shoulders in a flight suit.
void Suit(Painter& c, Color cloth, Color strap) {
    // The suit runs down to y -12 and the straps to -4, below the canvas, so that the rounded
    // lower corners stay out of sight. The pilots draw it first and put the head over it.
    c.Paint(Darker(cloth, 0.6f), cloth).Symmetric({{50, 30}, {64, 29}, {84, 18}, {88, -12}, {50, -12}}, 9);
    c.Paint(strap).Line({33, 36}, {42, -4}, 6);
    c.Line({67, 36}, {58, -4}, 6);
    c.Paint(Darker(cloth, 0.5f)).Box({50, 33}, {30, 11}, 5);
}

void Face(Painter& c, Color skin) {
    // The neck comes first, as the head from y 47 up overlaps its upper end at 48. The mouth is an
    // arc around 180 degrees, the lowest point of its circle, which makes it smile.
    c.Paint(Darker(skin, 0.75f)).Box({50, 38}, {18, 20}, 5);
    c.Paint(Darker(skin, 0.88f), skin).Symmetric({{50, 82}, {60, 78}, {63, 62}, {58, 52}, {50, 47}}, 9);
    c.Paint({0.1f, 0.13f, 0.2f, 1}).Circle({41, 64}, 2.8f);
    c.Circle({59, 64}, 2.8f);
    c.Line({36, 73}, {45, 71}, 2.4f);
    c.Line({55, 71}, {64, 73}, 2.4f);
    c.Paint(Darker(skin, 0.65f)).Line({50, 62}, {51, 56}, 2);
    c.Arc({50, 55}, 7, 2.4f, 125, 235);
}

/// Draws a pilot with a helmet, whose visor is down or up.
void HelmetPilot(Painter& c, bool visorDown) {
    constexpr Color Shell{0.9f, 0.93f, 0.98f, 1}, Stripe{1, 0.72f, 0.2f, 1}, Rubber{0.2f, 0.24f, 0.33f, 1};
    Suit(c, {0.33f, 0.43f, 0.4f, 1}, {0.17f, 0.21f, 0.23f, 1});
    c.Paint(Darker(Shell, 0.7f), Shell).Circle({50, 66}, 31);
    c.Box({50, 52}, {58, 30}, 12);
    c.Paint(Stripe).Box({50, 90}, {9, 16}, 3);
    // With the visor up the face is painted over the solid shell, then a brim and the raised visor
    // over the forehead. The early return skips the closed visor and the mask, which would hide
    // the face.
    if (!visorDown) {
        Face(c, {0.91f, 0.71f, 0.56f, 1});
        c.Paint(Darker(Shell, 0.85f), Shell).Symmetric({{50, 90}, {62, 86}, {68, 78}, {50, 80}}, 5);
        c.Paint({0.12f, 0.33f, 0.55f, 1}, {0.3f, 0.66f, 0.9f, 1})
            .Symmetric({{50, 84}, {62, 81}, {64, 79}, {50, 79}}, 4);
        return;
    }
    c.Paint({0.04f, 0.09f, 0.2f, 1}, {0.2f, 0.58f, 0.85f, 1})
        .Symmetric({{50, 76}, {64, 73}, {67, 65}, {58, 58}, {50, 57}}, 7);
    c.Paint({1, 1, 1, 0.55f}).Line({33, 70}, {43, 76}, 3.5f);
    c.Paint(Rubber, {0.38f, 0.43f, 0.54f, 1}).Symmetric({{50, 54}, {58, 51}, {57, 42}, {50, 38}}, 6);
    c.Paint(Rubber).Line({53, 38}, {66, 22}, 6);
    c.Line({66, 22}, {67, -4}, 6);
    c.Paint({0.62f, 0.68f, 0.78f, 1}).Circle({50, 46}, 4);
}

void BarePilot(Painter& c) {
    constexpr Color Hair{0.36f, 0.21f, 0.13f, 1};
    Suit(c, {0.33f, 0.43f, 0.4f, 1}, {0.17f, 0.21f, 0.23f, 1});
    // Hair is drawn twice: the mass behind the face now, and the fringe over the forehead after
    // it. The face in between has to cover the first part.
    c.Paint(Darker(Hair, 0.7f), Hair).Circle({50, 68}, 28);
    c.Box({50, 52}, {54, 26}, 10);
    Face(c, {0.91f, 0.71f, 0.56f, 1});
    c.Paint(Darker(Hair, 0.85f), Hair).Polygon({{34, 80}, {40, 90}, {54, 92}, {66, 84}, {66, 78}, {54, 84}}, 5);
}

void Admiral(Painter& c) {
    // The local Gold hides the one of this file and is a different colour.
    constexpr Color Navy{0.16f, 0.25f, 0.44f, 1}, Gold{1, 0.78f, 0.3f, 1}, Beard{0.86f, 0.88f, 0.92f, 1};
    Suit(c, Navy, Darker(Navy, 0.7f));
    c.Paint(Gold).Box({20, 22}, {18, 6}, 3);
    c.Box({80, 22}, {18, 6}, 3);
    Face(c, {0.88f, 0.66f, 0.52f, 1});
    // The beard covers the mouth that Face drew, so a new one follows on top of it. In the same
    // way the peak of the cap comes over the brows.
    c.Paint(Darker(Beard, 0.85f), Beard).Symmetric({{50, 52}, {62, 57}, {63, 50}, {58, 42}, {50, 38}}, 6);
    c.Paint({0.5f, 0.22f, 0.22f, 1}).Line({45, 49}, {55, 49}, 2.4f);
    c.Paint({0.85f, 0.89f, 0.96f, 1}, Color::White).Symmetric({{50, 94}, {66, 91}, {74, 84}, {50, 84}}, 5);
    c.Paint(Navy).Symmetric({{50, 82}, {69, 82}, {68, 78}, {50, 77}}, 2);
    c.Paint({0.05f, 0.07f, 0.12f, 1}).Symmetric({{50, 76}, {68, 75}, {62, 71}, {50, 70}}, 2);
    c.Paint(Gold).Star({50, 89}, 6, 2.6f, 5);
}

// The functions are named ones or lambdas without captures, which keeps the table a compile-time
// constant. Marks drawn in Light and Shade alone can take on another colour when tinted; those
// with colours of their own, such as coins and frames, would mix with it.
constexpr Icon All[] = {
    {"icon-hand",
     [](Painter& c) {
         c.Paint(Light).Line({40, 88}, {40, 40}, 13);
         c.Box({54, 34}, {42, 38}, 9);
         c.Line({53, 56}, {53, 40}, 12);
         c.Line({65, 53}, {65, 40}, 11);
         c.Line({28, 42}, {38, 24}, 12);
         // Thin cuts part the fingers, which would otherwise merge into one white area.
         c.Cut().Line({47, 54}, {47, 42}, 2);
         c.Line({59, 52}, {59, 42}, 2);
     }},
    {"icon-mouse",
     [](Painter& c) {
         c.Paint(Light).Box({50, 50}, {54, 84}, 26);
         c.Cut().Box({50, 56}, {54, 4});
         c.Line({50, 60}, {50, 92}, 4);
         // The hole is cut after the line between the buttons, so that it interrupts that line,
         // and it leaves 4 free on either side of the wheel.
         c.Box({50, 74}, {16, 24}, 8);
         c.Paint(Light).Box({50, 74}, {8, 16}, 4);
     }},
    {"icon-phone",
     [](Painter& c) {
         c.Paint(Light).Box({50, 50}, {92, 50}, 9);
         // The screen is cut out before Shade fills it, 2 smaller on each side, because Shade on
         // the Light body would not be seen.
         c.Cut().Box({50, 50}, {72, 38}, 2);
         c.Paint(Shade).Box({50, 50}, {68, 34}, 2);
     }},
    {"pilot-admiral", Admiral},
    {"pilot-visor", [](Painter& c) { HelmetPilot(c, true); }},
    {"pilot-helmet", [](Painter& c) { HelmetPilot(c, false); }},
    {"pilot", BarePilot},
    {"icon-aim",
     [](Painter& c) {
         Crosshair(c, 28);
         c.Circle({50, 50}, 6);
     }},
    {"icon-death", [](Painter& c) { Skull(c.Paint(Light)); }},
    {"icon-revenge",
     [](Painter& c) {
         Crosshair(c, 36);
         // Clears the inner part of the crosshair, so that the marks remain outside radius 30
         // alone and the skull has a free field. Paint must follow before the skull, or it would
         // be cut as well.
         c.Cut().Circle({50, 50}, 30);
         c.Place({50, 50}, 0.56f).Paint(Light);
         Skull(c);
         c.Place();
     }},
    {"icon-gas", [](Painter& c) { FuelPump(c, Light); }},
    {"icon-soft",
     [](Painter& c) {
         Coin(c, {60, 38}, 32, Silver, DarkSilver, Light);
         Coin(c, {38, 58}, 34, Gold, DarkGold, PaleGold);
     }},
    {"icon-hard", [](Painter& c) { Gem(c, Blue, DarkBlue, PaleBlue); }},
    {"icon-missile", DrawMissile},
    {"icon-score", [](Painter& c) { c.Paint(Light).Star({50, 48}, 46, 20, 5, 2); }},
    {"icon-lock",
     [](Painter& c) {
         // The arc ends at {30, 62} and {70, 62}, where the straight parts take over with the same
         // width. The body covers their lower ends.
         c.Paint(Light).Arc({50, 62}, 20, 10, -90, 90);
         c.Line({30, 62}, {30, 46}, 10);
         c.Line({70, 62}, {70, 46}, 10);
         c.Box({50, 30}, {64, 46}, 7);
         c.Cut().Circle({50, 34}, 7);
         c.Line({50, 34}, {50, 20}, 6);
     }},
    {"icon-objective",
     [](Painter& c) {
         c.Paint(Light).Line({24, 8}, {24, 92}, 9);
         c.Paint(Light).Polygon({{30, 88}, {86, 82}, {70, 64}, {86, 44}, {30, 48}}, 1);
     }},
    {"icon-heart",
     [](Painter& c) {
         c.Paint(Light).Circle({31, 64}, 22);
         c.Circle({69, 64}, 22);
         c.Symmetric({{50, 70}, {86, 52}, {50, 10}}, 2);
     }},
    {"icon-aircraft", [](Painter& c) { Jet(c.Paint(Light)); }},
    {"icon-upgrade",
     [](Painter& c) {
         c.Paint(Light).Symmetric({{50, 94}, {86, 58}, {66, 58}, {66, 38}, {50, 38}}, 1);
         c.Paint(Shade).Box({50, 26}, {32, 10}, 1);
         c.Box({50, 11}, {32, 10}, 1);
     }},
    {"icon-store",
     [](Painter& c) {
         c.Paint(Light).Line({8, 84}, {22, 84}, 8);
         c.Line({22, 84}, {36, 36}, 8);
         c.Polygon({{30, 72}, {92, 72}, {80, 40}, {38, 40}}, 2);
         c.Line({36, 32}, {78, 32}, 7);
         c.Circle({42, 14}, 9);
         c.Circle({72, 14}, 9);
     }},
    {"icon-machinegun",
     [](Painter& c) {
         for (int i = 0; i < 3; ++i) {
             c.Place({24 + 26 * float(i), 50}, 1);
             Bullet(c);
         }
         c.Place();
     }},
    {"icon-clock", ClockFace},
    {"icon-chest", [](Painter& c) { Chest(c, Color::Rgb(0x2F6FB8), Color::Rgb(0x4A93E0), Gold); }},
    {"icon-chest-bronze", [](Painter& c) { Chest(c, Color::Rgb(0x9A5B32), Color::Rgb(0xC47C4B), Gold); }},
    {"icon-chest-silver", [](Painter& c) { Chest(c, Color::Rgb(0x6D7A89), Color::Rgb(0xA3B0BF), Gold); }},
    {"icon-chest-gold", [](Painter& c) { Chest(c, Color::Rgb(0xB07A0E), Color::Rgb(0xE0A52B), Light); }},
    {"icon-chest-platinum", [](Painter& c) { Chest(c, Color::Rgb(0x14555F), Color::Rgb(0x1F7F8C), Gold); }},
    {"icon-chest-diamond", [](Painter& c) { Chest(c, Color::Rgb(0x3049BE), Color::Rgb(0x5F7DF5), Gold); }},
    {"diamonds-1", [](Painter& c) { CurrencyPack(c, 1, OneDiamond); }},
    {"diamonds-2", [](Painter& c) { CurrencyPack(c, 2, OneDiamond); }},
    {"diamonds-3", [](Painter& c) { CurrencyPack(c, 3, OneDiamond); }},
    {"diamonds-4", [](Painter& c) { CurrencyPack(c, 4, OneDiamond); }},
    {"diamonds-5", [](Painter& c) { CurrencyPack(c, 5, OneDiamond); }},
    {"diamonds-6", [](Painter& c) { CurrencyPack(c, 6, OneDiamond); }},
    {"coins-1", [](Painter& c) { CurrencyPack(c, 1, OneCoin); }},
    {"coins-2", [](Painter& c) { CurrencyPack(c, 2, OneCoin); }},
    {"coins-3", [](Painter& c) { CurrencyPack(c, 3, OneCoin); }},
    {"coins-4", [](Painter& c) { CurrencyPack(c, 4, OneCoin); }},
    {"coins-5", [](Painter& c) { CurrencyPack(c, 5, OneCoin); }},
    {"coins-6", [](Painter& c) { CurrencyPack(c, 6, OneCoin); }},
    {"bank-empty", [](Painter& c) { DiamondCase(c, 0); }},
    {"bank-low", [](Painter& c) { DiamondCase(c, 3); }},
    {"bank-half", [](Painter& c) { DiamondCase(c, 7); }},
    {"bank-full", [](Painter& c) { DiamondCase(c, 10); }},
    {"icon-bonusrewards",
     [](Painter& c) {
         c.Paint(Gold).Star({50, 52}, 46, 30, 12, 1);
         c.Paint(DarkGold).Box({36, 50}, {30, 9}, 1);
         c.Box({36, 50}, {9, 30}, 1);
         c.Star({66, 50}, 15, 6, 5, 1);
     }},
    {"icon-hourglass", Hourglass},
    {"icon-xp",
     [](Painter& c) {
         c.Paint(Purple).Symmetric({{50, 95}, {90, 72}, {90, 28}, {50, 5}}, 1);
         c.Paint(Light).Line({24, 66}, {44, 34}, 8);
         c.Line({44, 66}, {24, 34}, 8);
         c.Line({58, 66}, {58, 34}, 8);
         // Closes the P: the half circle around y 58 with radius 9 joins the lines at y 67 and 49.
         // It spans 0 to 180 degrees, which is the right half.
         c.Arc({67, 58}, 9, 8, 0, 180);
         c.Line({58, 67}, {67, 67}, 8);
         c.Line({58, 49}, {67, 49}, 8);
     }},
    {"icon-time-boost",
     [](Painter& c) {
         c.Place({58, 50}, 0.9f);
         ClockFace(c);
         // The clock was shrunk and moved right by the placement. The reset comes before the speed
         // lines, whose points are meant for the plain canvas.
         c.Place().Paint(Shade).Line({4, 70}, {18, 70}, 7);
         c.Line({2, 50}, {12, 50}, 7);
         c.Line({4, 30}, {18, 30}, 7);
     }},
    {"icon-custom",
     [](Painter& c) {
         c.Paint(Light).Place({50, 50}, 1, 45);
         c.Box({50, 72}, {30, 42}, 4);
         c.Paint(Shade).Box({50, 46}, {30, 8});
         c.Paint(Light).Box({50, 22}, {13, 38}, 6);
         c.Place();
     }},
    {"icon-chat",
     [](Painter& c) {
         c.Paint(Light).Box({50, 56}, {86, 60}, 14);
         c.Polygon({{22, 34}, {46, 34}, {18, 8}}, 2);
         c.Cut().Circle({30, 56}, 6);
         c.Circle({50, 56}, 6);
         c.Circle({70, 56}, 6);
     }},
    {"icon-honor",
     [](Painter& c) {
         c.Paint(Red).Polygon({{28, 95}, {46, 95}, {62, 58}, {44, 54}});
         c.Paint(Color::Rgb(0xB32A22)).Polygon({{72, 95}, {54, 95}, {38, 58}, {56, 54}});
         Coin(c, {50, 34}, 30, Gold, DarkGold, PaleGold);
     }},
    {"icon-members",
     [](Painter& c) {
         c.Paint(Shade);
         Figure(c, {24, 54}, 0.8f);
         Figure(c, {76, 54}, 0.8f);
         // Erases a larger copy of the middle figure first, so that a gap separates it from the
         // two at its sides. This works because Figure draws with the current paint, which may be
         // a cut.
         c.Cut();
         Figure(c, {50, 46}, 1.28f);
         c.Paint(Light);
         Figure(c, {50, 46}, 1.1f);
     }},
    {"icon-dogtag",
     [](Painter& c) {
         c.Paint(Shade).Arc({50, 78}, 16, 5, -140, 140);
         c.Paint(Light).Place({50, 50}, 1, 18);
         c.Box({50, 40}, {42, 66}, 20);
         c.Cut().Circle({50, 62}, 5);
         c.Box({50, 44}, {24, 5}, 2);
         c.Box({50, 33}, {24, 5}, 2);
         c.Box({50, 22}, {16, 5}, 2);
         c.Place();
     }},
    {"icon-items-bonus",
     [](Painter& c) {
         c.Paint(Light).Box({40, 40}, {62, 62}, 7);
         c.Cut().Box({40, 40}, {6, 70});
         c.Box({40, 44}, {70, 6});
         // Takes a round bite out of the box for the plus sign. Its arms reach 18 from {78, 76}
         // and the bite 26, so about 7 stay free.
         c.Circle({78, 76}, 26);
         c.Paint(Gold).Box({78, 76}, {36, 11}, 2);
         c.Box({78, 76}, {11, 36}, 2);
     }},
    {"icon-ace-club-blue", [](Painter& c) { ClubBadge(c, Blue, DarkBlue); }},
    {"icon-ace-club-gold", [](Painter& c) { ClubBadge(c, Gold, DarkGold); }},
    {"icon-ace-club-plane",
     [](Painter& c) {
         c.Paint(Gold).Circle({50, 50}, 46);
         c.Paint(DarkGold).Ring({50, 50}, 40, 4);
         c.Place({50, 50}, 0.66f).Paint(Light);
         Jet(c);
         c.Place();
     }},
    {"icon-ace-club-bronze", [](Painter& c) { ClubBadge(c, Bronze, DarkBronze); }},
    {"icon-info",
     [](Painter& c) {
         c.Paint(Light).Circle({50, 50}, 44);
         c.Cut().Circle({50, 72}, 7);
         c.Box({50, 40}, {12, 40}, 3);
     }},
    {"icon-strato-cup", [](Painter& c) { Cup(c, Blue, DarkBlue); }},
    {"icon-star",
     [](Painter& c) {
         c.Paint(Gold).Star({50, 48}, 46, 21, 5, 2);
         c.Paint(PaleGold).Polygon({{50, 94}, {50, 48}, {36, 66}});
         c.Polygon({{50, 48}, {6, 62}, {30, 42}});
     }},
    // Light behind valuable things. The UI tints it.
    {"icon-rays",
     [](Painter& c) {
         // Nine layers of the same rays, each 4 shorter than the one before, make the light fade
         // outwards. At 9% alpha the tip has one layer and the middle nine, about 1 - 0.91^9 =
         // 57%. The width is a share of the length, so shorter rays lie inside longer ones at the
         // same angle.
         for (int length = 0; length < 9; ++length) {
             c.Paint(Color::White.WithAlpha(0.09f));
             const float end = 50 - 4 * float(length);
             for (int ray = 0; ray < 12; ++ray) {
                 // Odd rays are turned by 5 more degrees and every third one is wider, which
                 // breaks the regular pattern.
                 c.Place({50, 50}, 1, float(ray) * 30 + (ray % 2 ? 5.f : 0.f));
                 const float half = end * (ray % 3 ? 0.1f : 0.17f);
                 c.Polygon({{50, 50}, {50 - half, 50 + end}, {50 + half, 50 + end}});
             }
         }
     }},
    {"icon-halo",
     [](Painter& c) {
         // Twenty discs with radii from 49 down to 11 add up to a glow: one layer of 7% at the
         // edge and about 1 - 0.93^20 = 77% in the middle.
         for (int ring = 0; ring < 20; ++ring) c.Paint(Color::White.WithAlpha(0.07f)).Circle({50, 50}, 49 - 2 * float(ring));
     }},
    {"icon-chest-white", [](Painter& c) { Chest(c, Light, Light, Shade); }},
    {"icon-trophy", [](Painter& c) { Cup(c, Gold, DarkGold); }},
    {"icon-trophy-white", [](Painter& c) { Cup(c, Light, Shade); }},
    {"icon-missile-round",
     [](Painter& c) {
         c.Paint(Light).Circle({50, 50}, 46);
         // Missile cannot be used here, because its Paint calls would end the cut. So body and
         // fins are given as one outline.
         c.Cut().Place({50, 50}, 0.72f, 45);
         c.Symmetric({{50, 97}, {56, 86}, {58, 62}, {72, 46}, {72, 40}, {58, 44}, {58, 24}, {73, 12}, {73, 5}, {50, 10}});
         c.Place();
     }},
    {"icon-countermeasure",
     [](Painter& c) {
         for (float turn : {-64.0f, -32.0f, 0.0f, 32.0f, 64.0f}) {
             // Adding 180 turns the trails downwards. The flare at y 104 is 54 from the pivot, so
             // for turn 0 it lands at 74 - 54 = 20.
             c.Place({50, 74}, 1, 180 + turn);
             c.Paint(Shade).Line({50, 66}, {50, 94}, 5);
             c.Paint(Light).Circle({50, 104}, 8);
         }
         c.Place({50, 78}, 0.42f).Paint(Light);
         Jet(c);
         c.Place();
     }},
    {"icon-enhancement",
     [](Painter& c) {
         c.Paint(Light).Symmetric({{50, 95}, {88, 73}, {88, 27}, {50, 5}}, 1);
         // Lightning is drawn with the cut still in force, so it becomes a hole in the plate.
         c.Cut().Place({50, 50}, 0.62f);
         Lightning(c);
         c.Place();
     }},
    {"icon-meta-item",
     [](Painter& c) {
         c.Paint(Light).Symmetric({{50, 94}, {88, 74}, {50, 54}}, 1);
         c.Paint(Shade).Polygon({{8, 68}, {46, 48}, {46, 6}, {8, 26}}, 1);
         c.Paint(Light).Polygon({{92, 68}, {54, 48}, {54, 6}, {92, 26}}, 1);
     }},
    {"icon-decal",
     [](Painter& c) {
         c.Paint(Light).Box({50, 50}, {84, 84}, 12);
         c.Cut().Star({50, 50}, 28, 12, 5, 1);
         c.Polygon({{70, 4}, {98, 4}, {98, 32}});
         c.Paint(Shade).Polygon({{68, 8}, {68, 32}, {92, 32}}, 1);
     }},
    {"icon-controller",
     [](Painter& c) {
         c.Paint(Light).Symmetric({{50, 74}, {74, 78}, {88, 66}, {96, 30}, {88, 18}, {78, 22}, {66, 38}, {50, 38}}, 2);
         c.Cut().Box({30, 58}, {20, 6}, 1);
         c.Box({30, 58}, {6, 20}, 1);
         c.Circle({70, 64}, 4.5f);
         c.Circle({70, 50}, 4.5f);
         c.Circle({63, 57}, 4.5f);
         c.Circle({77, 57}, 4.5f);
     }},
    {"icon-firepower", [](Painter& c) { Flame(c, Light, Shade); c.Cut().Polygon({{50, 52}, {60, 36}, {60, 22}, {50, 13}, {40, 20}, {38, 34}}, 1); }},
    {"icon-armor",
     [](Painter& c) {
         ShieldShape(c.Paint(Light));
         // The right half is cut and then filled with Shade, since Shade on Light would not show.
         // Both calls need the same points, or a seam or a leftover would appear.
         c.Cut().Polygon({{50, 84}, {50, 17}, {62, 24}, {72, 36}, {78, 54}, {78, 74}, {64, 77}});
         c.Paint(Shade).Polygon({{50, 84}, {50, 17}, {62, 24}, {72, 36}, {78, 54}, {78, 74}, {64, 77}});
     }},
    {"icon-mobility",
     [](Painter& c) {
         c.Paint(Light).Arc({50, 46}, 33, 10, -150, 60);
         c.Polygon({{94, 62}, {64, 66}, {84, 38}}, 2);
         c.Place({48, 44}, 0.42f, -20);
         Jet(c);
         c.Place();
     }},
    {"icon-speed",
     [](Painter& c) {
         c.Paint(Light).Arc({50, 40}, 38, 10, -112, 112);
         c.Line({50, 40}, {70, 64}, 9);
         c.Circle({50, 40}, 10);
         c.Paint(Shade).Line({22, 40}, {28, 40}, 5);
         c.Line({34, 62}, {38, 57}, 5);
     }},
    {"shard_dart", [](Painter& c) { JetShard(c, Orange, DarkOrange, PaleOrange, "dart"); }},
    {"shard_titan", [](Painter& c) { JetShard(c, Purple, DarkPurple, PalePurple, "titan"); }},
    {"shard_shadow", [](Painter& c) { JetShard(c, Teal, DarkTeal, PaleTeal, "shadow"); }},
    {"shard_delta", [](Painter& c) { JetShard(c, Orange, DarkOrange, PaleOrange, "delta"); }},
    {"shard_ram", [](Painter& c) { JetShard(c, Purple, DarkPurple, PalePurple, "ram"); }},
    {"shard_swallow", [](Painter& c) { JetShard(c, Purple, DarkPurple, PalePurple, "swallow"); }},
    {"shard_sickle", [](Painter& c) { JetShard(c, Purple, DarkPurple, PalePurple, "sickle"); }},
    {"shard_manta", [](Painter& c) { JetShard(c, Teal, DarkTeal, PaleTeal, "manta"); }},
    {"shard_lance", [](Painter& c) { JetShard(c, Purple, DarkPurple, PalePurple, "lance"); }},
    {"shard_dragonfly", [](Painter& c) { JetShard(c, Purple, DarkPurple, PalePurple, "dragonfly"); }},
    {"shard_hammerhead", [](Painter& c) { JetShard(c, Teal, DarkTeal, PaleTeal, "hammerhead"); }},
    {"shard_raven", [](Painter& c) { JetShard(c, Teal, DarkTeal, PaleTeal, "raven"); }},
    {"shard_generic_rare", [](Painter& c) { Shard(c, Orange, DarkOrange, PaleOrange); }},
    {"shard_generic_epic", [](Painter& c) { Shard(c, Purple, DarkPurple, PalePurple); }},
    {"shard_generic_legendary", [](Painter& c) { Shard(c, Teal, DarkTeal, PaleTeal); }},

    // UI
    {"icon-close",
     [](Painter& c) {
         c.Paint(Light).Line({20, 20}, {80, 80}, 15);
         c.Line({20, 80}, {80, 20}, 15);
     }},
    {"icon-arrow-up", [](Painter& c) { Arrow(c, 0); }},
    {"icon-arrow-right", [](Painter& c) { Arrow(c, 90); }},
    {"icon-arrow-down", [](Painter& c) { Arrow(c, 180); }},
    {"icon-arrow-left", [](Painter& c) { Arrow(c, -90); }},
    {"icon-back",
     [](Painter& c) {
         c.Paint(Light).Polygon({{46, 88}, {8, 50}, {46, 12}, {46, 36}, {92, 36}, {92, 64}, {46, 64}}, 1);
     }},
    {"icon-forward",
     [](Painter& c) {
         c.Paint(Light).Polygon({{54, 88}, {92, 50}, {54, 12}, {54, 36}, {8, 36}, {8, 64}, {54, 64}}, 1);
     }},
    {"icon-settings",
     [](Painter& c) {
         Gear(c.Paint(Light), 41, 8);
         c.Cut().Circle({50, 50}, 14);
     }},
    {"icon-check",
     [](Painter& c) {
         c.Paint(Light).Line({18, 48}, {40, 24}, 15);
         c.Line({40, 24}, {84, 76}, 15);
     }},
    {"icon-plus",
     [](Painter& c) {
         c.Paint(Light).Box({50, 50}, {80, 18}, 4);
         c.Box({50, 50}, {18, 80}, 4);
     }},
    {"icon-minus", [](Painter& c) { c.Paint(Light).Box({50, 50}, {80, 18}, 4); }},
    {"icon-play", [](Painter& c) { c.Paint(Light).Polygon({{24, 86}, {86, 50}, {24, 14}}, 4); }},
    {"icon-search",
     [](Painter& c) {
         c.Paint(Light).Ring({42, 58}, 28, 12);
         c.Line({64, 36}, {86, 14}, 15);
     }},
    {"icon-mail",
     [](Painter& c) {
         c.Paint(Light).Box({50, 50}, {88, 62}, 7);
         c.Cut().Line({8, 76}, {50, 44}, 6);
         c.Line({92, 76}, {50, 44}, 6);
     }},
    {"icon-camera",
     [](Painter& c) {
         c.Paint(Light).Box({50, 44}, {88, 62}, 9);
         c.Polygon({{30, 72}, {38, 88}, {62, 88}, {70, 72}}, 1);
         c.Cut().Circle({50, 44}, 21);
         c.Paint(Light).Circle({50, 44}, 13);
     }},
    {"icon-refresh",
     [](Painter& c) {
         // From 60 to 330 degrees a quarter of the circle stays open. The arrowhead sits at the
         // end of the arc, near {34, 78}, and points on clockwise.
         c.Paint(Light).Arc({50, 50}, 32, 11, 60, 330);
         c.Polygon({{32, 92}, {62, 82}, {36, 60}}, 2);
     }},
    {"icon-share",
     [](Painter& c) {
         c.Paint(Light).Line({26, 50}, {74, 78}, 8);
         c.Line({26, 50}, {74, 22}, 8);
         // Naming the type of the first point is enough; the element type of the list is deduced
         // from it.
         for (Vector2 p : {Vector2{26, 50}, {74, 78}, {74, 22}}) c.Circle(p, 15);
     }},
    {"icon-warning",
     [](Painter& c) {
         c.Paint(Light).Symmetric({{50, 90}, {92, 14}, {50, 14}}, 4);
         c.Cut().Line({50, 66}, {50, 42}, 10);
         c.Circle({50, 26}, 6);
     }},
    {"icon-help",
     [](Painter& c) {
         c.Paint(Light).Circle({50, 50}, 46);
         c.Cut().Place({50, 51}, 0.88f);
         QuestionMark(c);
         c.Place();
     }},
    {"icon-edit",
     [](Painter& c) {
         c.Paint(Light).Place({50, 50}, 1, 45);
         c.Box({50, 62}, {24, 52}, 2);
         c.Paint(Shade).Box({50, 95}, {24, 10}, 3);
         c.Paint(Light).Polygon({{38, 32}, {62, 32}, {50, 6}}, 1);
         c.Place();
     }},
    {"icon-gift",
     [](Painter& c) {
         c.Paint(Light).Box({50, 34}, {76, 52}, 3);
         c.Box({50, 66}, {88, 20}, 3);
         c.Ring({36, 84}, 9, 6);
         c.Ring({64, 84}, 9, 6);
         c.Cut().Box({50, 40}, {10, 80});
     }},
    {"icon-map",
     [](Painter& c) {
         c.Paint(Light).Polygon({{8, 78}, {34, 90}, {34, 22}, {8, 10}}, 1);
         c.Paint(Shade).Polygon({{37, 90}, {63, 78}, {63, 10}, {37, 22}}, 1);
         c.Paint(Light).Polygon({{66, 78}, {92, 90}, {92, 22}, {66, 10}}, 1);
     }},
    {"icon-crown",
     [](Painter& c) {
         c.Paint(Gold).Symmetric({{50, 84}, {64, 52}, {92, 72}, {84, 26}, {50, 26}}, 2);
         c.Paint(DarkGold).Box({50, 16}, {72, 10}, 2);
     }},
    {"icon-crown-dark",
     [](Painter& c) {
         // The same points as "icon-crown" in a single dark colour. A change to one has to be made
         // in the other if they are to match.
         c.Paint(Color::Rgb(0x1B2C47)).Symmetric({{50, 84}, {64, 52}, {92, 72}, {84, 26}, {50, 26}}, 2);
         c.Box({50, 16}, {72, 10}, 2);
     }},
    {"icon-energy", [](Painter& c) { Lightning(c.Paint(Gold)); }},
    {"icon-profile",
     [](Painter& c) {
         c.Paint(Light);
         Figure(c, {50, 46}, 1.45f);
     }},
    {"icon-clan",
     [](Painter& c) {
         ShieldShape(c.Paint(Light));
         c.Cut().Star({50, 52}, 26, 11, 5, 1);
     }},
    {"icon-calendar",
     [](Painter& c) {
         c.Paint(Light).Box({50, 46}, {84, 76}, 7);
         c.Line({28, 80}, {28, 94}, 9);
         c.Line({72, 80}, {72, 94}, 9);
         c.Cut().Box({50, 66}, {84, 5});
         for (float y : {48.0f, 28.0f}) {
             for (float x : {28.0f, 50.0f, 72.0f}) c.Box({x, y}, {12, 11}, 2);
         }
     }},
    {"icon-battle",
     [](Painter& c) {
         for (float turn : {-45.0f, 45.0f}) {
             c.Place({50, 50}, 1, turn);
             // Clears a strip 17 wide before the 12 wide blade is drawn, so the second sword
             // passes over the first with a gap of 2.5 on either side. For the first sword there
             // is nothing to erase yet.
             c.Cut().Box({50, 60}, {17, 90});
             // The tip at y 104 stays on the canvas because of the turn: 54 from the centre at 45
             // degrees is about 38 to the side and 38 up.
             c.Paint(Light).Symmetric({{50, 104}, {56, 94}, {56, 28}, {50, 28}});
             c.Box({50, 24}, {32, 8}, 2);
             c.Box({50, 8}, {9, 26}, 3);
         }
         c.Place();
     }},
    {"icon-quest",
     [](Painter& c) {
         c.Paint(Light).Box({50, 48}, {70, 84}, 7);
         c.Cut().Box({56, 66}, {34, 7}, 2);
         c.Box({56, 46}, {34, 7}, 2);
         c.Box({56, 26}, {34, 7}, 2);
         for (float y : {66.0f, 46.0f, 26.0f}) c.Circle({28, y}, 5);
     }},

    {"frame-common", [](Painter& c) { RarityFrame(c, 0x36424F, 0x5E7183, 0x9FB2C4); }},
    {"frame-rare", [](Painter& c) { RarityFrame(c, 0x5A2209, 0xC2541D, 0xFF9A68); }},
    {"frame-epic", [](Painter& c) { RarityFrame(c, 0x37165E, 0x7D37C2, 0xCE93FF); }},
    {"frame-legendary", [](Painter& c) { RarityFrame(c, 0x07403C, 0x1B968C, 0x7AF6EC); }},
    {"frame-diamonds", [](Painter& c) { RarityFrame(c, 0x14386B, 0x2B74C9, 0x6CC1FF); }},
    {"frame-coins", [](Painter& c) { RarityFrame(c, 0x6B3A08, 0xD98A12, 0xFFE08A); }},

    // HUD of a match
    {"icon-ship", [](Painter& c) { Marked(c, Ship); }},
    {"icon-airship", [](Painter& c) { Marked(c, Airship); }},
    {"icon-cargo", [](Painter& c) { Marked(c, CargoPlane); }},
    {"icon-ufo", [](Painter& c) { Marked(c, Saucer); }},
    {"medal-gold", [](Painter& c) { Coin(c, {50, 50}, 44, Gold, DarkGold, PaleGold); }},
    {"medal-silver", [](Painter& c) { Coin(c, {50, 50}, 44, Silver, DarkSilver, Light); }},
    {"medal-bronze", [](Painter& c) { Coin(c, {50, 50}, 44, Bronze, DarkBronze, PaleGold); }},
    {"pin-jet",
     [](Painter& c) {
         c.Paint(Light).Symmetric({{50, 90}, {82, 14}, {50, 30}}, 3);
         AddRim(c, 6);
     }},
    {"pin-dot",
     [](Painter& c) {
         c.Paint(Light).Circle({50, 50}, 34);
         AddRim(c, 8);
     }},
    {"pin-ring",
     [](Painter& c) {
         c.Paint(Light).Ring({50, 50}, 38, 13);
         AddRim(c, 5);
     }},
    {"pin-missile",
     [](Painter& c) {
         c.Paint(Light).Symmetric({{50, 92}, {58, 68}, {58, 9}, {50, 9}}, 2);
         AddRim(c, 6);
     }},
    {"pin-right",
     [](Painter& c) {
         c.Paint(Light).Polygon({{88, 50}, {30, 82}, {44, 50}, {30, 18}}, 2);
         AddRim(c, 6);
     }},
    {"pin-down",
     [](Painter& c) {
         c.Paint(Light).Polygon({{50, 20}, {86, 80}, {14, 80}}, 2);
         AddRim(c, 8);
     }},
    {"icon-signal",
     [](Painter& c) {
         c.Paint(Light);
         // The bars grow by 16 while their centres rise by 8, so their feet stay at y 12: the
         // first goes from 12 to 32, the last from 12 to 80.
         for (int i = 0; i < 4; ++i) c.Box({17 + 22 * float(i), 22 + 8 * float(i)}, {14, 20 + 16 * float(i)}, 2);
     }},
    {"reticle",
     [](Painter& c) {
         c.Paint(Light);
         for (int i = 0; i < 4; ++i) {
             // One bracket in the upper left corner is repeated by quarter turns. Place replaces
             // the former placement instead of adding to it, so the angle counts from zero.
             c.Place({50, 50}, 1, 90 * float(i));
             c.Line({10, 90}, {32, 90}, 6);
             c.Line({10, 90}, {10, 68}, 6);
         }
         c.Place();
         AddRim(c, 3);
     }},
    {"reticle-locked",
     [](Painter& c) {
         c.Paint(Light);
         // Three marks: four would turn against the brackets of "reticle" and form the arms of a hooked cross.
         for (int i = 0; i < 3; ++i) {
             c.Place({50, 50}, 1, 120 * float(i));
             c.Polygon({{50, 76}, {58, 91}, {42, 91}}, 1);
         }
         c.Place().Ring({50, 50}, 42, 5);
         AddRim(c, 2);
     }},
    {"crosshair",
     [](Painter& c) {
         Crosshair(c, 30);
         AddRim(c, 3);
     }},
    {"crosshair-hit",
     [](Painter& c) {
         Crosshair(c, 30);
         for (int i = 0; i < 4; ++i) {
             // The red marks lie on the diagonals, between the white ones, from 14 to 34 around
             // the centre. The rim comes last and goes around both.
             c.Place({50, 50}, 1, 45 + 90 * float(i)).Paint(Red);
             c.Line({50, 64}, {50, 84}, 8);
         }
         c.Place();
         AddRim(c, 3);
     }},
    {"hit-marks",
     [](Painter& c) {
         c.Paint(Light);
         for (int i = 0; i < 4; ++i) {
             c.Place({50, 50}, 1, 45 + 90 * float(i));
             c.Line({50, 80}, {50, 95}, 5);
         }
         c.Place();
         AddRim(c, 2);
     }},
    {"stick-base",
     [](Painter& c) {
         c.Paint(Light.WithAlpha(0.18f)).Circle({50, 50}, 48);
         c.Paint(Shade).Ring({50, 50}, 46, 3);
         for (int i = 0; i < 4; ++i) {
             c.Place({50, 50}, 1, 90 * float(i));
             c.Polygon({{50, 90}, {57, 82}, {43, 82}}, 1);
         }
         c.Place();
     }},
    {"stick-knob",
     [](Painter& c) {
         c.Paint(Light.WithAlpha(0.8f)).Circle({50, 50}, 44);
         c.Cut().Ring({50, 50}, 30, 4);
     }},
    // One box for each life. The HUD clips the picture between the boxes.
    {"hud-lives",
     [](Painter& c) {
         // The gaps lie at 21 to 27, 47 to 52 and 72 to 77, so quarter lines at 25, 50 and 75 fall
         // between boxes. The boxes have to keep clear of these lines for a clip in quarters to
         // show whole boxes.
         for (float left : {1.0f, 27.0f, 52.0f, 77.0f}) c.Paint(Light).Box({left + 10, 50}, {20, 60});
     }},

    // Weapons and other equipment
    {"missile_default", DrawMissile},
    {"missile_fast",
     [](Painter& c) {
         DrawMissile(c);
         // Uses the turn of the missile again, so the lines run along its flight, to the left and
         // right of its tail.
         c.Place({50, 50}, 1, 45).Paint(Light).Line({34, 34}, {34, 4}, 5);
         c.Line({66, 34}, {66, 4}, 5);
         c.Place();
     }},
    {"missile_strong",
     [](Painter& c) {
         c.Place({50, 50}, 0.98f, 45).Paint(Shade).Symmetric({{50, 50}, {80, 34}, {80, 4}, {50, 12}});
         c.Paint(Light).Symmetric({{50, 98}, {62, 86}, {68, 70}, {68, 12}, {50, 12}});
         c.Cut().Box({50, 58}, {40, 6});
         c.Place();
     }},
    {"missile_tracking",
     [](Painter& c) {
         c.Place({38, 38}, 0.74f, 45);
         Missile(c);
         c.Within({76, 76}, 0.46f, 0, [](Painter& in) { Crosshair(in, 30); });
     }},
    {"missile_cluster",
     [](Painter& c) {
         // Moves the missile to the lower left, which frees the upper right for the dots. Their
         // points mirror each other at the diagonal, the line of flight: {56, 79} belongs to {79,
         // 56}.
         c.Place({36, 36}, 0.7f, 45);
         Missile(c);
         c.Place().Paint(Light);
         for (Vector2 p : {Vector2{56, 79}, {74, 74}, {79, 56}, {69, 95}, {91, 91}, {95, 69}}) c.Circle(p, 6);
     }},
    {"missile_auto_aim",
     [](Painter& c) {
         c.Place({50, 50}, 0.62f, 45);
         Missile(c);
         c.Place();
         for (int i = 0; i < 4; ++i) {
             c.Place({50, 50}, 1, 90 * float(i)).Paint(Light);
             c.Line({8, 92}, {26, 92}, 6);
             c.Line({8, 92}, {8, 74}, 6);
         }
         c.Place();
     }},
    {"missile_radar_jammer",
     [](Painter& c) {
         c.Place({36, 36}, 0.7f, 45);
         Missile(c);
         // The waves span -10 to 100 degrees, centred on 45, the direction in which the missile
         // flies. Radii grow by 12 with a width of 6, so gaps and waves are equally wide.
         c.Place().Paint(Light).Arc({60, 60}, 14, 6, -10, 100);
         c.Arc({60, 60}, 26, 6, -10, 100);
         c.Arc({60, 60}, 38, 6, -10, 100);
     }},
    {"missile_long_range",
     [](Painter& c) {
         c.Place({56, 56}, 0.84f, 45);
         Missile(c);
         c.Place().Paint(Light);
         for (float at : {6.0f, 16.0f, 26.0f}) c.Circle({at, at}, 4);
     }},
    {"missile_rapid_fire",
     [](Painter& c) {
         for (float off : {-24.0f, 0.0f, 24.0f}) {
             // Adding to x what is taken from y shifts the missiles across their line of flight,
             // so they fly abreast, about 34 apart.
             c.Place({50 + off, 50 - off}, 0.72f, 45);
             Missile(c);
         }
         c.Place();
     }},
    {"flare",
     [](Painter& c) {
         for (float turn : {-50.0f, 0.0f, 50.0f}) {
             c.Place({50, 60}, 0.62f, turn);
             c.Paint(Shade).Line({50, 40}, {50, 78}, 7);
             c.Paint(Light).Star({50, 96}, 22, 9, 8, 1);
         }
         c.Place({50, 26}, 0.42f).Paint(Light);
         Jet(c);
         c.Place();
     }},
    {"chaff",
     [](Painter& c) {
         for (int i = 0; i < 22; ++i) {
             // A turn of 137.5 degrees per step, the golden angle, keeps strips from lining up,
             // and the square root spreads them evenly over the area. The last one, i = 21, lies 9
             // * sqrt(21.6) = 41.8 from the centre, so its 12 long strip stays on the canvas.
             float turn = float(i) * 137.5f, out = 9 * std::sqrt(float(i) + 0.6f);
             // Sine goes to x and cosine to y, so that 0 degrees is up and angles grow clockwise,
             // as with Place.
             Vector2 at{50 + out * Stable::Sin(turn * DegreesToRadians), 50 + out * Stable::Cos(turn * DegreesToRadians)};
             c.Place(at, 1, turn * 1.7f).Paint(i % 3 ? Light : Shade).Box({50, 50}, {4, 12});
         }
         c.Place();
     }},
    {"heal",
     [](Painter& c) {
         c.Paint(Green).Box({50, 50}, {86, 30}, 6);
         c.Box({50, 50}, {30, 86}, 6);
     }},
    {"damage",
     [](Painter& c) {
         c.Paint(Red).Star({50, 50}, 47, 24, 9, 1);
         c.Paint(Light).Star({50, 50}, 24, 12, 9, 1);
     }},
    {"shield",
     [](Painter& c) {
         ShieldShape(c.Paint(DarkBlue));
         // The second shield is scaled to 0.78 around the centre, which leaves the dark one as a
         // border.
         c.Place({50, 50}, 0.78f).Paint(Blue);
         ShieldShape(c);
         c.Place();
     }},
    {"energy",
     [](Painter& c) {
         FuelPump(c, Gold);
         // A sign for "endless"
         c.Cut().Circle({32, 34}, 9.5f);
         // The holes have centres 16 apart and radii of 9.5, so they overlap and form a lying
         // eight. The dots of radius 4 then fill its loops.
         c.Circle({48, 34}, 9.5f);
         c.Paint(Gold).Circle({32, 34}, 4);
         c.Circle({48, 34}, 4);
     }},

    // Parts of an aircraft
    {"weapons",
     [](Painter& c) {
         c.Place({34, 50}, 0.95f);
         Missile(c);
         c.Place({72, 50}, 0.95f);
         Bullet(c);
         c.Place();
     }},
    {"wings",
     [](Painter& c) {
         // The part that gives the name is Light and the rest of the aircraft Shade; "fuselage"
         // swaps the two.
         c.Paint(Shade).Symmetric({{50, 95}, {56, 78}, {56, 12}, {50, 12}});
         c.Paint(Light).Symmetric({{58, 66}, {95, 36}, {95, 26}, {58, 34}});
     }},
    {"fuselage",
     [](Painter& c) {
         c.Paint(Shade).Symmetric({{54, 60}, {92, 36}, {92, 29}, {54, 38}});
         c.Paint(Light).Symmetric({{50, 97}, {56, 84}, {61, 64}, {60, 8}, {50, 8}});
     }},
    {"cockpit",
     [](Painter& c) {
         c.Paint(Light).Polygon({{4, 40}, {96, 44}, {96, 22}, {30, 22}}, 1);
         c.Paint(Shade).Polygon({{24, 46}, {42, 72}, {62, 74}, {86, 48}}, 3);
         c.Paint(Light).Line({48, 46}, {52, 74}, 4);
     }},
    {"turbo",
     [](Painter& c) {
         c.Paint(Light).Ring({50, 50}, 40, 9);
         for (int i = 0; i < 7; ++i) {
             // Seven blades, 360 / 7 = 51.4 degrees apart. They start 6 from the centre, and the
             // hub of radius 10 drawn afterwards covers their roots.
             c.Place({50, 50}, 1, 360 * float(i) / 7);
             c.Polygon({{48, 56}, {44, 82}, {56, 84}, {62, 78}, {54, 56}});
         }
         c.Place().Circle({50, 50}, 10);
     }},

    // Game modes
    {"payload",
     [](Painter& c) {
         c.Place({50, 36}, 0.95f);
         Ship(c);
         // Ship picks its own colours but Jet does not, so Paint is called for the jet. Turned by
         // 180 degrees, it has its nose down towards the ship.
         c.Place({50, 84}, 0.28f, 180).Paint(Light);
         Jet(c);
         c.Place();
     }},
    {"skirmish",
     [](Painter& c) {
         for (Vector2 p : {Vector2{50, 70}, {26, 32}, {74, 32}}) {
             c.Place(p, 0.52f);
             Ship(c);
         }
         c.Place();
     }},
    {"deathmatch",
     [](Painter& c) {
         // The headings 28 and 208 are half a turn apart and the places mirror each other at the
         // centre, so the jets seem to circle one another.
         c.Place({30, 56}, 0.58f, 28).Paint(Light);
         Jet(c);
         c.Place({70, 44}, 0.58f, 208).Paint(Shade);
         Jet(c);
         c.Place();
     }},
    {"freeForAll",
     [](Painter& c) {
         for (int i = 0; i < 4; ++i) {
             c.Place({50, 50}, 1, 90 * float(i) + 45);
             c.Paint(i % 2 ? Shade : Light).Symmetric({{50, 64}, {54, 74}, {68, 84}, {68, 89}, {54, 86}, {50, 98}});
         }
         c.Place().Paint(Light).Circle({50, 50}, 6);
     }},
};

// Single-coloured pictures: none of these functions calls Paint, so the caller sets the colour.
// For that reason a cut has to come last, as in Skull and "gear", because there is no way back to
// the caller's colour. The name "wings" also exists in All with another drawing, so a name alone
// does not tell which table is meant.
constexpr Icon Emblems[] = {
    {"star", [](Painter& c) { c.Star({50, 48}, 46, 19, 5, 1); }},
    {"jet", Jet},
    {"skull", Skull},
    {"lightning", Lightning},
    {"crown", [](Painter& c) { c.Symmetric({{50, 84}, {64, 50}, {92, 74}, {84, 18}, {50, 18}}, 2); }},
    {"wings",
     [](Painter& c) {
         for (float side : {-1.0f, 1.0f}) {
             auto at = [side](float x, float y) { return Vector2{50 + side * x, y}; };
             c.Polygon({at(4, 66), at(47, 84), at(44, 68), at(4, 52)});
             c.Polygon({at(4, 48), at(42, 64), at(36, 50), at(4, 36)});
             c.Polygon({at(4, 32), at(33, 46), at(24, 32), at(4, 20)});
         }
     }},
    {"target",
     [](Painter& c) {
         c.Ring({50, 50}, 40, 9);
         c.Ring({50, 50}, 21, 9);
         c.Circle({50, 50}, 7);
     }},
    {"flame",
     [](Painter& c) {
         // The outer outline of Flame, repeated because Flame picks its own paint. A change there
         // does not reach this emblem.
         c.Polygon({{52, 96},
                    {66, 74},
                    {70, 60},
                    {78, 68},
                    {84, 46},
                    {78, 22},
                    {62, 7},
                    {40, 7},
                    {22, 20},
                    {16, 42},
                    {24, 60},
                    {34, 52},
                    {40, 70}},
                   1);
     }},
    {"anchor",
     [](Painter& c) {
         c.Ring({50, 84}, 9, 7);
         c.Line({50, 76}, {50, 14}, 9);
         c.Line({32, 62}, {68, 62}, 8);
         // Runs from 95 to 265 degrees, the lower half, and the two triangles after it form the
         // flukes at its ends.
         c.Arc({50, 44}, 32, 9, 95, 265);
         c.Polygon({{8, 48}, {28, 48}, {14, 28}}, 1);
         c.Polygon({{92, 48}, {72, 48}, {86, 28}}, 1);
     }},
    {"sword",
     [](Painter& c) {
         c.Symmetric({{50, 98}, {57, 86}, {57, 32}, {50, 32}});
         c.Box({50, 28}, {40, 9}, 2);
         c.Box({50, 12}, {10, 22}, 4);
     }},
    {"moon",
     [](Painter& c) {
         // The crescent is traced as one outline instead of cutting a disc out of another. So the
         // caller's colour is still set when the star follows.
         c.Polygon({{58, 94},
                    {38, 92},
                    {18, 76},
                    {10, 50},
                    {18, 24},
                    {38, 8},
                    {62, 6},
                    {82, 18},
                    {62, 16},
                    {44, 28},
                    {36, 50},
                    {42, 74}},
                   1);
         c.Star({72, 60}, 17, 7, 5);
     }},
    {"sun",
     [](Painter& c) {
         c.Circle({50, 50}, 22);
         for (int i = 0; i < 8; ++i) {
             c.Place({50, 50}, 1, 45 * float(i));
             // The rays start 28 from the centre and the disc ends at 22, which leaves a gap of 6.
             c.Polygon({{50, 96}, {57, 78}, {43, 78}});
         }
         c.Place();
     }},
    {"paw",
     [](Painter& c) {
         c.Symmetric({{50, 52}, {66, 46}, {78, 28}, {70, 14}, {50, 18}}, 4);
         for (Vector2 p : {Vector2{18, 54}, {36, 76}, {64, 76}, {82, 54}}) c.Circle(p, 11);
     }},
    {"diamond", [](Painter& c) { c.Symmetric({{50, 96}, {84, 50}, {50, 4}}); }},
    {"chevrons",
     [](Painter& c) {
         for (float y : {0.0f, 26.0f, 52.0f}) c.Symmetric({{50, 92 - y}, {90, 62 - y}, {90, 46 - y}, {50, 76 - y}});
     }},
    {"eagle",
     [](Painter& c) {
         c.Symmetric({{50, 78}, {60, 72}, {95, 88}, {92, 66}, {84, 50}, {70, 40}, {62, 38}, {66, 12}, {50, 22}});
         c.Polygon({{50, 78}, {44, 92}, {58, 92}, {68, 84}, {56, 82}});
     }},
    {"bomb",
     [](Painter& c) {
         c.Circle({46, 40}, 34);
         c.Place({66, 72}, 1, 45).Box({50, 50}, {20, 16}, 2);
         // The neck needed a turn, the fuse does not, so the placement is reset. The fuse starts
         // at -90 degrees, which is {70, 70} on the neck, and ends near the spark.
         c.Place().Arc({80, 70}, 10, 5, -90, 60);
         c.Star({92, 76}, 10, 4, 6);
     }},
    {"clover",
     [](Painter& c) {
         for (Vector2 p : {Vector2{34, 64}, {66, 64}, {34, 38}, {66, 38}}) c.Circle(p, 19);
         c.Line({50, 50}, {60, 6}, 7);
     }},
    {"gear",
     [](Painter& c) {
         Gear(c, 41, 8);
         c.Cut().Circle({50, 50}, 15);
     }},
    {"rocket", [](Painter& c) { c.Symmetric({{50, 97}, {62, 78}, {64, 44}, {84, 26}, {84, 8}, {62, 20}, {50, 20}}); }},
    {"heart",
     [](Painter& c) {
         c.Circle({31, 64}, 22);
         c.Circle({69, 64}, 22);
         c.Symmetric({{50, 70}, {86, 52}, {50, 10}}, 2);
     }},
    {"spade",
     [](Painter& c) {
         c.Circle({30, 40}, 21);
         c.Circle({70, 40}, 21);
         c.Symmetric({{50, 94}, {86, 50}, {50, 34}}, 2);
         c.Symmetric({{50, 40}, {66, 6}, {50, 6}});
     }},
    {"propeller",
     [](Painter& c) {
         for (int i = 0; i < 3; ++i) {
             c.Place({50, 50}, 1, 120 * float(i));
             // The blade is lopsided, which suggests rotation, and the hub drawn last covers where
             // the blades meet.
             c.Polygon({{47, 50}, {42, 90}, {50, 97}, {60, 88}, {53, 50}});
         }
         c.Place().Circle({50, 50}, 11);
     }},
    {"teeth",
     [](Painter& c) {
         c.Polygon({{4, 70}, {96, 84}, {96, 62}, {84, 76}, {74, 58}, {62, 73}, {52, 54}, {40, 69}, {30, 52}, {18, 66}});
         c.Polygon({{4, 34}, {96, 18}, {96, 44}, {84, 27}, {74, 46}, {62, 30}, {52, 49}, {40, 33}, {30, 50}, {18, 36}});
     }},
};

}  // namespace

std::span<const Icon> Icons() {
    // The span refers to the static table, so it stays valid for the whole program and copies
    // nothing.
    return All;
}

std::span<const Icon> Symbols() {
    return Emblems;
}

}  // namespace Art
