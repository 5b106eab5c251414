/*
 * Tests remote logging against an HTTP server on the local machine. One test goes through
 * HarroLogger in a configured world; the others use RemoteSender directly. Most senders live in an
 * inner block, because their destructor sends what it can and leaves the rest in
 * local_requests.txt in the data folder. Checks after the block therefore see the final state, and
 * a later sender with the same folder takes over what was left.
 */
#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "libs/remotelog/HarroLoggerWrapper.h"
#include "libs/remotelog/RemoteSender.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/LogLines.h"

using namespace Dravo;
using testing::ElementsAre;

namespace {

struct RemoteLogTest : testing::Test {
    Engine::World world;
    Support::LogLines& lines = Support::LogLines::Of(world);
    Support::HttpServer server;
    const std::filesystem::path folder = world.Options().data;

    // Gives the three routes an empty default answer, which the sender takes as success. Call it
    // before creating a sender that is meant to get through.
    void Accept() {
        for (const char* route : {"/log/new", "/session/new", "/session/end"}) server.Answer(route, {});
    }
    /// Returns what the server received: the message of each log entry, and the address of other requests.
    std::vector<std::string> Got() const {
        std::vector<std::string> got;
        for (const auto& request : server.Requests()) {
            // Expects each body to be JSON. A "log" member marks a log entry; other requests, such
            // as "/session/new", appear by their address.
            const Engine::Json record = Engine::ParseJson(request.body);
            got.push_back(record.contains("log") ? record["log"]["message"].get<std::string>() : request.target);
        }
        return got;
    }
    static DevLog Record(const std::string& message) { return {.log = {.message = message}}; }
    std::string Url() const { return "http://127.0.0.1:" + std::to_string(server.Port()); }
};

TEST_F(RemoteLogTest, SendsTheLogOfAWholeSession) {
    // The world of the fixture has no logger settings, so there is no sender and the error below
    // doesn't reach the console either.
    EXPECT_FALSE(HarroLogger::HasSenders());
    HarroLogger::GetLoggerWithTags("Game").LogError("nobody hears it");
    EXPECT_TRUE(lines.Take().empty());

    // From here on, the static HarroLogger calls work with this newer world. Its settings and the
    // server's answers have to be in place before the first of them.
    Engine::World configured;
    Support::LogLines& console = Support::LogLines::Of(configured);
    const auto settings = configured.Options().data / "settings";
    std::filesystem::create_directories(settings);
    Engine::ReplaceFile(settings / "HarroLoggerData.json", R"({"Config": {"WebServerUrl": ")" + Url() + "\"}}");
    Accept();
    // Remembered now because Dispose ends the session, and SessionId gives a different value
    // afterwards.
    const std::string session = HarroLogger::SessionId();
    {
        HarroLoggerWrapper game(HarroLogger::GetLoggerWithTags("Game"));
        // Placeholders are filled in the order of the arguments, whatever their names, which gives
        // "3 of 5". The fields travel as extra tags after "Game".
        game.WithFields({{"mode", "duel"}, {"round", 2}})->LogWarning("{place} of {all}", 3, 5);
        game.LogError(std::runtime_error("full"), "{0}");
    }
    // Returns only after the end of the session has been delivered, so the requests can be read
    // right below.
    HarroLogger::Dispose();
    EXPECT_NE(HarroLogger::SessionId(), session);

    const auto requests = server.Requests();
    ASSERT_GE(requests.size(), 4u);
    EXPECT_EQ(requests[0].method + requests[0].target, "PUT/session/new");
    EXPECT_EQ(Engine::ParseJson(requests[0].body)["sessionInfo"]["id"], session);
    const Engine::Json first = Engine::ParseJson(requests[1].body), second = Engine::ParseJson(requests[2].body);
    EXPECT_EQ(first["sessionId"], session);
    EXPECT_EQ(first["log"]["verbosity"], "WARNING");
    EXPECT_EQ(first["log"]["tags"], Engine::Json::array({"Game", "mode:duel", "round:2"}));
    EXPECT_EQ(first["log"]["message"], "3 of 5");
    EXPECT_NE(first["log"]["stackTrace"], "");
    // Entries are numbered within the session: the warning comes first, the exception second.
    EXPECT_EQ(second["log"]["number"], 2);
    EXPECT_EQ(second["log"]["verbosity"], "EXCEPTION");
    EXPECT_EQ(requests[3].target, "/session/end");
    EXPECT_TRUE(Engine::ParseJson(requests[3].body).contains("timeStamp"));
    EXPECT_THAT(console.Take(),
                testing::IsSupersetOf({"info: [SESSION-START] SessionId: " + session,
                                       std::string("warning: [WARNING] Tags: Game, mode:duel, round:2 - 3 of 5")}));
}

