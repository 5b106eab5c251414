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
    /// `session` is the number of the current session, and `day` the number of days since 1970. Both stay the same
    /// while this object exists: after midnight, it keeps counting into the day on which it was created.
    CounterStorage(std::filesystem::path file, int64_t session, int64_t day, PlatformLogger logger);

    void Store(const std::string& key);
    /// Returns how often it happened today and in the given number of days before.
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
    const int64_t currentSession, today;
    const PlatformLogger logger;
    Holders holders;
};

}  // namespace Harrowen::Platform::RemoteActions
