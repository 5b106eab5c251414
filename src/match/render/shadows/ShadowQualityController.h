#pragma once

#include "core/quality/QualityManager.h"

namespace Stratolance::Match {

struct ShadowQualitySettings : HarroQualityManager::QualitySettingsContainer {
    static constexpr const char* Name = "ShadowQualitySettings";

    HarroQualityManager::BoolQualityParameter enabled{true, true};
    /// Of the probe.
    HarroQualityManager::IntQualityParameter resolution{{false, 10}};

    void Describe(Engine::Fields& fields) { fields("enabled", enabled)("resolution", resolution); }
};

/// Makes the ShadowProbe beside it as fine as the level of quality allows, or switches it off.
class ShadowQualityController : public HarroQualityManager::QualityController {
public:
    void OnCreate() override;

private:
    void Apply(HarroQualityManager::QualityManager& manager) override;

    int originalResolution = 0;
};

/// For scenes that lie outside of all such shadows.
class DisableShadowProbe : public Engine::Component {
public:
    void OnCreate() override;
};

}  // namespace Stratolance::Match
