/*
 * Generates the meshes, moving parts, attachment points and collision hull of an aircraft from its
 * recipe. The JetModel constructor runs a JetBuilder for each of the three levels of detail; each
 * surface puts its fixed faces into the body's Pieces and hands moving ones to AddPart. Geometry
 * is made in the model's space, with the nose towards positive z and the right wing towards
 * positive x. Finish assigns texture coordinates there, before AddPart moves a part into its own
 * space. A part that carries others must be added before them.
 */
#include "art/JetModel.h"

#include <algorithm>
#include <cmath>

#include "art/JetSkin.h"
#include "engine/generate/MeshBuilder.h"
#include "engine/generate/StableMath.h"

namespace Art {

using Stable::SmoothStep;

namespace {

constexpr Vector3 Back{0, 0, -1};

/// The lower the opacity of a face's colour, the more the face reflects.
constexpr Color Polished{1, 1, 1, 0};

/// The faces of a part, grouped by material.
struct Pieces {
    MeshBuilder skin;
    // Indexed by JetSkin::Material. Finish colours these faces by material, while faces of the
    // skin get their texture coordinates from their position and direction.
    std::array<MeshBuilder, JetSkin::Materials> materials;

    Pieces Mirrored() const {
        Pieces result;
        result.skin.AddMirrored(skin);
        for (size_t i = 0; i < materials.size(); ++i) result.materials[i].AddMirrored(materials[i]);
        return result;
    }
};

// Builds one level of detail into model.levels[level]. That list must be empty at the start,
// because the body has to be part 0. Ports, trails and air brakes are stored by level 0 alone, so
// that the three runs don't add them repeatedly.
class JetBuilder {
public:
    JetBuilder(const JetRecipe& recipe, int level, JetModel& model)
        : r(recipe), level(level), layout(recipe), model(model), parts(model.levels[size_t(level)]) {}

    void Build() {
        Pieces body;
        parts.push_back({});  // finished last, because all surfaces add their fixed pieces to the body
        Fuselage(body);
        Canopy(body);
        Engines(body);
        Wings(body);
        Tails(body);
        Fins(body);
        parts[0].mesh = Finish(body);
    }

private:
    // Turns a position along the body into a z coordinate: with a length of 17, the nose (0) is at
    // 8.5 and the tail (1) at -8.5. JetPainter::SkinColor contains the inverse, so both must
    // change together.
    float Z(float place) const { return r.length * (0.5f - place); }
    // The counts must be even, because Nozzle alternates two colours around its ring, also where
    // the ring closes.
    int Around() const { return level == 0 ? 18 : level == 1 ? 12 : 8; }

    // Shapes around the length

    /// Returns a ring of points around the body, clockwise as seen from behind, starting at the top.
    std::vector<Vector3> Ring(Vector3 center, float halfWidth, float up, float down, float chine) const {
        std::vector<Vector3> ring;
        for (int i = 0, count = Around(); i < count; ++i) {
            float turn = float(i) / float(count) * 2 * Pi, across = Stable::Sin(turn), along = Stable::Cos(turn);
            // Rounding leaves a tiny cosine of either sign at a quarter turn. Setting it to 0 puts
            // the side points exactly at the centre's height.
            if (std::fabs(along) < 1e-4f) along = 0;
            // A higher exponent pulls points towards the middle height but keeps their width,
            // which sharpens the sides. Where the cosine is 0.5, a chine of 0 gives half of `up`,
            // and a chine of 1 gives a quarter.
            float y = Stable::Pow(std::fabs(along), 1 + chine);
            ring.push_back(center + Vector3{halfWidth * across, along > 0 ? up * y : -down * y, 0});
        }
        return ring;
    }

    std::vector<Vector3> BoxRing(Vector3 center, float halfWidth, float halfHeight, float box, float rake = 0) const {
        return RoundedRing(center, halfWidth, halfHeight, box, Around(), rake);
    }

    // Fuselage

    float CanopyEnd() const { return r.canopyPlace + r.canopyLength; }

