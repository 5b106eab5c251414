#pragma once

#include <string>

#include "engine/base/Math.h"

namespace Html {

/// The shadow or outline of a text.
struct RTextShadowImpl {
    bool outline = false;
    /// Colour as written in the style sheet.
    std::string color;
    /// Distance between the text and its shadow, or width of the outline, in points.
    Engine::Vector2 size;
};

}  // namespace Html
