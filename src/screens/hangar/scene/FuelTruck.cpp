/*
 * Builds a fuel truck in code: each helper adds one group of parts to a shared MeshBuilder, and
 * Make turns them into a single mesh. One material covers the whole truck, so its colours come
 * from the builder, where SetColor applies to the shapes added after it. OnCreate puts the mesh on
 * the component's own entity and adds the warning light as a child. OnFrame switches only that
 * child on and off, and relies on OnCreate having made it.
 */
#include "screens/hangar/scene/FuelTruck.h"

#include "engine/generate/MeshBuilder.h"
#include "engine/render/Renderer.h"
#include "engine/world/World.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<FuelTruck> registered;
}

/// Builds the truck. Lengths are in metres, and the cab faces forward.
namespace Tanker {

using Engine::Color, Engine::MeshBuilder, Engine::Vector3;

constexpr Color Paint = Color::Rgb(0xD9A22E), White = Color::Rgb(0xD5DADD), Steel = Color::Rgb(0x8B949C),
                Dark = Color::Rgb(0x23272C), Rubber = Color::Rgb(0x17181A), Glass = Color::Rgb(0x14202B, 0.1f),
                Warning = Color::Rgb(0xB8352A);
constexpr float Width = 2.5f;

/// Adds a wheel whose axle is parallel to the x axis.
static void AddWheel(MeshBuilder& truck, Vector3 middle, float radius, float width) {
    constexpr int Corners = 18;
    // Returns corners 20 degrees apart, starting at the top and going to the rear first. `size` is
    // the radius, and `aside` moves the ring along the axle.
    const auto ring = [&](float size, float aside) {
        std::vector<Vector3> points;
        for (int i = 0; i < Corners; ++i) {
            const float angle = 2 * Engine::Pi * float(i) / Corners;
            points.push_back(middle + Vector3{aside, std::cos(angle) * size, -std::sin(angle) * size});
        }
        return points;
    };
    const float half = width / 2;
    truck.SetColor(Rubber);
    // The tread has its full radius over the middle 70% of the width and narrows to 90% at the
    // sides, which rounds the shoulders.
    truck.Loft(
        {ring(radius * 0.9f, -half), ring(radius, -half * 0.7f), ring(radius, half * 0.7f), ring(radius * 0.9f, half)},
        true, true);
    truck.SetColor(Steel);
    // The hub sticks out 2 cm on each side. If it ended level with the tyre, the two surfaces
    // would coincide and flicker.
    truck.Loft({ring(radius * 0.52f, -half - 0.02f), ring(radius * 0.52f, half + 0.02f)}, true, true);
}

static void AddTank(MeshBuilder& truck) {
    const auto ring = [](float z, float size) {
        return Engine::RoundedRing({0, 2, z}, 1.2f * size, 0.86f * size, 0.35f, 28);
    };
    truck.SetColor(White);
    // The smaller first and last rings bevel the ends. The bands below lie between z = -4.05 and
    // 1.35, where the tank has its full size.
    truck.Loft({ring(-4.2f, 0.8f), ring(-4.05f, 1), ring(1.35f, 1), ring(1.5f, 0.8f)}, true, true);
    truck.SetColor(Steel);
    for (float z : {-4.0f, -2.2f, -0.4f, 1.3f})
        truck.Loft({ring(z - 0.04f, 1.02f), ring(z + 0.04f, 1.02f)}, true, true);
    truck.Box({0, 2.89f, -1.35f}, {0.62f, 0.05f, 5});  // walkway
    for (float z : {-3.1f, -1.3f, 0.5f}) truck.Box({0, 2.95f, z}, {0.5f, 0.12f, 0.5f});
    truck.SetColor(Warning);
    for (float side : {-1.f, 1.f}) truck.Box({side * 1.2f, 2, -1.35f}, {0.03f, 0.2f, 5.2f});
}

static void AddCab(MeshBuilder& truck) {
    // Outline of the cab seen from the side, from the front bumper over the roof to the back
    constexpr Engine::Vector2 Outline[] = {{4, 0.62f},    {4.06f, 1.5f},  {3.7f, 2.62f},
                                           {3.4f, 2.74f}, {1.95f, 2.74f}, {1.95f, 0.62f}};
    constexpr float Half = Width / 2 - 0.04f;
    // The outline's x becomes the truck's z. Corners above 2 m are 10 cm farther in, so the cab
    // tapers from 1.21 to 1.11 m on each side. The index wraps around: corner 6 is corner 0, which
    // closes the underside in the loop below.
    const auto at = [&](size_t i, float side) {
        const Engine::Vector2 point = Outline[i % std::size(Outline)];
        return Vector3{side * (point.y > 2 ? Half - 0.1f : Half), point.y, point.x};
    };
    truck.SetColor(Paint);
    for (size_t i = 0; i < std::size(Outline); ++i) truck.Quad(at(i, -1), at(i, 1), at(i + 1, 1), at(i + 1, -1));
    // Fills each side with a fan of four triangles from corner 0, which works because the outline
    // is convex. The order of the corners is reversed on one side, so that both face outwards.
    for (size_t i = 1; i + 1 < std::size(Outline); ++i) {
        truck.Triangle(at(0, 1), at(i + 1, 1), at(i, 1));
        truck.Triangle(at(0, -1), at(i, -1), at(i + 1, -1));
    }
    truck.SetColor(Glass);
    truck.Quad(Vector3{-1.02f, 1.58f, 4.055f}, Vector3{-0.95f, 2.5f, 3.76f}, Vector3{0.95f, 2.5f, 3.76f},
               Vector3{1.02f, 1.58f, 4.055f});
    for (float side : {-1.f, 1.f}) truck.Box({side * (Half - 0.03f), 2, 2.95f}, {0.1f, 0.72f, 1.1f});
    truck.SetColor(Dark);
    truck.Box({0, 0.62f, 4.05f}, {Width, 0.3f, 0.22f});
    truck.Box({0, 1.12f, 4.05f}, {1.5f, 0.3f, 0.06f});
    for (float side : {-1.f, 1.f}) truck.Box({side * 1.38f, 2.05f, 3.7f}, {0.2f, 0.42f, 0.1f});
    truck.SetColor(White);
    for (float side : {-1.f, 1.f}) truck.Box({side * 0.98f, 0.98f, 4.06f}, {0.3f, 0.2f, 0.06f});
}

static std::shared_ptr<Engine::Mesh> Make() {
    MeshBuilder truck;
    truck.SetColor(Dark);
    truck.Box({0, 0.86f, -0.2f}, {1.1f, 0.3f, 8.1f});
    truck.Box({0, 1.1f, -1.35f}, {2.2f, 0.1f, 5.6f});
    // Pumps and hose behind a grille, between the axles
    truck.SetColor(Paint);
    for (float side : {-1.f, 1.f}) truck.Box({side * 1, 0.78f, -0.55f}, {0.46f, 0.62f, 1.7f});
    truck.SetColor(Dark);
    for (float side : {-1.f, 1.f}) {
        for (float z : {-1.1f, -0.55f, 0.0f}) truck.Box({side * 1.24f, 0.78f, z}, {0.03f, 0.44f, 0.42f});
    }
    AddTank(truck);
    AddCab(truck);
    for (float side : {-1.f, 1.f}) {
        // The middle of a wheel is as high as its radius, so it stands on the ground at y = 0.
        for (float z : {3.05f, -2.3f, -3.45f}) AddWheel(truck, {side * 1.06f, 0.52f, z}, 0.52f, 0.34f);
    }
    return truck.Finish(35);
}

}  // namespace Tanker

