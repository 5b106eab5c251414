#pragma once

#include "engine/base/Event.h"
#include "engine/world/Component.h"

namespace Stratolance {

/// Whether the game fills the screen. F11 changes it, too; the next start of the game remembers it.
class FullScreen final : public Engine::Component {
public:
    /// False where there is no window.
    static bool Supported();
    static bool IsOn();
    static void Set(bool value);
    static Engine::Event<>& OnChanged();

    void OnCreate() override;
    void OnFrame() override;
};

}  // namespace Stratolance
