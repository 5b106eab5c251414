/*
 * Builds the hall out of generated meshes and a painted floor texture. The functions at the top
 * each return the shape of one part, and OnCreate shows each part as a child entity with its
 * material. It also keeps the materials in `surfaces` and the lamp entities in `lamps`, which
 * SetMainLights later uses to darken the hall. Roof, ribs, beams and lamps all take their places
 * from ArchPoint, and Holds inverts the same formula, so a change to the arch must be made in
 * both.
 */
#include "screens/hangar/scene/HangarRoom.h"

#include "art/Crate.h"
#include "engine/generate/KeptPictures.h"
#include "engine/generate/MeshBuilder.h"
#include "engine/generate/Noise.h"
#include "engine/generate/ParallelRows.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Renderer.h"
#include "screens/hangar/scene/RainbowLights.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<HangarRoom> registered;

using Engine::Color, Engine::MeshBuilder, Engine::Vector3;

// In metres. The hall extends along the z axis.
constexpr float HalfWidth = 24, Height = 17, HalfLength = HangarRoom::HalfLength;
/// The arch is an ellipse at 1. Lower values make its walls steeper.
constexpr float ArchFullness = 0.8f;
// Nine ribs enclose eight bays, and each arch consists of 18 flat pieces. Roof and Ribwork use the
// same numbers, so that their corners line up.
constexpr int Ribs = 9, Facets = 18;
/// Thickness of the roof.
constexpr float Sheet = 0.2f;
// Across the hall's 48 m, a pixel covers about 4.7 cm, so a line of 28 cm is six pixels wide.
constexpr int FloorPixels = 1024;

/// Returns a point on the arch. share goes from the left foot (0) over the top to the right foot (1). inside is the
/// distance below the roof, in metres.
Vector3 ArchPoint(float share, float z, float inside = 0) {
    // At a share of 0.25, the sine is 0.707, which gives x = -17 and y = 17 * 0.707^0.8 = 12.9,
    // where an ellipse would reach 12. At the right foot, the sine of a rounded Pi can be slightly
    // negative, and pow would turn that into NaN. Hence the max.
    const float angle = Engine::Pi * share, rise = std::max(0.0f, std::sin(angle));
    return {-std::cos(angle) * (HalfWidth - inside), std::pow(rise, ArchFullness) * (Height - inside), z};
}

Engine::Renderer& Show(Engine::Entity& parent, const char* name, std::shared_ptr<Engine::Mesh> mesh,
                       std::shared_ptr<Engine::Material> material) {
    auto& renderer = Engine::Entity::Create(name, &parent).Add<Engine::MeshRenderer>();
    renderer.mesh = std::move(mesh);
    renderer.SetSharedMaterial(std::move(material));
    return renderer;
}
Engine::Renderer& Show(Engine::Entity& parent, const char* name, const MeshBuilder& shape,
                       std::shared_ptr<Engine::Material> material) {
    return Show(parent, name, shape.Finish(), std::move(material));
}

std::shared_ptr<Engine::Material> Paint(float smoothness, float metallic) {
    auto material = Engine::Material::Create("Lit");
    material->Set("_Smoothness", smoothness);
    material->Set("_Metallic", metallic);
    return material;
}

std::shared_ptr<Engine::Material> Glow(Color color, float strength) {
    auto material = Paint(0.2f, 0);
    material->SetKeyword("_EMISSION", true);
    material->Set("_EmissionColor", color * strength);
    return material;
}

