#pragma once

#include <malloc.h>

namespace Engine {

/// Makes the allocator return each freed block of 1 MB or more to the system. Call it first in main. By default, the
/// allocator raises its limit after the first such block, and each thread's heap keeps up to 64 MB for later.
inline void ReturnLargeBlocks() {
    constexpr int FromBytes = 1 << 20;
    ::mallopt(M_MMAP_THRESHOLD, FromBytes);
}

}  // namespace Engine
