#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Mesh.h"
#include "engine/base/Picture.h"

namespace Art {
using namespace Engine;

/// The proportions and paint of an aircraft, from which its model is generated. Lengths are in metres, angles in
/// degrees. Fields named "…Place" are positions along the body, from the nose (0) to the tail (1). A surface whose span
/// or height is 0 is left out.
struct JetRecipe {
    uint32_t seed = 1;
    float length = 17;

    /// Size of the front of the body at its widest. With a chine of 0 its cross-section is round, with 1 it has sharp
    /// edges at the sides.
    float bodyWidth = 1.9f, bodyHeight = 1.7f, chine = 0.6f;
    float canopyPlace = 0.15f, canopyLength = 0.2f, canopyHeight = 0.55f;

    int engines = 2;
    float engineSize = 1.2f, engineSpacing = 1.5f;
    /// Position of the intakes' openings, their distance below the wing, and how far their upper lip projects forward.
    float intakePlace = 0.36f, intakeDrop = 0.15f, intakeRake = 0.5f;
    /// Relative to the nozzle's width: 1 is round, less is a flat slot.
    float nozzleHeight = 1;

    float wingPlace = 0.42f, wingSpan = 12, wingChord = 6.2f, wingTip = 1.5f, wingSweep = 42, wingDihedral = -2;
    /// Length by which the wing's root extends forward along the body, relative to the aircraft's length.
    float strake = 0.14f;
    /// Angle by which the outer wings can swing back; 0 for fixed wings.
    float swing = 0;

    float tailSpan = 7.2f, tailChord = 2.6f;
    /// If greater than 0, the tail is mounted on the fin, at this fraction of its height.
    float tailHeight = 0;
    float canardSpan = 0, canardPlace = 0.32f;
    int fins = 2;
    float finHeight = 2.3f, finChord = 2.9f, finCant = 24, finSpacing = 3;

    /// Number of missiles that are visible on each wing: up to two below it, and a third one on its tip. Stealth
    /// aircraft have none, and no probe on the nose either.
    int stores = 2;

    /// The pattern of the paint. The colours are sRGB.
    enum class Scheme { Plain, Blotches, Splinters, Stripes };
    Scheme scheme = Scheme::Plain;
    Color primary = Color::Rgb(0x8B949C), secondary = Color::Rgb(0x6E7880), accent = Color::Rgb(0xE2572B);

    void Describe(Fields& fields);
    /// Returns the recipes of all aircraft, by their ids.
    static const std::vector<std::pair<std::string_view, JetRecipe>>& Presets();
    /// Returns an aircraft's recipe. If this version of the game doesn't know the aircraft yet, returns the first
    /// preset.
    static const JetRecipe& For(std::string_view aircraftId);
    friend bool operator==(const JetRecipe&, const JetRecipe&) = default;
};

/// A part of an aircraft that can move. Flaps and elevators rotate around their local right axis, which lifts the
/// trailing edge; rudders and swinging wings rotate around their local forward axis. Nozzles open by scaling along
/// their local right and forward axes.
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
    /// Index of the part to which this one is attached; -1 for the model itself.
    int parent = -1;
    /// Relative to the parent.
    Vector3 position;
    Quaternion rotation;
    std::shared_ptr<Mesh> mesh;
};

/// The model of a fighter, generated from its recipe. Its nose points forward, and the origin is near its middle.
struct JetModel {
    /// Levels of detail, from near to far. The first one has moving parts; so does the second if the wings swing. The
    /// others are a single mesh.
    std::array<std::vector<JetPart>, 3> levels;

    std::vector<Vector3> missilePorts, gunPorts, afterburners, airBrakes;
    /// Points on the wings at which vapour trails begin, left first.
    std::vector<Vector3> trails;
    /// Corners of a convex shape around the aircraft, for collisions.
    std::vector<Vector3> hull;
    /// Radius of each nozzle.
    float nozzleRadius = 0.5f;

    explicit JetModel(const JetRecipe& recipe);
};

/// Paints the aircraft's base texture. Its opacity determines how much of a paint job is visible at a point: glass,
/// metal and markings keep their own colours.
Picture PaintJet(const JetRecipe& recipe, int size);

/// Paints a texture that tells shaders where the aircraft's four decals are. The decals themselves are in one picture,
/// two by two, with the first at the top left. Red and green are coordinates in that picture; blue is 1 where there is
/// a decal.
Picture PaintJetDecals(const JetRecipe& recipe, int size);

}  // namespace Art
