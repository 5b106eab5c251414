// Settings, inbox and reminders.
#include "screens/ViewControllerFactory.h"
#include "screens/reminders/RatingViewController.h"

namespace Stratolance {

std::unique_ptr<RatingViewController> ViewControllerFactory::CreateRatingViewController() {
    return std::make_unique<RatingViewController>();
}

}  // namespace Stratolance
