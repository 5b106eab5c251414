/*
 * Checks the content that ships with the game, and the code that reads its configuration. The
 * first tests work on temporary copies: they change files, plant typing errors and take snapshots,
 * then see what is read. The ContentTest cases load the real configuration and collections once
 * per test and follow the references between them, such as from a lootbox to its items or from a
 * map to its scenes. A failure there mostly means that a content file needs an entry, so many
 * messages name the id or the file.
 */
#include <set>

#include <gmock/gmock.h>

#include "data/AssetHandles.h"
#include "data/ContentConfiguration.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/Support.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/PurchasableData.h"
#include "data/events/EventsData.h"
#include "data/items/ConsumableCollection.h"
#include "data/items/EnhancementData.h"
#include "data/items/LootboxData.h"
#include "data/items/MetaItemsData.h"
#include "data/match/EnvironmentData.h"
#include "data/match/GamemodesData.h"
#include "data/progress/LeaguesData.h"
#include "data/progress/QuestData.h"
#include "data/progress/RankData.h"
#include "data/social/ClanWarsData.h"
#include "engine/base/Files.h"
#include "protocol/platform/store/store_content.pb.h"
#include "support/Await.h"
#include "support/ChangedContent.h"
#include "support/TemporaryFolder.h"

using namespace Stratolance;
using testing::ElementsAre;

namespace {

/// Number of tiers of aircraft, players and items.
constexpr size_t Tiers = 4;

/// The configuration and the collections that ship with the game. They refer to each other's items by id.
class ContentTest : public DataTest {
protected:
    // The members are built before this body runs, so collections is created from configs that are
    // still without this content and has to take up what is loaded here. The defaults come first,
    // then the client configuration that a server would send at login.
    ContentTest() {
        ContentConfiguration content;
        content.SetDefaults(configs);
        configs.SetupAuthenticationConfigs(content.ClientConfig());
    }
    static Engine::Json EnglishTexts() {
        // The path is relative, so the tests must run in the folder that contains content.
        return Engine::ParseJson(*Engine::ReadFile("content/localization/en-US.json"));
    }

    RemoteConfigCollection configs;
    GameCollections collections{configs};
};

}  // namespace

TEST(ContentConfiguration, ReadsAFileAgainIfItHasChanged) {
    const Support::TemporaryFolder folder;
    const std::filesystem::path configuration = folder / "configuration";
    std::filesystem::create_directories(configuration / "metagame");
    // The metagame document also includes this file, under "Ranks".
    Engine::ReplaceFile(configuration / "rankdata.json", "{}");
    Engine::World world({.content = folder});
    // The second text is one byte longer, so the files differ in size even if both are written
    // within one tick of the file system's clock.
    for (const char* text : {R"({"Clan": 1})", R"({"Clan": 12})"}) {
        Engine::ReplaceFile(configuration / "metagame" / "social.json", text);
        // The second round reads an unchanged file and must give the same document.
        for (int i = 0; i < 2; ++i) {
            const Engine::Json document = ContentConfiguration().Metagame();
            EXPECT_EQ(document["Clan"], Engine::ParseJson(text)["Clan"]);
            EXPECT_TRUE(document["Ranks"].is_object());
        }
    }
}

/// A copy of the content with a typing error in its configuration.
struct EditedContent : Support::ChangedContent {
    std::filesystem::path configuration() const { return folder / "configuration"; }
    // Reads the copied configuration in the way the game does, from the defaults to the store
    // table, and returns the message of the first error, or an empty string if all of it can be
    // read. Reading stops at the first exception, so an edit is reported only if nothing before it
    // fails.
    std::string Mistake() const {
        Engine::World world({.content = folder});
        try {
            const ContentConfiguration content;
            RemoteConfigCollection configs;
            content.SetDefaults(configs);
            content.ClientConfig();
            protos::v1::StoreContent store;
            content.ReadTable("server/store", store);
            return "";
        } catch (const std::exception& error) {
            return error.what();
        }
    }
};