void FuelTruck::OnCreate() {
    auto paint = Engine::Material::Create("Lit");
    paint->Set("_Smoothness", 0.55f);
    auto& body = Owner().Add<Engine::MeshRenderer>();
    body.mesh = Tanker::Make();
    body.castShadows = false;
    body.SetSharedMaterial(std::move(paint));

    Engine::MeshBuilder light;
    light.SetColor(Engine::Color::Black);
    light.Loft({Engine::RoundedRing({}, 0.13f, 0.13f, 0, 10), Engine::RoundedRing({0, 0, 0.2f}, 0.11f, 0.11f, 0, 10)},
               true, true);
    auto glow = Engine::Material::Create("Lit");
    glow->SetKeyword("_EMISSION", true);
    glow->Set("_EmissionColor", Engine::Color::Rgb(0xFF8A1E) * 2.5f);
    beacon = &Engine::Entity::Create("Beacon", &Owner());
    beacon->SetLocalPosition({0, 2.74f, 2.5f});
    // The lamp's mesh extends along its z axis. This turns it upright, to stand on the cab's roof
    // at 2.74 m.
    beacon->SetLocalRotation(Engine::Quaternion::Euler(-90, 0, 0));
    auto& lamp = beacon->Add<Engine::MeshRenderer>();
    lamp.mesh = light.Finish();
    lamp.castShadows = false;
    lamp.SetSharedMaterial(std::move(glow));
}

void FuelTruck::OnFrame() {
    constexpr float Turn = 1.1f, Seen = 0.3f;  // seconds
    // After 5.6 s, the remainder is 0.1 and the light is on. After 6 s, it is 0.5 and the light is
    // off.
    beacon->SetActive(std::fmod(float(GetWorld().Time().SinceSceneLoad()), Turn) < Seen);
}

}  // namespace Stratolance
