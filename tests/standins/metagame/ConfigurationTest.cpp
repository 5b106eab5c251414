/*
 * Checks how ServerContent reads configuration files and what becomes of stored accounts when
 * those files change. The plain tests edit a private copy of the files through
 * Support::ChangedContent, open an Engine::World on that folder and construct ServerContent, which
 * gets only a profile name, so the World has to exist first. Severe mistakes surface as
 * exceptions, milder ones as lines in the world's log. The ChangedServerTest fixtures go further:
 * they restart a metagame server on the edited files with the same database and compare what the
 * player sees before and after. Time moves only through the fixture's clock value, which tests
 * advance by hand.
 */
#include <gmock/gmock.h>

#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/PurchasableData.h"
#include "data/economy/RewardsCalendarData.h"
#include "data/economy/StoreItemMetadata.h"
#include "data/events/ArmsRaceData.h"
#include "data/events/SeasonalEventsData.h"
#include "data/items/ConsumableCollection.h"
#include "data/items/LootboxData.h"
#include "data/progress/QuestData.h"
#include "data/progress/RankData.h"
#include "engine/base/Text.h"
#include "protocol/economy/battle_pass.pb.h"
#include "protocol/economy/free_item.pb.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/economy/set_league_score.pb.h"
#include "protocol/economy/upgrade_item.pb.h"
#include "protocol/social/arena.pb.h"
#include "protocol/social/arena_match.pb.h"
#include "protocol/social/arms_race.pb.h"
#include "protocol/social/clan_war_info.pb.h"
#include "protocol/social/create_clan.pb.h"
#include "protocol/social/leaderboard.pb.h"
#include "protocol/social/search_clan.pb.h"
#include "protocol/social/strato_cup.pb.h"
#include "standins/metagame/Account.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Lootboxes.h"
#include "standins/metagame/MatchGoals.h"
#include "standins/metagame/MatchSettlement.h"
#include "standins/metagame/Request.h"
#include "standins/metagame/RichAccount.h"
#include "standins/metagame/ServerContent.h"
#include "standins/metagame/Support.h"
#include "store/daily-login-rewards/PlayerRewardTrack.h"
#include "store/daily-login-rewards/collect_track_reward_args.pb.h"
#include "store/daily-login-rewards/collect_track_reward_response.pb.h"
#include "store/daily-login-rewards/get_all_reward_tracks_response.pb.h"
#include "support/ChangedContent.h"
#include "support/OperatorChanges.h"

