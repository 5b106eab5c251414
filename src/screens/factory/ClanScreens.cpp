// Screens of clans and clan wars.
#include "data/GameCollections.h"
#include "screens/ViewControllerFactory.h"
#include "screens/clans/ClanBadgeViewController.h"
#include "screens/clans/ClanViewController.h"
#include "screens/clans/ClanWarsViewController.h"
#include "screens/clans/CreateClanViewController.h"

namespace Stratolance {

// Builds the same screen class as CreateClanViewController, but passes std::nullopt for the clan.
// The empty optional is what tells the two uses apart.
std::unique_ptr<ClanViewController> ViewControllerFactory::CreatePlayerClanViewController() {
    return std::make_unique<ClanViewController>(Services(), std::nullopt);
}

// Services() dereferences the wireframe and the caches, so Inject must have run before this or
// another screen built from Services() is created.
std::unique_ptr<ClanViewController> ViewControllerFactory::CreateClanViewController(const MetagameClan& clan) {
    return std::make_unique<ClanViewController>(Services(), clan);
}

std::unique_ptr<ClanWarsViewController> ViewControllerFactory::CreateClanWarsViewController(const std::string& warId) {
    return std::make_unique<ClanWarsViewController>(Services(), warId);
}

std::unique_ptr<ClanWarsRewardProgressionViewController>
ViewControllerFactory::CreateClanWarsRewardProgressionViewController(const MetagameClanWar& war) {
    return std::make_unique<ClanWarsRewardProgressionViewController>(Services(), war);
}

// Takes the badge collection and a starting badge instead of Services(), so unlike the other clan
// screens it uses nothing that Inject provides.
std::unique_ptr<ClanBadgeViewController> ViewControllerFactory::CreateClanBadgeCreationViewController(
    const protos::ClanBadge& clanBadge) {
    return std::make_unique<ClanBadgeViewController>(collections.clanBadges, clanBadge);
}

}  // namespace Stratolance
