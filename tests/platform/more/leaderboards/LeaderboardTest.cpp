/*
 * Checks the requests, the cache and the error texts of leaderboards against a local HTTP
 * listener. A board is made anew for nearly every call from an id and the shared source, so what
 * one board fetched can be found by the next. The source keeps its entries in a file, and
 * assigning a new source to the fixture plays a restart of the game. Tests steer the outcome by
 * changing the answer between calls.
 */
#include "platform/more/leaderboards/Leaderboard.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/net/HttpListener.h"
#include "platform/core/Support.h"
#include "support/Await.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Leaderboards;

namespace {

// The metadata type of the test boards. Describe ties the JSON key to the field.
struct Pilot {
    std::string plane;
    void Describe(Engine::Fields& fields) { fields("plane", plane); }
};

// The first score doesn't fit into 32 bits, so a narrower type on the way through the client or
// the cache would change it.
constexpr const char* TwoPilots =
    R"({"success": true, "members": [{"publicID": "b", "score": 9000000000, "rank": 1, "metadata": {"plane": "X"}},)"
    R"( {"publicID": "a", "score": 3, "rank": 2, "metadata": {"plane": "Y"}}]})";

struct LeaderboardTest : testing::Test {
    Engine::World world;
    Engine::HttpAnswer answer{.body = TwoPilots};
    std::string asked, body;
    Engine::HttpListener server{"127.0.0.1", 0, [this](const Engine::HttpCall& call) {
                                    asked += call.method + " " + call.path;
                                    for (auto& [name, value] : call.query) asked += " " + name + "=" + value;
                                    body = call.body;
                                    return answer;
                                }};
    PlatformLogger logger = Support::QuietLogger();
    PlatformNetworking network{Hosts(), logger, {.ExponentialBackoffMaxAttempts = 1}};
    PlatformMetrics metrics{{}, logger};
    std::filesystem::path file = world.Options().data / "cache.json";
    Engine::TaskSource<> login;
    // Source() uses the network, login, metrics, logger and file, so this member has to be
    // initialised after them.
    std::shared_ptr<LeaderboardSource> source = Source();

    LeaderboardTest() { login.Complete(); }
    PlatformServiceHosts Hosts() const {
        PlatformServiceHosts hosts;
        hosts.LeaderboardsHost = "http://127.0.0.1:" + std::to_string(server.Port());
        return hosts;
    }
    std::shared_ptr<LeaderboardSource> Source() {
        // The nested braces build the parts of the source in place. std::make_shared can't forward
        // such lists, hence the plain new.
        return std::shared_ptr<LeaderboardSource>(new LeaderboardSource{
            {network, login.GetTask()}, {Harrowen::FilePersistency(file.string()), metrics, logger}});
    }
    template <class T = Pilot>
    Leaderboard<T> Board(const std::string& id = "league") {
        return {id, source};
    }
    /// Returns the error message, or an empty text on success.
    template <class T>
    std::string FailureOf(const Engine::Task<Result<T>>& task, Support::Place place = Support::Place::current()) {
        const Result<T> result = Support::Await(world, task, place);
        if (result.IsSuccessful()) return {};
        try {
            std::rethrow_exception(result.Exception());
        } catch (const LeaderboardException& error) {
            return error.what() + (error.Cause.empty() ? "" : " because of " + error.Cause);
        } catch (const std::exception& error) {
            return error.what();
        }
    }
};

}  // namespace

TEST_F(LeaderboardTest, SendsRequestsToTheRightRoutes) {
    const auto board = Board("league:1");
    const auto check = [&](const auto& task, const char* route) {
        // The outcome is ignored, since the same list of pilots also answers the score updates,
        // which expect another shape. Here the route alone counts.
        Support::Await(world, task);
        EXPECT_EQ(std::exchange(asked, ""), route);
    };
    check(board.FetchTopEntities(25), "GET /l/league:1/top/1 pageSize=25");
    check(board.FetchEntitiesAroundEntity("a/b", 1), "GET /l/league:1/members/a/b/around pageSize=1");
    check(board.FetchEntities({"b", "a"}), "GET /l/league:1/members ids=b,a");
    check(board.FetchEntity("b"), "GET /l/league:1/members ids=b");
    check(board.UpsertScore("b", 7), "PUT /l/league:1/members/b/score");
    EXPECT_EQ(body, R"({"score":7})");
    // A lifetime of 0 is sent as a value and isn't treated as absent; the call above without one
    // sends no parameter.
    check(board.UpsertScore("b", 7, 0), "PUT /l/league:1/members/b/score scoreTTL=0");

    // Sizes from 1 to 100 are accepted, so 0 and 101 are the nearest wrong values. They and the id
    // "..", which means the parent in a path, fail without a request.
    EXPECT_THAT(FailureOf(board.FetchTopEntities(0)), testing::HasSubstr("page size must be between 1 and 100"));
    EXPECT_THAT(FailureOf(board.FetchTopEntities(101)), testing::HasSubstr("pageSize"));
    EXPECT_NE(FailureOf(board.FetchEntitiesAroundEntity("..")), "");
    EXPECT_EQ(asked, "");
}

