#pragma once

#include "metagame/battlepass/MetagameBattlePass.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class GetActiveBattlePassesResponse;
}

namespace Stratolance {

/// The player's active battle passes. Matches and claims update them here until the next fetch replaces them.
class MetagameBattlePassCache final : public MetagameCache<MetagameBattlePassCache> {
public:
    void UpdateCache(const protos::GetActiveBattlePassesResponse& reply);

    /// Returns whether the passes must be fetched again. False if the last fetch returned no pass.
    bool IsExpired() const;
    /// Returns whether a pass has ended or has new missions.
    bool HasExpiredPass() const;
    /// Returns whether a fetch has shown that there is no active pass.
    bool IsBattlePassEmpty() const { return initialFetch && battlePasses.empty(); }

    /// Returns the passes of known types, in the order of BattlePassTypes.
    std::vector<const MetagameBattlePass*> SortedBattlePasses() const;
    // Return null if there is no such pass.
    const MetagameBattlePass* GetBattlePassById(int64_t id) const;
    const MetagameBattlePass* GetBattlePassByType(std::string_view type) const;
    int GetTotalAvailableClaimsCount(bool includePaintJob) const;

    // The following functions do nothing if the pass no longer exists.

    void SetMilestonesClaimed(int64_t id, const BattlePassMilestonesByLane& milestones);
    /// Doesn't notify observers: the purchase screen refreshes itself.
    void UnlockPremiumLane(int64_t id);
    /// Doesn't notify observers. SyncExperience, which is called next, notifies them if a milestone is completed.
    void SyncMissions(int64_t id, const Engine::OrderedMap<int, int>& scoresBySlot);
    void SyncExperience(int64_t id, int64_t xpDelta);

private:
    MetagameBattlePass* Find(int64_t id) { return const_cast<MetagameBattlePass*>(GetBattlePassById(id)); }

    std::vector<MetagameBattlePass> battlePasses;
    bool initialFetch = false;
};

}  // namespace Stratolance
