/*
 * Looks for mistakes in the server's configuration, above all for names and ids that point to
 * nothing. CheckNames runs one check after another on the loaded content, and one of them also
 * reads the raw files. Some mistakes throw an error that names the place, which ends the whole
 * run; others are collected as warnings, without duplicates, and logged together near the end.
 * Many checks lead to a few shared lookups, such as CheckReward, which decide whether a name
 * exists.
 */
#include "standins/metagame/NameCheck.h"

#include <functional>
#include <set>

#include "art/JetModel.h"
#include "data/NumberCheck.h"
#include "data/Services.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/CurrenciesData.h"
#include "data/economy/PurchasableData.h"
#include "data/economy/RewardsCalendarData.h"
#include "data/economy/SimpleReward.h"
#include "data/economy/StoreItemMetadata.h"
#include "data/economy/StoreItems.h"
#include "data/events/ArmsRaceData.h"
#include "data/events/SeasonalEventsData.h"
#include "data/events/StratoCupData.h"
#include "data/game/IAPPiggyBankData.h"
#include "data/game/OnboardingConfigData.h"
#include "data/items/ConsumablesData.h"
#include "data/items/EnhancementData.h"
#include "data/items/LootboxData.h"
#include "data/items/LootboxUtils.h"
#include "data/items/MetaItemsData.h"
#include "data/match/CountermeasureData.h"
#include "data/match/GamemodesData.h"
#include "data/match/MatchRegions.h"
#include "data/match/MissileData.h"
#include "data/progress/QuestData.h"
#include "data/progress/RankData.h"
#include "data/social/ClanWarsData.h"
#include "data/social/CommunityData.h"
#include "data/social/NameChange.h"
#include "data/time/Duration.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/JsonFiles.h"
#include "engine/base/Text.h"
#include "engine/net/WebAddress.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "libs/localization/LocalizationFiles.h"
#include "libs/localization/LocalizationManager.h"
#include "standins/billing/LocalBillingData.h"
#include "standins/metagame/Account.h"
#include "standins/metagame/ServerContent.h"
#include "standins/metagame/ShutOut.h"

namespace Stratolance::Local {
namespace {

constexpr const char* BillingFile = "settings/LocalBillingData";

/// Calls `report` for each id that an earlier entry of the same list has, too. `name` is that of the part.
template <class Report>
void FindRepeatedIds(const Engine::Json& part, std::string_view name, const Report& report) {
    // Players get everything that these lists contain, even if two entries are the same item.
    const bool mayRepeat = name == "rewards" || name == "items" || name == "Items";
    // Lives for one call and so for one list: the same id in two different lists is no repetition.
    // The ids are kept as JSON values, so the number 1 and the text "1" differ.
    std::set<Engine::Json> ids;
    for (const auto& [key, member] : part.items()) {
        for (const char* idName : {"id", "Id"}) {
            if (!part.is_array() || mayRepeat || !member.is_object() || !member.contains(idName)) continue;
            // For the ids 7, 8, 7, the third insertion fails, so the second 7 is reported and the
            // first one isn't.
            if (!ids.insert(member[idName]).second) report(member[idName]);
        }
        // Passes on the key, which is the name of the inner list for the comparison above. Inside
        // an array, the key is only the index, so a list directly in a list isn't exempt.
        if (member.is_structured()) FindRepeatedIds(member, key, report);
    }
}

// Collects the warnings of one run. It keeps only references to the content and the files, so both
// have to outlive it. A check can end the run by throwing, as Require does, or go on after Warn.
class NameCheck {
public:
    NameCheck(const ServerContent& content, const ContentConfiguration& files) : content(content), files(files) {}

    // Compares the quests that the server offers with the game's own quest data: a text for each
    // kind, one target per level for each kind, and points for each difficulty. With three levels,
    // a kind with two or four targets gets a warning.
    void CheckQuests() {
        const QuestData& quests = content.configs.Quests();
        for (const QuestOffer::Kind& kind : content.quests.kinds) {
            if (!quests.GetTemplateById(kind.templateId).LocalizationKey().empty()) continue;
            Warn("server/quests", {kind.templateId}, "Quests.Templates has no text for the quest " + kind.templateId);
        }
        for (const QuestOffer::Kind& kind : content.quests.kinds) {
            if (kind.targets.size() == content.quests.levels.size()) continue;
            Warn("server/quests", {kind.templateId}, kind.templateId + " needs as many targets as there are levels");
        }
        for (const QuestOffer::Level& level : content.quests.levels) {
            if (quests.GetQuestChestPointsByDifficulty(level.difficulty) > 0) continue;
            Warn("server/quests", {level.difficulty},
                 "Quests.QuestChest.PointsPerQuest has no points for the difficulty " + level.difficulty);
        }
    }

