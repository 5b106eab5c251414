#include "standins/metagame/NameCheck.h"

#include <set>

#include "data/economy/CurrenciesData.h"
#include "data/economy/StoreItems.h"
#include "data/events/ArmsRaceData.h"
#include "data/progress/QuestData.h"
#include "engine/world/World.h"
#include "standins/metagame/ServerContent.h"

namespace Stratolance::Local {
namespace {

class NameCheck {
public:
    NameCheck(const ServerContent& content, const ContentConfiguration& files) : content(content), files(files) {}

    void CheckQuests() {
        const QuestData& quests = content.configs.Quests();
        for (const QuestOffer::Kind& kind : content.quests.kinds) {
            if (!quests.GetTemplateById(kind.templateId).LocalizationKey().empty()) continue;
            Warn("server/quests", {kind.templateId}, "Quests.Templates has no text for the quest " + kind.templateId);
        }
        for (const QuestOffer::Level& level : content.quests.levels) {
            if (quests.GetQuestChestPointsByDifficulty(level.difficulty) > 0) continue;
            Warn("server/quests", {level.difficulty},
                 "Quests.QuestChest.PointsPerQuest has no points for the difficulty " + level.difficulty);
        }
    }

    void CheckArmsRace() {
        const KnownNames actions(std::begin(ScoreActionDisplayOrder), std::end(ScoreActionDisplayOrder));
        for (auto& race : content.armsRace.arms_race_outer_events()) {
            for (auto& divider : race.action_score_divider()) Require("server/arms-race", divider.key(), actions);
            for (auto& milestone : race.outer_event_milestone_rewards()) CheckRaceRewards(milestone.rewards());
            for (auto& place : race.ostrel_rewards()) CheckRaceRewards(place.value().rewards());
            for (auto& event : race.arms_race_inner_events()) {
                for (auto& action : event.score_actions()) Require("server/arms-race", action.key(), actions);
                for (auto& milestone : event.milestone_rewards()) CheckRaceRewards(milestone.rewards());
            }
        }
    }

    void CheckConquest() {
        const auto checkItems = [&](const protos::Rewards& rewards) {
            for (auto& item : rewards.consumables()) CheckItem("server/conquest", item.key());
        };
        for (auto& tower : content.conquest.towers()) {
            checkItems(tower.value().configs().showcase_items());
            for (auto& territory : tower.value().configs().territories()) {
                Require("server/conquest", territory.type(), {"common", "jackpot", "superjackpot"});
                checkItems(territory.territory_reward());
            }
        }
    }

    void CheckStore() {
        KnownNames types = StoreDeliveredItem::TypeNames();
        std::erase(types, "currency");  // products list currencies apart from items
        for (auto& product : content.store.products()) {
            for (auto& item : product.content().items()) Require("server/store", item.type(), types);
        }
    }

    void CheckRewards() {
        for (const BattlePassOffer& pass : content.battlePasses) {
            for (auto* rewards : {&pass.free, &pass.premium}) {
                for (const SimpleRewardOffer& reward : *rewards) CheckReward("server/battle-passes", reward);
            }
        }
        for (const ContractOffer& contract : content.contracts) CheckReward("server/contracts", contract.item);
        for (const std::string& item : content.conquestCards.items) CheckItem("server/conquest-cards", item);
        for (const FreeItemOffer& gift : content.freeItems) {
            if (gift.type != CurrencyType::Soft && gift.type != CurrencyType::Hard) {
                CheckItem("server/free-items", gift.type);
            }
        }
        for (auto& item : content.newPlayer.consumables()) CheckItem("server/new-player", item.item_id());
        for (auto& track : content.rewardTracks) {
            for (auto& [number, day] : track.rewardsPerDay) CheckDay(day);
        }
    }

