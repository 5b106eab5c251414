/*
 * Keeps one platform instance for each world and replaces it when the player's account changes.
 * InitializePlatform builds it without a player, and SetPlayerId builds it again with one. Both go
 * through BuildPlatform, which logs a failure instead of passing it on, so Instance() can be null
 * and its users have to check. Age assurance has a manager of its own, independent of that
 * instance, and reports its outcome as an analytics event.
 */
#include "game/PlatformSetup.h"

#include "analytics/AnalyticsEvent.h"
#include "analytics/MMPAttributionManager.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Uuid.h"
#include "legacy/analytics/AnalyticsPlatformAdapter.h"
#include "libs/modules/ModuleData.h"
#include "platform/AgeAssurance/AgeAssuranceManager.h"
#include "platform/Runtime/HarrowenPlatformBuilder.h"
#include "platform/Runtime/Services/Singular/PlatformSingular.h"

namespace Stratolance {
namespace {

/// The game's id at the platform, and where its services are: nowhere, unless the installation says so.
struct PlatformServices : Dravo::ModuleData<PlatformServices> {
    std::string projectId = "stratolance";
    Harrowen::Platform::PlatformServiceHosts hosts;

    // The hosts describe themselves into the same fields object, so they have no enclosing name of
    // their own.
    void Describe(Engine::Fields& f) {
        f("projectId", projectId);
        hosts.Describe(f);
    }
};

const Engine::WorldLocal<std::unique_ptr<Harrowen::Platform::HarrowenPlatform>> platformInstance;

const Engine::WorldLocal<Harrowen::AgeAssurance::AgeAssuranceManager> ageAssurance;

/// With every parameter, whether or not it has a value.
AnalyticsEvent AgeAssuranceEvent(bool isAvailable) {
    // Availability is the one parameter that has its value from the start. Callers name the others
    // they know again on the returned event, before they send it.
    AnalyticsEvent event("AgeAssuranceData");
    event("isAgeVerificationAvailable", isAvailable);
    for (const char* name : {"ageUpper", "ageLower", "ageVerificationStatus", "resolutionStatus", "error", "code"}) {
        event(name, "");
    }
    return event;
}

void BuildPlatform(const std::string& playerId) {
    // Ends the old instance before the new one is built, so that there are never two in a world.
    // If the build throws, the pointer stays null.
    platformInstance->reset();
    try {
        const PlatformServices& services = PlatformServices::Data();
        Harrowen::Platform::TelemetryOptions telemetry;
        telemetry.SamplingRate = 0.05;
        *platformInstance = Harrowen::Platform::HarrowenPlatformBuilder({.ProjectId = services.projectId})
                                .WithServiceHosts(services.hosts)
                                .WithSingular()
                                .WithDeepLink()
                                .WithUserReport()
                                .WithAnalytics(std::make_shared<Dravo::AnalyticsPlatformAdapter>())
                                .WithTelemetry(telemetry)
                                .WithPlayer(playerId)
                                .Build();
    } catch (...) {
        // The exception ends here, so callers carry on without a platform.
        Engine::LogCurrentException("while building the platform");
    }
}

}  // namespace

// The pointer is valid until the next build. Ask again after SetPlayerId instead of keeping it.
Harrowen::Platform::HarrowenPlatform* PlatformSetup::Instance() {
    return platformInstance->get();
}

void PlatformSetup::InitializePlatform() {
    // Looks the instance up for each event instead of capturing it, because SetPlayerId may have
    // replaced it since. Events are dropped while there is no instance or it has no Singular
    // service.
    MMPAttributionManager::SetService([](const std::string& eventName) {
        const auto* platform = Instance();
        if (platform && platform->Services().Singular) platform->Services().Singular->SendEvent(eventName);
    });
    BuildPlatform({});
}

void PlatformSetup::SetPlayerId(const std::string& playerId) {
    // Accounts of the platform have such ids only.
    if (!Engine::IsUuid(playerId)) return;
    // A rebuild would end the running instance, so the same account must not cause one. If the
    // last build failed there is no instance, and the same id tries again.
    if (Instance() && Instance()->Identification().Player().AccountId() == playerId) return;
    BuildPlatform(playerId);
}

// On failure the first member of the result is empty and the second has the message. On success it
// is the other way round.
Engine::Task<Harrowen::Platform::ProviderLogin> PlatformSetup::LoginWithGooglePlayGames() {
    using namespace Harrowen::Platform;
    if (!Instance()) co_return ProviderLogin{{}, "The platform isn't there"};
    const auto signingIn = Instance()->Account().LoginWithProvider(ProviderType::GooglePlayGames);
    // Other code can replace the instance during this wait, so everything below uses the result
    // alone and doesn't touch the instance.
    const auto login = co_await signingIn;
    if (const auto* error = std::get_if<PlatformAccountError>(&login)) co_return ProviderLogin{{}, error->Message};
    co_return ProviderLogin{std::get<PlayerInfoFromProvider>(login), {}};
}

void PlatformSetup::RequestAgeAssurance() {
    using namespace Harrowen::AgeAssurance;
    // Takes the place of the manager of an earlier request, so this reference is valid until the
    // next request or the end of the world.
    AgeAssuranceManager& manager =
        ageAssurance.Replace(Engine::World::Current(), std::make_unique<AgeAssuranceManager>());
    manager.Initialize();
    // The two statuses come from the manager and not from the response, so they are read when the
    // answer arrives.
    auto answered = [&manager](const RequestAgeSignalsResponse& age) {
        AgeAssuranceEvent(true)("ageUpper", age.AgeUpper)("ageLower", age.AgeLower)(
            "ageVerificationStatus", Engine::EnumName(manager.VerificationStatus()))(
            "resolutionStatus", Engine::EnumName(manager.ResolutionStatus()))
            .Send();
    };
    auto refused = [](const RequestAgeSignalsError& error) {
        AgeAssuranceEvent(true)("error", error.Message)("code", error.Code).Send();
    };
    manager.CheckAgeVerificationAvailability(
        [&](bool isAvailable) {
            if (isAvailable)
                manager.RequestAgeSignals(answered, refused);
            else
                AgeAssuranceEvent(false).Send();
        },
        [](const std::string& error) { AgeAssuranceEvent(false)("error", error).Send(); });
}

}  // namespace Stratolance
