#pragma once

#include "core/quality/QualityManager.h"

namespace Stratolance::Match {

struct ShadowQualitySettings : HarroQualityManager::QualitySettingsContainer {
    static constexpr const char* Name = "ShadowQualitySettings";

    HarroQualityManager::BoolQualityParameter enabled{true, true};
    /// Resolution of the ShadowProbe.
    HarroQualityManager::IntQualityParameter resolution{{false, 10}};

    void Describe(Engine::Fields& fields) { fields("enabled", enabled)("resolution", resolution); }
};

/// Sets the resolution of the ShadowProbe on its entity according to the quality level, or switches it off.
class ShadowQualityController : public HarroQualityManager::QualityController {
public:
    void OnCreate() override;

private:
    void Apply(HarroQualityManager::QualityManager& manager) override;

    int originalResolution = 0;
};

/// Switches the shadow probe off, for scenes that don't use one.
class DisableShadowProbe : public Engine::Component {
public:
    void OnCreate() override;
};

}  // namespace Stratolance::Match
