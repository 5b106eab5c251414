/*
 * Holds the player's quests and quest chest state as the server last sent them, plus claims made
 * locally that the server may not know yet. A full answer rebuilds the list and carries those
 * claims over, while progress and chest messages change the stored values in place. Local claims
 * and rebuilds share one helper that adds a quest's points once. Observers are notified after the
 * changes.
 */
#include "metagame/quests/MetagameQuestsCache.h"

#include <algorithm>

#include "core/preferences/EnvPlayerPrefs.h"
#include "data/RemoteConfigCollection.h"
#include "data/Services.h"
#include "data/progress/QuestData.h"
#include "engine/base/Text.h"
#include "libs/clock/AppDateTime.h"
#include "protocol/economy/quest.pb.h"

namespace Stratolance {

MetagameQuest::MetagameQuest(const protos::Quest& message)
    : id(message.quest_id()),
      templateId(message.template_id()),
      score(message.score()),
      targetScore(message.target_score()),
      difficulty(message.difficulty()),
      isClaimed(message.claimed()),
      expiresAt(Engine::DateTime::FromUnixSeconds(message.expires_at())),
      rewards(Reward::BuildReward(message.quest_rewards().rewards())) {
    // If a key occurs twice, its last value is kept.
    for (auto& parameter : message.parameters()) parameters[parameter.key()] = parameter.value();
}

std::string MetagameQuest::GetLocalizedName(std::string_view localizationKey) const {
    std::string text = Services::GetLocalizedString(localizationKey);
    for (auto& [name, value] : parameters) {
        std::string shown = value;
        // This value is an id, not a text. The id "x" is looked up as "consumableName_x" and shown
        // in lower case.
        if (name == "consumableID") {
            shown = Services::GetLocalizedStringWithPreprocessing("consumableName_" + value,
                                                                  Dravo::LocalizationPreprocess::AllLowerCase);
        }
        // A parameter "count" with the value "3" turns "__count__" into "3".
        text = Engine::Replace(text, "__" + name + "__", shown);
    }
    return text;
}

void MetagameQuestsCache::UpdateCache(const protos::GetQuestsResponse& reply) {
    const std::vector<MetagameQuest> before = std::exchange(quests, {});
    for (auto* list : {&reply.unclaimed_expired_quests(), &reply.active_quests()}) {
        for (auto& message : *list) quests.emplace_back(message);
    }
    // If there are no current quests, fetch them again soon.
    nextRefreshAt = AppDateTime::UtcNow().AddMinutes(1);
    // The quest that expires last sets the time: with quests ending at 10:00 and 12:00, the next
    // fetch is due at 12:00. If 12:00 has passed as well, the one minute from above stays.
    auto latest =
        std::max_element(quests.begin(), quests.end(), [](auto& a, auto& b) { return a.expiresAt < b.expiresAt; });
    if (latest != quests.end() && latest->expiresAt > AppDateTime::UtcNow()) nextRefreshAt = latest->expiresAt;
    if (reply.has_player_quest_chest()) UpdateQuestChest(reply.player_quest_chest());
    // The server may have sent the answer before it received the last claims.
    const int points = questPoints;
    for (auto& quest : before) {
        // A quest that expires at another time is a new one, even if the server uses the id again.
        const MetagameQuest* received = GetById(quest.id);
        // Suppose the answer says 20 points and shows a claimed quest worth 10 as unclaimed:
        // marking it again gives 30. If the answer already has the claim, MarkAsClaimed adds
        // nothing.
        if (quest.isClaimed && received && received->expiresAt == quest.expiresAt) MarkAsClaimed(quest.id);
    }
    // the points were already added when the quests were claimed
    if (!reply.has_player_quest_chest()) questPoints = points;
    NotifyObservers();
}

bool MetagameQuestsCache::MarkAsClaimed(std::string_view questId) {
    const auto quest = std::ranges::find(quests, questId, &MetagameQuest::id);
    // The exchange sets the flag and returns its old value, so a second claim of the same quest
    // can't add points again.
    if (quest == quests.end() || std::exchange(quest->isClaimed, true)) return false;
    questPoints += configs.Quests().GetQuestChestPointsByDifficulty(quest->difficulty);
    return true;
}

void MetagameQuestsCache::UpdateQuestsProgress(const protos::PlayerQuestsProgressPushResponse& push) {
    for (auto& update : push.updated_quests()) {
        for (MetagameQuest& quest : quests) {
            if (quest.id == update.quest_id()) quest.score = update.score();
        }
    }
    NotifyObservers();
}

void MetagameQuestsCache::UpdateQuestChest(const protos::PlayerQuestChest& message) {
    // This replaces the points instead of adding to them, so UpdateCache must call it before it
    // marks claims again.
    questPoints = message.quest_points();
    questChestCycleCount = message.cycle_count();
    NotifyObservers();
}

const MetagameQuest* MetagameQuestsCache::GetById(std::string_view id) const {
    auto found = std::find_if(quests.begin(), quests.end(), [&](auto& quest) { return quest.id == id; });
    // The pointer leads into the list and is invalid once UpdateCache has rebuilt it, so don't
    // store it.
    return found == quests.end() ? nullptr : &*found;
}
bool MetagameQuestsCache::PlayerHasTutorialQuest() const {
    // Claimed and expired quests count too, as long as they are in the list.
    return std::any_of(quests.begin(), quests.end(),
                       [](auto& quest) { return quest.templateId == TutorialQuestTemplateId; });
}

void MetagameQuestsCache::SetQuestAsClaimed(std::string_view questId) {
    if (!MarkAsClaimed(questId)) return;
    // Handlers already see the quest as claimed and its points added.
    OnQuestClaimed();
    NotifyObservers();
}

bool MetagameQuestsCache::CanOpenQuestChest() const {
    return questPoints >= configs.Quests().GetPointsToOpenByCycleCount(questChestCycleCount);
}

void MetagameQuestsCache::SetLastTimeSeenQuests() {
    EnvPlayerPrefs::QuestLastDateSeen = AppDateTime::UtcNow().ToUnixSeconds();
    NotifyObservers();
}

}  // namespace Stratolance
