/*
 * Runs the whole server and talks to it over real connections, as games do. A Connection signs in
 * as a player, sends requests and notes the pushes that arrive. The server goes on working beside
 * the test, so most checks let the world run until a condition holds instead of expecting it at
 * once. Tests that depend on time either pass in a clock of their own or wait in real time.
 * Settings such as bans, limits and the database are given when a server is made, and several
 * tests change or lock the files behind them while it runs.
 */
#include "standins/metagame/LocalServer.h"

#include <gmock/gmock.h>

#include "data/social/ChatPassword.h"
#include "engine/base/Files.h"
#include "engine/base/Uuid.h"
#include "engine/net/DatagramKey.h"
#include "engine/net/HttpListener.h"
#include "libs/quenza/QuenzaClient.h"
#include "match/server/RoomTest.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/find_match.pb.h"
#include "protocol/account_match/match_found.pb.h"
#include "protocol/platform/configuration/get_configs_args.pb.h"
#include "protocol/platform/configuration/get_configs_response.pb.h"
#include "protocol/platform/login/HookContainer.h"
#include "protocol/platform/login/authenticate_args.pb.h"
#include "protocol/platform/login/authenticate_response.pb.h"
#include "protocol/platform/login/create_account_args.pb.h"
#include "protocol/platform/login/create_account_response.pb.h"
#include "standins/metagame/Database.h"
#include "standins/metagame/Refusal.h"
#include "support/Await.h"
#include "support/ChangedContent.h"
#include "support/FreePort.h"

namespace Stratolance {
namespace {

/// A game's connection to the server, over the network.
class Connection {
public:
    // Returns once the connection stands. The answer is the error code that creating an account
    // must give: an empty text expects success, and nullopt creates no account. The host is the
    // name that the game claims to have called, while address is where it really connects, so a
    // test can vary one without the other.
    Connection(Engine::World& world, const LocalServer& server, std::optional<std::string> answer = "",
               const std::string& host = "127.0.0.1", const std::string& address = "127.0.0.1",
               const std::filesystem::path& certificate = {})
        : world(world), client({.certificate = certificate}) {
        client.Connect(address, server.Port(), {{"host", host}});
        Support::RunUntil(world, [&] { return client.State() == Quenza::QuenzaClientState::Connected; });
        if (answer) EXPECT_EQ(CreateAccount(), *answer);
    }
    bool IsGone() const { return client.State() != Quenza::QuenzaClientState::Connected; }
    /// Returns the code of the error, or an empty text.
    std::string CreateAccount() {
        protos::login::CreateAccountResponse player;
        const std::string failure =
            Ask("authenticationHandler.createAccount", protos::login::CreateAccountArgs(), player);
        // After a refusal the reply is still blank, so the earlier login is lost and both fields
        // become empty.
        id = player.id();
        token = player.security_token();
        return failure;
    }
    // Returns when the server has accepted the search. The outcome follows later as a push, so
    // callers wait for a counter or for found.
    void FindMatch() {
        protos::FindMatchArgs args;
        args.set_game_mode("skirmish");
        EXPECT_EQ(Ask<protos::Response>("matchmakingHandler.findMatch", args), "");
    }
    /// Logs in again and returns how much energy the player has.
    int64_t Energy() {
        protos::login::AuthenticateArgs args;
        args.set_id(id);
        args.set_security_token(token);
        protos::login::AuthenticateResponse reply;
        // A refusal gives -1 instead of failing the test, so that callers can ask again and again
        // until the server can answer.
        if (!Ask("authenticationHandler.authenticate", args, reply).empty()) return -1;
        return Protocol::Unmarshal<protos::AuthenticateResponse>(reply.additional_payload())->player_energy().charges();
    }
    // The counters are not reset, so this returns at once if such a push came earlier. The default
    // argument is evaluated where the method is called, which lets a failure point to the test.
    void WaitUntilTold(int& count, Support::Place place = Support::Place::current()) {
        Support::RunUntil(world, [&] { return count > 0; }, place);
    }