    /// Returns how much the body narrows towards the tail. Between two engines it ends flat; before a single engine it
    /// narrows into the engine's duct.
    float Thinning(float place) const { return 1 - (r.engines > 1 ? 0.9f : 0.6f) * SmoothStep(0.58f, 0.96f, place); }
    // Returns half the width, as Ring expects it. The nose widens until 0.34 and the taper begins
    // at 0.58. With a width of 1.9, a place of 0.17 gives 0.95 * 0.73, about 0.7 metres.
    float BodyWidth(float place) const {
        float nose = 1 - Stable::Pow(1 - Clamp01(place / 0.34f), 1.9f);
        return r.bodyWidth / 2 * nose * (1 - (r.engines > 1 ? 0.4f : 0.62f) * SmoothStep(0.58f, 0.97f, place));
    }
    float BodyTop(float place) const {
        float nose = 1 - Stable::Pow(1 - Clamp01(place / 0.36f), 1.7f);
        // The spine rises under the rear of the canopy and fades out towards the tail. With the
        // default recipe it grows from 0.24 to 0.35 and shrinks from 0.41 to 0.86.
        float spine = r.canopyHeight * 0.62f * SmoothStep(r.canopyPlace + r.canopyLength * 0.45f, CanopyEnd(), place) *
                      (1 - SmoothStep(CanopyEnd() + 0.06f, 0.86f, place));
        return r.bodyHeight * 0.46f * nose * Thinning(place) + spine;
    }
    float BodyBottom(float place) const {
        float nose = 1 - Stable::Pow(1 - Clamp01(place / 0.3f), 1.8f);
        return r.bodyHeight * 0.5f * nose * Thinning(place);
    }

    // Lofts the rings from the tail to the nose. All lofts in this class run from back to front;
    // together with the clockwise rings, this order decides which way the faces look.
    void Fuselage(Pieces& body) const {
        static constexpr float Places[] = {0.96f, 0.9f,  0.82f, 0.72f, 0.62f, 0.52f, 0.44f,  0.38f, 0.33f,
                                           0.28f, 0.23f, 0.18f, 0.13f, 0.09f, 0.05f, 0.022f, 0.006f};
        std::vector<std::vector<Vector3>> rings;
        for (size_t i = 0; i < std::size(Places); ++i) {
            // The farthest level keeps every third ring and also the last one, without which the
            // nose would end bluntly at 0.022.
            if (level == 2 && i % 3 != 0 && i + 1 != std::size(Places)) continue;
            if (r.engines == 1 && Places[i] > 0.92f) continue;  // it would block the nozzle
            // The nose hangs lower by up to 0.16 of the body's height, 0.27 metres for a height of
            // 1.7. CanopyRing repeats this formula so that the canopy follows the body.
            float place = Places[i], droop = -0.16f * r.bodyHeight * (1 - SmoothStep(0, 0.3f, place));
            rings.push_back(Ring({0, droop, Z(place)}, BodyWidth(place), BodyTop(place), BodyBottom(place), r.chine));
        }
        body.skin.Loft(rings, true, true);
        if (level > 0 || r.stores == 0) return;
        // The probe in front of the nose.
        const Vector3 tip{0, -0.16f * r.bodyHeight, Z(0)};
        auto probe = [&](float ahead, float radius) {
            return RoundedRing(tip + Vector3::Forward * ahead, radius, radius, 0, 4);
        };
        body.materials[JetSkin::Metal].Loft({probe(-0.1f, 0.035f), probe(0.85f, 0.014f)}, false, true);
    }

    // Returns the canopy's cross-section at t, from its front (0) to its rear (1). The highest
    // point is at 0.34, where the sine and the cosine both reach 1, so the two curves join without
    // a step. `grown` enlarges the ring, in metres.
    std::vector<Vector3> CanopyRing(float t, float grown = 0) const {
        float place = r.canopyPlace + r.canopyLength * t;
        float rise = t < 0.34f ? Stable::Pow(Stable::Sin(t / 0.34f * Pi / 2), 1.05f)
                               : Stable::Pow(Stable::Cos((t - 0.34f) / 0.66f * Pi / 2), 0.75f);
        float droop = -0.16f * r.bodyHeight * (1 - SmoothStep(0, 0.3f, place));
        float width = std::min(BodyWidth(place) * 0.7f, 0.14f + 0.38f * Stable::Pow(rise, 0.6f));
        float top = BodyTop(place), height = r.canopyHeight * rise + top * 0.26f;
        // Where the rise is close to 0, the ring's top lies at 0.72 + 0.26 = 0.98 of the body's
        // top. This is just below the skin, so the glass emerges from the body.
        return Ring({0, top * 0.72f + droop, Z(place)}, width + grown, height + grown, 0.05f, 0.12f);
    }

