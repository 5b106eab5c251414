#pragma once

#include <filesystem>

#include "platform/core/account/PlayerAccount.h"

namespace Harrowen::Platform {

/// What is stored about a player.
struct StoredPlayer {
    std::string name, accountId, privateId, publicId;
    std::optional<std::string> banReason;
    void Describe(Engine::Fields& f);
};

/// The player of this installation, stored in "player_data.json" in the platform's folder.
class PlatformPlayer {
public:
    /// Loads the stored player, or creates one. If forcedAccountId is set, always creates a new player with that id.
    /// Throws std::invalid_argument if it isn't a UUID, before anything is written.
    explicit PlatformPlayer(std::filesystem::path folder, const std::string& forcedAccountId = {});

    const std::string& Name() const { return record.name; }
    const std::string& AccountId() const { return record.accountId; }
    const std::string& PrivatePlayerId() const { return record.privateId; }
    const std::optional<Engine::DateTime>& BannedUntil() const { return bannedUntil; }
    const std::optional<std::string>& BanReason() const { return record.banReason; }

    const StoredPlayer& Stored() const { return record; }

    void UpdatePlayer(const PlayerAccount& account);

private:
    bool Load();
    void Save();

    std::filesystem::path folder;
    StoredPlayer record;
    std::optional<Engine::DateTime> bannedUntil;  // not stored, because every login sends it
};

}  // namespace Harrowen::Platform
