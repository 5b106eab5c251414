#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// Of the lines that tell who shot down whom.
struct DeathLogConfig {
    /// How many may be shown at once.
    int32_t maxElementCount = 4;
    /// Seconds for which a line is shown.
    float duration = 5;

    void Describe(Engine::Fields& fields) { fields("MaxElementCount", maxElementCount)("Duration", duration); }
};

class DeathLogData : public RemoteConfigurableData<DeathLogConfig> {
public:
    int MaxElementCount() const { return RemoteConfig().maxElementCount; }
    float Duration() const { return RemoteConfig().duration; }
};

}  // namespace Stratolance
