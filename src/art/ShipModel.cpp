/*
 * Builds the meshes of flying and seagoing ships from a recipe of size, colours and number of
 * parts. The constructor at the end runs one ShipBuilder for the near view and then one for the
 * far view; each gathers the fixed shapes in `body`, which becomes one of the model's two body
 * meshes. Engines, turrets, funnels and the like go through AddPart instead, which keeps them only
 * in the near run and only up to the recipe's number, so the order in which a ship adds its parts
 * is their priority. Dimensions are mostly fractions of the ship's length, with the bow towards
 * +z. The colour of a MeshBuilder is a state: SetColor applies to whatever is added after it.
 */
#include "art/ShipModel.h"

#include <algorithm>
#include <cmath>

#include "art/Blade.h"
#include "art/JetModel.h"
#include "engine/generate/StableMath.h"

namespace Art {

using Stable::SmoothStep;

void ShipRecipe::Describe(Fields& fields) {
    fields("kind", kind)("parts", parts)("length", length)("hull", hull)("deck", deck)("accent", accent);
}

// The name must match exactly; an unknown or empty one isn't an error but gives a recipe with
// default values. The values in braces follow the order of the members: kind, parts, length, hull,
// deck, accent. As the last three have the same type, swapping them would still compile.
ShipRecipe ShipRecipe::Preset(std::string_view name) {
    if (name == "airship") {
        return {Kind::Airship, 6, 170, Color::Rgb(0xA8A193), Color::Rgb(0x5E5A52), Color::Rgb(0xB23A2E)};
    }
    if (name == "saucer")
        return {Kind::Saucer, 6, 90, Color::Rgb(0x9BA6B3), Color::Rgb(0x39424E), Color::Rgb(0x4DF0C2)};
    if (name == "battleship") {
        return {Kind::Battleship, 6, 230, Color::Rgb(0x707B84), Color::Rgb(0x59493A), Color::Rgb(0xA83A30)};
    }
    if (name == "frigate")
        return {Kind::Frigate, 4, 140, Color::Rgb(0x89949C), Color::Rgb(0x4F5A61), Color::Rgb(0xA83A30)};
    if (name == "carrier")
        return {Kind::Carrier, 6, 320, Color::Rgb(0x6D777F), Color::Rgb(0x3D444A), Color::Rgb(0xE8E4D6)};
    return {};
}

namespace {

// These colours are the same for all ships, whereas hull, deck and accent come from the recipe.
constexpr Color Dark = Color::Rgb(0x23282D), Glass = Color::Rgb(0x24506B), Steel = Color::Rgb(0x9AA4AC);
constexpr Color Line = Color::Rgb(0xE8EAE6), Keel = Color::Rgb(0x7A2E26);

// Builds one view of one ship and is then discarded. It refers to the recipe and the model without
// owning them, so both must outlive it.
class ShipBuilder {
public:
    ShipBuilder(const ShipRecipe& recipe, bool near, ShipModel& model)
        : r(recipe), near(near), length(recipe.length), model(model) {}

    void Build() {
        switch (r.kind) {
            case ShipRecipe::Kind::Airship:
                Airship();
                break;
            case ShipRecipe::Kind::Saucer:
                Saucer();
                break;
            case ShipRecipe::Kind::Battleship:
                Battleship();
                break;
            case ShipRecipe::Kind::Frigate:
                Frigate();
                break;
            case ShipRecipe::Kind::Carrier:
                Carrier();
                break;
            // A kind without a case of its own also ends up here, so a new kind appears as a
            // freighter until it gets a case.
            default:
                Freighter();
                break;
        }
        // The extras are finished meshes already, so they can't go through the builder and are
        // appended to its result. Finishing the body has to come first.
        auto mesh = body.Finish(35);
        for (auto& [extra, position] : extras) Append(*mesh, *extra, position);
        model.body[near ? 0 : 1] = mesh;
    }

private:
    using Rings = std::vector<std::vector<Vector3>>;

    // Building blocks

    /// Adds a block that narrows towards the top. `lean` moves its top.
    static void Tower(MeshBuilder& b, Vector3 foot, Vector2 size, Vector2 top, float height, Vector3 lean = {}) {
        // The corners run clockwise when seen from above with +z at the top. Cap needs this order
        // to face upwards; a ring that closes the underside of something is therefore passed in
        // reverse elsewhere in this class.
        auto ring = [](Vector3 middle, Vector2 half) {
            return std::vector<Vector3>{middle + Vector3{-half.x, 0, half.y}, middle + Vector3{half.x, 0, half.y},
                                        middle + Vector3{half.x, 0, -half.y}, middle + Vector3{-half.x, 0, -half.y}};
        };
        // Only the upper ring gets the lean, so the foot stays where the caller put it. There is
        // no face at the bottom: a tower has to stand on something or be sunk into it.
        auto low = ring(foot, size / 2), high = ring(foot + Vector3{0, height, 0} + lean, top / 2);
        b.Band(high, low);
        b.Cap(high);
    }

