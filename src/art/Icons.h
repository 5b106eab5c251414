#pragma once

#include <span>
#include <string_view>

#include "engine/generate/Painter.h"

namespace Art {
using namespace Engine;

/// A square drawing with a name.
struct Icon {
    std::string_view name;
    void (*draw)(Painter& painter);
};

/// Glyphs and goods, one after another.
std::span<const Icon> Icons();
/// What clans, decals and badges are decorated with; plain white.
std::span<const Icon> Symbols();

}  // namespace Art
