#pragma once

#include "engine/ui/Control.h"

namespace Stratolance {

/// Tells the player that a newer version of the game is available. Hidden otherwise.
class UpdateWidgetView final : public Engine::Component {
public:
    Engine::Event<> OnUpdateAvailableAction;

    void HasUpdateAvailable(bool available) { Owner().SetActive(available); }

    void Describe(Engine::Fields& fields) override { fields("updateAvailableBanner", updateAvailableBanner); }
    void OnCreate() override {
        updateAvailableBanner->OnClick.Add([this] { OnUpdateAvailableAction(); });
    }

private:
    Engine::Ref<Engine::Button> updateAvailableBanner;
};

}  // namespace Stratolance
