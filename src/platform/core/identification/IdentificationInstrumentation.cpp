#include "platform/core/identification/IdentificationInstrumentation.h"

namespace Harrowen::Platform {

IdentificationAnswers IdentificationAnswers::Of(const PlatformIdentification& identification,
                                                const TrackingTransparencyService& tracking) {
    const PlatformPlayer& player = identification.Player();
    IdentificationAnswers answers;
    answers.Player = player.AccountId() + " " +
                     std::to_string(player.BannedUntil() ? player.BannedUntil()->ToUnixSeconds() : 0) + " " +
                     player.BanReason().value_or("");
    answers.DeviceId = identification.DeviceId();
    answers.AdId = tracking.AdvertisementId();
    answers.BundleId = identification.BundleId();
    answers.ProjectId = identification.ProjectId();
    answers.TenantId = identification.TenantId();
    answers.Environment = identification.Environment();
    answers.PlatformVersion = PlatformIdentification::PLATFORM_VERSION;
    answers.GameVersion = identification.GameVersion();
    answers.GameBuildNumber = identification.GameBuildNumber();
    answers.CurrentInstall = identification.CurrentInstall();
    answers.FirstInstall = identification.FirstInstall();
    answers.IsReinstall = identification.IsReinstall();
    answers.IsFirstSession = identification.IsFirstSession();
    answers.SessionCount = identification.SessionCount();
    answers.CurrentSessionStartDate = identification.CurrentSessionStartDate();
    answers.PreviousSessionStartDate = identification.PreviousSessionStartDate();
    return answers;
}

void IdentificationAnswers::Describe(Engine::Fields& f) {
    f("Player", Player)("DeviceId", DeviceId)("AdId", AdId)("BundleId", BundleId)("ProjectId", ProjectId);
    f("TenantId", TenantId)("Environment", Environment)("PlatformVersion", PlatformVersion);
    f("GameVersion", GameVersion)("GameBuildNumber", GameBuildNumber)("CurrentInstall", CurrentInstall);
    f("FirstInstall", FirstInstall)("IsReinstall", IsReinstall)("IsFirstSession", IsFirstSession);
    f("SessionCount", SessionCount)("CurrentSessionStartDate", CurrentSessionStartDate);
    f("PreviousSessionStartDate", PreviousSessionStartDate);
}

IdentificationAlternateInstrumentation::IdentificationAlternateInstrumentation(PlatformMetrics& metrics)
    : comparisons(metrics.CreateCounter("identification.refactor_migration_comparison")),
      mismatchingFields(metrics.CreateCounter("identification.refactor_migration_mismatching_field")) {}

void IdentificationAlternateInstrumentation::CheckFieldMismatch(const IdentificationAnswers& original,
                                                                const IdentificationAnswers& alternate) const {
    const Engine::Json first = Engine::ToJson(original), second = Engine::ToJson(alternate);
    bool isMatching = true;
    for (const auto& [field, value] : first.items()) {
        if (value == second[field]) continue;
        isMatching = false;
        mismatchingFields->Add(1, {{"field", field}});
    }
    comparisons->Add(1, {{"is_matching", isMatching ? "true" : "false"}});
}

}  // namespace Harrowen::Platform
