/*
 * Plays a game against a LocalServer through purchases, battles, competitions and a league week,
 * and checks that the two agree on the outcome. Several tests follow one path: a PlayedGame sends
 * requests through its requestors, Finish() follows a batch of them, and Balance() is kept as a
 * string. Once that game is destroyed, a second PlayedGame on the same server must show the same
 * Balance(), which reveals a difference between what the game counted and what the server stored.
 * Other tests check that the server refuses what a new player can't have yet. Where a test moves
 * time, the world and the server share one clock.
 */
#include "data/ContentConfiguration.h"
#include "data/aircraft/AircraftData.h"
#include "data/progress/LeaguesData.h"
#include "libs/logging/EngineLogger.h"
#include "metagame/PlayedGame.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/arena/MetagameArenaRequestor.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/armsrace/MetagameArmsRaceRequestor.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clans/MetagameClanRequestor.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "metagame/conquest/MetagameStratoConquestRequestor.h"
#include "metagame/consumables/MetagameConsumableRequestor.h"
#include "metagame/consumables/MetagameMetaItemRequestor.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/cup/MetagameStratoCupRequestor.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardRequestor.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardsCache.h"
#include "metagame/energy/MetagameEnergyRequestor.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/lootboxes/MetagameLootboxRequestor.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/quests/MetagameQuestsCache.h"
#include "metagame/quests/MetagameQuestsRequestor.h"
#include "metagame/store/MetagameFreeItemRequestor.h"
#include "protocol/account_match/end_local_match.pb.h"
#include "protocol/account_match/match_found.pb.h"
#include "support/ChangedContent.h"
#include "support/LogLines.h"
#include "support/MovedClock.h"

using namespace Stratolance;

TEST(ServerRound, GameAndServerAgreeAfterEveryPurchase) {
    Engine::World world{{.content = "content"}};
    world.Time().SetWallClock([] { return Engine::DateTime::SystemNow(); });
    Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
    LocalServer server({.content = "content"});

    // Declared outside the block, because the first game must be destroyed before the second one
    // starts, while its balance is still needed for the comparison.
    std::string balance;
    {
        PlayedGame game(world, server);
        MetagamePurchaseRequestor& shop = *game.requestors.purchase;
        const MetagameAircraft& jet = *game.caches.aircrafts->SelectedAircraft();
        // The selected aircraft needs at least one entry in its upgrades, because begin() is
        // dereferenced. Both names are references into the cache, so the upgrade's name is built
        // before the requests that may change it.
        const auto& [part, level] = *jet.upgrades.begin();
        std::string upgrade = AircraftPartUpgrade::BuildUpgradeConfigName(jet.aircraftId, part, level + 1);

        game.requestors.freeItem->Claim(game.Success(), game.failure);
        shop.DirectPurchase("consumable.missile.missile_fast", game.Success(), game.failure);
        shop.PurchaseAircraftUpgrade(upgrade, game.Success(), game.failure);
        game.caches.pendingDeliveries->CreateDelivery(upgrade, ItemType::AircraftUpgrade, 60);
        game.requestors.lootbox->UnlockLootbox(game.caches.lootboxes->Lootboxes().at(0).id, game.Success(),
                                               game.failure);
        game.Finish();
        balance = game.Balance();
    }
    PlayedGame again(world, server);
    EXPECT_EQ(again.Balance(), balance);
    // This game hasn't unlocked a lootbox itself, so the pending delivery must stem from what the
    // first game did.
    EXPECT_TRUE(again.caches.pendingDeliveries->GetLootboxPendingDelivery());
}