    /// Throws if a rank needs less experience than the one before. Players would keep each rank that they reach through
    /// this mistake, and its reward.
    void CheckRanks() {
        const std::vector<Rank>& ranks = content.configs.Ranks().Ranks();
        // Finds the first pair of neighbours in which the left one needs more. With 0, 100, 300,
        // 250, 400 that is 300 and 250, and the error names the rank with 250. Equal values pass.
        const auto before = std::ranges::adjacent_find(ranks, std::ranges::greater(), &Rank::xpNeeded);
        if (before == ranks.end()) return;
        throw files.MistakeIn("rankdata", {std::next(before)->id}, "XpNeeded is less than for the rank before");
    }

    void CheckArmsRace() {
        // Both the dividers of a race and the scores of its inner events are checked against this
        // list. An unknown action ends the run with an error.
        KnownNames actions(std::begin(ScoreActionDisplayOrder), std::end(ScoreActionDisplayOrder));
        actions.push_back("purchase_paint_job");  // has no place in the order, so the game lists it last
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
        // The result isn't needed: reading throws if the section's additional data has a member
        // that StoreSectionMetadata doesn't know.
        for (auto& section : content.store.sections())
            ReadFacts<StoreSectionMetadata>(section.id(), section.metadata());
        for (auto& subscription : content.store.subscription_skus()) CheckSku("server/store", subscription.sku());
        const auto questions = Engine::FromJson<LocalBillingData>(Engine::ContentJson(BillingFile));
        KnownNames types = StoreDeliveredItem::TypeNames();
        std::erase(types, "currency");  // products list currencies apart from items
        for (auto& product : content.store.products()) {
            CheckSku("server/store", product.price().sku());
            for (auto& currency : product.content().currencies()) {
                // The 1 only fills the amount. CheckReward looks at the type and the category, so
                // other calls pass a 1 as well.
                CheckReward("server/store", {"currency", currency.name(), 1});
            }
            for (auto& item : product.content().items()) {
                Require("server/store", item.type(), types);
                CheckProductItem(product.id(), item);
            }
            CheckPaymentQuestion(product, questions);
        }
        for (const BattlePassOffer& pass : content.battlePasses) {
            // A pass counts as sold if some product contains it as an item; the id of the product
            // itself doesn't matter. An empty premiumProductId needs no product.
            const auto isPass = [&](auto& product) {
                return std::ranges::any_of(product.content().items(),
                                           [&](auto& item) { return item.id() == pass.premiumProductId; });
            };
            if (pass.premiumProductId.empty() || std::ranges::any_of(content.store.products(), isPass)) continue;
            Warn("server/battle-passes", {pass.premiumProductId},
                 "No product in server/store.json contains " + pass.premiumProductId);
        }
    }

    /// Checks everything that the sections mention, by the names of the members that mention it.
    void CheckSections(const Engine::Json& part) {
        for (const auto& [name, member] : part.items()) {
            // In these two objects the qualities are the keys, not the values, so the comparisons
            // further down wouldn't see them.
            if (name == "TimeToSkipPerLootboxQuality" || name == "PointsToOpen") {
                for (const auto& [quality, value] : member.items()) CheckReward("metagame", {"lootbox", quality, 1});
            }
            if (member.is_structured()) CheckSections(member);
            if (!member.is_string()) continue;
            const std::string& id = member.get_ref<const std::string&>();
            if (name == "ItemId" || name == "ItemID" || name == "SuccessorId") CheckItem("metagame", id);
            if (name == "Quality") CheckReward("metagame", {"lootbox", id, 1});
            if (name == "AircraftId") CheckAircraft("metagame", id);
            if (name == "SKU") CheckSku("metagame", id);
            if (name == "DirectPurchaseId" || name == "RefillPurchaseId") CheckProduct(id);
            if (name == "Duration" || name == "RepeatAfter") CheckDuration(id);
        }
    }

