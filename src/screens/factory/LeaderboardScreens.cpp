// Leaderboards of players and clans.
#include "screens/ViewControllerFactory.h"
#include "screens/leaderboard/LeaderboardViewController.h"

namespace Stratolance {

// The caller picks the leaderboard to start with; it is passed on unchanged, next to the services
// from Inject.
std::unique_ptr<LeaderboardViewController> ViewControllerFactory::CreateLeaderboardViewController(
    LeaderboardType initial) {
    return std::make_unique<LeaderboardViewController>(Services(), initial);
}

}  // namespace Stratolance
