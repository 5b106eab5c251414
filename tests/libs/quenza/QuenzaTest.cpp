/*
 * Runs QuenzaClient against servers inside the test and checks requests, pushes, lost connections,
 * certificates and the server's limits. A Player wraps one client and turns its states and answers
 * into lists of strings. Results arrive while the world runs frames, so a test starts something,
 * waits with RunUntil until enough has arrived, and only then compares. A world has to exist
 * before a Player is made. Some tests write frames to a connection themselves, to act as a client
 * that misbehaves.
 */
#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/net/TcpConnection.h"
#include "libs/quenza/Frames.h"
#include "libs/quenza/QuenzaClient.h"
#include "protocol/platform/login/authenticate_args.pb.h"
#include "protocol/platform/login/authenticate_response.pb.h"
#include "support/Await.h"
#include "support/FreePort.h"
#include "support/LogLines.h"
#include "support/ScriptedServer.h"
#include "support/TcpServer.h"

#include <fstream>
#include <thread>

#include <arpa/inet.h>
#include <unistd.h>

using protos::login::AuthenticateArgs;
using protos::login::AuthenticateResponse;
using Quenza::Body;
using Quenza::QuenzaClient;
using Quenza::QuenzaError;
using Quenza::QuenzaNetWorkState;
using Quenza::QuenzaRequest;
using Support::RunUntil;
using Support::ScriptedServer;
using testing::ElementsAre;

namespace {

AuthenticateArgs ArgsOf(const std::string& id) {
    AuthenticateArgs args;
    args.set_id(id);
    return args;
}

/// A client that records the states of its connection and the answers it receives.
struct Player {
    // The handler points to this player, so a Player must stay where it was made. An error follows
    // the name of the state after a space, as in "FailToConnect ConnectFailed".
    explicit Player(Quenza::QuenzaClientOptions options = {}) : client(std::make_unique<QuenzaClient>(options)) {
        client->NetWorkStateChangedEvent.Add([this](QuenzaNetWorkState state, const Quenza::NetworkError* error) {
            states.push_back(std::string(Engine::EnumName(state)) + (error ? " " + error->error : ""));
        });
    }
    // Waits for any new state, so a refused connection ends the wait too. The number of states is
    // taken first, because a state that is reported at once would otherwise be missed.
    void Connect(int port, const std::string& host = "127.0.0.1") {
        const size_t before = states.size();
        client->Connect(host, port, {{"fiu", "f-1"}, {"stack", "blue"}});
        RunUntil(world, [&] { return states.size() > before; });
    }
    // Adds one entry to answers in either case: the code of the response, or the code of the error
    // after an exclamation mark, as in "! QNZ-LIB-TMO".
    void Ask(const std::string& id, const std::string& key = {}) {
        auto request = QuenzaRequest::For<AuthenticateResponse>(
            "metagame.test.ask", ArgsOf(id), [this](const AuthenticateResponse& r) { answers.push_back(r.code()); },
            [this](const QuenzaError& error) { answers.push_back("! " + error.code); });
        request.key = key;
        client->Request(std::move(request));
    }
    // The count includes failures and all earlier answers since the list was last cleared. A test
    // that has two and waits for another passes 3.
    void RunUntilAnswers(size_t count, Support::Place place = Support::Place::current()) {
        RunUntil(world, [&] { return answers.size() >= count; }, place);
    }