    void CheckEvents() {
        for (auto& [name, event] : content.configs.SeasonalEventsData().SeasonalEventsConfig()) {
            Require("metagame", name, {SeasonalEventsData::UfoEventKey});
        }
        for (auto& [key, cup] : content.configs.StratoCup().StratoCupConfig().cups) {
            for (auto& [mode, score] : cup.scores) {
                // These four tables have the ids of items as keys. AnyMissileKey stands for no
                // particular item, so it isn't looked up.
                for (auto* points : {&score.missilesFired, &score.killByMissiles, &score.wonWithCondition,
                                     &score.playedMatchWithCondition}) {
                    for (auto& [item, count] : *points) {
                        if (item != Cup::AnyMissileKey) CheckItem("metagame", item);
                    }
                }
            }
            for (const Cup::RewardRange& range : cup.rewardRanges) {
                // Only relative places are limited. A Value of 10, meant as percent, is an error,
                // while 0.1 and also 1, which is everyone, pass.
                if (range.type != Cup::RelativePositionKey || range.value <= 1) continue;
                throw files.MistakeIn("metagame", {range.type},
                                      "The Value of a relative place is a fraction from 0 to 1, such as 0.1 for the "
                                      "best 10 %");
            }
        }
        const ClanWarsConfig& wars = content.configs.ClanWars().RemoteConfig();
        for (const ClanWarRewardConfig& reward : wars.rewards) CheckReward("metagame", {"lootbox", reward.type, 1});
        // Leagues are described in two places, which have to match. This loop looks for offers
        // without a league in ClanWars, and the next one for the reverse.
        for (const ClanLeagueOffer& one : content.clanLeagues) {
            if (wars.leagues.Find(one.league)) continue;
            Warn("server/clan-leagues", {one.league}, "ClanWars.Leagues lacks " + one.league);
        }
        for (auto& [league, config] : wars.leagues) {
            if (std::ranges::find(content.clanLeagues, league, &ClanLeagueOffer::league) != content.clanLeagues.end()) {
                continue;
            }
            Warn("metagame", {league}, "server/clan-leagues.json lacks " + league + ", so no clan gets there");
        }
    }

    /// The game opens only complete addresses.
    void CheckCommunity() {
        // Turned into JSON to get the name of each address for the warning. get_ref throws on
        // anything but text, so all members of this config have to be texts.
        const Engine::Json community = Engine::ToJson(content.configs.Community().RemoteConfig());
        for (const auto& [name, address] : community.items()) {
            const std::string& url = address.get_ref<const std::string&>();
            if (url.empty() || Engine::IsWebAddress(url)) continue;
            Warn("metagame", {url}, name + " needs an address that begins with https://");
        }
    }

    void CheckRegions() {
        for (auto& region : content.featureToggles.regions_available()) {
            Require("server/feature-toggles", region, {std::begin(MatchRegions), std::end(MatchRegions)});
        }
    }

    /// A point in a piggy bank is worth a whole number of diamonds, so the rest of the prize would be lost.
    void CheckPiggyBanks() {
        for (const IAPPiggyBankConfig& bank : content.configs.IAPPiggyBanks().RemoteConfig().banks) {
            const int points = bank.pointsMaxAmount, prize = bank.hardCurrencyPrizeMax;
            // The check of the points also prevents a division by zero. With a prize of 500 and
            // 300 points, the remainder is 200, so the warning says that 500 / 300 * 300 = 300
            // diamonds arrive: the integer division drops the rest.
            if (points <= 0 || prize % points == 0) continue;
            Warn("metagame", {bank.sku, "HardCurrencyPrizeMax"},
                 "A full piggy bank brings only " + std::to_string(prize / points * points) + " diamonds instead of " +
                     std::to_string(prize) + ", which is no multiple of PointsMaxAmount");
        }
    }

