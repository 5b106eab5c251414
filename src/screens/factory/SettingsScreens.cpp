// Settings and account.
#include "screens/ViewControllerFactory.h"
#include "screens/account/AccountBannedViewController.h"
#include "screens/account/GdprViewController.h"
#include "screens/settings/SettingsViewController.h"

namespace Stratolance {

// Gets appDelegate in addition to Services(), so it must be set before the settings are opened.
std::unique_ptr<SettingsViewController> ViewControllerFactory::CreateSettingsViewController() {
    return std::make_unique<SettingsViewController>(Services(), appDelegate);
}

// Needs only configCollection and none of the other services.
std::unique_ptr<GdprViewController> ViewControllerFactory::CreateGdprViewController() {
    return std::make_unique<GdprViewController>(configCollection);
}

// customerSupport has to be set before this call, because it is dereferenced for the last
// argument. Like the GDPR screen, this one is built without Services().
std::unique_ptr<AccountBannedViewController> ViewControllerFactory::CreateAccountBannedView(
    Engine::DateTime bannedUntil, const std::string& abuseTypeKey, const std::string& playerId) {
    return std::make_unique<AccountBannedViewController>(configCollection, bannedUntil, abuseTypeKey, playerId,
                                                         *customerSupport);
}

}  // namespace Stratolance
