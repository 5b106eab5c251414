#pragma once

#include <deque>
#include <limits>
#include <numeric>

#include "engine/world/Task.h"
#include "match/net/Router.h"

/// Measures how long messages to the match server take, and how far its clock is ahead of the local one.
namespace Stratolance::Match {

/// Timestamps are Unix milliseconds on the sender's clock.
struct PingArgs {
    int64_t timestamp = 0;

    void OnSerialize(Scheme& scheme) { scheme.Set(timestamp); }
};
struct PongArgs {
    int64_t pingTimestamp = 0;  // timestamp of the answered ping
    int64_t timestamp = 0;

    void OnSerialize(Scheme& scheme) { scheme.SetAll(pingTimestamp, timestamp); }
};

/// The newest values of a measurement. Drops the oldest value when it is full.
class MovingWindow {
public:
    explicit MovingWindow(size_t capacity) : capacity(capacity) {}

    void Add(float value) {
        if (data.size() == capacity) data.pop_front();
        data.push_back(value);
    }
    size_t Count() const { return data.size(); }
    /// Requires at least one value.
    float Average() const { return std::accumulate(data.begin(), data.end(), 0.0f) / float(data.size()); }

private:
    size_t capacity;
    std::deque<float> data;
};

/// Pings the match server and updates NetTime::rtt and NetTime::skew. Used in the game; the scene sets its router.
class PingController : public Engine::Component {
public:
    static constexpr size_t MovingWindowSize = 10;

    Engine::Event<> OnPong;

    /// Completes as soon as count pongs have been received in total.
    Engine::Task<> RequireSamples(int count);
    /// Returns -1 before the first ping. Unanswered pings are treated as lost, even the most recent ones.
    int PacketLossPercent() const { return pings == 0 ? -1 : int((int64_t(pings) - pongs) * 100 / pings); }
    /// Returns how many milliseconds the match server's clock is ahead of the local one. NetTime::skew averages all
    /// pongs, so it can be wrong by a second if the connection has hung for a moment. This value leaves out pongs that
    /// were held up. Returns 0 before the first pong.
    int64_t SteadySkew() const { return promptPongs == 0 ? 0 : promptSkewTotal / promptPongs; }

    void Describe(Engine::Fields& fields) override { fields("router", router)("timeInterval", timeInterval); }
    void OnEnable() override;
    void OnDisable() override { subscription.Reset(); }
    void OnFrame() override;

private:
    void HandlePong(const PongArgs& pong);
    void AddSkew(int64_t skew, int64_t rtt);

    Engine::Ref<Router> router;
    float timeInterval = 0.25f;  // seconds
    float timer = 0;
    MovingWindow rtts{MovingWindowSize};
    int64_t skewTotal = 0;
    int pings = 0;
    int pongs = 0;
    // Pongs that weren't held up
    int64_t shortestRtt = std::numeric_limits<int64_t>::max();
    int64_t promptSkewTotal = 0;
    int promptPongs = 0;
    std::vector<std::pair<int, Engine::TaskSource<>>> waiting;
    Engine::Subscription subscription;
};

/// Answers pings. Used on the match server.
class PingServer : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("router", router); }
    void OnEnable() override;
    void OnDisable() override { subscription.Reset(); }

private:
    Engine::Ref<Router> router;
    Engine::Subscription subscription;
};

}  // namespace Stratolance::Match