    /// Adds a dark row of windows around a tower.
    void Windows(MeshBuilder& b, Vector3 middle, Vector2 size, float height = 1.1f) {
        // The glass is a block 0.3 wider than the given size, so it stands out by 0.15 on each
        // side and isn't in the same plane as the wall. Afterwards the colour is the hull's again,
        // which callers rely on for their next block.
        if (!near) return;
        b.SetColor(Glass);
        Tower(b, middle, size + Vector2{0.3f, 0.3f}, size + Vector2{0.3f, 0.3f}, height);
        b.SetColor(r.hull);
    }

    // Both rings are made around the origin, turned so that their axis points from one end to the
    // other, and then moved to the ends. The ends must differ, because their difference gives the
    // direction.
    static void Tube(MeshBuilder& b, Vector3 from, Vector3 to, float radius, int sides = 8) {
        Quaternion turn = Quaternion::LookRotation(to - from);
        Rings rings{RoundedRing({}, radius, radius, 0, sides), RoundedRing({}, radius, radius, 0, sides)};
        for (auto& p : rings[0]) p = from + turn * p;
        for (auto& p : rings[1]) p = to + turn * p;
        b.Loft(rings, true, true);
    }

    /// Adds a part to the model. Does nothing for the far view, because both views share the parts.
    void AddPart(Vector3 position, const MeshBuilder& builder, std::shared_ptr<Mesh> spinner = nullptr,
                 Vector3 spinnerPosition = {}, Vector3 axis = Vector3::Forward) {
        // Calls beyond the limit are dropped without notice. A recipe with 0 parts still gets 1,
        // and one with 20 gets 8. The first calls win, so a ship should add its most
        // characteristic parts first.
        if (near && int(model.parts.size()) < Clamp(r.parts, 1, 8)) {
            model.parts.push_back({position, builder.Finish(35), std::move(spinner), spinnerPosition, axis});
        }
    }

    // The mesh lies around its own origin with the shaft along z, which matches AddPart's default
    // axis. The caller gives the place on the part separately.
    static std::shared_ptr<Mesh> Propeller(float radius, int blades) {
        MeshBuilder b;
        b.SetColor(Dark);
        for (int i = 0; i < blades; ++i) {
            float turn = float(i) / float(blades) * 2 * Pi;
            Vector3 out{Stable::Sin(turn), Stable::Cos(turn), 0}, side{out.y, -out.x, 0};
            Vector3 root = out * (radius * 0.1f), tip = out * radius;
            // The two edges of a blade differ in z, which gives it pitch. At the root it is 0.12
            // radii wide and 0.06 deep, at the tip 0.16 wide and 0.05 deep, so it is steeper near
            // the hub, as on a real propeller.
            Vector3 a = root - side * (radius * 0.05f),
                    c = tip - side * (radius * 0.08f) + Vector3{0, 0, radius * 0.05f};
            Vector3 d = tip + side * (radius * 0.08f),
                    e = root + side * (radius * 0.07f) - Vector3{0, 0, radius * 0.06f};
            // A blade is a sheet without thickness. The second quad has the opposite order of
            // corners, so that there is a face on either side.
            b.Quad(a, c, d, e);
            b.Quad(e, d, c, a);
        }
        b.SetColor(Steel);
        b.Loft({RoundedRing({0, 0, -radius * 0.08f}, radius * 0.14f, radius * 0.14f, 0, 10),
                RoundedRing({0, 0, radius * 0.1f}, radius * 0.12f, radius * 0.12f, 0, 10),
                RoundedRing({0, 0, radius * 0.24f}, radius * 0.02f, radius * 0.02f, 0, 10)},
               true, true);
        return b.Finish(35);
    }

    // Like the propeller, it is built around its own origin, so that it can turn in place. The
    // light bar is in front of the dark panel.
    static std::shared_ptr<Mesh> Antenna(float width) {
        MeshBuilder b;
        b.SetColor(Dark);
        b.Box({0, 0, 0}, {width, width * 0.35f, width * 0.08f});
        b.SetColor(Steel);
        b.Box({0, 0, width * 0.06f}, {width * 0.9f, width * 0.05f, width * 0.04f});
        return b.Finish();
    }

    // Flying ships