namespace Stratolance::Local {
namespace {

TEST(ServerContent, LogsWhatTheConfigurationLacks) {
    Support::ChangedContent content;
    Engine::World world({.content = content.folder});
    Support::LogLines& log = Support::LogLines::Of(world);
    // Each object is a temporary that dies at once; only what its constructor writes to the log
    // matters here. Both profiles must load the unchanged files silently, or the warnings checked
    // further down would prove nothing.
    for (const char* profile : {"", "new-economy"}) ServerContent{profile};
    EXPECT_THAT(log.Take(), testing::IsEmpty());

    // Asking whether a section exists before indexing it matters, because the non-const operator[]
    // of a JSON object inserts a null entry for an unknown name and would so create the section it
    // was meant to change.
    content.ChangeSections([](Engine::Json& sections) {
        sections.erase("Missile");
        // An emptied section is to be reported like an erased one: Clouds appears in the expected
        // list next to Missile.
        if (sections.contains("Clouds")) sections["Clouds"] = Engine::Json::object();
        if (sections.contains("Lootbox")) sections["Lootbox"].erase("Qualities");
    });
    content.Change("server/store.json", [](Engine::Json& store) {
        // The new product has a price but no contents, and must lead to a warning of its own,
        // separate from the list of lacking sections.
        store["products"].push_back(
            {{"id", "medal"}, {"price", {{"currencies", {{{"name", "hard"}, {"amount", 10}}}}}}});
    });
    ServerContent changed("");
    EXPECT_THAT(log.Take(),
                testing::AllOf(testing::Contains(testing::EndsWith("lacks Missile, Lootbox.Qualities, Clouds")),
                               testing::Contains(testing::HasSubstr("Nobody can buy medal"))));
}

// A key of rewardsPerDay has to be a number. The expected path begins with 0 because tracks are
// counted from zero, so 0.rewardsPerDay belongs to the first calendar in the file.
TEST(ServerContent, NamesTheLineOfAWrongDay) {
    Support::ChangedContent content;
    content.Change("daily-login-rewards.json",
                   [](Engine::Json& tracks) { tracks[0]["rewardsPerDay"]["first"] = Engine::Json::object(); });
    Engine::World world({.content = content.folder});
    EXPECT_THAT([] { ServerContent(""); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr(
                    "daily-login-rewards.json:1: 0.rewardsPerDay: \"first\" is not the number of a day")));
}

// Sums in the two currencies of the shop. They stay apart because a unit of each has its own value
// in dollars, which the caller applies later.
struct ShopPrice {
    int64_t hard = 0, soft = 0;
};

/// Returns what the contents of an offer cost in the shop. Items that aren't for sale there count nothing.
ShopPrice ShopPriceOf(const protos::v1::Product& offer, const ServerContent& content) {
    const RemoteConfigCollection& configs = content.configs;
    ShopPrice sum;
    // Rounds down separately for each call and currency, so a sum of many parts can come out
    // slightly below the exact value. Five pieces from a pack of three that costs 100 give 100 * 5
    // / 3 = 166.67, counted as 166.
    const auto add = [&sum](const auto& price, double amount = 1) {
        sum.hard += int64_t(double(price.hard) * amount);
        sum.soft += int64_t(double(price.soft) * amount);
    };
    // Prices loose consumables through the packs in the shop. Only packs with a single kind of
    // consumable qualify, since the price of a mixed pack couldn't be split. The pack has to list
    // the id without its tier, so the tier of the given item doesn't change the price. Each
    // matching pack is added, so the result is right as long as one pack sells the item.
    const auto addConsumables = [&](const std::string& id, int amount) {
        for (auto& [key, pack] : configs.Purchasables().DirectPurchases()) {
            const auto& sold = pack.reward.consumables;
            if (sold.size() == 1 && sold[0].itemId == Consumable::RemoveTierFromId(id)) {
                // The conversion to double keeps the fraction. As integers, 5 pieces from a pack
                // of 10 would count as 0 instead of half the price of the pack.
                add(pack.price, double(amount) / sold[0].amount);
            }
        }
    };
    // Currencies count at face value. Whatever isn't hard currency goes to the soft sum, so an
    // offer with a third currency would distort that sum.
    for (auto& currency : offer.content().currencies()) {
        (currency.name() == CurrencyType::Hard ? sum.hard : sum.soft) += currency.amount();
    }
    // The lookups below don't exclude each other: an item found in several places is charged for
    // each of them. Most lookups go by id or product key and simply add nothing if it is unknown
    // there; only consumables are chosen by the item's type.
    for (auto& item : offer.content().items()) {
        // The result is dereferenced at once, so an offer's items need metadata that
        // StoreItemMetadata can read.
        const StoreItemMetadata facts = *StoreItemMetadata::Read(item.metadata());
        if (const Product* product = configs.Purchasables().GetProductById(facts.productKey)) add(product->price);
        if (const SkinConfig* skin = configs.PaintJobs().GetSkinById(item.id())) add(skin->purchaseInfo);
        if (item.type() == "consumable") addConsumables(item.id(), facts.amount);
        if (const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(item.id())) {
            add(aircraft->purchaseInfo);
            for (auto& [part, levels] : aircraft->upgrades) {
                // Upgrades are bought one after the other, so an aircraft delivered at level 3 is
                // worth its own price plus levels 1, 2 and 3 of each part. Level 0 adds nothing.
                // Each level that an offer includes must exist for each part of the aircraft,
                // because the result of GetUpgrade is dereferenced.
                for (int level = 1; level <= facts.upgradeLevel; ++level) {
                    add(aircraft->GetUpgrade(part, level)->purchaseInfo);
                }
            }
        }
        // A calendar has no price of its own here; it is worth the sum of what its days bring.
        // Gifts go through the same pack prices as loose consumables.
        if (const auto* calendar = configs.RewardsCalendar().GetPremiumCalendarByID(item.id())) {
            for (const Reward& day : calendar->rewards) {
                add(day.currency);
                for (auto& gift : day.consumables) addConsumables(gift.itemId, gift.amount);
            }
        }
    }
    return sum;
}

/// Offers promise to be worth several times their price, at the prices of the smallest packs.
TEST(ServerContent, OffersAreWorthWhatTheyPromise) {
    // Unlike most tests here, this one reads the real content folder instead of an edited copy, so
    // it checks the numbers that are actually configured.
    const Engine::World world({.content = "content"});
    const ServerContent content("");
    // Looks up the dollar price through the SKU. The product must have a SKU that is listed in
    // product_skus, since the result of the search is used without a check.
    const auto dollarsFor = [&](const protos::v1::Product& product) {
        const auto& skus = content.store.product_skus();
        return double(std::ranges::find(skus, product.price().sku(), &protos::v1::ProductSKU::sku)->reference_price());
    };
    const auto& products = content.store.products();
    // Value of one unit of currency, taken from the given pack: if 100 diamonds cost 1 dollar, a
    // diamond is worth 0.01 dollars. Only the first currency of the pack is used, so the pack
    // should contain nothing else.
    const auto dollarsPerUnit = [&](const char* smallestPack) {
        const auto& pack = *std::ranges::find(products, smallestPack, &protos::v1::Product::id);
        return dollarsFor(pack) / double(pack.content().currencies(0).amount());
    };
    int offers = 0;
    for (const protos::v1::Product& offer : products) {
        // A ratio of zero marks a product that promises no discount. Skipping it also avoids the
        // division by zero when the promise is calculated below.
        if (offer.discount_ratio() <= 0) continue;
        ++offers;
        for (auto& item : offer.content().items()) {
            const bool isBox = item.type() == "lootbox";
            // Only boxes are tested; for other items the first half of the condition is already
            // true. A box must be in the collection of lootboxes, by the same id that the offer
            // uses.
            EXPECT_TRUE(!isBox || content.collections.lootboxes.GetById(item.id())) << "Games can't show " << item.id();
        }
        const ShopPrice price = ShopPriceOf(offer, content);
        const double dollars =
            double(price.hard) * dollarsPerUnit("hard.pack.1") + double(price.soft) * dollarsPerUnit("soft.pack.1");
        // A ratio of 0.2 promises five times the price. With contents worth 5.3 times the price
        // the offer passes, since 5 lies between 4.8 and 5.31. At 5.6 times it fails, because the
        // lower bound becomes 5.1: the promise would then be too modest. At 4.9 it fails because
        // it promises too much.
        const double promised = 1 / double(offer.discount_ratio()), worth = dollars / dollarsFor(offer);
        EXPECT_LT(promised, worth + 0.01) << offer.id();
        EXPECT_GT(promised, worth - 0.5) << offer.id();
    }
    // Guards against a test that passes because the loop skipped everything, for instance after
    // the discount ratios were lost while reading the file.
    EXPECT_GE(offers, 4);
}

TEST(ServerContent, NamesNumbersThatWouldHurtEverybody) {
    // Each row sets one value through a JSON pointer, in which numbers select elements of arrays.
    // The value "20" in quotes shows that text is checked like the number itself. The start date
    // has the size of a time in milliseconds and must be refused since dates are in seconds. A
    // StartTime of 1800 minutes would be 30 hours, beyond the 1439 minutes at which a day ends.
    const struct {
        const char *file, *part;
        Engine::Json value;
        const char* problem;
    } cases[] = {
        {"metagame/events.json", "/Events/JetRush/Metadata/CostDiscount", 20, "CostDiscount is a fraction from 0 to 1"},
        {"metagame/events.json", "/Events/JetRush/Metadata/CostDiscount", "20", "CostDiscount is a fraction"},
        {"metagame/events.json", "/Events/SupplyRush/Metadata/Gold/Hard", -1, "Hard can't be negative"},
        {"metagame/events.json", "/Events/JetRush/LiveOpsInfo/StartDateUnix", 1'704'448'800'000, "in seconds since"},
        {"metagame/events.json", "/StratoCup/Cups/autumn/RewardRanges/1/Value", 10, "is a fraction from 0 to 1"},
        {"metagame/economy.json", "/DivAduz/Perks/0/Modifiers/UpgradeDurationDiscount", 20,
         "is a fraction from 0 to 1"},
        {"metagame/economy.json", "/PurchasableItems/MultiplyFirstCurrencyPackPurchase/Multiplier", -1,
         "can't be negative"},
        {"metagame/economy.json", "/PurchasableItems/DirectPurchases/name.change/Price/Hard", -100,
         "can't be negative"},
        {"metagame/social.json", "/ClanWars/Leagues/gold/Bonus", -1, "Bonus can't be negative"},
        {"metagame/social.json", "/ClanWars/Events/0/StartTime", 1800, "a time is a number of minutes from 0 to 1439"},
        {"aircraftdata.json", "/dart/PurchaseInfo/Soft", -100, "Soft can't be negative"},
        {"server/arena.json", "/seasonPrizes/0/amount", -300, "amount can't be negative"},
        {"server/store.json", "/products/20/discountRatio", 22, "discountRatio is a fraction from 0 to 1"},
    };
    for (const auto& [file, part, value, problem] : cases) {
        // Each case gets a fresh copy of the files. Loading ends with the first exception, so
        // mistakes gathered in one copy would hide each other.
        Support::ChangedContent content;
        // Indexing with a pointer creates members that don't exist yet. A misspelt path in the
        // table would therefore not fail here, but only when the expected message doesn't come.
        content.Change(file, [&](Engine::Json& document) { document[Engine::Json::json_pointer(part)] = value; });
        Engine::World world({.content = content.folder});
        // The colon after the file name belongs to the check: the message has to begin its
        // position with exactly this file, before the line number.
        EXPECT_THAT([] { ServerContent(""); },
                    testing::ThrowsMessage<std::runtime_error>(
                        testing::AllOf(testing::HasSubstr(std::string(file) + ":"), testing::HasSubstr(problem))))
            << part;
    }
}

// The counterpart of the test above: a general ban on negative numbers would be wrong. A modifier
// may slow an aircraft down, an action may cost points, and the changed StartUnix may lie before
// 1970.
TEST(ServerContent, AcceptsNegativeNumbersThatMakeSense) {
    Support::ChangedContent content;
    // The changes gather in a single copy of the files, because here none of them may stop the
    // loading.
    const auto set = [&](const char* file, const char* part, const Engine::Json& value) {
        content.Change(file, [&](Engine::Json& document) { document[Engine::Json::json_pointer(part)] = value; });
    };
    set("aircraftdata.json", "/dart/Upgrades/weapons/0/AttributesIncrement/SpeedIncrease", -0.1);
    set("client-new-economy.json", "/new_economy/aircrafts/dart/upgradePartAttributes/weapons/speed", -0.1);
    set("client-new-economy.json", "/new_economy/tierMultiplierOverride", {{"decals", -1}, {"paint_jobs", 2}});
    set("metagame/events.json", "/Events/JetRush/LiveOpsInfo/StartUnix", -1);
    // The path is assembled in a temporary string, whose characters stay valid until the call of
    // set has ended.
    for (const char* points : {"ScorePerKill", "KillScoreDeprecation", "RevengeKillBonus"}) {
        set("metagame/match.json", (std::string("/Scores/Deathmatch/") + points).c_str(), -5);
    }
    Engine::World world({.content = content.folder});
    // Both profiles are loaded, since some of the changes are in the file of the new economy and
    // others in files that the name doesn't tie to it.
    for (const char* profile : {"", "new-economy"}) EXPECT_NO_THROW(ServerContent{profile}) << profile;
}

// These values are suspicious but possible, so the server has to start and only write warnings.
// That is why one copy of the files can hold all the cases, unlike the test for errors.
TEST(ServerContent, WarnsOfUnusualNumbers) {
    const struct {
        const char *file, *part;
        Engine::Json value;
        const char* warning;
    } cases[] = {
        {"metagame/events.json", "/Events/BattleRush/Metadata/Soft", 50, "Soft is unusually large"},
        {"metagame/events.json", "/Events/JetRush/LiveOpsInfo/StartDateUnix", 9'999'999'999, "a date after 2100"},
        {"metagame/economy.json", "/PurchasableItems/MultiplyFirstCurrencyPackPurchase/Multiplier", 100, "a factor"},
        {"metagame/social.json", "/ClanWars/Leagues/gold/Bonus", 20, "Bonus is unusually large"},
        {"aircraftdata.json", "/dart/PurchaseInfo/TierMultiplier", 2, "TierMultiplier has no effect"},
    };
    Support::ChangedContent content;
    std::vector<testing::Matcher<std::string>> warnings;
    for (const auto& [file, part, value, warning] : cases) {
        content.Change(file, [&](Engine::Json& document) { document[Engine::Json::json_pointer(part)] = value; });
        // The file name becomes part of a regular expression, where its dot matches any character,
        // including the dot itself. The digits stand for the line, which this test leaves open.
        warnings.push_back(testing::ContainsRegex(std::string(file) + ":[0-9]+: .*" + warning));
    }
    Engine::World world({.content = content.folder});
    Support::LogLines& log = Support::LogLines::Of(world);
    ServerContent("");
    // Demands exactly one line for each case in any order. A value that causes two warnings, or a
    // warning about something unchanged, fails the test too.
    EXPECT_THAT(log.Take(), testing::UnorderedElementsAreArray(warnings));
}

TEST(ServerContent, WarnsOfEntriesThatReplaceOthers) {
    Support::ChangedContent content;
    // The duplicates are made by replacing text instead of editing parsed JSON, because a parsed
    // object can hold each name only once. Replace returns the line of the text, which the first
    // expectation below needs.
    const int line = content.Replace("server/store.json", R"({"id": "hard.pack.2",)", R"({"id": "hard.pack.1",)");
    content.Replace("metagame/events.json", R"("autumn": {)", R"("autumn": {}, "autumn": {)");
    const std::filesystem::path folder = content.folder / "configuration" / "metagame";
    // A forgotten backup in the same folder is read like the other files, so its sections compete
    // with those of game.json although no single file contains a duplicate.
    std::filesystem::copy_file(folder / "game.json", folder / "game_old.json");
    // Nothing is replaced here: the player gets both.
    const std::string gifts = R"("Items": [)",
                      gift = R"({"Id": "flare_1", "Metadata": {"id": "flare_1", "type": "consumable", "amount": 5}}, )";
    // Puts the same gift twice at the front of a list. The three warnings expected below are the
    // complete log, so a fourth one about this repetition would fail the test.
    content.Replace("daily-login-rewards.json", gifts, gifts + gift + gift);

    Engine::World world({.content = content.folder});
    Support::LogLines& log = Support::LogLines::Of(world);
    ServerContent("");
    EXPECT_THAT(log.Take(), testing::UnorderedElementsAre(
                                testing::HasSubstr("store.json:" + std::to_string(line) + ": An earlier entry"),
                                testing::HasSubstr("events.json: The name \"autumn\" comes twice"),
                                testing::HasSubstr("game_old.json: This file replaces what game.json says about ")));
}

/// What the server says after a text in one of its files was replaced.
struct Complaint {
    // The file is given relative to the server folder, which is why callers reach other folders
    // with "../". Content and world live only as long as the constructor; the two strings are what
    // remains of them.
    Complaint(const std::string& file, const std::string& text, const std::string& with) {
        const Support::ChangedContent content;
        const int line = content.Replace("server/" + file, text, with);
        // Keeps only the last part of the path, since "../metagame/social.json" isn't how the
        // server writes it. The slash in front ensures that the whole file name matches, and not
        // just the end of a longer one.
        place = "/" + std::filesystem::path(file).filename().string() + ":" + std::to_string(line) + ": ";
        Engine::World world({.content = content.folder});
        Support::LogLines& log = Support::LogLines::Of(world);
        try {
            ServerContent("");
            // With several warnings the lines are joined, so callers can search all of them at
            // once. If loading throws, the message holds only the error, even when warnings were
            // logged before it.
            message = Engine::Join(log.Take(), "\n");
        } catch (const std::exception& error) {
            message = error.what();
        }
    }

    /// File and line of the replaced text.
    std::string place;
    /// The error, or else the warnings.
    std::string message;
};

// Checks that a typing mistake leads the operator to the right place. For references between
// files, the place is that of the wrong name, not of the file in which it is lacking: "silber" in
// social.json is reported there, although the message says that clan-leagues.json lacks it.
TEST(ServerContent, NamesTheLineOfAnUnknownName) {
    // Long texts include neighbouring members to select one particular entry. Where a text ends
    // just before a number, the replacement adds a digit in front, so 500 would become 1500
    // without the table having to know the amount. Some rows expect an exception and others a
    // warning, for example durations such as "1.5d", which is reported as counting as 5d;
    // Complaint treats both alike.
    const struct {
        const char *file, *text, *with, *problem;
    } mistakes[] = {
        {"quests.json", "kill_jets", "kill_jet", "\"kill_jet\" is unknown. There are "},
        {"quests.json", "medium", "midium", "Quests.QuestChest.PointsPerQuest has no points for the difficulty midium"},
        {"quests.json", "\"kill_jets\", \"targets\": [", "\"kill_jets\", \"targets\": [1, ",
         "kill_jets needs as many targets as there are levels"},
        {"../metagame/social.json", "\"silver\": {", "\"silber\": {", "server/clan-leagues.json lacks silber"},
        {"battle-passes.json", "getKills", "getKils", "\"getKils\" is unknown"},
        {"battle-passes.json", "battlepassweekly", "weekly", "\"weekly\" is unknown"},
        {"battle-passes.json", "\"currency\"", "\"curency\"", "\"curency\" is unknown"},
        {"battle-passes.json", "\"chaff_1\"", "\"chaf_1\"", "There is no consumable chaf_1"},
        {"arms-race.json", "\"purchase_decal\"", "\"buy_decal\"", "\"buy_decal\" is unknown"},
        {"arms-race.json", "hardCurrency", "hardCurency", "\"hardCurency\" is unknown"},
        {"free-items.json", "flare_1", "flar_1", "There is no consumable flar_1"},
        {"feature-toggles.json", "\"eu\"", "\"ue\"", "\"ue\" is unknown. There are na, ap, eu, sa"},
        {"store.json", "\"type\": \"paintjob\"", "\"type\": \"paintJob\"", "\"paintJob\" is unknown"},
        {"store.json", "\"SectionId\": \"Lootbox\"", "\"SectionId\": \"Lootboxes\"",
         "Lootbox: metadata: SectionId: \"Lootboxes\" is unknown. There are Welcome, "},
        {"store.json", "\"name\": \"hard\"", "\"name\": \"hart\"", "There is no currency hart"},
        {"store.json", "\"sku\": \"offer.starter.2\"}, \"disc", "\"sku\": \"offer.starter\"}, \"disc",
         "productSkus in server/store.json lacks offer.starter"},
        {"store.json", "\"missile_rapid_fire_1\", \"type\": \"consumable\", \"metadata\": {\"Amount\"",
         "\"missile_rapid_fire_1\", \"type\": \"consumable\", \"metadata\": {\"Amont\"",
         "missile_rapid_fire_1: metadata: "},
        {"store.json", "{\"sku\": \"softpack1\"}", "{\"sku\": \"coins\"}",
         "settings/LocalBillingData.json lacks coins, so nobody can buy it"},
        {"store.json", "\"soft\", \"amount\": ", "\"soft\", \"amount\": 1",
         "settings/LocalBillingData.json has another amount for softpack1: "},
        {"store.json", "\"$", "\"$1", "has another price for hardpack1: $"},
        {"store.json", "\"durationInSeconds\": ", "\"durationInSeconds\": 1",
         "has another number of days for divaduz.weekly: "},
        {"new-player.json", "\"dart\"", "\"dard\"", "There is no aircraft dard"},
        {"../metagame/events.json", "\"Quality\": \"Diamond\"", "\"Quality\": \"Diamant\"",
         "There is no lootbox Diamant"},
        {"../metagame/events.json", "\"CostDiscount\"", "\"CostDiscont\"",
         "Events.JetRush.Metadata: \"CostDiscont\" is unknown"},
        {"../metagame/events.json", "\"Ufo\"", "\"Ufos\"", "\"Ufos\" is unknown. There are Ufo"},
        {"../metagame/events.json", "\"Duration\": \"4d\"", "\"Duration\": \"1.5d\"", "\"1.5d\" counts as 5d"},
        {"../metagame/events.json", "\"RepeatAfter\": \"2w\"", "\"RepeatAfter\": \"1w1w\"", "\"1w1w\" counts as 7d"},
        {"../metagame/social.json", "\"DiscordURL\": \"\"", "\"DiscordURL\": \"discord.gg/aces\"",
         "DiscordURL needs an address that begins with https://"},
        {"../metagame/economy.json", "\"piggybank.1\", \"PointsMaxAmount\": ",
         "\"piggybank.1\", \"PointsMaxAmount\": 9", "A full piggy bank brings only 0 diamonds instead of "},
        {"../metagame/economy.json", "\"name.change\": {", "\"nam.change\": {",
         "PurchasableItems.DirectPurchases lacks name.change"},
        {"../rankdata.json", "{\"Id\": \"ace2\"", "{\"Id\": \"ace1\", \"XpNeeded\": 1}, {\"Id\": \"ace2\"",
         "XpNeeded is less than for the rank before"},
        {"../client.json", "\"category\": \"flare\"", "\"category\": \"flar\"", "There is no consumable flar"},
        {"../aircraftdata.json", "\"PrefabIdentifier\": \"titan\"", "\"PrefabIdentifier\": \"titann\"",
         "titan: PrefabIdentifier: \"titann\" is unknown. There are "},
        // Titles without a text
        {"store.json", "\"titleKey\": \"offerStarterTitle\"", "\"subtitleKey\": \"offerSummerTitle\"",
         "There is no text offerSummerTitle"},
        {"battle-passes.json", "battlePassSeason", "battlePassSummer", "There is no text battlePassSummer"},
        {"../metagame/progress.json", "quest_kill_jets", "quest_kill_jet", "There is no text quest_kill_jet"},
        {"../daily-login-rewards.json", "premiumCalendarTitle", "summerTitle", "There is no text summerTitle"},
        {"contracts.json", "militaryContract_munitions", "Fuel depot", "There is no text Fuel depot"},
        // Rewards that players would never get
        {"contracts.json", "\"consumable\", \"category\": \"missile_fast_1\"", "\"lootbox\", \"category\": \"Gold\"",
         "Gold has the type \"lootbox\", but players get only these here: currency, consumable"},
        {"../daily-login-rewards.json",
         "\"missile_fast_1\", \"Metadata\": {\"id\": \"missile_fast_1\", \"type\": \"consumable\"",
         "\"Gold\", \"Metadata\": {\"id\": \"Gold\", \"type\": \"lootbox\"", "Gold has the type \"lootbox\""},
        {"arms-race.json", "\"soft\", \"type\": \"softCurrency\"", "\"desert_digital\", \"type\": \"paintJob\"",
         "players get only these here: currency, consumable, lootbox"},
        {"../metagame/economy.json", "\"EventId\": \"premium_week\",\n        \"Rewards\": [",
         "\"EventId\": \"premium_week\",\n        \"Rewards\": [{\"EnergyRefill\": true}, ",
         "Players get only the currencies and consumables of premium_week"},
    };
    for (auto& [file, text, with, problem] : mistakes) {
        const Complaint complaint(file, text, with);
        // Place and problem are searched separately, because a path such as
        // "Events.JetRush.Metadata: " may stand between them. If there are several lines, they
        // need not share the same one.
        EXPECT_THAT(complaint.message,
                    testing::AllOf(testing::HasSubstr(complaint.place), testing::HasSubstr(problem)));
    }
}

// Operators may write a title directly, in any language. The limit of this freedom is tested
// above, where offerSummerTitle in the same file is reported as a text that doesn't exist.
TEST(ServerContent, ATitleMayBeATextInsteadOfAKey) {
    for (const char* title : {"Summer sale", "Sommerangebot", "夏季特卖", ""}) {
        // Neither an error nor a warning may come, as the message would contain either of them.
        EXPECT_EQ(Complaint("store.json", "offerStarterTitle", title).message, "");
    }
}

TEST(ServerContent, NamesTheLineOfAWrongDailyReward) {
    const std::string file = "../daily-login-rewards.json";
    // The second replacement puts a minus sign in front of the existing number, so that 500
    // becomes -500 whatever the amount is.
    const Complaint unknown(file, "\"soft\": ", "\"sofd\": "), negative(file, "\"soft\": ", "\"soft\": -");
    // Place and problem are joined here, which is stricter than in the table above: nothing may
    // stand between the line number and the explanation.
    EXPECT_THAT(unknown.message, testing::HasSubstr(unknown.place + "There is no currency sofd"));
    EXPECT_THAT(negative.message, testing::HasSubstr(negative.place + "soft can't be negative"));
    EXPECT_THAT(Complaint(file, "Cumulative", "Cumulativ").message,
                testing::HasSubstr("progressionType: \"Cumulativ\" is unknown. There are Cumulative, Streak"));
    // Shows that the complaints above come from the wrong name and the minus sign: a larger amount
    // at the same spot is accepted without a word.
    EXPECT_EQ(Complaint(file, "\"soft\": ", "\"soft\": 1").message, "");
}

// Finds settings that are valid one by one but leave beginners without a game mode. These are
// warnings; the server starts nevertheless.
TEST(ServerContent, WarnsIfNewPlayersCannotFight) {
    // Switching off skirmish alone is fine, as other modes remain, whereas removing it altogether
    // is reported. Only without payload, skirmish and deathmatch is there nothing left to play.
    // Erasing the first rank has the same effect by another route, without touching the modes.
    const struct {
        const char* file;
        std::function<void(Engine::Json& document)> change;
        std::vector<std::string> warnings;
    } cases[] = {
        {"client.json",
         [](Engine::Json& client) { client["gamemodes"]["modes"].erase("skirmish"); },
         {"gamemodes lacks skirmish"}},
        {"client.json", [](Engine::Json& client) { client["gamemodes"]["modes"]["skirmish"]["enabled"] = false; }, {}},
        {"client.json",
         [](Engine::Json& client) {
             for (const char* mode : {"payload", "skirmish", "deathmatch"}) {
                 client["gamemodes"]["modes"][mode]["enabled"] = false;
             }
         },
         {"New players can't fight"}},
        {"rankdata.json", [](Engine::Json& ranks) { ranks.erase(0); }, {"New players can't fight"}},
    };
    for (auto& [file, change, warnings] : cases) {
        Support::ChangedContent content;
        content.Change(file, change);
        Engine::World world({.content = content.folder});
        Support::LogLines& log = Support::LogLines::Of(world);
        ServerContent("");
        std::vector<testing::Matcher<std::string>> expected;
        for (const std::string& warning : warnings) {
            // The warning points to client.json in each case, even when the cause is the change of
            // rankdata.json, since the modes are listed there.
            expected.push_back(testing::ContainsRegex("/client.json:[0-9]+: " + warning));
        }
        // An empty list of expectations demands an empty log, so the case without warnings is a
        // real check too.
        EXPECT_THAT(log.Take(), testing::ElementsAreArray(expected));
    }
}

TEST(ServerContent, FindsTheLongestMatch) {
    Support::ChangedContent content;
    const Engine::World world({.content = content.folder});
    content.Change("client.json",
                   [](Engine::Json& client) { client["gamemodes"]["modes"]["deathmatch"]["match_duration"] = 900; });
    // ServerContent reads the files when it is constructed, so a new object sees each change while
    // the World stays the same.
    EXPECT_EQ(ServerContent("").LongestMatch(), 900);
    // Rules for matches with bots can replace the duration of a mode. The search for the longest
    // match must include them: 1000 seconds for payload exceed the 900 set for deathmatch above.
    content.Change("server/bot-gamemodes.json", [](Engine::Json& rules) {
        rules["params"][0]["override_gamemodes"]["payload"]["override"] = {{"match_duration", 1000},
                                                                           {"override_match_duration", true}};
    });
    EXPECT_EQ(ServerContent("").LongestMatch(), 1000);
}

// The old economy unlocks tiers by rank, the new one by its own thresholds of experience. Nothing
// forces the two sets of numbers to agree, so an edit of only one of them is caught here.
TEST(ServerContent, TheSameRanksUnlockTiersInBothEconomies) {
    const Engine::World world({.content = "content"});
    const ServerContent content("new-economy");
    for (int tier = 2; tier <= 4; ++tier) {
        const int64_t xp = content.configs.Ranks().GetRankThatUnlocksTier(tier)->xpNeeded;
        const auto& economy = *content.configs.NewEconomyConfiguration();
        // Testing one point below the threshold and the threshold itself pins it down exactly. If
        // the rank for tier 2 needed 18,000 points, 17,999 must still give tier 1 and 18,000 must
        // give tier 2.
        EXPECT_EQ(economy.CalculatePlayerTierBasedOnXP(xp - 1), tier - 1);
        EXPECT_EQ(economy.CalculatePlayerTierBasedOnXP(xp), tier);
    }
}

/// Upgrades arrive at once in the new economy.
TEST(ServerContent, BoxesOfTheNewEconomyContainNothingThatShortensUpgrades) {
    const Engine::World world({.content = "content"});
    // The flag selects the profile and is also the expected result of the three comparisons below,
    // so the same lines check that the old economy has these consumables and no shards, and that
    // the new one has it the other way round.
    for (const bool newEconomy : {false, true}) {
        const ServerContent content(newEconomy ? "new-economy" : "");
        const auto& box = content.configs.Lootbox().GetQualityConfig("Bronze");
        // Checks the JSON in the first document besides the parsed configuration. The two could
        // differ if a profile were applied to only one of them.
        const Engine::Json sent = Engine::ParseJson(content.documents[0].data)["Lootbox"]["Qualities"]["Bronze"];
        // Searching the serialized text finds ids that begin with skip_upgrade at any depth,
        // whatever the duration at their end is.
        EXPECT_EQ(Engine::JsonText(sent["Consumables"]).find("skip_upgrade") == std::string::npos, newEconomy);
        EXPECT_EQ(std::ranges::count(box.consumables[0], "skip_upgrade_30m") == 0, newEconomy);
        EXPECT_EQ(box.tierRewards[0].MaxAmountOfShards() > 0, newEconomy);
    }
}

// Removes the template that gives a kind of quest its text. The warning names quests.json, where
// the quest is used, rather than the section in which the template is lacking.
TEST(ServerContent, AKindOfQuestNeedsAText) {
    Support::ChangedContent content;
    content.ChangeSections([](Engine::Json& sections) {
        if (sections.contains("Quests")) sections["Quests"]["Templates"].erase("win_matches");
    });
    Engine::World world({.content = content.folder});
    Support::LogLines& log = Support::LogLines::Of(world);
    ServerContent("");
    // Contains allows further warnings, since other parts of the configuration may also depend on
    // the removed template.
    EXPECT_THAT(log.Take(), testing::Contains(testing::ContainsRegex(
                                "/quests.json:[0-9]+: Quests.Templates has no text for the quest win_matches")));
}

// Gathers the keys first and looks them up together. They come from three sources with different
// rules: quests name their key in a template, types of missions are keys themselves, and actions
// of the arms race are put between "arms_race_" and "_description".
TEST(ServerContent, EveryGoalThatPlayersSeeHasAText) {
    Engine::World world({.content = "content"});
    const ServerContent content("");
    const Engine::Json texts = Engine::ParseJson(*Engine::ReadFile("content/localization/en-US.json"));
    std::vector<std::string> keys;
    for (auto& kind : content.quests.kinds) {
        keys.push_back(content.configs.Quests().GetTemplateById(kind.templateId).LocalizationKey());
    }
    for (const std::string_view type : MissionTypes()) keys.emplace_back(type);
    for (const std::string_view action : ScoreActionDisplayOrder) {
        keys.push_back("arms_race_" + std::string(action) + "_description");
    }
    // The expectation doesn't stop the loop, so one run lists each key that has no text.
    for (const std::string& key : keys) EXPECT_TRUE(texts.contains(key)) << key;
}

TEST(ServerContent, NamesTheLineOfAWrongWeekDay) {
    Support::ChangedContent content;
    // Days of the week are counted from 0 to 6, so 7 is the smallest number that is too large, and
    // the one somebody would write who counts from 1.
    content.ChangeSections([](Engine::Json& sections) {
        if (sections.contains("ClanWars")) sections["ClanWars"]["Events"][1]["WeekDay"] = 7;
    });
    Engine::World world({.content = content.folder});
    EXPECT_THAT([] { ServerContent(""); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr(
                    "social.json:1: ClanWars.Events.1.WeekDay: a day of the week is a number from 0")));
}

TEST_F(MetagameTest, APlayerWhoseAircraftWasRemovedGetsAnother) {
    Client client = NewPlayer();
    metagame->Change([](Request& request) {
        std::vector<std::string> ids;
        // The ids are read completely before the first account is changed, so the query is
        // finished by then. Simulated players are among them; their aircraft must be replaced as
        // well.
        for (auto rows = request.database.Run("SELECT id FROM account"); rows.Next();) ids.push_back(rows.Text(0));
        for (const std::string& id : ids) {
            // "balloon" serves as an aircraft that the configuration doesn't know, as if it had
            // been removed after the players got it.
            for (auto& aircraft : *request.Find(id)->player.mutable_aircrafts()) aircraft.set_aircraft_id("balloon");
        }
    });
    now += Day;  // so that the simulated players are updated too
    const auto player = client.LogIn();
    // The login shows a known aircraft in place of the unknown one, and it is selected, so the
    // player can fly at once. The account itself isn't cleaned up, as the last expectation shows,
    // so the old aircraft isn't lost if it comes back.
    ASSERT_EQ(player.aircrafts_size(), 1);
    EXPECT_TRUE(metagame->Content().configs.Aircrafts().GetAircraftById(player.aircrafts(0).aircraft_id()));
    EXPECT_TRUE(player.aircrafts(0).selected());
    metagame->Change([&](Request& request) {
        EXPECT_TRUE(request.Find(client.playerId)->FindAircraft("balloon")) << "it stays in the account";
    });
}

/// A server whose operator changes the configuration while the players are away.
struct ChangedServerTest : MetagameTest {
    ChangedServerTest() {
        // The database is a file in the data folder of the first world. Later worlds differ only
        // in their content, so accounts outlast each restart. The path has to be set before the
        // server starts.
        database = world.Options().data / "metagame.db";
        StartMetagame();
        client.CreateAccount();
    }
    // The server belongs to the base class and would outlive the members below. It must go before
    // the world and the files it works with, which are destroyed right after this body.
    ~ChangedServerTest() override { metagame.reset(); }

    // Plays a whole update: edits the sections, restarts the server on the edited files and logs
    // the player in. Tests that have already edited a file through content.Change pass a function
    // that does nothing, just to get the restart. Exceptions from loading the files reach the
    // caller, with the server stopped.
    protos::AuthenticateResponse LogInAfter(const std::function<void(Engine::Json& sections)>& change) {
        content.ChangeSections(change);
        // The old server is stopped before its world is destroyed, and the new world exists before
        // the new server starts, because a server needs its world for as long as it runs.
        metagame.reset();
        changed.reset();
        changed.emplace(Engine::WorldOptions{.content = content.folder});
        // The clock reads the fixture's value whenever it is asked. Tests can therefore advance
        // the time of a running server by changing that value, without another restart.
        changed->Time().SetWallClock([this] { return Engine::DateTime::FromUnixSeconds(now); });
        StartMetagame();
        return client.LogIn();
    }

    Support::ChangedContent content;
    // Stays empty until the first restart; up to then the world of the base class is in use.
    std::optional<Engine::World> changed;
    Client client{*this, {}, {}};
};

// Two selected decals on one aircraft meet a new limit of one. Both remain in the account and in
// the login; only the second is deselected, so the order in the account decides which one stays
// on.
TEST_F(ChangedServerTest, DecalsBeyondALowerLimitAreTakenOffButKept) {
    metagame->Change([&](Request& request) {
        for (const char* id : {"bullseye", "clover"}) {
            protos::Decal& decal = *request.Find(client.playerId)->player.add_decals();
            decal.set_id(id);
            decal.set_aircraft_id("dart");
            decal.set_selected(true);
            decal.set_created_at_unix(now);
            decal.set_effect_time(Day);
        }
    });
    const auto player = LogInAfter([](Engine::Json& sections) {
        if (sections.contains("Decals")) sections["Decals"]["MaxEquipped"] = 1;
    });
    ASSERT_EQ(player.decals_size(), 2);
    EXPECT_TRUE(player.decals(0).selected());
    EXPECT_FALSE(player.decals(1).selected());
}

TEST_F(ChangedServerTest, CalendarsThatAreSoldNeedNoDailyRewards) {
    content.Change("daily-login-rewards.json", [](Engine::Json& tracks) {
        // std::erase_if works on standard containers and not on a JSON value, so the test takes
        // the array inside it. Only the track of premium_week disappears; the rest of the file
        // stays as it is.
        std::erase_if(tracks.get_ref<Engine::Json::array_t&>(),
                      [](const Engine::Json& track) { return track["TrackId"] == "premium_week"; });
    });
    LogInAfter([](auto&) {});
    metagame->Change(
        [&](Request& request) { StartRewardTrack(request, *request.Find(client.playerId), "premium_week"); });
    const auto tracks =
        client.Ask<protos::v1::daily::GetAllRewardTracksResponse>("dailyLoginRewardsHandler.getAllPlayerRewardTracks");
    const auto bought =
        std::ranges::find(tracks.reward_tracks(), "premium_week", &protos::v1::daily::RewardTrack::track_id);
    ASSERT_NE(bought, tracks.reward_tracks().end());
    // Converts the answer with the same function that the store code uses, so the test covers the
    // format too. The seven days must come from elsewhere in the configuration, since the file no
    // longer has this calendar.
    EXPECT_EQ(Harrowen::DailyLoginRewards::ConvertRewardTrack(*bought)->dailyRewards.size(), 7u);
}

// Withdrawing a quality goes through three stages: some qualities vanish, then the rest, then they
// return. Boxes are shown as another quality or not at all, but the account must keep them
// throughout.
TEST_F(ChangedServerTest, LootboxesOfAWithdrawnQualityCanBeOpened) {
    std::string silver;
    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        player.player.clear_lootboxes();
        silver = player.AddLootbox("Silver").lootbox_id();
        player.AddLootbox("Diamond");
        // Lets the withdrawn box be in delivery, to see whether a delivery of something unknown is
        // carried along or gets stuck.
        player.StartDelivery(silver, DeliveryType::Lootbox, 3600);
    });
    Engine::Json all;
    auto player = LogInAfter([&](Engine::Json& sections) {
        if (!sections.contains("Lootbox")) return;
        // Saves the original qualities before two of them are erased, for the restoration at the
        // end. The function captures by reference, so the value is still there after the restart.
        all = sections["Lootbox"]["Qualities"];
        for (const char* withdrawn : {"Silver", "Diamond"}) sections["Lootbox"]["Qualities"].erase(withdrawn);
    });
    ASSERT_EQ(player.lootboxes_size(), 2);
    // Replacements go upwards so that nobody gets a worse box: Silver becomes Gold. Above Diamond
    // there is nothing better, so the best remaining quality has to do.
    EXPECT_EQ(player.lootboxes(0).quality(), "Gold") << "the next better one";
    EXPECT_EQ(player.lootboxes(1).quality(), "Platinum") << "the best one";
    EXPECT_EQ(player.pending_deliveries_size(), 1);

