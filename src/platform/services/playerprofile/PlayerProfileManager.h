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
class PlayerProfileManager : public Engine::Object {
public:
    /// The accountId is that of the current player; isAuthenticated: nothing is asked before.
    struct Owner {
        std::function<std::string()> AccountId;
        std::function<bool()> IsAuthenticated;
    };
    PlayerProfileManager(const std::filesystem::path& storagePath, const CloudSave::CloudSaveClient& cloudSave,
                         Owner owner);

    /// The own one, as last read or published; none until then. From the last run it comes without metadata.
    const std::optional<PlayerProfile>& Profile() const { return own; }

    using Profiles = Engine::OrderedMap<std::string, PlayerProfile>;
    Engine::Task<Result<PlayerProfile>> FetchPlayerProfile();
    /// By account id; who has none is left out.
    Engine::Task<Result<Profiles>> FetchPublicPlayerProfiles(std::vector<std::string> accountIds) const;
    /// In the name of the current player, whatever the profile says. It stays the own one when publishing fails.
    Engine::Task<Result<PlayerProfile>> PublishPlayerProfile(PlayerProfile profile);

private:
    void Load(const std::string& accountId);
    void Keep(PlayerProfile value);

    const CloudSave::CloudSaveClient& cloudSave;
    const Owner owner;
    const std::string storageKey;
    std::optional<PlayerProfile> own;
};

}  // namespace Harrowen::Platform