    void Canopy(Pieces& body) const {
        std::vector<std::vector<Vector3>> rings;
        int steps = level == 0 ? 11 : level == 1 ? 7 : 4;
        // Keeps t between 0.002 and 0.998. At exactly 1, the cosine in CanopyRing could round to a
        // negative number, which has no fractional power.
        for (int i = steps; i >= 0; --i) rings.push_back(CanopyRing(0.002f + 0.996f * float(i) / float(steps)));
        MeshBuilder& glass = body.materials[JetSkin::Glass];
        glass.SetColor(Polished);
        glass.Loft(rings, true, true);
        if (level > 0) return;
        // The frames are 1.2 centimetres larger than the glass, so that the two surfaces don't
        // coincide.
        for (float bow : {0.25f, 0.64f}) {
            body.materials[JetSkin::Dark].Loft({CanopyRing(bow + 0.015f, 0.012f), CanopyRing(bow, 0.012f)}, false,
                                               false);
        }
    }

    // Engines: a duct from each intake to its nozzle

    void Engines(Pieces& body) {
        float radius = r.engineSize / 2, nozzleStart = 0.93f;
        model.nozzleRadius = radius;
        bool pair = r.engines > 1;
        // A single engine has side 0, which puts it on the centre line and makes its nozzle the
        // right one.
        for (int side : pair ? std::vector{1, -1} : std::vector{0}) {
            float engineX = r.engineSpacing / 2 * float(side);
            float intakeX = pair ? (r.bodyWidth * 0.42f + radius * 0.72f) * float(side) : 0;
            // A single intake must also clear the lower half of the body: with a drop of 0.15 and
            // a height of 1.7, it lies 1 metre below the centre line.
            float intakeY = -r.intakeDrop - (pair ? 0 : r.bodyHeight * 0.5f);
            Duct(body, {intakeX, intakeY, Z(r.intakePlace)}, {engineX, 0, Z(nozzleStart)}, radius);
            Nozzle({engineX, 0, Z(nozzleStart)}, radius, side < 0 ? JetPart::NozzleLeft : JetPart::NozzleRight);
        }
    }

    // Lofts the duct from the engine to the intake. The cross-section starts with the nozzle's
    // proportions and is fully boxy halfway along. z advances evenly while x and y follow a smooth
    // step, so the duct leaves both ends straight.
    void Duct(Pieces& body, Vector3 intake, Vector3 engine, float radius) const {
        std::vector<std::vector<Vector3>> rings;
        int steps = level == 0 ? 8 : level == 1 ? 5 : 3;
        for (int i = 0; i <= steps; ++i) {
            float t = float(i) / float(steps), bend = SmoothStep(0.1f, 0.9f, t);  // from the engine to the intake
            Vector3 center = LerpUnclamped(engine, intake, t);
            center.x = engine.x + (intake.x - engine.x) * bend;
            center.y = engine.y + (intake.y - engine.y) * bend;
            float width = radius * (1 - 0.2f * bend), height = radius * (r.nozzleHeight + (1 - r.nozzleHeight) * bend);
            // The last t is steps / steps, which is exactly 1, so the rake applies to the intake's
            // ring alone.
            rings.push_back(BoxRing(center, width, height * (1 - 0.08f * bend), SmoothStep(0, 0.5f, t) * 0.85f,
                                    t == 1 ? r.intakeRake : 0));
        }
        body.skin.Loft(rings, true, false);
        // The lip of the intake, and its dark inside.
        auto inner = rings.back(), end = inner;
        for (size_t i = 0; i < inner.size(); ++i) {
            // Using the point's own z leaves just the offset within the cross-section, so the
            // inner ring keeps the slant of the opening.
            Vector3 way = inner[i] - Vector3{intake.x, intake.y, inner[i].z};
            inner[i] = inner[i] - way * 0.12f + Back * 0.04f;
            end[i] = inner[i] + Back * 1.1f;
        }
        // These bands go from front to back, which turns their faces towards the inside of the
        // duct.
        body.skin.Band(rings.back(), inner);
        body.materials[JetSkin::Dark].Band(inner, end);
        // The ring is clockwise as seen from behind. Reversed, its cap faces forward, out of the
        // intake.
        std::reverse(end.begin(), end.end());
        body.materials[JetSkin::Dark].Cap(end);
    }

