#pragma once

#include <deque>
#include <filesystem>

#include "engine/base/OrderedMap.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform::RemoteActions {

/// Counts how often something has happened recently, by key. Keeps the last 30 days and the last 10 sessions in which
/// it happened, and stores them in one file.
class CounterStorage {
public:
    /// `session` is the number of the current session.
    CounterStorage(std::filesystem::path file, int64_t session, PlatformLogger logger);

    void Store(const std::string& key);
    /// Returns how often it happened today and in the given number of days before. Days in the future don't count; they
    /// are left over from a wrong clock.
    int64_t CountOverDays(const std::string& key, int64_t days) const;
    /// Returns how often it happened in the given number of sessions, including the current one.
    int64_t CountOverSessions(const std::string& key, int64_t sessions) const;
    void Save() const;

private:
    struct Counter {
        int64_t timeFrameValue = 0, countValue = 0;
    };
    using Counters = std::deque<Counter>;  // latest first
    struct CounterHolder {
        Counters sessions, days;
    };
    using Holders = Engine::OrderedMap<std::string, CounterHolder>;

    static void Count(Counters& counters, int64_t now, size_t most);
    static std::string Serialize(const Holders& holders);
    /// Throws std::runtime_error if the file is damaged.
    static Holders Deserialize(std::string_view bytes);

    const std::filesystem::path file;
    const int64_t currentSession;
    const PlatformLogger logger;
    Holders holders;
};

}  // namespace Harrowen::Platform::RemoteActions
