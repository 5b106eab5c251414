/*
 * Turns the outline of a wing, tail or fin into quads. AddTo splits the requested range into
 * strips from front to back and asks At for each corner, so parts that share a limit also share
 * the points along it.
 */
#include "art/Blade.h"

#include <vector>

namespace Art {

Vector3 Blade::At(float along, float across, float side) const {
    // The profile is a parabola up to 0.4 of the chord and a straight line behind it: 0.75 of the
    // full thickness at 0.2, 1 at 0.4 and 0.4 at 0.76.
    float chord = rootChord + (tipChord - rootChord) * along, front = across / 0.4f;
    float thick = across < 0.4f ? front * (2 - front) : (1 - across) / 0.6f;  // sharp at both edges
    Vector3 span = tip - root, normal = Normalized(Vector3{-span.y, span.x, 0});
    return root + span * along + Vector3{0, 0, -chord * across} + normal * (side * chord * thickness / 2 * thick);
}

void Blade::AddTo(MeshBuilder& builder, float fromAlong, float toAlong, float fromAcross, float toAcross,
                  bool coarse) const {
    std::vector<float> cuts{fromAcross};
    for (float cut : {0.1f, 0.4f, Hinge}) {
        if (coarse && cut != 0.4f) continue;
        // Skips cuts within 0.02 of the limits, which would only add slivers: a flap from 0.76 to
        // 1 stays one strip.
        if (cut > fromAcross + 0.02f && cut < toAcross - 0.02f) cuts.push_back(cut);
    }
    cuts.push_back(toAcross);
    for (size_t i = 0; i + 1 < cuts.size(); ++i) {
        float front = cuts[i], back = cuts[i + 1];
        builder.Quad(At(fromAlong, back, 1), At(fromAlong, front, 1), At(toAlong, front, 1), At(toAlong, back, 1));
        builder.Quad(At(toAlong, back, -1), At(toAlong, front, -1), At(fromAlong, front, -1), At(fromAlong, back, -1));
        builder.Quad(At(toAlong, back, 1), At(toAlong, front, 1), At(toAlong, front, -1), At(toAlong, back, -1));
        builder.Quad(At(fromAlong, back, -1), At(fromAlong, front, -1), At(fromAlong, front, 1),
                     At(fromAlong, back, 1));
    }
    // These close the back and front of a part. At 1 and 0 the thickness is zero, so they only
    // matter for limits in between.
    builder.Quad(At(toAlong, toAcross, 1), At(toAlong, toAcross, -1), At(fromAlong, toAcross, -1),
                 At(fromAlong, toAcross, 1));
    builder.Quad(At(toAlong, fromAcross, -1), At(toAlong, fromAcross, 1), At(fromAlong, fromAcross, 1),
                 At(fromAlong, fromAcross, -1));
}

}  // namespace Art
