#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/RemoteConfigurableData.h"
#include "data/items/LootboxQuality.h"

namespace Stratolance {

/// Claimed quests fill a chest with points; once it is full and opened, the next of the cycle takes its place.
struct QuestChestConfig {
    /// Qualities of lootboxes.
    std::vector<std::string> cycle;
    /// By difficulty.
    Engine::OrderedMap<std::string, int> pointsPerQuest;
    /// By quality, as the cycle writes it.
    Engine::OrderedMap<std::string, int> pointsToOpen;

    void Describe(Engine::Fields& fields) {
        fields("Cycle", cycle)("PointsPerQuest", pointsPerQuest)("PointsToOpen", pointsToOpen);
    }
};

struct QuestTemplate {
    Engine::OrderedMap<std::string, std::string> metadata;

    void Describe(Engine::Fields& fields) { fields("metadata", metadata); }
    /// Of the quest's text; empty when there is none.
    std::string LocalizationKey() const;
};

struct QuestConfig {
    QuestChestConfig questChest;
    Engine::OrderedMap<std::string, QuestTemplate> templates;
    void Describe(Engine::Fields& fields) { fields("QuestChest", questChest)("Templates", templates); }
};

/// Texts of quests, and the chest that they fill. The quests themselves come from the server.
class QuestData : public RemoteConfigurableData<QuestConfig> {
public:
    QuestData();

    /// An empty one for an unknown id.
    QuestTemplate GetTemplateById(std::string_view templateId) const;
    /// 0 for an unknown difficulty.
    int GetQuestChestPointsByDifficulty(std::string_view difficulty) const;

    // Of the chest that follows after so many opened ones
    int GetPointsToOpenByCycleCount(int cycleCount) const;
    /// Throws std::invalid_argument for an unknown quality.
    LootboxQuality GetBoxQualityByCycleCount(int cycleCount) const;

protected:
    void Repair(QuestConfig& config) const override;

private:
    const std::string& ChestQuality(int cycleCount) const;
};

}  // namespace Stratolance
