/*
 * Estimates round trip and clock difference by exchanging timestamps. PingController sends its
 * local time at intervals, PingServer returns it along with its own, and HandlePong updates the
 * averages, NetTime and the waiting tasks.
 */
#include "match/net/Ping.h"

#include "engine/world/World.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<PingController, PingServer> registered;

Engine::Task<> PingController::RequireSamples(int count) {
    Engine::TaskSource<> samples;
    if (pongs >= count) {
        samples.Complete();
    } else {
        waiting.emplace_back(count, samples);
    }
    return samples.GetTask();
}

void PingController::OnEnable() {
    subscription =
        router->RegisterRoute<PongArgs>("pong", [this](const Peer&, int, const PongArgs& pong) { HandlePong(pong); });
}

void PingController::OnFrame() {
    timer += GetWorld().Time().Delta();
    if (timer < timeInterval) return;
    ++pings;
    // Keeps the remainder so that the rhythm stays even. At 0.6 seconds one ping is sent and 0.1
    // remains.
    timer = std::fmod(timer, timeInterval);
    router->SendSnapshot("ping", PingArgs{NetTime::UnixTime()});
}

void PingController::HandlePong(const PongArgs& pong) {
    constexpr int64_t Latest = int64_t(1) << 48;  // after the year 10000
    auto possible = [](int64_t time) { return time >= 0 && time < Latest; };
    // Surplus pongs are ignored, so packet loss can't become negative. The limits on the
    // timestamps keep the differences below from overflowing.
    if (pongs >= pings || !possible(pong.pingTimestamp) || !possible(pong.timestamp)) return;

    // Example: a ping sent at 1000 and stamped 1550 by the server returns at 1100. The round trip
    // is 100 and the skew 500.
    const int64_t rtt = NetTime::UnixTime() - pong.pingTimestamp;
    rtts.Add(float(rtt));
    // Assumes that the pong was sent half a round trip ago
    AddSkew(pong.timestamp - pong.pingTimestamp - rtt / 2, rtt);
    NetTime::Now().rtt = rtts.Average();
    NetTime::Now().skew = skewTotal / pongs;

    std::erase_if(waiting, [this](auto& one) {
        if (one.first > pongs) return false;
        one.second.Complete();
        return true;
    });
    OnPong();
}

void PingController::AddSkew(int64_t skew, int64_t rtt) {
    skewTotal += skew;
    ++pongs;

    constexpr int64_t LongestDelay = 150;                                     // milliseconds
    // If earlier pongs took 400 ms and one takes 100, their sum is discarded. Afterwards, pongs
    // slower than 250 ms are left out.
    if (rtt < shortestRtt - LongestDelay) promptSkewTotal = promptPongs = 0;  // all pongs so far were held up
    shortestRtt = std::min(shortestRtt, rtt);
    if (rtt > shortestRtt + LongestDelay) return;
    promptSkewTotal += skew;
    ++promptPongs;
}

void PingServer::OnEnable() {
    subscription = router->RegisterRoute<PingArgs>("ping", [](const Peer& peer, int, const PingArgs& ping) {
        peer.SendSnapshot("pong", PongArgs{ping.timestamp, NetTime::UnixTime()});
    });
}

}  // namespace Stratolance::Match
