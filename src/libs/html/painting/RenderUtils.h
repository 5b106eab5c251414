#pragma once

#include "libs/html/adapters/RGraphics.h"

namespace Html {

class CssBox;
class HtmlContainerInt;

namespace RenderUtils {

constexpr bool IsColorVisible(RColor color) {
    return color.A() > 0;
}
/// Returns the visible area of the box's containing block. It is slightly extended to the left, because letters may
/// overhang.
RRect VisibleAreaOf(CssBox& box);
/// If a block around the box hides overflowing content, pushes a clip rectangle and returns true. The caller must pop
/// it.
bool ClipGraphicsByOverflow(RGraphics& graphics, CssBox& box);
/// Frames the place of an image that is loading, and draws an icon there. Draws nothing if the platform leaves such
/// places empty.
void DrawImageLoadingIcon(RGraphics& graphics, const HtmlContainerInt& container, const RRect& area);
void DrawImageErrorIcon(RGraphics& graphics, const HtmlContainerInt& container, const RRect& area);

struct CornerRadii {
    double northWest = 0, northEast = 0, southEast = 0, southWest = 0;
};
/// Returns the radii of the box's corners, reduced if they don't fit into the rectangle.
CornerRadii RadiiOf(CssBox& box, const RRect& rectangle);
/// Returns the outline of a rectangle with rounded corners. It starts at the top left and runs clockwise.
RGraphicsPath GetRoundRect(const RRect& rectangle, const CornerRadii& radii);

}  // namespace RenderUtils

}  // namespace Html
