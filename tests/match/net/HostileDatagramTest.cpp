/*
 * Feeds damaged datagrams to a match server and a player's client that live in one world and are
 * joined by a real connection. Valid datagrams are built first, then randomly changed copies go
 * straight into each side's transport, under the name of the connected peer. Afterwards the
 * undamaged originals must still be handled in full, with both peers connected. Two logs are
 * watched: the engine's has to stay empty, and the game's may only grow by a few short lines.
 */
#include <chrono>
#include <map>

#include <gtest/gtest.h>

#include "engine/base/Random.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "match/net/MatchClient.h"
#include "match/net/Ping.h"
#include "match/net/Server.h"
#include "support/Await.h"
#include "support/LogLines.h"

using namespace Stratolance::Match;

namespace {

class CountingLogger : public Stratolance::ILogger, public std::enable_shared_from_this<CountingLogger> {
public:
    // Returns the same logger, so that lines logged with extra fields are counted too. This only
    // works while a shared_ptr owns the logger.
    std::shared_ptr<ILogger> WithFields(const Engine::Json&) override { return shared_from_this(); }
    size_t lines = 0, longest = 0;

protected:
    void Write(Harrowen::Logging::LogLevel, const std::string& message, const std::string&) override {
        ++lines;
        longest = std::max(longest, message.size());
    }
};

/// Contains every type that payloads consist of.
struct Everything {
    std::string text = "größer";
    std::vector<std::string> texts{"a", "", "ccc"};
    std::map<std::string, int32_t> numbers{{"soft", 5}, {"hard", 7}};
    std::optional<std::string> present = "here", absent;
    std::string bytes = "bytes";
    Engine::Quaternion rotation;
    uint64_t compressed = 300;
    uint32_t bits = 0xABCDE;
    float lossy = 0.5f;

    // Writing and reading both go through this method, so the order of the calls is the layout of
    // the payload. The value 0xABCDE fills exactly the 20 bits that it is given.
    void OnSerialize(Scheme& scheme) {
        scheme.SetAll(text, texts, numbers);
        scheme.SetNullable(present);
        scheme.SetNullable(absent);
        scheme.SetBytes(bytes);
        scheme.Set(rotation);
        scheme.SetCompressed(compressed);
        scheme.SetBits(bits, 20);
        scheme.SetLossy(lossy, 0, 1, 25);
    }
};

// Takes a random original and makes one to three changes to it. The upper bound of Range is
// exclusive: any can't index past the last original, and place adds 1 so that it can also return
// the end of the text. The result may be empty or, by chance, unchanged.
std::string Mutated(const std::vector<std::string>& originals, Engine::Random& random) {
    auto any = [&] { return originals[size_t(random.Range(0, int(originals.size())))]; };
    auto place = [&](const std::string& text) { return size_t(random.Range(0, int(text.size()) + 1)); };
    std::string datagram = any();
    for (int changes = random.Range(1, 4); changes > 0; --changes) {
        switch (random.Range(0, 5)) {
            case 0:
                datagram.resize(place(datagram));
                break;
            case 1:  // Writes numbers and lengths at the ends of their range.
                for (size_t at = place(datagram), end = std::min(datagram.size(), at + 5); at < end; ++at)
                    datagram[at] = random.Range(0, 2) ? '\xFF' : '\x7F';
                break;
            case 2: {
                const std::string other = any();
                datagram.insert(place(datagram), other.substr(place(other)));
                break;
            }
            // Takes both 3 and 4, so a single changed byte is twice as likely as each of the other
            // changes.
            default:
                if (!datagram.empty()) datagram[size_t(random.Range(0, int(datagram.size())))] = char(random.Next());
        }
    }
    return datagram;
}

/// The network object of a match server or of a player's game.
struct Side {
    Side(Engine::World& world, const char* transport, const Engine::Json& more)
        : entity(Make(world, transport, more)) {}

    /// Copies the datagram to memory of exactly its size, so that the sanitizer detects every read beyond its end.
    void Receive(std::string_view datagram) {
        auto exact = std::make_unique<char[]>(datagram.size());
        std::ranges::copy(datagram, exact.get());
        entity.Get<Transport>()->OnReceived(sender, {exact.get(), datagram.size()});
    }

