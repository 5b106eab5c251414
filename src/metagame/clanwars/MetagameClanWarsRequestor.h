#pragma once

#include "core/ticks/TickSystem.h"
#include "metagame/requests/SharedAnswers.h"

namespace protos {
class ClanWarRewards;
}

namespace Stratolance {

struct MetagameClanWar;

/// The wars of the player's clan. Without a clan nothing is sent. On its ticks it keeps the cache up to date.
class MetagameClanWarsRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameClanWarsRequestor(const MetagameServices& services);

    /// Of the current or the next war. Nothing happens while another is on its way.
    void GetInfo(OnSuccess<> success = {}, OnFailure failure = {});
    void UpdateInfoById(const std::string& warId, OnSuccess<MetagameClanWar> success = {}, OnFailure failure = {});
    /// Nothing happens while another is on its way.
    void GetHistory(OnSuccess<> success = {}, OnFailure failure = {});
    /// Gives the player what the war brings.
    void ClaimRewards(const std::string& warId, OnSuccess<protos::ClanWarRewards> success = {}, OnFailure failure = {});

    // For tests

    void CreateClanWar(int startHour, int startMinute, int duration, OnSuccess<> success = {}, OnFailure failure = {});
    void FinishClanWar(OnSuccess<> success = {}, OnFailure failure = {});
    void AddWarPoints(int64_t score, OnSuccess<> success = {}, OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    void Cheat(const std::string& method, const Quenza::Body& argument, OnSuccess<> success, OnFailure failure);

    FetchPace infoPace, historyPace;
    SharedAnswers<protos::ClanWarRewards> claims;
};

}  // namespace Stratolance