    /// Letters can't be corrected once players have them, so all mistakes are errors.
    void CheckLetters() const {
        std::set<std::string> ids;
        for (const LetterOffer& letter : content.letters) {
            const auto require = [&](bool isFine, const std::vector<std::string>& names, const std::string& problem) {
                if (!isFine) throw files.MistakeIn("server/letters", names, problem);
            };
            require(!letter.id.empty(), {letter.title}, "A letter needs an id");
            require(ids.insert(letter.id).second, {letter.id, letter.title},
                    "There is another letter with the id " + letter.id + ", and players get only one of them");
            require(letter.until != Engine::DateTime(), {letter.id},
                    "A letter needs \"until\", the day on which it disappears");
            for (const SimpleRewardOffer& reward : letter.rewards) {
                std::vector<std::string> names{reward.type, reward.category};
                std::erase(names, "");
                const bool isCounted = reward.type != "paintJob";
                require(!isCounted || reward.amount > 0, names, "A reward needs an amount of at least 1");
                require(reward.AsRewards().ByteSizeLong() > 0, names,
                        "Letters contain only rewards of the types currency, consumable and paintJob");
                require(Exists(reward), names, "There is no " + reward.type + " " + reward.category);
            }
        }
    }

    void LogWarnings() const {
        for (const std::string& warning : warnings) Engine::Log(Engine::LogLevel::Warning, "[LocalServer] " + warning);
    }

private:
    void Require(const char* table, const std::string& name, const KnownNames& known) const {
        if (name.empty() || std::ranges::find(known, name) != known.end()) return;
        throw files.MistakeIn(table, {name}, UnknownName(name, known));
    }
    void Warn(const char* table, const std::vector<std::string>& names, const std::string& problem) {
        warnings.insert(files.MistakeIn(table, names, problem).what());
    }

    void CheckRaceRewards(const auto& rewards) {
        for (const protos::RewardConfig& reward : rewards) {
            Require("server/arms-race", reward.type(), ArmsRaceReward::Types());
            if (reward.type() == ArmsRaceReward::milestoneScoreType) continue;
            CheckReward("server/arms-race", SimpleRewardOffer::Of(reward));
        }
    }
    void CheckDay(const Harrowen::DailyLoginRewards::DailyLoginRewardsConfig::Day& day) {
        using ItemFacts = Harrowen::DailyLoginRewards::DailyLoginRewardsConfig::ItemFacts;
        constexpr const char* Table = "daily-login-rewards";
        for (auto& [name, amount] : day.currencies) CheckReward(Table, {"currency", name, int(amount)});
        for (auto& item : day.items) {
            const auto facts = Engine::FromJson<ItemFacts>(item.metadata);
            if (!item.id.empty()) CheckReward(Table, {facts.type, item.id, facts.amount});
        }
    }
    void CheckItem(const char* table, const std::string& id) { CheckReward(table, {"consumable", id, 1}); }
    void CheckReward(const char* table, const SimpleRewardOffer& reward) {
        if (reward.amount < 0) {
            throw files.MistakeIn(table, {reward.category},
                                  "A reward can't have the amount " + std::to_string(reward.amount));
        }
        if (!Exists(reward)) Warn(table, {reward.category}, "There is no " + reward.type + " " + reward.category);
    }
    /// Looks up a reward by the same rules as the game, which doesn't show unknown ones.
    bool Exists(const SimpleRewardOffer& reward) const {
        const std::string& id = reward.category;
        if (reward.type == "consumable") return content.collections.consumables.GetByIdAndTryWithTier(id, 1);
        if (reward.type == "paintJob") return content.collections.paintJobs.GetPatternById(id);
        if (reward.type == "lootbox") return content.collections.lootboxes.GetById(id, true);
        return id == CurrencyType::Soft || id == CurrencyType::Hard || content.configs.Currencies().TryGetShard(id);
    }

    const ServerContent& content;
    const ContentConfiguration& files;
    /// A set, because a missing item may be mentioned more than once.
    std::set<std::string> warnings;
};

}  // namespace

void CheckNames(const ServerContent& content, const ContentConfiguration& files) {
    NameCheck check(content, files);
    check.CheckQuests();
    check.CheckArmsRace();
    check.CheckConquest();
    check.CheckStore();
    check.CheckRewards();
    check.CheckLetters();
    check.LogWarnings();
}

}  // namespace Stratolance::Local
