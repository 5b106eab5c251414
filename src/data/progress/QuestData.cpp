/*
 * Answers lookups about quests and the repeating cycle of quest chests. The number of opened
 * chests selects a quality in the cycle, and that quality leads to the points and the lootbox. The
 * constructor and Repair both make sure that the cycle has an entry with points, which these
 * lookups rely on.
 */
#include "data/progress/QuestData.h"

#include <algorithm>

#include "libs/logging/Logger.h"

namespace Stratolance {

/// Sets a single chest that can never be opened. Used if no chests are configured.
static void CloseChest(QuestChestConfig& chest) {
    chest.cycle = {"Bronze"};
    chest.pointsToOpen["Bronze"] = INT32_MAX;
}

QuestData::QuestData() {
    CloseChest(MutableConfig().questChest);
}

std::string QuestTemplate::LocalizationKey() const {
    const std::string* key = metadata.Find("localizationKey");
    return key ? *key : "";
}

QuestTemplate QuestData::GetTemplateById(std::string_view templateId) const {
    const QuestTemplate* found = RemoteConfig().templates.Find(templateId);
    return found ? *found : QuestTemplate();
}

int QuestData::GetQuestChestPointsByDifficulty(std::string_view difficulty) const {
    const int* points = RemoteConfig().questChest.pointsPerQuest.Find(difficulty);
    return points ? *points : 0;
}

const std::string& QuestData::ChestQuality(int cycleCount) const {
    auto& cycle = RemoteConfig().questChest.cycle;
    // The cycle repeats: with three qualities, 4 opened chests give 4 % 3 = 1, the second quality.
    // Negative counts act as 0.
    return cycle.at(size_t(std::max(cycleCount, 0)) % std::max<size_t>(cycle.size(), 1));
}

int QuestData::GetPointsToOpenByCycleCount(int cycleCount) const {
    // Throws if the quality has no points, which is why Repair removes such qualities from the
    // cycle.
    return RemoteConfig().questChest.pointsToOpen.at(ChestQuality(cycleCount));
}
LootboxQuality QuestData::GetBoxQualityByCycleCount(int cycleCount) const {
    return LootboxQuality::FromString(ChestQuality(cycleCount));
}

void QuestData::Repair(QuestConfig& config) const {
    QuestChestConfig& chest = config.questChest;
    std::erase_if(chest.cycle, [&](const std::string& quality) {
        if (chest.pointsToOpen.Find(quality)) return false;
        Logger::LogError("Quest chest {0} is ignored, because PointsToOpen doesn't contain it", quality);
        return true;
    });
    if (!chest.cycle.empty()) return;
    Logger::LogError("No valid quest chests are configured. Players see one that never opens");
    // This also replaces points that were configured for Bronze.
    CloseChest(chest);
}

}  // namespace Stratolance
