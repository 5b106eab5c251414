/*
 * Runs a match server and the players' games in one process and moves them forward together, one
 * tick at a time. Play fills the match description, which Answer hands to the server, then loads
 * the games and waits until they are all under way. Step runs the server's frame, then the
 * players' frames, and lets Deliver carry the messages across before the next step.
 * ExpectAgreement steps on until both sides have a result and compares them. Code that touches a
 * world's objects has to make that world current first, which the nested Use scopes do.
 */
#pragma once

#include <map>

#include "match/control/client/ClientMatch.h"
#include "match/control/client/TickLink.h"
#include "match/server/RoomTest.h"
#include "match/server/control/MatchControllerServer.h"
#include "match/server/local/BotMatch.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/end_match.pb.h"
#include "support/ErrorsFail.h"

namespace Stratolance::Match {

/// Returns the jets by jet index.
inline std::vector<JetSystemsController*> JetsOfThisWorld() {
    // The map sorts the jets by index, whatever order the container lists them in. If two jets had
    // the same index, the later one would replace the earlier one.
    std::map<int, JetSystemsController*> jets;
    for (SystemsController* jet : ComponentsContainer<SystemsController>::ListIterator()) {
        // The cast is unchecked, so each SystemsController in the current world has to be a
        // JetSystemsController.
        jets[jet->Get<IdComponent>()->jetIndex] = static_cast<JetSystemsController*>(jet);
    }
    std::vector<JetSystemsController*> inOrder;
    for (auto& [index, jet] : jets) inOrder.push_back(jet);
    return inOrder;
}

/// A match server and the players' games, each in a world of its own. The test controls their clocks.
struct OnlineMatchTest : RoomTest {
    protos::GetMatchInfoResponse description;
    // Stays empty until the server calls endMatch. ExpectAgreement waits for it.
    std::optional<protos::EndMatchArgs> reported;
    std::vector<std::unique_ptr<ClientMatch>> players;
    // The base class is constructed first, with TickLink among its arguments, so the room can
    // already be asked for it here.
    TickLink& link = *room->Get<TickLink>();
    /// This player's game runs no frames. When it wakes up, it processes the missed time in one long frame.
    ClientMatch* asleep = nullptr;
    // In seconds. Step adds one tick for each step that the sleeping player misses, and WakeUp
    // spends the sum.
    double missedTime = 0;

