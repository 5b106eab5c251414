#pragma once

#include <deque>
#include <filesystem>

#include "analytics/sending/Quarn.h"
#include "engine/world/Task.h"

namespace Dravo {

/// Keeps events in a file of the data folder until the player has agreed that they are sent, and posts them to the
/// maker's service in bundles. What the service doesn't take now goes out later, also in later runs; of too many the
/// oldest are lost.
class QuarnPostLogger final : public QuarnConsoleLogger, public Engine::Object {
public:
    /// The service's address, such as "https://analytics.example.com".
    explicit QuarnPostLogger(const std::string& host);
    ~QuarnPostLogger() override;

    /// Posts when so many events wait, or after so many seconds.
    void Initialize(const std::string& appKey, int64_t eventThreshold, int64_t uploadInterval,
                    bool isDebugBuild) override;
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;
    void SetHeaderModifier(const std::string& key, const std::string& value) override;
    void TriggerAllEventsUpload() override;

private:
    Engine::Task<> PostAgainAndAgain();
    /// Until few wait. False when the service should be left alone for a while.
    Engine::Task<bool> Post();
    Engine::Task<bool> PostBundle();
    bool IsFull() const { return EventCountThreshold > 0 && int64_t(waiting.size()) >= EventCountThreshold; }
    void Keep() const;
    void Drop(size_t count);

    const std::string url;
    const std::filesystem::path file;
    std::string appKey;
    AnalyticsParameters header;
    /// Each as JSON, the oldest first.
    std::deque<std::string> waiting;
    mutable bool isChanged = false;
    bool isPosting = false;
    Engine::Subscription paused;
};

}  // namespace Dravo