TEST(ContentConfiguration, ErrorsNameFileAndLine) {
    // Each entry replaces a text in one file. The first group breaks syntax, types or the names of
    // fields. The second keeps the JSON valid but uses a value or key that the code doesn't know,
    // which has to be noticed while loading too.
    const struct {
        const char *file, *text, *with;
    } mistakes[] = {
        {"metagame/events.json", "\"Duration\": 604800", "\"Duration\": \"7d\""},
        {"metagame/economy.json", ": {", " {"},
        {"metagame/economy.json", "{\"Hard\": ", "{\"Soft\": 5, \"Hard\": "},
        {"metagame/social.json", "\"Clan\"", "\"Clam\""},
        {"aircraftdata.json", "\"Tier\"", "\"Teir\""},
        {"rankdata.json", "{\"", "{\"wrong\": 1, \""},
        {"client.json", "\"payload\"", "\"paylod\""},
        {"client.json", "\"jet_invulnerability_duration\"", "\"jet_invulnerabillity_duration\""},
        {"client.json", "\"in_lootbox\": false", "\"in_lootbox\": \"perhaps\""},
        {"server/store.json", "\"products\"", "\"prodcts\""},
        // Names that no code knows
        {"client.json", "\"archetype\": \"chaff\"", "\"archetype\": \"chaf\""},
        {"client.json", "\"archetype\": \"heal_big\"", "\"archetype\": \"heal_bg\""},
        {"client.json", "\"type\": \"countermeasure\"", "\"type\": \"countermesure\""},
        {"client.json", "\"rarity\": \"Epic\"", "\"rarity\": \"epic\""},
        {"metagame/items.json", "\"SkipUpgradeTime\"", "\"SkipUpgradeTme\""},
        {"metagame/events.json", "\"BattleRush\": {", "\"BatleRush\": {"},
        {"metagame/events.json", "\"Victories\"", "\"Victorys\""},
        {"metagame/events.json", "\"skirmish\"", "\"skirmishes\""},
        {"metagame/events.json", "\"Relative\"", "\"Relativ\""},
    };
    // The unchanged copy must load without an error, or the cases below would prove nothing.
    EXPECT_EQ(EditedContent().Mistake(), "");
    for (const auto& [file, text, with] : mistakes) {
        // A new copy for each mistake, so that an earlier one can't be reported instead.
        const EditedContent content;
        // Replace returns the line of the change, which the message must name after the path, as
        // in "rankdata.json:1: ".
        const int line = content.Replace(file, text, with);
        EXPECT_THAT(content.Mistake(),
                    testing::StartsWith((content.configuration() / file).string() + ":" + std::to_string(line) + ": "));
    }
}

TEST(ContentConfiguration, IgnoresFilesThatEditorsLeave) {
    const EditedContent content;
    // The contents would be noticed if they were read: the first three set "Clan" to a mere
    // number, and the last isn't JSON.
    Engine::ReplaceFile(content.configuration() / "metagame/economy.json~", "{\"Clan\": 1}");
    Engine::ReplaceFile(content.configuration() / "metagame/economy.json.bak", "{\"Clan\": 1}");
    Engine::ReplaceFile(content.configuration() / "metagame/.economy.json", "{\"Clan\": 1}");
    Engine::ReplaceFile(content.configuration() / "metagame/.economy.json.swp", "b0VIM 9.0");
    EXPECT_EQ(content.Mistake(), "");
}

