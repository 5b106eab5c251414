#pragma once

#include <deque>
#include <filesystem>

#include "engine/base/OrderedMap.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform::RemoteActions {

/// The day and the session in which things are counted; they last for the run.
struct CounterTime {
    /// Since 1970, in UTC.
    int64_t Today = 0;
    int64_t Session = 1;
};

/// How often something happened lately, by a key: on each of the last 30 days that had any of it, and in each of the
/// last 10 such sessions. One file keeps it.
class CounterStorage {
public:
    CounterStorage(std::filesystem::path file, CounterTime now, PlatformLogger logger);

    void Store(const std::string& key);
    /// Today and so many days before it.
    int64_t CountOverDays(const std::string& key, int64_t days) const;
    /// So many sessions, of which this one is the last.
    int64_t CountOverSessions(const std::string& key, int64_t sessions) const;
    void Save() const;

private:
    struct Counter {
        int64_t timeFrameValue = 0, countValue = 0;
    };
    using Counters = std::deque<Counter>;  // the latest first
    struct CounterHolder {
        Counters sessions, days;
    };
    using Holders = Engine::OrderedMap<std::string, CounterHolder>;

    static void Count(Counters& counters, int64_t now, size_t most);
    static std::string Serialize(const Holders& holders);
    /// Throws std::runtime_error for a damaged file.
    static Holders Deserialize(std::string_view bytes);

    const std::filesystem::path file;
    const CounterTime now;
    const PlatformLogger logger;
    Holders holders;
};

}  // namespace Harrowen::Platform::RemoteActions
