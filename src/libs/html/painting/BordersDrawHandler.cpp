/*
 * Draws the four sides of a box's border, each on its own, in one of three ways. A side with a
 * rounded corner is stroked along a path, a flat side is a straight line, and an inset or outset
 * side is a polygon with slanted ends. Hidden sides and sides without width are skipped. Adjoining
 * sides must agree on who draws a shared corner: the top and bottom do so unless they are hidden,
 * in which case the left and right take over.
 */
#include "libs/html/painting/BordersDrawHandler.h"

#include <array>
#include <cmath>
#include <string>

#include "libs/html/boxes/CssBox.h"
#include "libs/html/painting/RenderUtils.h"

namespace Html {
namespace {

using Corner = RGraphicsPath::Corner;

// The style is held by reference, so a Side must not outlive the string that it was made from.
struct Side {
    const std::string& style;
    RColor color;
    double width;
};

Side SideOf(CssBox& box, Border side) {
    switch (side) {
        case Border::Top:
            return {box.BorderTopStyle(), box.ActualBorderTopColor(), box.ActualBorderTopWidth()};
        case Border::Right:
            return {box.BorderRightStyle(), box.ActualBorderRightColor(), box.ActualBorderRightWidth()};
        case Border::Bottom:
            return {box.BorderBottomStyle(), box.ActualBorderBottomColor(), box.ActualBorderBottomWidth()};
        default:
            return {box.BorderLeftStyle(), box.ActualBorderLeftColor(), box.ActualBorderLeftWidth()};
    }
}

bool IsHidden(const std::string& style) {
    return style.empty() || style == "none" || style == "hidden";
}

RColor Darken(RColor color) {
    return RColor::FromArgb(color.R() / 2, color.G() / 2, color.B() / 2);
}

/// Returns a darker colour for the sides of a three-dimensional border that are in the shadow.
RColor ColorOf(const Side& side, Border border) {
    // The shadow follows light from the top left: "inset" darkens the top and left sides, "outset"
    // the right and bottom ones.
    const bool first = border == Border::Top || border == Border::Left;
    return side.style == (first ? "inset" : "outset") ? Darken(side.color) : side.color;
}

RPen GetPen(const Side& side, Border border) {
    // Styles other than "dotted" and "dashed" get a solid line, so "double" looks like "solid"
    // here.
    const RDashStyle dash = side.style == "dotted"   ? RDashStyle::Dot
                            : side.style == "dashed" ? RDashStyle::Dash
                                                     : RDashStyle::Solid;
    return {ColorOf(side, border), side.width, dash};
}

// Returns the outline of one side, whose inner edge is shortened by the widths of the adjoining
// sides. In a rectangle from 0 to 100 with borders of 4, the top side has the corners (0,0),
// (100,0), (96,4) and (4,4). The right side then starts with the same slanted edge, so the two
// meet without a gap or overlap.
std::array<RPoint, 4> GetInOutsetRectanglePoints(Border side, CssBox& box, const RRect& rectangle, bool isLineStart,
                                                 bool isLineEnd) {
    const double left = rectangle.Left(), top = rectangle.Top(), right = rectangle.Right(), bottom = rectangle.Bottom();
    const double wT = box.ActualBorderTopWidth(), wR = box.ActualBorderRightWidth(), wB = box.ActualBorderBottomWidth(),
                 wL = box.ActualBorderLeftWidth();
    // Where the box continues on another line, there is no vertical border to meet, so the top and
    // bottom sides end squarely.
    const double start = isLineStart ? wL : 0, end = isLineEnd ? wR : 0;
    switch (side) {
        case Border::Top:
            return {{{left, top}, {right, top}, {right - end, top + wT}, {left + start, top + wT}}};
        case Border::Right:
            return {{{right - wR, top + wT}, {right, top}, {right, bottom}, {right - wR, bottom - wB}}};
        case Border::Bottom:
            return {{{left + start, bottom - wB}, {right - end, bottom - wB}, {right, bottom}, {left, bottom}}};
        default:
            return {{{left, top}, {left + wL, top + wT}, {left + wL, bottom - wB}, {left, bottom}}};
    }
}

/// Returns a line along the middle of the border. Rounded corners are part of the top and bottom sides, unless those
/// are hidden. Empty if the side has no rounded corner.
RGraphicsPath GetRoundedBorderPath(Border side, CssBox& box, const RRect& rectangle) {
    const double left = rectangle.Left() + box.ActualBorderLeftWidth() / 2;
    const double top = rectangle.Top() + box.ActualBorderTopWidth() / 2;
    const double right = rectangle.Right() - box.ActualBorderRightWidth() / 2;
    const double bottom = rectangle.Bottom() - box.ActualBorderBottomWidth() / 2;
    const auto [nw, ne, se, sw] = RenderUtils::RadiiOf(box, rectangle);
    const bool noTop = IsHidden(box.BorderTopStyle()), noBottom = IsHidden(box.BorderBottomStyle());
    RGraphicsPath path;
    // The paths run clockwise around the box. A corner with a radius of 0 gets no arc, and the
    // line then reaches right into the corner.
    if (side == Border::Top && (nw > 0 || ne > 0)) {
        path.Start(left, top + nw);
        if (nw > 0) path.ArcTo(left + nw, top, nw, Corner::TopLeft);
        path.LineTo(right - ne, top);
        if (ne > 0) path.ArcTo(right, top + ne, ne, Corner::TopRight);
    } else if (side == Border::Right && (ne > 0 || se > 0)) {
        // With a hidden top side, this side draws the upper corner itself. If right is 100, top is
        // 0 and the radius is 10, it starts at (90,0) and bends to (100,10). Otherwise it starts
        // at (100,10), where the top side's arc ends.
        path.Start(noTop ? right - ne : right, noTop ? top : top + ne);
        if (noTop && ne > 0) path.ArcTo(right, top + ne, ne, Corner::TopRight);
        path.LineTo(right, bottom - se);
        if (noBottom && se > 0) path.ArcTo(right - se, bottom, se, Corner::BottomRight);
    } else if (side == Border::Bottom && (sw > 0 || se > 0)) {
        path.Start(right, bottom - se);
        if (se > 0) path.ArcTo(right - se, bottom, se, Corner::BottomRight);
        path.LineTo(left + sw, bottom);
        if (sw > 0) path.ArcTo(left, bottom - sw, sw, Corner::BottomLeft);
    } else if (side == Border::Left && (nw > 0 || sw > 0)) {
        // Runs upwards from the bottom, and takes over the lower corner only if the bottom side is
        // hidden.
        path.Start(noBottom ? left + sw : left, noBottom ? bottom : bottom - sw);
        if (noBottom && sw > 0) path.ArcTo(left, bottom - sw, sw, Corner::BottomLeft);
        path.LineTo(left, top + nw);
        if (noTop && nw > 0) path.ArcTo(left + nw, top, nw, Corner::TopLeft);
    }
    return path;
}

void DrawLine(Border border, RGraphics& graphics, const Side& side, const RRect& rectangle) {
    const double left = std::ceil(rectangle.Left()), right = rectangle.Right() - 1, half = side.width / 2;
    const double top = std::ceil(rectangle.Top()), bottom = std::floor(rectangle.Bottom());
    const RPen pen = GetPen(side, border);
    if (border == Border::Top || border == Border::Bottom) {
        // The line lies half its width inside the rectangle, so that the stroke fills the border:
        // a top border of 4 at position 10 is drawn at 12 and covers 10 to 14.
        const double y = border == Border::Top ? rectangle.Top() + half : rectangle.Bottom() - half;
        graphics.DrawLine(pen, {left, y}, {right, y});
    } else {
        const double x = border == Border::Left ? rectangle.Left() + half : rectangle.Right() - half;
        graphics.DrawLine(pen, {x, top}, {x, bottom});
    }
}

void DrawSide(Border border, RGraphics& graphics, CssBox& box, const RRect& rectangle, bool isLineStart,
              bool isLineEnd) {
    const Side side = SideOf(box, border);
    if (IsHidden(side.style) || side.width <= 0) return;
    const RGraphicsPath path = GetRoundedBorderPath(border, box, rectangle);
    // Rounded corners take precedence over the polygons. An inset or outset side is then stroked
    // too, but keeps its shadow colour from GetPen.
    if (!path.IsEmpty()) return graphics.DrawPath(GetPen(side, border), path);
    // Only inset and outset sides need slanted ends here, since their adjoining sides can differ
    // in shade.
    if (side.style != "inset" && side.style != "outset") return DrawLine(border, graphics, side, rectangle);
    graphics.DrawPolygon(ColorOf(side, border),
                         GetInOutsetRectanglePoints(border, box, rectangle, isLineStart, isLineEnd));
}

}  // namespace

void BordersDrawHandler::DrawBoxBorders(RGraphics& graphics, CssBox& box, const RRect& rectangle, bool isFirst,
                                        bool isLast) {
    if (rectangle.IsEmpty()) return;
    DrawSide(Border::Top, graphics, box, rectangle, isFirst, isLast);
    // The left side belongs to the first rectangle and the right side to the last, so a box that
    // wraps over several lines isn't closed off at each break.
    if (isFirst) DrawSide(Border::Left, graphics, box, rectangle, true, isLast);
    DrawSide(Border::Bottom, graphics, box, rectangle, isFirst, isLast);
    if (isLast) DrawSide(Border::Right, graphics, box, rectangle, isFirst, true);
}

void BordersDrawHandler::DrawBorder(Border side, RGraphics& graphics, CssBox& box, const RBrush& brush,
                                    const RRect& rectangle) {
    // The style, colour and visibility of the side aren't looked at; the caller decides these
    // through the brush. Both ends are slanted as if the box had a single rectangle.
    graphics.DrawPolygon(brush, GetInOutsetRectanglePoints(side, box, rectangle, true, true));
}

}  // namespace Html
