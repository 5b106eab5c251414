/*
 * Turns a collector's samples into reports for the server and for listeners. SendData runs the
 * path: SendHTTPRequest queues a report in the session's HttpRequestController, SendWaiting posts
 * the queue if consent and URL allow it, then the listeners are called and the collector is
 * cleared. Answers arrive later and take the report off the queue or put it back with one more
 * failed attempt. The queue lives in the current session, which ContinueSession can swap for an
 * earlier one.
 */
#include "analytics/connection/NetMetricsReporter.h"

#include <unicode/locid.h>

#include "engine/base/Format.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/world/World.h"
#include "libs/installation/BuildInfo.h"
#include "libs/installation/DeviceInfo.h"
#include "libs/installation/GDPRHelper.h"
#include "libs/networking/SecureNetworking.h"

namespace Dravo {
namespace {

constexpr const char* ClientPath = "/client";

struct CurrentSession {
    std::shared_ptr<NetMetricsSession> shared = std::make_shared<NetMetricsSession>();
};
const Engine::WorldLocal<CurrentSession> currentSession;
const Engine::WorldLocal<std::string> otherService;

/// Returns the URL of the server that receives the reports. Empty if there is none.
const std::string& ServiceUrl() {
    const std::string& configured = NetMetricsData::Data().access.productionUrl;
    return configured.empty() ? *otherService : configured;
}

/// Sends the waiting reports if the player has consented or doesn't have to. Drops them if the player refuses.
void SendWaiting() {
    HttpRequestController& httpControl = currentSession->shared->httpControl;
    const ConsentStatus consent = GDPRHelper::GetCurrentConsentStatus();
    // Emptying the queue doesn't stop requests that are under way, but their answers then find no
    // entry and don't queue the report again.
    if (consent == ConsentStatus::ConsentNotGranted) httpControl = {};
    if (consent != ConsentStatus::ConsentGranted && consent != ConsentStatus::ConsentNotApplicable) return;
    if (ServiceUrl().empty()) return;
    const ConfigAccess& access = NetMetricsData::Data().access;
    httpControl.SendRequest(ServiceUrl(), access.productionUserName, access.productionPassword, ClientPath);
}

std::string TimeNow() {
    return Engine::World::Current().Time().UtcNow().ToString("yyyy-MM-ddTHH:mm:ssZ");
}

/// Returns the English name of the device's language.
std::string LanguageName() {
    const icu::Locale language(Region::Locale().c_str());
    icu::UnicodeString name;
    std::string text;
    language.getDisplayLanguage(icu::Locale::getEnglish(), name).toUTF8String(text);
    // A locale without a language code gives Unknown, whatever name ICU shows for it. A locale
    // such as de_DE gives German.
    return *language.getLanguage() && !text.empty() ? text : "Unknown";
}

// The server gets these names in lower case, the listeners as they are.
const char* NameOf(NetMetricsGameRoom room) {
    return room == NetMetricsGameRoom::Gameplay ? "Gameplay" : "Metagame";
}

}  // namespace

void ConfigAccess::Describe(Engine::Fields& fields) {
    fields("productionUrl", productionUrl)("productionUserName", productionUserName)(
        "productionPassword", productionPassword)("stagingUrl", stagingUrl)("stagingUserName", stagingUserName)(
        "stagingPassword", stagingPassword);
}

// SendRequest makes its JSON from these names, so renaming one changes what the server receives.
void NetMetricsEvent::Describe(Engine::Fields& fields) {
    fields("Time", time)("Language", language)("Country", country)("CountryCode", countryCode)(
        "DeviceModel", deviceModel)("Version", version)("ServerRegion", serverRegion)("Tag", tag)(
        "ActivationDate", activationDate)("Fiu", fiu)("GameID", gameID)("SessionID", sessionID)("Room", room);
    fields("PingMean", pingMean)("PingMedian", pingMedian)("PingMin", pingMin)("PingMax", pingMax);
    fields("JitterMean", jitterMean)("JitterMedian", jitterMedian)("JitterMin", jitterMin)("JitterMax", jitterMax);
    fields("PacketLossMean", packetLossMean)("PacketLossMedian", packetLossMedian)("PacketLossMin", packetLossMin)(
        "PacketLossMax", packetLossMax);
    fields("DisconnectionTime", disconnectionTime)("RollBacks", rollBacks);
}

// Reports that wait to be sent

void HttpRequestController::Add(NetMetricsEvent event, std::string url, int attempts) {
    if (attempts >= MostAttempts) return;
    // The oldest report can be one whose request is still open. It then isn't queued again if that
    // request fails.
    if (netMetricsEvents.size() >= MostWaiting) Remove();
    netMetricsEvents.push_back(std::make_shared<Waiting>(std::move(event), std::move(url), attempts));
}

void HttpRequestController::Remove() {
    if (!netMetricsEvents.empty()) netMetricsEvents.pop_front();
}

void HttpRequestController::SendRequest(const std::string& url, const std::string& login, const std::string& password,
                                        const std::string& path) {
    // Reports queued while there was no URL carry an empty one, so they are dropped here too once
    // a URL is set.
    std::erase_if(netMetricsEvents, [&](const auto& one) { return one->url != url; });
    for (const auto& one : netMetricsEvents) {
        // Reports already under way stay in the queue but aren't posted twice.
        if (std::exchange(one->isBeingSent, true)) continue;
        std::string text = Engine::ToJsonText(one->event);
        Engine::Log(Engine::LogLevel::Info, "NetMetrics: [HTTP Request] sending " + text);
        // Holds its own pointer to the report, which may have left the queue by the time of the
        // answer. It looks up the current session, because ContinueSession may have replaced it.
        // It has to run after this loop, as it changes the deque that the loop walks through.
        auto answered = [one](const Harrowen::SecureNetworking::Response* response) {
            HttpRequestController& httpControl = currentSession->shared->httpControl;
            // Compares pointers, not contents. Nothing is erased if the report was dropped or
            // EndRequests has replaced its entry; adding it again would then bring back a refused
            // report or duplicate a queued one.
            const bool isWanted = std::erase(httpControl.netMetricsEvents, one) > 0;
            if (response && response->IsSuccess()) return Engine::Log(Engine::LogLevel::Info, "NetMetrics: Event sent");
            Engine::Log(Engine::LogLevel::Warning,
                        response ? Engine::Format("NetMetrics: {0}: {1}", response->statusCode, response->DataAsText())
                                 : "NetMetrics: no response");
            // The new entry goes to the back and waits for the next SendRequest; a failure doesn't
            // cause an immediate retry.
            if (isWanted) httpControl.Add(one->event, one->url, one->attempts + 1);
        };
        Harrowen::SecureNetworking::Post(url, path, login, password, std::move(text), std::move(answered));
    }
}

void HttpRequestController::EndRequests() {
    // Takes the old deque away first, because Add appends to the member. The new entries aren't
    // marked as being sent, so the next SendRequest can post them. With 3 failures so far, an open
    // request reaches 4 and is dropped, while a report that was only waiting keeps 3 and stays.
    for (const auto& one : std::exchange(netMetricsEvents, {})) {
        Add(one->event, one->url, one->attempts + int(one->isBeingSent));
    }
}

// The reporter

void NetMetricsReporter::SetService(std::string url) {
    *otherService = std::move(url);
}

void NetMetricsReporter::ContinueSession(std::shared_ptr<NetMetricsSession>& kept) {
    // Both pointers end up sharing one session, so reports added later are also in kept. Reports
    // queued in a replaced session aren't taken over, so call this before the first report.
    if (!kept) kept = currentSession->shared;
    currentSession->shared = kept;
    kept->httpControl.EndRequests();
}

void NetMetricsReporter::OnCreate() {
    countryId = Region::Id();
    SendWaiting();
}

void NetMetricsReporter::SendData() {
    // Reading the count resets it to 0 in NetMetricsQV, so it is read once and passed to both.
    const float disconnectionTime = collector->DisconnectionTime();
    SendHTTPRequest(disconnectionTime);
    NotifyListeners(disconnectionTime);
    collector->ClearData();
}

void NetMetricsReporter::SendHTTPRequest(float disconnectionTime) {
    const auto &pings = collector->pings, &jitters = collector->jitters, &losses = collector->packetLosses;
    const std::string now = TimeNow();
    const auto& session = currentSession->shared;
    // The initializers have to follow the order of the members. Country and country code get the
    // same region id. The casts cut the lowest and highest values to whole numbers, so 41.7
    // becomes 41; means and medians keep their fractions.
    session->httpControl.Add({.time = now,
                              .language = LanguageName(),
                              .country = countryId,
                              .countryCode = countryId,
                              .deviceModel = DeviceInfo::Model(),
                              .version = BuildInfo::AppVersion(),
                              .serverRegion = collector->serverRegion,
                              .tag = collector->tag,
                              .activationDate = now,
                              .gameID = NetMetricsData::Data().gameID,
                              .sessionID = session->uuid,
                              .room = Engine::ToLower(NameOf(collector->room)),
                              .pingMean = pings.Mean(),
                              .pingMedian = pings.Median(),
                              .pingMin = int(pings.Min()),
                              .pingMax = int(pings.Max()),
                              .jitterMean = jitters.Mean(),
                              .jitterMedian = jitters.Median(),
                              .jitterMin = int(jitters.Min()),
                              .jitterMax = int(jitters.Max()),
                              .packetLossMean = losses.Mean(),
                              .packetLossMedian = losses.Median(),
                              .packetLossMin = int(losses.Min()),
                              .packetLossMax = int(losses.Max()),
                              .disconnectionTime = double(disconnectionTime),
                              .rollBacks = collector->rollBacks},
                             ServiceUrl(), 0);
    SendWaiting();
}

void NetMetricsReporter::NotifyListeners(float disconnectionTime) {
    AnalyticsParameters parameters;
    auto add = [&](const std::string& name, const Engine::FormatValue& value) { parameters[name] = value.ToString(); };
    auto addAll = [&](const std::string& name, const NetMetricsSortedList& list) {
        add(name + "_mean", list.Mean());
        add(name + "_median", list.Median());
        add(name + "_max", list.Max());
        add(name + "_min", list.Min());
    };
    add("time", TimeNow());
    add("game_id", NetMetricsData::Data().gameID);
    // Gives ping_mean, ping_median, ping_max and ping_min. Unlike in the server's report, the
    // extremes aren't cut to whole numbers.
    addAll("ping", collector->pings);
    addAll("jitter", collector->jitters);
    addAll("packet_loss", collector->packetLosses);
    add("disconnection_rate", disconnectionTime);
    add("rollbacks", collector->rollBacks);
    add("version", BuildInfo::AppVersion());
    add("country", countryId);
    add("server_region", collector->serverRegion);
    add("tag", collector->tag);
    add("room", NameOf(collector->room));
    listeners.Invoke("NetMetrics", parameters, false);
}

}  // namespace Dravo
