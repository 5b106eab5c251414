// Screens of the arms race.
#include "screens/ViewControllerFactory.h"
#include "screens/armsrace/ArmsRaceToastViewController.h"
#include "screens/armsrace/ArmsRaceViewController.h"
#include "screens/armsrace/ClassicArmsRaceViewController.h"

namespace Stratolance {

// Returns the base type because the cache decides at each call which of two screens is created. A
// screen that is already open isn't affected by a later change.
std::unique_ptr<ViewController> ViewControllerFactory::CreateArmsRaceViewController() {
    if (!cacheCollection->armsRace->EnableNewView()) return std::make_unique<ClassicArmsRaceViewController>(Services());
    return std::make_unique<ArmsRaceViewController>(Services());
}

std::unique_ptr<ViewController> ViewControllerFactory::CreateArmsRaceToastViewController() {
    // The toast gets just the arms race cache, not the full services.
    return std::make_unique<ArmsRaceToastViewController>(*cacheCollection->armsRace);
}

}  // namespace Stratolance
