/*
 * Drives a PingController through a fake network and a clock set by hand, then checks what it
 * derives from the pongs. Running a frame lets the controller send, and a handmade pong carries
 * the times from which round trip and skew follow. A pong counts only after a ping, so the tests
 * run frames first.
 */
#include "match/net/Ping.h"

#include <gtest/gtest.h>

#include "match/net/FakeTransport.h"

using namespace Stratolance::Match;

namespace {
struct PingTest : testing::Test {
    Engine::World world;
    int64_t now = 0;
    FakeNetwork network{world, {{{"type", "PingController"}, {"router", ""}, {"timeInterval", 1}}}};
    PingController& controller = *network.entity.Get<PingController>();

    PingTest() {
        world.Time().SetWallClock([this] { return Engine::DateTime::FromUnixMilliseconds(now); });
    }
    void Ping(double frame = 1) { world.RunFrame(frame); }
    void Pong(int64_t pingedAt, int64_t serverTime, int64_t receivedAt) {
        now = receivedAt;
        network.transport.Receive(Datagram::Of("pong", PongArgs{pingedAt, serverTime}));
    }
};
}  // namespace

// The first pong took 1100 - 1000 = 100 and has a skew of 5050 - (1000 + 1100) / 2 = 4000. The
// second gives 140 and 4010, so the means are 120 and 4005.
TEST_F(PingTest, AveragesRoundTripTimeAndClockSkew) {
    Ping();
    Ping();
    auto samples = controller.RequireSamples(2);
    Pong(1000, 5050, 1100);
    EXPECT_FALSE(samples.Done());
    Pong(2000, 6080, 2140);
    EXPECT_EQ(NetTime::Now().rtt, 120);
    EXPECT_EQ(NetTime::Now().skew, 4005);
    EXPECT_TRUE(samples.Done());
    EXPECT_TRUE(controller.RequireSamples(1).Done());

    for (int i = 0; i < 10; ++i) {
        Ping();
        Pong(3000, 3000, 3001);
    }
    // The ten short trips have pushed the older ones out of this mean, while the skew is still
    // divided by all 12 pongs.
    EXPECT_EQ(NetTime::Now().rtt, 1);
    EXPECT_EQ(NetTime::Now().skew, 8010 / 12);
}

TEST_F(PingTest, TheSteadySkewLeavesOutPongsThatWereHeldUp) {
    EXPECT_EQ(controller.SteadySkew(), 0);
    for (int i = 0; i < 6; ++i) Ping();
    // The server's clock is ahead by 5000. These pings reached it late, all at once.
    for (int sent : {1000, 2000}) Pong(sent, 3000 + 5000, 3000);
    Pong(2980, 3010 + 5000, 3040);
    Pong(4000, 4012 + 5000, 4020);
    // The held up pongs have skews of 6000 and 5500, the quick ones 5000 and 5002. Just the quick
    // ones enter this mean.
    EXPECT_EQ(controller.SteadySkew(), 5001);
    Pong(5000, 7000 + 5000, 7000);
    EXPECT_EQ(controller.SteadySkew(), 5001);
    EXPECT_GT(NetTime::Now().skew, 5300);
}

TEST_F(PingTest, IgnoresUnexpectedAndImpossiblePongs) {
    Pong(1000, 1000, 1000);
    Ping();
    Pong(INT64_MIN, 1000, 1000);
    Pong(1000, INT64_MAX, 1000);
    EXPECT_EQ(controller.PacketLossPercent(), 100);
}

TEST_F(PingTest, SendsAtMostOnePingPerFrame) {
    EXPECT_EQ(controller.PacketLossPercent(), -1);
    for (size_t frames = 1; frames <= 3; ++frames) {
        Ping(2.5);
        EXPECT_EQ(network.transport.sent.size(), frames);
    }
    Pong(0, 0, 0);
    Pong(0, 0, 0);
    // Two pongs for three pings leave a third lost, cut to a whole number.
    EXPECT_EQ(controller.PacketLossPercent(), 33);
}
