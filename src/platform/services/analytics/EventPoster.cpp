/*
 * Queues events as JSON texts, mirrors the queue to a file and posts it in bundles from the oldest
 * end. LogEvent appends to the queue, PostBundle sends its front, and Drop removes events once the
 * server has answered. Keep writes the file, using the count of events that are already in it to
 * decide between appending and replacing. Start must be called to set the ids that go into each
 * request and to begin the regular uploads. Collecting stops only if consent is denied, while
 * sending needs it to be granted or not applicable.
 */
#include "platform/services/analytics/EventPoster.h"

#include <algorithm>
#include <fstream>

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/base/Uuid.h"
#include "engine/net/WebAddress.h"
#include "engine/net/WebRequest.h"
#include "engine/world/World.h"

namespace Harrowen::Platform {
namespace {

constexpr size_t MostWaiting = 5000, LongestBundle = 500, LongestEvent = 16 << 10;
constexpr int LongestPause = 15 * 60;  // seconds
constexpr const char* OnceKey = "Dravo.Analytics.Once.";

}  // namespace

std::unique_ptr<EventPoster> EventPoster::To(const std::string& host, Consent consent) {
    if (host.empty()) return nullptr;
    if (Engine::KeepsSecrets(host)) {
        return std::unique_ptr<EventPoster>(new EventPoster(host, std::move(consent)));
    }
    Engine::Log(Engine::LogLevel::Warning, "AnalyticsHost must begin with https://");
    return nullptr;
}

EventPoster::EventPoster(const std::string& host, Consent given)
    : url(host + (host.ends_with('/') ? "events" : "/events")),
      consent(std::move(given)),
      file(Engine::World::Current().Options().data / "analytics_events.txt") {
    Engine::RemoveLink(file);
    const auto lines = Engine::ReadFile(file);
    for (std::string& line : Engine::Split(lines.value_or(""), "\n")) {
        // If the game or the machine crashed, the last line can be incomplete.
        if (Engine::Json::accept(line)) waiting.push_back(std::move(line));
    }
    // Without a final line break, an appended event would join the last line and make both
    // unreadable. The count then stays empty, so the next Keep replaces the file.
    if (lines && (lines->empty() || lines->ends_with('\n'))) kept = waiting.size();
    paused = Engine::World::Current().OnPause.Subscribe([this](bool isPaused) {
        if (isPaused) Keep();
    });
}

EventPoster::~EventPoster() {
    Keep();
}

void EventPoster::Start(std::string key, std::string id) {
    appKey = std::move(key);
    installation = std::move(id);
    PostAgainAndAgain();
}

void EventPoster::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) {
    // Comes before the one-time mark, so an event that was refused for lack of consent can still
    // be logged later.
    if (!MayCollect()) return;
    Engine::World& world = Engine::World::Current();
    if (oneTime) {
        if (world.GetPreferences().Has(OnceKey + eventId)) return;
        world.GetPreferences().SetInt(OnceKey + eventId, 1);
    }
    // If an answer is lost, the event is sent twice. The service recognises it by its id.
    std::string event = Engine::JsonText({{"id", Engine::NewUuid()},
                                          {"event", eventId},
                                          {"time", world.Time().UtcNow().ToUnixMilliseconds()},
                                          {"parameters", Engine::ToJson(parameters)},
                                          {"header", Engine::ToJson(header)}});
    if (event.size() > LongestEvent) return;
    waiting.push_back(std::move(event));
    KeepSoon();
    // Dropping 500 at once, from 5001 to 4501, makes room for a while. Dropping one per event
    // would force Keep to rewrite the whole file each time.
    if (waiting.size() > MostWaiting) Drop(MostWaiting / 10);
    // Tests for equality, so that a queue that grows while the server is unreachable doesn't cause
    // a new attempt with every event.
    if (EventThreshold > 0 && int64_t(waiting.size()) == EventThreshold) Post();
}

Engine::Task<> EventPoster::PostAgainAndAgain() {
    const int usual = std::max(int(UploadInterval), 1);
    // With an interval of 30, repeated failures lead to pauses of 30, 60, 120, 240, 480 and then
    // 900 seconds. A success returns to 30.
    for (int pause = usual;; pause = std::min(pause * 2, LongestPause)) {
        const auto posted = Post();  // sends at once, because a session may be short
        const bool isTaken = co_await posted;
        // Removes the sent events from the file, too. After a crash they would otherwise be sent
        // again.
        Keep();
        if (isTaken) pause = usual;
        co_await Engine::Delay(Engine::TimeSpan::FromSeconds(pause));
    }
}

