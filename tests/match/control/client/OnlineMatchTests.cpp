/*
 * Plays matches between a server and one or two bot-flown games in one process and checks that
 * both sides end with the same result. Play comes first in each test: it fills the description
 * that Answer gives to the server, then creates and loads the games. Step runs the server's frame,
 * sleeps for a moment of real time so that packets can cross the network, and then runs the
 * players' frames. ExpectAgreement repeats this until the server has reported and each player has
 * a result.
 */
#include "libs/analytics/SentEvents.h"
#include "match/control/client/ClientMatch.h"
#include "match/server/RoomTest.h"
#include "match/server/control/MatchControllerServer.h"
#include "match/server/local/BotMatch.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/end_match.pb.h"

using namespace Stratolance;
using namespace Stratolance::Match;

namespace {

/// A match server and the players' machines, each in a world of its own, with clocks that the test moves.
struct OnlineMatchTest : RoomTest {
    // Answer returns this as it is at that moment, so Play has to fill it before the server asks.
    protos::GetMatchInfoResponse description;
    // Empty until the server reports the end of the match.
    std::optional<protos::EndMatchArgs> reported;
    std::vector<std::unique_ptr<ClientMatch>> players;
    /// For the network to carry what they say, while they fly.
    std::chrono::microseconds pause{200};

