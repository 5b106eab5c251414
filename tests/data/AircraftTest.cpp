/*
 * Runs the aircraft rules on a tiny catalogue of four aircraft: attributes by part level, upgrade
 * ids, tiers, locks, store order and the changes of the new economy. The fixture loads the
 * catalogue from JSON and prepares a player, and tests then change the player's rank, aircraft or
 * clock to reach a case. Lists are compared as strings of one-letter ids, so both content and
 * order count. The last two tests need no fixture and check the arithmetic of attributes and
 * ranges.
 */
#include <gmock/gmock.h>

#include "data/Support.h"
#include "data/aircraft/AircraftSortUtils.h"
#include "data/progress/RankData.h"
#include "protocol/Message.h"
#include "protocol/economy/currency.pb.h"

using namespace Stratolance;
using testing::ElementsAre;

namespace {

// Gives each test a fresh catalogue and player, so a test may change both freely.
class AircraftTest : public DataTest {
protected:
    AircraftTest() {
        // The aircraft differ in what the tests need: a has parts with levels, b and d have a
        // rarity, written once as a name and once as a number, and c is shown and unlocked by
        // time. Fields that are left out keep their defaults.
        catalogue.SetDefault(Engine::ParseJson(R"({
            "a": {"Id": "a", "Tier": 2, "BaseAttributes": {"Durability": 10, "Speed": 1}, "Upgrades": {
                "wings": [{"Level": 1}, {"Level": 2, "AttributesIncrement": {"SpeedIncrease": 2, "AttackIncrease": -1}}],
                "turbo": [{"Level": 1, "AttributesIncrement": {"DurabilityIncrease": 5}}]}},
            "b": {"Id": "b", "Tier": 1, "Rarity": "legendary", "BaseAttributes": {"FirePower": 7}},
            "c": {"Id": "c", "Tier": 1, "UnlockData": {"TimeToShow": 1, "TimeToUnlock": 2, "TimeUnit": "Days"}},
            "d": {"Id": "d", "Tier": 3, "Rarity": 1}})"));
        // The waiting times of c count from the creation of the account, here Now, so it unlocks
        // at Now plus two days.
        player.server.emplace().set_creation_timestamp_unix(Now);
    }
    static std::string Ids(const AircraftSortUtils::List& list) {
        std::string ids;
        for (const Aircraft* aircraft : list) ids += aircraft->id;
        return ids;
    }

    AircraftData catalogue;
    TestPlayer player;
};

}  // namespace

TEST_F(AircraftTest, AddsTheAttributesOfPartLevels) {
    const Aircraft& a = *catalogue.GetAircraftById("a");
    AircraftLevels levels{{"wings", 2}, {"turbo", 0}};
    // The values are durability, speed, maneuverability and fire power. Level 2 of the wings turns
    // speed 1 into 1 + 2 = 3 and fire power 0 into -1. The turbo at level 0 adds nothing, so
    // durability stays 10.
    EXPECT_EQ(a.GetCurrentLevelAttributes(levels), (AircraftAttributes{10, 3, 0, -1}));
    // The same sum without the base values.
    EXPECT_EQ(a.GetUpgradedAttributes(levels), (AircraftAttributes{0, 2, 0, -1}));
    // A part without a level counts as level one.
    EXPECT_EQ(a.GetCurrentLevelAttributes({}), (AircraftAttributes{15, 1, 0, 0}));
    EXPECT_EQ(a.GetNextLevelUpgradeModifiers("wings", 1).speed, 2);
    // Level 2 is the last one of the wings, so there is nothing more to gain.
    EXPECT_EQ(a.GetNextLevelUpgradeModifiers("wings", 2), AircraftAttributes());
    EXPECT_EQ(a.MaxUpgrade(), 2);
    // Takes each part at its highest level: durability 10 + 5, speed 1 + 2.
    EXPECT_EQ(catalogue.GetAttributesMaxValuesForAircraft("a"), (AircraftAttributes{15, 3, 0, -1}));
    EXPECT_EQ(catalogue.GetAttributesMaxValuesForAircraft("x"), AircraftAttributes());
    // The maximum is taken for each attribute on its own, so the result mixes aircraft: 15 and 3
    // come from a, 7 from b.
    EXPECT_EQ(catalogue.GetAttributesMaxValues(), (AircraftAttributes{15, 3, 0, 7}));
}

TEST_F(AircraftTest, ValidatesUpgradeIds) {
    const Aircraft& a = *catalogue.GetAircraftById("a");
    // An id reads aircraft:part:level. FromId checks only its form, and IsValidUpgradeInfo then
    // looks for the part and level in the aircraft. Levels start at 1, and anything after a third
    // colon is ignored.
    for (auto [id, valid] : {std::pair("a:wings:0", false),
                             {"a:wings:1", true},
                             {"a:wings:2", true},
                             {"a:wings:3", false},
                             {"a:tail:1", false},
                             {"a:wings:2:x", true}}) {
        EXPECT_EQ(a.IsValidUpgradeInfo(AircraftUpgradeInfo::FromId(id).value()), valid) << id;
    }
    // A missing level or one that isn't a number gives an empty optional, not an upgrade that is
    // merely invalid.
    EXPECT_FALSE(AircraftUpgradeInfo::FromId("a:wings"));
    EXPECT_FALSE(AircraftUpgradeInfo::FromId("a:wings:x"));
    EXPECT_EQ(AircraftPartUpgrade::BuildUpgradeConfigName("a", "wings", 12), "a:wings:12");
}

