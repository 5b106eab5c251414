#pragma once

#include <functional>

namespace Engine {

/// Calls work with ranges [begin, end) that together are the rows 0 to count - 1, on several threads, and returns when
/// all are done. Rows must not depend on each other.
void ParallelRows(int count, const std::function<void(int begin, int end)>& work);

}  // namespace Engine
