#pragma once

#include <malloc.h>

namespace Engine {

/// Makes the allocator return blocks of 1 MB or more to the system as soon as they are freed. By default, it raises
/// that limit after the first such block, and keeps up to 64 MB of freed memory per thread. Call it first in main.
inline void ReturnLargeBlocks() {
    constexpr int FromBytes = 1 << 20;
    ::mallopt(M_MMAP_THRESHOLD, FromBytes);
}

}  // namespace Engine
