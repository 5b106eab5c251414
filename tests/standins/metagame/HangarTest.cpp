/*
 * Exercises the player's economy from purchase to reward: buying products, aircraft and cosmetics,
 * waiting for upgrades and lootboxes, collecting contracts, spending items and energy, and keeping
 * it all in a database. Some tests send named requests through a client and compare login answers
 * taken before and after; others build an account directly on server content and call the reward
 * functions without a connection. The fixture shares the metagame, the database path and the clock
 * value now, and a test waits by adding seconds to now. A test that needs other content must build
 * the changed world first, then replace the metagame and create a new account in it.
 */
#include "data/cosmetics/DecalData.h"
#include "data/economy/PurchasableData.h"
#include "data/economy/SkipDeliveryCostData.h"
#include "data/items/ConsumablesData.h"
#include "data/items/LootboxData.h"
#include "data/social/NameChange.h"
#include "protocol/account_match/change_name.pb.h"
#include "protocol/economy/activate_item.pb.h"
#include "protocol/economy/claim_aircraft_upgrade.pb.h"
#include "protocol/economy/claim_lootbox_rewards.pb.h"
#include "protocol/economy/direct_purchase.pb.h"
#include "protocol/economy/military_contracts.pb.h"
#include "protocol/economy/purchase_aircraft.pb.h"
#include "protocol/economy/purchase_aircraft_upgrade.pb.h"
#include "protocol/economy/purchase_decal.pb.h"
#include "protocol/economy/purchase_lootbox_instant_open.pb.h"
#include "protocol/economy/purchase_paint_job.pb.h"
#include "protocol/economy/select_aircraft.pb.h"
#include "protocol/economy/select_decal.pb.h"
#include "protocol/economy/start_lootbox_delivery.pb.h"
#include "protocol/social/arms_race.pb.h"
#include "standins/metagame/Account.h"
#include "standins/metagame/ChatGuests.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Lootboxes.h"
#include "standins/metagame/Neighbours.h"
#include "standins/metagame/ServerContent.h"
#include "standins/metagame/Support.h"
#include "support/ChangedContent.h"

namespace Stratolance::Local {
namespace {

// The client is a member, so its player exists before the test body runs. A test that replaces
// metagame has to renew the account or the client as well, because this player was registered with
// the earlier one.
struct HangarTest : MetagameTest {
    Client client = NewPlayer();

