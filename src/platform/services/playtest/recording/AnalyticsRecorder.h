#pragma once

#include <mutex>
#include <set>

#include "platform/services/playtest/recording/IDataRecorder.h"

namespace Harrowen::Platform::Playtest {

/// Records the analytics events since the last recorded frame. If an event occurs twice between two frames, it is too
/// frequent to be useful, and the rest of the recording omits all events of that name.
class AnalyticsRecorder final : public IDataRecorder, private IAnalyticsLogger {
public:
    explicit AnalyticsRecorder(std::shared_ptr<IAnalytics> analytics) : analytics(std::move(analytics)) {}
    ~AnalyticsRecorder() override { analytics->RemoveLogger(*this); }

    void StartRecording(const ExperimentMetadata& metadata) override;
    void StopRecording(ExperimentResult) override { analytics->RemoveLogger(*this); }
    DataPayload RecordData() override;

private:
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;

    const std::shared_ptr<IAnalytics> analytics;
    /// Guards the events and the ignored ones, because the game may send events on any thread.
    std::mutex lock;
    Engine::OrderedMap<std::string, AnalyticsParameters> events;
    std::set<std::string> ignoredEvents;
    std::string text;
};

}  // namespace Harrowen::Platform::Playtest