    void Freighter() {
        float radius = length * 0.075f;
        int sides = near ? 20 : 10;
        struct Station {
            float place, size, lift, box;
        };
        // `place` is measured from the nose, 0, to the tail, and the other values are relative to
        // the radius. The tail comes first because the rings of a loft run from back to front
        // here: place 0.99 gives z = -0.49 lengths and place 0 gives z = 0.5 lengths. The lift of
        // 0.7 at the tail makes the belly sweep upwards.
        static constexpr Station Stations[] = {
            {0.99f, 0.08f, 0.7f, 0},       {0.9f, 0.4f, 0.5f, 0.1f},     {0.78f, 0.78f, 0.18f, 0.3f},
            {0.66f, 1, 0, 0.45f},          {0.2f, 1, 0, 0.45f},          {0.12f, 0.93f, 0.02f, 0.4f},
            {0.06f, 0.72f, -0.02f, 0.25f}, {0.02f, 0.42f, -0.08f, 0.1f}, {0, 0.12f, -0.12f, 0}};
        Rings rings;
        for (const Station& s : Stations) {
            rings.push_back(RoundedRing({0, s.lift * radius, length * (0.5f - s.place)}, radius * s.size,
                                        radius * s.size, s.box, sides));
        }
        body.SetColor(r.hull);
        body.Loft(rings, true, true);
        body.SetColor(Glass);
        body.Loft({RoundedRing({0, radius * 0.52f, length * 0.425f}, radius * 0.6f, radius * 0.3f, 0.5f, sides),
                   RoundedRing({0, radius * 0.24f, length * 0.468f}, radius * 0.4f, radius * 0.25f, 0.5f, sides)},
                  false, true);
        body.SetColor(r.accent);
        // Both bands lie between the stations at 0.66 and 0.2, where the hull has a constant
        // cross-section, so one size fits. The factor 1.012 keeps them just outside the hull's
        // surface. If a band is moved beyond these stations, it no longer fits.
        for (float at : {0.3f, 0.64f}) {
            body.Loft({RoundedRing({0, 0, length * (0.5f - at) - 1}, radius * 1.012f, radius * 1.012f, 0.45f, sides),
                       RoundedRing({0, 0, length * (0.5f - at) + 1}, radius * 1.012f, radius * 1.012f, 0.45f, sides)},
                      false, false);
        }
        // Containers under the belly.
        static constexpr uint32_t Boxes[] = {0xB5542E, 0x2F6D8F, 0xC79B3B, 0x5B7A45, 0x8B8F93, 0x9B3B3B};
        for (int i = 0; i < 6; ++i) {
            body.SetColor(Color::Rgb(Boxes[i]));
            // i % 2 chooses the side and i / 2 the row, so the three rows are at 0.14, -0.01 and
            // -0.16 lengths.
            body.Box({radius * (i % 2 ? 0.46f : -0.46f), -radius * 1.24f, length * (0.14f - float(i / 2) * 0.15f)},
                     {radius * 0.86f, radius * 0.74f, length * 0.13f});
        }
        float span = length * 0.56f;
        Blade wing{{radius * 0.3f, radius * 0.82f, length * 0.13f},
                   {span, radius * 0.5f, length * 0.07f},
                   length * 0.16f,
                   length * 0.07f,
                   0.13f};
        Blade tail{{0.1f, radius * 2.9f, -length * 0.415f},
                   {length * 0.19f, radius * 2.95f, -length * 0.455f},
                   length * 0.09f,
                   length * 0.045f,
                   0.1f};
        // Wing and tailplane are built for the +x side only and then added a second time as a
        // mirror image. The fin below isn't part of this half, since it stands on the centre line
        // and would otherwise be there twice.
        MeshBuilder half;
        half.SetColor(r.hull);
        wing.AddTo(half);
        tail.AddTo(half);
        body.Add(half);
        body.AddMirrored(half);
        body.SetColor(r.accent);
        Blade{
            {0, radius * 0.8f, -length * 0.31f}, {0, radius * 3, -length * 0.4f}, length * 0.15f, length * 0.1f, 0.09f}
            .AddTo(body);
        // Engines come in pairs from the fuselage outwards, at 0.24, 0.45, 0.66 and 0.87 of the
        // wing. With 4 parts, only the two inner pairs remain. The position is taken from the wing
        // itself, so engines follow when its shape changes.
        for (int i = 0; i < 8; ++i) {
            float side = i % 2 ? 1.0f : -1.0f;
            Vector3 at = wing.At(0.24f + 0.21f * float(i / 2), 0.02f);
            Engine({at.x * side, at.y - radius * 0.16f, at.z}, radius * 0.3f);
        }
    }

    /// Adds an engine with a propeller at its front.
    void Engine(Vector3 at, float radius) {
        MeshBuilder pod;
        pod.SetColor(r.deck);
        pod.Loft({RoundedRing({0, 0, -radius * 5}, radius * 0.25f, radius * 0.25f, 0, 12),
                  RoundedRing({0, 0, -radius * 2}, radius * 0.95f, radius * 0.95f, 0, 12),
                  RoundedRing({0, 0, radius * 1.2f}, radius, radius, 0, 12)},
                 true, false);
        pod.SetColor(r.accent);
        // The nose begins with the same ring as the end of the pod, which is why the pod was left
        // open there.
        pod.Loft({RoundedRing({0, 0, radius * 1.2f}, radius, radius, 0, 12),
                  RoundedRing({0, 0, radius * 1.9f}, radius * 0.72f, radius * 0.72f, 0, 12)},
                 false, true);
        // The propeller's hub reaches back to 2 - 0.08 * 3.1 = 1.75 radii, which is inside the
        // nose that ends at 1.9, so there is no gap between them.
        AddPart(at, pod, Propeller(radius * 3.1f, 6), {0, 0, radius * 2});
    }

