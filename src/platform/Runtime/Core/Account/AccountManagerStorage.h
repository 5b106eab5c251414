#pragma once

#include <filesystem>
#include <optional>

#include "platform/Runtime/Core/Account/PlayerAccount.h"
#include "platform/Runtime/Core/Logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// Keeps every account that was used on this device in a folder of its own, readable for their owner only.
class AccountManagerStorage {
public:
    AccountManagerStorage(const std::filesystem::path& root, const PlatformLogger& logger);

    /// A failure is logged: the account is then known until the game ends.
    void Save(const PlayerAccount& account) const;
    /// None for an unknown one, and for one whose file is damaged; a copy of that file is kept.
    std::optional<PlayerAccount> Load(const std::string& accountId) const;

private:
    std::filesystem::path folder;
    PlatformLogger logger;
};

}  // namespace Harrowen::Platform
