#pragma once

#include "libs/html/adapters/RGraphics.h"

namespace Html {

class CssBox;

enum class Border { Top, Right, Bottom, Left };

namespace BordersDrawHandler {

/// Draws the borders around one rectangle of a box, which has several if it spans several lines. Only the first
/// rectangle has a left border, and only the last has a right border.
void DrawBoxBorders(RGraphics& graphics, CssBox& box, const RRect& rectangle, bool isFirst, bool isLast);
/// Draws one side of the border, with diagonal ends where it meets the neighbouring sides.
void DrawBorder(Border side, RGraphics& graphics, CssBox& box, const RBrush& brush, const RRect& rectangle);

}  // namespace BordersDrawHandler

}  // namespace Html
