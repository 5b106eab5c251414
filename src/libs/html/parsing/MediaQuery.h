#pragma once

#include <string_view>

#include "libs/html/values/Geometry.h"

namespace Html::MediaQuery {

/// Returns true if a page that is shown in this size fulfils the condition after "@media". Returns false for unknown
/// conditions.
bool Holds(std::string_view query, RSize view);

}  // namespace Html::MediaQuery
