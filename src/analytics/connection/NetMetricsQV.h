#pragma once

#include "analytics/connection/NetMetricsReporter.h"

namespace Dravo {

/// Gives access to the measurements of a connection. Functions that aren't available may be left out.
class NetMetricsClient {
public:
    NetMetricsClient(std::function<int()> getRTT = {}, std::function<int()> getLoss = {},
                     std::function<int()> rollbackCount = {}, std::function<bool()> isConnected = {})
        : getRTT(std::move(getRTT)),
          getLoss(std::move(getLoss)),
          rollbackCount(std::move(rollbackCount)),
          isConnected(std::move(isConnected)) {}

    /// Returns the round trip time in milliseconds, at most 20000. This and the next two functions return -1 if the
    /// value is unknown.
    int GetRTT() const { return getRTT ? std::min(getRTT(), 20000) : -1; }
    /// Returns the packet loss in percent.
    int GetLoss() const { return getLoss ? getLoss() : -1; }
    int RollBackCount() const { return rollbackCount ? rollbackCount() : -1; }
    bool IsConnected() const { return !isConnected || isConnected(); }

private:
    std::function<int()> getRTT, getLoss, rollbackCount;
    std::function<bool()> isConnected;
};

/// Settings from the section "DravoNetMetricsQV" of the remote configuration.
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

/// Measures the quality of a connection from Initialize to Stop, then reports it. There is at most one object for each
/// NetMetricsGameRoom. Its entity stays when the scene changes. Stop, ConnectionStateChanged and AddListener do nothing
/// if the room isn't being measured.
class NetMetricsQV : public Engine::Component {
public:
    enum class ConnectionState { Connected, Disconnected };

    /// Returns the settings. They are read once, when they are first needed.
    static const NetMetricsQVConfig& Config();
    /// Starts to measure a connection. If the room is already being measured for the same match, only replaces the
    /// client and removes the listeners. If it is being measured for another match, first reports that match.
    static void Initialize(NetMetricsClient client, NetMetricsGameRoom room,
                           const std::string& serverRegion = "default", const std::string& matchId = {});
    static void Stop(NetMetricsGameRoom room);
    static void ConnectionStateChanged(NetMetricsGameRoom room, ConnectionState state);
    /// Calls the listener with each report for as long as the subscription exists.
    [[nodiscard]] static Engine::Subscription AddListener(NetMetricsGameRoom room,
                                                          NetMetricsEventListener::Listener listener);
    /// Returns null if the room isn't being measured.
    static NetMetricsQV* SharedInstance(NetMetricsGameRoom room);

    void OnConnectionStateChanged(ConnectionState state);
    /// Return averages of the last samples in milliseconds; -1 if there are none.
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
    /// Returns the number of disconnections since the last call.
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
