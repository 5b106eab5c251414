/*
 * Runs short matches in a room and checks what the room tells the metagame server: who began, who
 * was there at the decision, and the result, if there is one. A Listener answers in the server's
 * place, with a future for each call. It is called on the room's thread, so the tests watch its
 * atomic counter and read its list after the room has been destroyed.
 */
#include "standins/metagame/MatchRoom.h"

#include "engine/net/DatagramKey.h"
#include "match/server/RoomTest.h"
#include "standins/metagame/Database.h"
#include "standins/metagame/Pilots.h"
#include "standins/metagame/ServerContent.h"

namespace Stratolance::Local {
namespace {

/// Takes the place of the metagame server, and records what the room tells it. The first result can't be stored.
class Listener {
public:
    explicit Listener(const ServerContent& content) {
        std::vector<protos::MatchPlayer> pilots;
        for (const char* id : {"Ann", "Ben", "Cid"}) {
            pilots.emplace_back().set_id(id);
            pilots.back().set_aircraft_id("dart");
        }
        protos::MatchInfo& match = *description.mutable_match_info();
        match = DescribeMatch(content, "payload", pilots);
        auto& rules = *match.mutable_override_gamemode()->mutable_override();
        // A duration of 1 replaces the usual one of the mode, so that the result comes soon.
        rules.set_override_match_duration(true);
        rules.set_match_duration(1);
        description.set_config(content.documents[0].data);
        *description.mutable_client_config() = content.clientConfig;
    }

    /// Called on the room's thread.
    std::future<std::string> Answer(const std::string& method, const std::string& bytes) {
        std::promise<std::string> answer;
        if (method == "getMatchInfo") {
            answer.set_value(Protocol::Encode(description));
        } else if (method == "endMatch" && results++ == 0) {
            // `results` grows with "endMatch" alone, as && stops before it for other methods. The
            // first result fails through the future, the second one gets the empty answer below.
            answer.set_exception(std::make_exception_ptr(DatabaseUnavailable("the disk is full")));
        } else {
            answer.set_value({});
        }
        if (method == "begin" || method == "pilots") told.push_back(method + " " + bytes);
        return answer.get_future();
    }

    std::atomic<int> results = 0;
    /// Read it when the room is gone.
    std::vector<std::string> told;

private:
    protos::GetMatchInfoResponse description;
};

/// The metagame server has to know who was there when the match was decided, even if it can't store the result before
/// everybody has gone home.
TEST(MatchRoomTest, TellsWhoLeavesUntilTheMatchIsDecided) {
    Engine::World world({.content = "content"});
    const ServerContent content("");
    Listener listener(content);
    auto room = std::make_unique<MatchRoom>(
        MatchRoom::Options{.content = "content",
                           .configuration = content.forMatches,
                           .invitations = {{"Ann", "key/ann"}, {"Ben", "key/ben"}, {"Cid", "key/cid"}}},
        [&](const std::string& method, const std::string& bytes) { return listener.Answer(method, bytes); });
    // An invitation consists of this key and the pilot's token, as in "key/ann", so the key must
    // be set before the phones report.
    Engine::DatagramKey() = "key";
    Match::Phone ann(world, room->Port()), ben(world, room->Port()), cid(world, room->Port());
    ann.match.Ready("Ann", "ann");
    ben.match.Ready("Ben", "ben");
    // Cid has to be in before he leaves. Then "begin" names him and "pilots" doesn't.
    Support::Await(world, cid.match.Ready("Cid", "cid"));
    cid.match.Disconnect();
    Support::RunUntil(world, [&] { return listener.results > 0; });
    for (Match::Phone* one : {&ann, &ben}) one->match.Disconnect();
    // The room offers the refused result again. Ann and Ben have left by now, but after the
    // decision this is no longer reported.
    Support::RunUntil(world, [&] { return listener.results > 1; });
    room.reset();
    EXPECT_THAT(listener.told, testing::ElementsAre("begin Ann Ben Cid", "pilots Ann Ben"));
}

TEST(MatchRoomTest, BreaksOffAMatchThatTakesLongerThanItsTimeout) {
    Engine::World world({.content = "content"});
    const ServerContent content("");
    Listener listener(content);
    MatchRoom room({.content = "content",
                    .configuration = content.forMatches,
                    .patience = 0,
                    .timeout = 0.001f,
                    .invitations = {{"Ann", "key/ann"}}},
                   [&](const std::string& method, const std::string& bytes) { return listener.Answer(method, bytes); });
    Engine::DatagramKey() = "key";
    Match::Phone ann(world, room.Port());
    ann.match.Ready("Ann", "ann");
    // The room itself ends the connection, and no result has been sent.
    Support::RunUntil(world, [&] { return !ann.connected; });
    EXPECT_EQ(listener.results, 0);
}

}  // namespace
}  // namespace Stratolance::Local
