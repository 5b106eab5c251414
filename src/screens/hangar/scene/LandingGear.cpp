/*
 * Builds the legs, wheels and doors of an aircraft as one mesh and hangs it below the aircraft.
 * ShowLandingGear creates a GearBuilder, which first finds the body's mesh and the lowest point of
 * the hull. From these come Belly, the height at which a part meets the underside, and Floor, the
 * height on which the wheels stand. Build then places a nose leg and two main legs, and Leg adds
 * the wheels and doors that belong to it. The parts share one MeshBuilder, whose current colour
 * applies to whatever is added next.
 */
#include "screens/hangar/scene/LandingGear.h"

#include "engine/generate/MeshBuilder.h"
#include "engine/render/Renderer.h"

namespace Stratolance {
namespace {

using Engine::Color;
using Engine::Vector3;

/// Metres between the floor and the lowest point of the aircraft.
constexpr float Clearance = 1;

constexpr Color Enamel = Color::Rgb(0xC9CED2), Chrome = Color::Rgb(0xF4F7FA), Rubber = Color::Rgb(0x1B1C1F),
                Primer = Color::Rgb(0xB8402C), Bay = Color::Rgb(0x17191C);

class GearBuilder {
public:
    // Keeps a reference to the recipe and a bare pointer to the body's mesh, so both must outlive
    // the builder. Belly reads that mesh without a check, so the first level needs a Body part. As
    // lowest starts at 0, a hull that lies wholly above 0 counts as reaching down to 0.
    GearBuilder(const Art::JetRecipe& recipe, const Art::JetModel& model) : recipe(recipe) {
        for (const Art::JetPart& part : model.levels[0]) {
            if (part.kind == Art::JetPart::Body) body = part.mesh.get();
        }
        for (Vector3 corner : model.hull) lowest = std::min(lowest, corner.y);
    }

    std::shared_ptr<Engine::Mesh> Build() {
        // Wheels grow with the aircraft: at a length of 17 the factor is 1 and a main wheel has a
        // radius of 0.44, at 25.5 it is 1.5 and the radius 0.66.
        const float size = recipe.length / 17;
        Leg(0, 0, recipe.length * 0.25f, 0.3f * size, true);
        // The main legs splay, as the foot is at least 0.45 further out than the hip. With an
        // engine spacing of 2, a body width of 1.8 and a length of 17, the hip is at 0.84 and the
        // foot at 1.29.
        const float hip = std::max(recipe.engineSpacing * 0.42f, recipe.bodyWidth * 0.36f);
        for (float side : {-1.0f, 1.0f}) {
            Leg(side * hip, side * std::max(hip + 0.45f, 1.25f * size), -recipe.length * 0.08f, 0.44f * size, false);
        }
        return gear.Finish(40);
    }
    float Floor() const { return lowest - Clearance; }

private:
    struct Ring {
        float along, radius;
    };
    /// Adds a solid of revolution around the line that begins at `from`. The profile gives its radius along that line.
    void Turned(Vector3 from, Vector3 direction, std::initializer_list<Ring> profile, int corners = 14) {
        // A look rotation needs an up vector that isn't parallel to the direction, so lines within
        // about 26 degrees of the vertical take Forward instead.
        const auto turn = Engine::Quaternion::LookRotation(
            direction, std::abs(direction.y) > 0.9f * Length(direction) ? Vector3::Forward : Vector3::Up);
        std::vector<std::vector<Vector3>> rings;
        for (Ring ring : profile) {
            auto& points = rings.emplace_back();
            for (int i = 0; i < corners; ++i) {
                const float angle = 2 * Engine::Pi * float(i) / float(corners);
                points.push_back(
                    from + turn * Vector3{std::sin(angle) * ring.radius, std::cos(angle) * ring.radius, ring.along});
            }
        }
        gear.Loft(rings, true, true);
    }
    void Rod(Vector3 from, Vector3 to, float radius) {
        Turned(from, to - from, {{0, radius}, {Distance(from, to), radius}}, 10);
    }