    void Airship() {
        float radius = length * 0.125f;
        int steps = near ? 18 : 8, sides = near ? 24 : 12;
        // The sine gives 0 at both ends, and the exponent 0.62 makes the ends blunter. The inner
        // exponent moves the widest place to t = 0.42, because 0.42 to the power of 0.8 is about
        // 0.5. As the rings pass 1 - t, this is somewhat in front of the middle.
        auto girth = [&](float t) { return radius * Stable::Pow(Stable::Sin(Stable::Pow(t, 0.8f) * Pi), 0.62f); };
        Rings rings;
        for (int i = 0; i <= steps; ++i) {
            // t runs from 0.004 to 0.996 instead of 0 to 1, so that the first and last rings keep
            // a radius. The caps below close what is left open.
            float t = 0.004f + 0.992f * float(i) / float(steps);
            rings.push_back(RoundedRing({0, 0, length * (t - 0.5f)}, girth(1 - t), girth(1 - t) * 0.94f, 0, sides));
        }
        // Bands are added one by one instead of as a loft, because each has its own colour. In the
        // near view there are 19 rings and so 18 bands: 16 and 17 at the bow and number 4 get the
        // accent colour, and the others alternate between two similar tones.
        for (size_t i = 0; i + 1 < rings.size(); ++i) {
            body.SetColor(i + 3 >= rings.size() || i == 4 ? r.accent : i % 2 ? r.hull : Lerp(r.hull, r.deck, 0.16f));
            body.Band(rings[i], rings[i + 1]);
        }
        body.SetColor(r.accent);
        Rings ends{rings.front(), rings.back()};
        body.Cap(ends[0]);
        // The front cap has to face the other way than the rear one, hence the reversed order.
        body.Cap(std::vector(ends[1].rbegin(), ends[1].rend()));
        // Armour along the keel, with the bridge in front of it.
        body.SetColor(r.deck);
        body.Loft({RoundedRing({0, -radius * 0.92f, -length * 0.3f}, radius * 0.22f, radius * 0.16f, 0.8f, 12),
                   RoundedRing({0, -radius * 1.04f, -length * 0.22f}, radius * 0.42f, radius * 0.26f, 0.8f, 12),
                   RoundedRing({0, -radius * 1.04f, length * 0.2f}, radius * 0.42f, radius * 0.26f, 0.8f, 12),
                   RoundedRing({0, -radius * 1, length * 0.27f}, radius * 0.26f, radius * 0.16f, 0.8f, 12)},
                  true, true);
        body.SetColor(Glass);
        body.Loft({RoundedRing({0, -radius * 1.0f, length * 0.2f}, radius * 0.43f, radius * 0.1f, 0.8f, 12),
                   RoundedRing({0, -radius * 0.98f, length * 0.255f}, radius * 0.32f, radius * 0.08f, 0.8f, 12)},
                  false, true);
        // The fins form an X, at 45, 135, 225 and 315 degrees. Their roots are at 0.3 radii, well
        // inside the hull, which is about 0.64 radii wide there, so that no gap shows.
        for (int i = 0; i < 4; ++i) {
            float turn = (45 + 90 * float(i)) * DegreesToRadians;
            Vector3 out{Stable::Sin(turn), Stable::Cos(turn), 0};
            body.SetColor(r.accent);
            Blade{out * (radius * 0.3f) + Vector3{0, 0, -length * 0.3f},
                  out * (radius * 1.35f) + Vector3{0, 0, -length * 0.385f}, length * 0.16f, length * 0.08f, 0.06f}
                .AddTo(body);
        }
        for (int i = 0; i < 8; ++i) {
            float side = i % 2 ? 1.0f : -1.0f, z = length * (0.2f - 0.13f * float(i / 2));
            Vector3 at{side * radius * 1.3f, -radius * 0.62f, z};
            body.SetColor(r.deck);
            // The struts belong to the body and so bypass AddPart's limit. Without this check,
            // they would also lead to engines that were dropped: with 6 parts, numbers 6 and 7 get
            // neither.
            if (i < r.parts)
                Tube(body, {side * radius * 0.7f, -radius * 0.5f, z - 1}, at - Vector3{0, 0, 1}, radius * 0.05f);
            Engine(at, radius * 0.13f);
        }
    }

