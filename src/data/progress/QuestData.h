#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/RemoteConfigurableData.h"
#include "data/items/LootboxQuality.h"

namespace Stratolance {

/// Configuration of the quest chests, which fill with the points of claimed quests. When a chest has been opened, the
/// next one in the cycle replaces it.
struct QuestChestConfig {
    /// Lootbox qualities of the chests, in the order in which players get them.
    std::vector<std::string> cycle;
    /// Points for a claimed quest, by difficulty.
    Engine::OrderedMap<std::string, int> pointsPerQuest;
    /// Points that are needed to open a chest, by quality.
    Engine::OrderedMap<std::string, int> pointsToOpen;

    void Describe(Engine::Fields& fields) {
        fields("Cycle", cycle)("PointsPerQuest", pointsPerQuest)("PointsToOpen", pointsToOpen);
    }
};

struct QuestTemplate {
    Engine::OrderedMap<std::string, std::string> metadata;

    void Describe(Engine::Fields& fields) { fields("metadata", metadata); }
    /// Localization key of the quest's text. Empty if it has none.
    std::string LocalizationKey() const;
};

struct QuestConfig {
    QuestChestConfig questChest;
    Engine::OrderedMap<std::string, QuestTemplate> templates;
    void Describe(Engine::Fields& fields) { fields("QuestChest", questChest)("Templates", templates); }
};

/// Configuration of the quests' texts and of the quest chests. MetagameQuestsRequestor fetches the player's quests.
class QuestData : public RemoteConfigurableData<QuestConfig> {
public:
    QuestData();

    /// Returns an empty template if the id is unknown.
    QuestTemplate GetTemplateById(std::string_view templateId) const;
    /// Returns 0 if the difficulty is unknown.
    int GetQuestChestPointsByDifficulty(std::string_view difficulty) const;

    // These functions take the number of chests that the player has opened, and describe the next one.
    int GetPointsToOpenByCycleCount(int cycleCount) const;
    /// Throws std::invalid_argument if the configured quality is unknown.
    LootboxQuality GetBoxQualityByCycleCount(int cycleCount) const;

protected:
    void Repair(QuestConfig& config) const override;

private:
    const std::string& ChestQuality(int cycleCount) const;
};

}  // namespace Stratolance
