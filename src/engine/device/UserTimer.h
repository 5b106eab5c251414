#pragma once

#include <string>
#include <vector>

#include "engine/base/Time.h"

namespace Engine {

/// Lets the player's session start this program at some times, also after a restart of the machine: by a timer of
/// systemd for this user. Where there is none, or where he has disabled the timer, nothing happens.
class UserTimer {
public:
    /// The name is that of the timer, the arguments are for the program. Without times the timer goes.
    static void Set(const std::string& name, const std::vector<DateTime>& times,
                    const std::vector<std::string>& arguments);
};

}  // namespace Engine
