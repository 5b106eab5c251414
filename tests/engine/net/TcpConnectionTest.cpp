#include "engine/net/TcpConnection.h"

#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/net/NetworkThread.h"
#include "support/Await.h"
#include "support/TcpServer.h"

using namespace Engine;
using Support::RunUntil;
using Support::ServerConnection;
using Support::TcpServer;
using Support::TestCertificate;

namespace {

/// Records on the main thread what a connection reports.
struct Client {
    explicit Client(TcpOptions options) {
        World& world = World::Current();
        connection = std::make_unique<TcpConnection>(
            std::move(options),
            TcpHandlers{
                [this, &world] { world.Post([this] { connected = true; }); },
                [this, &world](std::string_view bytes) {
                    world.Post([this, text = std::string(bytes)] { received += text; });
                },
                [this, &world](const TcpError& error) { world.Post([this, error] { closed = error; }); },
            });
    }
    std::unique_ptr<TcpConnection> connection;
    bool connected = false;
    std::string received;
    std::optional<TcpError> closed;
};

void Echo(ServerConnection& connection) {
    for (;;) {
        std::string line = connection.ReadLine();
        if (line.empty() || line == "bye") return;
        if (line == "break") return connection.Reset();
        connection.Write(line + "\n");
    }
}

TEST(TcpConnection, CarriesBytesBothWays) {
    auto certificate = std::make_shared<TestCertificate>();
    for (bool tls : {false, true}) {
        World world;
        TcpServer server(Echo, tls ? certificate : nullptr);
        Client client(
            {.host = "localhost", .port = server.Port(), .useTls = tls, .tls = {.caFile = certificate->CaFile()}});
        client.connection->Write("early\n");
        std::string large = std::string(5'000'000, 'x') + "\n";
        client.connection->Write(large);
        RunUntil(world, [&] { return client.received.size() == large.size() + 6; });
        EXPECT_TRUE(client.connected);
        EXPECT_TRUE(client.received == "early\n" + large);
        EXPECT_EQ(client.connection->UnsentBytes(), 0u);

        client.connection->Write("bye\n");
        RunUntil(world, [&] { return client.closed.has_value(); });
        EXPECT_EQ(client.closed->kind, TcpError::None) << client.closed->message;
    }
}

TEST(TcpConnection, SendsPendingBytesBeforeClosing) {
    World world;
    std::atomic<bool> reading{false};
    std::atomic<size_t> arrived{0};
    TcpServer server([&](ServerConnection& connection) {
        while (!reading) std::this_thread::yield();
        arrived = connection.Read(40'000'000).size();
    });
    {
        Client client({.host = "127.0.0.1", .port = server.Port()});
        RunUntil(world, [&] { return client.connected; });
        client.connection->Write(std::string(20'000'000, 'x'));
        EXPECT_GT(client.connection->UnsentBytes(), 0u);
        reading = true;
        client.connection->Close();
        RunUntil(world, [&] { return arrived > 0; });
        EXPECT_FALSE(client.closed);
    }
    EXPECT_EQ(arrived, 20'000'000u);
}

TEST(TcpConnection, ReportsWhyItEnded) {
    World world;
    auto certificate = std::make_shared<TestCertificate>();
    auto other = std::make_shared<TestCertificate>("elsewhere.test");
    TcpServer plain(Echo), secure(Echo, certificate), wrong(Echo, other);
    TcpServer mute([](ServerConnection& connection) { connection.Read(1 << 20); });
    auto end = [&](TcpOptions options, std::string_view text = {}) {
        Client client(options);
        client.connection->Write(text);
        RunUntil(world, [&] { return client.closed.has_value(); });
        EXPECT_EQ(client.connected, !text.empty());
        return client.closed->kind;
    };
    EXPECT_EQ(end({.host = "127.0.0.1", .port = plain.Port()}, "break\n"), TcpError::Lost);
    EXPECT_EQ(end({.host = "127.0.0.1", .port = 1}), TcpError::ConnectFailed);
    EXPECT_EQ(end({.host = "no-such-host.invalid", .port = 1}), TcpError::UnknownHost);
    EXPECT_EQ(
        end({.host = "127.0.0.1", .port = mute.Port(), .useTls = true, .timeout = TimeSpan::FromMilliseconds(100)}),
        TcpError::Timeout);

    TcpOptions options{
        .host = "localhost", .port = secure.Port(), .useTls = true, .tls = {.caFile = certificate->CaFile()}};
    options.tls.pinnedKeys = {certificate->KeyHash()};
    EXPECT_EQ(end(options, "bye\n"), TcpError::None);
    options.tls.pinnedKeys = {other->KeyHash()};
    EXPECT_EQ(end(options), TcpError::Certificate);
    options.tls = {};
    EXPECT_EQ(end(options), TcpError::Certificate);
    const Support::TemporaryFolder folder;
    options.tls = {.caFile = folder / "quoted.crt"};  // copied out of the answer to a mail
    ReplaceFile(options.tls.caFile, "> " + Replace(ReadFile(certificate->KeyFile()).value(), "\n", "\n> "));
    EXPECT_EQ(end(options), TcpError::Certificate);
    options.tls = {.caFile = other->CaFile()};
    options.port = wrong.Port();
    EXPECT_EQ(end(options), TcpError::Certificate);
    options.tls.checkCertificate = false;
    EXPECT_EQ(end(options, "bye\n"), TcpError::None);
}

TEST(TcpConnection, CallsNoHandlerAfterClose) {
    World world;
    TcpServer server([](ServerConnection& connection) {
        while (connection.Write("noise")) {
        }
    });
    for (int i = 0; i < 20; ++i) {
        auto alive = std::make_unique<std::atomic<int>>(0);
        TcpConnection connection({.host = "127.0.0.1", .port = server.Port()},
                                 {.received = [&](std::string_view) { ++*alive; }});
        while (*alive < 3) std::this_thread::yield();
        connection.Close();
        alive.reset();  // The sanitizer reports a handler that is called later.
    }
}

TEST(NetworkThread, RunsTimersInOrderAndEndsWithTheWorld) {
    auto world = std::make_unique<World>();
    auto thread = NetworkThread::Current();
    std::string order;
    thread->PostAfter(TimeSpan::FromMilliseconds(20), [&] { order += "c"; });
    thread->PostAfter(TimeSpan::FromMilliseconds(10), [&] { order += "b"; });
    thread->Post([&] { order += "a"; });
    thread->Post([&] { throw std::runtime_error("this one is logged"); });
    std::atomic<bool> done{false};
    thread->PostAfter(TimeSpan::FromMilliseconds(30), [&] { done = true; });
    RunUntil(*world, [&] { return done.load(); });
    EXPECT_EQ(order, "abc");
    world.reset();
    thread->Post([&] { order += "d"; });
    EXPECT_EQ(order, "abc");
}

}  // namespace
