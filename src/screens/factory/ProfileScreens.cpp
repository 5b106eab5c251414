// Player profiles.
#include "screens/ViewControllerFactory.h"
#include "screens/profile/PlayerProfileViewController.h"
#include "screens/reports/ReportViewController.h"

namespace Stratolance {

// The caller picks whose profile opens: playerId goes unchecked into the controller, next to the
// shared Services().
std::unique_ptr<PlayerProfileViewController> ViewControllerFactory::CreatePlayerProfileViewController(
    const std::string& playerId) {
    return std::make_unique<PlayerProfileViewController>(Services(), playerId);
}

// The details of the report go on unchanged, and the caller becomes the owner of the new
// controller.
std::unique_ptr<ReportViewController> ViewControllerFactory::CreateReportViewController(const ReportInfo& reportInfo) {
    return std::make_unique<ReportViewController>(Services(), reportInfo);
}

}  // namespace Stratolance
