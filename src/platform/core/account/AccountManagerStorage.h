#pragma once

#include "libs/persistence/FilePersistency.h"
#include "platform/core/account/PlayerAccount.h"
#include "platform/core/telemetry/PlatformMetrics.h"

namespace Harrowen::Platform {

/// Keeps every account that was used on this device in a folder of its own, readable for their owner only, and with it
/// what its login providers keep. The first one made takes over the only account of older versions.
class AccountManagerStorage {
public:
    AccountManagerStorage(const std::filesystem::path& root, const PlatformLogger& logger, PlatformMetrics& metrics);

    /// A failure is logged: the account is then known until the game ends.
    void Save(const PlayerAccount& account) const;
    /// None for an unknown one, and for one whose file is damaged; a copy of that file is kept.
    std::optional<PlayerAccount> Load(const std::string& accountId) const;
    std::vector<std::string> ListStoredAccountsIdentifiers() const;

    /// The file of the testers' login provider. Throws std::invalid_argument for an id that is no account's.
    FilePersistency DummyProviderPersistence(const std::string& accountId) const;

private:
    /// Makes the account's folder when there is none.
    std::filesystem::path FolderOf(const std::string& accountId) const;
    void MigrateLegacyStorage(PlatformMetrics& metrics) const;
    std::optional<PlayerAccount> ReadLegacyAccount(Counter& failures) const;

    std::filesystem::path root, folder;
    PlatformLogger logger;
};

}  // namespace Harrowen::Platform
