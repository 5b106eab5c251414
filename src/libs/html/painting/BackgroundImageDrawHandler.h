#pragma once

#include "libs/html/adapters/RGraphics.h"

namespace Html {

class CssBox;

namespace BackgroundImageDrawHandler {

/// Draws a box's picture behind it: once, or again and again in the directions that the box asks for.
void DrawBackgroundImage(RGraphics& graphics, const CssBox& box, const RImage& image, const RRect& rectangle);

}  // namespace BackgroundImageDrawHandler

}  // namespace Html
