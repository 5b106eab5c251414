#include "platform/HarrowenPlatform.h"

#include "engine/base/EnumNames.h"
#include "engine/base/ExceptionHook.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/core/device/PlatformDeviceClasses.h"

namespace Harrowen::Platform {
namespace {

const Engine::WorldLocal<HarrowenPlatform*> sharedInstance;

PlatformIdentification IdentificationOf(const HarrowenPlatformBuild& build) {
    // Identification is the first member to be constructed and already calls the device.
    AddPlatformDeviceClasses(Engine::Device::Current());
    if (!build.playerAccountId.empty()) {
        Engine::Log(Engine::LogLevel::Info, "Using custom player identifier: " + build.playerAccountId);
    }
    return {build.platformOptions, build.StoragePath(), PlatformPlayer(build.StoragePath(), build.playerAccountId),
            build.analyticsOptions.LegacyAndroidQuarnAppId};
}

std::shared_ptr<LogIdentity> IdentityForLog(const PlatformIdentification& identification) {
    return std::shared_ptr<LogIdentity>(new LogIdentity{identification.ProjectId(), identification.BundleId(),
                                                        identification.GameVersion(),
                                                        identification.Player().AccountId()});
}

std::string RuntimePlatform(const PlatformDeviceInfo& device) {
    return std::string(Engine::EnumName(device.System().Platform));
}

MetricTags GlobalMetricTags(const PlatformIdentification& identification, const PlatformDeviceInfo& device,
                            const MetricTags& additional) {
    MetricTags tags{{"game_id", identification.ProjectId()},
                    {"sdk_environment", std::string(Engine::EnumName(identification.Environment()))},
                    {"platform", RuntimePlatform(device)},
                    {"game_version", identification.GameVersion()},
                    {"sdk_version", PlatformIdentification::PLATFORM_VERSION}};
    for (const auto& [key, value] : additional) {
        if (tags.contains(key)) throw std::invalid_argument("The platform itself sets the tag " + key);
        tags[key] = value;
    }
    return tags;
}

/// Logs unhandled exceptions with the player's identity, which the engine's own log lacks. May run on a worker thread.
void UnhandledExceptionLogger() {
    Engine::World* world = Engine::World::CurrentOrNull();
    if (!world) return;
    world->Post([exception = std::current_exception()] {
        const HarrowenPlatform* platform = HarrowenPlatform::SharedInstance();
        if (!platform) return;
        platform->Logger().LogError(
            exception, "Unhandled exception logged by the PlatformLogger's UnhandledExceptionEventHandler");
    });
}

}  // namespace

std::filesystem::path HarrowenPlatformBuild::StoragePath() const {
    if (!storagePath.empty()) return storagePath;
    return Engine::World::Current().Options().data /
           (std::string(Engine::EnumName(platformOptions.Environment)) + "-Data");
}

HarrowenPlatform* HarrowenPlatform::SharedInstance() {
    return *sharedInstance;
}

void HarrowenPlatform::ResetState() {
    if (!*sharedInstance) return;
    (*sharedInstance)->Logger().LogDebug("[Harrowen Platform] Resetting state.");
    *sharedInstance = nullptr;
}

HarrowenPlatform::HarrowenPlatform(const HarrowenPlatformBuild& build)
    : identification(IdentificationOf(build)),
      tracking(threading, build.trackingTransparencyOptions),
      logIdentity(IdentityForLog(identification)),
      logger(threading, build.loggerOptions, [who = logIdentity] { return *who; }),
      application(logger),
      device(application),
      consent(logger, device),
      metrics(GlobalMetricTags(identification, device, build.telemetryOptions.AdditionalGlobalTags), logger),
      networking(build.hosts, logger.Extend("[Networking]"), build.networkingOptions),
      telemetry(build.telemetryOptions, metrics, networking, application, logger, identification.TenantId()),
      facebook(logger),
      account({networking, identification, device, metrics, logger, facebook, tracking}, build.StoragePath(),
              build.accountManagerOptions),
      cloudSave(networking, {identification.TenantId(), identification.DeviceId(),
                             [this] { return identification.Player().AccountId(); },
                             [this] { return account.Status() == AuthenticationStatus::Authenticated; }}),
      playerProfiles(build.StoragePath(), cloudSave,
                     {[this] { return identification.Player().AccountId(); },
                      [this] { return account.Status() == AuthenticationStatus::Authenticated; }}) {
    networking.SetPlatformHeader(PlatformHeaders::SDKVersion, PlatformIdentification::PLATFORM_VERSION);
    networking.SetPlatformHeader(PlatformHeaders::BundleId, identification.BundleId());
    networking.SetPlatformHeader(PlatformHeaders::TenantId, identification.TenantId());
    networking.SetPlatformHeader(PlatformHeaders::PlayerId, identification.Player().AccountId());
    networking.SetPlatformHeader(PlatformHeaders::RuntimePlatform, RuntimePlatform(device));
    networking.MeasureWith(metrics);
    subscriptions += account.OnCurrentPlayerAccountUpdated().Subscribe([this](const PlayerAccount& current) {
        networking.SetPlatformHeader(PlatformHeaders::PlayerId, current.Id);
        networking.SetPlatformHeader(PlatformHeaders::PlayerToken, current.SecurityToken);
        logger.LogInfo("Request headers Harrowen-Platform-Player-Id and Harrowen-Platform-Player-Token were updated.");
        identification.UpdatePlayer(current);
        logIdentity->PlayerID = current.Id;
    });
    if (!build.platformOptions.ShouldSkipAuthentication &&
        !build.accountManagerOptions.DisableAutomaticAuthentication) {
        Authenticate(build.authenticationResultHandlers);
    }
    *sharedInstance = this;
    Engine::AddExceptionHook(UnhandledExceptionLogger);
}

void HarrowenPlatform::Authenticate(const std::vector<AuthenticationResultHandler>& resultHandlers) {
    auto tell = [self = Engine::Ref(this), handlers = resultHandlers](const PlatformAuthenticationResult& result) {
        for (const AuthenticationResultHandler& handler : handlers) {
            if (!self) return;  // the previous handler has destroyed the platform
            handler(*self, result);
        }
    };
    subscriptions += account.OnAuthenticated().Subscribe([this, tell] { tell({&identification.Player(), {}}); });
    subscriptions += account.OnFailedToAuthenticate().Subscribe(
        [tell](const PlatformAccountError& error) { tell({nullptr, error}); });
    account.CreateOrAuthenticate();
}

HarrowenPlatform::~HarrowenPlatform() {
    logger.LogDebug("[Harrowen Platform] Disposing of Platform SDK");
    services.PlatformEnds.Raise();
    if (*sharedInstance == this) *sharedInstance = nullptr;
}

}  // namespace Harrowen::Platform
