/*
 * Builds what can be seen outside the hall: a quay at either end, a sea around it and a ship.
 * OnCreate makes the meshes once, and OnFrame then just moves the ship along its route, starting
 * over at the end. The quay's surface is at height 0 and the sea lies Quay::Height below it.
 */
#include "screens/hangar/scene/Shore.h"

#include "art/ShipModel.h"
#include "engine/generate/MeshBuilder.h"
#include "engine/generate/Noise.h"
#include "engine/render/Renderer.h"
#include "engine/world/World.h"
#include "screens/hangar/scene/HangarRoom.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<Shore> registered;
}

/// Builds the quay and the sea. Lengths are in metres.
namespace Quay {

using Engine::Color, Engine::MeshBuilder, Engine::Vector3;

constexpr float Width = 220, Depth = 26, Height = 2.4f;

static Engine::MeshRenderer& Show(const char* name, Engine::Entity& parent, std::shared_ptr<Engine::Mesh> mesh,
                                  std::shared_ptr<Engine::Material> material) {
    auto& renderer = Engine::Entity::Create(name, &parent).Add<Engine::MeshRenderer>();
    renderer.mesh = std::move(mesh);
    renderer.castShadows = false;
    renderer.SetSharedMaterial(std::move(material));
    return renderer;
}

/// Adds the concrete in front of one of the gates, with a clearly marked edge.
static void AddApron(MeshBuilder& quay, float side) {
    // The side is -1 or 1. Multiplying by it mirrors each distance, so one function builds both
    // ends.
    const float gate = side * HangarRoom::HalfLength, edge = gate + side * Depth;
    // Takes the top of the box instead of its centre. On the negative side, from is greater than
    // to, hence the absolute length.
    const auto box = [&](float from, float to, float top, float height, float left, float right) {
        quay.Box({(left + right) / 2, top - height / 2, (from + to) / 2}, {right - left, height, std::abs(to - from)});
    };
    constexpr int Columns = 22, Rows = 3;
    constexpr float Slab = Width / Columns, Joint = 0.06f;
    for (int i = 0; i < Columns * Rows; ++i) {
        // Counts through the rows of a column first: i = 4 is column 1, row 1, so left is 10 - 110
        // = -100.
        const float left = Slab * float(i / Rows) - Width / 2, from = gate + side * Depth * float(i % Rows) / Rows;
        // The shade depends on the index alone, so the pattern is the same on every visit.
        quay.SetColor(Color::Rgb(0x7C8084) * (0.88f + 0.14f * Engine::HashFraction(Engine::HashBits(uint32_t(i)))));
        box(from, from + side * (Depth / Rows - Joint), 0, 0.3f, left, left + Slab - Joint);
    }
    quay.SetColor(Color::Rgb(0x55595E));
    // The base lies 0.05 below the slabs and shows as dark joints between them. It goes down to
    // -4.45, well under the sea at -2.4, so its lower end stays hidden.
    box(gate, edge, -0.05f, Height + 2, -Width / 2, Width / 2);
    quay.SetColor(Color::Rgb(0x8D9397));
    box(edge - side * 0.8f, edge, 0.34f, 0.7f, -Width / 2, Width / 2);
    quay.SetColor(Color::Rgb(0x2C3136));
    for (float x = -Width / 2 + 5; x < Width / 2; x += 10)
        box(edge - side * 2, edge - side * 1.5f, 0.7f, 0.7f, x, x + 0.5f);
    quay.SetColor(Color::Rgb(0xE8B23A));
    // The markings rise 0.015 above the slabs, because surfaces at the same height would flicker.
    box(gate, edge - side * 5, 0.015f, 0.03f, -0.14f, 0.14f);
    box(edge - side * 5.3f, edge - side * 5, 0.015f, 0.03f, -Width / 2, Width / 2);
}

/// Builds the sea as rings around the hall, because the haze is only computed at their corners.
static std::shared_ptr<Engine::Mesh> Surface() {
    MeshBuilder sea;
    constexpr float Rings[] = {0, 60, 200, 400, 700, 1100, 1700, 2600, 4000, 8000};
    constexpr int Corners = 24;
    const auto at = [](float radius, int corner) {
        // Corner 24 wraps to corner 0, so the last quad ends exactly where the first begins.
        const float angle = 2 * Engine::Pi * float(corner % Corners) / Corners;
        return Vector3{std::sin(angle) * radius, -Height, std::cos(angle) * radius};
    };
    // The innermost ring has radius 0, so its quads shrink to triangles around the centre.
    for (size_t ring = 1; ring < std::size(Rings); ++ring) {
        for (int i = 0; i < Corners; ++i) {
            sea.Quad(at(Rings[ring - 1], i), at(Rings[ring], i), at(Rings[ring], i + 1), at(Rings[ring - 1], i + 1));
        }
    }
    return sea.Finish();
}

}  // namespace Quay

void Shore::Describe(Engine::Fields& fields) {
    fields("ship", ship)("from", from)("to", to)("speed", speed)("sailed", sailed);
}

void Shore::OnCreate() {
    auto concrete = Engine::Material::Create("Lit");
    concrete->Set("_Smoothness", 0.2f);
    Engine::MeshBuilder quay;
    for (float side : {-1.f, 1.f}) Quay::AddApron(quay, side);
    Quay::Show("Quay", Owner(), quay.Finish(), std::move(concrete));

    auto water = Engine::Material::Create("Water");
    for (const char* option : {"_WATER_QUALITY_LOW", "_RECEIVE_SHADOWS_OFF"}) {
        water->SetKeyword(option, true);
    }
    Quay::Show("Sea", Owner(), Quay::Surface(), std::move(water));

    const Art::ShipModel model(Art::ShipRecipe::Preset(ship));
    // A copy, because the parts are appended to it. The ship becomes a single mesh, whose parts
    // can't move on their own.
    auto whole = std::make_shared<Engine::Mesh>(*model.body[1]);
    for (const Art::ShipModel::Part& part : model.parts) Append(*whole, *part.mesh, part.position);
    auto paint = Engine::Material::Create("Lit");
    paint->Set("_Smoothness", 0.3f);
    // Darker than the haze behind the ship
    paint->Set("_BaseColor", Engine::Color{0.5f, 0.52f, 0.56f, 1});
    sailing = &Quay::Show("Ship", Owner(), std::move(whole), std::move(paint)).Owner();
    sailing->SetLocalRotation(Engine::Quaternion::LookRotation(to - from));
    // Puts the ship on its route before it is first seen.
    OnFrame();
}

void Shore::OnFrame() {
    const float way = Distance(from, to);
    // Start and end are equal unless they are set. Dividing by a length of 0 would give an invalid
    // position.
    if (way <= 0) return;
    // On a route of 1000 m, a ship at 998 m that sails 4 m more is back at 2 m.
    sailed = std::fmod(sailed + speed * GetWorld().Time().Delta(), way);
    // The route is given relative to the quay's surface, so the ship is lowered to the sea.
    sailing->SetLocalPosition(Lerp(from, to, sailed / way) - Engine::Vector3{0, Quay::Height, 0});
}

}  // namespace Stratolance
