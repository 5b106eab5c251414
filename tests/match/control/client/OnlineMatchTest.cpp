/*
 * Plays matches between a server and one to three games and checks that both sides agree, over a
 * good link, a bad one, one that hangs, and after a long sleep. The tests share a pattern: Play
 * starts the match, the test disturbs one side, simulated time passes, and then the two sides are
 * compared. A jet exists once in the server's world and once in each game, so a test changes one
 * copy and watches whether the others follow. Objects are mostly touched with their own world
 * current.
 */
#include "libs/analytics/SentEvents.h"
#include "match/control/client/OnlineMatch.h"
#include "match/jets/state/TargetComponent.h"

using namespace Stratolance;
using namespace Stratolance::Match;

namespace {

TEST_F(OnlineMatchTest, EndsWithTheSameResultOnBothSides) {
    // No duration is given, so the match has the full length of its mode.
    Play({"Ann"}, "deathmatch", "desert", 1);
    ExpectAgreement();
    ClientMatch& ann = *players.front();
    Engine::World::Use use(ann.world);
    // On a busy machine, some packets arrive late and cause rollbacks.
    EXPECT_LT(ann.match->RollbackCount(), 150);

    // Leaving the match sends analytics about the quality of the connection.
    const Support::SentEvents sent;
    // Switching off the match's owner is how the test leaves. The recorder is created before that,
    // so that it can see the event.
    ann.match->Owner().SetActive(false);
    ASSERT_FALSE(sent.all.empty());
    EXPECT_EQ(sent.all.front().id, "NetMetrics");
    // The parameters are text. A missing or unreadable value would throw and fail the test as
    // well.
    EXPECT_GT(std::stod(sent.all.front().parameters.at("ping_mean")), 0)
        << "the metrics are sent after a short match, too";
}

// Doesn't use Play, which would connect to the real server and wait for the match to start. The
// match data is filled in by hand instead, with a port where no match server is expected.
TEST_F(OnlineMatchTest, ReportsAnUnreachableServer) {
    players.push_back(std::make_unique<ClientMatch>(1, "Ann"));
    const protos::MatchInfo info = DescribeMatch(room->Configs(), "deathmatch", "desert", {"Ann"});
    ClientMatch& ann = *players.front();
    Engine::World::Use use(ann.world);
    const Support::SentEvents sent;
    ClientData::Current().matchData = {
        .matchType = MatchType::OnlineRemote, .matchInfo = info, .matchId = "m1", .host = "127.0.0.1", .port = 1};
    ann.Load();
    // Only Ann's game is stepped. The server's world stands still, as it plays no part here.
    ASSERT_TRUE(
        Support::StepUntil([&] { ann.Step(); }, [&] { return std::ranges::count(ann.events, "not connected") > 0; }));
    // A restart of the game, which often follows, would interrupt a later report.
    ASSERT_EQ(sent.all.size(), 1u);
    EXPECT_EQ(sent.all.front().parameters.at("disconnection_rate"), "1");
    // The failure has already been reported, so leaving must not send a second event.
    ann.match->Owner().SetActive(false);
    EXPECT_EQ(sent.all.size(), 1u);
}

TEST_F(OnlineMatchTest, WaitsForTheServersResultAfterTheEnd) {
    // A match of five seconds, so that its end comes soon.
    Play({"Ann"}, "payload", "desert", 3, 5);
    ClientMatch& ann = *players.front();
    ASSERT_TRUE(RunUntil([&] { return ann.match->TimeLeft() < 0.1f; }));
    // From here on, only Ann's world runs frames, so the server can't announce the end. Her time
    // runs from just under 0.1 to -2 seconds, and the match still has to be ongoing: a game
    // doesn't end it by its own clock.
    Engine::World::Use use(ann.world);
    while (ann.match->TimeLeft() > -2) ann.world.RunFrame(ClientMatch::Tick);
    EXPECT_EQ(ann.match->Status(), MatchStatus::Ongoing);
}

/// Runs with several seeds, so that the matches differ.
struct SeededMatchTest : OnlineMatchTest, testing::WithParamInterface<int> {};

// The remainders pick a different pair of mode and map for each of the seeds 0 to 9, as 4 and 3
// have no common factor. Seed 7 gives 7 % 4 = 3, freeForAll, and 7 % 3 = 1, desert, with the
// players' seeds 70 and 71. The factor 10 keeps the players' seeds of different matches apart.
TEST_P(SeededMatchTest, TwoPlayersAndTheServerAgree) {
    const char* const modes[] = {"payload", "skirmish", "deathmatch", "freeForAll"};
    const char* const maps[] = {"archipelago", "desert", "volcano"};
    const int seed = GetParam();
    Play({"Ann", "Ben"}, modes[seed % 4], maps[seed % 3], uint64_t(seed) * 10, 45);
    ExpectAgreement();
}
// The end of the range is excluded, so this makes ten matches.
INSTANTIATE_TEST_SUITE_P(Seeds, SeededMatchTest, testing::Range(0, 10));

/// A player who is shot down upside down must climb normally in their next life, and their jet must not jump to the
/// server's position.
TEST_F(OnlineMatchTest, ALifeThatEndsInALoopDoesNotAffectTheNext) {
    Play({"Ann"}, "deathmatch", "desert", 1, 60);
    // Set after Play, so that the players join before the link gets worse.
    link.conditions = {.delay = 2, .jitter = 1};
    ClientMatch& ann = *players.front();
    JetSystemsController& jet = ann.match->PlayerJet();
    // Serves as the condition of RunUntil and therefore also writes the controls before each step.
    // It is met when the jet's upward axis points down to within about 26 degrees, as the cosine
    // of that angle is 0.9.
    auto flyUp = [&] {
        jet.Get<JetAISystem>()->SetEnabled(false);
        auto& controls = jet.Get<InputComponent>()->buffer;
        controls.inputScheme = InputScheme::Basic;
        controls.steerDirection = {0, 1};
        controls.steerActive = true;
        return jet.Owner().Up().y < -0.9f;
    };
    ASSERT_TRUE(RunUntil(flyUp, 20));
    {
        // The damage is done in the server's world. Ann's game has to learn of it over the link.
        Engine::World::Use use(world);
        const DamageSource bot{.jetIndex = 1, .damageType = DamageType::MachineGun};
        for (SystemsController* one : ComponentsContainer<SystemsController>::ListIterator()) {
            if (one->Get<IdComponent>()->jetIndex == 0) one->Get<HealthComponent>()->Damage(&bot, 1e6f, true);
        }
    }
    // Waits for the death in Ann's game first. Otherwise the next wait would end at once, with the
    // jet still in its old life.
    ASSERT_TRUE(RunUntil([&] { return !jet.healthComponent->IsAlive(); }, 5));
    ASSERT_TRUE(RunUntil([&] { return jet.healthComponent->IsAlive(); }, 20));
    // Taken after the respawn, so that corrections around the death don't count. From here on,
    // there must be no more.
    const int corrections = ann.match->RollbackCount();
    const float height = jet.Owner().Position().y;
    for (int tick = 0; tick < 60; ++tick) {
        const Engine::Vector3 before = jet.Owner().Position();
        Step();
        const float perTick = jet.Get<PhysicsComponent>()->speedMax * Clock::DeltaTime;
        // At top speed a jet covers perTick in one step. Twice that leaves some slack for normal
        // flight, but a jump to another position exceeds it.
        ASSERT_LT(Distance(before, jet.Owner().Position()), 2 * perTick) << "in tick " << tick;
    }
    EXPECT_GT(jet.Owner().Position().y, height + 50);
    EXPECT_EQ(ann.match->RollbackCount(), corrections);
}

TEST_F(OnlineMatchTest, WhoLeavesAFreeForAllKeepsTheirPlace) {
    Play({"Ann", "Ben", "Cleo"}, "freeForAll", "desert", 7, 60);
    {
        Engine::World::Use use(world);
        const DamageSource ann{.jetIndex = 0, .damageType = DamageType::MachineGun};
        for (SystemsController* jet : ComponentsContainer<SystemsController>::ListIterator()) {
            // The three players have the indexes 0 to 2, so this hits only bots. The kills are
            // credited to Ann and should put her in first place.
            if (jet->Get<IdComponent>()->jetIndex > 2) jet->Get<HealthComponent>()->Damage(&ann, 1e6f, true);
        }
    }
    // Returns the place of this jet in each remaining game, with 0 for the first. A jet that is
    // not in the list gets the size of the list.
    const auto places = [&](size_t jet) {
        std::vector<size_t> found;
        for (auto& player : players) {
            const auto& sorted = player->match->MatchReferee()->GetPlayersSorted();
            found.push_back(size_t(std::ranges::find(sorted, player->match->GetJet(int(jet))) - sorted.begin()));
        }
        return found;
    };
    ASSERT_TRUE(RunUntil([&] { return places(0) == std::vector<size_t>{0, 0, 0}; }, 5));
    // Destroys Ann's game without any goodbye from the test. The list now begins with Ben, but jet
    // 0 is still Ann's.
    players.erase(players.begin());
    // The condition is never met, so this just lets three seconds of the match pass.
    RunUntil([] { return false; }, 3);
    EXPECT_EQ(places(0), (std::vector<size_t>{0, 0}));
}

TEST_F(OnlineMatchTest, PlayersAndServerAgreeOverABadConnection) {
    Play({"Ann", "Ben"}, "deathmatch", "desert", 7, 10);
    link.conditions = {.delay = 2, .jitter = 2, .loss = 0.1f};
    RunUntil([] { return false; }, 3);
    {
        Engine::World::Use use(world);
        const DamageSource ann{.jetIndex = 0, .damageType = DamageType::MachineGun};
        for (SystemsController* jet : ComponentsContainer<SystemsController>::ListIterator()) {
            // The players are 0 and 1, so the bot with index 2 is spared and those above it fall.
            if (jet->Get<IdComponent>()->jetIndex > 2) jet->Get<HealthComponent>()->Damage(&ann, 1e6f, true);
        }
    }
    ExpectAgreement();
    // Stricter than ExpectAgreement, which tolerates a difference of one: each game has to show
    // exactly two kills for Ann, even if messages were lost.
    for (auto& player : players) EXPECT_EQ(player->match->GetJet(0)->scoreComponent->Kills(), 2);
}

TEST_F(OnlineMatchTest, PlayersAndServerAgreeAfterTheConnectionHangs) {
    // Set before Play, so that it can already take effect while the players join.
    link.HangAt("ping", 80);
    Play({"Ann", "Ben"}, "deathmatch", "desert", 7, 15, [](protos::MatchInfo& info) {
        auto& missile = *info.mutable_players(0)->add_missiles();
        missile.set_item_id("missile_long_range_1");
        missile.set_amount(5);
    });
    auto pass = [this](float seconds) { RunUntil([] { return false; }, seconds); };
    // Makes the world current just for this one action and passes on its result.
    auto in = [](Engine::World& place, auto action) {
        Engine::World::Use use(place);
        return action();
    };
    ClientMatch& ann = *players.front();
    JetSystemsController& jet = ann.match->PlayerJet();
    InputComponent& input = *jet.Get<InputComponent>();
    // These are the server's own jets. They are sorted by index, so served[1] is jet 1 as long as
    // no index is missing.
    const std::vector<JetSystemsController*> served = in(world, &JetsOfThisWorld);
    // Meanwhile, only this test may destroy jets.
    auto protect = [&](bool on) {
        for (JetSystemsController* one : served) one->healthComponent->SetForceInvulnerable(on);
    };
    protect(true);

    pass(1);
    auto tick = [] { return NetTime::Now().tick; };
    // After a second, each game's tick may differ from the server's by at most 4.
    for (auto& player : players) EXPECT_NEAR(in(player->world, tick), in(world, tick), 4);

    link.HangAt("changeMissile", 20);
    in(ann.world, [&] { input.ChangeMissile(1); });
    pass(1);
    const float range = jet.Get<TargetComponent>()->maxTargetDistance;
    // Shows that the missile really changed. The comparison with the server alone would also
    // succeed if neither side had changed it.
    EXPECT_GT(range, 3000);
    EXPECT_EQ(served[0]->Get<TargetComponent>()->maxTargetDistance, range);

    link.HangAt("autoDestruct", 40);
    in(ann.world, [&] { input.AutoDestruct(DamageType::None); });
    pass(1.2f);
    EXPECT_FALSE(served[0]->healthComponent->IsAlive());
    // Long enough for the respawn, which both the server and Ann's game then have to show.
    pass(6);
    EXPECT_TRUE(served[0]->healthComponent->IsAlive());
    EXPECT_TRUE(jet.healthComponent->IsAlive());

    // Another player falls and respawns at once.
    link.HangAt("jet#1/damage", 100);
    in(world, [&] { served[1]->healthComponent->Damage(nullptr, 1e6f, true); });
    pass(1);
    in(world, [&] { served[1]->healthComponent->AllowRevive(); });
    for (int i = 0; i < 80; ++i) {
        Step();
        ann.world.RunFrame(0);  // Most games run more frames than ticks.
    }
    EXPECT_TRUE(served[1]->healthComponent->IsAlive());
    EXPECT_TRUE(ann.match->GetJet(1)->healthComponent->IsAlive());

    // The match is now played to its end with the jets vulnerable again.
    protect(false);
    ExpectAgreement();
}

/// Somebody closes a laptop on which both the game and the server run. The match goes on when it wakes up.
TEST_F(OnlineMatchTest, PlayersAndServerAgreeAfterTheComputerSleeps) {
    Play({"Ann"}, "deathmatch", "desert", 7, 600, [](protos::MatchInfo& info) {
        auto& missile = *info.mutable_players(0)->add_missiles();
        missile.set_item_id("missile_long_range_1");
        missile.set_amount(5);
    });
    ClientMatch& ann = *players.front();
    JetSystemsController& jet = ann.match->PlayerJet();
    int replayedTicks = 0;
    // Counts the calls during the whole test. The subscription has to stay alive until the check
    // below.
    auto counting = jet.Get<InputComponent>()->OnLateSnapshot.Subscribe([&](int32_t) { ++replayedTicks; });
    {
        Engine::World::Use use(ann.world);
        jet.Get<InputComponent>()->ChangeMissile(1);
    }
    Step();  // The server knows of the new missile, but the jet doesn't have it yet.
    // Both wall clocks jump by two minutes, while the worlds' own time doesn't. When the server's
    // world is at 10 seconds, its wall clock now shows 130 seconds after the start. The pointer is
    // captured by value, as the loop variable is gone when the clock is read.
    for (Engine::World* each : {&world, &ann.world}) {
        each->Time().SetWallClock([each] {
            constexpr double Slept = 120;
            return Engine::DateTime(2026, 1, 1).AddSeconds(each->Time().UnscaledNow() + Slept);
        });
    }
    // A single step has to cope with the whole jump.
    Step();
    EXPECT_LT(replayedTicks, 2500) << "more than a minute";
    const float range = jet.Get<TargetComponent>()->maxTargetDistance;
    EXPECT_GT(range, 3000);
    Engine::World::Use use(world);
    // The server's world is current now, so this is its copy of jet 0. The range was read from
    // Ann's copy before.
    EXPECT_EQ(JetsOfThisWorld().front()->Get<TargetComponent>()->maxTargetDistance, range);
}

}  // namespace
