/*
 * Keeps player accounts as JSON files, with one folder per account id under the given root. Save
 * and Load both check first that the id can name a single folder, then leave the file to
 * FilePersistency. Exceptions end here: a failed save shows only in the log, a failed read as no
 * account.
 */
#include "platform/Runtime/Core/Account/AccountManagerStorage.h"

#include "engine/base/TypeName.h"
#include "libs/persistence/FilePersistency.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* AccountFile = "platform_account_manager.json";

/// Ids come from servers and name folders here.
bool NamesAFolder(const std::string& id) {
    // The length 3 is given because the set ends in a NUL, which a plain literal would lose. So
    // "a.b" passes and "a/b" does not; an empty id would mean the common folder itself.
    return !id.empty() && id != "." && id != ".." && id.find_first_of(std::string_view("/\\\0", 3)) == id.npos;
}

}  // namespace

AccountManagerStorage::AccountManagerStorage(const std::filesystem::path& root, const PlatformLogger& logger)
    : folder(root / "AccountManager"), logger(logger.Extend("[AccountManagerStorage]")) {}

void AccountManagerStorage::Save(const PlayerAccount& account) const {
    try {
        // Thrown inside the try, so that an unfit id is logged like a failed write.
        if (!NamesAFolder(account.Id)) throw std::invalid_argument("unfit account id");
        std::filesystem::create_directories(folder / account.Id);
        FilePersistency(folder / account.Id).Write(AccountFile, account);
    } catch (const std::exception& error) {
        logger.LogError("[Account Manager] Failed to save player account data due to IO error: " +
                        Engine::ExceptionText(error));
    }
}

std::optional<PlayerAccount> AccountManagerStorage::Load(const std::string& accountId) const {
    if (!NamesAFolder(accountId)) return std::nullopt;
    try {
        return FilePersistency(folder / accountId).Read<PlayerAccount>(AccountFile);
    } catch (const std::exception& error) {
        logger.LogWarning("An account could not be read: " + Engine::ExceptionText(error));
        return std::nullopt;
    }
}

}  // namespace Harrowen::Platform
