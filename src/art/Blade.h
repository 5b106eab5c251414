#pragma once

#include "engine/generate/MeshBuilder.h"

namespace Art {
using namespace Engine;

/// A wing, tail or fin: its leading edge at the root and at the tip, and the length of the chord there. The chord runs
/// back.
struct Blade {
    /// Where flaps and rudders begin, across. Every blade has an edge there, so that no gap opens beside them.
    static constexpr float Hinge = 0.76f;

    Vector3 root, tip;
    float rootChord = 1, tipChord = 1;
    /// In chords.
    float thickness = 0.05f;

    /// along counts from the root (0) to the tip (1), across from the leading edge (0) to the trailing one (1), side
    /// from the lower face (-1) to the upper one (1).
    Vector3 At(float along, float across, float side = 0) const;
    /// The solid between two places along it and two across it.
    void AddTo(MeshBuilder& builder, float fromAlong = 0, float toAlong = 1, float fromAcross = 0, float toAcross = 1,
               bool coarse = false) const;
};

}  // namespace Art
