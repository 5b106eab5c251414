#pragma once

#include "engine/base/Json.h"

namespace Stratolance {

/// Finds numbers in the game's own files that would do harm, such as a negative price, or a discount of 20 in place of
/// 0.2, which would make everything free. The names of the members say which numbers make sense. Throws a JsonError for
/// the first one that doesn't.
void CheckNumbers(const Engine::Json& part);

}  // namespace Stratolance