    void Saucer() {
        float radius = length / 2;
        int sides = near ? 36 : 16;
        auto ring = [&](float height, float size) {
            std::vector<Vector3> points;
            for (int i = 0; i < sides; ++i) {
                float turn = float(i) / float(sides) * 2 * Pi;
                points.push_back(
                    {radius * size * Stable::Sin(turn), radius * height, radius * size * Stable::Cos(turn)});
            }
            return points;
        };
        struct Step {
            float height, size;
            Color color;
        };
        // The outline from the top of the dome over the rim, where the size is 1, to the
        // underside. Heights and sizes are relative to the radius. The last step is slightly
        // higher than the one before it, which gives a shallow recess. The two caps repeat the
        // numbers of the first and last steps, so they must change together.
        const Step steps[] = {{0.3f, 0.1f, Glass},     {0.27f, 0.2f, Glass},    {0.16f, 0.3f, Glass},
                              {0.13f, 0.34f, r.deck},  {0.03f, 0.92f, r.hull},  {0, 1, r.accent},
                              {-0.03f, 0.99f, r.deck}, {-0.09f, 0.62f, r.hull}, {-0.16f, 0.5f, r.deck},
                              {-0.15f, 0.3f, r.accent}};
        body.SetColor(Glass);
        body.Cap(ring(0.3f, 0.1f));
        for (size_t i = 0; i + 1 < std::size(steps); ++i) {
            // A band has the colour of its lower step. The colour of the first step is therefore
            // not used here, and the cap sets its own.
            body.SetColor(steps[i + 1].color);
            body.Band(ring(steps[i].height, steps[i].size), ring(steps[i + 1].height, steps[i + 1].size));
        }
        auto below = ring(-0.15f, 0.3f);
        body.Cap(std::vector(below.rbegin(), below.rend()));
        for (int i = 0; i < 8; ++i) {
            // The angle is divided by the number of parts that AddPart accepts. With 6 parts, pods
            // are 60 degrees apart, and numbers 6 and 7 would coincide with 0 and 1, but they are
            // dropped.
            float turn = float(i) / float(Clamp(r.parts, 1, 8)) * 2 * Pi;
            MeshBuilder pod;
            pod.SetColor(r.deck);
            Tower(pod, {0, -radius * 0.03f, 0}, {radius * 0.2f, radius * 0.2f}, {radius * 0.12f, radius * 0.12f},
                  radius * 0.1f);
            pod.SetColor(r.accent);
            Tower(pod, {0, radius * 0.07f, 0}, {radius * 0.1f, radius * 0.1f}, {radius * 0.04f, radius * 0.04f},
                  radius * 0.06f);
            // At 0.74 radii the surface is about 0.06 radii high, and the pod's foot is at 0.07 -
            // 0.03 = 0.04, so its open underside is sunk into the hull.
            AddPart({radius * 0.74f * Stable::Sin(turn), radius * 0.07f, radius * 0.74f * Stable::Cos(turn)}, pod);
        }
    }

    // Ships on the sea

    /// Returns half the width of the hull. t runs from the stern (0) to the bow (1).
    float HullWidth(float t, float beam) const {
        // The stern has 0.8 of the full width, which is reached at t = 0.25 and kept until 0.52.
        // The narrowing would end at 1.02, so the bow at t = 1 isn't quite closed.
        return beam / 2 * (0.8f + 0.2f * SmoothStep(0, 0.25f, t)) * Stable::Pow(1 - SmoothStep(0.52f, 1.02f, t), 0.8f);
    }
    // The deck is level up to t = 0.6 and then rises to 1.55 times the freeboard at the bow. For a
    // place z on the ship, t is z / length + 0.5.
    float DeckHeight(float t, float freeboard) const { return freeboard * (1 + 0.55f * SmoothStep(0.6f, 1, t)); }

    // Builds the hull from cross-sections of eight points each, from stern to bow. The sides have
    // fixed points 0.6 above and below the water at y = 0, and the bottom is at 0.9 times the
    // freeboard. The freeboard must therefore be greater than about 0.67, or the sections would
    // turn inside out.
    void Hull(float beam, float freeboard) {
        int steps = near ? 16 : 7;
        Rings rings;
        for (int i = 0; i <= steps; ++i) {
            // The minimum keeps the bow from becoming a line without width.
            float t = float(i) / float(steps), width = std::max(HullWidth(t, beam), 0.15f),
                  deck = DeckHeight(t, freeboard);
            float z = length * (t - 0.5f), bow = SmoothStep(0.55f, 1, t), draught = freeboard * 0.9f;
            // Both values only take effect in front of t = 0.55. The flare makes the hull narrower
            // at the water than at the deck, and `back` moves lower points towards the stern, so
            // that the stem slopes: at the bow, the bottom is 1.1 * 1.4 = 1.54 freeboards behind
            // the deck.
            float flare = 1 - 0.35f * bow, back = -freeboard * 1.1f * bow;
            rings.push_back({{-width, deck, z},
                             {width, deck, z},
                             {width * flare, 0.6f, z + back * 0.6f},
                             {width * flare * 0.9f, -0.6f, z + back * 0.7f},
                             {width * 0.3f, -draught, z + back * 1.4f},
                             {-width * 0.3f, -draught, z + back * 1.4f},
                             {-width * flare * 0.9f, -0.6f, z + back * 0.7f},
                             {-width * flare, 0.6f, z + back * 0.6f}});
        }
        // Colour k belongs to the strip from point k to point k + 1: first the deck, then down the
        // +x side, across the bottom and up the other side. The order must match that of the
        // points above.
        const Color colors[] = {r.deck, r.hull, Dark, Keel, Keel, Keel, Dark, r.hull};
        for (size_t i = 0; i + 1 < rings.size(); ++i) {
            for (size_t k = 0; k < 8; ++k) {
                size_t next = (k + 1) % 8;
                body.SetColor(colors[k]);
                body.Quad(rings[i][k], rings[i + 1][k], rings[i + 1][next], rings[i][next]);
            }
        }
        body.SetColor(r.hull);
        body.Cap(rings.front());
        body.Cap(std::vector(rings.back().rbegin(), rings.back().rend()));
    }

