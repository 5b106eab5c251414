#pragma once

#include <string>
#include <vector>

#include "engine/base/Time.h"

namespace Engine {

/// Makes the system start this program at certain times, even after a restart of the computer. Uses a systemd timer of
/// the current user. Does nothing if systemd isn't available, or if the player has disabled the timer.
class UserTimer {
public:
    /// Starts the program at these times, with the given arguments. Replaces an earlier timer of the same name, or
    /// removes it if there are no times.
    static void Set(const std::string& name, const std::vector<DateTime>& times,
                    const std::vector<std::string>& arguments);
};

}  // namespace Engine
