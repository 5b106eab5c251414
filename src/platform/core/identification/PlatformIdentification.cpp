#include "platform/core/identification/PlatformIdentification.h"

#include "engine/base/Text.h"
#include "engine/base/TypeName.h"
#include "engine/base/Uuid.h"
#include "engine/device/Device.h"
#include "engine/world/World.h"
#include "libs/installation/BuildInfo.h"
#include "libs/persistence/FilePersistency.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* IdentificationFile = "platform_identification.json";

void LogIdentification(Engine::LogLevel level, const std::string& text) {
    Engine::Log(level, "[Identification] " + text);
}

}  // namespace

void InstallInfo::Describe(Engine::Fields& f) {
    f("player", player)("platformVersion", platformVersion)("gameVersion", gameVersion);
    f("gameBuildNumber", gameBuildNumber);
    f("gameInstallId", gameInstallId)("gameInstallTimestamp", gameInstallTimestamp);
}

void PlatformIdentification::Record::Describe(Engine::Fields& f) {
    f("player", player)("currentInstall", currentInstall)("firstInstall", firstInstall)("sessionCount", sessionCount);
    f("lastSessionStartTimestamp", lastSessionStartTimestamp);
}

PlatformIdentification::PlatformIdentification(const HarrowenPlatformOptions& options, std::filesystem::path folder,
                                               PlatformPlayer player, const std::string& legacyAppId)
    : projectId(options.ProjectId),
      environment(options.Environment),
      folder(std::move(folder)),
      player(std::move(player)),
      sessionStart(Engine::World::Current().Time().UtcNow()) {
    LogIdentification(Engine::LogLevel::Info, "Platform running for TenantID " + TenantId());
    if (!Load()) Generate();
    AdoptOlderInstalls(legacyAppId);
    RecordPlayer();
    ++record.sessionCount;
    Save();
}

std::string PlatformIdentification::BundleId() const {
    return Dravo::BuildInfo::Data().bundleIdentifier;
}
std::string PlatformIdentification::GameVersion() const {
    return Dravo::BuildInfo::AppVersion();
}
std::string PlatformIdentification::GameBuildNumber() const {
    return Dravo::BuildInfo::BuildNumber();
}

Engine::DateTime PlatformIdentification::PreviousSessionStartDate() const {
    return Engine::DateTime::FromUnixSeconds(record.lastSessionStartTimestamp);
}

Engine::TimeSpan PlatformIdentification::SessionDuration() const {
    return Engine::World::Current().Time().UtcNow() - sessionStart;
}

void PlatformIdentification::UpdatePlayer(const PlayerAccount& account) {
    player.UpdatePlayer(account);
    RecordPlayer();
    LogIdentification(Engine::LogLevel::Info, "Player's AccountID is now " + player.AccountId());
    PlayerUpdated.Raise(player);
    Save();
}

bool PlatformIdentification::Load() {
    try {
        std::optional<Record> stored = FilePersistency(folder).Read<Record>(IdentificationFile);
        if (!stored) {
            LogIdentification(Engine::LogLevel::Info, "No data found on storage. Generating new identification data.");
            return false;
        }
        LogIdentification(Engine::LogLevel::Info, "Loading stored data.");
        record = std::move(*stored);
        if (!DeviceId().empty()) return true;
        LogIdentification(Engine::LogLevel::Info, "Error when verifying data: DeviceId is null or empty");
        LogIdentification(Engine::LogLevel::Error, "Data verification failed.");
        return false;
    } catch (const std::exception& error) {
        LogIdentification(Engine::LogLevel::Info, "Error when loading data: " + Engine::ExceptionText(error));
        LogIdentification(Engine::LogLevel::Error, "Failed to load stored data. Generating new identification data.");
        return false;
    }
}

void PlatformIdentification::Generate() {
    const int64_t now = sessionStart.ToUnixSeconds();
    record = {};
    record.currentInstall = {{}, PLATFORM_VERSION, GameVersion(), GameBuildNumber(), Engine::NewUuid(), now};
    record.firstInstall = record.currentInstall;
    record.lastSessionStartTimestamp = now;
    isGenerated = true;
}

void PlatformIdentification::RecordPlayer() {
    record.player = player.Stored();
    for (InstallInfo* install : {&record.currentInstall, &record.firstInstall}) {
        // Older versions didn't store the player.
        if (isGenerated || install->player.accountId.empty()) install->player = record.player;
    }
}

void PlatformIdentification::AdoptOlderInstalls(const std::string& legacyAppId) {
    constexpr const char* OlderInstalls = "riz.ovivididazorada.zeruvavo.PlatformIdentification";
    Engine::Device& device = Engine::Device::Current();
    auto adopt = [](InstallInfo& install, const std::string& id, int64_t timestamp) {
        if (Engine::Trim(id).empty() || id == install.gameInstallId) return;
        install.gameInstallId = id;
        if (timestamp > 0) install.gameInstallTimestamp = timestamp;
    };
    const auto first = device.Get<int64_t>(OlderInstalls, "getLegacyFirstInstallTimestamp");
    if (first != 0) {
        adopt(record.firstInstall, device.Get<std::string>(OlderInstalls, "getLegacyFirstInstallId"), first);
    }
    if (!legacyAppId.empty()) {
        adopt(record.currentInstall, device.Get<std::string>(OlderInstalls, "getLegacyInstallId", {legacyAppId}), 0);
    }
}

void PlatformIdentification::Save() {
    try {
        std::filesystem::create_directories(folder);
        FilePersistency(folder).Write(IdentificationFile, record);
    } catch (const std::system_error& error) {
        LogIdentification(Engine::LogLevel::Warning,
                          "Failed to save data due to IO error: " + Engine::ExceptionText(error));
        LogIdentification(Engine::LogLevel::Warning,
                          "Identification will run in memory-only mode. No data will be stored.");
    }
}

}  // namespace Harrowen::Platform
