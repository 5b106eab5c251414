#pragma once

#include <memory>

namespace Stratolance {

class ViewController;

/// Keeps a screen open while it waits for the server's answer to a request whose result it shows, such as a fight.
/// Until then, its buttons and the back key do nothing. Capture a copy in each callback of the request, and in the
/// routine that shows the result if that waits. The hold ends when all copies are destroyed, whether the request
/// succeeded or failed.
///
///     requestors->arena->SimulateMatch(id, WhileAlive([this, hold = ScreenHold(*this)] { ShowMatch(); }));
class ScreenHold {
public:
    explicit ScreenHold(ViewController& screen);

    static bool IsHeld(const ViewController& screen);

private:
    std::shared_ptr<void> lock;
};

}  // namespace Stratolance
