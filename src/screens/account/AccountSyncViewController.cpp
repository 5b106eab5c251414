/*
 * Offers account linking in a popup and, if the player accepts, replaces the popup with the
 * settings on their Account tab. Going back instead stores the dismissal in the player cache.
 */
#include "screens/account/AccountSyncViewController.h"

#include "metagame/requests/MetagameRequestorCollection.h"
#include "platform/services/metagameconnection/recovery/LoginController.h"
#include "screens/settings/SettingsViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<AccountSyncView> registered;

void AccountSyncView::Describe(Engine::Fields& fields) {
    fields("okButton", okButton)("cancelButton", cancelButton)("closeButton", closeButton)("backdrop", backdrop);
}

bool AccountSyncViewController::CanLink(const MetagameRequestorCollection& requestors) {
    using Harrowen::AccountRecovery::ProviderType;
    const auto& sync = *requestors.accountSync;
    // One enabled provider out of the two is enough.
    return sync.IsEnabled(ProviderType::Facebook) || sync.IsEnabled(ProviderType::GooglePlay);
}

void AccountSyncViewController::Present() {
    subscriptions += view->okButton->OnClick.Subscribe([this] { OnAccepted(); });
    CloseOnClick({view->cancelButton, view->closeButton, view->backdrop});
}

void AccountSyncViewController::OnAccepted() {
    auto settings = factory.CreateSettingsViewController();
    settings->SetupInitialTab(SettingsView::TabType::Account);
    // The parent must be fetched before Close, because the settings are presented on it in place
    // of this popup.
    ViewController* below = ParentViewController();
    Close();
    // Uses only local variables, since the popup is already closed. Without a parent, the popup
    // closes and no settings appear.
    if (below) below->PresentViewController(std::move(settings));
}

void AccountSyncViewController::Back() {
    // Only this path records the dismissal directly; OnAccepted doesn't.
    caches.player->UpdateDismissedAccountSyncReminder(true);
    Close();
}

}  // namespace Stratolance
