#pragma once

#include "engine/base/Event.h"
#include "engine/world/Component.h"

namespace Stratolance {

/// Switches between full screen and a window. The player can also do this with F11. The choice is kept for the next
/// start.
class FullScreen final : public Engine::Component {
public:
    /// False if the game has no window.
    static bool Supported();
    static bool IsOn();
    static void Set(bool value);
    static Engine::Event<>& OnChanged();

    void OnCreate() override;
    void OnFrame() override;
};

}  // namespace Stratolance
