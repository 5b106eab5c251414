#pragma once

#include "core/ticks/TickSystem.h"
#include "engine/base/Time.h"
#include "metagame/requests/MetagameRequestor.h"

namespace protos {
class EndMatchArgs;
}

namespace Stratolance {

struct MetagameProfile;

/// The player's own affairs. On its ticks it tells the server which steps of the introduction he has taken.
class MetagamePlayerRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagamePlayerRequestor(const MetagameServices& services);

    /// A name that the server doesn't accept is a failure with the reason as its code.
    void ChangeName(const std::string& name, OnSuccess<> success = {}, OnFailure failure = {});
    void ChangeFlag(const std::string& countryCode, OnSuccess<> success = {}, OnFailure failure = {});
    /// For a video that was watched.
    void IncreaseHardCurrencyWithAds(int64_t amount, const std::string& placement, OnSuccess<> success = {},
                                     OnFailure failure = {});
    void UpdateOnboardingSteps(OnSuccess<> success = {}, OnFailure failure = {});
    void DeleteAccount(OnSuccess<> success = {}, OnFailure failure = {});

    // Of any player

    void GetProfile(const std::string& playerId, OnSuccess<MetagameProfile> success, OnFailure failure = {});
    /// Into the player cache.
    void GetMatchHistory(const std::string& playerId, OnSuccess<> success = {}, OnFailure failure = {});
    /// One at a time: nothing happens while another is on its way.
    void GetMatchDetails(const std::string& matchId, OnSuccess<protos::EndMatchArgs> success, OnFailure failure = {});

    /// Into the configuration, once in each run of the game.
    void RefreshNewEconomyConfig();

    // For tests

    void GiveGenericCurrency(const std::string& currencyId, int amount, OnSuccess<> success = {},
                             OnFailure failure = {});
    void ChangeXP(int64_t xp, OnSuccess<> success = {}, OnFailure failure = {});
    void SetDivAduzExpiration(Engine::DateTime end, OnSuccess<> success = {}, OnFailure failure = {});
    void ChangeHardCurrency(int64_t value, OnSuccess<> success = {}, OnFailure failure = {});
    void ChangeSoftCurrency(int64_t value, OnSuccess<> success = {}, OnFailure failure = {});
    void ChangeServerID(int64_t serverId, OnSuccess<> success = {}, OnFailure failure = {});
    /// From the next login on this device plays as somebody else.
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