    /// Returns the configuration that a new player receives, as JSON.
    std::string Configuration() {
        // Always creates an account of its own. Callers therefore connect with nullopt, or they
        // would use up two accounts.
        CreateAccount();
        protos::v1::GetConfigsArgs args;
        args.set_id(id);
        args.set_security_token(token);
        args.add_configs()->set_name("metagame");
        protos::v1::GetConfigsResponse reply;
        Ask("configurationHandler.getConfigs", args, reply);
        return reply.updated_configs_size() ? reply.updated_configs(0).data() : "";
    }

    // How often the server told the player to wait for others, and to fly a local match.
    int awaits = 0, flies = 0;
    /// The match that was found on a match server.
    protos::MatchFoundPush found;
    /// Login of the last account that was created.
    std::string id, token;
    /// Details of the last refusal.
    std::map<std::string, std::string> facts;

private:
    // For requests whose reply doesn't matter. Reply comes first in the template so that callers
    // name it and Args is deduced.
    template <class Reply, class Args>
    std::string Ask(const std::string& route, const Args& args) {
        Reply ignored;
        return Ask(route, args, ignored);
    }
    // Sends the request and lets the world run until either callback was called. Returns the error
    // code, or an empty text for success. After an error the reply keeps its old value and facts
    // holds the details, which stay until the next refusal.
    template <class Reply, class Args>
    std::string Ask(const std::string& route, const Args& args, Reply& reply) {
        bool answered = false;
        std::string failure;
        // The callbacks refer to local variables, which is sound because the method doesn't return
        // before one of them has run.
        client.Request(Quenza::QuenzaRequest::For<Reply>(
            "metagame." + route, args, [&](const Reply& got) { reply = got, answered = true; },
            [&](const Quenza::QuenzaError& error) { failure = error.code, facts = error.metadata, answered = true; }));
        Support::RunUntil(world, [&] { return answered; });
        return failure;
    }