    /// Checks that new players can fight.
    void CheckFirstMatches() {
        const RemoteConfigCollection& configs = content.configs;
        const auto& modes = configs.GamemodesData().RemoteConfig().modes;
        // Whatever else the setting says counts as skirmish.
        const bool withPayload = configs.OnboardingConfigData().FirstPracticeMatchMode() == "payload";
        const std::string practice = withPayload ? "payload" : "skirmish";
        // Only the entry has to exist. A mode with enabled set to false is still in the map and
        // passes, which the advice in the warning relies on.
        if (!modes.contains(practice)) {
            Warn("client", {"gamemodes"},
                 "gamemodes lacks " + practice + ", so new players can't start their first match on the built-in " +
                     "server. To switch a mode off, set enabled to false");
        }
        // Ranks are compared by index. If new players start at index 0 and all enabled modes need
        // 1 or more, no mode is left and the warning follows. A mode that is within reach but
        // switched off doesn't help.
        const int rank = configs.Ranks().GetIndexByXP(content.newPlayer.player_xp());
        const bool canFight = std::ranges::any_of(
            modes, [&](auto& mode) { return mode.second.enabled && mode.second.minimumPlayerRank <= rank; });
        if (canFight) return;
        Warn("client", {"gamemodes"},
             "New players can't fight: all game modes are switched off or need a higher rank than theirs");
    }

    /// Without its entry in a section, an item has no effect.
    void CheckItems() {
        const RemoteConfigCollection& configs = content.configs;
        // Works for sections of different types, provided that their entries have a Find by id.
        const auto require = [&](const auto& entries, const char* section, const std::string& id) {
            if (!entries.Find(id)) Warn("client", {id}, std::string(section) + " lacks " + id);
        };
        for (const ConsumableConfig& item : configs.Consumables().RemoteConfig().consumables) {
            const ConsumableType type = item.ConsumableType();
            if (type == ConsumableType::Missile) require(configs.Missile().RemoteConfig().missiles, "Missile", item.id);
            // A meta item needs an entry in MetaItems, except the one whose id is the milestone
            // score of the arms race.
            const bool isActivated = type == ConsumableType::MetaItem && item.id != ArmsRaceReward::milestoneScoreType;
            if (isActivated) require(configs.MetaItems().RemoteConfig(), "MetaItems", item.id);
            if (type == ConsumableType::Countermeasure) {
                require(configs.PlayerCountermeasure().Countermeasures(), "Countermeasures", item.id);
            }
            if (type == ConsumableType::Enhancement) {
                require(configs.Enhancements().Enhancements(), "Enhancements", item.id);
            }
        }
        for (auto& [quality, box] : configs.Lootbox().RemoteConfig().qualities) {
            CheckReward("metagame", {"lootbox", quality, 1});
            for (auto& items : box.consumables) {
                for (const std::string& id : items) CheckItem("metagame", id);
            }
        }
        // The code names these two products itself, so they are checked even if no section
        // mentions them.
        for (const char* id : {"clan.create", NameChange::ProductId}) CheckProduct(id);
    }

    void CheckRewards() {
        for (const BattlePassOffer& pass : content.battlePasses) {
            for (auto* rewards : {&pass.free, &pass.premium}) {
                for (const SimpleRewardOffer& reward : *rewards) CheckReward("server/battle-passes", reward);
            }
        }
        // Contracts are limited to simpleTypes: another type gets a warning even if the reward
        // exists.
        for (const ContractOffer& contract : content.contracts)
            CheckReward("server/contracts", contract.item, simpleTypes);
        for (const std::string& item : content.conquestCards.items) CheckItem("server/conquest-cards", item);
        for (const FreeItemOffer& gift : content.freeItems) {
            // The type of a gift is either one of these two currencies or the id of an item.
            if (gift.type != CurrencyType::Soft && gift.type != CurrencyType::Hard) {
                CheckItem("server/free-items", gift.type);
            }
        }
        for (auto& item : content.newPlayer.consumables()) CheckItem("server/new-player", item.item_id());
        for (auto& aircraft : content.newPlayer.aircrafts()) CheckAircraft("server/new-player", aircraft.aircraft_id());
        for (auto& box : content.newPlayer.lootboxes()) CheckReward("server/new-player", {"lootbox", box.quality(), 1});
        for (auto& currency : content.newPlayer.player_currencies()) {
            CheckReward("server/new-player", {"currency", currency.key(), 1});
        }
        for (auto& mode : content.clientConfig.gamemodes().modes()) {
            for (auto& trial : mode.value().combat_trial().trials()) {
                for (auto* rewards :
                     {&trial.first_win_rewards(), &trial.guaranteed_rewards(), &trial.possible_rewards()}) {
                    for (auto& reward : *rewards) {
                        // A type that SimpleReward doesn't know is an error here. CheckReward
                        // alone would only warn of it.
                        Require("client", reward.type(), SimpleReward::TypeNames());
                        CheckReward("client", {reward.type(), reward.category(), 1});
                    }
                }
            }
        }
        for (auto& track : content.rewardTracks) {
            using Track = Harrowen::DailyLoginRewards::DailyLoginRewardsConfig;
            // An empty nextTrackId is allowed. Otherwise the id has to belong to one of the loaded
            // tracks, whether it comes before or after this one in the list.
            if (!track.nextTrackId.empty() && std::ranges::find(content.rewardTracks, track.nextTrackId,
                                                                &Track::trackId) == content.rewardTracks.end()) {
                Warn("daily-login-rewards", {track.nextTrackId}, "There is no track " + track.nextTrackId);
            }
            for (auto& [number, day] : track.rewardsPerDay) CheckDay(day);
        }
        for (auto& [key, calendar] : content.configs.RewardsCalendar().RemoteConfig().premium) {
            for (const Reward& day : calendar.rewards) {
                for (auto& item : day.consumables) CheckItem("metagame", item.itemId);
                // Removes from a copy what players do get, and looks at what is left. A day with
                // only a currency becomes empty and passes; one with something of another kind on
                // top gets the warning.
                Reward rest = day;
                rest.currency = {};
                rest.consumables.clear();
                if (rest.IsEmpty()) continue;
                Warn("metagame", {calendar.eventId},
                     "Players get only the currencies and consumables of " + calendar.eventId);
            }
        }
    }