    protos::DirectPurchaseArgs Product(const std::string& id) {
        protos::DirectPurchaseArgs args;
        args.set_product_id(id);
        return args;
    }
    // The id joins aircraft, part and level with colons: "dart:turbo:2" asks for level 2 of the
    // turbo on the dart.
    protos::PurchaseAircraftUpgradeArgs Upgrade(const std::string& id) {
        protos::PurchaseAircraftUpgradeArgs args;
        args.set_upgrade_id(id);
        return args;
    }
};

// The third argument of Ask identifies the purchase. Three requests with "the key" are charged
// once and one request with "another key" is charged again, so four requests cost 2 * price in
// total.
TEST_F(HangarTest, ARepeatedRequestBuysOnlyOnce) {
    // Needs a player who owns missile_fast_1, because the search result is dereferenced without a
    // check. The starting inventory provides it.
    const auto missilesOf = [](const protos::AuthenticateResponse& player) {
        return std::ranges::find(player.consumables(), "missile_fast_1", &protos::Consumable::item_id)->amount();
    };
    const auto begun = client.LogIn();
    const int64_t before = begun.player_soft_currency();
    const auto args = Product("consumable.missile.missile_fast");
    const auto& pack = *metagame->Content().configs.Purchasables().GetProductById(args.product_id());
    const int64_t price = pack.price.soft;
    client.Ask<protos::Response>("purchaseHandler.directPurchase", args, "the key");
    client.Ask<protos::Response>("purchaseHandler.directPurchase", args, "the key");
    EXPECT_EQ(client.LogIn().player_soft_currency(), before - price);
    // The same key also works on a new connection, if the answer was lost with the old one. Perhaps the player has
    // closed the laptop for days.
    now += 6 * Day;
    // Another player's login after the six days must not make the server forget the key.
    NewPlayer().LogIn();
    // Token and player id are copied from the first client, so this second connection speaks for
    // the same player.
    Client again{*this, {}, client.token};
    again.playerId = client.playerId;
    again.Ask<protos::Response>("purchaseHandler.directPurchase", args, "the key");
    EXPECT_EQ(again.LogIn().player_soft_currency(), before - price);
    again.Ask<protos::Response>("purchaseHandler.directPurchase", args, "another key");
    const auto player = again.LogIn();
    EXPECT_EQ(player.player_soft_currency(), before - 2 * price);
    // The product names no tier. The player gets the item of their own tier.
    EXPECT_EQ(missilesOf(player), missilesOf(begun) + 2 * pack.reward.consumables.at(0).amount);
}

// Each kind of refusal has its own error code: too little money, an unknown product and an unknown
// handler. None of them may leave a trace in the account.
TEST_F(HangarTest, RefusedPurchasesChangeNothing) {
    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        for (const char* currency : {CurrencyType::Soft, CurrencyType::Hard}) {
            // Debiting exactly the current balance leaves zero in both currencies, so the prices
            // below can't be paid whatever a new player starts with.
            player.Debit(currency, player.Balance(currency));
        }
    });
    // Taken after the balances are emptied, so that the comparison at the end covers the refused
    // requests alone.
    const auto before = client.LogIn();
    EXPECT_EQ(client.ErrorOf("purchaseHandler.directPurchase", Product("lootbox.diamond")), Codes::NotEnoughCurrency);
    EXPECT_EQ(client.ErrorOf("purchaseHandler.directPurchase", Product("nothing")), Codes::InvalidProduct);
    protos::PurchaseAircraftArgs aircraft;
    aircraft.set_aircraft_id("titan");
    EXPECT_EQ(client.ErrorOf("purchaseHandler.purchaseAircraft", aircraft), Codes::NotEnoughCurrency);
    EXPECT_EQ(client.ErrorOf("somethingHandler.purchaseSomething", protos::Response()), Codes::BadRequest);
    EXPECT_TRUE(Protocol::Equal(client.LogIn(), before));
}

TEST_F(HangarTest, ANameThatThePlayerHasAlreadyIsFree) {
    protos::ChangeNameArgs name;
    // The second "Bea" repeats the current name. It must succeed without raising the count of name
    // changes that is checked below.
    for (const char* one : {"Ann", "Bea", "Bea"}) {
        name.set_name(one);
        EXPECT_EQ(client.Ask<protos::ChangeNameResponse>("playerHandler.changeName", name).error_code(), "");
    }
    const auto before = client.LogIn();
    EXPECT_EQ(before.name_changes(), NameChange::FreeChanges);
    // The argument still holds "Bea" from the loop, so the player tries to buy the name they
    // already have. Equal login answers show that nothing was charged or counted.
    EXPECT_EQ(client.Ask<protos::ChangeNameResponse>("purchaseHandler.purchaseNameChange", name).error_code(), "");
    EXPECT_TRUE(Protocol::Equal(client.LogIn(), before));
}

