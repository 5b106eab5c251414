#pragma once

#include <string>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct OnboardingConfig {
    std::string firstPracticeMatchMode, onboardingMapKey;
    void Describe(Engine::Fields& fields) {
        fields("FirstPracticeMatchMode", firstPracticeMatchMode)("OnboardingMapKey", onboardingMapKey);
    }
};

/// Configuration of the first match after the tutorial.
class OnboardingConfigData : public RemoteConfigurableData<OnboardingConfig> {
public:
    /// "payload" or "skirmish".
    const std::string& FirstPracticeMatchMode() const { return RemoteConfig().firstPracticeMatchMode; }
    /// Key of the map that is shown on the cards of the game modes.
    const std::string& OnboardingMapKey() const { return RemoteConfig().onboardingMapKey; }
};

}  // namespace Stratolance
