#include "screens/account/AccountSyncViewController.h"

#include "metagame/requests/MetagameRequestorCollection.h"
#include "platform/services/metagameconnection/recovery/LoginController.h"
#include "screens/settings/SettingsViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<AccountSyncView> registered;

void AccountSyncView::Describe(Engine::Fields& fields) {
    fields("okButton", okButton)("cancelButton", cancelButton)("closeButton", closeButton)("backdrop", backdrop);
}

void AccountSyncView::OnEnable() {
    RegularView::OnEnable();
    clicks += okButton->OnClick.Subscribe([this] { confirmAction(); });
    for (auto& button : {cancelButton, closeButton, backdrop}) {
        clicks += button->OnClick.Subscribe([this] { cancelAction(); });
    }
}

void AccountSyncView::OnDisable() {
    RegularView::OnDisable();
    clicks.Clear();
}

bool AccountSyncViewController::CanLink(const MetagameRequestorCollection& requestors) {
    using Harrowen::AccountRecovery::ProviderType;
    const auto& sync = *requestors.accountSync;
    return sync.IsEnabled(ProviderType::Facebook) || sync.IsEnabled(ProviderType::GooglePlay);
}

void AccountSyncViewController::Present() {
    subscriptions += view->confirmAction.Subscribe([this] { OnAccepted(); });
    subscriptions += view->cancelAction.Subscribe([this] { OnRejected(); });
}

void AccountSyncViewController::OnAccepted() {
    auto settings = factory.CreateSettingsViewController();
    settings->SetupInitialTab(SettingsView::TabType::Account);
    ViewController* below = ParentViewController();
    SelfDismiss();
    if (below) below->PresentViewController(std::move(settings));
}

void AccountSyncViewController::OnRejected() {
    caches.player->UpdateDismissedAccountSyncReminder(true);
    SelfDismiss();
}

}  // namespace Stratolance
