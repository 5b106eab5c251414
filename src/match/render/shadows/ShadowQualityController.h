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

}  // namespace Stratolance::Match