    OnlineMatchTest() : RoomTest(3000, {"TickLink"}) {
        for (const char* status : {"resyncRoom", "startMatch", "deregisterRoom"}) {
            matchmaker.Answer(std::string("/games/stratolance/rooms/default/room/") + status, {});
        }
        // The wall clock follows the world's own time, so it advances with the frames that the
        // test runs and not with the speed of the machine.
        world.Time().SetWallClock(
            [this] { return Engine::DateTime(2026, 1, 1).AddSeconds(world.Time().UnscaledNow()); });
    }
    /// Errors after this point are ignored: the end of the test interrupts the match.
    void TearDown() override {
        Engine::World::Use use(world);
        Harrowen::Logging::Logger::SetLogger(std::make_shared<Harrowen::Logging::NullLogger>());
    }
    // Plays the backend for the server. A report at the end is stored and then gets the same empty
    // response as any method not named here.
    Engine::Task<std::string> Answer(const std::string& method, const std::string& bytes) override {
        if (method == "getMatchInfo") return Reply(description);
        if (method == "endMatch") reported = Protocol::Decode<protos::EndMatchArgs>(bytes);
        return Reply(protos::Response());
    }
    void Step() {
        {
            // The scope ends before the players' turn, so that the server's world is current only
            // for its own frame.
            Engine::World::Use use(world);
            world.RunFrame(ClientMatch::Tick);
        }
        for (auto& player : players) {
            if (player.get() == asleep) {
                missedTime += ClientMatch::Tick;
                continue;
            }
            Engine::World::Use use(player->world);
            player->Step();
        }
        // With no players this is true, and Deliver then has nothing to wait for.
        const bool fly = All([](ClientMatch& player) { return player.match->Status() == MatchStatus::Ongoing; });
        // Until everyone is in the match, a client may have no connection to carry the marker, so
        // the step just gives the network two milliseconds of real time.
        fly ? Deliver() : std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    /// A route without a handler, which marks the end of a step.
    static constexpr std::string_view EndOfStep = "\x04step";

    void WakeUp() {
        Engine::World::Use use(asleep->world);
        // Needs a sleeping player. Both exchanges reset the state, so the next Step runs this game
        // normally again and starts counting from 0. After 80 missed steps, the frame is 80 ticks
        // long.
        std::exchange(asleep, nullptr)->world.RunFrame(std::exchange(missedTime, 0));
    }
    /// Delivers everything that was sent before the next step, however busy the machine is. The server's last message
    /// of the step shows that all others have arrived.
    void Deliver() {
        Engine::World::Use use(world);
        server->Send(EndOfStep, Engine::Delivery::ReliableOrdered);
        std::vector<Client*> clients;
        for (auto& player : players) clients.push_back(player->world.FindFirst<Client>());
        // All markers are sent before the first wait, so both directions travel at the same time.
        for (Client* client : clients) client->Send(EndOfStep, Engine::Delivery::ReliableOrdered);
        for (size_t i = 0; i < clients.size(); ++i) {
            // Messages are handled while receiving, so the receiving player's world has to be
            // current.
            Engine::World::Use phone(players[i]->world);
            Receive(*clients[i], 1);
        }
        // The server gets one marker from each client, so with two players it waits for two.
        Receive(*server, int(players.size()));
    }
    template <class Port>
    static void Receive(Port& port, int ends) {
        // Counts down the local copy of the parameter. The handler refers to that copy, so the
        // subscription must not outlive this call.
        auto count = port.OnReceived.Subscribe([&](auto&, std::string_view datagram) {
            if (datagram == EndOfStep) --ends;
        });
        // Real time, not match time. If a marker doesn't come, the wait ends after three seconds
        // and the test goes on, instead of hanging.
        const auto giveUp = std::chrono::steady_clock::now() + std::chrono::seconds(3);
        while (ends > 0 && std::chrono::steady_clock::now() < giveUp) {
            std::this_thread::sleep_for(std::chrono::microseconds(50));
            // Polls the port alone. A whole frame would also advance the match.
            port.OnFrame();
        }
    }
    template <class Condition>
    bool All(Condition condition) {
        return std::ranges::all_of(players, [&](auto& player) { return condition(*player); });
    }
    // The limit is in simulated seconds. The condition is checked before each step and once more
    // at the end, so it may also do work, such as steering, but has to bear the extra call.
    template <class Condition>
    bool RunUntil(Condition condition, float seconds = 600) {
        for (; seconds > 0 && !condition(); seconds -= float(ClientMatch::Tick)) Step();
        return condition();
    }

    /// Starts a match. Uses the given duration in seconds, or the mode's own if it is 0.
    void Play(const std::vector<std::string>& names, const std::string& mode, const std::string& map, uint64_t seed,
              float duration = 0, const std::function<void(protos::MatchInfo&)>& equip = {}) {
        Support::RunUntil(world, [&] { return !Statuses().empty(); });
        const ContentConfiguration content;
        description.set_config(Engine::JsonText(content.Metagame()));
        *description.mutable_client_config() = content.ClientConfig();
        // A reference into the description, so that the changes by equip and the duration below
        // reach the server's answer as well as the players' match data.
        protos::MatchInfo& info = *description.mutable_match_info();
        info = DescribeMatch(room->Configs(), mode, map, names);
        if (equip) equip(info);
        if (duration > 0) {
            protos::BotGamemodeOverride& own = *info.mutable_override_gamemode()->mutable_override();
            own.set_override_match_duration(true);
            own.set_match_duration(duration);
        }
        for (const std::string& name : names) {
            // Each player gets a seed of their own: a match with seed 10 and two players uses 10
            // and 11.
            players.push_back(std::make_unique<ClientMatch>(seed++, name));
            Engine::World::Use use(players.back()->world);
            Support::ErrorsFail::Begin();
            ClientData::Current().matchData = {.matchType = MatchType::OnlineRemote,
                                               .matchInfo = info,
                                               .matchId = "m1",
                                               .host = "127.0.0.1",
                                               .port = server->Port()};
            players.back()->Load();
        }
        ASSERT_TRUE(
            RunUntil([&] { return All([](auto& one) { return one.match->Status() == MatchStatus::Ongoing; }); }, 60))
            << int(room->RoomState()) << testing::PrintToString(players.front()->events);
        for (auto& player : players) player->LetBotFly();
        Engine::World::Use use(world);
        Support::ErrorsFail::Begin();
    }
    /// Plays to the end. All players must have the same result as the server.
    void ExpectAgreement() {
        // The server's report and the players' results can come in different steps, so the wait
        // needs both.
        ASSERT_TRUE(RunUntil([&] { return reported && All([](auto& player) { return player.result.has_value(); }); }));
        for (auto& player : players) {
            // Compares the complete messages as text, which also makes a difference readable in
            // the output.
            EXPECT_EQ(Protocol::ToJson(player->result->ToProto()), Protocol::ToJson(*reported));
            for (JetSystemsController* jet : player->match->ActiveJets()) {
                const int index = jet->idComponent->jetIndex;
                // The first indexes belong to the players in the order of their names, the rest to
                // bots. With two players, index 1 is the second player and index 2 is "bot-2".
                // This holds only while no player has been removed from the list.
                const std::string id = size_t(index) < players.size() ? description.match_info().players(index).id()
                                                                      : "bot-" + std::to_string(index);
                const PlayerEndMatchResult* counted = player->result->GetPlayerResultById(id);
                ASSERT_TRUE(counted) << id;
                const ScoreComponent& seen = *jet->scoreComponent;
                // The counters on the jet may be off by one, while the result itself has to match
                // exactly.
                EXPECT_NEAR(seen.Kills(), counted->kills, 1) << id;
                EXPECT_NEAR(seen.Deaths(), counted->deaths, 1) << id;
            }
        }
    }
};

}  // namespace Stratolance::Match