TEST_F(AircraftTest, FindsPartsOfAnAircraft) {
    EXPECT_EQ(AircraftData::GetUpgradePartName("turbo"), UpgradePartName::Turbo);
    // Only the first letter may differ in case. The lookup of images below is stricter and returns
    // an empty name for "Wings".
    EXPECT_EQ(AircraftData::GetUpgradePartName("Turbo"), UpgradePartName::Turbo);
    EXPECT_THROW(AircraftData::GetUpgradePartName("TURBO"), std::invalid_argument);
    EXPECT_EQ(AircraftData::GetAircraftPartImage("wings"), "wings");
    EXPECT_EQ(AircraftData::GetAircraftPartImage("Wings"), "");
    EXPECT_EQ(AircraftData::DefaultAircraftUpgrades().size(), 5u);
}

TEST_F(AircraftTest, ListsAircraftByTier) {
    EXPECT_EQ(Ids(catalogue.GetAircraftsByTier(1)), "bc");
    // A tier above the highest one gives the aircraft of the highest, here tier 3. Tier 0 and an
    // empty catalogue give an empty list.
    EXPECT_EQ(Ids(catalogue.GetAircraftsByTier(99)), "d");
    EXPECT_EQ(Ids(catalogue.GetAircraftsByTier(0)), "");
    EXPECT_EQ(Ids(AircraftData().GetAircraftsByTier(1)), "");
    EXPECT_EQ(Ids(catalogue.GetAllAircraftsUntilTier(2)), "abc");
    EXPECT_EQ(Ids(catalogue.GetAllAircraftsOrderedByTier()), "bcad");
}

TEST_F(AircraftTest, HidesAndLocksByDateOrRank) {
    RankData ranks;
    ranks.SetDefault(Engine::ParseJson(R"([{"Id": "r", "TierUnlock": 2}])"));
    // This rank unlocks tier 2, which covers a but not d in tier 3. Though c is only in tier 1,
    // its date still locks it.
    player.rank = ranks.GetFirst();
    const Aircraft &a = *catalogue.GetAircraftById("a"), &c = *catalogue.GetAircraftById("c"),
                   &d = *catalogue.GetAircraftById("d");
    EXPECT_FALSE(a.IsLocked(ranks, player));
    EXPECT_TRUE(d.IsLocked(ranks, player));
    EXPECT_TRUE(c.IsHidden(player) && c.IsLocked(ranks, player));
    EXPECT_EQ(c.GetUnlockDateTime(player).ToUnixSeconds(), Now + 2 * 86400);
    // One day is the TimeToShow of c, so it becomes visible, but its unlock time is still a day
    // away.
    SetTime(Now + 86400);
    EXPECT_FALSE(c.IsHidden(player));
    // Owning an aircraft overrides both date and rank. The clock still stands before the unlock
    // time of c, so only ownership can have opened it.
    player.aircrafts = {"c", "d"};
    EXPECT_FALSE(c.IsLocked(ranks, player) || d.IsLocked(ranks, player));
    EXPECT_EQ(c.GetUnlockDateTime(player), Engine::DateTime::MinValue());
}

TEST_F(AircraftTest, SortsTheStore) {
    // Here b is legendary and d has rarity 1, while a and c share the default. The whole ascending
    // order is reversed, so c comes before a.
    EXPECT_EQ(Ids(AircraftSortUtils::SortByRarityReverse(catalogue.GetAllAircrafts())), "bdca");
    // The hidden c is left out. This order follows the tiers 1, 2, 3, while the new economy puts
    // the rarer d before a.
    EXPECT_EQ(Ids(AircraftSortUtils::SortAircraftStore(catalogue, player)), "bad");
    EXPECT_EQ(Ids(AircraftSortUtils::SortAircraftStoreInNewEconomy(catalogue, player)), "bda");
    // Now c appears because the player owns it. The id without an aircraft must be skipped.
    player.aircrafts = {"c", "d", "unknown"};
    EXPECT_EQ(Ids(AircraftSortUtils::SortAircraftStore(catalogue, player)), "bcad");
    // The new economy lists owned aircraft first, d and c, then the others, each group by falling
    // rarity.
    EXPECT_EQ(Ids(AircraftSortUtils::SortAircraftStoreInNewEconomy(catalogue, player)), "dcba");
}

