/*
 * Builds the match and tutorial screens on a smaller set of services than the other screens get,
 * but with the aircraft visuals added. Those visuals belong to the factory, which therefore must
 * outlive the screens.
 */
#include "match/render/aircraft/AircraftVisualCollection.h"
#include "match/tutorial/views/ControlSelectionViews.h"
#include "screens/ViewControllerFactory.h"
#include "screens/match/MatchViewController.h"
#include "screens/tutorial/TutorialViewController.h"

namespace Stratolance {

// Fields are filled by position. Dereferences the wireframe and the caches, so Inject must come
// first.
GameplayServices ViewControllerFactory::MatchServices() {
    return {*wireframe, *this, *cacheCollection, requestorCollection, configCollection, collections, *aircraftVisuals};
}

std::unique_ptr<MatchViewController> ViewControllerFactory::CreateGameplayViewController() {
    return std::make_unique<MatchViewController>(MatchServices());
}

std::unique_ptr<TutorialViewController> ViewControllerFactory::CreateTutorialViewController() {
    return std::make_unique<TutorialViewController>(MatchServices(), appDelegate);
}

// Takes no services, so it works without Inject.
std::unique_ptr<Match::PlayerExperienceSelectionViewController>
ViewControllerFactory::CreatePlayerExperienceSelectionViewController() {
    return std::make_unique<Match::PlayerExperienceSelectionViewController>();
}

}  // namespace Stratolance
