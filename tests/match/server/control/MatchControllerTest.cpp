/*
 * Plays whole matches in a room, from joining to the paid result, and checks what players and the
 * metagame server get to see. The fixture answers the room's metagame requests from description,
 * payment and endMatchFailures, and records them in calls and result. StartMatch joins Ann and Ben
 * as jets 0 and 1 and collects Ann's events. Changes to description have to come before the
 * players join, because the room works with its own decoded copy afterwards. Most tests then pass
 * game time, interfere, and wait for a state, an event or the result.
 */
#include "engine/physics/RigidBody.h"
#include "match/control/MatchEvents.h"
#include "match/control/score/ScoreComponent.h"
#include "match/control/ships/ShipKinds.h"
#include "match/jets/health/JetHealthSystem.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/state/WeaponComponents.h"
#include "match/jets/sync/SyncArgs.h"
#include "match/jets/weapons/MachineGunSystem.h"
#include "match/server/RoomTest.h"
#include "match/server/control/MatchControllerServer.h"
#include "match/server/local/BotMatch.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/end_match.pb.h"
#include "protocol/account_match/instant_respawn.pb.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using testing::ElementsAre;

namespace {

/// A room with a real match, in which Ann and Ben fly with four bots.
struct MatchControllerTest : RoomTest {
    protos::GetMatchInfoResponse description;
    std::vector<std::string> calls;
    /// Errors for the next "endMatch" calls. Further calls succeed.
    std::vector<std::exception_ptr> endMatchFailures;
    std::optional<protos::EndMatchArgs> result;
    // Stays open until a test completes or fails it, so a test decides when an instant respawn is
    // paid.
    Engine::TaskSource<std::string> payment;
    /// Events that Ann's game received, in order.
    std::vector<std::string> events;

    MatchControllerTest() : RoomTest(300) {
        settings.cheatsEnabled = true;
        const ContentConfiguration content;
        description.set_config(Engine::JsonText(content.Metagame()));
        *description.mutable_client_config() = content.ClientConfig();
        *description.mutable_match_info() = DescribeMatch(room->Configs(), "deathmatch", "desert", {"Ann", "Ben"});
        // The matchmaker's first request shows that the room is up, so tests can let players join
        // right away.
        world.RunFrame(0);
        Support::RunUntil(world, [&] { return !Statuses().empty(); });
    }
    Engine::Task<std::string> Answer(const std::string& method, const std::string& bytes) override {
        // Recorded before any failure is thrown, so calls counts attempts and not successes.
        calls.push_back(method);
        if (method == "getMatchInfo") return Reply(description);
        if (method == "instantRespawn") return payment.GetTask();
        if (method != "endMatch") return Reply(protos::Response());
        if (!endMatchFailures.empty()) {
            auto failure = endMatchFailures.front();
            endMatchFailures.erase(endMatchFailures.begin());
            // The error leaves Answer as an exception and not as a failed task. The entry is
            // already removed, so the next attempt meets the next failure.
            std::rethrow_exception(failure);
        }
        // Reached only by an accepted call, so a value in result means that the metagame server
        // has the result.
        result = Protocol::Decode<protos::EndMatchArgs>(bytes);
        protos::EndMatchResponse earned;
        auto& ann = *earned.add_results();
        ann.set_key("Ann");
        // StartMatch records this as the event "giveStratoCupScore -3".
        ann.mutable_value()->set_strato_cup_delta_points(-3);
        return Reply(earned);
    }

    // Members of this class are destroyed before those of RoomTest, so the routes are released
    // while the phones still exist.
    Engine::Subscriptions routes;