    // Returns a change that only refers to the given JSON. That is enough even for a temporary
    // argument, because it lives until the whole statement, including the restart, is finished.
    const auto setQualities = [](const Engine::Json& qualities) {
        return [&qualities](Engine::Json& sections) {
            if (sections.contains("Lootbox")) sections["Lootbox"]["Qualities"] = qualities;
        };
    };
    player = LogInAfter(setQualities(Engine::Json::object()));
    EXPECT_EQ(player.lootboxes_size(), 0);
    EXPECT_EQ(player.pending_deliveries_size(), 0) << "it would block all others";
    EXPECT_EQ(LogInAfter(setQualities(all)).lootboxes_size(), 2) << "they were only set aside";
}

TEST(ServerContent, ShardsOfBoxesNeedNoIdOfTheirOwn) {
    Support::ChangedContent files;
    // Without these ids the name of a currency has to come from somewhere else, or boxes would
    // contain shards with no usable key.
    files.Change("client.json", [](Engine::Json& client) {
        for (auto& shard : client["new_economy"]["currenciesConfig"]["Shards"]) shard.erase("id");
    });
    const Engine::World world({.content = files.folder});
    const ServerContent content("new-economy");
    Account player(content, {});
    player.player.set_tier(1);
    std::set<std::string> currencies;
    // The contents are drawn at random, so a single box may have no rare shards. A hundred boxes
    // make it practically sure that a set of the different keys shows them.
    for (int i = 0; i < 100; ++i) {
        const protos::Rewards box = DrawLootbox(content, player, "Diamond");
        for (auto& shards : box.new_currencies()) currencies.insert(std::string(shards.key()));
    }
    EXPECT_THAT(currencies, testing::Contains("rare_shard"));
    // Applies to each collected key, so one shard with a wrong or empty key among the hundred
    // boxes is enough to fail.
    EXPECT_THAT(currencies, testing::Each(testing::EndsWith("_shard")));
}

TEST_F(ChangedServerTest, AnUpgradeIsPaidInACurrencyThatHasAPrice) {
    // Sets the two prices of one upgrade, hands out an item so that the attempt has something to
    // upgrade, and returns the error code of paying in the given currency. Each call restarts the
    // server with the same account.
    const auto errorOf = [&](int hard, int soft, const char* currency) {
        LogInAfter([&](Engine::Json& sections) {
            if (!sections.contains("Missile")) return;
            sections["Missile"]["Missiles"]["missile_fast_1"]["UpgradeInfo"]["Cost"] = {{"Hard", hard}, {"Soft", soft}};
        });
        metagame->Change([&](Request& request) { request.Find(client.playerId)->AddItems("missile_fast_1", 1); });
        protos::UpgradeItemArgs args;
        args.set_item_id("missile_fast_1");
        args.set_amount(1);
        args.set_currency_to_be_used(currency);
        return client.ErrorOf("itemLevelsHandler.upgradeItem", args);
    };
    // A price of zero doesn't mean free as long as the other currency has a price; otherwise
    // players could choose diamonds here and pay nothing. Only when both are zero does the upgrade
    // cost nothing, as in the last case.
    EXPECT_EQ(errorOf(0, 45, "hard"), Codes::BadRequest);
    EXPECT_EQ(errorOf(0, 45, "soft"), "");
    EXPECT_EQ(errorOf(1, 0, "soft"), Codes::BadRequest);
    EXPECT_EQ(errorOf(0, 0, "soft"), "") << "it is free";
}

TEST_F(ChangedServerTest, NobodyLosesARankOrItsReward) {
    // Sets how many points each rank needs: 18,000 more than the rank before, unless xpNeeded contains it. A rank
    // brings one diamond per 1,000 points.
    const auto setRanks = [&](const std::map<std::string, int64_t>& xpNeeded) {
        content.Change("rankdata.json", [&](Engine::Json& ranks) {
            // The usual value advances with each rank, listed or not, so an exception moves only
            // its own rank: with 60,000 for the fourth rank, the thresholds are 0, 18,000, 36,000,
            // 60,000, 72,000 and so on.
            for (int64_t usual = 0; auto& rank : ranks) {
                const auto listed = xpNeeded.find(rank["Id"]);
                const int64_t points = listed == xpNeeded.end() ? usual : listed->second;
                rank["XpNeeded"] = points;
                rank["HardCurrencyReward"] = points / 1000;
                usual += 18'000;
            }
        });
        return LogInAfter([](auto&) {});
    };
    // Returns the diamonds of each letter about a promotion. Claimed amounts don't matter; the
    // number of letters and their contents show which promotions were rewarded, and how often.
    const auto letters = [&] {
        std::vector<int64_t> diamonds;
        const auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
        for (auto& letter : inbox.inboxes()) {
            if (letter.title() == "promoted") diamonds.push_back(letter.rewards().hard());
        }
        return diamonds;
    };
    setRanks({});
    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        // The usual threshold of this rank is 3 * 18,000 = 54,000, so 55,000 points lie just above
        // it.
        player.AddExperience(55'000);  // a wingman
        player.RememberRank();
    });
    // The rank now needs 60,000 points, more than the player has. Instead of a demotion, the
    // points are raised to the new threshold. It isn't a promotion, so there must be no letter.
    EXPECT_EQ(setRanks({{"wingman", 60'000}}).player_xp(), 60'000) << "ranks need more now";
    EXPECT_THAT(letters(), testing::IsEmpty());
    // The next rank drops to 60,000 points, which the player already has after the step before.
    // This is a real promotion, and its letter brings 60,000 / 1000 = 60 diamonds.
    EXPECT_EQ(setRanks({{"wingman2", 60'000}}).player_xp(), 60'000) << "ranks need less now";
    EXPECT_THAT(letters(), testing::ElementsAre(60));

    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        // Adds just the difference, so the total is 300,000 whatever the steps before left. The
        // highest usual threshold below that is 16 * 18,000 = 288,000.
        player.AddExperience(300'000 - player.XP());
        player.record.clear_rank();  // like an account from an earlier version, in which this was the rank "ace3"
    });
    EXPECT_EQ(client.LogIn().player_xp(), 300'000);
    // The second login must not send the letter again; the first one has to store the rank that
    // was rewarded.
    client.LogIn();
    // The thresholds passed since ace3 are 270,000 and 288,000. Their rewards, 270 and 288
    // diamonds, come together in one letter of 558.
    EXPECT_THAT(letters(), testing::UnorderedElementsAre(60, 270 + 288)) << "for colonel and colonel2, once";
}

/// A server whose operator plans cups.
struct PlannedCupTest : ChangedServerTest {
    /// Plans the cup for another date, once.
    void Plan(int64_t start, const Engine::Json& scores = {{"Generic", {{"Kills", 10}}}}) {
        // Changes only the cup "autumn". A minimum rank of 0 lets a new player take part, and
        // without RepeatAfter the cup happens on this single date. Points are given for the mode
        // deathmatch alone, the one that Win reports.
        LogInAfter([&](Engine::Json& sections) {
            if (!sections.contains("StratoCup")) return;
            Engine::Json& cup = sections["StratoCup"]["Cups"]["autumn"];
            cup["MinimumPlayerRank"] = 0;
            cup["Scores"] = {{"deathmatch", scores}};
            cup["LiveOpsInfo"]["StartDateUnix"] = start;
            cup["LiveOpsInfo"].erase("RepeatAfter");
        });
    }
    protos::GetPlayerPerfomanceResponse Standing() {
        return client.Ask<protos::GetPlayerPerfomanceResponse>("stratoCupHandler.getPlayerPerformance");
    }
    /// Counts a victory, and returns the points for it.
    int Win(const protos::PlayerEndMatchResult& result) {
        int points = 0;
        metagame->Change([&](Request& request) {
            protos::EndMatchArgs report;
            report.set_game_mode("deathmatch");
            points = CountMatchForCup(request, *request.Find(client.playerId), report, result, true, 0);
        });
        return points;
    }
};

TEST_F(PlannedCupTest, EachDateHasItsOwnPointsAndRewards) {
    protos::PlayerEndMatchResult result;
    result.set_kills(3);
    // Stores points under a key without a date, as they are found in a database from before the
    // update. Which cup they belong to has to be concluded from the dates.
    metagame->Change([&](Request& request) {
        request.SetScore("cup/StratoCup-cup-0", client.playerId, 500);  // from an earlier version
    });
    Plan(now - Day);
    EXPECT_EQ(Standing().score(), 500) << "the cup was running during the update";
    // Each round plays one date of the cup. Four days after the match the reward can be claimed;
    // another 26 days later the cup is planned anew, one hour ahead, and two hours later it is
    // running with neither points nor a claim.
    for (int month = 0; month < 3; ++month) {
        Win(result);
        // Three kills at 10 points each are 30. Only the first date still has the 500 points from
        // before the update, hence 530.
        EXPECT_EQ(Standing().score(), month == 0 ? 530 : 30) << month;
        now += 4 * Day;
        EXPECT_EQ(client.Ask<protos::ClaimRewardsResponse>("stratoCupHandler.claimRewards").error_code(), "") << month;
        EXPECT_TRUE(Standing().claimed());
        now += 26 * Day;
        Plan(now + 3600);
        now += 7200;
        EXPECT_EQ(Standing().score(), 0);
        EXPECT_FALSE(Standing().claimed());
    }
}

TEST_F(PlannedCupTest, NobodyNeedsToPlayBetweenTheUpdateAndTheNextDate) {
    metagame->Change([&](Request& request) { request.SetScore("cup/StratoCup-cup-0", client.playerId, 500); });
    // Here the cup begins after the update, while in the test above it was already running. This
    // decides whether the old points count. The player does nothing in between, so the server
    // can't rely on a request at the right time to clear them.
    Plan(now + 3600);
    now += 7200;
    EXPECT_EQ(Standing().score(), 0) << "these points are from the cup before the update";
}

TEST_F(PlannedCupTest, ANameWithoutATierCountsForAllTiers) {
    // Three conditions with different powers of ten let the digits of the sum show which rule
    // applied and how often.
    Plan(now - Day, {{"MissilesFired", {{"missile_fast", 10}, {"missile_fast_2", 100}}},
                     {"KillByMissiles", {{"missile_fast", 1000}}},
                     {"WonWithCondition", {{"flare", 10'000}}}});
    protos::PlayerEndMatchResult result;
    for (const char* id : {"missile_fast_1", "missile_fast_2", "missile_radar_jammer_1"}) {
        Protocol::Set(*result.mutable_consumables_used(), std::string(id), 2);
        Protocol::Set(*result.mutable_kill_by_missiles(), std::string(id), 1);
    }
    for (const char* id : {"flare_1", "flare_2"}) {
        // The value 3 must not multiply anything: this condition counts once per victory.
        Protocol::Set(*result.mutable_won_with_condition(), std::string(id), 3);
    }
    // The name without a tier covers both tiers: 4 missiles at 10 points. The second tier has an
    // entry of its own, which counts in addition: 2 at 100. Two kills bring 2000, and the flare
    // brings 10,000 once, although two tiers of it are reported. The radar jammer matches no name.
    // Together that is 12,240.
    EXPECT_EQ(Win(result), 4 * 10 + 2 * 100 + 2 * 1000 + 10'000);
}

TEST_F(ChangedServerTest, ClansKeepTheirOwnerAndTheirWar) {
    PrepareFounder(client);
    protos::CreateClanArgs args;
    args.set_name("Constant");
    args.set_tag("CST");
    args.set_auto_join(true);
    client.Ask<protos::CreateClanResponse>("clanHandler.createClan", args);
    const auto setRoles = [](int count) {
        return [count](Engine::Json& sections) {
            if (!sections.contains("Clan")) return;
            // Adds or removes roles at the second position, so the first and the last role stay
            // what they are. The last one is the owner's, as the check below assumes.
            Engine::Json& roles = sections["Clan"]["Roles"];
            while (int(roles.size()) > count) roles.erase(size_t(1));
            while (int(roles.size()) < count) roles.insert(roles.begin() + 1, roles[1]);
        };
    };
    // Going from more roles to fewer and back tests both directions of the conversion. Roles are
    // stored as an index, so the owner's index has to follow the end of the list.
    for (const int roles : {5, 3, 4}) {
        const auto clan = LogInAfter(setRoles(roles)).clan();
        EXPECT_TRUE(clan.is_owner_player()) << roles;
        const auto isOwner = [&](auto& member) { return member.role_index() >= roles - 1; };
        // Counting the owners also finds other members who reach the top index because the list
        // became shorter.
        EXPECT_EQ(std::ranges::count_if(clan.members(), isOwner), 1) << roles;
    }

    const auto war = [&] { return client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo"); };
    while (war().status() != "ongoing") now += 3600;
    const protos::ClanWarInfo running = war();
    // The events move one hour later in the first round and two hours earlier in the second, while
    // a war is being fought. Three hours pass after each change, and the war must keep its id
    // instead of being replaced by one with the new time.
    for (const int minutes : {60, -120}) {
        LogInAfter([&](Engine::Json& sections) {
            if (!sections.contains("ClanWars")) return;
            for (auto& event : sections["ClanWars"]["Events"]) {
                event["StartTime"] = event["StartTime"].get<int>() + minutes;
            }
        });
        now += 3 * 3600;
        EXPECT_EQ(war().war_id(), running.war_id()) << minutes;
    }
    // One minute after the end the finished war is still shown. A changed timetable must not let
    // another one begin on the same day.
    now = running.end_date() + 60;
    EXPECT_EQ(war().war_id(), running.war_id()) << "the next war begins on another day";
}

// Uses up the daily fights and then lowers the free attempts to one. The free attempts left must
// be reported as zero: after 5 fights, a plain difference would be 1 - 5 = -4.
TEST_F(ChangedServerTest, BoughtArenaAttemptsCountWhenThereAreFewerFreeOnes) {
    protos::SimulateArenaMatchRequest fight;
    auto arena = client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
    fight.set_defender_player_id(std::string(arena.challenge_lineup(0).player_id()));
    for (int i = 0; i < arena.match_daily_limit(); ++i)
        client.Ask<protos::ArenaMatchResponse>("arenaHandler.simulateMatch", fight);
    content.Change("server/arena.json", [](Engine::Json& rules) { rules["freeAttempts"] = 1; });
    LogInAfter([](auto&) {});
    arena = client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
    EXPECT_EQ(arena.daily_match_count_data().free_match_count(), 0);
}

TEST_F(ChangedServerTest, WithoutFreeItemsThereIsNone) {
    EXPECT_FALSE(client.LogIn().free_item().type().empty());
    Engine::Json all = Engine::Json::array();
    // Swapping serves both directions: the first change takes the items out of the file and keeps
    // them here, the second puts them back.
    const auto exchange = [&](Engine::Json& items) { std::swap(items, all); };
    content.Change("server/free-items.json", exchange);
    const auto none = LogInAfter([](auto&) {}).free_item();
    EXPECT_TRUE(none.type().empty());
    // With nothing to give, the item is marked as claimed, so that games don't offer it to the
    // player; a claim made nevertheless is refused.
    EXPECT_TRUE(none.claimed());
    EXPECT_EQ(client.ErrorOf("freeItemHandler.claim", protos::Response()), Codes::BadRequest);
    now += Day;
    const auto next = client.Ask<protos::FreeItem>("freeItemHandler.get");
    // Dividing by the length of a day compares the dates and ignores the time. The date must
    // advance even though there is still no item.
    EXPECT_EQ(next.refreshed_at() / Day, now / Day) << "otherwise games would ask again at once";
    content.Change("server/free-items.json", exchange);
    EXPECT_FALSE(LogInAfter([](auto&) {}).free_item().type().empty());
}

TEST_F(ChangedServerTest, ABattlePassThatIsSwitchedOffCountsNothing) {
    // The section stays complete and is only disabled, so the server must look at the switch and
    // not just at whether there are passes.
    LogInAfter([](Engine::Json& sections) { sections["BattlePass"]["Enabled"] = false; });
    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        protos::EndMatchArgs report;
        report.set_game_mode("deathmatch");
        protos::PlayerEndMatchResult& result = *report.add_teams()->add_players();
        result.set_player_id(client.playerId);
        result.set_score(900);
        // Settles a match with a score through the usual function. An empty result means that no
        // pass got points, not merely that they were hidden from the player.
        EXPECT_TRUE(SettleMatch(request, player, {}, report, result).battle_pass_delta_points().empty());
    });
}

TEST_F(ChangedServerTest, ABattlePassThatHasBegunStaysAsItIs) {
    const auto passes = [&] {
        std::map<std::string, protos::BattlePass> found;
        const auto reply = client.Ask<protos::GetActiveBattlePassesResponse>("battlePassHandler.getActiveBattlePasses");
        for (auto& pass : reply.battle_passes()) found[std::string(pass.type())] = pass;
        return found;
    };
    // The first parameter hides the fixture's clock of the same name; inside this function it
    // means the pass after the change. Experience and premium are compared with the values that
    // the records below get.
    const auto expectTheSame = [&](const protos::BattlePass& now, const protos::BattlePass& before) {
        EXPECT_EQ(now.id(), before.id());
        EXPECT_EQ(now.end_date(), before.end_date());
        EXPECT_EQ(now.current_experience(), 450);
        EXPECT_TRUE(now.paid_for_premium());
    };
    // Earlier versions stored only an id for each season.
    metagame->Change([&](Request& request) {
        auto& records = *request.Find(client.playerId)->record.mutable_battle_passes();
        records.Clear();
        for (size_t i = 0; i < request.content.battlePasses.size(); ++i) {
            localserver::BattlePassRecord& record = *records.Add();
            // The id combines the number of the season with the position of the pass. On day
            // 19,723 a pass of 28 days at the first position gets 19,723 / 28 = 704, and so the id
            // 7041. Both parts depend on the configuration, which is why a later change could make
            // the stored id point to another season.
            record.set_id(Today() / request.content.battlePasses[i].days * 10 + int64_t(i) + 1);
            record.set_experience(450);
            record.set_premium(true);
        }
    });
    const auto before = passes();
    ASSERT_EQ(before.size(), 2u);
    // Comparing a pass with itself makes the first two checks trivial; what counts is that the old
    // records brought their experience and premium along.
    for (auto& [type, pass] : before) expectTheSame(pass, pass);

    content.Change("server/battle-passes.json", [](Engine::Json& offers) {
        // The copy is taken before the number of days changes and then goes to the front. This
        // disturbs both parts of the old ids at once: the season through the 27 days, and the
        // position through the shift of the other passes.
        Engine::Json another = offers[0];
        another["type"] = "battlepassweeklylegacyserver";
        offers[0]["days"] = 27;
        offers.insert(offers.begin(), another);
    });
    LogInAfter([](auto&) {});
    auto after = passes();
    EXPECT_EQ(after.size(), 3u);
    for (auto& [type, pass] : before) expectTheSame(after[type], pass);
    // The new pass now has the position at which the old record was stored, and must not inherit
    // the premium from it.
    EXPECT_FALSE(after["battlepassweeklylegacyserver"].paid_for_premium());

    // The end date itself already belongs to the next season: new id, no experience, and an end
    // that lies later.
    now = before.at("battlepass").end_date();
    after = passes();
    EXPECT_EQ(after["battlepass"].current_experience(), 0);
    EXPECT_NE(after["battlepass"].id(), before.at("battlepass").id());
    EXPECT_GT(after["battlepass"].end_date(), now);
}

TEST_F(ChangedServerTest, CalendarsEndOnTheirDateAndStreaksNeedEveryDay) {
    // Returns an empty track if the player doesn't have this calendar, so the checks below can
    // compare its id without a special case.
    const auto calendar = [&](const std::string& id) {
        const auto reply = client.Ask<protos::v1::daily::GetAllRewardTracksResponse>(
            "dailyLoginRewardsHandler.getAllPlayerRewardTracks");
        const auto found = std::ranges::find(reply.reward_tracks(), id, &protos::v1::daily::RewardTrack::track_id);
        return found == reply.reward_tracks().end() ? protos::v1::daily::RewardTrack() : *found;
    };
    const auto letters = [&] {
        const auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
        return std::ranges::count(inbox.inboxes(), "dailyRewardsTitle", &protos::InboxMessage::title);
    };
    // The request starts the calendar for this player while it has no end date. The limit set
    // afterwards must apply to it as well.
    calendar("event_week");  // begins before the operator limits it
    const int64_t end = now + 3 * Day;
    content.Change("daily-login-rewards.json", [&](Engine::Json& tracks) {
        tracks[0]["progressionType"] = "Streak";
        tracks[1]["ExpiresAt"] = Engine::DateTime::FromUnixSeconds(end).ToString("yyyy-MM-ddTHH:mm:ssZ");
    });
    LogInAfter([](auto&) {});
    EXPECT_EQ(calendar("event_week").expiration_time().seconds(), end);
    now += Day;
    const auto isOpen = [&](int day) {
        // CLAIMED means here that the reward is ready, not that the player has it; that would be
        // COLLECTED. Days count from 1 and the list from 0.
        return calendar("monthly_pilot").daily_rewards(day - 1).status() == protos::v1::daily::CLAIMED;
    };
    EXPECT_TRUE(isOpen(2));
    EXPECT_EQ(letters(), 0);
    // Now four days have passed since the start, one more than event_week lasts. The player's last
    // visit was three days ago, so the streak is broken and starts again with the first day.
    now += 3 * Day;
    EXPECT_TRUE(isOpen(1));
    EXPECT_FALSE(isOpen(2)) << "the player missed a day";
    EXPECT_EQ(calendar("event_week").track_id(), "");
    EXPECT_EQ(letters(), 2) << "the player gets what they could have collected, from each calendar";
    // Without an id the client gets another account. A new player must not receive a calendar
    // whose date has passed.
    client.playerId.clear();
    client.CreateAccount();
    EXPECT_EQ(calendar("event_week").track_id(), "");
}

TEST_F(ChangedServerTest, ACalendarCanFollowAnotherOne) {
    content.Change("daily-login-rewards.json", [](Engine::Json& tracks) {
        // The copy is made first, so the follower keeps all of its days while the original is
        // reduced to one. Each names the other as its successor, which forms a circle.
        Engine::Json follower = tracks[0];
        tracks[0]["NextTrackId"] = follower["TrackId"] = "monthly_ace";
        follower["NextTrackId"] = "monthly_pilot";
        tracks[0]["rewardsPerDay"] = {{"1", {{"Currencies", {{"soft", 500}}}}}};
        tracks.push_back(follower);
    });
    LogInAfter([](auto&) {});
    const auto calendars = [&] {
        const auto reply = client.Ask<protos::v1::daily::GetAllRewardTracksResponse>(
            "dailyLoginRewardsHandler.getAllPlayerRewardTracks");
        std::string text;
        for (auto& track : reply.reward_tracks()) {
            const bool isReady = track.daily_rewards(0).status() == protos::v1::daily::CLAIMED;
            // Writes the monthly calendars as one text, with an exclamation mark if the first day
            // is ready. This also shows if both calendars were there at once.
            if (track.track_id().starts_with("monthly")) text += std::string(track.track_id()) + (isReady ? "! " : " ");
        }
        return text;
    };
    ASSERT_EQ(calendars(), "monthly_pilot! ");
    protos::v1::daily::CollectTrackRewardArgs first;
    first.set_track_id("monthly_pilot");
    first.set_day(1);
    client.Ask<protos::v1::daily::CollectTrackRewardResponse>("dailyLoginRewardsHandler.collectTrackReward", first);
    // Collecting the only day completes the first calendar, and the follower takes its place
    // immediately. Its first reward has to wait until tomorrow, or a change of calendars would
    // bring two rewards in one day.
    EXPECT_EQ(calendars(), "monthly_ace ") << "one reward a day";
    now += Day;
    EXPECT_EQ(calendars(), "monthly_ace! ");
}

TEST_F(ChangedServerTest, BoxesCanBeThePrizeOfTheArmsRace) {
    content.Change("server/arms-race.json", [](Engine::Json& races) {
        const Engine::Json boxes{{"rewards", {{{"id", "Gold"}, {"type", "lootbox"}, {"amount", 2}}}}};
        races["armsRaceOuterEvents"][0]["ostrelRewards"] = {{"0", boxes}};
        // Without rewards for milestones, the letter at the end contains just the two boxes, so
        // the coins can be attributed to them.
        races["armsRaceOuterEvents"][0]["outerEventMilestoneRewards"] = Engine::Json::array();
    });
    LogInAfter([](auto&) {});
    const protos::OuterEventInfo race =
        client.Ask<protos::GetArmsRaceEventsResponse>("armsRaceHandler.getArmsRaceEvents").outer_events(0);
    metagame->Change([&](Request& request) {
        constexpr int Score = 10'000;
        // The points are set in two places, the player's own record and the table of the bracket,
        // because a direct change skips the action that would normally update both.
        request.Find(client.playerId)->record.mutable_arms_race()->set_score(Score);
        request.SetScore(std::string(race.bracket_id()), client.playerId, Score);
    });
    now = race.outer_event_end_date();
    // The list is copied out of the answer, which is a temporary, so the search result below stays
    // valid.
    const auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll").inboxes();
    const auto letter = std::ranges::find(inbox, "arms_race_title", &protos::InboxMessage::title);
    ASSERT_NE(letter, inbox.end());
    const auto before = client.LogIn();
    protos::ClaimInboxArgs claim;
    claim.set_inbox_id(letter->inbox_id());
    client.Ask<protos::Rewards>("inboxHandler.claim", claim);
    const int64_t coins = client.LogIn().player_soft_currency() - before.player_soft_currency();
    const LootboxRewardsConfig& gold = metagame->Content().configs.Lootbox().GetQualityConfig("Gold").tierRewards[0];
    // The contents are random, but each of the two boxes lies within the limits of its quality.
    // With 100 to 200 coins per box, the player must get from 200 to 400. Less than that would
    // mean that only one box was opened.
    EXPECT_GE(coins, 2 * gold.minSoftCurrency);
    EXPECT_LE(coins, 2 * gold.maxSoftCurrency);
}

TEST_F(ChangedServerTest, SimulatedClansBeginInTheLeagueOfTheirHonor) {
    // Erases from back to front, because removing the element at 1 first would move the one at 2.
    content.Change("server/clan-leagues.json", [](Engine::Json& leagues) { leagues.erase(2), leagues.erase(1); });
    LogInAfter([](auto&) {});
    // A new database makes the server create its simulated clans again, this time with the changed
    // leagues. Those in the old database were created before the change.
    database = world.Options().data / "new.db";
    StartMetagame();
    const auto clans = NewPlayer().Ask<protos::SearchClanResponse>("clanHandler.getClanSuggestions").clans();
    ASSERT_GT(clans.size(), 0);
    for (auto& clan : clans) EXPECT_EQ(clan.league(), "bronze");
}

TEST_F(ChangedServerTest, AnExtendedCalendarGoesOn) {
    const auto tracks = [&] {
        return client.Ask<protos::v1::daily::GetAllRewardTracksResponse>(
            "dailyLoginRewardsHandler.getAllPlayerRewardTracks");
    };
    const int64_t end = now + 3 * Day;
    // Moves the end of the calendar, restarts the server and returns the player's track. The
    // calendar must be running at that time, since the search result is dereferenced.
    const auto endAt = [&](int64_t time) {
        content.Change("daily-login-rewards.json", [&](Engine::Json& configured) {
            configured[1]["ExpiresAt"] = Engine::DateTime::FromUnixSeconds(time).ToString("yyyy-MM-ddTHH:mm:ssZ");
        });
        LogInAfter([](auto&) {});
        const auto all = tracks().reward_tracks();
        return *std::ranges::find(all, "event_week", &protos::v1::daily::RewardTrack::track_id);
    };
    const std::string id(endAt(end).id());
    now = end + Day;  // the player comes late
    // At this moment the old end has passed, but the server hears of the extension before the
    // player asks again. The calendar continues under the same id as if it had never ended.
    EXPECT_EQ(endAt(end + 2 * Day).id(), id);
    now = end + 3 * Day;
    // This request notices the end, which sends the open rewards by letter. The extension
    // afterwards therefore meets a calendar that has already been closed.
    const auto ended = tracks().reward_tracks();
    EXPECT_EQ(std::ranges::count(ended, "event_week", &protos::v1::daily::RewardTrack::track_id), 0);
    const auto extended = endAt(end + 7 * Day);
    EXPECT_EQ(extended.id(), id) << "extended after its end";
    // The second day was delivered by letter and must not be given twice. The third becomes ready,
    // so the player continues where the calendar stopped.
    EXPECT_EQ(extended.daily_rewards(1).status(), protos::v1::daily::COLLECTED) << "it came by letter";
    EXPECT_EQ(extended.daily_rewards(2).status(), protos::v1::daily::CLAIMED);
    // After almost a year, a later date no longer counts as an extension. The player gets a fresh
    // calendar with a new id.
    now = end + 360 * Day;
    EXPECT_NE(endAt(end + 365 * Day).id(), id) << "a new event with the same calendar";
}

TEST_F(ChangedServerTest, AClockThatWasAheadDoesNotStartACalendarAgain) {
    const auto calendar = [&] {
        const auto reply = client.Ask<protos::v1::daily::GetAllRewardTracksResponse>(
            "dailyLoginRewardsHandler.getAllPlayerRewardTracks");
        const auto found =
            std::ranges::find(reply.reward_tracks(), "event_week", &protos::v1::daily::RewardTrack::track_id);
        return found == reply.reward_tracks().end() ? protos::v1::daily::RewardTrack() : *found;
    };
    content.Change("daily-login-rewards.json", [&](Engine::Json& tracks) {
        tracks[1]["ExpiresAt"] = Engine::DateTime::FromUnixSeconds(now + 5 * Day).ToString("yyyy-MM-ddTHH:mm:ssZ");
    });
    LogInAfter([](auto&) {});
    const std::string id(calendar().id());
    // Each error is longer than the five days that the calendar has left, so it ends in the wrong
    // future and the server may record that. After the clock is corrected, the same calendar must
    // be back, even after a jump of a year, as its date in the configuration hasn't changed.
    for (const int64_t error : {6 * Day, 40 * Day, 365 * Day}) {
        now += error;
        client.LogIn();
        EXPECT_EQ(calendar().id(), "") << error;
        now -= error;
        client.LogIn();
        EXPECT_EQ(calendar().id(), id) << error;
    }
}

TEST_F(ChangedServerTest, LongerLeaguePeriodsCostNobodyALeague) {
    metagame->ServeTesters();
    // Both requests use the same message: in the first the number is the index of the league, in
    // the second it is the points that ensure a promotion from league 5 to league 6.
    protos::SetLeagueScore league, best;
    league.set_score(5);
    best.set_score(1'000'000);
    client.Ask<protos::Response>("leaguesCheatsHandler.setLeagueIndex", league);
    client.Ask<protos::Response>("leaguesCheatsHandler.setLeagueScore", best);
    now += 7 * Day;
    ASSERT_EQ(client.LogIn().league_index(), 6);
    const auto player = LogInAfter([](Engine::Json& sections) {
        // The new period of 14 days is longer than the week that has just brought the promotion.
        // Dividing time differently must not look like a missed or repeated period, which could
        // move the player down.
        if (sections.contains("Leagues")) sections["Leagues"]["Schedule"]["Duration"] = 14 * Day;
    });
    EXPECT_EQ(player.league_index(), 6);
}

TEST_F(ChangedServerTest, NewPlayersFillTheLeaguesTablesBeforeAnotherBegins) {
    LogInAfter([](Engine::Json& sections) {
        if (sections.contains("Leagues")) sections["Leagues"]["MaxBracketSize"] = 2;
    });
    const auto rivalOf = [](Client& player) {
        const auto board = player.Ask<protos::PlayerLeaderboard>("leaderboardHandler.getLeagueLeaderboard");
        EXPECT_EQ(board.leaders_size(), 2);
        // The comparison yields 0 or 1 and serves as the index: if the player is first, the rival
        // is at 1, otherwise at 0. This relies on tables of exactly two.
        return std::string(board.leaders(board.leaders(0).player_id() == player.playerId).player_id());
    };
    std::vector<Client> players;
    // Each player asks for the table right after being created, so they join the leagues one after
    // another. The tables show two entries from the beginning, also for a player whose partner
    // hasn't come yet.
    for (int i = 0; i < 14; ++i) rivalOf(players.emplace_back(NewPlayer()));
    // Flipping the lowest bit gives the partner: 0 and 1 belong together, then 2 and 3, up to 12
    // and 13. A table begun before the last one was full would break these pairs.
    for (size_t i = 0; i < players.size(); ++i) EXPECT_EQ(rivalOf(players[i]), players[i ^ 1].playerId) << i;
}

TEST_F(ChangedServerTest, ACalendarBeginsWithItsFirstDay) {
    content.Change("daily-login-rewards.json", [](Engine::Json& tracks) {
        Engine::Json days = tracks[0]["rewardsPerDay"];
        // As text, "10" comes before "2". The days must be sorted as numbers, or the tenth day
        // would follow the first.
        tracks[0]["rewardsPerDay"] = {{"10", days["10"]}, {"2", days["2"]}, {"1", days["1"]}};
    });
    LogInAfter([](auto&) {});
    // A new account gets its calendar from the changed file; the old one began with the days from
    // before.
    client.playerId.clear();
    client.CreateAccount();
    const auto reply =
        client.Ask<protos::v1::daily::GetAllRewardTracksResponse>("dailyLoginRewardsHandler.getAllPlayerRewardTracks");
    std::vector<int> days;
    for (auto& day : reply.reward_tracks(0).daily_rewards()) days.push_back(int(day.day()));
    EXPECT_THAT(days, testing::ElementsAre(1, 2, 10));
}

TEST_F(ChangedServerTest, SeasonalEventsMayHaveAnEndDateOrNoDates) {
    const auto announce = [&](const Engine::Json& dates) {
        LogInAfter([&](Engine::Json& sections) {
            if (sections.contains("SeasonalEvents")) sections["SeasonalEvents"]["Ufo"]["LiveOpsInfo"] = dates;
        });
        return metagame->Content().configs.SeasonalEventsData().IsUfoAvailable();
    };
    EXPECT_TRUE(announce({{"StartUnix", now - Day}, {"EndUnix", now + Day}}));
    const int64_t twoYears = (365 + 366) * Day;
    // Dates from two years ago count again this year. Two years have 731 days only if they contain
    // a leap day; otherwise the dates fall one day earlier in the calendar. The end has a spare
    // day for this: the event then runs from two days ago until tomorrow.
    EXPECT_TRUE(announce({{"StartUnix", now - Day - twoYears}, {"EndUnix", now + 2 * Day - twoYears}}));
    // No dates mean that the event never takes place, not that it runs all the time. The server
    // must accept this without an error.
    EXPECT_FALSE(announce(nullptr));
}

/// Counts what the player owns and would miss.
std::map<std::string, int64_t> PossessionsOf(const localserver::AccountRecord& record) {
    const protos::AuthenticateResponse& player = record.player();
    std::map<std::string, int64_t> owned{
        {"coins", player.player_soft_currency()},    {"diamonds", player.player_hard_currency()},
        {"experience", player.player_xp()},          {"tier", player.tier()},
        {"lootboxes", player.lootboxes_size()},      {"club", player.div_aduz_pass_until()},
        {"piggy bank", record.piggy_bank().points()}};
    // Entries with the same name are added up, here and for the consumables, so splitting or
    // merging them in the account doesn't look like a loss.
    for (auto& one : player.player_currencies()) owned[std::string(one.key())] += one.value();
    for (auto& item : player.consumables()) owned[std::string(item.item_id())] += item.amount();
    for (auto& aircraft : player.aircrafts()) {
        int64_t& levels = owned["aircraft " + std::string(aircraft.aircraft_id())];
        // Starts at one, so an aircraft without upgrades still counts as a possession and its
        // disappearance as a loss. Contracts use the same trick below.
        levels = 1;
        for (auto& part : aircraft.upgrades()) levels += part.value();
    }
    for (auto& decal : player.decals()) owned["decal " + std::string(decal.id())] += decal.effect_time();
    for (auto& paint : player.paint_jobs()) {
        ++owned["paint job " + std::string(paint.id()) + " of " + std::string(paint.aircraft_id())];
    }
    for (auto& contract : record.contracts()) {
        owned["contract " + std::string(contract.key())] = 1 + contract.value().level();
    }
    for (auto& pass : record.battle_passes()) {
        // The premium adds one to the experience, so losing it lowers the number even if the
        // points remain.
        owned["battle pass " + std::to_string(pass.id())] = pass.experience() + pass.premium();
    }
    for (auto& track : record.reward_tracks()) {
        // Counts the days of the calendar and not their state, as rewards that become ready or are
        // collected are no loss.
        owned["calendar " + std::string(track.track_id())] = track.daily_rewards_size();
    }
    for (auto& letter : record.inbox().inboxes()) owned["letter " + std::string(letter.inbox_id())] = 1;
    return owned;
}

/// Lets an operator change any of the configuration files while a rich player is away, and restore it later.
struct OperatorTest : ChangedServerTest {
    OperatorTest() {
        metagame->Change([this](Request& request) { GiveEverything(request, *request.Find(client.playerId)); });
        client.LogIn();
        client.VisitTheHangar();
        // The server is stopped before its database is copied, so the copy is complete and not in
        // the middle of being written.
        metagame.reset();
        std::filesystem::copy_file(database, saved);
        // The possessions are measured only after a restart and a visit with unchanged files. What
        // these alone bring about is thus part of the comparison value and isn't blamed on a
        // change.
        Return();
        before = Possessions();
    }

    void Return() {
        LogInAfter([](auto&) {});
        client.VisitTheHangar();
    }

    std::map<std::string, int64_t> Possessions() {
        std::map<std::string, int64_t> owned;
        metagame->Change([&](Request& request) { owned = PossessionsOf(request.Find(client.playerId)->record); });
        return owned;
    }

    /// Returns what is wrong. Empty if the server names the file and the line of a mistake, or if the player
    /// loses nothing.
    std::string Try(const std::vector<Support::OperatorChange>& changes) {
        // Each attempt starts from the same saved account, so changes tried one after another
        // don't influence each other. The server must have released the file before it is
        // overwritten.
        metagame.reset();
        std::filesystem::copy_file(saved, database, std::filesystem::copy_options::overwrite_existing);
        std::string problem;
        bool isMistake = false;
        for (const auto& change : changes) content.Change(change.file, change.apply);
        try {
            Return();
            // A change can spare existing accounts and still break the creation of new ones, so a
            // beginner visits too.
            NewPlayer().VisitTheHangar();
        } catch (const std::exception& error) {
            // An exception counts as a reported mistake only if the server didn't start and the
            // message begins with the path of a changed file and a colon. An error from a running
            // server, or one that blames another file, is a problem.
            isMistake = !metagame && std::ranges::any_of(changes, [&](auto& change) {
                const std::string file = (content.folder / "configuration" / change.file).string();
                return std::string(error.what()).starts_with(file + ":");
            });
            if (!isMistake) problem = error.what();
        }
        // The files are restored after errors as well, before the function can return, so the next
        // attempt finds them unchanged.
        for (const auto& change : changes) content.Restore(change.file);
        if (isMistake || !problem.empty()) return problem;
        // The player comes back once more with the original files. Things that were merely set
        // aside during the change are there again and don't count as lost.
        Return();
        const auto now = Possessions();
        for (const auto& [name, amount] : before) {
            const auto left = now.find(name);
            const int64_t rest = left == now.end() ? 0 : left->second;
            // Only less than before is a problem; gains and new names are ignored. A name that is
            // gone counts as zero, so the result may read "coins: 400 of 500; ".
            if (rest < amount) problem += name + ": " + std::to_string(rest) + " of " + std::to_string(amount) + "; ";
        }
        return problem;
    }

    const std::filesystem::path saved = world.Options().data / "saved.db";
    std::map<std::string, int64_t> before;
};

TEST_F(OperatorTest, NobodyLosesAnythingThroughAChange) {
    constexpr size_t Some = 10;
    // Tries a selection, one change at a time, so that a failure can be attributed to the name in
    // the message.
    for (const Support::OperatorChange& change : Support::OperatorChanges::Chosen(Some)) {
        EXPECT_EQ(Try({change}), "") << change.name;
    }
}

TEST_F(OperatorTest, NumbersMayBeInQuotes) {
    // Applies the changes together and expects exactly the same possessions, not just no loss: a
    // number in quotes must mean the same as without them.
    for (const auto& change : Support::OperatorChanges::QuotedNumbers()) content.Change(change.file, change.apply);
    EXPECT_NO_THROW(Return());
    EXPECT_EQ(Possessions(), before);
    EXPECT_NO_THROW(NewPlayer().VisitTheHangar());
}

}  // namespace
}  // namespace Stratolance::Local
