#include "platform/services/playtest/recording/AnalyticsRecorder.h"

namespace Harrowen::Platform::Playtest {

void AnalyticsRecorder::StartRecording(const ExperimentMetadata&) {
    events.clear();
    ignoredEvents.clear();
    analytics->AddLogger(*this);
}

void AnalyticsRecorder::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool) {
    if (ignoredEvents.contains(eventId)) return;
    if (events.contains(eventId)) {
        events.erase(eventId);
        ignoredEvents.insert(eventId);
    } else {
        events[eventId] = parameters;
    }
}

DataPayload AnalyticsRecorder::RecordData() {
    text.clear();
    if (!events.empty()) {
        text = Engine::ToJsonText(events);
        events.clear();
    }
    return {"quarn_events", text};
}

}  // namespace Harrowen::Platform::Playtest