    /// Returns the height of the aircraft's underside at this place.
    float Belly(float x, float z) const {
        float belly = 1e9f;
        for (size_t i = 0; i < body->indices.size(); i += 3) {
            const Vector3 a = Corner(i), b = Corner(i + 1), c = Corner(i + 2);
            // Side gives twice the signed area of a triangle seen from above, so u, v and w are
            // the weights of a, b and c. Dividing by whole cancels the sign, and the winding
            // doesn't matter. For corners (0, 0), (1, 0) and (0, 1) and the point (0.25, 0.25),
            // the weights are 0.5, 0.25 and 0.25.
            const float whole = Side(a, b, c.x, c.z);
            // A triangle that stands on edge has no area from above and would lead to a division
            // by zero.
            if (std::abs(whole) < 1e-6f) continue;
            const float u = Side(b, c, x, z) / whole, v = Side(c, a, x, z) / whole, w = 1 - u - v;
            if (u >= 0 && v >= 0 && w >= 0) belly = std::min(belly, a.y * u + b.y * v + c.y * w);
        }
        // Where no triangle covers the point, the height falls back to 0.
        return belly > 1e8f ? 0 : belly;
    }
    Vector3 Corner(size_t index) const { return body->vertices[body->indices[index]].position; }
    static float Side(Vector3 a, Vector3 b, float x, float z) {
        return (b.x - a.x) * (z - a.z) - (b.z - a.z) * (x - a.x);
    }

    void Leg(float hip, float foot, float z, float wheel, bool isNose) {
        // The root lies 0.12 above the underside, so that the leg starts within the body. The
        // ankle is one wheel radius above the floor, so the tyre just touches it.
        const Vector3 root{hip, Belly(hip, z) + 0.12f, z}, ankle{foot, Floor() + wheel, z - (isNose ? 0.12f : 0)};
        const Vector3 knee = Engine::Lerp(root, ankle, 0.55f);
        const float thick = wheel * (isNose ? 0.24f : 0.22f);
        gear.SetColor(Enamel);
        Turned(root, knee - root,
               {{0, thick * 1.15f},
                {Distance(root, knee), thick},
                {Distance(root, knee) + 0.03f, thick * 1.2f},
                {Distance(root, knee) + 0.09f, thick * 1.2f}});
        gear.SetColor(Chrome);
        Rod(knee, ankle, thick * 0.62f);
        // The torque link in front of the leg, and the brace behind it
        gear.SetColor(Enamel);
        const Vector3 bend = Engine::Lerp(knee, ankle, 0.45f) + Vector3{0, 0, wheel * 0.62f};
        Rod(knee, bend, thick * 0.28f);
        Rod(bend, Engine::Lerp(knee, ankle, 0.92f), thick * 0.28f);
        const float reach = isNose ? -1.0f : 1.0f;
        // The nose leg's brace meets the belly a metre further back, a main leg's a metre further
        // forward.
        Rod(Engine::Lerp(root, ankle, 0.5f), {hip, Belly(hip, z + reach) + 0.08f, z + reach}, thick * 0.4f);

        const float width = wheel * (isNose ? 0.42f : 0.62f);
        if (isNose) {
            // The centres are 0.85 widths from the leg and the inner faces 0.35, which leaves 0.7
            // widths between the two wheels.
            for (float side : {-1.0f, 1.0f}) Wheel(ankle + Vector3{side * width * 0.85f, 0, 0}, wheel, width, side);
            Rod(ankle - Vector3{width, 0, 0}, ankle + Vector3{width, 0, 0}, thick * 0.5f);
        } else {
            const float side = hip < 0 ? -1.0f : 1.0f;
            // Puts the wheel's inner face at a distance of thick from the ankle, clear of the
            // chrome rod, whose radius is 0.62 of thick.
            Wheel(ankle + Vector3{side * (width / 2 + thick), 0, 0}, wheel, width, side);
            Rod(ankle, ankle + Vector3{side * (width / 2 + thick), 0, 0}, thick * 0.6f);
        }
        Doors(hip, z, wheel, isNose);
    }

