// What clans are made of.
#include "data/GameCollections.h"
#include "screens/ViewControllerFactory.h"
#include "screens/clans/ClanBadgeViewController.h"
#include "screens/clans/ClanViewController.h"
#include "screens/clans/ClanWarsInfoPopupViewController.h"
#include "screens/clans/ClanWarsViewController.h"
#include "screens/clans/CreateClanViewController.h"
#include "screens/clans/JoinClanViewController.h"

namespace Stratolance {

std::unique_ptr<Stratolance::CreateClanViewController> ViewControllerFactory::CreateCreateClanViewController() {
    return std::make_unique<Stratolance::CreateClanViewController>(Services());
}

std::unique_ptr<ClanViewController> ViewControllerFactory::CreatePlayerClanViewController() {
    return std::make_unique<ClanViewController>(Services(), std::nullopt);
}

std::unique_ptr<ClanViewController> ViewControllerFactory::CreateClanViewController(const MetagameClan& clan) {
    return std::make_unique<ClanViewController>(Services(), clan);
}

std::unique_ptr<JoinClanViewController> ViewControllerFactory::CreateJoinClanViewController() {
    return std::make_unique<JoinClanViewController>(Services());
}

std::unique_ptr<SearchClanViewController> ViewControllerFactory::CreateSearchClanViewController() {
    return std::make_unique<SearchClanViewController>(Services());
}

std::unique_ptr<ClanWarsViewController> ViewControllerFactory::CreateClanWarsViewController(const std::string& warId) {
    return std::make_unique<ClanWarsViewController>(Services(), warId);
}

std::unique_ptr<ClanWarsInfoPopupViewController> ViewControllerFactory::CreateClanWarsInfoPopupViewController() {
    return std::make_unique<ClanWarsInfoPopupViewController>(Services());
}

std::unique_ptr<ClanWarsRewardProgressionViewController>
ViewControllerFactory::CreateClanWarsRewardProgressionViewController() {
    return std::make_unique<ClanWarsRewardProgressionViewController>(Services());
}

std::unique_ptr<ClanWarsRewardsViewController> ViewControllerFactory::CreateClanWarsRewardsViewController() {
    return std::make_unique<ClanWarsRewardsViewController>(Services());
}

std::unique_ptr<ClanBadgeViewController> ViewControllerFactory::CreateClanBadgeCreationViewController(
    const protos::ClanBadge& clanBadge) {
    return std::make_unique<ClanBadgeViewController>(collections.clanBadges, clanBadge);
}

}  // namespace Stratolance
