#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Mesh.h"
#include "engine/base/Picture.h"

namespace Art {
using namespace Engine;

/// The proportions and paint of an aircraft. Lengths are metres, angles degrees; places count from the nose (0) to the
/// tail (1). A span or height of 0 leaves the surface out.
struct JetRecipe {
    uint32_t seed = 1;
    float length = 17;

    /// The forebody at its widest. A chine of 0 is round, 1 has sharp sides.
    float bodyWidth = 1.9f, bodyHeight = 1.7f, chine = 0.6f;
    float canopyPlace = 0.15f, canopyLength = 0.2f, canopyHeight = 0.55f;

    int engines = 2;
    float engineSize = 1.2f, engineSpacing = 1.5f;
    /// Where the intakes open, how far they stand below the wing, and how far their upper lip leads.
    float intakePlace = 0.36f, intakeDrop = 0.15f, intakeRake = 0.5f;
    /// 1 is round; less is a flat slot.
    float nozzleHeight = 1;

    float wingPlace = 0.42f, wingSpan = 12, wingChord = 6.2f, wingTip = 1.5f, wingSweep = 42, wingDihedral = -2;
    /// The wing's root reaches forward along the body by this share of the length.
    float strake = 0.14f;
    /// Above 0: the outer wings swing back by up to this angle.
    float swing = 0;

    float tailSpan = 7.2f, tailChord = 2.6f;
    /// Above 0: the tail sits that share up the fin.
    float tailHeight = 0;
    float canardSpan = 0, canardPlace = 0.32f;
    int fins = 2;
    float finHeight = 2.3f, finChord = 2.9f, finCant = 24, finSpacing = 3;

    /// Missiles that each wing carries in the open: up to two below it, the third on its tip. Who hides from radar has
    /// none, nor a probe on the nose.
    int stores = 2;

    /// How the paint is laid out, in the colours as seen on screen.
    enum class Scheme { Plain, Blotches, Splinters, Stripes };
    Scheme scheme = Scheme::Plain;
    Color primary = Color::Rgb(0x8B949C), secondary = Color::Rgb(0x6E7880), accent = Color::Rgb(0xE2572B);

    void Describe(Fields& fields);
    /// All aircraft.
    static const std::vector<std::pair<std::string_view, JetRecipe>>& Presets();
    /// The preset of that name; the first one for an aircraft that this version of the game doesn't know yet.
    static const JetRecipe& For(std::string_view aircraftId);
    friend bool operator==(const JetRecipe&, const JetRecipe&) = default;
};

/// One piece of an aircraft that can move by itself. Flaps and elevators turn about their local right axis, trailing
/// edge up; rudders and swinging wings about their local forward axis; nozzles open along their local right and forward
/// axes.
struct JetPart {
    enum Kind {
        Body,
        WingLeft,
        WingRight,
        FlapLeft,
        FlapRight,
        ElevatorLeft,
        ElevatorRight,
        RudderLeft,
        RudderRight,
        NozzleLeft,
        NozzleRight
    };
    Kind kind = Body;
    /// Index of the part that carries it; -1 for the model itself.
    int parent = -1;
    /// In the parent's space.
    Vector3 position;
    Quaternion rotation;
    std::shared_ptr<Mesh> mesh;
};

/// A fighter made from its recipe: nose forward, wings level, the origin near its middle.
struct JetModel {
    /// From near to far. Only the nearest moves, and wings that swing; others are one piece.
    std::array<std::vector<JetPart>, 3> levels;

    std::vector<Vector3> missilePorts, gunPorts, afterburners, airBrakes;
    /// Where vapour leaves the wings, left first.
    std::vector<Vector3> trails;
    /// Corners of a convex body around it all, for collisions.
    std::vector<Vector3> hull;
    /// Of one nozzle.
    float nozzleRadius = 0.5f;

    explicit JetModel(const JetRecipe& recipe);
};

/// The aircraft's base colours for the model's texture coordinates. Opacity says how far a paint job may cover a place:
/// glass, metal and markings keep their own colour.
Picture PaintJet(const JetRecipe& recipe, int size);

/// Where each of the four decals lies: red and green say which place of the decals' common picture shows there, blue
/// whether one does. The common picture holds them two by two, the first at its top left.
Picture PaintJetDecals(const JetRecipe& recipe, int size);

}  // namespace Art
