#pragma once

#include "engine/ui/Control.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class AccountSyncView final : public RegularView {
public:
    Engine::Ref<Engine::Button> okButton, cancelButton, closeButton, backdrop;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
};

/// Suggests linking an account that exists only on this device to an account with another provider. If the player
/// agrees, the account settings open, where accounts can be linked.
class AccountSyncViewController final : public ViewControllerImplementation<AccountSyncView>, private ScreenServices {
public:
    explicit AccountSyncViewController(const ScreenServices& services) : ScreenServices(services) {}

    /// Returns true if a provider is available to which the account can be linked.
    static bool CanLink(const MetagameRequestorCollection& requestors);

private:
    void Present() override;
    void OnAccepted();
    void Back() override;
};

}  // namespace Stratolance
