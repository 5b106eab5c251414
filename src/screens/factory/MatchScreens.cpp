#include "engine/world/World.h"
#include "match/render/aircraft/AircraftVisualCollection.h"
#include "screens/ViewControllerFactory.h"
#include "screens/match/MatchViewController.h"

namespace Stratolance {

static const Engine::WorldLocal<Match::AircraftVisualCollection> aircraftVisuals;

std::unique_ptr<MatchViewController> ViewControllerFactory::CreateGameplayViewController() {
    return std::make_unique<MatchViewController>(GameplayServices{
        *wireframe, *this, *cacheCollection, requestorCollection, configCollection, collections, *aircraftVisuals});
}

}  // namespace Stratolance
