#pragma once

#include "platform/services/remoteactions/CounterStorage.h"

namespace Harrowen::Platform::RemoteActions {

/// The counts that rules can ask for. Main thread only.
class CounterManager {
public:
    /// Identifies this run of the program, which may begin anew inside itself.
    static const std::string& ThisRun();

    /// Each run is one session.
    CounterManager(const std::filesystem::path& folder, const PlatformLogger& logger,
                   const std::string& run = ThisRun());

    /// How often an action was carried out, by its id.
    CounterStorage Actions;
    /// By the names of analytics events. Nothing counts them yet.
    CounterStorage Events;

    void Save() const {
        Actions.Save();
        Events.Save();
    }

private:
    CounterManager(const std::filesystem::path& folder, const PlatformLogger& logger, CounterTime now);
};

}  // namespace Harrowen::Platform::RemoteActions
