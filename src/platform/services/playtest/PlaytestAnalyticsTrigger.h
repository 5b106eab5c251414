#pragma once

#include <mutex>

#include "engine/base/Event.h"
#include "platform/services/playtest/ExperimentRecords.h"

namespace Engine {
class World;
}

namespace Harrowen::Platform::Playtest {

/// Watches all analytics events for those that start, stop or abort an experiment. Only one experiment runs at a time.
/// LogEvent may be called on any thread. The events below are raised on the main thread, in the next frame.
class PlaytestAnalyticsTrigger final : public IAnalyticsLogger {
public:
    explicit PlaytestAnalyticsTrigger(std::shared_ptr<IAnalytics> analytics);
    ~PlaytestAnalyticsTrigger() override;

    /// The last argument is the name of the analytics event.
    Engine::Event<const RawActiveExperiment&, const std::string&> OnTriggered;
    Engine::Event<const std::string&> OnAborted, OnStopped;

    /// Replaces the list of experiments. A running experiment continues.
    void AddExperiments(std::vector<RawActiveExperiment> value);
    /// Lets another experiment start.
    void ClearOngoingExperiment();

    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;

private:
    bool EndsOngoing(RawActiveExperiment::EventRules RawActiveExperiment::* rules, const std::string& eventId,
                     const AnalyticsParameters& parameters) const;
    void InNextFrame(std::function<void()> action) const;
    void End(const Engine::Event<const std::string&>& event, const std::string& eventId);

    const std::shared_ptr<IAnalytics> analytics;
    Engine::World& world;
    /// Guards the experiments and the id of the running one. Never held while an event is raised.
    std::mutex lock;
    std::vector<RawActiveExperiment> experiments;
    /// Id of the running experiment. Empty if there is none.
    std::string ongoingExperiment;
    const std::shared_ptr<const void> life = std::make_shared<char>();
};

}  // namespace Harrowen::Platform::Playtest
