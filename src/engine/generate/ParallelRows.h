#pragma once

#include <functional>

namespace Engine {

/// Splits the rows 0 to count - 1 into ranges [begin, end) and calls work for each of them, on up to eight threads.
/// Returns when all are done. Rows must not depend on each other.
void ParallelRows(int count, const std::function<void(int begin, int end)>& work);

}  // namespace Engine