    /// Without its text, a title's key is shown, or a general title.
    void CheckTexts() {
        const std::filesystem::path folder = Engine::World::Current().Options().content / "localization";
        const Dravo::LocalizationFiles english{folder, {}, {}};
        // Only the English texts decide whether a key exists. RequireText reads this member, so it
        // has to be filled before the calls below.
        texts = english.ReadLocalLanguageJson(Dravo::LocalizationData::EnglishLangId());
        CheckTitles("metagame", *content.forMatches->metagame);
        for (const char* table : {"daily-login-rewards", "server/store", "server/battle-passes", "server/arms-race"}) {
            CheckTitles(table, files.Table(table));
        }
        for (const ContractOffer& contract : content.contracts) RequireText("server/contracts", contract.titleKey);
    }

    /// Without its model, an aircraft looks like another one.
    void CheckModels() {
        const KnownNames models = NamesIn(Art::JetRecipe::Presets());
        for (auto& [id, aircraft] : content.configs.Aircrafts().Aircrafts()) {
            const std::string& model = aircraft.prefabIdentifier;
            if (std::ranges::find(models, model) != models.end()) continue;
            Warn("aircraftdata", {id, model}, id + ": PrefabIdentifier: " + UnknownName(model, models));
        }
    }

    void CheckFiles() {
        // Reads the files themselves, because the text shows what parsing loses, such as a name
        // that comes twice in one object, and gives the lines for the warnings.
        const std::filesystem::path folder = Engine::World::Current().Options().content / "configuration";
        for (const std::string_view part : {"", "metagame", "server"}) {
            for (const auto& file : Engine::JsonFilesIn(folder / part)) {
                const std::string text = Engine::ReadFile(file).value_or("");
                const Engine::Json document = Engine::ParseJson(text, file.string());
                warnings.merge(FindDoubtfulNumbers(file, text, document));
                CheckRepetitions(file, text, document);
                // Only the files in metagame are compared with each other by section. This depends
                // on the order of JsonFilesIn, because the later file counts as the one that
                // replaces.
                if (part == "metagame") CheckSectionFile(file, document);
            }
        }
    }

    void LogWarnings() const {
        // The set brings the warnings in alphabetical order and each text once, whatever the order
        // of the checks.
        for (const std::string& warning : warnings) Engine::Log(Engine::LogLevel::Warning, "[LocalServer] " + warning);
    }

private:
    void Require(const char* table, const std::string& name, const KnownNames& known) const {
        // An empty name counts as not set and passes.
        if (name.empty() || std::ranges::find(known, name) != known.end()) return;
        throw files.MistakeIn(table, {name}, UnknownName(name, known));
    }
    /// Warns once of each problem in a table: finding the line takes a while.
    void Warn(const char* table, const std::vector<std::string>& names, const std::string& problem) {
        // MistakeIn builds an error, but here only its text is used and nothing is thrown. The key
        // leaves out the names, so a problem with the same wording in the same table is reported
        // only at its first place.
        if (known.insert(table + problem).second) warnings.insert(files.MistakeIn(table, names, problem).what());
    }

