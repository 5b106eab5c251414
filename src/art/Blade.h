#pragma once

#include "engine/generate/MeshBuilder.h"

namespace Art {
using namespace Engine;

/// A wing, tail or fin. Defined by the positions of its leading edge at the root and at the tip, and by the chord
/// there: the length from the leading edge back to the trailing edge.
struct Blade {
    /// Position of the hinges of flaps and rudders, from the leading edge (0) to the trailing edge (1). The mesh of
    /// every blade has an edge along this line, so that no gap opens beside a flap or rudder.
    static constexpr float Hinge = 0.76f;

    Vector3 root, tip;
    float rootChord = 1, tipChord = 1;
    /// Relative to the chord.
    float thickness = 0.05f;

    /// Returns a point of the surface. `along` runs from the root (0) to the tip (1), `across` from the leading edge
    /// (0) to the trailing edge (1), `side` from the lower face (-1) to the upper face (1).
    Vector3 At(float along, float across, float side = 0) const;
    /// Adds a part of the blade to a mesh, given by its range along and across the blade. `coarse` uses fewer faces.
    void AddTo(MeshBuilder& builder, float fromAlong = 0, float toAlong = 1, float fromAcross = 0, float toAcross = 1,
               bool coarse = false) const;
};

}  // namespace Art