TEST_F(HangarTest, TheNewEconomyUnlocksAircraftByDate) {
    Support::ChangedContent content;
    content.Change("server/arms-race.json", [](Engine::Json& races) {
        // Every inner event gets the same scoring, so the test doesn't depend on which of them is
        // running.
        for (auto& event : races["armsRaceOuterEvents"][0]["armsRaceInnerEvents"]) {
            event["scoreActions"] = {{"buy_aircraft_diamonds", 2}};
        }
    });
    Engine::World changed({.content = content.folder});
    // The new world has a clock of its own. Reading now through the fixture lets the later step of
    // one day reach it too.
    changed.Time().SetWallClock([this] { return Engine::DateTime::FromUnixSeconds(now); });
    metagame.emplace(database, "new-economy");
    // The old id belongs to the account made before the metagame was replaced. It is cleared first
    // so that the client goes on with a new account.
    client.playerId.clear();
    client.CreateAccount();
    metagame->Change([&](Request& request) { request.Find(client.playerId)->Credit("titan_shard", 60); });
    protos::PurchaseAircraftArgs titan;
    titan.set_aircraft_id("titan");
    EXPECT_EQ(client.ErrorOf("purchaseHandler.purchaseAircraft", titan), Codes::NotEnoughRank);
    now += 86400;
    // Only the time has changed since the refusal for rank, so it is the date that unlocks the
    // aircraft. The error code is empty on success.
    EXPECT_EQ(client.ErrorOf("purchaseHandler.purchaseAircraft", titan), "");
    const auto race = client.Ask<protos::GetArmsRaceEventsResponse>("armsRaceHandler.getArmsRaceEvents");
    int64_t score = 0;
    for (auto& event : race.outer_events(0).inner_event_infos()) score += event.score();
    const int64_t left = Protocol::ValueOf(client.LogIn().player_currencies(), "titan_shard");
    EXPECT_LT(left, 60);
    // Each shard spent gives the 2 points set for diamonds above. If 20 of the 60 shards were
    // left, for example, the 40 spent would give 80 points.
    EXPECT_EQ(score, 2 * (60 - left)) << "shards count like diamonds";
    // The metagame belongs to the fixture and would outlive the changed world and content, which
    // are locals of this test. It has to go before they do.
    metagame.reset();
}

// The decal is paid in shards and the paint job in coins. The hard currency must stay untouched by
// both purchases.
TEST_F(HangarTest, CosmeticsCostTheirOwnCurrency) {
    Support::ChangedContent content;
    content.Change("server/arms-race.json", [](Engine::Json& races) {
        for (auto& event : races["armsRaceOuterEvents"][0]["armsRaceInnerEvents"]) {
            event["scoreActions"] = {{"purchase_paint_job", 1}};
        }
    });
    content.Change("metagame/cosmetics.json", [](Engine::Json& cosmetics) {
        cosmetics["Decals"]["Items"]["bullseye"]["PurchaseInfo"] = {
            {"GenericCurrencyCost", {{"CurrencyId", "titan_shard"}, {"Cost", 5}}}};
        cosmetics["PaintJobs"]["Patterns"]["desert_digital"]["PurchaseInfo"] = {{"Soft", 2500},
                                                                                {"TierMultiplier", 1.5}};
    });
    Engine::World changed({.content = content.folder});
    changed.Time().SetWallClock([this] { return Engine::DateTime::FromUnixSeconds(now); });
    metagame.emplace(database);
    client.playerId.clear();
    client.CreateAccount();
    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        // The tier enters the paint job's price as a power of its multiplier: at tier 3 it costs
        // 2500 * 1.5 * 1.5 = 5625 coins. The 10,000 coins credited below cover that.
        player.player.set_tier(3);
        player.Credit("titan_shard", 7);
        player.Credit(CurrencyType::Soft, 10'000);
    });
    const auto before = client.LogIn();
    protos::PurchaseDecalArgs decal;
    decal.set_decal_id("bullseye");
    EXPECT_EQ(client.ErrorOf("purchaseHandler.purchaseDecal", decal), "");
    protos::PurchasePaintJobArgs paintJob;
    paintJob.set_paint_job_id("desert_digital");
    EXPECT_EQ(client.ErrorOf("purchaseHandler.purchasePaintJob", paintJob), "");

    const auto after = client.LogIn();
    // 7 shards were credited and the decal costs 5.
    EXPECT_EQ(Protocol::ValueOf(after.player_currencies(), "titan_shard"), 2);
    EXPECT_EQ(after.player_hard_currency(), before.player_hard_currency());
    EXPECT_EQ(after.player_soft_currency(), before.player_soft_currency() - 5625);
    const auto race = client.Ask<protos::GetArmsRaceEventsResponse>("armsRaceHandler.getArmsRaceEvents");
    int64_t score = 0;
    for (auto& event : race.outer_events(0).inner_event_infos()) score += event.score();
    // One point is given per coin of the base price, 2500, and not of the 5625 coins paid, so a
    // higher tier doesn't earn more points for the same paint job.
    EXPECT_EQ(score, 2500) << "points count the price of the first tier";
    metagame.reset();
}