    void Nozzle(Vector3 place, float radius, JetPart::Kind kind) {
        Pieces nozzle;
        float length = radius * 1.35f, tall = r.nozzleHeight, box = tall < 0.8f ? 0.8f : 0;
        // `back` counts in nozzle lengths from the end of the duct, and `size` in radii: the mouth
        // at 1 is the rear rim, and the hot plate sits at 0.2.
        auto ring = [&](float back, float size) {
            return BoxRing(place + Back * (back * length), radius * size, radius * size * tall, box);
        };
        auto mouth = ring(1, 0.74f), waist = ring(0.45f, 0.95f), inside = ring(0.96f, 0.68f), deep = ring(0.2f, 0.62f);
        MeshBuilder& metal = nozzle.materials[JetSkin::Metal];
        // Begins 5% of the length ahead of the duct's end, so that the two overlap.
        metal.Band(waist, ring(-0.05f, 0.99f));
        // Overlapping petals.
        for (size_t i = 0, count = mouth.size(); i < count; ++i) {
            const size_t next = (i + 1) % count;
            metal.SetColor(i % 2 ? Color{1, 1, 1, 0.7f} : Color{0.6f, 0.58f, 0.56f, 0.85f});
            metal.Quad(mouth[i], waist[i], waist[next], mouth[next]);
            metal.Quad(inside[i], mouth[i], mouth[next], inside[next]);
        }
        nozzle.materials[JetSkin::Dark].Band(deep, inside);
        nozzle.materials[JetSkin::Hot].Cap(deep);
        model.afterburners.push_back(place + Back * length);
        // The part's up axis points along the engine, so that scaling the two other axes opens the nozzle.
        AddPart(kind, -1, nozzle, place, Quaternion::LookRotation({0, -1, 0}, Vector3::Forward));
    }

    // Wings, tails and fins

    void Panel(MeshBuilder& builder, const Blade& blade, float fromAlong, float toAlong, float fromAcross,
               float toAcross) const {
        blade.AddTo(builder, fromAlong, toAlong, fromAcross, toAcross, level == 2);
    }

    /// Adds a blade with a moving piece in its trailing edge. In the farthest level of detail, this piece is a part of
    /// the blade.
    void BladeWithFlap(Pieces& fixed, Pieces& flap, const Blade& blade, float from, float to, float hinge) const {
        // The flap stays empty here, so callers must not add it as a part in this level.
        if (level == 2) return Panel(fixed.skin, blade, 0, 1, 0, 1);
        Panel(fixed.skin, blade, 0, from, 0, 1);
        Panel(fixed.skin, blade, from, to, 0, hinge);
        Panel(fixed.skin, blade, to, 1, 0, 1);
        Panel(flap.skin, blade, from, to, hinge, 1);
    }

