/*
 * Works out the session number and the current day, then opens two counter files with them. The
 * public constructor calls AdvanceSession, which may rewrite the session file, and delegates to
 * the private one, so both storages share the same session and day.
 */
#include "platform/services/remoteactions/CounterManager.h"

#include "engine/base/Files.h"
#include "engine/base/Uuid.h"
#include "engine/world/World.h"

namespace Harrowen::Platform::RemoteActions {
namespace {

struct SessionCounterFile {
    int SessionCount = 0;
    std::string Run;
    void Describe(Engine::Fields& fields) { fields("SessionCount", SessionCount)("Run", Run); }
};

/// Returns the number of this session, counted from 1 since the installation.
int AdvanceSession(const std::filesystem::path& file, const PlatformLogger& logger, const std::string& run) {
    // These defaults remain if the file is missing or can't be parsed, and the session then
    // becomes number 1.
    SessionCounterFile session;
    try {
        if (const auto text = Engine::ReadFile(file)) session = Engine::FromJson<SessionCounterFile>(*text);
    } catch (const std::exception& error) {
        logger.LogDebug(error.what());
    }
    // With 7 stored for another run, the result is 8. Constructing the manager again in the same
    // run finds its own id and returns 8 without writing.
    if (session.Run == run) return session.SessionCount;
    session = {session.SessionCount + 1, run};
    try {
        Engine::ReplaceFile(file, Engine::ToJsonText(session));
    } catch (const std::exception& error) {
        // The new number is still used now, but the next run will count from the old one.
        logger.LogError(std::string("the session can't be counted: ") + error.what());
    }
    return session.SessionCount;
}

/// Returns the number of days since 1970, in UTC.
int64_t GetDaysSinceEpoch() {
    // The integer division drops the time of day: second 172799 is in day 1, second 172800 in day
    // 2.
    constexpr int64_t SecondsOfADay = 86400;
    return Engine::World::Current().Time().UtcNow().ToUnixSeconds() / SecondsOfADay;
}

}  // namespace

const std::string& CounterManager::ThisRun() {
    static const std::string id = Engine::NewUuid();
    return id;
}

CounterManager::CounterManager(const std::filesystem::path& folder, const PlatformLogger& logger,
                               const std::string& run)
    : CounterManager(folder, logger, AdvanceSession(folder / "ra_session_counter_file.bin", logger, run),
                     GetDaysSinceEpoch()) {}

CounterManager::CounterManager(const std::filesystem::path& folder, const PlatformLogger& logger, int session,
                               int64_t day)
    : Actions(folder / "ra_counterstorage_actions_v2.bin", session, day, logger),
      Events(folder / "ra_counterstorage_events_v2.bin", session, day, logger) {}

}  // namespace Harrowen::Platform::RemoteActions
