#pragma once

namespace Engine {

/// Makes the desktop's services, such as the clipboard and the browser, available through Desktop. Each window holds
/// one; they stay available while any window exists.
struct DesktopClaim {
    DesktopClaim();
    ~DesktopClaim();
    DesktopClaim(const DesktopClaim&) = delete;
};

}  // namespace Engine
