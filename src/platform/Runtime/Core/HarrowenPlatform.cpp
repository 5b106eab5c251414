/*
 * Assembles the platform's core and connects the account login to the networking. The constructor
 * builds the parts in the order of their declaration, sets the headers that identify game and
 * player, and subscribes to account updates before it starts the login. Each update then passes
 * the account's id and token to the networking and the account to the identification.
 */
#include "platform/Runtime/Core/HarrowenPlatform.h"

#include "engine/base/EnumNames.h"
#include "engine/device/Device.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* RuntimePlatform = "Linux";

// Evaluated once, while the logger is built; a later UpdatePlayer does not change what the logger
// was given.
LogIdentity IdentityForLog(const PlatformIdentification& identification) {
    return {identification.ProjectId(), identification.BundleId(), identification.GameVersion(),
            identification.Player().AccountId()};
}

MetricTags GlobalMetricTags(const PlatformIdentification& identification) {
    return {{"game_id", identification.ProjectId()},
            {"sdk_environment", std::string(Engine::EnumName(identification.Environment()))},
            {"platform", RuntimePlatform},
            {"game_version", identification.GameVersion()},
            {"sdk_version", PlatformIdentification::PLATFORM_VERSION}};
}

// The account id given here is the one that the storage is searched for, and the one requested for
// a new account.
PlatformAccountManager::Identity AccountIdentity(const PlatformIdentification& identification) {
    auto fact = [](const char* method) { return Engine::Device::Current().Get<std::string>("DeviceInfo", method); };
    PlayerAccountData data;
    data.Fiu = identification.DeviceId();
    data.BundleId = identification.BundleId();
    // Lowercase here, unlike RuntimePlatform, which the header and the metric tags use.
    data.Platform = "linux";
    data.BuildNumber = identification.GameBuildNumber();
    data.DeviceType = fact("getDeviceModel");
    data.ClientVersion = identification.GameVersion();
    data.Language = fact("getLanguageCode");
    data.OsVersion = fact("getSystemVersion");
    data.Region = fact("getRegionCode");
    return {identification.TenantId(), identification.Player().AccountId(), std::move(data)};
}

}  // namespace

// Static because the constructor needs it before the members exist. A path set in the build wins;
// otherwise an environment named X gets the folder "X-Data", which keeps the environments'
// accounts apart.
std::filesystem::path HarrowenPlatform::StoragePath(const HarrowenPlatformBuild& build) {
    if (!build.storagePath.empty()) return build.storagePath;
    return Engine::World::Current().Options().data /
           (std::string(Engine::EnumName(build.options.Environment)) + "-Data");
}

// The member order in the header matters: the logger needs the identification, and telemetry and
// account keep using the networking built before them. The subscription is declared last and so
// ends first, before the objects its handler uses.
HarrowenPlatform::HarrowenPlatform(const HarrowenPlatformBuild& build)
    : identification(build.options, StoragePath(build), PlatformPlayer(StoragePath(build), build.playerAccountId)),
      logger(threading, PlatformLoggerOptions::DefaultOptions(build.options.Environment),
             [who = IdentityForLog(identification)] { return who; }),
      metrics(GlobalMetricTags(identification), logger.Extend("[Telemetry]")),
      networking(build.hosts, logger.Extend("[Networking]"), build.networking),
      telemetry(build.telemetry, metrics, networking, logger, identification.TenantId()),
      account(networking, AccountManagerStorage(StoragePath(build), logger), logger, metrics,
              AccountIdentity(identification)) {
    networking.SetPlatformHeader(PlatformHeaders::SDKVersion, PlatformIdentification::PLATFORM_VERSION);
    networking.SetPlatformHeader(PlatformHeaders::BundleId, identification.BundleId());
    networking.SetPlatformHeader(PlatformHeaders::TenantId, identification.TenantId());
    // Holds until an account update replaces it. The player token has no value before that, so it
    // is not set here.
    networking.SetPlatformHeader(PlatformHeaders::PlayerId, identification.Player().AccountId());
    networking.SetPlatformHeader(PlatformHeaders::RuntimePlatform, RuntimePlatform);
    networking.MeasureWith(metrics);
    // Must come before the login starts, or its update could be missed. As the update precedes
    // OnAuthenticated, listeners of the latter find the headers already set.
    accountUpdated = account.OnCurrentPlayerAccountUpdated().Subscribe([this](const PlayerAccount& current) {
        networking.SetPlatformHeader(PlatformHeaders::PlayerId, current.Id);
        networking.SetPlatformHeader(PlatformHeaders::PlayerToken, current.SecurityToken);
        identification.UpdatePlayer(current);
    });
    // When skipped, the status stays Unauthenticated until someone calls CreateOrAuthenticate on
    // the account.
    if (!build.options.ShouldSkipAuthentication) account.CreateOrAuthenticate();
}

}  // namespace Harrowen::Platform
