#pragma once

#include "libs/html/adapters/RGraphics.h"

namespace Html {

class CssBox;

namespace BackgroundImageDrawHandler {

/// Draws the background image of a box, repeated as its styles say.
void DrawBackgroundImage(RGraphics& graphics, const CssBox& box, const RImage& image, const RRect& rectangle);

}  // namespace BackgroundImageDrawHandler

}  // namespace Html
