#pragma once

#include <vector>

#include "platform/ServiceRow.h"

namespace Harrowen::Platform {

/// Returns the platform services that only other games use. Pass them to the platform's builder if the game needs one
/// of them.
std::vector<ServiceRow> MoreServices();

}  // namespace Harrowen::Platform
