#pragma once

#include "platform/services/remoteactions/CounterStorage.h"

namespace Harrowen::Platform::RemoteActions {

/// Counters that the live-ops rules of RemoteActions can use in their criteria. Main thread only.
class CounterManager {
public:
    /// Returns an id of this run of the program. It stays the same when the game restarts inside the program.
    static const std::string& ThisRun();

    /// Loads the counters from the folder. Starts a new session if `run` differs from the last one.
    CounterManager(const std::filesystem::path& folder, const PlatformLogger& logger,
                   const std::string& run = ThisRun());

    /// Number of times that each action was performed, by the action's id.
    CounterStorage Actions;
    /// Counters by the names of analytics events. Nothing increments them yet.
    CounterStorage Events;

    void Save() const {
        Actions.Save();
        Events.Save();
    }

private:
    CounterManager(const std::filesystem::path& folder, const PlatformLogger& logger, int session, int64_t day);
};

}  // namespace Harrowen::Platform::RemoteActions
