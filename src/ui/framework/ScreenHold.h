#pragma once

#include <memory>

namespace Stratolance {

class ViewController;

/// Keeps a screen open while the server decides about something that the screen shows next, such as a fight: its
/// buttons and the back key do nothing meanwhile. Give a copy to each callback of the request. The screen is free again
/// once the request has dropped them all, whether it succeeded or failed.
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
