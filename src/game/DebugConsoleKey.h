#pragma once

#include "engine/world/Component.h"

namespace Stratolance {

/// Opens the debug options with F12, wherever the player is.
class DebugConsoleKey final : public Engine::Component {
public:
    void OnFrame() override;
};

}  // namespace Stratolance
