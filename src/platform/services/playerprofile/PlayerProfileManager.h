#pragma once

#include "platform/services/cloudsave/CloudSaveClient.h"

namespace Harrowen::Platform {

/// What a player shows to all others.
struct PlayerProfile {
    std::string Name, AccountID, Region, PictureURL;
    /// Free texts by name.
    std::optional<Engine::OrderedMap<std::string, std::string>> Metadata;
    void Describe(Engine::Fields& f) {
        f("Name", Name)("AccountID", AccountID)("Region", Region)("PictureURL", PictureURL)("Metadata", Metadata);
    }
};

/// Reads and publishes profiles as public documents of the cloud, and remembers the own one on this device. Failures
/// carry a CloudSaveError.
class PlayerProfileManager {
public:
    /// The accountId is that of the current player; isAuthenticated: nothing is asked before.
    struct Owner {
        std::function<std::string()> AccountId;
        std::function<bool()> IsAuthenticated;
    };
    PlayerProfileManager(const std::filesystem::path& storagePath, const CloudSave::CloudSaveClient& cloudSave,
                         Owner owner);

    /// The own one, as last read or published; none until then. From the last run it comes without metadata.
    const std::optional<PlayerProfile>& Profile() const { return cached->profile; }

    using Profiles = Engine::OrderedMap<std::string, PlayerProfile>;
    Engine::Task<Result<PlayerProfile>> FetchPlayerProfile();
    /// By account id; who has none is left out.
    Engine::Task<Result<Profiles>> FetchPublicPlayerProfiles(const std::vector<std::string>& accountIds) const;
    /// In the name of the current player, whatever the profile says. It stays the own one when publishing fails.
    Engine::Task<Result<PlayerProfile>> PublishPlayerProfile(PlayerProfile profile);

private:
    /// May outlive the service while something is asked.
    struct Cache {
        std::string storageKey;
        std::optional<PlayerProfile> profile;
        void Load(const std::string& accountId);
        void Keep(PlayerProfile value);
    };
    using Documents = std::vector<CloudSave::PublicDocument<PlayerProfile>>;
    static Engine::Task<Result<Profiles>> Collect(Engine::Task<Result<Documents>> asked);
    static Engine::Task<Result<PlayerProfile>> FindOwn(std::shared_ptr<Cache> cache, std::string accountId,
                                                       Engine::Task<Result<Profiles>> asked);
    static Engine::Task<Result<PlayerProfile>> Publish(std::shared_ptr<Cache> cache,
                                                       Engine::Task<Result<CloudSave::PublishDocumentResponse>> sent);

    const CloudSave::CloudSaveClient& cloudSave;
    const Owner owner;
    const std::shared_ptr<Cache> cached = std::make_shared<Cache>();
};

}  // namespace Harrowen::Platform
