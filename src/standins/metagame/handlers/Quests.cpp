/*
 * Gives players daily quests, counts their progress, and pays out the quests and the chest that
 * their points fill. All state is in the quests message of the account's record: active quests,
 * completed ones from earlier days that are still unclaimed, and the chest. RenewQuests swaps the
 * active list when its day is over, CountMatchForQuests and CountPracticeForQuests raise scores
 * and push the changed quests to the game, and ClaimQuest turns a completed quest into rewards and
 * chest points. ClaimQuestChest then spends those points on a lootbox.
 */
#include "data/progress/QuestData.h"
#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "protocol/account_match/base.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Lootboxes.h"
#include "standins/metagame/MatchGoals.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

void AddQuest(Account& player, const std::string& templateId, const QuestOffer::Level& level, int target) {
    protos::Quest& quest = *player.record.mutable_quests()->add_active_quests();
    quest.set_player_id(player.Id());
    quest.set_quest_id(Engine::NewUuid());
    quest.set_template_id(templateId);
    quest.set_difficulty(level.difficulty);
    quest.set_target_score(target);
    // Also serves as the mark of the day: RenewQuests and CountMatchForQuests compare it to see
    // whether the list is still current.
    quest.set_expires_at(NextMidnight());
    Protocol::Set(*quest.mutable_parameters(), "count", std::to_string(target));
    quest.mutable_quest_rewards()->mutable_rewards()->set_soft(level.soft);
    quest.mutable_quest_rewards()->mutable_rewards()->set_hard(level.hard);
}

/// A quest for new players: to play the practice matches of the introduction.
constexpr const char* PracticeQuestId = "PlayPracticeMatches";
// Has to equal the number of steps that CountPracticeMatches looks for. With a higher number the
// quest could never be completed.
constexpr int PracticeMatches = 2;

/// Practice matches aren't reported to the server, but the steps of the introduction are.
int CountPracticeMatches(const Account& player) {
    const auto& steps = player.player.player_onboarding();
    // A step counts as soon as its key is stored, whatever its value is.
    return int(std::count_if(steps.begin(), steps.end(), [](auto& step) {
        return step.key() == "FirstBattleStep" || step.key() == "SecondBattleStep";
    }));
}

void AddPracticeQuest(Account& player, const QuestOffer::Level& easy) {
    AddQuest(player, PracticeQuestId, easy, PracticeMatches);
    // The last quest in the list is the one just added. It starts with the matches already played,
    // since the steps may have been stored before the quest existed.
    player.record.mutable_quests()->mutable_active_quests()->rbegin()->set_score(CountPracticeMatches(player));
}

/// Replaces the quests at midnight UTC. Quests that were completed but not claimed are kept.
void RenewQuests(const Request& request, Account& player) {
    const QuestOffer& offer = request.content.quests;
    protos::GetQuestsResponse& quests = *player.record.mutable_quests();
    // Creates the chest if there is none yet, even when the quests themselves stay, so that
    // replies contain it.
    quests.mutable_player_quest_chest();
    // Looking at the first quest is enough, because a list is filled in one go and its quests
    // expire together.
    if (!quests.active_quests().empty() && quests.active_quests(0).expires_at() == NextMidnight()) return;
    for (auto& quest : quests.active_quests()) {
        // Has to happen before the active list is cleared. Quests that weren't completed are
        // dropped with it.
        if (quest.score() >= quest.target_score() && !quest.claimed()) *quests.add_unclaimed_expired_quests() = quest;
    }
    // ClaimQuest only marks quests as claimed, so those from earlier days are removed here, at the
    // next renewal.
    EraseIf(*quests.mutable_unclaimed_expired_quests(), [](auto& quest) { return quest.claimed(); });
    quests.clear_active_quests();
    if (CountPracticeMatches(player) < PracticeMatches && !offer.levels.empty()) {
        AddPracticeQuest(player, offer.levels[0]);
    }
    // A copy, because shuffling changes the order and the offer is shared content.
    std::vector<QuestOffer::Kind> kinds = offer.kinds;
    Engine::World::Current().Randoms().Shuffle(kinds);
    // Each level takes the next shuffled kind, so no entry of kinds is used twice in a day. Three
    // levels and five kinds give at most three quests, besides the practice quest.
    for (size_t level = 0; level < std::min(offer.levels.size(), kinds.size()); ++level) {
        // The level is also the index of the target. A kind with two targets that lands on level 2
        // is skipped, and the day has one quest less.
        if (level >= kinds[level].targets.size()) continue;
        AddQuest(player, kinds[level].templateId, offer.levels[level], kinds[level].targets[level]);
    }
}