TEST_F(HangarTest, UpgradesArriveAfterTheirTime) {
    client.Ask<protos::ClaimAircraftUpgradeResponse>("purchaseHandler.purchaseAircraftUpgrade",
                                                     Upgrade("dart:turbo:2"));
    auto player = client.LogIn();
    ASSERT_EQ(player.pending_deliveries_size(), 1);
    EXPECT_EQ(player.pending_deliveries(0).deliver_time(), 10);
    EXPECT_FALSE(player.pending_deliveries(0).claimable());
    protos::ClaimAircraftUpgradeArgs claim;
    claim.set_upgrade_id("dart:turbo:2");
    // No time has passed yet, so the claim is refused. The same claim succeeds below as soon as
    // the clock has moved by one second.
    EXPECT_EQ(client.ErrorOf("deliveryHandler.claimAircraftUpgrade", claim), Codes::BadRequest);
    EXPECT_EQ(client.ErrorOf("purchaseHandler.purchaseAircraftUpgrade", Upgrade("dart:wings:2")), Codes::BadRequest)
        << "one at a time";

    now += 1;  // the game's clock may be several seconds ahead
    const auto levels = client.Ask<protos::ClaimAircraftUpgradeResponse>("deliveryHandler.claimAircraftUpgrade", claim);
    EXPECT_EQ(Protocol::ValueOf(levels.upgrades(), std::string("turbo")), 2);
    player = client.LogIn();
    EXPECT_TRUE(player.pending_deliveries().empty());
    // The level must be stored with the aircraft, not just reported in the answer to the claim.
    EXPECT_EQ(Protocol::ValueOf(player.aircrafts(0).upgrades(), std::string("turbo")), 2);
}

TEST_F(HangarTest, LootboxesOpenAfterTheirTime) {
    // Relies on a new player starting with exactly one lootbox: the list has to be empty once this
    // one is claimed.
    const std::string boxId = client.LogIn().lootboxes(0).lootbox_id();
    protos::StartLootboxDeliveryArgs start;
    start.set_lootbox_id(boxId);
    const auto delivery =
        client.Ask<protos::StartLootboxDeliveryResponse>("lootboxHandler.startLootboxDelivery", start);
    protos::ClaimLootboxRewardsArgs claim;
    claim.set_lootbox_id(boxId);
    // Jumps to the very second the server promised, so the box must open at ready_at itself and
    // not only after it.
    now = delivery.ready_at();
    const auto before = client.LogIn();
    const auto contents = client.Ask<protos::ClaimLootboxRewardsResponse>("lootboxHandler.claimLootboxRewards", claim);
    EXPECT_GT(contents.rewards().soft(), 0);
    EXPECT_GT(contents.rewards().consumables_size(), 0);
    const auto after = client.LogIn();
    EXPECT_EQ(after.player_soft_currency(), before.player_soft_currency() + contents.rewards().soft());
    EXPECT_TRUE(after.lootboxes().empty());
    // The claim has removed the box, so its rewards can't be collected twice.
    EXPECT_EQ(client.ErrorOf("lootboxHandler.claimLootboxRewards", claim), Codes::BadRequest);
}

// Pass time shortens the wait of a box whose delivery has started. The price of opening a box that
// is still locked is based on the full time instead, so of two equal boxes the locked one costs
// more.
TEST_F(HangarTest, MembersPayForTheFullTimeOfALockedBox) {
    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        player.AddPassTime(3600);
        player.Credit(CurrencyType::Hard, 1000);
        // Removes the starting box, so that the list holds just the two Gold boxes whose prices
        // are compared.
        player.player.clear_lootboxes();
        for (int i = 0; i < 2; ++i) player.AddLootbox("Gold");
    });
    const auto boxes = client.LogIn().lootboxes();
    ASSERT_EQ(boxes.size(), 2);
    protos::StartLootboxDeliveryArgs start;
    start.set_lootbox_id(boxes[0].lootbox_id());
    client.Ask<protos::StartLootboxDeliveryResponse>("lootboxHandler.startLootboxDelivery", start);
    std::vector<int64_t> paid;
    // The prices are collected in the order of the boxes: paid[0] is for the one being delivered
    // and paid[1] for the one never started.
    for (auto& box : boxes) {
        protos::PurchaseLootboxInstantOpenArgs open;
        open.set_lootbox_id(box.lootbox_id());
        const auto opened =
            client.Ask<protos::PurchaseLootboxInstantOpenResponse>("purchaseHandler.purchaseLootboxInstantOpen", open);
        paid.push_back(opened.paid().value());
    }
    EXPECT_GT(paid[0], 0);
    EXPECT_GT(paid[1], paid[0]) << "the club only shortens the wait";
}

