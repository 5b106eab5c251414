/*
 * Draws a page's text, lines, shapes and images with an engine brush. Page coordinates are pixels
 * with y growing downwards, while the brush has y growing upwards, so PlaceOf and AreaOf convert
 * each position. Rectangles and images are cut to the clip area by computing the visible part.
 * Text, slanted lines and polygons go through Draw, which has the brush clip them if needed.
 * Gradients are computed by Shades at the corners of each quad.
 */
#include "libs/html/ui/PageGraphics.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "libs/html/ui/PageFont.h"
#include "libs/html/ui/PageImage.h"

namespace Html {
namespace {

// The mask removes the alpha bits, which are passed separately as a fraction: 51 becomes 0.2.
Engine::Color ColorOf(RColor color) {
    return Engine::Color::Rgb(uint32_t(color.Value()) & 0xFFFFFF, float(color.A()) / 255);
}

// Needs at least one corner. Starting at that corner, and not at an empty rectangle, keeps the
// point (0, 0) out of the extent.
RRect ExtentOf(std::span<const RPoint> corners) {
    RRect extent{corners[0].x, corners[0].y, 0, 0};
    for (const RPoint& corner : corners) extent = RRect::Union(extent, {corner.x, corner.y, 0, 0});
    return extent;
}

/// Computes the colours of a gradient in the area that it fills.
class Shades {
public:
    // Turns the angle into a direction and finds how far the area reaches along it. At 0 degrees
    // the colours run from left to right, at 90 degrees from top to bottom. In an area from x = 0
    // to 100 at 0 degrees, a point at x = 25 gets a quarter of the way to the end colour.
    Shades(const RBrush& filling, const RRect& area) : from(ColorOf(filling.color)), to(ColorOf(filling.end)) {
        const double angle = filling.angle * std::numbers::pi / 180;
        along = {std::cos(angle), std::sin(angle)};
        const RPoint corners[] = {{area.Left(), area.Top()},
                                  {area.Right(), area.Top()},
                                  {area.Left(), area.Bottom()},
                                  {area.Right(), area.Bottom()}};
        for (const RPoint& corner : corners) {
            begin = std::min(begin, Along(corner));
            end = std::max(end, Along(corner));
        }
    }
    Engine::Color At(RPoint point) const {
        // An area without extent along the gradient has the start colour, which avoids a division
        // by zero.
        return end > begin ? Lerp(from, to, float((Along(point) - begin) / (end - begin))) : from;
    }

private:
    double Along(RPoint point) const { return point.x * along.x + point.y * along.y; }