TEST(ContentConfiguration, ASnapshotIgnoresLaterChangesOfTheFiles) {
    const EditedContent content;
    // Declared outside the block, since it has to outlive the world in which it is taken.
    std::shared_ptr<const ConfigurationSnapshot> snapshot;
    {
        Engine::World world({.content = content.folder});
        snapshot = ContentConfiguration().TakeSnapshot();
    }
    for (const char* file : {"metagame/events.json", "aircraftdata.json", "rankdata.json"}) {
        // This isn't valid JSON, so reading any of these files again would fail.
        Engine::ReplaceFile(content.configuration() / file, "{,}");
    }
    Engine::World world({.content = content.folder});
    // Must come before the configuration is used in this world, or the broken files would be read.
    ContentConfiguration::UseSnapshot(snapshot);
    RemoteConfigCollection configs;
    ContentConfiguration().SetDefaults(configs);
    EXPECT_FALSE(configs.Aircrafts().Aircrafts().empty());
    EXPECT_NO_THROW(ContentConfiguration().Table("rankdata"));
}

TEST_F(ContentTest, EveryItemHasDisplayData) {
    for (auto& [id, enhancement] : configs.Enhancements().Enhancements())
        EXPECT_TRUE(collections.consumables.GetById(id));
    for (auto& [id, item] : configs.MetaItems().RemoteConfig()) EXPECT_TRUE(collections.consumables.GetById(id)) << id;
    for (auto& [id, consumable] : collections.consumables.GetAll()) {
        const ConsumableDisplayInfo& info = *consumable.consumableDisplayInfo;
        // Compares two booleans, so it fails both for a usable item without a background and for
        // an unused one that has one.
        EXPECT_EQ(info.Background().empty(), !info.Initialized()) << id;
    }
    // Problems such as missing display info are logged and the item is skipped, so the loops above
    // can't see them all.
    EXPECT_THAT(Errors(), ElementsAre());
}

/// All tiers of an item share its texts.
TEST_F(ContentTest, EveryItemHasTexts) {
    const Engine::Json texts = EnglishTexts();
    for (auto& [id, item] : collections.consumables.GetAll()) {
        const ConsumableDisplayInfo& info = *item.consumableDisplayInfo;
        // Unused items need no texts. Decals and paint jobs have keys of their own, which the next
        // test checks.
        if (!info.Initialized() || info.Type() == ConsumableType::Decal || info.Type() == ConsumableType::PaintJob) {
            continue;
        }
        for (const char* text : {"Name_", "HUDName_", "Description_", "ShortDescription_"}) {
            // Builds keys such as "consumableName_flare". The parentheses are needed: without them
            // two plain character pointers would be added, which doesn't compile.
            EXPECT_TRUE(texts.contains("consumable" + (text + info.Id()))) << text << info.Id();
        }
    }
}

TEST_F(ContentTest, EveryAircraftAndItsLooksHaveNames) {
    std::vector<std::string> keys;
    for (const Aircraft* aircraft : configs.Aircrafts().GetAllAircrafts()) keys.push_back(aircraft->LocalizationKey());
    for (auto& [id, skin] : configs.PaintJobs().PaintJobs().skins) keys.push_back(skin.LocalizationKey());
    for (auto& [id, pattern] : configs.PaintJobs().PaintJobs().patterns) keys.push_back(pattern.LocalizationKey());
    for (auto decal : configs.Decals().DecalItems()) keys.push_back(decal->LocalizationKey());
    const Engine::Json texts = EnglishTexts();
    for (const std::string& key : keys) EXPECT_TRUE(texts.contains(key)) << key << " has no text";
}

TEST_F(ContentTest, SellsOnlyItemsThatExistInEveryTier) {
    for (auto& [id, product] : configs.Purchasables().DirectPurchases()) {
        for (auto& item : product.reward.consumables) {
            // An item that is sold without a tier in its id, such as flare, must exist both as
            // flare_1 and as flare_2.
            for (int tier : {1, 2}) EXPECT_TRUE(collections.consumables.GetByIdAndTryWithTier(item.itemId, tier)) << id;
        }
    }
}

