#include "screens/hangar/scene/HangarJet.h"

#include "engine/generate/MeshBuilder.h"
#include "match/render/aircraft/AircraftCustomization.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<HangarJet> registered;

using Engine::Vector3;

/// Metres between the belly and the floor.
constexpr float Clearance = 1.15f;

/// A cylinder along the x axis.
void AddWheel(Engine::MeshBuilder& gear, Vector3 center, float radius, float width) {
    constexpr int Corners = 20;
    const auto ring = [&](float x, float size) {
        std::vector<Vector3> points;
        for (int i = 0; i < Corners; ++i) {
            const float angle = 2 * Engine::Pi * float(i) / Corners;
            points.push_back(center + Vector3{x, std::cos(angle) * size, -std::sin(angle) * size});
        }
        return points;
    };
    gear.SetColor(Engine::Color::Rgb(0x1E2023));
    gear.Loft({ring(-width / 2, radius * 0.86f), ring(-width * 0.36f, radius), ring(width * 0.36f, radius),
               ring(width / 2, radius * 0.86f)},
              true, true);
    gear.SetColor(Engine::Color::Rgb(0xB9C0C6));
    gear.Loft({ring(-width / 2 - 0.02f, radius * 0.5f), ring(width / 2 + 0.02f, radius * 0.5f)}, true, true);
}

/// A leg from the belly to the floor, with its wheels.
void AddLeg(Engine::MeshBuilder& gear, Vector3 foot, float belly, float radius, bool twin) {
    gear.SetColor(Engine::Color::Rgb(0xD5DADF));
    const float top = belly + 0.5f;
    gear.Box({foot.x, (top + radius) / 2, foot.z}, {0.16f, top - radius, 0.2f});
    gear.Box({foot.x, radius, foot.z}, {twin ? 0.62f : 0.4f, 0.12f, 0.12f});
    gear.Box({foot.x, belly - 0.1f, foot.z + 0.55f}, {0.1f, 0.1f, 1.1f});
    if (twin) {
        for (float side : {-1.f, 1.f}) AddWheel(gear, {foot.x + side * 0.24f, radius, foot.z}, radius, 0.2f);
    } else {
        const float out = foot.x < 0 ? -0.26f : 0.26f;
        AddWheel(gear, {foot.x + out, radius, foot.z}, radius, 0.32f);
    }
}

void ShowLandingGear(const Engine::JetRecipe& recipe, Engine::Entity& parent) {
    Engine::MeshBuilder gear;
    const float track = std::max(recipe.engineSpacing * 0.75f, 1.5f);
    AddLeg(gear, {0, 0, recipe.length * 0.27f}, Clearance, 0.34f, true);
    for (float side : {-1.f, 1.f}) AddLeg(gear, {side * track, 0, -recipe.length * 0.09f}, Clearance, 0.48f, false);
    auto& renderer = Engine::Entity::Create("Landing gear", &parent).Add<Engine::MeshRenderer>();
    renderer.mesh = gear.Finish();
    auto metal = Engine::Material::Create("Lit");
    metal->Set("_Smoothness", 0.5f);
    renderer.SetSharedMaterial(metal);
}
}  // namespace

void HangarJet::ChangeJet(const std::string& aircraftId, const AircraftPaint& paint) {
    if (aircraftId == currentJetId) return ChangeCustomization(paint);
    currentJetId = aircraftId;
    currentPaint = {};
    while (jetObjectPivot->ChildCount()) jetObjectPivot->Child(0).DestroyNow();
    const Match::AircraftShape& shape = Match::AircraftShape::Of(aircraftId);
    Engine::Entity& jet = Engine::Entity::Create(aircraftId, jetObjectPivot.Get());
    jet.SetLocalPosition({});
    Match::ShowAircraft(shape, jet);
    float lowest = 0;
    for (Vector3 corner : shape.model.hull) lowest = std::min(lowest, corner.y);
    jet.SetLocalPosition({0, Clearance - lowest, 0});
    ShowLandingGear(shape.recipe, *jetObjectPivot);
    ChangeCustomization(paint);
}

void HangarJet::ChangeCustomization(const AircraftPaint& paint) {
    auto* customization = jetObjectPivot->GetInChildren<Match::AircraftCustomization>();
    if (!customization || paint == currentPaint) return;
    currentPaint = paint;
    customization->ChangeCustomization(paint.decals, paint.paintJob);
}

}  // namespace Stratolance
