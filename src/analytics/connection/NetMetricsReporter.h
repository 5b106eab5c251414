#pragma once

#include <deque>

#include "analytics/connection/NetMetricsCollector.h"
#include "engine/base/Uuid.h"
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

    /// Adds a report for the server with this URL that has already failed to send `attempts` times. Drops it if that is
    /// MostAttempts or more.
    void Add(NetMetricsEvent event, std::string url, int attempts);
    /// Removes the oldest report.
    void Remove();
    /// Sends all reports in the queue to the server with this URL. Drops those for other servers, because they belong
    /// to another operator.
    void SendRequest(const std::string& url, const std::string& login, const std::string& password,
                     const std::string& path);
    /// Counts all requests that haven't been answered as failed. Call it after a restart, which ends them.
    void EndRequests();

private:
    struct Waiting {
        NetMetricsEvent event;
        std::string url;
        int attempts = 0;  // number of failed attempts
        bool isBeingSent = false;
    };
    /// Reports stay in the queue until they have been answered.
    std::deque<std::shared_ptr<Waiting>> netMetricsEvents;
};

/// Data that survives a restart of the game. See NetMetricsReporter::ContinueSession.
struct NetMetricsSession {
    std::string uuid = Engine::NewUuid();
    HttpRequestController httpControl;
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
    /// Keeps the session's id and the reports that wait to be sent when the game restarts itself. If kept is null,
    /// stores the current session in it; otherwise continues that session.
    static void ContinueSession(std::shared_ptr<NetMetricsSession>& kept);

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