// Compares the server's price with the game's formula for every whole second up to two days, in
// both economies. The two clocks don't tick together, so the price may not exceed what the game
// shows late in its count, nor fall more than 1 below what it shows early.
TEST_F(HangarTest, FinishingNowNeverCostsMoreThanTheGameHasShown) {
    for (const char* economy : {"", "new-economy"}) {
        const ServerContent content(economy);
        const Account player(content, {});
        const SkipDeliveryCostData& costs = content.configs.SkipDeliveryCosts();
        for (int64_t seconds = 1; seconds <= 2 * Day; ++seconds) {
            // The time left in the game, if its clock is almost a second ahead or behind
            const double least = double(seconds) - 1.99, most = double(seconds) + 0.99;
            const int64_t price = player.SkipPrice(seconds);
            // A failed ASSERT ends the test at the first wrong second, where EXPECT would go on
            // and report each of them.
            ASSERT_LE(price, costs.CalculateCost(Engine::TimeSpan::FromSeconds(least))) << seconds;
            ASSERT_GE(price, costs.CalculateCost(Engine::TimeSpan::FromSeconds(most)) - 1) << seconds;
        }
        for (auto& [id, quality] : content.configs.Lootbox().RemoteConfig().qualities) {
            const int64_t wait = quality.deliveryDurationSeconds;
            // No countdown runs for a locked box, so both sides know the exact duration and the
            // prices must be equal without any tolerance.
            EXPECT_EQ(player.SkipPrice(wait), costs.CalculateCost(float(wait))) << id << ", which is still locked";
        }
    }
}

// Collecting items drops the progress towards the next one, while a claim that finds nothing
// leaves the progress alone. An upgrade also starts the contract anew, and production stops at the
// capacity of the level.
TEST_F(HangarTest, AContractBeginsAnewWhenItsItemsAreCollected) {
    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        player.AddExperience(20000);
        player.Credit(CurrencyType::Soft, 100000);
    });
    protos::MilitaryContractsPurchaseArgs contract;
    contract.set_contract_id("infirmary");
    client.Ask<protos::ContractDetails>("militaryContractsHandler.purchase", contract);
    const auto& offers = metagame->Content().contracts;
    // The offer and the level iterator point into the metagame's content, so the metagame must not
    // be replaced while itemsAfter is in use.
    const ContractOffer& offer = *std::ranges::find(offers, "infirmary", &ContractOffer::id);
    auto level = offer.levels.begin();
    // Returns the number of items collected after this time. One unit is the time in which the contract makes one item.
    const auto itemsAfter = [&](double time, const char* route = "militaryContractsHandler.claim") {
        // A level of 8 hours with capacity 4 would make one item in 8 * 3600 / 4 = 7200 seconds,
        // so a time of 1.9 would add 13680 seconds. The fractions used below stay clear of whole
        // units, so cutting off part of a second doesn't matter.
        now += int64_t(time * double(level->hours * 3600) / double(level->capacity));
        const auto reply = client.Ask<protos::MilitaryContractsDetailsWithRewardsResponse>(route, contract);
        int64_t items = 0;
        for (auto& item : reply.rewards().consumables()) items += item.value();
        return items;
    };
    EXPECT_EQ(itemsAfter(1.9), offer.item.amount);
    // Had the 0.9 left over from the first claim been kept, 0.9 + 0.8 would have made another
    // item.
    EXPECT_EQ(itemsAfter(0.8), 0);
    // The empty claim didn't restart the contract: 0.8 + 0.3 = 1.1 units give one item.
    EXPECT_EQ(itemsAfter(0.3), offer.item.amount) << "there was nothing to collect before";
    EXPECT_EQ(itemsAfter(0.8, "militaryContractsHandler.upgrade"), 0);
    // Moved on only after the upgrade request, because the wait before it is measured in units of
    // the old level.
    ++level;
    // The 0.8 units waited before the upgrade are not added to these 0.9.
    EXPECT_EQ(itemsAfter(0.9), 0);
    // A wait of 100 units fills the contract, and the capacity limits what can be collected.
    EXPECT_EQ(itemsAfter(100), level->capacity * offer.item.amount);
}

