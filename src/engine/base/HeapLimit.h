#pragma once

#include <malloc.h>

namespace Engine {

/// Lets the system have each large block back when it is freed. Call it first in main. Otherwise the first such block
/// raises the allocator's own limit, and each thread's heap keeps up to 64 MB for the next one.
inline void ReturnLargeBlocks() {
    constexpr int FromBytes = 1 << 20;
    ::mallopt(M_MMAP_THRESHOLD, FromBytes);
}

}  // namespace Engine