    /// Warns of copied entries that still have the name or the id of the original.
    void CheckRepetitions(const std::filesystem::path& file, const std::string& text, const Engine::Json& document) {
        for (const std::string& name : Engine::RepeatedNames(text)) {
            warnings.insert(file.string() + ": The name \"" + name +
                            "\" comes twice in one object, so only the last one counts");
        }
        FindRepeatedIds(document, "", [&](const Engine::Json& id) {
            // LineOf gets the address of the id inside the document, which tells it apart from the
            // equal id in the earlier entry. A copy would have no place there.
            warnings.insert(file.string() + ":" + std::to_string(Engine::LineOf(&id, document, text)) +
                            ": An earlier entry of this list also has the id " + Engine::JsonText(id) +
                            ". Give each its own");
        });
    }
    /// Warns if a file replaces sections of earlier ones, as a copy in the same folder does.
    void CheckSectionFile(const std::filesystem::path& file, const Engine::Json& sections) {
        // Grouped by the earlier file, so that a copy of a whole file leads to one warning rather
        // than one per section.
        std::map<std::string, std::vector<std::string>> replaced;  // by the name of the earlier file
        for (const auto& [section, value] : sections.items()) {
            // A reference into the map, so the assignment below hands the section on to this file.
            // If a.json, b.json and c.json all contain Missile, b.json is said to replace a.json,
            // and c.json to replace b.json.
            std::string& place = sectionFiles[section];
            if (!place.empty()) replaced[place].push_back(section);
            place = file.filename().string();
        }
        for (const auto& [earlier, names] : replaced) {
            warnings.insert(file.string() + ": This file replaces what " + earlier + " says about " +
                            Engine::Join(names, ", "));
        }
    }