TEST_F(HangarTest, LootboxesContainThePromisedRarities) {
    const ServerContent content("");
    // The rarity shown to the player comes from the item collections, the one used for drawing
    // from the configs. The two sources have to agree for each consumable.
    for (auto& [id, consumable] : content.collections.consumables.GetAll()) {
        const ConsumableConfig* drawn = content.configs.Consumables().GetById(id);
        ASSERT_TRUE(drawn) << id;
        EXPECT_EQ(consumable.consumableDisplayInfo->Rarity(), drawn->rarity) << id;
    }
    Account player(content, {});
    player.AddAircraft("dart").set_selected(true);
    player.player.set_tier(1);
    const auto& quality = content.configs.Lootbox().GetQualityConfig("Diamond");
    std::map<std::string, int> rarities;
    int patterns = 0;
    for (int i = 0; i < 100; ++i) {
        // Opening a box also gives its contents to the account. The next box therefore sees the
        // patterns already owned, and the account's paint jobs can be counted at the end.
        const protos::Rewards rewards = OpenLootbox(content, player, "Diamond");
        for (auto& item : rewards.consumables()) {
            rarities[content.configs.Consumables().GetById(item.key())->rarity] += item.value();
        }
        patterns += rewards.paint_jobs_size();
    }
    // The list of rewards counts from 0, so index 0 is for the tier 1 set above. A guarantee of 2
    // items per box, for example, requires at least 200 in 100 boxes.
    for (auto& [rarity, amount] : quality.tierRewards[0].guaranteedAmountByRarity) {
        EXPECT_GE(rarities[rarity], 100 * amount) << rarity;
    }
    EXPECT_GT(patterns, 0);
    EXPECT_EQ(player.player.paint_jobs_size(), patterns);  // no pattern was drawn twice
}

// Builds the same reward each time, one desert_digital paint job for the named aircraft, so that
// the differences seen in the tests come from WithNewLooks and from what the player already has.
protos::Rewards DesertPaintFor(const char* aircraft) {
    protos::Rewards reward;
    protos::PaintJob& paintJob = *reward.add_paint_jobs();
    paintJob.set_id("desert_digital");
    paintJob.set_aircraft_id(aircraft);
    return reward;
}

TEST_F(HangarTest, ARewardedPaintJobIsForAnAircraftThatLacksIt) {
    const ServerContent content("");
    Account player(content, {});
    for (const char* id : {"dart", "titan"}) player.AddAircraft(id);
    const protos::Rewards reward = DesertPaintFor("dart");
    // Each reward is granted before the next is adjusted, since the choice depends on what is
    // owned. The dart gets the pattern first, then the titan, and the third time a different
    // pattern replaces it.
    for (int i = 0; i < 3; ++i) player.Grant(WithNewLooks(content, player, reward));
    std::vector<std::pair<std::string, std::string>> owned;
    for (auto& one : player.player.paint_jobs()) owned.emplace_back(one.id(), one.aircraft_id());
    ASSERT_EQ(owned.size(), 3u);
    EXPECT_EQ(owned[0], std::pair(std::string("desert_digital"), std::string("dart")));
    EXPECT_EQ(owned[1], std::pair(std::string("desert_digital"), std::string("titan")));
    EXPECT_NE(owned[2].first, "desert_digital") << "both aircraft have it";
}

