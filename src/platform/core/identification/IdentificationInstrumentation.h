#pragma once

#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/telemetry/PlatformMetrics.h"
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"

namespace Harrowen::Platform {

/// All that an identification can tell the services. By itself: what one tells that knows nothing.
struct IdentificationAnswers {
    static IdentificationAnswers Of(const PlatformIdentification& identification,
                                    const TrackingTransparencyService& tracking);

    /// The account, until when it is banned, and why.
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

/// What is to identify installations one day. It keeps nothing, and knows nothing yet.
struct PlatformIdentificationAlternate {
    IdentificationAnswers Answers() const { return {}; }
};

/// Counts how often the two ways to identify an installation differ, and in what: before one may replace the other.
class IdentificationAlternateInstrumentation {
public:
    explicit IdentificationAlternateInstrumentation(PlatformMetrics& metrics);
    void CheckFieldMismatch(const IdentificationAnswers& original, const IdentificationAnswers& alternate) const;

private:
    const std::shared_ptr<Counter> comparisons, mismatchingFields;
};

}  // namespace Harrowen::Platform
