/*
 * Keeps the player's identity in memory and mirrors it to a JSON file. The constructor either
 * loads a stored record with a valid account id or generates a new one and saves it at once.
 * Later, UpdatePlayer takes over the account's data and saves again. Problems with the file are
 * logged and don't stop the game from having a player.
 */
#include "platform/core/PlatformPlayer.h"

#include "engine/base/TypeName.h"
#include "engine/base/Uuid.h"
#include "engine/device/Device.h"
#include "engine/world/World.h"
#include "libs/persistence/FilePersistency.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* PlayerFile = "player_data.json";
/// Keys of the preferences in which older versions stored the player's id.
constexpr const char* OlderPlayerKeys[] = {"Dravo.Core.PlayerProfile.PlayerId", "Harrowen.PlayerProfile.PlayerId"};

// The first key that exists decides: if its value isn't a UUID, a new id is generated and the
// second key isn't tried.
std::string NewAccountId() {
    const Engine::Preferences& preferences = Engine::World::Current().GetPreferences();
    for (const char* key : OlderPlayerKeys) {
        if (!preferences.Has(key)) continue;
        std::string id = preferences.GetString(key);
        return Engine::IsUuid(id) ? id : Engine::NewUuid();
    }
    return Engine::NewUuid();
}

}  // namespace

PlatformPlayer::PlatformPlayer(std::filesystem::path folder, const std::string& forcedAccountId)
    : folder(std::move(folder)) {
    if (!forcedAccountId.empty() && !Engine::IsUuid(forcedAccountId)) {
        throw std::invalid_argument("Harrowen Platform cannot be built with invalid account ID '" + forcedAccountId +
                                    "'. Player account ID should have UUID format.");
    }
    // A forced id skips loading, so the stored name and private id are replaced too.
    if (forcedAccountId.empty() && Load()) return;
    Engine::Log(Engine::LogLevel::Info, "[Player] Generating new player data.");
    // Load may have filled the record before it rejected the account id, so leftovers such as a
    // ban reason must be cleared.
    record = {};
    record.name = Engine::Device::Current().Get<std::string>("RaroruziZirovo", "getDeviceName");
    record.privateId = Engine::NewUuid();
    record.accountId = forcedAccountId.empty() ? NewAccountId() : forcedAccountId;
    Save();
}

void StoredPlayer::Describe(Engine::Fields& f) {
    f("name", name)("accountId", accountId)("privateId", privateId)("publicId", publicId)("banReason", banReason);
}

// Name and private id stay as they are; only the account's id and ban data change.
void PlatformPlayer::UpdatePlayer(const PlayerAccount& account) {
    record.accountId = account.Id;
    record.banReason = account.BanReason;
    bannedUntil = account.BannedUntil;
    Save();
}

// Returns false if the file is missing, can't be read or holds an account id that isn't a UUID.
// The constructor then creates a new player, whose Save overwrites the file.
bool PlatformPlayer::Load() {
    try {
        std::optional<StoredPlayer> stored = FilePersistency(folder).Read<StoredPlayer>(PlayerFile);
        if (!stored) {
            Engine::Log(Engine::LogLevel::Info, "[Player] No data found on storage.");
            return false;
        }
        record = std::move(*stored);
        if (Engine::IsUuid(record.accountId)) return true;
        if (record.accountId.empty()) {
            Engine::Log(Engine::LogLevel::Info, "[Player] Error when loading data: Player AccountId is null or empty");
        }
        Engine::Log(Engine::LogLevel::Error, "[Player] Data verification failed.");
    } catch (const std::exception& error) {
        Engine::Log(Engine::LogLevel::Warning, "[Player] Failed to load data: " + Engine::ExceptionText(error));
        Engine::Log(Engine::LogLevel::Error, "[Player] Data load failed.");
    }
    return false;
}

void PlatformPlayer::Save() {
    // The public id always follows the account id, so it is set here and not by the callers.
    record.publicId = record.accountId;
    try {
        // On the first start the folder may not exist yet. If this or the write fails with a
        // system error, the record in memory stays valid for this session.
        std::filesystem::create_directories(folder);
        FilePersistency(folder).Write(PlayerFile, record);
    } catch (const std::system_error& error) {
        Engine::Log(Engine::LogLevel::Warning,
                    "[Player] Failed to save data due to IO error: " + Engine::ExceptionText(error));
    }
}

}  // namespace Harrowen::Platform