TEST_F(HangarTest, TwoLettersContainDifferentPaintJobs) {
    const ServerContent content("");
    Account player(content, {});
    for (const char* id : {"dart", "titan"}) player.AddAircraft(id);
    const protos::Rewards reward = DesertPaintFor("dart");
    // The paint job is only sent, not granted. It must count as taken all the same, so the next
    // reward goes to the titan.
    SendToInbox(player, "", "", WithNewLooks(content, player, reward));
    EXPECT_EQ(WithNewLooks(content, player, reward).paint_jobs(0).aircraft_id(), "titan");
    // Naming the aircraft as the last argument keeps the reward on it, even though a letter with
    // the same paint job is waiting.
    EXPECT_EQ(WithNewLooks(content, player, reward, "dart").paint_jobs(0).aircraft_id(), "dart")
        << "the player has just chosen it";

    player.player.mutable_aircrafts(0)->set_selected(true);
    std::set<std::string> drawn;
    int paintJobs = 0;
    for (int i = 0; i < 300; ++i) {
        const protos::Rewards box = DrawLootbox(content, player, "Diamond");
        for (auto& one : box.paint_jobs()) drawn.emplace(one.id());
        paintJobs += box.paint_jobs_size();
        // Sending each box before the next is drawn lets the draw know which patterns are already
        // in letters.
        SendToInbox(player, "", "", box);
    }
    EXPECT_GT(paintJobs, 0);
    // The set keeps one entry per pattern, so the sizes are equal only if no pattern was drawn
    // twice.
    EXPECT_EQ(drawn.size(), size_t(paintJobs));

    now += 60 * Day;
    // Nothing was ever collected from the letters, so once they expire the dart lacks the pattern
    // again.
    EXPECT_EQ(WithNewLooks(content, player, reward).paint_jobs(0).aircraft_id(), "dart") << "the letters have expired";
}

// Values the average contents of a box at shop prices, for each tier. The bounds are wide, half to
// twice the box's price, to leave room for chance: a box for 200 coins must be worth between 100
// and 400.
TEST_F(HangarTest, ABronzeBoxIsWorthItsPrice) {
    const ServerContent content("");
    const PurchasableData& shop = content.configs.Purchasables();
    constexpr int Boxes = 500;
    for (int tier = 1; tier <= 4; ++tier) {
        Account player(content, {});
        player.player.set_tier(tier);
        // Prices of the same items in the shop, in coins
        std::map<std::string, double> prices;
        for (auto& [id, product] : shop.DirectPurchases()) {
            // A bundle of several consumables has no price per item, and a product without a coin
            // price can't be valued in coins.
            if (product.price.soft == 0 || product.reward.consumables.size() != 1) continue;
            auto& item = product.reward.consumables[0];
            // The shop's item ids name no tier but the drawn ones do, as in missile_fast and
            // missile_fast_1. A pack of 3 for 300 coins values each item at 100.
            prices[Consumable::AddTierToId(item.itemId, tier)] = double(product.price.Value(tier)) / item.amount;
        }
        for (const DecalConfig* decal : content.configs.Decals().DecalItems()) {
            if (decal->purchaseInfo.soft > 0) prices[decal->id] = double(decal->purchaseInfo.soft);
        }
        double worth = 0;
        for (int i = 0; i < Boxes; ++i) {
            const protos::Rewards box = DrawLootbox(content, player, "Bronze");
            worth += double(box.soft()) / Boxes;
            // Looking up an item without a known price adds an entry of 0, so such an item counts
            // as worth nothing. Dividing each part by the number of boxes makes the sum an
            // average.
            for (auto& item : box.consumables()) worth += prices[std::string(item.key())] * item.value() / Boxes;
        }
        const double price = double(shop.GetProductById("lootbox.bronze")->price.Value(tier));
        EXPECT_GT(worth, price * 0.5) << "tier " << tier;
        EXPECT_LT(worth, price * 2) << "tier " << tier;
    }
}

TEST_F(HangarTest, DecalsAreTakenFromTheInventoryOnce) {
    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        // Sets the amount to exactly one, whatever the player had: with 3 decals this adds -2.
        player.AddItems("bullseye", 1 - player.AmountOf("bullseye"));
    });
    protos::SelectDecalArgs decal;
    decal.set_decal_id("bullseye");
    client.Ask<protos::Response>("decalHandler.selectDecal", decal);
    auto player = client.LogIn();
    ASSERT_EQ(player.decals_size(), 1);
    EXPECT_EQ(player.decals(0).aircraft_id(), "dart");
    client.Ask<protos::Response>("decalHandler.deselectDecal", decal);
    // Selecting the decal used up the only one, yet it can be taken off and put on again during
    // the same day without needing another. After a day it is gone and there is none left to
    // select.
    client.Ask<protos::Response>("decalHandler.selectDecal", decal);
    now += 86400;
    EXPECT_TRUE(client.LogIn().decals().empty());
    EXPECT_EQ(client.ErrorOf("decalHandler.selectDecal", decal), Codes::BadRequest) << "there was only one";
}

