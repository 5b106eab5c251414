// Screens that lead into a match.
#include "core/IAppDelegate.h"
#include "data/GameCollections.h"
#include "screens/ViewControllerFactory.h"
#include "screens/lobby/BattleViewController.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/lobby/MatchmakingViewController.h"
#include "screens/lobby/PartySetupViewController.h"

namespace Stratolance {

std::unique_ptr<LobbyViewController> ViewControllerFactory::CreateLobbyViewController() {
    // The gameplay initializer is dereferenced at once, so the app delegate must already have one
    // when the lobby is created.
    return std::make_unique<LobbyViewController>(Services(), *appDelegate.GetGameplayInitializer());
}

std::unique_ptr<BattleViewController> ViewControllerFactory::CreateBattleViewController() {
    // Has the same two preconditions as the lobby: Inject was called and the gameplay initializer
    // exists.
    return std::make_unique<BattleViewController>(Services(), *appDelegate.GetGameplayInitializer());
}

std::unique_ptr<MatchmakingViewController> ViewControllerFactory::CreateMatchmakingViewController(
    const std::string& gameMode, const std::string& region) {
    // The tips come straight from the game collections. The mode and the region are not checked
    // here, so the caller must pass valid ones.
    return std::make_unique<MatchmakingViewController>(Services(), collections.tips,
                                                       *appDelegate.GetGameplayInitializer(), gameMode, region);
}

// Needs no gameplay initializer, unlike the other lobby screens, so it can be created before there
// is one.
std::unique_ptr<PartySetupViewController> ViewControllerFactory::CreatePartySetupViewController(
    const std::string& gameMode) {
    return std::make_unique<PartySetupViewController>(Services(), gameMode);
}

}  // namespace Stratolance