    void CheckRaceRewards(const auto& rewards) {
        for (const protos::RewardConfig& reward : rewards) {
            Require("server/arms-race", reward.type(), ArmsRaceReward::Types());
            // Skips the lookup: the type was accepted above, while CheckReward would compare it
            // with the three types below.
            if (reward.type() == ArmsRaceReward::milestoneScoreType) continue;
            CheckReward("server/arms-race", SimpleRewardOffer::Of(reward), {"currency", "consumable", "lootbox"});
        }
    }
    void RequireText(const char* table, const std::string& key) {
        if (key.empty() || texts.contains(key)) return;
        Warn(table, {key}, "There is no text " + key + ". Add it to the files in content/localization");
    }
    /// Requires a text for each title that is a key. Players read other titles as they are, such as "Summer sale".
    void CheckTitles(const char* table, const Engine::Json& part) {
        constexpr std::string_view Titles[] = {"titleKey", "subtitleKey", "TitleKey", "localizationKey",
                                               "eventNameLocalization"};
        for (const auto& [name, member] : part.items()) {
            if (member.is_structured()) CheckTitles(table, member);
            if (!member.is_string() || std::ranges::find(Titles, name) == std::end(Titles)) continue;
            const std::string& key = member.get_ref<const std::string&>();
            // A key has no space and begins with a small letter: "sale.summer" is looked up, while
            // "Summer sale" and "Sale" are shown as they are. In an empty text, key[0] is the
            // terminating zero, so it is no key.
            const bool isKey = key.find(' ') == key.npos && key[0] >= 'a' && key[0] <= 'z';
            if (isKey) RequireText(table, key);
        }
    }
    void CheckDay(const Harrowen::DailyLoginRewards::DailyLoginRewardsConfig::Day& day) {
        using ItemFacts = Harrowen::DailyLoginRewards::DailyLoginRewardsConfig::ItemFacts;
        constexpr const char* Table = "daily-login-rewards";
        for (auto& [name, amount] : day.currencies) CheckReward(Table, {"currency", name, int(amount)});
        for (auto& item : day.items) {
            const auto facts = Engine::FromJson<ItemFacts>(item.metadata);
            if (item.id.empty()) continue;
            CheckReward(Table, {facts.type, item.id, facts.amount}, simpleTypes);
            if (facts.amount < 1) Warn(Table, {item.id}, "A day contains 0 of " + item.id + ". Add an amount");
        }
    }
    /// Reads the additional data of a part of the store. Throws an error if it has unknown members.
    template <class Facts>
    Facts ReadFacts(const std::string& id, const std::string& metadata) const {
        if (metadata.empty()) return {};
        Engine::Json facts = Engine::ParseJson(metadata);
        if (facts.is_object()) facts.erase("storeCellType");  // for shops that show memberships in two sizes
        try {
            // Being strict catches misspelt members: "Amuont" would otherwise be ignored, and the
            // amount would keep its default. The error is replaced by one that names the table and
            // the entry.
            return Engine::FromJson<Facts>(facts, {.strict = true});
        } catch (const Engine::JsonError& error) {
            throw files.MistakeIn("server/store", {id}, id + ": metadata: " + error.what());
        }
    }
    void CheckProductItem(const std::string& productId, const protos::v1::Item& item) {
        // Is read for items of every type, so unknown members are found even where nothing below
        // looks at the facts.
        const auto facts = ReadFacts<StoreItemMetadata>(item.id(), item.metadata());
        const std::string& type = item.type();
        if (type == "consumable") CheckItem("server/store", item.id());
        if (type == "aircraft") CheckAircraft("server/store", item.id());
        if (type == "lootbox") {
            // The item has the id of a product, from which the quality is taken, because lootboxes
            // are looked up by quality.
            CheckReward("server/store", {"lootbox", LootboxUtils::QualityFromProductId(item.id()), 1});
        }
        if (type == "consumable" && facts.amount < 1) {
            Warn("server/store", {productId}, productId + " contains 0 of " + item.id() + ". Add an Amount");
        }
    }
    /// Games ask for the payment with their own copy of the price and the contents.
    void CheckPaymentQuestion(const protos::v1::Product& product, const LocalBillingData& questions) {
        const std::string sku(product.price().sku());
        if (sku.empty()) return;
        const std::string file = std::string(BillingFile) + ".json ";
        const LocalBillingData::Product* question = questions.products.Find(sku);
        const std::vector<std::string> place{std::string(product.id()), std::string(product.type())};
        // Without a question there is nothing to compare, so the check ends here. Warn returns
        // nothing, which allows the return in front of it.
        if (!question) return Warn("server/store", place, file + "lacks " + sku + ", so nobody can buy it");

        const std::string price = questions.PriceText(*question);
        for (const protos::v1::ProductSKU& one : content.store.product_skus()) {
            // Prices are compared as texts, so a different format counts as a different price,
            // too.
            if (one.sku() != sku || one.fallback_price() == price) continue;
            Warn("server/store", {sku}, file + "has another price for " + sku + ": " + price);
        }
        const auto compare = [&](const char* what, int64_t asked, int64_t sold) {
            if (asked == sold) return;
            Warn("server/store", place, file + "has another " + what + " for " + sku + ": " + std::to_string(asked));
        };
        const auto& currencies = product.content().currencies();
        const auto& items = product.content().items();
        // Only a product with one currency and no items has an amount to ask about. A product with
        // 500 diamonds alone needs the amount 500 in the question; with an item in addition, the
        // question has to say 0.
        const bool isPack = currencies.size() == 1 && items.empty();
        compare("amount", question->amount, isPack ? int64_t(currencies[0].amount()) : 0);
        const bool isPass = items.size() == 1 && items[0].type() == "divAduzPass";
        const int64_t seconds = isPass ? ReadFacts<StoreItemMetadata>(sku, items[0].metadata()).durationInSeconds : 0;
        // A pass of 2,592,000 seconds makes 30 days, so days and passDays together have to be 30.
        // The integer division drops parts of a day. For products that aren't a single pass, the
        // sum has to be 0.
        compare("number of days", question->days + question->passDays, seconds / Day);
    }
    void CheckSku(const char* table, const std::string& sku) {
        const auto isSame = [&](const protos::v1::ProductSKU& one) { return one.sku() == sku; };
        if (sku.empty() || std::ranges::any_of(content.store.product_skus(), isSame)) return;
        Warn(table, {sku}, "productSkus in server/store.json lacks " + sku);
    }
    void CheckProduct(const std::string& id) {
        if (id.empty() || content.configs.Purchasables().GetProductById(id)) return;
        Warn("metagame", {id}, "PurchasableItems.DirectPurchases lacks " + id);
    }
    void CheckDuration(const std::string& text) {
        if (!TimeSpanHelper::IsMisleading(text)) return;
        // Writes the duration back as the parser understood it, so that the warning shows the
        // difference from what was typed.
        const auto read = Engine::ToJson(Duration(TimeSpanHelper::ParseDuration(text))).get<std::string>();
        Warn("metagame", {text}, "\"" + text + "\" counts as " + read + ". Use whole numbers, such as 1d12h");
    }
    void CheckAircraft(const char* table, const std::string& id) {
        if (!id.empty() && !content.configs.Aircrafts().GetAircraftById(id)) {
            Warn(table, {id}, "There is no aircraft " + id);
        }
    }
    void CheckItem(const char* table, const std::string& id) {
        if (!id.empty()) CheckReward(table, {"consumable", id, 1});
    }
    /// Warns if there is no such reward, or if its type isn't one that players get from this feature.
    void CheckReward(const char* table, const SimpleRewardOffer& reward,
                     const KnownNames& given = SimpleReward::TypeNames()) {
        const std::string& id = reward.category;
        // The type is checked first, and Exists is asked only about types from the list. So a
        // reward gets one warning at most, about its type or about its id.
        if (std::ranges::find(given, reward.type) == given.end()) {
            Warn(table, {id},
                 id + " has the type \"" + reward.type +
                     "\", but players get only these here: " + Engine::Join(given, ", "));
        } else if (!Exists(reward)) {
            Warn(table, {id}, WhyUnknown(reward));
        }
    }
    /// Explains why a reward doesn't exist.
    std::string WhyUnknown(const SimpleRewardOffer& reward) const {
        // Only gives a better explanation: Exists has already failed when this is called, and a
        // skin stays invalid as a reward.
        if (reward.type == "paintJob" && content.configs.PaintJobs().GetSkinById(reward.category)) {
            return reward.category + " is a skin, but rewards contain only patterns, which suit every aircraft";
        }
        return "There is no " + reward.type + " " + reward.category;
    }
    /// Looks up a reward by the same rules as the game, which doesn't show unknown ones.
    bool Exists(const SimpleRewardOffer& reward) const {
        const std::string& id = reward.category;
        if (reward.type == "consumable") return content.collections.consumables.GetByIdAndTryWithTier(id, 1);
        if (reward.type == "paintJob") return content.collections.paintJobs.GetPatternById(id);
        if (reward.type == "lootbox") return content.collections.lootboxes.GetById(id, true);
        // Whatever type is left counts as a currency: soft, hard or a shard. A new type in
        // SimpleReward therefore needs its own line above, or its ids would be looked up among the
        // currencies.
        return id == CurrencyType::Soft || id == CurrencyType::Hard || content.configs.Currencies().TryGetShard(id);
    }

