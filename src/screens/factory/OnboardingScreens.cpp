/*
 * Builds the dialogs and info screens that guide new players. The caller supplies the finished
 * texts, and no services are passed, so these screens don't depend on Inject.
 */
#include "screens/ViewControllerFactory.h"
#include "screens/onboarding/DialogViewController.h"
#include "screens/onboarding/OnboardingInfoViewController.h"

namespace Stratolance {

std::unique_ptr<DialogViewController> ViewControllerFactory::CreateDialogViewController(
    DialogCharacterType characterType, std::vector<std::string> messages) {
    // The messages come by value and are moved on, so a caller can hand over a temporary list
    // without a copy.
    return std::make_unique<DialogViewController>(characterType, std::move(messages));
}

std::unique_ptr<OnboardingInfoViewController> ViewControllerFactory::CreateOnboardingInfoViewController(
    const std::string& title, std::vector<std::string> messages, float delay) {
    return std::make_unique<OnboardingInfoViewController>(title, std::move(messages), delay);
}

}  // namespace Stratolance
