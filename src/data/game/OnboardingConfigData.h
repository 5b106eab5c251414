#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct OnboardingConfig {
    void Describe(Engine::Fields&) {}
};

class OnboardingConfigData : public RemoteConfigurableData<OnboardingConfig> {};

}  // namespace Stratolance