    Engine::World& world = Engine::World::Current();
    std::vector<std::string> states, answers;
    // Held by a pointer, so that a test can destroy or replace the client while the lists live on.
    std::unique_ptr<QuenzaClient> client;
};

/// Answers each request with the id that it contained.
void Echo(ScriptedServer& server) {
    server.Answer("metagame.test.ask", [](auto& request) {
        AuthenticateResponse response;
        response.set_code(request.template Argument<AuthenticateArgs>()->id());
        return request.Encode(response);
    });
}

TEST(Quenza, CarriesRequestsRepliesErrorsAndPushes) {
    for (bool json : {false, true}) {
        Engine::World world;
        ScriptedServer server(0, {.jsonMessages = json});
        Echo(server);
        // A handler refuses a request by throwing. The code, the text and the details must all
        // reach the caller, as the comparison with refusal checks.
        server.Answer("metagame.test.refuse", [](auto&) -> std::string {
            throw QuenzaError{"QV-CURR-000", "not enough", {{"missing", "12"}}};
        });
        Player player;
        player.Connect(server.Port());
        EXPECT_THAT(player.states, ElementsAre("Connected"));
        EXPECT_EQ(Engine::JsonText(server.handshakes.at(0)), R"({"fiu":"f-1","stack":"blue"})");

        player.Ask("one");
        player.Ask("two");
        player.RunUntilAnswers(2);
        EXPECT_THAT(player.answers, ElementsAre("one", "two"));
        EXPECT_EQ(server.requests[0].json, json);

        // A request without an argument is sent as JSON null, whatever the messages' format, and its reply is JSON as
        // well.
        QuenzaError refusal;
        std::string reply;
        server.Answer("metagame.test.nothing", [](auto& request) {
            // The client must accept the reply although it contains newerField besides the code.
            return request.json && request.body == "null" ? R"({"code":"fine","newerField":1})" : "";
        });
        player.client->Request(QuenzaRequest::For<AuthenticateResponse>(
            "metagame.test.nothing", nullptr, [&](const AuthenticateResponse& r) { reply = r.code(); }, nullptr));
        player.client->Request(QuenzaRequest::For<AuthenticateResponse>(
            "metagame.test.refuse", nullptr, nullptr, [&](const QuenzaError& error) { refusal = error; }));
        // Waits for the refusal alone. It was requested last, so the reply to the request before
        // it must have arrived by then.
        RunUntil(world, [&] { return !refusal.code.empty(); });
        EXPECT_EQ(reply, "fine");
        EXPECT_EQ(refusal, (QuenzaError{"QV-CURR-000", "not enough", {{"missing", "12"}}}));

        std::string heard;
        // Each listener adds its own name, so heard shows who was called and in which order.
        // Resetting the returned handle ends that listener only.
        auto listen = [&](const char* name) {
            return player.client->OnRoute("client.test.news", [&heard, name](Body push) {
                if (push.Read<AuthenticateArgs>()) heard += name + push.Get<AuthenticateArgs>().id();
            });
        };
        auto a = listen("a:"), b = listen("b:");
        server.sessions[0]->Push("client.test.news", ArgsOf("1 "));
        // "a:1 " and "b:1 " have four characters each, which makes 8. Once a is reset, only "b:2 "
        // is added, which makes 12.
        RunUntil(world, [&] { return heard.size() == 8; });
        a.Reset();
        server.sessions[0]->Push("client.test.news", ArgsOf("2 "));
        RunUntil(world, [&] { return heard.size() == 12; });
        EXPECT_EQ(heard, "a:1 b:1 b:2 ");
    }
}

TEST(Quenza, RequestsWithoutAValidReplyFail) {
    Engine::World world;
    ScriptedServer server;
    server.Answer("metagame.test.ask", [](auto&) { return "\xff no message"; });
    Player player({.requestTimeout = Engine::TimeSpan::FromSeconds(20)});
    // There is no connection yet. The request fails with QNZ-LIB-CON and doesn't wait for one.
    player.Ask("early");
    player.RunUntilAnswers(1);
    player.Connect(server.Port());
    player.Ask("garbled");
    player.RunUntilAnswers(2);
    // An exception that is no QuenzaError reaches the player as the general code QV-500.
    server.Answer("metagame.test.ask", [](auto&) -> std::string { throw std::runtime_error("a bug"); });
    player.Ask("buggy");
    player.RunUntilAnswers(3);

    Support::TcpServer mute([](Support::ServerConnection& connection) {
        // Sends a welcome, then nothing more.
        connection.Write(std::string("\0\0\0\x04\x08\x02\x48\x3c", 8));
        connection.Read(1'000'000);
    });
    player.Connect(mute.Port());
    player.Ask("unheard");
    // The timeout follows the world's time, so the test needn't wait for 20 real seconds. After 10
    // + 0.1 seconds the request is still open, and the next 10 bring it to 20.1, past the limit.
    world.RunFrame(10);
    world.RunFrame(0.1);
    EXPECT_EQ(player.answers.size(), 3u);
    world.RunFrame(10);
    player.RunUntilAnswers(4);
    EXPECT_THAT(player.answers, ElementsAre("! QNZ-LIB-CON", "! QNZ-LIB-REP", "! QV-500", "! QNZ-LIB-TMO"));
}

TEST(Quenza, HandlesLostConnectionsKicksAndRestarts) {
    Engine::World world;
    // The port is chosen here, so that later servers can replace the first one under the same
    // number.
    const uint16_t port = Support::FreePort();
    auto server = std::make_unique<ScriptedServer>(port);
    Player player;
    player.Connect(port);

    // The server stops while requests are running. A request without a key fails at once. One with a key doesn't,
    // because the caller will send it again.
    player.Ask("lost");
    player.Ask("kept", "key-1");
    server.reset();
    RunUntil(world, [&] { return player.states.size() == 2; });
    player.RunUntilAnswers(1);
    // Nobody listens on the port now. The attempt must fail, and the client must be able to try
    // again afterwards.
    player.Connect(port);
    server = std::make_unique<ScriptedServer>(port);
    Echo(*server);
    player.Connect(port);
    // The key marks this as a repetition of the request that was kept. Both together give one
    // answer, so the list ends with two entries and not three.
    player.Ask("kept, again", "key-1");
    player.RunUntilAnswers(2);
    EXPECT_EQ(server->requests[0].key, "key-1");
    EXPECT_THAT(player.states, ElementsAre("Connected", "Disconnected", "FailToConnect ConnectFailed", "Connected"));
    EXPECT_THAT(player.answers, ElementsAre("! QNZ-LIB-CON", "kept, again"));

    player.states.clear();
    server->sessions[0]->Kick();
    // A kick is reported as two states, first the reason and then the end of the connection.
    RunUntil(world, [&] { return player.states.size() == 2; });
    EXPECT_THAT(player.states, ElementsAre("Kicked", "Disconnected"));

    server.reset();
    server = std::make_unique<ScriptedServer>(port);
    Echo(*server);

    // The game closes the connection itself.
    player.Connect(port);
    player.client->Disconnect();
    // The list was cleared before the kick, which left two states. Connecting and disconnecting
    // add two more, which makes four.
    RunUntil(world, [&] { return player.states.size() == 4; });
    EXPECT_EQ(player.states.back(), "Disconnected");
    RunUntil(world, [&] { return server->sessions.empty(); });

    // Dispose lets all pending requests fail, and may be called from within an answer. The destructor calls no
    // handlers.
    player.Connect(port);
    player.answers.clear();
    // Dispose runs inside the handler of this answer, while the two requests below are still
    // waiting for theirs.
    player.client->Request(QuenzaRequest::For<AuthenticateResponse>(
        "metagame.test.ask", nullptr, [&](auto&) { player.client->Dispose(); }, nullptr));
    server->Answer("metagame.test.slow", [](auto&) { return ""; });
    player.Ask("a");
    player.Ask("b", "key-2");
    player.RunUntilAnswers(2);
    // Unlike a lost connection, Dispose also ends the request that has a key.
    EXPECT_THAT(player.answers, ElementsAre("! QNZ-LIB-INT", "! QNZ-LIB-INT"));
    // The new client isn't connected, so c could only fail. It is destroyed before another frame
    // runs, and the frames below show that no third answer follows.
    player.client = std::make_unique<QuenzaClient>();
    player.Ask("c");
    player.client.reset();
    for (int i = 0; i < 5; ++i) world.RunFrame(0.01);
    EXPECT_EQ(player.answers.size(), 2u);
}

// Ends clients at many different moments. The requests carry 0 to 90,000 characters, zero to three
// short frames run, and odd runs call Dispose while even ones leave the work to the destructor.
// Nothing is compared: the test passes if no run crashes or hangs.
TEST(Quenza, RestartsLeaveNothingBehind) {
    for (int run = 0; run < 20; ++run) {
        Engine::World world;
        ScriptedServer server;
        Echo(server);
        Player player;
        player.Connect(server.Port());
        for (int i = 0; i < 10; ++i) player.Ask(std::string(size_t(i) * 10'000, 'x'));
        for (int i = 0; i < run % 4; ++i) world.RunFrame(0.001);
        if (run % 2) player.client->Dispose();
    }
}

/// Accepts a TLS connection and forwards its frames to a server without TLS.
void Relay(Support::ServerConnection& outside, int port) {
    const int inside = ::socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    if (::connect(inside, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0) return;
    for (;;) {  // Forwards one frame to the server and one back.
        std::string frame = outside.Read(4);
        if (frame.size() < 4) break;
        // The first four bytes hold the length of the rest, highest byte first. Only the lower two
        // are used, which is enough for 65,535 bytes: 0x01 0x2c gives 1 * 256 + 44 = 300. Without
        // the casts, bytes above 0x7f would be negative where char is signed.
        frame += outside.Read(size_t(uint8_t(frame[2])) << 8 | uint8_t(frame[3]));
        if (::write(inside, frame.data(), frame.size()) < 0) break;
        char back[4096];
        // One read has to bring the whole reply, so it may take up to 4096 bytes, and each frame
        // from the client must lead to one reply. The greeting and the one short request of the
        // test keep to that.
        const auto count = ::read(inside, back, sizeof back);
        if (count <= 0 || !outside.Write({back, size_t(count)})) break;
    }
    ::close(inside);
}

TEST(Quenza, TrustsOnlyServersWithAValidCertificate) {
    Engine::World world;
    ScriptedServer server;
    Echo(server);
    auto certificate = std::make_shared<Support::TestCertificate>();
    Support::TestCertificate other;
    Support::TcpServer secure([&, port = server.Port()](auto& connection) { Relay(connection, port); }, certificate);

    Player player({.certificate = certificate->CaFile()});
    player.Connect(secure.Port(), "localhost");
    player.Ask("secret");
    player.RunUntilAnswers(1);
    EXPECT_THAT(player.answers, ElementsAre("secret"));

    // A file with a server's own certificate accepts no other server, not even one with a certificate from the same
    // authority.
    const auto pinned = world.Options().data / "pinned.pem";
    // The file contains the authority of the running server, but the certificate of a different
    // one. The authority alone would accept the running server. Its key isn't in the file, though,
    // so the check of the key refuses it, and only switching that check off lets the client
    // connect.
    std::ofstream(pinned) << std::ifstream(certificate->CaFile()).rdbuf() << std::ifstream(other.ChainFile()).rdbuf();
    // Makes a new player for each case, so that no state of an earlier attempt can pass for the
    // result.
    auto stateWith = [&](Quenza::QuenzaClientOptions options, const std::string& host, int port) {
        Player one(options);
        one.Connect(port, host);
        return one.states.back();
    };
    EXPECT_EQ(stateWith({.certificate = pinned}, "localhost", secure.Port()), "FailToConnect Certificate");
    EXPECT_EQ(stateWith({.certificate = pinned, .checkKeyPin = false}, "localhost", secure.Port()), "Connected");
    EXPECT_THAT(stateWith({.certificate = other.CaFile()}, "localhost", secure.Port()),
                testing::StartsWith("FailToConnect"));
    // Without a certificate, the client connects only to this machine.
    EXPECT_EQ(stateWith({}, "192.0.2.1", 1), "FailToConnect Certificate");
}

TEST(Quenza, ServerAndPlayersProveThemselvesToEachOther) {
    Engine::World world;
    const auto file = [&](const char* name) { return world.Options().data / name; };
    Engine::MakeServerCertificate({"play.example.org", "127.0.0.1"}, file("own.crt"), file("own.key"));
    Engine::MakeServerCertificate({"127.0.0.1"}, file("other.crt"), file("other.key"));
    EXPECT_TRUE(Engine::IsCertificateFor("127.0.0.1", file("own.crt")));
    EXPECT_TRUE(Engine::IsCertificateFor("play.example.org", file("own.crt")));
    EXPECT_FALSE(Engine::IsCertificateFor("127.0.0.2", file("own.crt")));
    // A key that doesn't belong to the certificate is noticed when the identity is loaded, before
    // any player connects.
    EXPECT_THROW(Engine::ServerIdentity(file("own.crt"), file("other.key")), std::runtime_error);
    // Every player has the key of the players' certificate, so it must not prove that somebody is the server.
    EXPECT_THAT(Engine::ServerKeyHashes(file("own.crt")), ElementsAre(Engine::PublicKeyHash(file("own.key"))));
    // A server's certificate that was made by hand may also be an authority.
    const Support::TestCertificate byHand;
    // Appends an authority to the server's own certificate. The file then yields two hashes, in
    // the order of its contents.
    std::ofstream(file("by-hand.crt")) << std::ifstream(file("own.crt")).rdbuf()
                                       << std::ifstream(byHand.CaFile()).rdbuf();
    EXPECT_THAT(Engine::ServerKeyHashes(file("by-hand.crt")),
                ElementsAre(Engine::PublicKeyHash(file("own.key")), Engine::PublicKeyHash(byHand.CaFile())));
    EXPECT_THROW(Engine::ListeningPort("0.0.0.0", 0), std::invalid_argument);

    ScriptedServer server(0, {.identity = std::make_shared<Engine::ServerIdentity>(file("own.crt"), file("own.key"))});
    Echo(server);
    // The certificate that deceived expects is for the same address but has another key, so a
    // matching address must not be enough.
    Player friendly({.certificate = file("own.crt")}), deceived({.certificate = file("other.crt")});
    friendly.Connect(server.Port());
    // A TLS record holds at most 16,384 bytes of data, so this text has to be split on its way and
    // put together again.
    const std::string longText(100'000, 'x');
    friendly.Ask(longText);
    friendly.RunUntilAnswers(1);
    EXPECT_EQ(friendly.answers[0], longText);
    deceived.Connect(server.Port());
    EXPECT_EQ(deceived.states.back(), "FailToConnect Certificate");

    // The server sends its certificate to everybody, but the key that its players received with it stays secret.
    const std::string given = Engine::ReadFile(file("own.crt")).value();
    // Keeps the last PEM block and drops everything before it, and with that the players' key. The
    // stranger can recognize the server but can't prove that it is a player.
    Engine::ReplaceFile(file("told.crt"), given.substr(given.rfind("-----BEGIN")));
    for (int i = 0; i < 50; ++i) {  // Repeated, because the server's refusal may arrive early or late.
        Player stranger({.certificate = file("told.crt")});
        stranger.Connect(server.Port());
        ASSERT_EQ(stranger.states.back(), "FailToConnect Certificate");
    }
}

/// Clients that lose their connection connect again. If each replaced another one, this would never end.
TEST(Quenza, AFullServerKeepsItsPlayers) {
    Engine::World world;
    ScriptedServer server(0, {.mostClients = 2});
    Echo(server);
    Player ann, ben, late;
    // The order matters: ann and ben take the two places, and late finds the server full.
    for (Player* one : {&ann, &ben, &late}) one->Connect(server.Port());
    EXPECT_THAT(late.states, ElementsAre(testing::StartsWith("FailToConnect")));
    for (Player* one : {&ann, &ben}) {
        one->Ask("still here");
        one->RunUntilAnswers(1);
        EXPECT_THAT(one->answers, ElementsAre("still here"));
    }
    ben.client->Disconnect();
    // The server has to notice that ben has left. If late connected sooner, the place could still
    // count as taken.
    RunUntil(world, [&] { return server.sessions.size() == 1; });
    late.Connect(server.Port());
    EXPECT_EQ(late.states.back(), "Connected");
}

/// A player whose connection broke tries to return before the server has given up the old connection.
TEST(Quenza, AFullServerReplacesABrokenConnection) {
    Engine::World world;
    ScriptedServer server(0, {.heartbeat = Engine::TimeSpan::FromSeconds(1), .mostClients = 2});
    quenza::Frame hello;
    hello.set_kind(quenza::Frame::HELLO);
    hello.set_body("{}");
    // Greets the server by hand and then sends nothing more, so the connection is open but shows
    // no sign of life.
    Engine::TcpConnection silent({.host = "127.0.0.1", .port = server.Port()}, {});
    silent.Write(Quenza::Detail::Wrap(hello));
    RunUntil(world, [&] { return server.sessions.size() == 1; });
    Player ann, again;
    ann.Connect(server.Port());
    again.Connect(server.Port());
    // The silent connection still counts and ann has the second place, so there is none left.
    EXPECT_THAT(again.states, ElementsAre(testing::StartsWith("FailToConnect")));
    // This is real time, 1.7 times the heartbeat. Afterwards the silent connection must have lost
    // its place, while ann, who asked for nothing either, must still have hers.
    std::this_thread::sleep_for(std::chrono::milliseconds(1700));
    again.Connect(server.Port());
    EXPECT_EQ(again.states.back(), "Connected");
    EXPECT_THAT(ann.states, ElementsAre("Connected"));
}

TEST(Quenza, DoesNotAnswerClientsThatDoNotRead) {
    Engine::World world;
    ScriptedServer server;
    // The 1500 answers come to 150 million bytes, far more than sockets usually buffer. A server
    // that went on regardless would have to hold them all in memory.
    server.Answer("metagame.test.ask", [](auto&) { return std::string(100'000, 'x'); });
    quenza::Frame frame;
    frame.set_kind(quenza::Frame::HELLO);
    frame.set_body("{}");
    std::string bytes = Quenza::Detail::Wrap(frame);
    frame.set_kind(quenza::Frame::REQUEST);
    frame.set_route("metagame.test.ask");
    // The frame is reused, so each request has the same route and still carries the body {}.
    for (int i = 0; i < 1500; ++i) bytes += Quenza::Detail::Wrap(frame);

    sockaddr_in address{
        .sin_family = AF_INET, .sin_port = htons(uint16_t(server.Port())), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    const int greedy = ::socket(AF_INET, SOCK_STREAM, 0);
    ASSERT_EQ(::connect(greedy, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    ASSERT_EQ(::send(greedy, bytes.data(), bytes.size(), 0), ssize_t(bytes.size()));
    // Ten requests show that the server has begun. The 200 rounds below give it at least 0.2
    // seconds more, in which it would get far beyond 500 if unread answers didn't hold it back.
    RunUntil(world, [&] { return server.requests.size() >= 10; });
    for (int i = 0; i < 200; ++i) {
        world.RunFrame(0.001);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_LT(server.requests.size(), 500u);

    // When the client reads again, it receives the remaining answers.
    std::jthread reading([&] {
        std::string answer(1 << 20, '\0');
        // The content doesn't matter here. The loop ends when the connection is shut down or
        // fails.
        while (::recv(greedy, answer.data(), answer.size(), 0) > 0) {
        }
    });
    RunUntil(world, [&] { return server.requests.size() == 1500; });
    ::shutdown(greedy, SHUT_RDWR);
    // The shutdown makes a waiting recv return, so the thread can end. The socket is closed only
    // after that, because its number could otherwise be given to something else while the thread
    // still uses it.
    reading.join();
    ::close(greedy);
}

TEST(Quenza, DisconnectsClientsThatFloodItWithHeartbeats) {
    Engine::World world;
    ScriptedServer server;
    // A few heartbeats must leave the connection open, while thousands at once must end it.
    for (const int beats : {5, 5000}) {
        std::atomic<bool> closed{false};
        Engine::TcpConnection client({.host = "127.0.0.1", .port = server.Port()},
                                     {.closed = [&](auto&) { closed = true; }});
        quenza::Frame hello;
        hello.set_kind(quenza::Frame::HELLO);
        hello.set_body("{}");
        std::string bytes = Quenza::Detail::Wrap(hello);
        for (int i = 0; i < beats; ++i) bytes += Quenza::Detail::Wrap({});
        client.Write(bytes);
        const size_t greeted = server.handshakes.size();
        // The greeting is the first of the bytes, so an accepted client shows up as one more
        // handshake. A flooding client may be greeted before it is disconnected, which is why its
        // case goes on waiting below.
        RunUntil(world, [&] { return closed || server.handshakes.size() > greeted; });
        if (beats > 100) RunUntil(world, [&] { return closed.load(); });
        EXPECT_EQ(closed, beats > 100);
    }
}

TEST(Quenza, DisconnectsClientsOfAnotherProtocol) {
    Engine::World world;
    Support::LogLines::Of(world);
    ScriptedServer server;
    for (const char* bytes : {"GET / HTTP/1.1\r\n\r\n", "\0\0\0\1\xff", "\0\0\0\2\x08\x03", "\0\0\0\2\x08\x01"}) {
        std::atomic<bool> closed{false};
        Engine::TcpConnection stranger({.host = "127.0.0.1", .port = server.Port()},
                                       {.closed = [&](auto&) { closed = true; }});
        // The frames begin with a zero byte, so their length can't be found as that of a C string.
        // It is the header's 4 plus the number in the fourth byte, which gives 4 + 1 = 5 for the
        // second entry. The web request has 18 characters.
        stranger.Write({bytes, size_t(bytes[0] ? 18 : 4 + bytes[3])});
        RunUntil(world, [&] { return closed.load(); });
    }
    // Closing the connections isn't enough: none of these clients may have been greeted before.
    EXPECT_TRUE(server.handshakes.empty());
}

}  // namespace
