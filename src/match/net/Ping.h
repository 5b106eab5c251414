#pragma once

#include <deque>
#include <numeric>

#include "engine/world/Task.h"
#include "match/net/Router.h"

/// How the game learns the way to the match server in time: how long messages take, and how far the clocks are apart.
namespace Stratolance::Match {

/// Times are in Unix milliseconds of whoever writes them.
struct PingArgs {
    int64_t timestamp = 0;

    void OnSerialize(Scheme& scheme) { scheme.Set(timestamp); }
};
struct PongArgs {
    int64_t pingTimestamp = 0;  // of the ping that it answers
    int64_t timestamp = 0;

    void OnSerialize(Scheme& scheme) {
        scheme.Set(pingTimestamp);
        scheme.Set(timestamp);
    }
};

/// The last few values of something that is measured.
class MovingWindow {
public:
    explicit MovingWindow(size_t capacity) : capacity(capacity) {}

    void Add(float value) {
        if (data.size() == capacity) data.pop_front();
        data.push_back(value);
    }
    size_t Count() const { return data.size(); }
    /// Of at least one value.
    float Average() const { return std::accumulate(data.begin(), data.end(), 0.0f) / float(data.size()); }

private:
    size_t capacity;
    std::deque<float> data;
};

/// Pings the match server and keeps rtt and skew of NetTime. In the player's game; the scene gives it its router.
class PingController : public Engine::Component {
public:
    static constexpr size_t MovingWindowSize = 10;

    Engine::Event<> OnPong;

    /// Completes when so many pongs have come.
    Engine::Task<> RequireSamples(int count);
    /// -1 before the first ping. Those still under way count as lost.
    int PacketLossPercent() const { return pings == 0 ? -1 : int((int64_t(pings) - pongs) * 100 / pings); }

    void Describe(Engine::Fields& fields) override { fields("router", router)("timeInterval", timeInterval); }
    void OnEnable() override;
    void OnDisable() override { subscription.Reset(); }
    void OnFrame() override;

private:
    void HandlePong(const PongArgs& pong);

    Engine::Ref<Router> router;
    float timeInterval = 0.25f;  // seconds
    float timer = 0;
    MovingWindow rtts{MovingWindowSize};
    int64_t skewTotal = 0;
    int pings = 0;
    int pongs = 0;
    std::vector<std::pair<int, Engine::TaskSource<>>> waiting;
    Engine::Subscription subscription;
};

/// Answers pings. On the match server.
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
