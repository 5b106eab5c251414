#include "data/progress/QuestData.h"
#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "protocol/account_match/base.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Lootboxes.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

constexpr int64_t Day = 24 * 3600;

struct QuestKind {
    const char* templateId;
    int easy, medium, hard;
    int (*count)(const protos::PlayerEndMatchResult& result, bool won);
};
constexpr QuestKind QuestKinds[] = {
    {"kill_jets", 5, 15, 30, [](auto& result, bool) { return result.kills(); }},
    {"destroy_ship_parts", 4, 10, 25, [](auto& result, bool) { return result.targets(); }},
    {"win_matches", 1, 3, 6, [](auto&, bool won) { return won ? 1 : 0; }},
    {"play_matches", 2, 5, 10, [](auto&, bool) { return 1; }},
    {"assist_kills", 3, 8, 16, [](auto& result, bool) { return result.assists(); }},
    {"use_countermeasures", 3, 8, 16, [](auto& result, bool) { return result.evades_with_countermeasure(); }},
};

void AddQuest(Account& player, const char* templateId, const char* difficulty, int target, int64_t soft, int64_t hard) {
    protos::Quest& quest = *player.record.mutable_quests()->add_active_quests();
    quest.set_player_id(player.Id());
    quest.set_quest_id(Engine::NewUuid());
    quest.set_template_id(templateId);
    quest.set_difficulty(difficulty);
    quest.set_target_score(target);
    quest.set_expires_at((UnixNow() / Day + 1) * Day);
    Protocol::Set(*quest.mutable_parameters(), "count", std::to_string(target));
    quest.mutable_quest_rewards()->mutable_rewards()->set_soft(soft);
    quest.mutable_quest_rewards()->mutable_rewards()->set_hard(hard);
}

/// Newcomers have it until they claim it.
constexpr const char* PracticeQuestId = "PlayPracticeMatches";
constexpr int PracticeMatches = 2;

/// Matches against bots aren't reported, but the steps of the introduction are.
int CountPracticeMatches(const Account& player) {
    const auto& steps = player.player.player_onboarding();
    return int(std::count_if(steps.begin(), steps.end(), [](auto& step) {
        return step.key() == "FirstBattleStep" || step.key() == "SecondBattleStep";
    }));
}

void AddPracticeQuest(Account& player) {
    AddQuest(player, PracticeQuestId, "easy", PracticeMatches, 400, 0);
    player.record.mutable_quests()->mutable_active_quests()->rbegin()->set_score(CountPracticeMatches(player));
}

/// New ones every day, by UTC. What was done but not claimed stays.
void RenewQuests(Account& player) {
    protos::GetQuestsResponse& quests = *player.record.mutable_quests();
    quests.mutable_player_quest_chest();
    if (!quests.active_quests().empty() && quests.active_quests(0).expires_at() > UnixNow()) return;
    for (auto& quest : quests.active_quests()) {
        if (quest.score() >= quest.target_score() && !quest.claimed()) *quests.add_unclaimed_expired_quests() = quest;
    }
    EraseIf(*quests.mutable_unclaimed_expired_quests(), [](auto& quest) { return quest.claimed(); });
    quests.clear_active_quests();
    if (CountPracticeMatches(player) < PracticeMatches) AddPracticeQuest(player);
    std::vector<const QuestKind*> kinds;
    for (auto& kind : QuestKinds) kinds.push_back(&kind);
    Engine::World::Current().Randoms().Shuffle(kinds);
    AddQuest(player, kinds[0]->templateId, "easy", kinds[0]->easy, 400, 0);
    AddQuest(player, kinds[1]->templateId, "medium", kinds[1]->medium, 900, 5);
    AddQuest(player, kinds[2]->templateId, "hard", kinds[2]->hard, 2000, 15);
}

protos::GetQuestsResponse GetQuests(Request& request, const protos::Response&) {
    RenewQuests(request.Player());
    return request.Player().record.quests();
}

protos::ClaimQuestResponse ClaimQuest(Request& request, const protos::ClaimQuestArgs& args) {
    Account& player = request.Player();
    protos::GetQuestsResponse& quests = *player.record.mutable_quests();
    for (auto list : {quests.mutable_active_quests(), quests.mutable_unclaimed_expired_quests()}) {
        for (auto& quest : *list) {
            if (quest.quest_id() != args.quest_id() || quest.claimed() || quest.score() < quest.target_score())
                continue;
            quest.set_claimed(true);
            player.Grant(quest.quest_rewards().rewards());
            protos::PlayerQuestChest& chest = *quests.mutable_player_quest_chest();
            chest.set_quest_points(
                chest.quest_points() +
                request.content.configs.Quests().GetQuestChestPointsByDifficulty(quest.difficulty()));
            return {};
        }
    }
    throw Refusal(Codes::BadRequest, "There is nothing to claim for quest " + args.quest_id());
}

protos::ClaimQuestChestResponse ClaimQuestChest(Request& request, const protos::Response&) {
    const QuestData& config = request.content.configs.Quests();
    protos::PlayerQuestChest& chest = *request.Player().record.mutable_quests()->mutable_player_quest_chest();
    const int price = config.GetPointsToOpenByCycleCount(chest.cycle_count());
    if (chest.quest_points() < price) throw Refusal(Codes::BadRequest, "The quest chest is not full");
    const std::string quality = config.GetBoxQualityByCycleCount(chest.cycle_count()).Id();
    chest.set_quest_points(chest.quest_points() - price);
    chest.set_cycle_count(chest.cycle_count() + 1);
    protos::ClaimQuestChestResponse reply;
    *reply.mutable_rewards() = OpenLootbox(request.content, request.Player(), quality);
    *reply.mutable_player_quest_chest() = chest;
    return reply;
}

}  // namespace

void CountMatchForQuests(Request& request, Account& player, const protos::PlayerEndMatchResult& result, bool won) {
    RenewQuests(player);
    protos::PlayerQuestsProgressPushResponse progress;
    for (auto& quest : *player.record.mutable_quests()->mutable_active_quests()) {
        for (auto& kind : QuestKinds) {
            if (quest.template_id() != kind.templateId) continue;
            const int score = std::min(quest.score() + kind.count(result, won), quest.target_score());
            if (score == quest.score()) continue;
            quest.set_score(score);
            *progress.add_updated_quests() = quest;
        }
    }
    if (progress.updated_quests_size() > 0) request.Push(player.Id(), "client.questsHandler.questsProgress", progress);
}

void CountPracticeForQuests(Request& request) {
    Account& player = request.Player();
    protos::PlayerQuestsProgressPushResponse progress;
    for (auto& quest : *player.record.mutable_quests()->mutable_active_quests()) {
        const int score = CountPracticeMatches(player);
        if (quest.template_id() != PracticeQuestId || quest.score() == score) continue;
        quest.set_score(score);
        *progress.add_updated_quests() = quest;
    }
    if (progress.updated_quests_size() > 0) request.Push(player.Id(), "client.questsHandler.questsProgress", progress);
}

void AddQuestRoutes(Routes& routes) {
    routes.Add("questsHandler.getQuests", GetQuests);
    routes.Add("questsHandler.claimQuest", ClaimQuest);
    routes.Add("questsHandler.claimQuestChest", ClaimQuestChest);
}

}  // namespace Stratolance::Local
