/*
 * Collects the analytics events between two recorded frames under a lock, and hands them over as
 * one JSON text. A second event of the same name before the next RecordData() also removes the
 * first, and the name stays ignored until StartRecording() clears the list.
 */
#include "platform/services/playtest/recording/AnalyticsRecorder.h"

namespace Harrowen::Platform::Playtest {

void AnalyticsRecorder::StartRecording(const ExperimentMetadata&) {
    {
        const std::lock_guard guard(lock);
        events.clear();
        ignoredEvents.clear();
    }
    // Registers only after clearing, so that no event of the new recording is erased.
    analytics->AddLogger(*this);
}

void AnalyticsRecorder::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool) {
    const std::lock_guard guard(lock);
    if (ignoredEvents.contains(eventId)) return;
    if (events.contains(eventId)) {
        events.erase(eventId);
        ignoredEvents.insert(eventId);
    } else {
        events[eventId] = parameters;
    }
}

DataPayload AnalyticsRecorder::RecordData() {
    const std::lock_guard guard(lock);
    text.clear();
    if (!events.empty()) {
        text = Engine::ToJsonText(events);
        events.clear();
    }
    return {"quarn_events", text};
}

}  // namespace Harrowen::Platform::Playtest
