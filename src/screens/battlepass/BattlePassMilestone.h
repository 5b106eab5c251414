#pragma once

#include <functional>

#include "engine/ui/RecyclingList.h"
#include "metagame/battlepass/MetagameBattlePass.h"
#include "screens/battlepass/BattlePassOfferItem.h"

namespace Stratolance {

class GameCollections;
class RemoteConfigCollection;

/// One milestone of a battle pass: its level on the way through the season, and the rewards of both lanes.
class BattlePassMilestone final : public Engine::RecyclingListCell {
public:
    static constexpr float Width = 250;

    /// With the milestone's index.
    using LaneClaimHandler = std::function<void(int milestone, int lane)>;

    void Setup(const MetagameMilestone& milestone, const MetagameBattlePass& pass, const GameCollections& collections,
               const RemoteConfigCollection& configs, LaneClaimHandler onMilestoneLaneClaimClick);
    /// The card of the lane that tells its state; null when the lane gives nothing.
    BattlePassOfferItem* OfferItem(int lane) const;

    void Describe(Engine::Fields& fields) override;

private:
    void LoadLaneAchievements(const MetagameBattlePassAchievement& achievement, const MetagameMilestone& milestone,
                              const MetagameBattlePass& pass, const std::vector<BattlePassOfferContent>& contents,
                              const LaneClaimHandler& onClaimClick);

    Engine::Ref<Engine::Text> LabelLevel;
    /// The part of the way that the player has covered.
    Engine::Ref<Engine::Image> trackFill, levelReachedPanel, levelNextPanel;
    Engine::Ref<Engine::RectTransform> freeLane, premiumLane;
    Engine::Ref<BattlePassOfferItem> itemPrefab;

    Engine::Ref<BattlePassOfferItem> freeBattlePassOfferItem, premiumBattlePassOfferItem;
    Engine::Subscriptions clicks;
};

/// All that a lane gives, in the order in which it is shown. What the game doesn't know is left out; a
/// lane with nothing else has a gift.
std::vector<BattlePassOfferContent> DescribeBattlePassRewards(const MetagameBattlePassAchievement& achievement,
                                                              const GameCollections& collections,
                                                              const RemoteConfigCollection& configs);

}  // namespace Stratolance
