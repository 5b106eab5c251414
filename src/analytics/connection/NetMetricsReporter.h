#pragma once

#include <deque>

#include "analytics/connection/NetMetricsCollector.h"
#include "libs/analytics/Analytics.h"
#include "libs/settings/ModuleData.h"

namespace Dravo {

/// Where reports go; without an address to the game's server, if it takes them. Only that of production is used.
struct ConfigAccess {
    std::string productionUrl, productionUserName, productionPassword;
    std::string stagingUrl, stagingUserName, stagingPassword;
    void Describe(Engine::Fields& fields);
};

struct NetMetricsData : ModuleData<NetMetricsData> {
    std::string gameID = "example";
    ConfigAccess access;
    void Describe(Engine::Fields& fields) { fields("gameID", gameID)("access", access); }
};

/// The report as it is posted.
struct NetMetricsEvent {
    std::string time, language, country, countryCode, deviceModel, version, serverRegion, tag, activationDate, fiu,
        gameID, sessionID, room;
    double pingMean = -1, pingMedian = -1;
    int pingMin = -1, pingMax = -1;
    double jitterMean = -1, jitterMedian = -1;
    int jitterMin = -1, jitterMax = -1;
    double packetLossMean = -1, packetLossMedian = -1;
    int packetLossMin = -1, packetLossMax = -1;
    double disconnectionTime = -1;
    int rollBacks = -1;
    void Describe(Engine::Fields& fields);
};

/// Reports on their way. What can't be delivered waits for the next occasion, up to three times.
class HttpRequestController {
public:
    static constexpr int MostAttempts = 4;
    static constexpr size_t MostWaiting = 10;

    void Add(NetMetricsEvent event, int attempts);
    /// The oldest.
    void Remove();
    /// Everything that waits now.
    void SendRequest(const std::string& url, const std::string& login, const std::string& password,
                     const std::string& path);

private:
    struct Waiting {
        NetMetricsEvent event;
        int attempts = 0;  // that have failed
    };
    std::deque<Waiting> netMetricsEvents;
};

/// Gets each report as an event with text parameters too.
class NetMetricsEventListener {
public:
    using Listener =
        std::function<void(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime)>;

    [[nodiscard]] Engine::Subscription AddListener(Listener listener) {
        return realEvent.Subscribe(std::move(listener));
    }
    /// Whatever subscriptions there are.
    void RemoveAll() { realEvent = Reports(); }
    void Invoke(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) {
        realEvent(eventId, parameters, oneTime);
    }

private:
    using Reports = Engine::Event<const std::string&, const AnalyticsParameters&, bool>;
    Reports realEvent;
};

/// Reports what a room's collector holds.
class NetMetricsReporter : public Engine::Component {
public:
    /// Where reports go when the settings name no address.
    static void SetService(std::string url);

    void OnCreate() override;
    void SendData();

    Engine::Ref<NetMetricsCollector> collector;
    NetMetricsEventListener listeners;

private:
    void SendHTTPRequest(float disconnectionTime);
    void NotifyListeners(float disconnectionTime);

    std::string countryId;
};

}  // namespace Dravo