    void Wings(Pieces& body) {
        Blade wing = JetWing(r);
        if (r.strake > 0) {
            // The strake begins ahead of the wing's root, by 2.38 metres for 0.14 of a length of
            // 17. It goes into the body, so it stays in place when the wings swing.
            float reach = r.strake * r.length;
            Blade strake{wing.root + Vector3{0, 0, reach}, wing.At(0.3f, 0.02f), reach + r.wingChord * 0.4f, 0.2f,
                         0.02f};
            MeshBuilder right;
            Panel(right, strake, 0, 1, 0, 1);
            body.skin.Add(right);
            body.skin.AddMirrored(right);
        }

        Pieces right, flap;
        // These ends must agree with the hinge given to AddHinged below, and with FlapFrom and
        // FlapTo in JetPainter::WingPanels, which draws the gaps around the flap.
        BladeWithFlap(right, flap, wing, 0.3f, 0.86f, Blade::Hinge);
        // Comes before the wing is mirrored or made a part, so that the missiles appear on both
        // sides and swing along.
        Stores(right, wing);
        int carriers[2] = {-1, -1};
        if (r.swing > 0 && level < 2) {
            Vector3 pivot = wing.At(0.12f, 0.45f);
            // Makes the model's up direction the local forward axis, around which wings rotate.
            Quaternion upright = Quaternion::LookRotation(Vector3::Up, Back);
            // Flaps need these indices to attach to their wings. For fixed wings both stay -1, and
            // the flaps belong to the model itself.
            carriers[0] = AddPart(JetPart::WingRight, -1, right, pivot, upright);
            carriers[1] = AddPart(JetPart::WingLeft, -1, right.Mirrored(), Mirror(pivot), upright);
        } else {
            Merge(body, right);
            Merge(body, right.Mirrored());
        }
        if (level < 2) {
            AddHinged(JetPart::FlapRight, JetPart::FlapLeft, carriers, flap, wing.At(0.3f, Blade::Hinge),
                      wing.At(0.86f, Blade::Hinge));
        }
        if (level > 0) return;
        model.trails = {Mirror(wing.At(1, 0.9f)), wing.At(1, 0.9f)};
        for (float along : {0.42f, 0.62f, 0.8f}) {
            Vector3 port = wing.At(along, 0.35f) + Vector3{0, -0.35f, 0};
            model.missilePorts.insert(model.missilePorts.end(), {Mirror(port), port});
        }
        Vector3 gun{r.bodyWidth * 0.46f, 0.1f, Z(0.27f)}, brake = wing.At(0.1f, 0.8f) + Vector3{0, 0.2f, 0};
        model.gunPorts = {Mirror(gun), gun};
        model.airBrakes = {Mirror(brake), brake};
    }

    /// Adds missiles below the right wing and on its tip.
    void Stores(Pieces& pieces, const Blade& wing) const {
        if (level == 2) return;
        static constexpr float Places[] = {0.42f, 0.62f};
        for (int i = 0; i < std::min(r.stores, 2); ++i) {
            const Vector3 under = wing.At(Places[i], 0.38f) + Vector3{0, -0.42f, 0};
            Store(pieces, under, 0.105f, 3.1f);
            if (level > 0) continue;
            const Vector3 top = wing.At(Places[i], 0.4f, -0.5f);
            // The box spans the height from the missile's centre to the wing, so its middle lies
            // halfway between.
            pieces.skin.Box({top.x, (top.y + under.y) / 2, top.z}, {0.07f, top.y - under.y, 1.5f});
        }
        if (r.stores > 2) Store(pieces, wing.At(1, 0.4f) + Vector3{0.09f, 0, 0.2f}, 0.075f, 2.7f);
    }

    void Store(Pieces& pieces, Vector3 center, float radius, float length) const {
        MeshBuilder& made = pieces.materials[JetSkin::Store];
        const int around = level == 0 ? 6 : 4;
        auto ring = [&](float along, float size) {
            return RoundedRing(center + Vector3::Forward * (along * length), radius * size, radius * size, 0, around);
        };
        made.SetColor(Color::White);
        if (level > 0) return made.Loft({ring(-0.5f, 0.9f), ring(0.45f, 0.9f)}, true, true);
        made.Loft({ring(-0.5f, 0.9f), ring(0.36f, 1)}, true, false);
        made.SetColor(Color::Rgb(0x5A5F63));
        made.Loft({ring(0.36f, 1), ring(0.5f, 0.25f)}, false, true);
        for (auto [place, reach] : {std::pair{-0.44f, 2.6f}, {0.24f, 2.1f}}) {
            for (Vector3 way : {Vector3{1, 1, 0}, {1, -1, 0}, {-1, -1, 0}, {-1, 1, 0}}) {
                // The diagonal directions have a length of 1.41, so the root lies at 0.71 of the
                // radius, hidden inside the missile.
                const Vector3 root = center + Vector3::Forward * (place * length) + way * (radius * 0.5f);
                const Vector3 tip = root + way * (radius * reach * 0.6f) + Back * 0.1f, end = root + Back * 0.28f;
                // A fin has no thickness; two triangles with opposite corner order make it visible
                // from both sides.
                made.Triangle(root, tip, end);
                made.Triangle(root, end, tip);
            }
        }
    }

