// Screens of the arena.
#include "screens/ViewControllerFactory.h"
#include "screens/arena/ArenaSummaryViewController.h"

namespace Stratolance {

// Winner and loser have the same type, so the compiler won't notice if they are swapped. Both are
// moved on to the screen to avoid copies.
std::unique_ptr<ArenaSummaryViewController> ViewControllerFactory::CreateArenaSummaryViewController(SummaryInfo winner,
                                                                                                    SummaryInfo loser) {
    return std::make_unique<ArenaSummaryViewController>(Services(), std::move(winner), std::move(loser));
}

}  // namespace Stratolance
