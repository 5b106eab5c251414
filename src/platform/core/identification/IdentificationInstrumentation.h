#pragma once

#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/telemetry/PlatformMetrics.h"
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"

namespace Harrowen::Platform {

/// The values by which PlatformIdentification and its planned replacement are compared.
struct IdentificationAnswers {
    static IdentificationAnswers Of(const PlatformIdentification& identification,
                                    const TrackingTransparencyService& tracking);

    /// Account id, end of its ban in Unix seconds, and reason of the ban, separated by spaces.
    std::string Player;
    std::string DeviceId, AdId, BundleId, ProjectId, TenantId;
    PlatformEnvironment Environment = PlatformEnvironment::Sandbox;
    std::string PlatformVersion, GameVersion, GameBuildNumber;
    InstallInfo CurrentInstall, FirstInstall;
    bool IsReinstall = false, IsFirstSession = false;
    int64_t SessionCount = 0;
    Engine::DateTime CurrentSessionStartDate, PreviousSessionStartDate;
    void Describe(Engine::Fields& f);
};

/// Planned replacement for PlatformIdentification. It is only a placeholder so far.
struct PlatformIdentificationAlternate {
    IdentificationAnswers Answers() const { return {}; }
};

/// Compares PlatformIdentification with its planned replacement, and counts the differences by field. This shows
/// whether the replacement is ready.
class IdentificationAlternateInstrumentation {
public:
    explicit IdentificationAlternateInstrumentation(PlatformMetrics& metrics);
    void CheckFieldMismatch(const IdentificationAnswers& original, const IdentificationAnswers& alternate) const;

private:
    const std::shared_ptr<Counter> comparisons, mismatchingFields;
};

}  // namespace Harrowen::Platform
