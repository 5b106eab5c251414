#pragma once

#include "engine/ui/DebugPanel.h"
#include "engine/world/Task.h"

namespace Harrowen::Store::Fakes {

/// Asks the player whether he wants to pay, over everything else.
class IAPPopup : public Engine::DebugPanel {
public:
    static Engine::Task<bool> Confirm(std::string productName, std::string productPrice);

    /// As if the player had pressed the button.
    void Answer(bool yes);

    void OnPanel(Engine::DebugWidgets& gui) override;

private:
    std::string productName, productPrice;
    Engine::TaskSource<bool> answer;
};

}  // namespace Harrowen::Store::Fakes