// "one" and "two" get status 500 and "three" is accepted. The refused entries don't hold up the
// later one; they go out again after it, in their old order.
TEST_F(RemoteLogTest, ResendsWhatTheServerRefused) {
    server.Answers("/log/new", {{.status = 500}, {.status = 500}, {}});
    {
        RemoteSender sender(Url(), folder);
        for (const char* message : {"one", "two", "three"}) sender.SendLog(Record(message));
    }
    EXPECT_THAT(Got(), ElementsAre("one", "two", "three", "one", "two"));
}

TEST_F(RemoteLogTest, StoresUnsentEntriesForTheNextSender) {
    {
        // No server is expected at port 1, so both requests fail and end up in the file.
        RemoteSender sender("http://127.0.0.1:1", folder);
        sender.SendNewSession({});
        // The line break tests the file format, in which each request ends with a line break: the
        // message has to come back in one piece.
        sender.SendLog(Record("one\nline"));
    }
    // Each line starts with a letter for the kind of request, N for a new session and L for a log
    // entry, followed by its JSON.
    EXPECT_THAT(Engine::ReadFile(folder / "local_requests.txt").value_or(""),
                testing::MatchesRegex("N\\{.*\nL\\{.*\n"));
    Accept();
    {
        // Sends nothing of its own. Creating and destroying it is enough to deliver the stored
        // requests and remove the file.
        RemoteSender sender(Url(), folder);
    }
    EXPECT_THAT(Got(), ElementsAre("/session/new", "one\nline"));
    EXPECT_FALSE(std::filesystem::exists(folder / "local_requests.txt"));
}

// The file of unsent requests is a link to some other file here. A sender that followed it would
// send the letter to the server.
TEST_F(RemoteLogTest, NeverSendsTheTargetOfALink) {
    Engine::ReplaceFile(folder / "notes.txt", "Letter to Ben\n");
    std::filesystem::create_symlink(folder / "notes.txt", folder / "local_requests.txt");
    Accept();
    {
        RemoteSender sender(Url(), folder);
    }
    EXPECT_TRUE(server.Requests().empty());
}

TEST_F(RemoteLogTest, KeepsAllEntriesIfTheGameCrashes) {
    // Opens the cache anew for each call, so it sees what is on the disk, just as the next start
    // after a crash would.
    const auto messages = [&] {
        std::vector<std::string> kept;
        for (const LogRequest& one : ServerRequestCache(folder).GetPendingRequests()) {
            kept.push_back(Engine::ParseJson(one.data)["log"]["message"]);
        }
        return kept;
    };
    {
        // The temporary sender is destroyed at the end of this statement, which stores its entry.
        RemoteSender("http://127.0.0.1:1", folder).SendLog(Record("an old one"));
    }
    // Stays alive during the checks, so the entries must reach the disk without the help of its
    // destructor. The write may happen a little later, hence RunUntil below.
    RemoteSender running("http://127.0.0.1:1", folder);
    EXPECT_THAT(messages(), ElementsAre("an old one"));
    running.SendLog(Record("the crash"));
    Support::RunUntil(world, [&] { return messages().size() == 2; });
    EXPECT_THAT(messages(), ElementsAre("an old one", "the crash"));
}

TEST_F(RemoteLogTest, EndsQuicklyThoughTheServerDoesNotAnswer) {
    // Accepts connections and reads, but never replies.
    Support::TcpServer hanging([](Support::ServerConnection& connection) { connection.Read(1 << 20); });
    const auto start = std::chrono::steady_clock::now();
    {
        RemoteSender sender("http://127.0.0.1:" + std::to_string(hanging.Port()), folder);
        sender.SendLog(Record("one"));
        // Waits for the connection so that the sender is destroyed in the middle of a request, not
        // before it.
        Support::RunUntil(world, [&] { return hanging.Accepted() > 0; });
    }
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
    // The unanswered entry counts as unsent and is kept.
    EXPECT_EQ(ServerRequestCache(folder).GetPendingRequests().size(), 1u);
}

}  // namespace
