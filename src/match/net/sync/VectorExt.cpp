/*
 * Packs a direction into a flat point, with height as its length, and unpacks it again.
 */
#include "match/net/sync/VectorExt.h"

namespace SyncKit::Vector3Ext {

Vector2 NormalizedVector3ToNonNormalizedVector2(Vector3 vector, float minY, float maxY) {
    const float height = Engine::Clamp(TransportToNormalRange(vector.y, minY, maxY), -1.0f, 1.0f);
    // A height of minY gives length 0.5 and maxY gives 1; lower directions move towards 0.
    return Normalized(XZ(vector)) * (height * 0.5f + 0.5f);
}

Vector3 NonNormalizedVector2ToNormalizedVector3(Vector2 vector, float minY, float maxY) {
    const float height = 2 * Length(vector) - 1;
    // The centre holds no heading, so it stands for straight down.
    if (height <= -1) return {0, -1, 0};
    const float y = UntransportToNormalRange(height, minY, maxY);
    const Vector2 heading = Normalized(vector) * std::sqrt(std::max(0.0f, 1 - y * y));
    return {heading.x, y, heading.y};
}

}  // namespace SyncKit::Vector3Ext
