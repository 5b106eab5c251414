/*
 * Checks that one router survives damaged datagrams, without a network or a second side. The
 * router first sends valid events, which the transport only records. Randomly changed copies of
 * these records are then delivered back to the same router, whose handlers count the calls that
 * get through. At the end the unchanged records must all be handled, and both logs are checked for
 * errors and for their size.
 */
#include <chrono>
#include <cstring>
#include <map>

#include <gtest/gtest.h>

#include "engine/base/Random.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "match/net/Router.h"
#include "support/LogLines.h"

using namespace Stratolance::Match;

namespace {

/// Hands datagrams over in memory of exactly their size, so that the sanitizer sees every byte read beyond them.
class HostileTransport : public Transport {
public:
    void Send(std::string_view data, Engine::Delivery) override { sent.emplace_back(data); }
    void Deliver(std::string_view datagram) {
        // The buffer is freed when Deliver returns, so the router must have finished with the
        // datagram by then.
        auto exact = std::make_unique<char[]>(datagram.size());
        std::memcpy(exact.get(), datagram.data(), datagram.size());
        OnReceived(peer, {exact.get(), datagram.size()});
    }

    std::vector<std::string> sent;

private:
    Engine::ReliablePeerPtr peer = std::make_shared<Engine::ReliablePeer>();
};
// Makes the type known by its name, because the test creates the transport from JSON.
const Engine::RegisterComponents<HostileTransport> registered;

class CountingLogger : public Stratolance::ILogger, public std::enable_shared_from_this<CountingLogger> {
public:
    // Hands out itself instead of a copy, which keeps all counts in one object. It has to be owned
    // by a shared_ptr for that.
    std::shared_ptr<ILogger> WithFields(const Engine::Json&) override { return shared_from_this(); }
    size_t lines = 0, longest = 0;

protected:
    void Write(Harrowen::Logging::LogLevel, const std::string& message, const std::string&) override {
        ++lines;
        longest = std::max(longest, message.size());
    }
};

/// Has every shape that payloads are made of.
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

    // The sender and the receiver share this method. A changed order of calls changes both sides
    // alike, and with them the bytes of the payload.
    void OnSerialize(Scheme& scheme) {
        scheme.Set(text);
        scheme.Set(texts);
        scheme.Set(numbers);
        scheme.SetNullable(present);
        scheme.SetNullable(absent);
        scheme.SetBytes(bytes);
        scheme.Set(rotation);
        scheme.SetCompressed(compressed);
        scheme.SetBits(bits, 20);
        scheme.SetLossy(lossy, 0, 1, 25);
    }
};

// Applies one to three random changes to a copy of one original. Range excludes its upper bound,
// hence the 1 that place adds: a position may be the end, where a cut removes nothing and an
// insertion appends.
std::string Mutated(const std::vector<std::string>& originals, Engine::Random& random) {
    auto any = [&] { return originals[size_t(random.Range(0, int(originals.size())))]; };
    auto place = [&](const std::string& text) { return size_t(random.Range(0, int(text.size()) + 1)); };
    std::string datagram = any();
    for (int changes = random.Range(1, 4); changes > 0; --changes) {
        switch (random.Range(0, 5)) {
            case 0:
                datagram.resize(place(datagram));
                break;
            case 1:  // numbers and lengths at the ends of their range
                // Overwrites up to five bytes, fewer near the end and none if the position is the
                // end itself.
                for (size_t at = place(datagram), end = std::min(datagram.size(), at + 5); at < end; ++at)
                    datagram[at] = random.Range(0, 2) ? '\xFF' : '\x7F';
                break;
            case 2: {
                const std::string other = any();
                datagram.insert(place(datagram), other.substr(place(other)));
                break;
            }
            // Stands for 3 and 4. An earlier change may have emptied the datagram, which leaves no
            // byte to replace.
            default:
                if (!datagram.empty()) datagram[size_t(random.Range(0, int(datagram.size())))] = char(random.Next());
        }
    }
    return datagram;
}

}  // namespace

TEST(HostileDatagrams, HarmNoRouter) {
    Engine::World world;
    auto& engineLog = Support::LogLines::Of(world);
    auto logger = std::make_shared<CountingLogger>();
    Stratolance::Logger::SetLogger(logger);
    Engine::Entity& network =
        Engine::MakeEntity({{"components", {{{"type", "HostileTransport"}}, {{"type", "Router"}, {"transport", ""}}}}},
                           world.GetScenes().Active(), nullptr, "test");
    HostileTransport& transport = *network.Get<HostileTransport>();
    Router& router = *network.Get<Router>();

    int handled = 0;
    auto count = [&](const Peer&, int, const auto&) { ++handled; };
    router.RegisterRoute<Everything>("reportEndMatch", count);
    router.RegisterRoute<Long>("start", count);
    router.RegisterRoute<String>("jet#2/activateEnhancement", count);
    router.RegisterRoute("jet#2/useFlare", [&](const Peer&, int) { ++handled; });
    const std::vector<Rpc> queue(4, Rpc(Everything()));
    // From here on the router's own output fills transport.sent, the list of originals, so this
    // has to come before the first call of Mutated.
    router.SendEvent("reportEndMatch", Everything());
    router.Send("reportEndMatch", queue);
    router.SendEvent("start", Long(1'700'000'000'000));
    router.SendEvent("jet#2/activateEnhancement", String("shield_2"));
    router.SendEvent("jet#2/useFlare");

    Engine::Random random(23);
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(2);
    for (int i = 0; i < 200'000 && std::chrono::steady_clock::now() < end; ++i)
        transport.Deliver(Mutated(transport.sent, random));
    EXPECT_GT(handled, 1000) << "the changes are too rough to reach the payloads";

    handled = 0;
    // The handlers must not send anything, because that would add to the list while the loop walks
    // through it.
    for (auto& datagram : transport.sent) transport.Deliver(datagram);
    // The queue of four payloads calls its handler four times, and the other four datagrams once
    // each: 4 + 4 = 8.
    EXPECT_EQ(handled, 8);
    EXPECT_TRUE(engineLog.Take().empty()) << "errors have to end in the router";
    // Some damage has to be reported, but far less than once per datagram.
    EXPECT_GT(logger->lines, 5u);
    EXPECT_LT(logger->lines, 20u) << "whoever sends nonsense must not fill the log";
    EXPECT_LT(logger->longest, 400u);
}
