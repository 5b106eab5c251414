#include "screens/hangar/scene/HangarJet.h"

#include "match/render/aircraft/AircraftCustomization.h"
#include "match/render/aircraft/PresentationAircraftVisualsController.h"
#include "screens/hangar/scene/LandingGear.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<HangarJet> registered;
}  // namespace

void HangarJet::ChangeJet(const std::string& aircraftId, const AircraftPaint& paint) {
    if (aircraftId == currentJetId) return ChangeCustomization(paint);
    currentJetId = aircraftId;
    currentPaint = {};
    while (jetObjectPivot->ChildCount()) jetObjectPivot->Child(0).DestroyNow();
    const Match::AircraftShape& shape = Match::AircraftShape::Of(aircraftId);
    Engine::Entity& jet = Engine::Entity::Create(aircraftId, jetObjectPivot.Get());
    jet.Add<Match::PresentationAircraftVisualsController>().Setup(shape);
    jet.SetLocalPosition({0, ShowLandingGear(shape.recipe, shape.model, jet), 0});
    ChangeCustomization(paint);
}

void HangarJet::ChangeCustomization(const AircraftPaint& paint) {
    auto* customization = jetObjectPivot->GetInChildren<Match::AircraftCustomization>();
    if (!customization || paint == currentPaint) return;
    currentPaint = paint;
    customization->ChangeCustomization(paint.decals, paint.paintJob);
}

}  // namespace Stratolance