    Engine::Color from, to;
    RPoint along;
    double begin = std::numeric_limits<double>::max(), end = std::numeric_limits<double>::lowest();
};

}  // namespace

PageGraphics::PageGraphics(Engine::Brush& brush, float unit)
    : RGraphics({0, 0, brush.Area().width / unit, brush.Area().height / unit}), brush(brush), unit(unit) {}

// Measures y down from the top of the brush's area. With a left edge of 10, a top of 500 and a
// unit of 2, the point (5, 20) is placed at (20, 460).
Engine::Vector2 PageGraphics::PlaceOf(RPoint point) const {
    return {brush.Area().x + float(point.x) * unit, brush.Area().Top() - float(point.y) * unit};
}

Engine::Rect PageGraphics::AreaOf(const RRect& rectangle) const {
    // The bottom left corner is the origin of a brush rectangle, because y grows upwards there.
    const Engine::Vector2 corner = PlaceOf({rectangle.x, rectangle.Bottom()});
    return {corner.x, corner.y, float(rectangle.width) * unit, float(rectangle.height) * unit};
}

// Draws directly if everything is visible, with clipping if a part is, and otherwise not at all.
void PageGraphics::Draw(const RRect& extent, const std::function<void(Engine::Brush&)>& draw) {
    if (GetClip().Contains(extent)) return draw(brush);
    if (GetClip().IntersectsWith(extent)) brush.DrawWithin(AreaOf(GetClip()), draw);
}

void PageGraphics::DrawString(std::string_view text, const RFont& font, RColor color, RPoint point, bool rightToLeft) {
    // This invisible mark sets the direction of the text, on which the position of brackets and signs at the ends of a
    // word depends.
    const std::string mark = rightToLeft ? "\u200F" : "";
    // The mark is part of the text that LayOut caches, so both directions of a word have separate
    // entries. The reference must be used before the next call of LayOut.
    const Engine::TextLayout& layout = static_cast<const PageFont&>(font).LayOut(mark + std::string(text) + mark, unit);
    const Engine::Vector2 size = layout.Size();
    // The layout was made in brush units, so its size is divided by the unit to get page pixels.
    Draw({point.x, point.y, size.x / unit, size.y / unit},
         [&](Engine::Brush& clipped) { clipped.Draw(PlaceOf(point), layout, ColorOf(color)); });
}

void PageGraphics::DrawLine(const RPen& pen, RPoint from, RPoint to) {
    const bool level = from.y == to.y, upright = from.x == to.x;
    if (!level && !upright) {
        RRect extent = ExtentOf(std::array{from, to});
        // A slanted line extends beyond its end points by up to its width, so the extent is
        // enlarged before it is compared with the clip area.
        extent.Inflate(pen.width, pen.width);
        return Draw(extent, [&](Engine::Brush& clipped) {
            clipped.Line(PlaceOf(from), PlaceOf(to), float(pen.width) * unit, ColorOf(pen.color));
        });
    }
    RRect line = ExtentOf(std::array{from, to});
    // Level and upright lines become rectangles centred on the line. A level line at y = 10 with
    // width 3 covers 8.5 to 11.5.
    line.Inflate(level ? 0 : pen.width / 2, level ? pen.width / 2 : 0);
    // The number of dashes is limited across all lines drawn with this object. Once it is used up,
    // further lines are drawn solid.
    if (pen.dashStyle == RDashStyle::Solid || dashesLeft <= 0) return DrawRectangle(pen.color, line);

    constexpr double DashLength = 3;
    // Gaps are as long as the pen is wide, but at least 1, so that the loop below advances even
    // with a very thin pen. A dashed pen of width 2 has dashes of 6 and gaps of 2.
    const double gap = std::max(pen.width, 1.0), dash = pen.dashStyle == RDashStyle::Dot ? gap : gap * DashLength;
    const RRect visible = RRect::Intersect(line, GetClip());
    const double start = level ? line.x : line.y, end = level ? visible.Right() : visible.Bottom();
    // Starts at the last dash that begins at or before the visible part, so hidden dashes cost
    // nothing and the pattern stays in place. With dashes every 8 pixels from 0 and a visible part
    // from 20, it starts at 16.
    double place = start + std::floor(((level ? visible.x : visible.y) - start) / (dash + gap)) * (dash + gap);
    for (; place < end; place += dash + gap, --dashesLeft) {
        const double length = std::min(dash, end - place);
        DrawRectangle(pen.color,
                      level ? RRect{place, line.y, length, line.height} : RRect{line.x, place, line.width, length});
    }
}

void PageGraphics::DrawRectangle(const RBrush& filling, const RRect& rectangle) {
    const RRect shown = RRect::Intersect(rectangle, GetClip());
    if (shown.IsEmpty()) return;
    if (filling.color == filling.end) return brush.Fill(AreaOf(shown), ColorOf(filling.color));
    const RPoint corners[] = {{shown.Left(), shown.Bottom()},
                              {shown.Left(), shown.Top()},
                              {shown.Right(), shown.Top()},
                              {shown.Right(), shown.Bottom()}};
    // Uses the whole rectangle and not the visible part, so the gradient doesn't shift when the
    // rectangle is partly hidden.
    const Shades shades(filling, rectangle);
    Engine::Vector2 places[4];
    Engine::Color colors[4];
    for (size_t i = 0; i < 4; ++i) {
        places[i] = PlaceOf(corners[i]);
        colors[i] = shades.At(corners[i]);
    }
    const Engine::Vector2 uv[4] = {};
    brush.Quad(places, uv, colors, nullptr);
}

void PageGraphics::DrawPolygon(const RBrush& filling, std::span<const RPoint> corners) {
    // Fewer than three corners enclose no area. This also protects ExtentOf from an empty list.
    if (corners.size() < 3) return;
    const RRect extent = ExtentOf(corners);
    const Shades shades(filling, extent);
    Draw(extent, [&](Engine::Brush& clipped) {
        const Engine::Vector2 uv[4] = {};
        // Splits the polygon into quads that share its first corner. The last one may be a triangle.
        for (size_t i = 1; i + 1 < corners.size(); i += 2) {
            // Five corners give the quads 0, 1, 2, 3 and 0, 3, 4, 4. The repeated corner makes the
            // second one a triangle.
            const RPoint quad[] = {corners[0], corners[i], corners[i + 1],
                                   corners[std::min(i + 2, corners.size() - 1)]};
            Engine::Vector2 places[4];
            Engine::Color colors[4];
            for (size_t c = 0; c < 4; ++c) {
                places[c] = PlaceOf(quad[c]);
                colors[c] = shades.At(quad[c]);
            }
            clipped.Quad(places, uv, colors, nullptr);
        }
    });
}

// Fills the visible part of the area with copies of the image, where `tile` is the place of one
// copy. A single quad is enough, because the texture repeats outside 0 to 1.
void PageGraphics::FillWith(const RImage& image, const RRect& area, const RRect& tile) {
    const RRect shown = RRect::Intersect(area, GetClip());
    if (shown.IsEmpty() || tile.IsEmpty()) return;
    const auto& texture = static_cast<const PageImage&>(image).GetTexture();
    // With a tile 50 wide at x = 0, an area from 0 to 150 gets the coordinates 0 to 3, which shows
    // three copies.
    const auto across = [&](double x) { return float((x - tile.x) / tile.width); };
    // Texture coordinates grow upwards, so the top of the tile is 1 and its bottom is 0.
    const auto upwards = [&](double y) { return 1 - float((y - tile.y) / tile.height); };
    const float left = across(shown.Left()), right = across(shown.Right());
    const float top = upwards(shown.Top()), bottom = upwards(shown.Bottom());
    const Engine::Rect place = AreaOf(shown);
    const Engine::Vector2 places[] = {
        {place.x, place.y}, {place.x, place.Top()}, {place.Right(), place.Top()}, {place.Right(), place.y}};
    const Engine::Vector2 uv[] = {{left, bottom}, {left, top}, {right, top}, {right, bottom}};
    const Engine::Color colors[4] = {};
    brush.Quad(places, uv, colors, texture);
}

void PageGraphics::DrawImage(const RImage& image, const RRect& destination) {
    // Leaves out half of the outermost pixels. Otherwise the colour of the opposite edge would be visible, because the
    // texture repeats.
    const double x = destination.width / image.Width() / 2, y = destination.height / image.Height() / 2;
    RRect tile = destination;
    tile.Inflate(x, y);
    // Images with at most 2 pixels in a direction are shown whole. Trimming would take away a
    // third of an image 2 pixels wide.
    FillWith(image, destination, image.Width() > 2 && image.Height() > 2 ? tile : destination);
}

void PageGraphics::DrawTiles(const RImage& image, const RRect& area, RPoint origin) {
    // Each image pixel covers one page pixel. The origin may lie outside the area, since the
    // pattern continues in all directions.
    FillWith(image, area, {origin.x, origin.y, image.Width(), image.Height()});
}

}  // namespace Html
