#pragma once

#include <filesystem>

#include "platform/core/account/PlayerAccount.h"

namespace Harrowen::Platform {

/// Who plays on this installation, as "player_data.json" of the platform's folder keeps it.
class PlatformPlayer {
public:
    /// That of the last run, else a new one. A forced account id makes a new one for that account; it throws
    /// std::invalid_argument, before anything is written, when that is no UUID.
    explicit PlatformPlayer(std::filesystem::path folder, const std::string& forcedAccountId = {});

    const std::string& Name() const { return record.name; }
    const std::string& AccountId() const { return record.accountId; }
    const std::string& PrivatePlayerId() const { return record.privateId; }
    const std::optional<Engine::DateTime>& BannedUntil() const { return bannedUntil; }
    const std::optional<std::string>& BanReason() const { return record.banReason; }

    void UpdatePlayer(const PlayerAccount& account);

private:
    struct Record {
        std::string name, accountId, privateId, publicId;
        std::optional<std::string> banReason;
        void Describe(Engine::Fields& f);
    };
    bool Load();
    void Save();

    std::filesystem::path folder;
    Record record;
    std::optional<Engine::DateTime> bannedUntil;  // told anew by every login
};

}  // namespace Harrowen::Platform
