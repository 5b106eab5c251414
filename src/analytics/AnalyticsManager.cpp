/*
 * Holds the session's state and is the way by which events reach the analytics library. An event
 * first passes the check of the remote configuration and the library's own switch. LogEvent then
 * fills in default parameters, while catalog messages are sent as they are.
 */
#include "analytics/AnalyticsManager.h"

#include "analytics/AnalyticsFacts.h"
#include "core/performance/Tessal.h"
#include "core/preferences/Settings.h"
#include "core/quality/QualitySystem.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/AnalyticsEventsData.h"
#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "libs/clock/AppDateTime.h"
#include "libs/logging/Logger.h"
#include "protocol/Message.h"
#include "protocol/account_match/split_server.pb.h"
#include "protocol/platform/analytics/tracking_summary.pb.h"

namespace Stratolance {
namespace {

struct AnalyticsState {
    std::string sessionId = Engine::NewUuid();
    Engine::Ref<IAnalyticsFacts> facts;
    // Null until Setup. It isn't owned, so the configuration must stay alive as long as events are
    // sent.
    const RemoteConfigCollection* configs = nullptr;
};
const Engine::WorldLocal<AnalyticsState> analyticsState;

// Without a configuration no event is switched off by name, and only the library's switch decides.
bool IsAnalyticsEventEnabled(std::string_view name) {
    bool switchedOff = analyticsState->configs && !analyticsState->configs->AnalyticsEvents().IsEventEnabled(name);
    return !switchedOff && Dravo::Analytics::IsEnabled();
}

}  // namespace

void AnalyticsManager::Setup(IAnalyticsFacts& facts, const RemoteConfigCollection& configs) {
    analyticsState->facts = &facts;
    analyticsState->configs = &configs;
}

const std::string& AnalyticsManager::SessionId() {
    return analyticsState->sessionId;
}

// On the first start keptId is empty and receives the current id, say "A". After a restart the
// state has a new id "B", but keptId still holds "A", which replaces it.
void AnalyticsManager::ContinueSession(std::string& keptId) {
    if (keptId.empty()) keptId = analyticsState->sessionId;
    analyticsState->sessionId = keptId;
}

IAnalyticsFacts* AnalyticsManager::Facts() {
    return analyticsState->facts.Get();
}

void AnalyticsManager::LogEvent(const std::string& eventId, Dravo::AnalyticsParameters parameters, bool oneTime) {
    constexpr size_t Limit = 49;
    if (!IsAnalyticsEventEnabled(eventId)) return;
    auto addDefault = [&](const char* key, std::string value) {
        // A value that the caller has set under the same name wins over the default.
        if (!parameters.contains(key)) parameters[key] = std::move(value);
    };
    if (const IAnalyticsFacts* facts = Facts()) {
        const protos::SplitServer* server = facts->Player().Server();
        addDefault("PlayerId", facts->PlayerId());
        // A player without a server is reported with the id 0.
        addDefault("ServerId", std::to_string(server ? server->id() : 0));
    }
    addDefault("UTCTimestampMs", std::to_string(DateTimeExtensions::ToMillis(AppDateTime::UtcNow())));
    // The defaults count too: 47 parameters of the caller and the three added above make 50, which
    // logs the error. The event is sent nevertheless.
    if (parameters.size() > Limit) {
        Logger::LogError(Engine::Format(
            "Analytic event named '{0}' has {1} parameters which exceeds the limit on Android. Parameters will be "
            "missing!",
            eventId, parameters.size()));
    }
    Dravo::Analytics::SendEvent(eventId, parameters, oneTime);
}

void AnalyticsManager::LogCatalogEvent(const google::protobuf::Message& message) {
    if (IsAnalyticsEventEnabled(message.GetTypeName())) Dravo::Analytics::SendEvent(message);
}

void AnalyticsManager::ReportPerformance() {
    if (!Tessal::IsConfigured()) return;
    const int level = Settings::GraphicsLevel.Get();
    // True if either the graphics level or the frame rate differs from what the device would get
    // by default.
    const bool isChosen = level != int(QualitySystem::DeviceQualityLevel()) ||
                          Settings::TargetFramerate != QualitySystem::DeviceFramerate();
    catalog::technicalperformance::TrackingSummary event;
    for (auto& [key, value] : Tessal::GetQuarnFormattedData()) Protocol::Set(*event.mutable_markers(), key, value);
    for (auto& [key, value] :
         Tessal::GetQuarnFormattedMetadata(isChosen, level < 0 ? std::string() : std::to_string(level),
                                           std::to_string(Settings::TargetFramerate.Get()))) {
        Protocol::Set(*event.mutable_metadata(), key, value);
    }
    if (event.markers_size() > 0) LogCatalogEvent(event);
    // Clears the data even if there were no markers or the event is switched off, so the next
    // report covers only what is measured from here on.
    Tessal::ClearData(true);
}

}  // namespace Stratolance