    /// Adds the tail and the canards, which rotate as a whole. Canards move only if there is no tail, and in the
    /// opposite direction.
    void Tails(Pieces& body) {
        if (r.tailSpan > 0) Elevators(body, JetTail(r), false);
        if (r.canardSpan > 0) Elevators(body, JetCanard(r), r.tailSpan == 0);
    }

    void Elevators(Pieces& body, const Blade& blade, bool reversed) {
        Pieces right;
        Panel(right.skin, blade, 0, 1, 0, 1);
        // A surface that isn't reversed moves only if its root is behind the origin. This keeps
        // canards in front of it fixed when there is a tail.
        bool moves = level < 2 && (reversed || blade.root.z < 0);
        if (!moves) {
            Merge(body, right);
            return Merge(body, right.Mirrored());
        }
        Vector3 pivot = blade.At(0, 0.55f);
        // Half a turn points the local right axis to the left, so the same angle tilts canards the
        // other way.
        Quaternion turn = reversed ? Quaternion::LookRotation(Back) : Quaternion{};
        AddPart(JetPart::ElevatorRight, -1, right, pivot, turn);
        AddPart(JetPart::ElevatorLeft, -1, right.Mirrored(), Mirror(pivot), turn);
    }

    void Fins(Pieces& body) {
        if (r.fins == 0) return;
        Blade fin = JetFin(r);
        Pieces right, rudder;
        BladeWithFlap(right, rudder, fin, 0.16f, 0.84f, Blade::Hinge);
        Merge(body, right);
        if (r.fins > 1) Merge(body, right.Mirrored());
        if (level == 2) return;
        Vector3 low = fin.At(0.16f, Blade::Hinge), high = fin.At(0.84f, Blade::Hinge);
        // The hinge becomes the local forward axis. It is steep, so Back serves as the reference
        // for up, which must not be parallel to it.
        AddPart(JetPart::RudderRight, -1, rudder, low, Quaternion::LookRotation(high - low, Back));
        if (r.fins > 1) {
            AddPart(JetPart::RudderLeft, -1, rudder.Mirrored(), Mirror(low),
                    Quaternion::LookRotation(Mirror(high) - Mirror(low), Back));
        }
    }

    // Parts

    static Vector3 Mirror(Vector3 p) { return {-p.x, p.y, p.z}; }

    static void Merge(Pieces& into, const Pieces& from) {
        into.skin.Add(from.skin);
        for (size_t i = 0; i < from.materials.size(); ++i) into.materials[i].Add(from.materials[i]);
    }

    /// Adds a pair of flaps. `inner` and `outer` are the ends of the right flap's hinge.
    void AddHinged(JetPart::Kind right, JetPart::Kind left, const int (&carriers)[2], const Pieces& pieces,
                   Vector3 inner, Vector3 outer) {
        // Returns a rotation whose right axis is the hinge: for a hinge along x, `up` is y and the
        // forward direction is z.
        auto turn = [](Vector3 hinge) {
            Vector3 up = Cross(Vector3::Forward, hinge);
            return Quaternion::LookRotation(Cross(hinge, up), up);
        };
        AddPart(right, carriers[0], pieces, inner, turn(outer - inner));
        // The swapped subtraction makes the left hinge point to the right as well, so one angle
        // lifts both trailing edges.
        AddPart(left, carriers[1], pieces.Mirrored(), Mirror(inner), turn(Mirror(inner) - Mirror(outer)));
    }

    /// Adds a part whose pieces, position and rotation are given in the model's space.
    int AddPart(JetPart::Kind kind, int parent, const Pieces& pieces, Vector3 position, Quaternion rotation) {
        // Finish must run first: it derives texture coordinates from positions in the model's
        // space, which the loop below replaces.
        JetPart part{kind, parent, position, rotation, Finish(pieces)};
        Quaternion back = Inverse(rotation);
        for (MeshVertex& vertex : part.mesh->vertices) {
            vertex.position = back * (vertex.position - position);
            vertex.normal = back * vertex.normal;
        }
        part.mesh->ComputeBounds();
        if (parent >= 0) {
            // The carrier's position must be in the model's space, so a carrier can't have a
            // parent itself. The reference must not be used after push_back, which may move the
            // parts in memory.
            const JetPart& carrier = parts[size_t(parent)];
            // With an unrotated carrier at x = 2, a part at x = 5 gets x = 3.
            part.position = Inverse(carrier.rotation) * (position - carrier.position);
            part.rotation = Inverse(carrier.rotation) * rotation;
        }
        parts.push_back(std::move(part));
        return int(parts.size()) - 1;
    }

