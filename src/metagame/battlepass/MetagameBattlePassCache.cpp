/*
 * Holds the passes of the last fetch and applies local changes to them by id. UpdateCache replaces
 * the whole list, while the functions at the end change a single pass in place. Observers hear of
 * a new list, of claims and of completed milestones, but not of a change that only moves a score
 * or some experience.
 */
#include "metagame/battlepass/MetagameBattlePassCache.h"

#include <algorithm>

#include "protocol/economy/battle_pass.pb.h"

namespace Stratolance {

void MetagameBattlePassCache::UpdateCache(const protos::GetActiveBattlePassesResponse& reply) {
    initialFetch = true;
    // Destroys the old passes, so a pointer that a getter returned earlier must not be used after
    // an update.
    battlePasses.clear();
    for (auto& message : reply.battle_passes()) battlePasses.emplace_back(message);
    NotifyObservers();
}

bool MetagameBattlePassCache::IsExpired() const {
    // Before the first fetch, the list is empty and HasExpiredPass returns false, so the flag has
    // to be checked as well.
    return !initialFetch || HasExpiredPass();
}
bool MetagameBattlePassCache::HasExpiredPass() const {
    return std::ranges::any_of(battlePasses, &MetagameBattlePass::IsExpired);
}

std::vector<const MetagameBattlePass*> MetagameBattlePassCache::SortedBattlePasses() const {
    std::vector<const MetagameBattlePass*> sorted;
    for (const std::string_view type : BattlePassTypes) {
        if (auto pass = GetBattlePassByType(type)) sorted.push_back(pass);
    }
    return sorted;
}
const MetagameBattlePass* MetagameBattlePassCache::GetBattlePassById(int64_t id) const {
    auto found = std::ranges::find(battlePasses, id, &MetagameBattlePass::id);
    return found == battlePasses.end() ? nullptr : &*found;
}
const MetagameBattlePass* MetagameBattlePassCache::GetBattlePassByType(std::string_view type) const {
    auto found = std::ranges::find(battlePasses, type, &MetagameBattlePass::type);
    return found == battlePasses.end() ? nullptr : &*found;
}
int MetagameBattlePassCache::GetTotalAvailableClaimsCount(bool includePaintJob) const {
    int count = 0;
    for (auto& pass : battlePasses) count += pass.GetAvailableClaimsCount(includePaintJob);
    return count;
}

void MetagameBattlePassCache::SetMilestonesClaimed(int64_t id, const BattlePassMilestonesByLane& milestones) {
    MetagameBattlePass* pass = Find(id);
    if (!pass) return;
    for (auto& [lane, indices] : milestones) {
        for (int index : indices) {
            // The index serves as a position in the sorted list. One outside the list is skipped,
            // and the others are still marked.
            if (index >= 0 && size_t(index) < pass->milestones.size()) pass->milestones[size_t(index)].SetClaimed(lane);
        }
    }
    // Notifies once, after all lanes are marked.
    NotifyObservers();
}
void MetagameBattlePassCache::UnlockPremiumLane(int64_t id) {
    if (auto pass = Find(id)) pass->paidForPremium = true;
}
void MetagameBattlePassCache::SyncMissions(int64_t id, const Engine::OrderedMap<int, int>& scoresBySlot) {
    if (auto pass = Find(id)) pass->SyncMissions(scoresBySlot);
}
void MetagameBattlePassCache::SyncExperience(int64_t id, int64_t xpDelta) {
    MetagameBattlePass* pass = Find(id);
    if (pass && pass->SyncExperience(xpDelta)) NotifyObservers();
}

}  // namespace Stratolance
