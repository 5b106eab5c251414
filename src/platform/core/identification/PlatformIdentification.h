#pragma once

#include "engine/base/Event.h"
#include "platform/api/HarrowenPlatformOptions.h"
#include "platform/core/PlatformPlayer.h"

namespace Harrowen::Platform {

/// One installation of the game on this device.
struct InstallInfo {
    std::string platformVersion, gameVersion, gameBuildNumber, gameInstallId;
    int64_t gameInstallTimestamp = 0;  // in seconds
    void Describe(Engine::Fields& f);
};

/// Tells the services which installation, which game and which player they serve, and counts the sessions.
/// "platform_identification.json" of the platform's folder keeps it.
class PlatformIdentification {
public:
    static constexpr const char* PLATFORM_VERSION = "1.49.1";

    /// Begins a session. The last is the id under which an older version of the game reported its events, if there was
    /// one: then its installations count.
    PlatformIdentification(const HarrowenPlatformOptions& options, std::filesystem::path folder, PlatformPlayer player,
                           const std::string& legacyAppId = {});

    const PlatformPlayer& Player() const { return player; }
    const std::string& ProjectId() const { return projectId; }
    PlatformEnvironment Environment() const { return environment; }
    /// How the services call this game in this environment.
    std::string TenantId() const { return projectId + ":" + std::string(ToLowercaseString(environment)); }
    std::string BundleId() const;
    std::string GameVersion() const;
    std::string GameBuildNumber() const;

    /// The id of the first installation on this device.
    const std::string& DeviceId() const { return record.firstInstall.gameInstallId; }
    const InstallInfo& CurrentInstall() const { return record.currentInstall; }
    const InstallInfo& FirstInstall() const { return record.firstInstall; }
    bool IsReinstall() const { return record.firstInstall.gameInstallId != record.currentInstall.gameInstallId; }
    int64_t SessionCount() const { return record.sessionCount; }
    bool IsFirstSession() const { return record.sessionCount == 1; }
    Engine::DateTime CurrentSessionStartDate() const { return sessionStart; }
    /// That of the first session of this installation.
    Engine::DateTime PreviousSessionStartDate() const;
    Engine::TimeSpan SessionDuration() const;

    /// The services know the player by this account from now on.
    void UpdatePlayer(const PlayerAccount& account);
    Engine::Event<const PlatformPlayer&> PlayerUpdated;

private:
    struct Record {
        InstallInfo currentInstall, firstInstall;
        int64_t sessionCount = 0;
        int64_t lastSessionStartTimestamp = 0;
        void Describe(Engine::Fields& f);
    };
    bool Load();
    void Generate();
    void AdoptOlderInstalls(const std::string& legacyAppId);
    /// Again with the next account when the disk refuses it now.
    void Save();

    std::string projectId;
    PlatformEnvironment environment;
    std::filesystem::path folder;
    PlatformPlayer player;
    Record record;
    bool isSaved = false;
    Engine::DateTime sessionStart;
};

}  // namespace Harrowen::Platform