TEST_F(ContentTest, EveryDecalAndPaintJobHasDisplayData) {
    for (auto decal : configs.Decals().DecalItems()) {
        // A decal needs two entries, one for its looks in the collection and one in the client
        // configuration.
        EXPECT_TRUE(collections.decals.GetById(decal->id)) << decal->id;
        EXPECT_TRUE(configs.Consumables().GetById(decal->id)) << decal->id;
    }
    for (auto& paintJob : collections.paintJobs.AllPaintJobs()) {
        EXPECT_TRUE(configs.Consumables().GetById(paintJob->Id())) << "client.json lacks " << paintJob->Id();
        // Loads the picture and waits for it, so a file that is missing or can't be read fails
        // here and not in the game.
        EXPECT_TRUE(Support::Await(world, NewThumbnailHandle(*paintJob).Task())) << paintJob->Id();
        EXPECT_TRUE(Support::Await(world, NewTextureHandle(*paintJob).Task())) << paintJob->Id();
        // Only some paint jobs glow, and the others have no such file to load.
        if (!paintJob->HasEmissionTexture()) continue;
        EXPECT_TRUE(Support::Await(world, NewEmissionHandle(*paintJob).Task())) << paintJob->Id();
    }
    // The opposite direction: what the configuration offers must also exist in the collection that
    // shows it.
    for (auto& id : configs.PaintJobs().PatternIds()) EXPECT_TRUE(collections.paintJobs.GetPatternById(id)) << id;
    for (auto& id : configs.PaintJobs().SkinIds()) {
        EXPECT_TRUE(collections.paintJobs.GetSkinById(id)) << "collections/paintjobs.json lacks " << id;
        // A skin belongs to one aircraft, which must exist.
        EXPECT_TRUE(configs.Aircrafts().GetAircraftById(configs.PaintJobs().GetSkinById(id)->aircraft)) << id;
    }
}

TEST_F(ContentTest, EveryTierHasItsAircraftRankAndItems) {
    for (int tier = 1; tier <= int(Tiers); ++tier) {
        const auto aircraft = configs.Aircrafts().GetAircraftsByTier(tier);
        EXPECT_GE(aircraft.size(), 2u) << tier;
        EXPECT_TRUE(configs.Ranks().GetRankThatUnlocksTier(tier)) << tier;
        for (const Aircraft* one : aircraft) {
            // Needed because GetAircraftsByTier returns the highest tier when asked for one above
            // it. Without this check, a missing tier 4 would pass with the aircraft of tier 3.
            EXPECT_EQ(one->tier, tier);
            EXPECT_GE(configs.PaintJobs().GetSkinsByAircraftId(one->id).size(), 3u)
                << "cosmetics.json lacks paint jobs for " << one->id;
        }
        for (const char* item : {"missile_fast", "missile_radar_jammer", "flare", "chaff", "heal_big"}) {
            // Gives ids such as "flare_3".
            const std::string id = Consumable::AddTierToId(item, tier);
            EXPECT_TRUE(configs.Consumables().GetById(id)) << id;
        }
    }
}

TEST_F(ContentTest, AircraftHaveTheSameAbilitiesInBothEconomies) {
    RemoteConfigCollection shards;
    // A second set of configurations, loaded from the variant of the client configuration for the
    // new economy.
    shards.SetupAuthenticationConfigs(ContentConfiguration().ClientConfig("new-economy"));
    const auto& repeated = shards.NewEconomyConfiguration()->aircrafts;
    for (const Aircraft* one : configs.Aircrafts().GetAllAircrafts()) {
        // ASSERT stops the test here, since the next line dereferences the result of Find.
        ASSERT_TRUE(repeated.contains(one->id)) << "client-new-economy.json lacks " << one->id;
        // Compared as JSON, so a failure shows the names and values of the attributes.
        EXPECT_EQ(repeated.Find(one->id)->aircraftAttributes->Serialize(), one->baseAttributes.Serialize()) << one->id;
    }
}

