#pragma once

#include <functional>

#include "engine/ui/RecyclingList.h"
#include "metagame/battlepass/MetagameBattlePass.h"
#include "screens/battlepass/BattlePassOfferItem.h"

namespace Stratolance {

class GameCollections;
class RemoteConfigCollection;

/// One milestone of a battle pass: its level, and its rewards in two lanes. The free lane is for all players, the
/// premium lane for those who have bought it.
class BattlePassMilestone final : public Engine::RecyclingListCell {
public:
    static constexpr float Width = 250;

    /// Called with the milestone's index and the lane.
    using LaneClaimHandler = std::function<void(int milestone, int lane)>;

    void Setup(const MetagameMilestone& milestone, const MetagameBattlePass& pass, const GameCollections& collections,
               const RemoteConfigCollection& configs, LaneClaimHandler onMilestoneLaneClaimClick);
    /// Returns the card that shows whether the lane's reward is claimed. Null if the lane has no reward at this
    /// milestone.
    BattlePassOfferItem* OfferItem(int lane) const;

    void Describe(Engine::Fields& fields) override;

private:
    void LoadLaneAchievements(const MetagameBattlePassAchievement& achievement, const MetagameMilestone& milestone,
                              const MetagameBattlePass& pass, const std::vector<BattlePassOfferContent>& contents,
                              const LaneClaimHandler& onClaimClick);

    Engine::Ref<Engine::Text> LabelLevel;
    /// trackFill is the part of the track through this milestone that the player has covered.
    Engine::Ref<Engine::Image> trackFill, levelReachedPanel, levelNextPanel;
    Engine::Ref<Engine::RectTransform> freeLane, premiumLane;
    Engine::Ref<BattlePassOfferItem> itemPrefab;

    Engine::Ref<BattlePassOfferItem> freeBattlePassOfferItem, premiumBattlePassOfferItem;
    Engine::Subscriptions clicks;
};

/// Returns one card for each reward of a lane, in display order. Leaves out rewards that this version of the game
/// doesn't know. If it knows none of them, returns a single card with a picture of a gift.
std::vector<BattlePassOfferContent> DescribeBattlePassRewards(const MetagameBattlePassAchievement& achievement,
                                                              const GameCollections& collections,
                                                              const RemoteConfigCollection& configs);

}  // namespace Stratolance