    Engine::World& world;
    // Must be declared before the subscriptions, whose initializers use it and which are destroyed
    // before it. They exist before the constructor connects, so no early push is missed.
    Quenza::QuenzaClient client;
    Engine::Subscription awaiting = client.OnRoute("client.matchmakingHandler.matchAwait", [this](auto) { ++awaits; });
    Engine::Subscription flying = client.OnRoute("client.matchmakingHandler.matchLocal", [this](auto) { ++flies; });
    // Until a readable push arrives, found has port 0 and an empty id, which is what the tests
    // wait on.
    Engine::Subscription finding = client.OnRoute("client.matchmakingHandler.matchFound", [this](Quenza::Body push) {
        if (push.Read<protos::MatchFoundPush>()) found = push.Get<protos::MatchFoundPush>();
    });
};

// The account made by the constructor has no connection any more once it is replaced. It must not
// count as somebody to wait for, so the player is never told to wait.
TEST(LocalServerTest, APlayerWhoIsAloneFliesAtOnce) {
    Engine::World world;
    const LocalServer server({.content = "content"});
    Connection player(world, server);
    player.CreateAccount();  // replaces the player that the constructor created
    player.FindMatch();
    player.WaitUntilTold(player.flies);
    EXPECT_EQ(player.awaits, 0);
}

TEST(LocalServerTest, LogsWhichPartsOfTheConfigurationAreSwitchedOff) {
    Support::ChangedContent content;
    const auto logOfStart = [&] {
        testing::internal::CaptureStderr();
        const LocalServer server({.content = content.folder});
        // The text is taken while the server still exists, so the message has to be written during
        // the start.
        return testing::internal::GetCapturedStderr();
    };
    // The unchanged content has to start without errors. Otherwise the message below might have
    // nothing to do with the change.
    EXPECT_THAT(logOfStart(), testing::Not(testing::HasSubstr("error")));
    content.Change("client.json",
                   [](Engine::Json& client) { client["gamemodes"]["modes"]["skirmish"]["max_score"] = 0; });
    EXPECT_THAT(logOfStart(), testing::HasSubstr("The game mode skirmish is switched off: it has no max_score"));
}

TEST(LocalServerTest, TellsPlayersOfMaintenanceWithoutTheAccounts) {
    Engine::World world;
    const std::filesystem::path accounts = world.Options().data / "accounts.db";
    const LocalServer server({.content = "content", .database = accounts, .isUnderMaintenance = true});
    Connection player(world, server, Local::Codes::Maintenance);
    // The player was refused with the maintenance code, and yet the database file was never
    // created.
    EXPECT_FALSE(std::filesystem::exists(accounts));
}

/// Another host's accounts may have replaced the file while the first server runs. Opening them would damage them.
TEST(LocalServerTest, DoesNotTouchTheAccountsWhileAnotherServerRuns) {
    Engine::World world;
    const std::filesystem::path accounts = world.Options().data / "accounts.db";
    const uint16_t port = Support::FreePort();
    // Has no database itself, so the file could come from the second server alone. That one has to
    // fail on the occupied port before it opens the accounts.
    const LocalServer first({.content = "content", .purchasePort = port});
    EXPECT_THROW(LocalServer({.content = "content", .database = accounts, .purchasePort = port}), std::system_error);
    EXPECT_FALSE(std::filesystem::exists(accounts));
}

TEST(LocalServerTest, LimitsNewAccountsPerAddress) {
    // Atomic because the server may read the clock while the test moves it.
    std::atomic<int64_t> now = 1'709'251'200;
    Engine::World world;
    const LocalServer server({.content = "content", .clock = [&] { return Engine::DateTime::FromUnixSeconds(now); }});
    Connection player(world, server);
    // Starts at 1 for the account that the constructor made. The loop stops at the first refusal,
    // or at 100 if none comes.
    int made = 1;
    std::string refusal;
    while (made < 100 && (refusal = player.CreateAccount()).empty()) ++made;
    EXPECT_EQ(refusal, Local::Codes::TooManyAccounts) << "so that the game can tell why";
    EXPECT_GT(made, 10) << "friends share an address";
    // Reaching 100 would mean that the loop ran to its end without a limit.
    EXPECT_LT(made, 100);
    // An hour later the same address may create accounts again.
    now += 3600;
    EXPECT_EQ(player.CreateAccount(), "");
}

TEST(LocalServerTest, TellsPlayersTheAddressOfTheHelpDesk) {
    Engine::World world;
    std::atomic<int> tickets = 0;
    // Counts the requests that get through to the help desk, as opposed to those that the server
    // turns away beforehand.
    const LocalServer server({.content = "content", .help = [&](const Engine::HttpCall&) {
                                  ++tickets;
                                  return Engine::HttpAnswer{.body = "{}"};
                              }});
    const Engine::Json told = Engine::ParseJson(Connection(world, server, std::nullopt).Configuration());
    const Engine::WebRequest ticket{.url = told["Community"]["HelpURL"].get<std::string>() + "/api/tickets",
                                    .method = "POST"};
    int status = 200, sent = 0;
    // The refused ticket is counted in sent too. If the eighth is refused, sent is 8 and the help
    // desk has seen 7, hence the difference of one below.
    for (; status == 200 && sent < 100; ++sent) {
        const auto answer = ticket.Send();
        status = Support::Await(world, answer).status;
    }
    EXPECT_EQ(status, 429) << "one address can't take what is for all";
    EXPECT_GT(tickets, 5);
    EXPECT_EQ(tickets, sent - 1);
}

TEST(LocalServerTest, TellsEachGameTheAddressThatItUses) {
    Engine::World world;
    const std::filesystem::path file = world.Options().data / "shut-out.txt";
    const LocalServer server({.content = "content",
                              .hosts = {"play.example.org", "other.example.org"},
                              .help = [](const Engine::HttpCall&) { return Engine::HttpAnswer{}; },
                              .shutOut = file});
    const std::pair<const char*, std::string> games[] = {{"play.example.org", "play.example.org"},
                                                         {"other.example.org", "other.example.org"},
                                                         {"127.0.0.1", "127.0.0.1"},  // this machine's own
                                                         {"somewhere.else", "play.example.org"}};
    for (const auto& [host, expected] : games) {
        const Engine::Json told = Engine::ParseJson(Connection(world, server, std::nullopt, host).Configuration());
        EXPECT_EQ(told["Chat"]["ServerHost"], expected) << host;
        EXPECT_THAT(told["Chat"]["HistoryServerHost"], testing::StartsWith("http://" + expected + ":"));
        EXPECT_THAT(told["Community"]["HelpURL"], testing::StartsWith("http://" + expected + ":"));
    }
    Engine::ReplaceFile(file, "127.0.0.1 2999-01-01 he cheats\n");
    // The server notices the changed file after a while, so this tries a new connection each time.
    // The details are looked at only after a refusal for the ban, and its link has to follow the
    // called host as well.
    Support::RunUntil(world, [&] {
        Connection banned(world, server, std::nullopt, "play.example.org");
        return banned.CreateAccount() == Local::Codes::Forbidden &&
               banned.facts["helpURL"].starts_with("http://play.example.org:");
    });
}

TEST(LocalServerTest, DisconnectsBannedPlayersAtOnce) {
    Engine::World world;
    const std::filesystem::path file = world.Options().data / "shut-out.txt";
    const LocalServer server({.content = "content", .shutOut = file});
    Connection player(world, server);
    Engine::ReplaceFile(file, "127.0.0.1 2999-01-01  he cheats\n");
    // The player sends nothing meanwhile, so the server has to end the connection by itself.
    Support::RunUntil(world, [&] { return player.IsGone(); });
    // A banned player can still connect and is told the reason with each attempt, here once in the
    // constructor and once more after it.
    EXPECT_EQ(Connection(world, server, Local::Codes::Forbidden).CreateAccount(), Local::Codes::Forbidden);
    Engine::ReplaceFile(file, "# nobody any more\n");
    // The first attempts may still meet the old ban. With nullopt the constructor expects nothing,
    // so such a refusal just leads to another try.
    Support::RunUntil(world, [&] { return Connection(world, server, std::nullopt).CreateAccount().empty(); });
}

TEST(LocalServerTest, BannedPlayersCanWriteToTheHelpDesk) {
    Engine::World world;
    const std::filesystem::path file = world.Options().data / "shut-out.txt";
    // Written before the server starts, so the ban already holds for the first connection.
    Engine::ReplaceFile(file, "127.0.0.1 2999-01-01 he cheats\n");
    const LocalServer server({.content = "content",
                              .help = [](const Engine::HttpCall&) { return Engine::HttpAnswer{.body = "{}"}; },
                              .shutOut = file});
    // The refusal carries the reason and the address of the help desk, because a banned player
    // receives no configuration to read it from.
    Connection player(world, server, Local::Codes::Forbidden);
    EXPECT_EQ(player.facts["banReason"], "he cheats");
    const Engine::WebRequest ticket{.url = player.facts["helpURL"] + "/api/tickets", .method = "POST"};
    EXPECT_EQ(Support::Await(world, ticket.Send()).status, 200);
}

TEST(LocalServerTest, FreePurchasesAreForThePlayersThemselvesOnly) {
    Engine::World world;
    // The help desk answers 404 to whatever it gets, so a purchase with status 200 can't have
    // ended up there.
    const LocalServer server({.content = "content",
                              .help = [](const Engine::HttpCall&) { return Engine::HttpAnswer{.status = 404}; },
                              .takesNoMoney = true});
    Connection ann(world, server, std::nullopt), eve(world, server, std::nullopt);
    const Engine::Json told = Engine::ParseJson(ann.Configuration());
    eve.CreateAccount();
    const std::string cashier = told["Community"]["CashierURL"];
    // Buys a pack for playerId with the credential of whoever sends the request. The credential is
    // a name and a password joined by a colon, as HTTP Basic authentication wants it.
    const auto buy = [&](const std::string& credential, const std::string& sku, const std::string& playerId) {
        // The new transaction id makes each purchase a separate one, so none can be taken for a
        // repetition of another.
        const Engine::Json receipt{{"product_id", sku}, {"transaction_id", Engine::NewUuid()}};
        const Engine::WebRequest request{
            .url = cashier + "/iap",
            .method = "PUT",
            .headers = {{"Authorization", "Basic " + Engine::Base64(credential)}},
            .body = Engine::JsonText({{"verified_receipt", receipt}, {"payload", {{"playerId", playerId}}}})};
        return Support::Await(world, request.Send()).status;
    };
    EXPECT_EQ(buy(ann.id + ":" + ChatPassword(ann.token), "hardpack1", ann.id), 200);
    EXPECT_EQ(buy(ann.id + ":" + ChatPassword(ann.token), "no such pack", ann.id), 422);
    // The login is right but belongs to another player than the one who would receive the pack.
    EXPECT_EQ(buy(eve.id + ":" + ChatPassword(eve.token), "hardpack1", ann.id), 401);
    // The password is derived from the token, and the token itself is not accepted in its place.
    EXPECT_EQ(buy(ann.id + ":" + ann.token, "hardpack1", ann.id), 401);
    // Name and player id agree here, as both are empty. That they are equal must not be enough.
    EXPECT_EQ(buy(":", "hardpack1", ""), 401);
}

/// The system answers from 127.0.0.1, unless a match listens only on another address. Firewalls and routers drop
/// answers from another address than the players have called.
TEST(LocalServerTest, AMatchAnswersFromTheAddressThatItsPlayersCall) {
    Engine::World world({.content = "content"});
    const std::filesystem::path certificate = world.Options().data / "server.crt", key = world.Options().data / "key";
    // The players check the certificate against the address that they call, so it has to name
    // both.
    Engine::MakeServerCertificate({"127.0.0.1", "127.0.0.2"}, certificate, key);
    const LocalServer server({.content = "content",
                              .address = "0.0.0.0",
                              .identity = std::make_shared<Engine::ServerIdentity>(certificate, key),
                              .port = Support::FreePort()});
    // The addresses that the two players call, and whether the match then has to listen on all
    // addresses of the machine.
    struct Case {
        const char *ann, *ben;
        bool listensOnAll;
    };
    for (const Case& called : {Case{"127.0.0.2", "127.0.0.2", false}, Case{"127.0.0.2", "127.0.0.1", true},
                               Case{"127.0.0.1", "127.0.0.1", true}}) {
        Connection ann(world, server, "", called.ann, called.ann, certificate);
        Connection ben(world, server, "", called.ben, called.ben, certificate);
        for (Connection* one : {&ann, &ben}) one->FindMatch();
        Support::RunUntil(world, [&] { return ann.found.port() != 0; });
        constexpr int Forwarded = 30;  // ports that hosts open for matches, as docs/playing-with-friends.md says
        EXPECT_GE(ann.found.port(), server.Port());
        // With the server on port 5000, for example, a match may use 5000 to 5029.
        EXPECT_LT(ann.found.port(), server.Port() + Forwarded);
        // Tries to listen on the port of the match at the given address, which throws if it is
        // taken. The host is gone when the function returns, so the attempt doesn't occupy the
        // port for the next one.
        const auto isFree = [&](const char* address) {
            try {
                Engine::ReliableListener listener;
                const Engine::ReliableHost host(listener, {.address = address, .port = ann.found.port()});
                return true;
            } catch (const std::system_error&) {
                return false;
            }
        };
        EXPECT_FALSE(isFree(called.ann));
        EXPECT_EQ(isFree("127.0.0.3"), !called.listensOnAll) << called.ann << " and " << called.ben;
    }
}

TEST(LocalServerTest, NamesTheLimitThatKeepsPlayersOut) {
    Engine::World world;
    testing::internal::CaptureStderr();
    {
        // With no matches allowed, the two players who meet have to fly locally, which should log
        // the first option. A third connection exceeds the two players and should log the other.
        const LocalServer server({.content = "content", .limits = {.players = 2, .matches = 0}});
        Connection ann(world, server), ben(world, server);
        for (Connection* one : {&ann, &ben}) one->FindMatch();
        for (Connection* one : {&ann, &ben}) one->WaitUntilTold(one->flies);
        Quenza::QuenzaClient late;
        late.Connect("127.0.0.1", server.Port(), {});
        // Waits for the end of the attempt, whatever its outcome is.
        Support::RunUntil(world, [&] { return late.State() != Quenza::QuenzaClientState::Connecting; });
        Support::RunUntil(world, [&] { return ann.Energy() >= 0; });  // gives the server time to log it
    }
    // The server is gone by now, so its log is complete.
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_THAT(log, testing::HasSubstr("--matches"));
    EXPECT_THAT(log, testing::HasSubstr("--players"));
}

TEST(LocalServerTest, GoesOnWhenItsDatabaseIsLocked) {
    std::atomic<int64_t> now = 1'709'251'200;
    Engine::World world;
    const std::filesystem::path file = world.Options().data / "accounts.sqlite";
    // How long the server waits for a locked database before it gives up, kept short for the test.
    constexpr std::chrono::milliseconds Patience(100);
    const LocalServer server({.content = "content", .database = file, .databasePatience = Patience, .clock = [&] {
                                  return Engine::DateTime::FromUnixSeconds(now);
                              }});
    // The second player is there so that the first one's search waits and isn't over before the
    // lock.
    Connection player(world, server), other(world, server);
    player.FindMatch();
    player.WaitUntilTold(player.awaits);
    {
        Local::Database backup(file);
        // Holds the lock on the file until the end of the block, as a backup might.
        const Local::Database::Transaction transaction(backup);
        // The search runs out of time while the database is locked. The pause of 500 ms lasts five
        // times as long as the server's patience, so its attempt to store the match fails.
        now += 10;
        std::this_thread::sleep_for(5 * Patience);
    }
    // The failed attempt must not end the server or lose the search, which is completed after the
    // lock is gone.
    player.WaitUntilTold(player.flies);
}

TEST(LocalServerTest, BansPlayersOnceItsDatabaseIsFree) {
    constexpr std::chrono::milliseconds Patience(100), UntilNextLook(1000);
    Engine::World world;
    const std::filesystem::path file = world.Options().data / "accounts.sqlite";
    const std::filesystem::path bans = world.Options().data / "shut-out.txt";
    const LocalServer server({.content = "content", .database = file, .shutOut = bans, .databasePatience = Patience});
    Connection player(world, server);
    {
        Local::Database backup(file);
        const Local::Database::Transaction transaction(backup);
        Engine::ReplaceFile(bans, "127.0.0.1 2999-01-01 chat\n");
        // Makes 1300 ms: long enough for the server to look at the file again and to run out of
        // patience with the locked database.
        std::this_thread::sleep_for(UntilNextLook + 3 * Patience);
    }
    // The ban was noticed while it couldn't be carried out, so the server has to try again without
    // another change of the file.
    Support::RunUntil(world, [&] { return player.IsGone(); });
}

TEST(LocalServerTest, ReturnsEnergyOnceItsDatabaseIsFree) {
    constexpr std::chrono::milliseconds Patience(100), UntilAllAreGone(1000), UntilRoomIsClosed(4000);
    Engine::World world({.content = "content"});
    const std::filesystem::path file = world.Options().data / "accounts.sqlite";
    // Keeps the world running while time passes, unlike a sleep, so that the phones can still send
    // that they disconnect.
    const auto wait = [&](std::chrono::milliseconds time) {
        const auto end = std::chrono::steady_clock::now() + time;
        Support::RunUntil(world, [&] { return std::chrono::steady_clock::now() > end; });
    };
    const LocalServer server({.content = "content", .database = file, .databasePatience = Patience});
    Connection ann(world, server), ben(world, server);
    const int64_t full = ann.Energy();
    for (Connection* one : {&ann, &ben}) one->FindMatch();
    std::vector<std::unique_ptr<Match::Phone>> phones;
    for (Connection* one : {&ann, &ben}) {
        Support::RunUntil(world, [&] { return !one->found.match_id().empty(); });
        // The id of the match is an invitation in two parts. For "abc/def" the datagram key is
        // "abc", and "def" is what the player shows to the room.
        const std::string invitation(one->found.match_id());
        const size_t end = invitation.find('/');
        // The key is shared by the whole program, so it has to be set before the phone that uses
        // it is made.
        Engine::DatagramKey() = invitation.substr(0, end);
        phones.push_back(std::make_unique<Match::Phone>(world, one->found.port()));
        phones.back()->match.Ready(one->id, invitation.substr(end + 1));
    }
    // The match has to cost its energy first, or there would be nothing to give back.
    Support::RunUntil(world, [&] { return ann.Energy() == full - 1; });
    for (auto& phone : phones) phone->match.Disconnect();
    // Gives the match time to notice that both players are gone before the database is locked.
    wait(UntilAllAreGone);
    {
        Local::Database backup(file);
        const Local::Database::Transaction transaction(backup);
        // Outlasts the closing of the empty room, so that the refund falls due while the database
        // can't be written.
        std::this_thread::sleep_for(UntilRoomIsClosed);
    }
    // Nobody reported a result, so the charge has to come back. Each look is a new login, and one
    // that fails gives -1 and is simply repeated.
    Support::RunUntil(world, [&] { return ann.Energy() == full; });
}

}  // namespace
}  // namespace Stratolance
