#pragma once

#include "engine/world/Component.h"

namespace Stratolance {

/// Opens the debug options when F12 is pressed, on any screen.
class DebugConsoleKey final : public Engine::Component {
public:
    void OnFrame() override;
};

}  // namespace Stratolance