    void Turret(Vector3 at, float size, int barrels, bool aft) {
        MeshBuilder gun;
        // Turrets that point aft aren't rotated. Only the signs of their z values change, which
        // works because the blocks are symmetrical, and which leaves the order of their corners
        // intact.
        float way = aft ? -1.0f : 1.0f;
        gun.SetColor(r.deck);
        Tower(gun, {}, {size * 0.9f, size * 0.9f}, {size * 0.9f, size * 0.9f}, size * 0.16f);
        gun.SetColor(r.hull);
        Tower(gun, {0, size * 0.16f, -way * size * 0.08f}, {size, size * 1.25f}, {size * 0.72f, size * 0.8f},
              size * 0.36f, {0, 0, -way * size * 0.1f});
        gun.SetColor(Dark);
        for (int i = 0; i < barrels; ++i) {
            // Centres the barrels: three are at -0.24, 0 and 0.24 times the size, two at -0.12 and
            // 0.12. They rise by 0.12 over a length of 1.3, so about 5 degrees.
            float x = (float(i) - float(barrels - 1) / 2) * size * 0.24f;
            Tube(gun, {x, size * 0.34f, way * size * 0.4f}, {x, size * 0.46f, way * size * 1.7f}, size * 0.05f, 6);
        }
        AddPart(at, gun);
    }

    /// Adds a tower with a bridge, a mast and a rotating antenna.
    void Bridge(Vector3 at, float size) {
        MeshBuilder b;
        b.SetColor(r.hull);
        Tower(b, {}, {size, size * 1.5f}, {size * 0.82f, size * 1.1f}, size * 0.55f);
        Tower(b, {0, size * 0.55f, size * 0.1f}, {size * 1.05f, size * 0.7f}, {size * 0.95f, size * 0.62f},
              size * 0.26f);
        Windows(b, {0, size * 0.62f, size * 0.1f}, Vector2{size * 1.02f, size * 0.68f}, size * 0.1f);
        // The mast starts at 0.8, a little below the bridge's roof at 0.55 + 0.26 = 0.81, and ends
        // at 1.55, above the start of the pole at 1.5. These overlaps hide the open undersides.
        Tower(b, {0, size * 0.8f, -size * 0.1f}, {size * 0.36f, size * 0.36f}, {size * 0.16f, size * 0.16f},
              size * 0.75f);
        b.SetColor(Dark);
        Tube(b, {0, size * 1.5f, -size * 0.1f}, {0, size * 2.1f, -size * 0.1f}, size * 0.02f, 5);
        Tube(b, {-size * 0.3f, size * 1.36f, -size * 0.1f}, {size * 0.3f, size * 1.36f, -size * 0.1f}, size * 0.02f, 5);
        // The antenna is on the axis of the pole, so it turns around it. Unlike a propeller it
        // needs the vertical axis.
        AddPart(at, b, Antenna(size * 0.5f), {0, size * 1.66f, -size * 0.1f}, Vector3::Up);
    }

    void Funnel(Vector3 at, float size) {
        MeshBuilder b;
        b.SetColor(r.hull);
        Tower(b, {}, {size * 0.8f, size * 1.2f}, {size * 0.56f, size * 0.8f}, size * 0.9f, {0, 0, -size * 0.16f});
        b.SetColor(r.accent);
        // This block has the same offset in z as the lean of the one below, since its foot has to
        // be on the shifted top. The dark block is narrower, which leaves a coloured rim around
        // the opening.
        Tower(b, {0, size * 0.9f, -size * 0.16f}, {size * 0.58f, size * 0.82f}, {size * 0.54f, size * 0.78f},
              size * 0.12f);
        b.SetColor(Dark);
        Tower(b, {0, size * 1.02f, -size * 0.16f}, {size * 0.5f, size * 0.74f}, {size * 0.46f, size * 0.7f},
              size * 0.08f);
        AddPart(at, b);
    }

    /// Adds the lids of vertical missile launchers.
    void Silos(Vector3 at, float size) {
        MeshBuilder b;
        b.SetColor(r.hull);
        Tower(b, {}, {size, size * 1.4f}, {size * 0.96f, size * 1.36f}, size * 0.16f);
        // Three columns by four rows: i % 3 is the column and i / 3 the row, each centred around
        // 0. Lids 0, 5 and 10 have the accent colour.
        for (int i = 0; i < 12; ++i) {
            b.SetColor(i % 5 == 0 ? r.accent : r.deck);
            b.Box({(float(i % 3) - 1) * size * 0.3f, size * 0.17f, (float(i / 3) - 1.5f) * size * 0.32f},
                  {size * 0.24f, size * 0.05f, size * 0.26f});
        }
        AddPart(at, b);
    }