/// In the new economy, aircraft cost shards, which come from lootboxes.
TEST_F(ContentTest, LootboxesContainTheShardsOfEveryAircraft) {
    // Collects the shards of all qualities and tiers. One box that contains a shard is enough to
    // make its aircraft obtainable.
    std::set<std::string> inBoxes;
    for (auto& [quality, box] : configs.Lootbox().RemoteConfig().qualities) {
        for (auto& rewards : box.tierRewards) {
            for (auto& [shard, draw] : rewards.genericCurrencies) inBoxes.insert(shard);
        }
    }
    RemoteConfigCollection economy;
    economy.SetupAuthenticationConfigs(ContentConfiguration().ClientConfig("new-economy"));
    for (auto& [id, aircraft] : economy.NewEconomyConfiguration()->aircrafts) {
        // The price is optional, and the next line reads it.
        ASSERT_TRUE(aircraft.purchaseGenericCurrencyInfo) << id << " has no price";
        const std::string& shard = aircraft.purchaseGenericCurrencyInfo->currencyId;
        EXPECT_TRUE(inBoxes.contains(shard)) << "No box in lootboxes.json contains " << shard;
    }
}

TEST_F(ContentTest, FillsEveryLootboxForEveryTier) {
    // Steps through the numbers of the enum, so the qualities from Bronze to DiamondWar must be
    // consecutive.
    for (int i = LootboxQuality::Bronze; i <= LootboxQuality::DiamondWar; ++i) {
        std::string id = LootboxQuality(LootboxQuality::Value(i)).Id();
        EXPECT_TRUE(collections.lootboxes.GetById(id)) << id;
        const LootboxQualityConfig& quality = configs.Lootbox().GetQualityConfig(id);
        // Both lists have one entry per tier, so a shorter list would leave players of the highest
        // tiers without rewards.
        EXPECT_EQ(quality.tierRewards.size(), Tiers) << id;
        EXPECT_EQ(quality.consumables.size(), Tiers) << id;
        for (auto& rewards : quality.tierRewards) {
            for (auto& [shard, draw] : rewards.genericCurrencies) EXPECT_TRUE(configs.Currencies().TryGetShard(shard));
        }
        for (auto& pool : quality.consumables) {
            for (auto& item : pool) EXPECT_TRUE(collections.consumables.GetById(item)) << item;
        }
    }
    for (const std::string box : {"Bronze", "Silver", "Gold", "Platinum", "Diamond"}) {
        // A copy, so that its delivery time can be set to that of the usual box. This is the one
        // value that may differ, and everything else is then compared as JSON.
        LootboxQualityConfig ofWars = configs.Lootbox().GetQualityConfig(box + "War");
        const LootboxQualityConfig& usual = configs.Lootbox().GetQualityConfig(box);
        ofWars.deliveryDurationSeconds = usual.deliveryDurationSeconds;
        EXPECT_EQ(Engine::ToJson(ofWars), Engine::ToJson(usual)) << box << " differs in clan wars";
    }
}

TEST_F(ContentTest, LootboxesContainTheItemsThatAreMarkedForThem) {
    std::set<std::string> inBoxes;
    for (auto& [quality, box] : configs.Lootbox().RemoteConfig().qualities) {
        for (auto& items : box.consumables) inBoxes.insert(items.begin(), items.end());
    }
    for (auto& [id, item] : collections.consumables.GetAll()) {
        // Fails in both directions: for a marked item that no box contains, and for an item in a
        // box that isn't marked. The tiers of an item share their display info and so the mark,
        // which means that either all of its tiers are in boxes or none.
        EXPECT_EQ(item.consumableDisplayInfo->IsInLootbox(), inBoxes.contains(id))
            << "in_lootbox of " << id << " in client.json doesn't fit the lists in lootboxes.json";
    }
}