/// If the player hasn't claimed many quests of earlier days, sends the rewards of all of them to the inbox.
void SendUnclaimedQuests(const Request& request, Account& player) {
    constexpr int MostUnclaimed = 30;
    protos::GetQuestsResponse& quests = *player.record.mutable_quests();
    // Exactly 30 may stay. The size includes quests that were claimed since the last renewal,
    // which the loop below has to skip so that they aren't paid twice.
    if (quests.unclaimed_expired_quests_size() <= MostUnclaimed) return;
    protos::Rewards rewards;
    int points = quests.player_quest_chest().quest_points();
    for (auto& quest : quests.unclaimed_expired_quests()) {
        if (quest.claimed()) continue;
        AddRewards(quest.quest_rewards().rewards(), rewards);
        points += request.content.configs.Quests().GetQuestChestPointsByDifficulty(quest.difficulty());
    }
    // The message to the inbox carries only the rewards, so the points go straight into the chest,
    // as they would when claiming.
    quests.mutable_player_quest_chest()->set_quest_points(points);
    quests.clear_unclaimed_expired_quests();
    SendToInbox(player, "quests", "inboxQuestsText", rewards, 365 * Day);
}

protos::GetQuestsResponse GetQuests(Request& request, const protos::Response&) {
    // Comes first, because it can move quests into the list that SendUnclaimedQuests then checks.
    RenewQuests(request, request.Player());
    // Only here, because the game that asks gets the shorter list at once. It could still claim from an older one.
    SendUnclaimedQuests(request, request.Player());
    return request.Player().record.quests();
}

protos::ClaimQuestResponse ClaimQuest(Request& request, const protos::ClaimQuestArgs& args) {
    Account& player = request.Player();
    protos::GetQuestsResponse& quests = *player.record.mutable_quests();
    for (auto list : {quests.mutable_active_quests(), quests.mutable_unclaimed_expired_quests()}) {
        for (auto& quest : *list) {
            // A quest that is unknown, incomplete or already claimed is passed over and ends in
            // the refusal below, so a repeated request can't pay twice.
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
    // Price and quality both belong to the current cycle, so they are read before the count goes
    // up.
    const std::string quality = config.GetBoxQualityByCycleCount(chest.cycle_count()).Id();
    // Points beyond the price stay for the next chest: 130 points at a price of 100 leave 30.
    chest.set_quest_points(chest.quest_points() - price);
    chest.set_cycle_count(chest.cycle_count() + 1);
    protos::ClaimQuestChestResponse reply;
    *reply.mutable_rewards() = OpenLootbox(request.content, request.Player(), quality);
    *reply.mutable_player_quest_chest() = chest;
    return reply;
}

}  // namespace

void CountMatchForQuests(Request& request, Account& player, const protos::PlayerEndMatchResult& result, bool won,
                         Engine::DateTime called) {
    const auto& known = player.record.quests().active_quests();
    // The day on which the match was called decides, not the day of its report. A match called at
    // 23:59 and reported at 00:01 still counts for the old quests if they haven't been replaced.
    // If they have, RenewQuests returns early and the match counts for the new ones.
    if (known.empty() || known[0].expires_at() != (DayOf(called) + 1) * Day) RenewQuests(request, player);
    protos::PlayerQuestsProgressPushResponse progress;
    for (auto& quest : *player.record.mutable_quests()->mutable_active_quests()) {
        const int done = CountForQuest(quest.template_id(), result, won);
        // Progress stops at the target: a score of 4 plus 3 with a target of 5 gives 5. A
        // completed quest therefore doesn't change and isn't pushed again.
        const int score = std::min(quest.score() + done, quest.target_score());
        if (score == quest.score()) continue;
        quest.set_score(score);
        *progress.add_updated_quests() = quest;
    }
    if (progress.updated_quests_size() > 0) request.Push(player.Id(), "client.questsHandler.questsProgress", progress);
}

void CountPracticeForQuests(Request& request) {
    Account& player = request.Player();
    protos::PlayerQuestsProgressPushResponse progress;
    for (auto& quest : *player.record.mutable_quests()->mutable_active_quests()) {
        // The score is set to the total instead of being raised, because the game sends all steps
        // each time and would otherwise count them repeatedly.
        const int score = CountPracticeMatches(player);
        if (quest.template_id() != PracticeQuestId || quest.score() == score) continue;
        quest.set_score(score);
        *progress.add_updated_quests() = quest;
    }
    if (progress.updated_quests_size() > 0) request.Push(player.Id(), "client.questsHandler.questsProgress", progress);
}

void AddQuestTests(Routes& routes) {
    routes.Add(
        "questsCheatsHandler.resetPlayerQuests", +[](Request& request, const protos::Response& nothing) {
            // An empty list makes RenewQuests draw new quests on the same day. Completed quests
            // that are cleared here aren't kept for claiming.
            request.Player().record.mutable_quests()->clear_active_quests();
            return GetQuests(request, nothing);
        });
    routes.Add(
        "questsCheatsHandler.setQuestScore", +[](Request& request, const protos::SetQuestScoreArgs& args) {
            for (auto& quest : *request.Player().record.mutable_quests()->mutable_active_quests()) {
                // Unlike in a match, the score isn't limited to the target. An unknown id changes
                // nothing.
                if (quest.quest_id() == args.quest_id()) quest.set_score(args.score());
            }
            return GetQuests(request, {});
        });
}

void AddQuestRoutes(Routes& routes) {
    routes.Add("questsHandler.getQuests", GetQuests);
    routes.Add("questsHandler.claimQuest", ClaimQuest);
    routes.Add("questsHandler.claimQuestChest", ClaimQuestChest);
}

}  // namespace Stratolance::Local