/// Paints slabs of concrete, worn where wheels roll, with the lines that lead an aircraft to its place.
Engine::Picture PaintFloor(int size) {
    Engine::Picture picture(size, size);
    const Color concrete = Color::Rgb(0x6B6F75), joint = Color::Rgb(0x45494F), line = Color::Rgb(0xE8B23A);
    const float metresAcross = HalfWidth * 2, metresAlong = HalfLength * 2, pixel = metresAlong / float(size);
    const auto paintRow = [&](int y) {
        for (int x = 0; x < size; ++x) {
            const float across = (float(x) / float(size) - 0.5f) * metresAcross;
            const float along = (float(y) / float(size) - 0.5f) * metresAlong;
            const float wear = Engine::FractalNoise(Engine::Vector2{across, along} * 0.22f, 5, 11);
            const float grain = Engine::FractalNoise(Engine::Vector2{across, along} * 2.1f, 3, 12);
            Color color = concrete * (0.86f + 0.2f * wear + 0.1f * grain);
            // Distance from the middle of the nearest slab. Slabs are 6 m wide and centred on
            // multiples of 6, so the joints are at 3, 9 and so on, each 8 cm wide. At 8.98 m,
            // Repeat returns 5.98 and the distance is 2.98, which is in a joint.
            const float slabX = std::abs(Engine::Repeat(across + 3, 6) - 3),
                        slabY = std::abs(Engine::Repeat(along + 3, 6) - 3);
            if (std::max(slabX, slabY) > 2.96f) color = joint;
            const float far = std::abs(across);
            // Blends the edges of the lines with the concrete. Otherwise they would have visible steps.
            const auto paint = [&](float fromMiddle) { return Engine::Clamp01((0.14f - fromMiddle) / pixel + 0.5f); };
            float painted = paint(std::abs(std::sqrt(across * across + along * along) - 12.2f));
            if (std::abs(along) > 11) painted = std::max(painted, paint(far));
            if (Engine::Repeat(along, 3) < 1.8f) painted = std::max(painted, paint(std::abs(far - 17)));
            // Blended last, so the lines run over the joints. The concrete shows through more
            // where the wear is high: 0.8 of the paint's colour at a wear of 0, and 0.45 at 1.
            color = Lerp(color, line, painted * (0.8f - 0.35f * wear));
            picture.At(x, y) = Engine::PackColor(color.WithAlpha(1));
        }
    };
    // Rows can be painted in any order or at the same time, because paintRow writes only to its
    // own row and otherwise just reads shared values.
    Engine::ParallelRows(size, [&](int begin, int end) {
        for (int y = begin; y < end; ++y) paintRow(y);
    });
    return picture;
}

MeshBuilder Floor() {
    MeshBuilder floor;
    floor.Quad({{-HalfWidth, 0, -HalfLength}, {0, 0}}, {{-HalfWidth, 0, HalfLength}, {0, 1}},
               {{HalfWidth, 0, HalfLength}, {1, 1}}, {{HalfWidth, 0, -HalfLength}, {1, 0}});
    return floor;
}

/// Builds the panels of the roof. Some near the top are left out as skylights.
MeshBuilder Roof() {
    MeshBuilder roof;
    for (int bay = 0; bay + 1 < Ribs; ++bay) {
        const float from = Engine::Lerp(-HalfLength, HalfLength, float(bay) / (Ribs - 1));
        const float to = Engine::Lerp(-HalfLength, HalfLength, float(bay + 1) / (Ribs - 1));
        for (int i = 0; i < Facets; ++i) {
            // Every second bay has two skylights, in pieces 6 and 11 of 18. These mirror each
            // other about the top, between pieces 8 and 9.
            const bool skylight = bay % 2 == 1 && (i == Facets / 2 - 3 || i == Facets / 2 + 2);
            if (skylight) continue;
            const float a = float(i) / Facets, b = float(i + 1) / Facets;
            roof.SetColor(Color::Rgb(i < 3 || i >= Facets - 3 ? 0x5A6470 : 0x7C8792));
            // The inner side is visible, the outer side casts the sun's shadow.
            roof.Quad(ArchPoint(b, from), ArchPoint(b, to), ArchPoint(a, to), ArchPoint(a, from));
            roof.Quad(ArchPoint(a, from, -Sheet), ArchPoint(a, to, -Sheet), ArchPoint(b, to, -Sheet),
                      ArchPoint(b, from, -Sheet));
        }
    }
    return roof;
}

MeshBuilder Ribwork() {
    MeshBuilder ribs;
    ribs.SetColor(Color::Rgb(0x5B646E));
    // The ribs extend through the roof. Otherwise a low sun would shine through the gap between them.
    constexpr float Depth = 0.9f, Thickness = 0.28f, Outside = -Sheet - 0.15f;
    // Thickness counts to each side of z, so a rib is 0.56 m wide. It reaches 0.9 m into the hall
    // and 0.35 m out, which is 0.15 m beyond the roof's outer surface.
    for (int rib = 0; rib < Ribs; ++rib) {
        const float z = Engine::Lerp(-HalfLength, HalfLength, float(rib) / (Ribs - 1));
        for (int i = 0; i < Facets; ++i) {
            const float a = float(i) / Facets, b = float(i + 1) / Facets;
            const auto at = [&](float share, float inside, float side) {
                return ArchPoint(share, z + side * Thickness, inside);
            };
            for (float side : {-1.f, 1.f}) {
                // Swapping the ends reverses the order of the corners on one side. Without this,
                // one of the rib's two faces would point inwards and be invisible from the hall.
                const float first = side < 0 ? b : a, second = side < 0 ? a : b;
                ribs.Quad(at(first, Outside, side), at(first, Depth, side), at(second, Depth, side),
                          at(second, Outside, side));
            }
            ribs.Quad(at(b, Depth, -1), at(b, Depth, 1), at(a, Depth, 1), at(a, Depth, -1));
            ribs.Quad(at(a, Outside, -1), at(a, Outside, 1), at(b, Outside, 1), at(b, Outside, -1));
        }
    }
    // Beams along the hall
    for (float share : {0.22f, 0.36f, 0.64f, 0.78f}) {
        const Vector3 place = ArchPoint(share, 0, 0.5f);
        ribs.Box(place, {0.25f, 0.25f, HalfLength * 2});
    }
    return ribs;
}