TEST_F(LeaderboardTest, KeepsItsDataAfterARestart) {
    EXPECT_EQ(FailureOf(Board().FetchEntities({"b", "a", "nobody"})), "");
    EXPECT_EQ(FailureOf(Board().FetchEntitiesAroundEntity("10", 20)), "");
    EXPECT_EQ(FailureOf(Board().FetchEntity("b")), "");
    source = Source();

    const auto known = Board().TryGetCachedEntities({"a", "b"});
    ASSERT_TRUE(known);
    // The first entity is b although a was asked for first, so the order of the ids doesn't decide
    // the order of the result.
    EXPECT_EQ(known->at(0).score, 9000000000);
    EXPECT_EQ(known->at(1).metadata->plane, "Y");
    EXPECT_TRUE(Board().TryGetCachedEntity("b"));
    // The entry for a and b together doesn't serve a request for a alone. Only b was fetched on
    // its own.
    EXPECT_FALSE(Board().TryGetCachedEntity("a"));
    // The service returned nothing for nobody, so a lookup that includes this id can't be answered
    // in full from the cache.
    EXPECT_FALSE(Board().TryGetCachedEntities({"a", "b", "nobody"}));
    EXPECT_FALSE(Board("other").TryGetCachedEntities({"a", "b"}));
    // The metadata type belongs to the identity of an entry: data stored for Pilot isn't handed to
    // a board without metadata.
    EXPECT_FALSE(Board<void>().TryGetCachedEntities({"a", "b"}));
    EXPECT_TRUE(Board().TryGetCachedEntitiesAroundEntity("10", 20));
    // Id and page size keep their roles in the lookup. A key that ignored their order would
    // confuse 10 with 20 and 20 with 10.
    EXPECT_FALSE(Board().TryGetCachedEntitiesAroundEntity("20", 10));
    EXPECT_FALSE(Board().TryGetCachedTopEntities());
}

TEST_F(LeaderboardTest, DeletesOldEntriesAndDamagedFiles) {
    const auto entry = [](int hours) {
        const auto written = Engine::DateTime::SystemNow() - Engine::TimeSpan::FromHours(hours);
        return Engine::Json{{"WriteTime", Engine::ToJson(written)}, {"Entities", Engine::Json::array()}};
    };
    // The limit for the age lies between these two entries: 11 hours is kept and 13 hours is
    // deleted. Building the source is enough to rewrite the file, with no request needed.
    Engine::ReplaceFile(file, Engine::JsonText({{"1", entry(11)}, {"2", entry(13)}}));
    source = Source();
    const Engine::Json kept = Engine::ParseJson(Engine::ReadFile(file).value());
    EXPECT_TRUE(kept.contains("1"));
    EXPECT_FALSE(kept.contains("2"));

    // This text breaks off in the middle, and the new source replaces it with an empty object.
    Engine::ReplaceFile(file, R"({"1": )");
    source = Source();
    EXPECT_EQ(Engine::ReadFile(file), "{}");
}

TEST_F(LeaderboardTest, KeepsTheMetadataOfAnEntityWithANewScore) {
    const auto upsert = [&] { return Support::Await(world, Board().UpsertScore("b", 7)); };
    // The answer to an update carries only id and rank. Metadata can come only from an entity
    // fetched before, and there is none yet.
    answer.body = R"({"success": true, "entityUpdate": {"publicID": "b", "rank": 4}})";
    const Entity<Pilot> fresh = upsert().Value();
    EXPECT_EQ(fresh.rank, 4);
    EXPECT_FALSE(fresh.metadata);

    answer.body = TwoPilots;
    EXPECT_EQ(FailureOf(Board().FetchEntity("b")), "");
    answer.body = R"({"success": true, "entityUpdate": {"publicID": "b", "rank": 4}})";
    EXPECT_EQ(upsert().Value().metadata->plane, "X");
    // The cached score changes from 9000000000 to the 7 that was sent, while plane X is kept.
    EXPECT_EQ(Board().TryGetCachedEntity("b")->score, 7);

    // An answer about another entity is a failure and must not touch the cache, so b keeps rank 4.
    answer.body = R"({"success": true, "entityUpdate": {"publicID": "c", "rank": 1}})";
    EXPECT_FALSE(upsert().IsSuccessful());
    EXPECT_EQ(Board().TryGetCachedEntity("b")->rank, 4);

    // An update of the game may have changed the metadata's type.
    answer.body = R"({"success": true, "members": [{"publicID": "b", "score": 7, "metadata": {"plane": {}}}]})";
    EXPECT_NE(FailureOf(Board().FetchEntity("b")), "");
    answer.body = R"({"success": true, "entityUpdate": {"publicID": "b", "rank": 2}})";
    // The update still succeeds after the failed fetch, but it returns no metadata, neither the
    // old plane X nor the unreadable one.
    EXPECT_EQ(upsert().Value().rank, 2);
    EXPECT_FALSE(upsert().Value().metadata);
}

TEST_F(LeaderboardTest, ExplainsWhyDataIsMissing) {
    const auto fail = [&](int status, const char* text) {
        answer = {.status = status, .body = text};
        return FailureOf(Board<void>().FetchTopEntities());
    };
    // An empty list is an error in spite of the success flag, and it isn't cached either.
    EXPECT_EQ(fail(200, R"({"success": true, "members": []})"), "success on communication, but no entity was found");
    EXPECT_FALSE(Board<void>().TryGetCachedTopEntities());
    EXPECT_EQ(fail(400, "<html>"), "bad request");
    EXPECT_THAT(fail(401, "<html>"), testing::StartsWith("unauthorized access because of "));
    // The reason from the body is placed between the general message and the kind of error.
    EXPECT_EQ(fail(503, R"({"reason": "closed"})"), "unknown error\nclosed\nProtocolError");
}

TEST_F(LeaderboardTest, WaitsForTheLogin) {
    // The old source holds a login that has completed, so both the login and the source are
    // replaced.
    login = {};
    source = Source();
    const auto top = Board().FetchTopEntities();
    // Twenty frames give a request that ignores the login the time to show up.
    for (int i = 0; i < 20; ++i) world.RunFrame(0.01);
    EXPECT_EQ(asked, "");
    login.Complete();
    EXPECT_TRUE(Support::Await(world, top).IsSuccessful());
    EXPECT_EQ(asked, "GET /l/league/top/1 pageSize=10");
}