    // Turns faces into a single mesh. It works on copies, because callers still mirror the same
    // pieces for the other side.
    std::shared_ptr<Mesh> Finish(const Pieces& pieces) const {
        MeshBuilder skin = pieces.skin;
        for (size_t i = 0; i < skin.corners.size(); i += 3) {
            auto* corner = &skin.corners[i];
            // All three corners use the view of the face's normal. With different views, a face
            // would stretch across the texture between them.
            Vector3 normal = Cross(corner[1].position - corner[0].position, corner[2].position - corner[0].position);
            for (int k = 0; k < 3; ++k) corner[k].uv = layout.At(corner[k].position, JetSkin::ViewOf(normal));
        }
        auto mesh = skin.Finish(32);
        for (int i = 0; i < JetSkin::Materials; ++i) {
            MeshBuilder builder = pieces.materials[size_t(i)];
            for (auto& corner : builder.corners) {
                const Vector3 p = corner.position;
                // Chooses a colour between the material's two ends. It is 0 where the nozzle
                // starts and grows towards the back; the rear rim, 1.35 radii further, gets 0.675.
                float share = (Z(0.93f) - p.z) / r.engineSize;
                if (i == JetSkin::Glass) share = p.y / (r.bodyHeight * 0.5f + r.canopyHeight);
                if (i == JetSkin::Store) share = 0.5f;
                corner.uv = layout.At(JetSkin::Material(i), share);
            }
            Append(*mesh, *builder.Finish(32));
        }
        return mesh;
    }

    const JetRecipe& r;
    int level;
    JetSkin layout;
    JetModel& model;
    std::vector<JetPart>& parts;
};

/// Returns the outermost vertices in many directions: a few corners whose hull contains nearly everything.
std::vector<Vector3> HullOf(const Mesh& mesh) {
    // Of the 124 directions, 26 are twice another one, such as (2, 2, 0) and (1, 1, 0). Different
    // directions may also find the same vertex, so repeated ones are dropped, and at most 98
    // corners remain.
    std::vector<Vector3> hull;
    for (int x = -2; x <= 2; ++x) {
        for (int y = -2; y <= 2; ++y) {
            for (int z = -2; z <= 2; ++z) {
                if (x == 0 && y == 0 && z == 0) continue;
                Vector3 direction{float(x), float(y), float(z)}, farthest;
                float best = -1e9f;
                for (const MeshVertex& vertex : mesh.vertices) {
                    float reach = Dot(direction, vertex.position);
                    if (reach > best) {
                        best = reach;
                        farthest = vertex.position;
                    }
                }
                if (std::find(hull.begin(), hull.end(), farthest) == hull.end()) hull.push_back(farthest);
            }
        }
    }
    return hull;
}

/// Joins all parts into one. A draw call costs as much as hundreds of faces, and moving parts are invisible from afar.
void Join(std::vector<JetPart>& parts) {
    JetPart whole = parts.front();
    auto mesh = std::make_shared<Mesh>();
    // Treats positions as relative to the model, so no part here may have a parent. Flaps get one
    // only if the wings swing, and then only in the two nearer levels.
    for (const JetPart& part : parts) Append(*mesh, *part.mesh, part.position, part.rotation);
    whole.mesh = std::move(mesh);
    parts = {std::move(whole)};
}

}  // namespace

JetModel::JetModel(const JetRecipe& recipe) {
    for (int level = 2; level >= 0; --level) {
        // Each level adds the same points for its nozzles, so those of the previous one must go.
        afterburners.clear();
        JetBuilder(recipe, level, *this).Build();
    }
    // In the farthest level, the body already contains wings, tails and fins, because only the
    // nozzles are separate parts there.
    hull = HullOf(*levels[2][0].mesh);
    // Swinging wings change the outline, so they must move in this level, too.
    if (recipe.swing == 0) Join(levels[1]);
    Join(levels[2]);
}

}  // namespace Art
