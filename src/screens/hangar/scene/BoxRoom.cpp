/*
 * Builds a wall with missile racks, beams, lamps, a stage and a framed map from generated meshes.
 * MakeBoxRoom walks along the bays once and lets the Add functions put their shapes into a few
 * shared builders, one for each material. Only then does it finish the builders and hand the
 * meshes to ShowPart, so a new shape must be added before its builder's Finish. ShowFrontMap works
 * with builders of its own. All positions are in the room's space, centred on x = 0, with the wall
 * at z = -3 and its front towards positive z.
 */
#include "screens/hangar/scene/BoxRoom.h"

#include "art/MissileModel.h"
#include "engine/generate/MeshBuilder.h"
#include "engine/generate/StableMath.h"
#include "engine/render/Renderer.h"
#include "screens/conquest/StratoConquestMapView.h"

namespace Stratolance {

namespace BoxRoom {

using Engine::Color, Engine::MeshBuilder, Engine::Vector3;

// In metres. The wall fills the camera's view.
constexpr float WallDepth = -3, WallHeight = 7.6f, PillarHeight = 6.4f;
/// Number of bays on each side of those with lootboxes.
constexpr int Beside = 2;
/// Position of the officer, between two bays. The map behind him covers both.
constexpr float OfficerPlace = 1.35f;

static Engine::MeshRenderer& ShowPart(Engine::Entity& room, std::shared_ptr<Engine::Mesh> mesh,
                                      std::shared_ptr<Engine::Material> material) {
    auto& part = Engine::Entity::Create("Part", &room).Add<Engine::MeshRenderer>();
    part.mesh = std::move(mesh);
    part.castShadows = false;
    part.SetSharedMaterial(std::move(material));
    return part;
}

/// Returns a bright material, because the hall's lights hardly reach this corner.
static std::shared_ptr<Engine::Material> Metal(float brightness) {
    auto metal = Engine::Material::Create("Lit");
    metal->Set("_Smoothness", 0.55f);
    metal->Set("_Metallic", 0.25f);
    // The callers pass 1.5 to 2.3, so this raises the dark colours that the meshes bring along
    // instead of only tinting them.
    metal->Set("_BaseColor", Color{brightness, brightness, brightness, 1});
    return metal;
}

static std::shared_ptr<Engine::Material> Glow(Color color, float strength) {
    auto glow = Engine::Material::Create("Lit");
    glow->SetKeyword("_EMISSION", true);
    // A strength above 1 goes beyond the plain colour, while the 0.75 of the map dims it.
    glow->Set("_EmissionColor", color * strength);
    return glow;
}

// Adds an upright rectangle that faces positive z. Seen from there, positive x is on the left, so
// left is the larger value: with x = 1 and width = 2, left is 2 and right is 0. Swapping them
// would mirror the map's picture.
static void AddFront(MeshBuilder& wall, float x, float width, float bottom, float top, float z) {
    const float left = x + width / 2, right = x - width / 2;
    wall.Quad({{left, bottom, z}, {0, 0}}, {{left, top, z}, {0, 1}}, {{right, top, z}, {1, 1}},
              {{right, bottom, z}, {1, 0}});
}

/// Adds a wall panel that fades to dark towards the top. It has so many rows that the gradient looks smooth.
static void AddPanel(MeshBuilder& wall, float x, float width) {
    constexpr int Rows = 96;
    const Color dark = Color::Rgb(0x070C16), bright = Color::Rgb(0x33435C);
    for (int row = 0; row < Rows; ++row) {
        const float from = WallHeight * float(row) / Rows, to = WallHeight * float(row + 1) / Rows;
        // Each row has a single colour, taken at its lower edge: bright up to 0.6 m, dark from 6.2
        // m and blended between. A row is 7.6 / 96, or about 0.08 m high.
        wall.SetColor(Lerp(bright, dark, Engine::Stable::SmoothStep(0.6f, 6.2f, from)));
        AddFront(wall, x, width, from, to, WallDepth);
    }
}

/// Adds a beam with a strip of light between two bays.
static void AddPillar(MeshBuilder& pillars, MeshBuilder& strips, float x) {
    constexpr float Width = 0.42f, Depth = 0.6f;
    pillars.SetColor(Color::Rgb(0x1B2534));
    // The centre is half the depth in front of the wall, so the box reaches from the wall at z =
    // -3 to -2.4.
    pillars.Box({x, PillarHeight / 2, WallDepth + Depth / 2}, {Width, PillarHeight, Depth});
    pillars.SetColor(Color::Rgb(0x3A4A60));
    for (float height : {0.5f, 2.1f, 4.6f}) {
        // The bands stick out 0.05 m at the front, further than the strip with its 0.01 m, so
        // those at 2.1 m and 4.6 m interrupt the light.
        pillars.Box({x, height, WallDepth + Depth / 2}, {Width + 0.12f, 0.16f, Depth + 0.1f});
    }
    AddFront(strips, x, 0.07f, 0.7f, PillarHeight, WallDepth + Depth + 0.01f);
}

/// Adds a column of missiles of one type, on hooks.
static void AddRack(Engine::Mesh& missiles, MeshBuilder& hooks, std::string_view type, float x) {
    constexpr float Length = 2.05f, Lowest = 2.15f, Step = 0.62f, Z = WallDepth + 0.42f;
    constexpr int Rows = 4;
    const std::shared_ptr<Engine::Mesh> missile = Art::MakeMissile(type);
    // The extents are half of the size, so twice extents.z is the model's length. Every type comes
    // out 2.05 m long, whatever the size of its model.
    const float scale = Length / (2 * missile->bounds.extents.z);
    hooks.SetColor(Color::Rgb(0x8FA0B4));
    for (int row = 0; row < Rows; ++row) {
        const float y = Lowest + Step * float(row);
        // The quarter turn lays the model's long z axis along the wall.
        Append(missiles, *missile, {x, y, Z}, Engine::Quaternion::Euler(0, 90, 0), scale);
        // Each hook reaches from z = -2.99, just off the wall, to -2.49, a little past the
        // missile's axis at -2.58.
        for (float side : {-0.5f, 0.5f}) hooks.Box({x + side, y - 0.1f, Z - 0.16f}, {0.07f, 0.06f, 0.5f});
    }
}

/// Adds a beam over the shelf, with a lamp above each place.
static void AddLamps(MeshBuilder& beams, MeshBuilder& lamps, int places, float distance) {
    constexpr float Height = 6.15f, Z = -0.4f;
    const float width = distance * float(places + 2 * Beside);
    beams.SetColor(Color::Rgb(0x1B2534));
    beams.Box({0, Height + 0.25f, Z}, {width, 0.28f, 0.5f});
    for (int i = 0; i < places; ++i) {
        // Centres the places on x = 0: three places 2 m apart get lamps at -2, 0 and 2.
        const float x = distance * (float(i) - float(places - 1) / 2);
        beams.SetColor(Color::Rgb(0x2A384C));
        beams.Box({x, Height, Z}, {1.2f, 0.26f, 0.7f});
        // The lamp's underside is at 5.985 m and that of its housing at 6.02 m, so a thin glowing
        // slab shows below.
        lamps.Box({x, Height - 0.14f, Z}, {1, 0.05f, 0.5f});
    }
}

/// Adds the platform for all stands. Its edge glows.
static void AddStage(MeshBuilder& stage, MeshBuilder& edge, float width) {
    constexpr float Height = 0.16f, Front = 1.5f, Back = -1.2f;
    stage.SetColor(Color::Rgb(0x263347));
    // Spans z = -1.2 to 1.5, with the underside on the floor at y = 0.
    stage.Box({0, Height / 2, (Front + Back) / 2}, {width, Height, Front - Back});
    AddFront(edge, 0, width - 0.1f, 0.05f, 0.1f, Front + 0.01f);
}

static void ShowFrontMap(Engine::Entity& room) {
    constexpr float Width = 4.7f, Bottom = 2.5f, Top = 5.1f, Z = WallDepth + 0.14f;
    MeshBuilder frame, picture;
    frame.SetColor(Color::Rgb(0x121A27));
    // The frame ends at z = -2.87 and the picture lies at -2.86. Without this gap the two surfaces
    // would flicker through each other.
    frame.Box({OfficerPlace, (Bottom + Top) / 2, Z - 0.07f}, {Width + 0.24f, Top - Bottom + 0.24f, 0.12f});
    ShowPart(room, frame.Finish(), Metal(1.6f));
    picture.SetColor(Color::Black);
    AddFront(picture, OfficerPlace, Width, Bottom, Top, Z);
    auto screen = Glow(Color::White, 0.75f);
    screen->Set("_EmissionMap", ConquestLand());
    ShowPart(room, picture.Finish(), std::move(screen));
}

}  // namespace BoxRoom

Engine::Entity& MakeBoxRoom(Engine::Entity& shelf, int places, float distance) {
    using namespace BoxRoom;
    constexpr std::string_view Types[] = {"missile_long_range", "missile_fast",     "missile_strong",
                                          "missile_tracking",   "missile_auto_aim", "missile_cluster"};
    Engine::Entity& room = Engine::Entity::Create("BoxRoom", &shelf);
    MeshBuilder wall, metal, lights, lamps;
    // The functions that fill these two builders set no colour for them, so it must be set before
    // the loop.
    for (MeshBuilder* shining : {&lights, &lamps}) shining->SetColor(Color::Black);
    auto missiles = std::make_shared<Engine::Mesh>();
    const int bays = places + 2 * Beside;
    size_t racks = 0;
    for (int i = 0; i < bays; ++i) {
        // Centres the bays on x = 0. With 3 places 2.7 m apart there are 7 bays, from x = -8.1 to
        // 8.1.
        const float x = distance * (float(i) - float(bays - 1) / 2);
        AddPanel(wall, x, distance);
        const float between = x + distance / 2;
        // Leaves out the beam that would stand behind the officer. With bays 2.7 m apart, the bay
        // at x = 0 ends at 1.35, exactly his place. The tolerance allows for rounding.
        if (std::abs(between - OfficerPlace) > 0.1f) AddPillar(metal, lights, between);
        // The bays on both sides of the officer stay free for the map: with 2.7 m, those at 0 and
        // 2.7 are each 1.35 away from him, the next ones 4.05.
        if (std::abs(x - OfficerPlace) < distance) continue;
        // racks counts only the bays that get a rack, so the types follow one another without a
        // gap at the map and start again after the sixth.
        AddRack(*missiles, metal, Types[racks++ % std::size(Types)], x);
    }
    AddLamps(metal, lamps, places, distance);
    AddStage(metal, lights, distance * float(places) + 0.6f);
    ShowPart(room, wall.Finish(), Metal(2.3f));
    ShowPart(room, metal.Finish(), Metal(2));
    ShowPart(room, std::move(missiles), Metal(1.5f));
    ShowPart(room, lights.Finish(), Glow(Color::Rgb(0x5FB4FF), 1.1f));
    ShowPart(room, lamps.Finish(), Glow(Color::Rgb(0xFFEBCB), 1.4f));
    ShowFrontMap(room);
    return room;
}

}  // namespace Stratolance
