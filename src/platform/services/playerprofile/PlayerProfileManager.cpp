/*
 * Keeps the player's own profile in memory and in the device's preferences, and exchanges profiles
 * with the cloud save. The constructor loads the stored profile; fetching and publishing replace
 * it through Keep, which updates both places. The player can change at runtime, so the profile
 * carries its account id, and Profile() returns it only for the account it belongs to. Requests to
 * the cloud fail at once if the player isn't authenticated.
 */
#include "platform/services/playerprofile/PlayerProfileManager.h"

#include "engine/base/Preferences.h"
#include "engine/world/World.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* ProfileDocument = "harrowen-platform-player-profile";

/// The player's own profile as it is stored on this device.
struct LocalProfile {
    std::string name, region, pictureURL, accountId;
    void Describe(Engine::Fields& f) {
        f("name", name)("region", region)("pictureURL", pictureURL)("accountId", accountId);
    }
};

std::exception_ptr NotAuthenticated() {
    return std::make_exception_ptr(CloudSave::CloudSaveError(
        400, "Player Profile didn't finish initialization because the player is not yet authenticated."));
}

}  // namespace

PlayerProfileManager::PlayerProfileManager(const std::filesystem::path& storagePath,
                                           const CloudSave::CloudSaveClient& cloudSave, Owner who)
    : cloudSave(cloudSave), owner(std::move(who)), storageKey(storagePath.string() + "-playerProfile") {
    // Uses owner, because who has been moved from.
    Load(owner.AccountId());
}

void PlayerProfileManager::Load(const std::string& accountId) {
    const std::string text = Engine::World::Current().GetPreferences().GetString(storageKey);
    if (text.empty()) return;
    try {
        const auto local = Engine::FromJson<LocalProfile>(text);
        if (local.accountId != accountId) return;  // belongs to a previous player
        // The last member isn't stored on the device, so it starts empty here.
        own = {local.name, local.accountId, local.region, local.pictureURL, {}};
    } catch (const Engine::JsonError&) {
        // The next profile replaces the damaged one.
    }
}

// The profile stays in memory after a switch: if A's is held and B signs in, this returns the
// empty one, and A's again if A comes back before another is kept.
const std::optional<PlayerProfile>& PlayerProfileManager::Profile() const {
    static const std::optional<PlayerProfile> none;
    return own && own->AccountID == owner.AccountId() ? own : none;  // the player may have switched accounts
}

void PlayerProfileManager::Keep(PlayerProfile value) {
    own = std::move(value);
    Engine::Preferences& store = Engine::World::Current().GetPreferences();
    const LocalProfile local{own->Name, own->Region, own->PictureURL, own->AccountID};
    store.SetString(storageKey, Engine::JsonText(Engine::ToJson(local)));
    store.Save();
}

Engine::Task<Result<PlayerProfileManager::Profiles>> PlayerProfileManager::FetchPublicPlayerProfiles(
    std::vector<std::string> accountIds) const {
    if (!owner.IsAuthenticated()) co_return Result<Profiles>::Error(NotAuthenticated());
    const auto found = co_await cloudSave.FetchPublicDocuments<PlayerProfile>(ProfileDocument, accountIds);
    if (!found.IsSuccessful()) co_return Result<Profiles>::Error(found.Exception());
    Profiles profiles;
    for (const auto& document : found.Value()) {
        // Skips documents without an account id and keeps the first of several for one account.
        // Accounts without a document are absent from the result and cause no error.
        if (!document.AccountId.empty() && !profiles.Find(document.AccountId)) {
            profiles[document.AccountId] = document.Data;
        }
    }
    co_return Result<Profiles>::Success(std::move(profiles));
}

Engine::Task<Result<PlayerProfile>> PlayerProfileManager::FetchPlayerProfile() {
    // Remembered now, because the player may switch accounts while the request runs.
    const std::string accountId = owner.AccountId();
    const Result<Profiles> found = co_await FetchPublicPlayerProfiles({accountId});
    if (!found.IsSuccessful()) co_return Result<PlayerProfile>::Error(found.Exception());
    const PlayerProfile* known = found.Value().Find(accountId);
    if (!known) {
        co_return Result<PlayerProfile>::Error(
            std::make_exception_ptr(CloudSave::CloudSaveError(404, "Player Profile not found")));
    }
    PlayerProfile profile = *known;
    profile.AccountID = accountId;  // Profile() relies on it
    // After a switch the caller still gets the profile, but it must not overwrite that of the new
    // player.
    if (owner.AccountId() == accountId) Keep(profile);
    co_return Result<PlayerProfile>::Success(std::move(profile));
}

Engine::Task<Result<PlayerProfile>> PlayerProfileManager::PublishPlayerProfile(PlayerProfile profile) {
    if (!owner.IsAuthenticated()) co_return Result<PlayerProfile>::Error(NotAuthenticated());
    profile.AccountID = owner.AccountId();
    // Kept before the upload, so Profile() shows the change at once. If the upload fails, the
    // caller gets the error and the local profile stays changed.
    Keep(profile);
    const auto answer = co_await cloudSave.PublishPublicDocument(ProfileDocument, profile);
    if (!answer.IsSuccessful()) co_return Result<PlayerProfile>::Error(answer.Exception());
    co_return Result<PlayerProfile>::Success(*own);
}

}  // namespace Harrowen::Platform