    /// side is the direction of the wheel's outer face along the x axis: -1 or 1.
    void Wheel(Vector3 center, float radius, float width, float side) {
        const Vector3 axis{side, 0, 0}, begin = center - axis * (width / 2);
        gear.SetColor(Rubber);
        Turned(begin, axis,
               {{0, radius * 0.62f},
                {0, radius * 0.84f},
                {width * 0.16f, radius * 0.97f},
                {width * 0.34f, radius},
                {width * 0.66f, radius},
                {width * 0.84f, radius * 0.97f},
                {width, radius * 0.84f},
                {width, radius * 0.62f}},
               28);
        gear.SetColor(Enamel);
        // The profile turns back at the outer face, from width + 0.012 to width - 0.05, which
        // sinks a dish into the hub around its raised middle.
        Turned(begin, axis,
               {{-0.01f, radius * 0.5f},
                {-0.01f, radius * 0.62f},
                {width + 0.01f, radius * 0.62f},
                {width + 0.012f, radius * 0.52f},
                {width - 0.05f, radius * 0.46f},
                {width - 0.05f, radius * 0.2f},
                {width + 0.02f, radius * 0.16f}},
               20);
    }

    /// Adds the doors beside the leg. Their outside has the aircraft's colour.
    void Doors(float hip, float z, float wheel, bool isNose) {
        const float length = wheel * (isNose ? 4.2f : 3.6f), height = wheel * (isNose ? 1.1f : 1.5f);
        const float gap = wheel * (isNose ? 0.75f : 1.05f), begin = z - length * (isNose ? 0.42f : 0.5f);
        for (float side : {-1.0f, 1.0f}) {
            // A main leg has just the door on its outer side, the nose leg has one on both sides.
            if (!isNose && side * hip < 0) continue;
            const float hinge = hip + side * gap;
            const auto at = [&](float along, float down, float out) {
                const float place = begin + length * along;
                // The door leans outwards by a quarter of its height. Its upper edge follows the
                // curve of the belly, 0.03 above the underside, so no slit shows there.
                return Vector3{hinge + side * (out + down * 0.25f * height),
                               Belly(hinge, place) + 0.03f - down * height, place};
            };
            constexpr float Thick = 0.035f;
            // The outline starts at the front end of the hinge. The free corners are cut off.
            const float outline[][2] = {{1, 0}, {0.94f, 0.8f}, {0.86f, 1}, {0.1f, 1}, {0.04f, 0.85f}, {0, 0}};
            std::vector<Vector3> outer, inner;
            for (auto [along, down] : outline) {
                outer.push_back(at(along, down, Thick));
                inner.push_back(at(along, down, 0));
            }
            // Mirroring a door flips the winding of its outline, so the order is reversed to keep
            // the faces turned the right way.
            if (side < 0) std::reverse(outer.begin(), outer.end()), std::reverse(inner.begin(), inner.end());
            gear.SetColor(recipe.primary);
            gear.Cap(outer);
            gear.SetColor(Primer);
            gear.Band(outer, inner);
            gear.SetColor(Enamel);
            gear.Cap(std::vector(inner.rbegin(), inner.rend()));
        }
        // The open wheel bay
        gear.SetColor(Bay);
        // The nose bay spans both hinges. A main bay reaches from the leg to its single hinge:
        // with a gap of 0.46, half and the shift of the middle are both 0.23.
        const float half = isNose ? gap : gap * 0.5f,
                    middle = isNose ? hip : hip + (hip < 0 ? -1.0f : 1.0f) * gap * 0.5f;
        constexpr int Steps = 6;
        for (int i = 0; i < Steps; ++i) {
            const auto at = [&](float x, int step) {
                const float place = begin + length * float(step) / Steps;
                // Slightly below the underside, or the body's skin would cover the bay. The six
                // steps let it follow the belly's curve.
                return Vector3{middle + x * half, Belly(middle + x * half, place) - 0.012f, place};
            };
            gear.Quad(at(-1, i + 1), at(-1, i), at(1, i), at(1, i + 1));
        }
    }

    const Art::JetRecipe& recipe;
    const Engine::Mesh* body = nullptr;
    float lowest = 0;
    Engine::MeshBuilder gear;
};

}  // namespace

float ShowLandingGear(const Art::JetRecipe& recipe, const Art::JetModel& model, Engine::Entity& aircraft) {
    GearBuilder gear(recipe, model);
    auto& renderer = Engine::Entity::Create("Landing gear", &aircraft).Add<Engine::MeshRenderer>();
    renderer.mesh = gear.Build();
    auto metal = Engine::Material::Create("Lit");
    metal->Set("_Smoothness", 0.6f);
    renderer.SetSharedMaterial(metal);
    // With the lowest point at -1.2, the floor is at -2.2 and the aircraft must stand at 2.2.
    return -gear.Floor();
}

}  // namespace Stratolance
