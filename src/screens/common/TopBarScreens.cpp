// Opens the screens that the buttons of the top bar lead to.
#include "screens/account/InboxViewController.h"
#include "screens/common/TopBarViewController.h"
#include "screens/leaderboard/LeaderboardViewController.h"
#include "screens/lobby/FuelDetailsViewController.h"
#include "screens/profile/ChangeFlagViewController.h"
#include "screens/profile/PlayerProfileViewController.h"
#include "screens/ranks/RanksViewController.h"
#include "screens/settings/SettingsViewController.h"

namespace Stratolance {

// Compares the name with one literal after another, so a new button needs a branch here, spelled
// as TopBar raises it. "back" has no branch because HandleTopBar in
// TopBarViewControllerImplementation takes it first. Any other name without a branch, such as
// "screenshot", ends in false, which HandleTopBar answers with a toast.
bool OpenFromTopBar(ViewController& screen, const ScreenServices& services, const std::string& button) {
    ViewControllerFactory& factory = services.factory;
    if (button == "hardCurrency") {
        HandleStoreCellClick(screen, services, StoreCellType::HardCurrency);
    } else if (button == "softCurrency") {
        HandleStoreCellClick(screen, services, StoreCellType::SoftCurrency);
    } else if (button == "fuel") {
        screen.PresentViewController(factory.CreateFuelDetailsViewController());
    } else if (button == "ranks") {
        screen.PresentViewController(factory.CreateRanksViewController());
    } else if (button == "league") {
        screen.PresentViewController(factory.CreateLeaderboardViewController(LeaderboardType::League));
    } else if (button == "changeName") {
        // The profile needs an id, and the player's own is read from the cache at the moment of
        // the click.
        screen.PresentViewController(factory.CreatePlayerProfileViewController(services.caches.player->PlayerId()));
    } else if (button == "changeFlag") {
        screen.PresentViewController(factory.CreateChangeFlagViewController());
    } else if (button == "ranking") {
        // Uses the same controller as "league" above; the type alone tells the two leaderboards
        // apart.
        screen.PresentViewController(factory.CreateLeaderboardViewController(LeaderboardType::Global));
    } else if (button == "settings") {
        screen.PresentViewController(factory.CreateSettingsViewController());
    } else if (button == "community") {
        screen.PresentViewController(factory.CreateInboxViewController());
    } else if (button == "chat") {
        // The wireframe presents the chat, so the given screen plays no part in this branch.
        services.wireframe.PresentChatView();
    } else {
        return false;
    }
    return true;
}

}  // namespace Stratolance
