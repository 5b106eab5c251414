#include "game/PlatformSetup.h"

#include "engine/base/Uuid.h"
#include "libs/analytics/Analytics.h"
#include "libs/modules/ModuleData.h"
#include "platform/Runtime/HarrowenPlatformBuilder.h"

namespace Stratolance {
namespace {

/// The game's id at the platform, and where its services are: nowhere, unless the installation says so.
struct PlatformServices : Dravo::ModuleData<PlatformServices> {
    std::string projectId = "stratolance";
    Harrowen::Platform::PlatformServiceHosts hosts;

    void Describe(Engine::Fields& f) {
        f("projectId", projectId);
        hosts.Describe(f);
    }
};

/// Sends the platform's events with the game's own.
class AnalyticsPlatformAdapter final : public Harrowen::Platform::IAnalytics {
    void SendEvent(const std::string& eventId, const Harrowen::Platform::AnalyticsParameters& parameters,
                   bool oneTime) override {
        Dravo::Analytics::SendEvent(eventId, parameters, oneTime);
    }
};

const Engine::WorldLocal<std::unique_ptr<Harrowen::Platform::HarrowenPlatform>> platformInstance;

void BuildPlatform(const std::string& playerId) {
    platformInstance->reset();
    try {
        const PlatformServices& services = PlatformServices::Data();
        Harrowen::Platform::TelemetryOptions telemetry;
        telemetry.SamplingRate = 0.05;
        *platformInstance = Harrowen::Platform::HarrowenPlatformBuilder({.ProjectId = services.projectId})
                                .WithServiceHosts(services.hosts)
                                .WithDeepLink()
                                .WithUserReport()
                                .WithAnalytics(std::make_shared<AnalyticsPlatformAdapter>())
                                .WithTelemetry(telemetry)
                                .WithPlayer(playerId)
                                .Build();
    } catch (...) {
        Engine::LogCurrentException("while building the platform");
    }
}

}  // namespace

Harrowen::Platform::HarrowenPlatform* PlatformSetup::Instance() {
    return platformInstance->get();
}

void PlatformSetup::InitializePlatform() {
    BuildPlatform({});
}

void PlatformSetup::SetPlayerId(const std::string& playerId) {
    // Accounts of the platform have such ids only.
    if (!Engine::IsUuid(playerId)) return;
    if (Instance() && Instance()->Identification().Player().AccountId() == playerId) return;
    BuildPlatform(playerId);
}

}  // namespace Stratolance