MeshBuilder Lamps() {
    MeshBuilder lamps;
    for (int bay = 0; bay + 1 < Ribs; ++bay) {
        const float z = Engine::Lerp(-HalfLength, HalfLength, (float(bay) + 0.5f) / (Ribs - 1));
        // The lamps hang midway between two ribs, about 0.3 m below the beams that run at the same
        // shares.
        for (float share : {0.36f, 0.64f}) lamps.Box(ArchPoint(share, z, 0.8f), {0.5f, 0.12f, 4.6f});
    }
    return lamps;
}

/// Builds the lights at the foot of the walls.
MeshBuilder FloorLights() {
    MeshBuilder lights;
    for (float side : {-1.f, 1.f})
        lights.Box({side * (HalfWidth - 1.1f), 0.35f, 0}, {0.08f, 0.12f, HalfLength * 2 - 2});
    return lights;
}

/// Adds a mechanic's tool chest on wheels. Its drawers face the aircraft.
void AddToolChest(MeshBuilder& all, Vector3 place, uint32_t color) {
    constexpr float Width = 2.6f, Depth = 1.1f, Foot = 0.28f, Height = 1.7f;
    constexpr int Drawers = 5, Columns = 2;
    const Vector3 middle = place + Vector3{0, Foot + Height / 2, 0};
    all.SetColor(Color::Rgb(0x23282E));
    all.Box(middle, {Depth, Height, Width});
    for (float x : {-0.4f, 0.4f}) {
        for (float z : {-1.1f, 1.1f}) all.Box(place + Vector3{x, Foot / 2, z}, {0.2f, Foot, 0.12f});
    }
    all.Box(middle + Vector3{0, Height / 2 + 0.03f, 0}, {Depth + 0.1f, 0.06f, Width + 0.1f});
    constexpr float High = Height / Drawers, Wide = Width / Columns, Gap = 0.06f;
    for (int i = 0; i < Drawers * Columns; ++i) {
        // Counts the drawers in rows from the bottom, two to a row. Drawer 5 is in row 2 and
        // column 1, so its middle is 0.28 + 0.34 * 2.5 = 1.13 m high and 0.65 m from the chest's
        // middle along z.
        const Vector3 front = place + Vector3{Depth / 2, Foot + High * (float(i / Columns) + 0.5f),
                                              Wide * (float(i % Columns) - 0.5f * (Columns - 1))};
        all.SetColor(Color::Rgb(color));
        all.Box(front, {0.08f, High - Gap, Wide - Gap});
        all.SetColor(Color::Rgb(0xC9D0D6));
        all.Box(front + Vector3{0.07f, High * 0.22f, 0}, {0.05f, 0.05f, Wide * 0.6f});
    }
}

/// Adds a tall locker with two doors.
void AddLocker(MeshBuilder& all, Vector3 place, uint32_t color) {
    constexpr float Width = 2.4f, Depth = 1, Height = 2.5f;
    all.SetColor(Color::Rgb(0x2B323A));
    all.Box(place + Vector3{0, Height / 2, 0}, {Depth, Height, Width});
    for (float side : {-0.5f, 0.5f}) {
        const Vector3 door = place + Vector3{Depth / 2, Height / 2 + 0.03f, side * Width / 2};
        all.SetColor(Color::Rgb(color));
        all.Box(door, {0.07f, Height - 0.2f, Width / 2 - 0.08f});
        all.SetColor(Color::Rgb(0x161B21));
        for (float y : {0.78f, 0.88f, 0.98f}) all.Box(door + Vector3{0.03f, y, 0}, {0.05f, 0.035f, 0.6f});
        all.SetColor(Color::Rgb(0xC9D0D6));
        // The handle moves against the door's side, by 0.45 m, so that both handles are next to
        // the gap between the doors.
        all.Box(door + Vector3{0.07f, 0, -side * 0.9f}, {0.06f, 0.34f, 0.06f});
    }
}

