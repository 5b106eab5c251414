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

/// Returns all icons and pictures of goods.
std::span<const Icon> Icons();
/// Returns the plain white symbols that decorate clan badges and decals.
std::span<const Icon> Symbols();

}  // namespace Art
