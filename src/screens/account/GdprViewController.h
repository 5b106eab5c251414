#pragma once

#include "engine/ui/Control.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

class RemoteConfigCollection;

class GdprView final : public RegularView {
public:
    Engine::Ref<Engine::Button> acceptButton, termsOfServiceButton, privacyPoliciesButton;

    void Describe(Engine::Fields& fields) override;
};

/// Where the law wants it, asks the player to agree that the game collects data. It stays until he does.
class GdprViewController final : public ViewControllerImplementation<GdprView> {
public:
    explicit GdprViewController(const RemoteConfigCollection& configCollection) : configCollection(configCollection) {}

private:
    void Present() override;

    const RemoteConfigCollection& configCollection;
};

}  // namespace Stratolance
