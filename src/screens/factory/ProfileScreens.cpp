// Who players are.
#include "screens/ViewControllerFactory.h"
#include "screens/profile/ChangeFlagViewController.h"
#include "screens/profile/ChangeNameViewController.h"
#include "screens/profile/PlayerProfileViewController.h"
#include "screens/reports/ReportViewController.h"

namespace Stratolance {

std::unique_ptr<PlayerProfileViewController> ViewControllerFactory::CreatePlayerProfileViewController(
    const std::string& playerId) {
    return std::make_unique<PlayerProfileViewController>(Services(), playerId);
}

std::unique_ptr<ReportViewController> ViewControllerFactory::CreateReportViewController(const ReportInfo& reportInfo) {
    return std::make_unique<ReportViewController>(Services(), reportInfo);
}

std::unique_ptr<ChangeNameViewController> ViewControllerFactory::CreateChangeNameViewController() {
    return std::make_unique<ChangeNameViewController>(Services());
}

std::unique_ptr<ChangeFlagViewController> ViewControllerFactory::CreateChangeFlagViewController() {
    return std::make_unique<ChangeFlagViewController>(Services());
}

}  // namespace Stratolance
