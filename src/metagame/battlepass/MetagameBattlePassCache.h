#pragma once

#include "metagame/battlepass/MetagameBattlePass.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class GetActiveBattlePassesResponse;
}

namespace Stratolance {

/// The player's active battle passes. Matches and claims change them here; the next fetch brings the server's view.
class MetagameBattlePassCache final : public MetagameCache<MetagameBattlePassCache> {
public:
    /// In the order in which they are shown.
    static constexpr const char* BattlePassTypes[] = {"battlepass", "battlepassweekly", "battlepassweeklylegacyserver"};

    void UpdateCache(const protos::GetActiveBattlePassesResponse& reply);

    /// Whether they must be fetched again. Having none stays true until somebody insists.
    bool IsExpired() const;
    /// Fetched, and there is none.
    bool IsBattlePassEmpty() const { return initialFetch && battlePasses.empty(); }

    /// Those of known types.
    std::vector<const MetagameBattlePass*> SortedBattlePasses() const;
    // Null when there is none
    const MetagameBattlePass* GetBattlePassById(int64_t id) const;
    const MetagameBattlePass* GetBattlePassByType(std::string_view type) const;
    int GetTotalAvailableClaimsCount(bool includePaintJob) const;

    // Nothing happens when the pass is gone

    void SetMilestonesClaimed(int64_t id, const BattlePassMilestonesByLane& milestones);
    /// Tells nobody: the screen that shows the purchase refreshes itself.
    void UnlockPremiumLane(int64_t id);
    /// Tells nobody: the match's experience follows.
    void SyncMissions(int64_t id, const Engine::OrderedMap<int, int>& scoresBySlot);
    void SyncExperience(int64_t id, int64_t xpDelta);

private:
    MetagameBattlePass* Find(int64_t id) { return const_cast<MetagameBattlePass*>(GetBattlePassById(id)); }

    std::vector<MetagameBattlePass> battlePasses;
    bool initialFetch = false;
};

}  // namespace Stratolance