    OnlineMatchTest() : RoomTest(3000) {
        // Ties the wall clock to the simulated time, so that pauses in real time don't move it.
        world.Time().SetWallClock(
            [this] { return Engine::DateTime(2026, 1, 1).AddSeconds(world.Time().UnscaledNow()); });
    }
    Engine::Task<std::string> Answer(const std::string& method, const std::string& bytes) override {
        if (method == "getMatchInfo") return Reply(description);
        // Stores the report, which then gets the same empty response as other calls.
        if (method == "endMatch") reported = Protocol::Decode<protos::EndMatchArgs>(bytes);
        return Reply(protos::Response());
    }
    void Step() {
        {
            Engine::World::Use use(world);
            world.RunFrame(ClientMatch::Tick);
        }
        const bool fly = All([](ClientMatch& player) { return player.match->Status() == MatchStatus::Ongoing; });
        // While somebody is still loading or has finished, the pause is at least two milliseconds.
        // With the default, that means 0.2 ms in flight and 2 ms otherwise. A longer pause, such
        // as 20 ms, applies in both cases.
        std::this_thread::sleep_for(fly ? pause : std::max(pause, std::chrono::microseconds(2000)));
        for (auto& player : players) {
            Engine::World::Use use(player->world);
            player->Step();
        }
    }
    template <class Condition>
    bool All(Condition condition) {
        // Also true if there are no players yet.
        return std::ranges::all_of(players, [&](auto& player) { return condition(*player); });
    }
    template <class Condition>
    bool RunUntil(Condition condition, float seconds = 600) {
        // Counts simulated seconds, one tick per step, however long the steps really take. The
        // condition is evaluated again after the loop, so success in the last step still counts.
        for (; seconds > 0 && !condition(); seconds -= float(ClientMatch::Tick)) Step();
        return condition();
    }
    /// With its own length, if one is given.
    void Play(const std::vector<std::string>& names, const std::string& mode, const std::string& map, uint64_t seed,
              float duration = 0, const Engine::LinkConditions& link = {}) {
        Support::RunUntil(world, [&] { return !Statuses().empty(); });
        const ContentConfiguration content;
        description.set_config(Engine::JsonText(content.Metagame()));
        *description.mutable_client_config() = content.ClientConfig();
        // Refers to the message inside the description. A duration set below therefore reaches
        // both the server and the players.
        protos::MatchInfo& info = *description.mutable_match_info();
        info = DescribeMatch(room->Configs(), mode, map, names);
        if (duration > 0) {
            protos::BotGamemodeOverride& own = *info.mutable_override_gamemode()->mutable_override();
            // The duration is given together with its flag. Without a duration, the mode keeps its
            // own.
            own.set_override_match_duration(true);
            own.set_match_duration(duration);
        }
        for (const std::string& name : names) {
            // Counts up, so that players in the same match have different seeds.
            players.push_back(std::make_unique<ClientMatch>(seed++, name));
            Engine::World::Use use(players.back()->world);
            ClientData::Current().matchData = {.matchType = MatchType::OnlineRemote,
                                               .matchInfo = info,
                                               .matchId = "m1",
                                               .host = "127.0.0.1",
                                               .port = server->Port()};
            players.back()->Load();
            // Has to follow Load, as the list must contain a client by now. The conditions then
            // already apply while the player connects.
            players.back()->world.FindAll<Client>().front()->Simulate(link);
        }
        // Allows one simulated minute. On failure, the state of the room and the first player's
        // events are printed to show how far they got.
        ASSERT_TRUE(
            RunUntil([&] { return All([](auto& one) { return one.match->Status() == MatchStatus::Ongoing; }); }, 60))
            << int(room->RoomState()) << testing::PrintToString(players.front()->events);
        for (auto& player : players) player->LetBotFly();
    }
    /// To the end. What the players have seen is what the server has counted.
    void ExpectAgreement() {
        // Neither side's result is enough alone, as they needn't arrive in the same step.
        ASSERT_TRUE(RunUntil([&] { return reported && All([](auto& player) { return player.result.has_value(); }); }));
        for (auto& player : players) {
            EXPECT_EQ(Protocol::ToJson(player->result->ToProto()), Protocol::ToJson(*reported));
            for (JetSystemsController* jet : player->match->ActiveJets()) {
                const int index = jet->idComponent->jetIndex;
                // Indexes below the number of players are the players, in the order of their
                // names. Above that come the bots: with one player, index 1 is "bot-1".
                const std::string id = size_t(index) < players.size() ? description.match_info().players(index).id()
                                                                      : "bot-" + std::to_string(index);
                const PlayerEndMatchResult* counted = player->result->GetPlayerResultById(id);
                ASSERT_TRUE(counted) << id;
                const ScoreComponent& seen = *jet->scoreComponent;
                // The jet's counters may be off by one, though the results above have to be equal.
                EXPECT_NEAR(seen.Kills(), counted->kills, 1) << id;
                EXPECT_NEAR(seen.Deaths(), counted->deaths, 1) << id;
            }
        }
    }
};

TEST_F(OnlineMatchTest, EndsAlikeOnBothSides) {
    // Without a duration, this is a match of the mode's normal length.
    Play({"Ann"}, "deathmatch", "desert", 1);
    ExpectAgreement();
    ClientMatch& ann = *players.front();
    Engine::World::Use use(ann.world);
    // Now and then a busy machine is late.
    EXPECT_LT(ann.match->RollbackCount(), 150);

    // Leaving tells the makers how good the connection was.
    const Support::SentEvents sent;
    // Switching off the match is what counts as leaving here, and it has to send the event.
    ann.match->Owner().SetActive(false);
    ASSERT_FALSE(sent.all.empty());
    EXPECT_EQ(sent.all.front().id, "NetMetrics");
}

/// Everything that differs between matches.
struct SeededMatchTest : OnlineMatchTest, testing::WithParamInterface<int> {};

// Seed 5 plays 5 % 4 = 1, skirmish, on 5 % 3 = 2, volcano, with the players' seeds 50 and 51. No
// two of the ten seeds share both mode and map.
TEST_P(SeededMatchTest, TwoPlayersAndTheServerAgree) {
    const char* const modes[] = {"payload", "skirmish", "deathmatch", "freeForAll"};
    const char* const maps[] = {"archipelago", "desert", "volcano"};
    const int seed = GetParam();
    Play({"Ann", "Ben"}, modes[seed % 4], maps[seed % 3], uint64_t(seed) * 10, 45);
    ExpectAgreement();
}
INSTANTIATE_TEST_SUITE_P(Seeds, SeededMatchTest, testing::Range(0, 10));

TEST_F(OnlineMatchTest, AgreesOverABadConnection) {
    // The link takes real time, and so do the ticks.
    pause = std::chrono::milliseconds(20);
    // The longer pause has to be set before this call, which already steps through the loading.
    Play({"Ann", "Ben"}, "deathmatch", "desert", 7, 10, {.loss = 0.1f, .delay = 60, .jitter = 10, .reordering = 0.1f});
    // Lets three seconds of the match pass, as the condition is never met.
    RunUntil([] { return false; }, 3);
    {
        Engine::World::Use use(world);
        const DamageSource ann{.jetIndex = 0, .damageType = DamageType::MachineGun};
        for (SystemsController* jet : ComponentsContainer<SystemsController>::ListIterator()) {
            // Done on the server, so the players hear of it only over the bad link. Index 2 is a
            // bot too, but it is spared.
            if (jet->Get<IdComponent>()->jetIndex > 2) jet->Get<HealthComponent>()->Damage(&ann, 1e6f, true);
        }
    }
    ExpectAgreement();
    // No tolerance here: each game has to show exactly two kills for Ann.
    for (auto& player : players) EXPECT_EQ(player->match->GetJet(0)->scoreComponent->Kills(), 2);
}

}  // namespace