    void Battleship() {
        float beam = length * 0.135f, freeboard = length * 0.03f, size = beam * 0.55f;
        Hull(beam, freeboard);
        body.SetColor(r.hull);
        Tower(body, {0, freeboard, -length * 0.02f}, {beam * 0.6f, length * 0.36f}, {beam * 0.5f, length * 0.33f},
              size * 0.34f);
        // These small guns are part of the body, so they don't count towards the limit for parts.
        if (near) {
            for (int i = 0; i < 8; ++i) {
                float side = i % 2 ? 1.0f : -1.0f, z = length * (0.1f - 0.08f * float(i / 2));
                body.SetColor(r.hull);
                Tower(body, {side * beam * 0.38f, freeboard, z}, {size * 0.3f, size * 0.4f},
                      {size * 0.22f, size * 0.3f}, size * 0.24f);
                body.SetColor(Dark);
                Tube(body, {side * beam * 0.4f, freeboard + size * 0.16f, z},
                     {side * beam * 0.56f, freeboard + size * 0.22f, z + size * 0.1f}, size * 0.025f, 5);
            }
        }
        // Top of the long block in the middle. Parts that stand on this block use this height,
        // those on the hull's own deck the freeboard.
        float deck = freeboard + size * 0.34f;
        // From here on, order is priority. With the preset's 6 parts, the last turret and the last
        // silos are left out. The height is that of a place just behind the turret, 0.76 instead
        // of 0.77, so that its foot sinks into the rising deck instead of floating above it.
        Turret({0, DeckHeight(0.76f, freeboard), length * 0.27f}, size, 3, false);
        Bridge({0, deck, length * 0.07f}, size * 0.95f);
        Turret({0, freeboard, -length * 0.3f}, size, 3, true);
        Funnel({0, deck, -length * 0.06f}, size * 0.8f);
        Turret({0, deck, length * 0.165f}, size * 0.82f, 3, false);
        Silos({0, deck, -length * 0.15f}, size * 0.6f);
        Turret({0, freeboard, -length * 0.4f}, size * 0.6f, 2, true);
        Silos({0, freeboard, length * 0.2f}, size * 0.3f);
    }

    void Frigate() {
        float beam = length * 0.125f, freeboard = length * 0.038f, size = beam * 0.6f;
        Hull(beam, freeboard);
        body.SetColor(r.hull);
        Tower(body, {0, freeboard, -length * 0.04f}, {beam * 0.86f, length * 0.4f}, {beam * 0.6f, length * 0.36f},
              size * 0.4f);
        body.SetColor(Line);
        // The painted circle is 0.08 above the deck, because two surfaces at the same height would
        // flicker.
        Ring({0, freeboard + 0.08f, -length * 0.37f}, beam * 0.26f, beam * 0.03f);
        float deck = freeboard + size * 0.4f;
        // The preset has 4 parts, so it ends with the funnel. The last two turrets, which need 7
        // and 8 parts, are behind and in front of the painted circle and leave it free.
        Turret({0, DeckHeight(0.8f, freeboard), length * 0.31f}, size * 0.62f, 1, false);
        Bridge({0, deck, length * 0.09f}, size * 0.86f);
        Silos({0, DeckHeight(0.7f, freeboard), length * 0.21f}, size * 0.62f);
        Funnel({0, deck, -length * 0.07f}, size * 0.72f);
        Turret({0, deck, -length * 0.19f}, size * 0.4f, 2, true);
        Silos({0, deck, -length * 0.13f}, size * 0.3f);
        Turret({0, freeboard, -length * 0.45f}, size * 0.3f, 1, true);
        Turret({0, freeboard, -length * 0.28f}, size * 0.3f, 1, true);
    }

