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

/// Asks the player to agree to the collection of data, in countries whose law requires it. Stays open until they
/// accept.
class GdprViewController final : public ViewControllerImplementation<GdprView> {
public:
    explicit GdprViewController(const RemoteConfigCollection& configCollection) : configCollection(configCollection) {}

private:
    void Present() override;

    const RemoteConfigCollection& configCollection;
};

}  // namespace Stratolance
