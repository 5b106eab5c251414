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

/// A match server and Ann's machine, each in a world of its own, with clocks that the test moves.
struct OnlineMatchTest : RoomTest {
    protos::GetMatchInfoResponse description;
    std::optional<protos::EndMatchArgs> reported;
    std::unique_ptr<ClientMatch> ann;

    OnlineMatchTest() : RoomTest(3000) {
        world.Time().SetWallClock(
            [this] { return Engine::DateTime(2026, 1, 1).AddSeconds(world.Time().UnscaledNow()); });
    }
    Engine::Task<std::string> Answer(const std::string& method, const std::string& bytes) override {
        if (method == "getMatchInfo") return Reply(description);
        if (method == "endMatch") reported = Protocol::Decode<protos::EndMatchArgs>(bytes);
        return Reply(protos::Response());
    }
    void Describe(const std::string& mode, const std::string& map) {
        const ContentConfiguration content;
        description.set_config(Engine::JsonText(content.Metagame()));
        *description.mutable_client_config() = content.ClientConfig();
        *description.mutable_match_info() = DescribeMatch(room->Configs(), mode, map, {"Ann"});
    }
    void StepServer() {
        Engine::World::Use use(world);
        world.RunFrame(ClientMatch::Tick);
    }
    /// Both, with time for the network to carry what they say.
    void Step() {
        StepServer();
        const bool flies = ann && ann->match->Status() == MatchStatus::Ongoing;
        std::this_thread::sleep_for(std::chrono::microseconds(flies ? 200 : 2000));
        if (ann) ann->Step();
    }
    template <class Condition>
    bool RunUntil(Condition condition, float seconds = 600) {
        for (; seconds > 0 && !condition(); seconds -= float(ClientMatch::Tick)) Step();
        return condition();
    }
    void Play(const std::string& mode, const std::string& map, uint64_t seed) {
        Support::RunUntil(world, [&] { return !Statuses().empty(); });
        Describe(mode, map);
        ann = std::make_unique<ClientMatch>(seed);
        MatchData& match = ClientData::Current().matchData;
        match = {.matchType = MatchType::OnlineRemote,
                 .matchInfo = description.match_info(),
                 .matchId = "m1",
                 .host = "127.0.0.1",
                 .port = server->Port()};
        ann->Load();
    }
};

TEST_F(OnlineMatchTest, EndsAlikeOnBothSides) {
    Play("deathmatch", "desert", 1);
    ASSERT_TRUE(RunUntil([&] { return ann->match->Status() == MatchStatus::Ongoing; }, 60))
        << int(room->RoomState()) << testing::PrintToString(ann->events);
    ann->LetBotFly();
    ASSERT_TRUE(RunUntil([&] { return ann->result && reported; }));
    // What Ann has seen is what the server has counted.
    for (JetSystemsController* jet : ann->match->ActiveJets()) {
        const std::string id =
            jet->idComponent->jetIndex == 0 ? "Ann" : "bot-" + std::to_string(jet->idComponent->jetIndex);
        const PlayerEndMatchResult* player = ann->result->GetPlayerResultById(id);
        ASSERT_TRUE(player) << id;
        const ScoreComponent& seen = *jet->scoreComponent;
        EXPECT_NEAR(seen.Kills(), player->kills, 1) << id;
        EXPECT_NEAR(seen.Deaths(), player->deaths, 1) << id;
    }
    EXPECT_EQ(Protocol::ToJson(ann->result->ToProto()), Protocol::ToJson(*reported));
    // Now and then a busy machine is late.
    EXPECT_LT(ann->match->RollbackCount(), 150);

    // Leaving tells the makers how good the connection was.
    Engine::World::Use use(ann->match->GetWorld());
    const Support::SentEvents sent;
    ann->match->Owner().SetActive(false);
    ASSERT_FALSE(sent.all.empty());
    EXPECT_EQ(sent.all.front().id, "NetMetrics");
}

}  // namespace
