/*
 * Builds the model below the component's entity and gathers the renderers of all its detail
 * levels, so that SetPaintjobData reaches each of them.
 */
#include "match/render/aircraft/PresentationAircraftVisualsController.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<PresentationAircraftVisualsController> registered;

void PresentationAircraftVisualsController::Setup(const AircraftShape& shape) {
    for (const LodJetParts& level : ShowAircraft(shape, Owner())) {
        meshRenderers.insert(meshRenderers.end(), level.renderers.begin(), level.renderers.end());
    }
}

}  // namespace Stratolance::Match
