#pragma once

#include <string_view>

#include "libs/html/values/Geometry.h"

namespace Html::MediaQuery {

/// True if the condition after "@media" is fulfilled on this screen. Unknown conditions never are.
bool Holds(std::string_view query, RSize screen);

}  // namespace Html::MediaQuery
