#include "platform/services/playtest/PlaytestAnalyticsTrigger.h"

#include <algorithm>

#include "engine/world/World.h"

namespace Harrowen::Platform::Playtest {
namespace {

/// Returns whether the event matches one of the rules. A rule without conditions matches every event of its name.
bool Matches(const RawActiveExperiment::EventRules& rules, const std::string& eventId,
             const AnalyticsParameters& parameters) {
    const AnalyticsParameters* wanted = rules.Find(eventId);
    return wanted && std::ranges::all_of(*wanted, [&](const auto& condition) {
               const std::string* value = parameters.Find(condition.first);
               return value && *value == condition.second;
           });
}

}  // namespace

PlaytestAnalyticsTrigger::PlaytestAnalyticsTrigger(std::shared_ptr<IAnalytics> given)
    : analytics(std::move(given)), world(Engine::World::Current()) {
    analytics->AddLogger(*this);
}

PlaytestAnalyticsTrigger::~PlaytestAnalyticsTrigger() {
    analytics->RemoveLogger(*this);
}

void PlaytestAnalyticsTrigger::AddExperiments(std::vector<RawActiveExperiment> value) {
    const std::lock_guard guard(lock);
    experiments = std::move(value);
}

void PlaytestAnalyticsTrigger::ClearOngoingExperiment() {
    const std::lock_guard guard(lock);
    ongoingExperiment.clear();
}

void PlaytestAnalyticsTrigger::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool) {
    const std::lock_guard guard(lock);
    if (!ongoingExperiment.empty()) {
        if (EndsOngoing(&RawActiveExperiment::Aborters, eventId, parameters)) {
            InNextFrame([this, eventId] { End(OnAborted, eventId); });
        }
        if (EndsOngoing(&RawActiveExperiment::Stoppers, eventId, parameters)) {
            InNextFrame([this, eventId] { End(OnStopped, eventId); });
        }
        return;
    }
    const auto started = std::ranges::find_if(experiments, [&](const RawActiveExperiment& experiment) {
        return !experiment.Id.empty() && Matches(experiment.Triggers, eventId, parameters);
    });
    if (started == experiments.end()) return;
    InNextFrame([this, experiment = *started, eventId] {
        {
            const std::lock_guard guard(lock);
            if (!ongoingExperiment.empty()) return;  // an earlier event of the same frame has started another one
            ongoingExperiment = experiment.Id;
        }
        OnTriggered(experiment, eventId);
    });
}

bool PlaytestAnalyticsTrigger::EndsOngoing(RawActiveExperiment::EventRules RawActiveExperiment::* rules,
                                           const std::string& eventId, const AnalyticsParameters& parameters) const {
    return std::ranges::any_of(experiments, [&](const RawActiveExperiment& experiment) {
        return experiment.Id == ongoingExperiment && Matches(experiment.*rules, eventId, parameters);
    });
}

void PlaytestAnalyticsTrigger::End(const Engine::Event<const std::string&>& event, const std::string& eventId) {
    ClearOngoingExperiment();
    event(eventId);
}

void PlaytestAnalyticsTrigger::InNextFrame(std::function<void()> action) const {
    world.Post([life = std::weak_ptr(life), action = std::move(action)] {
        if (!life.expired()) action();
    });
}

}  // namespace Harrowen::Platform::Playtest
