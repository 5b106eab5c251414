#pragma once

#include <string>

#include "engine/base/Math.h"

namespace Html {

/// What a text throws behind it, or has all around it.
struct RTextShadowImpl {
    bool outline = false;
    /// As the page wrote it.
    std::string color;
    /// In points.
    Engine::Vector2 size;
};

}  // namespace Html