TEST_F(AircraftTest, AppliesTheNewEconomy) {
    protos::Currencies message;
    // The aircraft's price refers to this shard by id, and the icon of the price comes from the
    // shard's rarity.
    Protocol::At(*message.mutable_shards(), "a_shard").mutable_value()->set_rarity("rare");
    CurrenciesData currencies;
    currencies.SetCurrenciesConfig(message);

    NewEconomyConfiguration economy;
    // One cost per level, so there are three levels, and level 3 costs 250.
    economy.aircraftUpgradeCosts = {0, 100, 250};
    NewEconomy::AircraftData& changes = economy.aircrafts["a"];
    changes.aircraftAttributes = {1, 2, 3, 4};
    changes.upgradePartAttributes["wings"] = {.durability = 1, .speed = 2, .maneuverability = 3, .firePower = 4};
    changes.purchaseGenericCurrencyInfo = {"a_shard", 40};
    changes.aircraftRarity = ShardRarity::Epic;
    // The index operator adds an empty entry, here for an aircraft that the catalogue lacks.
    economy.aircrafts["unknown"];
    economy.aircrafts["b"];  // The server sent an entry without values.

    // Applying the same configuration twice must give the same result, or levels and values would
    // pile up with each login.
    for (int time = 0; time < 2; ++time) {
        catalogue.SetupNewEconomyParameters(economy, currencies);
        const Aircraft& a = *catalogue.GetAircraftById("a");
        // Only the wings are configured, so the turbo from the catalogue is gone.
        EXPECT_EQ(a.upgrades.size(), 1u);
        EXPECT_EQ(a.MaxUpgrade(), 3);
        EXPECT_EQ(a.GetCurrentLevelAttributes({{"wings", 1}}), a.baseAttributes);
        // Each level above the first adds the part's values once: speed is 2 + 2 * 2 = 6.
        EXPECT_EQ(a.GetCurrentLevelAttributes({{"wings", 3}}), (AircraftAttributes{3, 6, 9, 12}));
        EXPECT_EQ(a.GetUpgrade("wings", 3)->name, "a:wings:3");
        EXPECT_EQ(a.GetUpgrade("wings", 3)->purchaseInfo.soft, 250);
        // The price shows the rarity of the shard, which is independent of the aircraft's own
        // rarity below.
        EXPECT_EQ(a.purchaseInfo.RichTextIconName(), "rare");
        EXPECT_EQ(a.rarity, ShardRarity::Epic);
        // An entry without values leaves the aircraft as it was.
        EXPECT_EQ(catalogue.GetAircraftById("b")->baseAttributes.firePower, 7);
    }
}

TEST(AircraftAttributes, CombinesIntoPower) {
    EXPECT_EQ((AircraftAttributes{1000, 10, 0.37f, 100}.GetAircraftPower()), 1237);
    EXPECT_EQ((AircraftAttributes{1000, 20, 3.86f, 100}.GetAircraftPower()), 3333);
    EXPECT_GT((AircraftAttributes{1000, 20, 50, 100}.GetAircraftPower()), 3333);
    // However large maneuverability gets, the chance must stay below certainty.
    EXPECT_LT((AircraftAttributes{1, 1, 50, 1}.GetDodgeChance()), 1);

    UpgradeIncrement increment{.durabilityIncrease = 1, .attackIncrease = 2, .speedIncrease = 3};
    // The increments are plain factors, not additions to 1: speed 10 * 3 = 30, and maneuverability
    // without an increment becomes 0.
    EXPECT_EQ((AircraftAttributes{10, 10, 10, 10} * increment), (AircraftAttributes{10, 30, 0, 20}));
    EXPECT_EQ(increment.CountAttributesModified(), 3);
    AircraftAttributes attributes{1, 2, 3, 0.1f};
    std::string json = attributes.Serialize();
    // The float 0.1f must be written as 0.1, not with the digits it gains as a double.
    EXPECT_EQ(json, R"({"Durability":1.0,"Speed":2.0,"Maneuverability":3.0,"FirePower":0.1})");
    attributes.Deserialize(R"({"Speed": 5})");
    // Fields that the JSON lacks are reset to 0 and don't keep their earlier values.
    EXPECT_EQ(attributes, (AircraftAttributes{0, 5, 0, 0}));
}

TEST(FloatRange, ClampsAndInterpolates) {
    FloatRange range{10, 20};
    EXPECT_EQ(InverseLerp(range, 15), 0.5f);
    EXPECT_EQ(InverseLerp(range, 50), 1);
    // A range without width would divide by zero, so the result is fixed at 0.
    EXPECT_EQ(InverseLerp({3, 3}, 5), 0);
    EXPECT_EQ(Lerp(range, -0.2f), 10);
    EXPECT_EQ(Clamp(25, range), 20);
    // In a reversed range the lower bound is compared first and returned at once: 5 < 20 gives 20.
    // 50 passes that check and is then cut to 10. std::clamp would be undefined here.
    EXPECT_EQ(Clamp(5, FloatRange{20, 10}), 20);
    EXPECT_EQ(Clamp(50, FloatRange{20, 10}), 10);
}
