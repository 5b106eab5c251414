#pragma once

#include <vector>

#include "platform/ServiceRow.h"

namespace Harrowen::Platform {

/// The platform's services that our game has no use for. A game that asks its builder for one hands it these.
std::vector<ServiceRow> MoreServices();

}  // namespace Harrowen::Platform