/// Builds what stands along the walls: tool chests, lockers and crates.
std::shared_ptr<Engine::Mesh> Furniture() {
    MeshBuilder all;
    constexpr int Places = 7;
    for (int i = 0; i < Places; ++i) {
        const Vector3 place{-20.4f, 0, -24 + 8 * float(i)};
        // The places are 8 m apart, from z = -24 to 24. Numbers 1 and 4 get a tool chest, the
        // others a locker. Both kinds have their fronts towards positive x, which suits only this
        // wall.
        i % 3 == 1 ? AddToolChest(all, place, 0xA8382A) : AddLocker(all, place, 0x3E5C7A);
    }
    auto mesh = all.Finish();
    const Art::Crate olive = Art::MakeCrate(Color::Rgb(0x5E6B3C), Color::Rgb(0xB9AE6A)),
                     grey = Art::MakeCrate(Color::Rgb(0x59636D), Color::Rgb(0xC9A24A));
    const auto put = [&](const Art::Crate& crate, Vector3 place, float turn, float size) {
        const auto heading = Engine::Quaternion::Euler(0, turn, 0);
        Append(*mesh, *crate.box, place, heading, size);
        // The lid is a separate mesh placed at its hinge. The hinge is given relative to the
        // unturned crate at size 1, so it needs the same turn and scale as the box. Otherwise the
        // lid would come off.
        Append(*mesh, *crate.lid, place + heading * crate.hinge * size, heading, size);
    };
    for (int i = 0; i < Places; ++i) {
        const float z = -22 + 8 * float(i);
        if (std::abs(z) < 12) continue;  // leaves room for the lootbox shelf
        // What remains are the places at z = -22, -14, 18 and 26. The odd ones, at -14 and 18, get
        // an olive crate with a smaller grey one on top, turned a little so that the stack looks
        // less regular.
        put(i % 2 ? olive : grey, {20.2f, 0, z}, 90, 1.25f);
        if (i % 2) put(grey, {20.1f, 1.8f, z - 0.3f}, 82, 0.9f);
    }
    return mesh;
}

}  // namespace

bool HangarRoom::Holds(Vector3 place) {
    constexpr float Steel = 1.2f;
    // Solves ArchPoint for the sine at this height, and the next line gets the cosine from it. At
    // 7.9 m, half of 15.8, the sine is 0.5^1.25 = 0.42 and the hall is 0.907 * 22.8 = 20.7 m wide
    // to each side. The margin of 1.2 m keeps places clear of the ribs, which are 0.9 m deep.
    // Heights below the floor count as 0. From 15.8 m up, the width is 0 and the result is false.
    // z isn't checked.
    const float rise = std::pow(std::clamp(place.y / (Height - Steel), 0.0f, 1.0f), 1 / ArchFullness);
    return std::abs(place.x) < std::sqrt(1 - rise * rise) * (HalfWidth - Steel);
}

void HangarRoom::OnCreate() {
    Engine::TextureOptions options;
    options.filter = Engine::TextureFilter::Trilinear;
    options.mipmaps = true;
    options.anisotropy = 8;
    options.width = options.height = FloorPixels;
    auto floor = Paint(0.6f, 0);
    floor->Set("_BaseMap", MakeTexture(options, [] {
                   return Engine::KeptPictures().Get("hangar floor", [] { return PaintFloor(FloorPixels); });
               }));
    // The order matters, because the calls below pick the materials for roof, ribs and furniture
    // by index. The glowing material of the lamps is left out: SetMainLights switches those off
    // instead of darkening them.
    surfaces = {floor, Paint(0.15f, 0), Paint(0.45f, 0.2f), Paint(0.4f, 0.1f)};
    Show(Owner(), "Floor", Floor(), floor);
    // The roof doesn't receive shadows, because its own would only draw stripes on it.
    Show(Owner(), "Roof", Roof(), surfaces[1]).receiveShadows = false;
    Show(Owner(), "Ribs", Ribwork(), surfaces[2]);
    Show(Owner(), "Furniture", Furniture(), surfaces[3]);
    const auto light = Glow(Color::Rgb(0xFFE9C8), 2.2f);
    auto &roofLights = Show(Owner(), "Lamps", Lamps(), light),
         &floorLights = Show(Owner(), "Floor lights", FloorLights(), light);
    floorLights.Owner().Add<RainbowLights>();
    for (Engine::Renderer* lit : {&roofLights, &floorLights}) {
        lit->castShadows = false;
        lamps.emplace_back(&lit->Owner());
    }
}

void HangarRoom::SetMainLights(bool on) {
    // The base colour tints a whole surface, so 0.55 darkens everything evenly and 1 restores the
    // colours of the mesh or the floor's picture. The lamps need to go as well, since their glow
    // doesn't depend on the base colour.
    const float share = on ? 1 : 0.55f;
    for (auto& surface : surfaces) surface->Set("_BaseColor", Color{share, share, share, 1});
    for (auto& lamp : lamps) lamp->SetActive(on);
}

}  // namespace Stratolance
