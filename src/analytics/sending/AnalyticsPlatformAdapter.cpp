#include "analytics/sending/AnalyticsPlatformAdapter.h"

#include "engine/device/Device.h"
#include "libs/analytics/Delivery.h"

namespace Dravo {
namespace {

/// Calls a function with the game's analytics. Does nothing if they are already destroyed because the game is ending.
template <class Call>
void WithAnalytics(Call call) {
    if (AnalyticsImpl::IsValid()) call(*AnalyticsImpl::Instance());
}

}  // namespace

AnalyticsPlatformAdapter::AnalyticsPlatformAdapter() {
    Engine::Device::Current().Call("AnalyticsAdapterWrapper", "AdaptNativeAnalytics");
}

AnalyticsPlatformAdapter::~AnalyticsPlatformAdapter() {
    Engine::Log(Engine::LogLevel::Info, "[AnalyticsPlatformAdapter] Cannot dispose of legacy Analytics instance.");
    if (!platformLoggers.empty()) WithAnalytics([this](AnalyticsImpl& analytics) { analytics.RemoveLogger(*this); });
}

void AnalyticsPlatformAdapter::SendEvent(const std::string& eventId, const AnalyticsParameters& parameters,
                                         bool oneTime) {
    Analytics::SendEvent(eventId, parameters, oneTime);
}
void AnalyticsPlatformAdapter::SendMessage(const google::protobuf::Message& message, bool oneTime) {
    Analytics::SendEvent(message, oneTime);
}
void AnalyticsPlatformAdapter::AddTrackingConsentListener(std::function<void(bool granted)> listener) {
    Analytics::AddTrackingConsentListener(std::move(listener));
}
void AnalyticsPlatformAdapter::SetIdentifier(const std::string& key, const std::string& value) {
    WithAnalytics([&](AnalyticsImpl& analytics) { analytics.SetHeaderModifier(key, value); });
}
void AnalyticsPlatformAdapter::TriggerAllEventsUpload() {
    WithAnalytics([](AnalyticsImpl& analytics) { analytics.TriggerAllEventsUpload(); });
}

void AnalyticsPlatformAdapter::AddLogger(Harrowen::Platform::IAnalyticsLogger& logger) {
    // The game's analytics accept only one logger of each class. So this object registers itself and passes events on
    // to all loggers of the platform.
    if (platformLoggers.empty()) WithAnalytics([this](AnalyticsImpl& analytics) { analytics.AddLogger(*this); });
    platformLoggers.push_back(&logger);
}
void AnalyticsPlatformAdapter::RemoveLogger(Harrowen::Platform::IAnalyticsLogger& logger) {
    if (!std::erase(platformLoggers, &logger) || !platformLoggers.empty()) return;
    WithAnalytics([this](AnalyticsImpl& analytics) { analytics.RemoveLogger(*this); });
}

void AnalyticsPlatformAdapter::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters,
                                        bool oneTime) {
    DeliverEvent(platformLoggers, eventId, parameters, oneTime);
}

}  // namespace Dravo
