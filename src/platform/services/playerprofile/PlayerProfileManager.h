#pragma once

#include "platform/services/cloudsave/CloudSaveClient.h"

namespace Harrowen::Platform {

/// Information about a player that everybody can see.
struct PlayerProfile {
    std::string Name, AccountID, Region, PictureURL;
    /// Additional texts by name, for the game's own use.
    std::optional<Engine::OrderedMap<std::string, std::string>> Metadata;
    void Describe(Engine::Fields& f) {
        f("Name", Name)("AccountID", AccountID)("Region", Region)("PictureURL", PictureURL)("Metadata", Metadata);
    }
};

/// Fetches and publishes player profiles, which are public documents in the cloud. Also stores the player's own profile
/// on this device. Every failure holds a CloudSaveError.
class PlayerProfileManager : public Engine::Object {
public:
    /// Functions that return the current player's account id, and whether they are logged in. Requests fail if they
    /// aren't.
    struct Owner {
        std::function<std::string()> AccountId;
        std::function<bool()> IsAuthenticated;
    };
    PlayerProfileManager(const std::filesystem::path& storagePath, const CloudSave::CloudSaveClient& cloudSave,
                         Owner owner);

    /// Returns the current player's own profile, as last fetched or published. Empty if there is none. Metadata isn't
    /// stored, so it is missing at the start of the game.
    const std::optional<PlayerProfile>& Profile() const;

    using Profiles = Engine::OrderedMap<std::string, PlayerProfile>;
    Engine::Task<Result<PlayerProfile>> FetchPlayerProfile();
    /// Returns the profiles by account id. Players without a profile are missing.
    Engine::Task<Result<Profiles>> FetchPublicPlayerProfiles(std::vector<std::string> accountIds) const;
    /// Publishes the profile of the current player, whose account id it sets automatically. Profile() returns it from
    /// now on, even if publishing fails.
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