    void Carrier() {
        float beam = length * 0.125f, freeboard = length * 0.052f;
        Hull(beam, freeboard * 0.8f);
        // The flight deck extends beyond the hull on both sides, most of all where the angled runway ends.
        const Vector2 outline[] = {{-0.07f, 0.5f},   {0.055f, 0.5f},  {0.075f, 0.42f}, {0.085f, 0.1f},  {0.12f, 0.05f},
                                   {0.12f, -0.24f},  {0.085f, -0.3f}, {0.075f, -0.5f}, {-0.08f, -0.5f}, {-0.09f, -0.2f},
                                   {-0.15f, -0.12f}, {-0.15f, 0.13f}, {-0.085f, 0.26f}};
        std::vector<Vector3> top, bottom;
        for (Vector2 p : outline) {
            // The outline is in fractions of the ship's length and runs clockwise from the bow, as
            // Cap needs it. The lower edge has the same number of points, as Band needs it, but is
            // drawn in, so that the sides slope inwards.
            top.push_back({p.x * length, freeboard, p.y * length});
            bottom.push_back({p.x * length * 0.9f, freeboard - length * 0.014f, p.y * length * 0.985f});
        }
        body.SetColor(r.deck);
        body.Cap(top);
        body.SetColor(r.hull);
        body.Band(top, bottom);
        body.Cap(std::vector(bottom.rbegin(), bottom.rend()));
        float lineY = freeboard + 0.12f;
        body.SetColor(r.accent);
        Stripe({-0.105f * length, lineY, 0.17f * length}, {0.015f * length, lineY, -0.49f * length}, 0.8f);
        Stripe({-0.145f * length, lineY, 0.12f * length}, {-0.045f * length, lineY, -0.49f * length}, 0.8f);
        for (int i = 0; i < 11; ++i) {
            float t = float(i) / 11;
            // The dashes of the runway's centre line. Starts are 0.62 / 11 = 0.056 lengths apart
            // and a dash is 0.027 long, so gaps are about as long as dashes. The direction of a
            // dash, 0.0048 to -0.027, has the same slope as the row, 0.11 to -0.62; change both
            // together.
            Vector3 from{(-0.125f + 0.11f * t) * length, lineY, (0.14f - 0.62f * t) * length};
            Stripe(from, from + Vector3{0.0048f, 0, -0.027f} * length, 0.9f);
        }
        for (float x : {-0.035f, 0.03f})
            Stripe({x * length, lineY, 0.48f * length}, {x * length, lineY, 0.16f * length}, 0.5f);
        if (near) {
            JetModel parked(JetRecipe::For("dart"));
            // This refers to a mesh that the jet model holds, so `parked` must exist until the
            // copies are made.
            const Mesh& jet = *parked.levels[2][0].mesh;
            auto plane = std::make_shared<Mesh>();
            for (int i = 0; i < 9; ++i) {
                Quaternion turn = Stable::AngleAxis(i < 5 ? -128.0f : 155.0f, Vector3::Up);
                Append(*plane, jet,
                       {length * (i < 5 ? 0.1f : 0.05f), freeboard + 1.7f,
                        length * (i < 5 ? -0.03f - 0.042f * float(i) : 0.4f - 0.05f * float(i - 5))},
                       turn);
            }
            // All planes get one plain colour, and their texture coordinates are cleared, so
            // nothing of the jet's own paint remains on the ship's mesh.
            for (MeshVertex& vertex : plane->vertices) {
                vertex.uv = {};
                vertex.color = PackColor(Color::Rgb(0x98A2AA));
            }
            extras.push_back({plane, {}});
        }
        float size = length * 0.05f;
        Bridge({length * 0.1f, freeboard, length * 0.02f}, size);
        // The four turrets stand just outside the outline of the flight deck and 3 units below it,
        // which keeps the deck free. For example, the edge at z = 0.29 is at about x = -0.08, and
        // this one is at -0.1.
        Turret({-length * 0.1f, freeboard - 3, length * 0.29f}, size * 0.36f, 2, false);
        Silos({length * 0.1f, freeboard, -length * 0.27f}, size * 0.5f);
        Funnel({length * 0.102f, freeboard, length * -0.045f}, size * 0.7f);
        Turret({-length * 0.07f, freeboard - 3, -length * 0.515f}, size * 0.36f, 2, true);
        Silos({length * 0.066f, freeboard, length * 0.46f}, size * 0.3f);
        Turret({length * 0.085f, freeboard - 3, length * 0.34f}, size * 0.36f, 2, false);
        Turret({length * 0.06f, freeboard - 3, -length * 0.515f}, size * 0.36f, 2, true);
    }

    /// Adds a painted line on a deck.
    void Stripe(Vector3 from, Vector3 to, float width) {
        // Half the width goes to each side of the line. The ends must differ and must not be
        // exactly above each other, or there would be no sideways direction.
        Vector3 side = Normalized(Cross(Vector3::Up, to - from)) * (width / 2);
        body.Quad(from - side, to - side, to + side, from + side);
    }
    void Ring(Vector3 center, float radius, float width) {
        int count = near ? 24 : 10;
        auto at = [&](int i, float size) {
            float turn = float(i) / float(count) * 2 * Pi;
            return center + Vector3{Stable::Sin(turn), 0, Stable::Cos(turn)} * size;
        };
        // The last segment ends at i = count, a full turn, and so closes the circle. The width
        // extends inwards from the radius.
        for (int i = 0; i < count; ++i)
            body.Quad(at(i, radius), at(i + 1, radius), at(i + 1, radius - width), at(i, radius - width));
    }

    const ShipRecipe& r;
    bool near;
    float length;
    ShipModel& model;
    MeshBuilder body;
    // Finished meshes and their positions, which Build appends to the body.
    std::vector<std::pair<std::shared_ptr<Mesh>, Vector3>> extras;
};

}  // namespace

ShipModel::ShipModel(const ShipRecipe& recipe) {
    // Each view gets a new builder, so nothing carries over between them. Only the first run, the
    // near one, adds to the model's parts.
    for (bool near : {true, false}) ShipBuilder(recipe, near, *this).Build();
}

}  // namespace Art