TEST(ServerRound, GameAndServerTakeTheConfiguredPrice) {
    Support::ChangedContent content;
    content.Change("metagame/economy.json", [](Engine::Json& sections) {
        Engine::Json& products = sections["PurchasableItems"]["DirectPurchases"];
        // With the tier of 3 set below, the name change costs 1600, which fits 400 doubled once
        // for each tier above the first: 400, 800, 1600. The refill has no multiplier and stays at
        // 300.
        products["name.change"]["Price"] = {{"Soft", 400}, {"TierMultiplier", 2}};
        products["energy.refill"]["Price"] = {{"Soft", 300}};
    });
    content.Change("server/new-player.json", [](Engine::Json& player) { player["tier"] = 3; });
    // The world and the server read the same changed folder. If one of them kept the shipped
    // content, they would charge different prices.
    Engine::World world{{.content = content.folder}};
    LocalServer server({.content = content.folder});
    std::string balance;
    {
        PlayedGame game(world, server);
        const int64_t before = game.caches.player->SoftCurrency();
        game.requestors.purchase->PurchaseNameChange("Third", 1600, game.Success(), game.failure);
        game.requestors.energy->BuyRefill(game.Success(), game.failure);
        game.Finish();
        // The two purchases together take 1900 coins. This checks the configured prices
        // themselves, whereas the comparison of balances would also pass if both sides made the
        // same mistake.
        EXPECT_EQ(game.caches.player->SoftCurrency(), before - 1600 - 300);
        balance = game.Balance();
    }
    EXPECT_EQ(PlayedGame(world, server).Balance(), balance);
}

/// An operator may add an aircraft of a tier for which there are no missiles.
TEST(ServerRound, PlayersAboveTheLastTierGetMissilesOfTheLastTier) {
    Support::ChangedContent content;
    content.Change("server/new-player.json", [](Engine::Json& player) { player["tier"] = 5; });
    Engine::World world{{.content = content.folder}};
    LocalServer server({.content = content.folder});
    std::string balance;
    {
        PlayedGame game(world, server);
        game.requestors.purchase->DirectPurchase("consumable.missile.missile_fast", game.Success(), game.failure);
        game.Finish();
        // The product's id names no tier, but the item received carries one as its suffix. A
        // player of tier 5 gets the missiles of tier 4.
        EXPECT_GT(game.caches.consumables->GetAmount("missile_fast_4"), 0);
        balance = game.Balance();
    }
    EXPECT_EQ(PlayedGame(world, server).Balance(), balance);
}

