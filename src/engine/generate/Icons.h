#pragma once

#include <span>
#include <string_view>

#include "engine/generate/Canvas.h"

namespace Engine {

/// A square drawing with a name.
struct Icon {
    std::string_view name;
    void (*draw)(Canvas& canvas);
};

/// Glyphs and goods, one after another.
std::span<const Icon> Icons();
/// What clans, decals and badges are decorated with; plain white.
std::span<const Icon> Symbols();

}  // namespace Engine
