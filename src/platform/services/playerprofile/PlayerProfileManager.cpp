#include "platform/services/playerprofile/PlayerProfileManager.h"

#include "engine/base/Preferences.h"
#include "engine/world/World.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* ProfileDocument = "harrowen-platform-player-profile";

/// As this device keeps it.
struct LocalProfile {
    std::string name, region, pictureURL, accountId;
    void Describe(Engine::Fields& f) {
        f("name", name)("region", region)("pictureURL", pictureURL)("accountId", accountId);
    }
};

template <class T>
Engine::Task<Result<T>> RefuseProfile() {
    co_return Result<T>::Error(std::make_exception_ptr(CloudSave::CloudSaveError(
        400, "Player Profile didn't finish initialization because the player is not yet authenticated.")));
}

}  // namespace

PlayerProfileManager::PlayerProfileManager(const std::filesystem::path& storagePath,
                                           const CloudSave::CloudSaveClient& cloudSave, Owner who)
    : cloudSave(cloudSave), owner(std::move(who)) {
    cached->storageKey = storagePath.string() + "-playerProfile";
    cached->Load(owner.AccountId());
}

void PlayerProfileManager::Cache::Load(const std::string& accountId) {
    const std::string text = Engine::World::Current().GetPreferences().GetString(storageKey);
    if (text.empty()) return;
    try {
        const auto local = Engine::FromJson<LocalProfile>(text);
        if (local.accountId != accountId) return;  // who played here before
        profile = {local.name, local.accountId, local.region, local.pictureURL, {}};
    } catch (const Engine::JsonError&) {
        // Damaged: the next one takes its place.
    }
}

void PlayerProfileManager::Cache::Keep(PlayerProfile value) {
    profile = std::move(value);
    Engine::Preferences& store = Engine::World::Current().GetPreferences();
    const LocalProfile local{profile->Name, profile->Region, profile->PictureURL, profile->AccountID};
    store.SetString(storageKey, Engine::JsonText(Engine::ToJson(local)));
    store.Save();
}

Engine::Task<Result<PlayerProfileManager::Profiles>> PlayerProfileManager::FetchPublicPlayerProfiles(
    const std::vector<std::string>& accountIds) const {
    if (!owner.IsAuthenticated()) return RefuseProfile<Profiles>();
    return Collect(cloudSave.FetchPublicDocuments<PlayerProfile>(ProfileDocument, accountIds));
}

Engine::Task<Result<PlayerProfileManager::Profiles>> PlayerProfileManager::Collect(
    Engine::Task<Result<Documents>> asked) {
    const Result<Documents> found = co_await asked;
    if (!found.IsSuccessful()) co_return Result<Profiles>::Error(found.Exception());
    Profiles profiles;
    for (const auto& document : found.Value()) {
        if (!document.AccountId.empty() && !profiles.Find(document.AccountId)) {
            profiles[document.AccountId] = document.Data;
        }
    }
    co_return Result<Profiles>::Success(std::move(profiles));
}

Engine::Task<Result<PlayerProfile>> PlayerProfileManager::FetchPlayerProfile() {
    const std::string id = owner.AccountId();
    return FindOwn(cached, id, FetchPublicPlayerProfiles({id}));
}

Engine::Task<Result<PlayerProfile>> PlayerProfileManager::FindOwn(std::shared_ptr<Cache> cache, std::string accountId,
                                                                  Engine::Task<Result<Profiles>> asked) {
    const Result<Profiles> found = co_await asked;
    if (!found.IsSuccessful()) co_return Result<PlayerProfile>::Error(found.Exception());
    const PlayerProfile* own = found.Value().Find(accountId);
    if (!own) {
        co_return Result<PlayerProfile>::Error(
            std::make_exception_ptr(CloudSave::CloudSaveError(404, "Player Profile not found")));
    }
    cache->Keep(*own);
    co_return Result<PlayerProfile>::Success(*own);
}

Engine::Task<Result<PlayerProfile>> PlayerProfileManager::PublishPlayerProfile(PlayerProfile profile) {
    if (!owner.IsAuthenticated()) return RefuseProfile<PlayerProfile>();
    profile.AccountID = owner.AccountId();
    cached->Keep(profile);
    return Publish(cached, cloudSave.PublishPublicDocument(ProfileDocument, profile));
}

Engine::Task<Result<PlayerProfile>> PlayerProfileManager::Publish(
    std::shared_ptr<Cache> cache, Engine::Task<Result<CloudSave::PublishDocumentResponse>> sent) {
    const auto answer = co_await sent;
    if (!answer.IsSuccessful()) co_return Result<PlayerProfile>::Error(answer.Exception());
    co_return Result<PlayerProfile>::Success(*cache->profile);
}

}  // namespace Harrowen::Platform
