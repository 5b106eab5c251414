#include "platform/core/account/AccountManagerStorage.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/base/TypeName.h"
#include "platform/core/account/ProviderType.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* AccountFile = "platform_account_manager.json";
constexpr const char* DummyProviderFile = "platform_dummy_provider.json";
constexpr std::pair<ProviderType, const char*> ProviderFiles[] = {
    {ProviderType::Dummy, DummyProviderFile}, {ProviderType::SignInWithApple, "platform_sign_in_with_apple.json"}};

/// Returns whether the id is safe to use as a folder name. Ids come from servers.
bool IsFolderName(const std::string& id) {
    return !Engine::Trim(id).empty() && id != "." && id != ".." &&
           id.find_first_of(std::string_view("/\\\0", 3)) == id.npos;
}

/// Copies a file atomically. Does nothing if the target exists already.
void CopyWhole(const std::filesystem::path& from, const std::filesystem::path& to) {
    const auto content = Engine::ReadFile(from);
    if (content && !std::filesystem::exists(to)) Engine::ReplaceFile(to, *content, Engine::PrivateFile);
}

}  // namespace

AccountManagerStorage::AccountManagerStorage(const std::filesystem::path& root, const PlatformLogger& logger,
                                             PlatformMetrics& metrics)
    : root(root), folder(root / "AccountManager"), logger(logger.Extend("[AccountManagerStorage]")) {
    MigrateLegacyStorage(metrics);
}

std::filesystem::path AccountManagerStorage::FolderOf(const std::string& accountId) const {
    if (!IsFolderName(accountId)) throw std::invalid_argument("the account id can't be used as a folder name");
    std::filesystem::create_directories(folder / accountId);
    return folder / accountId;
}

void AccountManagerStorage::Save(const PlayerAccount& account) const {
    try {
        FilePersistency(FolderOf(account.Id)).Write(AccountFile, account);
    } catch (const std::exception& error) {
        logger.LogError("[Account Manager] Failed to save player account data due to IO error: " +
                        Engine::ExceptionText(error));
    }
}

std::optional<PlayerAccount> AccountManagerStorage::Load(const std::string& accountId) const {
    if (!IsFolderName(accountId)) return std::nullopt;
    try {
        return FilePersistency(folder / accountId).Read<PlayerAccount>(AccountFile);
    } catch (const std::exception& error) {
        logger.LogWarning("An account could not be read: " + Engine::ExceptionText(error));
        return std::nullopt;
    }
}

std::vector<std::string> AccountManagerStorage::ListStoredAccountsIdentifiers() const {
    std::vector<std::string> ids;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(folder, none)) {
        if (entry.is_directory()) ids.push_back(entry.path().filename());
    }
    return ids;
}

FilePersistency AccountManagerStorage::DummyProviderPersistence(const std::string& accountId) const {
    return FilePersistency(FolderOf(accountId) / DummyProviderFile);
}

void AccountManagerStorage::MigrateLegacyStorage(PlatformMetrics& metrics) const {
    const std::string prefix = "harrowen.platform.sdk.account_manager.";
    const auto migrations =
        metrics.CreateCounter(prefix + "legacy_storage_migrations",
                              "Counts the number of times the legacy storage migration procedure has succeeded");
    const auto failures =
        metrics.CreateCounter(prefix + "legacy_storage_migration_failures",
                              "Counts the number of times the legacy storage migration procedure has failed");
    const std::filesystem::path legacy = root / AccountFile;
    if (!std::filesystem::exists(legacy)) return migrations->Add(1, {{"skipped", "true"}});

    logger.LogDebug("Legacy Storage Migration: legacy file found, migrating storage.");
    const std::optional<PlayerAccount> account = ReadLegacyAccount(*failures);
    if (!account) return;
    std::filesystem::path home;
    try {
        home = FolderOf(account->Id);
        CopyWhole(legacy, home / AccountFile);
        logger.LogDebug("Legacy Storage Migration: copied legacy player file to new folder (" +
                        (home / AccountFile).string() + ").");
        const std::filesystem::path backup = legacy.string() + "_backup";
        if (std::filesystem::exists(backup)) throw std::runtime_error("a backup exists already");
        std::filesystem::rename(legacy, backup);
        logger.LogDebug("Legacy Storage Migration: backed up legacy player file (" + backup.string() + ").");
    } catch (const std::exception& error) {
        logger.LogError("Legacy Storage Migration: failed to migrate legacy file (" + Engine::ExceptionText(error) +
                        ").");
        return failures->Add(1, {{"step", "migrate_legacy_account_file"}});
    }

    logger.LogDebug("Legacy Storage Migration: migrating login provider data.");
    const auto providerFailures =
        metrics.CreateCounter(prefix + "legacy_provider_storage_migration_failures",
                              "Counts the number of times the legacy provider storage migration procedure has failed");
    for (const auto& [type, file] : ProviderFiles) {
        const std::string_view name = Engine::EnumName(type);
        try {
            const bool isThere = std::filesystem::exists(root / file);
            if (isThere) CopyWhole(root / file, home / file);
            logger.LogDebug(Engine::Format(
                isThere ? "Legacy Storage Migration: copied {0} provider data successfully."
                        : "Legacy Storage Migration: no {0} file found, skipping migration for this provider.",
                name));
        } catch (const std::exception& error) {
            logger.LogError(
                Engine::Format("Legacy Storage Migration: failed to migrate {0} provider data, skipping ({1}).", name,
                               Engine::ExceptionText(error)));
            providerFailures->Add(1, {{"provider", ProviderTypes::ToCanonicalString(type)}});
        }
    }
    logger.LogDebug("Legacy Storage Migration: finished.");
    migrations->Add(1, {{"skipped", "false"}});
}

std::optional<PlayerAccount> AccountManagerStorage::ReadLegacyAccount(Counter& failures) const {
    auto fail = [&](const char* step, const std::string& why) {
        logger.LogError("Legacy Storage Migration: " + why);
        failures.Add(1, {{"step", step}});
        return std::nullopt;
    };
    std::optional<PlayerAccount> account;
    try {
        account = FilePersistency(root).Read<std::optional<PlayerAccount>>(AccountFile).value_or(std::nullopt);
    } catch (const std::exception& error) {
        return fail("parse_legacy_account_file", "failed to read legacy file (" + Engine::ExceptionText(error) + ").");
    }
    if (!account) return fail("null_account_data", "Migration failed, account data is null.");
    if (!IsFolderName(account->Id)) {
        return fail("empty_account_id", "Migration failed, account ID is null or empty.");
    }
    return account;
}

}  // namespace Harrowen::Platform
