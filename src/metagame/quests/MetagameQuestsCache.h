#pragma once

#include <string>
#include <vector>

#include "data/economy/Reward.h"
#include "engine/base/Time.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class GetQuestsResponse;
class PlayerQuestChest;
class PlayerQuestsProgressPushResponse;
class Quest;
}  // namespace protos

namespace Stratolance {

class RemoteConfigCollection;

struct MetagameQuest {
    std::string id;
    /// Id of the quest's template in the configuration, which has its text.
    std::string templateId;
    int score = 0, targetScore = 0;
    std::string difficulty;
    bool isClaimed = false;
    Engine::DateTime expiresAt;
    Reward rewards;
    /// Values for the placeholders in the quest's text.
    Engine::OrderedMap<std::string, std::string> parameters;

    explicit MetagameQuest(const protos::Quest& message);

    bool IsComplete() const { return score >= targetScore; }
    std::string GetLocalizedName(std::string_view localizationKey) const;
};

/// The player's quests, and the quest chest, which fills with the points of claimed quests.
class MetagameQuestsCache final : public MetagameCache<MetagameQuestsCache> {
public:
    static constexpr const char* TutorialQuestTemplateId = "PlayPracticeMatches";

    explicit MetagameQuestsCache(const RemoteConfigCollection& configs) : configs(configs) {}

    /// Raised immediately when a quest has been claimed. The cache's observers are only called in a later frame.
    Engine::Event<> OnQuestClaimed;

    void UpdateCache(const protos::GetQuestsResponse& reply);
    void UpdateQuestsProgress(const protos::PlayerQuestsProgressPushResponse& push);
    void UpdateQuestChest(const protos::PlayerQuestChest& message);

    const std::vector<MetagameQuest>& Quests() const { return quests; }
    /// Null if there is no such quest.
    const MetagameQuest* GetById(std::string_view id) const;
    bool PlayerHasTutorialQuest() const;
    /// Time at which new quests become available. DateTime() before the first fetch.
    Engine::DateTime RefreshesAt() const { return nextRefreshAt; }
    void SetQuestAsClaimed(std::string_view questId);

    int QuestPoints() const { return questPoints; }
    /// Number of quest chests that the player has opened.
    int QuestChestCycleCount() const { return questChestCycleCount; }
    bool CanOpenQuestChest() const;

    /// Marks all quests as seen.
    void SetLastTimeSeenQuests();

private:
    /// Marks a quest as claimed and adds its points. Returns false if it was already claimed.
    bool MarkAsClaimed(std::string_view questId);

    const RemoteConfigCollection& configs;
    std::vector<MetagameQuest> quests;
    Engine::DateTime nextRefreshAt;
    int questPoints = 0, questChestCycleCount = 0;
};

}  // namespace Stratolance
