#pragma once

#include "libs/persistence/FilePersistency.h"
#include "platform/core/account/PlayerAccount.h"
#include "platform/core/telemetry/PlatformMetrics.h"

namespace Harrowen::Platform {

/// Stores each account that was used on this device in a folder of its own, with the data of its login providers. Only
/// the device's user can read the files. The constructor migrates the single account of older versions.
class AccountManagerStorage {
public:
    AccountManagerStorage(const std::filesystem::path& root, const PlatformLogger& logger, PlatformMetrics& metrics);

    /// Only logs an error if writing fails. The account is then unknown at the next start.
    void Save(const PlayerAccount& account) const;
    /// Empty if the account is unknown or its file is damaged. A copy of a damaged file is kept.
    std::optional<PlayerAccount> Load(const std::string& accountId) const;
    std::vector<std::string> ListStoredAccountsIdentifiers() const;

    /// Returns the file in which DummyProvider, the testers' login, keeps its data. Throws std::invalid_argument if the
    /// account id can't name a folder.
    FilePersistency DummyProviderPersistence(const std::string& accountId) const;

private:
    /// Returns the account's folder, and creates it if necessary.
    std::filesystem::path FolderOf(const std::string& accountId) const;
    void MigrateLegacyStorage(PlatformMetrics& metrics) const;
    std::optional<PlayerAccount> ReadLegacyAccount(Counter& failures) const;

    std::filesystem::path root, folder;
    PlatformLogger logger;
};

}  // namespace Harrowen::Platform
