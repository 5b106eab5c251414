#pragma once

#include "libs/html/adapters/RGraphics.h"

namespace Html {

class CssBox;

enum class Border { Top, Right, Bottom, Left };

namespace BordersDrawHandler {

/// A box that goes on over several lines has its left border on the first one and its right border on the last one.
void DrawBoxBorders(RGraphics& graphics, CssBox& box, const RRect& rectangle, bool isFirst, bool isLast);
/// One side, cut slantingly where it meets the others.
void DrawBorder(Border side, RGraphics& graphics, CssBox& box, const RBrush& brush, const RRect& rectangle);

}  // namespace BordersDrawHandler

}  // namespace Html
