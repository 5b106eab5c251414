#include "game/PlatformSetup.h"

#include "engine/base/Uuid.h"
#include "libs/modules/ModuleData.h"
#include "platform/Runtime/Core/HarrowenPlatform.h"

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

const Engine::WorldLocal<std::unique_ptr<Harrowen::Platform::HarrowenPlatform>> platformInstance;

void BuildPlatform(const std::string& playerId) {
    platformInstance->reset();
    try {
        const PlatformServices& services = PlatformServices::Data();
        Harrowen::Platform::HarrowenPlatformBuild build;
        build.options.ProjectId = services.projectId;
        build.hosts = services.hosts;
        build.playerAccountId = playerId;
        build.telemetry.SamplingRate = 0.05;
        *platformInstance = std::make_unique<Harrowen::Platform::HarrowenPlatform>(build);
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
