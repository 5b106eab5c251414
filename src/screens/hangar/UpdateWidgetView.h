#pragma once

#include "engine/ui/Control.h"

namespace Stratolance {

/// Tells the player that a newer version of the game is available. Hidden otherwise.
class UpdateWidgetView final : public Engine::Component {
public:
    Engine::Event<> OnUpdateAvailableAction;

    void HasUpdateAvailable(bool available) { Owner().SetActive(available); }

    void Describe(Engine::Fields& fields) override { fields("updateAvailableBanner", updateAvailableBanner); }
    void OnEnable() override {
        click = updateAvailableBanner->OnClick.Subscribe([this] { OnUpdateAvailableAction(); });
    }
    void OnDisable() override { click = {}; }

private:
    Engine::Ref<Engine::Button> updateAvailableBanner;
    Engine::Subscription click;
};

}  // namespace Stratolance
