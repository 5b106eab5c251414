// The arena.
#include "screens/arena/ArenaChallengeLineupViewController.h"
#include "screens/arena/ArenaMatchViewController.h"
#include "screens/arena/ArenaRewardsPopupViewController.h"
#include "screens/arena/ArenaSquadViewController.h"
#include "screens/arena/ArenaSummaryViewController.h"
#include "screens/arena/ArenaViewController.h"
#include "screens/arena/BattleHistoryViewController.h"

namespace Stratolance {

std::unique_ptr<ArenaViewController> ViewControllerFactory::CreateArenaViewController() {
    return std::make_unique<ArenaViewController>(Services());
}

std::unique_ptr<ArenaSquadViewController> ViewControllerFactory::CreateArenaSquadViewController() {
    return std::make_unique<ArenaSquadViewController>(Services());
}

std::unique_ptr<ArenaChallengeLineupViewController> ViewControllerFactory::CreateArenaChallengeLineupViewController() {
    return std::make_unique<ArenaChallengeLineupViewController>(Services());
}

std::unique_ptr<ArenaMatchViewController> ViewControllerFactory::CreateArenaMatchViewController() {
    return std::make_unique<ArenaMatchViewController>(Services());
}

std::unique_ptr<ArenaSummaryViewController> ViewControllerFactory::CreateArenaSummaryViewController(SummaryInfo winner,
                                                                                                    SummaryInfo loser) {
    return std::make_unique<ArenaSummaryViewController>(Services(), std::move(winner), std::move(loser));
}

std::unique_ptr<ArenaRewardsPopupViewController> ViewControllerFactory::CreateArenaRewardsPopupViewController() {
    return std::make_unique<ArenaRewardsPopupViewController>(Services());
}

std::unique_ptr<BattleHistoryViewController> ViewControllerFactory::CreateBattleHistoryViewController() {
    return std::make_unique<BattleHistoryViewController>(Services());
}

}  // namespace Stratolance