    // Must run before the players join. Tests that need a match to count then pass 1.5 seconds,
    // which is more than the minimum of 1 set here.
    void LetMatchesCountSoon() {
        for (auto& mode : *description.mutable_client_config()->mutable_gamemodes()->mutable_modes()) {
            mode.mutable_value()->set_minimum_play_time_to_score_in_seconds(1);
        }
    }
    // Ann's routes are registered before Ben joins, so she misses none of the recorded events.
    // Tests that call this again must clear phones first, because it uses phones[0].
    void StartMatch() {
        Join("Ann");
        for (const char* route : {"playerDisconnected", "giveStratoCupScore"}) {
            routes += phones[0]->router.RegisterRoute<Int>(route, [this, route](const Peer&, int, const Int& value) {
                // Yields texts such as "playerDisconnected 1".
                events.push_back(route + (" " + std::to_string(value)));
            });
        }
        routes += phones[0]->router.RegisterRoute("serverEndMatch",
                                                  [this](const Peer&, int) { events.push_back("serverEndMatch"); });
        routes += phones[0]->router.RegisterRoute<MatchResult>(
            "reportEndMatch", [this](const Peer&, int, const MatchResult& ended) {
                events.push_back("reportEndMatch " + std::to_string(ended.GetAllPlayerResults().size()));
            });
        Join("Ben");
        // The controller doesn't exist until the match is loaded, hence the check for null.
        Support::RunUntil(world, [&] { return Controller() && Controller()->Status() == MatchStatus::Ongoing; });
    }
    MatchControllerServer* Controller() { return world.FindFirst<MatchControllerServer>(); }
    HealthComponent& Health(int jetIndex) { return *Controller()->Jets()[size_t(jetIndex)]->healthComponent; }
    // The damage is credited to jet 1, so Ben gets the kill whichever jet is hit.
    void Destroy(int jetIndex) {
        const DamageSource source{.jetIndex = 1, .damageType = DamageType::MachineGun};
        Health(jetIndex).Damage(&source, 1e6f, true);
    }
    /// Runs one frame per tick, because jets and bots act in ticks.
    void Pass(float seconds) {
        // Rounds up to whole ticks, so slightly more time than requested can pass.
        for (; seconds > 0; seconds -= Clock::DeltaTime) world.RunFrame(double(Clock::DeltaTime));
    }
};

TEST_F(MatchControllerTest, SendsEventsAndTheResultToThePlayers) {
    StartMatch();
    int synced = 0;
    std::set<int> destroyed, respawned;
    routes += phones[0]->router.RegisterRoute<JetSyncArgs>(JetRoutes(3).sync,
                                                           [&](const Peer&, int, const JetSyncArgs&) { ++synced; });
    routes += phones[0]->router.RegisterRoute<JetDestroyedArgs>(
        "jetDestroyed", [&](const Peer&, int, const JetDestroyedArgs& args) { destroyed.insert(args.jetIndex); });
    routes += phones[0]->router.RegisterRoute<RespawnJetArgs>(
        "respawnJet", [&](const Peer&, int, const RespawnJetArgs& args) { respawned.insert(args.jetIndex); });
    // Several updates of jet 3, which a bot flies, show that the match is really being sent to
    // Ann.
    Support::RunUntil(world, [&] { return synced > 3; });
    Destroy(2);
    Support::RunUntil(world, [&] { return destroyed.contains(2); });
    EXPECT_FALSE(Health(2).IsAlive());
    // The jet stays destroyed for its cooldown. The extra second leaves room for the respawn
    // itself.
    Pass(Health(2).cooldown + 1);
    Support::RunUntil(world, [&] { return respawned.contains(2); });
    EXPECT_TRUE(Health(2).IsAlive());

    phones[0]->router.SendEvent("endMatch", Int(2));  // Ben's game is sent home first.
    Support::RunUntil(world, [&] { return !phones[1]->connected && events.size() >= 2; });
    Pass(2);
    WaitFor(State::Unloading);
    Support::RunUntil(world, [&] { return !phones[0]->connected; });
    // The order is part of the check: Ann sees the result of all six jets, then her score, and is
    // sent home last.
    EXPECT_THAT(events, ElementsAre("reportEndMatch 6", "giveStratoCupScore -3", "serverEndMatch"));
    ASSERT_TRUE(result);
    EXPECT_THAT(result->winners(), ElementsAre(1));
    auto& winners = result->teams(1).players();
    auto ben = std::find_if(winners.begin(), winners.end(), [](auto& player) { return player.player_id() == "Ben"; });
    ASSERT_NE(ben, winners.end());
    // Not an exact number, because the jets keep fighting while the test waits and Ben's may score
    // again.
    EXPECT_GE(ben->kills(), 1);
    // The complete conversation with the metagame server: energy is consumed in one call for both
    // players, and the result is sent once.
    EXPECT_THAT(calls, ElementsAre("getMatchInfo", "consumeEnergy", "endMatch"));
}

TEST_F(MatchControllerTest, SaucersComeWhenTheMetagameServerSaysSo) {
    Engine::Json config = ContentConfiguration().Metagame();
    // The event starts at this moment, so it is running by the time the match is created.
    config["SeasonalEvents"]["Ufo"]["LiveOpsInfo"]["StartUnix"] = world.Time().UtcNow().ToUnixSeconds();
    description.set_config(Engine::JsonText(config));
    description.mutable_match_info()->set_gamemode_key("skirmish");
    StartMatch();
    const auto ships = world.FindAll<SkirmishShip>(true);
    EXPECT_TRUE(std::ranges::any_of(ships, [](auto* ship) { return ship->IsUfo(); }));
}

TEST_F(MatchControllerTest, BotsHaveWeaponsOfTheirOwn) {
    StartMatch();
    auto timeToLock = [&](int jetIndex) {
        return Controller()->Jets()[size_t(jetIndex)]->Get<TargetComponent>()->timeToLock;
    };
    // Jet 2 belongs to a bot and needs longer to lock on to a target than the players' jets, which
    // are equal.
    EXPECT_GT(timeToLock(2), timeToLock(0));
    EXPECT_EQ(timeToLock(1), timeToLock(0));
}

TEST_F(MatchControllerTest, CountsFromTheAnnouncedStartEvenIfItIsLate) {
    // Without an id the second player is not waited for, so the match starts with Ann alone.
    description.mutable_match_info()->mutable_players(1)->set_id("");  // Only Ann is expected.
    Join("Ann");
    WaitFor(State::Running);
    // Moves the announced start back by 5000 milliseconds, as if the room had been late. The match
    // clock must then begin at about 5 seconds instead of 0, and the limit of 4.5 below leaves
    // some tolerance.
    ServerData::Current().matchStartTimestamp -= 5000;
    Support::RunUntil(world, [&] { return NetTime::Now().tick > 0; });
    EXPECT_GT(NetTime::Now().time, 4.5f);
}

TEST_F(MatchControllerTest, ABotTakesOverTheJetOfAPlayerWhoLeaves) {
    StartMatch();
    phones[1]->match.Disconnect();
    Support::RunUntil(world, [&] { return !events.empty(); });
    EXPECT_THAT(events, ElementsAre("playerDisconnected 1"));
    // Ben left right after the start, so the match doesn't count for him. In
    // ABotScoresForAPlayerWhoLeaves he leaves after the minimum time and it does.
    EXPECT_FALSE(Controller()->Jets()[1]->scoreComponent->ValidMatch());
    EXPECT_TRUE(Controller()->Jets()[0]->scoreComponent->ValidMatch());
    const Engine::Vector3 before = Controller()->Jets()[1]->Owner().Position();
    Pass(3);
    // A jet without a pilot's input would not prove anything by its state alone, so the distance
    // flown shows that the bot steers it.
    EXPECT_GT(Distance(before, Controller()->Jets()[1]->Owner().Position()), 50);
}

TEST_F(MatchControllerTest, PaysRewardsBeforeTheProgramEnds) {
    LetMatchesCountSoon();
    StartMatch();
    Pass(1.5f);
    // Conclude returns true as long as there is something left to finish. It is called repeatedly
    // until it returns false, and by then the result must have been accepted.
    EXPECT_TRUE(room->Conclude());
    Support::RunUntil(world, [&] { return !room->Conclude(); });
    EXPECT_TRUE(result);
    EXPECT_THAT(events, testing::Contains("serverEndMatch"));
}

TEST_F(MatchControllerTest, ContinuesAMatchThatCostEnergyUntilItCounts) {
    LetMatchesCountSoon();
    Join("Ann");
    Join("Ben");
    WaitFor(State::Initializing);
    // With CallOff the room reports that nothing has to be awaited. The next call, without it,
    // still finds a match to finish, so asking this way must not have ended the match.
    EXPECT_FALSE(room->Conclude(MatchServer::Unfinished::CallOff));
    EXPECT_TRUE(room->Conclude());
    Support::RunUntil(world, [&] { return !room->Conclude(); });
    EXPECT_TRUE(result);
}

TEST_F(MatchControllerTest, PaysRewardsIfTheLastPlayerLeavesAClosingRoom) {
    LetMatchesCountSoon();
    StartMatch();
    // The room is closing from here on, but the match goes on. It passes its minimum time before
    // the players leave, so the world may quit only after the result is delivered.
    room->Get<StatusForwarder>()->OnTerminate();
    Pass(1.5f);
    for (auto& phone : phones) phone->match.Disconnect();
    Support::RunUntil(world, [&] { return world.Quitting(); });
    EXPECT_TRUE(result);
}

TEST_F(MatchControllerTest, OnlyAMatchThatAllPlayersLeaveHasNoResult) {
    settings.delayToSetReady = 0;
    // The round in which the players stay lasts 1.5 + 20 seconds and so exceeds this limit, which
    // ends the match.
    settings.matchTimeout = 20;
    LetMatchesCountSoon();
    // The round without a result has to come first, because result is not reset between the
    // rounds.
    for (const bool leave : {true, false}) {
        phones.clear();
        StartMatch();
        Pass(1.5f);
        if (leave) {
            for (auto& phone : phones) phone->match.Disconnect();
        } else {
            Pass(20);
        }
        WaitFor(State::Idle);
        EXPECT_EQ(result.has_value(), !leave);
    }
}

TEST_F(MatchControllerTest, ABotScoresForAPlayerWhoLeaves) {
    LetMatchesCountSoon();
    description.mutable_match_info()->set_gamemode_key("freeForAll");
    StartMatch();
    Pass(1.5f);
    // Reports a missile shot from jet 1, whoever flies it at the time.
    const auto fire = [this] {
        Controller()->Jets()[1]->Get<MissileReloadComponent>()->OnShot({.missileId = "missile_fast_1"}, nullptr);
    };
    fire();
    Destroy(2);  // Ben destroys this jet.
    phones[1]->match.Disconnect();
    Support::RunUntil(world, [&] { return !events.empty(); });
    // The bot must be able to shoot with a jet that a player flew before.
    EXPECT_TRUE(Controller()->Jets()[1]->Get<MachineGunSystem>()->canShoot);
    fire();
    Destroy(4);  // The bot that replaced Ben destroys this one.
    Controller()->EndMatch({Team::TeamId2});
    Support::RunUntil(world, [&] { return result.has_value(); });
    auto& own = result->teams(1).players(0);
    EXPECT_EQ(own.player_id(), "Ben");
    EXPECT_TRUE(own.valid_match());
    // One kill came before Ben left and one after, and both count for him. Of the two missiles
    // fired, only the first is charged.
    EXPECT_GE(own.kills(), 2);
    EXPECT_EQ(Protocol::ValueOf(own.consumables_used(), std::string("missile_fast_1")), 1)
        << "players only pay for missiles that they fired themselves";
}

TEST_F(MatchControllerTest, ATiedMatchThatIsStoppedHasAWinner) {
    LetMatchesCountSoon();
    StartMatch();
    Pass(1.5f);
    // The one advantage that this test gives to either side. It has to decide the tie in favour of
    // Ben's team.
    Controller()->Jets()[1]->scoreComponent->IncrementAssists();
    EXPECT_TRUE(room->Conclude());
    Support::RunUntil(world, [&] { return result.has_value(); });
    EXPECT_THAT(result->winners(), ElementsAre(1));
}

TEST_F(MatchControllerTest, TheLeadersWinBeforeOvertimeDamagesTheirJets) {
    constexpr float Duration = 3;
    for (auto& mode : *description.mutable_client_config()->mutable_gamemodes()->mutable_modes()) {
        mode.mutable_value()->set_match_duration(Duration);
        // Jets would otherwise be invulnerable at first, and the match is too short to wait for
        // that.
        mode.mutable_value()->set_jet_init_invulnerability_duration(0);
    }
    StartMatch();
    // With a hundredth of their health left, jets would not survive even slight damage in
    // overtime, and the score would change.
    for (int jet = 0; jet < 6; ++jet) Health(jet).health = Health(jet).maxHealth / 100;
    // Puts Ben's team in the lead before the time runs out.
    Destroy(2);
    Pass(Duration);
    Support::RunUntil(world, [&] { return result.has_value(); });
    EXPECT_THAT(result->winners(), ElementsAre(1));
    EXPECT_EQ(result->teams(0).final_match_score(), 0) << "the match went on";
}

TEST_F(MatchControllerTest, ChargesOnceForAnInstantRespawn) {
    StartMatch();
    phones[0]->router.SendEvent("instantRespawn");  // The player is alive, so there is nothing to pay for.
    Pass(0.2f);
    Destroy(0);
    // The payment is still open, so the repeated requests must not lead to further calls.
    for (int i = 0; i < 3; ++i) phones[0]->router.SendEvent("instantRespawn");
    Support::RunUntil(world, [&] { return calls.back() == "instantRespawn"; });
    Pass(0.2f);
    EXPECT_EQ(std::count(calls.begin(), calls.end(), "instantRespawn"), 1);
    // Asking is not enough: the jet stays destroyed until the payment is confirmed.
    EXPECT_FALSE(Health(0).IsAlive());
    payment.Complete(Protocol::Encode(protos::Response()));
    Support::RunUntil(world, [&] { return Health(0).IsAlive(); });

    // The payment is confirmed only after the jet has respawned normally.
    payment = {};
    Destroy(0);
    phones[0]->router.SendEvent("instantRespawn");
    Support::RunUntil(world, [&] { return std::count(calls.begin(), calls.end(), "instantRespawn") == 2; });
    Pass(Health(0).cooldown + 1);
    ASSERT_TRUE(Health(0).IsAlive());
    int respawns = 0;
    auto subscription = Health(0).OnRevived.Subscribe([&] { ++respawns; });
    // The confirmation arrives late, for a jet that already flies again. It must not revive the
    // jet a second time.
    payment.Complete(Protocol::Encode(protos::Response()));
    Pass(0.2f);
    EXPECT_EQ(respawns, 0);

    // Nobody respawns after the end of the match.
    Destroy(0);
    Controller()->EndMatch({Team::TeamId1});
    phones[0]->router.SendEvent("instantRespawn");
    Pass(0.5f);
    // Still the two calls from before, so the request after the end was never passed on.
    EXPECT_EQ(std::count(calls.begin(), calls.end(), "instantRespawn"), 2);
}

TEST_F(MatchControllerTest, ARefusedInstantRespawnIsNotRequestedAgainInTheSameLife) {
    StartMatch();
    int answers = 0;
    routes += phones[0]->router.RegisterRoute("infiniteTimeSet", [&](const Peer&, int) { ++answers; });
    // The task stays failed, so each request in this test is refused.
    payment.Fail("too few diamonds");
    for (int life = 1; life <= 2; ++life) {
        Destroy(0);
        for (int i = 0; i < 3; ++i) {
            phones[0]->router.SendEvent("instantRespawn");
            phones[0]->router.SendEvent("setInfiniteTime");  // its answer says that both have arrived
            // The capture copies the count before any frame runs, so the wait ends only with an
            // answer to the event just sent.
            Support::RunUntil(world, [&, before = answers] { return answers > before; });
        }
        // Three requests in a life make one call: one in total after the first life and two after
        // the second.
        EXPECT_EQ(std::count(calls.begin(), calls.end(), "instantRespawn"), life);
        Pass(Health(0).cooldown + 1);
        ASSERT_TRUE(Health(0).IsAlive());
    }
}

TEST_F(MatchControllerTest, PlayersCanLeaveInTheMiddleOfAFight) {
    settings.delayToSetReady = 0;
    for (const char* mode : {"payload", "deathmatch"}) {
        description.mutable_match_info()->set_gamemode_key(mode);
        phones.clear();
        StartMatch();
        // A minute of fighting fills the scene with moving objects, so the players leave while
        // much is still going on.
        Pass(60);
        EXPECT_FALSE(world.FindAll<Engine::RigidBody>().empty());
        for (auto& phone : phones) phone->match.Disconnect();
        WaitFor(State::Unloading);
        WaitFor(State::Idle);
        // Nothing of the match may remain in the world, or it would leak into the next one in the
        // same room.
        EXPECT_TRUE(world.FindAll<Engine::RigidBody>(true).empty());
    }
}

TEST_F(MatchControllerTest, SendsPlayersHomeIfTheMatchCannotStart) {
    settings.delayToSetReady = 0;
    // The room accepts these descriptions, but the match can't use them.
    for (auto spoil : std::initializer_list<void (*)(protos::MatchInfo&)>{
             [](auto& info) { info.mutable_players(3)->set_aircraft_id("kite"); },
             [](auto& info) { info.set_environment_key("moon"); }}) {
        phones.clear();
        Join("Ann");
        Join("Ben");
        WaitFor(State::Initializing);
        // Changes the room's own copy after it was accepted and before the match is built from it.
        // The fixture's description stays intact, so the second round starts from a valid one.
        spoil(ServerData::Current().matchInfo);
        Support::RunUntil(world, [&] { return !phones[0]->connected && !phones[1]->connected; });
        WaitFor(State::Idle);
    }
}

TEST_F(MatchControllerTest, AnEndedMatchStaysEnded) {
    Join("Ann");
    Join("Ben");
    Support::RunUntil(world, [&] { return Controller() != nullptr; });
    ASSERT_EQ(Controller()->Status(), MatchStatus::Preparing);
    // The match is ended while it is still being prepared. The start that was already planned must
    // neither change its status back nor let the clock run, so the tick stays at 0.
    Controller()->EndMatch({Team::TeamId1});
    Pass(0.8f);
    EXPECT_EQ(Controller()->Status(), MatchStatus::Done);
    EXPECT_EQ(NetTime::Now().tick, 0);
}

TEST_F(MatchControllerTest, UnloadsOnlyOnceTheMetagameServerHasTheResult) {
    StartMatch();
    // Far more failures than there can be attempts in this test, so the server stays unreachable
    // until the list is cleared.
    endMatchFailures.assign(1000, std::make_exception_ptr(NQuenza::NotDelivered("gone")));
    Controller()->EndMatch({Team::TeamId1});
    Pass(10);
    WaitFor(State::Unloading);  // Players don't have to wait until their rewards are paid.
    EXPECT_THAT(events, testing::Contains("serverEndMatch"));
    room->TerminateGameRoom();
    // The players are gone and the room was told to terminate, yet the undelivered result alone
    // keeps the program running.
    EXPECT_TRUE(room->Conclude());
    Pass(1);
    EXPECT_FALSE(world.Quitting());
    // The next attempt succeeds, and only then may the world quit.
    endMatchFailures.clear();
    Support::RunUntil(world, [&] { return !room->Conclude(); });
    EXPECT_TRUE(result);
    Pass(0.1f);
    EXPECT_TRUE(world.Quitting());
}

TEST_F(MatchControllerTest, SendsTheResultUntilItIsAccepted) {
    StartMatch();
    // The room tries again after the first three errors. The last one is of no type that allows
    // this, so it gives up: a fifth call would find no failure left and would be counted below.
    endMatchFailures = {std::make_exception_ptr(NQuenza::NotDelivered("gone")),
                        std::make_exception_ptr(NQuenza::NotAnswered("late")),
                        std::make_exception_ptr(NQuenza::NotDone("the database is away")),
                        std::make_exception_ptr(std::runtime_error("no answer"))};
    testing::internal::CaptureStdout();
    // The fixture lowers logging to fatal errors, which would hide the message that is checked
    // here.
    Logger::SetLogLevel(Harrowen::Logging::LogLevel::Error);
    Controller()->EndMatch({Team::TeamId1});
    for (auto& phone : phones) phone->match.Disconnect();  // The scene is unloaded before the result is delivered.
    WaitFor(State::Unloading);
    Pass(10);
    EXPECT_EQ(std::count(calls.begin(), calls.end(), "endMatch"), 4);
    // The log has to contain the result itself and not just the error, since it was not delivered.
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::AllOf(testing::HasSubstr("Could not notify match end: no answer (match m1)"),
                               testing::HasSubstr("Match m1: this result may be lost"),
                               testing::HasSubstr(R"("playerId":"Ann")")));
}

TEST_F(MatchControllerTest, KeepsTheResultIfTheDatabaseReturnsAfterTheMetagameServer) {
    StartMatch();
    endMatchFailures = {std::make_exception_ptr(NQuenza::NotDelivered("gone")),
                        std::make_exception_ptr(NQuenza::NotAnswered("late")),
                        std::make_exception_ptr(NQuenza::NotDone("the database is away"))};
    Controller()->EndMatch({Team::TeamId1});
    for (auto& phone : phones) phone->match.Disconnect();
    WaitFor(State::Unloading);
    // The numbers are the failures left after each attempt, so every pass of the loop waits for
    // exactly one more.
    for (size_t left : {2, 1, 0}) {
        Support::RunUntil(world, [&] { return endMatchFailures.size() == left; });
        // Lets the room handle the failure and plan its next attempt before time jumps.
        Pass(0.1f);
        constexpr double LongPause = 400;
        // Three pauses of 400 seconds make an outage of 20 minutes, after which the result must
        // still be there to send.
        world.RunFrame(LongPause);
    }
    Support::RunUntil(world, [&] { return result.has_value(); });
}

}  // namespace
