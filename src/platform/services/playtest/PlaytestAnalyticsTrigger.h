#pragma once

#include "engine/base/Event.h"
#include "platform/services/playtest/ExperimentRecords.h"

namespace Harrowen::Platform::Playtest {

/// Watches all analytics events for those that start, stop or abort an experiment, one at a time. It tells so in the
/// next frame.
class PlaytestAnalyticsTrigger final : public IAnalyticsLogger {
public:
    explicit PlaytestAnalyticsTrigger(std::shared_ptr<IAnalytics> analytics);
    ~PlaytestAnalyticsTrigger() override;

    /// With the name of the event that did it.
    Engine::Event<const RawActiveExperiment&, const std::string&> OnTriggered;
    Engine::Event<const std::string&> OnAborted, OnStopped;

    /// In place of those it knew. The running one goes on.
    void AddExperiments(std::vector<RawActiveExperiment> value) { experiments = std::move(value); }
    /// The next one may start.
    void ClearOngoingExperiment() { ongoingExperiment.clear(); }

    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;

private:
    bool EndsOngoing(RawActiveExperiment::EventRules RawActiveExperiment::*rules, const std::string& eventId,
                     const AnalyticsParameters& parameters) const;
    void InNextFrame(std::function<void()> action) const;
    void End(const Engine::Event<const std::string&>& event, const std::string& eventId);

    const std::shared_ptr<IAnalytics> analytics;
    std::vector<RawActiveExperiment> experiments;
    /// Its id; empty when there is none.
    std::string ongoingExperiment;
    const std::shared_ptr<const void> life = std::make_shared<char>();
};

}  // namespace Harrowen::Platform::Playtest