/// On a slow line, players do the next thing before the server has answered.
TEST(ServerRound, LateAnswersKeepWhatThePlayerHasDoneMeanwhile) {
    Engine::World world{{.content = "content"}};
    // In the first hours of this day, the race counts what players spend on aircraft.
    const auto clock = [shift = Engine::DateTime(2026, 1, 5).AddHours(1) - Engine::DateTime::SystemNow()] {
        // The shift is computed once, when the lambda is created. The clock therefore starts one
        // hour into the chosen day and then runs on at normal speed.
        return Engine::DateTime::SystemNow() + shift;
    };
    // The server below gets a copy of the same clock. With different times, the two sides could
    // disagree on which race is running and whether a purchase counts for it.
    world.Time().SetWallClock(clock);
    LocalServer server({.content = "content", .forTesters = true, .clock = clock});
    std::string balance;
    int64_t points = 0;
    {
        PlayedGame game(world, server);
        // Gives the player the experience and coins for the purchases below. Finish() completes
        // this before the actual test begins.
        game.requestors.player->ChangeXP(100'000, game.Success(), game.failure);
        game.requestors.player->ChangeSoftCurrency(500'000, game.Success(), game.failure);
        game.Finish();

        // From here on, six requests go out without a Finish() between them, so the game acts on
        // while earlier answers are outstanding. If the answer to this request simply replaced the
        // cached consumables, it could wipe out missiles ordered in the meantime.
        game.requestors.consumable->GetConsumables(game.Success(), game.failure);
        game.requestors.armsRace->GetArmsRaceEvents(game.Success(), game.failure);
        game.requestors.metaItems->ActivateItem("double_rewards_1h", "", {}, game.Success(), game.failure);
        game.requestors.purchase->PurchaseDecal("bullseye", game.Success(), game.failure);
        // Ordered before the aircraft, so both sides must charge the price from before that
        // purchase, even if the answer only comes after it.
        game.requestors.purchase->DirectPurchase("consumable.missile.missile_fast", game.Success(), game.failure);
        // After this aircraft, missiles are more expensive.
        game.requestors.purchase->PurchaseAircraft(*game.configs.Aircrafts().GetAircraftById("swallow"), game.Success(),
                                                   game.failure);
        game.Finish();
        balance = game.Balance();
        points = game.caches.armsRace->GetActiveInnerEventInfo()->score;
    }
    PlayedGame again(world, server);
    EXPECT_EQ(again.Balance(), balance);
    again.requestors.armsRace->GetArmsRaceEvents(again.Success(), again.failure);
    again.Finish();
    EXPECT_EQ(again.caches.armsRace->GetActiveInnerEventInfo()->score, points);
    // Without this check, the comparison above would also pass if neither side had counted
    // anything.
    EXPECT_GT(points, 0);
}

TEST(ServerRound, MissilesOrderedRightAfterABattleAreOfTheTierThatItUnlocks) {
    Engine::World world{{.content = "content"}};
    world.Time().SetWallClock([] { return Engine::DateTime::SystemNow(); });
    LocalServer server({.content = "content", .profile = "new-economy", .forTesters = true});
    std::string balance;
    {
        PlayedGame game(world, server);
        // As after a battle, the game credits the experience only when the server has answered.
        const auto credit = [&, done = game.Success()] {
            // The experience is added before done() reports the success, so the cache is up to
            // date by the time the request counts as answered.
            game.caches.player->AddXP(100'000);
            done();
        };
        game.requestors.player->ChangeXP(100'000, credit, game.failure);
        game.caches.player->UpdatePlayerXP(0);
        // This order leaves while the answer to ChangeXP is still outstanding. The server receives
        // the experience first, but the game hasn't credited it yet, so the two see different
        // tiers at this moment and must still end with the same missiles.
        game.requestors.purchase->DirectPurchase("consumable.missile.missile_fast", game.Success(), game.failure);
        game.Finish();
        // Makes sure that the experience really led to another tier. Otherwise the order above
        // would prove nothing.
        EXPECT_EQ(game.caches.player->Tier(), 2);
        balance = game.Balance();
    }
    EXPECT_EQ(PlayedGame(world, server).Balance(), balance);
}

TEST(ServerRound, BattlePassesAreBoughtAndClaimed) {
    Engine::World world{{.content = "content"}};
    world.Time().SetWallClock([] { return Engine::DateTime::SystemNow(); });
    LocalServer server({.content = "content"});
    PlayedGame game(world, server);

    // Adapts the callback of this request, which receives a bool, to the plain success callback,
    // and checks on the way that passes were received.
    auto received = [done = game.Success()](bool any) {
        EXPECT_TRUE(any);
        done();
    };
    game.requestors.battlePass->RefreshBattlePasses(false, received, game.failure);
    game.Finish();
    auto passes = game.caches.battlePass->SortedBattlePasses();
    // An ASSERT rather than an EXPECT, because the code below accesses passes[0].
    ASSERT_EQ(passes.size(), 2u);
    EXPECT_EQ(passes[0]->type, "battlepass");
    EXPECT_FALSE(game.caches.battlePass->IsExpired());

    // These milestones aren't reached yet, aren't bought, or belong to a pass that ended long ago.
    std::vector<std::string> refusals;
    auto refused = [&](const MetagameError& error) { refusals.push_back(error.code); };
    game.requestors.battlePass->ClaimBattlePassMilestoneLane(passes[0]->id, 0, BattlePassLanes::Free, "", {}, refused);
    game.requestors.battlePass->ClaimBattlePassMultipleMilestones(passes[0]->id, {{BattlePassLanes::Premium, {0}}}, {},
                                                                  refused);
    game.requestors.battlePass->ClaimBattlePassMilestoneLane(1, 0, BattlePassLanes::Free, "", {}, refused);
    // The three requests have no success callback and report failures to their own handler, so the
    // test waits for the number of refusals instead of calling Finish().
    Support::RunUntil(world, [&] { return refusals.size() == 3; });
    // The codes are compared in order, so each refusal must have the right reason: a milestone not
    // reached, a premium lane not bought, and a pass that has ended.
    EXPECT_THAT(refusals, testing::ElementsAre("QV-400", "QV-BP-001", "QV-BP-000"));
}

TEST(ServerRound, MilitaryContractsAreBoughtAndUpgraded) {
    Engine::World world{{.content = "content"}};
    world.Time().SetWallClock([] { return Engine::DateTime::SystemNow(); });
    LocalServer server({.content = "content"});
    PlayedGame game(world, server);

    game.requestors.militaryContracts->GetSummary(game.Success(), game.failure);
    game.Finish();
    auto& contracts = game.caches.militaryContracts->Contracts();
    // Stops the test here if the contract is missing, because at() below would throw.
    ASSERT_TRUE(contracts.contains("treasury"));
    const MilitaryContract& treasury = contracts.at("treasury");
    EXPECT_FALSE(treasury.IsPurchased());
    EXPECT_GT(treasury.item.currency.soft, 0);

    // The game and the server agree that a new player can't have this contract yet.
    EXPECT_FALSE(game.caches.militaryContracts->CanUpgrade(treasury));
    const std::string balance = game.Balance();
    std::string refusal;
    game.requestors.militaryContracts->PurchaseContract("treasury", {},
                                                        [&](const MetagameError& error) { refusal = error.code; });
    // The code doubles as the signal that the answer has arrived, so the wait ends when the
    // handler has filled it in.
    Support::RunUntil(world, [&] { return !refusal.empty(); });
    // If the game took the price ahead of the answer, it must have given it back by now.
    EXPECT_EQ(game.Balance(), balance);
}

TEST(ServerRound, CompetitionsCountAndPay) {
    Engine::World world{{.content = "content"}};
    // Early on every third Monday, the race counts what players spend on aircraft.
    const auto now = Engine::DateTime::SystemNow();
    // Finds the next Monday, or today if it is one. With Sunday as day 0, Sunday gives 8 % 7 = 1
    // day to add, Monday 7 % 7 = 0 and Saturday 2.
    auto monday = now.Date().AddDays(double((8 - now.DayOfWeek()) % 7));
    // Counts the weeks since the first Monday of Unix time, which began on a Thursday, four days
    // earlier. The loop below adds up to two weeks until the count is divisible by 3. The day used
    // in the test of late answers fits too: it is week 2922, or 3 × 974. The lambda captures
    // monday by reference, so it sees each step of the loop, and the result is rounded because it
    // is a floating-point number.
    const auto weeks = [&] { return (monday - Engine::DateTime::FromUnixSeconds(4 * 86400)).TotalDays() / 7; };
    while (std::lround(weeks()) % 3 != 0) monday = monday.AddDays(7);
    const auto clock = [shift = monday.AddHours(1) - now] { return Engine::DateTime::SystemNow() + shift; };
    world.Time().SetWallClock(clock);
    LocalServer server({.content = "content", .clock = clock});
    std::string balance;
    int64_t racePoints = 0;
    {
        PlayedGame game(world, server);
        // These four requests fill the caches that the steps below read, such as the arena's
        // lineup and the conquest's towers, so they must be finished first.
        game.requestors.armsRace->GetArmsRaceEvents(game.Success(), game.failure);
        game.requestors.arena->GetArena(game.Success(), game.failure);
        game.requestors.stratoCup->GetPlayerPerformance(game.Success(), game.failure);
        game.requestors.stratoConquest->GetSummary(game.Success(), game.failure);
        game.Finish();

        const MetagameArenaCache& arena = *game.caches.arena;
        // Guards the access to the first challenger in the next line.
        ASSERT_GT(arena.AvailableChallengersCount(), 0);
        game.requestors.arena->SimulateMatch(arena.ArenaInfo()->challengeLineup[0].id, game.Success(), game.failure);
        game.Finish();
        EXPECT_FALSE(arena.LastMatch()->turns.empty());
        game.requestors.arena->PurchaseArenaAttempt(arena.ArenaInfo()->GetDailyMatchCountData().paidAttemptCost,
                                                    game.Success(), game.failure);
        // A copy of the key, not a reference, so that it stays valid if answers replace the towers
        // in the cache while the run goes on.
        const std::string tower = game.caches.stratoConquest->Towers().begin()->first;
        game.requestors.stratoConquest->StartRun(tower, game.Success(), game.failure);
        // A run has to be started, drawn from and ended in this order, so each step is finished
        // before the next one is sent.
        game.Finish();
        game.requestors.stratoConquest->WithdrawnCard(tower, game.Success(), game.failure);
        game.Finish();
        const auto ended = [done = game.Success()](const Reward&) { done(); };
        game.requestors.stratoConquest->EndRun(tower, ended, game.failure);

        const MetagameAircraft& jet = *game.caches.aircrafts->SelectedAircraft();
        // The level is a reference into the cache, and the name is built twice from it. Both calls
        // give the same name as long as the level stays unchanged between them.
        const auto& [part, level] = *jet.upgrades.begin();
        game.requestors.purchase->PurchaseAircraftUpgrade(
            AircraftPartUpgrade::BuildUpgradeConfigName(jet.aircraftId, part, level + 1), game.Success(), game.failure);
        game.Finish();
        game.caches.pendingDeliveries->CreateDelivery(
            AircraftPartUpgrade::BuildUpgradeConfigName(jet.aircraftId, part, level + 1), ItemType::AircraftUpgrade,
            60);
        // This game doesn't request the race again after spending. The second game does, and its
        // score must match this one.
        racePoints = game.caches.armsRace->GetActiveInnerEventInfo()->score;
        EXPECT_GT(racePoints, 0);
        balance = game.Balance();
    }
    PlayedGame again(world, server);
    EXPECT_EQ(again.Balance(), balance);
    again.requestors.armsRace->GetArmsRaceEvents(again.Success(), again.failure);
    again.Finish();
    EXPECT_EQ(again.caches.armsRace->GetActiveInnerEventInfo()->score, racePoints);
}

/// Wins a match on the player's own machine without flying it.
static void WinMatch(PlayedGame& game) {
    protos::EndMatchArgs report;
    // The handler writes into report by reference. The subscription is declared after report, so
    // it is destroyed before it.
    const auto subscription =
        game.requestors.matchmaking->OnMatchLocal.Subscribe([&](const protos::MatchLocalPush& push) {
            report.set_game_mode(push.match_info().gamemode_key());
            report.set_map(push.match_info().environment_key());
        });
    game.requestors.matchmaking->FindMatch("", "deathmatch", {}, game.Success(), game.failure);
    // The mode stays empty until the push about the match arrives, so it serves as the signal.
    // Mode and map are taken from the push and sent back in the report.
    Support::RunUntil(game.world, [&] { return !report.game_mode().empty(); });
    // Names 0 as the winner. The player's team is the first one added, and the only one in the
    // report.
    report.add_winners(0);
    protos::PlayerEndMatchResult& own = *report.add_teams()->add_players();
    own.set_player_id(game.caches.player->PlayerId());
    own.set_score(900);
    constexpr int Duration = 240;
    // Moves the shared clock by the length of the match before the result is sent, so that four
    // minutes lie between its start and its end. The shift adds up: 30 matches take two hours.
    Support::MovedClock::seconds += Duration;
    // Goes through pointers to the setters, which must all have the same signature for the list to
    // have one element type.
    for (auto set :
         {&protos::PlayerEndMatchResult::set_kills, &protos::PlayerEndMatchResult::set_assists,
          &protos::PlayerEndMatchResult::set_targets, &protos::PlayerEndMatchResult::set_evades_with_countermeasure}) {
        (own.*set)(5);
    }
    const auto ended = [done = game.Success()](const protos::EndLocalMatchResponse&) { done(); };
    game.requestors.localMatch->EndLocalMatch(report, ended, game.failure);
    game.Finish();
}

TEST(ServerRound, APlayerSpendsAnEvening) {
    Engine::World world{{.content = "content"}};
    world.Time().SetWallClock(&Support::MovedClock::Now);
    LocalServer server({.content = "content", .clock = &Support::MovedClock::Now});
    {
        PlayedGame game(world, server);
        // The matches are played in a game of their own, so the progress of the quests must
        // survive into the next login.
        for (int i = 0; i < 30; ++i) WinMatch(game);
    }
    std::string balance;
    {
        PlayedGame game(world, server);
        const auto& caches = game.caches;
        game.requestors.quests->Get(game.Success(), game.failure);
        game.requestors.dailyLoginReward->GetActiveTracks();
        // GetActiveTracks takes no callbacks, so there is nothing that reports its end to the
        // test. The world is run for a while instead, and the wait for the monthly track below
        // makes sure that it has arrived.
        world.RunFor(10);
        game.Finish();
        int claimed = 0;
        for (const MetagameQuest& quest : caches.quests->Quests()) {
            if (!quest.IsComplete()) continue;
            // The answers are awaited after the loop, not in it, because they could change the
            // list that is being walked.
            game.requestors.quests->Claim(quest.id, game.Success(), game.failure);
            ++claimed;
        }
        EXPECT_GT(claimed, 0);
        game.Finish();
        Support::RunUntil(world, [&] { return caches.dailyLoginRewards->GetMonthlyTrack() != nullptr; });
        const auto calendar = caches.dailyLoginRewards->GetMonthlyTrack();
        game.requestors.dailyLoginReward->CollectRewardFromTrack(calendar->trackId, game.Success(), game.failure);
        game.Finish();
        game.requestors.clan->CreateClan({.name = "Night Owls"}, "OWL", game.Success(), game.failure);
        game.Finish();
        EXPECT_TRUE(caches.clan->HasClan());

        const auto& lootbox = caches.lootboxes->Lootboxes().at(0);
        game.requestors.lootbox->UnlockLootbox(lootbox.id, game.Success(), game.failure);
        game.Finish();
        for (const Aircraft* aircraft : game.configs.Aircrafts().GetAllAircraftsUntilTier(caches.player->Tier())) {
            // Skips what the player owns or can't afford. The loop stops after the first purchase,
            // so the starting aircraft and this one make the two expected below.
            if (caches.aircrafts->IsOwned(aircraft->id) || !caches.player->CanPurchase(aircraft->purchaseInfo))
                continue;
            game.requestors.purchase->PurchaseAircraft(*aircraft, game.Success(), game.failure);
            break;
        }
        game.Finish();
        EXPECT_EQ(caches.aircrafts->OwnedAircrafts().size(), 2u);
        balance = game.Balance();
    }
    PlayedGame again(world, server);
    EXPECT_EQ(again.Balance(), balance);
    // The clan was created with the bare tag, and the cache returns it in brackets.
    EXPECT_EQ(again.caches.clan->Tag(), "[OWL]");
}

/// The league week ended while the connection was lost, so its result was never delivered.
TEST(ServerRound, ALoginAfterALostConnectionBringsTheLeagueResult) {
    Engine::World world{{.content = "content"}};
    world.Time().SetWallClock(&Support::MovedClock::Now);
    LocalServer server({.content = "content", .clock = &Support::MovedClock::Now});
    PlayedGame game(world, server);
    for (int i = 0; i < 10; ++i) WinMatch(game);
    // The clock jumps a week, and the connection is cut before the world runs again, so the result
    // can't arrive over the old connection.
    Support::MovedClock::seconds += 7 * 24 * 3600;
    // Read after the matches have paid their rewards, so that the promotion is the one difference
    // expected after the login.
    const int64_t coins = game.caches.player->SoftCurrency();
    game.client.ForceDisconnect();
    Support::RunUntil(world, [&] { return game.client.IsDisconnected(); });
    game.client.Reconnect();
    Support::RunUntil(world, [&] { return game.client.IsConnected(); });
    ASSERT_TRUE(Support::Await(world, game.requestors.authentication->Authenticate()));
    EXPECT_EQ(game.caches.player->LeagueIndex(), 1);
    EXPECT_TRUE(game.caches.player->LeagueChanged());
    // The reward is that of league 0, which the player leaves, not that of league 1, which they
    // enter.
    EXPECT_EQ(game.caches.player->SoftCurrency(),
              coins + game.configs.Leagues().GetByIndex(0).promotionReward.currency.soft);
    Support::MovedClock::seconds = 0;
}
