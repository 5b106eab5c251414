#pragma once

#include "libs/html/adapters/RGraphics.h"

namespace Html {

class CssBox;
class HtmlContainerInt;

namespace RenderUtils {

constexpr bool IsColorVisible(RColor color) {
    return color.A() > 0;
}
/// What shows of a box's containing block; letters may hang over its left edge a little.
RRect VisibleAreaOf(CssBox& box);
/// Whether it pushed a clip, because a block around the box hides what is too large for it.
bool ClipGraphicsByOverflow(RGraphics& graphics, CssBox& box);
void DrawImageLoadingIcon(RGraphics& graphics, const HtmlContainerInt& container, const RRect& area);
void DrawImageErrorIcon(RGraphics& graphics, const HtmlContainerInt& container, const RRect& area);

struct CornerRadii {
    double northWest = 0, northEast = 0, southEast = 0, southWest = 0;
};
/// Of a box that covers the rectangle: so small that no two corners meet.
CornerRadii RadiiOf(CssBox& box, const RRect& rectangle);
/// Clockwise from the top left.
RGraphicsPath GetRoundRect(const RRect& rectangle, const CornerRadii& radii);

}  // namespace RenderUtils

}  // namespace Html
