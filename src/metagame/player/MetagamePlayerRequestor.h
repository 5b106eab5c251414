#pragma once

#include "core/ticks/TickSystem.h"
#include "engine/base/Time.h"
#include "metagame/requests/MetagameRequestor.h"

namespace protos {
class EndMatchArgs;
}

namespace Stratolance {

struct MetagameProfile;

/// Requests about the player's account, and about the profiles and matches of all players. Sends completed onboarding
/// steps to the server automatically.
class MetagamePlayerRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagamePlayerRequestor(const MetagameServices& services);

    /// Fails with the reason as the error code if the server rejects the name.
    void ChangeName(const std::string& name, OnSuccess<> success = {}, OnFailure failure = {});
    void ChangeFlag(const std::string& countryCode, OnSuccess<> success = {}, OnFailure failure = {});
    /// Adds the currency that the player gets for watching a video.
    void IncreaseHardCurrencyWithAds(int64_t amount, const std::string& placement, OnSuccess<> success = {},
                                     OnFailure failure = {});
    void UpdateOnboardingSteps(OnSuccess<> success = {}, OnFailure failure = {});
    void DeleteAccount(OnSuccess<> success = {}, OnFailure failure = {});

    // The following functions work for any player.

    void GetProfile(const std::string& playerId, OnSuccess<MetagameProfile> success, OnFailure failure = {});
    /// Fetches the player's latest matches into the player cache.
    void GetMatchHistory(const std::string& playerId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Does nothing if such a request is pending.
    void GetMatchDetails(const std::string& matchId, OnSuccess<protos::EndMatchArgs> success, OnFailure failure = {});

    /// Fetches the NewEconomyConfiguration. Does nothing if it has been fetched since the game started.
    void RefreshNewEconomyConfig();

    // Cheats for testing.

    void GiveGenericCurrency(const std::string& currencyId, int amount, OnSuccess<> success = {},
                             OnFailure failure = {});
    void ChangeXP(int64_t xp, OnSuccess<> success = {}, OnFailure failure = {});
    void SetDivAduzExpiration(Engine::DateTime end, OnSuccess<> success = {}, OnFailure failure = {});
    void ChangeHardCurrency(int64_t value, OnSuccess<> success = {}, OnFailure failure = {});
    void ChangeSoftCurrency(int64_t value, OnSuccess<> success = {}, OnFailure failure = {});
    void ChangeServerID(int64_t serverId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Lets this device log in as another player from the next login on.
    void SwitchAccount(const std::string& playerId, OnSuccess<> success = {}, OnFailure failure = {});
    void UnlockAll(OnSuccess<> success = {}, OnFailure failure = {});
    void AddRewardsMultiplierDouble5Min(OnSuccess<> success = {}, OnFailure failure = {});
    void AddRewardsMultiplierTriple1Hour(OnSuccess<> success = {}, OnFailure failure = {});
    void AddRewardsMultiplierDouble1Hour(OnSuccess<> success = {}, OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    bool getMatchDetailsLocked = false, isNewEconomyUpdated = false;
};

}  // namespace Stratolance
