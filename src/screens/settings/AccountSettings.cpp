// The account tab: linking the account to other services, and restoring purchases.
#include "analytics/MMPAttributionManager.h"
#include "core/IAppDelegate.h"
#include "core/audio/FeedbackManager.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "core/preferences/Settings.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/RestorePurchasesData.h"
#include "data/progress/RankData.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Text.h"
#include "libs/localization/CapitalText.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "metagame/player/MetagameProfile.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/requests/AuthFile.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/store/PurchasesIAPImplementation.h"
#include "platform/services/metagameconnection/authentication/MetagameAuthenticationClient.h"
#include "platform/services/metagameconnection/recovery/LoginController.h"
#include "screens/onboarding/OnboardingController.h"
#include "screens/settings/SettingsViewController.h"
#include "ui/framework/popups/GenericPopup.h"

namespace Stratolance {
namespace {

using Dravo::LocalizationManager;
using Harrowen::AccountRecovery::ProviderType;

// Ties a provider to the text key of its row and to the setting that remembers the link. The
// setting is held by reference, so writing through an entry of the table changes the setting
// itself.
struct LinkableAccount {
    ProviderType provider;
    const char* nameKey;
    const Setting<bool>& isConnected;
};
const LinkableAccount LinkableAccounts[] = {
    {ProviderType::GooglePlay, "accountGooglePlay", Settings::GoogleIsConnected},
    {ProviderType::Facebook, "accountFacebook", Settings::FacebookIsConnected}};

// Removes the tags from the name and adds the rank if there is one: "Ann" becomes "Ann (Major)",
// or stays "Ann" when rank is null.
std::string DescribeAccount(const std::string& name, const Rank* rank) {
    const std::string plainName = Engine::WithoutTags(name);
    return rank ? plainName + " (" + rank->FullName() + ")" : plainName;
}

}  // namespace

void SettingsViewController::AddLinkableAccounts(Rows& rows) {
    for (const LinkableAccount& account : LinkableAccounts) {
        if (!requestors->accountSync->IsEnabled(account.provider)) continue;
        const bool connected = account.isConnected;
        // The row has one option, highlighted (0) while linked and not highlighted (-1) otherwise.
        // SettingRow lets a single option be clicked although it is selected, which is what makes
        // the logout reachable.
        rows.push_back({account.nameKey,
                        {LocalizationManager::GetLocalizedString(connected ? "accountConnected" : "accountConnect")},
                        [connected] { return connected ? 0 : -1; },
                        [this, &account](int) {
                            // Reads the setting at the time of the click, not the value from when
                            // the row was built. The cast drops the task, because both branches of
                            // the conditional must have the same type.
                            account.isConnected ? HandleAccountLogout(account.provider)
                                                : void(HandleAccountLogin(account.provider));
                        }});
    }
}

Engine::Task<> SettingsViewController::HandleAccountLogin(ProviderType provider) {
    // Players may click again while the first request is still running.
    if (requestors->accountSync->IsWaitingLoginResponse(provider) || !linking.insert(provider).second) co_return;
    // The entry in linking stays for the whole of LinkAccount, so a second click is also ignored
    // during the requests that follow the login.
    co_await LinkAccount(provider);
    // LinkAccount reports its errors and returns normally, so this line is reached after a failed
    // attempt too. Without it, the provider couldn't be tried again.
    linking.erase(provider);
}

// Runs three requests, of which each needs the one before: log in to the provider, ask which
// player is bound to that login, then bind it to the current player. The first error ends the
// sequence with its own message.
Engine::Task<> SettingsViewController::LinkAccount(ProviderType provider) {
    auto& sync = *requestors->accountSync;
    const std::string_view name = Engine::EnumName(provider);
    FeedbackManager::PlayGeneralButton();
    AnalyticsManager::TapSyncButton(name, false);

    const auto login = co_await sync.Login(provider);
    if (login.error) co_return ShowAccountSyncError(provider, *login.error, "errorAccountSyncLoginMessage");
    const auto bound = co_await sync.RecoverAccount(provider);
    if (bound.error) co_return ShowAccountSyncError(provider, *bound.error, "errorAccountSyncRecoveryMessage");
    // An empty id means that no player is bound yet, and the player's own id means that there is
    // nothing to switch to. Both cases go on to the association below.
    if (!bound->player_id().empty() && bound->player_id() != caches.player->PlayerId()) {
        if (bound->player_security_token().empty()) {
            // Without a token nobody could log in to that account, and the login of the current one would be
            // overwritten.
            co_return ShowAccountSyncError(provider, {"NoSecurityToken", "The account came without its login"},
                                           "errorAccountSyncRecoveryMessage");
        }
        // The login belongs to another player, so the current one isn't associated with it. The
        // player decides in a popup which account to keep.
        co_return OfferAccount(provider, {bound->player_id(), bound->player_security_token()});
    }
    const auto error = co_await sync.AssociateAccountToPlayer(provider);
    // Comes before the error check, so a failed association is also stored, as not connected.
    UpdateAccountButton(provider, !error);
    if (error) co_return ShowAccountSyncError(provider, *error, "errorAccountSyncAssociationMessage");
    if (provider == ProviderType::Facebook) MMPAttributionManager::OnFacebookSync();
    AnalyticsManager::AccountSynced(name);
}

void SettingsViewController::HandleAccountLogout(ProviderType provider) {
    FeedbackManager::PlayGeneralButton();
    AnalyticsManager::TapSyncButton(Engine::EnumName(provider), true);
    requestors->accountSync->Logout(provider);
}

// Stores the state of the link and saves it. The tab is built anew because the caption is fixed
// when a row is created, and a refresh changes just the highlight. If another tab is open, nothing
// is rebuilt, since ShowTab would take the player away from it.
void SettingsViewController::UpdateAccountButton(ProviderType provider, bool connected) {
    for (const LinkableAccount& account : LinkableAccounts) {
        if (account.provider == provider) account.isConnected = connected;
    }
    Settings::Save();
    if (shownTab == SettingsView::TabType::Account) ShowTab("Account");
}

// The error's code goes to the analytics alone, while its message is also inserted into the text
// of the popup.
void SettingsViewController::ShowAccountSyncError(ProviderType provider, const Quenza::QuenzaError& error,
                                                  const char* messageKey) {
    AnalyticsManager::AccountSyncError(Engine::EnumName(provider), error.code, error.msg);
    PresentViewController(factory.CreateNoticePopup({LocalizationManager::GetLocalizedString("accountSyncError"),
                                                     LocalizationManager::GetLocalizedString(messageKey, error.msg)}));
}

// Fetches the other account's profile first, so that the question can name it. If that fails, the
// question is still asked, with the first 8 characters of the id: "a1b2c3d4e5" becomes "a1b2c3d4".
void SettingsViewController::OfferAccount(ProviderType provider, const Harrowen::Authentication::Player& bound) {
    const auto ask = [this, provider, bound](const std::string& name) { AskToLoadAccount(provider, bound, name); };
    requestors->player->GetProfile(
        bound.id, WhileAlive([this, ask](const MetagameProfile& profile) {
            ask(DescribeAccount(profile.playerName, configs.Ranks().GetByXp(profile.playerXp)));
        }),
        WhileAlive([ask, id = bound.id](const MetagameError&) { ask(id.substr(0, 8)); }));
}

void SettingsViewController::AskToLoadAccount(ProviderType provider, const Harrowen::Authentication::Player& bound,
                                              const std::string& boundName) {
    const std::string ownName = DescribeAccount(caches.player->Name(), configs.Ranks().GetByXp(caches.player->XP()));
    std::string question = LocalizationManager::GetLocalizedString("accountSyncConfirmation", boundName, ownName);
    // Without a link to one of these services, the account that the player leaves couldn't be
    // found again through them, so the question gets a second paragraph that says so.
    const bool isConnected =
        std::ranges::any_of(LinkableAccounts, [](const LinkableAccount& account) { return account.isConnected.Get(); });
    if (!isConnected) question += "\n\n" + LocalizationManager::GetLocalizedString("accountSyncNoWayBack", ownName);
    auto popup = factory.CreateGenericPopupViewController();
    // "No" logs out of the provider, which undoes the login made by LinkAccount. Both answers come
    // after this method has returned, so the lambdas hold copies of the provider and the player.
    popup->SetupTwoButtons({LocalizationManager::GetLocalizedString("accountSyncTitle"), question},
                           {GenericPopupButtonColor::White, CapitalText("no"),
                            WhileAlive([this, provider] { requestors->accountSync->Logout(provider); })},
                           {GenericPopupButtonColor::Green, CapitalText("yes"),
                            WhileAlive([this, provider, bound] { LoadAccount(provider, bound); })},
                           [] {});
    PresentViewController(std::move(popup));
}

void SettingsViewController::LoadAccount(ProviderType provider, const Harrowen::Authentication::Player& bound) {
    AnalyticsManager::AccountRecovered(Engine::EnumName(provider), bound.id);
    // Must come before the write, which replaces the login of the account that the player leaves.
    AuthFile::KeepCopy();
    AuthFile::GetAuthFilePersistency().Write(bound);
    EnvPlayerPrefs::SessionCount = 0;
    EnvPlayerPrefs::BelongTo(bound.id);
    // The links to other services belong to the account that the player leaves.
    for (const LinkableAccount& account : LinkableAccounts) account.isConnected = false;
    // Must follow the loop, which has cleared this provider's link as well. Afterwards this is the
    // one link that is set, and the call saves the cleared ones along with it.
    UpdateAccountButton(provider, true);
    OnboardingController::ResetOnboardingVersion();
    // Comes last, when the new login and the settings have been written.
    appDelegate.RestartGame();
}

// Purchases

void SettingsViewController::HandleRestorePurchases() {
    FeedbackManager::PlayGeneralButton();
    // The input stays blocked until EndRestoring, which is reached by the finish event or by the
    // timeout.
    view->SetInputBlockerVisible(true);
    // Subscribe before the request, because this event may be raised before the request is answered.
    restoring = requestors->purchase->OnRestorePurchasesFinish.Subscribe([this] {
        // An empty subscription is how GiveUpRestoring sees that the attempt is over.
        restoring.Reset();
        EndRestoring(factory.CreateRestorePurchasesSuccess([app = &appDelegate] { app->RestartGame(); }));
    });
    // The number tells attempts apart. If attempt 2 starts while the timer of attempt 1 is
    // running, restorings is 2, and the first timer ends without a notice.
    const int number = ++restorings;
    const std::function<void()> noteAnswer = WhileAlive([this, number] { answeredRestoring = number; });
    // The server has to answer before the store's items are updated. The answer is noted through
    // WhileAlive because that touches this controller, but the update doesn't depend on the
    // screen.
    requestors->purchase->WillRestorePurchases([noteAnswer] {
        noteAnswer();
        StoreIapGetter::GetIap().UpdateItems();
    });
    GiveUpRestoring(number);
}

// Ends an attempt that takes longer than the configured number of seconds. It does nothing if the
// finish event has come or a newer attempt has begun.
Engine::Task<> SettingsViewController::GiveUpRestoring(int restoringNumber) {
    co_await Engine::Delay(Engine::TimeSpan::FromSeconds(configs.RestorePurchasesData().Timeout()));
    if (!restoring || restorings != restoringNumber) co_return;
    // The store isn't asked before the server has answered, so the purchases may still arrive.
    if (answeredRestoring == restoringNumber) restoring.Reset();
    EndRestoring(factory.CreateRestorePurchasesTimedOut([] {}));
}

// Releases the input before the notice is presented, in the same way for success and timeout.
void SettingsViewController::EndRestoring(std::unique_ptr<ViewController> notice) {
    view->SetInputBlockerVisible(false);
    PresentWhenFree(std::move(notice));
}

}  // namespace Stratolance
