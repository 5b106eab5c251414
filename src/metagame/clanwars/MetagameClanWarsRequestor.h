#pragma once

#include "core/ticks/TickSystem.h"
#include "metagame/requests/SharedAnswers.h"

namespace protos {
class ClanWarRewards;
}

namespace Stratolance {

struct MetagameClanWar;

/// Fetches the wars of the player's clan and claims their rewards. Refreshes the cache by itself. Fetches do nothing if
/// the player has no clan.
class MetagameClanWarsRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameClanWarsRequestor(const MetagameServices& services);

    /// Fetches the current or the next war. Does nothing if such a request is pending.
    void GetInfo(OnSuccess<> success = {}, OnFailure failure = {});
    void UpdateInfoById(const std::string& warId, OnSuccess<MetagameClanWar> success = {}, OnFailure failure = {});
    /// Fetches past wars. Does nothing if such a request is pending.
    void GetHistory(OnSuccess<> success = {}, OnFailure failure = {});
    /// Claims the rewards of a war and gives them to the player.
    void ClaimRewards(const std::string& warId, OnSuccess<protos::ClanWarRewards> success = {}, OnFailure failure = {});

    // Cheats for testing.

    void CreateClanWar(int startHour, int startMinute, int duration, OnSuccess<> success = {}, OnFailure failure = {});
    void FinishClanWar(OnSuccess<> success = {}, OnFailure failure = {});
    void AddWarPoints(int64_t score, OnSuccess<> success = {}, OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    /// `what` completes the log line "Failed to …".
    void Cheat(const std::string& method, const char* what, const Quenza::Body& argument, OnSuccess<> success,
               OnFailure failure);

    FetchPace infoPace, historyPace;
    SharedAnswers<protos::ClanWarRewards> claims;
};

}  // namespace Stratolance
