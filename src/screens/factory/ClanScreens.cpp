// What clans are made of.
#include "data/GameCollections.h"
#include "screens/ViewControllerFactory.h"
#include "screens/clans/ClanBadgeViewController.h"
#include "screens/clans/CreateClanViewController.h"

namespace Stratolance {

std::unique_ptr<CreateClanViewController> ViewControllerFactory::CreateCreateClanViewController() {
    return std::make_unique<CreateClanViewController>(Services());
}

std::unique_ptr<ClanBadgeViewController> ViewControllerFactory::CreateClanBadgeCreationViewController(
    const protos::ClanBadge& clanBadge) {
    return std::make_unique<ClanBadgeViewController>(collections.clanBadges, clanBadge);
}

}  // namespace Stratolance
