#pragma once

namespace Engine {

/// Held by each window: the program has a desktop as long as it has windows.
struct DesktopClaim {
    DesktopClaim();
    ~DesktopClaim();
    DesktopClaim(const DesktopClaim&) = delete;
};

}  // namespace Engine
