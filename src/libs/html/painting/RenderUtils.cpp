/*
 * Finds the area in which a box can be seen, frames the places of images with an icon, and
 * outlines rounded rectangles. For round corners, RadiiOf shrinks the radii until they fit, and
 * GetRoundRect then takes them as they are. Nothing here keeps state, but the clip that
 * ClipGraphicsByOverflow pushes stays on the graphics after the call.
 */
#include "libs/html/painting/RenderUtils.h"

#include <algorithm>

#include "libs/html/container/HtmlContainerInt.h"

namespace Html {
namespace {

void DrawIcon(RGraphics& graphics, const RImage* icon, const RRect& frame) {
    graphics.DrawRectangle(RPen{RColor::LightGray}, frame);
    // Without an icon, the frame alone marks the place.
    if (icon) graphics.DrawImage(*icon, {frame.x + 1, frame.y + 1, icon->Width(), icon->Height()});
}

}  // namespace

RRect RenderUtils::VisibleAreaOf(CssBox& box) {
    constexpr double Overhang = 2;
    RRect area = box.ContainingBlock().ClientRectangle();
    // Moves the left edge and widens by the same amount, so the right edge stays: x 10 and width
    // 100 become 8 and 102, still ending at 110.
    area.x -= Overhang;
    area.width += Overhang;
    // A fixed box doesn't move with the page, so its area ignores the scroll offset.
    if (!box.IsFixed()) area.Offset(box.HtmlContainer()->ScrollOffset().x, box.HtmlContainer()->ScrollOffset().y);
    return area;
}

bool RenderUtils::ClipGraphicsByOverflow(RGraphics& graphics, CssBox& box) {
    CssBox* block = &box.ContainingBlock();
    while (block->Overflow() != "hidden") {
        CssBox* around = &block->ContainingBlock();
        // The outermost block is its own containing block, which ends the climb.
        if (around == block) return false;
        block = around;
    }
    // The intersection keeps the new clip from reaching beyond the current one.
    graphics.PushClip(RRect::Intersect(VisibleAreaOf(box), graphics.GetClip()));
    return true;
}

void RenderUtils::DrawImageLoadingIcon(RGraphics& graphics, const HtmlContainerInt& container, const RRect& area) {
    DrawIcon(graphics, container.Adapter().GetLoadingImage(), {area.x + 3, area.y + 3, 13, 14});
    constexpr double Smallest = 19;
    if (area.width > Smallest && area.height > Smallest) graphics.DrawRectangle(RPen{RColor::LightGray}, area);
}

void RenderUtils::DrawImageErrorIcon(RGraphics& graphics, const HtmlContainerInt& container, const RRect& area) {
    DrawIcon(graphics, container.Adapter().GetLoadingFailedImage(), {area.x + 2, area.y + 2, 15, 15});
}

RenderUtils::CornerRadii RenderUtils::RadiiOf(CssBox& box, const RRect& rectangle) {
    const double nw = box.ActualCornerNw(), ne = box.ActualCornerNe(), se = box.ActualCornerSe(),
                 sw = box.ActualCornerSw();
    double scale = 1;
    const auto fit = [&scale](double length, double radii) {
        // The corners share the smallest factor, which keeps their proportions. Four radii of 50
        // in a 100 by 40 rectangle fit the width, but on the height 100 > 40 gives 0.4, so they
        // become 20.
        if (radii > length) scale = std::min(scale, length / radii);
    };
    fit(rectangle.width, nw + ne);
    fit(rectangle.width, sw + se);
    fit(rectangle.height, nw + sw);
    fit(rectangle.height, ne + se);
    return {nw * scale, ne * scale, se * scale, sw * scale};
}

RGraphicsPath RenderUtils::GetRoundRect(const RRect& rectangle, const CornerRadii& radii) {
    using Corner = RGraphicsPath::Corner;
    const double left = rectangle.Left(), top = rectangle.Top(), right = rectangle.Right(), bottom = rectangle.Bottom();
    const auto [northWest, northEast, southEast, southWest] = radii;
    RGraphicsPath path;
    path.Start(left + northWest, top);
    path.LineTo(right - northEast, top);
    // A zero radius needs no arc, since the two lines already meet in the corner.
    if (northEast > 0) path.ArcTo(right, top + northEast, northEast, Corner::TopRight);
    path.LineTo(right, bottom - southEast);
    if (southEast > 0) path.ArcTo(right - southEast, bottom, southEast, Corner::BottomRight);
    path.LineTo(left + southWest, bottom);
    if (southWest > 0) path.ArcTo(left, bottom - southWest, southWest, Corner::BottomLeft);
    path.LineTo(left, top + northWest);
    if (northWest > 0) path.ArcTo(left + northWest, top, northWest, Corner::TopLeft);
    return path;
}

}  // namespace Html
