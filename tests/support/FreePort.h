#pragma once

#include <cstdint>

namespace Support {

/// Returns a free port of this machine for a server that a test stops and starts again. The system never gives such a
/// port to other programs by itself, so it stays free meanwhile.
uint16_t FreePort();

}  // namespace Support
