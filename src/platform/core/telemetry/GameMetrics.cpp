/*
 * Turns durations and counts from the game into histograms and counters of the PlatformMetrics
 * that Prepare attaches and Release detaches. Running measurements, options and the session start
 * are kept in one state per world, apart from the platform, so they outlast the change from one
 * PlatformMetrics to the next. Startup times wait in a list until metrics are both attached and
 * enabled. Other values that are completed while nothing is attached are dropped.
 */
#include "platform/core/telemetry/GameMetrics.h"

#include "engine/base/ExceptionHook.h"
#include "engine/base/TypeName.h"

namespace Harrowen::Platform {
namespace {

struct TrackedTime {
    double start = 0;
    MetricTags tags;
};

struct GameMetricsState {
    PlatformMetrics* metrics = nullptr;
    std::optional<PlatformLogger> logger;
    GameMetricsOptions options;
    // Start times by metric name, so one name can have only one measurement running at a time.
    Engine::OrderedMap<std::string, TrackedTime> running;
    std::optional<double> sessionStart;
    /// Durations measured during startup, as metric names and seconds, until they can be sent.
    std::vector<std::pair<const char*, double>> startTimes;
    Engine::Subscription firstSceneLoaded;
};
const Engine::WorldLocal<GameMetricsState> gameMetrics;

double SecondsOfThisRun() {
    return Engine::World::Current().Time().RealSinceStart();
}

void ObserveSeconds(double seconds, const std::string& name, const MetricTags& tags) {
    if (!gameMetrics->metrics) return;
    // Seconds become milliseconds to match the unit: 1.5 is observed as 1500. The unit also ends
    // up in the exported name, such as "harrowen.game.matchmaking_time_ms".
    gameMetrics->metrics->CreateHistogram("harrowen.game." + name, "", "ms")->Observe(seconds * 1000, tags);
}
void ObserveSince(double start, const std::string& name, const MetricTags& tags) {
    ObserveSeconds(SecondsOfThisRun() - start, name, tags);
}

/// Runs the action. Logs exceptions, except before the first Prepare().
template <class Action>
void Measure(const std::string& attempt, Action action) {
    try {
        action();
    } catch (const std::exception& error) {
        if (!gameMetrics->logger) return;
        gameMetrics->logger->LogError("Failed to " + attempt + ": " + Engine::ExceptionText(error));
    }
}

void Count(const std::string& attempt, const std::string& name, const MetricTags& tags) {
    if (!gameMetrics->options.Enabled || !gameMetrics->metrics) return;
    Measure(attempt, [&] { gameMetrics->metrics->CreateCounter("harrowen.game." + name)->Add(1, tags); });
}

/// May run on a worker thread.
void CountException() {
    // The state belongs to the main thread, so the count is posted to the world instead of being
    // made here. Without a current world the exception isn't counted.
    if (Engine::World* world = Engine::World::CurrentOrNull()) {
        world->Post([] { Count("increment unhandled exception metrics", "exception_count", {}); });
    }
}

void SendStartTimes() {
    if (!gameMetrics->options.Enabled || !gameMetrics->metrics) return;
    Measure("update platform managed metrics", [] {
        // The exchange empties the list before anything is sent, so each startup time is sent at
        // most once, even if sending one fails.
        for (auto& [name, seconds] : std::exchange(gameMetrics->startTimes, {})) ObserveSeconds(seconds, name, {});
    });
}

const char* NameOfMetric(GameManagedMetric metric) {
    switch (metric) {
        case GameManagedMetric::ColdLoadingTime:
            return "loading_time_cold";
        case GameManagedMetric::HotLoadingTime:
            return "loading_time_hot";
        case GameManagedMetric::MatchmakingTime:
            return "matchmaking_time";
    }
    throw std::out_of_range("GameManagedMetric");
}

}  // namespace

void GameMetrics::Prepare(PlatformMetrics& metrics, const PlatformLogger& logger, GameMetricsOptions options) {
    // Metrics and logger must be in place before the options are applied, because that step
    // already sends the waiting startup times.
    gameMetrics->metrics = &metrics;
    gameMetrics->logger = logger.Extend("[Telemetry] [Game Metrics]");
    UpdateMetricsOptions(options);
}

void GameMetrics::UpdateMetricsOptions(GameMetricsOptions options) {
    gameMetrics->options = options;
    // Measurements that are still running are discarded. Ending one of them after metrics are
    // enabled again logs that it has not started.
    if (!options.Enabled) gameMetrics->running = {};
    if (options.Enabled) Engine::AddExceptionHook(CountException);
    StartTrackingSessionTime();
    SendStartTimes();
}

void GameMetrics::TrackFirstScene() {
    const double begin = SecondsOfThisRun();
    gameMetrics->startTimes = {{"splash_screen_time", begin}};
    // If metrics aren't ready when the scene loads, both times stay in the list for the next
    // UpdateMetricsOptions. The handler ends its own subscription, so later scenes add nothing.
    gameMetrics->firstSceneLoaded = Engine::World::Current().GetScenes().OnLoaded.Subscribe([begin](Engine::Scene&) {
        gameMetrics->startTimes.emplace_back("first_scene_loading_time", SecondsOfThisRun() - begin);
        SendStartTimes();
        gameMetrics->firstSceneLoaded.Reset();
    });
}

void GameMetrics::Release(const PlatformMetrics& metrics) {
    // The comparison matters when a new platform calls Prepare before the old one calls Release:
    // the old one must not detach its successor.
    if (gameMetrics->metrics == &metrics) gameMetrics->metrics = nullptr;
}

void GameMetrics::StartTracking(GameManagedMetric metric) {
    StartTracking(NameOfMetric(metric));
}
void GameMetrics::EndTracking(GameManagedMetric metric) {
    EndTracking(NameOfMetric(metric));
}

void GameMetrics::StartTracking(const std::string& name, const MetricTags& tags) {
    if (!gameMetrics->options.Enabled) return;
    Measure("start tracking metric " + name, [&] {
        if (gameMetrics->running.contains(name)) {
            // Measure catches and logs this. The first start time stays in place and the second
            // call has no effect.
            throw std::logic_error("Metric " + name + " has already started tracking");
        }
        gameMetrics->running[name] = {SecondsOfThisRun(), tags};
    });
}

void GameMetrics::EndTracking(const std::string& name, const MetricTags& tags) {
    if (!gameMetrics->options.Enabled) return;
    Measure("end tracking metric " + name, [&] {
        const TrackedTime* found = gameMetrics->running.Find(name);
        if (!found) throw std::logic_error("Metric " + name + " has not started tracking");
        // A copy, because found points into the map and the entry is erased on the next line.
        const TrackedTime time = *found;
        gameMetrics->running.erase(name);
        MetricTags all = tags;
        for (const auto& [key, value] : time.tags) {
            // Start tags {mode: ranked, map: north} and end tags {mode: casual} give {mode:
            // casual, map: north}.
            if (!all.contains(key)) all[key] = value;
        }
        ObserveSince(time.start, name, all);
    });
}

void GameMetrics::IncrementOccurence(const std::string& name, const MetricTags& tags) {
    Count("increment metric " + name, name, tags);
}

void GameMetrics::StartTrackingSessionTime() {
    if (!gameMetrics->sessionStart) gameMetrics->sessionStart = SecondsOfThisRun();
}

void GameMetrics::EndTrackingSessionTime() {
    // Clearing the start makes a second call do nothing. Unlike the other measurements, this one
    // doesn't ask whether the options are enabled.
    const std::optional<double> start = std::exchange(gameMetrics->sessionStart, std::nullopt);
    if (start) Measure("observe session time metric", [&] { ObserveSince(*start, "session_time", {}); });
}

}  // namespace Harrowen::Platform
