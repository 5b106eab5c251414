/*
 * Loads the server's configuration, adapts it to the chosen economy and publishes it as JSON
 * documents with hashes. The constructor reads the tables, fills gaps, moves yearly events to
 * their next date and removes what the new economy doesn't use, and only then writes the
 * documents, so that clients and server see the same values. Afterwards the "metagame" document
 * changes only through Tell, which renews the hash so that clients notice. KeepCalendar and
 * PointToChat both use it.
 */
#include "standins/metagame/ServerContent.h"

#include "data/ContentConfiguration.h"
#include "data/Services.h"
#include "data/aircraft/AircraftData.h"
#include "data/economy/CurrenciesData.h"
#include "data/events/ArmsRaceData.h"
#include "data/events/SeasonalEventsData.h"
#include "data/items/LootboxData.h"
#include "data/items/MetaItemsData.h"
#include "data/match/GamemodesData.h"
#include "data/progress/RankData.h"
#include "engine/base/Crypto.h"
#include "engine/base/Text.h"
#include "engine/world/EntityLoader.h"
#include "standins/metagame/Account.h"
#include "standins/metagame/NameCheck.h"

namespace Stratolance::Local {
namespace {

/// Moves each event that is over to the next year. Returns when the first of them ends.
Engine::DateTime MoveToNextYear(Engine::Json& events) {
    // Stays at the maximum if no event has a valid period. KeepCalendar then never has anything to
    // do.
    Engine::DateTime firstEnd = Engine::DateTime::MaxValue();
    for (auto& [name, event] : events.items()) {
        // Members that aren't events, or that have no LiveOpsInfo object, are left as they are.
        if (!event.is_object() || !event.value("LiveOpsInfo", Engine::Json()).is_object()) continue;
        Engine::Json& info = event["LiveOpsInfo"];
        const auto period = Engine::FromJson<TimePeriodInfo>(info);
        if (!period.IsValid()) continue;
        Engine::DateTime start = period.GetStartsAt();
        // The length is measured before the start moves, so it stays the same. An event from 20
        // December 2024 to 5 January 2025 lasts 16 days. In March 2026, two steps of 12 months
        // take it to 20 December 2026, because the one that began in December 2025 is over as
        // well.
        const Engine::TimeSpan duration = period.GetExpiredAt() - start;
        while (start + duration < Services::UtcNow()) start = start.AddMonths(12);
        info["StartUnix"] = start.ToUnixSeconds();
        // Events that don't state their end this way don't get a second statement of it.
        if (period.HasEndUnix()) info["EndUnix"] = (start + duration).ToUnixSeconds();
        firstEnd = std::min(firstEnd, start + duration);
    }
    return firstEnd;
}

// False for IDs that the configuration doesn't know, so callers keep those items.
bool SkipsUpgradeTime(const ServerContent& content, std::string_view itemId) {
    const MetaItemConfig* item = content.configs.MetaItems().GetById(itemId);
    return item && item->type == MetaItemConfig::SkipUpgradeTimeType;
}

/// Removes items that make no sense in the new economy from all lootboxes: there, upgrades arrive at once.
void RemoveUpgradeSkips(ServerContent& content, Engine::Json& lootboxes) {
    const Engine::Json::json_pointer qualities("/Qualities");
    // The operator [] below would add the member if it were missing, so its presence is checked
    // first.
    if (!lootboxes.contains(qualities)) return;
    for (Engine::Json& quality : lootboxes[qualities]) {
        if (!quality.contains("Consumables")) continue;
        for (Engine::Json& itemsOfTier : quality["Consumables"]) {
            // Collects what stays in a new array, because erasing from the list would disturb the
            // loop over it. Entries that aren't strings stay too.
            Engine::Json kept = Engine::Json::array();
            for (const Engine::Json& id : itemsOfTier) {
                if (!id.is_string() || !SkipsUpgradeTime(content, id.get<std::string>())) kept.push_back(id);
            }
            itemsOfTier = std::move(kept);
        }
    }
    // The caller passes a part of the document that will be published, so the edits above reach
    // clients. This call gives the server's own configuration the same lootboxes.
    content.configs.Lootbox().SetDefault(lootboxes);
}

/// Removes items and event actions that make no sense in the new economy: there, upgrades arrive at once and aircraft
/// don't cost coins.
void RemoveDeliveries(ServerContent& content) {
    EraseIf(*content.newPlayer.mutable_consumables(),
            [&](auto& item) { return SkipsUpgradeTime(content, item.item_id()); });
    for (auto& race : *content.armsRace.mutable_arms_race_outer_events()) {
        for (auto& event : *race.mutable_arms_race_inner_events()) {
            for (const char* action : {"spend_speed_up_upgrade", "buy_aircraft_coins"}) {
                Protocol::Erase(*event.mutable_score_actions(), action);
            }
        }
    }
}

/// Lets players of the new economy rise to the next tier with the same ranks as in the other one. Used if the
/// configuration doesn't say when they rise.
void SetTiers(const RankData& ranks, protos::NewEconomyConfig& economy) {
    // Each entry is the last experience value before a tier begins. If the rank that unlocks tier
    // 2 needs 500, the entry is 499. Tier 1 gets none, because players begin there.
    for (const Rank& rank : ranks.Ranks()) {
        if (rank.tierUnlock > 1) economy.add_tier_xp_range(rank.xpNeeded - 1);
    }
}

/// True for default values that mean "not configured". A few members have useful defaults, and may be missing.
bool IsUnsetDefault(const Engine::Json& value) {
    // For JSON, empty() is true for null and for lists and objects without members, but not for 0,
    // false or "", which are therefore compared one by one. Objects count as unset whatever they
    // contain.
    return value.is_object() || value.empty() || value == Engine::Json(0) || value == Engine::Json(false) ||
           value == Engine::Json("");
}

/// Adds the section's key if the whole section is missing, otherwise the keys of its missing members.
void FindMissing(const RemoteConfigurableData<>& section, const Engine::Json& given,
                 std::vector<std::string>& missing) {
    // Lists and other sections that aren't objects have no named members to compare, so they are
    // reported only as a whole.
    const Engine::ValueType& type = section.ConfigMetadata().schema;
    if (type.kind != Engine::ValueKind::Object) {
        if (given.empty()) missing.push_back(section.Key());
        return;
    }
    // Reading an empty object leaves each member at its default, which shows what the game would
    // use if the configuration said nothing.
    const auto record = section.ReadRecord(Engine::Json::object());
    const Engine::Json defaults = Engine::JsonWriter({.omitNull = true}).Write(record.get(), type);
    // One entry for the whole section replaces a long list of its members. A section without any
    // defaults to write isn't reported at all.
    if (given.empty() && !defaults.empty()) return missing.push_back(section.Key());
    for (const auto& [name, value] : defaults.items()) {
        // For a section "Shop" that lacks its list "offers", this adds "Shop.offers". Members with
        // a useful default, such as 30, are not reported.
        if (IsUnsetDefault(value) && !given.contains(name)) missing.push_back(section.Key() + "." + name);
    }
}

/// Logs what the configuration lacks. The game still works, but offers less.
void LogMissingSections(const ServerContent& content, const Engine::Json& metagame) {
    std::vector<std::string> missing;
    for (const auto* section : content.configs.DocumentSections()) {
        if (section == &content.configs.Aircrafts()) continue;  // has a file of its own
        // A section that isn't there is passed on as null, which FindMissing treats like an empty
        // one.
        const auto given = metagame.find(section->Key());
        FindMissing(*section, given == metagame.end() ? Engine::Json() : *given, missing);
    }
    // These parts are not sections of the metagame document, so the loop above can't find them.
    const protos::ClientConfig& login = content.clientConfig;
    if (!login.has_new_economy()) missing.push_back("new_economy");
    if (login.consumables().consumables().empty()) missing.push_back("consumables");
    if (login.star_tier().tiers().empty()) missing.push_back("star_tier");
    if (login.gamemodes().modes().empty()) missing.push_back("gamemodes");
    if (content.configs.Aircrafts().Aircrafts().empty()) missing.push_back("aircraftdata");
    if (content.rewardTracks.empty()) missing.push_back("daily-login-rewards");
    if (missing.empty()) return;
    Engine::Log(Engine::LogLevel::Warning, "[LocalServer] The configuration lacks " + Engine::Join(missing, ", "));
}

/// Returns the condition. If it is true, logs that the configuration lacks something.
bool LogIfMissing(bool isMissing, const std::string& what) {
    // Passing the condition through lets callers log and decide in one expression, for example as
    // the predicate that removes an entry.
    if (isMissing) Engine::Log(Engine::LogLevel::Warning, "[LocalServer] configuration/server lacks " + what);
    return isMissing;
}

// Replaces a value that handlers couldn't work with, and logs its name. Numbers have to be greater
// than 0. Lists need at least as many entries as the harmless value, so {0, 0} also demands two
// entries: a list with one is replaced as a whole, not extended.
template <class Value>
void Fill(Value& value, Value harmless, const char* name) {
    bool isFilled = false;
    if constexpr (std::is_arithmetic_v<Value>) {
        isFilled = value > 0;
    } else {
        isFilled = value.size() >= harmless.size();
    }
    if (LogIfMissing(!isFilled, name)) value = std::move(harmless);
}

/// Handlers rely on some values. Entries without them are removed, or get harmless defaults.
void FillGaps(ServerContent& content) {
    // Has one entry, so Fill accepts any list with at least one reward.
    const std::vector<SimpleRewardOffer> nothing{{.type = "currency", .category = "soft"}};
    for (BattlePassOffer& pass : content.battlePasses) {
        Fill(pass.days, int64_t(7), "days of a battle pass");
        Fill(pass.milestones, 1, "milestones of a battle pass");
        Fill(pass.pointsPerMilestone, 1000, "pointsPerMilestone of a battle pass");
        Fill(pass.free, nothing, "free rewards of a battle pass");
        Fill(pass.premium, nothing, "premium rewards of a battle pass");
        Fill(pass.missions, {{.type = "winGames", .target = 1}}, "missions of a battle pass");
    }
    for (auto& product : content.store.products()) {
        // This only warns. The product stays in the store's content.
        if (!product.price().sku().empty()) continue;
        Engine::Log(Engine::LogLevel::Warning,
                    "[LocalServer] Nobody can buy " + std::string(product.id()) +
                        ", because configuration/server/store.json sells only for real money. Products for coins or "
                        "diamonds belong to DirectPurchases in configuration/metagame/economy.json");
    }
    // A contract without levels has no harmless default, so it is dropped. The same goes for races
    // without inner events and towers without territories below.
    std::erase_if(content.contracts, [](const ContractOffer& contract) {
        return LogIfMissing(contract.levels.empty(), "levels of the contract " + contract.id);
    });
    Fill(content.conquestCards.soft, {0, 0}, "soft currency on conquest cards");
    Fill(content.conquestCards.hard, {0, 0}, "hard currency on conquest cards");
    EraseIf(*content.armsRace.mutable_arms_race_outer_events(), [](const auto& race) {
        return LogIfMissing(race.arms_race_inner_events().empty(), "inner events of an arms race");
    });
    EraseIf(*content.conquest.mutable_towers(), [](const auto& tower) {
        return LogIfMissing(tower.value().configs().territories().empty(), "territories of the tower " + tower.key());
    });
}

}  // namespace

// Each game may reach the server by another address, so the stored document keeps the placeholder
// and only the copy is changed. Its hash has to match the text that the client really gets. If the
// placeholder doesn't occur, the text is the same and the stored hash is reused, which saves
// computing it for each request.
ConfigDocument ConfigDocument::For(const std::string& host) const {
    ConfigDocument document{.name = name, .data = Engine::Replace(data, ThisServer, host), .hash = hash};
    if (document.data != data) document.hash = Engine::Hex(Engine::Sha1(document.data));
    return document;
}

ServerContent::ServerContent(std::string_view profile) {
    const ContentConfiguration files;
    files.ReadTable("server/new-player", newPlayer);
    files.ReadTable("server/feature-toggles", featureToggles);
    files.ReadTable("server/store", store);
    files.ReadTable("server/arms-race", armsRace);
    files.ReadTable("server/conquest", conquest);
    files.ReadTable("server/bot-gamemodes", botGamemodes);
    files.ReadTable("server/free-items", freeItems);
    files.ReadTable("server/battle-passes", battlePasses);
    files.ReadTable("server/contracts", contracts);
    files.ReadTable("server/quests", quests);
    files.ReadTable("server/arena", arena);
    files.ReadTable("server/conquest-cards", conquestCards);
    files.ReadTable("server/clan-leagues", clanLeagues);
    // Needs the tables above, and runs before anything else uses them.
    FillGaps(*this);
    languages = Engine::ContentJson("localization/localization_metadata")["build_time_languages"]
                    .get<std::vector<std::string>>();
    files.ReadTable("daily-login-rewards", rewardTracks);
    forMatches = files.TakeSnapshot();
    aircraftHash = files.HashOf("aircraftdata");
    // This is a copy. The changes below to events and lootboxes reach the clients' document, but
    // not the snapshot for matches.
    Engine::Json metagame = *forMatches->metagame;
    // Fills all sections first. The later calls of SetDefault replace single sections with their
    // adapted form, so they have to come after this.
    files.SetDefaults(configs, metagame);
    // A reference into the document, so that the moved dates are published too. If the section is
    // missing, it is created here as null, and there are no events to move.
    Engine::Json& seasons = metagame["SeasonalEvents"];
    seasonEnds = MoveToNextYear(seasons);
    configs.SeasonalEventsData().SetDefault(seasons);
    clientConfig = files.ClientConfig(profile);
    // Takes place after the ranks were loaded and before configs receives clientConfig, so that
    // configs gets the tiers as well.
    if (clientConfig.has_new_economy() && clientConfig.new_economy().tier_xp_range().empty()) {
        SetTiers(configs.Ranks(), *clientConfig.mutable_new_economy());
    }
    configs.SetupAuthenticationConfigs(clientConfig);
    const std::string lootboxes = configs.Lootbox().Key();
    // The check for the key keeps the operator [] from adding an empty section to the document.
    if (configs.IsNewEconomyOn() && metagame.contains(lootboxes)) RemoveUpgradeSkips(*this, metagame[lootboxes]);
    configs.SetupNewEconomyParameters();
    if (configs.IsNewEconomyOn()) {
        RemoveDeliveries(*this);
    } else {
        newPlayer.clear_player_currencies();  // shards upgrade aircraft to stars, which only the new economy has
    }

    // Both checks look at the adapted content, just before it is published.
    LogMissingSections(*this, metagame);
    CheckNames(*this, files);

    // The hash is computed from the very text that is stored, so it changes whenever the text
    // does.
    auto publish = [&](const char* name, const Engine::Json& json) {
        std::string data = Engine::JsonText(json);
        std::string hash = Engine::Hex(Engine::Sha1(data));
        documents.push_back({name, std::move(data), std::move(hash)});
    };
    // Has to be the first document, because KeepCalendar reads documents[0].
    publish("metagame", metagame);
    publish("dailyLoginRewards", files.Table("daily-login-rewards"));
}

void ServerContent::KeepCalendar() {
    // Costs only a comparison until the first event ends. At the exact moment of its end an event
    // still counts as running, here and in MoveToNextYear, so whenever this line lets the call
    // through, at least that event moves.
    if (Services::UtcNow() <= seasonEnds) return;
    // Starts from the published dates, which earlier calls may have moved already.
    Engine::Json events = Engine::ParseJson(documents[0].data).value("SeasonalEvents", Engine::Json::object());
    seasonEnds = MoveToNextYear(events);
    // Tell changes only the document, so the server's own configuration has to be set separately.
    configs.SeasonalEventsData().SetDefault(events);
    Tell("SeasonalEvents", events);
}

// The host is the placeholder, which ConfigDocument::For replaces with the address that each game
// uses.
void ServerContent::PointToChat(uint16_t port, const std::string& historyUrl, bool useSsl) {
    Tell("Chat",
         {{"ServerHost", ThisServer}, {"ServerPort", port}, {"HistoryServerHost", historyUrl}, {"UseSSL", useSsl}});
}

float ServerContent::LongestMatch() const {
    float longest = 0;
    for (const auto& [key, mode] : configs.GamemodesData().RemoteConfig().modes) {
        longest = std::max(longest, mode.matchDuration);
    }
    for (const auto& row : botGamemodes.params()) {
        for (const auto& mode : row.override_gamemodes()) {
            const protos::BotGamemodeOverride& rules = mode.value().override();
            // The duration of an override counts only if its flag is set. Overrides can only raise
            // the result: with modes of 300 and 420 seconds, one of 600 gives 600, and one of 200
            // still gives 420.
            if (rules.override_match_duration()) longest = std::max(longest, rules.match_duration());
        }
    }
    return longest;
}

// Merges the values into the section: a member that is named is replaced as a whole, the others
// stay, and a missing section is created. The "metagame" document has to exist already, because
// the result of the search is used without a check.
void ServerContent::Tell(const char* section, const Engine::Json& values) {
    ConfigDocument& document = *std::ranges::find(documents, "metagame", &ConfigDocument::name);
    Engine::Json json = Engine::ParseJson(document.data);
    for (const auto& [name, value] : values.items()) json[section][name] = value;
    document.data = Engine::JsonText(json);
    // Without a new hash, clients would believe that their old copy is current.
    document.hash = Engine::Hex(Engine::Sha1(document.data));
}

}  // namespace Stratolance::Local
