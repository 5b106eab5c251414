#pragma once

namespace Engine {

/// While an object of this type exists, the desktop's services, such as the clipboard and the browser, are available
/// through Desktop. Each window holds such an object.
struct DesktopClaim {
    DesktopClaim();
    ~DesktopClaim();
    DesktopClaim(const DesktopClaim&) = delete;
};

}  // namespace Engine
