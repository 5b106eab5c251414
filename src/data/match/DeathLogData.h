#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// Configuration of the messages about who shot down whom.
struct DeathLogConfig {
    /// Maximum number of messages that are shown at once.
    int32_t maxElementCount = 4;
    /// Seconds for which a message is shown.
    float duration = 5;

    void Describe(Engine::Fields& fields) { fields("MaxElementCount", maxElementCount)("Duration", duration); }
};

class DeathLogData : public RemoteConfigurableData<DeathLogConfig> {
public:
    int MaxElementCount() const { return RemoteConfig().maxElementCount; }
    float Duration() const { return RemoteConfig().duration; }
};

}  // namespace Stratolance