TEST_F(ContentTest, RefersOnlyToExistingLeaguesAndBoxes) {
    // Both lists are walked with one index below, so a different length must stop the test. The
    // leagues must also be in the same order.
    ASSERT_EQ(configs.Leagues().Leagues().size(), collections.leagues.Leagues().size());
    for (size_t i = 0; i < configs.Leagues().Leagues().size(); ++i) {
        EXPECT_EQ(configs.Leagues().Leagues()[i].id, collections.leagues.Leagues()[i].Id());
    }
    for (int i = 0; i < 4; ++i) {
        EXPECT_GT(configs.Quests().GetPointsToOpenByCycleCount(i), 0);
        // The result isn't needed. The call must only return without an exception, which would
        // fail the test, and the same holds for FromString below.
        configs.Quests().GetBoxQualityByCycleCount(i);
    }
    for (auto& reward : configs.ClanWars().RemoteConfig().rewards) LootboxQuality::FromString(reward.type);
}

/// The events end while players in Europe or America sleep. A reminder just before the end would reach nobody there.
TEST_F(ContentTest, RemindersThatAnEventEndsComeInTheDaytime) {
    const auto isDaytime = [](Engine::DateTime time) {
        const int hour = time.Hour();
        // These hours are in UTC. 17:00 is 9:00 in Los Angeles in winter, and 18:59 is 21:59 in
        // Helsinki in summer, so the window holds all year.
        return hour >= 17 && hour < 19;  // at least 9:00 in Los Angeles, and before 22:00 in Helsinki
    };
    for (auto& [name, event] : configs.Events().RemoteConfig()) {
        EXPECT_TRUE(isDaytime(event.liveOpsInfo->GetRemindAt())) << name;
    }
    const ClanWarsConfig& wars = configs.ClanWars().RemoteConfig();
    for (const ClanWar& war : wars.events) {
        // The reminder comes a number of hours before the end. A war that ends at 22:00 with 4
        // hours of notice gives 18:00, which is within the window.
        EXPECT_TRUE(isDaytime(war.LastEndDate().AddHours(-wars.notificationHoursBeforeEnd))) << war.weekDay;
    }
}

TEST_F(ContentTest, HasEveryMapForEveryGameMode) {
    auto& maps = configs.EnvironmentData();
    for (const char* key : {"payload", "skirmish", "deathmatch", "freeForAll"}) {
        // The keys must be written as in the client configuration, including the capitals of
        // freeForAll.
        const Gamemode& mode = configs.GamemodesData().GetGamemode(key);
        EXPECT_GT(mode.matchDuration, 0);
        for (auto& [map, environment] : maps.RemoteConfig().maps) {
            // ASSERT, because a variant for this map is drawn from these weights next.
            ASSERT_TRUE(mode.spawnPointsVariantsWeights.contains(map))
                << "spawn_points_variants_weights of " << key << " in client.json lacks " << map;
            EXPECT_TRUE(mode.GetRandomSpawnPointVariantForMap(map)) << key << map;
            // A zero vector is what a position without data would look like, so the intro of each
            // map needs one for this mode.
            EXPECT_NE(maps.GetCutscenesDataByKey(map)->GetIntroPosition(key, Team::TeamId2), Engine::Vector3());
        }
    }
    for (auto& [map, environment] : maps.RemoteConfig().maps) {
        // A map needs four files: the scenes for the client and for the server, its spawn points
        // and the paths of its ships.
        for (const std::string& file : {"scenes/" + environment.sceneName, "scenes/" + environment.sceneNameServer,
                                        maps.GetSceneSpawnPointByKey(map), maps.GetSceneShipPathsByKey(map)}) {
            EXPECT_TRUE(std::filesystem::exists("content/" + file + ".json")) << "There is no " << file;
        }
    }
    // Lookups that log an error and go on with a default would pass the checks above, but not this
    // one.
    EXPECT_THAT(Errors(), ElementsAre()) << "collections/environments.json describes the maps that the game has";
}
