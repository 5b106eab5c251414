/*
 * Builds the screen of a conquest run and the popups for continuing, aborting and finishing one.
 * Each of them gets Services() and the towerId, so Inject must have been called first. Nothing
 * about the run is kept here: the caller passes in the rewards, the continue callback and whether
 * the run is a continued one.
 */
#include "screens/ViewControllerFactory.h"
#include "screens/conquest/StratoConquestRunPopups.h"
#include "screens/conquest/StratoConquestViewController.h"

namespace Stratolance {

// continuedRun is passed on unchecked, so the caller has to know whether a run on this tower
// already exists.
std::unique_ptr<StratoConquestViewController> ViewControllerFactory::CreateStratoConquestViewController(
    const std::string& towerId, bool continuedRun) {
    return std::make_unique<StratoConquestViewController>(Services(), appDelegate, towerId, continuedRun);
}

std::unique_ptr<StratoConquestContinueRunPopupViewController>
ViewControllerFactory::CreateStratoConquestContinueRunPopupViewController(const std::string& towerId,
                                                                          std::function<void()> continueCallback) {
    // The callback came in by value, so it can be moved on to the popup without copying what it
    // captures.
    return std::make_unique<StratoConquestContinueRunPopupViewController>(Services(), towerId,
                                                                          std::move(continueCallback));
}

std::unique_ptr<StratoConquestAbortRunPopupViewController>
ViewControllerFactory::CreateStratoConquestAbortRunPopupViewController(const std::string& towerId,
                                                                       const Reward& rewards) {
    return std::make_unique<StratoConquestAbortRunPopupViewController>(Services(), towerId, rewards);
}

std::unique_ptr<StratoConquestFinishedRunPopupViewController>
ViewControllerFactory::CreateStratoConquestFinishedRunPopupViewController(const std::string& towerId,
                                                                          const Reward& rewards) {
    return std::make_unique<StratoConquestFinishedRunPopupViewController>(Services(), towerId, rewards);
}

}  // namespace Stratolance
