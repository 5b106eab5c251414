/*
 * Draws the background of a radar in layers, from the ground up to the camera's cone. SetContent
 * and Show store what to draw and request a redraw, and OnDraw then paints around the middle of
 * the area, with y pointing up. Place converts map metres to these units for each layer, while
 * TextureAt goes the opposite way to find what the ground reads from the texture.
 */
#include "match/hud/radar/RadarMap.h"

#include <array>

#include "engine/render/Texture.h"
#include "engine/ui/Brush.h"

namespace Stratolance::Match {

using Engine::Color;
using Engine::Vector2;

namespace {
const Engine::RegisterComponents<RadarMap> registered;

// Has to stay even, because the round ground takes two segments per slice.
constexpr int Segments = 48;

// Positive degrees turn counter-clockwise: {1, 0} turned by 90 becomes {0, 1}.
Vector2 Turned(Vector2 v, float degrees) {
    const float angle = degrees * Engine::DegreesToRadians, cosine = std::cos(angle), sine = std::sin(angle);
    return {v.x * cosine - v.y * sine, v.x * sine + v.y * cosine};
}

/// Returns a point on the unit circle, clockwise from the top.
Vector2 OnCircle(float degrees) {
    const float angle = degrees * Engine::DegreesToRadians;
    return {std::sin(angle), std::cos(angle)};
}
}  // namespace

void RadarMap::Describe(Engine::Fields& fields) {
    Graphic::Describe(fields);
    fields("groundColor", groundColor)("lineColor", lineColor)("coneColor", coneColor)("zoneColor", zoneColor);
    fields("pathColor", pathColor);
}

void RadarMap::SetContent(Content value) {
    content = std::move(value);
    Redraw();
}

void RadarMap::Show(const View& value) {
    // RadarSystem calls this in each late frame, so an unchanged view must not cost a redraw.
    if (view == value) return;
    view = value;
    Redraw();
}

Vector2 RadarMap::Place(Vector2 onMap) const {
    // With the middle at (100, 0), a scale of 0.1 and no turn, the map point (300, 0) lands 20
    // units to the right.
    return Turned((onMap - view.middle) * view.scale, view.turn);
}

Vector2 RadarMap::TextureAt(Vector2 place) const {
    // Undoes Place in reverse order: first the turn, then the scale, then the middle. The
    // content's offset ends up at (0.5, 0.5) in the texture, and a point half a size east of it at
    // x = 1.
    const Vector2 onMap = view.middle + Turned(place, -view.turn) / view.scale;
    return (onMap - content.offset) / content.size + Vector2{0.5f, 0.5f};
}

void RadarMap::OnDraw(Engine::Brush& brush) {
    // Without a texture nothing is drawn, not even the grid or the cone.
    if (!content.texture) return;
    const float radius = std::min(brush.Area().width, brush.Area().height) / 2;
    DrawGround(brush, radius);
    DrawGrid(brush, radius);
    DrawZone(brush, radius);
    DrawShipPaths(brush, radius);
    DrawCone(brush, radius);
}

bool RadarMap::Holds(Vector2 place, float radius) const {
    // At a radius of 100, the point (80, 80) is about 113 away from the middle, so a round radar
    // leaves it out, but a square one holds it.
    return content.round ? Length(place) <= radius : std::max(std::abs(place.x), std::abs(place.y)) <= radius;
}

void RadarMap::DrawGround(Engine::Brush& brush, float radius) const {
    const Vector2 way = view.middle - content.offset;
    // Farthest distance along one axis, in metres, from the texture's centre to what the radar
    // shows. For a texture of 1000 m, a middle 450 m off centre, a radius of 100 units and a scale
    // of 0.1, this is 450 + 1000, far more than 501, so the plain ground is needed too. The spare
    // metre absorbs rounding when the map just fits.
    const float reach = std::max(std::abs(way.x), std::abs(way.y)) + radius / view.scale;
    if (reach <= content.size / 2 + 1) return DrawGround(brush, radius, false);
    // Beyond the edges of the texture, the ground continues in the colour of its corner.
    DrawGround(brush, radius, true);
    // The sides of the texture turn with the map, so the limits are measured along its turned
    // axes. The textured ground is then drawn over the plain one, but only inside these four
    // limits.
    const Vector2 right = Turned({1, 0}, view.turn), up = Turned({0, 1}, view.turn), middle = Place(content.offset);
    const float half = content.size / 2 * view.scale;
    const Engine::Brush::HalfPlane sides[] = {{right, Dot(right, middle) - half},
                                              {-right, -Dot(right, middle) - half},
                                              {up, Dot(up, middle) - half},
                                              {-up, -Dot(up, middle) - half}};
    brush.DrawWithin(sides, [&](Engine::Brush& within) { DrawGround(within, radius, false); });
}

void RadarMap::DrawGround(Engine::Brush& brush, float radius, bool plain) const {
    constexpr Vector2 InCorner{0.004f, 0.004f};
    std::array<Color, 4> colors;
    colors.fill(groundColor);
    auto draw = [&](std::array<Vector2, 4> corners) {
        std::array<Vector2, 4> reads;
        // If plain, all corners read the same point, which gives the quad a single colour.
        for (size_t i = 0; i < corners.size(); ++i) reads[i] = plain ? InCorner : TextureAt(corners[i]);
        brush.Quad(corners, reads, colors, content.texture);
    };
    if (!content.round)
        return draw({Vector2{-radius, -radius}, {-radius, radius}, {radius, radius}, {radius, -radius}});
    // Slices that cover two segments of the circle each
    constexpr float Step = 360.0f / Segments;
    // Each quad joins the middle with three points on the rim. A segment is 7.5 degrees, so the
    // first slice spans 0 to 15 degrees and the last one ends at 360, which closes the circle.
    for (int i = 0; i < Segments; i += 2) {
        draw({Vector2{}, OnCircle(Step * float(i)) * radius, OnCircle(Step * float(i + 1)) * radius,
              OnCircle(Step * float(i + 2)) * radius});
    }
}

void RadarMap::DrawGrid(Engine::Brush& brush, float radius) const {
    const Color frame = lineColor.WithAlpha(0.5f);
    constexpr float Width = 4;
    if (!content.round) {
        constexpr int Fields = 4;
        for (int i = 0; i <= Fields; ++i) {
            const bool edge = i == 0 || i == Fields;
            // At a radius of 100, the lines stand at -100, -50, 0, 50 and 100. The outermost two
            // form the frame.
            const float at = radius * (2 * float(i) / Fields - 1), width = edge ? Width : 1.5f;
            const Color color = edge ? frame : lineColor;
            brush.Line({at, -radius}, {at, radius}, width, color);
            brush.Line({-radius, at}, {radius, at}, width, color);
        }
        return;
    }
    brush.Ring({}, radius / 2, 1.5f, lineColor);
    brush.Ring({}, radius, Width, frame);
    // Short marks at the rim for the four compass directions. They turn with the map, unlike the
    // rings, which look the same at any angle.
    for (float degrees : {0.0f, 90.0f, 180.0f, 270.0f}) {
        const Vector2 way = Turned(OnCircle(degrees), view.turn);
        brush.Line(way * (radius * 0.92f), way * radius, 2.5f, lineColor.WithAlpha(0.8f));
    }
}

void RadarMap::DrawZone(Engine::Brush& brush, float radius) const {
    if (content.battleZoneRadius <= 0) return;
    constexpr int Pieces = Segments * 2;
    Vector2 before = Place(OnCircle(0) * content.battleZoneRadius);
    for (int i = 1; i <= Pieces; ++i) {
        const Vector2 here = Place(OnCircle(360.0f * float(i) / Pieces) * content.battleZoneRadius);
        // There is no clipping here: a piece is drawn only if both of its ends are on the radar.
        // Short pieces keep the gap at the edge small.
        if (Holds(before, radius) && Holds(here, radius)) brush.Line(before, here, 3, zoneColor);
        before = here;
    }
}

void RadarMap::DrawShipPaths(Engine::Brush& brush, float radius) const {
    constexpr int Dots = 48;
    constexpr float DotRadius = 2;
    for (const Engine::Ref<Ship>& ship : ships) {
        if (!ship || ship->AlivePartCount() == 0 || ship->followPath->GetPathPoints().empty()) continue;
        const float travelled = Engine::Clamp01(ship->followPath->PathPercentage());
        // Rounding up starts at the first dot that the ship hasn't passed: at 0.51 of the path,
        // 24.48 becomes dot 25. The dot at the end of the path is included.
        for (int dot = int(std::ceil(travelled * Dots)); dot <= Dots; ++dot) {
            const Engine::Vector3 point = ship->followPath->GetPointAtTime(float(dot) / Dots);
            const Vector2 place = Place({point.x, point.z});
            // The smaller radius keeps the whole dot inside, not just its centre.
            if (Holds(place, radius - DotRadius)) brush.Disc(place, DotRadius, pathColor);
        }
    }
}

void RadarMap::DrawCone(Engine::Brush& brush, float radius) const {
    // On a radar centred on the camera this is (0, 0), and the cone spans the full radius. On the
    // full map the eye can be near the edge, where the cone still keeps 30 percent of the radius.
    const Vector2 eye = Place(view.eye);
    // The cone ends at the radar's edge.
    const float reach = std::max(radius - Length(eye), radius * 0.3f);
    const Color clear = coneColor.WithAlpha(0);
    const std::array<Vector2, 4> noTexture{};
    // Only the corner at the eye has colour, so the cone fades out towards its far side.
    const std::array<Color, 4> colors{coneColor, clear, clear, clear};
    // Heading is clockwise and turn counter-clockwise, so the difference is the direction on the
    // screen. If the map turns with the camera, both are equal and the cone points up.
    const float heading = view.heading - view.turn, half = std::min(view.fieldOfView, 90.0f);
    brush.Quad(std::array{eye, eye + OnCircle(heading - half) * reach, eye + OnCircle(heading) * reach,
                          eye + OnCircle(heading + half) * reach},
               noTexture, colors, nullptr);
}

}  // namespace Stratolance::Match
