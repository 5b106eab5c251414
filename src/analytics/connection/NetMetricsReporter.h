#pragma once

#include <deque>

#include "analytics/connection/NetMetricsCollector.h"
#include "libs/analytics/Analytics.h"
#include "libs/settings/ModuleData.h"

namespace Dravo {

/// Addresses and logins of the server that receives the reports. The staging fields aren't used. If productionUrl is
/// empty, reports go to the URL from NetMetricsReporter::SetService.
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

/// A report in the form in which it is sent.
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

/// Queue of reports to send. If sending a report fails, it is sent again together with the next report, up to three
/// times.
class HttpRequestController {
public:
    static constexpr int MostAttempts = 4;
    static constexpr size_t MostWaiting = 10;

    /// Adds a report that has already failed to send `attempts` times. Drops it if that is MostAttempts or more.
    void Add(NetMetricsEvent event, int attempts);
    /// Removes the oldest report.
    void Remove();
    /// Sends all reports in the queue.
    void SendRequest(const std::string& url, const std::string& login, const std::string& password,
                     const std::string& path);

private:
    struct Waiting {
        NetMetricsEvent event;
        int attempts = 0;  // number of failed attempts
    };
    std::deque<Waiting> netMetricsEvents;
};

/// Passes each report to listeners, as an analytics event with text parameters.
class NetMetricsEventListener {
public:
    using Listener =
        std::function<void(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime)>;

    [[nodiscard]] Engine::Subscription AddListener(Listener listener) {
        return realEvent.Subscribe(std::move(listener));
    }
    /// Removes all listeners, even if their subscriptions still exist.
    void RemoveAll() { realEvent = Reports(); }
    void Invoke(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) {
        realEvent(eventId, parameters, oneTime);
    }

private:
    using Reports = Engine::Event<const std::string&, const AnalyticsParameters&, bool>;
    Reports realEvent;
};

/// Creates reports from the samples of a collector, and sends them.
class NetMetricsReporter : public Engine::Component {
public:
    /// Sets the URL for reports, which is used if the settings contain none.
    static void SetService(std::string url);

    void OnCreate() override;
    /// Reports the samples and clears the collector.
    void SendData();

    Engine::Ref<NetMetricsCollector> collector;
    NetMetricsEventListener listeners;

private:
    void SendHTTPRequest(float disconnectionTime);
    void NotifyListeners(float disconnectionTime);

    std::string countryId;
};

}  // namespace Dravo