/// Operators give this number of items to players who shall never run out of them.
TEST_F(HangarTest, EndlessItemsStayEndless) {
    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        // Three gifts add up to 2,999,999,997, which is more than a signed 32-bit number can hold
        // (2,147,483,647). The amount must neither wrap around nor drop below a single gift.
        for (int gift = 0; gift < 3; ++gift) player.AddItems("missile_fast_1", 999'999'999);
        EXPECT_GE(player.AmountOf("missile_fast_1"), 999'999'999);
    });
}

TEST_F(HangarTest, EnergyComesBackWithTime) {
    const auto findMatch = [&] {
        protos::FindMatchArgs args;
        args.set_game_mode("deathmatch");
        client.Ask<protos::Response>("matchmakingHandler.findMatch", args);
    };
    const auto charges = [&] { return client.LogIn().player_energy().charges(); };
    const auto full = charges();
    for (int i = 0; i < 3; ++i) findMatch();
    now += 20;
    metagame->Update();
    EXPECT_EQ(charges(), full - 3);
    // Three searches took three charges, but cancelling gives back only one.
    client.Ask("matchmakingHandler.cancelMatchmaking");
    EXPECT_EQ(charges(), full - 2);
    // One charge returns per 900 seconds. These 1350 seconds bring back one and half of the next,
    // and the 450 below complete it, so reading the charges in between must not lose the progress.
    now += 900 + 450;
    EXPECT_EQ(charges(), full - 1);
    now += 450;
    EXPECT_EQ(charges(), full);
}

TEST_F(HangarTest, ChangesSurviveACrashOfTheServer) {
    metagame.reset();
    database = world.Options().data / "metagame.db";
    metagame.emplace(database);
    Client player = NewPlayer();
    player.Ask<protos::Response>("purchaseHandler.directPurchase", Product("consumable.missile.missile_fast"));
    const auto before = player.LogIn();
    // Another server with the same file sees the changes, although the first one never closed it.
    Metagame other(database);
    std::string id = player.playerId;
    // Asked directly instead of through the client, which talks to the first metagame.
    const auto reply = other.Answer(id, {"metagame.consumableHandler.getConsumables", "null", true, {}});
    ASSERT_FALSE(reply.error);
    protos::GetConsumablesResponse items;
    ASSERT_TRUE(Protocol::FromJson(reply.body, items));
    EXPECT_EQ(items.consumables_size(), before.consumables_size());
    EXPECT_EQ(items.consumables(0).amount(), before.consumables(0).amount());
}

TEST_F(HangarTest, ChatMessagesSurviveARestart) {
    database = world.Options().data / "metagame.db";
    metagame.emplace(database);
    NewPlayer();
    std::string neighbour;
    // The second message needs the id of a real neighbour, because that id is what marks a message
    // as invented.
    metagame->Change([&](Request& request) { neighbour = Neighbours::Choose(request, "", 1).at(0); });
    // Each call uses a temporary ChatGuests, so the messages have to live outside it, with the
    // metagame.
    ChatGuests(*metagame).Keep("general", {R"({"message": "mine"})", now});
    ChatGuests(*metagame).Keep("general", {R"({"player": {"publicID": ")" + neighbour + R"("}})", now});
    // Unlike in the crash test, the first metagame ends before the file is opened again.
    metagame.reset();
    metagame.emplace(database);
    const auto entries = ChatGuests(*metagame).Recall("general");
    ASSERT_EQ(entries.size(), 1u) << "the other one is an invented message of an earlier version";
    EXPECT_EQ(entries[0].payload, R"({"message": "mine"})");
    EXPECT_EQ(entries[0].timestamp, now);
}

}  // namespace
}  // namespace Stratolance::Local
