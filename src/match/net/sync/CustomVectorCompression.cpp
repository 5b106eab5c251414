#include "match/net/sync/CustomVectorCompression.h"

#include <algorithm>
#include <cmath>

namespace SyncKit {
namespace {
/// Largest position, speed or size that makes sense. Calculations with larger ones would soon overflow.
constexpr float Largest = 1e6f;

void ProcessAxes(const std::optional<CustomVectorCompression>& compression, Scheme& scheme, std::span<float> axes) {
    for (size_t i = 0; i < axes.size(); ++i) {
        const int bits = compression ? compression->bits[i] : 32;
        // Limit the value instead of throwing, so that one stray object doesn't keep others from being sent.
        if (!scheme.IsReading()) axes[i] = std::isnan(axes[i]) ? 0 : std::clamp(axes[i], -Largest, Largest);
        if (bits > 31) {
            scheme.Set(axes[i]);
        } else if (bits > 0) {
            scheme.SetLossy(axes[i], (&compression->min.x)[i], (&compression->max.x)[i], bits);
        }
        if (!(std::abs(axes[i]) <= Largest)) throw SchemeSerialization::SchemeError("impossible vector");
    }
}
}  // namespace

void Process(const std::optional<CustomVectorCompression>& compression, Scheme& scheme, Engine::Vector2& vector) {
    ProcessAxes(compression, scheme, {&vector.x, 2});
}

void Process(const std::optional<CustomVectorCompression>& compression, Scheme& scheme, Engine::Vector3& vector) {
    ProcessAxes(compression, scheme, {&vector.x, 3});
}

void Process(const std::optional<CustomVectorCompression>& compression, Scheme& scheme, Engine::Quaternion& rotation) {
    Engine::Vector3 angles = rotation.EulerAngles();
    Process(compression, scheme, angles);
    if (scheme.IsReading()) rotation = Engine::Quaternion::Euler(angles);
}

}  // namespace SyncKit
