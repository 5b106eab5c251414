#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct RestorePurchasesConfig {
    bool enabled = false;
    /// Seconds that the settings screen waits for an answer.
    float timeout = 10;

    void Describe(Engine::Fields& fields) { fields("Enabled", enabled)("Timeout", timeout); }
};

class RestorePurchasesData : public RemoteConfigurableData<RestorePurchasesConfig> {
public:
    bool Enabled() const { return RemoteConfig().enabled; }
    float Timeout() const { return RemoteConfig().timeout; }
};

}  // namespace Stratolance
