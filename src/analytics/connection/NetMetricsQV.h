#pragma once

#include "analytics/connection/NetMetricsReporter.h"

namespace Dravo {

/// Where the facts about a connection come from. Functions may be left out.
class NetMetricsClient {
public:
    NetMetricsClient(std::function<int()> getRTT = {}, std::function<int()> getLoss = {},
                     std::function<int()> rollbackCount = {}, std::function<bool()> isConnected = {})
        : getRTT(std::move(getRTT)),
          getLoss(std::move(getLoss)),
          rollbackCount(std::move(rollbackCount)),
          isConnected(std::move(isConnected)) {}

    /// Milliseconds, at most 20000; like the next two -1 when nobody tells.
    int GetRTT() const { return getRTT ? std::min(getRTT(), 20000) : -1; }
    /// Per cent.
    int GetLoss() const { return getLoss ? getLoss() : -1; }
    int RollBackCount() const { return rollbackCount ? rollbackCount() : -1; }
    bool IsConnected() const { return !isConnected || isConnected(); }

private:
    std::function<int()> getRTT, getLoss, rollbackCount;
    std::function<bool()> isConnected;
};

/// The section "DravoNetMetricsQV" of the remote configuration.
struct NetMetricsQVConfig {
    std::string tag = "default";
    bool enable = true;
    int requestBatchSize = 1;
    int requestIntervalms = 30000;
    void Describe(Engine::Fields& fields) {
        fields("Tag", tag)("Enable", enable)("RequestBatchSize", requestBatchSize)("RequestIntervalms",
                                                                                   requestIntervalms);
    }
};

/// Measures one connection from Initialize to Stop, and then reports how good it was. There is one for each kind of
/// room, on an entity of its own that outlives scene changes; calls for a room that isn't measured do nothing.
class NetMetricsQV : public Engine::Component {
public:
    enum class ConnectionState { Connected, Disconnected };

    /// As it was when it was first asked for.
    static const NetMetricsQVConfig& Config();
    /// A room that is measured already goes on with the new client and without its listeners; for another match it is
    /// reported and begins anew.
    static void Initialize(NetMetricsClient client, NetMetricsGameRoom room,
                           const std::string& serverRegion = "default", const std::string& matchId = {});
    static void Stop(NetMetricsGameRoom room);
    static void ConnectionStateChanged(NetMetricsGameRoom room, ConnectionState state);
    /// Gets the reports as long as the subscription lives.
    [[nodiscard]] static Engine::Subscription AddListener(NetMetricsGameRoom room,
                                                          NetMetricsEventListener::Listener listener);
    /// Null when the room isn't measured.
    static NetMetricsQV* SharedInstance(NetMetricsGameRoom room);

    void OnConnectionStateChanged(ConnectionState state);
    /// Averages of the last samples, in milliseconds; -1 while there are none.
    double Ping() const { return pings.Mean(); }
    double Jitter() const { return jitters.Mean(); }
    void OnDestroy() override;

private:
    static constexpr int WindowSize = 10;

    void Init(NetMetricsClient source, NetMetricsGameRoom kind, const std::string& serverRegion,
              const std::string& match);
    Engine::Routine Pinger();
    void CollectData();
    void ResetInstance();
    /// Since it was last asked.
    int DisconnectionCount() { return std::exchange(disconnectionCount, 0); }

    NetMetricsClient client;
    NetMetricsGameRoom room = NetMetricsGameRoom::Gameplay;
    std::string matchId;
    Engine::Ref<NetMetricsReporter> reporter;
    PingerStepEvent onPingerStep;
    WindowAccumulatedLinkedList pings{WindowSize}, pingsMean{2}, jitters{WindowSize};
    ConnectionState lastConnectionState = ConnectionState::Connected;
    int disconnectionCount = 0;
};

}  // namespace Dravo
