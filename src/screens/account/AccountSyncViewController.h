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

/// Suggests to link the account, which is known on this device only, to one elsewhere. The settings do it.
class AccountSyncViewController final : public ViewControllerImplementation<AccountSyncView>, private ScreenServices {
public:
    explicit AccountSyncViewController(const ScreenServices& services) : ScreenServices(services) {}

    /// Whether there is anything on this device to link it to.
    static bool CanLink(const MetagameRequestorCollection& requestors);

private:
    void Present() override;
    void OnAccepted();
    void Back() override;
};

}  // namespace Stratolance
