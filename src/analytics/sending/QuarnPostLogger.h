#pragma once

#include <deque>
#include <filesystem>

#include "analytics/sending/Quarn.h"
#include "engine/world/Task.h"

namespace Dravo {

/// Sends events to an analytics server in batches, once the player has consented. Until then, and while the server
/// can't be reached, events are kept in a file and sent later, even in later runs of the game. If there are too many,
/// the oldest are dropped.
class QuarnPostLogger final : public QuarnConsoleLogger, public Engine::Object {
public:
    /// Takes the server's address, such as "https://analytics.example.com".
    explicit QuarnPostLogger(const std::string& host);
    ~QuarnPostLogger() override;

    /// Starts to send events: whenever eventThreshold events are waiting, and every uploadInterval seconds.
    void Initialize(const std::string& appKey, int64_t eventThreshold, int64_t uploadInterval,
                    bool isDebugBuild) override;
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;
    void SetHeaderModifier(const std::string& key, const std::string& value) override;
    void TriggerAllEventsUpload() override;

private:
    /// Sends the waiting events regularly, and less often while the server can't be reached.
    Engine::Task<> PostAgainAndAgain();
    /// Sends events until fewer than the threshold are waiting. Returns false if the server didn't accept them, so that
    /// the next attempt can wait.
    Engine::Task<bool> Post();
    Engine::Task<bool> PostBundle();
    bool IsFull() const { return EventCountThreshold > 0 && int64_t(waiting.size()) >= EventCountThreshold; }
    /// Writes the waiting events to the file.
    void Keep() const;
    /// Removes the oldest events.
    void Drop(size_t count);

    const std::string url;
    const std::filesystem::path file;
    std::string appKey;
    AnalyticsParameters header;
    /// Events as JSON, oldest first.
    std::deque<std::string> waiting;
    mutable bool isChanged = false;
    bool isPosting = false;
    Engine::Subscription paused;
};

}  // namespace Dravo
