/*
 * Keeps one aircraft model under the pivot and replaces it when another identifier is requested.
 * ChangeJet and ChangeJetToShadow both go through PlaceJet, which records the identifier and the
 * length and forgets the last paint. ChangeCustomization compares with that record, so that an
 * unchanged paint isn't applied again.
 */
#include "screens/hangar/scene/HangarJet.h"

#include "match/render/aircraft/AircraftCustomization.h"
#include "match/render/aircraft/PresentationAircraftVisualsController.h"
#include "screens/hangar/scene/LandingGear.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<HangarJet> registered;
}  // namespace

void HangarJet::ChangeJet(const std::string& prefabIdentifier, const AircraftPaint& paint) {
    if (prefabIdentifier != currentJetId) PlaceJet(prefabIdentifier);
    ChangeCustomization(paint);
}

void HangarJet::ChangeJetToShadow() {
    constexpr const char* ShadowId = "ShadowPresentationPrefab";
    if (currentJetId == ShadowId) return;
    const auto black = Engine::Material::Create("Lit");
    black->Set("_BaseColor", Engine::Color{0.012f, 0.016f, 0.024f, 1});
    black->Set("_Smoothness", 0.3f);
    // Each part keeps its number of material slots, all filled with the same black.
    for (Engine::MeshRenderer* part : PlaceJet(ShadowId).GetAllInChildren<Engine::MeshRenderer>()) {
        part->SetSharedMaterials(std::vector(part->SharedMaterials().size(), black));
    }
}

Engine::Entity& HangarJet::PlaceJet(const std::string& prefabIdentifier) {
    currentJetId = prefabIdentifier;
    // A new model starts unpainted. If the old paint stayed on record, ChangeCustomization would
    // skip it when the new model is to get the same one.
    currentPaint = {};
    while (jetObjectPivot->ChildCount()) jetObjectPivot->Child(0).DestroyNow();
    const Match::AircraftShape& shape = Match::AircraftShape::Of(prefabIdentifier);
    length = shape.recipe.length;
    Engine::Entity& jet = Engine::Entity::Create(prefabIdentifier, jetObjectPivot.Get());
    jet.Add<Match::PresentationAircraftVisualsController>().Setup(shape);
    jet.SetLocalPosition({0, ShowLandingGear(shape.recipe, shape.model, jet), 0});
    return jet;
}

void HangarJet::ChangeCustomization(const AircraftPaint& paint) {
    auto* customization = jetObjectPivot->GetInChildren<Match::AircraftCustomization>();
    // If there is nothing to paint, currentPaint stays as it was, so that a later call tries
    // again.
    if (!customization || paint == currentPaint) return;
    currentPaint = paint;
    customization->ChangeCustomization(paint.decals, paint.paintJob);
}

void HangarJet::Describe(Engine::Fields& fields) {
    fields("jetObjectPivot", jetObjectPivot);
}

}  // namespace Stratolance
