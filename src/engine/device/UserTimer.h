#pragma once

#include <string>
#include <vector>

#include "engine/base/Time.h"

namespace Engine {

/// Makes the system start this program at certain times, even after a restart of the computer. Uses a systemd timer of
/// the current user. Does nothing if systemd isn't available, or if the player has disabled the timer.
class UserTimer {
public:
    /// Replaces the timer with this name. The program is started with the given arguments. Removes the timer if there
    /// are no times.
    static void Set(const std::string& name, const std::vector<DateTime>& times,
                    const std::vector<std::string>& arguments);
};

}  // namespace Engine
