#pragma once

#include <string_view>

#include "libs/html/values/Geometry.h"

namespace Html::MediaQuery {

/// Whether what stands behind "@media" holds on a screen. What isn't known doesn't hold.
bool Holds(std::string_view query, RSize screen);

}  // namespace Html::MediaQuery
