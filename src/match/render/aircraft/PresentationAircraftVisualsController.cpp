#include "match/render/aircraft/PresentationAircraftVisualsController.h"

namespace Stratolance::Match {

static const Engine::RegisterComponents<PresentationAircraftVisualsController> presentationVisualsRegistered;

void PresentationAircraftVisualsController::Setup(const AircraftShape& shape) {
    for (const LodJetParts& level : ShowAircraft(shape, Owner())) {
        meshRenderers.insert(meshRenderers.end(), level.renderers.begin(), level.renderers.end());
    }
}

}  // namespace Stratolance::Match
