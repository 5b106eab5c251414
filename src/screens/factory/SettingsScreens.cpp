// Settings, inbox and reminders.
#include "screens/ViewControllerFactory.h"
#include "screens/account/AccountBannedViewController.h"
#include "screens/account/AccountSyncViewController.h"
#include "screens/account/GdprViewController.h"
#include "screens/account/InboxViewController.h"
#include "screens/reminders/RatingViewController.h"
#include "screens/settings/SettingsViewController.h"

namespace Stratolance {

std::unique_ptr<InboxViewController> ViewControllerFactory::CreateInboxViewController() {
    return std::make_unique<InboxViewController>(Services());
}

std::unique_ptr<SettingsViewController> ViewControllerFactory::CreateSettingsViewController() {
    return std::make_unique<SettingsViewController>(Services(), appDelegate);
}

std::unique_ptr<RatingViewController> ViewControllerFactory::CreateRatingViewController() {
    return std::make_unique<RatingViewController>();
}

std::unique_ptr<AccountSyncViewController> ViewControllerFactory::CreateAccountSyncViewController() {
    return std::make_unique<AccountSyncViewController>(Services());
}

std::unique_ptr<GdprViewController> ViewControllerFactory::CreateGdprViewController() {
    return std::make_unique<GdprViewController>(configCollection);
}

std::unique_ptr<AccountBannedViewController> ViewControllerFactory::CreateAccountBannedView(
    Engine::DateTime bannedUntil, const std::string& abuseTypeKey, const std::string& playerId) {
    return std::make_unique<AccountBannedViewController>(configCollection, bannedUntil, abuseTypeKey, playerId,
                                                         *customerSupport);
}

}  // namespace Stratolance
