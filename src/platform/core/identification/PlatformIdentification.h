#pragma once

#include "engine/base/Event.h"
#include "platform/api/HarrowenPlatformOptions.h"
#include "platform/core/PlatformPlayer.h"

namespace Harrowen::Platform {

/// One installation of the game on this device.
struct InstallInfo {
    /// The player at the time when the installation was recorded.
    StoredPlayer player;
    std::string platformVersion, gameVersion, gameBuildNumber, gameInstallId;
    int64_t gameInstallTimestamp = 0;  // Unix seconds
    void Describe(Engine::Fields& f);
};

/// Identifies the installation, the game and the player to the platform's services, and counts the sessions. Stored in
/// "platform_identification.json" in the platform's folder.
class PlatformIdentification {
public:
    static constexpr const char* PLATFORM_VERSION = "1.49.1";

    /// Starts a session. If an older version of the game used another app id for its analytics, pass that id as
    /// legacyAppId to keep the older version's installation id.
    PlatformIdentification(const HarrowenPlatformOptions& options, std::filesystem::path folder, PlatformPlayer player,
                           const std::string& legacyAppId = {});

    const PlatformPlayer& Player() const { return player; }
    const std::string& ProjectId() const { return projectId; }
    PlatformEnvironment Environment() const { return environment; }
    /// Returns the services' name for this game in this environment, such as "game:production".
    std::string TenantId() const { return projectId + ":" + std::string(ToLowercaseString(environment)); }
    std::string BundleId() const;
    std::string GameVersion() const;
    std::string GameBuildNumber() const;

    /// Returns the id of the game's first installation on this device.
    const std::string& DeviceId() const { return record.firstInstall.gameInstallId; }
    const InstallInfo& CurrentInstall() const { return record.currentInstall; }
    const InstallInfo& FirstInstall() const { return record.firstInstall; }
    bool IsReinstall() const { return record.firstInstall.gameInstallId != record.currentInstall.gameInstallId; }
    int64_t SessionCount() const { return record.sessionCount; }
    bool IsFirstSession() const { return record.sessionCount == 1; }
    Engine::DateTime CurrentSessionStartDate() const { return sessionStart; }
    /// Returns the start of this installation's first session, despite the name.
    Engine::DateTime PreviousSessionStartDate() const;
    Engine::TimeSpan SessionDuration() const;

    /// Changes the player's account, by which the services identify them.
    void UpdatePlayer(const PlayerAccount& account);
    Engine::Event<const PlatformPlayer&> PlayerUpdated;

private:
    struct Record {
        StoredPlayer player;
        InstallInfo currentInstall, firstInstall;
        int64_t sessionCount = 0;
        int64_t lastSessionStartTimestamp = 0;
        void Describe(Engine::Fields& f);
    };
    bool Load();
    void Generate();
    void AdoptOlderInstalls(const std::string& legacyAppId);
    /// Copies the player into the record. The installations only follow the player in the run that recorded them.
    void RecordPlayer();
    /// Only logs a warning if writing fails. The next UpdatePlayer() then tries again.
    void Save();

    std::string projectId;
    PlatformEnvironment environment;
    std::filesystem::path folder;
    PlatformPlayer player;
    Record record;
    /// True if the installations were recorded by this object, not loaded.
    bool isGenerated = false;
    Engine::DateTime sessionStart;
};

}  // namespace Harrowen::Platform