    Engine::Entity& entity;
    Router& router = *entity.Get<Router>();
    // Has to be set before the first Receive. The test fills it with the peer of the real
    // connection.
    Engine::ReliablePeerPtr sender;

private:
    static Engine::Entity& Make(Engine::World& world, const char* transport, const Engine::Json& more) {
        Engine::Json components{{{"type", transport}}, {{"type", "Router"}, {"transport", ""}}};
        for (auto& component : more) components.push_back(component);
        return Engine::MakeEntity({{"components", components}}, world.GetScenes().Active(), nullptr, "test");
    }
};

}  // namespace

TEST(HostileDatagrams, DoNoHarmToServersAndClients) {
    Engine::World world;
    auto& engineLog = Support::LogLines::Of(world);
    auto logger = std::make_shared<CountingLogger>();
    Stratolance::Logger::SetLogger(logger);
    Side match(world, "Server", {{{"type", "PingServer"}, {"router", ""}}});
    Side phone(world, "Client",
               {{{"type", "MatchClient"}, {"client", ""}, {"router", ""}},
                {{"type", "PingController"}, {"router", ""}, {"timeInterval", 0.01}}});
    auto& server = *match.entity.Get<Server>();
    // Subscribed before the client connects, since the server's peer is only learned from this
    // event.
    auto subscription = server.OnPeerConnected.Subscribe([&](auto& peer) { match.sender = peer; });
    // With port 0 the system chooses a free port, which Port() returns after Initialize.
    server.SetPort(0);
    server.Initialize(Engine::ThreadPriority::Normal, 6);
    auto& client = *phone.entity.Get<MatchClient>();
    client.Initialize(0, Engine::ThreadPriority::Normal);
    phone.sender = Support::Await(world, client.Connect("127.0.0.1", server.Port())).Connection();

    int handled = 0;
    auto count = [&](const Peer&, int, const auto&) { ++handled; };
    Engine::Subscriptions routes;
    routes += match.router.RegisterRoute<ReadyArgs>("ready", count);
    routes += match.router.RegisterRoute("input#2/useFlare", [&](const Peer&, int) { ++handled; });
    routes += phone.router.RegisterRoute<Everything>("reportEndMatch", count);
    auto started = client.OnStarted.Subscribe([&](int64_t) { ++handled; });
    const std::vector<Rpc> queue(4, Rpc(Everything()));
    const std::vector<std::string> originals = {
        std::string(Datagram::Of("ready", ReadyArgs{"Ann", "m1"})),
        std::string(Datagram::Of("input#2/useFlare")),
        std::string(Datagram::Of("ping", PingArgs{1'700'000'000'000})),
        std::string(Datagram::Of("pong", PongArgs{1'700'000'000'000, 1'700'000'000'050})),
        std::string(Datagram::Of("start", Long(1'700'000'000'000))),
        std::string(Datagram::Of("reportEndMatch", Everything())),
        std::string(Datagram::Of("reportEndMatch", queue)),
    };

    // The fixed seed gives the same series of changes in each run. The time limit can only cut the
    // series short on a slow machine.
    Engine::Random random(23);
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(2);
    for (int i = 0; i < 200'000 && std::chrono::steady_clock::now() < end; ++i) {
        (i % 2 ? match : phone).Receive(Mutated(originals, random));
        // Frames keep the real connection going between the datagrams; it has to be alive at the
        // end.
        if (i % 100 == 0) world.RunFrame(0.01);
    }
    EXPECT_GT(handled, 1000) << "most datagrams are too damaged to reach the payload handlers";

    handled = 0;
    for (auto& datagram : originals) {
        match.Receive(datagram);
        phone.Receive(datagram);
    }
    // On the server, "ready" and "useFlare" count 1 each. On the client, "start" counts 1, the
    // single "reportEndMatch" 1 and the queue of four payloads 4, which makes 8. The ping and the
    // pong go to their own components and aren't counted.
    EXPECT_EQ(handled, 8);
    EXPECT_TRUE(match.sender->Connected() && phone.sender->Connected());
    EXPECT_TRUE(engineLog.Take().empty()) << "the router has to catch all errors";
    EXPECT_GT(logger->lines, 10u);
    EXPECT_LT(logger->lines, 40u) << "invalid datagrams must not fill the log";
    EXPECT_LT(logger->longest, 400u);
}