Engine::Task<bool> EventPoster::Post() {
    if (!MayCollect()) Drop(waiting.size());
    // Having nothing to do counts as success, so the caller doesn't lengthen its pause. The flag
    // is tested last, so it is set only if this call really posts; two posts at a time would send
    // the same events.
    if (waiting.empty() || !MaySend() || std::exchange(isPosting, true)) co_return true;
    bool isTaken = true;
    do {
        isTaken = co_await PostBundle();
    } while (isTaken && IsFull() && MaySend());
    isPosting = false;
    co_return isTaken;
}

Engine::Task<bool> EventPoster::PostBundle() {
    // The queue must not be empty here, or the next line would read before its start. Post ensures
    // this.
    const size_t count = std::min(waiting.size(), LongestBundle);
    const std::string last = waiting[count - 1];
    std::string events;
    for (size_t i = 0; i < count; ++i) events += (i == 0 ? "" : ",") + waiting[i];
    Engine::WebRequest request{.url = url, .method = "POST", .headers = {{"Content-Type", "application/json"}}};
    request.body = R"({"appKey":)" + Engine::JsonText(appKey) + R"(,"installation":)" + Engine::JsonText(installation) +
                   R"(,"events":[)" + events + "]}";
    request.timeout = Engine::TimeSpan::FromSeconds(30);
    const Engine::WebResponse response = co_await request.Send();
    constexpr int BadRequest = 400, TooLarge = 413;
    // The same bundle would be refused again and block all later events, so it is dropped as if it
    // had been accepted. Other failures leave the queue as it is.
    const bool isRefused = response.status == BadRequest || response.status == TooLarge;
    if (isRefused) Engine::Log(Engine::LogLevel::Warning, "The analytics server refuses events: " + response.error);
    if (!response.Ok() && !isRefused) {
        if (!std::exchange(hasWarned, true)) {
            Engine::Log(Engine::LogLevel::Warning, "Can't send events to " + url + ": " + response.error);
        }
        co_return false;
    }
    hasWarned = false;
    // If the queue was full, some of these events may have been dropped meanwhile.
    const auto found = std::ranges::find(waiting, last);
    // Each event has its own id, so the text identifies it. If 500 were sent and the oldest 200
    // dropped meanwhile, the last one is now at index 299 and 300 are removed.
    if (found != waiting.end()) Drop(size_t(found - waiting.begin()) + 1);
    co_return true;
}

void EventPoster::Drop(size_t count) {
    if (count == 0) return;
    waiting.erase(waiting.begin(), waiting.begin() + ptrdiff_t(count));
    kept.reset();
}

Engine::Task<> EventPoster::KeepSoon() {
    constexpr double Seconds = 3;
    if (std::exchange(willKeep, true)) co_return;
    co_await Engine::Delay(Engine::TimeSpan::FromSeconds(Seconds));
    // Cleared before saving, so that the next event can schedule a new save.
    willKeep = false;
    Keep();
}

void EventPoster::Keep() {
    std::error_code none;
    const bool hasFile = std::filesystem::exists(file, none);
    if (!hasFile) kept.reset();  // somebody has deleted it
    // An empty count never equals the size, so a file with unknown content is always rewritten.
    if (hasFile ? kept == waiting.size() : waiting.empty()) return;
    std::string lines;
    // With 10 events in the file and 12 waiting, only the last two are collected. Without a count,
    // all are.
    for (size_t i = kept.value_or(0); i < waiting.size(); ++i) lines += waiting[i] + "\n";
    if (kept && std::ofstream(file, std::ios::app) << lines << std::flush) {
        kept = waiting.size();
        return;
    }
    // Repeats at most once, because the count is now empty and the second run skips appending.
    if (std::exchange(kept, std::nullopt)) return Keep();  // can't append, so the whole file is replaced
    try {
        Engine::ReplaceFile(file, lines, Engine::PrivateFile);
        kept = waiting.size();
    } catch (const std::system_error& error) {
        Engine::Log(Engine::LogLevel::Warning,
                    std::string("Can't save the events that wait to be sent: ") + error.what());
    }
}

}  // namespace Harrowen::Platform
