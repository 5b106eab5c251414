/*
 * Hands parsed requests straight to the support service, without a server between them, and checks
 * the answers and the content of `support.json`. Tickets, reports and connection measurements all
 * go through Answer(), which tells them apart by the path. Two rules run through the tests: a
 * message that is repeated gets 200 again but is kept once, and a ticket gets 200 only if it is
 * kept. The operator may edit the file while the service runs, so the file counts and not what the
 * service remembers.
 */
#include "standins/platform/LocalSupport.h"

#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/world/World.h"
#include "support/LogLines.h"

namespace {

using Engine::Json;

TEST(LocalSupportTest, KeepsTicketsAndReports) {
    Engine::World world;
    const std::filesystem::path folder = world.Options().data;
    Stratolance::LocalSupport support(folder);
    // Answer() gives nothing for a path that belongs to another service. That becomes 0 here,
    // which is no HTTP status.
    const auto post = [&](std::vector<std::string> path, const Json& body, const char* key = "") {
        const Engine::HttpCall call{.method = "POST", .headers = {{"Authorization", key}}};
        const auto answer = support.Answer({call, body, std::move(path), {}});
        return answer ? answer->status : 0;
    };
    const Json ticket{{"id", "t-1"},
                      {"appId", "a"},
                      {"clientId", "c"},
                      {"email", "a@b.c"},
                      {"text", "Help!"},
                      {"formId", 13384316988945},
                      {"fields", {{"13279773425169", "tech_lag"}, {"12709236023569", "1.2"}, {"7", "x"}}}};
    EXPECT_EQ(post({"api", "tickets"}, ticket), 200);
    EXPECT_EQ(post({"api", "tickets"}, ticket), 200);  // as if the first answer was lost
    // An id alone is no ticket, so it is refused and must not show up in the file.
    EXPECT_EQ(post({"api", "tickets"}, {{"id", "t-2"}}), 400);
    // A report without credentials gets 401. With them, an unknown kind such as `weather` gets
    // 404.
    EXPECT_EQ(post({"api", "reports", "clan"}, Json::object()), 401);
    EXPECT_EQ(post({"api", "reports", "clan"}, {{"claimant", "p-1"}}, "Basic a2V5Og=="), 200);
    EXPECT_EQ(post({"api", "reports", "weather"}, Json::object(), "Basic a2V5Og=="), 404);
    EXPECT_EQ(post({"accounts"}, Json::object()), 0);
    const Json connection{{"Time", "2026-12-24T07:00:00Z"}, {"GameID", "g"}, {"SessionID", "s"}, {"PingMean", 31.5}};
    EXPECT_EQ(post({"client"}, connection), 200);
    // The same measurement again gets 200, but the file has it once, as the comparison with an
    // array of one shows below.
    EXPECT_EQ(post({"client"}, connection), 200);
    EXPECT_EQ(post({"client"}, {{"GameID", "g"}}), 400);

    const Json kept = Engine::ParseJson(*Engine::ReadFile(folder / "support.json"));
    ASSERT_EQ(kept["tickets"].size(), 1u);
    const Json& read = kept["tickets"][0];
    EXPECT_EQ(read["text"], "Help!");
    EXPECT_EQ(read["form"], "Technical Issues");
    EXPECT_TRUE(Engine::DateTime::Parse(read["time"].get<std::string>()));
    // The operator reads words where the game has sent numbers: the form, the questions and the
    // choice `tech_lag` are translated. The service doesn't know field `7` and keeps it as it
    // came, so no answer of the player is lost.
    const Json answers{{"Please select the technical issue you are experiencing", "Lag or Disconnection"},
                       {"Version", "1.2"},
                       {"7", "x"}};
    EXPECT_EQ(read["fields"], answers) << "what the operator reads";
    EXPECT_EQ(kept["connections"], Json::array({connection}));
    // The type is taken from the path, as the body has only the claimant.
    EXPECT_EQ(kept["reports"], Json::array({{{"claimant", "p-1"}, {"type", "clan"}}}));
}

TEST(LocalSupportTest, RefusesTicketsThatItCantSave) {
    Engine::World world;
    const std::filesystem::path folder = world.Options().data;
    std::filesystem::create_directories(folder / "support.json");  // a folder, so the file can't be written
    const Json ticket{{"id", "t-1"}, {"appId", "a"}, {"clientId", "c"}, {"email", "a@b.c"}, {"text", "Help!"}};
    const Engine::HttpCall call{.method = "POST"};
    Stratolance::LocalSupport support(folder);
    // The failed ticket must not be remembered as kept. Otherwise the same id below would pass for
    // a repeat and get 200 without being written.
    EXPECT_THROW(support.Answer({call, ticket, {"api", "tickets"}, {}}), std::exception);
    std::filesystem::remove(folder / "support.json");
    EXPECT_EQ(support.Answer({call, ticket, {"api", "tickets"}, {}})->status, 200);
    EXPECT_EQ(Engine::ParseJson(*Engine::ReadFile(folder / "support.json"))["tickets"][0]["id"], "t-1");
}

TEST(LocalSupportTest, DeletesMessagesOfTheBusiestSenderFirst) {
    Engine::World world;
    const std::filesystem::path folder = world.Options().data;
    Stratolance::LocalSupport support(folder);
    const auto write = [&](const std::string& sender, const std::string& id, size_t length) {
        const Engine::HttpCall call{.method = "POST", .sender = sender};
        const Json ticket{
            {"id", id}, {"appId", "a"}, {"clientId", "c"}, {"email", "a@b.c"}, {"text", std::string(length, 'x')}};
        return support.Answer({call, ticket, {"api", "tickets"}, {}})->status;
    };
    // Reads the file instead of asking the service, so it sees what is really saved.
    const auto isKept = [&](const std::string& id) {
        const Json kept = Engine::ParseJson(*Engine::ReadFile(folder / "support.json"));
        return std::ranges::any_of(kept["tickets"], [&](auto& ticket) { return ticket["id"] == id; });
    };
    // Ann's ticket is the oldest, so it would be the first to go if age alone decided.
    EXPECT_EQ(write("10.0.0.1", "ann", 60'000), 200);
    // One sender writes long tickets until one is refused. The bound of 1000 ends the loop if
    // nothing is ever refused.
    int flood = 0;
    while (flood < 1000 && write("10.0.0.9", std::to_string(flood), 60'000) == 200) ++flood;
    EXPECT_LT(flood, 1000);
    // The busiest sender has just been refused, yet another sender still gets a place, and not at
    // Ann's expense.
    EXPECT_EQ(write("10.0.0.2", "ben", 100), 200);
    EXPECT_TRUE(isKept("ann"));
    EXPECT_TRUE(isKept("ben"));
}

TEST(LocalSupportTest, TheOperatorCanDeleteTickets) {
    Engine::World world;
    const std::filesystem::path file = world.Options().data / "support.json";
    Stratolance::LocalSupport support(world.Options().data);
    const auto write = [&](const char* id) {
        const Engine::HttpCall call{.method = "POST"};
        const Json ticket{{"id", id}, {"appId", "a"}, {"clientId", "c"}, {"email", "a@b.c"}, {"text", "Help!"}};
        return support.Answer({call, ticket, {"api", "tickets"}, {}})->status;
    };
    const auto tickets = [&] { return Engine::ParseJson(*Engine::ReadFile(file))["tickets"]; };
    EXPECT_EQ(write("one"), 200);
    EXPECT_EQ(write("two"), 200);
    Json kept = Engine::ParseJson(*Engine::ReadFile(file));
    // Deletes `one` behind the service's back. The next ticket must not bring it back from memory,
    // so `two` and `three` remain.
    kept["tickets"].erase(0);
    Engine::ReplaceFile(file, Engine::JsonText(kept));
    EXPECT_EQ(write("three"), 200);
    ASSERT_EQ(tickets().size(), 2u);
    EXPECT_EQ(tickets()[0]["id"], "two");

    Engine::ReplaceFile(file, "{\"tickets\": [");  // a mistake by the operator
    EXPECT_EQ(write("four"), 500) << "the game sends it again";
    Stratolance::LocalSupport beginning(world.Options().data);  // the server starts nevertheless
    // Neither the refused ticket nor the second service has written over the broken file, so the
    // operator can still mend it.
    EXPECT_EQ(*Engine::ReadFile(file), "{\"tickets\": [");
    std::filesystem::remove(file);
    // Without a file the service begins with an empty list: `four` is the only ticket, and `two`
    // and `three` don't return.
    EXPECT_EQ(write("four"), 200);
    EXPECT_EQ(tickets().size(), 1u);
}

TEST(LocalSupportTest, WarnsOfGamesThatCannotReachTheirBattles) {
    Engine::World world;
    Support::LogLines& log = Support::LogLines::Of(world);
    Stratolance::LocalSupport support({});
    // A least ping of -1 means that nothing was measured. A warning takes both that and some time
    // of disconnection.
    const auto isWarning = [&](const char* time, double leastPing, double disconnected) {
        // Drops earlier lines, so that a warning from the previous report isn't counted for this
        // one.
        log.Take();
        const Json report{{"Time", time},
                          {"GameID", "g"},
                          {"SessionID", "s"},
                          {"PingMin", leastPing},
                          {"DisconnectionTime", disconnected}};
        const Engine::HttpCall call{.method = "POST", .sender = "192.168.1.7"};
        EXPECT_EQ(support.Answer({call, report, {"client"}, {}})->status, 200);
        return std::ranges::any_of(log.Take(), [](auto& line) { return line.find("192.168.1.7") != line.npos; });
    };
    EXPECT_TRUE(isWarning("1", -1, 12.5));
    // Time, game and session are the same as before, so this is a repeat: it gets 200 but no
    // second warning.
    EXPECT_FALSE(isWarning("1", -1, 12.5)) << "the game has missed the answer";
    EXPECT_FALSE(isWarning("2", -1, 0)) << "the player has left before the first measurement";
    EXPECT_FALSE(isWarning("3", 31, 12.5)) << "the connection was lost later";
}

TEST(LocalSupportTest, LimitsTheNumberAndLengthOfMessages) {
    Stratolance::LocalSupport support({});
    const auto post = [&](std::vector<std::string> path, const Json& body) {
        const Engine::HttpCall call{.method = "POST", .headers = {{"Authorization", "Basic a2V5Og=="}}};
        return support.Answer({call, body, std::move(path), {}})->status;
    };
    const auto ticket = [](int number, size_t length) {
        return Json{{"id", std::to_string(number)},
                    {"appId", "a"},
                    {"clientId", "c"},
                    {"email", "a@b.c"},
                    {"text", std::string(length, 'x')}};
    };
    // A text of 1 << 20 = 1,048,576 characters is too long by itself, which is 413: sending it
    // again can't help. Compare the 503 below, which is about a lack of room.
    EXPECT_EQ(post({"api", "tickets"}, ticket(0, 1 << 20)), 413);
    EXPECT_EQ(post({"api", "reports", "chat"}, ticket(0, 1 << 20)), 413);
    // Each number makes a new id, so no ticket passes for a repeat. After the loop, `kept` is the
    // number of the first refused ticket.
    int kept = 0;
    while (kept < 10'000 && post({"api", "tickets"}, ticket(kept, 1)) == 200) ++kept;
    EXPECT_LT(kept, 10'000);
    EXPECT_EQ(post({"api", "tickets"}, ticket(kept, 1)), 503) << "the game sends it again later";
    // Repeats have to be recognized before the limit is applied. Otherwise a game that missed the
    // first answer would be told to send a ticket that is already here.
    EXPECT_EQ(post({"api", "tickets"}, ticket(0, 1)), 200) << "is kept already";

    const auto connection = [](int number, size_t length) {
        return Json{{"Time", std::to_string(number)}, {"GameID", "g"}, {"SessionID", std::string(length, 's')}};
    };
    // The limit on length holds for measurements too, here with an overlong session id.
    EXPECT_EQ(post({"client"}, connection(0, 1 << 20)), 413);
}

}  // namespace
