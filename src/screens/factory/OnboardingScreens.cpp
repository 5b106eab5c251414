#include "screens/ViewControllerFactory.h"
#include "screens/onboarding/DialogViewController.h"

namespace Stratolance {

std::unique_ptr<DialogViewController> ViewControllerFactory::CreateDialogViewController(
    DialogCharacterType characterType, std::vector<std::string> messages) {
    return std::make_unique<DialogViewController>(characterType, std::move(messages));
}

}  // namespace Stratolance