    const ServerContent& content;
    const ContentConfiguration& files;
    /// Types of the rewards that every feature can give.
    const KnownNames simpleTypes{"currency", "consumable"};
    // Empty until CheckTexts fills it.
    Dravo::StringTable texts;
    // The first set holds the table and problem of what Warn has already handled, the second the
    // complete lines for the log. In Require, a parameter named known hides the first one.
    std::set<std::string> known, warnings;
    std::map<std::string, std::string> sectionFiles;  // name of the file that each section comes from
};

}  // namespace

// Runs each check once; an error that one of them throws reaches the caller. The checks that warn
// don't depend on each other's order, but LogWarnings has to follow them all, because it logs only
// what has been collected by then.
void CheckNames(const ServerContent& content, const ContentConfiguration& files) {
    NameCheck check(content, files);
    check.CheckQuests();
    check.CheckArmsRace();
    check.CheckConquest();
    check.CheckStore();
    check.CheckRewards();
    check.CheckTexts();
    check.CheckModels();
    check.CheckSections(*content.forMatches->metagame);
    check.CheckEvents();
    check.CheckCommunity();
    check.CheckRegions();
    check.CheckPiggyBanks();
    check.CheckFirstMatches();
    check.CheckItems();
    check.CheckFiles();
    check.LogWarnings();
    // Throws, so it has to follow the warnings: only they name a rank that was copied with its id. The error would name
    // the line of the original.
    check.CheckRanks();
}

}  // namespace Stratolance::Local
