#pragma once

#include <deque>
#include <filesystem>

#include "engine/world/Task.h"
#include "platform/api/IAnalytics.h"
#include "platform/core/playerconsent/PlatformPlayerConsent.h"

namespace Harrowen::Platform {

/// Sends events to an analytics server in batches, once the player has consented. Until then, and while the server
/// can't be reached, events are kept in a file and sent later, even in later runs of the game. If the game crashes,
/// only the events of the last seconds are lost. If there are too many, the oldest are dropped.
class EventPoster final : public IAnalyticsLogger, public Engine::Object {
public:
    using Consent = std::function<DataCollectionConsentStatus()>;
    /// Returns null if the address is empty. Also returns null and logs a warning if it doesn't begin with https,
    /// unless it leads to this machine: events contain a lot about the player. `consent` is called before each use of
    /// data.
    static std::unique_ptr<EventPoster> To(const std::string& host, Consent consent);
    ~EventPoster() override;

    /// Events are sent whenever this many are waiting, and every UploadInterval seconds. 0 disables the limit.
    int64_t EventThreshold = 30, UploadInterval = 30;
    /// Starts to send events. The texts identify the game and this installation of it.
    void Start(std::string appKey, std::string installation);

    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;
    /// Sets a value that is sent with every later event.
    void SetHeader(const std::string& key, const std::string& value) { header[key] = value; }
    /// Sends the waiting events now.
    void Upload() { Post(); }

private:
    EventPoster(const std::string& host, Consent consent);
    bool MayCollect() const { return consent() != DataCollectionConsentStatus::Denied; }
    bool MaySend() const {
        const DataCollectionConsentStatus status = consent();
        return status == DataCollectionConsentStatus::Granted || status == DataCollectionConsentStatus::NotApplicable;
    }
    /// Sends the waiting events regularly, and less often while the server can't be reached.
    Engine::Task<> PostAgainAndAgain();
    /// Sends events until fewer than the threshold are waiting. Returns false if the server didn't accept them, so that
    /// the next attempt can wait.
    Engine::Task<bool> Post();
    Engine::Task<bool> PostBundle();
    bool IsFull() const { return EventThreshold > 0 && int64_t(waiting.size()) >= EventThreshold; }
    /// Saves new events after a few seconds. Events that come meanwhile are saved with them.
    Engine::Task<> KeepSoon();
    /// Saves the waiting events. Only appends to the file if there are new ones, but none was removed.
    void Keep();
    /// Removes the oldest events.
    void Drop(size_t count);

    const std::string url;
    const Consent consent;
    const std::filesystem::path file;
    std::string appKey, installation;
    AnalyticsParameters header;
    /// Events as JSON, oldest first.
    std::deque<std::string> waiting;
    /// Number of waiting events that are in the file. Empty if the file doesn't exist or contains others, too.
    std::optional<size_t> kept;
    bool isPosting = false, willKeep = false;
    /// True if the log already says that the server can't be reached.
    bool hasWarned = false;
    Engine::Subscription paused;
};

}  // namespace Harrowen::Platform
